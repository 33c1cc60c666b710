#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>

#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

/// The thread that draws the frames. It runs the tasks of a list, one at a time. A new task can be
/// put before those that are waiting, as the window does with the tasks that draw its frames. Tasks
/// stay in the list while the thread does not run. Any thread may call these functions.
class QORRendererThread {
public:
    /// Returns the render thread of the process. It is never destroyed.
    static QORRendererThread* Instance();

    /// Starts the thread, which calls `onStart` before it runs any task. `onStart` must not call
    /// this object, because the mutex is locked. Does nothing if the thread already runs or is
    /// being stopped.
    void Start(const std::function<void()>& onStart);
    /// Ends the thread after the task that is running, and waits for that. Does nothing if there is
    /// no thread or another call is already stopping it. The render thread itself must not call
    /// this.
    void Stop();
    /// Returns false before Start and after Stop, and if the system could not create the thread.
    bool IsRunning();

    /// Adds a task to the list: at the end if `append` is true, or else at the front. Returns a
    /// message to pass to CancelDrawTask.
    std::shared_ptr<ThreadLooperMessage> PostDrawTask(std::function<void()> task, bool append);
    /// Removes the task from those that are waiting. Has no effect on a task that already runs.
    void CancelDrawTask(std::shared_ptr<ThreadLooperMessage> message);
    /// Ends the thread's wait for a task, so that it looks into the list again. The other functions
    /// do this by themselves.
    void Wake();

    /// Stores a callback for the identifiers of the thread. Only the first call has an effect.
    /// Nothing in the engine calls the callback.
    void SetThreadInfoCallback(const std::function<void(int, int)>& callback);
    /// Returns two identifiers of the thread, for the host. Both are 0: nothing in the engine sets
    /// them.
    std::pair<int, int> GetThreadInfo();

private:
    static void InitRenderEngine();

    void RenderLoop();
    /// Like Wake, but the caller has locked the mutex.
    void WakeLocked();

    std::atomic<bool> stop_{false};

    std::mutex mutex_;                        // guards the fields below
    std::unique_ptr<std::thread> thread_;     // null before Start and after Stop
    std::unique_ptr<ThreadLooper> looper_;    // null unless RenderLoop runs
    std::unique_ptr<ThreadHandler> handler_;  // null unless RenderLoop runs
    std::list<std::shared_ptr<ThreadLooperMessage>> drawTasks_;
    std::pair<int, int> threadInfo_{0, 0};
    std::function<void(int, int)> threadInfoCallback_;
    std::function<void()> onStart_;
};

}  // namespace KIVO::QOR
