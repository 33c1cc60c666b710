/*
 * Runs a callback in step with the director's frames. Start registers a small adapter object and
 * requests a frame, and frames then arrive in OnVsyncCallback. There the timer first settles a
 * pause, then checks the interval, fires, and requests the next frame. It requests one frame at a
 * time, so leaving OnVsyncCallback early ends the chain until something else requests a frame.
 */
#include "qorcoreui/timer/vsync_timer.h"

#include <utility>

#include "base/call_if_set.h"
#include "base/clock.h"

namespace KIVO::QOR {
namespace {

constexpr VsyncCallback::CallbackType TYPE = VsyncCallback::CallbackType::ANIMATION;

}  // namespace

/// Passes the vsync ticks to its timer. Registered only while the timer is active.
class VsyncCallbackForTimer : public VsyncCallback {
public:
    explicit VsyncCallbackForTimer(VsyncTimer& timer) : timer_(timer) {}

    void OnVsync(long long timestampNs) override { timer_.OnVsyncCallback(timestampNs); }

private:
    VsyncTimer& timer_;
};

VsyncTimer::VsyncTimer()
    : director_(QORUIDirector::InstanceForThread()),
      vsyncCallback_(std::make_shared<VsyncCallbackForTimer>(*this)) {}

VsyncTimer::~VsyncTimer() {
    Stop();
}

void VsyncTimer::RunOnlyWhile(std::function<bool()> isNeeded,
                              std::function<void(uint64_t)> makeUp) {
    isNeeded_ = std::move(isNeeded);
    makeUp_ = std::move(makeUp);
}

void VsyncTimer::MakeUpForPause() {
    const bool isInPause = frameClockAheadNs_.has_value();
    const bool canCountRuns = intervalMs_ != EVERY_VSYNC;
    if (!makeUp_ || !isInPause || !canCountRuns) {
        return;
    }
    const auto intervalNs = static_cast<int64_t>(intervalMs_) * 1'000'000;
    const int64_t nowNs = SteadyClock::NowNs() + *frameClockAheadNs_;
    // With an interval of 100 ms that started 350 ms ago, 3 runs are missed and the start moves on
    // by 300 ms. The other 50 ms count towards the next run.
    const int64_t missedRuns = (nowNs - intervalStartNs_) / intervalNs;
    if (missedRuns > 0) {
        // Moved on before the call, so that `makeUp_` can call MakeUpForPause again without
        // counting the same runs twice.
        intervalStartNs_ += missedRuns * intervalNs;
        CallIfSet(makeUp_, static_cast<uint64_t>(missedRuns));
    }
}

void VsyncTimer::Start() {
    if (active_ || intervalMs_ == 0 || director_ == nullptr || !callback_) {
        return;
    }
    director_->RegisterVsyncCallback(TYPE, vsyncCallback_);
    // Between two frames this is 0. Then the next frame starts the interval.
    intervalStartNs_ = director_->GetVsyncTimestamp();
    fireCount_ = 0;
    startCount_++;
    active_ = true;
    // This call is the last, because the frame may come during it.
    director_->ScheduleDoFrame(/*force=*/false);
}

void VsyncTimer::Stop() {
    if (!active_) {
        return;
    }
    active_ = false;
    frameClockAheadNs_.reset();
    director_->UnRegisterVsyncCallback(TYPE, vsyncCallback_);
}

bool VsyncTimer::StartIntervalIfDue(long long timestampNs) {
    if (intervalMs_ == EVERY_VSYNC) {
        return true;
    }
    if (intervalStartNs_ == 0) {
        intervalStartNs_ = timestampNs;
        return false;
    }
    if (std::cmp_less((timestampNs - intervalStartNs_) / 1'000'000, intervalMs_)) {
        return false;
    }
    // The next interval starts with this frame, not when the last one was due. With frames 16 ms
    // apart and an interval of 100 ms, the callback runs every 112 ms.
    intervalStartNs_ = timestampNs;
    return true;
}

void VsyncTimer::RememberPausedFrame(long long timestampNs) {
    if (!makeUp_) {
        return;
    }
    if (intervalStartNs_ == 0) {
        intervalStartNs_ = timestampNs;
    }
    frameClockAheadNs_ = timestampNs - SteadyClock::NowNs();
}

bool VsyncTimer::Fire() {
    // `active_` alone cannot show a restart, because Stop and Start in the callback leave it true.
    // This call must not count for the new run, whose `fireCount_` starts at 0.
    const uint64_t startNumber = startCount_;
    CallIfSet(callback_);
    const bool hasRestarted = startNumber != startCount_;
    if (!active_ || hasRestarted) {
        return false;
    }
    const bool wasLast = numberOfRepeats_ != FOREVER && ++fireCount_ >= numberOfRepeats_;
    if (wasLast) {
        Stop();
    }
    return !wasLast;
}

void VsyncTimer::OnVsyncCallback(long long timestampNs) {
    if (!callback_) {
        return;
    }
    if (IsPaused()) {
        RememberPausedFrame(timestampNs);
        return;  // without a request for the next frame
    }
    MakeUpForPause();
    // Cleared only now, because MakeUpForPause needs it to see that there was a pause.
    frameClockAheadNs_.reset();
    if (!active_) {  // `makeUp_` has stopped the timer
        return;
    }
    if (StartIntervalIfDue(timestampNs) && !Fire()) {
        return;
    }
    director_->ScheduleDoFrame(/*force=*/false);
}

}  // namespace KIVO::QOR
