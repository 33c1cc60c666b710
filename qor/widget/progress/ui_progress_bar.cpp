// The values of a progress bar, and the notifications of their changes.

#include "qor/widget/progress/ui_progress_bar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/call_if_set.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/rotation_event.h"

namespace KIVO::QOR {

namespace {

/// The name under which the host observes the progress.
constexpr char16_t OBSERVER_HANDLER[] = u"kivo.qor.components.ProgressBar$BarObserversHandler";
constexpr long long BARRIERFREE_DELAY_NS = 100'000'000;

}  // namespace

void UIProgressBar::SetMin(int min) {
    min_ = min;
    OnRangeChanged();
}

void UIProgressBar::SetMax(int max) {
    max_ = max;
    OnRangeChanged();
}

void UIProgressBar::OnRangeChanged() {
    RequestInvalidate();
    if (SnapAndClamp() && !indeterminate_) {
        // The first call may have clamped the progress to a limit between two steps: round again.
        SnapAndClamp();
        NotifyProgress(/*fromUser=*/false);
    }
}

void UIProgressBar::SetProgress(int progress) {
    if (progress != progress_) {
        SetProgressInternal(progress, /*fromUser=*/false);
    }
}

void UIProgressBar::SetSecondaryProgress(int progress) {
    if (indeterminate_ || Clamp(progress) == secondaryProgress_) {
        return;
    }
    secondaryProgress_ = Clamp(progress);
    RequestInvalidate();
}

void UIProgressBar::SetStep(int step) {
    if (step < 1) {
        return;
    }
    step_ = step;
    SnapAndClamp();
    RequestInvalidate();
}

void UIProgressBar::SetIndeterminate(bool indeterminate) {
    if (indeterminate == indeterminate_) {
        return;
    }
    indeterminate_ = indeterminate;
    RequestInvalidate();
}

bool UIProgressBar::SnapAndClamp() {
    // Round the progress to the nearest step, and then clamp both progresses.
    const double steps = std::round(static_cast<double>(int64_t{progress_} - min_) / step_);
    const int64_t snapped = min_ + static_cast<int64_t>(steps) * step_;
    const bool changed = snapped != progress_ || snapped < min_ || snapped > max_;
    progress_ = Clamp(snapped);
    secondaryProgress_ = Clamp(secondaryProgress_);
    return changed;
}

int UIProgressBar::Clamp(int64_t value) const {
    // The maximum may lie below the minimum, which std::clamp does not allow. The maximum then
    // wins.
    return std::min(std::max(SaturatedInt(value), min_), max_);
}

float UIProgressBar::GetFraction(int64_t part) const {
    return max_ > min_ ? static_cast<float>(part) / static_cast<float>(GetRange()) : 0;
}

void UIProgressBar::SetProgressInternal(int progress, bool fromUser) {
    if (indeterminate_) {
        return;
    }
    const int old = std::exchange(progress_, progress);
    SnapAndClamp();
    RequestInvalidate();
    NotifyProgress(fromUser);
    InvokeObserver(old);
}

void UIProgressBar::NotifyProgress(bool fromUser) {
    OnProgressRefresh(GetFraction(int64_t{progress_} - min_), fromUser, progress_);
    PostBarrierfreeEvent(BarrierfreeEvent::VALUE_CHANGED, BARRIERFREE_DELAY_NS);
}

void UIProgressBar::InvokeObserver(int oldProgress) {
    if (oldProgress == progress_ || GetObserverManager() == nullptr) {
        return;
    }
    const int change = SaturatingSubtract(progress_, oldProgress);
    CallIfSet(GetObserverManager()->onChange, OBSERVER_HANDLER,
              std::vector<int>{oldProgress, progress_, change});
}

bool UIProgressBar::OnRotationEvent(const RotationEvent& event) {
    if (GetWidth() == 0 || !IsEnabled()) {
        return false;
    }
    const double turned = double{event.rotationValue} * GetRotationSensitivity();
    turnedSteps_ -= turned * static_cast<double>(GetLargeStep()) / step_;
    // Move by the whole steps, and keep the rest for the next turn.
    const int steps = TruncToInt(turnedSteps_);
    turnedSteps_ = std::isfinite(turnedSteps_) ? std::fmod(turnedSteps_, 1) : 0;
    if (steps != 0) {
        SetProgressInternal(SaturatedInt(GetProgress() + int64_t{steps} * step_),
                            /*fromUser=*/true);
    }
    return true;
}

void UIProgressBar::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIComponent::InitBarrierfreeEventImpl(event);
    event.rangeSize = SaturatedInt(GetRange());
    event.rangeValue = progress_;
}

void UIProgressBar::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIComponent::InitBarrierfreeNodeInfoImpl(info);
    if (!indeterminate_) {
        info.range = BarrierfreeNodeInfo::Range{.current = progress_, .max = max_, .min = min_};
    }
}

}  // namespace KIVO::QOR
