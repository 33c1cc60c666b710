/*
 * Puts the public looper and handler interfaces on top of ThreadLooperImpl, which holds the
 * queues. Loopers and handlers keep only a weak pointer to the loop of a thread, so they do not
 * prolong its life. A function is wrapped in a message, queued through a handler, and called when
 * the thread of the loop processes its messages.
 */
#include "qorcoreui_adapter/thread/thread_looper.h"

#include "base/logger.h"
#include "qorcoreui_adapter/thread/thread_looper_impl.h"

namespace KIVO::QOR {
namespace {

class ThreadMessage : public ThreadLooperMessage {
public:
    explicit ThreadMessage(std::function<void()> task) : task_(std::move(task)) {}

    void Process(int) const override {
        // Calling an empty std::function would throw.
        if (task_) {
            task_();
        }
    }

private:
    std::function<void()> task_;
};

// The parameter is stored with each post, not here, so one message posted with 1 and then with 2
// calls task_(1) and task_(2).
class ParamThreadMessage : public ThreadLooperMessage {
public:
    explicit ParamThreadMessage(std::function<void(int)> task) : task_(std::move(task)) {}

    void Process(int param) const override {
        if (task_) {
            task_(param);
        }
    }

private:
    std::function<void(int)> task_;
};

/// Passes its calls to the loop of a thread. That loop is destroyed when the thread ends.
class ThreadHandlerGeneric : public ThreadHandler {
public:
    explicit ThreadHandlerGeneric(std::weak_ptr<ThreadLooperImpl> looper)
        : looper_(std::move(looper)) {}

    std::shared_ptr<ThreadLooperMessage> CreateTask(std::function<void()> task) const override {
        return StaticCreateTask(std::move(task));
    }

    std::shared_ptr<ThreadLooperMessage> CreateTask(std::function<void(int)> task) const override {
        return std::make_shared<ParamThreadMessage>(std::move(task));
    }

    void PostTask(std::shared_ptr<ThreadLooperMessage> message, int param) override {
        if (const auto looper = GetLooper()) {
            looper->PostMessage(message, param);
        }
    }

    void PostTask(long long delayNs, std::shared_ptr<ThreadLooperMessage> message,
                  int param) override {
        if (const auto looper = GetLooper()) {
            looper->PostMessage(delayNs, message, param);
        }
    }

    void CancelTask(std::shared_ptr<ThreadLooperMessage> message) override {
        if (const auto looper = GetLooper()) {
            looper->RemoveMessages(message);
        }
    }

    // Only a snapshot: the thread of the loop may end right after this, so each post still has to
    // lock the pointer itself.
    bool IsValid() const override { return !looper_.expired(); }

private:
    // The returned pointer keeps the loop alive until the caller is done with it, even if its
    // thread ends meanwhile. The loop and its queued messages are then destroyed on the caller's
    // thread.
    std::shared_ptr<ThreadLooperImpl> GetLooper() const {
        std::shared_ptr<ThreadLooperImpl> looper = looper_.lock();
        if (looper == nullptr) {
            LogError("ThreadHandlerGeneric:looper_ is null.");
        }
        return looper;
    }

    std::weak_ptr<ThreadLooperImpl> looper_;
};

/// Like ThreadHandlerGeneric, passes its calls to the loop of a thread, as long as that exists.
class ThreadLooperGeneric : public ThreadLooper {
public:
    explicit ThreadLooperGeneric(std::weak_ptr<ThreadLooperImpl> looper)
        : looper_(std::move(looper)) {}

    // Returns at once if the loop is gone, without waiting for the timeout and, unlike the
    // handler, without logging.
    void ProcessOneMessage(int timeoutMs) override {
        if (const auto looper = looper_.lock()) {
            looper->ProcessOneMessage(timeoutMs);
        }
    }

    void ProcessAllMessages(int timeoutMs) override {
        if (const auto looper = looper_.lock()) {
            looper->ProcessAllMessages(timeoutMs);
        }
    }

    void WakeUp() override {
        if (const auto looper = looper_.lock()) {
            looper->WakeUp();
        }
    }

    std::unique_ptr<ThreadHandler> GetHandler() override {
        return std::make_unique<ThreadHandlerGeneric>(looper_);
    }

private:
    std::weak_ptr<ThreadLooperImpl> looper_;
};

}  // namespace

std::unique_ptr<ThreadLooper> ThreadLooper::Create() {
    return std::make_unique<ThreadLooperGeneric>(ThreadLooperImpl::CreateThreadInstance());
}

std::unique_ptr<ThreadHandler> ThreadHandler::Create() {
    // GetThreadInstance creates no loop. On a thread without one, this wraps a null pointer, and a
    // loop created later does not make the handler valid.
    return std::make_unique<ThreadHandlerGeneric>(ThreadLooperImpl::GetThreadInstance());
}

std::shared_ptr<ThreadLooperMessage> ThreadHandler::StaticCreateTask(std::function<void()> task) {
    return std::make_shared<ThreadMessage>(std::move(task));
}

// Returns the message even if the loop is gone and nothing was queued.
std::shared_ptr<ThreadLooperMessage> ThreadHandler::PostTask(std::function<void()> task) {
    std::shared_ptr<ThreadLooperMessage> message = CreateTask(std::move(task));
    PostTask(message, /*param=*/0);
    return message;
}

}  // namespace KIVO::QOR
