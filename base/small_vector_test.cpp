#include "base/small_vector.h"

#include <numeric>
#include <vector>

#include "gmock/gmock.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAreArray;
using Vector = SmallVector<int, 2>;  // a third value needs the heap

std::vector<int> ConsecutiveValues(size_t size, int first) {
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

TEST(SmallVector, CopyAndSwapKeepInlineAndHeapValues) {
    // Vectors of up to 2 values are inline, and longer ones on the heap.
    for (size_t sizeA : {0, 2, 3, 20}) {
        for (size_t sizeB : {0, 2, 3, 20}) {
            SCOPED_TRACE(testing::Message() << sizeA << " and " << sizeB);
            Vector a = Make(ConsecutiveValues(sizeA, 0));
            Vector b = Make(ConsecutiveValues(sizeB, 100));
            Vector copy = a;
            copy = b;  // replaces the values from `a`
            std::swap(a, b);
            a.push_back(100 + static_cast<int>(sizeB));  // the next value of the former `b`

            EXPECT_THAT(a, ElementsAreArray(ConsecutiveValues(sizeB + 1, 100)));
            EXPECT_THAT(b, ElementsAreArray(ConsecutiveValues(sizeA, 0)));
            EXPECT_THAT(copy, ElementsAreArray(ConsecutiveValues(sizeB, 100)));
        }
    }
}

TEST(SmallVector, PushBackAcceptsOwnElement) {
    Vector vector(3, 7);
    for (int i = 0; i < 10; ++i) {
        vector.push_back(vector[0]);
    }
    EXPECT_THAT(vector, ElementsAreArray(std::vector<int>(13, 7)));
}

}  // namespace
}  // namespace KIVO::QOR
