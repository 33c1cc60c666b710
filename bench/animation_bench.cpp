// Measures how the time of a transition grows with the number of components that take part. This
// covers the setup, the frames and the end, but no drawing.
#include <deque>
#include <string>

#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/window_scene_manager.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/transition/transition.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qoranimation/animator_manager.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

constexpr size_t FEW = 200;
constexpr size_t MANY = 2'000;

/// A window whose root is a column.
struct Screen {
    Screen() {
        Bench::FillParent(root);
        manager = Bench::CreateScene(root);
    }

    /// Lays out the components, and then runs frames of `frameMs` until all animations have ended.
    void Play(int frameMs) {
        manager->DoTraverseHierarchy();
        while (AnimatorManager::GetInstance().GetActivatedAnimatorCount() > 0) {
            AnimatorManager::GetInstance().Process(frameMs * 1'000'000LL);
            manager->DoTraverseHierarchy();
        }
    }

    UIDirectionalLayout root;
    WindowSceneManager* manager;
};

/// Calls `measure(times, count)` for FEW and for MANY components in turn, and reports the ratio of
/// the times.
template <typename Measure>
void ReportGrowth(benchmark::State& state, const Measure& measure) {
    Times few, many;
    for (auto _ : state) {
        measure(few, FEW);
        measure(many, MANY);
    }
    state.counters["200_us"] = few.MedianInMicroseconds();
    state.counters["2000/200"] = Ratio(many, few);
}

/// Adds all children, removes the first, and then removes the others. The transition makes them
/// grow, move up and shrink. With frames of 1000 ms there are hardly any frames, so the time is
/// mostly that of the setup and the end.
void LayoutTransition(benchmark::State& state) {
    const int frameMs = static_cast<int>(state.range(0));
    ReportGrowth(state, [frameMs](Times& times, size_t count) {
        std::deque<UIComponent> children(count);
        for (UIComponent& child : children) {
            child.SetWidth(100);
            child.SetHeight(10);
        }
        Screen screen;
        times.Add([&] {
            UIComponentTransition transition;
            screen.root.SetComponentTransition(&transition);
            for (UIComponent& child : children) {
                screen.root.AddComponent(&child);
            }
            screen.Play(frameMs);
            screen.root.RemoveComponentAt(0);
            screen.Play(frameMs);
            screen.root.RemoveComponents(/*firstIndex=*/0, /*count=*/count - 1);
            screen.Play(frameMs);
        });
    });
}
BENCHMARK(LayoutTransition)->ArgName("frame_ms")->Arg(16)->Arg(1000)->Unit(benchmark::kMillisecond);

/// A column of components. Ten of them are shared: they have the same ids and transition symbols in
/// every SceneLayout. The ids of the others begin at `firstId`.
struct SceneLayout {
    static constexpr size_t SHARED = 10;

    SceneLayout(size_t count, int firstId) : children(count) {
        column.SetId(firstId);
        for (size_t i = 0; i < count; ++i) {
            const bool shared = i % (count / SHARED) == 0;
            children[i].SetId(static_cast<int>(i) + (shared ? 0 : firstId));
            children[i].SetTransitionSymbol(shared ? std::to_string(i) : "");
            column.AddComponent(&children[i], 100, 10);
        }
    }

    std::deque<UIComponent> children;
    UIDirectionalLayout column;
};

/// Switches from one scene to another and back. Each scene has `count` components.
void SceneSwitch(benchmark::State& state) {
    const int frameMs = static_cast<int>(state.range(0));
    ReportGrowth(state, [frameMs](Times& times, size_t count) {
        SceneLayout first(count, 10'000);
        SceneLayout second(count, 20'000);
        Screen screen;
        screen.root.AddComponent(&first.column);
        screen.Play(frameMs);
        times.Add([&] {
            Transition transition;
            TransitionScheduler scheduler;
            scheduler.SetTransition(&transition);
            for (SceneLayout* layout : {&second, &first}) {
                TransitionScene scene(&screen.root, &layout->column);
                scheduler.StartTransition(&scene);
                screen.Play(frameMs);
            }
        });
    });
}
BENCHMARK(SceneSwitch)->ArgName("frame_ms")->Arg(16)->Arg(1000)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
