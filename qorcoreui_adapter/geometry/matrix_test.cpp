/*
 * Checks Rotate against a result worked out by hand.
 */
#include "qorcoreui_adapter/geometry/matrix.h"

#include <cmath>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(Matrix3, RotateChangesOnlyFirstTwoRows) {
    const Matrix3<float> rotated =
        Matrix3<float>({1, 2, 3, 4, 5, 6, 7, 8, 9}).Rotate(std::acos(-1.0f) / 2);  // by 90 degrees
    // With cosine 0 and sine 1, the first row becomes the old second, and the second the negated
    // old first.
    const float expected[] = {4, 5, 6, -1, -2, -3, 7, 8, 9};
    for (int i = 0; i < 9; ++i) {
        EXPECT_NEAR(rotated.Get(i), expected[i], 1e-5) << i;
    }
}

}  // namespace
}  // namespace KIVO::QOR
