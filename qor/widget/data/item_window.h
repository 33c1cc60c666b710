#pragma once

#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// Computes which items of a data container have components: its window of items.
///
/// In the order of their positions, these are the fill items (if there are any), the extra items
/// before the origin item, the origin item, the other items that fill the viewport, and more extra
/// items.
///
/// - Origin item: the first item in the viewport when the window was last moved. A scroll that
///   leads out of the window is measured from there.
/// - Extra items: the items before the origin item, and those after the ones that fill the
///   viewport.
/// - Base: the first item of the window, which is the origin item if there are no extra items.
/// - Fill items: the items before the base that a load adds if the data end before the viewport is
///   full.
///
/// 1. MoveTo or ReloadAt chooses an origin item.
/// 2. The container loads the window. It calls BeginLoad, RequestPosition for each item in turn,
///    CountFilled after each item from the one that fills the viewport on, and EndLoad.
/// 3. When the container has laid out the items, it calls SetLaidOut, which ends the move.
class ItemWindow {
public:
    /// Stands for no position and no origin item.
    static constexpr size_t NONE = SIZE_MAX;

    /// Resets the item count, and moves the window to the start.
    void Reset();
    size_t GetCount() const { return count_; }
    /// Takes a count from the host, which may be negative: that counts as 0.
    void SetCount(size_t count);

    // Moving the window. --------------------------------------------------------------------------

    // The base and the origin item are positions.

    size_t GetBase() const { return base_; }
    size_t GetOriginItem() const { return base_ + itemsBeforeOrigin_; }
    size_t GetItemsBeforeOrigin() const { return itemsBeforeOrigin_; }
    /// Returns the last possible origin item: with this one, the window ends with the last item of
    /// the data. NONE until a load has found it.
    size_t GetLastPossibleOrigin() const { return lastOriginItem_; }
    void ForgetLastPossibleOrigin() { lastOriginItem_ = NONE; }
    bool IsAtStart() const { return GetOriginItem() == 0; }
    bool IsAtEnd() const { return GetOriginItem() == lastOriginItem_; }
    /// Returns `originItem`, or the last possible one if that comes before it.
    size_t Clamp(size_t originItem) const;
    /// Moves the window to `originItem`, or to the last possible one. Returns false and does
    /// nothing if that is the present origin item.
    bool MoveTo(size_t originItem);
    /// Moves the window in the same way, but even if the origin item stays the same. The last
    /// possible origin item is then unknown until the next load.
    void ReloadAt(size_t originItem);
    /// Lets the next load add so many items at the end of the window, or at its start if `atEnd` is
    /// false. The items that are loaded now stay, and so does the viewport. The next move takes the
    /// added items out again.
    void Widen(size_t number, bool atEnd);
    /// Returns how many items the calls of Widen have added since the last move.
    size_t GetWidening() const { return widening_; }
    /// To be called after a load that has not reached this item. Lets the next load add the items
    /// up to it in the same way, but GetWidening does not count them. Returns false if the item is
    /// in the viewport already.
    bool WidenTo(size_t position);
    /// Returns whether Widen or WidenTo have been called since the last move.
    bool IsWidened() const { return widenedEnd_ > 0; }
    /// Returns the number of extra items on each side.
    size_t GetExtraItems() const { return extraItems_; }
    /// Takes effect when the window is moved.
    void SetExtraItems(size_t number) { extraItems_ = number; }

    // Loading. ------------------------------------------------------------------------------------

    /// A second load before SetLaidOut starts at the same item as the first.
    void BeginLoad();
    /// Returns the position of the n-th item to load, and adds it to the loaded positions. Returns
    /// NONE if there are no more. After the last item of the data come the fill items, the nearest
    /// to the base first.
    size_t RequestPosition(size_t n);
    /// Returns whether the load has to go on until the items after the origin item fill the
    /// viewport.
    bool NeedsItemsAfterOrigin() const {
        const bool hasCountedItemsBeforeOrigin = callsLeft_ == extraItems_ + 1;
        return hasCountedItemsBeforeOrigin && !reachedEnd_;
    }
    /// To be called when the viewport is full, and again after each further item. Returns whether
    /// the window is complete.
    bool CountFilled();
    /// Moves the base to the first fill item if there are any. Returns whether it did.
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
    size_t GetLoadedStart() const { return loadedStart_; }
    size_t GetLoadedEnd() const { return loadedEnd_; }
    bool HasRequested(size_t position) const {
        return position >= loadedStart_ && position < loadedEnd_;
    }
    /// Returns the position of the first extra item after the viewport, or GetLoadedEnd if there is
    /// none.
    size_t GetViewportEnd() const { return viewportEnd_; }
    /// To be called before a change of the data. If the last load has added fill items, moves the
    /// base to the first item after them, but not beyond `firstVisible`. Returns whether the base
    /// has moved.
    bool ReleaseFillItems(size_t firstVisible);

private:
    /// How far the last move of the window has come.
    enum class Step { MOVED, LOADED, LAID_OUT };

    void SetOriginItem(size_t originItem);

    size_t count_ = 0;
    size_t base_ = 0;
    size_t itemsBeforeOrigin_ = 0;
    size_t extraItems_ = 0;
    size_t lastOriginItem_ = NONE;
    Step step_ = Step::LAID_OUT;

    // The load.
    bool loading_ = false;
    bool reachedEnd_ = false;  // set when the last item of the data is asked for
    size_t baseBeforeLoad_ = 0;
    size_t loadedStart_ = 0;
    size_t loadedEnd_ = 0;
    size_t fillItems_ = 0;
    /// How many calls of CountFilled may still follow: one for each item before the origin item,
    /// one when the items after the origin item fill the viewport, and one for each extra item
    /// after them.
    size_t callsLeft_ = 0;
    size_t viewportEnd_ = 0;

    // The widening.
    size_t widening_ = 0;
    size_t widenedEnd_ = 0;  // the load goes on up to, and without, this position
};

}  // namespace KIVO::QOR
