/*
 * Pairs one request for a tick with one callback. RequestVsync stores the callback before it asks
 * the platform, and OnVsync takes it out and calls it.
 */
#include "qorcoreui_adapter/thread/vsync_scheduler.h"

#include <utility>

#include "base/logger.h"
#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

namespace KIVO::QOR {
namespace {

VsyncScheduler::Factory g_factory = [] { return std::make_shared<VsyncSchedulerAdapter>(); };

}  // namespace

std::shared_ptr<VsyncScheduler> VsyncScheduler::Create() {
    return g_factory();
}

void VsyncScheduler::SetFactory(Factory factory) {
    g_factory = std::move(factory);
}

bool VsyncScheduler::RequestVsync(std::function<void(long long)> callback) {
    if (!callback) {
        LogError("VsyncScheduler:callback is null.");
        return false;
    }
    {
        std::lock_guard<std::mutex> lock(mutex_);
        if (pending_) {  // the tick will call the earlier callback
            return true;
        }
        frameCallback_ = std::move(callback);
        pending_ = true;
    }
    // Called without the lock, because OnVsync may run before this returns and locks the same
    // mutex.
    if (RequestVsyncPlatform()) {
        return true;
    }
    std::lock_guard<std::mutex> lock(mutex_);
    frameCallback_ = nullptr;
    pending_ = false;
    return false;
}

void VsyncScheduler::OnVsync(long long timestampNs) {
    std::function<void(long long)> callback;
    {
        std::lock_guard<std::mutex> lock(mutex_);
        // Emptied before the call, so that the callback can request the next tick. With pending_
        // still set, that request would be ignored.
        callback = std::exchange(frameCallback_, nullptr);
        pending_ = false;
    }
    if (!callback) {
        LogError("VsyncScheduler:frameCallback_ is null.");
        return;
    }
    callback(timestampNs);
}

}  // namespace KIVO::QOR
