#pragma once

#include <climits>
#include <deque>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UIComponent;
class UIListStaggeredGridLayoutManager;

/// One lane of a staggered grid: its children from the start to the end, and its two lines, the
/// coordinates at which it begins and ends. A `side` is LAYOUT_START (-1) or LAYOUT_END (1).
///
/// Queries skip a child that has ended. Once the manager is gone the lane takes no more children,
/// and the positions that it returns are 0.
class UILaneInfo {
public:
    static constexpr int INVALID_LINE = INT_MIN;

    UILaneInfo(int index, UIListStaggeredGridLayoutManager* manager);

    const SelfReference<UILaneInfo>& GetSelfReference() const { return self_; }
    int GetIndex() const { return index_; }

    // The lines. ----------------------------------------------------------------------------------

    /// The outer edge of the outermost child; for a full-lane item, of the gap that it has left
    /// there. An empty lane returns the line that it was given, or else `def`.
    int GetLine(int side, int def = INVALID_LINE);
    /// GetLine, calculated anew.
    int GetNewestLine(int side);
    /// Both, for an empty lane.
    void SetLine(int line) { cachedStart_ = cachedEnd_ = line; }
    void InvalidateCache() { SetLine(INVALID_LINE); }
    /// The children have moved.
    void OnOffset(int delta);
    /// Empties the lane for a new fill from where it begins (with `reverse`: ends), moved by
    /// `offset` unless that is INVALID_LINE. A lane that does not reach the padding keeps no line.
    void CacheReferenceLineAndClear(bool reverse, int offset);

    // The children. -------------------------------------------------------------------------------

    /// Adds a child as the outermost one, and takes that away. Its configuration names the lane.
    void Push(int side, UIComponent* view);
    void Pop(int side);
    /// Forgets children and lines.
    void Clear();

    int GetViewsSize() const { return static_cast<int>(views_.size()); }
    /// Null for an index that is out of range.
    UIComponent* GetViewAt(int index) const;
    /// Counted inwards from a side.
    UIComponent* GetViewFrom(int side, int depth = 0) const;
    /// The length of the children that are removed or changed, which a fill does not count.
    int GetDeletedSize() const { return deletedSize_; }

    // What shows between the paddings: a position, or -1. The first lies at the start; at the end
    // when the manager's reverse flag is set. -----------------------------------------------------

    int FindFirstVisibleItemPosition() const { return Find(FIRST, Showing::ANY); }
    int FindLastVisibleItemPosition() const { return Find(LAST, Showing::ANY); }
    int FindFirstCompletelyVisibleItemPosition() const { return Find(FIRST, Showing::WHOLE); }
    int FindLastCompletelyVisibleItemPosition() const { return Find(LAST, Showing::WHOLE); }
    /// A child that sticks out. It is enough that it touches the padding from outside.
    int FindFirstPartiallyVisibleItemPosition() const { return Find(FIRST, Showing::PART); }
    int FindLastPartiallyVisibleItemPosition() const { return Find(LAST, Showing::PART); }

    /// Among the focusable children with which the lane ends at that side, the one that lies
    /// nearest beyond the reference position; or null.
    UIComponent* GetFocusableViewAfter(int referencePosition, int side) const;

private:
    enum class Showing { ANY, WHOLE, PART };
    // Sides, unless the layout is reversed.
    static constexpr int FIRST = -1;
    static constexpr int LAST = 1;

    int& CachedLine(int side) { return side < 0 ? cachedStart_ : cachedEnd_; }
    void CalculateCachedLine(int side);
    /// What the child adds to the deleted size.
    int DeletedSizeOf(const UIComponent* view) const;
    int Find(int which, Showing showing) const;
    bool Shows(const UIComponent* view, Showing showing) const;

    SelfReference<UILaneInfo> self_{this};
    int index_;
    SharedDataPointer<UIListStaggeredGridLayoutManager> layoutManager_;
    std::deque<SharedDataPointer<UIComponent>> views_;
    int cachedStart_ = INVALID_LINE;
    int cachedEnd_ = INVALID_LINE;
    int deletedSize_ = 0;
};

}  // namespace KIVO::QOR
