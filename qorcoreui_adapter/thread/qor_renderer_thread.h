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

/// The thread that draws. Its tasks run one at a time in the order of a list of their own, so that
/// a frame can overtake what waits. The list is kept while the thread does not run. Any thread may
/// use it.
class QORRendererThread {
public:
    /// Never destroyed.
    static QORRendererThread* Instance();

    /// `onStart` runs on the thread before any task, and must not call this object. Does nothing
    /// while the thread runs, or is being stopped.
    void Start(const std::function<void()>& onStart);
    /// Waits for the task that runs and ends the thread. Not for the render thread itself. Does
    /// nothing without a thread, or while another call stops it.
    void Stop();

    /// Puts the task after those that wait, or before them. The message is for CancelDrawTask.
    std::shared_ptr<ThreadLooperMessage> PostDrawTask(std::function<void()> task, bool append);
    /// A task that already runs is not affected.
    void CancelDrawTask(std::shared_ptr<ThreadLooperMessage> message);
    void Wake();

    /// Keeps the first callback that it is given.
    void SetThreadInfoCallback(const std::function<void(int, int)>& callback);
    /// Two identifiers of the thread for the host, both 0 where the system has none.
    std::pair<int, int> GetThreadInfo();

private:
    static void InitRenderEngine();

    void RenderLoop();
    void WakeLocked();

    std::atomic<bool> stop_{false};

    std::mutex mutex_;                      // guards what follows
    std::unique_ptr<std::thread> thread_;   // from Start until Stop has waited for it
    std::unique_ptr<ThreadLooper> looper_;  // both only while the thread runs
    std::unique_ptr<ThreadHandler> handler_;
    std::list<std::shared_ptr<ThreadLooperMessage>> drawTasks_;
    std::pair<int, int> threadInfo_{0, 0};
    std::function<void(int, int)> threadInfoCallback_;
    std::function<void()> onStart_;
};

}  // namespace KIVO::QOR
