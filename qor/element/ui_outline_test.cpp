/*
 * Checks the outline through its public methods, mostly by replacing, moving or copying a shape
 * and then looking for remains of the old one. The oval of 40 by 20 recurs because its unequal
 * sides force a path, which then exists for later GetPath calls on that outline.
 */
#include "qor/element/ui_outline.h"

#include "gtest/gtest.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {
namespace {

// Needs an outline for which GetPath does not return null.
Rect BoundsOf(const UIOutLine& outline) {
    Rect bounds;
    outline.GetPath()->ComputeBounds(bounds);
    return bounds;
}

// An outline takes the right and the bottom edge, but a RectT the width and the height.

TEST(UIOutLine, CircleBecomesRoundedRectangle) {
    UIOutLine outline;
    // The side of 46 - 5 = 41 is odd, so an integer division would give a radius of 20.
    outline.SetOval(5, 5, 46, 46);
    RectT<int> rect;
    EXPECT_TRUE(outline.GetRect(rect));
    EXPECT_EQ(rect, RectT<int>(5, 5, 41, 41));
    EXPECT_EQ(outline.GetRadius(), 20.5f);  // half of the width
}

TEST(UIOutLine, OtherOvalReplacesCircleByPath) {
    UIOutLine outline;
    outline.SetOval(5, 5, 46, 46);
    outline.SetOval(0, 0, 40, 20);
    EXPECT_EQ(outline.GetKind(), UIOutLine::PATH);
    Rect oval;
    EXPECT_TRUE(outline.GetPath()->IsOval(oval));
    EXPECT_EQ(oval, Rect(0, 0, 40, 20));

    // A path has neither a radius nor a rectangle.
    EXPECT_EQ(outline.GetRadius(), 0);
    RectT<int> rect(1, 2, 3, 4);
    EXPECT_FALSE(outline.GetRect(rect));
    EXPECT_EQ(rect, RectT<int>(1, 2, 3, 4));
}

TEST(UIOutLine, ShapeWithoutAreaMakesOutlineEmpty) {
    // The first three shapes measure 0 by 10, 10 by -10, and -9 by -9, which takes the branch for
    // circles.
    void (*const emptiers[])(UIOutLine&) = {
        [](UIOutLine& o) { o.SetRect(10, 10, 10, 20); },
        [](UIOutLine& o) { o.SetRoundRect(0, 20, 10, 10, 3); },
        [](UIOutLine& o) { o.SetOval(9, 9, 0, 0); },
        [](UIOutLine& o) { o.SetConvexPath(nullptr); },
        [](UIOutLine& o) { o.SetConvexPath(std::unique_ptr<QORPath>(QORPath::CreateQORPath())); },
        [](UIOutLine& o) { o.Set(UIOutLine()); },
    };
    for (const auto empty : emptiers) {
        UIOutLine outline;
        outline.SetOval(0, 0, 40, 20);
        empty(outline);
        EXPECT_EQ(outline.Offset(5, 5), UIOutLine::EMPTY);  // can't be moved, and stays empty
        EXPECT_EQ(outline.GetRadius(), 0);
        EXPECT_TRUE(outline.GetPath()->IsEmpty());
    }
}

TEST(UIOutLine, NewOutlineHasNoPath) {
    UIOutLine outline;
    testing::internal::CaptureStdout();
    EXPECT_EQ(outline.GetPath(), nullptr);
    EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with("UIOutLine::GetPath null\n"));
}

TEST(UIOutLine, PathOfRectangleFollowsRadiusAndOffset) {
    UIOutLine outline;
    outline.SetRoundRect(0, 0, 100, 50, 8);
    // The corner is an arc about (8, 8). The point (1, 1) is about 9.9 away from there, beyond the
    // radius of 8, and (3, 3) only about 7.1.
    EXPECT_FALSE(outline.GetPath()->Contains(1, 1));
    EXPECT_TRUE(outline.GetPath()->Contains(3, 3));
    // GetPath has already built the unmoved path, so the bounds also show that it is built again.
    outline.Offset(5, 7);
    EXPECT_EQ(BoundsOf(outline), Rect(5, 7, 100, 50));
}

TEST(UIOutLine, CopyHasItsOwnPath) {
    UIOutLine source;
    source.SetOval(0, 0, 40, 20);
    source.SetAlpha(77);
    source.SetColor(Colors::RgbPalette::Red());
    UIOutLine copy;
    copy.Set(source);
    // Without its check for the same object, Set would empty the shape before cloning it.
    copy.Set(copy);  // has no effect

    source.Offset(3, 4);
    EXPECT_EQ(BoundsOf(source), Rect(3, 4, 40, 20));
    EXPECT_EQ(BoundsOf(copy), Rect(0, 0, 40, 20));
    EXPECT_EQ(copy.GetAlpha(), 77);
    EXPECT_EQ(copy.GetColor(), Colors::RgbPalette::Red());
}

}  // namespace
}  // namespace KIVO::QOR
