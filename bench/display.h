#pragma once

#include <utility>

#include "base/clock.h"
#include "qorcoreui_adapter/thread/vsync_scheduler.h"

namespace KIVO::QOR::Bench {

/// A display that shows a frame when it is told to.
struct Display : VsyncScheduler {
    bool RequestVsyncPlatform() override { return requested = true; }

    /// Does nothing unless a frame was asked for.
    void Tick() {
        if (std::exchange(requested, false)) {
            OnVsync(SteadyClock::NowNs());
        }
    }

    bool requested = false;
};

}  // namespace KIVO::QOR::Bench
