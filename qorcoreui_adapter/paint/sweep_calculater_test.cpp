#include "qorcoreui_adapter/paint/sweep_calculater.h"

#include <cmath>

#include "gmock/gmock.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

constexpr uint32_t RED = 0xFFFF0000;
constexpr uint32_t GREEN = 0xFF00FF00;
constexpr uint32_t BLUE = 0xFF0000FF;
constexpr uint32_t PURPLE = 0xFF7F007F;  // as much red as blue

constexpr float FIRST = 0.000001f;  // the angles of the stops at which the circle closes
constexpr float LAST = 0.999999f;

auto Near(float angle) {
    return FloatNear(angle, 2e-6f);
}

TEST(ColorAndAngle, AngleIsNormalizedToOneTurn) {
    const float cases[][2] = {
        // An angle outside the range from 0 to 1 moves by full turns, until it is in the range.
        {1.5f, 0.5f},
        {2, 0},
        {-0.25f, 0.75f},
        {-1, 1},
        // An angle inside, or less than a millionth outside, is kept between FIRST and LAST.
        {0, FIRST},
        {-0.0000005f, FIRST},
        {1, LAST},
        {1.0000005f, LAST},
    };
    for (const auto& [angle, expected] : cases) {
        EXPECT_FLOAT_EQ(ColorAndAngle(RED, angle).GetAngle(), expected) << angle;
    }
}

TEST(SweepCalculater, ClosesCircleWithMixedColor) {
    std::vector<uint32_t> colors;
    std::vector<float> positions;
    SweepCalculater({BLUE, RED}, {0.75f, 0.25f}).OutColorAngle(colors, positions);
    EXPECT_THAT(positions, ElementsAre(FIRST, 0.25f, 0.75f, LAST));
    EXPECT_THAT(colors, ElementsAre(PURPLE, RED, BLUE, PURPLE));
}

TEST(SweepCalculater, SpreadsColorsWithoutMatchingPositions) {
    std::vector<uint32_t> colors;
    std::vector<float> positions;
    // Three colours need three positions. As there are only two, both are ignored.
    SweepCalculater({RED, GREEN, BLUE}, {0.1f, 0.2f}).OutColorAngle(colors, positions);
    // The three colours lie between the two stops that close the circle.
    EXPECT_THAT(positions, ElementsAre(FIRST, Near(FIRST), Near(0.5f), Near(LAST), LAST));
}

TEST(SweepCalculater, SingleColorIsPlacedAtStart) {
    const SweepCalculater single({GREEN});
    ASSERT_EQ(single.GetColorAndAngle().size(), 1u);
    EXPECT_FLOAT_EQ(single.GetColorAndAngle()[0].GetAngle(), FIRST);
}

TEST(SweepCalculater, WithoutColorsThereAreNoStops) {
    std::vector<uint32_t> colors;
    std::vector<float> positions;
    SweepCalculater(std::vector<uint32_t>()).OutColorAngle(colors, positions);
    EXPECT_TRUE(positions.empty());
}

TEST(SweepCalculater, RouteAllTurnsStops) {
    SweepCalculater sweep({RED, BLUE}, {0.25f, 0.75f});
    sweep.RouteAll(0.5f);
    sweep.Sort();
    std::vector<uint32_t> colors;
    std::vector<float> positions;
    sweep.OutColorAngle(colors, positions);
    EXPECT_THAT(positions, ElementsAre(FIRST, 0.25f, 0.75f, LAST));
    EXPECT_THAT(colors, ElementsAre(PURPLE, BLUE, RED, PURPLE));
}

TEST(SweepCalculater, MixColorPrefersNearerColor) {
    // The last two arguments are the distances to the two colours.
    constexpr uint32_t MOSTLY_BLUE = 0xFF3F00BF;  // three quarters blue, one quarter red
    EXPECT_EQ(SweepCalculater::MixColor(BLUE, RED, 0.25f, 0.75f), MOSTLY_BLUE);
    EXPECT_EQ(SweepCalculater::MixColor(BLUE, RED, 0, 0.75f), BLUE);
    EXPECT_EQ(SweepCalculater::MixColor(BLUE, RED, 0.25f, 0), RED);
}

TEST(SweepCalculater, MixColorWithNanDistanceIsTransparent) {
    EXPECT_EQ(SweepCalculater::MixColor(BLUE, RED, NAN, 0.5f), 0u);
}

TEST(SweepCalculater, MixOfOpaqueColorsIsOpaque) {
    for (int i = 1; i < 100; ++i) {
        const float distance = static_cast<float>(i) / 100;
        EXPECT_EQ(SweepCalculater::MixColor(BLUE, RED, distance, 0.37f) >> 24, 0xFFu) << distance;
    }
}

}  // namespace
}  // namespace KIVO::QOR
