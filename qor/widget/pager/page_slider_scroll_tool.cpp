#include "qor/widget/pager/page_slider_scroll_tool.h"

#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {

UIPageSlider::ScrollTool::ScrollTool(UIPageSlider& slider, UIComponent& holder)
    : Scroller(holder), slider_(slider) {
    InitPhysical(/*enable=*/true);  // makes StartScroll a spring
    SetDuration(slider.switchTime_);
}

// The spring uses the X axis of the scroller for both orientations.
void UIPageSlider::ScrollTool::Settle(int from, int target, int velocity) {
    target_ = target;
    offsetGrows_ = from <= target;
    StartScroll(from, /*startY=*/0, SaturatingSubtract(target, from), /*dy=*/0, velocity,
                /*velocityY=*/0);
}

void UIPageSlider::ScrollTool::JumpTo(int offset) {
    target_ = offset;
    // Unlike Scroller::AbortAnimation, this keeps the timer running: the next OnUpdate finishes the
    // settle.
    ScrollHelper::AbortAnimation();
}

void UIPageSlider::ScrollTool::OnUpdate() {
    if (ComputeScrollOffset()) {
        // Count back from the target, which Redirect may have moved.
        const int remaining = SaturatingSubtract(GetFinal().x, GetCurrent().x);
        slider_.OnSettleMoved(SaturatingSubtract(target_, remaining), target_, offsetGrows_);
        return;
    }
    if (slider_.currentOffset_ != target_) {
        LogError("%s Incorrect, finish %d, dest %d, state %d", __func__, slider_.currentOffset_,
                 target_, slider_.state_);
    }
    slider_.FinishSettle();
}

}  // namespace KIVO::QOR
