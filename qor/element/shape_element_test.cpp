#include "qor/element/shape_element.h"

#include "qor/element/ui_outline.h"
#include "testing/element_fixture.h"
#include "testing/task_layer.h"

namespace KIVO::QOR {
namespace {

using S = ShapeElement;
constexpr float UPPER_START[] = {40, 40, 0, 0, 0, 0, 0, 0};

class ShapeTest : public ElementFixture {
protected:
    ShapeTest() {
        shape_.SetColor(Rgb(RED));
        Show(shape_);
    }

    static std::unique_ptr<QORPath> Triangle() {
        std::unique_ptr<QORPath> path(QORPath::CreateQORPath());
        path->AddPoly({{10, 10}, {90, 10}, {10, 90}}, true);
        return path;
    }

    ShapeElement shape_;
};

// Geometry. ---------------------------------------------------------------------------------------

TEST_F(ShapeTest, TheStrokeOfARectangleLiesInsideTheElement) {
    EXPECT_TRUE(Shows({{0, 0, RED}, {99, 99, RED}}));
    layer_.SetRect({10, 10, 80, 80});
    shape_.SetStroke(4, Rgb(BLUE));
    EXPECT_TRUE(Shows({{9, 50, BLACK},
                       {10, 10, BLUE},
                       {13, 50, BLUE},
                       {14, 50, RED},
                       {85, 85, RED},
                       {86, 50, BLUE}}));
}

TEST_F(ShapeTest, EightRadiiWinOverOneAndRelativeOnesFollowTheDirection) {
    shape_.SetCornerRadius(20);
    EXPECT_TRUE(Shows({{3, 3, BLACK}, {96, 96, BLACK}, {8, 8, RED}}));

    shape_.SetCornerRadii(UPPER_START, 8, false);
    shape_.SetLayoutDirection(RTL);
    EXPECT_TRUE(Shows({{8, 8, BLACK}, {99, 0, RED}, {96, 96, RED}}));
    shape_.SetCornerRadii(UPPER_START, 8, true);
    EXPECT_TRUE(Shows({{0, 0, RED}, {91, 8, BLACK}}));
    shape_.SetLayoutDirection(LTR);
    EXPECT_TRUE(Shows({{8, 8, BLACK}, {99, 0, RED}}));
}

TEST_F(ShapeTest, AnOvalFillsItsRectangle) {
    shape_.SetShape(S::OVAL);
    layer_.SetHeight(50);
    EXPECT_TRUE(Shows({{2, 25, RED}, {50, 1, RED}, {10, 5, BLACK}, {90, 45, BLACK}}));
}

TEST_F(ShapeTest, ALineIsOnlyAStrokeFromEdgeToEdge) {
    shape_.SetShape(S::LINE);
    layer_.SetHeight(20);
    EXPECT_TRUE(Shows({{50, 9, BLACK}, {50, 10, BLACK}}));
    shape_.SetStroke(6, Rgb(BLUE));
    EXPECT_TRUE(Shows({{0, 7, BLUE}, {99, 12, BLUE}, {50, 6, BLACK}, {50, 13, BLACK}}));
}

TEST_F(ShapeTest, DashesBeginAtTheirPhaseAndTakeTheCapOnceItIsEnabled) {
    shape_.SetShape(S::LINE);
    shape_.SetStroke(6, Rgb(BLUE));
    shape_.SetDashPath({5, {20, 10}});
    shape_.SetStrokeCap(SkPaint::kSquare_Cap);
    EXPECT_TRUE(Shows({{14, 50, BLUE}, {15, 50, BLACK}, {24, 50, BLACK}, {25, 50, BLUE}}));
    shape_.SetStrokeCapEnabled(true);
    EXPECT_TRUE(Shows({{17, 50, BLUE}, {18, 50, BLACK}, {22, 50, BLUE}}));
    shape_.SetDashPath({0, {20, 10, 20}});
    EXPECT_TRUE(Shows({{18, 50, BLUE}, {25, 50, BLUE}}));
}

TEST_F(ShapeTest, AnArcIsFilledOnlyAsASector) {
    shape_.SetShape(S::ARC);
    shape_.SetStroke(4, Rgb(BLUE));
    shape_.SetArcData({0, 90, false});
    shape_.SetSectorEnabled(false);
    EXPECT_TRUE(Shows({{83, 83, BLUE}, {78, 78, BLACK}, {16, 16, BLACK}}));
    shape_.SetSectorEnabled(true);
    EXPECT_TRUE(Shows({{83, 83, BLUE}, {78, 78, RED}, {60, 60, BLACK}}));
    shape_.SetArcData({0, 90, true});
    EXPECT_TRUE(Shows({{60, 60, RED}, {70, 50, BLUE}}));
}

TEST_F(ShapeTest, ARingHasItsProportionsOrItsPixels) {
    shape_.SetShape(S::RING);
    layer_.SetRect({0, 0, 90, 90});
    EXPECT_TRUE(
        Shows({{45, 45, BLACK}, {73, 45, BLACK}, {76, 45, RED}, {83, 45, RED}, {86, 45, BLACK}}));
    shape_.SetRingRadius(10);
    shape_.SetRingThickness(5);
    EXPECT_TRUE(Shows({{53, 45, BLACK}, {56, 45, RED}, {58, 45, RED}, {61, 45, BLACK}}));
}

TEST_F(ShapeTest, APathIsDrawnInItsStyleInsideItsClip) {
    shape_.SetShape(S::PATH);
    const std::string log = CaptureLog([&] { Draw(); });
    EXPECT_NE(log.find("GetPath null\n"), std::string::npos);
    EXPECT_NE(log.find("DrawPath: path nullptr\n"), std::string::npos);

    shape_.SetPath(Triangle());
    EXPECT_TRUE(Shows({{30, 30, RED}, {70, 70, BLACK}}));
    shape_.SetStroke(4, Rgb(BLUE));
    EXPECT_TRUE(Shows({{30, 30, BLUE}, {8, 30, BLUE}}));
    shape_.SetPathPaintStyle(SkPaint::kStroke_Style);
    shape_.SetPathClip({0, 0, 50, 100}, PlatformCanvas::INTERSECT);
    shape_.Invalidate();
    EXPECT_TRUE(Shows({{30, 30, BLACK}, {49, 10, BLUE}, {50, 10, BLACK}}));
}

TEST_F(ShapeTest, BoundsCountOnlyWithAScaleModeThatIsNotFull) {
    shape_.SetShapeSize(SIZE, SIZE);
    shape_.SetBounds({10, 10, 50, 50});
    EXPECT_TRUE(Shows({{0, 0, RED}, {99, 99, RED}}));
    layer_.SetScaleMode(ScaleModeCalculater::CENTER);
    EXPECT_TRUE(Shows({{9, 9, BLACK}, {10, 10, RED}, {59, 59, RED}, {60, 60, BLACK}}));
    layer_.AdjustToContainer(true);
    EXPECT_TRUE(Shows({{0, 0, RED}, {99, 99, RED}}));
}

TEST_F(ShapeTest, NothingIsDrawnBelowAComponentsOpaqueBackground) {
    Testing::ClipRecordingLayer below(WHOLE);
    AddOnTop(below);
    UIElementLayer background;
    AddOnTop(background);
    background.AdjustToContainer(true);
    background.SetElement(&shape_, 0, LTR);
    const std::pair<std::vector<Colors::RgbColor>, bool> cases[] = {
        {{Rgb(RED)}, true},
        {{Rgb(RED), Rgb(BLUE)}, true},
        {{Rgb(0xFEFF0000)}, false},
        {{Rgb(RED), Rgb(0xFE0000FF)}, false},
    };
    for (const auto& [colors, hides] : cases) {
        below.drawn = SkIRect::MakeEmpty();
        shape_.SetColors(colors);
        Draw();
        EXPECT_EQ(below.drawn.isEmpty(), hides) << colors.size() << " colours";
    }
}

// Colours. ----------------------------------------------------------------------------------------

TEST_F(ShapeTest, LinearGradientsRunAsTheirOrientationAndTheDirectionSay) {
    constexpr int L = 0, M = 50, R = 99;
    // Where the first colour is left to right; the last one is opposite.
    constexpr std::pair<int, int> STARTS[] = {{M, L}, {R, L}, {R, M}, {R, R}, {M, R},
                                              {L, R}, {L, M}, {L, L}, {L, L}, {L, M},
                                              {L, R}, {R, R}, {R, M}, {R, L}, {M, L}};
    shape_.SetColors({Rgb(RED), Rgb(BLUE)});
    for (int orientation = 0; const auto& [ltrX, y] : STARTS) {
        shape_.SetGradientOrientation(static_cast<S::Orientation>(orientation));
        for (const int direction : {LTR, RTL}) {
            shape_.SetLayoutDirection(direction);
            const int x = direction == RTL && orientation >= 8 ? R - ltrX : ltrX;
            EXPECT_TRUE(Shows({{x, y, RED}, {R - x, R - y, BLUE}, {M, M, 0xFF800080}}, 4))
                << orientation << " " << direction;
        }
        ++orientation;
    }
}

TEST_F(ShapeTest, RadialAndSweepGradientsLieAroundTheirCentre) {
    layer_.SetHeight(60);
    shape_.SetColors({Rgb(RED), Rgb(BLUE)});
    shape_.SetShaderType(S::RADIAL_GRADIENT);
    EXPECT_TRUE(Shows({{50, 30, RED}, {65, 30, 0xFF7B0084}, {80, 30, BLUE}}, 8));
    shape_.SetShaderCenter({0.2f, 0.5f});
    shape_.SetShaderRadius(80, S::RADIUS_PIXELS);
    EXPECT_TRUE(Shows({{20, 30, RED}, {60, 30, 0xFF7E0081}}, 4));
    shape_.SetShaderType(S::SWEEP_GRADIENT);
    shape_.SetShaderStops({0, 0.5f});
    EXPECT_TRUE(Shows({{99, 30, RED}, {20, 59, 0xFF800080}, {20, 0, BLUE}}, 4));
}

TEST_F(ShapeTest, TheStrokeHasAColouringOfItsOwnWhateverTheFill) {
    shape_.SetColors({});
    shape_.SetStroke(10, {Rgb(GREEN), Rgb(BLUE)});
    shape_.SetStrokeOrientation(S::START_TO_END);
    EXPECT_TRUE(Shows({{2, 50, GREEN}, {97, 50, BLUE}, {50, 50, BLACK}}));
    shape_.SetLayoutDirection(RTL);
    EXPECT_TRUE(Shows({{2, 50, BLUE}, {97, 50, GREEN}}));

    shape_.SetStrokeShaderType(S::RADIAL_GRADIENT);
    shape_.SetStrokeShaderCenter({0, 0});
    shape_.SetStrokeShaderRadius(40, S::RADIUS_PIXELS);
    shape_.SetStrokeStops({0.5f, 1});
    EXPECT_TRUE(Shows({{15, 5, GREEN}, {45, 5, BLUE}}));

    shape_.SetColors({Rgb(RED), Rgb(RED)});
    shape_.SetStroke(-1, Rgb(WHITE));
    EXPECT_TRUE(Shows({{9, 50, WHITE}, {10, 50, RED}}));
}

TEST_F(ShapeTest, ARadialGradientWithoutRoomIsItsLastColour) {
    shape_.SetShape(S::LINE);
    shape_.SetStroke(6, {Rgb(GREEN), Rgb(BLUE)});
    shape_.SetStrokeShaderType(S::RADIAL_GRADIENT);
    for (const int height : {6, 4}) {  // the stroke leaves a radius of 0, then a negative one
        layer_.SetHeight(height);
        EXPECT_TRUE(Shows({{10, 2, BLUE}})) << height;
    }
}

TEST_F(ShapeTest, TheAlphaReplacesThatOfOneColourAndCountsTwiceInAGradient) {
    shape_.SetColor(Rgb(0x40FF0000));
    EXPECT_TRUE(Shows({{50, 50, 0xFF400000}}, 1));
    shape_.SetAlpha(128);
    EXPECT_TRUE(Shows({{50, 50, 0xFF800000}}, 1));
    shape_.SetColors({Rgb(RED), Rgb(RED)});
    EXPECT_TRUE(Shows({{50, 50, 0xFF400000}}, 1));
}

// Properties. -------------------------------------------------------------------------------------

TEST_F(ShapeTest, SettersInvalidateOnlyWhereItMayShow) {
    const struct {
        void (*set)(S&);
        int invalidations;  // by two calls
    } cases[] = {
        {[](S& s) { s.SetShape(S::OVAL); }, 1},
        {[](S& s) { s.SetShape(6); }, 2},
        {[](S& s) { s.SetShapeSize(3, -1); }, 1},
        {[](S& s) { s.SetShaderRadius(0.5f, S::RADIUS_PIXELS); }, 1},
        {[](S& s) { s.SetStrokeShaderRadius(0.5f, S::RADIUS_FRACTION); }, 2},
        {[](S& s) {
             s.SetArcData({1, 2, true});
         },
         0},
        {[](S& s) { s.SetStrokeCap(SkPaint::kRound_Cap); }, 0},
        {[](S& s) { s.SetPadding(1, 2, 3, 4); }, 0},
        {[](S& s) { s.SetLayoutDirection(RTL); }, 0},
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
                    shape_.SetCornerRadii(UPPER_START, 7, true);
                }).ends_with("unsupported corner radius array\n\n"));
    EXPECT_EQ(shape_.GetCornerRadius(), 0);
    EXPECT_TRUE(Shows({{0, 0, RED}}));
}

TEST_F(ShapeTest, SharedPropertiesChangeTogetherACopyDoesNotAndTheirEndLeavesDefaults) {
    shape_.SetPaddingRtl(5, 6, 1, 8);
    shape_.SetAutoMirror(true);
    using Props = S::ShapeElementSharedProps;
    std::unique_ptr<Props> props(
        shape_.SetSharedProps(static_cast<Props*>(shape_.GetElementProps()), true));
    EXPECT_FALSE(shape_.GetAutoMirror());
    RectT<int> padding;
    EXPECT_TRUE(shape_.GetPadding(padding));
    EXPECT_EQ(padding, RectT<int>(5, 6, -4, 2));

    ShapeElement sharing;
    ShapeElement copying;
    EXPECT_EQ(sharing.SetSharedProps(props.get(), false), props.get());
    const std::unique_ptr<Props> copy(copying.SetSharedProps(props.get(), true));
    shape_.SetColor(Rgb(BLUE));
    Show(sharing);
    EXPECT_TRUE(Shows({{50, 50, BLUE}}));
    props.reset();
    Show(sharing);
    EXPECT_TRUE(Shows({{50, 50, BLACK}}));
    Show(copying);
    EXPECT_TRUE(Shows({{50, 50, RED}}));
}

TEST_F(ShapeTest, TheOutlineFollowsTheShapeAlsoRightToLeft) {
    UIOutLine outline;
    RectT<int> rect;
    shape_.SetBounds({10, 20, 100, 60});
    shape_.SetAlpha(99);
    shape_.SetCornerRadius(7);
    shape_.GetOutLine(outline);
    EXPECT_TRUE(outline.GetRect(rect));
    EXPECT_EQ(std::tuple(rect, outline.GetRadius(), outline.GetAlpha()),
              std::tuple(RectT<int>(10, 20, 100, 60), 7, 99));

    shape_.SetCornerRadii(UPPER_START, 8, true);
    shape_.SetLayoutDirection(RTL);
    shape_.GetOutLine(outline);
    EXPECT_TRUE(outline.GetPath()->Contains(11, 21));
    EXPECT_FALSE(outline.GetPath()->Contains(109, 21));

    shape_.SetShape(S::OVAL);
    shape_.GetOutLine(outline);
    Rect oval;
    EXPECT_TRUE(outline.GetPath()->IsOval(oval));
    EXPECT_EQ(oval, Rect(10, 20, 100, 60));

    shape_.SetShape(S::PATH);
    shape_.SetPath(Triangle());
    shape_.GetOutLine(outline);
    shape_.SetShape(S::RING);
    shape_.GetOutLine(outline);
    EXPECT_EQ(outline.GetPath()->CountPoints(), 3);
    EXPECT_EQ(outline.GetAlpha(), 0);
}

}  // namespace
}  // namespace KIVO::QOR
