#include "qor/list/scroll/ui_linear_smooth_scroller.h"

#include <algorithm>
#include <cmath>

#include "qor/component/ui_margin_layout_config.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/layout/ui_orientation_helper.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "qoranimation/interpolators.h"

namespace KIVO::QOR {
namespace {

constexpr float MILLISECONDS_PER_INCH = 25;
/// To reach an item that is not laid out, the list scrolls in stretches of SEEK_DISTANCE. Each
/// requests a longer scroll than it needs, so that the next begins before the list comes to rest.
constexpr float SEEK_EXTRA_RATIO = 1.2f;
/// The duration of a scroll at constant speed, divided by that of a scroll that slows down to rest.
constexpr double LINEAR_SHARE_OF_DECELERATION = 0.3356;

}  // namespace

UILinearSmoothScroller::UILinearSmoothScroller(UIListComponent* list)
    : linearInterpolator_(std::make_shared<LinearInterpolator>()),
      decelerateInterpolator_(std::make_shared<DecelerateInterpolator>()),
      listComponent_(list) {}

// Seeking. ----------------------------------------------------------------------------------------

void UILinearSmoothScroller::OnStop() {
    remainingDx_ = 0;
    remainingDy_ = 0;
    targetVector_ = {};
}

void UILinearSmoothScroller::OnSeekTargetStep(int dx, int dy,
                                              const std::shared_ptr<UIState>& /*state*/,
                                              const std::shared_ptr<SmoothAction>& action) {
    if (GetChildCount() == 0) {
        SetTargetPosition(NO_TARGET);  // so OnAnimation stops the scroller
        return;
    }
    const Vector2<float> direction = ComputeSmoothScrollForPosition(GetTargetPosition());
    if (direction.x * targetVector_.x < 0 || direction.y * targetVector_.y < 0) {
        // The last step was longer than the list, and so has passed the target without laying it
        // out. Scrolling back might pass it again.
        if (listComponent_ && action != nullptr) {
            listComponent_->GetListFlinger()->Stop();
            action->JumpTo(GetTargetPosition());
        }
        return;
    }
    remainingDx_ = ClampApplyScroll(remainingDx_, dx);
    remainingDy_ = ClampApplyScroll(remainingDy_, dy);
    if (remainingDx_ == 0 && remainingDy_ == 0) {  // the present stretch is used up
        UpdateActionForInterimTarget(action);
    }
}

int UILinearSmoothScroller::ClampApplyScroll(int remaining, int delta) {
    const int left = SaturatingSubtract(remaining, delta);
    return int64_t{remaining} * left > 0 ? left : 0;
}

void UILinearSmoothScroller::UpdateActionForInterimTarget(
    const std::shared_ptr<SmoothAction>& action) {
    if (action == nullptr) {
        return;
    }
    Vector2<float> direction = ComputeSmoothScrollForPosition(GetTargetPosition());
    if (direction == Vector2<float>()) {
        action->JumpTo(GetTargetPosition());
        Stop();
        return;
    }
    Normalize(&direction);
    targetVector_ = direction;
    remainingDx_ = TruncToInt(SEEK_DISTANCE * direction.x);
    remainingDy_ = TruncToInt(SEEK_DISTANCE * direction.y);
    action->Update(TruncToInt(remainingDx_ * SEEK_EXTRA_RATIO),
                   TruncToInt(remainingDy_ * SEEK_EXTRA_RATIO),
                   TruncToInt(CalculateTimeForSeeking() * SEEK_EXTRA_RATIO), linearInterpolator_);
}

// The last scroll. --------------------------------------------------------------------------------

void UILinearSmoothScroller::OnTargetFound(UIComponent* target,
                                           const std::shared_ptr<UIState>& /*state*/,
                                           const std::shared_ptr<SmoothAction>& action) {
    // The scroll has to align the item. Otherwise the stick helper would align it, or another one,
    // with a second scroll.
    if (UIStickHelper* helper = listComponent_ ? listComponent_->GetStickHelper() : nullptr) {
        Vector2<int> offset;
        helper->CalculateDistanceToFinalStick(GetListLayoutManager(), target, &offset);
        Decelerate(offset.x, offset.y, TruncToInt(std::hypot(offset.x, offset.y)), action);
        return;
    }
    // To move the item by (dx, dy) on the screen, the list has to scroll by (-dx, -dy).
    const int64_t dx = CalculateDxToMakeVisible(target, GetHorizontalStickPreference());
    const int64_t dy = CalculateDyToMakeVisible(target, GetVerticalStickPreference());
    Decelerate(SaturatedInt(-dx), SaturatedInt(-dy), TruncToInt(std::hypot(dx, dy)), action);
}

void UILinearSmoothScroller::Decelerate(int dx, int dy, int distance,
                                        const std::shared_ptr<SmoothAction>& action) {
    const int time = CalculateTimeForDeceleration(distance);
    if (time > 0 && action != nullptr) {
        action->Update(dx, dy, time, decelerateInterpolator_);
    } else if (IsRunning() && listComponent_) {
        // The target is in place. The running stretch would move it out of view again.
        listComponent_->GetListFlinger()->Stop();
    }
}

int UILinearSmoothScroller::CalculateDxToMakeVisible(UIComponent* view, int stickPreference) const {
    return CalculateDistanceToMakeVisible(X_AXIS, view, stickPreference);
}

int UILinearSmoothScroller::CalculateDyToMakeVisible(UIComponent* view, int stickPreference) const {
    return CalculateDistanceToMakeVisible(Y_AXIS, view, stickPreference);
}

int UILinearSmoothScroller::CalculateDistanceToMakeVisible(const LayoutAxis& axis,
                                                           UIComponent* view,
                                                           int stickPreference) const {
    UIListLayoutManager* manager = GetListLayoutManager();
    if (manager == nullptr || view == nullptr ||
        !IsInstanceOf<UIMarginLayoutConfig>(view->GetLayoutConfig()) ||
        !axis.Of(manager->CanScrollHorizontally(), manager->CanScrollVertically())) {
        return 0;
    }
    const UIOrientationHelper helper(manager, axis);
    return CalculateDtToFit(helper.GetOuterStart(*view), helper.GetOuterEnd(*view),
                            helper.GetStartAfterPadding(), helper.GetEndAfterPadding(),
                            stickPreference);
}

int UILinearSmoothScroller::CalculateDtToFit(int viewStart, int viewEnd, int boxStart, int boxEnd,
                                             int stickPreference) {
    const int toStart = SaturatingSubtract(boxStart, viewStart);
    const int toEnd = SaturatingSubtract(boxEnd, viewEnd);
    switch (stickPreference) {
        case STICK_TO_START:
            return toStart;
        case STICK_TO_END:
            return toEnd;
        case STICK_TO_ANY:
            // `toStart` is positive if the view begins before the box, and `toEnd` is negative if
            // the view ends behind it.
            return toStart > 0 ? toStart : std::min(toEnd, 0);
        default:
            return 0;
    }
}

// Times. ------------------------------------------------------------------------------------------

float UILinearSmoothScroller::CalculateSpeedPerPixel() {
    const float dpi = listComponent_ ? listComponent_->GetDensityDpi() : 0;
    return dpi != 0 ? MILLISECONDS_PER_INCH / dpi : 0;
}

float UILinearSmoothScroller::GetSpeedPerPixel() {
    if (!speedPerPixel_) {
        speedPerPixel_ = CalculateSpeedPerPixel();
    }
    return *speedPerPixel_;
}

int UILinearSmoothScroller::CalculateTimeForScrolling(int distance) {
    return TruncToInt(std::ceil(std::fabs(static_cast<float>(distance)) * GetSpeedPerPixel()));
}

int UILinearSmoothScroller::CalculateTimeForDeceleration(int distance) {
    return TruncToInt(
        std::ceil(CalculateTimeForScrolling(distance) / LINEAR_SHARE_OF_DECELERATION));
}

}  // namespace KIVO::QOR
