#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Stands for the payload of a change that has none. The item is then bound in full.
inline constexpr int64_t NO_PAYLOAD = -1;

/// One change of a provider's data, also called an operation, or "Ac" in names. In a sequence of
/// changes, each counts its positions in the data that the previous one has left.
///
/// A MOVE always moves one item. So it needs no count, and stores the new position in `itemCount`:
/// read it with MoveTarget.
struct UIUpdateAc {
    /// Each command is a bit, so that a mask can hold several.
    enum Cmd : uint32_t { ADD = 1, REMOVE = 2, UPDATE = 4, MOVE = 8 };

    Cmd cmd;
    int positionStart;             // for a MOVE, the old position
    int itemCount;                 // for a MOVE, the new position
    int64_t payload = NO_PAYLOAD;  // the payload of an UPDATE

    /// Returns the new position of the item. Call it only for a MOVE.
    int MoveTarget() const { return itemCount; }
    bool operator==(const UIUpdateAc&) const = default;
};

}  // namespace KIVO::QOR
