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

/// Turns wishes for a frame into vsync requests to the host, and hands each tick to all who
/// registered. There is one in the process; the first thread with a message loop to ask for it
/// becomes the UI thread. Registering, removing and dispatching belong to that thread.
class QORUIDirector {
public:
    /// Null, with a log line, while there is none and the calling thread has no message loop.
    static QORUIDirector* InstanceForThread();
    /// Null while there is none. For callers that must not become the UI thread by asking.
    static QORUIDirector* GetExistingInstance();

    const SelfReference<QORUIDirector>& GetSelfReference() const { return self_; }

    /// Frames are requested only while this is true. The window switches it.
    void SetFrameEnabled(bool enabled) { frameEnabled_ = enabled; }
    bool IsFrameEnabled() const { return frameEnabled_; }

    /// Asks the host for the next tick, once until it comes; `force` leaves it to the scheduler to
    /// know whether one is on its way. Does nothing on other threads.
    void ScheduleDoFrame(bool force);

    /// Does not ask for a frame by itself. During a dispatch, a new callback waits for the next
    /// tick and a removed one is not called any more.
    void RegisterVsyncCallback(const VsyncCallback::CallbackType& type,
                               const std::shared_ptr<VsyncCallback>& callback);
    void UnRegisterVsyncCallback(const VsyncCallback::CallbackType& type,
                                 const std::shared_ptr<VsyncCallback>& callback);
    /// A tick that comes during a dispatch goes through the UI thread's loop, to follow it.
    void DispatchVsync(long long timestampNs);
    size_t GetVsyncCallbackCount(const VsyncCallback::CallbackType& type) const;
    /// The time of the tick that is being dispatched. 0 outside a dispatch.
    long long GetVsyncTimestamp() const { return vsyncTimestamp_; }

    bool IsUIThread() const { return std::this_thread::get_id() == owner_; }
    /// From any thread. The message is for RemoveFromUIThread.
    std::shared_ptr<ThreadLooperMessage> PostUIThread(std::function<void()> task);
    void RemoveFromUIThread(std::shared_ptr<ThreadLooperMessage> message);
    /// Runs a task on the render thread: after those that wait, or before them.
    std::shared_ptr<ThreadLooperMessage> ScheduleDraw(std::function<void()> task, bool append);
    void RemoveFromRenderThread(std::shared_ptr<ThreadLooperMessage> message);

    /// Lets the render thread report its identifiers to the host.
    void SetRenderThreadInfo();
    /// Reports them now, where the system has any.
    void PostRenderThreadInfo();

private:
    static constexpr int TYPE_COUNT = 4;
    using CallbackList = std::vector<std::shared_ptr<VsyncCallback>>;

    explicit QORUIDirector(std::unique_ptr<ThreadHandler> handler);

    void RequestNextVsync();
    void DoCallback(int type, long long timestampNs);

    static QORUIDirector* qorUIDirector_;
    static std::mutex createMutex_;

    SelfReference<QORUIDirector> self_{this};
    std::atomic<bool> frameEnabled_{false};
    std::unique_ptr<ThreadHandler> handler_;
    std::array<CallbackList, TYPE_COUNT> callbacks_;  // null for one removed during the dispatch
    std::array<CallbackList, TYPE_COUNT> toAdd_;      // when the dispatch is over
    CallbackList removed_;                            // kept until then
    std::atomic<bool> vsyncRequested_{false};
    bool dispatching_ = false;
    long long vsyncTimestamp_ = 0;
    std::shared_ptr<VsyncScheduler> scheduler_;
    std::thread::id owner_;
};

}  // namespace KIVO::QOR
