#include "qorcoreui_adapter/geometry/vector2.h"

#include <cstdint>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(Vector2, IntSumsAndDifferencesAreClamped) {
    const Vector2<int> far(INT32_MAX, INT32_MIN);
    EXPECT_EQ(far + Vector2<int>(1, -1), far);
    EXPECT_EQ(far - Vector2<int>(-1, 1), far);
    EXPECT_EQ(-far, Vector2<int>(-INT32_MAX, INT32_MAX));
}

}  // namespace
}  // namespace KIVO::QOR
