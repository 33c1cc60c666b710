#pragma once

#include <memory>

#include "qor/list/stick/ui_decelerate_stick_helper.h"

namespace KIVO::QOR {

/// The scroller of a UIDecelerateStickHelper. It seeks at a share of the fling's velocity, and
/// lands with a decay that ends exactly at the stick point.
class UIDecelerateSmoothScroller : public UIStickHelper::StickScroller {
public:
    /// List and helper may be null, and may be destroyed first.
    UIDecelerateSmoothScroller(UIListComponent* list, UIDecelerateStickHelper* helper);

    /// The speed of a plain linear scroller: it counts only without a helper, or without a
    /// velocity.
    float CalculateSpeedPerPixel() override {
        return UILinearSmoothScroller::CalculateSpeedPerPixel();
    }

protected:
    /// Ignores a step that leads away from the target.
    void OnSeekTargetStep(int dx, int dy, const std::shared_ptr<UIState>& state,
                          const std::shared_ptr<SmoothAction>& action) override;
    int CalculateTimeForSeeking() override;
    void Land(Vector2<int> distance, const std::shared_ptr<SmoothAction>& action) override;

private:
    SharedDataPointer<UIDecelerateStickHelper> decelerateHelper_;
    const std::shared_ptr<WatchDecelerateInterpolator> interpolator_;
};

}  // namespace KIVO::QOR
