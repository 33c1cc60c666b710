// Measures a window of 1,000 layers:
// - a frame of all layers against making the same calls directly with Skia,
// - later frames against the first one,
// - the memory that 100,000 frames leave behind.
#include <memory>
#include <vector>

#include "bench/bytes_in_use.h"
#include "bench/output.h"
#include "bench/pixels.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkFont.h"
#include "include/core/SkSurface.h"
#include "platform/minikin/Layout.h"
#include "qorcoreui/scene/scene_manager.h"
#include "qorcoreui/task/render_task_image_layer.h"
#include "qorcoreui/task/render_task_text_layer.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/text/minikin_utils.h"
#include "qorcoreui_adapter/thread/thread_looper.h"
#include "testing/task_layer.h"

namespace KIVO::QOR {

namespace {

using Testing::Add;
using Testing::TaskLayer;

// Each card is a group of four layers: a colour, a rounded area, an image and a text.
constexpr int COLUMNS = 10;
constexpr int ROWS = 25;
constexpr int CARDS = COLUMNS * ROWS;
const RectT<int> AREA{0, 0, 108, 76};
const RectT<int> ROUNDED{4, 4, 100, 68};
const RectT<int> IMAGE{8, 8, 48, 48};
const RectT<int> TEXT{8, 50, 92, 24};
const int WIDTH = COLUMNS * AREA.width;
const int HEIGHT = ROWS * AREA.height;

constexpr float RADIUS = 8;
constexpr float BASELINE = 18;

RectT<int> GetCardRect(int index) {
    return {index % COLUMNS * AREA.width, index / COLUMNS * AREA.height, AREA.width, AREA.height};
}

/// The content of the cards. Draws it with layers, or with Skia alone.
class Cards {
public:
    Cards() {
        Bench::SetTranslucentPicture(bitmap_, IMAGE.width, IMAGE.height);
        roundedPaint_.SetColor(0xFF99BBDD);
        textPaint_.SetTextSize(20);

        const minikin::Layout layout = MinikinUtils::DoLayout(textPaint_, u"0");
        font_.setSize(20);
        font_.setSubpixel(true);
        MinikinUtils::PopulateSkFont(font_, layout.getFont(0), layout.getFakery(0));
        for (int i = 0; i < CARDS; ++i) {
            // Each card has another number. Digits have no kerning, which Skia alone would leave
            // out.
            labels_.push_back(std::to_string(1'000'000 + 7919 * i));
        }
    }

    void AddCard(UILayerGroup& root, int index) const {
        UILayerGroup& card = Add<UILayerGroup>(root);
        card.SetRect(GetCardRect(index));
        Add<Testing::ColorLayer>(card, AREA, Colors::RgbPalette::White());
        Add<TaskLayer<RoundedTask>>(card, ROUNDED, [this](auto& task) { task.cards = this; });
        Add<TaskLayer<RenderTaskImageLayer>>(card, IMAGE,
                                             [this](auto& task) { task.SetImage(&bitmap_); });
        Add<TaskLayer<RenderTaskTextLayer>>(card, TEXT, [this, index](auto& task) {
            TextLine line;
            line.text.assign(labels_[index].begin(), labels_[index].end());
            line.y = BASELINE;
            TextInfo info;
            info.AddLine(line);
            task.SetTextInfo(info);
            task.SetPaint(textPaint_);
        });
    }

    /// If `clips` is set, clips each drawing to its rectangle, as layers do.
    void DrawWithSkia(SkCanvas& canvas, bool clips) const {
        const sk_sp<SkImage> image = bitmap_.GetSkImage();
        QORPaint white;
        white.SetColor(SK_ColorWHITE);
        const QORPaint plain;
        for (int i = 0; i < CARDS; ++i) {
            const auto drawIn = [&](const RectT<int>& rect, const auto& draw) {
                const Rect card = GetCardRect(i).ToRect();
                const SkRect area = rect.ToRect().ToSkRect().makeOffset(card.x, card.y);
                const SkAutoCanvasRestore restore(clips ? &canvas : nullptr, /*doSave=*/true);
                if (clips) {
                    canvas.clipRect(area);
                }
                draw(area);
            };
            drawIn(AREA, [&](const SkRect& area) { canvas.drawRect(area, white.GetSkPaint()); });
            drawIn(ROUNDED, [&](const SkRect& area) {
                canvas.drawRoundRect(area, RADIUS, RADIUS, roundedPaint_.GetSkPaint());
            });
            drawIn(IMAGE, [&](const SkRect& area) {
                canvas.drawImage(image, area.x(), area.y(), {}, &plain.GetSkPaint());
            });
            drawIn(TEXT, [&](const SkRect& area) {
                canvas.drawString(labels_[i].c_str(), area.x(), area.y() + BASELINE, font_,
                                  textPaint_.GetSkPaint());
            });
        }
    }

private:
    /// Draws a rounded rectangle, like the renderer of a ShapeElement.
    struct RoundedTask : RenderTask {
        void OnRender(CanvasHolder& holder) override {
            holder.DrawRoundRect(GetArea(), RADIUS, RADIUS, cards->roundedPaint_);
        }
        const Cards* cards = nullptr;
    };

    PlatformBitmap bitmap_;
    QORPaint roundedPaint_;
    QORPaint textPaint_;
    SkFont font_;
    std::vector<std::string> labels_;
};

struct Window {
    Window() { Load(); }

    /// Creates new layers and a new scene, so that the next frame is a first one.
    void Load() {
        scene = std::make_unique<SceneManager>();
        root = std::make_unique<UILayerGroup>();
        root->SetRect({0, 0, WIDTH, HEIGHT});
        for (int i = 0; i < CARDS; ++i) {
            cards.AddCard(*root, i);
        }
        scene->SetRootLayer(root.get());
        scene->SetRenderTarget(&output.target);
    }

    void DrawFrame() {
        root->Update();
        output.Render(*scene);
    }

    UILayerGroup& GetCard(int index) const {
        return static_cast<UILayerGroup&>(*root->GetChildByIndex(index));
    }

    UILayer& ChangeText(int card) const {
        UILayer& text = *GetCard(card).GetLastChild();
        text.SetRenderDirty();
        text.Invalidate();
        return text;
    }

    static void KeepPixels(const uint8_t* pixels, int, int, int, int, int, int) {
        shownPixels = reinterpret_cast<const uint32_t*>(pixels);
    }
    inline static const uint32_t* shownPixels = nullptr;

    Cards cards;
    Bench::Output output{WIDTH, HEIGHT, &KeepPixels};
    std::unique_ptr<UILayerGroup> root;
    std::unique_ptr<SceneManager> scene;
};

/// Draws the cards with Skia over the frame that the window shows: `canvas` draws on the window's
/// own pixels. Returns how many of them have another colour afterwards.
int CountPixelsChangedBySkia(const Window& window, SkCanvas& canvas) {
    const std::vector<uint32_t> enginePixels(Window::shownPixels,
                                             Window::shownPixels + WIDTH * HEIGHT);
    canvas.clear(SK_ColorTRANSPARENT);
    window.cards.DrawWithSkia(canvas, /*clips=*/true);
    int changed = 0;
    for (size_t i = 0; i < enginePixels.size(); ++i) {
        changed += enginePixels[i] != Window::shownPixels[i];
    }
    return changed;
}

/// Measures the first frame, and the frames after a change of all layers, of one layer and of none.
/// They take turns with Skia, so that a change of the machine's speed affects all of them.
void Frames(benchmark::State& state) {
    Window window;
    window.DrawFrame();
    // Skia draws on the window's own pixels, so that the processor's cache helps Skia and the
    // engine equally.
    const sk_sp<SkSurface> surface =
        SkSurface::MakeRasterDirect(SkImageInfo::MakeN32Premul(WIDTH, HEIGHT),
                                    const_cast<uint32_t*>(Window::shownPixels), 4 * WIDTH);
    SkCanvas& canvas = *surface->getCanvas();
    const int differing = CountPixelsChangedBySkia(window, canvas);

    Bench::ThreadTimes skia, unclipped, first, all, one, none;
    for (auto _ : state) {
        window.Load();
        skia.Add([&] { window.cards.DrawWithSkia(canvas, /*clips=*/true); });
        unclipped.Add([&] { window.cards.DrawWithSkia(canvas, /*clips=*/false); });
        first.Add([&] { window.DrawFrame(); });
        window.root->SetChildrenDirty();
        window.root->SetRenderDirtyRecursive();
        all.Add([&] { window.DrawFrame(); });
        window.ChangeText(CARDS / 2);
        one.Add([&] { window.DrawFrame(); });
        none.Add([&] { window.DrawFrame(); });
    }
    state.counters["pixels_differing"] = differing;
    state.counters["skia_us"] = skia.MedianInMicroseconds();
    state.counters["first/skia"] = Ratio(first, skia);
    state.counters["all/skia"] = Ratio(all, skia);
    state.counters["all/unclipped"] = Ratio(all, unclipped);
    state.counters["one/first"] = Ratio(one, first);
    state.counters["none/first"] = Ratio(none, first);
}
BENCHMARK(Frames)->Unit(benchmark::kMillisecond)->MinTime(3);

/// Changes and moves a layer, or replaces a card, before each frame.
void Memory(benchmark::State& state) {
    constexpr int FRAMES = 100'000;
    Window window;
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            if (i % 3 == 0) {
                // New cards go to the end, so the first one always has the number i / 3 % CARDS.
                delete &window.GetCard(0);  // also takes it out of the root
                window.cards.AddCard(*window.root, i / 3 % CARDS);
            } else {
                window.ChangeText(i % CARDS).SetPosition(i % 7, i % 5);
            }
            window.DrawFrame();
        }
    };
    for (auto _ : state) {
        run(12 * CARDS);  // fills pools and caches
        state.counters["bytes_left"] = Bench::MeasureGrowth([&] { run(FRAMES); });
        state.counters["frames"] = FRAMES;
    }
}
BENCHMARK(Memory)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    const auto looper = KIVO::QOR::ThreadLooper::Create();  // layers ask this thread for frames
    KIVO::QOR::Bench::MakeProcessMultithreaded();           // like a real program
    KIVO::QOR::Bench::Run(argc, argv);
}
