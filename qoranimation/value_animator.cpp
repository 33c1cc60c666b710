/*
 * Drives an animation from frame times. Forward adds up the elapsed time, derives the iteration
 * and fraction from it, and hands the interpolated value to the update callback. End and Cancel
 * share one path: report a last value, stop, then call their own callback. Callbacks may call back
 * into the animator, so the state is changed before they run and checked again afterwards.
 */
#include "qoranimation/value_animator.h"

#include <algorithm>
#include <limits>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qoranimation/animator_manager.h"

namespace KIVO::QOR {
namespace {

/// Limits the result to what 64 bits can hold, some 292 years.
int64_t ToNanoseconds(int64_t ms) {
    constexpr int64_t NS_PER_MS = 1'000'000;
    // The limit comes before the multiplication, which could overflow for a large `ms`.
    return std::min(ms, std::numeric_limits<int64_t>::max() / NS_PER_MS) * NS_PER_MS;
}

}  // namespace

ValueAnimator::~ValueAnimator() {
    AnimatorManager::GetInstance().RemoveAllEntriesOf(this);
}

void ValueAnimator::Start() {
    if (running_) {
        return;
    }
    // A paused run is cancelled first, so its last value and cancel callback come before the new
    // start callback.
    if (paused_) {
        Cancel();
        if (!IsIdle()) {  // a callback started it again
            return;
        }
    }
    running_ = true;
    elapsedNs_ = 0;
    iteration_ = 0;
    AnimatorManager::GetInstance().AddAnimator(this);
    AnimatorManager::GetInstance().Init();  // requests a frame
    CallIfSet(startCallback_);
}

void ValueAnimator::Stop() {
    if (IsIdle()) {
        return;
    }
    running_ = false;
    paused_ = false;
    AnimatorManager::GetInstance().RemoveAnimator(this);
    NotifyStopped();
}

void ValueAnimator::Cancel() {
    Finish(0.0f, cancelCallback_);
}

void ValueAnimator::End() {
    Finish(1.0f, endCallback_);
}

void ValueAnimator::Finish(float fraction, const Callback& callback) {
    // The update callback that receives the last value may call End or Cancel itself.
    if (IsIdle() || finishing_) {
        return;
    }
    finishing_ = true;
    Update(fraction);
    finishing_ = false;
    // Stopping comes before the callback, so that the callback can call Start, which does nothing
    // while running_ is set.
    Stop();
    CallIfSet(callback);
}

void ValueAnimator::Pause() {
    if (!running_) {
        return;
    }
    // The animator isn't removed from the manager. Forward ignores frames while running_ is false,
    // which keeps elapsedNs_ unchanged.
    paused_ = true;
    running_ = false;
    CallIfSet(pauseCallback_);
}

void ValueAnimator::Resume() {
    if (!paused_) {
        return;
    }
    running_ = true;
    paused_ = false;
    CallIfSet(resumeCallback_);
}

void ValueAnimator::SetUpdateCallback(const std::function<void(float)>& callback) {
    if (running_) {
        LogError("ValueAnimator::SetUpdateCallback: animator is running");
        return;
    }
    updateCallback_ = callback;
}

void ValueAnimator::Update(float fraction) {
    // Held during the call: an interpolator of the host may replace itself.
    const std::shared_ptr<Interpolator> interpolator = interpolator_;
    CallIfSet(updateCallback_, interpolator->Interpolate(fraction));
}

void ValueAnimator::Forward(long long deltaNs) {
    if (!running_) {
        return;
    }
    elapsedNs_ += deltaNs;
    const int64_t playedNs = elapsedNs_ - ToNanoseconds(delay_);
    if (playedNs < 0) {
        return;
    }
    // Also keeps the division below from dividing by 0.
    if (duration_ == 0) {
        End();
        return;
    }

    const int64_t durationNs = ToNanoseconds(duration_);
    const int64_t iteration = playedNs / durationNs;
    if (iteration > iteration_) {
        iteration_ = iteration;
        // The first run is iteration 0, so a repeatCount_ of 2 plays three times and ends at
        // iteration 3.
        const bool isOver = repeatCount_ != FOREVER && iteration_ > repeatCount_;
        if (isOver) {
            End();
            return;
        }
        if (!ReportRepeat()) {
            return;
        }
    }

    // With a duration of 200 ms, 250 ms played give iteration 1 and the fraction 0.25, which
    // REVERSE turns into 0.75.
    const float fraction =
        static_cast<float>(playedNs % durationNs) / static_cast<float>(durationNs);
    const bool runsBackwards = repeatMode_ == REVERSE && iteration_ % 2 == 1;
    Update(runsBackwards ? 1 - fraction : fraction);
}

bool ValueAnimator::ReportRepeat() {
    const int64_t elapsedBefore = elapsedNs_;
    CallIfSet(repeatCallback_);
    const bool restarted = elapsedNs_ != elapsedBefore;  // Start sets the elapsed time to 0
    return !IsIdle() && !restarted;
}

}  // namespace KIVO::QOR
