// Measures paragraph layout:
// - laying out a text again against its first layout,
// - a long text against a short one,
// - drawing with the layout's renderer against drawing only the lines.
//
// The times to compare are measured in turns, so that the ratios are right on a busy machine too.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <memory>
#include <string>
#include <vector>

#include "bench/prose.h"
#include "bench/run.h"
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

/// Returns the first `length` characters of a licence, in paragraphs of eighty words.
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

/// Makes the cache of words useless for the next layout: it holds words for each text scale, and
/// this scale is new.
void ForgetWords(QORPaint& paint) {
    paint.SetScaleX(paint.GetScaleX() + 0.00001f);
}

void LayOut(ConstLayout& layout) {
    layout.DoLayout(/*measureParagraphs=*/true, /*makeLines=*/true);
}

/// Measures a layout after a character was typed, and after the width has changed.
/// Goals: `typed/first` <= 0.5 and `resized/first` <= 0.4.
void LayoutAgain(benchmark::State& state, LineBreakStrategy strategy) {
    const std::u16string prose = MakeProse(10000);
    QORPaint paint = MakePaint();
    Bench::Times first;
    Bench::Times typed;
    Bench::Times resized;
    for (auto _ : state) {
        ForgetWords(paint);
        std::u16string text = prose;
        ConstLayout layout(&paint, WIDTH, &text);  // refers to `text`, which changes below
        layout.SetLineBreakStrategy(strategy);
        first.Add([&] { LayOut(layout); });
        text.insert(text.size() / 2, u"x");
        typed.Add([&] { LayOut(layout); });
        layout.SetWidthLimit(WIDTH - 40);
        resized.Add([&] { layout.DoLayout(/*measureParagraphs=*/false, /*makeLines=*/true); });
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["typed/first"] = Ratio(typed, first);
    state.counters["resized/first"] = Ratio(resized, first);
}
BENCHMARK_CAPTURE(LayoutAgain, greedy, LineBreakStrategy::GREEDY);
BENCHMARK_CAPTURE(LayoutAgain, high_quality, LineBreakStrategy::HIGH_QUALITY);

/// Measures the layout's renderer against drawing only the lines.
/// Goal: `renderer/draw_text` <= 1.2, both for drawing on pixels and for recording.
void Rendering(benchmark::State& state, bool records) {
    const std::u16string text = MakeProse(3000);
    const QORPaint paint = MakePaint();
    ConstLayout layout(&paint, WIDTH, &text);
    LayOut(layout);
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
                holder->DrawText(paint, line, 0, baseline, /*decoration=*/nullptr);
            }
        });
        holder = makeHolder();
        rendered.Add([&] { renderer->OnRender(*holder, page); });
    }
    state.counters["draw_text_us"] = direct.MedianInMicroseconds();
    state.counters["renderer/draw_text"] = Ratio(rendered, direct);
}
BENCHMARK_CAPTURE(Rendering, pixels, /*records=*/false);
BENCHMARK_CAPTURE(Rendering, recording, /*records=*/true);

void CompareLayouts(benchmark::State& state, const std::u16string& shortText,
                    const std::u16string& longText) {
    const QORPaint paint = MakePaint();
    ConstLayout shortLayout(&paint, WIDTH, &shortText);
    ConstLayout longLayout(&paint, WIDTH, &longText);
    Bench::Times shortTimes;
    Bench::Times longTimes;
    for (auto _ : state) {
        shortTimes.Add([&] { LayOut(shortLayout); });
        longTimes.Add([&] { LayOut(longLayout); });
    }
    state.counters["short_us"] = shortTimes.MedianInMicroseconds();
    state.counters["long/short"] = Ratio(longTimes, shortTimes);
}

/// Goal: `long/short` <= 15, for ten times the text.
void LongText(benchmark::State& state) {
    CompareLayouts(state, MakeProse(3000), MakeProse(30000));
}
BENCHMARK(LongText);

/// A rich text that repeats `word` and `rest`. Each `word` has a colour of its own.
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

    /// Does what a keystroke leads to: the text changes, and a label copies it, lays the copy out
    /// and draws it.
    void Type() {
        text_.Insert(text_.Length() / 2, u"x");
        copy_ = text_;
        LayOut(layout_);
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

/// Goal: `many/few` <= 12, for ten times the words.
void ManyStyles(benchmark::State& state, const std::u16string& word, const std::u16string& rest) {
    ColouredWords few(300, word, rest);
    ColouredWords many(3000, word, rest);
    Bench::Times fewTimes;
    Bench::Times manyTimes;
    for (auto _ : state) {
        fewTimes.Add([&] { few.Type(); });
        manyTimes.Add([&] { many.Type(); });
    }
    state.counters["few_us"] = fewTimes.MedianInMicroseconds();
    state.counters["many/few"] = Ratio(manyTimes, fewTimes);
}
BENCHMARK_CAPTURE(ManyStyles, words, u"word", u" ");
// A Devanagari consonant and its vowel sign, which form one letter.
BENCHMARK_CAPTURE(ManyStyles, within_letters, u"\u0939", u"\u093F");

/// Lays out one paragraph of Hebrew with numbers. Each number is a run of its own.
/// Goal: `long/short` <= 12, for ten times the text.
void ManyDirections(benchmark::State& state) {
    std::u16string longText;
    while (longText.size() < 32000) {
        longText += u"\u05E9\u05DC\u05D5\u05DD 123 ";
    }
    CompareLayouts(state, longText.substr(0, 3200), longText);
}
BENCHMARK(ManyDirections);

}  // namespace

int main(int argc, char** argv) {
    Bench::MakeProcessMultithreaded();
    // Keeps freed memory in the process. Otherwise it may go back to the system after each layout
    // of a long text, depending on the state of the heap. On a virtual machine, getting it again
    // may take longer than the rest of the layout.
    constexpr int MORE_THAN_ANY_TEXT = 32 << 20;
    mallopt(M_MMAP_THRESHOLD, MORE_THAN_ANY_TEXT);
    mallopt(M_TRIM_THRESHOLD, MORE_THAN_ANY_TEXT);
    Bench::Run(argc, argv);
}
