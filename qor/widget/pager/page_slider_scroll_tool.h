#pragma once

#include "qor/scroll/scroller.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {

/// Settles a page slider: moves its holder, the child that contains the pages, by a spring until
/// the current page is in its place. Positions are offsets of the holder on the main axis.
class UIPageSlider::ScrollTool : public Scroller {
public:
    ScrollTool(UIPageSlider& slider, UIComponent& holder);

    /// Starts a settle. `velocity` is that of the holder at the start, in pixels per second.
    void Settle(int from, int target, int velocity);
    /// Called when the pages have got other offsets. Shifts the rest of the running settle, so that
    /// it ends at `target`.
    void Redirect(int target) { target_ = target; }
    /// Called when the holder has been moved to `offset` at once. A running settle ends there with
    /// the next frame.
    void JumpTo(int offset);
    int GetTarget() const { return target_; }

private:
    void OnUpdate() override;

    UIPageSlider& slider_;
    int target_ = 0;
    bool offsetGrows_ = true;  // false for a settle towards a smaller offset
};

}  // namespace KIVO::QOR
