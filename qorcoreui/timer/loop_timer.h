#pragma once

#include <chrono>
#include <functional>
#include <memory>

namespace KIVO::QOR {

class ThreadHandler;
class ThreadLooperMessage;

/// Runs a task later on the thread that starts it, as a delayed message of that thread's loop. It
/// belongs to that thread. The task may restart or destroy it.
class LoopTimer {
public:
    LoopTimer();
    ~LoopTimer();
    LoopTimer(const LoopTimer&) = delete;
    LoopTimer& operator=(const LoopTimer&) = delete;

    /// In place of a task that still waits.
    void Start(std::chrono::nanoseconds delay, std::function<void()> task);
    void Stop();
    /// Whether a task waits.
    bool IsActive() const { return message_ != nullptr; }

private:
    std::unique_ptr<ThreadHandler> handler_;
    std::shared_ptr<ThreadLooperMessage> message_;
};

}  // namespace KIVO::QOR
