#include "qorcoreui/common/float_random.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using Type = FloatRandom::GeneratorType;

TEST(FloatRandom, ASeedGivesOneSequence) {
    FloatRandom random(Type::ENGINE, 1);
    // The engine's first values after seed 1 are 48271, 182605794, 1291394886 and 1914720637.
    constexpr double STEPS = 2147483646.0;
    EXPECT_DOUBLE_EQ(random(), ((182605794 - 1) * STEPS + (48271 - 1)) / (STEPS * STEPS));
    EXPECT_DOUBLE_EQ(random(), ((1914720637 - 1) * STEPS + (1291394886 - 1)) / (STEPS * STEPS));
}

TEST(FloatRandom, ASeedOfTheModulusCountsAsOne) {
    FloatRandom modulus(Type::ENGINE, 2147483647);
    FloatRandom one(Type::ENGINE, 1);
    EXPECT_EQ(modulus(), one());
}

TEST(FloatRandom, ResultsSpreadOverTheRange) {
    for (Type type : {Type::ENGINE, Type::DEVICE}) {
        FloatRandom random(type, 7);
        double sum = 0;
        for (int i = 0; i < 10000; i++) {
            const double value = random();
            ASSERT_GE(value, 0.0);
            ASSERT_LT(value, 1.0);
            sum += value;
        }
        EXPECT_NEAR(sum / 10000, 0.5, 0.03);  // ten standard deviations
    }
}

}  // namespace
}  // namespace KIVO::QOR
