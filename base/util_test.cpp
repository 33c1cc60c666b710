// Tests of three small headers: util.h, id.h and clock.h.

#include "base/util.h"

#include "base/clock.h"
#include "base/id.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(Util, Vp2pxUsesDefaultDensityForZero) {
    EXPECT_EQ(Util::vp2px(10, 0), 30);  // the default density is 3
    EXPECT_EQ(Util::vp2px(10, 2), 20);
}

TEST(Util, FpsLiteralIsFrameIntervalInMicroseconds) {
    using TimeUtils::operator""_FPS;
    EXPECT_EQ(60_FPS, 16666u);
    EXPECT_EQ(0_FPS, 0u);
}

TEST(ID, IdsAreConsecutive) {
    const ID first;
    EXPECT_EQ(ID::GenerateID(), first.Get() + 1);
    EXPECT_EQ(ID().Get(), first.Get() + 2);
}

TEST(SteadyClock, StopsAtSetTimeUntilReleased) {
    SteadyClock::Set(5'999'999);
    EXPECT_EQ(TimeUtils::CurrentTimeMillis(), 5);
    SteadyClock::Release();
    const int64_t before = SteadyClock::NowNs();
    EXPECT_GT(before, 6'000'000);  // the real time again
    EXPECT_GE(SteadyClock::NowNs(), before);
}

}  // namespace
}  // namespace KIVO::QOR
