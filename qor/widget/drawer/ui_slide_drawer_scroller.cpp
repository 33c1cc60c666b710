#include "qor/widget/drawer/ui_slide_drawer_scroller.h"

#include <algorithm>
#include <memory>

#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qoranimation/interpolators.h"

namespace KIVO::QOR {

UISlideDrawerScroller::UISlideDrawerScroller(UISlideDrawer& slideDrawer)
    : ScrollHelper(std::make_shared<CubicBezierInterpolator>(0.2f, 0.0f, 0.2f, 1.0f),
                   /*flywheel=*/true),
      slideDrawer_(slideDrawer) {
    timer_.SetCallback([this] { OnUpdate(); });
}

void UISlideDrawerScroller::Begin(LayoutAxis axis, const DragInfo& info, int ms) {
    axis_ = axis;
    info_ = info;
    SetDuration(ms > 0 ? ms : DEFAULT_DURATION);
    timer_.Start();
}

void UISlideDrawerScroller::StartScrollAlong(LayoutAxis axis, const DragInfo& info, int start,
                                             int delta, int ms) {
    Begin(axis, info, ms);
    const Vector2<int> from = axis.Join(start, 0);
    const Vector2<int> distance = axis.Join(delta, 0);
    StartScroll(from.x, from.y, distance.x, distance.y, /*velocityX=*/0, /*velocityY=*/0);
}

void UISlideDrawerScroller::FlingAlong(LayoutAxis axis, const DragInfo& info, int start,
                                       int velocity, int min, int max) {
    Begin(axis, info, DEFAULT_DURATION);
    if (axis.IsVertical()) {
        Fling(/*startX=*/0, start, /*velocityX=*/0, velocity, /*minX=*/0, /*maxX=*/0, min, max);
    } else {
        Fling(start, /*startY=*/0, velocity, /*velocityY=*/0, min, max, /*minY=*/0, /*maxY=*/0);
    }
}

void UISlideDrawerScroller::AbortAnimation() {
    ScrollHelper::AbortAnimation();
    timer_.Stop();
}

bool UISlideDrawerScroller::IsClosing() const {
    const int64_t remaining = int64_t{axis_.Of(GetFinal())} - slideDrawer_.GetCurrentOffset();
    // The open offset has the sign of the way that opens the drawer.
    return timer_.IsActive() && remaining * slideDrawer_.GetOpenOffset() < 0;
}

// Do not hold the SyncMutex here, the lock under which scenes are drawn: each step calls listeners
// of the application, which may wait for the thread that draws.
void UISlideDrawerScroller::OnUpdate() {
    DragInfo step = info_;
    if (!ComputeScrollOffset()) {
        slideDrawer_.AlignAfterScroll(step);
        return;
    }
    // If the scroll has gone beyond the open or the closed place, the step ends at that place.
    const int position = axis_.Of(GetCurrent());
    const auto [min, max] = std::minmax({0, slideDrawer_.GetOpenOffset()});
    const int target = std::clamp(position, min, max);
    const int stepToTarget = target - slideDrawer_.GetCurrentOffset();
    // From there, try only one pixel more: the drawer refuses that step, which ends the movement. A
    // step longer than the drawer would close the drawer instead.
    const int stepBeyond = std::clamp(position - target, -1, 1);
    (axis_.IsVertical() ? step.deltaY : step.deltaX) =
        stepToTarget != 0 ? stepToTarget : stepBeyond;
    // If the drawer refuses the step, it stops this scroller and then calls its listeners, which
    // may start the scroller again.
    slideDrawer_.SlideByDragInfo(step, /*byFinger=*/false);
}

}  // namespace KIVO::QOR
