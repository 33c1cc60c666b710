#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <thread>

namespace KIVO::QOR {

/// Ticks at an interval, which it measures on a thread of its own. Each tick can run one callback
/// on that thread, and another callback in the message loop of the thread that created the timer.
/// Any thread may use a timer. Both callbacks may stop, restart or destroy it.
class Timer {
public:
    static constexpr unsigned long FOREVER = -1;

    /// `callback` runs on the timer's thread and may be empty. The timer ticks `numberOfRepeats`
    /// times after each start.
    Timer(std::chrono::duration<unsigned long, std::micro> interval, std::function<void()> callback,
          unsigned long numberOfRepeats);
    /// Waits for a callback that is running on the timer's thread, unless called by that callback.
    virtual ~Timer();
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;

    /// Does nothing while active. The timer is still active during the last callback on its thread.
    void Start();
    /// Also cancels the ticks that are pending in the loop of the creating thread. Does not wait
    /// for a callback that is running.
    void Stop();
    /// Does the same as Stop.
    void StopRequest();
    /// Waits until the timer's thread has ended. On that thread itself, returns at once.
    void Wait() const;

    /// An active timer uses the new interval after its next tick.
    void SetInterval(std::chrono::duration<long long, std::micro> interval);
    void SetNumberOfRepeats(unsigned long numberOfRepeats);
    void SetCallback(std::function<void()> callback);
    /// Despite its name, sets the callback that runs on the thread that created the timer. Cancels
    /// the ticks of the previous callback that are pending there.
    void SetCurrentThreadCallback(std::function<void()> callback);

    bool IsActive() const;
    std::chrono::duration<unsigned long, std::micro> GetInterval() const;
    unsigned long GetNumberOfRepeats() const;

private:
    struct State;

    std::shared_ptr<State> state_;  // the thread may outlive the timer
    std::thread thread_;            // guarded by the state's mutex
};

}  // namespace KIVO::QOR
