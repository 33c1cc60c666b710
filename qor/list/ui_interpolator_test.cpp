#include "qor/list/ui_interpolator.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(ListInterpolator, EasesOutWithTheFifthPower) {
    const UIInterpolator curve;
    EXPECT_EQ(curve.Interpolate(0), 0);
    EXPECT_EQ(curve.Interpolate(0.5f), 0.96875f);  // 1 - 0.5^5
    EXPECT_EQ(curve.Interpolate(1), 1);
}

}  // namespace
}  // namespace KIVO::QOR
