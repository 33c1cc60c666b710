// Measures recording and replaying canvas calls against making the same calls directly with Skia.
// Also measures drawing the shadow of a pill against that of a card.
#include <vector>

#include "bench/pixels.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"
#include "include/core/SkFont.h"
#include "include/core/SkImage.h"
#include "include/core/SkTextBlob.h"
#include "platform/minikin/Layout.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"
#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"
#include "qorcoreui_adapter/text/minikin_utils.h"

namespace KIVO::QOR {

namespace {

constexpr int GROUPS = 200;
constexpr int WIDTH = 1080;
constexpr int HEIGHT = 1920;

/// The form of the texts: a BLOB is laid out once, a STRING each time it is drawn or recorded.
enum class TextAs { BLOB, STRING };

/// A rectangle, a rounded rectangle, a path, a text and an image near (x, y).
struct Group {
    float x;
    float y;
    QORPathSkia path;
};

/// GROUPS groups, which can be drawn with Skia or recorded by the engine.
struct Scene {
    explicit Scene(TextAs textAs) : textAs(textAs) {
        Bench::SetTranslucentPicture(bitmap, 48, 48);
        paint.SetColor(0xFF336699);

        // Skia draws with the font that the engine chooses.
        const minikin::Layout layout = MinikinUtils::DoLayout(paint, string);
        font.setSize(static_cast<float>(paint.GetTextSize()));
        MinikinUtils::PopulateSkFont(font, layout.getFont(0), layout.getFakery(0));
        font.setLinearMetrics(true);  // advances without hinting, as in the engine's layout
        blob = SkTextBlob::MakeFromString("Settings", font);

        SkPath drop;
        drop.moveTo(0, 20).cubicTo(0, -10, 40, -10, 40, 20).lineTo(20, 40).close();
        for (int i = 0; i < GROUPS; ++i) {
            // The prime factors spread the places.
            const auto x = static_cast<float>(i * 97 % (WIDTH - 160));
            const auto y = static_cast<float>(30 + i * 61 % (HEIGHT - 90));
            groups.push_back(
                {x, y, QORPathSkia(drop.makeTransform(SkMatrix::Translate(x + 120, y)))});
        }
    }

    void DrawWithSkia(SkCanvas& canvas) const {
        const SkPaint& skPaint = paint.GetSkPaint();
        const sk_sp<SkImage> image = bitmap.GetSkImage();
        for (const auto& [x, y, path] : groups) {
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
        }
    }

    /// Records the scene like the scene graph: clears the last recording, and uses a new holder.
    void Record(DrawCmdList& list) const {
        list.ClearOpItems();
        CanvasHolder holder;
        holder.SetDrawCmdList(list);
        for (const auto& [x, y, path] : groups) {
            const Rect rect(x, y, 120, 48);
            holder.DrawRect(rect, paint);
            holder.DrawRoundRect(rect, 8, 8, paint);
            holder.DrawPath(&path, paint);
            if (textAs == TextAs::BLOB) {
                holder.DrawTextBlob(blob, x, y, paint);
            } else {
                holder.DrawText(paint, string, x, y, /*decoration=*/nullptr);
            }
            holder.DrawBitmap(&bitmap, x, y, paint);
        }
    }

    TextAs textAs;
    QORPaint paint;
    std::vector<Group> groups;
    PlatformBitmap bitmap;
    SkFont font;
    sk_sp<SkTextBlob> blob;
    std::u16string string = u"Settings";
};

void Replay(const DrawCmdList& list, SkCanvas& target) {
    SkiaCanvas canvas(&target);
    list.ForEachOpItem([&](const OpItem& item) { item.Processing(canvas); });
}

/// Returns whether Skia alone and a replayed recording lead to the same pixels.
bool DrawsSamePixels(const Scene& scene) {
    const SkBitmap direct = Bench::NewWhitePixels(WIDTH, HEIGHT);
    SkCanvas directCanvas(direct);
    scene.DrawWithSkia(directCanvas);

    const SkBitmap replayed = Bench::NewWhitePixels(WIDTH, HEIGHT);
    SkCanvas replayedCanvas(replayed);
    DrawCmdList list;
    scene.Record(list);
    Replay(list, replayedCanvas);
    return Bench::HaveSamePixels(direct, replayed);
}

/// The three measurements take turns, so that a change of the machine's speed affects all of them.
void RecordAndReplay(benchmark::State& state, TextAs textAs) {
    Bench::MakeProcessMultithreaded();  // or locks would take less time than in a real program
    const Scene scene(textAs);
    if (!DrawsSamePixels(scene)) {
        state.SkipWithError("Skia and the engine do not draw the same pixels");
        return;
    }
    SkCanvas canvas(Bench::NewWhitePixels(WIDTH, HEIGHT));
    DrawCmdList list;
    Bench::ThreadTimes skia, recording, replaying;
    for (auto _ : state) {
        skia.Add([&] { scene.DrawWithSkia(canvas); });
        recording.Add([&] { scene.Record(list); });
        replaying.Add([&] { Replay(list, canvas); });
    }
    const double skiaUs = skia.MedianInMicroseconds();
    const double recordingUs = recording.MedianInMicroseconds();
    state.counters["skia_us"] = skiaUs;
    state.counters["recording/skia"] = recordingUs / skiaUs;
    state.counters["(recording+replaying)/skia"] =
        (recordingUs + replaying.MedianInMicroseconds()) / skiaUs;
}
BENCHMARK_CAPTURE(RecordAndReplay, textBlobs, TextAs::BLOB)
    ->Unit(benchmark::kMillisecond)
    ->MinTime(2);
BENCHMARK_CAPTURE(RecordAndReplay, textStrings, TextAs::STRING)
    ->Unit(benchmark::kMillisecond)
    ->MinTime(2);

/// Draws the shadows of two shapes again and again, like frames in which something below the shapes
/// moves.
void Shadows(benchmark::State& state) {
    Bench::MakeProcessMultithreaded();
    SkCanvas target(Bench::NewWhitePixels(WIDTH, HEIGHT));
    SkiaCanvas canvas(&target);
    const SkRect bounds = SkRect::MakeXYWH(90, 100, 900, 150);
    const QORPathSkia cardPath(SkPath::RRect(bounds, 12, 12));
    const QORPathSkia pillPath(SkPath::RRect(bounds, 75, 75));
    PlatformCanvas::ShadowInfo shadow;
    shadow.elevation = 18;
    shadow.translationZ = 0;
    Bench::ThreadTimes card, pill;
    for (auto _ : state) {
        card.Add([&] { canvas.DrawShadow(cardPath, shadow); });
        pill.Add([&] { canvas.DrawShadow(pillPath, shadow); });
    }
    state.counters["card_us"] = card.MedianInMicroseconds();
    state.counters["pill/card"] = Ratio(pill, card);
}
BENCHMARK(Shadows)->Unit(benchmark::kMillisecond)->MinTime(1);

}  // namespace

}  // namespace KIVO::QOR

BENCHMARK_MAIN();
