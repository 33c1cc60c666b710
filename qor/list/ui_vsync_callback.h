#pragma once

#include <memory>

namespace KIVO::QOR {

class VsyncCallbackForUI;

/// A task for the next frame. After `Post` it runs once. To run in the frame after that too, it
/// calls `Post` from OnVsync. UI thread only.
class UIVsyncCallback {
public:
    UIVsyncCallback();
    /// Cancels the task. OnVsync may destroy its own task.
    virtual ~UIVsyncCallback();
    UIVsyncCallback(const UIVsyncCallback&) = delete;
    UIVsyncCallback& operator=(const UIVsyncCallback&) = delete;

    virtual void OnVsync(long long timestampNs) = 0;

    /// Has the task run with the next frame, and requests that frame. With `force`, requests it
    /// even if a frame is already pending. Calling Post twice before the frame runs the task once.
    /// Does nothing if there was no QORUIDirector when the task was created.
    void Post(bool force);
    /// Cancels the task. Returns whether it was posted.
    bool UnRegister();
    /// Returns whether the task waits for the next frame. False while it runs, unless it has posted
    /// itself again.
    bool IsPosted() const;

private:
    std::shared_ptr<VsyncCallbackForUI> frameCallback_;
};

}  // namespace KIVO::QOR
