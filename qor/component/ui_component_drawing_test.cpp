// The pixels of layers, elements, effects and the corner mark.

#include <cmath>

#include "qor/component/ui_corner_mark.h"
#include "qor/component/ui_relief.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/shadow_element.h"
#include "qor/element/state_element.h"
#include "qor/layer/ui_color_layer.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layer/ui_fade_layer.h"
#include "qor/layer/ui_shadow_layer.h"
#include "qor/text/ui_text_layer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/capture_log.h"
#include "testing/host_owned.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

constexpr SkColor WHITE = SK_ColorWHITE;
constexpr SkColor BLACK = SK_ColorBLACK;
constexpr SkColor RED = SK_ColorRED;
constexpr SkColor GREEN = SK_ColorGREEN;
constexpr SkColor BLUE = SK_ColorBLUE;
constexpr SkColor YELLOW = SK_ColorYELLOW;
constexpr SkColor CYAN = SK_ColorCYAN;

Colors::RgbColor Rgb(SkColor argb) {
    return Colors::RgbColor::FromArgbInt(argb);
}

/// A red box from (20, 20) to (60, 60) in a white window.
class DrawingTest : public RootFixture {
protected:
    DrawingTest() { DrawRequestedFrames(); }

    /// Draws until the components request no more frames.
    void DrawRequestedFrames() {
        for (int frames = 0; Tick(); ++frames) {
            FinishDrawing();
            ASSERT_LT(frames, 5) << "the frames never end";
        }
    }

    /// Returns the colour of a pixel once no frame is requested.
    SkColor At(int x, int y) {
        DrawRequestedFrames();
        return received.At(x, y);
    }

    ShapeElement& Solid(SkColor color) {
        ShapeElement& shape = Make<ShapeElement>();
        shape.SetColor(Rgb(color));
        return shape;
    }

    /// Returns an element that is green in that state, and blue in all others.
    StateElement& GreenWhen(UIComponentState state) {
        StateElement& element = Make<StateElement>();
        element.AddState({state, 0}, &Solid(GREEN));
        element.AddState(UIComponentStateMask::ANY_STATE, &Solid(BLUE));
        return element;
    }

    /// Returns a task that fills the component from its left edge on, `width` pixels wide.
    static UIComponent::DrawTask FillWidth(int width, SkColor color) {
        return [=](const UIComponent*, CanvasHolder* canvas) {
            Brush brush;
            brush.SetColor(color);
            canvas->DrawRect(Rect(0, 0, static_cast<float>(width), SIZE), brush);
        };
    }

    /// Sets a contour callback like that of a host. The outline is a rectangle of the component's
    /// size, with its corner radius.
    static void SetFrameAsOutline(UIComponent& component) {
        component.GetRelief().SetOnContourRefreshCallBack([](UIComponent* self) {
            UIOutLine outline;
            outline.SetRoundRect(0, 0, self->GetWidth(), self->GetHeight(),
                                 self->GetRelief().GetCornerRadius());
            self->GetRelief().SetOutLine(outline);
        });
    }

    /// Returns what the box draws as its shadow.
    const PlatformCanvas::ShadowInfo& Shadow() {
        return box_.GetSlotLayer<UIShadowLayer>(UIComponent::LAYER_SLOT_SHADOW)->GetShadowInfo();
    }

    UIComponent& box_ = Add(root_, {20, 20, 40, 40});
    ShapeElement& background_ = Paint(box_, RED);
};

// Slots, draw tasks and elements. -----------------------------------------------------------------

TEST_F(DrawingTest, SlotsDetermineDrawingOrder) {
    // Each layer is narrower than the one below it, so that all can be seen.
    UICornerMark mark;
    mark.SetWidth(15);
    mark.SetHeight(40);
    mark.SetElement(&Solid(YELLOW));
    box_.SetCornerMark(&mark);
    box_.SetDrawTaskOverContent(FillWidth(10, CYAN), &Make<CanvasHolder>());
    box_.SetDrawTaskUnderContent(FillWidth(30, GREEN), &Make<CanvasHolder>());
    UIColorLayer content;
    content.SetBackgroundColor(Rgb(BLUE));
    content.SetRect({0, 0, 20, 40});
    box_.AddLayer(content);

    // From x = 20 on, the layers are 10, 15, 20, 30 and 40 pixels wide.
    EXPECT_EQ((std::array{At(25, 30), At(32, 30), At(37, 30), At(45, 30), At(55, 30), At(60, 30)}),
              (std::array{CYAN, YELLOW, BLUE, GREEN, RED, WHITE}));
    box_.SetContentEnable(false);
    EXPECT_EQ(At(37, 30), GREEN);
    box_.SetForeground(&Solid(BLACK));
    EXPECT_EQ(At(25, 30), BLACK);
    box_.SetForeground(nullptr);
    EXPECT_EQ(At(25, 30), CYAN);
}

TEST_F(DrawingTest, SlotOwnsItsLayer) {
    /// `count` is the number of these layers that exist.
    struct Counted : UIColorLayer {
        Counted(int& count, SkColor color) : count(count) {
            ++count;
            SetRect({0, 0, 10, 10});
            SetBackgroundColor(Rgb(color));
        }
        ~Counted() override { --count; }
        int& count;
    };
    constexpr auto SLOT = UIComponent::LAYER_SLOT_RESERVED;
    int count = 0;
    auto box = std::make_unique<UIComponent>();
    Place(root_, *box, {0, 0, 10, 10});
    box->InsertToLayerGroup(SLOT, new Counted(count, GREEN));
    EXPECT_EQ(At(5, 5), GREEN);

    const std::string log = CaptureLog([&] {
        box->InsertToLayerGroup(SLOT, new Counted(count, BLUE));
        // Null and an unknown slot are ignored.
        box->InsertToLayerGroup(SLOT, nullptr);
        box->InsertToLayerGroup(UIComponent::LAYER_SLOT_COUNT, box->GetSlotLayer(SLOT));
    });
    EXPECT_NE(log.find("replace layer 2"), std::string::npos);      // the number of SLOT
    EXPECT_NE(log.find("unexpected input 17"), std::string::npos);  // LAYER_SLOT_COUNT
    EXPECT_EQ(At(5, 5), BLUE);
    EXPECT_EQ(count, 1);  // only the blue layer is left

    box->RemoveFromLayerGroup(SLOT);
    EXPECT_EQ(At(5, 5), WHITE);
    // The component also destroys the layers that it still has.
    box->InsertToLayerGroup(SLOT, new Counted(count, GREEN));
    box->AddLayer(*new Counted(count, GREEN));
    box.reset();
    EXPECT_EQ(count, 0);
}

TEST_F(DrawingTest, DrawTaskRunsOnlyAfterInvalidationOrNewSize) {
    int runs = 0;
    CanvasHolder canvas;
    box_.SetDrawTaskOverContent(
        [&](const UIComponent* self, CanvasHolder* holder) {
            EXPECT_EQ(self, &box_);
            FillWidth(SIZE, ++runs == 1 ? GREEN : BLUE)(self, holder);
        },
        &canvas);
    // The box ends at x = 60, and later at x = 80.
    EXPECT_EQ(At(59, 30), GREEN);
    EXPECT_EQ(At(60, 30), WHITE);
    root_.Invalidate();  // does not invalidate the box, so the task does not run
    EXPECT_EQ(At(59, 30), GREEN);

    box_.SetWidth(60);
    EXPECT_EQ(At(79, 30), BLUE);
    box_.Invalidate();
    box_.Invalidate();
    DrawRequestedFrames();
    box_.SetDrawTaskOverContent(nullptr, &canvas);
    EXPECT_EQ(At(79, 30), RED);
    EXPECT_EQ(runs, 3);  // the first frame, the new size, and one for both calls of Invalidate
}

TEST_F(DrawingTest, ElementsFollowStateAndSize) {
    box_.SetSelected(true);
    box_.SetBackground(&GreenWhen(STATE_SELECTED));
    EXPECT_EQ(At(30, 30), GREEN);
    box_.SetSelected(false);
    box_.SetHeight(60);
    EXPECT_EQ(At(30, 79), BLUE);
    box_.SetForeground(&GreenWhen(STATE_PRESSED));
    box_.SetPressed(true);
    EXPECT_EQ(At(30, 79), GREEN);
}

TEST_F(DrawingTest, BackgroundFollowsLayoutDirection) {
    // Only the top corner at the start is round: the left one, and later the right one.
    const float radiiAtStart[] = {20, 20, 0, 0, 0, 0, 0, 0};
    background_.SetCornerRadii(radiiAtStart, 8, /*relative=*/true);
    box_.SetBackground(&background_);
    EXPECT_EQ((std::array{At(21, 21), At(58, 21)}), (std::array{WHITE, RED}));
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ((std::array{At(21, 21), At(58, 21)}), (std::array{RED, WHITE}));
}

TEST_F(DrawingTest, BackgroundDoesNotShowFocusWithoutFocusedEffect) {
    box_.SetBackground(&GreenWhen(STATE_FOCUSED));
    box_.SetFocusable(UIComponent::FOCUSABLE);
    box_.RequestFocus();
    EXPECT_EQ(At(40, 40), GREEN);
    box_.SetFocusedEffect(false);
    EXPECT_EQ(At(40, 40), BLUE);
    box_.SetBackground(&GreenWhen(STATE_FOCUSED));  // nor does a new background
    EXPECT_EQ(At(40, 40), BLUE);
}

TEST_F(DrawingTest, OnlyBackgroundOfOtherSizeRequestsLayout) {
    box_.SetBackground(&Solid(GREEN));  // like the red one, has no size of its own
    EXPECT_FALSE(box_.NeedLayout());
    EXPECT_EQ(At(30, 30), GREEN);
    box_.SetBackground(nullptr);
    EXPECT_TRUE(box_.NeedLayout());
    EXPECT_EQ(At(30, 30), WHITE);

    box_.SetBackground(&background_);
    DrawRequestedFrames();
    ShapeElement& sized = Solid(BLUE);
    sized.SetShapeSize(5, 5);
    box_.SetBackground(&sized);
    EXPECT_TRUE(box_.NeedLayout());
}

TEST_F(DrawingTest, OnlyShownElementRequestsRedraw) {
    ShapeElement& shown = Solid(BLUE);
    box_.SetBackground(&shown);
    DrawRequestedFrames();

    box_.RefreshElement(&background_);
    EXPECT_FALSE(box_.IsRedrawRequested());
    box_.RefreshElement(&shown);
    EXPECT_TRUE(box_.IsRedrawRequested());
}

TEST_F(DrawingTest, SharedInlaidBackgroundPadsEachComponentByItsSize) {
    InlaidElement inlaid(&Solid(GREEN));
    inlaid.SetInlay(0.1f, 0.1f, 0.1f, 0.1f);
    UIComponent& other = Add(root_, {70, 70, 20, 20});
    // Each component gets a padding of a tenth of its own size.
    box_.SetBackground(&inlaid);
    other.SetBackground(&inlaid);
    const auto paddings = [&] {
        DrawRequestedFrames();
        return std::array{box_.GetContentLeft(), other.GetContentLeft()};
    };
    EXPECT_EQ(paddings(), (std::array{4, 2}));
    box_.SetWidth(60);
    EXPECT_EQ(paddings(), (std::array{6, 2}));
    // Both components compute their paddings again, although the element now has the size of only
    // one of them.
    inlaid.Invalidate();
    EXPECT_EQ(paddings(), (std::array{6, 2}));
}

TEST_F(DrawingTest, BackgroundAndComponentAreDestroyedInAnyOrder) {
    auto shape = std::make_unique<ShapeElement>();
    auto other = std::make_unique<UIComponent>();
    other->SetBackground(shape.get());
    box_.SetBackground(shape.get());
    DrawRequestedFrames();
    other.reset();
    shape->SetPadding(3, 0, 0, 0);
    shape->Invalidate();
    EXPECT_EQ(box_.GetContentLeft(), 3);
    shape.reset();
    box_.Invalidate();
    EXPECT_EQ(box_.GetBackground(), nullptr);
    EXPECT_EQ(At(30, 30), WHITE);
}

TEST_F(DrawingTest, NextElementIsNotifiedAfterListenerReleasesComponent) {
    // Two layers of a component show elements. When the component changes, the listener of the
    // first element releases it. The second element still has to be notified.
    const std::function<void(UIComponent&)> changes[] = {
        [](UIComponent& box) { box.SetSelected(true); },
        [](UIComponent& box) { box.SetLayoutDirection(LAYOUT_DIRECTION_RTL); },
    };
    for (const auto& change : changes) {
        auto box = MakeHostOwned<UIComponent>();
        UIComponent& component = *box;
        bool isNotified = false;
        ShapeElement selected;
        StateElement elements[2];
        UIElementLayer layers[2];
        Place(root_, *box, {0, 0, 20, 20});
        for (int i = 0; i < 2; ++i) {
            elements[i].AddState({STATE_SELECTED, 0}, &selected);
            layers[i].SetElement(&elements[i], 0, LAYOUT_DIRECTION_LTR);
            layers[i].deletedWithParent = false;  // the layer is on the stack
            box->AddLayer(layers[i]);
        }
        Draw();
        const auto release = [&](auto...) { return box.reset(), false; };
        const auto note = [&](auto...) { return isNotified = true, false; };
        elements[0].SetInvalidateCallback(release);
        elements[1].SetInvalidateCallback(note);
        elements[0].SetLayoutDirectionCallback(release);
        elements[1].SetLayoutDirectionCallback(note);
        change(component);
        EXPECT_EQ(box, nullptr);
        EXPECT_TRUE(isNotified);
        RunTasks();  // destroys the released component
    }
}

// Transforms. -------------------------------------------------------------------------------------

TEST_F(DrawingTest, BoxRotatesAboutItsCenter) {
    // The box of 40 x 10 pixels stands upright now, around its centre at (40, 25).
    box_.SetHeight(10);
    box_.SetRotation(90);
    box_.SetRotation(NAN);  // is ignored
    EXPECT_EQ((std::array{At(40, 7), At(40, 43), At(25, 25)}), (std::array{RED, RED, WHITE}));
    box_.SetRotation(0);
    EXPECT_EQ((std::array{At(40, 7), At(25, 25)}), (std::array{WHITE, RED}));
}

TEST_F(DrawingTest, ScaleKeepsPivotInPlace) {
    // Scaled from the middle of the left edge, the box covers x = 20 to 80 and y = 10 to 50.
    box_.SetPivotX(0);
    box_.SetHeight(20);
    box_.SetScaleX(1.5f);
    box_.SetScaleY(2);
    EXPECT_EQ((std::array{At(19, 30), At(20, 10), At(79, 49), At(80, 30)}),
              (std::array{WHITE, RED, RED, WHITE}));
    SkMatrix matrix;
    box_.GetMatrix(matrix);
    EXPECT_EQ(matrix.mapXY(40, 20), SkPoint::Make(80, 50));  // the lower right corner
    EXPECT_TRUE(root_.HasIdentityMatrix() && !box_.HasIdentityMatrix());

    // Scaled from the right edge, the box covers x = 0 to 60.
    box_.SetPivotX(40);
    EXPECT_EQ((std::array{At(1, 30), At(59, 30), At(61, 30)}), (std::array{RED, RED, WHITE}));
}

TEST_F(DrawingTest, OptionalScaleIsFurtherFactor) {
    // Around its centre, (40, 30), the box covers x = 25 to 55: 40 * 1.5 * 0.5 pixels.
    box_.SetHeight(20);
    box_.SetScaleX(1.5f);
    box_.SetScaleY(2);
    box_.SetPivotX(0);
    box_.ResetPivot();
    box_.SetOptionalScale(0.5f, 0.5f);
    EXPECT_EQ((std::array{At(24, 30), At(25, 20), At(54, 39), At(55, 30)}),
              (std::array{WHITE, RED, RED, WHITE}));
    EXPECT_EQ(box_.GetScaleX(), 1.5f);
}

TEST_F(DrawingTest, AlphaIsClamped) {
    box_.SetAlpha(0.5f);
    EXPECT_NEAR(SkColorGetG(At(30, 30)), 128, 1);
    box_.SetAlpha(-2);
    EXPECT_EQ(At(30, 30), WHITE);
    box_.SetAlpha(1.5f);
    EXPECT_EQ(At(30, 30), RED);
    EXPECT_EQ(box_.GetAlpha(), 1);
}

// Clips and shadows. ------------------------------------------------------------------------------

TEST_F(DrawingTest, OutlineClipsAllLayersButNoSibling) {
    Paint(Add(root_, {0, 0, 10, 10}), GREEN);
    box_.SetForeground(&Solid(BLUE));
    SetFrameAsOutline(box_);
    // Neither a negative radius nor too few radii turn the clip on.
    box_.GetRelief().SetCornerRadius(-1);
    box_.GetRelief().SetCornerRadii(box_.GetRelief().GetCornerRadii(), 4);
    EXPECT_FALSE(box_.GetRelief().GetClipToOutLine());

    box_.GetRelief().SetCornerRadius(15);
    EXPECT_EQ((std::array{At(21, 21), At(58, 58), At(40, 40), At(5, 5)}),
              (std::array{WHITE, WHITE, BLUE, GREEN}));
    box_.SetWidth(70);
    EXPECT_EQ((std::array{At(58, 58), At(88, 58)}), (std::array{BLUE, WHITE}));
    box_.GetRelief().SetClipToOutLine(false);
    EXPECT_EQ(At(88, 58), BLUE);
}

TEST_F(DrawingTest, OutlineMayComeFromElement) {
    const auto contour = std::make_shared<ShapeElement>();
    contour->SetBounds({0, 0, 40, 40});
    box_.GetRelief().SetOnContourRefreshCallBack([contour](UIComponent* self) {
        self->GetRelief().UpdateOutLineFromElement(contour.get());
    });
    box_.GetRelief().SetClipToOutLine(true);
    EXPECT_EQ(At(21, 21), RED);
    contour->SetCornerRadius(15);
    box_.GetRelief().InvalidateOutline();
    EXPECT_EQ((std::array{At(21, 21), At(40, 40)}), (std::array{WHITE, RED}));
}

TEST_F(DrawingTest, DefaultContourSetsAlphaOfOutline) {
    // 0 is transparent, and 4 opaque. 5 and -1 are unknown types, which change nothing.
    for (const auto& [type, alpha] : {std::pair(0, 0), {5, 0}, {-1, 0}, {4, 255}}) {
        box_.GetRelief().SetDefaultContour(type);
        EXPECT_EQ(box_.GetRelief().GetOutLine().GetAlpha(), alpha) << type;
    }
}

TEST_F(DrawingTest, ClipSetOutsideSceneWorksInScene) {
    root_.RemoveComponent(&box_);
    SetFrameAsOutline(box_);
    box_.GetRelief().SetCornerRadius(15);
    root_.AddComponent(&box_);
    EXPECT_EQ((std::array{At(21, 21), At(40, 40)}), (std::array{WHITE, RED}));

    root_.RemoveComponent(&box_);
    box_.GetRelief().SetClipToOutLine(false);
    root_.AddComponent(&box_);
    EXPECT_EQ(At(21, 21), RED);
}

TEST_F(DrawingTest, ContentIsDrawnOutsideFrameWithoutClip) {
    UIColorLayer content;
    content.SetBackgroundColor(Rgb(BLUE));
    content.SetRect({0, 0, 70, 10});
    box_.SetPadding(0, 0, 5, 0);  // the content ends at x = 55
    box_.AddLayer(content);
    EXPECT_EQ((std::array{At(54, 25), At(55, 25), At(70, 25)}), (std::array{BLUE, RED, WHITE}));
    box_.SetClipEnabled(false);
    EXPECT_EQ(At(70, 25), BLUE);
    box_.RemoveLayer(content);
    box_.Invalidate();
    EXPECT_EQ((std::array{At(54, 25), At(70, 25)}), (std::array{RED, WHITE}));
}

TEST_F(DrawingTest, ShadowFollowsSizeOfComponent) {
    SetFrameAsOutline(box_);
    box_.GetRelief().SetShadowColor(Rgb(BLACK));
    // The pixel at y = 61 is just below the box, and that at y = 81 once the box is 60 high.
    EXPECT_EQ(At(40, 61), WHITE);
    box_.GetRelief().SetAltitude(8);
    EXPECT_NE(At(40, 61), WHITE);
    EXPECT_EQ((std::array{At(40, 40), At(40, 81)}), (std::array{RED, WHITE}));
    box_.SetHeight(60);
    EXPECT_NE(At(40, 81), WHITE);
    box_.SetHeight(20);
    EXPECT_EQ(At(40, 81), WHITE);
}

TEST_F(DrawingTest, HigherSiblingIsDrawnOnTop) {
    Paint(Add(root_, {30, 30, 40, 40}), GREEN);
    EXPECT_EQ(At(40, 40), GREEN);
    box_.GetRelief().SetTranslationZ(1);
    EXPECT_EQ(At(40, 40), RED);
    box_.GetRelief().SetTranslationZ(0);
    EXPECT_EQ(At(40, 40), GREEN);
}

/// Tests of the elevation of a shadow and of its two alphas, in 255ths.
class ShadowTest : public DrawingTest {
protected:
    static constexpr int DEFAULT_AMBIENT_ALPHA = 10;
    static constexpr int DEFAULT_SPOT_ALPHA = 49;

    /// Returns the elevation, the ambient alpha and the spot alpha.
    std::array<int, 3> Values() {
        return {Shadow().elevation, Shadow().ambientAlpha, Shadow().spotAlpha};
    }
};

TEST_F(ShadowTest, AlphasOfEffectLastUntilNextUpdate) {
    box_.SetScaleY(3);
    box_.GetRelief().SetShadowEffectParams(/*elevation=*/4, /*ambientAlpha=*/0.2f,
                                           /*spotAlpha=*/0.5f, /*offsetY=*/2);
    // The next two calls are refused: an alpha is above 1, and an elevation is negative.
    box_.GetRelief().SetShadowEffectParams(9, 1.01f, 0.5f, 2);
    box_.GetRelief().SetShadowEffectParams(-1, 0.5f, 0.5f, 2);
    EXPECT_EQ(Values(), (std::array{4, 51, 127}));  // 0.2 and 0.5 in 255ths
    EXPECT_EQ(Shadow().trailingValue, 2 * 3);       // the offset, multiplied by the scale
    EXPECT_EQ(Shadow().spotColor, 0x31808080u);     // the default colour

    box_.GetRelief().UpdateShadow();
    EXPECT_EQ(Values(), (std::array{4, DEFAULT_AMBIENT_ALPHA, DEFAULT_SPOT_ALPHA}));
}

TEST_F(ShadowTest, AlphasOfStyleLastUntilStyleIsDestroyed) {
    auto style = std::make_unique<ShadowElement>(new ShadowElement::ShadowStyleParams{
        .elevation = 7, .ambientAlpha = 1, .spotAlpha = 0, .translationY = 0});
    box_.GetRelief().SetShadowStyle(style.get());
    box_.GetRelief().SetShadowStyle(&background_);  // is ignored, as it is no shadow
    EXPECT_EQ(Values(), (std::array{7, 255, 0}));

    style.reset();
    box_.GetRelief().UpdateShadow();
    EXPECT_EQ(Values(), (std::array{7, DEFAULT_AMBIENT_ALPHA, DEFAULT_SPOT_ALPHA}));
}

// Fade edges. -------------------------------------------------------------------------------------

TEST_F(DrawingTest, EdgesFadeWhereMoreContentCanBeScrolledIn) {
    struct Tall : UIComponent {
        int GetScrollContentHeight() const override { return 200; }
    };
    Tall& view = Add<Tall>(root_, {70, 0, 30, 100});
    Paint(view, RED);
    view.SetFadeEffectColor(Rgb(BLUE));
    view.SetBoundaryFadeEffectEnabled(true);
    view.SetFadeEffectBoundaryWidth(30);
    // How far each edge fades: as far as more content can be scrolled in, but at most 30.
    const struct {
        int scrollY;
        int top;
        int bottom;
    } steps[] = {{0, 0, 30}, {10, 10, 30}, {40, 30, 30}, {85, 30, 15}, {120, 30, 0}, {-5, 0, 30}};
    for (const auto& [scrollY, top, bottom] : steps) {
        SCOPED_TRACE(scrollY);
        view.ScrollTo(0, scrollY);
        EXPECT_EQ(At(85, top), RED);
        EXPECT_EQ(At(85, 99 - bottom), RED);
        EXPECT_EQ(SkColorGetB(At(85, 0)) > 200, top > 0);
        EXPECT_EQ(SkColorGetB(At(85, 99)) > 200, bottom > 0);
        EXPECT_EQ(view.GetFadeEffectStrength(), (std::array{0.f, top / 30.f, 0.f, bottom / 30.f}));
    }
    view.SetBoundaryFadeEffectEnabled(false);
    EXPECT_EQ(At(85, 99), RED);
}

// The corner mark. --------------------------------------------------------------------------------

class CornerMarkTest : public DrawingTest {
protected:
    std::unique_ptr<UICornerMark> MakeMark(SkColor color) {
        auto mark = std::make_unique<UICornerMark>();
        mark->SetWidth(16);
        mark->SetHeight(20);
        mark->SetElement(&Solid(color));
        return mark;
    }

    std::unique_ptr<UICornerMark> mark_ = MakeMark(GREEN);
};

TEST_F(CornerMarkTest, LiesAtStartOfComponent) {
    box_.SetCornerMark(mark_.get());
    // The mark is 16 x 20 pixels, and begins at (20, 20).
    EXPECT_EQ((std::array{At(35, 39), At(36, 39), At(35, 40)}), (std::array{GREEN, RED, RED}));
    // From right to left, the mark ends at the right edge of the box: at x = 60, and later at 80.
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ((std::array{At(25, 25), At(43, 25), At(44, 25)}), (std::array{RED, RED, GREEN}));
    box_.SetWidth(60);
    EXPECT_EQ((std::array{At(63, 25), At(64, 25)}), (std::array{RED, GREEN}));
}

TEST_F(CornerMarkTest, FollowsNewSizeAndStateOfComponent) {
    box_.SetCornerMark(mark_.get());
    EXPECT_EQ(At(49, 25), RED);
    mark_->SetElement(&GreenWhen(STATE_SELECTED));
    mark_->SetWidth(30);  // from x = 20 to 50
    EXPECT_EQ(At(49, 25), BLUE);
    box_.SetSelected(true);
    EXPECT_EQ(At(49, 25), GREEN);
    box_.EnableCornerMark(false);
    EXPECT_EQ(At(49, 25), RED);
}

TEST_F(CornerMarkTest, TextIsCentered) {
    box_.SetCornerMark(mark_.get());
    mark_->SetWidth(40);
    mark_->SetHeight(40);
    mark_->SetTextColor(Rgb(BLACK));
    mark_->SetText(u"\u2588");  // a full block
    // The text lies around (40, 40). Only the larger text reaches up to y = 26.
    EXPECT_EQ((std::array{At(40, 40), At(30, 40), At(40, 26)}), (std::array{BLACK, GREEN, GREEN}));
    mark_->SetTextSize(32);
    EXPECT_EQ(At(40, 26), BLACK);

    // Setting the present values again requests no frame.
    mark_->SetText(u"\u2588");
    mark_->SetTextSize(32);
    mark_->SetWidth(40);
    EXPECT_FALSE(box_.IsRedrawRequested());
}

TEST_F(CornerMarkTest, NullRemovesMarkSoThatAnotherCanBeSet) {
    const auto second = MakeMark(BLUE);
    box_.SetCornerMark(mark_.get());
    EXPECT_NE(CaptureLog([&] { box_.SetCornerMark(second.get()); }).find("only once"),
              std::string::npos);
    box_.SetCornerMark(nullptr);
    EXPECT_EQ(At(25, 25), RED);

    for (UICornerMark* mark : {mark_.get(), second.get(), mark_.get()}) {
        box_.SetCornerMark(mark);
        EXPECT_EQ(At(25, 25), mark == mark_.get() ? GREEN : BLUE);
        box_.SetCornerMark(nullptr);
    }
}

TEST_F(CornerMarkTest, MayMoveToAnotherComponentAndOutlivesThat) {
    auto other = std::make_unique<UIComponent>();
    Place(root_, *other, {70, 70, 30, 30});
    box_.SetCornerMark(mark_.get());
    DrawRequestedFrames();
    other->SetCornerMark(mark_.get());
    EXPECT_EQ((std::array{At(25, 25), At(75, 75)}), (std::array{RED, GREEN}));
    EXPECT_EQ(box_.GetCornerMark(), nullptr);

    other.reset();
    // A mark can be changed while no component has it.
    mark_->SetText(u"7");
    mark_->SetWidth(30);
    box_.SetCornerMark(mark_.get());
    EXPECT_EQ((std::array{At(49, 21), At(75, 75)}), (std::array{GREEN, WHITE}));
}

TEST_F(CornerMarkTest, MarkAndElementMayBeDestroyedFirst) {
    // The element is destroyed before a component gets the mark.
    auto shape = std::make_unique<ShapeElement>();
    mark_->SetElement(shape.get());
    shape.reset();
    box_.SetCornerMark(mark_.get());
    EXPECT_EQ(At(25, 25), RED);

    // A component goes on showing a destroyed mark until it gets another, or null.
    mark_->SetElement(&Solid(GREEN));
    mark_.reset();
    box_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(At(55, 25), GREEN);
    mark_ = MakeMark(BLUE);
    box_.SetCornerMark(mark_.get());
    EXPECT_EQ(At(55, 25), BLUE);
    mark_.reset();
    box_.SetCornerMark(nullptr);
    EXPECT_EQ(At(55, 25), RED);
}

}  // namespace
}  // namespace KIVO::QOR
