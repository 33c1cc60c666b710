#include "qor/widget/data/central_fling.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

/// A vertical fling over 120 pixels. After 20 of them, it turns out that an item is in the centre
/// 10 pixels before the end.
class CentralFlingTest : public testing::Test {
protected:
    CentralFlingTest() { fling_.Begin({0, 0}, {0, 120}); }

    void Amend() { fling_.Amend({0, 20}, /*gap=*/10); }
    int ToContainer(int y) const { return fling_.AmendScrollToPosition({0, y}, Y_AXIS).y; }

    CentralFling fling_;
};

TEST_F(CentralFlingTest, GapIsSpreadOverTheRestOfTheFling) {
    EXPECT_EQ(ToContainer(120), 120) << "no gap is known yet";
    Amend();
    EXPECT_EQ(ToContainer(20), 20);
    EXPECT_EQ(ToContainer(70), 70 - 5);  // after half of the rest, half of the gap
    EXPECT_EQ(ToContainer(120), 120 - 10);
}

TEST_F(CentralFlingTest, RevertAmendedDistanceReturnsDistanceOfScroller) {
    Amend();
    const int distance = ToContainer(70) - ToContainer(20);
    EXPECT_EQ(distance, 45);
    EXPECT_EQ(fling_.RevertAmendedDistance(distance, Y_AXIS), 70 - 20);
}

}  // namespace
}  // namespace KIVO::QOR
