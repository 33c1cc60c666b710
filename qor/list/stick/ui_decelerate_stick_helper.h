#pragma once

#include <memory>

#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/list/stick/watch_decelerate_interpolator.h"

namespace KIVO::QOR {

/// A linear helper for flings that lose their speed exponentially. From that it computes how many
/// items a fling covers, and how the list slows down at the target. It has no type id of its own,
/// so type checks treat it as a UILinearStickHelper.
class UIDecelerateStickHelper : public UILinearStickHelper {
public:
    /// The fling starts with this share of the velocity that the list reports.
    static constexpr float FLING_FACTOR = 0.6f;

    const SelfReference<UIDecelerateStickHelper>& GetSelfReference() const { return self_; }

    int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                int velocityY) override;
    /// Ignores the velocities, and uses those of the last call of FindTargetStickPosition.
    int CalculateNextPositionDiffForFling(UIListLayoutManager* manager,
                                          const UIOrientationHelper& helper, int velocityX,
                                          int velocityY) override;
    std::shared_ptr<UISmoothScroller> CreateScroller(UIListLayoutManager* manager) override;

    // The last fling. -----------------------------------------------------------------------------
    //
    // Used by UIDecelerateSmoothScroller.

    /// Returns the velocity on the axis that scrolls.
    int GetInitSpeed() const { return initSpeed_; }
    void SetIsVerticalScroll(bool vertical) { verticalScroll_ = vertical; }
    bool IsVerticalScroll() const { return verticalScroll_; }
    /// Set by the scroller if the target was not laid out, so that the scroller had to seek it.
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
