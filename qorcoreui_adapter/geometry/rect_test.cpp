#include "qorcoreui_adapter/geometry/rect.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

using IntRect = RectT<int>;
constexpr int MAX = 0x7FFFFFFF;

TEST(RectT, JoinsAndIntersects) {
    struct Case {
        IntRect a, b, united, intersection;
    };
    const Case cases[] = {
        {{0, 0, 10, 10}, {20, 5, 5, 5}, {0, 0, 25, 10}, {}},            // apart
        {{0, 0, 10, 10}, {5, 5, 20, 2}, {0, 0, 25, 10}, {5, 5, 5, 2}},  // overlapping
        {{0, 0, 10, 10}, {10, 0, 10, 10}, {0, 0, 20, 10}, {}},          // touching
        {{5, 5, 0, 0}, {20, 5, 0, 0}, {}, {}},                          // without area
        // Larger than the range of int allows:
        {{0, 0, MAX, MAX},
         {100, 100, MAX, MAX},
         {0, 0, MAX, MAX},
         {100, 100, MAX - 100, MAX - 100}},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.a.JoinRect(c.b), c.united);
        EXPECT_EQ(c.b.JoinRect(c.a), c.united);
        EXPECT_EQ(c.a.IntersectRect(c.b), c.intersection);
        EXPECT_EQ(c.b.IntersectRect(c.a), c.intersection);
        EXPECT_EQ(c.a.Overlaps(c.b), !c.intersection.IsEmpty());
        EXPECT_EQ(c.b.Overlaps(c.a), !c.intersection.IsEmpty());
    }
}

TEST(RectT, ContainsNoRectThatCrossesAnEdge) {
    const IntRect rect(10, 10, 20, 20);
    EXPECT_TRUE(rect.Contains(rect));
    for (const IntRect& other : {IntRect(9, 10, 5, 5), IntRect(10, 9, 5, 5), IntRect(26, 10, 5, 5),
                                 IntRect(10, 26, 5, 5), IntRect(10, 10, MAX, MAX)}) {
        EXPECT_FALSE(rect.Contains(other));
    }
}

}  // namespace
}  // namespace KIVO::QOR
