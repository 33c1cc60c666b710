#include "base/numbers.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(Numbers, TruncToIntRoundsTowardsZeroAndSaturates) {
    const struct {
        float value;
        int32_t expected;
    } cases[] = {
        {2.9f, 2},
        {-2.9f, -2},
        {2147483520.0f, 2147483520},  // the largest float below 2^31
        {2147483648.0f, INT32_MAX},
        {-3e9f, INT32_MIN},
        {INFINITY, INT32_MAX},
        {-INFINITY, INT32_MIN},
        {NAN, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(TruncToInt(c.value), c.expected) << c.value;
    }
}

TEST(Numbers, NearlyEqualIncludesEpsilonAndExcludesNaN) {
    EXPECT_TRUE(NearlyEqual(0, EPSILON));
    EXPECT_FALSE(NearlyEqual(0, 2 * EPSILON));
    EXPECT_FALSE(NearlyEqual(2 * EPSILON, 0));
    EXPECT_FALSE(NearlyEqual(NAN, NAN));
}

TEST(Numbers, SumsAndDifferencesSaturate) {
    EXPECT_EQ(SaturatingAdd(INT32_MAX, 1, -2), INT32_MAX - 1);  // only the result has to fit
    EXPECT_EQ(SaturatingAdd(INT32_MAX, INT32_MAX, 5), INT32_MAX);
    EXPECT_EQ(SaturatingSubtract(10, 3, 9), -2);
    EXPECT_EQ(SaturatingSubtract(INT32_MIN, 1), INT32_MIN);
    EXPECT_EQ(SaturatingSubtract(0, INT32_MIN), INT32_MAX);
}

}  // namespace
}  // namespace KIVO::QOR
