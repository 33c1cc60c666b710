#include "qor/widget/data/item_geometry.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

constexpr int LENGTH = 40;     // of an item
constexpr int VIEWPORT = 100;  // length of the viewport

/// Returns the geometry of ten items with the positions 20 to 29, each of this length.
ItemGeometry RowOfTen(bool vertical, int length = LENGTH, int viewport = VIEWPORT) {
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

/// Runs each test with a horizontal and a vertical container.
class ItemGeometryAxes : public testing::TestWithParam<bool> {
protected:
    Vector2<int> Along(int length) const { return LayoutAxis(GetParam()).Join(length, 0); }

    // The items 20, 21, 28 and 29 are extra items, on both sides of those that can be seen.
    const ItemGeometry::Limits limitsWithExtraItems_{
        .originItem = 22, .viewportEnd = 28, .start = {}, .end = {}};
    const int originItemStart_ = 2 * LENGTH;
    const int shownItemsEnd_ = 8 * LENGTH;
};
INSTANTIATE_TEST_SUITE_P(Both, ItemGeometryAxes, testing::Bool());

TEST_P(ItemGeometryAxes, RangeLeavesOutExtraItems) {
    ItemGeometry geometry = RowOfTen(GetParam());
    geometry.SetRange(limitsWithExtraItems_);
    EXPECT_EQ(geometry.GetMin(), Along(originItemStart_));
    EXPECT_EQ(geometry.GetMax(), Along(shownItemsEnd_ - VIEWPORT));
}

TEST_P(ItemGeometryAxes, RangeIncludesEmptySpaceAtEndsOfData) {
    ItemGeometry geometry = RowOfTen(GetParam());
    ItemGeometry::Limits limits = limitsWithExtraItems_;
    limits.start = {.reached = true, .offset = 7};
    limits.end = {.reached = true, .offset = 9};
    geometry.SetRange(limits);
    EXPECT_EQ(geometry.GetMin(), Along(originItemStart_ - 7));
    EXPECT_EQ(geometry.GetMax(), Along(shownItemsEnd_ - VIEWPORT + 9));
}

TEST_P(ItemGeometryAxes, RangeReachesUntilEndItemsAreCentred) {
    ItemGeometry geometry = RowOfTen(GetParam());
    ItemGeometry::Limits limits = limitsWithExtraItems_;
    limits.wholeWindow = true;
    // If an item can be centred, the offset has no effect.
    limits.start = {.reached = true, .centered = 20, .offset = 7};
    limits.end = {.reached = true, .centered = 29, .offset = 9};
    geometry.SetRange(limits);
    const int firstCentre = LENGTH / 2;
    const int lastCentre = 9 * LENGTH + LENGTH / 2;
    EXPECT_EQ(geometry.Clamp({-999, -999}), Along(firstCentre - VIEWPORT / 2));
    EXPECT_EQ(geometry.Clamp({999, 999}), Along(lastCentre - VIEWPORT / 2));
}

TEST_P(ItemGeometryAxes, AnchorKeepsItsCornerWhenSizesChange) {
    const ItemGeometry before = RowOfTen(GetParam());
    const ItemGeometry after = RowOfTen(GetParam(), /*length=*/60, /*viewport=*/200);
    // Item 25 begins at 5 * 40, which is 10 pixels into the view.
    const auto anchor = before.GetAnchor(25, /*scroll=*/Along(190));
    ASSERT_TRUE(anchor);
    EXPECT_EQ(after.Restore(*anchor), Along(5 * 60 - 10));
}

TEST_P(ItemGeometryAxes, CentredAnchorKeepsItsCentreWhenSizesChange) {
    const ItemGeometry before = RowOfTen(GetParam());
    const ItemGeometry after = RowOfTen(GetParam(), /*length=*/60, /*viewport=*/200);
    // The centre of item 25 is at 220, and that of the viewport at 165 + 50: 5 pixels before it.
    const auto anchor = before.GetAnchor(25, /*scroll=*/Along(165), /*centered=*/true);
    ASSERT_TRUE(anchor);
    // Now the centre of the item is at 330, and that of the viewport 100 from its start.
    EXPECT_EQ(LayoutAxis(GetParam()).Of(*after.Restore(*anchor)), 330 - 100 - 5);
}

TEST_P(ItemGeometryAxes, ItemWithoutPlaceIsNoAnchor) {
    EXPECT_FALSE(RowOfTen(GetParam()).GetAnchor(19, /*scroll=*/{})) << "the first item is 20";
}

TEST(ItemGeometry, MirroredCornerCountsFromRightSide) {
    ItemGeometry geometry;
    const Vector2<int> viewport(100, 50);
    const Vector2<int> corner(60, 7);
    geometry.Begin({/*horizontal=*/true, /*vertical=*/false, /*mirrored=*/true}, viewport,
                   /*requestedSize=*/{300, 50});
    // A child at 60 with the width 40 touches the right side of the viewport.
    EXPECT_EQ(geometry.MirrorCorner(corner, /*width=*/40), Vector2<int>(0, 7));

    geometry.Begin({/*horizontal=*/false, /*vertical=*/true, /*mirrored=*/false}, viewport,
                   /*requestedSize=*/{300, 500});
    EXPECT_EQ(geometry.MirrorCorner(corner, /*width=*/40), corner);
}

TEST(ItemGeometry, ContentExceedsViewportOnlyAlongScrollAxes) {
    ItemGeometry geometry;
    geometry.Begin({/*horizontal=*/true, /*vertical=*/false, /*mirrored=*/true},
                   /*viewport=*/{100, 50}, /*requestedSize=*/{300, 50});
    EXPECT_EQ(geometry.GetContentSize(), Vector2<int>(300, 50));

    geometry.Begin({/*horizontal=*/false, /*vertical=*/true, /*mirrored=*/false},
                   /*viewport=*/{100, 50}, /*requestedSize=*/{300, 500});
    EXPECT_EQ(geometry.GetContentSize(), Vector2<int>(100, 500));
}

}  // namespace
}  // namespace KIVO::QOR
