#include "qor/list/scroll/ui_decelerate_smooth_scroller.h"

#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {
namespace {

/// Until its target is laid out, the scroller moves the list with this part of the fling's
/// velocity. The final scroll then begins with the same velocity.
constexpr float SEEK_FACTOR = 0.45f;
constexpr float MILLISECONDS_PER_SECOND = 1000;

float SeekSpeed(const UIDecelerateStickHelper& helper) {
    return std::fabs(static_cast<float>(helper.GetInitSpeed())) * SEEK_FACTOR;
}

}  // namespace

UIDecelerateSmoothScroller::UIDecelerateSmoothScroller(UIListComponent* list,
                                                       UIDecelerateStickHelper* helper)
    : StickScroller(list, helper),
      decelerateHelper_(helper),
      interpolator_(std::make_shared<WatchDecelerateInterpolator>()) {}

void UIDecelerateSmoothScroller::OnSeekTargetStep(int dx, int dy,
                                                  const std::shared_ptr<UIState>& state,
                                                  const std::shared_ptr<SmoothAction>& action) {
    // The base class subtracts each step from the distance that the running scroll has still to go.
    // A step that leads away from the target would make that distance longer, so ignore it. But if
    // the list is empty, the base class has to stop the scroller.
    const bool leadsAway = dx * targetVector_.x < 0 || dy * targetVector_.y < 0;
    if (!leadsAway || GetChildCount() == 0) {
        StickScroller::OnSeekTargetStep(dx, dy, state, action);
    }
}

int UIDecelerateSmoothScroller::CalculateTimeForSeeking() {
    float speed = 0;
    if (decelerateHelper_) {
        // The final scroll then begins with the speed of the seeking, and not with the fling's.
        decelerateHelper_->SetIsFindTargetNeeded(true);
        speed = SeekSpeed(*decelerateHelper_);
    }
    return speed > 0 ? TruncToInt(std::ceil(SEEK_DISTANCE * MILLISECONDS_PER_SECOND / speed))
                     : StickScroller::CalculateTimeForSeeking();
}

void UIDecelerateSmoothScroller::SetFinalScroll(Vector2<int> distance,
                                                const std::shared_ptr<SmoothAction>& action) {
    if (!decelerateHelper_ || action == nullptr || distance == Vector2<int>()) {
        StickScroller::SetFinalScroll(distance, action);
        return;
    }
    const UIDecelerateStickHelper& helper = *decelerateHelper_;
    const bool hadToSeek = helper.IsFindTargetNeeded();
    const float speed = hadToSeek ? std::trunc(SeekSpeed(helper))
                                  : helper.GetInitSpeed() * UIDecelerateStickHelper::FLING_FACTOR;
    interpolator_->StartLanding(speed, helper.IsVerticalScroll() ? distance.y : distance.x);
    if (interpolator_->GetDuration() > 0) {
        action->Update(distance.x, distance.y, interpolator_->GetDuration(), interpolator_);
    }
}

}  // namespace KIVO::QOR
