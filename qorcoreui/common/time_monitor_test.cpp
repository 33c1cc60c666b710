/*
 * Measures time on a clock that the fixture sets by hand, so each sample has an exact expected
 * value. Tests either call Measure for a complete sample, or call Begin, LetTimePass and End
 * themselves to try unusual orders.
 */
#include "qorcoreui/common/time_monitor.h"

#include "base/clock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

class TimeMonitorTest : public testing::Test {
protected:
    // `now_` already has its initial value here, because members are initialized before the
    // constructor's body runs.
    TimeMonitorTest() { SteadyClock::Set(now_); }
    ~TimeMonitorTest() override { SteadyClock::Release(); }

    // Advances `now_` and passes the new value on, so that the fixture and the clock agree.
    void LetTimePass(int64_t nanoseconds) { SteadyClock::Set(now_ += nanoseconds); }

    void Measure(int64_t nanoseconds) {
        monitor_.Begin();
        LetTimePass(nanoseconds);
        monitor_.End();
    }

    TimeMonitor monitor_;

private:
    // As this is not 0, a sample measured from a begin time that was never stored would be far too
    // long.
    int64_t now_ = 5'000'000'000;
};

TEST_F(TimeMonitorTest, SampleIsInWholeMicroseconds) {
    // One nanosecond short of 21 microseconds; the division cuts off the rest instead of rounding.
    Measure(20'999);
    EXPECT_EQ(monitor_.LastestTime(), 20u);
}

TEST_F(TimeMonitorTest, TotalAddsSamplesInRange) {
    Measure(10'000);
    Measure(20'000);
    Measure(31'000);
    EXPECT_EQ(monitor_.LastestTime(), 31u);
    // The end is cut from 10 to 3, the number of samples.
    EXPECT_EQ(monitor_.GetTotalTime(0, 10), 61u);  // all three samples
    EXPECT_EQ(monitor_.GetTotalTime(1, 2), 20u);   // only the second
    EXPECT_EQ(monitor_.GetTotalTime(2, 1), 0u);
}

TEST_F(TimeMonitorTest, AverageIsRoundedToNearestMicrosecond) {
    Measure(10'000);
    Measure(20'000);
    Measure(31'000);
    EXPECT_EQ(monitor_.GetAverageTime(0, 3), 20u) << "20.33 goes down";
    EXPECT_EQ(monitor_.GetAverageTime(1, 3), 25u) << "25.5 goes down";
    // The end is cut to 3 and then equals the start, so the range is empty and nothing is divided
    // by 0.
    EXPECT_EQ(monitor_.GetAverageTime(3, 5), 0u) << "no samples";
    Measure(11'000);
    // The samples 20, 31 and 11 add up to 62.
    EXPECT_EQ(monitor_.GetAverageTime(1, 4), 21u) << "20.67 goes up";
}

TEST_F(TimeMonitorTest, SecondBeginKeepsTheTimeOfTheFirst) {
    monitor_.Begin();
    LetTimePass(4'000);
    // If this call moved the begin time, the sample would be 5 instead of 9.
    monitor_.Begin();
    LetTimePass(5'000);
    EXPECT_EQ(monitor_.End(), 1u);  // the number of samples
    EXPECT_EQ(monitor_.LastestTime(), 9u);
}

TEST_F(TimeMonitorTest, EndWithoutBeginAddsNoSample) {
    Measure(9'000);
    EXPECT_EQ(monitor_.End(), 1u);  // still a single sample
    EXPECT_EQ(monitor_.LastestTime(), 9u);
}

TEST_F(TimeMonitorTest, ResetDeletesSamplesAndCancelsTheMeasurement) {
    Measure(9'000);
    monitor_.Begin();
    monitor_.Reset();
    // If the measurement were still running, End would add a sample and return 1.
    EXPECT_EQ(monitor_.End(), 0u);
    EXPECT_EQ(monitor_.LastestTime(), 0u);
}

}  // namespace
}  // namespace KIVO::QOR
