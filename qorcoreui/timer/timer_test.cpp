#include "qorcoreui/timer/timer.h"

#include <atomic>
#include <future>
#include <utility>

#include "base/clock.h"
#include "gmock/gmock.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using RealClock = std::chrono::steady_clock;

constexpr auto SHORT = 1000us;
constexpr auto NEVER = 1'000'000'000'000'000'000us;  // in ns, too large for 64 bits

class TimerTest : public testing::Test {
protected:
    /// Runs the loop's tasks until `done`.
    template <typename Condition>
    void ProcessUntil(Condition done) {
        while (!done()) {
            looper_->ProcessOneMessage(/*timeoutMs=*/10);
        }
    }

    /// Runs all tasks that are pending in the loop.
    void ProcessAll() {
        bool last = false;
        looper_->GetHandler()->PostTask([&last] { last = true; });
        ProcessUntil([&last] { return last; });
    }

    std::unique_ptr<ThreadLooper> looper_ = ThreadLooper::Create();
    std::atomic<int> ticks_{0};
    std::function<void()> countTick_ = [this] { ticks_++; };
};

TEST_F(TimerTest, TicksGivenNumberOfTimes) {
    const auto start = RealClock::now();
    Timer timer(5ms, countTick_, /*numberOfRepeats=*/3);
    timer.Start();
    timer.Wait();
    EXPECT_GE(RealClock::now() - start, 3 * 5ms);
    EXPECT_EQ(ticks_, 3);
    EXPECT_FALSE(timer.IsActive());
}

TEST_F(TimerTest, TimerWithoutRepeatsNeverTicks) {
    Timer timer(SHORT, countTick_, /*numberOfRepeats=*/3);
    timer.SetNumberOfRepeats(0);
    timer.Start();
    timer.Wait();
    EXPECT_EQ(ticks_, 0);
    EXPECT_FALSE(timer.IsActive());
}

TEST_F(TimerTest, IntervalStartsWithPreviousTick) {
    struct HandSetClock {
        HandSetClock() { Move(1s); }
        ~HandSetClock() { SteadyClock::Release(); }
        void Move(std::chrono::nanoseconds now) { SteadyClock::Set(now.count()); }
    } clock;
    Timer timer(100ms, /*callback=*/nullptr, /*numberOfRepeats=*/3);
    timer.SetCallback([&] {
        timer.SetInterval(50ms);
        ticks_++;
    });
    timer.Start();
    clock.Move(1050ms);
    timer.SetInterval(10ms);  // does not shorten the present interval
    timer.Start();            // does nothing, because the timer is active

    // Moments with the number of ticks so far.
    const std::pair<std::chrono::milliseconds, int> moments[] = {
        {1099ms, 0}, {1130ms, 1},  // the first tick comes late: it was due at 1100 ms
        {1179ms, 1}, {1180ms, 2},  // 50 ms after the first tick
        {1500ms, 3},
    };
    for (const auto& [now, ticks] : moments) {
        clock.Move(now);
        std::this_thread::sleep_for(3ms);  // the timer reads the hand-set clock every millisecond
        while (ticks_ < ticks) {
            std::this_thread::yield();
        }
        EXPECT_EQ(ticks_, ticks) << now.count();
    }
    timer.Wait();
}

TEST_F(TimerTest, TicksReachCreatingThread) {
    int ticks = 0;
    Timer timer(SHORT, /*callback=*/nullptr, Timer::FOREVER);
    timer.SetCurrentThreadCallback([&, own = std::this_thread::get_id()] {
        EXPECT_EQ(std::this_thread::get_id(), own);
        ticks++;
    });
    timer.Start();
    ProcessUntil([&] { return ticks == 3; });
    EXPECT_TRUE(timer.IsActive());
}

TEST_F(TimerTest, CreatingThreadWithoutLoopGetsNoTicks) {
    testing::internal::CaptureStdout();
    std::thread([this] {
        Timer timer(SHORT, countTick_, /*numberOfRepeats=*/1);
        timer.SetCurrentThreadCallback([] { FAIL(); });
        timer.Start();
        timer.Wait();
    }).join();
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("looper_ is null."));
    ProcessAll();          // the ticks must not reach this thread's loop either
    EXPECT_EQ(ticks_, 1);  // on its own thread, the timer has called countTick_
}

TEST_F(TimerTest, StopCancelsPendingTicks) {
    Timer timer(SHORT, /*callback=*/nullptr, /*numberOfRepeats=*/2);
    timer.SetCurrentThreadCallback(countTick_);
    timer.Start();
    timer.Wait();
    timer.Stop();
    ProcessAll();
    EXPECT_EQ(ticks_, 0);
}

TEST_F(TimerTest, NewLoopCallbackCancelsPendingTicks) {
    Timer timer(SHORT, /*callback=*/nullptr, /*numberOfRepeats=*/2);
    timer.SetCurrentThreadCallback(countTick_);
    timer.Start();
    timer.Wait();
    timer.SetCurrentThreadCallback([] {});
    ProcessAll();
    EXPECT_EQ(ticks_, 0) << "the replaced callback does not run";
}

TEST_F(TimerTest, StopEndsWaitForNextTick) {
    Timer timer(NEVER, countTick_, /*numberOfRepeats=*/1);
    timer.Start();
    EXPECT_TRUE(timer.IsActive());
    timer.Stop();
    EXPECT_FALSE(timer.IsActive());
    timer.Wait();
    EXPECT_EQ(ticks_, 0);
}

TEST_F(TimerTest, StartRightAfterStopBeginsNewRun) {
    std::promise<void> ticking;
    std::promise<void> restarted;
    Timer timer(
        SHORT,
        [&] {
            if (ticks_++ == 0) {
                ticking.set_value();
                restarted.get_future().wait();
            }
        },
        /*numberOfRepeats=*/2);
    timer.Start();
    ticking.get_future().wait();
    timer.Stop();
    timer.Start();  // while the first run's thread is still busy
    restarted.set_value();
    timer.Wait();
    EXPECT_EQ(ticks_, 1 + 2);  // one of the stopped run, and both of the new one
}

TEST_F(TimerTest, CallbackMayStopAndRestartTimer) {
    Timer timer(SHORT, /*callback=*/nullptr, /*numberOfRepeats=*/1);
    timer.SetCallback([&] {
        timer.Wait();  // returns at once, or it would wait for itself
        if (++ticks_ < 3) {
            timer.Stop();
            timer.Start();
        }
    });
    timer.Start();
    timer.Wait();
    EXPECT_EQ(ticks_, 3);
}

TEST_F(TimerTest, DestructorIgnoresRestartByRunningCallback) {
    std::promise<void> ticking;
    {
        Timer timer(SHORT, /*callback=*/nullptr, /*numberOfRepeats=*/1);
        timer.SetCallback([&] {
            if (ticks_++ > 0) {
                return;
            }
            ticking.set_value();
            while (timer.IsActive()) {  // until the destructor has stopped it
                std::this_thread::yield();
            }
            timer.Start();
        });
        timer.Start();
        ticking.get_future().wait();
    }
    EXPECT_EQ(ticks_, 1);
}

TEST_F(TimerTest, CallbackMayDestroyTimer) {
    const auto destroyed = std::make_shared<std::promise<void>>();
    auto* timer = new Timer(SHORT, /*callback=*/nullptr, Timer::FOREVER);
    timer->SetCallback([timer, destroyed] {
        delete timer;
        destroyed->set_value();
    });
    timer->Start();
    destroyed->get_future().wait();
}

TEST_F(TimerTest, LoopCallbackMayRestartOrDestroyTimer) {
    // The restart races with the end of the timer's thread, so it is repeated.
    auto timer = std::make_unique<Timer>(0us, /*callback=*/nullptr, /*numberOfRepeats=*/1);
    timer->SetCurrentThreadCallback([&] {
        if (++ticks_ < 100) {
            timer->Start();  // the only tick has ended the run
        } else {
            timer.reset();
        }
    });
    timer->Start();
    ProcessUntil([&] { return timer == nullptr; });
    EXPECT_EQ(ticks_, 100);
}

TEST_F(TimerTest, TimerWithoutIntervalCanBeStopped) {
    bool ticked = false;
    Timer timer(0us, /*callback=*/nullptr, Timer::FOREVER);
    timer.SetCurrentThreadCallback([&] { ticked = true; });
    timer.Start();
    ProcessUntil([&] { return ticked; });
    timer.Stop();
    timer.Wait();
    EXPECT_FALSE(timer.IsActive());
}

}  // namespace
}  // namespace KIVO::QOR
