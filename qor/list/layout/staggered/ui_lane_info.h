#pragma once

#include <climits>
#include <deque>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIListStaggeredGridLayoutManager;

/// A lane of a staggered grid. It has a list of its children, from the start to the end, and two
/// lines: the coordinates at which the lane begins and ends. A full-lane item, which spans all
/// lanes, is a child of each of them. A `side` is LAYOUT_START (-1) or LAYOUT_END (1).
///
/// Queries skip children that no longer exist. If the manager no longer exists, the lane takes no
/// more children, and the Find functions return 0.
class UILaneInfo {
public:
    static constexpr int INVALID_LINE = INT_MIN;

    UILaneInfo(int index, UIListStaggeredGridLayoutManager* manager);

    const SelfReference<UILaneInfo>& GetSelfReference() const { return self_; }
    int GetIndex() const { return index_; }

    // The lines. ----------------------------------------------------------------------------------

    /// Returns the outer edge of the outermost child at `side`. If that is a full-lane item, the
    /// gap that it has left in this lane is included. An empty lane returns the line that `SetLine`
    /// has set, or else `def`.
    int GetLine(int side, int def = INVALID_LINE);
    /// Like `GetLine`, but does not use the cached value.
    int GetNewestLine(int side);
    /// Sets both lines of an empty lane.
    void SetLine(int line) { cachedStart_ = cachedEnd_ = line; }
    void InvalidateCache() { SetLine(INVALID_LINE); }
    /// Called when all children have moved by `delta` pixels.
    void OnOffset(int delta);
    /// Removes the children, and keeps the line at which the lane began (with `reverse`, at which
    /// it ended), so that a fill can begin there. Moves this line by `offset`, unless that is
    /// INVALID_LINE. A line between the paddings is not kept.
    void CacheReferenceLineAndClear(bool reverse, int offset);

    // The children. -------------------------------------------------------------------------------

    /// Adds a child at the end of the lane at `side`, and sets the lane in the child's
    /// configuration.
    void Push(int side, UIComponent* view);
    /// Removes the outermost child at `side`, and the lane from its configuration.
    void Pop(int side);
    /// Removes all children and lines.
    void Clear();

    int GetViewsSize() const { return static_cast<int>(views_.size()); }
    /// Returns null if the index is out of range.
    UIComponent* GetViewAt(int index) const;
    /// Returns a child by its index, counted from `side` inwards.
    UIComponent* GetViewFrom(int side, int depth = 0) const;
    /// Returns the length of all children whose items are removed or changed. A fill leaves it out
    /// when it checks whether the lane is full.
    int GetDeletedSize() const { return deletedSize_; }

    // Visible items. ------------------------------------------------------------------------------
    //
    // These functions return the position of an item between the paddings, or -1. The search for
    // the first one begins at the start of the lane; at its end if the manager's reverse flag is
    // set.

    int FindFirstVisibleItemPosition() const { return Find(FIRST, Showing::ANY); }
    int FindLastVisibleItemPosition() const { return Find(LAST, Showing::ANY); }
    int FindFirstCompletelyVisibleItemPosition() const { return Find(FIRST, Showing::WHOLE); }
    int FindLastCompletelyVisibleItemPosition() const { return Find(LAST, Showing::WHOLE); }
    // An item that only touches a padding from outside counts as partially visible.
    int FindFirstPartiallyVisibleItemPosition() const { return Find(FIRST, Showing::PART); }
    int FindLastPartiallyVisibleItemPosition() const { return Find(LAST, Showing::PART); }

    /// Goes from the outermost child at `side` inwards, while the children are focusable and their
    /// items lie beyond the item at `referencePosition`. Returns the last of these children, or
    /// null.
    UIComponent* GetFocusableViewAfter(int referencePosition, int side) const;

private:
    /// How much of an item is between the paddings: any of it, all of it, or only a part.
    enum class Showing { ANY, WHOLE, PART };
    /// Which of the matching items `Find` returns.
    enum Wanted { FIRST, LAST };

    int& CachedLine(int side) { return side < 0 ? cachedStart_ : cachedEnd_; }
    void CalculateCachedLine(int side);
    /// Returns the length of the child if its item is removed or changed, or else 0.
    int DeletedSizeOf(const UIComponent* view) const;
    int Find(Wanted wanted, Showing showing) const;
    bool IsInView(const UIComponent* view, Showing showing) const;

    SelfReference<UILaneInfo> self_{this};
    int index_;
    SharedDataPointer<UIListStaggeredGridLayoutManager> layoutManager_;
    std::deque<SharedDataPointer<UIComponent>> views_;
    int cachedStart_ = INVALID_LINE;
    int cachedEnd_ = INVALID_LINE;
    int deletedSize_ = 0;
};

}  // namespace KIVO::QOR
