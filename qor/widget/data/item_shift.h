#pragma once

#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// A change of a provider's data: the `removed` items from `start` on are replaced by `inserted`
/// new ones. Either number may be 0.
struct ItemShift {
    size_t start = 0;
    size_t removed = 0;
    size_t inserted = 0;

    /// Stands for an unknown change, after which any item may be new, moved or gone.
    static ItemShift Everything() { return {0, SIZE_MAX, SIZE_MAX}; }
    bool IsEverything() const { return removed == SIZE_MAX; }
    /// Returns whether items get new data, and not only new positions.
    bool ReplacesItems() const { return removed > 0 && inserted > 0; }
    /// Returns the new position of the item that was at `position`, or SIZE_MAX if it was removed.
    /// SIZE_MAX stays SIZE_MAX.
    size_t GetNewPosition(size_t position) const {
        if (position < start || position == SIZE_MAX) {
            return position;
        }
        return position - start < removed ? SIZE_MAX : position - removed + inserted;
    }
};

}  // namespace KIVO::QOR
