#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace KIVO::QOR {

class UIComponent;

/// A change of a provider's data: the `removed` items from `start` on are replaced by `inserted`
/// new ones. Either number may be 0.
struct ItemShift {
    size_t start = 0;
    size_t removed = 0;
    size_t inserted = 0;

    /// Stands for a change of which only the provider knows what it has done.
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

/// The window of items of a data container: those of the provider's items that have components.
/// This class only stores their positions and components; it never calls a component or provider.
///
/// - Holder: the first item in the viewport when the window was last moved.
/// - Extra items: the items before the holder, and those after the ones that fill the viewport.
/// - Base: the first item of the window, which is the holder if there are no extra items.
///
/// MoveTo chooses another holder. The container then loads the window: it calls BeginLoad,
/// RequestPosition for each position in turn, CountFilled for each item from the one that fills the
/// viewport on, and EndLoad. When it has laid out the items, it calls SetLaidOut.
class ItemWindow {
public:
    /// Stands for no position, no holder or no id.
    static constexpr size_t NONE = SIZE_MAX;

    struct Position2Component {
        size_t position;
        UIComponent* component;  // null once it is destroyed
        size_t id = NONE;        // of the item, as last read from the provider
    };

    /// Resets the item count, and moves the window to the start. Does not remove the items: take
    /// them out before.
    void Reset();
    size_t GetCount() const { return count_; }
    /// A count that is negative as a signed number counts as 0.
    void SetCount(size_t count);

    // The items in the window. --------------------------------------------------------------------

    /// Returns the items in the order of their positions.
    const std::vector<Position2Component>& GetItems() const { return cache_; }
    /// Returns the index in GetItems of the first item at or after the position.
    size_t LowerBound(size_t position) const;
    /// Returns the component of the item at this position, or null if it has none.
    UIComponent* Find(size_t position) const;
    /// Adds the item, or replaces the one at its position.
    void Put(const Position2Component& item);
    /// Removes and returns the first item from position `from` up to, and without, `to`. Empty if
    /// there is none.
    std::optional<Position2Component> TakeOut(size_t from, size_t to);
    void TakeOut(const UIComponent& component);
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

    // Moving the window. --------------------------------------------------------------------------

    // Base and holder are positions.

    size_t GetBase() const { return baseItemPos_; }
    size_t GetHolder() const { return baseItemPos_ + itemsBeforeHolder_; }
    size_t GetItemsBeforeHolder() const { return itemsBeforeHolder_; }
    /// Returns the last possible holder: with this one, the window ends with the last item of the
    /// data. NONE until a load has found it.
    size_t GetLastHolder() const { return lastHolder_; }
    void ForgetLastHolder() { lastHolder_ = NONE; }
    bool IsAtStart() const { return GetHolder() == 0; }
    bool IsAtEnd() const { return GetHolder() == lastHolder_; }
    /// Returns `holder`, or the last possible one if that comes before it.
    size_t Clamp(size_t holder) const;
    /// Moves the window to `holder`, or to the last possible one. Returns false and does nothing if
    /// that is the present holder, unless `force` is set.
    bool MoveTo(size_t holder, bool force);
    /// Returns the number of extra items on each side.
    size_t GetExtraItems() const { return extraItems_; }
    /// Takes effect when the window is moved.
    void SetExtraItems(size_t number) { extraItems_ = number; }

    // Loading. ------------------------------------------------------------------------------------

    /// A second load before SetLaidOut starts at the same item as the first.
    void BeginLoad();
    /// Returns the position of the n-th item to load, or NONE if there are no more. After the last
    /// item of the data come those before the base, the nearest first, to fill the viewport.
    size_t RequestPosition(size_t n);
    /// Returns whether the load has to go on until the items after the holder fill the viewport.
    bool NeedsRoomForHolder() const { return measureCountdown_ == extraItems_ + 1 && !reachedEnd_; }
    /// To be called when the viewport is full, and again after each further item. Returns whether
    /// the window is complete.
    bool CountFilled();
    /// Returns whether the load has added items before the base, because the data ended before the
    /// viewport was full.
    bool EndLoad();
    /// To be called when the loaded items are laid out. Ends the move.
    void SetLaidOut() { step_ = Step::LAID_OUT; }

    bool IsLoading() const { return loading_; }
    /// Returns whether the window has been loaded since its last move, but not laid out yet.
    bool IsLoaded() const { return step_ == Step::LOADED; }
    /// Returns whether the last move has ended: no layout has to load or place other items.
    bool IsLaidOut() const { return step_ == Step::LAID_OUT; }
    /// The last load has asked for the positions from GetLoadedStart up to, and without,
    /// GetLoadedEnd.
    size_t GetLoadedStart() const { return startPosition_; }
    size_t GetLoadedEnd() const { return nextItemPos_; }
    bool HasRequested(size_t position) const {
        return position >= startPosition_ && position < nextItemPos_;
    }
    /// Returns the position of the first extra item after the viewport, or GetLoadedEnd if there is
    /// none.
    size_t GetViewportEnd() const { return nextItemPos_ - trailingExtraItems_; }
    /// To be called before a change of the data. If the last load has added items before the base
    /// to fill the viewport, moves the base to the first item after them, but not beyond
    /// `firstVisible`. Returns whether the base has moved.
    bool ReleaseFillItems(size_t firstVisible);

private:
    /// How far the last move of the window has come.
    enum class Step { MOVED, LOADED, LAID_OUT };

    std::vector<Position2Component> cache_;
    std::vector<Position2Component> kept_;
    size_t count_ = 0;
    size_t baseItemPos_ = 0;
    size_t itemsBeforeHolder_ = 0;
    size_t extraItems_ = 0;
    size_t lastHolder_ = NONE;
    Step step_ = Step::LAID_OUT;

    // The load.
    bool loading_ = false;
    bool reachedEnd_ = false;        // set when the last item of the data is asked for
    size_t baseBeforeLoad_ = 0;      // while the step is LOADED
    size_t startPosition_ = 0;       // see GetLoadedStart
    size_t nextItemPos_ = 0;         // see GetLoadedEnd
    size_t overCount_ = 0;           // items that were added before the base
    size_t measureCountdown_ = 0;    // calls of CountFilled that may still follow
    size_t trailingExtraItems_ = 0;  // extra items after the viewport
};

}  // namespace KIVO::QOR
