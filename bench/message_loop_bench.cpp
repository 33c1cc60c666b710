// Measures how long it takes until a message runs on another thread, and the memory that a million
// messages leave behind.

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <deque>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "bench/bytes_in_use.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

using namespace KIVO::QOR;
using Clock = std::chrono::steady_clock;

namespace {

/// A thread with a message loop, which runs until the destructor.
class LoopThread {
public:
    LoopThread() {
        std::promise<void> ready;
        thread_ = std::thread([&] {
            const std::unique_ptr<ThreadLooper> looper = ThreadLooper::Create();
            handler_ = looper->GetHandler();
            ready.set_value();
            while (!stop_) {
                looper->ProcessOneMessage(/*timeoutMs=*/-1);  // waits without a limit
            }
        });
        ready.get_future().wait();
    }

    ~LoopThread() {
        handler_->PostTask([this] { stop_ = true; });
        thread_.join();
    }

    ThreadHandler& Handler() { return *handler_; }

    /// Waits until all messages that were posted before have run.
    void Finish() {
        std::promise<void> done;
        handler_->PostTask([&] { done.set_value(); });
        done.get_future().wait();
    }

private:
    std::unique_ptr<ThreadHandler> handler_;
    bool stop_ = false;
    std::thread thread_;
};

double MicrosecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::micro>(Clock::now() - start).count();
}

/// A thread that waits for a condition variable. Measures the time from each signal until the
/// thread runs.
class WaitingThread {
public:
    /// The thread ends after this number of signals.
    explicit WaitingThread(int signalCount) : elapsedUs_(signalCount), thread_([this] { Run(); }) {}

    void Signal() {
        {
            const std::lock_guard<std::mutex> lock(mutex_);
            signals_.push_back(Clock::now());
        }
        changed_.notify_one();
    }

    /// Waits for the end of the thread. Returns the times in microseconds.
    std::vector<double> Finish() {
        thread_.join();
        return elapsedUs_;
    }

private:
    void Run() {
        std::unique_lock<std::mutex> lock(mutex_);
        for (double& elapsedUs : elapsedUs_) {
            changed_.wait(lock, [this] { return !signals_.empty(); });
            elapsedUs = MicrosecondsSince(signals_.front());
            signals_.pop_front();
        }
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::deque<Clock::time_point> signals_;  // the times of those that the thread has not seen yet
    std::vector<double> elapsedUs_;
    std::thread thread_;  // the last member, since it uses the others at once
};

double Percentile(std::vector<double> values, int percent) {
    std::sort(values.begin(), values.end());
    return values[values.size() * percent / 100];
}

/// Measures the time from posting a message until it runs. For comparison, also measures the least
/// that is possible on this machine: waking a thread that waits for a condition variable. The two
/// take turns.
void MeasureLatency(LoopThread& loop) {
    constexpr int ROUNDS = 2000;
    std::vector<double> messages(ROUNDS);
    WaitingThread waitingThread(ROUNDS);
    for (double& elapsedUs : messages) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // until both threads wait again
        loop.Handler().PostTask(
            [&elapsedUs, posted = Clock::now()] { elapsedUs = MicrosecondsSince(posted); });

        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        waitingThread.Signal();
    }
    const std::vector<double> wakeUps = waitingThread.Finish();
    loop.Finish();
    const double median = Percentile(messages, 50);
    std::printf(
        "a message to a waiting thread runs after %.1f us (median, at most 50), %.1f us (90%%)\n",
        median, Percentile(messages, 90));
    std::printf("that is %.2f times a bare wake-up\n", median / Percentile(wakeUps, 50));
}

void MeasureMemory(LoopThread& loop) {
    constexpr int MESSAGES = 1'000'000;
    loop.Finish();
    const size_t before = Bench::BytesInUse();
    const auto start = Clock::now();
    int messagesRun = 0;
    for (int i = 0; i < MESSAGES; ++i) {
        loop.Handler().PostTask([&] { ++messagesRun; });
    }
    loop.Finish();
    const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
    const auto left = static_cast<long long>(Bench::BytesInUse() - before);
    std::printf("%d messages ran in %.2f s and left %lld bytes behind\n", messagesRun, seconds,
                left);
}

}  // namespace

int main() {
    LoopThread loop;
    MeasureLatency(loop);
    MeasureMemory(loop);
}
