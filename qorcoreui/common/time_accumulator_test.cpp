/*
 * Feeds time steps to an accumulator and checks the total after each change of state or factor.
 * The steps are plain numbers, so no clock is involved.
 */
#include "qorcoreui/common/time_accumulator.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(TimeAccumulator, IgnoresTimeBeforeStart) {
    TimeAccumulator accumulator;
    accumulator.Update(100);
    EXPECT_EQ(accumulator.GetElapsedTime(), 0u);
}

TEST(TimeAccumulator, MultipliesTimeByTheFactor) {
    TimeAccumulator accumulator;
    accumulator.Start();
    // Has to follow Start, which would set the factor back to 1.
    accumulator.SetFactor(0.5f);
    accumulator.Update(100);
    accumulator.Update(101);
    EXPECT_EQ(accumulator.GetElapsedTime(), 100u) << "100.5 without its fraction";
}

TEST(TimeAccumulator, ElapsedTimeStaysWithinItsRange) {
    TimeAccumulator accumulator;
    accumulator.Start();
    accumulator.Update(100);
    accumulator.SetFactor(-2.0f);
    // 100 - 2 * 100 is -100, which Update replaces by 0.
    accumulator.Update(100);
    EXPECT_EQ(accumulator.GetElapsedTime(), 0u) << "not negative";

    accumulator.SetFactor(1e30f);
    // The product is about 1e32, far above 2^64, which is about 1.8e19.
    accumulator.Update(100);
    EXPECT_EQ(accumulator.GetElapsedTime(), UINT64_MAX) << "no overflow";
}

TEST(TimeAccumulator, PauseKeepsTheElapsedTime) {
    TimeAccumulator accumulator(/*baseFactor=*/2.0f);
    accumulator.Start();
    accumulator.Update(50);
    accumulator.Pause();
    // Dropped because of the pause. If it counted, the total would be 200.
    accumulator.Update(50);
    EXPECT_EQ(accumulator.GetElapsedTime(), 100u);

    accumulator.SetFactor(3.0f);
    // Unlike Start, Resume leaves the factor alone, so the 3 set during the pause applies to the
    // next step.
    accumulator.Resume();
    accumulator.Update(50);
    EXPECT_EQ(accumulator.GetElapsedTime(), 250u);  // 100 before the pause, and 3 * 50
}

TEST(TimeAccumulator, RestartBeginsAtZeroWithTheBaseFactor) {
    TimeAccumulator accumulator(/*baseFactor=*/2.0f);
    accumulator.Start();
    accumulator.SetFactor(3.0f);
    accumulator.Update(50);
    // Clears the 150 counted so far. Without this call, the second Start would continue from
    // there.
    accumulator.Stop();
    EXPECT_EQ(accumulator.GetElapsedTime(), 0u);
    accumulator.Start();
    EXPECT_EQ(accumulator.GetFactor(), 2.0f);
}

}  // namespace
}  // namespace KIVO::QOR
