#include "qor/element/shape_element.h"

#include <tuple>

#include "gtest/gtest.h"
#include "qor/element/ui_outline.h"
#include "testing/element_fixture.h"
#include "testing/task_layer.h"

namespace KIVO::QOR {
namespace {

using S = ShapeElement;
using Props = S::ShapeElementSharedProps;

constexpr float UPPER_START[] = {40, 40, 0, 0, 0, 0, 0, 0};  // only this corner is round

/// A red rectangle that fills a black window of 100 x 100 pixels.
class ShapeTest : public ElementFixture {
protected:
    ShapeTest() {
        shape_.SetColor(Rgb(RED));
        Show(shape_);
    }

    /// Makes `shape_` use a copy of its own properties, which the test owns.
    std::unique_ptr<Props> CopyOwnProps() {
        return std::unique_ptr<Props>(
            shape_.SetSharedProps(static_cast<Props*>(shape_.GetElementProps()), /*copy=*/true));
    }

    static std::unique_ptr<QORPath> Triangle() {
        std::unique_ptr<QORPath> path(QORPath::CreateQORPath());
        path->AddPoly({{10, 10}, {90, 10}, {10, 90}}, /*close=*/true);
        return path;
    }

    ShapeElement shape_;
};

// Geometry. ---------------------------------------------------------------------------------------

TEST_F(ShapeTest, StrokeOfRectangleLiesInsideElement) {
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}, {99, 99, RED}}));
    layer_.SetRect({10, 10, 80, 80});
    shape_.SetStroke(4, Rgb(BLUE));
    EXPECT_TRUE(DrawsPixels({{9, 50, BLACK},
                             {10, 10, BLUE},
                             {13, 50, BLUE},
                             {14, 50, RED},
                             {85, 85, RED},
                             {86, 50, BLUE}}));
}

TEST_F(ShapeTest, CornerRadiiReplaceCommonRadius) {
    shape_.SetCornerRadius(20);
    EXPECT_TRUE(DrawsPixels({{3, 3, BLACK}, {96, 96, BLACK}, {8, 8, RED}}));
    shape_.SetCornerRadii(UPPER_START, S::CORNER_RADII_COUNT, /*relative=*/false);
    EXPECT_TRUE(DrawsPixels({{8, 8, BLACK}, {99, 0, RED}, {96, 96, RED}}));
}

TEST_F(ShapeTest, OnlyRelativeCornerRadiiFollowLayoutDirection) {
    shape_.SetCornerRadii(UPPER_START, S::CORNER_RADII_COUNT, /*relative=*/false);
    shape_.SetLayoutDirection(RTL);
    EXPECT_TRUE(DrawsPixels({{8, 8, BLACK}, {99, 0, RED}, {96, 96, RED}}));
    shape_.SetCornerRadii(UPPER_START, S::CORNER_RADII_COUNT, /*relative=*/true);
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}, {91, 8, BLACK}}));
    shape_.SetLayoutDirection(LTR);
    EXPECT_TRUE(DrawsPixels({{8, 8, BLACK}, {99, 0, RED}}));
}

TEST_F(ShapeTest, OvalFillsItsRectangle) {
    shape_.SetShape(S::OVAL);
    layer_.SetHeight(50);
    EXPECT_TRUE(DrawsPixels({{2, 25, RED}, {50, 1, RED}, {10, 5, BLACK}, {90, 45, BLACK}}));
}

TEST_F(ShapeTest, LineIsStrokeFromEdgeToEdge) {
    shape_.SetShape(S::LINE);
    layer_.SetHeight(20);
    EXPECT_TRUE(DrawsPixels({{50, 9, BLACK}, {50, 10, BLACK}}));  // a line has no fill
    shape_.SetStroke(6, Rgb(BLUE));
    EXPECT_TRUE(DrawsPixels({{0, 7, BLUE}, {99, 12, BLUE}, {50, 6, BLACK}, {50, 13, BLACK}}));
}

TEST_F(ShapeTest, DashesHavePhaseAndEnabledCap) {
    shape_.SetShape(S::LINE);
    shape_.SetStroke(6, Rgb(BLUE));
    shape_.SetDashPath({5, {20, 10}});  // the first dash ends at 20 - 5
    shape_.SetStrokeCap(SkPaint::kSquare_Cap);
    EXPECT_TRUE(DrawsPixels({{14, 50, BLUE}, {15, 50, BLACK}, {24, 50, BLACK}, {25, 50, BLUE}}));
    shape_.SetStrokeCapEnabled(true);  // adds half of the stroke's width to each end
    EXPECT_TRUE(DrawsPixels({{17, 50, BLUE}, {18, 50, BLACK}, {22, 50, BLUE}}));
    shape_.SetDashPath({0, {20, 10, 20}});  // an odd number of intervals: no dashes
    EXPECT_TRUE(DrawsPixels({{18, 50, BLUE}, {25, 50, BLUE}}));
}

TEST_F(ShapeTest, ArcIsFilledOnlyAsSector) {
    shape_.SetShape(S::ARC);
    shape_.SetStroke(4, Rgb(BLUE));
    shape_.SetArcData({0, 90, /*useCenter=*/false});
    shape_.SetSectorEnabled(false);
    // The arc runs from the right to the bottom. The point (78, 78) is between the arc and its
    // chord, and (60, 60) between the chord and the centre.
    EXPECT_TRUE(DrawsPixels({{83, 83, BLUE}, {78, 78, BLACK}, {16, 16, BLACK}}));
    shape_.SetSectorEnabled(true);
    EXPECT_TRUE(DrawsPixels({{83, 83, BLUE}, {78, 78, RED}, {60, 60, BLACK}}));
    shape_.SetArcData({0, 90, /*useCenter=*/true});
    EXPECT_TRUE(DrawsPixels({{60, 60, RED}, {70, 50, BLUE}}));
}

TEST_F(ShapeTest, RingSizeIsProportionOrPixels) {
    shape_.SetShape(S::RING);
    layer_.SetRect({0, 0, 90, 90});
    // The hole has a radius of 90 / 3, and the ring a thickness of 90 / 9.
    EXPECT_TRUE(DrawsPixels(
        {{45, 45, BLACK}, {73, 45, BLACK}, {76, 45, RED}, {83, 45, RED}, {86, 45, BLACK}}));
    shape_.SetRingRadius(10);
    shape_.SetRingThickness(5);
    EXPECT_TRUE(DrawsPixels({{53, 45, BLACK}, {56, 45, RED}, {58, 45, RED}, {61, 45, BLACK}}));
}

TEST_F(ShapeTest, MissingPathIsLogged) {
    shape_.SetShape(S::PATH);
    const std::string log = CaptureLog([&] { Draw(); });
    EXPECT_NE(log.find("GetPath null\n"), std::string::npos);
    EXPECT_NE(log.find("DrawPath: path nullptr\n"), std::string::npos);
}

TEST_F(ShapeTest, PathIsDrawnInItsStyleAndClip) {
    shape_.SetShape(S::PATH);
    shape_.SetPath(Triangle());
    EXPECT_TRUE(DrawsPixels({{30, 30, RED}, {70, 70, BLACK}}));
    shape_.SetStroke(4, Rgb(BLUE));  // also fills the path: that is the default style
    EXPECT_TRUE(DrawsPixels({{30, 30, BLUE}, {8, 30, BLUE}}));
    shape_.SetPathPaintStyle(SkPaint::kStroke_Style);
    shape_.SetPathClip({0, 0, 50, 100}, PlatformCanvas::INTERSECT);
    shape_.Invalidate();
    EXPECT_TRUE(DrawsPixels({{30, 30, BLACK}, {49, 10, BLUE}, {50, 10, BLACK}}));
}

TEST_F(ShapeTest, ScaleModeDecidesWhetherBoundsAreUsed) {
    shape_.SetShapeSize(SIZE, SIZE);
    shape_.SetBounds({10, 10, 50, 50});
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}, {99, 99, RED}}));
    layer_.SetScaleMode(ScaleModeCalculater::CENTER);
    EXPECT_TRUE(DrawsPixels({{9, 9, BLACK}, {10, 10, RED}, {59, 59, RED}, {60, 60, BLACK}}));
    layer_.AdjustToContainer(true);  // sets the scale mode FULL
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}, {99, 99, RED}}));
}

TEST_F(ShapeTest, OpaqueBackgroundHidesLayersBelow) {
    Testing::ClipRecordingLayer below(WHOLE);
    AddOnTop(below);
    UIElementLayer background;
    AddOnTop(background);
    background.AdjustToContainer(true);
    background.SetElement(&shape_, /*state=*/0, LTR);
    // The colours of the background, and whether it hides what is below.
    const std::pair<std::vector<Colors::RgbColor>, bool> cases[] = {
        {{Rgb(RED)}, true},
        {{Rgb(RED), Rgb(BLUE)}, true},
        {{Rgb(0xFEFF0000)}, false},
        {{Rgb(RED), Rgb(0xFE0000FF)}, false},
    };
    for (const auto& [colors, hides] : cases) {
        below.lastClipBounds = SkIRect::MakeEmpty();
        shape_.SetColors(colors);
        Draw();
        EXPECT_EQ(below.lastClipBounds.isEmpty(), hides) << colors.size() << " colours";
    }
}

// Colours. ----------------------------------------------------------------------------------------

TEST_F(ShapeTest, LinearGradientFollowsOrientationAndLayoutDirection) {
    constexpr int LEFT = 0, TOP = 0, MIDDLE = 50, RIGHT = 99, BOTTOM = 99;
    constexpr auto UNKNOWN = static_cast<S::Orientation>(14);  // counts as TOP_TO_BOTTOM
    // The point with the first colour in a left-to-right layout. The last colour is opposite.
    constexpr struct {
        S::Orientation orientation;
        int ltrX, y;
    } STARTS[] = {
        {S::TOP_TO_BOTTOM, MIDDLE, TOP},
        {S::TOP_RIGHT_TO_BOTTOM_LEFT, RIGHT, TOP},
        {S::RIGHT_TO_LEFT, RIGHT, MIDDLE},
        {S::BOTTOM_RIGHT_TO_TOP_LEFT, RIGHT, BOTTOM},
        {S::BOTTOM_TO_TOP, MIDDLE, BOTTOM},
        {S::BOTTOM_LEFT_TO_TOP_RIGHT, LEFT, BOTTOM},
        {S::LEFT_TO_RIGHT, LEFT, MIDDLE},
        {S::TOP_LEFT_TO_BOTTOM_RIGHT, LEFT, TOP},
        {S::TOP_START_TO_BOTTOM_END, LEFT, TOP},
        {S::START_TO_END, LEFT, MIDDLE},
        {S::BOTTOM_START_TO_TOP_END, LEFT, BOTTOM},
        {S::BOTTOM_END_TO_TOP_START, RIGHT, BOTTOM},
        {S::END_TO_START, RIGHT, MIDDLE},
        {S::TOP_END_TO_BOTTOM_START, RIGHT, TOP},
        {UNKNOWN, MIDDLE, TOP},
    };
    shape_.SetColors({Rgb(RED), Rgb(BLUE)});
    for (const auto& [orientation, ltrX, y] : STARTS) {
        shape_.SetGradientOrientation(orientation);
        const bool isRelative = orientation >= S::TOP_START_TO_BOTTOM_END;
        for (const int direction : {LTR, RTL}) {
            shape_.SetLayoutDirection(direction);
            const int x = direction == RTL && isRelative ? RIGHT - ltrX : ltrX;
            EXPECT_TRUE(DrawsPixels(
                {{x, y, RED}, {RIGHT - x, BOTTOM - y, BLUE}, {MIDDLE, MIDDLE, 0xFF800080}},
                /*tolerance=*/4))
                << orientation << " " << direction;
        }
    }
}

TEST_F(ShapeTest, RadialAndSweepGradientsSurroundTheirCentre) {
    layer_.SetHeight(60);
    shape_.SetColors({Rgb(RED), Rgb(BLUE)});
    shape_.SetShaderType(S::RADIAL_GRADIENT);
    // The gradient starts in the centre of the layer, and ends 30 pixels from there. Half way, the
    // colours are mixed.
    EXPECT_TRUE(
        DrawsPixels({{50, 30, RED}, {65, 30, 0xFF7B0084}, {80, 30, BLUE}}, /*tolerance=*/8));
    shape_.SetShaderCenter({0.2f, 0.5f});  // at (20, 30)
    shape_.SetShaderRadius(80, S::RADIUS_PIXELS);
    EXPECT_TRUE(DrawsPixels({{20, 30, RED}, {60, 30, 0xFF7E0081}}, /*tolerance=*/4));
    shape_.SetShaderType(S::SWEEP_GRADIENT);
    shape_.SetShaderStops({0, 0.5f});
    // The colours turn clockwise from the right, and end after half a turn.
    EXPECT_TRUE(DrawsPixels({{99, 30, RED}, {20, 59, 0xFF800080}, {20, 0, BLUE}}, /*tolerance=*/4));
}

TEST_F(ShapeTest, StrokeGradientFollowsItsOrientationAndThenItsCentre) {
    shape_.SetColors({});  // no fill
    shape_.SetStroke(10, {Rgb(GREEN), Rgb(BLUE)});
    shape_.SetStrokeOrientation(S::START_TO_END);
    EXPECT_TRUE(DrawsPixels({{2, 50, GREEN}, {97, 50, BLUE}, {50, 50, BLACK}}));
    shape_.SetLayoutDirection(RTL);
    EXPECT_TRUE(DrawsPixels({{2, 50, BLUE}, {97, 50, GREEN}}));

    shape_.SetStrokeShaderType(S::RADIAL_GRADIENT);
    shape_.SetStrokeShaderCenter({0, 0});
    shape_.SetStrokeShaderRadius(40, S::RADIUS_PIXELS);
    shape_.SetStrokeStops({0.5f, 1});
    // Green up to 20 pixels from the corner, and blue from 40 pixels on.
    EXPECT_TRUE(DrawsPixels({{15, 5, GREEN}, {45, 5, BLUE}}));
}

TEST_F(ShapeTest, SingleColourReplacesStrokeGradient) {
    shape_.SetStroke(10, {Rgb(GREEN), Rgb(BLUE)});
    shape_.SetStrokeShaderType(S::RADIAL_GRADIENT);
    shape_.SetStrokeStops({0.5f, 1});
    Draw();
    shape_.SetStroke(10, Rgb(WHITE));
    EXPECT_TRUE(DrawsPixels({{9, 50, WHITE}, {10, 50, RED}}));
}

TEST_F(ShapeTest, NegativeStrokeWidthKeepsPresentWidth) {
    shape_.SetStroke(10, Rgb(GREEN));
    EXPECT_TRUE(DrawsPixels({{9, 50, GREEN}, {10, 50, RED}}));
    shape_.SetStroke(-1, Rgb(WHITE));
    EXPECT_TRUE(DrawsPixels({{9, 50, WHITE}, {10, 50, RED}}));
}

TEST_F(ShapeTest, RadialGradientWithoutRadiusHasLastColour) {
    shape_.SetShape(S::LINE);
    shape_.SetStroke(6, {Rgb(GREEN), Rgb(BLUE)});
    shape_.SetStrokeShaderType(S::RADIAL_GRADIENT);
    for (const int height : {6, 4}) {  // the stroke leaves a radius of 0, then a negative one
        layer_.SetHeight(height);
        EXPECT_TRUE(DrawsPixels({{10, 2, BLUE}})) << height;
    }
}

TEST_F(ShapeTest, AlphaReplacesThatOfSingleColourAndFadesGradientTwice) {
    shape_.SetColor(Rgb(0x40FF0000));
    EXPECT_TRUE(DrawsPixels({{50, 50, 0xFF400000}}, /*tolerance=*/1));
    shape_.SetAlpha(128);
    EXPECT_TRUE(DrawsPixels({{50, 50, 0xFF800000}}, /*tolerance=*/1));
    shape_.SetColors({Rgb(RED), Rgb(RED)});
    // The gradient fades to 0.5 x 0.5, as hosts expect.
    EXPECT_TRUE(DrawsPixels({{50, 50, 0xFF400000}}, /*tolerance=*/1));
}

// Properties. -------------------------------------------------------------------------------------

TEST_F(ShapeTest, SettersDifferInWhenTheyInvalidate) {
    // How often two equal calls in a row invalidate the element.
    constexpr int ALWAYS = 2, ON_CHANGE = 1, NEVER = 0;
    static constexpr QORArc ARC{1, 2, /*useCenter=*/true};
    const struct {
        void (*set)(S&);
        int invalidations;
    } cases[] = {
        {[](S& s) { s.SetShape(S::OVAL); }, ON_CHANGE},
        {[](S& s) { s.SetShape(6); }, ALWAYS},  // an unknown shape
        {[](S& s) { s.SetShapeSize(3, -1); }, ON_CHANGE},
        {[](S& s) { s.SetShaderRadius(0.5f, S::RADIUS_PIXELS); }, ON_CHANGE},
        {[](S& s) { s.SetStrokeShaderRadius(0.5f, S::RADIUS_FRACTION); }, ALWAYS},
        {[](S& s) { s.SetArcData(ARC); }, NEVER},                    // the shape is no arc
        {[](S& s) { s.SetStrokeCap(SkPaint::kRound_Cap); }, NEVER},  // the cap is not enabled
        {[](S& s) { s.SetPadding(1, 2, 3, 4); }, NEVER},
        {[](S& s) { s.SetLayoutDirection(RTL); }, NEVER},  // nothing in the shape depends on it
    };
    for (const auto& test : cases) {
        ShapeElement shape;
        int count = 0;
        shape.SetInvalidateCallback([&] { ++count; });
        test.set(shape);
        test.set(shape);
        EXPECT_EQ(count, test.invalidations) << &test - cases;
    }
}

TEST_F(ShapeTest, BadValuesAreLoggedAndChangeNothing) {
    EXPECT_TRUE(CaptureLog([&] { shape_.SetShape(-1); }).ends_with("Unsupported shape type\n\n"));
    EXPECT_TRUE(
        CaptureLog([&] { shape_.SetCornerRadius(-9); }).ends_with("non-negative value\n\n"));
    EXPECT_TRUE(CaptureLog([&] {
                    shape_.SetCornerRadii(UPPER_START, 7, /*relative=*/true);
                }).ends_with("unsupported corner radius array\n\n"));
    EXPECT_EQ(shape_.GetCornerRadius(), 0);
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}}));
}

TEST_F(ShapeTest, CopiedPropsKeepAllButAutoMirror) {
    shape_.SetPaddingRtl(5, 6, 1, 8);
    shape_.SetAutoMirror(true);
    const std::unique_ptr<Props> props = CopyOwnProps();
    EXPECT_FALSE(shape_.GetAutoMirror());
    RectT<int> padding;
    EXPECT_TRUE(shape_.GetPadding(padding));
    EXPECT_EQ(padding, RectT<int>(5, 6, -4, 2));  // left, top, right - left, bottom - top
}

TEST_F(ShapeTest, SharedPropsChangeAllSharers) {
    const std::unique_ptr<Props> props = CopyOwnProps();
    ShapeElement sharing;
    EXPECT_EQ(sharing.SetSharedProps(props.get(), /*copy=*/false), props.get());
    shape_.SetColor(Rgb(BLUE));
    Show(sharing);
    EXPECT_TRUE(DrawsPixels({{50, 50, BLUE}}));
}

TEST_F(ShapeTest, CopiedPropsStayIndependent) {
    std::unique_ptr<Props> props = CopyOwnProps();
    ShapeElement copying;
    const std::unique_ptr<Props> copy(copying.SetSharedProps(props.get(), /*copy=*/true));
    shape_.SetColor(Rgb(BLUE));
    props.reset();
    Show(copying);
    EXPECT_TRUE(DrawsPixels({{50, 50, RED}}));
}

TEST_F(ShapeTest, DestroyedPropsLeaveDefaults) {
    std::unique_ptr<Props> props = CopyOwnProps();
    ShapeElement sharing;
    sharing.SetSharedProps(props.get(), /*copy=*/false);
    props.reset();
    Show(sharing);
    EXPECT_TRUE(DrawsPixels({{50, 50, BLACK}}));  // the default colour is transparent
}

TEST_F(ShapeTest, OutlineOfRectangleHasItsRadiusAndAlpha) {
    shape_.SetBounds({10, 20, 100, 60});
    shape_.SetAlpha(99);
    shape_.SetCornerRadius(7);

    UIOutLine outline;
    shape_.GetOutLine(outline);
    RectT<int> rect;
    EXPECT_TRUE(outline.GetRect(rect));
    EXPECT_EQ(std::tuple(rect, outline.GetRadius(), outline.GetAlpha()),
              std::tuple(RectT<int>(10, 20, 100, 60), 7, 99));
}

TEST_F(ShapeTest, OutlineOfRoundCornersFollowsLayoutDirection) {
    shape_.SetBounds({10, 20, 100, 60});
    shape_.SetCornerRadii(UPPER_START, S::CORNER_RADII_COUNT, /*relative=*/true);
    shape_.SetLayoutDirection(RTL);

    // Only the upper right corner is round.
    UIOutLine outline;
    shape_.GetOutLine(outline);
    EXPECT_TRUE(outline.GetPath()->Contains(11, 21));
    EXPECT_FALSE(outline.GetPath()->Contains(109, 21));
}

TEST_F(ShapeTest, OutlineOfOvalFillsBounds) {
    shape_.SetBounds({10, 20, 100, 60});
    shape_.SetShape(S::OVAL);

    UIOutLine outline;
    shape_.GetOutLine(outline);
    Rect oval;
    EXPECT_TRUE(outline.GetPath()->IsOval(oval));
    EXPECT_EQ(oval, Rect(10, 20, 100, 60));
}

TEST_F(ShapeTest, RingOnlyClearsAlphaOfOutline) {
    UIOutLine outline;
    shape_.SetShape(S::PATH);
    shape_.SetPath(Triangle());
    shape_.GetOutLine(outline);

    shape_.SetShape(S::RING);
    shape_.GetOutLine(outline);
    EXPECT_EQ(outline.GetPath()->CountPoints(), 3);  // still the triangle
    EXPECT_EQ(outline.GetAlpha(), 0);
}

}  // namespace
}  // namespace KIVO::QOR
