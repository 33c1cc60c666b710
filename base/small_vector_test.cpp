#include "base/small_vector.h"

#include <numeric>
#include <vector>

#include "gmock/gmock.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAreArray;
using Vector = SmallVector<int, 2>;

std::vector<int> Count(size_t size, int first) {
    std::vector<int> values(size);
    std::iota(values.begin(), values.end(), first);
    return values;
}

Vector Make(const std::vector<int>& values) {
    Vector vector;
    for (int value : values) {
        vector.push_back(value);
    }
    return vector;
}

TEST(SmallVector, KeepsItsValuesThroughCopiesAndSwapsOnEitherSideOfItsOwnRoom) {
    for (size_t left : {0, 2, 3, 20}) {
        for (size_t right : {0, 2, 3, 20}) {
            SCOPED_TRACE(testing::Message() << left << " and " << right);
            Vector a = Make(Count(left, 0));
            Vector b = Make(Count(right, 100));
            Vector copy = a;
            copy = b;
            std::swap(a, b);
            a.push_back(100 + static_cast<int>(right));

            EXPECT_THAT(a, ElementsAreArray(Count(right + 1, 100)));
            EXPECT_THAT(b, ElementsAreArray(Count(left, 0)));
            EXPECT_THAT(copy, ElementsAreArray(Count(right, 100)));
        }
    }
}

TEST(SmallVector, GrowsByOneOfItsOwnValues) {
    Vector vector(3, 7);
    for (int i = 0; i < 10; ++i) {
        vector.push_back(vector[0]);
    }
    EXPECT_THAT(vector, ElementsAreArray(std::vector<int>(13, 7)));
}

}  // namespace
}  // namespace KIVO::QOR
