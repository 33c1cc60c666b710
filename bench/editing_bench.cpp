// Measures editing:
// - a typed character against the first layout of a long text,
// - the frames, layouts and recordings of a blinking cursor,
// - an input filter against compiling its regular expression for each character.
#include <regex>

#include "bench/components.h"
#include "bench/output.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/editing/char_input_filter.h"
#include "qor/editing/ui_text_field.h"
#include "qor/element/shape_element.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/text/rich/paragraph_styles.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int WIDTH = 1080;
constexpr int HEIGHT = 1080;

/// Returns paragraphs of 50 words. None of the words was used before in this process, so none is in
/// a cache.
std::u16string NewWords(size_t length) {
    // Each word is a number, with letters for digits. From this number on, it has five letters.
    static uint32_t number = 26 * 26 * 26 * 26;
    std::u16string text;
    while (text.size() < length) {
        ++number;
        for (uint32_t rest = number; rest > 0; rest /= 26) {
            text += static_cast<char16_t>(u'a' + rest % 26);
        }
        text += number % 50 == 0 ? u'\n' : u' ';
    }
    return text.substr(0, length);
}

/// Counts the recorded lines of a paragraph: each recording calls CustomDrawLineBG for every line
/// of the paragraph that has this style.
struct RecordedLines : LineBackgroundRichStyle {
    RecordedLines() : LineBackgroundRichStyle(/*color=*/0) {}
    void CustomDrawLineBG(CanvasHolder&, QORPaint&, const Rect&) const override { ++count; }
    mutable int count = 0;
};

/// A window filled by a text field of several lines, which has the focus.
struct Screen {
    Screen() {
        manager = Bench::CreateScene(root, output);
        for (UIComponent* component : std::array<UIComponent*, 2>{&root, &field}) {
            component->SetWidth(WIDTH);
            component->SetHeight(HEIGHT);
        }
        cursor.SetColor(Colors::RgbColor::FromArgbInt(0xFF0A59F7));
        field.SetTextCursorElement(&cursor);
        field.SetMultipleLine(/*multiple=*/true, /*updateConversion=*/true);
        field.SetTextSize(40);
        root.AddComponent(&field);
        DrawFrame();
        field.RequestFocus();
        DrawFrame();
    }

    void DrawFrame() { Bench::DrawFrame(*manager, output); }

    static void CountFrame(const uint8_t*, int, int, int, int, int, int) { ++framesShown; }
    inline static int framesShown = 0;

    Bench::Output output{WIDTH, HEIGHT, &CountFrame};
    UIComponentContainer root;
    WindowSceneManager* manager;
    ShapeElement cursor;
    Bench::CountsMeasuresAndLayouts<UITextField> field{/*paint=*/nullptr, /*editor=*/nullptr};
};

void Typing(benchmark::State& state) {
    Screen screen;
    KeyEvent key = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::A);
    key.character = 'a';
    Times first;
    Times typed;
    for (auto _ : state) {
        screen.field.SetText(NewWords(10'000));
        first.Add([&] { screen.manager->DoTraverseHierarchy(); });
        screen.field.SetSelectText(5'000, 5'000);  // puts the cursor into the middle
        screen.DrawFrame();
        typed.Add([&] {
            screen.root.DispatchKeyEvent(key);
            screen.manager->DoTraverseHierarchy();
        });
        screen.DrawFrame();
        if (screen.field.Length() != 10'001) {
            state.SkipWithError("the key typed nothing");
        }
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["typed/first"] = Ratio(typed, first);
}
BENCHMARK(Typing)->Unit(benchmark::kMillisecond);

void Blinking(benchmark::State& state) {
    // This style applies to whole paragraphs, so it counts the lines of the first one.
    RecordedLines recordedLines;
    RichText text(NewWords(1'000));
    text.SetRichStyle(&recordedLines, /*start=*/0, /*end=*/1);
    Screen screen;
    screen.field.SetRichText(&text);
    screen.DrawFrame();
    state.counters["first_recorded_lines"] = std::exchange(recordedLines.count, 0);
    Bench::componentPasses = 0;
    Screen::framesShown = 0;
    for (auto _ : state) {
        screen.field.OnCursorTimer();
        screen.DrawFrame();
    }
    state.counters["frames/blink"] =
        benchmark::Counter(Screen::framesShown, benchmark::Counter::kAvgIterations);
    state.counters["measures_and_layouts"] = Bench::componentPasses;
    state.counters["recorded_lines"] = recordedLines.count;
}
BENCHMARK(Blinking)->Unit(benchmark::kMicrosecond);

void Filtering(benchmark::State& state) {
    constexpr int LENGTH = 1'000;
    Times filtering;
    Times compiling;
    for (auto _ : state) {
        std::u16string text;
        while (text.size() < LENGTH) {
            text += u"12ab";
        }
        filtering.Add([&] {
            CharInputFilter(u"[0-9]").Filter(text, {0, LENGTH}, /*dest=*/{}, /*destRange=*/{});
        });
        compiling.Add([] {
            for (int i = 0; i < LENGTH; ++i) {
                std::regex expression("[0-9]");
                benchmark::DoNotOptimize(expression);
            }
        });
    }
    state.counters["compiling_us"] = compiling.MedianInMicroseconds();
    state.counters["filter/compiling"] = Ratio(filtering, compiling);
}
BENCHMARK(Filtering)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
