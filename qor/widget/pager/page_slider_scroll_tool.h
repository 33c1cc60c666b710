#pragma once

#include "qor/scroll/scroller.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {

/// The spring that settles a slider's holder on a page.
class UIPageSlider::ScrollTool : public Scroller {
public:
    ScrollTool(UIPageSlider& slider, UIComponent& holder);

    void Settle(int from, int target, int velocity);
    /// Covers what is left of the way, and ends there.
    void Redirect(int target) { target_ = target; }
    /// The holder was put there: a settle that runs has nothing left to do but to end.
    void JumpTo(int offset);
    int GetTarget() const { return target_; }

private:
    void OnUpdate() override;

    UIPageSlider& slider_;
    int target_ = 0;
    bool forward_ = true;  // towards greater offsets
};

}  // namespace KIVO::QOR
