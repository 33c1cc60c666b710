#include "qor/scroll/scroll_helper.h"

#include <climits>
#include <cmath>
#include <string>
#include <utility>

#include "gmock/gmock.h"
#include "qor/device/device_type.h"
#include "qor/scroll/viscous_fluid_interpolator.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using testing::HasSubstr;

class ScrollHelperTest : public EngineFixture {
protected:
    Vector2<int> Fling(int velocityX, int velocityY) {
        return helper_.Fling(0, 0, velocityX, velocityY, INT_MIN, INT_MAX, INT_MIN, INT_MAX);
    }
    /// Moves the clock forward, and returns the position then.
    Vector2<int> PositionAfter(std::chrono::milliseconds time) {
        Advance(time);
        EXPECT_TRUE(helper_.ComputeScrollOffset());
        return helper_.GetCurrent();
    }
    /// Starts a physical fling of 1000 pixels per second. Returns the factor by which the helper
    /// has multiplied this velocity, computed from the distance of the fling.
    float GainOfFling(int direction = 1) {
        constexpr float DECAY_RATE = 2.1f;  // per second
        constexpr float END_SPEED = 46.875f;
        helper_.AbortAnimation();
        return (std::abs(Fling(0, 1000 * direction).y) * DECAY_RATE + END_SPEED) / 1000;
    }

    ScrollHelper helper_{/*flywheel=*/true};
};

TEST_F(ScrollHelperTest, SpeedDecidesDistanceAndDurationOfFling) {
    const SplineScrollHelper axis;
    // In pixels per second, pixels and milliseconds. Without friction, a fling of speed v goes
    // 8.958865e-5 v² pixels in 0.173536 v ms. Friction takes 0.05 v pixels from the distance, and
    // the same part from the duration. Up to a speed of 558, nothing is left.
    const struct {
        int speed, distance, duration;
    } cases[] = {{0, 0, 0},         {558, 0, 0},        {1000, 39, 76},
                 {5000, 1989, 770}, {8000, 5333, 1291}, {10000, 8458, 1638}};
    for (const auto& [speed, distance, duration] : cases) {
        for (const int sign : {1, -1}) {
            EXPECT_EQ(helper_.GetFlingDistanceY(speed * sign), distance);
            EXPECT_EQ(axis.GetFlingDurationInMs(speed * sign), duration);
            EXPECT_EQ(
                ScrollHelper(/*flywheel=*/false).Fling(7, 0, speed * sign, 0, -9999, 9999, 0, 0).x,
                7 + distance * sign);
        }
    }
}

TEST_F(ScrollHelperTest, GetFlingDistanceDoesNotLimitVelocity) {
    EXPECT_EQ(helper_.GetFlingDistanceX(100'000), 890886);
    EXPECT_EQ(helper_.GetFlingDistanceX(INT_MIN), INT_MAX);
}

TEST_F(ScrollHelperTest, FlingVelocityIsComputedFromDistance) {
    const SplineScrollHelper axis;
    EXPECT_NEAR(axis.GetFlingVelocity(axis.GetFlingDistance(5000)), 5000, 0.01);
}

TEST_F(ScrollHelperTest, FlingLimitsItsVelocity) {
    EXPECT_EQ(Fling(50'000, -50'000), Vector2(8458, -8458));  // as far as with MAX_VELOCITY
}

TEST_F(ScrollHelperTest, FlingFollowsSpline) {
    Fling(0, 5000);  // 1989 pixels in 770 ms
    // The spline covers 26.4 percent of the distance in a tenth of the time, 85 percent in half of
    // the time, and 95 percent in 70 percent of the time.
    EXPECT_EQ(PositionAfter(77ms).y, 525);
    EXPECT_NEAR(helper_.GetFlingVelocityY(), 6129, 1);  // 2.373 times the average of 1989 / 0.77 s
    EXPECT_EQ(PositionAfter(308ms).y, 1691);
    EXPECT_EQ(PositionAfter(154ms).y, 1890);
    EXPECT_EQ(PositionAfter(200ms).y, 1988);  // after 739 ms
    EXPECT_FALSE(helper_.IsFinished());
    EXPECT_EQ(PositionAfter(32ms), Vector2(0, 1989));
    EXPECT_FALSE(helper_.ComputeScrollOffset());
}

TEST_F(ScrollHelperTest, LimitedFlingKeepsItsDuration) {
    // Without limits, these flings go 1989 pixels in 770 ms.
    EXPECT_EQ(helper_.Fling(0, 0, -5000, 5000, /*minX=*/-40, 0, 0, /*maxY=*/100),
              Vector2(-40, 100));
    // Some owners only use the distance from frame to frame, and need the whole fling.
    EXPECT_EQ(PositionAfter(770ms), Vector2(-1989, 1989));
    EXPECT_FALSE(helper_.IsFinished());
    EXPECT_EQ(PositionAfter(1ms), Vector2(-40, 100));
}

TEST_F(ScrollHelperTest, FlywheelAddsVelocityOfRunningFlingInSameDirection) {
    Fling(0, 3000);
    EXPECT_EQ(Fling(0, 2000).y, 1989);  // as far as with 5000
    EXPECT_EQ(Fling(0, -1000).y, -39);  // as far as with -1000 alone
    helper_.AbortAnimation();
    EXPECT_EQ(Fling(0, -1000).y, -39);
}

TEST_F(ScrollHelperTest, TimedScrollMovesBothAxesByInterpolator) {
    EXPECT_NEAR(ViscousFluidInterpolator().Interpolate(1), 1, 1e-6);
    // Scrolls from (10, 20) by (1000, -100) in 600 ms. The interpolator covers 10.7 percent of the
    // distance in the first 50 ms, and 91.8 percent in 300 ms.
    helper_.StartScroll(10, 20, 1000, -100, 0, 0);
    EXPECT_EQ(PositionAfter(50ms), Vector2(117, 9));
    EXPECT_EQ(PositionAfter(250ms), Vector2(928, -72));
    EXPECT_EQ(PositionAfter(300ms), Vector2(1010, -80));
    EXPECT_FALSE(helper_.ComputeScrollOffset());
}

TEST_F(ScrollHelperTest, FinishStaysWhileAbortAnimationJumpsToEnd) {
    helper_.StartScroll(0, 0, /*dx=*/1000, 0, 0, 0);
    PositionAfter(50ms);
    helper_.Finish();
    EXPECT_FALSE(helper_.ComputeScrollOffset());
    EXPECT_EQ(helper_.GetCurrent().x, 107);  // the position after 50 ms
    helper_.AbortAnimation();
    EXPECT_EQ(helper_.GetCurrent().x, 1000);
}

TEST_F(ScrollHelperTest, PhysicalFlingSlowsDownAndIgnoresLimits) {
    helper_.InitPhysical(true);
    // It starts with 1.5 times the velocity, loses speed at a rate of 2.1 per second, and ends at
    // 46.875 pixels per second.
    EXPECT_EQ(helper_.Fling(0, /*startY=*/100, 0, /*velocityY=*/-1000, 0, 0, /*minY=*/0,
                            /*maxY=*/100),
              Vector2(0, -591));  // 100 - (1500 - 46.875) / 2.1
    EXPECT_NEAR(PositionAfter(500ms).y, 100 - 1500 / 2.1 * (1 - std::exp(-1.05)), 1);
    EXPECT_NEAR(helper_.GetFlingVelocityY(), -1500 * std::exp(-1.05), 1);
    EXPECT_EQ(PositionAfter(1200ms).y, -591);
    EXPECT_TRUE(helper_.IsFinished());
}

TEST_F(ScrollHelperTest, PhysicalFlingIsShorterOnWatch) {
    // Physical models that exist already do not change with the device type. So drop them first.
    helper_.InitPhysical(true);
    helper_.InitPhysical(false);
    helper_.SetDeviceType(DeviceType::WATCH);
    helper_.InitPhysical(true);
    // The fling starts with 0.8 times the velocity, loses speed at a rate of 3.78 per second, and
    // ends at 46.875 pixels per second.
    EXPECT_EQ(Fling(1000, 0).x, 199);  // (800 - 46.875) / 3.78
}

TEST_F(ScrollHelperTest, AxisWithoutVelocityRestsDuringPhysicalFling) {
    helper_.InitPhysical(true);
    Fling(1000, 1000);
    helper_.AbortAnimation();
    EXPECT_EQ(Fling(0, 1000).x, 0);  // and does not repeat its last fling
    EXPECT_EQ(PositionAfter(16ms).x, 0);
}

TEST_F(ScrollHelperTest, RepeatedPhysicalFlingsGainSpeedUntilPauseOrTurn) {
    constexpr float BASE_GAIN = 1.5f;
    helper_.InitPhysical(true);
    // From the fifth fling of a series on, the multiple grows by 0.24, 0.3, 0.36 and so on.
    for (const float multiple : {1.0f, 1.0f, 1.0f, 1.0f, 1.24f, 1.54f, 1.9f}) {
        Advance(900ms);  // the longest pause within a series
        EXPECT_NEAR(GainOfFling(), BASE_GAIN * multiple, 0.005f);
    }
    Advance(901ms);
    EXPECT_NEAR(GainOfFling(), BASE_GAIN, 0.005f);
    for (int i = 0; i < 40; i++) {
        GainOfFling();
    }
    EXPECT_NEAR(GainOfFling(), BASE_GAIN * 16, 0.005f);  // the greatest gain
    EXPECT_NEAR(GainOfFling(-1), BASE_GAIN, 0.005f);
}

TEST_F(ScrollHelperTest, PhysicalScrollMovesLikeSpring) {
    helper_.InitPhysical(true);
    helper_.StartScroll(0, 0, 0, /*dy=*/1000, 0, 0);
    // A damped spring with mass 1, stiffness 228 and damping 30.
    const double frequency = std::sqrt(228.0 - 15 * 15);
    for (double t = 0.05; t < 0.3; t += 0.05) {
        const double remaining = std::exp(-15 * t) * (std::cos(frequency * t) +
                                                      15 / frequency * std::sin(frequency * t));
        EXPECT_NEAR(PositionAfter(50ms).y, 1000 * (1 - remaining), 1.5);
    }
    EXPECT_EQ(PositionAfter(2000ms), Vector2(0, 1000));
    EXPECT_TRUE(helper_.IsFinished());
}

TEST_F(ScrollHelperTest, FartherPulledContentFollowsFingerLess) {
    const OverscrollParams params;
    // Returns how far the content follows a finger that moves by 100 pixels.
    const auto followedDistance = [&](int viewSize, int pulled) {
        return helper_.GetFollowHandValue(viewSize, /*delta=*/100, pulled, params);
    };
    EXPECT_EQ(followedDistance(1000, 10), 0);  // no physical models
    helper_.InitPhysical(true);
    // The content follows at the rate 0.25^(pulled / 500), where 500 is half of the view, but at
    // least at 0.25. Beyond 40 percent of the view, the rate is multiplied by 0.6. The result is 0
    // beyond 80 percent, and for content that is not pulled.
    const std::pair<int, float> cases[] = {{0, 0},    {10, 97},  {-250, 50}, {400, 32},
                                           {410, 19}, {800, 15}, {801, 0}};
    for (const auto& [pulled, distance] : cases) {
        EXPECT_EQ(followedDistance(1000, pulled), distance) << pulled;
    }
    EXPECT_EQ(followedDistance(2000, 500), 50);  // a quarter of the view, like 250 of 1000
    EXPECT_EQ(followedDistance(0, 10), 0);
}

TEST(OverscrollParams, DampReducesStepsUntilContentStops) {
    // The place after a step of 100 decides how much of the step is left. Beyond 40 percent of the
    // size, the step gets the factor 0.6. From 70 to 80 percent it shrinks to 0 like a parabola: at
    // 75.5 percent, 100 * 0.6 * (1 - 0.55²) is left.
    const std::pair<int, int> cases[] = {{0, 100},  {305, 100}, {315, 60}, {605, 60},
                                         {655, 41}, {705, 0},   {850, 0},  {-515, 60}};
    for (const auto& [pulled, step] : cases) {
        EXPECT_EQ(OverscrollParams().Damp(/*size=*/1000, pulled, /*delta=*/100), step) << pulled;
    }
}

TEST(OverscrollParams, InvalidValueKeepsAllDefaults) {
    testing::internal::CaptureStdout();
    EXPECT_EQ(OverscrollParams(101, 0.5f, 10), OverscrollParams());
    EXPECT_EQ(OverscrollParams(10, 0, 10), OverscrollParams());
    EXPECT_EQ(OverscrollParams(10, 0.5f, -1), OverscrollParams());
    EXPECT_EQ(OverscrollParams(100, 0.5f, 0).overscrollPercent, 100);
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_THAT(log, HasSubstr("OverscrollParams Invalid overscroll percent: [101]."));
    EXPECT_THAT(log, HasSubstr("Invalid overscroll rate: [0.000000]."));
    EXPECT_THAT(log, HasSubstr("Invalid remain visible percent: [-1]."));
}

TEST(PhysicalScroller, UnknownOrUnstartedAxisLogsErrorAndReturnsZero) {
    PhysicalScroller scroller;
    testing::internal::CaptureStdout();
    EXPECT_EQ(scroller.StartFling(/*axis=*/2, 1000), 0);
    EXPECT_EQ(scroller.GetSpringBackValue(SCROLL_AXIS_Y, 0.5f), 0);  // was not started
    EXPECT_TRUE(scroller.UpdateOverFling(/*axis=*/-1));
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_THAT(log, HasSubstr("Invalid axis key: 2"));
    EXPECT_THAT(log, HasSubstr("Inavailable axis: 1,"));
}

}  // namespace
}  // namespace KIVO::QOR
