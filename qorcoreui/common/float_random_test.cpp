#include "qorcoreui/common/float_random.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using Type = FloatRandom::GeneratorType;

TEST(FloatRandom, SeedDeterminesTheSequence) {
    FloatRandom random(Type::ENGINE, /*seed=*/1);
    // The engine's first values after seed 1 are 48271, 182605794, 1291394886 and 1914720637. Each
    // result is made from two of them. The second of the two counts more.
    constexpr double VALUES = 2147483646.0;  // the engine's values are 1 to 2147483646
    EXPECT_DOUBLE_EQ(random(), ((182605794 - 1) * VALUES + (48271 - 1)) / (VALUES * VALUES));
    EXPECT_DOUBLE_EQ(random(), ((1914720637 - 1) * VALUES + (1291394886 - 1)) / (VALUES * VALUES));
}

TEST(FloatRandom, ModulusAsSeedActsLikeSeed1) {
    // The engine takes the seed modulo 2^31 - 1, and uses 1 in place of 0.
    FloatRandom modulus(Type::ENGINE, /*seed=*/2147483647);
    FloatRandom one(Type::ENGINE, /*seed=*/1);
    EXPECT_EQ(modulus(), one());
}

TEST(FloatRandom, ResultsSpreadOverTheRange) {
    for (Type type : {Type::ENGINE, Type::DEVICE}) {
        FloatRandom random(type, /*seed=*/7);
        double sum = 0;
        for (int i = 0; i < 10000; i++) {
            const double value = random();
            ASSERT_GE(value, 0.0);
            ASSERT_LT(value, 1.0);
            sum += value;
        }
        EXPECT_NEAR(sum / 10000, 0.5, 0.03);  // ten standard deviations of the average
    }
}

}  // namespace
}  // namespace KIVO::QOR
