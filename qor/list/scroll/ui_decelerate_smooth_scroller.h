#pragma once

#include <memory>

#include "qor/list/stick/ui_decelerate_stick_helper.h"

namespace KIVO::QOR {

/// The scroller of a UIDecelerateStickHelper. It seeks its target at a share of the fling's
/// velocity. Its final scroll slows down, and ends exactly at the stick point.
class UIDecelerateSmoothScroller : public UIStickHelper::StickScroller {
public:
    /// List and helper may be null, and may be destroyed first.
    UIDecelerateSmoothScroller(UIListComponent* list, UIDecelerateStickHelper* helper);

    /// Despite its name, returns how many milliseconds a plain linear scroller takes for a pixel.
    /// It counts only without a helper, or without a velocity.
    float CalculateSpeedPerPixel() override {
        return UILinearSmoothScroller::CalculateSpeedPerPixel();
    }

protected:
    /// Ignores a step that leads away from the target.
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
