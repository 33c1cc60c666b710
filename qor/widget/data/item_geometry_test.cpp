#include "qor/widget/data/item_geometry.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

/// Returns the geometry of ten items with the positions 20 to 29, each of this length.
ItemGeometry RowOfTen(bool vertical, int length = 40, int viewport = 100) {
    const LayoutAxis axis(vertical);
    ItemGeometry geometry;
    geometry.Begin({!vertical, vertical, /*mirrored=*/false}, {viewport, viewport},
                   axis.Join(10 * length, viewport));
    for (int i = 0; i < 10; ++i) {
        geometry.Add(
            {axis.Join(i * length, 0), axis.Join(length, viewport), static_cast<size_t>(20 + i)});
    }
    return geometry;
}

class ItemGeometryAxes : public testing::TestWithParam<bool> {
protected:
    Vector2<int> Along(int length) const { return LayoutAxis(GetParam()).Join(length, 0); }
};
INSTANTIATE_TEST_SUITE_P(Both, ItemGeometryAxes, testing::Bool());

TEST_P(ItemGeometryAxes, RangeDependsOnExtraItemsAndEndsOfData) {
    ItemGeometry geometry = RowOfTen(GetParam());
    // The items 20, 21, 28 and 29 are extra items, on both sides of those that can be seen.
    ItemGeometry::Limits limits;
    limits.originItem = 22;   // begins at 2 * 40
    limits.viewportEnd = 28;  // begins at 8 * 40
    geometry.SetRange(limits);
    EXPECT_EQ(geometry.GetMin(), Along(80));
    EXPECT_EQ(geometry.GetMax(), Along(8 * 40 - 100));

    limits.start = {.reached = true, .offset = 7};
    limits.end = {.reached = true, .offset = 9};
    geometry.SetRange(limits);
    EXPECT_EQ(geometry.GetMin(), Along(80 - 7));
    EXPECT_EQ(geometry.GetMax(), Along(8 * 40 - 100 + 9));

    // The centres of the first and the last item, at 20 and 380, can come to the centre.
    limits.wholeWindow = true;
    limits.start.centered = 20;
    limits.end.centered = 29;
    geometry.SetRange(limits);
    EXPECT_EQ(geometry.Clamp({-999, -999}), Along(20 - 50));
    EXPECT_EQ(geometry.Clamp({999, 999}), Along(380 - 50));
}

TEST_P(ItemGeometryAxes, AnchorStaysInPlaceWhenSizesChange) {
    const ItemGeometry before = RowOfTen(GetParam());
    const ItemGeometry after = RowOfTen(GetParam(), /*length=*/60, /*viewport=*/200);
    const auto corner = before.GetAnchor(25, Along(190));  // begins at 200, so 10 into the view
    ASSERT_TRUE(corner);
    EXPECT_EQ(after.Restore(*corner), Along(300 - 10));  // now begins at 5 * 60

    // The centre of the item is at 220, and that of the viewport at 165 + 50: 5 pixels before it.
    const auto center = before.GetAnchor(25, Along(165), /*centered=*/true);
    // Now the centre of the item is at 330, and that of the viewport 100 from its start.
    EXPECT_EQ(LayoutAxis(GetParam()).Of(*after.Restore(*center)), 330 - 100 - 5);

    EXPECT_FALSE(before.GetAnchor(19, {})) << "the first item is 20";
}

TEST(ItemGeometry, CornerAndContentSizeDependOnScrollAxes) {
    ItemGeometry geometry;
    geometry.Begin({/*horizontal=*/true, /*vertical=*/false, /*mirrored=*/true}, {100, 50},
                   {300, 50});
    // A child at 60 with the width 40 touches the right side of the viewport, where a mirrored x
    // begins.
    EXPECT_EQ(geometry.MirrorCorner({60, 7}, /*width=*/40), Vector2<int>(0, 7));
    EXPECT_EQ(geometry.GetContentSize(), Vector2<int>(300, 50));

    geometry.Begin({/*horizontal=*/false, /*vertical=*/true, /*mirrored=*/false}, {100, 50},
                   {300, 500});
    EXPECT_EQ(geometry.MirrorCorner({60, 7}, /*width=*/40), Vector2<int>(60, 7));
    EXPECT_EQ(geometry.GetContentSize(), Vector2<int>(100, 500)) << "x does not scroll";
}

}  // namespace
}  // namespace KIVO::QOR
