/*
 * Tests how a layer's position, scale and rotation become its matrix, bounds and corners in the
 * window, and which points hit it. Most tests fill in a layer, call UpdateMatrix and read the
 * results. Those for special matrices set absMatrix themselves and call only SetAbsRect, because
 * UpdateMatrix would overwrite the matrix.
 */
#include "qorcoreui_adapter/geometry/obj_abs_geometry.h"

#include <utility>

#include "gtest/gtest.h"

namespace KIVO::QOR {

namespace {

ObjAbsGeometry MakeLayer(int x, int y, int width, int height) {
    ObjAbsGeometry layer;
    layer.x = x;
    layer.y = y;
    layer.width = width;
    layer.height = height;
    return layer;
}

}  // namespace

TEST(ObjAbsGeometry, ChildMovesAndScalesWithParent) {
    ObjAbsGeometry parent = MakeLayer(10, 20, 100, 50);
    parent.scaleX = parent.scaleY = 2;
    parent.UpdateMatrix(nullptr);
    EXPECT_EQ(parent.absRect, RectT<int>(10, 20, 200, 100));

    ObjAbsGeometry child = MakeLayer(5, 5, 10, 10);
    // The parent must be updated first, as its absMatrix is read here. The child's left edge is 10
    // + 2 * 5 = 20, and its width 2 * 10 = 20.
    child.UpdateMatrix(&parent);
    EXPECT_EQ(child.absRect, RectT<int>(20, 30, 20, 20));
}

TEST(ObjAbsGeometry, ScalesAboutPivot) {
    ObjAbsGeometry scaled = MakeLayer(0, 0, 100, 50);
    scaled.pivotX = 50;
    scaled.pivotY = 25;
    scaled.scaleX = scaled.scaleY = 2;
    scaled.UpdateMatrix(nullptr);
    // The pivot stays in place, so the left edge moves to 50 - 2 * 50 = -50.
    EXPECT_EQ(scaled.absRect, RectT<int>(-50, -25, 200, 100));
}

TEST(ObjAbsGeometry, RotatesAboutPivot) {
    ObjAbsGeometry turned = MakeLayer(10, 20, 100, 50);
    turned.rotation = 90;
    turned.UpdateMatrix(nullptr);
    // The pivot is the upper left corner, by default. From there, the layer now reaches down by its
    // width and to the left by its height.
    EXPECT_EQ(turned.absRect, RectT<int>(10 - 50, 20, 50, 100));

    std::vector<Vector2<int>> corners(1);  // GetAbsPoints replaces the old content
    turned.GetAbsPoints(corners);
    EXPECT_EQ(corners, (std::vector<Vector2<int>>{{10, 20}, {10, 120}, {-40, 120}, {-40, 20}}));
}

TEST(ObjAbsGeometry, MirroredLayerKeepsSizeAndHotZone) {
    // A negative scale makes SetAbsRect map the corners instead of treating the layer as upright.
    // The pivot is the centre, so the bounds must not change.
    for (const auto& [scaleX, scaleY] : {std::pair(-1.f, 1.f), {1.f, -1.f}, {-1.f, -1.f}}) {
        ObjAbsGeometry layer = MakeLayer(0, 0, 100, 50);
        layer.pivotX = 50;
        layer.pivotY = 25;
        layer.scaleX = scaleX;
        layer.scaleY = scaleY;
        layer.UpdateMatrix(nullptr);
        EXPECT_EQ(layer.absRect, RectT<int>(0, 0, 100, 50));
        EXPECT_TRUE(layer.IsPointInHotZone(10, 10));
    }
}

TEST(ObjAbsGeometry, AbsRectIncludesPartlyCoveredPixels) {
    ObjAbsGeometry layer = MakeLayer(0, 0, 100, 50);
    layer.absMatrix = SkMatrix::Translate(10.5f, 20.25f);
    layer.SetAbsRect();
    // The right edge is at 110.5, which is 100.5 from the truncated left edge and rounds up to a
    // width of 101.
    EXPECT_EQ(layer.absRect, RectT<int>(10, 20, 101, 51));
}

TEST(ObjAbsGeometry, AbsRectIncludesCornersOfSkewedLayer) {
    ObjAbsGeometry layer = MakeLayer(0, 0, 100, 50);
    layer.absMatrix = SkMatrix::Skew(0, 0.5f);  // moves the right edge down by 50
    layer.SetAbsRect();
    EXPECT_EQ(layer.absRect, RectT<int>(0, 0, 100, 100));
}

TEST(ObjAbsGeometry, AbsRectIsEmptyIfMatrixIsNotFinite) {
    ObjAbsGeometry layer = MakeLayer(0, 0, 100, 50);
    // NaN >= 0 is false, so this also takes the path that maps the corners.
    layer.absMatrix = SkMatrix::Scale(1e30f, NAN);
    layer.SetAbsRect();
    EXPECT_EQ(layer.absRect, RectT<int>());
}

TEST(ObjAbsGeometry, HotZoneIncludesEdges) {
    ObjAbsGeometry layer = MakeLayer(10, 20, 100, 50);
    layer.UpdateMatrix(nullptr);
    EXPECT_TRUE(layer.IsPointInHotZone(10, 20));
    EXPECT_TRUE(layer.IsPointInHotZone(110, 70));
    EXPECT_TRUE(layer.IsPointInHotZone(50, 50));
    // One pixel beyond the right edge, which is at 10 + 100 = 110.
    EXPECT_FALSE(layer.IsPointInHotZone(111, 70));
    EXPECT_FALSE(layer.IsPointInHotZone(50, 19));
}

TEST(ObjAbsGeometry, HotZoneRotatesWithLayer) {
    ObjAbsGeometry layer = MakeLayer(10, 20, 100, 50);
    layer.rotation = 45;
    layer.UpdateMatrix(nullptr);
    // Seen from the pivot, this point is 40 straight down, which is about (28, 28) in the layer's
    // own coordinates. The next one is at about (39, -32), above the upper edge.
    EXPECT_TRUE(layer.IsPointInHotZone(10, 60));
    EXPECT_FALSE(layer.IsPointInHotZone(60, 25)) << "within the bounds, beside the layer";
}

TEST(ObjAbsGeometry, HotZoneOfEmptyLayerIsOnePoint) {
    ObjAbsGeometry point = MakeLayer(5, 5, 0, 0);
    point.UpdateMatrix(nullptr);
    EXPECT_TRUE(point.IsPointInHotZone(5, 5));
    // With all corners in one place, each cross product is 0, so only the range check of
    // IsPointInLine can reject the point.
    EXPECT_FALSE(point.IsPointInHotZone(6, 5));
}

}  // namespace KIVO::QOR
