#pragma once

#include <climits>
#include <memory>

#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

class UIStickHelper;

/// What the managers share that lay out and scroll along one axis: its two sides, the direction of
/// the items, a jump that waits for its pass, and the scroll bar. It has no type id of its own.
///
/// Start and end are the top and the bottom, or the left and the right.
class UIListAxisLayoutManager : public UIListLayoutManager {
public:
    /// In place of a coordinate or of the offset of a jump.
    static constexpr int INVALID_OFFSET = INT_MIN;

    // Settings. -----------------------------------------------------------------------------------

    int GetLayoutOrientation() const override { return static_cast<int>(orientation_); }
    /// The first item lies at the end. Right to left, a horizontal list is reversed once more.
    void SetReverseLayoutChild(bool reverse) override;
    bool GetReverseLayoutChild() const override { return reverseLayout_; }
    bool IsLayoutRTL() const { return GetLayoutDirection() == LAYOUT_DIRECTION_RTL; }

    // Scrolling. ----------------------------------------------------------------------------------

    bool CanScrollHorizontally() const override { return !IsVertical(); }
    bool CanScrollVertically() const override { return IsVertical(); }
    using UIListLayoutManager::CanScrollHorizontally;
    using UIListLayoutManager::CanScrollVertically;

    /// The next pass shows the item, by the shortest way. It shows the last one for the item count,
    /// and for an item that has been removed meanwhile, and ignores any other position.
    void ScrollToPosition(int position) override;
    /// The item begins `offset` behind the start padding; reversed, it ends so far before the end
    /// padding. Both hold as far as there are items to fill the list.
    void ScrollToPositionWithOffset(int position, int offset);
    void SmoothScrollToPosition(UIListComponent* list, const std::shared_ptr<UIState>& state,
                                int position) override;

    // The scroll bar. Its values are the same for both axes. --------------------------------------

    int ComputeHorizontalScrollExtent(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollExtent(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollRange(const std::shared_ptr<UIState>& state) const override;

protected:
    // The values of a `side`: -1 and 1, so that a length times a side points that way.
    static constexpr int START = LayoutState::LAYOUT_START;
    static constexpr int END = LayoutState::LAYOUT_END;
    // The farthest that one scroll goes, and that a jump puts its item away: the children that are
    // laid out on the way keep coordinates within an int.
    static constexpr int MAX_SCROLL = 1 << 30;
    static constexpr int MAX_OFFSET = MAX_SCROLL / 2;

    /// What the scroll bar is estimated from.
    struct ScrollBarBasis {
        const UIComponent* startChild;
        const UIComponent* endChild;
        bool smooth;  // in pixels, or else in items
    };

    /// Vertical. Errors are logged under this name, a literal.
    explicit UIListAxisLayoutManager(const char* logName);

    /// Asked only while there are children.
    virtual ScrollBarBasis GetScrollBarBasis() const = 0;

    /// Whether both are there. If not, that is logged for the operation.
    bool RequirePolicyAndState(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state, const char* operation) const;

    // The axis and its sides. ---------------------------------------------------------------------

    LayoutAxis GetAxis() const { return LayoutAxis(IsVertical()); }
    /// Whether the list has no end along the axis.
    bool CheckInfinite() const;
    /// Whether the lanes are filled from the last: those of a vertical list, right to left.
    bool AreLanesMirrored() const { return IsVertical() && IsLayoutRTL(); }
    void ResolveShouldLayoutReverse();
    /// Where the first item lies.
    int HeadSide() const { return shouldReverseLayout_ ? END : START; }
    /// Returns 1 if the positions grow towards `side`, and -1 if they shrink.
    int ItemDirectionTo(int side) const { return shouldReverseLayout_ ? -side : side; }
    /// The side of `reference` on which `position` lies.
    int SideOfPosition(int position, int reference) const;
    /// The inner edge of the padding, and the outer edge of a child.
    int PaddedEdge(int side) const;
    int ChildEdge(const UIComponent* child, int side) const;
    /// ChildEdge as the last pass left it. Margins that follow the layout direction turn with it.
    int LastChildEdge(const UIComponent* child, int side) const;
    /// Whether updates have removed the child's item or moved it to another position. Choose
    /// another anchor if there is one: the list would scroll after this child.
    static bool WasMovedOrRemoved(const UIComponent* child);
    /// Returns the length of the children that updates move out of view, in pixels; 0 outside a
    /// pre-layout. The pre-layout fills that much further, so that the items behind them can slide
    /// in.
    int GetSpaceLeftByMoves(const UIState& state) const;
    /// Returns the position of the item to lay out where this child is now: the child's own, or its
    /// old successor's if an update has moved or removed the child.
    static int GetPositionToLayOutAt(const UIComponent* child, const UIState& state);
    /// Returns how many pixels an animation has still to move the child towards `side` until it
    /// reaches its frame. At most the space between the paddings; 0 for null.
    int GetRemainingMove(const UIComponent* child, int side) const;
    /// How much a failed focus search lays out: a third of the list.
    int GetFocusSearchReach() const;

    /// Null when the list has none.
    UIStickHelper* GetStickHelper() const;

    // The jump. -----------------------------------------------------------------------------------

    bool HasPendingScroll() const override { return pendingScrollPosition_ != -1; }
    void ShiftPendingScroll(Vector2<int> offset) override;
    /// Whether this pass has to make a jump. One that leads beyond the end is dropped, or goes to
    /// the last item if there was one when it was asked for. A list that sticks to its items jumps
    /// to the one on which it rests.
    bool ResolvePendingScroll(const UIState& state);
    /// Where it puts the edge of its item at this side; without an offset, on the padding.
    int PendingCoordinate(int side) const;
    /// The shortest way on which a child that fits comes to show wholly; in a list that sticks to
    /// its items, the way to its place.
    int OffsetToShow(UIComponent* child) const;
    void SetPendingScroll(int position, int offset);
    void ClearPendingScroll();
    /// After a pass. If a jump leads beyond an end of the list, a stick helper may pull the items
    /// there: it is told which of them would then be in its place.
    void FinishPendingScroll();

    // What a pass would lose, as the list sticks to another item, or as others take the place. ----

    struct KeptItem {
        int position = -1;
        /// Where one lies that was cut off. It is not to come back further than that, or nobody
        /// could scroll away from it while the data change.
        int offset = INVALID_OFFSET;
    };
    /// The item that a finger moves, or else the focused child, in a pass that is to keep it in
    /// view. None for one that is removed, or not shown enough under no finger, and while the list
    /// moves.
    KeptItem FindItemToKeep(const UIState& state) const;
    /// If the pass has not kept the item in view, makes it the target of a jump and returns true.
    /// The pass then has to run once more.
    bool JumpToItemIfLost(const KeptItem& kept);
    const UIComponentOwner* GetHeldItem() const;

    std::shared_ptr<UIOrientationHelper> orientationHelper_;  // along the axis; never null
    /// Whether the first item lies at the end, for whatever reason; as of the last pass.
    bool shouldReverseLayout_ = false;
    int lastLoadingEdge_ = 0;  // the padded one at which the last pass began
    bool lastRtl_ = false;
    int pendingScrollPosition_ = -1;
    int pendingScrollOffset_ = INVALID_OFFSET;

private:
    bool hasPendingItem_ = false;  // there was an item at the pending position when it was set

    /// Returns the position of the item on which the list rests, or -1, and forgets that item.
    int TakeRestingPosition(const UIState& state) const;
    /// To have the focus: all of it in a list that sticks to its items, or else any part, also of
    /// what showed before the list changed its length by that much.
    bool IsShownEnough(UIComponent& child, int spaceChange = 0) const;
    /// `compute` is one of the three of UIScrollBarAssistant.
    template <typename Compute>
    int ComputeScrollValue(const std::shared_ptr<UIState>& state, Compute compute) const;

    const char* logName_;
    bool reverseLayout_ = false;
};

}  // namespace KIVO::QOR
