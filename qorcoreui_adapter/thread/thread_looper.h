#pragma once

#include <functional>
#include <memory>

namespace KIVO::QOR {

/// A task for a message loop.
class ThreadLooperMessage {
public:
    virtual ~ThreadLooperMessage() = default;
    virtual void Process(int param) const = 0;
};

/// Posts tasks to the message loop of one thread. Any thread may use it, even after the loop has
/// ended: posting and cancelling then only log an error.
class ThreadHandler {
public:
    /// Returns a handler for the loop of the calling thread. If that thread has none, the handler
    /// is not valid.
    static std::unique_ptr<ThreadHandler> Create();
    /// Like CreateTask, for callers without a handler.
    static std::shared_ptr<ThreadLooperMessage> StaticCreateTask(std::function<void()> task);

    virtual ~ThreadHandler() = default;

    virtual std::shared_ptr<ThreadLooperMessage> CreateTask(std::function<void()> task) const = 0;
    virtual std::shared_ptr<ThreadLooperMessage> CreateTask(
        std::function<void(int)> task) const = 0;
    /// Posts a message. `param` is passed to its task.
    virtual void PostTask(std::shared_ptr<ThreadLooperMessage> message, int param) = 0;
    /// Posts a message that is due after `delayNs`. Does nothing if it was already posted for the
    /// same nanosecond.
    virtual void PostTask(long long delayNs, std::shared_ptr<ThreadLooperMessage> message,
                          int param) = 0;
    /// Removes the message from the loop, also if it was posted several times. Has no effect on a
    /// task that already runs.
    virtual void CancelTask(std::shared_ptr<ThreadLooperMessage> message) = 0;
    /// Returns whether the loop exists.
    virtual bool IsValid() const = 0;

    /// Posts a task. Returns its message, to pass to CancelTask.
    std::shared_ptr<ThreadLooperMessage> PostTask(std::function<void()> task);
};

/// Gives access to the message loop of one thread. The loop lasts as long as the thread, and
/// several of these objects can belong to it.
///
/// Tasks that were posted without a delay run in the order of posting. Delayed tasks that are due
/// run when no other task is left.
class ThreadLooper {
public:
    /// Returns access to the loop of the calling thread. Creates the loop at the first call. Only
    /// that thread may process its messages.
    static std::unique_ptr<ThreadLooper> Create();

    virtual ~ThreadLooper() = default;

    /// Waits for a task and runs it. Runs none if `timeoutMs` is over first, or if WakeUp is
    /// called. A negative timeout is never over.
    virtual void ProcessOneMessage(int timeoutMs) = 0;
    /// With a negative timeout, waits for a task, and then runs tasks until none is due. With a
    /// positive timeout, repeats ProcessOneMessage until that time is over. With 0, does nothing.
    virtual void ProcessAllMessages(int timeoutMs) = 0;
    /// Ends the present wait for a task, or the next one if the loop is not waiting. Any thread may
    /// call this.
    virtual void WakeUp() = 0;
    virtual std::unique_ptr<ThreadHandler> GetHandler() = 0;
};

}  // namespace KIVO::QOR
