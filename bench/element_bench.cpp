// Measures elements:
// - mixed elements against the same canvas calls written by hand,
// - a large vector drawing against a small one,
// - a background that many components share against one for each,
// - frames while a photograph is decoded against frames without that.
#include <deque>
#include <memory>
#include <sstream>
#include <vector>

#include "bench/components.h"
#include "bench/output.h"
#include "bench/pixels.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "include/effects/SkGradientShader.h"
#include "platform/image/test_pictures.h"
#include "qor/element/layer_element.h"
#include "qor/element/pixel_map_element.h"
#include "qor/element/shape_element.h"
#include "qor/element/vector_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layer/ui_image_layer.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/scene/scene_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int WIDTH = 1080;
constexpr int HEIGHT = 1920;

/// Records a drawing and replays it on pixels of its own.
class Player {
public:
    template <typename Drawing>
    void Play(const Drawing& draw) {
        list_.ClearOpItems();
        holder_.StartRecording(list_);
        draw(holder_);
        SkiaCanvas canvas(&canvas_);
        list_.ForEachOpItem([&](const OpItem& item) { item.Processing(canvas); });
    }

    bool ShowsTheSame(const Player& other) const {
        return Bench::HaveSamePixels(pixels_, other.pixels_);
    }

private:
    SkBitmap pixels_ = Bench::NewWhitePixels(WIDTH, HEIGHT);
    SkCanvas canvas_{pixels_};
    DrawCmdList list_;
    CanvasHolder holder_;
};

/// Elements of four kinds in turn: shapes, gradients, pixel maps, and stacks of a shape and a pixel
/// map. They are 48 to 300 pixels wide and high.
class Mix {
public:
    enum Kind { SHAPE, GRADIENT, PIXEL_MAP, STACK, KINDS };

    struct Item {
        Kind kind;
        RectT<int> place;
        Element* element;
        std::shared_ptr<IElementRenderPlugin> renderer;
    };

    explicit Mix(int count) {
        Bench::SetTranslucentPicture(bitmap_, PICTURE, PICTURE);
        for (int i = 0; i < count; ++i) {
            const auto kind = static_cast<Kind>(i % KINDS);
            // The prime factors spread the places and sizes.
            const RectT<int> place(i * 97 % (WIDTH - 300), i * 61 % (HEIGHT - 300),
                                   48 + i * 37 % 253, 48 + i * 53 % 253);
            Element& element = Make(kind);
            items_.push_back({kind, place, &element, element.CreateElementRenderPlugin()});
        }
    }

    const std::vector<Item>& GetItems() const { return items_; }

    void DrawElements(CanvasHolder& canvas) const {
        for (const auto& [kind, place, element, renderer] : items_) {
            DrawAt(canvas, place.x, place.y,
                   [&] { renderer->DrawElement(canvas, element, place.width, place.height); });
        }
    }

    void DrawByHand(CanvasHolder& canvas) const {
        for (const auto& [kind, place, element, renderer] : items_) {
            const Rect area = RectT<int>(0, 0, place.width, place.height).ToRect();
            DrawAt(canvas, place.x, place.y, [&] { Draw(canvas, kind, area); });
        }
    }

private:
    static constexpr int PICTURE = 96;
    static constexpr int STROKE = 2;
    static constexpr int INLAY = 8;
    static constexpr float RADIUS = 12;
    static constexpr SkColor COLORS[] = {0xFF336699, 0xFFDD8822};

    template <typename Drawing>
    static void DrawAt(CanvasHolder& canvas, int x, int y, const Drawing& draw) {
        canvas.Save();
        canvas.Translate(static_cast<float>(x), static_cast<float>(y));
        draw();
        canvas.Restore();
    }

    template <typename Class, typename... Arguments>
    Class& New(Arguments... arguments) {
        return static_cast<Class&>(*elements_.emplace_back(std::make_unique<Class>(arguments...)));
    }

    Element& Make(Kind kind) {
        if (kind == PIXEL_MAP) {
            return New<PixelMapElement>(bitmap_.GetPixelMap());
        }
        if (kind == STACK) {
            auto& stack = New<LayerElement>();
            stack.AddElements({&Make(SHAPE), &Make(PIXEL_MAP)});
            stack.SetElementInlay(/*index=*/1, INLAY, INLAY, INLAY, INLAY);
            return stack;
        }
        const auto first = Colors::RgbColor::FromArgbInt(COLORS[0]);
        const auto second = Colors::RgbColor::FromArgbInt(COLORS[1]);
        auto& shape = New<ShapeElement>();
        if (kind == GRADIENT) {
            shape.SetColors({first, second});
        } else {
            shape.SetColor(first);
            shape.SetStroke(STROKE, second);
            shape.SetCornerRadius(RADIUS);
        }
        return shape;
    }

    void Draw(CanvasHolder& canvas, Kind kind, const Rect& area) const {
        Brush paint;
        if (kind == SHAPE) {
            const Rect rect(STROKE / 2, STROKE / 2, area.width - STROKE, area.height - STROKE);
            paint.SetColor(COLORS[0]);
            canvas.DrawRoundRect(rect, RADIUS, RADIUS, paint);
            paint.SetColor(COLORS[1]);
            paint.SetStyle(SkPaint::kStroke_Style);
            paint.SetStrokeWidth(STROKE);
            canvas.DrawRoundRect(rect, RADIUS, RADIUS, paint);
        } else if (kind == GRADIENT) {
            const SkPoint ends[] = {{area.width / 2, 0}, {area.width / 2, area.height}};
            paint.SetShader(
                SkGradientShader::MakeLinear(ends, COLORS, nullptr, 2, SkTileMode::kClamp));
            canvas.DrawRect(area, paint);
        } else if (kind == PIXEL_MAP) {
            paint.SetFilterQuality(Brush::LINEAR);
            paint.SetAntiAlias(false);
            canvas.DrawBitmapRect(&bitmap_, {0, 0, PICTURE, PICTURE}, area, paint);
        } else {
            const Rect inner(0, 0, area.width - 2 * INLAY, area.height - 2 * INLAY);
            Draw(canvas, SHAPE, area);
            DrawAt(canvas, INLAY, INLAY, [&] { Draw(canvas, PIXEL_MAP, inner); });
        }
    }

    PlatformBitmap bitmap_;
    std::vector<std::unique_ptr<Element>> elements_;
    std::vector<Item> items_;
};

/// Measures drawing mixed elements, and the same canvas calls written by hand. The two take turns,
/// so that a change of the machine's speed affects both. The benchmarks below do the same.
void MixedElements(benchmark::State& state) {
    const Mix mix(1000);
    const auto drawElements = [&](CanvasHolder& canvas) { mix.DrawElements(canvas); };
    const auto drawByHand = [&](CanvasHolder& canvas) { mix.DrawByHand(canvas); };
    Player player;
    Player other;
    player.Play(drawElements);
    other.Play(drawByHand);
    if (!player.ShowsTheSame(other)) {
        state.SkipWithError("The elements and the calls by hand do not draw the same pixels");
        return;
    }
    Times elementTimes, handTimes;
    for (auto _ : state) {
        elementTimes.Add([&] { player.Play(drawElements); });
        handTimes.Add([&] { player.Play(drawByHand); });
    }
    state.counters["by_hand_us"] = handTimes.MedianInMicroseconds();
    state.counters["elements/by_hand"] = Ratio(elementTimes, handTimes);
}
BENCHMARK(MixedElements)->Unit(benchmark::kMillisecond)->MinTime(3);

/// Returns a drawing with this number of paths. Each path covers the whole drawing, so the pictures
/// of all drawings take the same time to put on the canvas.
std::unique_ptr<VectorElement> NewVector(int paths) {
    auto vector = std::make_unique<VectorElement>();
    vector->SetElementSize(/*viewportWidth=*/24, /*viewportHeight=*/24, 96, 96);
    for (int i = 0; i < paths; ++i) {
        const auto shift = static_cast<float>(i % 20);
        VectorElement::FullPath* path = vector->GetFullPath(/*parent=*/nullptr);
        // A move to a point, two curves and the end, with 2, 8 and 0 coordinates.
        path->SetData(
            {{'M', 'Q', 'Z'}, {shift - 60, shift, 12, -60, 84, 24, 12, 84, -60, 24}, {2, 8, 0}});
        path->UpdatePath();
        VectorElement::FullPath::PropertyFields fields;
        fields.fillColor = 0xFF000000 + 1237 * i;
        path->SetProperty(fields);
    }
    return vector;
}

/// Measures drawing an unchanged vector element again. The element keeps the picture that it has
/// rendered first, so the number of its paths should not matter.
void UnchangedVector(benchmark::State& state) {
    const std::unique_ptr<VectorElement> few = NewVector(5);
    const std::unique_ptr<VectorElement> many = NewVector(200);
    const auto renderer = few->CreateElementRenderPlugin();
    Player player;
    const auto play = [&](const VectorElement& vector) {
        player.Play([&](CanvasHolder& canvas) { renderer->DrawElement(canvas, &vector, 96, 96); });
    };
    play(*few);  // renders the picture
    play(*many);
    Times fewTimes, manyTimes;
    for (auto _ : state) {
        fewTimes.Add([&] { play(*few); });
        manyTimes.Add([&] { play(*many); });
    }
    state.counters["5_paths_us"] = fewTimes.MedianInMicroseconds();
    state.counters["200/5"] = Ratio(manyTimes, fewTimes);
}
BENCHMARK(UnchangedVector)->Unit(benchmark::kMicrosecond);

/// Measures creating a tree of components and drawing its first frame, when all share one
/// background and when each has its own. With `sizes` = 0 all components have one size, with 1 they
/// have seven different sizes.
void SharedBackground(benchmark::State& state) {
    constexpr int COMPONENTS = 10'000;
    Bench::Output output(WIDTH, HEIGHT);
    const auto measure = [&](Times& times, int backgroundCount) {
        std::deque<ShapeElement> backgrounds(backgroundCount);
        for (ShapeElement& background : backgrounds) {
            background.SetColor(Colors::RgbPalette::White());
        }
        std::deque<UIComponent> components(COMPONENTS);
        UIComponentContainer root;
        WindowSceneManager* manager = Bench::CreateScene(root, output);
        times.Add([&] {
            for (int i = 0; i < COMPONENTS; ++i) {
                const int size = state.range(0) == 0 ? 9 : 2 + i % 7;
                components[i].SetBackground(&backgrounds[i % backgroundCount]);
                Bench::Place(components[i], {i % 100 * 10, i / 100 * 10, size, size});
                root.AddComponent(&components[i]);
            }
            Bench::DrawFrame(*manager, output);
        });
    };
    Times shared, own;
    for (auto _ : state) {
        measure(shared, /*backgroundCount=*/1);
        measure(own, /*backgroundCount=*/COMPONENTS);
    }
    state.counters["own_us"] = own.MedianInMicroseconds();
    state.counters["shared/own"] = Ratio(shared, own);
}
BENCHMARK(SharedBackground)
    ->ArgName("sizes")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->MinTime(3);

/// Returns a JPEG picture with as much detail as the picture of a camera.
std::stringstream NewPhotograph() {
    SkBitmap photo;
    photo.allocN32Pixels(4000, 3000);
    uint32_t noise = 1;
    for (int y = 0; y < photo.height(); ++y) {
        for (int x = 0; x < photo.width(); ++x) {
            // The next number of a simple random generator, whose highest bits become the noise of
            // the picture.
            noise = noise * 1664525 + 1013904223;
            *photo.getAddr32(x, y) = SkColorSetRGB(x / 20, y / 16, 100) + (noise >> 28) * 0x010101;
        }
    }
    return std::stringstream(Media::EncodeJpeg(photo));
}

/// Measures frames that record and draw a hundred elements again, with and without a photograph
/// that is decoded meanwhile.
void FramesWhileDecoding(benchmark::State& state) {
    constexpr int CALM_FRAMES = 10;
    const std::stringstream photograph = NewPhotograph();
    const Mix mix(100);
    UILayerGroup root;
    root.SetRect({0, 0, WIDTH, HEIGHT});
    for (const Mix::Item& item : mix.GetItems()) {
        auto* layer = new UIElementLayer();
        layer->SetRect(item.place);
        layer->SetElement(item.element, /*state=*/0, LAYOUT_DIRECTION_LTR);
        root.AddChild(*layer);
    }
    UIImageLayer image;
    image.SetRect({0, 0, WIDTH, WIDTH * 3 / 4});
    image.SetScaleMode(ScaleModeCalculater::FIT_CENTER);
    root.AddChild(image);
    root.AddToScene();

    Bench::Output output(WIDTH, HEIGHT);
    SceneManager scene;
    scene.SetRootLayer(&root);
    scene.SetRenderTarget(&output.target);
    const auto drawFrame = [&] {
        root.SetChildrenDirty();
        root.SetRenderDirtyRecursive();
        root.Update();
        output.Render(scene);
    };

    const auto looper = ThreadLooper::Create();
    Times calm, decoding;
    double decodingFrames = 0;
    for (auto _ : state) {
        image.SetImage(nullptr);
        for (int i = 0; i < CALM_FRAMES; ++i) {
            calm.Add(drawFrame);
        }
        image.SetStream(&photograph);
        while (image.GetImage()->GetSkImage() == nullptr) {
            decoding.Add(drawFrame);
            ++decodingFrames;
            Bench::RunDueTasks(*looper);  // one of them shows the decoded photograph
        }
    }
    state.counters["frames_a_decode"] = {decodingFrames, benchmark::Counter::kAvgIterations};
    state.counters["calm_us"] = calm.MedianInMicroseconds();
    state.counters["decoding/calm"] = Ratio(decoding, calm);
}
BENCHMARK(FramesWhileDecoding)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
