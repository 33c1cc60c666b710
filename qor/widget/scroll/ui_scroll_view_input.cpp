// The input of a scroll view: fingers, wheel, crown and the accessibility service.
#include "qor/device/barrierfree_records.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {

// Which gestures the view takes. ------------------------------------------------------------------

bool UIScrollView::CanBeScrolledByWheel(DragDirection direction) const {
    // The content moves in this direction, as under a finger. So UP leads towards its lower end.
    switch (direction) {
        case DragDirection::UP:
            return scrollY_ != ComputeVerticalScrollRange();
        case DragDirection::DOWN:
            return scrollY_ != 0;
        case DragDirection::LEFT:
            return scrollX_ != ComputeHorizontalScrollRange();
        case DragDirection::RIGHT:
            return scrollX_ != 0;
    }
    return true;
}

bool UIScrollView::IsChildGestureAllowed() const {
    return scroller_.IsChildGestureAllowed(GetMainAxis());
}

// Drags. ------------------------------------------------------------------------------------------

Vector2<int> UIScrollView::AlongDragAxes(const Vector2<int>& vector) const {
    const DragMode mode = GetDragMode();
    return {mode == DragMode::BOTH || mode == DragMode::HORIZONTAL ? vector.x : 0,
            mode == DragMode::BOTH || mode == DragMode::VERTICAL ? vector.y : 0};
}

void UIScrollView::HandleScrollDown(const DragInfo& /*info*/) {
    smoothScroll_ = nullptr;
    scroller_.HandleDown();
}

void UIScrollView::HandleScrollStart(const DragInfo& info) {
    smoothScroll_ = nullptr;
    // After the drag, springs and friction move the content, except in central scroll mode.
    scroller_.HandleStart(info, /*physical=*/!GetCentralScrollMode());
    // A pause is a scroll position that stops a scroll. If the content has stopped at one, this
    // drag can go on from there.
    pausesX_.Release(scrollX_);
    pausesY_.Release(scrollY_);
}

void UIScrollView::HandleScrollUpdate(const DragInfo& info) {
    const Vector2<int> step =
        scroller_.Damp(AlongDragAxes(scroller_.Advance(TruncToInt(info.updatePoint))));
    ScrollTo(SaturatingAdd(scrollX_, step.x), SaturatingAdd(scrollY_, step.y));
}

void UIScrollView::HandleScrollEnd(const DragInfo& info) {
    scroller_.HandleEnd();
    const auto velocity = scroller_.GetFlingVelocity(AlongDragAxes(TruncToInt(info.velocity)));
    // The velocity is 0 on an axis along which the content is pulled beyond its end. If the content
    // is flung along the other axis, the fling also brings it back.
    const bool flingsAcross = velocity && IsOverscrolled();
    if (!flingsAcross && ApplyReboundEffect()) {
        return;
    }
    if (velocity) {
        StartFling(*velocity);
    } else {
        scroller_.Rest();
    }
}

void UIScrollView::HandleScrollCancel(const DragInfo& /*info*/) {
    if (!ApplyReboundEffect()) {
        SetScrollState(ScrollState::IDLE);
    }
}

bool UIScrollView::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    scroller_.StartNonTouchDrag(event);
    return true;
}

bool UIScrollView::OnNonTouchScrollUpdate(const MultimodalEventImpl& /*event*/, float dx,
                                          float dy) {
    scroller_.nonTouchScroller.MoveDrag(GetMainAxis(), dx, dy);
    return true;
}

bool UIScrollView::OnNonTouchScrollEnd() {
    scroller_.crownTicks.EndRotation();
    scroller_.nonTouchScroller.EndDrag();
    return true;
}

// Accessibility. ----------------------------------------------------------------------------------

void UIScrollView::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIStackLayout::InitBarrierfreeEventImpl(event);
    event.scrollable = IsScrollable();
    event.scrollX = scrollX_;
    event.scrollY = scrollY_;
    event.maxScrollX = ComputeHorizontalScrollRange();
    event.maxScrollY = ComputeVerticalScrollRange();
}

void UIScrollView::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIStackLayout::InitBarrierfreeNodeInfoImpl(info);
    if (!IsEnabled()) {
        return;
    }
    info.scrollable = IsScrollable();
    if (!info.scrollable) {
        return;
    }
    if (const Vector2<int> end = GetScrollRange(); scrollX_ < end.x || scrollY_ < end.y) {
        info.actions.push_back(BarrierfreeAction::SCROLL_FORWARD);
    }
    if (scrollX_ > 0 || scrollY_ > 0) {
        info.actions.push_back(BarrierfreeAction::SCROLL_BACKWARD);
    }
}

bool UIScrollView::PerformBarrierfreeActionImpl(BarrierfreeAction& action) {
    if (UIStackLayout::PerformBarrierfreeActionImpl(action)) {
        return true;
    }
    const bool forward = action.type == BarrierfreeAction::SCROLL_FORWARD;
    if (!IsEnabled() || (!forward && action.type != BarrierfreeAction::SCROLL_BACKWARD)) {
        return false;
    }
    const LayoutAxis main = GetMainAxis();
    const int page = main.Of(GetWidth(), GetHeight());
    const Vector2<int> delta = main.Join(forward ? page : SaturatedInt(-int64_t{page}), 0);
    SmoothScrollBy(delta.x, delta.y);
    return true;
}

}  // namespace KIVO::QOR
