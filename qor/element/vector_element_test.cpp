#include "qor/element/vector_element.h"

#include <functional>

#include "gtest/gtest.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/ui_outline.h"
#include "qor/element/vector_element_utils.h"
#include "qorcoreui_adapter/paint/qor_shader.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using V = VectorElement;
using Fields = V::FullPath::PropertyFields;

constexpr char UPPER_LEFT[] = "M0 0H5V5H0Z";
constexpr char ALL[] = "M0 0H10V10H0Z";

/// A vector with a viewport of 10 x 10 units and an optimal size of 20 x 20 pixels, in a layer of
/// 100 x 100 pixels. One unit becomes 10 pixels.
class VectorTest : public ElementFixture {
protected:
    VectorTest() {
        vector_.SetElementSize(10, 10, 20, 20);
        Show(vector_);
    }

    static void SetData(V::Path& path, const std::string& text) {
        V::Path::Data data;
        VectorElementUtils::GetPathDataFromString(data, text, text.size());
        path.SetData(data);
        path.UpdatePath();
    }

    /// Adds a path to `parent`, or to the root for null. The data come before the properties, as
    /// from the host.
    V::FullPath& Add(const char* text, const Fields& fields, V::Group* parent = nullptr) {
        V::FullPath& path = *vector_.GetFullPath(parent);
        SetData(path, text);
        path.SetProperty(fields);
        return path;
    }

    /// Adds a group to the root.
    V::Group* AddGroup() { return vector_.GetGroup(/*parent=*/nullptr); }

    /// Clips what is added to the group afterwards.
    void AddClip(const char* text, V::Group* group) { SetData(*vector_.GetClipPath(group), text); }

    /// Draws the vector again, and from now on renders its tree each time.
    void Rerender() {
        vector_.SetRedrawFlag(true);
        vector_.Invalidate();
    }

    static std::shared_ptr<QORShader> RedToBlue() {
        return std::make_shared<QORLinearGradientShader>(
            /*matrix=*/nullptr, std::vector<QORPoint>{{2, 0}, {8, 0}},
            /*positions=*/std::vector<float>(), std::vector<uint32_t>{RED, BLUE}, /*tileMode=*/0);
    }

    VectorElement vector_;
};

TEST_F(VectorTest, PictureFillsTheLayerAndIsMirroredOnRequest) {
    Add(UPPER_LEFT, {.fillColor = RED});
    layer_.SetHeight(60);
    vector_.SetLayoutDirection(RTL);
    EXPECT_TRUE(DrawsPixels({{49, 29, RED}, {50, 29, BLACK}, {49, 30, BLACK}}));
    vector_.SetAutoMirror(true);
    EXPECT_TRUE(DrawsPixels({{49, 29, BLACK}, {50, 29, RED}, {99, 0, RED}}));
}

TEST_F(VectorTest, PictureFillsItsBounds) {
    Add(UPPER_LEFT, {.fillColor = RED});
    vector_.SetAutoMirror(true);
    vector_.SetBounds({30, 10, 40, 20});
    EXPECT_TRUE(DrawsPixels({{29, 10, BLACK}, {30, 10, RED}, {49, 19, RED}, {50, 19, BLACK}}));
    vector_.SetLayoutDirection(RTL);
    EXPECT_TRUE(DrawsPixels({{49, 10, BLACK}, {50, 10, RED}, {69, 19, RED}, {70, 19, BLACK}}));
}

TEST_F(VectorTest, InlaidPictureIgnoresItsOwnBounds) {
    Add(UPPER_LEFT, {.fillColor = RED});
    layer_.SetHeight(60);
    vector_.SetBounds({30, 10, 40, 20});
    InlaidElement inlaid(&vector_);
    inlaid.SetInlay(20, 20, 20, 0);  // left, top, right, bottom
    inlaid.SetBounds({0, 0, 100, 60});
    Show(inlaid);
    // The inlays leave 60 x 40 pixels, of which the path fills a quarter.
    EXPECT_TRUE(DrawsPixels({{19, 20, BLACK}, {20, 20, RED}, {49, 39, RED}, {50, 39, BLACK}}));
}

TEST_F(VectorTest, SizeOfAnotherComponentDoesNotLimitThePicture) {
    Add(UPPER_LEFT, {.fillColor = RED});
    layer_.SetHeight(60);
    vector_.SetBounds({30, 10, 40, 20});
    vector_.SetSize({20, 20});  // as another component does that has this vector as background
    EXPECT_TRUE(DrawsPixels({{0, 0, RED}, {49, 29, RED}, {50, 29, BLACK}}));
}

TEST_F(VectorTest, OutlineHasTheSizeOfTheViewport) {
    vector_.SetBounds({30, 10, 40, 20});
    UIOutLine outline;
    RectT<int> rect;
    vector_.GetOutLine(outline);
    outline.GetRect(rect);
    EXPECT_EQ(rect, RectT<int>(30, 10, 10, 10));
}

TEST_F(VectorTest, PathIsFilledByItsRuleAndThenStroked) {
    Add("M1 1H9V9H1ZM4 4H6V6H4Z", {.strokeColor = BLUE,
                                   .fillColor = RED,
                                   .strokeWidth = 1,
                                   .fillAlpha = 0.5f,
                                   .strokeLineJoin = SkPaint::kBevel_Join,
                                   .fillType = QORPath::FillType::EVEN_ODD});
    Add(ALL, {});  // draws nothing without a colour
    EXPECT_TRUE(DrawsPixels({{25, 50, 0xFF7F0000},
                             {50, 50, BLACK},  // the hole
                             {5, 50, BLUE},
                             {14, 50, BLUE},
                             {6, 6, BLACK},  // the cut corner of the stroke
                             {0, 50, BLACK}},
                            /*tolerance=*/1));
}

TEST_F(VectorTest, TrimOffsetMovesTheVisiblePart) {
    const struct {
        float start, end, offset;
        SkColor first, middle, last;  // colours of the line up to x 25, up to 75 and after that
    } cases[] = {
        {0.25f, 0.75f, 0, BLACK, RED, BLACK}, {0.25f, 0.75f, 0.5f, RED, BLACK, RED},
        {0.75f, 1, 0, BLACK, BLACK, RED},     {0.5f, 0.5f, 0, BLACK, BLACK, BLACK},
        {0, 1, 0.3f, RED, RED, RED},
    };
    V::FullPath& path = Add("M0 5H10", {});
    for (const auto& [start, end, offset, first, middle, last] : cases) {
        path.SetProperty({.strokeColor = RED,
                          .strokeWidth = 1,
                          .trimPathStart = start,
                          .trimPathEnd = end,
                          .trimPathOffset = offset});
        Rerender();
        EXPECT_TRUE(
            DrawsPixels({{24, 50, first}, {25, 50, middle}, {74, 50, middle}, {75, 50, last}}))
            << start << " " << end << " " << offset;
    }
}

TEST_F(VectorTest, TransformAndClipApplyOnlyInTheirGroup) {
    V::Group* group = AddGroup();
    group->SetProperty(
        {.rotation = 90, .scaleX = 0.4f, .pivotX = 5, .pivotY = 5, .translateX = -1});
    Add(UPPER_LEFT, {.fillColor = RED}, group);
    AddClip("M5 5H10V10H5Z", group);
    Add(ALL, {.fillColor = GREEN}, group);
    Add("M0 9H10V10H0Z", {.fillColor = BLUE});
    // The transform puts UPPER_LEFT at x 4 to 9, y 3 to 5, and the clip at x -1 to 4, y 5 to 7.
    EXPECT_TRUE(DrawsPixels({{41, 31, RED},
                             {88, 48, RED},
                             {91, 40, BLACK},
                             {60, 28, BLACK},
                             {38, 51, GREEN},
                             {38, 72, BLACK},
                             {60, 60, BLACK},
                             {95, 95, BLUE}}));
}

TEST_F(VectorTest, FillAlphaFadesBothGradientsAtEachDraw) {
    const std::shared_ptr<QORShader> shared = RedToBlue();
    Add("M0 0H10V3H0Z", {.fillAlpha = 0.5f}).SetFillGradientShader(shared);
    Add("M0 7H10", {.strokeWidth = 2, .strokeAlpha = 0.1f, .fillAlpha = 0.5f})
        .SetStrokeGradientShader(shared);
    Add("M0 9.5H10", {.fillColor = 0x4000FF00, .strokeWidth = 1}).SetStrokeGradientShader(shared);
    // The colours stay the same, since drawing does not change the shared gradient.
    for (int i = 0; i < 3; ++i) {
        Rerender();
        EXPECT_TRUE(DrawsPixels({{5, 10, 0xFF7F0000}, {95, 10, 0xFF00007F}, {5, 70, 0xFF7F0000}},
                                /*tolerance=*/1));
        // The third path fades by the alpha of its fill colour.
        EXPECT_TRUE(DrawsPixels({{5, 92, 0xFF400000}}, /*tolerance=*/1));
    }
}

TEST_F(VectorTest, AlphaFadesThePictureAsAWhole) {
    Add(ALL, {.fillColor = RED});
    Add(UPPER_LEFT, {.fillColor = BLUE});
    vector_.SetAlpha(128);
    EXPECT_TRUE(DrawsPixels({{20, 20, 0xFF000080}, {70, 70, 0xFF800000}}, /*tolerance=*/1));
}

TEST_F(VectorTest, ChangedPathShowsOnlyWithTheNextRendering) {
    V::FullPath& path = Add(ALL, {.fillColor = RED});
    Draw();
    const std::function<void()> causesOfRendering[] = {
        [&] { layer_.SetWidth(90); },
        [&] { vector_.SetElementSize(10, 10, 30, 30); },
        [&] { vector_.SetAntiAlias(false); },
        [&] { Rerender(); },
    };
    SkColor shown = RED;
    for (const auto& cause : causesOfRendering) {
        path.SetProperty({.fillColor = shown + 0x20});  // with more blue
        vector_.Invalidate();
        EXPECT_TRUE(DrawsPixels({{50, 50, shown}}));
        cause();
        shown += 0x20;
        EXPECT_TRUE(DrawsPixels({{50, 50, shown}}));
    }
}

TEST_F(VectorTest, PictureLastsWhileALayerShowsIt) {
    V::FullPath& path = Add(ALL, {.fillColor = RED});
    UIElementLayer second;
    AddOnTop(second, {0, 0, 100, 50});
    second.SetElement(&vector_, /*state=*/0, LTR);
    layer_.SetHeight(50);
    Draw();  // both layers have the same size, so they share a picture

    path.SetProperty({.fillColor = BLUE});
    second.RemoveFromSceneGraph();  // so only `layer_` keeps the picture
    layer_.Invalidate();
    Draw();
    vector_.Invalidate();
    EXPECT_TRUE(DrawsPixels({{50, 25, RED}})) << "layer_ still shows the old picture";

    layer_.RemoveFromSceneGraph();
    layer_.Invalidate();
    EXPECT_TRUE(DrawsPixels({{50, 25, BLACK}}));
    layer_.AddToScene();
    EXPECT_TRUE(DrawsPixels({{50, 25, BLUE}})) << "no layer has kept the old picture";
}

TEST_F(VectorTest, AntiAliasingCanBeDisabledInsideGroups) {
    Add("M0 0H5.03V10H0Z", {.fillColor = RED}, AddGroup());
    EXPECT_TRUE(DrawsPixels({{50, 50, 0xFF4C0000}}, /*tolerance=*/16));  // covers 0.3 of the pixel
    vector_.SetAntiAlias(false);
    EXPECT_TRUE(DrawsPixels({{49, 50, RED}, {50, 50, BLACK}}));
}

TEST_F(VectorTest, CopiedSharedPropsStayIndependent) {
    V::Group* group = AddGroup();
    group->SetProperty({.translateX = 5});
    AddClip(UPPER_LEFT, group);
    V::FullPath& path = Add(ALL, {.fillColor = RED}, group);
    vector_.SetAlpha(128);
    vector_.SetAutoMirror(true);

    auto* own = static_cast<V::VectorSharedProps*>(vector_.GetElementProps());
    VectorElement other;
    other.SetRedrawFlag(true);
    std::unique_ptr<V::VectorSharedProps> copy(other.SetSharedProps(own, /*copy=*/true));
    path.SetProperty({.fillColor = BLUE});
    Show(other, RTL);
    // The group moves the clip to the upper right quarter. Mirrored, that is the upper left one.
    EXPECT_TRUE(
        DrawsPixels({{20, 20, 0xFF800000}, {70, 20, BLACK}, {20, 70, BLACK}}, /*tolerance=*/1));
}

TEST_F(VectorTest, OwnPropsAreNotReplacedByTheirCopy) {
    auto* own = static_cast<V::VectorSharedProps*>(vector_.GetElementProps());
    EXPECT_EQ(vector_.SetSharedProps(own, /*copy=*/true), own);
}

TEST_F(VectorTest, OwnPropsReturnWhenSharedPropsAreDestroyed) {
    Add(ALL, {.fillColor = BLUE});
    auto* own = static_cast<V::VectorSharedProps*>(vector_.GetElementProps());
    VectorElement other;
    std::unique_ptr<V::VectorSharedProps> copy(other.SetSharedProps(own, /*copy=*/true));
    vector_.SetSharedProps(copy.get(), /*copy=*/false);
    copy.reset();
    EXPECT_EQ(other.GetOptimalWidth(), 0);
    EXPECT_TRUE(DrawsPixels({{70, 20, BLUE}}));
}

}  // namespace
}  // namespace KIVO::QOR
