/*
 * Turns a request for a frame into one vsync tick, and the tick into calls of the registered
 * callbacks. A request passes from ScheduleDoFrame through RequestNextVsync to the scheduler, and
 * comes back as DispatchVsync, which runs DoCallback for one type after the other. Two flags hold
 * this together: awaitsDispatch_ drops unforced requests while a tick is due, and dispatching_
 * tells the other functions that the callback lists are being read. No mutex guards the lists, so
 * they must be touched on the UI thread alone. The remaining functions hand tasks to the UI thread
 * or the render thread.
 */
#include "qorcoreui_adapter/thread/qor_ui_director.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "base/trace.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "qorcoreui_adapter/thread/vsync_scheduler.h"

namespace KIVO::QOR {
namespace {

// The values of CallbackType serve as indexes of the callback arrays, so they must stay between 0
// and TYPE_COUNT - 1, which is 3.
constexpr int ONE_SHOT = static_cast<int>(VsyncCallback::CallbackType::ONE_SHOT);

using Callback = std::shared_ptr<VsyncCallback>;

// Compares pointers, so two objects that do the same count as two callbacks. The list keeps the
// order of registration, which is also the order of the calls.
void AddOnce(std::vector<Callback>& list, const Callback& callback) {
    if (std::find(list.begin(), list.end(), callback) == list.end()) {
        list.push_back(callback);
    }
}

// Erasing one entry is enough, as AddOnce lets in no duplicates. The entries behind it move
// forward, so this must not be used on a list that DoCallback is going through: it would skip one.
void UnRegisterVsyncCallbackInternal(std::vector<Callback>& list, const Callback& callback) {
    const auto found = std::find(list.begin(), list.end(), callback);
    if (found != list.end()) {
        list.erase(found);
    }
}

}  // namespace

QORUIDirector* QORUIDirector::qorUIDirector_ = nullptr;
std::mutex QORUIDirector::createMutex_;

QORUIDirector* QORUIDirector::InstanceForThread() {
    // Held until the director is stored, so that two threads that come first at the same time
    // cannot create two.
    std::lock_guard<std::mutex> lock(createMutex_);
    if (qorUIDirector_ != nullptr) {
        return qorUIDirector_;
    }
    std::unique_ptr<ThreadHandler> handler = ThreadHandler::Create();
    // qorUIDirector_ stays null here, so a later call from a thread with a message loop can still
    // create the director.
    if (!handler->IsValid()) {
        LogError("No looper prepared for main thread.");
        return nullptr;
    }
    qorUIDirector_ = new QORUIDirector(std::move(handler));
    return qorUIDirector_;
}

QORUIDirector* QORUIDirector::GetExistingInstance() {
    std::lock_guard<std::mutex> lock(createMutex_);
    return qorUIDirector_;
}

QORUIDirector::QORUIDirector(std::unique_ptr<ThreadHandler> handler)
    : handler_(std::move(handler)),
      scheduler_(VsyncScheduler::Create()),
      uiThread_(std::this_thread::get_id()) {}

void QORUIDirector::ScheduleDoFrame(bool force) {
    if (!frameEnabled_ || !IsUIThread() || (awaitsDispatch_ && !force)) {
        return;
    }
    const Trace trace("QORUIDirector::ScheduleDoFrame");
    RequestNextVsync();
}

void QORUIDirector::RequestNextVsync() {
    awaitsDispatch_ = true;  // set first, as the tick may come during the request
    // If the request is refused, no tick will clear the flag. Left true, it would make
    // ScheduleDoFrame ignore unforced requests from then on.
    if (!scheduler_->RequestVsync([this](long long timestampNs) { DispatchVsync(timestampNs); })) {
        awaitsDispatch_ = false;
    }
}

void QORUIDirector::RegisterVsyncCallback(const VsyncCallback::CallbackType& type,
                                          const Callback& callback) {
    const int index = static_cast<int>(type);
    // DoCallback reads the size of its list in each round, so a callback added there directly
    // could still be called by the running tick.
    AddOnce(dispatching_ ? toAdd_[index] : callbacks_[index], callback);
}

void QORUIDirector::UnRegisterVsyncCallback(const VsyncCallback::CallbackType& type,
                                            const Callback& callback) {
    const int index = static_cast<int>(type);
    // A callback can be in both lists, if it was registered again during a dispatch, so both are
    // searched.
    UnRegisterVsyncCallbackInternal(toAdd_[index], callback);
    if (!dispatching_) {
        UnRegisterVsyncCallbackInternal(callbacks_[index], callback);
        return;
    }
    // Leave a null in the list: DoCallback may be going through it by index.
    const auto found = std::find(callbacks_[index].begin(), callbacks_[index].end(), callback);
    if (found != callbacks_[index].end()) {
        removed_.push_back(std::exchange(*found, nullptr));
    }
}

void QORUIDirector::DispatchVsync(long long timestampNs) {
    if (dispatching_) {
        // A callback has asked for the next tick, and the host has sent it at once.
        PostUIThread([this, timestampNs] { DispatchVsync(timestampNs); });
        // awaitsDispatch_ stays true until the posted call runs, so further unforced requests of
        // this dispatch are dropped.
        return;
    }
    const FunctionTrace trace("QORUIDirector::DispatchVsync");
    // Cleared before the callbacks run, so that an animation can ask for its next tick from inside
    // this one.
    awaitsDispatch_ = false;
    dispatching_ = true;
    vsyncTimestamp_ = timestampNs;
    for (int type = 0; type < TYPE_COUNT; ++type) {
        DoCallback(type, timestampNs);
    }
    vsyncTimestamp_ = 0;
    dispatching_ = false;

    // The removed callbacks are destroyed at the end of this function, when the lists are complete:
    // their destructors may call this object.
    const CallbackList released = std::exchange(removed_, {});
    // AddOnce drops a waiting callback that is still in its list. One that was removed and
    // registered again during the dispatch goes to the end of the list.
    for (int type = 0; type < TYPE_COUNT; ++type) {
        std::erase(callbacks_[type], nullptr);
        for (const Callback& callback : std::exchange(toAdd_[type], {})) {
            AddOnce(callbacks_[type], callback);
        }
    }
}

void QORUIDirector::DoCallback(int type, long long timestampNs) {
    constexpr const char* SECTIONS[TYPE_COUNT] = {"ONE_SHOT", "ANIMATION", "PERSISTENT", "FRAME"};
    const FunctionTrace trace(SECTIONS[type]);
    CallbackList& callbacks = callbacks_[type];
    for (size_t i = 0; i < callbacks.size(); ++i) {
        // A copy, because a callback that removes itself turns its entry in the list into null
        // while it runs.
        const Callback callback = callbacks[i];
        if (callback == nullptr) {
            // The callback was removed during this dispatch.
            LogFalseError("QORUIDirector: There is a null callback\n");
            continue;
        }
        callback->OnVsync(timestampNs);
    }
    // A one-shot callback that registers itself again while it runs waits in toAdd_, so it
    // outlasts this and is called once more at the next tick.
    if (type == ONE_SHOT) {
        // The list is emptied before the callbacks are destroyed: their destructors may call this
        // object.
        const CallbackList released = std::exchange(callbacks, {});
    }
}

// During a dispatch this counts the nulls of removed callbacks, but not the callbacks that wait in
// toAdd_.
size_t QORUIDirector::GetVsyncCallbackCount(const VsyncCallback::CallbackType& type) const {
    return callbacks_[static_cast<int>(type)].size();
}

std::shared_ptr<ThreadLooperMessage> QORUIDirector::PostUIThread(std::function<void()> task) {
    return handler_->PostTask(std::move(task));
}

void QORUIDirector::RemoveFromUIThread(std::shared_ptr<ThreadLooperMessage> message) {
    handler_->CancelTask(std::move(message));
}

std::shared_ptr<ThreadLooperMessage> QORUIDirector::ScheduleDraw(std::function<void()> task,
                                                                 bool append) {
    const Trace trace("QORUIDirector::ScheduleDraw");
    return QORRendererThread::Instance()->PostDrawTask(std::move(task), append);
}

void QORUIDirector::RemoveFromRenderThread(std::shared_ptr<ThreadLooperMessage> message) {
    QORRendererThread::Instance()->CancelDrawTask(std::move(message));
}

void QORUIDirector::SetRenderThreadInfo() {
    // The callback shares ownership of the scheduler, which therefore lives as long as the render
    // thread keeps the callback.
    QORRendererThread::Instance()->SetThreadInfoCallback(
        [scheduler = scheduler_](int firstId, int secondId) {
            scheduler->PostRenderThreadInfo(firstId, secondId);
        });
}

void QORUIDirector::PostRenderThreadInfo() {
    const Trace trace("PostRenderThreadInfo");
    const auto [firstId, secondId] = QORRendererThread::Instance()->GetThreadInfo();
    // Both must be set: the initial pair 0, 0 is not passed on, and neither would 12, 0 be.
    if (firstId > 0 && secondId > 0) {
        scheduler_->PostRenderThreadInfo(firstId, secondId);
    }
}

}  // namespace KIVO::QOR
