// Measures touches:
// - a move in a large scene against one in a small scene,
// - a down over many children against one over few,
// - the memory that 100,000 touches leave behind.
#include <deque>

#include "bench/bytes_in_use.h"
#include "bench/components.h"
#include "bench/output.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr int SIZE = 1000;

/// A point on the first child of the first container. Hit tests begin with the last child, so they
/// go through all others first.
const TouchPlayer::Point CORNER(2, 2);

/// A root with `groups` containers, one below the other. Each contains `leaves` buttons, and can be
/// dragged sideways.
struct Screen {
    Screen(int groups, int leaves) {
        Bench::Place(root, {0, 0, SIZE, SIZE});
        manager = Bench::CreateScene(root, output);
        for (int row = 0; row < groups; ++row) {
            UIComponentContainer& container = containers.emplace_back();
            Bench::Place(container, {0, row * (SIZE / groups), SIZE, SIZE / groups});
            container.SetDragMode(UIComponent::DragMode::HORIZONTAL);
            root.AddComponent(&container);
            for (int i = 0; i < leaves; ++i) {
                UIComponent& button = buttons.emplace_back();
                Bench::Place(button, {i % 100 * 10, i / 100 * 10, 10, 10});
                button.SetOnClickCallback([this](UIComponent*) { ++clicks; });
                container.AddComponent(&button);
            }
        }
        manager->DoTraverseHierarchy();
    }

    Bench::Output output{SIZE, SIZE};
    UIComponentContainer root;
    WindowSceneManager* manager;
    std::deque<UIComponentContainer> containers;
    std::deque<UIComponent> buttons;
    TouchPlayer touch{[this](const TouchEvent& event) { return manager->SetTouchEvent(event); }};
    int clicks = 0;
};

/// Calls `touch(player, times)` for both screens in turn, so that a change of the machine's speed
/// affects both. Each touch must end as a click. Otherwise something else was measured, and the
/// benchmark fails.
template <typename Touch>
void Compare(benchmark::State& state, Screen& small, Screen& large, const Touch& touch) {
    Times inSmall, inLarge;
    for (auto _ : state) {
        touch(small.touch, inSmall);
        touch(large.touch, inLarge);
    }
    if (small.clicks != state.iterations() || large.clicks != state.iterations()) {
        state.SkipWithError("touches missed their button");
        return;
    }
    state.counters["small_us"] = inSmall.MedianInMicroseconds();
    state.counters["large/small"] = Ratio(inLarge, inSmall);
}

/// Goal: `large/small` <= 1.5, for 10,000 components against 100.
void HundredMoves(benchmark::State& state) {
    Screen small(/*groups=*/10, /*leaves=*/9);
    Screen large(/*groups=*/100, /*leaves=*/99);
    Compare(state, small, large, [](TouchPlayer& touch, Times& times) {
        touch.Down(CORNER);
        times.Add([&] {
            for (int i = 0; i < 100; ++i) {  // by 5 pixels in all, too few for a drag
                touch.Move(CORNER + TouchPlayer::Point(i * 0.05f, 0));
            }
        });
        touch.Up();
    });
}
BENCHMARK(HundredMoves)->Unit(benchmark::kMicrosecond);

/// Goal: `large/small` <= 20, for 1,000 children against 100.
void FirstDown(benchmark::State& state) {
    Screen small(/*groups=*/1, /*leaves=*/100);
    Screen large(/*groups=*/1, /*leaves=*/1000);
    Compare(state, small, large, [](TouchPlayer& touch, Times& times) {
        times.Add([&] { touch.Down(CORNER); });
        touch.Up();
    });
}
BENCHMARK(FirstDown)->Unit(benchmark::kMicrosecond);

/// Plays taps, double taps, drags, second fingers and cancels, on buttons that also react to long
/// presses.
void Memory(benchmark::State& state) {
    constexpr int TOUCHES = 100'000;
    Screen screen(/*groups=*/10, /*leaves=*/10);
    for (UIComponent& button : screen.buttons) {
        button.SetLongClickable(true);
    }
    screen.buttons.front().SetDoubleClickable(true);
    const auto run = [&touch = screen.touch](int touches) {
        for (int i = 0; i < touches; ++i) {
            // Seven touches in a row on each of ten buttons. The first button takes them as double
            // taps.
            const TouchPlayer::Point point = CORNER + TouchPlayer::Point(i / 7 % 10 * 10, 0);
            touch.Down(point);
            if (i % 3 == 0) {
                touch.Move(point + TouchPlayer::Point(50, 0));  // a drag
            }
            if (i % 5 == 0) {
                touch.Tap({50, 505}, /*id=*/1);  // a second finger, on a button further down
            }
            i % 11 == 0 ? touch.Cancel() : touch.Up();
        }
    };
    for (auto _ : state) {
        run(3 * 5 * 11 * 70);  // each kind of touch on each button, to fill caches
        state.counters["bytes_left"] = Bench::MeasureGrowth([&] { run(TOUCHES); });
        state.counters["touches"] = TOUCHES;
    }
}
BENCHMARK(Memory)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
