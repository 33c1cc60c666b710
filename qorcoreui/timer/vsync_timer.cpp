#include "qorcoreui/timer/vsync_timer.h"

#include <utility>

#include "base/call_if_set.h"
#include "base/clock.h"

namespace KIVO::QOR {
namespace {

constexpr VsyncCallback::CallbackType TYPE = VsyncCallback::CallbackType::ANIMATION;

}  // namespace

/// Registered only while its timer is active.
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
    if (!makeUp_ || !frameClockAheadNs_) {
        return;
    }
    const auto intervalNs = static_cast<int64_t>(intervalMs_) * 1'000'000;
    const int64_t nowNs = SteadyClock::NowNs() + *frameClockAheadNs_;
    const int64_t runs = (nowNs - lastFireNs_) / intervalNs;
    if (runs > 0) {
        lastFireNs_ += runs * intervalNs;
        CallIfSet(makeUp_, static_cast<uint64_t>(runs));
    }
}

void VsyncTimer::Start() {
    if (active_ || intervalMs_ == 0 || director_ == nullptr || !callback_) {
        return;
    }
    director_->RegisterVsyncCallback(TYPE, vsyncCallback_);
    lastFireNs_ = director_->GetVsyncTimestamp();
    fireCount_ = 0;
    run_++;
    active_ = true;
    director_->ScheduleDoFrame(false);  // last: the host may answer at once
}

void VsyncTimer::Stop() {
    if (!active_) {
        return;
    }
    active_ = false;
    frameClockAheadNs_.reset();
    director_->UnRegisterVsyncCallback(TYPE, vsyncCallback_);
}

bool VsyncTimer::IsDue(long long timestampNs) {
    if (intervalMs_ == EVERY_VSYNC) {
        return true;
    }
    if (lastFireNs_ == 0) {
        lastFireNs_ = timestampNs;
        return false;
    }
    if (std::cmp_less((timestampNs - lastFireNs_) / 1'000'000, intervalMs_)) {
        return false;
    }
    lastFireNs_ = timestampNs;
    return true;
}

void VsyncTimer::OnVsyncCallback(long long timestampNs) {
    if (!callback_) {
        return;
    }
    if (IsPaused()) {
        if (makeUp_) {
            lastFireNs_ = lastFireNs_ == 0 ? timestampNs : lastFireNs_;
            frameClockAheadNs_ = timestampNs - SteadyClock::NowNs();
        }
        return;
    }
    MakeUpForPause();
    frameClockAheadNs_.reset();
    if (!active_) {
        return;
    }
    if (IsDue(timestampNs)) {
        const uint64_t run = run_;
        CallIfSet(callback_);
        if (!active_ || run != run_) {
            return;
        }
        if (numberOfRepeats_ != FOREVER && ++fireCount_ >= numberOfRepeats_) {
            Stop();
            return;
        }
    }
    director_->ScheduleDoFrame(false);
}

}  // namespace KIVO::QOR
