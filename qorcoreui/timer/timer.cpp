#include "qorcoreui/timer/timer.h"

#include <algorithm>
#include <condition_variable>
#include <cstdint>
#include <limits>
#include <mutex>

#include "base/clock.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

using namespace std::chrono_literals;

/// What the timer shares with its thread. ThreadMain calls Run once for each start of the timer,
/// and Run calls Tick at each deadline.
struct Timer::State {
    using Lock = std::unique_lock<std::mutex>;

    /// Returns the time one interval after `fromNs`, or the latest time if that is too far away.
    int64_t GetDeadline(int64_t fromNs) const;
    void ThreadMain();

    std::mutex mutex;                 // guards all fields
    std::condition_variable changed;  // notified when the timer stops and when its thread ends
    uint64_t intervalUs;
    unsigned long numberOfRepeats;
    std::function<void()> callback;
    /// The loop of the thread that created the timer.
    const std::unique_ptr<ThreadHandler> creator = ThreadHandler::Create();
    std::shared_ptr<ThreadLooperMessage> creatorTask;  // posted at each tick; may be null

    bool active = false;
    uint64_t startCount = 0;  // tells one run from the next
    int64_t firstDeadlineNs = 0;
    bool hasThread = false;
    bool ending = false;  // set by the timer's destructor

private:
    bool IsCurrent(uint64_t startNumber) const { return active && startCount == startNumber; }
    /// Returns false if the run is stopped before the deadline.
    bool WaitUntil(int64_t deadlineNs, uint64_t startNumber, Lock& lock);
    /// Posts the creator's task, and runs the callback without the mutex.
    void Tick(Lock& lock);
    /// Ticks until the run is over or stopped.
    void Run(Lock& lock);
};

int64_t Timer::State::GetDeadline(int64_t fromNs) const {
    const uint64_t longest = (std::numeric_limits<int64_t>::max() - fromNs) / 1000;
    return fromNs + static_cast<int64_t>(std::min(intervalUs, longest)) * 1000;
}

bool Timer::State::WaitUntil(int64_t deadlineNs, uint64_t startNumber, Lock& lock) {
    while (IsCurrent(startNumber)) {
        const std::chrono::nanoseconds left(deadlineNs - SteadyClock::NowNs());
        if (left <= std::chrono::nanoseconds::zero()) {
            return true;
        }
        // Wait for a limited time: a longer one could overflow, and a clock that is set by hand
        // wakes no thread.
        const std::chrono::nanoseconds longest = SteadyClock::IsSet() ? 1ms : 1h;
        changed.wait_for(lock, std::min(left, longest));
    }
    return false;
}

void Timer::State::Tick(Lock& lock) {
    if (creatorTask != nullptr) {
        creator->PostTask(creatorTask, /*param=*/0);
    }
    std::function<void()> current = callback;
    if (!current) {
        // Keep the mutex until Run has cleared `active` after the last tick. The creator's task may
        // call Start(), which would do nothing while the timer is still active.
        return;
    }
    lock.unlock();
    current();
    current = nullptr;  // without the mutex: its destructor may use the timer
    lock.lock();
}

void Timer::State::Run(Lock& lock) {
    const uint64_t startNumber = startCount;
    int64_t deadlineNs = firstDeadlineNs;
    for (unsigned long ticks = 0; numberOfRepeats == FOREVER || ticks < numberOfRepeats; ticks++) {
        // If there is no callback and the next tick is due already, nothing below unlocks the
        // mutex. This short wait lets other threads lock it, for example to stop the timer.
        if (ticks > 0 && !callback && deadlineNs <= SteadyClock::NowNs()) {
            changed.wait_for(lock, 1us);
        }
        if (!WaitUntil(deadlineNs, startNumber, lock)) {
            return;
        }
        const int64_t tickNs = SteadyClock::NowNs();
        Tick(lock);
        if (!IsCurrent(startNumber)) {
            return;
        }
        deadlineNs = GetDeadline(tickNs);
    }
    active = false;
}

void Timer::State::ThreadMain() {
    Lock lock(mutex);
    while (active) {
        Run(lock);
    }
    hasThread = false;
    changed.notify_all();
}

Timer::Timer(std::chrono::duration<unsigned long, std::micro> interval,
             std::function<void()> callback, unsigned long numberOfRepeats)
    : state_(std::make_shared<State>()) {
    state_->intervalUs = interval.count();
    state_->callback = std::move(callback);
    state_->numberOfRepeats = numberOfRepeats;
}

Timer::~Timer() {
    {
        std::lock_guard<std::mutex> lock(state_->mutex);
        state_->ending = true;  // a callback that is running must not restart the timer
    }
    Stop();
    if (thread_.get_id() == std::this_thread::get_id()) {
        thread_.detach();
    } else if (thread_.joinable()) {
        thread_.join();
    }
}

void Timer::Start() {
    std::lock_guard<std::mutex> lock(state_->mutex);
    if (state_->active || state_->ending) {
        return;
    }
    state_->active = true;
    state_->startCount++;
    state_->firstDeadlineNs = state_->GetDeadline(SteadyClock::NowNs());
    if (state_->hasThread) {  // the thread is still ending the last run, and then begins this one
        return;
    }
    if (thread_.joinable()) {
        thread_.join();
    }
    // ThreadMain first waits for the mutex, so it runs only after this function.
    thread_ = std::thread([state = state_] { state->ThreadMain(); });
    state_->hasThread = true;
}

void Timer::Stop() {
    StopRequest();
}

void Timer::StopRequest() {
    std::lock_guard<std::mutex> lock(state_->mutex);
    if (state_->creatorTask != nullptr) {
        state_->creator->CancelTask(state_->creatorTask);
    }
    state_->active = false;
    state_->changed.notify_all();
}

void Timer::Wait() const {
    State::Lock lock(state_->mutex);
    if (thread_.get_id() != std::this_thread::get_id()) {
        state_->changed.wait(lock, [this] { return !state_->hasThread; });
    }
}

void Timer::SetInterval(std::chrono::duration<long long, std::micro> interval) {
    std::lock_guard<std::mutex> lock(state_->mutex);
    state_->intervalUs = std::max(interval.count(), 0LL);
}

void Timer::SetNumberOfRepeats(unsigned long numberOfRepeats) {
    std::lock_guard<std::mutex> lock(state_->mutex);
    state_->numberOfRepeats = numberOfRepeats;
}

void Timer::SetCallback(std::function<void()> callback) {
    std::lock_guard<std::mutex> lock(state_->mutex);
    state_->callback.swap(callback);  // the old one is destroyed after the mutex is unlocked
}

void Timer::SetCurrentThreadCallback(std::function<void()> callback) {
    std::shared_ptr<ThreadLooperMessage> task = state_->creator->CreateTask(std::move(callback));
    std::lock_guard<std::mutex> lock(state_->mutex);
    state_->creatorTask.swap(task);
    if (task != nullptr) {  // the old task
        state_->creator->CancelTask(task);
    }
}

bool Timer::IsActive() const {
    std::lock_guard<std::mutex> lock(state_->mutex);
    return state_->active;
}

std::chrono::duration<unsigned long, std::micro> Timer::GetInterval() const {
    std::lock_guard<std::mutex> lock(state_->mutex);
    return std::chrono::duration<unsigned long, std::micro>(state_->intervalUs);
}

unsigned long Timer::GetNumberOfRepeats() const {
    std::lock_guard<std::mutex> lock(state_->mutex);
    return state_->numberOfRepeats;
}

}  // namespace KIVO::QOR
