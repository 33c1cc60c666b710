#pragma once

#include <functional>
#include <memory>
#include <mutex>

namespace KIVO::QOR {

/// Asks the display for one tick at a time, and calls the callback that waits for it. A derived
/// class sends the request, and calls OnVsync when the tick comes.
class VsyncScheduler {
public:
    using Factory = std::function<std::shared_ptr<VsyncScheduler>()>;

    /// Returns a scheduler that asks the host, unless SetFactory was called.
    static std::shared_ptr<VsyncScheduler> Create();
    /// Makes Create return what `factory` returns. For tests and benchmarks, which make the ticks
    /// themselves.
    static void SetFactory(Factory factory);

    VsyncScheduler() = default;
    virtual ~VsyncScheduler() = default;
    VsyncScheduler(const VsyncScheduler&) = delete;
    VsyncScheduler& operator=(const VsyncScheduler&) = delete;

    /// Passes two identifiers of the render thread to the host. Nothing in the engine sets these
    /// identifiers, so the QORUIDirector never calls this.
    virtual void PostRenderThreadInfo(int /*firstId*/, int /*secondId*/) {}

    /// Asks for one tick, which calls `callback` with its time in ns. If an earlier request is
    /// still pending, its callback stays, and `callback` is ignored. Returns false if the request
    /// failed; it is not pending then.
    bool RequestVsync(std::function<void(long long)> callback);
    /// Called when the tick has come. Calls the callback that waits for it.
    void OnVsync(long long timestampNs);

protected:
    /// Sends the request. OnVsync may be called before this returns. Returns false if the request
    /// failed.
    virtual bool RequestVsyncPlatform() = 0;

private:
    std::mutex mutex_;  // guards the fields below
    std::function<void(long long)> frameCallback_;
    bool pending_ = false;
};

}  // namespace KIVO::QOR
