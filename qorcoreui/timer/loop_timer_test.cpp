/*
 * Checks the timer by stepping time with Advance and comparing the letters that its tasks append
 * to a log.
 */
#include "qorcoreui/timer/loop_timer.h"

#include <memory>
#include <string>
#include <vector>

#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

class LoopTimerTest : public EngineFixture {
protected:
    /// Returns a task that adds `name` to the log.
    std::function<void()> Log(char name) {
        return [this, name] { log_ += name; };
    }

    std::string log_;
    // Held by pointer so that a task can destroy it during a test.
    std::unique_ptr<LoopTimer> timer_ = std::make_unique<LoopTimer>();
};

TEST_F(LoopTimerTest, RunsOnlyLastTaskOnceAfterItsDelay) {
    timer_->Start(100ms, Log('a'));
    Advance(60ms);
    timer_->Start(100ms, Log('b'));  // replaces the first task

    // The restart at 60 ms moves the deadline from 100 to 160 ms. This step ends at 159 ms, past
    // the old deadline.
    Advance(99ms);
    EXPECT_EQ(log_, "");
    Advance(1ms);
    EXPECT_FALSE(timer_->IsActive());
    // Gives a wrongly repeated or surviving task time to show up in the log.
    Advance(1s);
    EXPECT_EQ(log_, "b");
}

TEST_F(LoopTimerTest, StopCancelsPendingTask) {
    timer_->Start(100ms, Log('a'));
    timer_->Stop();
    Advance(1s);
    EXPECT_EQ(log_, "");
}

TEST_F(LoopTimerTest, TaskMayRestartOrDestroyTimer) {
    timer_->Start(10ms, [this] {
        timer_->Start(10ms, [this, log = Log('b')] {
            timer_ = nullptr;
            log();  // uses a capture, which has to outlive the timer
        });
        // Uses the capture after the restart, so the running task has to outlive its own
        // replacement.
        log_ += 'a';
    });
    Advance(10ms);
    EXPECT_EQ(log_, "a");
    Advance(10ms);
    EXPECT_EQ(log_, "ab");
}

TEST_F(LoopTimerTest, TimersDueTogetherRunInOrderOfStart) {
    std::vector<std::unique_ptr<LoopTimer>> timers;
    std::string expected;
    for (char name = 'a'; name <= 'z'; name++) {
        // Each letter needs its own timer, because a second Start would replace the first task.
        timers.push_back(std::make_unique<LoopTimer>());
        timers.back()->Start(10ms, Log(name));
        expected += name;
    }
    Advance(10ms);
    EXPECT_EQ(log_, expected);
}

}  // namespace
}  // namespace KIVO::QOR
