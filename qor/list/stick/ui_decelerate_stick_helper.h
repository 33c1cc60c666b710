#pragma once

#include <memory>

#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/list/stick/watch_decelerate_interpolator.h"

namespace KIVO::QOR {

/// A linear helper whose flings lose their speed exponentially: that decides how many items they
/// cover, and how they land. A type check takes it for a linear one.
class UIDecelerateStickHelper : public UILinearStickHelper {
public:
    /// The share of its velocity with which a fling starts.
    static constexpr float FLING_FACTOR = 0.6f;

    const SelfReference<UIDecelerateStickHelper>& GetSelfReference() const { return self_; }

    int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                int velocityY) override;
    /// Goes by the fling that FindTargetStickPosition was last given, not by these velocities.
    int CalculateNextPositionDiffForFling(UIListLayoutManager* manager,
                                          const UIOrientationHelper& helper, int velocityX,
                                          int velocityY) override;
    std::shared_ptr<UISmoothScroller> CreateScroller(UIListLayoutManager* manager) override;

    // The last fling, for its scroller. -----------------------------------------------------------

    /// Its velocity along the axis that scrolls.
    int GetInitSpeed() const { return initSpeed_; }
    void SetIsVerticalScroll(bool vertical) { verticalScroll_ = vertical; }
    bool IsVerticalScroll() const { return verticalScroll_; }
    /// Whether its target had to be sought.
    void SetIsFindTargetNeeded(bool needed) { findTargetNeeded_ = needed; }
    bool IsFindTargetNeeded() const { return findTargetNeeded_; }

private:
    SelfReference<UIDecelerateStickHelper> self_{this};
    WatchDecelerateInterpolator interpolator_;
    int initSpeed_ = 0;
    bool findTargetNeeded_ = false;
    bool verticalScroll_ = false;
};

}  // namespace KIVO::QOR
