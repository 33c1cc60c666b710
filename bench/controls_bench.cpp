// What a screen of 200 mixed controls costs: the frame after one slider moved against the first
// one, and whether that has anything measured or laid out. And what many divider lines cost.
#include <memory>
#include <thread>
#include <vector>

#include "base/logger.h"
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
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int WIDTH = 1080;
constexpr int HEIGHT = 2340;
constexpr int COLUMNS = 5;
constexpr int ROWS = 40;

int measuresAndLayouts = 0;

template <typename Control>
struct Counted : Control {
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++measuresAndLayouts;
        Control::OnMeasureContent(widthSpec, heightSpec);
    }
    void OnLayout(const RectT<int>& rect) override {
        ++measuresAndLayouts;
        Control::OnLayout(rect);
    }
};

struct Screen {
    explicit Screen(RenderTarget& output) : target(output) {
        white.SetColor(Colors::RgbPalette::White());
        root.SetBackground(&white);
        root.SetWidth(MATCH_PARENT);
        root.SetHeight(MATCH_PARENT);
        manager = root.CreateWindowSceneManager(WIDTH, HEIGHT, 3, 0, 0, 0);
        manager->InitUIData();
        manager->SetRenderTarget(&target);
        manager->SetUIRoot(&root);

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
            slider = &Add<UISlider>();
        }
    }

    /// In the next free cell.
    template <typename Control>
    Control& Add() {
        const int index = static_cast<int>(controls.size());
        UIComponent& control = *controls.emplace_back(std::make_unique<Counted<Control>>());
        control.SetPosition({index % COLUMNS * WIDTH / COLUMNS, index / COLUMNS * HEIGHT / ROWS});
        control.SetWidth(WIDTH / COLUMNS);
        control.SetHeight(HEIGHT / ROWS);
        root.AddComponent(&control);
        return static_cast<Control&>(control);
    }

    /// The work of both threads, on this one.
    void DrawFrame() {
        manager->DoTraverseHierarchy();
        manager->Sync();
        target.SaveFrameDirty();
        target.BeginFrame();
        manager->Process();
        target.RenderFrame();
        target.SwapBuffer();
    }

    RenderTarget& target;
    ShapeElement white;
    UIComponentContainer root;
    WindowSceneManager* manager;
    std::vector<std::unique_ptr<UIComponent>> controls;
    UISlider* slider = nullptr;
};

void OneSliderMoves(benchmark::State& state) {
    NativeWindowToJavaWin32 window(
        +[](const uint8_t*, int, int, int, int, int, int) {}, WIDTH, HEIGHT, WIDTH, HEIGHT);
    RenderTarget target(reinterpret_cast<unsigned long>(&window));
    target.Init();
    Times first, moved;
    int work = 0;
    for (auto _ : state) {
        Screen screen(target);
        first.Add([&] { screen.DrawFrame(); });
        measuresAndLayouts = 0;
        moved.Add([&] {
            screen.slider->SetProgress(50);
            screen.DrawFrame();
        });
        work += measuresAndLayouts;
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["moved/first"] = moved.MedianInMicroseconds() / first.MedianInMicroseconds();
    state.counters["measures_and_layouts"] = work;
}
BENCHMARK(OneSliderMoves)->Unit(benchmark::kMillisecond);

void ManyDividerLines(benchmark::State& state) {
    const auto move = [](Times& times, unsigned lines) {
        UIProgressBar bar;
        bar.SetWidth(WIDTH);
        bar.SetHeight(HEIGHT / ROWS);
        bar.SetDividerLinesNumber(lines);
        bar.EnableDividerLines(true);
        times.Add([&] {
            for (int progress = 1; progress <= 100; ++progress) {
                bar.SetProgress(progress);
            }
        });
    };
    Times few, many;
    for (auto _ : state) {
        move(few, 100);
        move(many, 1'000);
    }
    state.counters["1000/100"] = many.MedianInMicroseconds() / few.MedianInMicroseconds();
}
BENCHMARK(ManyDividerLines)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::SetGlobalLogLevel(KIVO::QOR::Logger::WARN);
    const auto looper = KIVO::QOR::ThreadLooper::Create();  // components ask this thread for frames
    // Until a process has had a second thread, the C library locks and counts without atomics.
    std::thread([] {}).join();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
