// The layers of this folder in a black window of 100 x 100 pixels.
#include <algorithm>
#include <functional>

#include "gtest/gtest.h"
#include "qor/element/ui_outline.h"
#include "qor/layer/ui_clip_begin_layer.h"
#include "qor/layer/ui_draw_cmd_list_layer.h"
#include "qor/layer/ui_fade_layer.h"
#include "qor/layer/ui_image_layer.h"
#include "qor/layer/ui_restore_layer.h"
#include "qor/layer/ui_shadow_layer.h"
#include "qor/layer/ui_transparent_layer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/element_fixture.h"

namespace KIVO::QOR {
namespace {

using ShadowInfo = PlatformCanvas::ShadowInfo;

class LayerTest : public ElementFixture {
protected:
    /// Checks that the properties which `set` gives to a layer reach the frame, whenever it is
    /// called: before the layer joins the scene, after the layer was drawn, and before the layer
    /// leaves the scene and comes back. In all three cases, the frame must be the same and have the
    /// given pixels.
    template <typename Layer>
    void ExpectWheneverSet(const std::function<void(Layer&)>& set,
                           std::initializer_list<Pixel> pixels, int tolerance = 0) {
        std::vector<uint32_t> first;
        for (const std::string when : {"before", "after", "back"}) {
            Layer layer;
            layer.SetRect(WHOLE);
            if (when == "before") {
                set(layer);
            }
            AddOnTop(layer, layer.GetRect());
            // A clip is visible only in a layer after it.
            UIColorLayer clipped;
            UIRestoreLayer restore;
            if (layer.GetOpenedClips() != 0) {
                AddOnTop(clipped);
                AddOnTop(restore);
            }
            Draw();
            if (when != "before") {
                set(layer);
                EXPECT_TRUE(IsFrameRequested()) << when;
            }
            if (when == "back") {
                layer.RemoveFromSceneGraph();
                Draw();
                layer.AddToScene();
            }
            EXPECT_TRUE(DrawsPixels(pixels, tolerance)) << when;
            if (first.empty()) {
                first = received.last.pixels;
            }
            EXPECT_TRUE(received.last.pixels == first) << when;
        }
    }

    static UIDrawCmdListLayer::DrawTask FillLeftHalf(SkColor color) {
        return [color](const UIComponent*, CanvasHolder* canvas) {
            Brush paint;
            paint.SetColor(color);
            canvas->DrawRect({0, 0, 50, 100}, paint);
        };
    }

    static void Record(UIDrawCmdListLayer& layer, CanvasHolder* holder, SkColor color) {
        layer.SetDrawEnable(true);
        layer.SetDrawTask(FillLeftHalf(color));
        layer.SetCanvasHolder(holder);
        layer.RefreshDrawCmdList(/*component=*/nullptr);
        layer.Invalidate();
    }

    /// Returns the shadow of something at this elevation.
    static ShadowInfo Elevated(int elevation) {
        return {.elevation = elevation,
                .translationZ = 0,
                .ambientAlpha = 255,
                .spotAlpha = 255,
                .spotColor = 0};
    }

    static ShadowInfo Translated(int translationZ) {
        ShadowInfo shadow = Elevated(0);
        shadow.translationZ = translationZ;
        return shadow;
    }

    UIOutLine outline_;
};

// The properties of each kind of layer. -----------------------------------------------------------

TEST_F(LayerTest, ColorLayerFillsItsArea) {
    ExpectWheneverSet<UIColorLayer>([](auto& layer) { layer.SetBackgroundColor(Rgb(GREEN)); },
                                    {{0, 0, GREEN}, {99, 99, GREEN}});
}

TEST_F(LayerTest, FadeLayerCoversItsEdges) {
    ExpectWheneverSet<UIFadeLayer>(
        [](auto& layer) {
            layer.SetFadeEffectColor(Rgb(RED));
            layer.SetFadeEdges({40, 0, 0, 20});  // on the left and at the bottom
        },
        {{0, 40, RED}, {50, 0, BLACK}, {99, 40, BLACK}, {70, 99, RED}, {70, 79, BLACK}},
        /*tolerance=*/8);
}

TEST_F(LayerTest, TransparentLayerClearsItsArea) {
    ExpectWheneverSet<UITransparentLayer>([](auto& layer) { layer.SetWidth(30); },
                                          {{29, 50, SK_ColorTRANSPARENT}, {30, 50, BLACK}});
}

// The pixels inside a clip are white, the colour of the UIColorLayer that it clips.

TEST_F(LayerTest, ClipLayerIgnoresAnEmptyOutline) {
    outline_.SetRoundRect(10, 10, 90, 90, 20);
    ExpectWheneverSet<UIClipBeginLayer>(
        [&](auto& layer) {
            layer.SetClipBegin(outline_);
            layer.SetClipBegin(UIOutLine());
        },
        {{9, 50, BLACK}, {10, 50, WHITE}, {13, 13, BLACK}, {18, 18, WHITE}});
}

TEST_F(LayerTest, ClipLayerClipsToAnOval) {
    outline_.SetOval(0, 0, 100, 50);
    ExpectWheneverSet<UIClipBeginLayer>([&](auto& layer) { layer.SetClipBegin(outline_); },
                                        {{2, 25, WHITE}, {10, 5, BLACK}, {50, 51, BLACK}});
}

TEST_F(LayerTest, ShadowLayerDrawsTheShadowOfAnOutline) {
    ground_.SetBackgroundColor(Rgb(WHITE));
    outline_.SetRect(30, 30, 70, 70);
    ExpectWheneverSet<UIShadowLayer>(
        [&](auto& layer) { layer.SetProperties(outline_, Elevated(6)); },
        {{32, 50, BLACK}, {5, 5, WHITE}}, /*tolerance=*/40);
}

TEST_F(LayerTest, DrawCmdListLayerShowsItsRecording) {
    CanvasHolder holder;
    ExpectWheneverSet<UIDrawCmdListLayer>([&](auto& layer) { Record(layer, &holder, BLUE); },
                                          {{49, 50, BLUE}, {50, 50, BLACK}});
}

TEST_F(LayerTest, ElementStartsAtTheRightInRightToLeftLayout) {
    const auto shape = Solid(RED);
    shape->SetShapeSize(10, 40);
    ExpectWheneverSet<UIElementLayer>(
        [&](auto& layer) {
            layer.SetElement(shape.get(), /*state=*/0, RTL);
            layer.SetScaleMode(ScaleModeCalculater::FIT_START);
            layer.SetLayoutRtlFlag(true);
        },
        // The shape is enlarged to 25 x 100.
        {{74, 50, BLACK}, {75, 0, RED}, {99, 99, RED}});
}

TEST_F(LayerTest, ImageStartsAtTheRightInRightToLeftLayout) {
    PlatformBitmap bitmap(Quarters(50).Get());
    ExpectWheneverSet<UIImageLayer>(
        [&](auto& layer) {
            layer.SetHeight(50);
            layer.SetImage(&bitmap);
            layer.SetScaleMode(ScaleModeCalculater::FIT_START);
            layer.SetLayoutRtlFlag(true);
            layer.SetCornerRadius(10);
        },
        // The picture of 50 x 50 is on the right. Its corners are cut off.
        {{49, 10, BLACK}, {50, 10, RED}, {50, 0, BLACK}, {99, 30, WHITE}});
}

// Element layers. ---------------------------------------------------------------------------------

TEST_F(LayerTest, InvalidatedElementRepaintsOnlyItsLayers) {
    const auto shared = Solid(RED);
    const auto other = Solid(GREEN);
    UIElementLayer layers[3];
    for (int i = 0; i < 3; ++i) {
        AddOnTop(layers[i], {20 * i, 0, 10, 10});
        layers[i].SetElement(i < 2 ? shared.get() : other.get(), /*state=*/0, LTR);
    }
    Draw();

    shared->SetColor(Rgb(BLUE));
    EXPECT_TRUE(IsFrameRequested());
    EXPECT_EQ(Draw(), RectT<int>(0, 0, 30, 10));  // around the first two layers
    EXPECT_TRUE(DrawsPixels({{5, 5, BLUE}, {25, 5, BLUE}, {45, 5, GREEN}}));

    layers[0].SetElement(other.get(), /*state=*/0, LTR);
    Draw();
    shared->Invalidate();
    EXPECT_EQ(Draw(), RectT<int>(20, 0, 10, 10));  // only layers[1] still shows it
}

TEST_F(LayerTest, ElementThatIsShownAlreadyIsNotSetAgain) {
    const auto shape = Solid(RED);
    UIElementLayer layer;
    AddOnTop(layer);
    layer.SetElement(shape.get(), /*state=*/0, LTR);
    Draw();
    layer.SetElement(shape.get(), /*state=*/0, RTL);  // the new direction is ignored too
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(LayerTest, ElementAndLayerMayBeDestroyedInEitherOrder) {
    auto first = Solid(RED);
    auto second = Solid(GREEN);
    Show(*first);
    Show(*second);
    first.reset();
    EXPECT_TRUE(DrawsPixels({{50, 50, GREEN}}));

    // This layer is destroyed at once, before its element.
    std::make_unique<UIElementLayer>()->SetElement(second.get(), /*state=*/0, LTR);
    second->Invalidate();
    second.reset();
    EXPECT_EQ(layer_.GetElement(), nullptr);
    EXPECT_TRUE(DrawsPixels({{50, 50, BLACK}}));
}

// Recordings. -------------------------------------------------------------------------------------

TEST_F(LayerTest, DrawCmdListLayerIsHiddenUntilItIsEnabled) {
    EXPECT_FALSE(UIDrawCmdListLayer().GetDrawEnable());
}

TEST_F(LayerTest, NewRecordingReplacesTheOldRecording) {
    CanvasHolder holder;
    UIDrawCmdListLayer layer;
    AddOnTop(layer);
    Record(layer, &holder, RED);
    Draw();
    constexpr SkColor TRANSLUCENT_BLUE = 0x800000FF;
    Record(layer, &holder, TRANSLUCENT_BLUE);
    EXPECT_TRUE(
        DrawsPixels({{20, 50, 0xFF000080}}, /*tolerance=*/1));  // black below the blue, not red
}

TEST_F(LayerTest, RecordingDisappearsWithoutCanvasHolder) {
    CanvasHolder holder;
    UIDrawCmdListLayer layer;
    AddOnTop(layer);
    Record(layer, &holder, RED);
    EXPECT_TRUE(DrawsPixels({{20, 50, RED}}));
    Record(layer, /*holder=*/nullptr, RED);
    EXPECT_TRUE(DrawsPixels({{20, 50, BLACK}}));
}

TEST_F(LayerTest, CanvasHolderAndLayerMayBeDestroyedInEitherOrder) {
    auto holder = std::make_unique<CanvasHolder>();
    UIDrawCmdListLayer staying;
    auto leaving = std::make_unique<UIDrawCmdListLayer>();
    AddOnTop(staying);
    Record(staying, holder.get(), RED);
    // Both layers record with the same holder. The second is destroyed while it records, which must
    // not harm the first.
    leaving->SetCanvasHolder(holder.get());
    leaving->SetDrawTask([&](const UIComponent*, CanvasHolder* canvas) {
        leaving.reset();
        EXPECT_EQ(canvas->GetDrawCmdList(), nullptr);
        canvas->DrawColor(GREEN, SkBlendMode::kSrc);  // has no list to go to
    });
    leaving->RefreshDrawCmdList(/*component=*/nullptr);
    Record(staying, holder.get(), BLUE);
    EXPECT_TRUE(DrawsPixels({{20, 50, BLUE}}));

    holder.reset();
    EXPECT_EQ(staying.GetDrawCmdListOfCanvasHolder(), nullptr);
    staying.RefreshDrawCmdList(/*component=*/nullptr);
    staying.Invalidate();
    EXPECT_TRUE(DrawsPixels({{20, 50, BLACK}}));
}

TEST_F(LayerTest, DrawTaskBeginsWithoutTheMatrixAndClipOfTheLastOne) {
    CanvasHolder holder;
    UIDrawCmdListLayer layer;
    layer.SetCanvasHolder(&holder);
    layer.SetDrawTask([](const UIComponent*, CanvasHolder* canvas) {
        EXPECT_FALSE(canvas->QuickReject(20, 20, 30, 30));
        EXPECT_EQ(canvas->GetSaveCount(), 0);
        canvas->Save();
        canvas->Translate(-100, 0);
        canvas->ClipRect({0, 0, 10, 10}, PlatformCanvas::ClipOp::INTERSECT);
    });
    layer.RefreshDrawCmdList(/*component=*/nullptr);
    layer.RefreshDrawCmdList(/*component=*/nullptr);
}

// Shadows. ----------------------------------------------------------------------------------------

TEST_F(LayerTest, DirtyRectCoversTheWholeShadow) {
    UIShadowLayer layer;
    AddOnTop(layer);
    // Returns the area of a shadow that is enlarged by `percent`, and one pixel more on each side.
    // The light is at (540, 0), and has a radius of 800.
    const auto getShadowArea = [&](int percent) {
        const int left = layer.GetX() * (100 + percent) - (540 + 800) * percent;
        const int top = layer.GetY() * (100 + percent) - 800 * percent;
        const int size = 100 * (100 + percent) + 2 * 800 * percent;
        return RectT<int>(left / 100 - 1, top / 100 - 1, size / 100 + 2, size / 100 + 2);
    };
    layer.SetProperties(outline_, {});  // an empty outline: the layer's rectangle
    root_.Update();
    EXPECT_EQ(layer.GetDirtyRect(), getShadowArea(95));

    layer.SetPosition(10, 20);
    layer.SetProperties(outline_, {.elevation = -200, .translationZ = 400});
    root_.Update();
    EXPECT_EQ(layer.GetDirtyRect(), getShadowArea(50));
}

TEST_F(LayerTest, DirtyRectWithoutAShadowIsTheLayer) {
    UIShadowLayer layer;
    AddOnTop(layer, {1, 2, 3, 4});
    root_.Update();
    const auto log = [&] {
        return CaptureLog([&] { EXPECT_EQ(layer.GetDirtyRect(), RectT<int>(1, 2, 3, 4)); });
    };
    EXPECT_TRUE(log().ends_with("UIShadowLayer::GetDirtyRect path is empty\n"));

    layer.SetProperties(outline_, Elevated(0));
    EXPECT_TRUE(log().ends_with("UIShadowLayer::GetDirtyRect translationZ is zero!\n"));
}

TEST_F(LayerTest, ShadowIsRepaintedCompletely) {
    ground_.SetBackgroundColor(Rgb(WHITE));
    outline_.SetRect(0, 0, 12, 12);
    for (const ShadowInfo& shadow : {Elevated(6), Translated(6)}) {
        for (const float scale : {1.0f, 0.5f, 2.0f}) {
            ScaleRenderBuffer::GetInstance().scaleX = scale;
            ScaleRenderBuffer::GetInstance().scaleY = scale;
            root_.SetChildrenDirty();
            Draw();
            const std::vector<uint32_t> withoutShadow = received.last.pixels;

            UIShadowLayer layer;
            AddOnTop(layer, {30, 20, 12, 12});
            layer.SetProperties(outline_, shadow);
            EXPECT_EQ(CaptureLog([&] { Draw(); }), "");
            const std::vector<uint32_t> repainted = received.last.pixels;
            EXPECT_LT(layer.GetDirtyRect().width, 60);  // so only a part was repainted
            // Drawing the whole window again must give the same picture.
            root_.SetChildrenDirty();
            Draw();
            EXPECT_TRUE(received.last.pixels != withoutShadow) << scale;
            EXPECT_TRUE(received.last.pixels == repainted) << scale;

            layer.RemoveFromSceneGraph();
            Draw();
            EXPECT_TRUE(received.last.pixels == withoutShadow) << scale;
        }
    }
}

struct LargeWindowTest : WindowFixture {
    LargeWindowTest() : WindowFixture(2000, 1500) {}
};

TEST_F(LargeWindowTest, RemovedShadowLeavesNoTraces) {
    UIColorLayer ground;
    UIShadowLayer shadow;
    for (UILayer* layer : {static_cast<UILayer*>(&ground), static_cast<UILayer*>(&shadow)}) {
        layer->SetRect(root_.GetRect());
        root_.AddChild(*layer);
        layer->AddToScene();
    }
    shadow.SetRect({860, 100, 100, 400});
    shadow.SetProperties(UIOutLine(), {.elevation = 0, .translationZ = 400, .spotAlpha = 255});
    Draw();
    EXPECT_NE(received.At(1800, 400), SK_ColorWHITE);  // far outside the layer

    shadow.RemoveFromSceneGraph();
    Draw();
    EXPECT_EQ(std::ranges::count(received.last.pixels, SK_ColorWHITE), 2000 * 1500);
}

}  // namespace
}  // namespace KIVO::QOR
