#pragma once

#include <utility>

#include "base/clock.h"
#include "qorcoreui_adapter/thread/vsync_scheduler.h"

namespace KIVO::QOR::Bench {

/// A display that ticks when the benchmark calls Tick.
struct Display : VsyncScheduler {
    bool RequestVsyncPlatform() override {
        requested = true;
        return true;
    }

    /// Starts a frame if the engine has requested one.
    void Tick() {
        if (std::exchange(requested, false)) {
            OnVsync(SteadyClock::NowNs());
        }
    }

    bool requested = false;
};

}  // namespace KIVO::QOR::Bench
