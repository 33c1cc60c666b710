// How long a message takes to another thread, and what a million of them leave behind.

#include <malloc.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <future>
#include <memory>
#include <thread>
#include <vector>

#include "qorcoreui_adapter/thread/thread_looper.h"

using namespace KIVO::QOR;
using Clock = std::chrono::steady_clock;

namespace {

/// A thread that runs its loop until the end.
class LoopThread {
public:
    LoopThread() {
        std::promise<void> ready;
        thread_ = std::thread([&] {
            const std::unique_ptr<ThreadLooper> looper = ThreadLooper::Create();
            handler_ = looper->GetHandler();
            ready.set_value();
            while (!stop_) {
                looper->ProcessOneMessage(-1);
            }
        });
        ready.get_future().wait();
    }

    ~LoopThread() {
        handler_->PostTask([this] { stop_ = true; });
        thread_.join();
    }

    ThreadHandler& Handler() { return *handler_; }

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

void MeasureLatency(LoopThread& loop) {
    constexpr int MESSAGES = 2000;
    std::vector<double> microseconds(MESSAGES);
    for (double& taken : microseconds) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the loop waits again
        const auto posted = Clock::now();
        loop.Handler().PostTask([&] {
            taken = std::chrono::duration<double, std::micro>(Clock::now() - posted).count();
        });
        loop.Finish();
    }
    std::sort(microseconds.begin(), microseconds.end());
    std::printf("a message to a waiting thread runs after %.1f us (median), %.1f us (90%%)\n",
                microseconds[MESSAGES / 2], microseconds[MESSAGES * 9 / 10]);
}

void MeasureMemory(LoopThread& loop) {
    constexpr int MESSAGES = 1'000'000;
    loop.Finish();
    const size_t before = mallinfo2().uordblks;
    const auto start = Clock::now();
    int run = 0;
    for (int i = 0; i < MESSAGES; ++i) {
        loop.Handler().PostTask([&] { ++run; });
    }
    loop.Finish();
    const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
    const auto left = static_cast<long long>(mallinfo2().uordblks - before);
    std::printf("%d messages ran in %.2f s and left %lld bytes behind\n", run, seconds, left);
}

}  // namespace

int main() {
    LoopThread loop;
    MeasureLatency(loop);
    MeasureMemory(loop);
}
