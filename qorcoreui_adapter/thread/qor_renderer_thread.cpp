#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

#include <malloc.h>

#include <algorithm>
#include <system_error>

#include "base/logger.h"
#include "qorcoreui_adapter/thread/render_engine.h"

namespace KIVO::QOR {
namespace {

std::once_flag g_created;
QORRendererThread* g_renderThread = nullptr;

/// Makes malloc keep the memory that a frame frees. The next frame needs as much again, mostly for
/// the masks of blurred shapes. Memory that goes back to the system has to be cleared before it can
/// be used again, and that takes longer than the blurring.
void KeepMemoryBetweenFrames() {
    // Only blocks of 16 MiB or more still go back to the system. The pixels for a group of layers
    // that is blended need less, even if it is as large as the screen of a tablet.
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    // The end of the heap goes back to the system only if more than 32 MiB are free there.
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
}

}  // namespace

QORRendererThread* QORRendererThread::Instance() {
    std::call_once(g_created, [] { g_renderThread = new QORRendererThread(); });
    return g_renderThread;
}

void QORRendererThread::Start(const std::function<void()>& onStart) {
    std::lock_guard<std::mutex> lock(mutex_);
    if (thread_ != nullptr) {
        return;
    }
    stop_ = false;
    onStart_ = onStart;
    try {
        thread_ = std::make_unique<std::thread>(&QORRendererThread::RenderLoop, this);
    } catch (const std::system_error& error) {
        LogError("QOR Render thread cannot start: %s", error.what());
    }
}

void QORRendererThread::Stop() {
    std::unique_lock<std::mutex> lock(mutex_);
    if (thread_ == nullptr || stop_) {
        return;
    }
    stop_ = true;
    WakeLocked();
    lock.unlock();  // RenderLoop needs the mutex to end
    thread_->join();
    lock.lock();
    thread_ = nullptr;
    LogDebug("QOR Render thread stopped...");
}

bool QORRendererThread::IsRunning() {
    std::lock_guard<std::mutex> lock(mutex_);
    return thread_ != nullptr;
}

std::shared_ptr<ThreadLooperMessage> QORRendererThread::PostDrawTask(std::function<void()> task,
                                                                     bool append) {
    std::shared_ptr<ThreadLooperMessage> message = ThreadHandler::StaticCreateTask(std::move(task));
    std::lock_guard<std::mutex> lock(mutex_);
    drawTasks_.insert(append ? drawTasks_.end() : drawTasks_.begin(), message);
    WakeLocked();
    return message;
}

void QORRendererThread::CancelDrawTask(std::shared_ptr<ThreadLooperMessage> message) {
    std::lock_guard<std::mutex> lock(mutex_);
    const auto found = std::find(drawTasks_.begin(), drawTasks_.end(), message);
    if (found != drawTasks_.end()) {
        drawTasks_.erase(found);
        return;
    }
    if (handler_ != nullptr) {
        handler_->CancelTask(message);
        // The message loop may have been left without a message. RenderLoop has to wake up, to give
        // it the next task of the list.
        WakeLocked();
    }
}

void QORRendererThread::Wake() {
    std::lock_guard<std::mutex> lock(mutex_);
    WakeLocked();
}

void QORRendererThread::WakeLocked() {
    if (looper_ != nullptr) {
        looper_->WakeUp();
    }
}

void QORRendererThread::SetThreadInfoCallback(const std::function<void(int, int)>& callback) {
    std::lock_guard<std::mutex> lock(mutex_);
    if (!threadInfoCallback_) {
        threadInfoCallback_ = callback;
    }
}

std::pair<int, int> QORRendererThread::GetThreadInfo() {
    std::lock_guard<std::mutex> lock(mutex_);
    return threadInfo_;
}

void QORRendererThread::InitRenderEngine() {
    RenderEngineManager::GetInstance().GetEngine().Initialize();
}

void QORRendererThread::RenderLoop() {
    KeepMemoryBetweenFrames();
    InitRenderEngine();
    {
        std::lock_guard<std::mutex> lock(mutex_);
        looper_ = ThreadLooper::Create();
        handler_ = ThreadHandler::Create();
        if (onStart_) {
            onStart_();
        }
    }
    while (!stop_) {
        // Only one task at a time goes to the message loop. The others stay in the list, where a
        // new task can still be put before them.
        {
            std::lock_guard<std::mutex> lock(mutex_);
            if (!drawTasks_.empty()) {
                handler_->PostTask(drawTasks_.front(), /*param=*/0);
                drawTasks_.pop_front();
            }
        }
        looper_->ProcessOneMessage(/*timeoutMs=*/-1);
    }
    std::lock_guard<std::mutex> lock(mutex_);
    looper_ = nullptr;
    handler_ = nullptr;
}

}  // namespace KIVO::QOR
