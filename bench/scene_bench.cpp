// What a window of 1,000 layers costs: a frame of all of them against the same Skia calls made at
// once, later frames against the first one, and what 100,000 frames leave behind.
#include <malloc.h>

#include <ctime>
#include <memory>

#include "benchmark/benchmark.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkFont.h"
#include "include/core/SkSurface.h"
#include "include/core/SkTextBlob.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui/scene/scene_manager.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

namespace {

constexpr int COLUMNS = 10;
constexpr int ROWS = 25;  // of cards, each an area, a rounded one, an image and a text
constexpr int CARD_WIDTH = 108;
constexpr int CARD_HEIGHT = 76;
constexpr int WIDTH = COLUMNS * CARD_WIDTH;
constexpr int HEIGHT = ROWS * CARD_HEIGHT;

enum class Kind { AREA, ROUNDED, IMAGE, TEXT };
constexpr Kind KINDS[] = {Kind::AREA, Kind::ROUNDED, Kind::IMAGE, Kind::TEXT};

RectT<int> GetRect(Kind kind) {
    switch (kind) {
        case Kind::AREA:
            return {0, 0, CARD_WIDTH, CARD_HEIGHT};
        case Kind::ROUNDED:
            return {4, 4, 100, 68};
        case Kind::IMAGE:
            return {8, 8, 48, 48};
        case Kind::TEXT:
            break;
    }
    return {8, 50, 92, 24};
}

/// What the layers show.
struct Content {
    Content() {
        const StrongPtr<Media::PixelMap> pixelMap(
            Media::PixelMap::Create(
                {48, 48, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
                .release());
        std::fill_n(pixelMap->GetPixels(), pixelMap->GetByteCount(), 0x80);
        bitmap.SetPixelMap(pixelMap.Get());
        image = bitmap.GetSkImage();
        text = SkTextBlob::MakeFromString("Settings", SkFont(SkTypeface::MakeDefault(), 20));
        paint.SetColor(0xFF336699);
    }

    void Draw(SkCanvas& canvas, Kind kind, float width, float height) const {
        const SkPaint& skPaint = paint.GetSkPaint();
        switch (kind) {
            case Kind::AREA:
                return canvas.drawRect(SkRect::MakeWH(width, height), skPaint);
            case Kind::ROUNDED:
                return canvas.drawRoundRect(SkRect::MakeWH(width, height), 8, 8, skPaint);
            case Kind::IMAGE:
                return canvas.drawImage(image, 0, 0, SkSamplingOptions(), &skPaint);
            case Kind::TEXT:
                return canvas.drawTextBlob(text, 0, 18, skPaint);
        }
    }

    void Draw(CanvasHolder& holder, Kind kind, float width, float height) const {
        switch (kind) {
            case Kind::AREA:
                return holder.DrawRect({0, 0, width, height}, paint);
            case Kind::ROUNDED:
                return holder.DrawRoundRect({0, 0, width, height}, 8, 8, paint);
            case Kind::IMAGE:
                return holder.DrawBitmap(&bitmap, 0, 0, paint);
            case Kind::TEXT:
                return holder.DrawTextBlob(text, 0, 18, paint);
        }
    }

    QORPaint paint;
    PlatformBitmap bitmap;
    sk_sp<SkImage> image;
    sk_sp<SkTextBlob> text;
};

class Layer : public UILayer {
public:
    Layer(const Content& content, Kind kind, const RectT<int>& rect) {
        SetRect(rect);
        renderTask_ = std::make_unique<Task>(content, kind);
        renderTask_->SetWidth(rect.width);
        renderTask_->SetHeight(rect.height);
    }

private:
    class Task : public RenderTask {
    public:
        Task(const Content& content, Kind kind) : content_(content), kind_(kind) {}

    protected:
        void OnRender(CanvasHolder& holder) override {
            const Rect area = GetArea();
            content_.Draw(holder, kind_, area.width, area.height);
        }

    private:
        const Content& content_;
        Kind kind_;
    };
};

struct Window {
    Window() {
        root.SetRect({0, 0, WIDTH, HEIGHT});
        for (int i = 0; i < COLUMNS * ROWS; ++i) {
            auto* card = new UILayerGroup;
            card->SetRect(
                {i % COLUMNS * CARD_WIDTH, i / COLUMNS * CARD_HEIGHT, CARD_WIDTH, CARD_HEIGHT});
            root.AddChild(*card);
            for (const Kind kind : KINDS) {
                card->AddChild(*new Layer(content, kind, GetRect(kind)));
            }
        }
        target.Init();
        StartScene();
    }

    /// The next frame is like the first one.
    void StartScene() {
        scene = std::make_unique<SceneManager>();
        scene->SetRootLayer(&root);
        scene->SetRenderTarget(&target);
    }

    void DrawFrame() {
        root.Update();
        scene->Sync();
        target.SaveFrameDirty();
        target.BeginFrame();
        scene->Process();
        target.RenderFrame();
        target.SwapBuffer();
    }

    void DrawWithSkia(SkCanvas& canvas) const {
        for (int i = 0; i < COLUMNS * ROWS; ++i) {
            for (const Kind kind : KINDS) {
                const RectT<int> rect = GetRect(kind);
                canvas.save();
                canvas.translate(static_cast<float>(i % COLUMNS * CARD_WIDTH + rect.x),
                                 static_cast<float>(i / COLUMNS * CARD_HEIGHT + rect.y));
                canvas.clipRect(SkRect::MakeWH(rect.width, rect.height));
                content.Draw(canvas, kind, static_cast<float>(rect.width),
                             static_cast<float>(rect.height));
                canvas.restore();
            }
        }
    }

    void ChangeAll() {
        root.SetChildrenDirty();
        root.SetRenderDirtyRecursive();
    }

    UILayer& Change() {
        UILayer& layer = *static_cast<UILayerGroup*>(root.GetChildByIndex(117))->GetLastChild();
        layer.SetRenderDirty();
        layer.Invalidate();
        return layer;
    }

    Content content;
    NativeWindowToJavaWin32 window{nullptr, WIDTH, HEIGHT, WIDTH, HEIGHT};
    RenderTarget target{reinterpret_cast<unsigned long>(&window)};
    UILayerGroup root;
    std::unique_ptr<SceneManager> scene;
};

/// The thread's own time: others may use the machine meanwhile.
template <typename Work>
double SecondsOf(const Work& work) {
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
    };
    const double start = now();
    work();
    return now() - start;
}

/// The kinds of frame take turns, so that a change of the machine's speed strikes all of them.
void Frames(benchmark::State& state) {
    Window window;
    const sk_sp<SkSurface> surface = SkSurface::MakeRasterN32Premul(WIDTH, HEIGHT);
    double skia = 0;
    double first = 0;
    double allChanged = 0;
    double oneChange = 0;
    double noChange = 0;
    for (auto _ : state) {
        skia += SecondsOf([&] { window.DrawWithSkia(*surface->getCanvas()); });
        window.StartScene();
        first += SecondsOf([&] { window.DrawFrame(); });
        window.ChangeAll();
        allChanged += SecondsOf([&] { window.DrawFrame(); });
        window.Change();
        oneChange += SecondsOf([&] { window.DrawFrame(); });
        noChange += SecondsOf([&] { window.DrawFrame(); });
    }
    state.counters["first/skia"] = first / skia;
    state.counters["all/skia"] = allChanged / skia;
    state.counters["one/first"] = oneChange / first;
    state.counters["none/first"] = noChange / first;
    state.counters["skia_us"] = skia / state.iterations() * 1e6;
}
BENCHMARK(Frames)->Unit(benchmark::kMillisecond)->MinTime(2);

size_t BytesInUse() {
    const struct mallinfo2 info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

/// Layers change, move, leave and come back.
void Memory(benchmark::State& state) {
    constexpr int FRAMES = 100'000;
    Window window;
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            UILayer& layer = window.Change();
            layer.SetPosition(i % 7, i % 5);
            if (i % 3 == 0) {
                UILayerGroup& group = *layer.GetParent();
                group.DeleteChild(layer);
                group.AddChild(layer);
            }
            window.DrawFrame();
        }
    };
    for (auto _ : state) {
        run(1000);
        const size_t before = BytesInUse();
        run(FRAMES);
        state.counters["frames"] = FRAMES;
        state.counters["bytes_left"] =
            static_cast<double>(BytesInUse()) - static_cast<double>(before);
    }
}
BENCHMARK(Memory)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    const auto looper = KIVO::QOR::ThreadLooper::Create();  // layers ask this thread for frames
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
