// The linear layout manager between two passes: scrolling, recycling, jumps and prefetching.
#include <algorithm>
#include <cstdlib>

#include "base/logger.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

// Scrolling. --------------------------------------------------------------------------------------

int UIListLinearLayoutManager::ScrollHorizontallyBy(
    int dx, const std::shared_ptr<UICachePolicy>& cachePolicy,
    const std::shared_ptr<UIState>& state) {
    return IsVertical() ? 0 : ScrollBy(dx, cachePolicy, state);
}

int UIListLinearLayoutManager::ScrollVerticallyBy(int dy,
                                                  const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                  const std::shared_ptr<UIState>& state) {
    if (!IsVertical()) {
        return 0;
    }
    const int scrolled = ScrollBy(dy, cachePolicy, state);
    // On a watch, the scale of an item depends on its distance from the middle of the list.
    centralScaling_.UpdateLayout(*this);
    return scrolled;
}

int UIListLinearLayoutManager::ScrollBy(int delta,
                                        const std::shared_ptr<UICachePolicy>& cachePolicy,
                                        const std::shared_ptr<UIState>& state) {
    if (!RequirePolicyAndState(cachePolicy, state, __func__) || delta == 0 ||
        GetShownChildCount() == 0) {
        return 0;
    }
    const int side = delta > 0 ? END : START;
    const int distance = std::abs(std::clamp(delta, -MAX_SCROLL, MAX_SCROLL));

    // 1. Fill the list at the side to which it scrolls. The fill recycles the children that will
    // leave the view at the other side.
    LayoutState cursor = SetLayoutStateByRequiredSpace(side, distance, FillReason::SCROLL, *state);
    // The list can scroll until its last child ends at the padding.
    const int64_t scrollableBeforeFill = cursor.scrollingOffset_;
    const int addedLength = FillChildToAvailableSpace(cachePolicy, cursor, state);
    const int scrollable = SaturatedInt(scrollableBeforeFill + addedLength);
    LogInfo("UIListLinearLayoutManager:%s consumed:%d", __func__, scrollable);
    if (scrollable < 0) {  // the children end before the padding
        return 0;
    }

    // 2. Move all children, as far as there are items.
    const int scrolled = side * std::min(distance, scrollable);
    orientationHelper_->OffsetChildrenView(-scrolled);
    lastScrollDelta_ = scrolled;
    LogInfo("UIListLinearLayoutManager:%s scrolled:%d", __func__, scrolled);
    return scrolled;
}

int UIListLinearLayoutManager::MoveChildrenBy(int offset,
                                              const std::shared_ptr<UICachePolicy>& cachePolicy,
                                              const std::shared_ptr<UIState>& state) {
    return -ScrollBy(-offset, cachePolicy, state);
}

// Recycling. --------------------------------------------------------------------------------------

void UIListLinearLayoutManager::AdvanceScrollingOffset(
    LayoutState& cursor, int consumed, const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (!cursor.IsForScroll()) {
        return;
    }
    // `availableSpace_` is negative if more was filled than the scroll needs. The list does not
    // scroll that far.
    cursor.scrollingOffset_ =
        SaturatingAdd(cursor.scrollingOffset_, consumed, std::min(0, cursor.availableSpace_));
    CacheByLayoutState(cachePolicy, cursor);
}

void UIListLinearLayoutManager::CacheByLayoutState(
    const std::shared_ptr<UICachePolicy>& cachePolicy, const LayoutState& cursor) {
    const int scrollable = cursor.scrollingOffset_;
    if (!cursor.recycle_ || cursor.infinite_ || scrollable < 0) {
        return;
    }
    // What is now at this coordinate will be at the edge of the list after the scroll. Children
    // that lie wholly behind it leave the view.
    const int side = cursor.layoutDirection_;
    const int edge = side == END ? scrollable : orientationHelper_->GetEnd() - scrollable;
    const int count = GetShownChildCount();
    const int first = IndexClosestTo(-side);
    const int step = -side == GetHeadSide() ? 1 : -1;  // from the outermost child inwards
    // In a grid, recycle only whole groups: a fill would not complete a group of which a part is
    // left.
    int firstOfGroup = first;
    for (int index = first; index >= 0 && index < count; index += step) {
        const UIComponent* child = GetShownChildOfIndex(index);
        if (!HasSameEdges(child, GetShownChildOfIndex(firstOfGroup))) {
            firstOfGroup = index;
        }
        if (StaysInView(child, side, edge)) {
            CacheChildrenByIndex(cachePolicy, first, firstOfGroup);
            return;
        }
    }
    // No child stays in view only if the list has no length. It keeps its children then.
}

bool UIListLinearLayoutManager::HasSameEdges(const UIComponent* child,
                                             const UIComponent* other) const {
    return child != nullptr && other != nullptr &&
           GetChildEdge(child, START) == GetChildEdge(other, START) &&
           GetChildEdge(child, END) == GetChildEdge(other, END);
}

bool UIListLinearLayoutManager::StaysInView(const UIComponent* child, int side, int edge) const {
    if (child == nullptr) {
        return false;
    }
    const auto isInView = [=](int childEdge) {
        return side == END ? childEdge > edge : childEdge < edge;
    };
    // While an animation moves the child to its place, it may still be drawn further at this side.
    const bool isChildInView =
        isInView(SaturatingAdd(GetChildEdge(child, side), side * GetRemainingMove(child, -side)));
    const bool isBoundingBoxInView =
        isInView(side == END ? orientationHelper_->GetTransformedEndWithAdornment(child)
                             : orientationHelper_->GetTransformedStartWithAdornment(child));
    LogInfo("UIListLinearLayoutManager:%s,checkMoveOut:%d,checkTransformed:%d",
            "CacheByLayoutState", isChildInView, isBoundingBoxInView);
    // An item without length stays too. A recycled one could not request a layout when it gets
    // content.
    const bool isEmptyAtEdge =
        GetChildEdge(child, side) == edge && GetChildEdge(child, -side) == edge;
    return isChildInView || isBoundingBoxInView || isEmptyAtEdge;
}

void UIListLinearLayoutManager::CacheChildrenByIndex(
    const std::shared_ptr<UICachePolicy>& cachePolicy, int startIndex, int endIndex) {
    // Begin with the highest index, so that the other indices stay valid.
    const int highest = endIndex > startIndex ? endIndex - 1 : startIndex;
    for (int i = 0; i < std::abs(endIndex - startIndex); ++i) {
        RemoveAndCacheViewOfIndex(highest - i, cachePolicy);
    }
}

// Jumps. ------------------------------------------------------------------------------------------

void UIListLinearLayoutManager::PrepareForDrop(UIComponent& view, UIComponent& target, int /*x*/,
                                               int /*y*/) {
    ResolveShouldLayoutReverse();
    // An item that was dragged towards the head will begin where the target begins, and one that
    // was dragged the other way will end where the target ends.
    const int side = GetHeadSide();
    const int targetPosition = GetLayoutPosition(&target);
    const int64_t offset = GetLayoutPosition(&view) >= targetPosition
                               ? GetSpaceToPadding(side, GetChildEdge(&target, side))
                               : int64_t{GetSpaceToPadding(side, GetChildEdge(&target, -side))} -
                                     orientationHelper_->GetAdornedMeasurement(&view);
    ScrollToPositionWithOffset(targetPosition, SaturatedInt(offset));
}

Vector2<float> UIListLinearLayoutManager::ComputeSmoothScrollForPosition(int position) {
    const UIComponent* first = GetShownChildOfIndex(0);
    if (first == nullptr) {
        return {};
    }
    return GetAxis().Join(static_cast<float>(SideOfPosition(position, GetLayoutPosition(first))),
                          0.0f);
}

// Prefetching. ------------------------------------------------------------------------------------

void UIListLinearLayoutManager::GatherAdjacentPrefetchPositions(
    int dx, int dy, const std::shared_ptr<UIState>& state, UILayoutPrefetchRegistry* registry) {
    const int delta = GetAxis().Of(dx, dy);
    if (registry == nullptr || state == nullptr || delta == 0 || GetShownChildCount() == 0) {
        return;
    }
    LayoutState cursor = SetLayoutStateByRequiredSpace(delta > 0 ? END : START,
                                                       SaturatedInt(std::abs(int64_t{delta})),
                                                       FillReason::SCROLL, *state);
    GatherPrefetchPositionForLayoutState(state, cursor, registry);
}

void UIListLinearLayoutManager::GatherPrefetchPositionForLayoutState(
    const std::shared_ptr<UIState>& state, LayoutState& cursor,
    UILayoutPrefetchRegistry* registry) {
    if (cursor.HasMoreItemInProvider(state)) {
        registry->AddPosition(cursor.currentPosition_, std::max(0, cursor.scrollingOffset_));
    }
}

void UIListLinearLayoutManager::GatherInitialPrefetchPositions(int itemCount,
                                                               UILayoutPrefetchRegistry* registry) {
    if (registry == nullptr || itemCount <= 0) {
        return;
    }
    ResolveShouldLayoutReverse();
    // For a reversed list, this begins with the last item, although such a list shows its first
    // item first. Callers may rely on that.
    const int startPosition = shouldReverseLayout_ ? itemCount - 1 : 0;
    int position = HasPendingJump() ? jump_.position : startPosition;
    for (int i = 0; i < initialPrefetchItemCount_ && position >= 0 && position < itemCount; ++i) {
        registry->AddPosition(position, /*pixelDistance=*/0);
        position += ItemDirectionTo(END);
    }
}

}  // namespace KIVO::QOR
