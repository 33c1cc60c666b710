#pragma once

#include <functional>
#include <memory>

namespace KIVO::QOR {

/// A task in a message loop. Its address is its identity: cancelling goes by it.
class ThreadLooperMessage {
public:
    virtual ~ThreadLooperMessage() = default;
    virtual void Process(int param) const = 0;
};

/// Posts tasks to one thread's loop, from any thread. It outlives the loop unharmed: posting then
/// logs and does nothing.
class ThreadHandler {
public:
    /// Bound to the calling thread's loop; not valid when it has none.
    static std::unique_ptr<ThreadHandler> Create();
    static std::shared_ptr<ThreadLooperMessage> StaticCreateTask(std::function<void()> task);

    virtual ~ThreadHandler() = default;

    virtual std::shared_ptr<ThreadLooperMessage> CreateTask(std::function<void()> task) const = 0;
    virtual std::shared_ptr<ThreadLooperMessage> CreateTask(
        std::function<void(int)> task) const = 0;
    virtual void PostTask(std::shared_ptr<ThreadLooperMessage> message, int param) = 0;
    virtual void PostTask(long long delayNs, std::shared_ptr<ThreadLooperMessage> message,
                          int param) = 0;
    /// Takes every queued occurrence back. One that already runs is not affected.
    virtual void CancelTask(std::shared_ptr<ThreadLooperMessage> message) = 0;
    virtual bool IsValid() const = 0;

    /// Returns the message, to cancel it by.
    std::shared_ptr<ThreadLooperMessage> PostTask(std::function<void()> task);
};

/// The message loop of one thread. Immediate tasks run in posting order, before delayed ones that
/// are due.
class ThreadLooper {
public:
    /// The loop of the calling thread, made with the first call. Only that thread may run it.
    static std::unique_ptr<ThreadLooper> Create();

    virtual ~ThreadLooper() = default;

    /// Waits for a task, for `timeoutMs` at most or without limit when negative, and runs it.
    virtual void ProcessOneMessage(int timeoutMs) = 0;
    /// With a negative timeout, waits for a task and runs tasks until none is left. With a positive
    /// one, repeats ProcessOneMessage until that time is over. 0 runs none.
    virtual void ProcessAllMessages(int timeoutMs) = 0;
    /// From any thread: ends the wait that is under way, or else the next one.
    virtual void WakeUp() = 0;
    virtual std::unique_ptr<ThreadHandler> GetHandler() = 0;
};

}  // namespace KIVO::QOR
