/*
 * Checks how a gravity is resolved for a layout direction, and where it places a box. Both tests
 * walk through a table and print the gravity or name of a failing case. Placement cases are
 * written for one axis and run on both, so the axes must agree.
 */
#include "qor/element/ui_gravity.h"

#include "gtest/gtest.h"
#include "qor/element/test_elements.h"

namespace KIVO::QOR {
namespace {

// Plain left stays left in both directions. A relative centre has no side to swap, so it only
// loses the flag.
TEST(UIGravity, StartAndEndFollowLayoutDirection) {
    const struct {
        uint64_t gravity, ltr, rtl;
    } cases[] = {
        {GRAVITY_START | GRAVITY_TOP, GRAVITY_LEFT | GRAVITY_TOP, GRAVITY_RIGHT | GRAVITY_TOP},
        {GRAVITY_END, GRAVITY_RIGHT, GRAVITY_LEFT},
        {GRAVITY_LEFT, GRAVITY_LEFT, GRAVITY_LEFT},
        {GRAVITY_RELATIVE | GRAVITY_CENTER, GRAVITY_CENTER, GRAVITY_CENTER},
    };
    for (const auto& [gravity, ltr, rtl] : cases) {
        EXPECT_EQ(UIGravity::GetAbsoluteGravity(gravity, LAYOUT_DIRECTION_LTR), ltr) << gravity;
        EXPECT_EQ(UIGravity::GetAbsoluteGravity(gravity, LAYOUT_DIRECTION_RTL), rtl) << gravity;
    }
}

// Halves are rounded towards zero: size 13 in 10 leaves -3, which gives -1 and a start of 99. With
// a pull to the right and a clip, 110 - 14 = 96 is raised to 100, but the length stays 14.
TEST(UIGravity, PlacesBoxOnEitherAxis) {
    constexpr uint64_t CLIP = GRAVITY_HORIZONTAL_CLIP;
    // The container reaches from 100 to 110. `adjust` moves the box away from the side to which the
    // gravity pulls it.
    const struct {
        const char* name;
        uint64_t gravity;
        int size, adjust;
        int start, length;  // what is expected
    } cases[] = {
        {"at the start", GRAVITY_LEFT, 4, 1, 101, 4},
        {"at the end", GRAVITY_RIGHT, 4, 1, 105, 4},
        {"centred", GRAVITY_HORIZONTAL_CENTER, 3, 0, 103, 3},
        {"centred without a gravity", 0, 13, 0, 99, 13},
        {"as long as the container", GRAVITY_HORIZONTAL_FILL | CLIP, 4, 2, 102, 10},
        {"cut off at the end", GRAVITY_LEFT | CLIP, 14, 2, 102, 8},
        {"moved to the start, not cut off", GRAVITY_RIGHT | CLIP, 14, 0, 100, 14},
        {"cut off on both sides", CLIP, 14, 0, 100, 10},
    };
    for (const auto& [name, gravity, size, adjust, start, length] : cases) {
        RectT<int> out;
        UIGravity::Apply(gravity | GRAVITY_TOP, size, /*height=*/1, {100, 0, 10, 5}, adjust,
                         /*yAdjust=*/0, out);
        EXPECT_EQ(out, RectT<int>(start, 0, length, 1)) << name;

        // Each axis uses the same bit layout, so the shift turns GRAVITY_LEFT (0x3) into
        // GRAVITY_TOP (0x30).
        const uint64_t vertical = gravity << UIGravity::VERTICAL_SHIFT;
        UIGravity::Apply(vertical | GRAVITY_LEFT, /*width=*/1, size, {0, 100, 5, 10},
                         /*xAdjust=*/0, adjust, out);
        EXPECT_EQ(out, RectT<int>(0, start, 1, length)) << name;
    }
}

}  // namespace
}  // namespace KIVO::QOR
