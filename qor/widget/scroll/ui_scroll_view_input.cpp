// What scrolls a scroll view from outside: fingers, wheel, crown and the accessibility service.
#include <cmath>
#include <utility>

#include "base/util.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {
namespace {

// In vp per second.
constexpr float MIN_FLING_VELOCITY = 50;
constexpr float MAX_VELOCITY_FOR_CHILD_GESTURES = 30;

}  // namespace

// Who gets a touch. -------------------------------------------------------------------------------

bool UIScrollView::ShouldAcceptCurrentGesture(DragDirection direction) const {
    if (reboundEffect_) {
        return true;
    }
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
    // A fling that the wheel has stopped keeps its last velocity.
    if (scroller_.IsFinished() || !scroller_.IsActive()) {
        return true;
    }
    const int velocity =
        GetMainAxis().Of(scroller_.GetFlingVelocityX(), scroller_.GetFlingVelocityY());
    return std::fabs(velocity) < Util::vp2px(MAX_VELOCITY_FOR_CHILD_GESTURES, GetDensity());
}

// Drags. ------------------------------------------------------------------------------------------

Vector2<int> UIScrollView::AlongDragAxes(const Vector2<int>& vector) const {
    const DragMode mode = GetDragMode();
    return {mode == DragMode::BOTH || mode == DragMode::HORIZONTAL ? vector.x : 0,
            mode == DragMode::BOTH || mode == DragMode::VERTICAL ? vector.y : 0};
}

void UIScrollView::SetDragging(bool dragging) {
    dragging_ = dragging;
    dragMoved_ = false;
    pausesX_.AllowRelease();
    pausesY_.AllowRelease();
}

Vector2<int> UIScrollView::AdvanceDrag(const Vector2<int>& point) {
    dragMoved_ = true;
    scroller_.ResetScrollBarFadeTimer();
    return SaturatedDifference(std::exchange(lastDragPoint_, point), point);
}

void UIScrollView::HandleScrollDown(const DragInfo& /*info*/) {
    nonTouchDrag_ = false;
    if (scroller_.IsActive()) {
        SetScrollState(ScrollState::DRAGGING);
        scroller_.AbortAnimation();
    }
}

void UIScrollView::HandleScrollStart(const DragInfo& info) {
    scroller_.InitPhysical(!GetCentralScrollMode());
    SetDragging(true);
    lastDragPoint_ = TruncToInt(info.startPoint);
    if (scroller_.IsActive()) {
        scroller_.ResetAnimation();
    }
    SetScrollState(ScrollState::DRAGGING);
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
}

void UIScrollView::HandleScrollUpdate(const DragInfo& info) {
    Vector2<int> step = AlongDragAxes(AdvanceDrag(TruncToInt(info.updatePoint)));
    if (IsOverscrolled()) {
        const auto damped = [this](int size, int delta, int overscroll) {
            return TruncToInt(scroller_.GetFollowHandValue(
                size, delta, SaturatedInt(-int64_t{overscroll}), overscrollParams_));
        };
        step = {damped(GetWidth(), step.x, overscroll_.x),
                damped(GetHeight(), step.y, overscroll_.y)};
    }
    const Vector2<int> target = SaturatedSum(ScrollOf(*this), step);
    ScrollTo(target.x, target.y);
}

void UIScrollView::HandleScrollEnd(const DragInfo& info) {
    SetDragging(false);
    if (ApplyReboundEffect()) {
        return;
    }
    const Vector2<int> velocity = AlongDragAxes(TruncToInt(info.velocity));
    const float least = Util::vp2px(MIN_FLING_VELOCITY, GetDensity());
    if (std::fabs(velocity.x) > least || std::fabs(velocity.y) > least) {
        Fling(SaturatedDifference({}, velocity));
        return;
    }
    scroller_.UpdateFadeCounts();
    SetScrollState(ScrollState::IDLE);
}

// Wheel and crown, which act as a drag. -----------------------------------------------------------

bool UIScrollView::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    if (event.sourceDevice == SourceDevice::ROTATION) {
        crownTicks_.StartRotation();
    }
    nonTouchDrag_ = true;
    DragInfo info;
    info.startPoint = Vector2<double>(lastDragPoint_.x, lastDragPoint_.y);
    HandleScrollStart(info);
    return true;
}

bool UIScrollView::OnNonTouchScrollUpdate(const MultimodalEventImpl& /*event*/, float dx,
                                          float dy) {
    const LayoutAxis main = GetMainAxis();
    DragInfo info;
    info.updatePoint =
        Vector2<double>(lastDragPoint_.x, lastDragPoint_.y) + main.Join<double>(main.Of(dx, dy), 0);
    nonTouchVelocity_.Add(TruncToInt(info.updatePoint.x), TruncToInt(info.updatePoint.y));
    HandleScrollUpdate(info);
    return true;
}

bool UIScrollView::OnNonTouchScrollEnd() {
    crownTicks_.EndRotation();
    nonTouchDrag_ = false;
    const Vector2<int> velocity = nonTouchVelocity_.Get();
    nonTouchVelocity_.Clear();
    DragInfo info;
    info.velocity = Velocity(velocity.x, velocity.y);
    HandleScrollEnd(info);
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
    if (const Vector2<int> end = GetContentExcess(); scrollX_ < end.x || scrollY_ < end.y) {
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
