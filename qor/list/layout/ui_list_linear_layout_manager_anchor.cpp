// The linear layout manager: how a pass chooses its anchor, the item from which it fills the list.
// The loading side is the one at which a new list begins.
#include <algorithm>

#include "base/logger.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

// The anchor. -------------------------------------------------------------------------------------

void UIListLinearLayoutManager::AnchorInfo::Reset() {
    position_ = -1;
    coordinate_ = INVALID_OFFSET;
    layoutFromEnd_ = false;
    valid_ = false;
}

void UIListLinearLayoutManager::AnchorInfo::AssignCoordinateFromPadding() {
    coordinate_ = GetSide() == END ? orientationHelper_->GetEndAfterPadding()
                                   : orientationHelper_->GetStartAfterPadding();
    LogInfo("AnchorInfo:%s coordinate_:%d", __func__, coordinate_);
}

void UIListLinearLayoutManager::AnchorInfo::AssignFromChildView(const UIComponent* child,
                                                                int position) {
    if (child == nullptr) {
        return;
    }
    const UIOrientationHelper& helper = *orientationHelper_;
    position_ = position;
    coordinate_ = GetSide() == END
                      ? SaturatingAdd(helper.GetAdornedEnd(child), helper.GetTotalSpaceChange())
                      : helper.GetAdornedStart(child);
}

void UIListLinearLayoutManager::AnchorInfo::AssignFromChildViewAndKeepVisibleRect(
    const UIComponent* child, int position) {
    AssignFromChildView(child, position);
    if (child == nullptr || orientationHelper_->GetTotalSpaceChange() >= 0) {
        return;
    }
    if (GetSide() == END) {
        UpdateCoordinateFromEnd(child);
    } else {
        UpdateCoordinateFromStart(child);
    }
}

/// Moves the child inwards, so that a list that has become shorter hides no more of it than before.
void UIListLinearLayoutManager::AnchorInfo::UpdateCoordinateFromStart(const UIComponent* child) {
    coordinate_ = SaturatingAdd(coordinate_, orientationHelper_->GetMoveToStayVisible(child));
}

/// The child has moved with the end of a list that has become shorter. If that hides more of its
/// start than before, moves it back, but not beyond the padding at the end.
void UIListLinearLayoutManager::AnchorInfo::UpdateCoordinateFromEnd(const UIComponent* child) {
    const UIOrientationHelper& helper = *orientationHelper_;
    const int64_t end = coordinate_;
    const int64_t start = end - helper.GetAdornedMeasurement(child);
    const int oldStart = helper.GetAdornedStart(child);
    const int64_t newlyHidden = std::min(oldStart, helper.GetStartAfterPadding()) - start;
    const int64_t spaceAtEnd = helper.GetEndAfterPadding() - end;
    coordinate_ = SaturatedInt(end + std::max<int64_t>(0, std::min(spaceAtEnd, newlyHidden)));
}

bool UIListLinearLayoutManager::AnchorInfo::IsChildViewValidAsAnchor(
    const UIComponent* child, const std::shared_ptr<UIState>& state) {
    const UIListLayoutConfig* config = GetLayoutConfig(child);
    const int position = GetLayoutPosition(child);
    return config != nullptr && !config->IsListItemRemoved() && position >= 0 &&
           position < state->GetListItemCount();
}

// The choice of the anchor. -----------------------------------------------------------------------

void UIListLinearLayoutManager::ResolveAnchorInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                  const std::shared_ptr<UIState>& state) {
    const bool isAlreadyChosen = anchorInfo_.valid_ && !HasPendingJump();
    if (isAlreadyChosen) {
        AnchorFocusedChildIfOutOfView();
        return;
    }
    anchorInfo_.Reset();
    anchorInfo_.SetSide(GetLoadingSide());
    if (!SetAnchorFromPendingData(*state) && !SetAnchorFromChildren(cachePolicy, state)) {
        anchorInfo_.AssignCoordinateFromPadding();
        anchorInfo_.position_ = loadFromEnd_ ? state->GetListItemCount() - 1 : 0;
    }
    anchorInfo_.valid_ = true;
}

void UIListLinearLayoutManager::AnchorFocusedChildIfOutOfView() {
    const UIComponent* focused = GetFocusedChild();
    if (focused != nullptr && (GetSpaceToPadding(END, GetChildEdge(focused, START)) <= 0 ||
                               GetSpaceToPadding(START, GetChildEdge(focused, END)) <= 0)) {
        anchorInfo_.AssignFromChildViewAndKeepVisibleRect(focused, GetLayoutPosition(focused));
    }
}

bool UIListLinearLayoutManager::SetAnchorFromPendingData(const UIState& state) {
    if (!ResolvePendingJump(state)) {
        return false;
    }
    anchorInfo_.position_ = jump_.position;
    if (!jump_.HasOffset()) {
        AlignAnchorForJump();
    } else {
        anchorInfo_.SetSide(GetHeadSide());
        anchorInfo_.coordinate_ = GetJumpCoordinate(GetHeadSide());
    }
    return true;
}

void UIListLinearLayoutManager::AlignAnchorForJump() {
    const auto alignTo = [this](int side) {
        anchorInfo_.SetSide(side);
        anchorInfo_.AssignCoordinateFromPadding();
    };
    // Show the target with the shortest move. If it is a child that is longer than the list, align
    // it at the loading side instead.
    const UIComponent* child = FindChildViewByPosition(jump_.position);
    if (child == nullptr) {
        const UIComponent* first = GetShownChildOfIndex(0);
        alignTo(first != nullptr ? SideOfPosition(jump_.position, GetLayoutPosition(first))
                                 : GetLoadingSide());
    } else if (orientationHelper_->GetAdornedMeasurement(child) >
               orientationHelper_->GetTotalSpace()) {
        alignTo(GetLoadingSide());
    } else if (GetSpaceToPadding(START, GetNewChildEdge(child, START)) < 0) {
        alignTo(START);
    } else if (GetSpaceToPadding(END, GetNewChildEdge(child, END)) < 0) {
        alignTo(END);
    } else {
        anchorInfo_.coordinate_ = GetNewChildEdge(child, anchorInfo_.GetSide());
    }
}

bool UIListLinearLayoutManager::SetAnchorFromChildren(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const std::shared_ptr<UIState>& state) {
    // The focused child is the best anchor. But a change of the direction moves all children, and
    // only the code for the reference child, below, computes the new coordinate.
    const bool directionChanged = shouldReverseLayout_ != lastLayout_.reversed;
    const UIComponent* focused =
        GetShownChildCount() > 0 && !directionChanged ? GetFocusedChild() : nullptr;
    if (ShouldStayAtLoadingEdge(*state, focused)) {
        return false;
    }
    if (AnchorInfo::IsChildViewValidAsAnchor(focused, state)) {
        anchorInfo_.AssignFromChildViewAndKeepVisibleRect(focused, GetLayoutPosition(focused));
        return true;
    }
    if (GetShownChildCount() == 0 || lastLoadFromEnd_ != loadFromEnd_) {
        return false;
    }
    const UIComponent* reference =
        FindReferenceChild(cachePolicy, state, /*fillsToStart=*/anchorInfo_.GetSide() == END,
                           /*traverseChildrenInReverseOrder=*/loadFromEnd_);
    LogInfo("UIListLinearLayoutManager:FindReferenceChild:%p", static_cast<const void*>(reference));
    if (reference == nullptr) {
        return false;
    }
    anchorInfo_.AssignFromChildView(reference, GetPositionToLayOutAt(reference, *state));
    if (directionChanged) {
        // The loading side has changed. The item keeps its distance: it will lie as far from the
        // padding of the new side as it lay from the padding of the old one.
        const int side = GetLoadingSide();
        const int distance =
            SaturatingSubtract(lastLayout_.paddingEdge, GetLastChildEdge(reference, -side));
        anchorInfo_.coordinate_ = SaturatingAdd(GetPaddingEdge(side), distance);
        return true;
    }
    if (!state->IsInPreLayout() && SupportsPredictiveItemAnimations() &&
        (IsOutOfBounds(reference, START) || IsOutOfBounds(reference, END))) {
        // All visible items were removed. This one, which the pre-layout has placed out of view,
        // takes their place.
        anchorInfo_.AssignCoordinateFromPadding();
    }
    return true;
}

bool UIListLinearLayoutManager::ShouldStayAtLoadingEdge(const UIState& state,
                                                        const UIComponent* focused) const {
    const int side = GetLoadingSide();
    const int paddingMove = SaturatingSubtract(GetPaddingEdge(side), lastLayout_.paddingEdge);
    const bool hasSameSpace = paddingMove == 0 && orientationHelper_->GetTotalSpaceChange() == 0;
    if (hasSameSpace && focused != nullptr) {
        return false;  // the focused child is the better anchor
    }
    const UIComponent* outermost = GetChildClosestTo(side);
    const bool wasAtLoadingEdge =
        outermost != nullptr && GetChildEdge(outermost, side) == lastLayout_.paddingEdge;
    if (!wasAtLoadingEdge || HasNewItemBeyond(*outermost, state)) {
        return false;
    }
    // All children would move with the padding of the loading side. This must not hide a part of
    // the focused child at the other side.
    return focused == nullptr ||
           GetSpaceToPadding(-side, SaturatingAdd(GetChildEdge(focused, -side), paddingMove)) >= 0;
}

bool UIListLinearLayoutManager::HasNewItemBeyond(const UIComponent& outermost,
                                                 const UIState& state) const {
    const int endOfData = loadFromEnd_ ? state.GetListItemCount() - 1 : 0;
    int position = GetLayoutPosition(&outermost);
    while (position != endOfData && FindChildViewByPosition(position) != nullptr) {
        position += loadFromEnd_ ? 1 : -1;
    }
    return FindChildViewByPosition(position) == nullptr;  // a new item has no component yet
}

UIComponent* UIListLinearLayoutManager::FindReferenceChild(
    const std::shared_ptr<UICachePolicy>& /*cachePolicy*/, const std::shared_ptr<UIState>& state,
    bool fillsToStart, bool traverseChildrenInReverseOrder) {
    const int fillSide = fillsToStart ? START : END;
    UIComponent* firstAhead = nullptr;  // beyond the side to which the fill goes
    UIComponent* lastBehind = nullptr;  // beyond the other side
    UIComponent* firstMovedOrRemoved = nullptr;
    const int count = GetShownChildCount();
    for (int i = 0; i < count; ++i) {
        UIComponent* child =
            GetShownChildOfIndex(traverseChildrenInReverseOrder ? count - 1 - i : i);
        const int position = GetLayoutPosition(child);
        if (position < 0 || position >= state->GetListItemCount()) {
            continue;
        }
        if (WasMovedOrRemoved(child)) {
            firstMovedOrRemoved = firstMovedOrRemoved != nullptr ? firstMovedOrRemoved : child;
        } else if (IsOutOfBounds(child, -fillSide)) {
            lastBehind = child;
        } else if (IsOutOfBounds(child, fillSide)) {
            firstAhead = firstAhead != nullptr ? firstAhead : child;
        } else {
            return child;
        }
    }
    if (firstAhead != nullptr) {
        return firstAhead;
    }
    return lastBehind != nullptr ? lastBehind : firstMovedOrRemoved;
}

}  // namespace KIVO::QOR
