// Frames that repaint only what changed, held against frames that paint everything.
#include <algorithm>
#include <cstdlib>
#include <random>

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

/// Shows a recording of its own.
class RecordingLayer : public TaskLayer<RenderTaskDrawCmdListLayer> {
public:
    RecordingLayer(const RectT<int>& rect, SkColor color)
        : TaskLayer(rect, [this](auto& task) { task.SetDrawCmdList(&list_); }) {
        Testing::RecordRect(list_, RectT<int>(0, 0, rect.width, rect.height).ToRect(), color);
    }

private:
    DrawCmdList list_;
};

/// A tree that changes at random. Trees with the same seed go through the same changes.
class ChangingTree {
public:
    explicit ChangingTree(unsigned seed) : random_(seed) {
        root_.SetRect({0, 0, 100, 100});
        root_.AddToScene();
        Add<ColorLayer>(root_, root_.GetRect(), Colors::RgbPalette::White());
        top_ = &Add<UILayerGroup>(root_);
        top_->SetRect({10, 10, 80, 80});
        for (int i = 0; i < 20; ++i) {
            AddLayer();
        }
    }

    UILayerGroup& GetRoot() { return root_; }

    /// Answers what it did.
    const char* Change() {
        const std::vector<UILayer*> layers = Collect(*top_);
        UILayer& layer = *layers[Below(layers.size())];
        const std::pair<const char*, std::function<void()>> changes[] = {
            {"add", [&] { AddLayer(); }},
            {"move",
             [&] {
                 layer.SetPosition({Below(60) - 10, Below(60) - 10});
             }},
            {"resize", [&] { Resize(layer); }},
            {"scale", [&] { layer.SetScaleX(0.25f * static_cast<float>(Below(10) - 2)); }},
            {"rotate", [&] { layer.SetRotation(15.0f * static_cast<float>(Below(24))); }},
            {"pivot", [&] { layer.SetPivotY(static_cast<float>(Below(30))); }},
            {"alpha", [&] { layer.SetAlpha(0.25f * static_cast<float>(2 + Below(3))); }},
            {"hide or show", [&] { layer.SetDrawEnable(Below(4) != 0); }},
            {"clip", [&] { layer.SetClipEnable(Below(3) == 0); }},
            {"colour", [&] { Recolor(layer); }},
            {"z order", [&] { Sort(layer); }},
            {"reorder", [&] { Move(layer, *layer.GetParent()); }},
            {"reparent", [&] { Move(layer, PickGroup()); }},
            {"remove", [&] { layer.RemoveFromSceneGraph(); }},
            {"add again", [&] { layer.AddToScene(); }},
            {"delete", [&] { Delete(layer); }},
        };
        const auto& [name, change] = changes[&layer == top_ ? 0 : Below(std::size(changes))];
        change();
        return name;
    }

private:
    int Below(size_t limit) { return static_cast<int>(random_() % limit); }

    RgbColor PickColor() {
        constexpr SkColor COLORS[] = {SK_ColorRED, SK_ColorBLUE, SK_ColorBLACK, 0xA000FF00};
        return RgbColor::FromArgbInt(COLORS[Below(std::size(COLORS))]);
    }

    /// The layer and all below it.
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
        return static_cast<UILayerGroup&>(*groups[Below(groups.size())]);
    }

    void AddLayer() {
        UILayerGroup& group = PickGroup();
        const RectT<int> rect{Below(40) - 5, Below(40) - 5, 10 + Below(40), 10 + Below(40)};
        switch (Below(9)) {
            case 0:
            case 1: {
                UILayerGroup& inner = Add<UILayerGroup>(group);
                inner.SetRect(rect);
                inner.SetClipEnable(Below(2) == 0);
                break;
            }
            case 2:
                Add<Testing::ShadowLayer>(group, rect);
                break;
            case 3:
                Add<Testing::ClipBeginLayer>(group, rect,
                                             std::make_shared<CircleBoundary>(9.0f, 9.0f, 20.0f));
                Add<ColorLayer>(group, rect, PickColor());
                Add<Testing::RestoreLayer>(group, rect);
                break;
            case 4:
                Add<RecordingLayer>(group, rect, PickColor().AsArgbInt());
                break;
            case 5:
                Add<TaskLayer<RenderTaskTransparentLayer>>(group, rect);
                break;
            default:
                Add<ColorLayer>(group, rect, PickColor());
        }
    }

    /// Only layers whose drawing follows their size.
    void Resize(UILayer& layer) {
        if (layer.IsGroup() || dynamic_cast<ColorLayer*>(&layer) != nullptr) {
            layer.SetWidth(Below(60));
        }
    }

    void Recolor(UILayer& layer) {
        if (auto* colored = dynamic_cast<ColorLayer*>(&layer)) {
            colored->SetColor(PickColor());
        }
    }

    void Sort(UILayer& layer) {
        layer.zOrder = Below(3) - 1;
        layer.SetDirty();
        if (Below(2) == 0) {
            layer.GetParent()->sortChildren = Below(4) != 0;
            layer.GetParent()->SetDirty();
        }
    }

    void Move(UILayer& layer, UILayerGroup& group) {
        if (std::ranges::count(Collect(layer), &group) == 0) {
            layer.RequestParentDirty();
            layer.GetParent()->DeleteChild(layer);
            group.InsertChild(layer, Below(group.GetChildrenCount() + 1));
        }
    }

    static void Delete(UILayer& layer) {
        layer.RequestParentDirty();
        delete &layer;
    }

    std::mt19937 random_;
    UILayerGroup root_;
    UILayerGroup* top_;
};

class SceneGraphTest : public WindowFixture, public ::testing::WithParamInterface<float> {
protected:
    /// The first frame of a window of its own.
    static std::vector<uint32_t> DrawAnew(UILayerGroup& root) {
        static std::vector<uint32_t> pixels;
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
        target.SaveFrameDirty();
        target.BeginFrame();
        manager.Process();
        target.SwapBuffer();
        return std::move(pixels);
    }

    /// Skia smooths a slanted edge a little differently, and may tip single pixels of it, where a
    /// clip cuts it. What was not repainted shows as a line of wrong pixels, across or down.
    static bool LookAlike(const std::vector<uint32_t>& a, const std::vector<uint32_t>& b) {
        constexpr int TOLERANCE = 48;
        constexpr size_t LINE = 6;
        const auto differs = [&](size_t i) {
            return i < a.size() && std::ranges::any_of(std::array{0, 8, 16, 24}, [&](int shift) {
                       return std::abs(int(a[i] >> shift & 0xFF) - int(b[i] >> shift & 0xFF)) >
                              TOLERANCE;
                   });
        };
        for (size_t i = 0; i < a.size(); ++i) {
            for (const size_t step : {1, SIZE}) {
                size_t length = 0;
                while (differs(i + length * step)) {
                    ++length;
                }
                if (length >= LINE) {
                    return false;
                }
            }
        }
        return true;
    }
};

TEST_P(SceneGraphTest, RepaintsAllThatAChangeTouches) {
    ScaleRenderBuffer::GetInstance().scaleX = GetParam();
    ScaleRenderBuffer::GetInstance().scaleY = GetParam();
    for (unsigned seed = 0; seed < 30; ++seed) {
        ChangingTree tree(seed);
        SetRoot(tree.GetRoot());
        int changes = 0;
        for (int frame = 0; frame < 50; ++frame) {
            std::string done;
            for (int i = 0; i <= frame % 3; ++i, ++changes) {
                done += std::string(", ") + tree.Change();
            }
            Draw();

            // This one has never been drawn, so nothing in it can be out of date.
            ChangingTree twin(seed);
            for (int i = 0; i < changes; ++i) {
                twin.Change();
            }
            ASSERT_TRUE(LookAlike(host.pixels, DrawAnew(twin.GetRoot())))
                << "seed " << seed << ", frame " << frame << done;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(OutputScale, SceneGraphTest, ::testing::Values(1.0f, 1.5f, 0.7f));

}  // namespace
}  // namespace KIVO::QOR
