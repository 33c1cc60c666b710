#pragma once

#include <memory>

#include "qor/list/stick/ui_decelerate_stick_helper.h"

namespace KIVO::QOR {

/// Scrolls a list to the item on which a UIDecelerateStickHelper makes it come to rest. Until the
/// item is laid out, the list moves with a part of the fling's velocity. The last scroll slows
/// down, and ends exactly where the item is aligned.
class UIDecelerateSmoothScroller : public UIStickHelper::StickScroller {
public:
    /// `list` and `helper` may be null, and may be destroyed before the scroller.
    UIDecelerateSmoothScroller(UIListComponent* list, UIDecelerateStickHelper* helper);

    /// Despite its name, returns how many milliseconds a UILinearSmoothScroller takes for a pixel.
    /// This speed is used only if the velocity of the fling is 0 or there is no helper.
    float CalculateSpeedPerPixel() override {
        return UILinearSmoothScroller::CalculateSpeedPerPixel();
    }

protected:
    /// Ignores a scroll step that leads away from the target.
    void OnSeekTargetStep(int dx, int dy, const std::shared_ptr<UIState>& state,
                          const std::shared_ptr<SmoothAction>& action) override;
    int CalculateTimeForSeeking() override;
    void SetFinalScroll(Vector2<int> distance,
                        const std::shared_ptr<SmoothAction>& action) override;

private:
    SharedDataPointer<UIDecelerateStickHelper> decelerateHelper_;
    const std::shared_ptr<WatchDecelerateInterpolator> interpolator_;
};

}  // namespace KIVO::QOR
