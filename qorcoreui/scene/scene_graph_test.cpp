// Compares frames that repaint only what has changed with frames that draw everything anew.
#include <algorithm>
#include <cstdint>
#include <optional>
#include <random>
#include <string>
#include <tuple>

#include "gtest/gtest.h"
#include "qorcoreui/task/render_task_draw_cmd_list_layer.h"
#include "qorcoreui/task/render_task_transparent_layer.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "testing/task_layer.h"
#include "testing/window_fixture.h"

namespace KIVO::QOR {
namespace {

using Colors::RgbColor;
using Testing::Add;
using Testing::ColorLayer;
using Testing::TaskLayer;

/// Shows a recorded rectangle, which is `overhang` pixels wider than the layer.
class RecordingLayer : public TaskLayer<RenderTaskDrawCmdListLayer> {
public:
    RecordingLayer(const RectT<int>& rect, SkColor color, int overhang = 0)
        : TaskLayer(rect, [this](auto& task) { task.SetDrawCmdList(&list); }) {
        Testing::RecordRect(list, RectT<int>(0, 0, rect.width + overhang, rect.height).ToRect(),
                            color);
    }

    DrawCmdList list;
};

/// A square with a shadow. The light is not scaled with the output, so in a smaller output the
/// shadow reaches further. This adds 10 pixels for that on each side.
struct ShadowLayer : Testing::ShadowLayer {
    using Testing::ShadowLayer::ShadowLayer;
    RectT<int> GetDirtyRect() const override {
        const RectT<int> rect = Testing::ShadowLayer::GetDirtyRect();
        return {rect.x - 10, rect.y - 10, rect.width + 20, rect.height + 20};
    }
};

/// A tree of layers that changes at random. Trees with the same seed go through the same changes.
class ChangingTree {
public:
    explicit ChangingTree(unsigned seed) : random_(seed) {
        root_.SetRect({0, 0, 150, 150});  // fills the output even at the scale 0.7
        root_.AddToScene();
        Add<ColorLayer>(root_, root_.GetRect(), Colors::RgbPalette::White());
        top_ = &Add<UILayerGroup>(root_);
        top_->SetRect({10, 10, 80, 80});
        for (int i = 0; i < 20; ++i) {
            AddLayer();
        }
    }

    UILayerGroup& GetRoot() { return root_; }

    /// Makes a random change, and returns its name.
    const char* Change() {
        const std::vector<UILayer*> layers = Collect(*top_);
        UILayer& layer = *layers[RandomBelow(layers.size())];
        const std::pair<const char*, std::function<void()>> changes[] = {
            {"add", [&] { AddLayer(); }},
            {"move",
             [&] {
                 layer.SetPosition({RandomBelow(60) - 10, RandomBelow(60) - 10});
             }},
            {"resize", [&] { Resize(layer); }},
            {"scale", [&] { layer.SetScaleX(0.25f * static_cast<float>(RandomBelow(10) - 2)); }},
            {"rotate", [&] { layer.SetRotation(15.0f * static_cast<float>(RandomBelow(24))); }},
            {"pivot", [&] { layer.SetPivotY(static_cast<float>(RandomBelow(30))); }},
            {"alpha", [&] { layer.SetAlpha(0.25f * static_cast<float>(2 + RandomBelow(3))); }},
            {"hide or show", [&] { layer.SetDrawEnable(RandomBelow(4) != 0); }},
            {"clip", [&] { layer.SetClipMode(PickClipMode()); }},
            {"colour", [&] { Recolor(layer); }},
            {"z order", [&] { Sort(layer); }},
            {"reorder", [&] { Move(layer, *layer.GetParent()); }},
            {"reparent", [&] { Move(layer, PickGroup()); }},
            {"remove", [&] { layer.RemoveFromSceneGraph(); }},
            {"add again", [&] { layer.AddToScene(); }},
            {"delete", [&] { delete &layer; }},
        };
        constexpr int ADD = 0;  // the only change for the top group
        const auto& [name, change] =
            changes[&layer == top_ ? ADD : RandomBelow(std::size(changes))];
        change();
        return name;
    }

private:
    /// Returns a random number from 0 up to, but not including, `limit`.
    int RandomBelow(size_t limit) { return static_cast<int>(random_() % limit); }

    RgbColor PickColor() {
        constexpr SkColor COLORS[] = {SK_ColorRED, SK_ColorBLUE, SK_ColorBLACK, 0xA000FF00};
        return RgbColor::FromArgbInt(COLORS[RandomBelow(std::size(COLORS))]);
    }

    UILayer::ClipMode PickClipMode() {
        constexpr int LAST = UILayer::CLIP_BY_SCROLLERS;
        return static_cast<UILayer::ClipMode>(RandomBelow(LAST + 1));
    }

    /// Returns the layer and all layers below it.
    static std::vector<UILayer*> Collect(UILayer& top) {
        std::vector<UILayer*> layers{&top};
        for (size_t next = 0; next < layers.size(); ++next) {
            const auto* group = dynamic_cast<UILayerGroup*>(layers[next]);
            for (size_t i = 0; group != nullptr && i < group->GetChildrenCount(); ++i) {
                layers.push_back(group->GetChildByIndex(i));
            }
        }
        return layers;
    }

    UILayerGroup& PickGroup() {
        std::vector<UILayer*> groups = Collect(*top_);
        std::erase_if(groups, [](const UILayer* layer) { return !layer->IsGroup(); });
        return static_cast<UILayerGroup&>(*groups[RandomBelow(groups.size())]);
    }

    /// Adds a layer of a random kind to a random group.
    void AddLayer() {
        UILayerGroup& group = PickGroup();
        const RectT<int> rect{RandomBelow(40) - 5, RandomBelow(40) - 5, 10 + RandomBelow(40),
                              10 + RandomBelow(40)};
        switch (RandomBelow(10)) {
            case 0:
            case 1:
                AddGroup(group, rect);
                break;
            case 2:
                Add<ShadowLayer>(group, rect);
                break;
            case 3:
                AddLayerInCircle(group, rect);
                break;
            case 4:
                Add<RecordingLayer>(group, rect, PickColor().AsArgbInt(),
                                    /*overhang=*/RandomBelow(2) * 15);
                break;
            case 5:
                Add<TaskLayer<RenderTaskTransparentLayer>>(group, rect);
                break;
            case 6:
                AddScroller(group, rect);
                break;
            default:
                Add<ColorLayer>(group, rect, PickColor());
        }
    }

    UILayerGroup& AddGroup(UILayerGroup& parent, const RectT<int>& rect) {
        UILayerGroup& group = Add<UILayerGroup>(parent);
        group.SetRect(rect);
        group.SetClipEnable(RandomBelow(2) == 0);
        return group;
    }

    void AddLayerInCircle(UILayerGroup& group, const RectT<int>& rect) {
        Add<Testing::ClipBeginLayer>(
            group, rect, std::make_shared<CircleBoundary>(9.0f, 9.0f, /*radius=*/20.0f));
        Add<ColorLayer>(group, rect, PickColor());
        Add<Testing::RestoreLayer>(group, rect);
    }

    void AddScroller(UILayerGroup& parent, const RectT<int>& rect) {
        UILayerGroup& content = Add<UILayerGroup>(AddGroup(parent, rect));
        content.SetRect({RandomBelow(10) - 5, RandomBelow(10) - 5, 60, 60});
        content.scrollsInParent = true;
        Add<ShadowLayer>(content, RectT<int>{0, 0, 10, 10});
    }

    /// Changes the width, but only of layers whose drawing depends on their size.
    void Resize(UILayer& layer) {
        if (layer.IsGroup() || dynamic_cast<ColorLayer*>(&layer) != nullptr) {
            layer.SetWidth(RandomBelow(60));
        }
    }

    void Recolor(UILayer& layer) {
        if (auto* colored = dynamic_cast<ColorLayer*>(&layer)) {
            colored->SetColor(PickColor());
        }
    }

    void Sort(UILayer& layer) {
        layer.zOrder = RandomBelow(3) - 1;
        layer.SetDirty();
        if (RandomBelow(2) == 0) {
            layer.GetParent()->sortChildren = RandomBelow(4) != 0;
            layer.GetParent()->SetDirty();
        }
    }

    void Move(UILayer& layer, UILayerGroup& group) {
        if (std::ranges::count(Collect(layer), &group) == 0) {
            layer.GetParent()->DeleteChild(layer);
            group.InsertChild(layer, RandomBelow(group.GetChildrenCount() + 1));
        }
    }

    std::mt19937 random_;
    UILayerGroup root_;
    UILayerGroup* top_;
};

/// The parameter is the scale of the output.
class SceneGraphTest : public WindowFixture, public ::testing::WithParamInterface<float> {
protected:
    using Pixels = std::vector<uint32_t>;
    using Areas = std::vector<RectT<int>>;

    static void SetOutputScale(float scale) {
        ScaleRenderBuffer::GetInstance().scaleX = scale;
        ScaleRenderBuffer::GetInstance().scaleY = scale;
    }

    /// Returns the pixels of the first frame in a new window, which draws all or only the areas
    /// `clips`. Skia smooths a slanted edge a little differently where a clip cuts it. So a
    /// repainted area can only be compared with a frame that has the same clips.
    static Pixels DrawAnew(UILayerGroup& root, const std::optional<Areas>& clips) {
        // Static, because the window takes a plain function, which can't capture a variable.
        static Pixels pixels;
        const auto receive = [](const uint8_t* bytes, int, int, int, int, int, int) {
            const auto* first = reinterpret_cast<const uint32_t*>(bytes);
            pixels.assign(first, first + SIZE * SIZE);
        };
        NativeWindowToJavaWin32 window(receive, SIZE, SIZE, SIZE, SIZE);
        RenderTarget target(reinterpret_cast<unsigned long>(&window));
        target.Init();
        SceneManager manager;
        manager.SetRenderTarget(&target);
        manager.SetRootLayer(&root);
        root.Update();
        manager.Sync();
        if (clips) {
            // BeginFrame scales the dirty rectangles, but `clips` are in pixels of the output.
            SetOutputScale(1);
            target.SetDirty(0, 0, 0, 0);
            std::ranges::for_each(*clips, [&](const auto& clip) { target.MergeDirty(clip); });
        }
        target.SaveFrameDirty();
        target.BeginFrame();
        SetOutputScale(GetParam());
        manager.Process();
        target.SwapBuffer();
        return std::move(pixels);
    }

    /// Makes a new tree, changes it `changes` times, and draws all or only the areas `clips`.
    /// The tree was never drawn before, so these pixels are right.
    static Pixels DrawAfter(unsigned seed, int changes, const std::optional<Areas>& clips = {}) {
        ChangingTree twin(seed);
        for (int i = 0; i < changes; ++i) {
            twin.Change();
        }
        return DrawAnew(twin.GetRoot(), clips);
    }

    /// Looks for a wrong pixel in the last frame, which has repainted the areas `repainted`. There,
    /// the pixels must be those of `part`, which are the same areas drawn anew. Outside, no pixel
    /// may need a repaint: `before` and `after`, the whole picture drawn anew before and after the
    /// change, must be equal. Returns an empty text if all pixels are right.
    static std::string FindFault(const Areas& repainted, const Pixels& part, const Pixels& before,
                                 const Pixels& after) {
        for (int i = 0; i < SIZE * SIZE; ++i) {
            const int x = i % SIZE;
            const int y = i / SIZE;
            const bool isRepainted = std::ranges::any_of(repainted, [&](const RectT<int>& area) {
                return area.Contains({x, y, 1, 1});
            });
            if (isRepainted ? received.last.pixels[i] != part[i] : before[i] != after[i]) {
                return "(" + std::to_string(x) + ", " + std::to_string(y) + ") is " +
                       (isRepainted ? "wrong" : "not repainted");
            }
        }
        return "";
    }
};

TEST_P(SceneGraphTest, RepaintsEverythingThatAChangeAffects) {
    SetOutputScale(GetParam());
    for (unsigned seed = 0; seed < 30; ++seed) {
        ChangingTree tree(seed);
        SetRoot(tree.GetRoot());
        Draw();
        Pixels before = DrawAfter(seed, /*changes=*/0);
        int changes = 0;
        for (int frame = 0; frame < 50; ++frame) {
            std::string changeNames;
            const int changesInFrame = 1 + frame % 3;
            for (int i = 0; i < changesInFrame; ++i) {
                changeNames += std::string(", ") + tree.Change();
            }
            changes += changesInFrame;
            Areas repainted;
            if (!Draw().IsEmpty()) {
                const auto parts = Output().GetScreenDirtyParts();
                repainted.assign(parts.begin(), parts.end());
            }

            const Pixels after = DrawAfter(seed, changes);
            const Pixels part = repainted.empty() ? after : DrawAfter(seed, changes, repainted);
            ASSERT_EQ(FindFault(repainted, part, before, after), "")
                << "seed " << seed << ", frame " << frame << changeNames;
            before = after;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(OutputScale, SceneGraphTest, ::testing::Values(1.0f, 1.5f, 0.7f));

class SceneChangeTest : public WindowFixture {
protected:
    SceneChangeTest() { Add<ColorLayer>(root_, WHOLE, Colors::RgbPalette::White()); }

    static long Count(SkColor color) { return std::ranges::count(received.last.pixels, color); }
};

TEST_F(SceneChangeTest, UnclippedLayerCoversItsWholeDrawing) {
    using Drawing = void (*)(CanvasHolder&, QORPaint&);
    const std::tuple<const char*, Drawing, RectT<int>> cases[] = {
        {"overhang",
         [](CanvasHolder& holder, QORPaint& paint) {
             holder.DrawRect({0, 0, 30, 10}, paint);
         },
         {20, 20, 30, 10}},
        {"stroke inside",
         [](CanvasHolder& holder, QORPaint& paint) {
             paint.SetStyle(SkPaint::kStroke_Style);
             paint.SetStrokeWidth(4);
             holder.DrawRect({2, 2, 6, 6}, paint);
         },
         {20, 20, 10, 10}},
        {"moved",
         [](CanvasHolder& holder, QORPaint& paint) {
             holder.Translate(-5, 20);
             holder.DrawCircle(0, 0, 5, paint);
         },
         // The area of the layer together with that of the circle.
         {10, 20, 20, 25}},
        {"cut by its own clip",
         [](CanvasHolder& holder, QORPaint& paint) {
             holder.ClipRect({0, 0, 15, 10}, PlatformCanvas::INTERSECT);
             holder.DrawRect({0, 0, 60, 60}, paint);
         },
         {20, 20, 15, 10}},
    };
    for (const auto& [name, draw, covered] : cases) {
        auto& layer = Add<RecordingLayer>(root_, RectT<int>{20, 20, 10, 10}, SK_ColorBLACK);
        layer.SetClipEnable(false);
        layer.list.ClearOpItems();  // `draw` records another drawing in place of the rectangle
        CanvasHolder holder;
        holder.SetDrawCmdList(layer.list);
        QORPaint black;
        draw(holder, black);
        Draw();
        EXPECT_GT(Count(SK_ColorBLACK), 0) << name;
        layer.SetDrawEnable(false);
        EXPECT_EQ(Draw(), covered) << name;
        EXPECT_EQ(Count(SK_ColorWHITE), SIZE * SIZE) << name;
    }
}

// The listener makes the layer higher after Update has computed the layer's rectangle in the
// window. So the first frame may draw more than that rectangle, and the next has to remove all of
// it.
TEST_F(SceneChangeTest, ResizingInPositionListenerLeavesNoOldPixels) {
    auto& ground = Add<ColorLayer>(root_, WHOLE, Colors::RgbPalette::White());
    for (const bool clips : {true, false}) {
        auto& layer =
            Add<ColorLayer>(root_, RectT<int>{10, 10, 20, 20}, Colors::RgbPalette::Black());
        layer.SetClipEnable(clips);
        layer.SetComponentPositionChangeCallBack([&] { layer.SetHeight(80); });
        ground.Invalidate();  // repaints the whole window, and so all that the layer draws
        Draw();
        layer.SetComponentPositionChangeCallBack(nullptr);
        layer.SetRect({50, 10, 20, 20});
        Draw();
        EXPECT_EQ(Count(SK_ColorBLACK), 20 * 20) << clips;
        layer.SetDrawEnable(false);
    }
}

TEST_F(SceneChangeTest, ChildRemovedFromUnchangedGroupDisappears) {
    auto& group = Add<UILayerGroup>(root_);
    group.SetRect(WHOLE);
    const std::unique_ptr<UILayer> child(
        &Add<RecordingLayer>(group, RectT<int>{0, 0, 9, 9}, SK_ColorRED));
    Draw();
    group.DeleteChild(*child);
    Draw();
    EXPECT_EQ(Count(SK_ColorRED), 0);
}

TEST_F(SceneChangeTest, ChildrenMoveWithGroupWhenListenerDeletesSibling) {
    auto& group = Add<UILayerGroup>(root_);
    std::unique_ptr<UILayer> first(&Add<UILayer>(group));
    UILayer& second = Add<UILayer>(group);
    const UILayer& third = Add<UILayer>(group);
    Draw();
    second.SetComponentPositionChangeCallBack([&] { first.reset(); });
    group.SetPosition(30, 0);
    Draw();
    EXPECT_EQ(third.GetAbsX(), 30);
}

/// A window that is so large that changes in its corners are drawn by themselves.
class LargeSceneTest : public WindowFixture {
protected:
    LargeSceneTest() : WindowFixture(400, 400) {}
};

TEST_F(LargeSceneTest, FrameLeavesOutWhatLiesBetweenChanges) {
    Add<ColorLayer>(root_, root_.GetRect(), Colors::RgbPalette::White());
    auto& first = Add<ColorLayer>(root_, RectT<int>{0, 0, 20, 20}, Colors::RgbPalette::White());
    auto& last = Add<ColorLayer>(root_, RectT<int>{380, 380, 20, 20}, Colors::RgbPalette::White());
    Draw();
    Output().BeginFrame();
    Output().GetCanvas()->DrawColor(SK_ColorRED, SkBlendMode::kSrc);  // stays where nothing draws

    first.SetColor(Colors::RgbPalette::Black());
    last.SetColor(Colors::RgbPalette::Black());
    EXPECT_EQ(Draw(), root_.GetRect()) << "the host gets one rectangle";
    EXPECT_EQ(received.At(10, 10), SK_ColorBLACK);
    EXPECT_EQ(received.At(390, 390), SK_ColorBLACK);
    EXPECT_EQ(received.At(200, 200), SK_ColorRED);
}

TEST_F(SceneChangeTest, TreeCanBeDrawnIntoRecordingOfItsLayer) {
    auto& layer = Add<RecordingLayer>(root_, RectT<int>{0, 0, 9, 9}, SK_ColorRED);
    CanvasHolder holder;
    holder.SetDrawCmdList(layer.list);
    root_.RenderToCanvas(&holder);
    // The list does not play itself again and again while it grows.
    EXPECT_LT(layer.list.GetOpItems().size(), 20u);
}

}  // namespace
}  // namespace KIVO::QOR
