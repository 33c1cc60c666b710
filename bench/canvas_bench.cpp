// What it costs to record drawing and to replay it, against the same Skia calls made at once.
#include <algorithm>
#include <chrono>
#include <vector>

#include "benchmark/benchmark.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkFont.h"
#include "include/core/SkImage.h"
#include "include/core/SkSurface.h"
#include "include/core/SkTextBlob.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR {

namespace {

constexpr int GROUPS = 200;  // of a rectangle, a rounded one, a path, a text and an image
constexpr int WIDTH = 1080;
constexpr int HEIGHT = 1920;

/// Text that was laid out before, or that is given as a string each time.
enum class TextAs { BLOB, STRING };

struct Scene {
    explicit Scene(TextAs textAs) : textAs(textAs) {
        const StrongPtr<Media::PixelMap> pixelMap(
            Media::PixelMap::Create(
                {48, 48, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
                .release());
        std::fill_n(pixelMap->GetPixels(), pixelMap->GetByteCount(), 0x80);
        bitmap.SetPixelMap(pixelMap.Get());
        path.GetSkiaPathRef().moveTo(0, 20).cubicTo(0, -10, 40, -10, 40, 20).lineTo(20, 40).close();
        blob = SkTextBlob::MakeFromString("Settings", font);
        paint.SetColor(0xFF336699);
    }

    /// Calls `draw(x, y)` for each group, spread over the surface.
    template <typename Draw>
    static void ForEachGroup(const Draw& draw) {
        for (int i = 0; i < GROUPS; ++i) {
            draw(static_cast<float>(i * 97 % (WIDTH - 120)),
                 static_cast<float>(i * 61 % (HEIGHT - 60)));
        }
    }

    void DrawWithSkia(SkCanvas& canvas) const {
        const SkPaint& skPaint = paint.GetSkPaint();
        const sk_sp<SkImage> image = bitmap.GetSkImage();
        ForEachGroup([&](float x, float y) {
            const SkRect rect = SkRect::MakeXYWH(x, y, 120, 48);
            canvas.drawRect(rect, skPaint);
            canvas.drawRoundRect(rect, 8, 8, skPaint);
            canvas.drawPath(path.GetSkiaPathRef(), skPaint);
            if (textAs == TextAs::BLOB) {
                canvas.drawTextBlob(blob, x, y, skPaint);
            } else {
                canvas.drawString("Settings", x, y, font, skPaint);
            }
            canvas.drawImage(image, x, y, SkSamplingOptions(), &skPaint);
        });
    }

    void Record(CanvasHolder& holder) const {
        ForEachGroup([&](float x, float y) {
            const Rect rect(x, y, 120, 48);
            holder.DrawRect(rect, paint);
            holder.DrawRoundRect(rect, 8, 8, paint);
            holder.DrawPath(&path, paint);
            if (textAs == TextAs::BLOB) {
                holder.DrawTextBlob(blob, x, y, paint);
            } else {
                holder.DrawText(paint, string, x, y, nullptr);
            }
            holder.DrawBitmap(&bitmap, x, y, paint);
        });
    }

    TextAs textAs;
    QORPaint paint;
    QORPathSkia path;
    PlatformBitmap bitmap;
    SkFont font{SkTypeface::MakeDefault(), 24};
    sk_sp<SkTextBlob> blob;
    std::u16string string = u"Settings";
};

/// The time that a piece of work takes, run after run.
class Stopwatch {
public:
    template <typename Work>
    void Run(const Work& work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        const auto end = std::chrono::steady_clock::now();
        runs_.push_back(std::chrono::duration<double, std::micro>(end - start).count());
    }

    /// In microseconds. Unlike the mean, it does not see the runs in which others had the core.
    double GetMedian() {
        const auto middle = runs_.begin() + runs_.size() / 2;
        std::nth_element(runs_.begin(), middle, runs_.end());
        return *middle;
    }

private:
    std::vector<double> runs_;
};

/// The three take turns, so that a change of the machine's speed strikes all of them.
void RecordAndReplay(benchmark::State& state, TextAs textAs) {
    const Scene scene(textAs);
    const sk_sp<SkSurface> surface = SkSurface::MakeRasterN32Premul(WIDTH, HEIGHT);
    SkiaCanvas canvas(surface->getCanvas());
    DrawCmdList list;
    Stopwatch skia;
    Stopwatch recording;
    Stopwatch replaying;
    for (auto _ : state) {
        skia.Run([&] { scene.DrawWithSkia(*surface->getCanvas()); });
        recording.Run([&] {
            list.ClearOpItems();
            CanvasHolder holder;
            holder.SetDrawCmdList(list);
            scene.Record(holder);
        });
        replaying.Run([&] {
            for (const OpItem* item : list.GetOpItems()) {
                item->Processing(canvas);
            }
        });
    }
    const double drawn = skia.GetMedian();
    const double recorded = recording.GetMedian();
    state.counters["skia_us"] = drawn;
    state.counters["recording/skia"] = recorded / drawn;
    state.counters["(recording+replaying)/skia"] = (recorded + replaying.GetMedian()) / drawn;
}
BENCHMARK_CAPTURE(RecordAndReplay, textBlobs, TextAs::BLOB)
    ->Unit(benchmark::kMillisecond)
    ->MinTime(2);
BENCHMARK_CAPTURE(RecordAndReplay, textStrings, TextAs::STRING)
    ->Unit(benchmark::kMillisecond)
    ->MinTime(2);

}  // namespace

}  // namespace KIVO::QOR

BENCHMARK_MAIN();
