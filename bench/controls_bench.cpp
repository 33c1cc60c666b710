// MovedSlider draws a screen of 200 controls, moves one slider and draws it again. It compares the
// times of the two frames, and counts the measures and layouts of the second.
// ManyDividerLines compares a progress bar that has many divider lines with one that has few.
#include <memory>
#include <vector>

#include "bench/components.h"
#include "bench/output.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qor/widget/progress/ui_slider.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int COLUMNS = 5;
// Together with COLUMNS this gives the 200 cells of the screen. A cell is 1080 / 5 = 216 pixels
// wide and 2340 / 40 = 58 high, as the division drops the half pixel.
constexpr int ROWS = 40;

// A window with a grid of controls that fills itself on construction. It borrows the output, which
// must outlive it, and owns the controls.
struct Screen {
    explicit Screen(Bench::Output& output) : output(output) {
        white.SetColor(Colors::RgbPalette::White());
        root.SetBackground(&white);
        Bench::FillParent(root);
        manager = Bench::CreateScene(root, output);

        // Each pass adds ten controls, so 20 passes end at exactly 200. If a pass added a number
        // that does not divide 200, the last pass would place controls below the screen.
        while (controls.size() < COLUMNS * ROWS) {
            for (UIText* text : std::initializer_list<UIText*>{&Add<UIButton>(), &Add<UICheckbox>(),
                                                               &Add<UIRadioButton>()}) {
                text->SetText(u"Choice");
            }
            Add<UIToggleButton>();
            Add<UISwitch>().SetTextOff(u"Off");
            Add<UIProgressBar>().SetProgress(30);
            Add<UIRoundProgressBar>().SetProgress(60);
            Add<UIRating>().SetRating(3);
            Add<UISlider>().SetProgress(80);
            // Each pass overwrites this, which leaves the slider at index 199, in the bottom right
            // cell.
            slider = &Add<UISlider>();
        }
    }

    /// Adds a control in the next free cell.
    template <typename Control>
    Control& Add() {
        const int index = static_cast<int>(controls.size());
        UIComponent& control =
            *controls.emplace_back(std::make_unique<Bench::CountsMeasuresAndLayouts<Control>>());
        // Multiplying before dividing keeps the rounding from adding up over the rows: row 1
        // starts at 58 and row 2 at 117, not 116. Index 7 is column 2 of row 1, at (432, 58).
        Bench::Place(control, {index % COLUMNS * Bench::SCREEN_WIDTH / COLUMNS,
                               index / COLUMNS * Bench::SCREEN_HEIGHT / ROWS,
                               Bench::SCREEN_WIDTH / COLUMNS, Bench::SCREEN_HEIGHT / ROWS});
        root.AddComponent(&control);
        return static_cast<Control&>(control);
    }

    void DrawFrame() { Bench::DrawFrame(*manager, output); }

    Bench::Output& output;
    // Declared before the root, so that it is destroyed after the container whose background it
    // is.
    ShapeElement white;
    UIComponentContainer root;
    WindowSceneManager* manager;
    std::vector<std::unique_ptr<UIComponent>> controls;
    UISlider* slider = nullptr;  // the last of the controls
};

void MovedSlider(benchmark::State& state) {
    Bench::Output output(Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT);
    Times first, moved;
    int measuresAndLayouts = 0;
    for (auto _ : state) {
        // New controls in each iteration make the first frame a real first one. Building them
        // stays outside both measured times.
        Screen screen(output);
        first.Add([&] { screen.DrawFrame(); });
        // Resetting here drops what the first frame has counted.
        Bench::componentPasses = 0;  // the controls count their measures and layouts here
        moved.Add([&] {
            screen.slider->SetProgress(50);
            screen.DrawFrame();
        });
        // Adds up over all iterations and is not averaged, so only 0 means the same for any number
        // of iterations.
        measuresAndLayouts += Bench::componentPasses;
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["moved/first"] = Ratio(moved, first);
    state.counters["measures_and_layouts"] = measuresAndLayouts;
}
BENCHMARK(MovedSlider)->Unit(benchmark::kMillisecond);

void ManyDividerLines(benchmark::State& state) {
    // The scene has no render target, so the times cover the progress changes and traversals
    // without drawing.
    const auto measure = [](Times& times, unsigned lines) {
        UIComponentContainer root;
        Bench::FillParent(root);
        WindowSceneManager* manager = Bench::CreateScene(root);
        UIProgressBar bar;
        Bench::Place(bar, {0, 0, Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT / ROWS});
        root.AddComponent(&bar);
        bar.SetDividerLinesNumber(lines);
        bar.EnableDividerLines(true);
        // Handles the new window before the timing starts, so its first layout is not part of the
        // result.
        manager->DoTraverseHierarchy();
        times.Add([&] {
            for (int progress = 1; progress <= 100; ++progress) {
                bar.SetProgress(progress);
                // Traversing inside the loop makes the bar handle each of the 100 values, not just
                // the last.
                manager->DoTraverseHierarchy();
            }
        });
    };
    Times few, many;
    for (auto _ : state) {
        measure(few, 100);
        measure(many, 1'000);
    }
    // A cost proportional to the number of lines would give about 10, and one independent of it
    // about 1.
    state.counters["1000/100"] = Ratio(many, few);
}
BENCHMARK(ManyDividerLines)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
