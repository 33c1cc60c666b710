#include "qorcoreui/timer/loop_timer.h"

#include <memory>
#include <string>

#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

class LoopTimerTest : public EngineFixture {
protected:
    std::function<void()> Notes(char what) {
        return [this, what] { heard_ += what; };
    }

    std::string heard_;
    std::unique_ptr<LoopTimer> timer_ = std::make_unique<LoopTimer>();
};

TEST_F(LoopTimerTest, RunsItsLastTaskOnceWhenTheClockGetsThere) {
    timer_->Start(100ms, Notes('a'));
    Advance(60ms);
    timer_->Start(100ms, Notes('b'));
    Advance(99ms);
    EXPECT_EQ(heard_, "");
    Advance(1ms);
    EXPECT_FALSE(timer_->IsActive());
    Advance(1s);
    EXPECT_EQ(heard_, "b");

    timer_->Start(100ms, Notes('c'));
    timer_->Stop();
    Advance(1s);
    EXPECT_EQ(heard_, "b");
}

TEST_F(LoopTimerTest, ItsTaskMayRestartOrDestroyIt) {
    timer_->Start(10ms, [this] {
        timer_->Start(10ms, [this, after = Notes('b')] {
            timer_ = nullptr;
            after();
        });
        heard_ += 'a';
    });
    Advance(10ms);
    EXPECT_EQ(heard_, "a");
    Advance(10ms);
    EXPECT_EQ(heard_, "ab");
}

TEST_F(LoopTimerTest, ThoseDueAtOneInstantRunInTheOrderOfTheirStarts) {
    std::vector<std::unique_ptr<LoopTimer>> timers;
    std::string expected;
    for (char name = 'a'; name <= 'z'; name++) {
        timers.push_back(std::make_unique<LoopTimer>());
        timers.back()->Start(10ms, Notes(name));
        expected += name;
    }
    Advance(10ms);
    EXPECT_EQ(heard_, expected);
}

}  // namespace
}  // namespace KIVO::QOR
