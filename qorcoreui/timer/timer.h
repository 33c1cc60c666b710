#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <thread>

namespace KIVO::QOR {

/// Counts time on a thread of its own. Each tick can run one function on that thread and another
/// one on the thread that made the timer, through its message loop. Any thread may use a timer, and
/// a function that it runs may stop, restart or destroy it.
class Timer {
public:
    static constexpr unsigned long FOREVER = -1;

    /// `callback` runs on the timer's thread and may be empty. It ticks `numberOfRepeats` times per
    /// start.
    Timer(std::chrono::duration<unsigned long, std::micro> interval, std::function<void()> callback,
          unsigned long numberOfRepeats);
    /// Waits for a callback that is running on the timer's thread.
    virtual ~Timer();
    Timer(const Timer&) = delete;
    Timer& operator=(const Timer&) = delete;

    /// Does nothing while active.
    void Start();
    /// Takes back the ticks that wait in the creating thread's loop. Does not wait for a callback
    /// that is running.
    void Stop();
    void StopRequest();
    /// Until the timer's thread has ended.
    void Wait() const;

    /// Counts from the next tick or start on.
    void SetInterval(std::chrono::duration<long long, std::micro> interval);
    void SetNumberOfRepeats(unsigned long numberOfRepeats);
    void SetCallback(std::function<void()> callback);
    /// What runs on the creating thread. Ticks that wait there for the previous function are taken
    /// back.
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
