#pragma once

#include <chrono>
#include <functional>
#include <memory>

namespace KIVO::QOR {

class ThreadHandler;
class ThreadLooperMessage;

/// Runs a task once, after a delay, in the message loop of the thread that calls Start. Use the
/// timer only on that thread. The task may restart or destroy the timer.
class LoopTimer {
public:
    LoopTimer();
    ~LoopTimer();
    LoopTimer(const LoopTimer&) = delete;
    LoopTimer& operator=(const LoopTimer&) = delete;

    /// Replaces a task that is still pending.
    void Start(std::chrono::nanoseconds delay, std::function<void()> task);
    void Stop();
    /// Returns whether a task is pending.
    bool IsActive() const { return message_ != nullptr; }

private:
    std::unique_ptr<ThreadHandler> handler_;
    std::shared_ptr<ThreadLooperMessage> message_;
};

}  // namespace KIVO::QOR
