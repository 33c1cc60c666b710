#include "qorcoreui/task/scale_mode_calculater.h"

#include <array>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using Mode = ScaleModeCalculater;

/// Converts the rectangle to an array, so that a failure prints the numbers.
std::array<float, 4> Values(const Rect& rect) {
    return {rect.x, rect.y, rect.width, rect.height};
}

struct Case {
    const char* name;
    int mode;
    bool rtl;
    SizeT<float> source;
    Rect content;
    Rect clip;
};

constexpr bool LTR = false;
constexpr bool RTL = true;
const SizeT<float> WIDE{200, 100};
const SizeT<float> TALL{50, 100};
const Rect AREA(0, 0, 100, 100);

const Case CASES[] = {
    {"fit wide", Mode::FIT_CENTER, LTR, WIDE, {0, 25, 100, 50}, {0, 25, 100, 50}},
    {"fit tall", Mode::FIT_CENTER, LTR, {100, 200}, {25, 0, 50, 100}, {25, 0, 50, 100}},
    {"fit exactly", Mode::FIT_START, LTR, {100, 53}, {0, 0, 100, 53}, {0, 0, 100, 53}},
    {"start", Mode::FIT_START, LTR, TALL, {0, 0, 50, 100}, {0, 0, 50, 100}},
    {"start rtl", Mode::FIT_START, RTL, TALL, {50, 0, 50, 100}, {50, 0, 50, 100}},
    {"end", Mode::FIT_END, LTR, WIDE, {0, 50, 100, 50}, {0, 50, 100, 50}},
    {"end tall", Mode::FIT_END, LTR, TALL, {50, 0, 50, 100}, {50, 0, 50, 100}},
    {"end rtl", Mode::FIT_END, RTL, TALL, {0, 0, 50, 100}, {0, 0, 50, 100}},
    {"full", Mode::FULL, LTR, WIDE, AREA, AREA},
    {"center", Mode::CENTER, LTR, {50, 200}, {25, -50, 50, 200}, {25, 0, 50, 100}},
    {"inside", Mode::CENTER_INSIDE, LTR, {50, 50}, {25, 25, 50, 50}, {25, 25, 50, 50}},
    // Content that is as wide as the area does not count as smaller, so it is fitted.
    {"not inside", Mode::CENTER_INSIDE, LTR, {100, 50}, {0, 25, 100, 50}, {0, 25, 100, 50}},
    {"crop", Mode::CENTER_CROP, LTR, WIDE, {-50, 0, 200, 100}, AREA},
    {"crop tall", Mode::CENTER_CROP, LTR, TALL, {0, -50, 100, 200}, AREA},
    // An empty source can't be scaled, so it keeps its size.
    {"crop nothing", Mode::CENTER_CROP, LTR, {0, 10}, {0, 0, 0, 10}, AREA},
    {"unknown", /*mode=*/7, LTR, WIDE, {0, 0, 200, 100}, AREA},
};

TEST(ScaleModeCalculater, PlacesContentForEachMode) {
    for (const Case& c : CASES) {
        const Rect source(0, 0, c.source.width, c.source.height);
        const ScaleModeCalculater scaled(source, AREA, c.mode, c.rtl);
        EXPECT_EQ(Values(scaled.GetContentRect()), Values(c.content)) << c.name;
        EXPECT_EQ(Values(scaled.GetClipRect()), Values(c.clip)) << c.name;
    }
}

TEST(ScaleModeCalculater, FittedSizeIsInWholePixels) {
    // The content is scaled by 10 / 3, so its height of 3.33 becomes 3.
    const ScaleModeCalculater scaled({0, 0, 3, 1}, {0, 0, 10, 10}, Mode::FIT_CENTER, LTR);
    EXPECT_EQ(scaled.GetContentRect(), Rect(0, 3.5f, 10, 3));
}

TEST(ScaleModeCalculater, EmptyAreaLeavesContentUnscaled) {
    const Rect source(0, 0, 30, 40);
    const ScaleModeCalculater scaled(source, {0, 0, 0, 100}, Mode::FULL, LTR);
    EXPECT_EQ(scaled.GetContentRect(), source);
}

}  // namespace
}  // namespace KIVO::QOR
