#pragma once

#include <cstddef>
#include <cstdint>

namespace KIVO::QOR {

/// Computes which items of a data container have components: its window of items.
///
/// In the order of their positions, these are the fill items (if there are any), the extra items
/// before the holder, the holder, the other items that fill the viewport, and more extra items.
///
/// - Holder: the first item in the viewport when the window was last moved. Scroll positions start
///   there.
/// - Extra items: the items before the holder, and those after the ones that fill the viewport.
/// - Base: the first item of the window, which is the holder if there are no extra items.
/// - Fill items: the items before the base that a load adds if the data end before the viewport is
///   full.
///
/// 1. MoveTo or ReloadAt chooses a holder.
/// 2. The container loads the window. It calls BeginLoad, RequestPosition for each item in turn,
///    CountFilled after each item from the one that fills the viewport on, and EndLoad.
/// 3. When the container has laid out the items, it calls SetLaidOut, which ends the move.
class ItemWindow {
public:
    /// Stands for no position and no holder.
    static constexpr size_t NONE = SIZE_MAX;

    /// Resets the item count, and moves the window to the start.
    void Reset();
    size_t GetCount() const { return count_; }
    /// Takes a count from the host, which may be negative: that counts as 0.
    void SetCount(size_t count);

    // Moving the window. --------------------------------------------------------------------------

    // Base and holder are positions.

    size_t GetBase() const { return base_; }
    size_t GetHolder() const { return base_ + itemsBeforeHolder_; }
    size_t GetItemsBeforeHolder() const { return itemsBeforeHolder_; }
    /// Returns the last possible holder: with this one, the window ends with the last item of the
    /// data. NONE until a load has found it.
    size_t GetLastPossibleHolder() const { return lastHolder_; }
    void ForgetLastPossibleHolder() { lastHolder_ = NONE; }
    bool IsAtStart() const { return GetHolder() == 0; }
    bool IsAtEnd() const { return GetHolder() == lastHolder_; }
    /// Returns `holder`, or the last possible one if that comes before it.
    size_t Clamp(size_t holder) const;
    /// Moves the window to `holder`, or to the last possible one. Returns false and does nothing if
    /// that is the present holder.
    bool MoveTo(size_t holder);
    /// Moves the window in the same way, but even if the holder stays the same. The last possible
    /// holder is then unknown until the next load.
    void ReloadAt(size_t holder);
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
    /// Returns whether the load has to go on until the items after the holder fill the viewport.
    bool NeedsRoomForHolder() const {
        // CountFilled has been called for each item before the holder.
        return callsLeft_ == extraItems_ + 1 && !reachedEnd_;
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
    size_t GetViewportEnd() const { return loadedEnd_ - trailingExtraItems_; }
    /// To be called before a change of the data. If the last load has added fill items, moves the
    /// base to the first item after them, but not beyond `firstVisible`. Returns whether the base
    /// has moved.
    bool ReleaseFillItems(size_t firstVisible);

private:
    /// How far the last move of the window has come.
    enum class Step { MOVED, LOADED, LAID_OUT };

    void SetHolder(size_t holder);

    size_t count_ = 0;
    size_t base_ = 0;
    size_t itemsBeforeHolder_ = 0;
    size_t extraItems_ = 0;
    size_t lastHolder_ = NONE;
    Step step_ = Step::LAID_OUT;

    // The load.
    bool loading_ = false;
    bool reachedEnd_ = false;  // set when the last item of the data is asked for
    size_t baseBeforeLoad_ = 0;
    size_t loadedStart_ = 0;
    size_t loadedEnd_ = 0;
    size_t fillItems_ = 0;
    /// How many calls of CountFilled may still follow: one for each item before the holder, one
    /// when the items after the holder fill the viewport too, and one for each extra item after
    /// them.
    size_t callsLeft_ = 0;
    size_t trailingExtraItems_ = 0;  // the extra items after the viewport
};

}  // namespace KIVO::QOR
