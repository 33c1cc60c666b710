#include "qorcoreui/common/time_accumulator.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(TimeAccumulator, TimeRunsByTheFactor) {
    TimeAccumulator accumulator;
    accumulator.Update(100);
    EXPECT_EQ(accumulator.GetElapsedTime(), 0u) << "not started yet";

    accumulator.Start();
    accumulator.SetFactor(0.5f);
    accumulator.Update(100);
    accumulator.Update(101);
    EXPECT_EQ(accumulator.GetElapsedTime(), 100u) << "the fraction is dropped";

    accumulator.SetFactor(-2.0f);
    accumulator.Update(100);
    EXPECT_EQ(accumulator.GetElapsedTime(), 0u) << "time can't run back behind its start";

    accumulator.SetFactor(1e30f);
    accumulator.Update(100);
    EXPECT_EQ(accumulator.GetElapsedTime(), UINT64_MAX) << "nor wrap around";
}

TEST(TimeAccumulator, PauseKeepsTheTimeAndStopDropsIt) {
    TimeAccumulator accumulator(2.0f);
    accumulator.Start();
    accumulator.Update(50);
    accumulator.Pause();
    accumulator.Update(50);
    EXPECT_EQ(accumulator.GetElapsedTime(), 100u);

    accumulator.SetFactor(3.0f);
    accumulator.Resume();
    accumulator.Update(50);
    EXPECT_EQ(accumulator.GetElapsedTime(), 250u);

    accumulator.Stop();
    EXPECT_EQ(accumulator.GetElapsedTime(), 0u);
    accumulator.Start();
    EXPECT_EQ(accumulator.GetFactor(), 2.0f) << "a start goes back to the base factor";
}

}  // namespace
}  // namespace KIVO::QOR
