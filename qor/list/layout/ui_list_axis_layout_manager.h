#pragma once

#include <climits>
#include <memory>

#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/layout/ui_orientation_helper.h"

namespace KIVO::QOR {

class UIStickHelper;

/// The base class of list layout managers that scroll along one axis. It has the functions for the
/// two sides of that axis, for jumps, and for the scroll bar.
///
/// - *side*: START, which is the top or the left, or END. They are -1 and 1. So `-side` is the
///   opposite side, and `side * length` is a move towards the side;
/// - *head*: the side of the first item. In a reversed list it is the end;
/// - *jump*: the next pass shows an item without scrolling to it;
/// - *resting child*: the child that the stick helper of the list has aligned last.
///
/// The course of events for a jump:
///
/// 1. ScrollToPosition stores the position of the item and requests a layout.
/// 2. The pass calls ResolvePendingJump, and places the item with GetJumpCoordinate or
///    PrepareToShow.
/// 3. The end of the pass calls FinishPendingJump.
///
/// A pass can also move an item out of view that the user needs. So it calls FindItemToKeep at its
/// beginning and JumpToItemIfLost at its end, and runs again if that returns true.
class UIListAxisLayoutManager : public UIListLayoutManager {
public:
    /// Stands for an unknown coordinate, and for a jump without an offset.
    static constexpr int INVALID_OFFSET = INT_MIN;

    // Settings. -----------------------------------------------------------------------------------

    int GetLayoutOrientation() const override { return static_cast<int>(orientation_); }
    /// Sets whether the first item lies at the end. In a horizontal list from right to left, it
    /// lies at the right by default, and at the left if reversed.
    void SetReverseLayoutChild(bool reverse) override;
    bool GetReverseLayoutChild() const override { return reverseLayout_; }
    bool IsLayoutRTL() const { return GetLayoutDirection() == LAYOUT_DIRECTION_RTL; }

    // Scrolling. ----------------------------------------------------------------------------------

    bool CanScrollHorizontally() const override { return !IsVertical(); }
    bool CanScrollVertically() const override { return IsVertical(); }
    using UIListLayoutManager::CanScrollHorizontally;
    using UIListLayoutManager::CanScrollVertically;

    /// Has the next pass make the item visible, with the shortest move. If `position` is the item
    /// count, or if fewer items are left by then, shows the last item. Ignores any other position
    /// without an item.
    void ScrollToPosition(int position) override;
    /// Has the next pass place the item `offset` pixels behind the padding at the head. The item
    /// lies elsewhere if the list would not be full otherwise.
    void ScrollToPositionWithOffset(int position, int offset);
    void SmoothScrollToPosition(UIListComponent* list, const std::shared_ptr<UIState>& state,
                                int position) override;

    // The scroll bar. -----------------------------------------------------------------------------
    //
    // The horizontal and the vertical functions return the same values.

    int ComputeHorizontalScrollExtent(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeHorizontalScrollRange(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollExtent(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollOffset(const std::shared_ptr<UIState>& state) const override;
    int ComputeVerticalScrollRange(const std::shared_ptr<UIState>& state) const override;

protected:
    // The values of a `side`.
    static constexpr int START = LayoutState::LAYOUT_START;
    static constexpr int END = LayoutState::LAYOUT_END;
    // The longest scroll step, and the largest offset of a jump, in pixels. With these limits, the
    // coordinates of the children fit an int.
    static constexpr int MAX_SCROLL = 1 << 30;
    static constexpr int MAX_OFFSET = MAX_SCROLL / 2;

    /// The children from which the values of the scroll bar are estimated.
    struct ScrollBarBasis {
        const UIComponent* startChild;
        const UIComponent* endChild;
        bool smooth;  // whether the values are pixels; otherwise they count items
    };

    /// The list is vertical at first. `logName` begins the error messages; it must be a literal.
    explicit UIListAxisLayoutManager(const char* logName);

    /// Chooses the children for the scroll bar. Called only while there are shown children.
    virtual ScrollBarBasis GetScrollBarBasis() const = 0;

    /// Returns whether both pointers are set. If not, writes an error to the log. `operation` is
    /// the name of the calling function.
    bool RequirePolicyAndState(const std::shared_ptr<UICachePolicy>& cachePolicy,
                               const std::shared_ptr<UIState>& state, const char* operation) const;

    // The axis and its sides. ---------------------------------------------------------------------

    LayoutAxis GetAxis() const { return LayoutAxis(IsVertical()); }
    /// Returns whether the length of the list has no limit. All items are laid out then.
    bool CheckInfinite() const;
    /// Returns whether the first lane is at the right: in a vertical list from right to left.
    bool AreLanesMirrored() const { return IsVertical() && IsLayoutRTL(); }
    /// Updates shouldReverseLayout_.
    void ResolveShouldLayoutReverse();
    /// Returns the side of the first item.
    int GetHeadSide() const { return shouldReverseLayout_ ? END : START; }
    /// Returns 1 if the positions grow towards `side`, and -1 if they shrink.
    int ItemDirectionTo(int side) const { return shouldReverseLayout_ ? -side : side; }
    /// Returns the side on which the item at `position` lies, seen from the item at `reference`.
    int SideOfPosition(int position, int reference) const;
    /// Returns the coordinate of the inner edge of the padding at this side.
    int GetPaddingEdge(int side) const;
    /// Returns the coordinate of the child's edge at this side, with its insets and margins.
    int GetChildEdge(const UIComponent* child, int side) const;
    /// Returns the result that GetChildEdge had after the last pass. A change of the layout
    /// direction may have swapped the margins of the child since.
    int GetLastChildEdge(const UIComponent* child, int side) const;
    /// Returns whether updates have removed the child's item or moved it to another place. If
    /// possible, do not use such a child as the anchor of a layout: the list would follow it.
    static bool WasMovedOrRemoved(const UIComponent* child);
    /// Returns the length of the children that updates move out of view, in pixels; 0 outside a
    /// pre-layout. The pre-layout fills that much further, so that the items behind them can slide
    /// in.
    int GetSpaceLeftByMoves(const UIState& state) const;
    /// Returns the position of the item to lay out where this child is now: the child's own, or its
    /// old successor's if an update has moved or removed the child.
    static int GetPositionToLayOutAt(const UIComponent* child, const UIState& state);
    /// Returns how many pixels an animation has still to move the child towards `side`, until it is
    /// where the layout has placed it. At most the space between the paddings; 0 for null.
    int GetRemainingMove(const UIComponent* child, int side) const;
    /// Returns how many pixels beyond the padding at `side` the focused child ends, if the list
    /// still scrolls to it. A pass fills the list that far, so that it keeps the child.
    int GetSpaceToFocus(int side) const;
    /// Returns how many pixels of further items a failed focus search lays out: a third of the
    /// list.
    int GetFocusSearchReach() const;

    /// Returns null if the list has none.
    UIStickHelper* GetStickHelper() const;

    // The jump. -----------------------------------------------------------------------------------

    /// The item to which the next pass jumps.
    struct Jump {
        /// Returns whether the jump places the item at an offset. Otherwise it only makes the item
        /// visible.
        bool HasOffset() const { return offset != INVALID_OFFSET; }

        int position = -1;            // -1 if there is no jump
        int offset = INVALID_OFFSET;  // distance from the padding at the head, in pixels
        bool hadItem = false;         // whether the item existed when the jump was requested
    };

    bool HasPendingJump() const override { return jump_.position != -1; }
    void ShiftPendingJump(Vector2<int> offset) override;
    /// Returns whether this pass has to jump, and makes the position of the jump valid: see
    /// ScrollToPosition. If there is no jump, a list with a stick helper jumps to its resting
    /// child, so that this stays aligned. Returns false in a pre-layout.
    bool ResolvePendingJump(const UIState& state);
    /// Returns the coordinate at which the jump places the item's edge at this side. Without an
    /// offset, that is the edge of the padding.
    int GetJumpCoordinate(int side) const;
    /// Returns how far the children have to move to show this one: until it is wholly visible, or 0
    /// if it is too long for that. In a list with a stick helper, they move until it is aligned,
    /// and it becomes the resting child.
    int PrepareToShow(UIComponent* child) const;
    void SetPendingJump(int position, int offset);
    void ClearPendingJump();
    /// Ends the jump. If the end of the list has stopped the item before its offset, the stick
    /// helper may complete the jump after the layout, by an overscroll.
    void FinishPendingJump();

    // The last layout. ----------------------------------------------------------------------------

    /// What the next pass has to know of the last one, to keep the items in their places if the
    /// layout direction, the reverse flag or the paddings have changed since.
    struct LastLayout {
        int paddingEdge = 0;    // GetPaddingEdge of the side from which the pass filled the list
        bool rtl = false;       // the value of IsLayoutRTL
        bool reversed = false;  // the value of shouldReverseLayout_
    };
    /// Called at the end of a pass that has filled the list from `loadingSide` on.
    void RecordLayout(int loadingSide);

    // Keeping an item in view. --------------------------------------------------------------------

    /// An item that a pass has to keep in view.
    struct ItemToKeepInView {
        int position = -1;
        /// The distance from the padding at the head, for an item that was only partly visible. The
        /// jump must not show more of it, or the user could not scroll away from the item while the
        /// data keep changing. Not set if the length of the list has changed.
        int offset = INVALID_OFFSET;
    };
    /// Returns the item that this pass has to keep: the one that a finger drags, or else the one
    /// with the focus, if enough of it is visible or the list scrolls to it. Its position is -1 if
    /// there is none, if it was removed, in a pre-layout, before a jump, and during other scrolls.
    ItemToKeepInView FindItemToKeep(const UIState& state) const;
    /// If the pass has not kept the item, makes it the target of a jump and returns true. The pass
    /// then has to run once more.
    bool JumpToItemIfLost(const ItemToKeepInView& kept);
    /// Returns the item that a finger drags, or null.
    const UIComponentOwner* GetDraggedItem() const;

    std::shared_ptr<UIOrientationHelper> orientationHelper_;  // along the axis; never null
    /// Whether the first item lies at the end, by the setting or by the layout direction.
    bool shouldReverseLayout_ = false;
    Jump jump_;
    LastLayout lastLayout_;

private:
    /// Returns the position to which the list has to jump so that the resting child stays aligned,
    /// or -1. The stick helper forgets that child, unless the list stays at its end.
    int TakeRestingPosition(const UIState& state) const;
    /// Returns whether the list still scrolls to the focused child.
    bool IsScrollingTo(const UIComponent& focused) const;
    /// Returns whether the list scrolls, but not to the focused child, which may be null.
    bool IsScrollingElsewhere(const UIComponent* focused) const;
    /// Returns whether enough of the child is visible for the focus: the whole child in a list with
    /// a stick helper, or else any part. `spaceChange` is the number of pixels by which the list
    /// has grown since the last pass; pass it to judge by what was visible then.
    bool IsShownEnough(UIComponent& child, int spaceChange = 0) const;
    /// `compute` is one of the functions of UIScrollBarAssistant.
    template <typename Compute>
    int ComputeScrollValue(const std::shared_ptr<UIState>& state, Compute compute) const;

    const char* logName_;
    bool reverseLayout_ = false;
};

}  // namespace KIVO::QOR
