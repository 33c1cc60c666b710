// Measures text layout against shaping alone, and measuring a text for the second time, with its
// words in the cache, against the first time. The times to compare are measured in turns, so that
// the ratios are right on a busy machine too.
#include <benchmark/benchmark.h>
#include <hb-ot.h>
#include <hb.h>

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "bench/prose.h"
#include "bench/run.h"
#include "bench/times.h"
#include "platform/font/font_manager.h"
#include "platform/minikin/Layout.h"

namespace {

using namespace KIVO::QOR::Bench;

constexpr size_t PARAGRAPH_LENGTH = 10000;

std::u16string MakeParagraph(const std::vector<std::string>& words) {
    std::u16string text;
    for (const std::string& word : words) {
        text.append(word.begin(), word.end());
        text += u' ';
    }
    return GetPrefix(text, PARAGRAPH_LENGTH);
}

/// Returns plain English, which repeats its words: of five words, two are new.
std::u16string Prose() {
    return MakeParagraph(ReadWords({"GPL-3"}));
}

/// Returns the worst case, a text without repeated words.
std::u16string WordList() {
    std::vector<std::string> words = ReadWords({"GPL-3", "GFDL", "MPL-2.0"});
    std::set<std::string> seen;
    std::erase_if(words, [&](const std::string& word) { return !seen.insert(word).second; });
    return MakeParagraph(words);
}

minikin::MinikinPaint MakePaint(const char* family) {
    const std::unique_ptr<KIVO::QOR::Font> font(
        KIVO::QOR::FontManager::CreateFont(family, /*weight=*/400, /*italic=*/0));
    minikin::MinikinPaint paint(font->GetFontCollection());
    paint.size = 16;
    paint.localeListId = KIVO::QOR::Font::GetDefaultLocaleList();
    return paint;
}

/// Makes the cache of words useless for the next layout: it holds words for each text size, and
/// this size is new.
void ForgetWords(minikin::MinikinPaint* paint) {
    paint->size += 0.001f;
}

void LayOut(const std::u16string& text, const minikin::MinikinPaint& paint) {
    const auto length = static_cast<uint32_t>(text.size());
    const minikin::Layout layout({text.data(), length}, {0, length}, minikin::Bidi::DEFAULT_LTR,
                                 paint, minikin::StartHyphenEdit::NO_EDIT,
                                 minikin::EndHyphenEdit::NO_EDIT);
    benchmark::DoNotOptimize(layout.getAdvance());
}

void Measure(const std::u16string& text, const minikin::MinikinPaint& paint, float* advances) {
    const auto length = static_cast<uint32_t>(text.size());
    benchmark::DoNotOptimize(minikin::Layout::measureText(
        {text.data(), length}, {0, length}, minikin::Bidi::DEFAULT_LTR, paint,
        minikin::StartHyphenEdit::NO_EDIT, minikin::EndHyphenEdit::NO_EDIT, advances));
}

/// Measures the layout of a text whose words are not cached against shaping the whole text with
/// HarfBuzz. Goal: `ratio` <= 1.5 for prose. The layout calls HarfBuzz once for each different
/// word, so a text that repeats none takes longer.
void LayoutToShaping(benchmark::State& state, const std::u16string& text, const char* family) {
    minikin::MinikinPaint paint = MakePaint(family);
    hb_font_t* font =
        hb_font_create(hb_font_get_face(paint.font->baseFontFaked(paint.fontStyle).font->hbFont()));
    hb_font_set_scale(font, 16 * 256, 16 * 256);  // 16 pixels, in units of 1/256 pixel
    hb_buffer_t* buffer = hb_buffer_create();
    Times shaping;
    Times layout;
    for (auto _ : state) {
        shaping.Add([&] {
            hb_buffer_clear_contents(buffer);
            hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()),
                                static_cast<int>(text.size()), /*item_offset=*/0,
                                /*item_length=*/-1);
            hb_buffer_guess_segment_properties(buffer);
            hb_shape(font, buffer, /*features=*/nullptr, /*num_features=*/0);
        });
        ForgetWords(&paint);
        layout.Add([&] { LayOut(text, paint); });
    }
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    state.counters["shaping_us"] = shaping.MedianInMicroseconds();
    state.counters["layout_us"] = layout.MedianInMicroseconds();
    state.counters["ratio"] = Ratio(layout, shaping);
}
BENCHMARK_CAPTURE(LayoutToShaping, prose_default_font, Prose(), "sans-serif");
BENCHMARK_CAPTURE(LayoutToShaping, prose_DejaVu, Prose(), "DejaVu Sans");
BENCHMARK_CAPTURE(LayoutToShaping, no_word_twice_default_font, WordList(), "sans-serif");
BENCHMARK_CAPTURE(LayoutToShaping, no_word_twice_DejaVu, WordList(), "DejaVu Sans");

/// Goal: `ratio` <= 0.1.
void SecondToFirstMeasuring(benchmark::State& state) {
    const std::u16string text = Prose().substr(0, state.range(0));
    minikin::MinikinPaint paint = MakePaint("sans-serif");
    std::vector<float> advances(text.size());
    Times first;
    Times second;
    for (auto _ : state) {
        ForgetWords(&paint);
        first.Add([&] { Measure(text, paint, advances.data()); });
        second.Add([&] { Measure(text, paint, advances.data()); });
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["second_us"] = second.MedianInMicroseconds();
    state.counters["ratio"] = Ratio(second, first);
}
BENCHMARK(SecondToFirstMeasuring)
    ->Arg(20)
    ->Arg(200)
    ->Arg(PARAGRAPH_LENGTH)
    ->Unit(benchmark::kMicrosecond);

}  // namespace

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::Run(argc, argv);
}
