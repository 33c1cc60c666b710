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

const SizeT<float> WIDE{200, 100};
const SizeT<float> TALL{50, 100};
const Rect AREA(0, 0, 100, 100);

const Case CASES[] = {
    {"fit wide", Mode::FIT_CENTER, false, WIDE, {0, 25, 100, 50}, {0, 25, 100, 50}},
    {"fit tall", Mode::FIT_CENTER, false, {100, 200}, {25, 0, 50, 100}, {25, 0, 50, 100}},
    {"fit exactly", Mode::FIT_START, false, {100, 53}, {0, 0, 100, 53}, {0, 0, 100, 53}},
    {"start", Mode::FIT_START, false, TALL, {0, 0, 50, 100}, {0, 0, 50, 100}},
    {"start rtl", Mode::FIT_START, true, TALL, {50, 0, 50, 100}, {50, 0, 50, 100}},
    {"end", Mode::FIT_END, false, WIDE, {0, 50, 100, 50}, {0, 50, 100, 50}},
    {"end tall", Mode::FIT_END, false, TALL, {50, 0, 50, 100}, {50, 0, 50, 100}},
    {"end rtl", Mode::FIT_END, true, TALL, {0, 0, 50, 100}, {0, 0, 50, 100}},
    {"full", Mode::FULL, false, WIDE, AREA, AREA},
    {"center", Mode::CENTER, false, {50, 200}, {25, -50, 50, 200}, {25, 0, 50, 100}},
    {"inside", Mode::CENTER_INSIDE, false, {50, 50}, {25, 25, 50, 50}, {25, 25, 50, 50}},
    {"not inside", Mode::CENTER_INSIDE, false, {100, 50}, {0, 25, 100, 50}, {0, 25, 100, 50}},
    {"crop", Mode::CENTER_CROP, false, WIDE, {-50, 0, 200, 100}, AREA},
    {"crop tall", Mode::CENTER_CROP, false, TALL, {0, -50, 100, 200}, AREA},
    {"crop nothing", Mode::CENTER_CROP, false, {0, 10}, {0, 0, 0, 10}, AREA},
    {"unknown", 7, false, WIDE, {0, 0, 200, 100}, AREA},
};

TEST(ScaleModeCalculater, PlacesContentForEachMode) {
    for (const Case& c : CASES) {
        const Rect source(0, 0, c.source.width, c.source.height);
        const ScaleModeCalculater scaled(source, AREA, c.mode, c.rtl);
        EXPECT_EQ(Values(scaled.GetContentRect()), Values(c.content)) << c.name;
        EXPECT_EQ(Values(scaled.GetClipRect()), Values(c.clip)) << c.name;
    }
}

TEST(ScaleModeCalculater, FitsInWholePixels) {
    const ScaleModeCalculater scaled({0, 0, 3, 1}, {0, 0, 10, 10}, Mode::FIT_CENTER, false);
    EXPECT_EQ(scaled.GetContentRect(), Rect(0, 3.5f, 10, 3));
}

TEST(ScaleModeCalculater, EmptyAreaLeavesContentUnscaled) {
    const Rect source(0, 0, 30, 40);
    const ScaleModeCalculater scaled(source, {0, 0, 0, 100}, Mode::FULL, false);
    EXPECT_EQ(scaled.GetContentRect(), source);
}

}  // namespace
}  // namespace KIVO::QOR
