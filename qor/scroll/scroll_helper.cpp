/*
 * Drives two independent axis states through scrolls, flings and springs back from beyond the
 * border. A start function sets the mode and fills both axes; with the physical models it also
 * starts a model for each axis that has to move. At each frame, ComputeScrollOffset picks one step
 * function for each unfinished axis, which reads the model or the spline and writes the position
 * into the axis. An over-fling spring takes precedence over the shared mode, so one axis can
 * spring back while the other still flings. The next start drops such springs.
 */
#include "qor/scroll/scroll_helper.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/numbers.h"
#include "qor/device/device_type.h"
#include "qor/scroll/viscous_fluid_interpolator.h"

namespace KIVO::QOR {
namespace {

constexpr ScrollAxis AXES[] = {SCROLL_AXIS_X, SCROLL_AXIS_Y};

// Zero matches only zero. So a purely vertical fling still matches a running one whose x velocity
// is 0, but 0 and 5 differ.
bool HaveSameSign(int a, int b) {
    return (a <=> 0) == (b <=> 0);
}

}  // namespace

ScrollHelper::ScrollHelper(std::shared_ptr<Interpolator> interpolator, bool flywheel)
    : flywheel_(flywheel),
      interpolator_(interpolator != nullptr ? std::move(interpolator)
                                            : std::make_shared<ViscousFluidInterpolator>()) {}

ScrollHelper::~ScrollHelper() = default;

// The model's mode is fixed when it is created. A device type set later takes effect only after
// the models are switched off and on again.
void ScrollHelper::InitPhysical(bool enable) {
    if (!enable) {
        physical_.reset();
    } else if (physical_ == nullptr) {
        physical_ = std::make_unique<PhysicalScroller>(deviceType_ == DeviceType::WATCH
                                                           ? PhysicalScroller::FIXED_GAIN
                                                           : PhysicalScroller::DEFAULT);
    }
}

// Affects only the spline. The physical flings use constants of their own.
void ScrollHelper::SetFriction(float friction) {
    for (SplineScrollHelper& axis : axes_) {
        axis.SetFriction(friction);
    }
}

void ScrollHelper::ResetMode(Mode mode) {
    mode_ = mode;
    // A flag left over from the last motion would send the new one to StepOverFling, and would
    // keep StartOverFling from starting a new spring.
    hasOverFling_ = {};
}

ScrollHelper::Mode ScrollHelper::GetMode() const {
    // If x springs back while y still flings, the result is FLINGING. It becomes OVER_FLINGING
    // once y has finished or has a spring too.
    const bool hasSpring = hasOverFling_[SCROLL_AXIS_X] || hasOverFling_[SCROLL_AXIS_Y];
    const bool movesWithoutSpring = std::ranges::any_of(AXES, [this](ScrollAxis axis) {
        return !hasOverFling_[axis] && !axes_[axis].IsFinished();
    });
    return hasSpring && !movesWithoutSpring ? Mode::OVER_FLINGING : mode_;
}

Vector2<int> ScrollHelper::Fling(int startX, int startY, int velocityX, int velocityY, int minX,
                                 int maxX, int minY, int maxY) {
    ResetMode(Mode::FLINGING);
    // ResetMode leaves the axes alone, so they still hold the running velocities here. They have
    // to be read before the axes are started again below.
    if (flywheel_ && !IsFinished() && HaveSameSign(velocityX, GetFlingVelocityX()) &&
        HaveSameSign(velocityY, GetFlingVelocityY())) {
        velocityX = SaturatingAdd(velocityX, GetFlingVelocityX());
        velocityY = SaturatingAdd(velocityY, GetFlingVelocityY());
    }
    // Clamped after the addition, so repeated flings cannot build up speed without end: 7000 on
    // top of 6000 gives 10000.
    velocityX = std::clamp(velocityX, -MAX_VELOCITY, MAX_VELOCITY);
    velocityY = std::clamp(velocityY, -MAX_VELOCITY, MAX_VELOCITY);
    // Needed for physical flings as well: StartFriction reads the start and the spline distance
    // that are set here.
    axes_[SCROLL_AXIS_X].Fling(startX, velocityX, minX, maxX);
    axes_[SCROLL_AXIS_Y].Fling(startY, velocityY, minY, maxY);
    if (IsPhysical()) {
        StartFriction(SCROLL_AXIS_X, velocityX);
        StartFriction(SCROLL_AXIS_Y, velocityY);
    }
    return GetFinal();
}

void ScrollHelper::StartFriction(ScrollAxis axis, int velocity) {
    SplineScrollHelper& state = axes_[axis];
    // Has to come before StartFling, whose gain depends on whether the direction is still the
    // same.
    physical_->NoteFlingDistance(axis, state.GetSplineDistance());
    // StartFling would start nothing for 0, and GetFlingValue would then read the model of an
    // earlier fling. With the duration 0, StepFling finishes the axis at its first step.
    if (velocity == 0) {
        state.FlingPhysical(/*duration=*/0, state.GetStart());
        return;
    }
    const int duration = TruncToInt(physical_->StartFling(axis, velocity));
    state.FlingPhysical(duration,
                        physical_->GetFlingValue(axis, /*fraction=*/1) + state.GetStart());
}

void ScrollHelper::StartScroll(int startX, int startY, int dx, int dy, int velocityX,
                               int velocityY) {
    const auto startAxis = [this](ScrollAxis axis, int position, int distance, float velocity) {
        const int duration = IsPhysical() ? StartSpring(axis, distance, velocity) : duration_;
        axes_[axis].StartScroll(position, distance, duration);
    };
    ResetMode(Mode::SCROLLING);
    startAxis(SCROLL_AXIS_X, startX, dx, velocityX);
    startAxis(SCROLL_AXIS_Y, startY, dy, velocityY);
}

int ScrollHelper::StartSpring(ScrollAxis axis, int distance, float velocity) {
    // An axis without a distance gets the duration 0, and StepScroll then never asks for its
    // spring.
    return distance != 0 ? TruncToInt(physical_->StartSpringBack(axis, distance, velocity)) : 0;
}

void ScrollHelper::StartOverFling(ScrollAxis axis, int over) {
    SplineScrollHelper& state = axes_[axis];
    // A timed scroll also runs on an axis that it does not move. Such an axis needs no spring.
    if (over == 0 && state.GetDistance() == 0) {
        // Finishing it here makes the next check return, and keeps GetMode from counting this axis
        // as moving.
        state.Finish();
    }
    // The second condition lets a caller repeat the call at each frame without restarting the
    // spring.
    if (state.IsFinished() || hasOverFling_[axis]) {
        return;
    }
    hasOverFling_[axis] = true;
    // The spring takes over at the present position and velocity, so the motion has no jump. At
    // position 120 with `over` 20 it leads to 100. The subtraction is 64 bits wide so that it
    // cannot overflow.
    physical_->StartOverFling(axis, state.GetCurrent(), int64_t{state.GetCurrent()} - over,
                              state.GetCurrentVelocity());
}

bool ScrollHelper::ComputeScrollOffset() {
    // After Finish the axes may still count as unfinished, so the mode has to be checked too.
    if (IsFinished() || mode_ == Mode::IDLE) {
        return false;
    }
    for (const ScrollAxis axis : AXES) {
        if (axes_[axis].IsFinished()) {
            continue;
        }
        if (hasOverFling_[axis]) {
            StepOverFling(axis);
        } else if (mode_ == Mode::SCROLLING) {
            StepScroll(axis);
        } else {
            StepFling(axis);
        }
    }
    // Also true for the step in which the last axis finishes, so the owner still gets to read the
    // final position. The next call returns false.
    return true;
}

void ScrollHelper::StepScroll(ScrollAxis axis) {
    SplineScrollHelper& state = axes_[axis];
    // Without the physical models, the clock of the x axis moves both axes.
    const SplineScrollHelper& clock = IsPhysical() ? state : AxisX();
    // Goes straight to the end, without asking for a share of an empty duration or for a spring
    // that was not started.
    if (clock.GetDuration() <= 0) {
        state.UpdateScroll(/*fraction=*/1);
    } else if (IsPhysical()) {
        state.UpdateScroll(physical_->GetSpringBackValue(axis, clock.GetElapsedShare()));
    } else {
        state.UpdateScroll(interpolator_->Interpolate(clock.GetElapsedShare()));
    }
}

void ScrollHelper::StepFling(ScrollAxis axis) {
    SplineScrollHelper& state = axes_[axis];
    if (!IsPhysical()) {
        if (!state.Update()) {
            state.Finish();
        }
    } else if (state.GetDuration() <= 0) {
        state.Finish();
    } else if (state.GetElapsed() > state.GetDuration()) {
        // The same sum that StartFriction passed on as the final position, so the fling ends where
        // it was announced to end.
        state.FinishAt(physical_->GetFlingValue(axis, /*fraction=*/1) + state.GetStart());
    } else {
        const float fraction = state.GetElapsedShare();
        state.UpdatePhysical(physical_->GetFlingValue(axis, fraction) + state.GetStart(),
                             physical_->GetFlingVelocity(axis, fraction));
    }
}

void ScrollHelper::StepOverFling(ScrollAxis axis) {
    if (!IsPhysical()) {
        return;  // the spring was destroyed by InitPhysical(false): wait for the next start
    }
    // Only asks about the state. At rest, GetOverFlingValue returns the exact end of the spring.
    const bool isAtRest = physical_->UpdateOverFling(axis);
    if (isAtRest) {
        axes_[axis].FinishAt(physical_->GetOverFlingValue(axis));
    } else {
        axes_[axis].UpdatePhysical(physical_->GetOverFlingValue(axis),
                                   physical_->GetOverFlingVelocity(axis));
    }
}

void ScrollHelper::AbortAnimation() {
    // Drops the mode and the springs first. Finishing the axes then makes IsFinished true, which
    // Finish alone does not do.
    Finish();
    for (SplineScrollHelper& axis : axes_) {
        axis.Finish();
    }
}

void ScrollHelper::Finish() {
    ResetMode(Mode::IDLE);  // ComputeScrollOffset then moves nothing
}

void ScrollHelper::Shift(const Vector2<int>& offset) {
    for (const auto& [axis, by] : {std::pair(SCROLL_AXIS_X, offset.x), {SCROLL_AXIS_Y, offset.y}}) {
        axes_[axis].Shift(by);
        // The spring keeps positions of its own. If it did not move too, the next StepOverFling
        // would overwrite the shifted position.
        if (IsPhysical()) {
            physical_->ShiftOverFling(axis, by);
        }
    }
}

int ScrollHelper::GetFlingDistanceX(int velocity) const {
    return TruncToInt(AxisX().GetFlingDistance(velocity));
}

int ScrollHelper::GetFlingDistanceY(int velocity) const {
    return TruncToInt(AxisY().GetFlingDistance(velocity));
}

float ScrollHelper::GetFollowHandValue(int range, int delta, int overscroll,
                                       const OverscrollParams& params) {
    if (range <= 0 || overscroll == 0 || !IsPhysical()) {
        return 0;
    }
    // Unlike OverscrollParams::Damp, this leaves `delta` out of the percentage and stops without
    // easing. With the default parameters, range 1000 and overscroll 500 give 50 percent, so a
    // value of 50 becomes 30; above 80 percent the result is 0.
    const float percent = std::fabs(static_cast<float>(overscroll)) * 100 / range;
    if (percent > 100 - params.remainVisiblePercent) {
        return 0;
    }
    const int value = physical_->GetFollowHandValue(range, delta, overscroll);
    return percent > params.overscrollPercent ? TruncToInt(value * params.overscrollRate) : value;
}

}  // namespace KIVO::QOR
