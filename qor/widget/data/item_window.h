#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace KIVO::QOR {

class UIComponent;

/// What an insertion or a removal does to the positions from `start` on.
struct ItemShift {
    size_t start = 0;
    size_t removed = 0;
    size_t inserted = 0;

    /// Returns the item's new position: SIZE_MAX if it was removed, or if `position` is SIZE_MAX.
    size_t Of(size_t position) const {
        if (position < start || position == SIZE_MAX) {
            return position;
        }
        return position - start < removed ? SIZE_MAX : position - removed + inserted;
    }
};

/// The part of a provider's data for which a data container has components: the holder, on which
/// the view is anchored, what fills the viewport after it, and extra items on both sides. It only
/// notes which components there are, and calls none.
///
/// To move the window is to choose another holder. A load then asks for one item after the other,
/// until the viewport is full.
class ItemWindow {
public:
    /// In place of a position.
    static constexpr size_t NONE = SIZE_MAX;

    struct Position2Component {
        size_t position;
        UIComponent* component;  // null once it is destroyed
        size_t id = NONE;        // of the item, as the provider has told it last
    };

    /// Forgets the data and the place in it. The items that there are have to be taken out.
    void Reset();
    size_t GetCount() const { return count_; }
    /// A count that is negative as a signed number counts as 0.
    void SetCount(size_t count);

    // The items that there are. -------------------------------------------------------------------

    /// In the order of their positions.
    const std::vector<Position2Component>& GetItems() const { return cache_; }
    /// The index of the first item at or after the position.
    size_t LowerBound(size_t position) const;
    /// Null for an item that there is not.
    UIComponent* Find(size_t position) const;
    /// Adds the item, or replaces the one at its position.
    void Put(const Position2Component& item);
    /// The first item from position `from` up to, and without, `to`.
    std::optional<Position2Component> TakeOut(size_t from, size_t to);
    void TakeOut(const UIComponent& component);
    /// Keeps the item's place, without a component.
    void Forget(const UIComponent* component);
    /// What was removed has been taken out.
    void Shift(const ItemShift& shift);

    // Kept items, which the window has left behind without giving their components back. ----------

    const std::vector<Position2Component>& GetKept() const { return kept_; }
    /// Makes a kept item of one in the window, or changes what is noted of a kept one.
    void Keep(const Position2Component& item);
    /// Removes the first kept item for which the test holds.
    std::optional<Position2Component> TakeKept(
        const std::function<bool(const Position2Component&)>& test);

    // All items, in the window or kept. -----------------------------------------------------------

    /// Null for a component that shows no item.
    const Position2Component* FindEntry(const UIComponent* component) const;
    /// Notes for each item the id that its position has now.
    void UpdateIds(const std::function<size_t(size_t position)>& getId);

    // The place in the data. ----------------------------------------------------------------------

    /// The position of the first item of the window.
    size_t GetBase() const { return baseItemPos_; }
    size_t GetHolder() const { return baseItemPos_ + itemsBeforeHolder_; }
    size_t GetItemsBeforeHolder() const { return itemsBeforeHolder_; }
    /// The holder with which the window ends the data; NONE until that is known.
    size_t GetLastHolder() const { return lastHolder_; }
    void ForgetLastHolder() { lastHolder_ = NONE; }
    bool IsAtStart() const { return GetHolder() == 0; }
    bool IsAtEnd() const { return GetHolder() == lastHolder_; }
    /// The nearest holder that the data allows.
    size_t Clamp(size_t holder) const;
    /// Moves the window to the nearest holder that the data allows. Returns false if that is the
    /// holder already, unless `force` is set.
    bool MoveTo(size_t holder, bool force);
    /// The items on each side beyond the viewport. They count from the next move on.
    size_t GetExtraItems() const { return extraItems_; }
    void SetExtraItems(size_t number) { extraItems_ = number; }

    // Loading. ------------------------------------------------------------------------------------

    /// A second load before EndPass starts at the same item as the first.
    void BeginLoad();
    /// The position of the item that takes the n-th place of the window; NONE for none. Past the
    /// end of the data, items from before the base fill the viewport.
    size_t Ask(size_t n);
    /// Whether the holder has to be able to leave the viewport before the load may end.
    bool NeedsRoomForHolder() const { return measureCountdown_ == extraItems_ + 1 && !reachedEnd_; }
    /// Call it when the viewport is full, and again after each further item. Returns whether to end
    /// the load.
    bool CountFilled();
    /// Returns whether the window now begins earlier, so that it ends with the data.
    bool EndLoad();
    /// The window has been laid out.
    void EndPass() { baseBeforeLoad_.reset(); }

    bool IsLoading() const { return loading_; }
    /// False when the window has moved since it was loaded.
    bool IsLoaded() const { return baseBeforeLoad_.has_value(); }
    /// What the last load has asked for: from one position up to, and without, the other.
    size_t GetLoadedStart() const { return startPosition_; }
    size_t GetLoadedEnd() const { return nextItemPos_; }
    bool HasAskedFor(size_t position) const {
        return position >= startPosition_ && position < nextItemPos_;
    }
    /// The position of the first extra item after the viewport, or what comes after all.
    size_t GetViewportEnd() const { return nextItemPos_ - trailingExtraItems_; }
    /// Call it before a change of the data. Drops the items from the window that the last load took
    /// from before its base to fill the viewport, but no item from `firstVisible` on. Returns
    /// whether it has dropped any.
    bool ReleaseFillItems(size_t firstVisible);

private:
    std::vector<Position2Component> cache_;
    std::vector<Position2Component> kept_;
    size_t count_ = 0;
    size_t baseItemPos_ = 0;
    size_t itemsBeforeHolder_ = 0;
    size_t extraItems_ = 0;
    size_t lastHolder_ = NONE;

    // The load.
    bool loading_ = false;
    bool reachedEnd_ = false;
    std::optional<size_t> baseBeforeLoad_;
    size_t startPosition_ = 0;
    size_t nextItemPos_ = 0;
    size_t overCount_ = 0;  // positions past the last item that were asked for
    size_t measureCountdown_ = 0;
    size_t trailingExtraItems_ = 0;
};

}  // namespace KIVO::QOR
