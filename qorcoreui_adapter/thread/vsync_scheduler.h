#pragma once

#include <functional>
#include <memory>
#include <mutex>

namespace KIVO::QOR {

/// Keeps the one callback that waits for the display's next tick.
class VsyncScheduler {
public:
    using Factory = std::function<std::shared_ptr<VsyncScheduler>()>;

    /// Answered by the host.
    static std::shared_ptr<VsyncScheduler> Create();
    /// What Create returns from now on, for programs with a display of their own.
    static void SetFactory(Factory factory);

    VsyncScheduler() = default;
    virtual ~VsyncScheduler() = default;
    VsyncScheduler(const VsyncScheduler&) = delete;
    VsyncScheduler& operator=(const VsyncScheduler&) = delete;

    /// Reports the render thread's identifiers.
    virtual void PostRenderThreadInfo(int, int) {}

    /// Asks for one tick. While one is on its way, the callback that waits for it stays and this
    /// one is dropped. False, with nothing on its way, when the request failed.
    bool RequestVsync(std::function<void(long long)> callback);
    void OnVsync(long long timestampNs);

protected:
    /// Sends the request, whose answer may come before this returns. False when it failed.
    virtual bool RequestVsyncPlatform() = 0;

private:
    std::mutex mutex_;  // guards what follows
    std::function<void(long long)> frameCallback_;
    bool pending_ = false;
};

}  // namespace KIVO::QOR
