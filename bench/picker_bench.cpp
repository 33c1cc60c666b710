// Measures changes, and the layouts that they request:
// - steps of a picker with 10,000 values against steps of one with 100,
// - updates that keep the text of a timer against updates that change it.
#include <chrono>

#include "base/system_clock.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "qor/widget/picker/ui_picker.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int WIDTH = 300;
constexpr int HEIGHT = 600;
constexpr int ROW = HEIGHT / 5;  // a picker shows five rows
constexpr int STEPS = 50;

/// Lays out the component and returns true, if it has requested a layout.
bool LayOutIfNeeded(UIComponent& component) {
    if (!component.NeedLayout()) {
        return false;
    }
    component.Measure(MeasureSpec::Make(WIDTH, MeasureSpec::EXACTLY),
                      MeasureSpec::Make(HEIGHT, MeasureSpec::EXACTLY));
    component.Layout({0, 0, WIDTH, HEIGHT});
    return true;
}

void PickerSteps(benchmark::State& state) {
    int layoutsWithoutStep = 0;
    const auto measure = [&](Times& times, size_t values) {
        UIPicker picker;
        picker.SetWidth(WIDTH);
        picker.SetHeight(HEIGHT);
        picker.SetMaxValue(values - 1);
        LayOutIfNeeded(picker);
        times.Add([&] {
            for (int step = 0; step < STEPS; ++step) {
                picker.ScrollBy(0, ROW);
                LayOutIfNeeded(picker);
            }
        });
        if (picker.GetValue() != 1 + STEPS) {  // a new picker has the value 1
            state.SkipWithError("steps were lost");
        }
        picker.ScrollBy(0, 1);  // too little for a step
        layoutsWithoutStep += LayOutIfNeeded(picker);
    };
    Times few, many;
    for (auto _ : state) {
        measure(few, 100);
        measure(many, 10'000);
    }
    state.counters["step_us"] = few.MedianInMicroseconds() / STEPS;
    state.counters["10000/100"] = Ratio(many, few);
    state.counters["layouts_without_step"] = layoutsWithoutStep;
}
BENCHMARK(PickerSteps)->Unit(benchmark::kMillisecond);

/// Measures an update one second later, which changes the text of the timer, and then an update at
/// the same time.
void TimerTicks(benchmark::State& state) {
    SystemClock::Set(SystemClock::Now());
    UITickTimer timer;
    const auto tick = [&](std::chrono::seconds later) {
        SystemClock::Set(SystemClock::Now() + later);
        timer.Update();
        return LayOutIfNeeded(timer);
    };
    Times same, changed;
    int layouts = 0;
    for (auto _ : state) {
        changed.Add([&] { tick(std::chrono::seconds(1)); });
        same.Add([&] { layouts += tick(std::chrono::seconds(0)); });
    }
    SystemClock::Release();
    state.counters["same/changed"] = Ratio(same, changed);
    state.counters["layouts_of_same_text"] = layouts;
}
BENCHMARK(TimerTicks)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    // While a process has only one thread, its locks take less time than in a real program.
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
