// What a tree of components costs: the frame after a small change against the first one, many
// children against few, and what 100,000 frames leave behind.
#include <deque>
#include <memory>
#include <thread>

#include "base/logger.h"
#include "bench/bytes_in_use.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/element/shape_element.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

// Rows of 5 containers, each with rows of 4 leaves.
constexpr int WIDTH = 1080;
constexpr int HEIGHT = 2340;
constexpr int CONTAINERS = 50;
constexpr int LEAVES = 20;
constexpr SizeT<int> CONTAINER_SIZE{WIDTH / 5, HEIGHT / 10};
constexpr SizeT<int> LEAF_SIZE{CONTAINER_SIZE.width / 4, CONTAINER_SIZE.height / 5};

RectT<int> GetCell(int index, int columns, const SizeT<int>& size) {
    return {index % columns * size.width, index / columns * size.height, size.width, size.height};
}

/// The calls of OnMeasureContent and OnLayout in all components.
int measuresAndLayouts = 0;

/// A component with a rounded background of its own.
template <typename Base>
struct Rounded : Base {
    Rounded(const RectT<int>& frame, uint32_t argb) {
        background.SetColor(Colors::RgbColor::FromArgbInt(argb));
        background.SetCornerRadius(8);
        this->SetBackground(&background);
        this->SetPosition({frame.x, frame.y});
        this->SetWidth(frame.width);
        this->SetHeight(frame.height);
    }

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++measuresAndLayouts;
        Base::OnMeasureContent(widthSpec, heightSpec);
    }
    using Base::OnLayout;
    void OnLayout(const RectT<int>& rect) override {
        ++measuresAndLayouts;
        Base::OnLayout(rect);
    }

    ShapeElement background;
};
using Container = Rounded<UIComponentContainer>;
using Leaf = Rounded<UIComponent>;

struct Output {
    Output() { target.Init(); }

    static void Receive(const uint8_t*, int, int, int, int, int, int) {}

    NativeWindowToJavaWin32 window{&Receive, WIDTH, HEIGHT, WIDTH, HEIGHT};
    RenderTarget target{reinterpret_cast<unsigned long>(&window)};
};

struct Screen {
    /// An empty one.
    explicit Screen(Output& output) : target(output.target) {
        manager = root.CreateWindowSceneManager(WIDTH, HEIGHT, 3, 0, 0, 0);
        manager->InitUIData();
        manager->SetRenderTarget(&target);
        manager->SetUIRoot(&root);
    }

    void Fill() {
        for (int i = 0; i < CONTAINERS; ++i) {
            root.AddComponent(&containers.emplace_back(GetCell(i, 5, CONTAINER_SIZE), 0xFFDDE5EE));
        }
        for (int i = 0; i < CONTAINERS * LEAVES; ++i) {
            AddLeaf(i);
        }
    }

    /// At one of the places of the screen.
    void AddLeaf(int place) {
        Leaf& leaf = leaves.emplace_back(GetCell(place % LEAVES, 4, LEAF_SIZE), 0xFF99BBDD);
        containers[place / LEAVES].AddComponent(&leaf);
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
    Container root{{0, 0, MATCH_PARENT, MATCH_PARENT}, 0xFFFFFFFF};
    WindowSceneManager* manager;
    std::deque<Container> containers;
    std::deque<Leaf> leaves;
};

/// The kinds of frame take turns, so that a change of the machine's speed strikes all of them.
void Frames(benchmark::State& state) {
    Output output;
    Times first, resized, idle;
    int idleWork = 0;
    for (auto _ : state) {
        Screen screen(output);
        screen.Fill();
        first.Add([&] { screen.DrawFrame(); });
        resized.Add([&] {
            screen.leaves[screen.leaves.size() / 2].SetWidth(LEAF_SIZE.width / 2);
            screen.DrawFrame();
        });
        measuresAndLayouts = 0;
        idle.Add([&] { screen.DrawFrame(); });
        idleWork += measuresAndLayouts;
    }
    state.counters["first_us"] = first.MedianInMicroseconds();
    state.counters["resized/first"] = resized.MedianInMicroseconds() / first.MedianInMicroseconds();
    state.counters["idle/first"] = idle.MedianInMicroseconds() / first.MedianInMicroseconds();
    state.counters["idle_measures_and_layouts"] = idleWork;
}
BENCHMARK(Frames)->Unit(benchmark::kMillisecond)->MinTime(3);

/// To a container that is in a scene.
void Appending(benchmark::State& state) {
    Output output;
    const auto append = [&](Times& times, size_t count) {
        std::deque<UIComponent> children(count);
        Screen screen(output);
        times.Add([&] {
            for (UIComponent& child : children) {
                screen.root.AddComponent(&child);
            }
        });
    };
    Times few, many;
    for (auto _ : state) {
        append(few, 1'000);
        append(many, 10'000);
    }
    state.counters["1000_us"] = few.MedianInMicroseconds();
    state.counters["10000/1000"] = many.MedianInMicroseconds() / few.MedianInMicroseconds();
}
BENCHMARK(Appending)->Unit(benchmark::kMillisecond)->MinTime(2);

/// All at once, and one by one from the last. The first moves what remains up with each child,
/// because callbacks see a whole list: that begins to show at some thousand children.
void Removing(benchmark::State& state) {
    Output output;
    const auto remove = [&](Times& times, size_t count) {
        std::deque<UIComponent> children(count);
        Screen screen(output);
        for (UIComponent& child : children) {
            screen.root.AddComponent(&child);
        }
        times.Add([&] {
            for (size_t i = count; state.range(0) != 0 && i-- > 0;) {
                screen.root.RemoveComponentAt(i);
            }
            screen.root.RemoveRemoveAllComponents();
        });
    };
    Times few, many;
    for (auto _ : state) {
        remove(few, 1'000);
        remove(many, 10'000);
    }
    state.counters["1000_us"] = few.MedianInMicroseconds();
    state.counters["10000/1000"] = many.MedianInMicroseconds() / few.MedianInMicroseconds();
}
BENCHMARK(Removing)->ArgName("from_last")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// With each frame the oldest leaf is destroyed, and a new one takes its place.
void Memory(benchmark::State& state) {
    constexpr int FRAMES = 100'000;
    constexpr int PLACES = CONTAINERS * LEAVES;
    Output output;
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
        run(3 * PLACES);  // pools and caches fill
        const size_t before = Bench::BytesInUse();
        run(FRAMES);
        const size_t after = Bench::BytesInUse();
        state.counters["frames"] = FRAMES;
        state.counters["bytes_left"] = static_cast<double>(after) - static_cast<double>(before);
    }
}
BENCHMARK(Memory)->Unit(benchmark::kMillisecond)->Iterations(1);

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
