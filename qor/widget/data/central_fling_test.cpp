#include "qor/widget/data/central_fling.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(CentralFling, GapIsSpreadOverTheRestOfTheFling) {
    // A fling has to end with an item in the centre. The gap is the distance from its end to the
    // nearest such position.
    CentralFling fling;
    fling.Begin({0, 0}, {0, 120});
    const auto amend = [&](int y) { return fling.AmendScrollToPosition({0, y}, Y_AXIS).y; };
    EXPECT_EQ(amend(120), 120) << "no gap is known yet";
    // After 20 of 120 pixels, that position turns out to be 10 pixels before the end.
    fling.SpreadGap({0, 20}, 10);
    EXPECT_EQ(amend(20), 20);
    EXPECT_EQ(amend(70), 65);  // half of the rest, so half of the gap
    EXPECT_EQ(amend(120), 110);

    // The scroller has to move by 50, from 20 to 70, for the 45 from 20 to 65.
    EXPECT_EQ(fling.RevertAmendedDistance(45, Y_AXIS), 50);
}

}  // namespace
}  // namespace KIVO::QOR
