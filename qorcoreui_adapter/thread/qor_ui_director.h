#pragma once

#include <array>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qorcoreui_adapter/thread/thread_looper.h"
#include "qorcoreui_adapter/thread/vsync_callback.h"

namespace KIVO::QOR {

class VsyncScheduler;

/// Asks the host for vsync ticks, and calls the registered callbacks at each tick. Also posts tasks
/// to the UI thread and to the render thread.
///
/// 1. A setter, an animator or a timer that needs a frame calls ScheduleDoFrame.
/// 2. ScheduleDoFrame asks the host for the next tick, through the VsyncScheduler.
/// 3. The tick comes to DispatchVsync, which calls the callbacks in the order of their types. Those
///    of the windows are the last, and draw the frame.
///
/// There is one director in the process. The thread that creates it becomes the UI thread: only
/// that thread may register, remove and dispatch callbacks.
class QORUIDirector {
public:
    /// Despite its name, returns the same director on every thread. Creates it if there is none
    /// yet. If the calling thread would have to create it but has no message loop, this logs an
    /// error and returns null.
    static QORUIDirector* InstanceForThread();
    /// Returns null if there is no director yet. Unlike InstanceForThread, this never makes the
    /// calling thread the UI thread.
    static QORUIDirector* GetExistingInstance();

    const SelfReference<QORUIDirector>& GetSelfReference() const { return self_; }

    /// Frames are requested only while this is true. The window sets it.
    void SetFrameEnabled(bool enabled) { frameEnabled_ = enabled; }
    bool IsFrameEnabled() const { return frameEnabled_; }

    /// Asks the host for the next tick, unless it was asked for one that has not come yet. While a
    /// tick waits for its dispatch, asks for another only if `force` is true. Does nothing on any
    /// other thread than the UI thread.
    void ScheduleDoFrame(bool force);

    /// Registers a callback. This does not ask for a tick: call ScheduleDoFrame too. A callback
    /// that is registered during a dispatch is first called at the next tick.
    void RegisterVsyncCallback(const VsyncCallback::CallbackType& type,
                               const std::shared_ptr<VsyncCallback>& callback);
    /// Removes a callback. It is not called any more, not even by a dispatch that is running.
    void UnRegisterVsyncCallback(const VsyncCallback::CallbackType& type,
                                 const std::shared_ptr<VsyncCallback>& callback);
    /// Calls the callbacks. A tick that comes while another is being dispatched is posted to the UI
    /// thread, and so dispatched after it.
    void DispatchVsync(long long timestampNs);
    size_t GetVsyncCallbackCount(const VsyncCallback::CallbackType& type) const;
    /// Returns the time of the tick that is being dispatched, in ns, or 0 if there is none.
    long long GetVsyncTimestamp() const { return vsyncTimestamp_; }

    bool IsUIThread() const { return std::this_thread::get_id() == uiThread_; }
    /// Runs the task later on the UI thread. Any thread may call this. Returns a message to pass to
    /// RemoveFromUIThread.
    std::shared_ptr<ThreadLooperMessage> PostUIThread(std::function<void()> task);
    void RemoveFromUIThread(std::shared_ptr<ThreadLooperMessage> message);
    /// Runs the task on the render thread: after those that are waiting if `append` is true, or
    /// else before them. Returns a message to pass to RemoveFromRenderThread.
    std::shared_ptr<ThreadLooperMessage> ScheduleDraw(std::function<void()> task, bool append);
    void RemoveFromRenderThread(std::shared_ptr<ThreadLooperMessage> message);

    /// Despite its name, sets a callback on the render thread, to pass its identifiers to the host.
    /// Nothing in the engine calls that callback.
    void SetRenderThreadInfo();
    /// Passes the identifiers of the render thread to the host, if they are set. Nothing in the
    /// engine sets them.
    void PostRenderThreadInfo();

private:
    static constexpr int TYPE_COUNT = 4;
    using CallbackList = std::vector<std::shared_ptr<VsyncCallback>>;

    explicit QORUIDirector(std::unique_ptr<ThreadHandler> handler);

    void RequestNextVsync();
    /// Calls all callbacks of a type.
    void DoCallback(int type, long long timestampNs);

    static QORUIDirector* qorUIDirector_;
    static std::mutex createMutex_;

    SelfReference<QORUIDirector> self_{this};
    std::atomic<bool> frameEnabled_{false};
    std::unique_ptr<ThreadHandler> handler_;
    // A dispatch goes through the lists of callbacks_. Until it is over, a removed callback leaves
    // a null there and stays alive in removed_, and a new callback waits in toAdd_.
    std::array<CallbackList, TYPE_COUNT> callbacks_;
    std::array<CallbackList, TYPE_COUNT> toAdd_;
    CallbackList removed_;
    std::atomic<bool> awaitsDispatch_{false};  // set from the request of a tick to its dispatch
    bool dispatching_ = false;
    long long vsyncTimestamp_ = 0;
    std::shared_ptr<VsyncScheduler> scheduler_;
    std::thread::id uiThread_;
};

}  // namespace KIVO::QOR
