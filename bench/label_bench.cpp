// Measures a label:
// - its memory,
// - measuring it again against the first time,
// - many candidates for the text size against few,
// - a search for links against compiling the pattern of the search,
// - long text conversions and host layouts against short ones.
#include "base/text_utils.h"
#include "bench/bytes_in_use.h"
#include "bench/prose.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/label/text_conversion.h"
#include "qor/label/ui_text.h"
#include "qor/text/host/rich_text_layout_ex.h"
#include "qor/text/host/simple_text_layout.h"
#include "qor/text/link/link_patterns.h"
#include "qor/text/link/link_recognizer.h"
#include "qor/text/link/regex_utils.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/rich/text_form_rich_style.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;
using MeasureSpec::AT_MOST;
using MeasureSpec::EXACTLY;
using MeasureSpec::Make;

/// Returns the first `length` characters of a licence.
std::u16string Prose(size_t length) {
    std::string text;
    for (const std::string& word : Bench::ReadWords({"GPL-3"})) {
        text += word + ' ';
    }
    return Bench::GetPrefix(TextUtils::StringToU16(text), length);
}

/// Measures the bytes of a text:
/// - `more_than_component`: the size of UIText without that of UIComponent. Goal: < 400.
/// - `heap_bytes`: the object with all that it allocates.
/// - `editing_bytes`: what is allocated when the text becomes editable.
void Size(benchmark::State& state) {
    constexpr int COUNT = 1'000;
    std::vector<std::unique_ptr<UIText>> texts(COUNT);
    const auto perText = [](double bytes) { return bytes / COUNT; };
    for (auto _ : state) {
        state.counters["more_than_component"] = sizeof(UIText) - sizeof(UIComponent);
        state.counters["heap_bytes"] = perText(Bench::MeasureGrowth(
            [&] { std::ranges::generate(texts, [] { return std::make_unique<UIText>(); }); }));
        state.counters["editing_bytes"] = perText(Bench::MeasureGrowth([&] {
            for (const auto& text : texts) {
                text->SetEditable(true);
            }
        }));
    }
}
BENCHMARK(Size)->Unit(benchmark::kMillisecond)->Iterations(1);

/// From the second iteration on, the words are already cached when a new label is measured for the
/// first time. So `again/first` is rather too high than too low.
void MeasuringAgain(benchmark::State& state) {
    const std::u16string paragraph = Prose(2'000);
    Times first;
    Times again;
    for (auto _ : state) {
        UIText text;
        text.SetMultipleLine(/*multiple=*/true, /*updateConversion=*/true);
        text.SetText(paragraph);
        const auto measure = [&] { text.Measure(Make(600, AT_MOST), MeasureSpec::UNSPECIFIED); };
        first.Add(measure);
        text.RequestLayout();
        again.Add(measure);
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["again/first"] = Ratio(again, first);
}
BENCHMARK(MeasuringAgain)->Unit(benchmark::kMillisecond);

/// Measures a text whose size is chosen from 32 candidates, and from 1,000.
void AutomaticSizing(benchmark::State& state) {
    const std::u16string sentence = Prose(200);
    const auto measure = [&](Times& times, uint32_t count) {
        std::vector<uint32_t> candidates;  // text sizes from 5 to 1,004
        for (uint32_t i = 0; i < count; ++i) {
            candidates.push_back(5 + i * 999 / (count - 1));
        }
        UIText text;
        text.SetMultipleLine(/*multiple=*/true, /*updateConversion=*/true);
        text.SetText(sentence);
        text.SetAutoFontSize(/*on=*/true, /*userSizeFirst=*/false);
        text.SetAutoFontSizePreSet(candidates);
        times.Add([&] { text.Measure(Make(1'080, EXACTLY), Make(2'000, EXACTLY)); });
    };
    Times few;
    Times many;
    for (auto _ : state) {
        measure(few, 32);
        measure(many, 1'000);
    }
    state.counters["32_us"] = few.MedianInMicroseconds();
    state.counters["1000/32"] = Ratio(many, few);
}
BENCHMARK(AutomaticSizing)->Unit(benchmark::kMillisecond);

/// Converts texts with 10,000 and with 100,000 characters. `100000/10000` is about 10 if the time
/// grows with the length.
void SingleLineConversion(benchmark::State& state) {
    const auto convert = [](Times& times, size_t length) {
        std::u16string text;
        while (text.size() < length) {
            text += u"abcdefghi\n";
        }
        times.Add([&] { TextConversion::SingleLineConvert(text); });
        benchmark::DoNotOptimize(text);
    };
    Times small;
    Times large;
    for (auto _ : state) {
        convert(small, 10'000);
        convert(large, 100'000);
    }
    state.counters["10000_us"] = small.MedianInMicroseconds();
    state.counters["100000/10000"] = Ratio(large, small);
}
BENCHMARK(SingleLineConversion)->Unit(benchmark::kMillisecond);

/// Measures a search for links, whose patterns are compiled once in the process, against compiling
/// one of them. Goal: `search/compiling` <= 0.1.
void LinkSearch(benchmark::State& state) {
    constexpr uint8_t ALL_KINDS = LinkRecognizer::WEB_URL | LinkRecognizer::EMAIL_ADDRESS |
                                  LinkRecognizer::PHONE_NUMBER | LinkRecognizer::MAP_ADDRESS;
    const std::u16string line = u"See you at six, and bring the plan from www.a.org/plans!";
    Times compiling;
    Times search;
    for (auto _ : state) {
        compiling.Add([] { RegexUtils pattern(LinkPatterns::MakeWebUrl()); });
        search.Add([&] {
            std::vector<LinkRecognizer::Link> links;
            LinkRecognizer::RecognizeLinks(line, ALL_KINDS, links);
            benchmark::DoNotOptimize(links);
        });
    }
    state.counters["search_us"] = search.MedianInMicroseconds();
    state.counters["search/compiling"] = Ratio(search, compiling);
}
BENCHMARK(LinkSearch)->Unit(benchmark::kMillisecond);

/// Goal: `3000/300` <= 12, for ten times the lines.
template <typename LayOut>
void LongHostLayout(benchmark::State& state, LayOut layOut) {
    const auto makeText = [](int lines) {
        std::u16string text;
        for (int i = 0; i < lines; ++i) {
            text += u"a line of אבג 12\n";
        }
        return text;
    };
    const std::u16string fewLines = makeText(300);
    const std::u16string manyLines = makeText(3'000);
    QORPaint paint;
    paint.SetMultipleLine(true);
    Times few;
    Times many;
    for (auto _ : state) {
        few.Add([&] { layOut(fewLines, paint); });
        many.Add([&] { layOut(manyLines, paint); });
    }
    state.counters["300_us"] = few.MedianInMicroseconds();
    state.counters["3000/300"] = Ratio(many, few);
}
constexpr Layout::Box BOX{0, 0, 500, 500};
BENCHMARK_CAPTURE(LongHostLayout, plain, [](const std::u16string& text, const QORPaint& paint) {
    SimpleTextLayout({text.begin(), text.end()}, paint, BOX, /*width=*/500);
})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LongHostLayout, rich, [](const std::u16string& text, const QORPaint& paint) {
    RichText rich(text);
    TextFormRichStyle style{TextForm()};
    rich.SetRichStyle(&style, 0, rich.Length());
    RichTextLayoutEx(&rich, paint, BOX, /*width=*/500);
})->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
