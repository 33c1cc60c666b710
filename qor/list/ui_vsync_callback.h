#pragma once

#include <memory>

namespace KIVO::QOR {

class VsyncCallbackForUI;

/// Work for the start of the next frame. A post runs it once; a task that wants another frame
/// posts itself again while it runs. For the UI thread.
class UIVsyncCallback {
public:
    UIVsyncCallback();
    /// Withdraws the task. It may end while it runs.
    virtual ~UIVsyncCallback();
    UIVsyncCallback(const UIVsyncCallback&) = delete;
    UIVsyncCallback& operator=(const UIVsyncCallback&) = delete;

    virtual void OnVsync(long long timestampNs) = 0;

    /// Asks for a frame, with `force` also when one is on its way. A second post before the frame
    /// adds nothing. Does nothing for a task that was made while there was no director.
    void Post(bool force);
    /// Withdraws the task; true when it was posted.
    bool UnRegister();
    /// False again from the moment when it begins to run.
    bool IsPosted() const;

private:
    std::shared_ptr<VsyncCallbackForUI> frameCallback_;
};

}  // namespace KIVO::QOR
