// How much text layout adds to shaping, and what remembering words saves. The times to compare are
// taken in turns, so that the ratios hold on a busy machine too.
#include <benchmark/benchmark.h>
#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <iterator>
#include <memory>
#include <string>
#include <vector>

#include "platform/font/font_manager.h"
#include "platform/minikin/Layout.h"

namespace {

constexpr size_t PARAGRAPH_LENGTH = 10000;

/// Plain English that every Debian machine has, in one paragraph.
std::u16string ReadParagraph() {
    std::ifstream file("/usr/share/common-licenses/GPL-3");
    std::u16string text;
    for (auto word = std::istream_iterator<std::string>(file);
         word != std::istream_iterator<std::string>() && text.size() < PARAGRAPH_LENGTH; ++word) {
        text.append(word->begin(), word->end());
        text += u' ';
    }
    text.resize(std::min(text.size(), PARAGRAPH_LENGTH));
    return text;
}

minikin::MinikinPaint MakePaint() {
    const std::unique_ptr<KIVO::QOR::Font> font(
        KIVO::QOR::FontManager::CreateFont("DejaVu Sans", 400, 0));
    minikin::MinikinPaint paint(font->GetFontCollection());
    paint.size = 16;
    return paint;
}

/// Words are remembered for each size: in a slightly larger one, all of them are new.
void ForgetWords(minikin::MinikinPaint* paint) {
    paint->size += 0.001f;
}

class Times {
public:
    template <typename Function>
    void Add(Function function) {
        const auto start = std::chrono::steady_clock::now();
        function();
        times_.push_back(std::chrono::steady_clock::now() - start);
    }

    double MedianInMicroseconds() {
        const auto middle = times_.begin() + times_.size() / 2;
        std::nth_element(times_.begin(), middle, times_.end());
        return middle->count();
    }

private:
    std::vector<std::chrono::duration<double, std::micro>> times_;
};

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

/// At most 1.5 shapings for a paragraph that was never seen before.
void LayoutToShaping(benchmark::State& state) {
    const std::u16string text = ReadParagraph();
    minikin::MinikinPaint paint = MakePaint();
    hb_font_t* font =
        hb_font_create(hb_font_get_face(paint.font->baseFontFaked(paint.fontStyle).font->hbFont()));
    hb_font_set_scale(font, 16 * 256, 16 * 256);
    hb_buffer_t* buffer = hb_buffer_create();
    Times shaping;
    Times layout;
    for (auto _ : state) {
        shaping.Add([&] {
            hb_buffer_clear_contents(buffer);
            hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()),
                                static_cast<int>(text.size()), 0, -1);
            hb_buffer_guess_segment_properties(buffer);
            hb_shape(font, buffer, nullptr, 0);
        });
        ForgetWords(&paint);
        layout.Add([&] { LayOut(text, paint); });
    }
    hb_buffer_destroy(buffer);
    hb_font_destroy(font);
    state.counters["shaping_us"] = shaping.MedianInMicroseconds();
    state.counters["layout_us"] = layout.MedianInMicroseconds();
    state.counters["ratio"] = layout.MedianInMicroseconds() / shaping.MedianInMicroseconds();
}
BENCHMARK(LayoutToShaping)->Unit(benchmark::kMicrosecond);

/// At most a tenth.
void SecondToFirstMeasuring(benchmark::State& state) {
    const std::u16string text = ReadParagraph().substr(0, state.range(0));
    minikin::MinikinPaint paint = MakePaint();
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
    state.counters["ratio"] = second.MedianInMicroseconds() / first.MedianInMicroseconds();
}
BENCHMARK(SecondToFirstMeasuring)
    ->Arg(20)
    ->Arg(200)
    ->Arg(PARAGRAPH_LENGTH)
    ->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
