// What laying a text out again costs beside its first layout, how that grows with the text, and
// what the renderer adds to drawing lines. The times to compare are taken in turns, so that the
// ratios hold on a busy machine too.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <memory>
#include <string>
#include <vector>

#include "bench/prose.h"
#include "bench/times.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui/task/i_layout_render_plugin.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/raster.h"

namespace {

using namespace KIVO::QOR;

constexpr float WIDTH = 500;

/// In paragraphs of eighty words.
std::u16string MakeProse(size_t length) {
    std::u16string text;
    size_t count = 0;
    for (const std::string& word : Bench::ReadWords({"GPL-3"})) {
        text.append(word.begin(), word.end());
        text += ++count % 80 == 0 ? u'\n' : u' ';
    }
    return Bench::GetPrefix(text, length);
}

QORPaint MakePaint() {
    QORPaint paint;
    paint.SetTextSize(16);
    paint.SetMultipleLine(true);
    return paint;
}

/// Words are remembered for each scale: in a slightly larger one, all of them are new.
void ForgetWords(QORPaint& paint) {
    paint.SetScaleX(paint.GetScaleX() + 0.00001f);
}

/// At most 0.5 after typing, and 0.4 after a change of the width.
void AgainToFirstLayout(benchmark::State& state, LineBreakStrategy strategy) {
    const std::u16string prose = MakeProse(10000);
    QORPaint paint = MakePaint();
    Bench::Times first;
    Bench::Times typed;
    Bench::Times resized;
    for (auto _ : state) {
        ForgetWords(paint);
        std::u16string text = prose;
        ConstLayout layout(&paint, WIDTH, &text);
        layout.SetLineBreakStrategy(strategy);
        first.Add([&] { layout.DoLayout(true, true); });
        text.insert(text.size() / 2, u"x");
        typed.Add([&] { layout.DoLayout(true, true); });
        layout.SetWidthLimit(WIDTH - 40);
        resized.Add([&] { layout.DoLayout(false, true); });
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["typed_ratio"] = Ratio(typed, first);
    state.counters["width_ratio"] = Ratio(resized, first);
}
BENCHMARK_CAPTURE(AgainToFirstLayout, greedy, LineBreakStrategy::GREEDY);
BENCHMARK_CAPTURE(AgainToFirstLayout, high_quality, LineBreakStrategy::HIGH_QUALITY);

/// At most 1.2, onto pixels and into a recording.
void RendererToDrawText(benchmark::State& state, bool records) {
    const std::u16string text = MakeProse(3000);
    const QORPaint paint = MakePaint();
    ConstLayout layout(&paint, WIDTH, &text);
    layout.DoLayout(true, true);
    const std::shared_ptr<ILayoutRenderPlugin> renderer = layout.CreateLayoutRenderPlugin();
    std::vector<std::pair<std::u16string, float>> lines;
    for (const LineInfo& line : layout.GetLineInfos()) {
        lines.emplace_back(text.substr(line.start, line.end - line.start),
                           line.y - line.metrics.top);
    }

    const Rect page(0, 0, WIDTH, layout.GetHeight());
    Testing::Raster raster(static_cast<int>(page.width), static_cast<int>(page.height));
    const auto makeHolder = [&] {
        return records ? std::make_unique<CanvasHolder>()
                       : std::make_unique<CanvasHolder>(&raster.GetCanvas());
    };
    Bench::Times direct;
    Bench::Times rendered;
    for (auto _ : state) {
        std::unique_ptr<CanvasHolder> holder = makeHolder();
        direct.Add([&] {
            for (const auto& [line, baseline] : lines) {
                holder->DrawText(paint, line, 0, baseline, nullptr);
            }
        });
        holder = makeHolder();
        rendered.Add([&] { renderer->OnRender(*holder, page); });
    }
    state.counters["draw_text_us"] = direct.MedianInMicroseconds();
    state.counters["ratio"] = Ratio(rendered, direct);
}
BENCHMARK_CAPTURE(RendererToDrawText, pixels, false);
BENCHMARK_CAPTURE(RendererToDrawText, recording, true);

void CompareLayouts(benchmark::State& state, const std::u16string& shortText,
                    const std::u16string& longText) {
    const QORPaint paint = MakePaint();
    ConstLayout shortLayout(&paint, WIDTH, &shortText);
    ConstLayout longLayout(&paint, WIDTH, &longText);
    Bench::Times shortTimes;
    Bench::Times longTimes;
    for (auto _ : state) {
        shortTimes.Add([&] { shortLayout.DoLayout(true, true); });
        longTimes.Add([&] { longLayout.DoLayout(true, true); });
    }
    state.counters["short_us"] = shortTimes.MedianInMicroseconds();
    state.counters["ratio"] = Ratio(longTimes, shortTimes);
}

/// At most 15 for ten times the text.
void LongToShortText(benchmark::State& state) {
    CompareLayouts(state, MakeProse(3000), MakeProse(30000));
}
BENCHMARK(LongToShortText);

/// Words, or parts of letters, in their own colours, and what a keystroke does with them: the text
/// takes it in, a label copies it, lays the copy out and draws it.
class ColouredWords {
public:
    ColouredWords(size_t count, const std::u16string& word, const std::u16string& rest) {
        for (size_t i = 0; i < count; ++i) {
            colours_.push_back(std::make_unique<ForegroundColorRichStyle>(
                0xFF000000 | static_cast<uint32_t>(i * 7919)));
            text_.Append(word, colours_.back().get());
            text_.Append(rest);
        }
    }

    void Type() {
        text_.Insert(text_.Length() / 2, u"x");
        copy_ = text_;
        layout_.DoLayout(true, true);
        CanvasHolder holder;
        layout_.CreateLayoutRenderPlugin()->OnRender(holder, {0, 0, WIDTH, layout_.GetHeight()});
    }

private:
    std::vector<std::unique_ptr<ForegroundColorRichStyle>> colours_;
    RichText text_;
    RichText copy_;
    const QORPaint paint_ = MakePaint();
    ConstLayout layout_{&paint_, WIDTH, &copy_};
};

/// At most 12 for ten times the words.
void ManyToFewStyles(benchmark::State& state, const std::u16string& word,
                     const std::u16string& rest) {
    ColouredWords few(300, word, rest);
    ColouredWords many(3000, word, rest);
    Bench::Times fewTimes;
    Bench::Times manyTimes;
    for (auto _ : state) {
        fewTimes.Add([&] { few.Type(); });
        manyTimes.Add([&] { many.Type(); });
    }
    state.counters["few_us"] = fewTimes.MedianInMicroseconds();
    state.counters["ratio"] = Ratio(manyTimes, fewTimes);
}
BENCHMARK_CAPTURE(ManyToFewStyles, words, u"word", u" ");
BENCHMARK_CAPTURE(ManyToFewStyles, within_letters, u"\u0939", u"\u093F");

/// Hebrew with numbers, in one paragraph: each number is a run of its own. At most 12 for ten times
/// the text.
void ManyToFewDirections(benchmark::State& state) {
    std::u16string longText;
    while (longText.size() < 32000) {
        longText += u"\u05E9\u05DC\u05D5\u05DD 123 ";
    }
    CompareLayouts(state, longText.substr(0, 3200), longText);
}
BENCHMARK(ManyToFewDirections);

}  // namespace

int main(int argc, char** argv) {
    // Or else it depends on where the heap happens to lie whether a long text's memory goes back to
    // the system after each pass. A virtual machine may take longer to hand it out again than the
    // layout does for the rest.
    constexpr int MORE_THAN_ANY_TEXT = 32 << 20;
    mallopt(M_MMAP_THRESHOLD, MORE_THAN_ANY_TEXT);
    mallopt(M_TRIM_THRESHOLD, MORE_THAN_ANY_TEXT);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
