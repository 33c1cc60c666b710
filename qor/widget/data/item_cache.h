#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "qor/widget/data/item_shift.h"

namespace KIVO::QOR {

class UIComponent;

/// The items of a data container that have components: those in its window, and the kept ones,
/// which the window has left behind while they are in use. The cache only stores them: it never
/// calls a component or the provider.
class ItemCache {
public:
    /// Stands for no position or no id.
    static constexpr size_t NONE = SIZE_MAX;

    /// An item of the container. Despite its name, it also has the id.
    struct Position2Component {
        size_t position;
        UIComponent* component;  // null once it is destroyed
        size_t id = NONE;        // id of the item, as last read from the provider
    };

    // The items in the window. --------------------------------------------------------------------

    /// Returns the items in the order of their positions.
    const std::vector<Position2Component>& GetItems() const { return items_; }
    /// Returns the index in GetItems of the first item at or after the position.
    size_t LowerBound(size_t position) const;
    /// Returns the component of the item at this position, or null if it has none.
    UIComponent* Find(size_t position) const;
    /// Adds the item, or replaces the one at its position.
    void Put(const Position2Component& item);
    /// Removes and returns the first item from position `from` up to, and without, `to`. Empty if
    /// there is none.
    std::optional<Position2Component> TakeOut(size_t from, size_t to);
    /// Removes the item that this component shows from the window.
    void Remove(const UIComponent& component);
    /// Called when a component is destroyed. Its item stays in the window without a component; a
    /// kept item is removed.
    void Forget(const UIComponent* component);
    /// Gives all items, kept ones too, the positions that they have after the change. Take out the
    /// removed items before.
    void Shift(const ItemShift& shift);

    // Kept items. ---------------------------------------------------------------------------------

    // A kept item is no longer in the window, but still has its component.

    const std::vector<Position2Component>& GetKept() const { return kept_; }
    /// Moves the item from the window to the kept ones. For a kept item, updates its position and
    /// id.
    void Keep(const Position2Component& item);
    /// Removes and returns the first kept item for which `test` returns true. Empty if there is
    /// none.
    std::optional<Position2Component> TakeKept(
        const std::function<bool(const Position2Component&)>& test);

    // All items, in the window or kept. -----------------------------------------------------------

    /// Returns null if the component shows no item.
    const Position2Component* FindEntry(const UIComponent* component) const;
    /// Stores for each item the id that `getId` returns for its position.
    void UpdateIds(const std::function<size_t(size_t position)>& getId);

private:
    std::vector<Position2Component> items_;
    std::vector<Position2Component> kept_;
};

}  // namespace KIVO::QOR
