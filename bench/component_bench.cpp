// Measures a tree of components:
// - the frame after a small change against the first frame,
// - many children against few,
// - the memory that 100,000 frames leave behind,
// - the size of a plain component.
#include <algorithm>
#include <deque>
#include <memory>
#include <vector>

#include "bench/bytes_in_use.h"
#include "bench/components.h"
#include "bench/output.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/element/shape_element.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

// The screen has rows of 5 containers. Each container has LEAVES leaves, in rows of 4.
constexpr int CONTAINERS = 50;
constexpr int LEAVES = 20;
constexpr SizeT<int> CONTAINER_SIZE{Bench::SCREEN_WIDTH / 5, Bench::SCREEN_HEIGHT / 10};
constexpr SizeT<int> LEAF_SIZE{CONTAINER_SIZE.width / 4, CONTAINER_SIZE.height / 5};

RectT<int> GetCell(int index, int columns, const SizeT<int>& size) {
    return {index % columns * size.width, index / columns * size.height, size.width, size.height};
}

/// A component with a rounded background of its own.
template <typename Base>
struct Rounded : Bench::CountsMeasuresAndLayouts<Base> {
    Rounded(const RectT<int>& rect, uint32_t argb) {
        background.SetColor(Colors::RgbColor::FromArgbInt(argb));
        background.SetCornerRadius(8);
        this->SetBackground(&background);
        Bench::Place(*this, rect);
    }

    ShapeElement background;
};
using Container = Rounded<UIComponentContainer>;
using Leaf = Rounded<UIComponent>;

struct Screen {
    /// Creates an empty screen. Fill adds the containers and leaves.
    explicit Screen(Bench::Output& output)
        : output(output), manager(Bench::CreateScene(root, output)) {}

    void Fill() {
        for (int i = 0; i < CONTAINERS; ++i) {
            const RectT<int> cell = GetCell(i, /*columns=*/5, CONTAINER_SIZE);
            root.AddComponent(&containers.emplace_back(cell, 0xFFDDE5EE));
        }
        for (int i = 0; i < CONTAINERS * LEAVES; ++i) {
            AddLeaf(i);
        }
    }

    /// Adds a leaf at `place`. The first LEAVES places are in the first container, the next LEAVES
    /// in the second, and so on.
    void AddLeaf(int place) {
        const RectT<int> cell = GetCell(place % LEAVES, /*columns=*/4, LEAF_SIZE);
        Leaf& leaf = leaves.emplace_back(cell, 0xFF99BBDD);
        containers[place / LEAVES].AddComponent(&leaf);
    }

    void DrawFrame() { Bench::DrawFrame(*manager, output); }

    Bench::Output& output;
    Container root{{0, 0, MATCH_PARENT, MATCH_PARENT}, 0xFFFFFFFF};
    WindowSceneManager* manager;
    std::deque<Container> containers;
    std::deque<Leaf> leaves;
};

/// Measures the first frame, a frame after one leaf was resized, and a frame without a change. The
/// three take turns, so that a change of the machine's speed affects all of them.
void Frames(benchmark::State& state) {
    Bench::Output output(Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT);
    Times first, resized, idle;
    int idlePasses = 0;
    for (auto _ : state) {
        Screen screen(output);
        screen.Fill();
        first.Add([&] { screen.DrawFrame(); });
        resized.Add([&] {
            screen.leaves[screen.leaves.size() / 2].SetWidth(LEAF_SIZE.width / 2);
            screen.DrawFrame();
        });
        Bench::componentPasses = 0;
        idle.Add([&] { screen.DrawFrame(); });
        idlePasses += Bench::componentPasses;
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["resized/first"] = Ratio(resized, first);
    state.counters["idle/first"] = Ratio(idle, first);
    state.counters["idle_measures_and_layouts"] = idlePasses;
}
BENCHMARK(Frames)->Unit(benchmark::kMillisecond)->MinTime(3);

/// Calls `measure(times, count)` for few and for many children in turn, and reports the ratio of
/// the times.
template <typename Measure>
void ReportGrowth(benchmark::State& state, const Measure& measure) {
    Times few, many;
    for (auto _ : state) {
        measure(few, 1'000);
        measure(many, 10'000);
    }
    state.counters["1000_us"] = few.MedianInMicroseconds();
    state.counters["10000/1000"] = Ratio(many, few);
}

/// Adds children to a container in a scene.
void Appending(benchmark::State& state) {
    Bench::Output output(Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT);
    ReportGrowth(state, [&](Times& times, size_t count) {
        std::deque<UIComponent> children(count);
        Screen screen(output);
        times.Add([&] {
            for (UIComponent& child : children) {
                screen.root.AddComponent(&child);
            }
        });
    });
}
BENCHMARK(Appending)->Unit(benchmark::kMillisecond)->MinTime(2);

/// Removes all children. With `from_last` = 1 it removes them one by one, beginning with the last.
/// With 0 it calls RemoveRemoveAllComponents, which removes the first child again and again. Each
/// time, all other children move up in the list, because callbacks must see a complete list. From
/// some thousand children on, this takes a noticeable part of the time.
void Removing(benchmark::State& state) {
    Bench::Output output(Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT);
    const bool fromLast = state.range(0) != 0;
    ReportGrowth(state, [&](Times& times, size_t count) {
        std::deque<UIComponent> children(count);
        Screen screen(output);
        for (UIComponent& child : children) {
            screen.root.AddComponent(&child);
        }
        times.Add([&] {
            if (!fromLast) {
                screen.root.RemoveRemoveAllComponents();
                return;
            }
            for (size_t i = count; i-- > 0;) {
                screen.root.RemoveComponentAt(i);
            }
        });
    });
}
BENCHMARK(Removing)->ArgName("from_last")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// Before each frame, a new leaf replaces the oldest one.
void Memory(benchmark::State& state) {
    constexpr int FRAMES = 100'000;
    constexpr int PLACES = CONTAINERS * LEAVES;
    Bench::Output output(Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT);
    Screen screen(output);
    screen.Fill();
    const auto run = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            screen.leaves.pop_front();
            screen.AddLeaf(i % PLACES);
            screen.DrawFrame();
        }
    };
    for (auto _ : state) {
        run(3 * PLACES);  // fills pools and caches
        state.counters["bytes_left"] = Bench::MeasureGrowth([&] { run(FRAMES); });
        state.counters["frames"] = FRAMES;
    }
}
BENCHMARK(Memory)->Unit(benchmark::kMillisecond)->Iterations(1);

/// Measures components on which nothing was set, in bytes for each:
/// - `object_bytes`: the object alone,
/// - `heap_bytes`: the object with all that it allocates,
/// - `in_scene_bytes`: what is allocated when the component is added to a scene and first drawn.
void Size(benchmark::State& state) {
    constexpr int COUNT = 10'000;
    Bench::Output output(Bench::SCREEN_WIDTH, Bench::SCREEN_HEIGHT);
    Screen screen(output);
    std::vector<std::unique_ptr<UIComponent>> components(COUNT);
    const auto perComponent = [](double bytes) { return bytes / COUNT; };
    for (auto _ : state) {
        state.counters["object_bytes"] = sizeof(UIComponent);
        state.counters["heap_bytes"] = perComponent(Bench::MeasureGrowth(
            [&] { std::ranges::generate(components, std::make_unique<UIComponent>); }));
        state.counters["in_scene_bytes"] = perComponent(Bench::MeasureGrowth([&] {
            for (const auto& component : components) {
                screen.root.AddComponent(component.get());
            }
            screen.DrawFrame();
        }));
    }
}
BENCHMARK(Size)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    // Without a second thread, locks would take less time than in a real program.
    KIVO::QOR::Bench::MakeProcessMultithreaded();
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
