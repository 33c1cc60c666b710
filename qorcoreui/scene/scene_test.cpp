#include <array>
#include <cctype>
#include <random>
#include <thread>
#include <tuple>

#include "gmock/gmock.h"
#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkMaskFilter.h"
#include "include/core/SkPathEffect.h"
#include "include/core/SkPictureRecorder.h"
#include "include/effects/SkDiscretePathEffect.h"
#include "include/effects/SkImageFilters.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui/scene/scene_manager.h"
#include "qorcoreui/task/render_task_draw_cmd_list_layer.h"
#include "qorcoreui/task/render_task_element_layer.h"
#include "qorcoreui/task/render_task_fade_layer.h"
#include "qorcoreui/task/render_task_image_layer.h"
#include "qorcoreui/task/render_task_text_layer.h"
#include "qorcoreui/task/render_task_transparent_layer.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"
#include "testing/raster.h"
#include "testing/task_layer.h"
#include "testing/window_fixture.h"

namespace KIVO::QOR {
namespace {

using Colors::RgbColor;
using Colors::RgbPalette;
using Testing::Add;
using Testing::ClipBeginLayer;
using Testing::ClipRecordingLayer;
using Testing::ColorLayer;
using Testing::GetLargestDifference;
using ::testing::HasSubstr;
using Testing::RecordRect;
using Testing::RestoreLayer;
using Testing::ShadowLayer;
using Testing::TaskLayer;

const RgbColor HALF_RED(255, 0, 0, 128);
/// Fills a layer of 20 by 20 pixels.
const auto CIRCLE = std::make_shared<CircleBoundary>(/*cx=*/10.0f, /*cy=*/10.0f, /*radius=*/10.0f);

/// A window of SIZE x SIZE pixels, which shows the layers below `root_`. WHOLE is the rectangle of
/// the window. Each frame ends up in `received`.
///
/// The tests change layers with these functions:
/// - SetDrawEnable and SetRenderFlag hide or show a layer and all layers below it.
/// - Invalidate has the area of a layer repainted. SetChildrenDirty does this also for all layers
///   below it.
/// - SetRenderDirty has the task of a layer recorded again, once the layer is repainted.
using SceneTest = WindowFixture;

/// A white window with a red layer, and a blue one that covers its lower right quarter. The first
/// frame is drawn. Draw returns the changed area that the host gets with a frame.
class ChangedAreaTest : public SceneTest {
protected:
    ChangedAreaTest() { EXPECT_EQ(Draw(), WHOLE); }

    ColorLayer& background_ = Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    ColorLayer& red_ = Add<ColorLayer>(root_, RectT<int>{10, 10, 20, 20}, RgbPalette::Red());
    ColorLayer& blue_ = Add<ColorLayer>(root_, RectT<int>{20, 20, 20, 20}, RgbPalette::Blue());
};

TEST_F(ChangedAreaTest, FirstFrameShowsAllLayers) {
    EXPECT_EQ(received.At(12, 12), SK_ColorRED);
    EXPECT_EQ(received.At(25, 25), SK_ColorBLUE);
}

TEST_F(ChangedAreaTest, CoversOldAndNewPlaceOfMovedLayer) {
    red_.SetPosition(15, 10);
    EXPECT_EQ(Draw(), RectT<int>(10, 10, 25, 20));
    EXPECT_EQ(received.At(12, 12), SK_ColorWHITE);
    EXPECT_EQ(received.At(32, 12), SK_ColorRED);
    EXPECT_EQ(received.At(25, 25), SK_ColorBLUE);
}

TEST_F(ChangedAreaTest, CoversHiddenOrShownLayer) {
    blue_.SetDrawEnable(false);
    EXPECT_EQ(Draw(), blue_.GetRect());
    EXPECT_EQ(received.At(25, 25), SK_ColorRED);
    EXPECT_EQ(received.At(38, 38), SK_ColorWHITE);

    blue_.SetDrawEnable(true);
    EXPECT_EQ(Draw(), blue_.GetRect());
    EXPECT_EQ(received.At(25, 25), SK_ColorBLUE);
}

TEST_F(ChangedAreaTest, CoversWholeReorderedGroup) {
    // Moves the blue layer below the red one.
    root_.DeleteChild(blue_);
    root_.InsertChild(blue_, /*index=*/1);
    root_.Invalidate();
    EXPECT_EQ(Draw(), WHOLE);
    EXPECT_EQ(received.At(25, 25), SK_ColorRED);
    EXPECT_EQ(received.At(38, 38), SK_ColorBLUE);
}

TEST_F(ChangedAreaTest, CoversRemovedLayerOnlyOnce) {
    blue_.RemoveFromSceneGraph();
    EXPECT_EQ(Draw(), RectT<int>(20, 20, 20, 20));
    EXPECT_EQ(received.At(38, 38), SK_ColorWHITE);

    EXPECT_EQ(Draw(), RectT<int>()) << "nothing has changed";
    EXPECT_FALSE(Tick()) << "no further frame is requested";
}

TEST_F(SceneTest, NewRootIsDrawnWithLayerTakenFromOldRoot) {
    UILayerGroup other;
    other.SetRect({10, 10, 90, 90});
    Add<ColorLayer>(other, RectT<int>{0, 0, 90, 90}, RgbPalette::White());
    other.AddToScene();
    Add<ColorLayer>(root_, WHOLE, RgbPalette::Black());
    ColorLayer& red = Add<ColorLayer>(root_, RectT<int>{50, 50, 10, 10}, RgbPalette::Red());
    Draw();

    root_.DeleteChild(red);
    other.AddChild(red);
    SetRoot(other);
    EXPECT_EQ(Draw(), WHOLE);
    EXPECT_EQ(received.At(20, 20), SK_ColorWHITE);
    // The new root lies at (10, 10), so the red layer has moved from (50, 50) to (60, 60).
    EXPECT_EQ(received.At(65, 65), SK_ColorRED);
    EXPECT_EQ(received.At(55, 55), SK_ColorWHITE);
}

TEST_F(SceneTest, SceneWithoutRootNeitherClearsNorDraws) {
    Add<ColorLayer>(root_, WHOLE, HALF_RED);
    Draw();
    const SkColor before = received.At(5, 5);
    manager_.SetRootLayer(nullptr);
    EXPECT_EQ(Draw(), WHOLE);
    EXPECT_EQ(received.At(5, 5), before) << "the old pixels stay, and nothing covers them";
}

TEST_F(SceneTest, NewTargetGetsWholeSceneWhenItHasASurface) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::Red());
    Draw();
    NativeWindowToJavaWin32 window(/*function=*/nullptr, SIZE, SIZE, SIZE, SIZE);
    RenderTarget target(reinterpret_cast<unsigned long>(&window));
    manager_.SetRenderTarget(&target);
    manager_.Sync();  // without a surface yet: the request to repaint must not get lost
    target.Init();
    manager_.Sync();
    EXPECT_EQ(target.GetDirty(), WHOLE);

    target.SaveFrameDirty();
    manager_.SetRenderTarget(&target);
    manager_.Sync();
    EXPECT_TRUE(target.GetDirty().IsEmpty()) << "the same target again";
}

// Every kind of task. ----------------------------------------------------------------------------

class GreenElement : public IElement {
public:
    struct Plugin : IElementRenderPlugin {
        void DrawElement(CanvasHolder& holder, const IElement*, int width, int height) override {
            QORPaint paint;
            paint.SetColor(SK_ColorGREEN);
            holder.DrawRect(RectT<int>(0, 0, width, height).ToRect(), paint);
        }
    };
    RectT<int> GetBounds() const override { return {}; }
    std::shared_ptr<IElementRenderPlugin> CreateElementRenderPlugin() override {
        return std::make_shared<Plugin>();
    }
    const IElement* GetCurrent() const override { return this; }
    void UpdateState(uint32_t) override {}
    bool SetLayoutDirection(int) override { return false; }
    int GetOptimalWidth() const override { return 1; }
    int GetOptimalHeight() const override { return 1; }
};

/// Returns a blue image of 10 by 10 pixels.
StrongPtr<Media::PixelMap> NewBlueMap() {
    StrongPtr<Media::PixelMap> map = Media::PixelMap::Create({10, 10, Media::PixelFormat::BGRA_8888,
                                                              Media::AlphaType::PREMULTIPLIED})
                                         .release();
    std::fill_n(reinterpret_cast<uint32_t*>(map->GetPixels()), 100, SK_ColorBLUE);
    return map;
}

/// One layer of each kind, side by side.
class LayersOfAllKinds : public UILayerGroup {
public:
    LayersOfAllKinds() {
        SetRect({0, 0, 100, 50});
        image_.SetPixelMap(map_.Get());
        Add<TaskLayer<RenderTaskImageLayer>>(*this, RectT<int>{0, 0, 10, 10},
                                             [this](auto& task) { task.SetImage(&image_); });

        Add<TaskLayer<RenderTaskElementLayer>>(
            *this, RectT<int>{10, 0, 10, 10}, [this](auto& task) {
                task.SetElement(&element_);
                task.SetRenderPlugin(element_.CreateElementRenderPlugin());
            });

        Add<TaskLayer<RenderTaskTextLayer>>(*this, RectT<int>{20, 0, 10, 10}, [](auto& task) {
            TextLine line;
            line.text = L"██";
            line.y = 12;
            TextInfo info;
            info.AddLine(line);
            QORPaint paint;
            paint.SetColor(SK_ColorMAGENTA);
            task.SetPaint(paint);
            task.SetTextInfo(info);
        });

        Add<TaskLayer<RenderTaskFadeLayer>>(*this, RectT<int>{30, 0, 10, 10}, [](auto& task) {
            task.SetColor(RgbPalette::Black());
            task.SetFadeEdges(/*left=*/10, /*top=*/0, /*right=*/0, /*bottom=*/0);
        });

        RecordRect(list_, {0, 0, 10, 10}, SK_ColorCYAN);
        Add<TaskLayer<RenderTaskDrawCmdListLayer>>(
            *this, RectT<int>{40, 0, 10, 10}, [this](auto& task) { task.SetDrawCmdList(&list_); });

        const RectT<int> clipped{50, 0, 20, 20};
        Add<ClipBeginLayer>(*this, clipped, CIRCLE);
        Add<ColorLayer>(*this, clipped, RgbPalette::Red());
        Add<RestoreLayer>(*this, clipped);
        Add<ColorLayer>(*this, RectT<int>{72, 0, 8, 10}, RgbPalette::Red());

        Add<TaskLayer<RenderTaskTransparentLayer>>(*this, RectT<int>{80, 0, 10, 10});
        Add<ShadowLayer>(*this, RectT<int>{20, 30, 10, 10});
    }

    /// Expects all layers in the frame, with the upper edge of the group at `top`.
    static void ExpectShown(const ReceivedFrames& received, int top, SkColor background) {
        const auto at = [&](int x, int y) { return received.At(x, top + y); };
        EXPECT_EQ(at(5, 5), SK_ColorBLUE) << "image";
        EXPECT_EQ(at(15, 5), SK_ColorGREEN) << "element";
        EXPECT_EQ(at(25, 5), SK_ColorMAGENTA) << "text";
        // The black of this layer fades out from left to right.
        EXPECT_LT(SkColorGetR(at(31, 5)), SkColorGetR(background) / 4) << "fade";
        EXPECT_GT(SkColorGetR(at(38, 5)), SkColorGetR(background) * 3 / 4) << "fade";
        EXPECT_EQ(at(45, 5), SK_ColorCYAN) << "recorded";
        EXPECT_EQ(at(51, 1), background) << "clipped";
        EXPECT_EQ(at(60, 10), SK_ColorRED) << "in the clip";
        EXPECT_EQ(at(75, 5), SK_ColorRED) << "after the clip";
        EXPECT_EQ(at(85, 5), SK_ColorTRANSPARENT) << "transparent";
        // This pixel lies below the layer that casts the shadow, which ends at y = 40.
        EXPECT_LT(SkColorGetR(at(25, 42)), SkColorGetR(background)) << "shadow";
    }

private:
    StrongPtr<Media::PixelMap> map_ = NewBlueMap();
    PlatformBitmap image_;
    GreenElement element_;
    DrawCmdList list_;
};

/// Layers of all kinds on a white background. The first frame is drawn.
class LayersOfAllKindsTest : public SceneTest {
protected:
    LayersOfAllKindsTest() {
        Draw();
        ExpectShown(/*top=*/0);
    }

    static void ExpectShown(int top, SkColor background = SK_ColorWHITE) {
        LayersOfAllKinds::ExpectShown(received, top, background);
    }
    static void ExpectOnlyBackground() {
        EXPECT_EQ(std::ranges::count(received.last.pixels, SK_ColorWHITE), SIZE * SIZE);
    }

    ColorLayer& background_ = Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    LayersOfAllKinds& group_ = Add<LayersOfAllKinds>(root_);
};

TEST_F(LayersOfAllKindsTest, AreDrawnOnChangedBackground) {
    background_.SetColor(RgbPalette::LightGray());
    Draw();
    ExpectShown(/*top=*/0, RgbPalette::LightGray().AsArgbInt());
}

TEST_F(LayersOfAllKindsTest, MoveWithTheirGroup) {
    group_.SetPosition(0, 40);
    EXPECT_EQ(Draw(), WHOLE);
    ExpectShown(/*top=*/40);
    EXPECT_EQ(received.At(85, 5), SK_ColorWHITE) << "the transparent layer was here";
}

TEST_F(LayersOfAllKindsTest, DisappearAndReturnWithTheirGroup) {
    group_.SetRenderFlag(false);
    Draw();
    ExpectOnlyBackground();
    group_.SetRenderFlag(true);
    Draw();
    ExpectShown(/*top=*/0);
}

TEST_F(LayersOfAllKindsTest, AreHiddenWhenTheirGroupMovesBelowBackground) {
    root_.DeleteChild(group_);
    root_.InsertChild(group_, /*index=*/0);
    root_.SetChildrenDirty();
    Draw();
    ExpectOnlyBackground();
}

TEST_F(LayersOfAllKindsTest, AreDrawnUnderNewRootUntilRemoved) {
    UILayerGroup other;
    other.SetRect(WHOLE);
    other.AddToScene();
    Add<ColorLayer>(other, WHOLE, RgbPalette::White());
    root_.DeleteChild(group_);
    other.AddChild(group_);
    SetRoot(other);
    Draw();
    ExpectShown(/*top=*/0);

    group_.RemoveFromSceneGraph();
    Draw();
    ExpectOnlyBackground();
    EXPECT_EQ(Draw(), RectT<int>()) << "nothing has changed";
}

/// Three layers, `a`, `b` and `c`. Their tasks write down what the scene does with them. `b`
/// overlaps `a`.
class SceneWorkTest : public SceneTest {
protected:
    struct LoggingItem : OpItem {
        explicit LoggingItem(char name) : OpItem(DRAW), name(name) {}
        void Processing(PlatformCanvas&) const override { work += name; }
        char name;
    };
    struct LoggingTask : RenderTask {
        void OnRender(CanvasHolder& holder) override {
            work += static_cast<char>(std::toupper(name));
            holder.CheckAndAddOp(new LoggingItem(name));
        }
        char name = 0;
    };

    UILayer& AddLogging(char name, int x) {
        return Add<TaskLayer<LoggingTask>>(root_, RectT<int>{x, 0, 20, 20},
                                           [name](LoggingTask& task) { task.name = name; });
    }

    /// Draws a frame. Returns an 'A' if the task `a` was recorded, and an 'a' if its recording was
    /// played, in the order of the work.
    std::string GetWorkOfFrame() {
        work.clear();
        Draw();
        return work;
    }

    inline static std::string work;
    UILayer& a_ = AddLogging('a', /*x=*/0);
    UILayer& b_ = AddLogging('b', /*x=*/10);
    UILayer& c_ = AddLogging('c', /*x=*/60);
};

TEST_F(SceneWorkTest, OnlyFirstFrameRecordsAndPlaysAllTasks) {
    EXPECT_EQ(GetWorkOfFrame(), "ABCabc");
    EXPECT_EQ(GetWorkOfFrame(), "") << "nothing has changed";
}

TEST_F(SceneWorkTest, MovedLayerIsPlayedButNotRecordedAgain) {
    Draw();
    c_.SetPosition(70, 0);
    EXPECT_EQ(GetWorkOfFrame(), "c");
}

TEST_F(SceneWorkTest, ChangedLayerIsRecordedAndPlayedWithOverlappingLayer) {
    Draw();
    a_.SetRenderDirty();
    a_.Invalidate();
    EXPECT_EQ(GetWorkOfFrame(), "Aab");
}

TEST_F(SceneWorkTest, NeighboursOfNewLayerAreNotRecordedAgain) {
    Draw();
    UILayer& d = AddLogging('d', /*x=*/40);
    root_.DeleteChild(d);
    root_.InsertChild(d, /*index=*/1);
    EXPECT_EQ(GetWorkOfFrame(), "Dd");
}

TEST_F(SceneTest, InvalidItemIsLoggedAndNotPlayed) {
    struct InvalidItem : OpItem {
        InvalidItem() : OpItem(INVALID) {}
        void Processing(PlatformCanvas&) const override { ADD_FAILURE(); }
    };
    struct Task : RenderTask {
        void OnRender(CanvasHolder& holder) override {
            holder.CheckAndAddOp(new InvalidItem());
            holder.DrawColor(SK_ColorRED, SkBlendMode::kSrc);
        }
    };
    Add<TaskLayer<Task>>(root_, WHOLE);
    ::testing::internal::CaptureStdout();
    Draw();
    EXPECT_THAT(::testing::internal::GetCapturedStdout(), HasSubstr("Invalid canvas record type"));
    EXPECT_EQ(received.At(5, 5), SK_ColorRED) << "the next item is played";
}

/// A layer that fills the window, below a white card. The card hides it, except in its own rounded
/// corners, which are 20 pixels wide.
class LayerBelowCardTest : public SceneTest {
protected:
    LayerBelowCardTest() {
        Add<ColorLayer>(root_, WHOLE, RgbPalette::Red());
        hidden_ = &Add<ClipRecordingLayer>(root_, WHOLE);
        Add<ClipBeginLayer>(root_, WHOLE,
                            std::make_shared<RoundRectBoundary>(WHOLE.ToRect(), 20, 20));
        card_ = &Add<UILayerGroup>(root_);
        card_->SetRect(WHOLE);
        white_ = &Add<ColorLayer>(*card_, WHOLE, RgbPalette::White());
        Add<RestoreLayer>(root_, WHOLE);
        changing_ = &Add<ColorLayer>(root_, WHOLE, HALF_RED);
    }

    /// Repaints `rect`, and returns the part of it in which the hidden layer was drawn.
    SkIRect GetDrawnPart(const RectT<int>& rect) {
        changing_->SetRect(rect);
        Draw();
        hidden_->lastClipBounds = SkIRect::MakeEmpty();
        changing_->Invalidate();
        EXPECT_EQ(Draw(), rect);
        EXPECT_EQ(received.At(1, 1), SK_ColorRED) << "beside the corner";
        return hidden_->lastClipBounds;
    }

    inline static const SkIRect NOTHING = SkIRect::MakeEmpty();

    ClipRecordingLayer* hidden_;  // stores the clip in which it was last drawn
    UILayerGroup* card_;
    ColorLayer* white_;     // fills the card
    ColorLayer* changing_;  // lies above the card, and causes the repaints
};

TEST_F(LayerBelowCardTest, IsDrawnOnlyWhereItShows) {
    EXPECT_EQ(GetDrawnPart({30, 0, 40, 100}), NOTHING);
    EXPECT_EQ(GetDrawnPart({0, 30, 100, 40}), NOTHING);
    EXPECT_EQ(GetDrawnPart({0, 40, 100, 60}), SkIRect::MakeLTRB(0, 80, 100, 100))
        << "only the strip with the lower corners shows";
    EXPECT_EQ(GetDrawnPart({0, 0, 30, 30}), SkIRect::MakeLTRB(0, 0, 20, 20))
        << "only the corner shows";
}

TEST_F(LayerBelowCardTest, IsDrawnEverywhereIfLessThanHalfIsHidden) {
    EXPECT_EQ(GetDrawnPart({0, 0, 25, 25}), SkIRect::MakeLTRB(0, 0, 25, 25));
}

TEST_F(LayerBelowCardTest, IsDrawnWhenCardNoLongerHidesIt) {
    const RectT<int> middle{40, 40, 20, 20};
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"translucent", [&] { white_->SetColor(RgbColor(255, 255, 255, 254)); }},
        {"fading", [&] { white_->SetAlpha(0.99f); }},
        {"turned", [&] { white_->SetRotation(1); }},
        {"hidden", [&] { white_->SetDrawEnable(false); }},
        {"cut off",  // the last, because it is not undone
         [&] {
             card_->SetRect({0, 0, 45, 100});
         }},
    };
    for (const auto& [name, change] : changes) {
        EXPECT_EQ(GetDrawnPart(middle), NOTHING);
        change();
        EXPECT_EQ(GetDrawnPart(middle), SkIRect::MakeLTRB(40, 40, 60, 60)) << name;
        white_->SetColor(RgbPalette::White());
        white_->SetAlpha(1);
        white_->SetRotation(0);
        white_->SetDrawEnable(true);
    }
}

class HiddenLayersTest : public SceneTest {
protected:
    /// Rectangles that overlap at random, in a tree of layers. A plain Skia canvas draws the same
    /// rectangles, as the expected picture.
    class RandomPicture {
    public:
        /// Some rectangles are clipped, to shapes whose corners have this radius.
        RandomPicture(std::mt19937& random, float clipRadius)
            : random_(random), clipRadius_(clipRadius) {
            root_.SetRect(WHOLE);
            root_.AddToScene();
            AddRect(WHOLE, SK_ColorWHITE);
            for (int i = 0; i < 8; ++i) {
                AddRandomRect();
            }
        }

        UILayerGroup& GetRoot() { return root_; }
        void InvalidateAnyLayer() { layers_[RandomBelow(layers_.size())]->Invalidate(); }

        /// Returns the largest difference of the last frame from the expected picture.
        int GetDifferenceOfFrame() const {
            SkBitmap shown;
            shown.installPixels(expected_.info(), received.last.pixels.data(),
                                expected_.rowBytes());
            return GetLargestDifference(shown, expected_);
        }

    private:
        static SkBitmap NewBitmap() {
            SkBitmap bitmap;
            bitmap.allocN32Pixels(SIZE, SIZE);
            return bitmap;
        }

        int RandomBelow(size_t limit) { return static_cast<int>(random_() % limit); }

        void AddRect(const RectT<int>& rect, SkColor color) {
            layers_.push_back(&Add<ColorLayer>(root_, rect, RgbColor::FromArgbInt(color)));
            SkPaint paint;
            paint.setColor(color);
            canvas_.drawRect(rect.ToRect().ToSkRect(), paint);
        }

        void AddRandomRect() {
            const RectT<int> rect{RandomBelow(60) - 20, RandomBelow(60) - 20, 20 + RandomBelow(120),
                                  20 + RandomBelow(120)};
            const bool isClipped = RandomBelow(3) == 0;
            if (isClipped) {
                BeginClip({rect.x + 7, rect.y + 7, rect.width / 2, rect.height / 2});
            }
            const SkColor alpha = RandomBelow(3) == 0 ? 0x80000000 : 0xFF000000;
            AddRect(rect, alpha | random_() % 0x1000000);
            if (isClipped) {
                Add<RestoreLayer>(root_, rect);
                canvas_.restore();
            }
        }

        void BeginClip(const RectT<int>& rect) {
            const Rect boundary = RectT<int>(0, 0, rect.width, rect.height).ToRect();
            Add<ClipBeginLayer>(
                root_, rect,
                std::make_shared<RoundRectBoundary>(boundary, clipRadius_, clipRadius_));
            canvas_.save();
            canvas_.clipRRect(
                SkRRect::MakeRectXY(rect.ToRect().ToSkRect(), clipRadius_, clipRadius_),
                /*doAntiAlias=*/true);
        }

        std::mt19937& random_;
        const float clipRadius_;
        UILayerGroup root_;
        std::vector<ColorLayer*> layers_;
        SkBitmap expected_ = NewBitmap();
        SkCanvas canvas_{expected_};
    };
};

TEST_F(HiddenLayersTest, SkippingHiddenLayersChangesNoPixel) {
    constexpr int ROUNDS = 300;
    constexpr int FRAMES = 4;
    std::mt19937 random(1);
    for (int round = 0; round < ROUNDS; ++round) {
        // Skipping hidden layers clips the others to rectangles that the plain canvas does not
        // have. At the ends of a clipped row, Skia rounds translucent colours differently. Where
        // such a rectangle cuts a soft edge, Skia may cover the pixels of that edge quite
        // differently.
        const bool hasSoftEdges = round % 2 == 1;
        const int tolerance = hasSoftEdges ? 90 : 1;
        RandomPicture picture(random, /*clipRadius=*/hasSoftEdges ? 10 : 0);

        // The first frame draws the whole scene. Each later frame repaints one layer.
        SetRoot(picture.GetRoot());
        for (int frame = 0; frame < FRAMES; ++frame) {
            Draw();
            EXPECT_LE(picture.GetDifferenceOfFrame(), tolerance)
                << "round " << round << ", frame " << frame;
            picture.InvalidateAnyLayer();
        }
        SetRoot(root_);
    }
}

// Repaints of a part of the window. --------------------------------------------------------------

TEST_F(SceneTest, RepaintKeepsContentOutsideItsGroup) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& group = Add<UILayerGroup>(root_);
    group.SetRect({0, 0, 20, 20});
    group.SetClipEnable(false);
    Add<ColorLayer>(group, RectT<int>{50, 50, 10, 10}, RgbPalette::Red()).SetClipEnable(false);
    Add<ShadowLayer>(group, RectT<int>{10, 70, 10, 10});
    ColorLayer& neighbour =
        Add<ColorLayer>(root_, RectT<int>{0, 50, 60, 50}, RgbPalette::Transparent());
    Draw();
    const SkColor shadow = received.At(15, 82);
    EXPECT_NE(shadow, SK_ColorWHITE);

    // The red layer and the shadow lie outside their group, but in the area of the neighbour.
    neighbour.Invalidate();
    EXPECT_EQ(Draw(), RectT<int>(0, 50, 60, 50));
    EXPECT_EQ(received.At(55, 55), SK_ColorRED);
    EXPECT_EQ(received.At(15, 82), shadow);

    group.SetRenderFlag(false);
    Draw();
    EXPECT_EQ(received.At(55, 55), SK_ColorWHITE) << "the content disappears with its group";
    EXPECT_EQ(received.At(15, 82), SK_ColorWHITE);
}

TEST_F(SceneTest, ClipStaysPairedWhenOnlyItsEndIsRepainted) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    Add<ClipBeginLayer>(root_, RectT<int>{0, 0, 50, 50}, /*boundary=*/nullptr);
    Add<RestoreLayer>(root_, RectT<int>{50, 50, 50, 50});
    Add<ColorLayer>(root_, WHOLE, HALF_RED);
    ColorLayer& changing = Add<ColorLayer>(root_, RectT<int>{90, 90, 10, 10}, RgbPalette::Blue());
    Draw();
    const SkColor pink = received.At(10, 10);

    // The repainted area has the layer that ends the clip, but not the layer that begins it.
    changing.SetColor(RgbPalette::Green());
    EXPECT_EQ(Draw(), RectT<int>(90, 90, 10, 10));
    EXPECT_EQ(received.At(10, 10), pink) << "not drawn over a second time";
    EXPECT_EQ(received.At(95, 95), SK_ColorGREEN);
}

TEST_F(SceneTest, ShadowDisappearsWhenItsCasterIsClippedAway) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& viewport = Add<UILayerGroup>(root_);
    viewport.SetRect({0, 0, 100, 40});
    ShadowLayer& shadow = Add<ShadowLayer>(viewport, RectT<int>{40, 35, 10, 10});
    Draw();
    EXPECT_NE(received.At(45, 47), SK_ColorWHITE);

    shadow.SetPosition(40, 60);
    Draw();
    EXPECT_EQ(std::ranges::count(received.last.pixels, SK_ColorWHITE), SIZE * SIZE);

    root_.SetClipEnable(false);
    Draw();
    EXPECT_NE(received.At(45, 72), SK_ColorWHITE) << "the shadow shows while nothing clips it";
}

/// A scroller of 40 x 40 pixels in a container. Its content has a red layer, which covers the whole
/// window where nothing clips it.
class ScrollerTest : public SceneTest {
protected:
    ScrollerTest() {
        container_.SetRect({10, 10, 80, 80});
        scroller_.SetRect({20, 20, 40, 40});
        content_.SetRect({0, -30, 40, 100});
        content_.scrollsInParent = true;
        Add<ColorLayer>(content_, RectT<int>{-30, 0, 100, 100}, RgbPalette::Red())
            .SetClipEnable(false);
    }

    long DrawAndCountRed() {
        Draw();
        return std::ranges::count(received.last.pixels, SK_ColorRED);
    }

    ColorLayer& background_ = Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& container_ = Add<UILayerGroup>(root_);
    UILayerGroup& scroller_ = Add<UILayerGroup>(container_);
    UILayerGroup& content_ = Add<UILayerGroup>(scroller_);
};

TEST_F(ScrollerTest, OnlyScrolledContentIsClipped) {
    content_.scrollsInParent = false;
    EXPECT_EQ(DrawAndCountRed(), 100 * 100);
    content_.scrollsInParent = true;
    content_.SetChildrenDirty();
    EXPECT_EQ(DrawAndCountRed(), 40 * 40);
}

TEST_F(ScrollerTest, ContentIsClippedOnlyWhileScrollerClips) {
    EXPECT_EQ(DrawAndCountRed(), 40 * 40);
    scroller_.SetClipEnable(false);
    content_.SetClipEnable(false);
    EXPECT_EQ(DrawAndCountRed(), 100 * 100);
    scroller_.SetClipEnable(true);
    EXPECT_EQ(DrawAndCountRed(), 40 * 40);
}

TEST_F(ScrollerTest, ContainerOfScrollerClipsContentToo) {
    EXPECT_EQ(DrawAndCountRed(), 40 * 40);
    scroller_.SetPosition(70, 20);  // only 10 pixels before the right edge of the container
    EXPECT_EQ(DrawAndCountRed(), 10 * 40);
}

TEST_F(ScrollerTest, TurnedScrollerClipsContentToItsTurnedEdges) {
    content_.SetClipEnable(false);
    Draw();
    // Turns the scroller around its centre, which is at (50, 50) in the window.
    scroller_.SetPivotX(20);
    scroller_.SetPivotY(20);
    scroller_.SetRotation(45);
    Draw();
    // The turned square reaches up to (50, 22), but no longer to its old corners.
    EXPECT_EQ((std::array{received.At(50, 50), received.At(50, 25), received.At(33, 33),
                          received.At(67, 67)}),
              (std::array{SK_ColorRED, SK_ColorRED, SK_ColorWHITE, SK_ColorWHITE}));
}

TEST_F(SceneTest, ShadowReachesIntoScrollerFromCasterOutside) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& scroller = Add<UILayerGroup>(root_);
    scroller.SetRect({0, 40, 100, 60});
    UILayerGroup& content = Add<UILayerGroup>(scroller);
    content.SetRect({0, 0, 100, 60});
    content.scrollsInParent = true;
    UILayerGroup& withoutHeight = Add<UILayerGroup>(content);
    withoutHeight.SetRect({0, 0, 50, 0});
    // Both casters end at the upper edge of the scroller, at y = 40.
    Add<ShadowLayer>(withoutHeight, RectT<int>{10, -10, 10, 10});
    Add<ShadowLayer>(content, RectT<int>{70, -10, 10, 10});
    Draw();
    EXPECT_NE(received.At(75, 42), SK_ColorWHITE);
    EXPECT_EQ(received.At(75, 39), SK_ColorWHITE);
    EXPECT_EQ(received.At(15, 42), SK_ColorWHITE) << "a container without height hides the shadow";
}

TEST_F(SceneTest, ClipKeepsItsShapeWhenItsLayerAlsoClips) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    const RectT<int> rect{0, 0, 20, 20};
    Add<ClipBeginLayer>(root_, rect, CIRCLE).SetClipEnable(true);
    Add<ColorLayer>(root_, rect, RgbPalette::Red());
    Add<RestoreLayer>(root_, rect);
    Draw();
    EXPECT_EQ(received.At(1, 1), SK_ColorWHITE);
    EXPECT_EQ(received.At(10, 10), SK_ColorRED);
}

TEST_F(SceneTest, ImageLargerThanItsLayerIsClipped) {
    const StrongPtr<Media::PixelMap> map = NewBlueMap();
    const PlatformBitmap image(map.Get());
    ColorLayer& background = Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    auto& layer = Add<TaskLayer<RenderTaskImageLayer>>(root_, RectT<int>{20, 20, 4, 10});
    layer.GetTask().SetImage(&image);
    for (const int mode : {ScaleModeCalculater::NONE, ScaleModeCalculater::CENTER_CROP}) {
        layer.GetTask().SetScaleMode(mode);
        layer.Invalidate();
        background.Invalidate();
        Draw();
        EXPECT_EQ(std::ranges::count(received.last.pixels, SK_ColorBLUE), 4 * 10) << mode;
    }
}

TEST_F(SceneTest, ImageIsClippedToEdgesOfTurnedLayer) {
    const StrongPtr<Media::PixelMap> map = NewBlueMap();
    const PlatformBitmap image(map.Get());
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    auto& layer = Add<TaskLayer<RenderTaskImageLayer>>(root_, RectT<int>{30, 30, 40, 40});
    layer.GetTask().SetImage(&image);
    layer.GetTask().SetPart({200, 200}, {0, 0, 200, 200});
    layer.GetTask().SetClipFlag(true);
    layer.SetPivotX(20);
    layer.SetPivotY(20);
    layer.SetRotation(45);
    Draw();
    // The turned square reaches up to (50, 22), but no longer to its old corners.
    EXPECT_EQ((std::array{received.At(50, 50), received.At(50, 25), received.At(33, 33),
                          received.At(67, 67)}),
              (std::array{SK_ColorBLUE, SK_ColorBLUE, SK_ColorWHITE, SK_ColorWHITE}));
}

/// A layer of 20 x 20 pixels that clips, on a white background. A drawing that surely fits into it
/// is played without a clip.
class ClippingLayerTest : public SceneTest {
protected:
    inline static const Rect AREA{0, 0, 20, 20};

    /// Turns the layer and makes it wider, or undoes both.
    void SetTurned(bool turned) {
        layer_.SetScaleX(turned ? 1.13f : 1);
        layer_.SetRotation(turned ? 13 : 0);
        layer_.Invalidate();
    }

    void ExpectOnlyTheLayerDrawnOn() {
        background_.Invalidate();
        Draw();
        int drawnInside = 0;
        int drawnBeside = 0;
        for (int i = 0; i < SIZE * SIZE; ++i) {
            const bool isInside = layer_.GetClipRect().Contains({i % SIZE, i / SIZE, 1, 1});
            if (received.last.pixels[i] != SK_ColorWHITE) {
                ++(isInside ? drawnInside : drawnBeside);
            }
        }
        EXPECT_GT(drawnInside, 0);
        EXPECT_EQ(drawnBeside, 0);
    }

    ColorLayer& background_ = Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    DrawCmdList list_;
    TaskLayer<RenderTaskDrawCmdListLayer>& layer_ =
        Add<TaskLayer<RenderTaskDrawCmdListLayer>>(root_, RectT<int>{40, 40, 20, 20});
};

TEST_F(ClippingLayerTest, DrawingsStayInsideLayer) {
    using Drawing = std::function<void(CanvasHolder&, QORPaint&)>;
    const auto fill = [](const std::function<void(SkPaint&)>& change) -> Drawing {
        return [change](CanvasHolder& holder, QORPaint& paint) {
            SkPaint changed = paint.GetSkPaint();
            change(changed);
            holder.DrawRect(AREA, Brush(changed));
        };
    };
    // Only the first one fits into the layer.
    const std::pair<const char*, Drawing> cases[] = {
        {"fits", [](auto& holder, auto& paint) { holder.DrawRect(AREA, paint); }},
        {"too wide",
         [](auto& holder, auto& paint) {
             holder.DrawRect({0, 0, 25, 20}, paint);
         }},
        {"upside down",
         [](auto& holder, auto& paint) {
             holder.DrawRect({0, 9, 9, -15}, paint);
         }},
        {"moved",
         [](auto& holder, auto& paint) {
             holder.Translate(5, 0);
             holder.DrawRect(AREA, paint);
         }},
        {"shadow",
         [](auto& holder, auto& paint) {
             paint.SetBlurDrawLooper({5, 5, 1, SK_ColorBLACK});
             holder.DrawRect(AREA, paint);
         }},
        {"stroke", fill([](SkPaint& paint) {
             paint.setStyle(SkPaint::kStrokeAndFill_Style);
             paint.setStrokeWidth(4);
         })},
        {"blur", fill([](SkPaint& paint) {
             paint.setMaskFilter(SkMaskFilter::MakeBlur(kNormal_SkBlurStyle, 3));
         })},
        {"image filter",
         fill([](SkPaint& paint) { paint.setImageFilter(SkImageFilters::Blur(3, 3, nullptr)); })},
        {"rough edge",
         fill([](SkPaint& paint) { paint.setPathEffect(SkDiscretePathEffect::Make(3, 5)); })},
    };
    for (const auto& [name, draw] : cases) {
        SCOPED_TRACE(name);
        CanvasHolder holder;
        holder.SetDrawCmdList(list_);
        QORPaint paint;
        draw(holder, paint);
        layer_.GetTask().SetDrawCmdList(&list_);
        for (const bool turned : {false, true}) {
            SetTurned(turned);
            ExpectOnlyTheLayerDrawnOn();
        }
    }
}

TEST_F(ClippingLayerTest, DrawingThatHasFittedIsClippedWhenLayerShrinks) {
    RecordRect(list_, AREA, SK_ColorRED);
    layer_.GetTask().SetDrawCmdList(&list_);
    for (const bool turned : {false, true}) {
        SetTurned(turned);
        layer_.SetHeight(20);
        Draw();
        layer_.SetHeight(10);
        ExpectOnlyTheLayerDrawnOn();
    }
}

// At these sizes Skia smooths the edges with a pixel or two beyond the bounds of the shape.
TEST_F(SceneTest, HiddenLayerLeavesNoSmoothEdgesBehind) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    DrawCmdList lists[3];
    const auto add = [&](DrawCmdList& list, const RectT<int>& rect) -> UILayer& {
        return Add<TaskLayer<RenderTaskDrawCmdListLayer>>(
            root_, rect, [&list](auto& task) { task.SetDrawCmdList(&list); });
    };
    CanvasHolder holder;
    holder.SetDrawCmdList(lists[0]);
    holder.DrawCircle(20.5f, 20.5f, 20.5f, QORPaint());
    UILayer& circle = add(lists[0], {4, 4, 41, 41});

    holder.SetDrawCmdList(lists[1]);
    holder.DrawRoundRect({0, 0, 17, 65}, 30, 30, QORPaint());
    UILayer& pill = add(lists[1], {23, 22, 17, 65});

    RecordRect(lists[2], {0, 0, 44, 33}, SK_ColorBLACK);
    UILayer& turned = add(lists[2], {26, 29, 44, 33});
    turned.SetPivotX(17.1708946f);
    turned.SetPivotY(16.5f);
    turned.SetScaleX(0.25f);
    turned.SetScaleY(1.40261936f);
    turned.SetRotation(23.5450401f);

    UILayer* const layers[] = {&circle, &pill, &turned};
    for (UILayer* layer : layers) {
        layer->SetDrawEnable(false);
    }
    for (UILayer* layer : layers) {
        // Shows one shape alone, then hides it.
        layer->SetDrawEnable(true);
        root_.Invalidate();
        EXPECT_EQ(Draw(), WHOLE);
        layer->SetDrawEnable(false);
        Draw();
        EXPECT_EQ(std::ranges::count(received.last.pixels, SK_ColorWHITE), SIZE * SIZE)
            << layer->GetWidth();
    }
}

TEST_F(SceneTest, EachTaskIsRecordedOnAFreshCanvas) {
    struct UntidyTask : RenderTask {
        void OnRender(CanvasHolder& holder) override {
            SkMatrix matrix;
            holder.GetMatrix(matrix);
            EXPECT_TRUE(matrix.isIdentity());
            EXPECT_FALSE(holder.QuickReject(50, 50, 60, 60)) << "there is no clip";
            // The second task must not find these changes of the first.
            holder.Translate(5, 5);
            EXPECT_EQ(holder.Save(), 0) << "no save was open";
            holder.ClipRect({0, 0, 1, 1}, PlatformCanvas::INTERSECT);
        }
    };
    Add<TaskLayer<UntidyTask>>(root_, WHOLE);
    Add<TaskLayer<UntidyTask>>(root_, WHOLE);
    EXPECT_EQ(Draw(), WHOLE);
}

TEST_F(SceneTest, UnrestoredSavesEndWithTheirLayer) {
    DrawCmdList list;
    CanvasHolder holder;
    holder.SetDrawCmdList(list);
    holder.Save();
    holder.Save();
    Add<TaskLayer<RenderTaskDrawCmdListLayer>>(root_, RectT<int>{0, 0, 10, 10},
                                               [&](auto& task) { task.SetDrawCmdList(&list); });
    ColorLayer& after = Add<ColorLayer>(root_, WHOLE, RgbPalette::Red());
    Draw();
    EXPECT_EQ(received.At(50, 50), SK_ColorRED);
    after.SetColor(RgbPalette::Blue());
    Draw();
    EXPECT_EQ(received.At(50, 50), SK_ColorBLUE) << "the saves do not reach the next frame either";
}

// Layers that come and go. -----------------------------------------------------------------------

TEST_F(SceneTest, LayerMovedToOtherGroupIsDrawnOnlyThere) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& left = Add<UILayerGroup>(root_);
    left.SetRect({0, 0, 50, 100});
    UILayerGroup& right = Add<UILayerGroup>(root_);
    right.SetRect({50, 0, 50, 100});
    ColorLayer& layer = Add<ColorLayer>(left, RectT<int>{10, 10, 10, 10}, RgbPalette::Red());
    Draw();

    right.AddChild(layer);
    Draw();
    EXPECT_EQ(received.At(15, 15), SK_ColorWHITE);
    EXPECT_EQ(received.At(65, 15), SK_ColorRED);
}

TEST_F(SceneTest, RemovedLayerIsDrawnAgainWhenAddedToScene) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    ColorLayer& layer = Add<ColorLayer>(root_, RectT<int>{10, 10, 10, 10}, RgbPalette::Red());
    Draw();
    layer.RemoveFromSceneGraph();
    Draw();
    EXPECT_EQ(received.At(15, 15), SK_ColorWHITE);
    layer.AddToScene();
    EXPECT_EQ(Draw(), RectT<int>(10, 10, 10, 10));
    EXPECT_EQ(received.At(15, 15), SK_ColorRED);
}

TEST_F(SceneTest, RemovedLayerIsNotDrawnWhenOnlyInsertedAgain) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    ColorLayer& layer = Add<ColorLayer>(root_, RectT<int>{10, 10, 10, 10}, RgbPalette::Red());
    Draw();
    layer.RemoveFromSceneGraph();  // deletes the render task, which only AddToScene creates again
    root_.DeleteChild(layer);
    root_.AddChild(layer);
    Draw();
    EXPECT_EQ(received.At(15, 15), SK_ColorWHITE);
}

/// A layer that shows the recording `list_`, on white. At first this is a black square, from
/// (10, 10) to (20, 20) in the window. The group around the layer has an alpha of 0.5.
class RecordedLayerTest : public SceneTest {
protected:
    RecordedLayerTest() {
        faded_.SetRect(WHOLE);
        faded_.SetAlpha(0.5f);
        RecordRect(list_, {0, 0, 10, 10}, SK_ColorBLACK);
    }

    /// Draws the layer anew. Returns the red at (15, 15): 255 is white, and 0 is black.
    int Redraw() {
        layer_.SetRenderDirty();
        layer_.Invalidate();
        Draw();
        return static_cast<int>(SkColorGetR(received.At(15, 15)));
    }

    ColorLayer& background_ = Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& faded_ = Add<UILayerGroup>(root_);
    DrawCmdList list_;
    UILayer& layer_ = Add<TaskLayer<RenderTaskDrawCmdListLayer>>(
        faded_, RectT<int>{10, 10, 20, 20}, [this](auto& task) { task.SetDrawCmdList(&list_); });
};

TEST_F(RecordedLayerTest, RecordingIsShownAgainWithSameAlpha) {
    EXPECT_NEAR(Redraw(), 127, 1);
    EXPECT_NEAR(Redraw(), 127, 1);
}

TEST_F(RecordedLayerTest, MovedLayerLosesAlphaOfItsOldGroup) {
    Redraw();
    root_.AddChild(layer_);
    EXPECT_EQ(Redraw(), 0);
    layer_.RemoveFromSceneGraph();
    layer_.AddToScene();
    EXPECT_EQ(Redraw(), 0) << "a new task shows the same recording";
}

TEST_F(RecordedLayerTest, NewRecordingReplacesOldOne) {
    faded_.SetAlpha(1);
    EXPECT_EQ(Redraw(), 0);
    RecordRect(list_, {10, 10, 10, 10}, SK_ColorRED);
    EXPECT_EQ(Redraw(), 255) << "the black square is gone";
    EXPECT_EQ(received.At(25, 25), SK_ColorRED);

    list_.ClearOpItems();
    Redraw();
    EXPECT_EQ(received.At(25, 25), SK_ColorWHITE) << "an empty recording";
}

// The rest. --------------------------------------------------------------------------------------

TEST_F(SceneTest, SortedChildrenAreDrawnByTheirZOrder) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White()).zOrder = -1;
    // The colour and the z order of each layer. Each layer overlaps the right half of the previous
    // one.
    const std::pair<SkColor, int> layers[] = {
        {SK_ColorRED, 2}, {SK_ColorGREEN, 1}, {SK_ColorBLUE, 1}, {SK_ColorBLACK, 0}};
    for (int i = 0; i < 4; ++i) {
        const auto color = RgbColor::FromArgbInt(layers[i].first);
        Add<ColorLayer>(root_, RectT<int>{10 * i, 0, 20, 10}, color).zOrder = layers[i].second;
    }
    Draw();
    EXPECT_EQ(received.At(15, 5), SK_ColorGREEN);
    EXPECT_EQ(received.At(25, 5), SK_ColorBLUE);
    EXPECT_EQ(received.At(35, 5), SK_ColorBLACK);

    root_.sortChildren = true;
    root_.Invalidate();
    Draw();
    EXPECT_EQ(received.At(15, 5), SK_ColorRED);
    EXPECT_EQ(received.At(25, 5), SK_ColorBLUE) << "equal orders keep their places";
    EXPECT_EQ(received.At(35, 5), SK_ColorBLUE);
}

TEST_F(SceneTest, RaisedGroupAlsoRaisesContentOutsideIt) {
    root_.sortChildren = true;
    UILayerGroup& group = Add<UILayerGroup>(root_);
    group.SetRect({0, 0, 20, 20});
    group.SetClipEnable(false);
    Add<ColorLayer>(group, RectT<int>{50, 50, 10, 10}, RgbPalette::Red());
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    Draw();
    // Until now, the white layer hides the group and its red content.
    group.zOrder = 1;
    group.Invalidate();
    Draw();
    EXPECT_EQ(received.At(55, 55), SK_ColorRED);
}

TEST_F(SceneTest, LayerAlphaIsMultipliedByDrawingAlpha) {
    ColorLayer& background = Add<ColorLayer>(root_, WHOLE, RgbPalette::Black());
    DrawCmdList list;
    RecordRect(list, {0, 0, 10, 10}, 0xCCFF0000);
    Add<TaskLayer<RenderTaskDrawCmdListLayer>>(root_, RectT<int>{0, 0, 10, 10}, [&](auto& task) {
        task.SetDrawCmdList(&list);
    }).SetAlpha(0.5f);
    Add<ColorLayer>(root_, RectT<int>{10, 0, 10, 10}, RgbColor(255, 0, 0, 0xCC)).SetAlpha(0.5f);
    for (int frame = 0; frame < 2; ++frame) {  // the second frame plays the same recordings again
        background.Invalidate();
        Draw();
        // 0xCC * 0.5 = 102
        EXPECT_NEAR(SkColorGetR(received.At(5, 5)), 102, 1);
        EXPECT_NEAR(SkColorGetR(received.At(15, 5)), 102, 1);
    }
}

TEST_F(SceneTest, LayerAlphaFadesEveryKindOfDrawing) {
    const StrongPtr<Media::PixelMap> map = NewBlueMap();
    const PlatformBitmap image(map.Get());
    SkPictureRecorder recorder;
    SkPaint blue;
    blue.setColor(SK_ColorBLUE);
    // A picture may draw beyond the size that it is given.
    recorder.beginRecording(5, 5)->drawRect({0, 0, 20, 20}, blue);
    const sk_sp<SkPicture> picture = recorder.finishRecordingAsPicture();
    const Rect source(0, 0, 10, 10);
    const float corners[] = {0, 0, 20, 0, 0, 20, 20, 20};
    const uint32_t white[] = {SK_ColorWHITE, SK_ColorWHITE, SK_ColorWHITE, SK_ColorWHITE};
    using Drawing = std::function<void(CanvasHolder&)>;
    const std::tuple<const char*, Drawing, SkColor> cases[] = {
        {"picture", [&](auto& holder) { holder.DrawPicture(picture); }, SK_ColorBLUE},
        {"disc", [&](auto& holder) { holder.DrawBitmapCircleShape(&image, source, 10, 10, 10); },
         SK_ColorBLUE},
        {"round rectangle",
         [&](auto& holder) {
             holder.DrawBitmapRoundRectShape(&image, source, {0, 0, 20, 20}, 4, 4);
         },
         SK_ColorBLUE},
        {"colour", [](auto& holder) { holder.DrawColor(SK_ColorBLUE, SkBlendMode::kSrcOver); },
         SK_ColorBLUE},
        {"colour that replaces all",
         [](auto& holder) { holder.DrawColor(SK_ColorBLUE, SkBlendMode::kSrc); }, SK_ColorBLUE},
        {"clearing", [](auto& holder) { holder.ClearDraw(); }, SK_ColorTRANSPARENT},
        {"mesh",
         [&](auto& holder) {
             holder.DrawDeformedPixelMap(
                 &image, {/*meshWidth=*/1, /*meshHeight=*/1, /*colors=*/nullptr, corners},
                 /*colorLength=*/0, /*vertexLength=*/8, QORPaint());
         },
         SK_ColorBLUE},
        {"mesh with colours",
         [&](auto& holder) {
             holder.DrawDeformedPixelMap(
                 &image, {/*meshWidth=*/1, /*meshHeight=*/1, /*colors=*/white, corners},
                 /*colorLength=*/4, /*vertexLength=*/8, QORPaint());
         },
         SK_ColorBLUE},
        {"vertices",
         [](auto& holder) {
             constexpr auto GREEN = static_cast<int>(SK_ColorGREEN);
             holder.DrawVertices(
                 SkVertices::kTriangleStrip_VertexMode, new float[]{0, 0, 20, 0, 0, 20, 20, 20},
                 /*texCoords=*/nullptr, new int[]{GREEN, GREEN, GREEN, GREEN},
                 /*indices=*/nullptr, /*positionCount=*/8, /*indexCount=*/0, QORPaint());
         },
         SK_ColorGREEN},
    };
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& group = Add<UILayerGroup>(root_);
    group.SetRect({10, 10, 20, 20});
    DrawCmdList list;
    UILayer& layer = Add<TaskLayer<RenderTaskDrawCmdListLayer>>(
        group, RectT<int>{0, 0, 20, 20}, [&](auto& task) { task.SetDrawCmdList(&list); });
    for (const auto& [name, draw, color] : cases) {
        list.ClearOpItems();
        CanvasHolder holder;
        holder.SetDrawCmdList(list);
        draw(holder);
        layer.SetRenderDirty();
        // 0.5 comes twice, since the second frame plays the recording of the first one again.
        for (const float alpha : {0.5f, 0.5f, 0.f, 1.f}) {
            group.SetAlpha(alpha);
            Draw();
            const SkColor shown = received.At(20, 20);
            // Mixes the drawing with the white background.
            const auto expected = [&](uint8_t channel) { return 255 + alpha * (channel - 255); };
            EXPECT_NEAR(SkColorGetR(shown), expected(SkColorGetR(color)), 2) << name << alpha;
            EXPECT_NEAR(SkColorGetB(shown), expected(SkColorGetB(color)), 2) << name << alpha;
            EXPECT_NEAR(SkColorGetA(shown), expected(SkColorGetA(color)), 2) << name << alpha;
        }
    }
}

TEST_F(SceneTest, ShadowFadesWithItsCaster) {
    Add<ColorLayer>(root_, WHOLE, RgbPalette::White());
    UILayerGroup& card = Add<UILayerGroup>(root_);
    card.SetRect({30, 30, 40, 40});
    Add<ShadowLayer>(card, RectT<int>{0, 0, 40, 40});
    const auto darkness = [&](float alpha) {
        card.SetAlpha(alpha);
        Draw();
        // The card ends at y = 70, so only its shadow reaches this pixel.
        return 255 - static_cast<int>(SkColorGetG(received.At(50, 72)));
    };
    const int full = darkness(1);
    EXPECT_GT(full, 20);
    EXPECT_NEAR(darkness(0.5f), full / 2, 2);
    EXPECT_EQ(received.At(50, 68), SK_ColorWHITE)
        << "no shadow below the card, or it would show through";
    EXPECT_EQ(darkness(0), 0);
}

TEST_F(SceneTest, ScaledOutputRepaintsWholePixels) {
    ScaleRenderBuffer::GetInstance().scaleX = 1.5f;
    ScaleRenderBuffer::GetInstance().scaleY = 1.5f;
    Add<ColorLayer>(root_, RectT<int>{0, 0, 60, 60}, RgbPalette::White());
    Draw();
    ColorLayer& red = Add<ColorLayer>(root_, RectT<int>{10, 10, 2, 2}, RgbPalette::Red());
    // 10 to 12 in the window is 15 to 18 in the output.
    EXPECT_EQ(Draw(), RectT<int>(15, 15, 3, 3));
    EXPECT_EQ(received.At(17, 17), SK_ColorRED);
    red.SetPosition(1, 1);  // 1 to 3 in the window is 1.5 to 4.5 in the output
    // The repainted area reaches from the new place to the end of the old place, at 18.
    EXPECT_EQ(Draw(), RectT<int>(1, 1, 17, 17));
    EXPECT_EQ(received.At(2, 2), SK_ColorRED);
    EXPECT_EQ(received.At(17, 17), SK_ColorWHITE);
}

TEST_F(SceneTest, OtherThreadMayDestroySceneWhileAnotherIsDrawn) {
    auto other = std::make_unique<SceneManager>();
    // All scenes share a pool of nodes. While this scene takes nodes from it, the other gives a
    // hundred back.
    for (int i = 0; i < 100; ++i) {
        Add<UILayer>(root_);
    }
    other->SetRootLayer(&root_);
    other->Sync();
    const std::jthread cleaner([&] { other.reset(); });
    Add<ColorLayer>(root_, WHOLE, RgbPalette::Red());
    Draw();
    EXPECT_EQ(received.At(5, 5), SK_ColorRED);
}

TEST(RenderTarget, KeepsItsSurfaceAndHasCanvasOnlyDuringFrame) {
    NativeWindowToJavaWin32 window(/*function=*/nullptr, 30, 20, 30, 20);
    const std::unique_ptr<RenderTarget> target(
        RenderTarget::MakeFromNativeWindow(reinterpret_cast<unsigned long>(&window)));
    target->Init();
    target->SetDirty(25, 5, 10, 10);
    target->Init();  // keeps the surface
    target->SaveFrameDirty();
    EXPECT_TRUE(target->BeginFrame());
    // The window is 30 wide, so it cuts the changed area.
    EXPECT_EQ(target->GetScreenDirty(), RectT<int>(25, 5, 5, 10));
    EXPECT_NE(target->GetCanvas(), nullptr);
    target->SwapBuffer();
    EXPECT_EQ(target->GetCanvas(), nullptr);
}

TEST(SceneManager, LogsMissingLayersTargetAndCanvas) {
    NativeWindowToJavaWin32 window(/*function=*/nullptr, 1, 1, 1, 1);
    RenderTarget target(reinterpret_cast<unsigned long>(&window));
    EXPECT_FALSE(target.BeginFrame());
    EXPECT_EQ(target.GetScreenDirty(), RectT<int>());
    SceneManager manager;
    ::testing::internal::CaptureStdout();
    manager.Sync();
    manager.Process();
    manager.SetRenderTarget(&target);
    manager.Process();
    const std::string log = ::testing::internal::GetCapturedStdout();
    for (const char* line :
         {"SceneManager::Sync no layer tree", "SceneManager::Process no RenderTarget",
          "SceneManager::Process no canvas"}) {
        EXPECT_THAT(log, HasSubstr(line));
    }
}

}  // namespace
}  // namespace KIVO::QOR
