#include "qorcoreui/timer/vsync_timer.h"

#include <memory>

#include "qorcoreui_adapter/thread/release_on_ui_thread.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

class VsyncTimerTest : public EngineFixture {
protected:
    VsyncTimerTest() {
        timer_->SetCallback([this] { runs_++; });
    }

    /// Returns how many frames it takes until the callback runs.
    int TicksUntilNextRun() {
        const int runsBefore = runs_;
        int ticks = 0;
        while (runs_ == runsBefore && Tick()) {
            ticks++;
        }
        return ticks;
    }

    size_t GetRegisteredCount() {
        return Director().GetVsyncCallbackCount(VsyncCallback::CallbackType::ANIMATION);
    }

    int runs_ = 0;
    std::unique_ptr<VsyncTimer> timer_ = std::make_unique<VsyncTimer>();
};

TEST_F(VsyncTimerTest, RunsWithEachFrameUntilLastRepeat) {
    timer_->SetNumberOfRepeats(2);
    timer_->Start();
    timer_->Start();  // does nothing while the timer is active
    EXPECT_TRUE(Tick());
    EXPECT_TRUE(timer_->IsActive());
    EXPECT_TRUE(Tick());
    EXPECT_EQ(runs_, 2);
    EXPECT_FALSE(timer_->IsActive());
    EXPECT_EQ(GetRegisteredCount(), 0u);
    EXPECT_FALSE(Tick()) << "nobody wants another frame";

    timer_->Start();
    while (Tick()) {
    }
    EXPECT_EQ(runs_, 4) << "each start counts anew";
}

TEST_F(VsyncTimerTest, IntervalStartsWithFirstFrame) {
    timer_->SetInterval(100);
    timer_->Start();
    // The first frame starts the interval. 100 ms are over after 7 more frames of 16 ms.
    EXPECT_EQ(TicksUntilNextRun(), 1 + 7);
    EXPECT_EQ(TicksUntilNextRun(), 7);
}

TEST_F(VsyncTimerTest, IntervalStartsWithFrameThatStartsTimer) {
    VsyncTimer starter;
    starter.SetNumberOfRepeats(1);
    starter.SetCallback([this] { timer_->Start(); });
    timer_->SetInterval(100);
    starter.Start();
    EXPECT_EQ(TicksUntilNextRun(), 1 + 7);  // the first frame starts `timer_` and its interval
}

TEST_F(VsyncTimerTest, FrameDuringStartCounts) {
    SetDisplay(Display::ANSWERS_AT_ONCE);  // the frame comes before Start returns
    timer_->SetNumberOfRepeats(1);
    timer_->Start();
    EXPECT_EQ(runs_, 1);
    EXPECT_FALSE(timer_->IsActive());
}

TEST_F(VsyncTimerTest, DoesNotStartWithIntervalOfZero) {
    timer_->SetInterval(0);
    timer_->Start();
    EXPECT_FALSE(timer_->IsActive());
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(VsyncTimerTest, DoesNotStartWithoutCallback) {
    timer_->SetCallback(nullptr);
    timer_->Start();
    EXPECT_FALSE(timer_->IsActive());
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(VsyncTimerTest, CallbackMayStopTimer) {
    timer_->SetCallback([this] {
        runs_++;
        timer_->Stop();
    });
    timer_->Start();
    EXPECT_TRUE(Tick());
    EXPECT_FALSE(Tick());
    EXPECT_EQ(runs_, 1);
}

TEST_F(VsyncTimerTest, PauseReportsMissedRunsAndKeepsInterval) {
    using namespace std::chrono_literals;
    bool isNeeded = false;
    uint64_t missedRuns = 0;
    timer_->SetInterval(100);
    timer_->RunOnlyWhile([&] { return isNeeded; }, [&](uint64_t runs) { missedRuns += runs; });
    timer_->Start();
    Tick(0ms);  // starts the first interval, and finds that the timer is paused

    Advance(350ms);
    timer_->MakeUpForPause();
    EXPECT_EQ(missedRuns, 3u);

    Advance(100ms);
    isNeeded = true;  // 450 ms after the first frame; the next run is due at 500 ms
    Director().ScheduleDoFrame(/*force=*/false);  // a paused timer requests no frames
    Tick(0ms);
    EXPECT_EQ(missedRuns, 4u);

    Tick(40ms);
    EXPECT_EQ(runs_, 0);
    Tick(10ms);
    EXPECT_EQ(runs_, 1);
}

TEST_F(VsyncTimerTest, CallbackMayRestartTimer) {
    timer_->SetNumberOfRepeats(1);
    timer_->SetCallback([this] {
        if (++runs_ < 3) {
            timer_->Stop();
            timer_->Start();
        }
    });
    timer_->Start();
    while (Tick()) {
    }
    EXPECT_EQ(runs_, 3) << "the run that restarts the timer does not count for the new start";
}

TEST_F(VsyncTimerTest, CallbackMayReleaseTimer) {
    timer_->SetCallback([this] {
        runs_++;
        ReleaseOnUiThread(std::move(timer_));
    });
    timer_->Start();
    EXPECT_TRUE(Tick());
    EXPECT_TRUE(Tick());  // the timer had asked for this frame before it was deleted
    EXPECT_FALSE(Tick());
    EXPECT_EQ(runs_, 1);
    EXPECT_EQ(GetRegisteredCount(), 0u);
}

}  // namespace
}  // namespace KIVO::QOR
