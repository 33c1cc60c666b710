#include "qorcoreui_adapter/thread/thread_looper_impl.h"

#include <algorithm>
#include <chrono>
#include <limits>
#include <utility>

#include "base/clock.h"

namespace KIVO::QOR {
namespace {

using std::chrono::nanoseconds;
/// For timeouts. They pass even while SteadyClock is stopped by a test.
using RealClock = std::chrono::steady_clock;

/// Destroys the loop of a thread when the thread ends.
struct Owner {
    std::shared_ptr<ThreadLooperImpl> looper;

    // Makes `looper` null before the loop is destroyed. The queued messages are destroyed with it,
    // and their destructors may call GetThreadInstance, which must then return null.
    ~Owner() { const std::shared_ptr<ThreadLooperImpl> last = std::move(looper); }
};

thread_local Owner t_owner;

/// Returns the time of SteadyClock after the delay, or the largest number if that is too late.
int64_t DeadlineAfter(long long delayNs) {
    int64_t deadline;
    if (__builtin_add_overflow(SteadyClock::NowNs(), delayNs, &deadline)) {
        return std::numeric_limits<int64_t>::max();
    }
    return deadline;
}

}  // namespace

std::shared_ptr<ThreadLooperImpl> ThreadLooperImpl::CreateThreadInstance() {
    if (t_owner.looper == nullptr) {
        t_owner.looper = std::make_shared<ThreadLooperImpl>();
    }
    return t_owner.looper;
}

std::shared_ptr<ThreadLooperImpl> ThreadLooperImpl::GetThreadInstance() {
    return t_owner.looper;
}

void ThreadLooperImpl::PostMessage(const std::shared_ptr<ThreadLooperMessage>& message, int param) {
    {
        std::lock_guard<std::mutex> lock(mutex_);
        immediate_.push_back({message, param});
    }
    changed_.notify_all();
}

void ThreadLooperImpl::PostMessage(long long delayNs,
                                   const std::shared_ptr<ThreadLooperMessage>& message, int param) {
    {
        std::lock_guard<std::mutex> lock(mutex_);
        const int64_t deadline = DeadlineAfter(delayNs);
        const auto [begin, end] = delayed_.equal_range(deadline);
        if (std::none_of(begin, end, [&](auto& item) { return item.second.message == message; })) {
            delayed_.emplace(deadline, Entry{message, param});
        }
    }
    changed_.notify_all();
}

void ThreadLooperImpl::RemoveMessages(const std::shared_ptr<ThreadLooperMessage>& message) {
    std::lock_guard<std::mutex> lock(mutex_);
    std::erase_if(immediate_, [&](const Entry& entry) { return entry.message == message; });
    std::erase_if(delayed_, [&](const auto& item) { return item.second.message == message; });
}

void ThreadLooperImpl::WakeUp() {
    {
        std::lock_guard<std::mutex> lock(mutex_);
        wake_ = true;
    }
    changed_.notify_all();
}

bool ThreadLooperImpl::HaveDelayedMessageToProcess() const {
    return !delayed_.empty() && delayed_.begin()->first <= SteadyClock::NowNs();
}

void ThreadLooperImpl::WaitForMessage(int timeoutMs, std::unique_lock<std::mutex>& lock) {
    // Limits each wait, so that no sum of times overflows. A longer wait is repeated by the loop
    // below.
    constexpr nanoseconds LONGEST_WAIT = std::chrono::hours(1);

    const auto start = RealClock::now();
    while (immediate_.empty() && !wake_ && !HaveDelayedMessageToProcess()) {
        nanoseconds wait = LONGEST_WAIT;
        if (timeoutMs >= 0) {
            const nanoseconds left =
                std::chrono::milliseconds(timeoutMs) - (RealClock::now() - start);
            if (left <= nanoseconds::zero()) {
                break;
            }
            wait = std::min(wait, left);
        }
        if (!delayed_.empty()) {
            wait = std::min(wait, nanoseconds(delayed_.begin()->first - SteadyClock::NowNs()));
        }
        changed_.wait_for(lock, wait);
    }
    wake_ = false;
}

bool ThreadLooperImpl::ProcessOneMessageInternal(std::unique_lock<std::mutex>& lock) {
    Entry next;
    if (!immediate_.empty()) {
        next = std::move(immediate_.front());
        immediate_.pop_front();
    } else if (HaveDelayedMessageToProcess()) {
        next = std::move(delayed_.begin()->second);
        delayed_.erase(delayed_.begin());
    } else {
        return false;
    }
    lock.unlock();
    next.message->Process(next.param);
    return true;
}

void ThreadLooperImpl::ProcessOneMessage(int timeoutMs) {
    std::unique_lock<std::mutex> lock(mutex_);
    WaitForMessage(timeoutMs, lock);
    ProcessOneMessageInternal(lock);
}

void ThreadLooperImpl::ProcessAllMessages(int timeoutMs) {
    if (timeoutMs < 0) {
        ProcessUntilNoneIsDue();
    } else if (timeoutMs > 0) {
        ProcessUntilTimeout(timeoutMs);
    }
    // With 0, runs no message, not even one that is due: callers may rely on that.
}

void ThreadLooperImpl::ProcessUntilNoneIsDue() {
    std::unique_lock<std::mutex> lock(mutex_);
    WaitForMessage(/*timeoutMs=*/-1, lock);
    while (ProcessOneMessageInternal(lock)) {
        lock.lock();  // ProcessOneMessageInternal has unlocked it
    }
}

void ThreadLooperImpl::ProcessUntilTimeout(int timeoutMs) {
    // Less than 1 ms counts as no time left.
    const auto end = RealClock::now() + std::chrono::milliseconds(timeoutMs);
    do {
        ProcessOneMessage(timeoutMs);  // may wait for the whole timeout again
    } while (end - RealClock::now() >= std::chrono::milliseconds(1));
}

}  // namespace KIVO::QOR
