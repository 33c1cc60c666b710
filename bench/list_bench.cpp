// Measures a UIListComponent: scrolling among many items against few, and large batches of updates
// against small ones. Nothing is drawn.
#include <array>

#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

/// A window filled by a list whose rows are 100 pixels high. The list has no items before Open.
struct Feed {
    explicit Feed(int count) {
        provider.itemSize = 100;
        provider.recordsCalls = false;
        provider.Fill(count);
        Bench::FillParent(root);
        Bench::FillParent(list);
        window = Bench::CreateScene(root);
        list.SetListCachedPool(&pool);
        list.SetListLayoutManager(&manager);
        root.AddComponent(&list);
    }

    void Open() {
        list.SetProvider(&provider);
        window->DoTraverseHierarchy();
    }

    /// Scrolls by `step` pixels before each frame.
    void Scroll(int frames, int step) {
        for (int frame = 0; frame < frames; ++frame) {
            list.ScrollBy(0, step);
            window->DoTraverseHierarchy();
        }
    }

    VectorProvider provider;
    HoldingPool pool;
    RecordingAnimation animation;
    UIListLinearLayoutManager manager;
    WindowSceneManager* window;
    UIComponentContainer root;
    UIListComponent list;
};

/// Opens a list and scrolls it. `owners` is how many owners a list has created at most.
void ScrollFewAndManyItems(benchmark::State& state) {
    constexpr int STEPS = 1000;
    constexpr std::array COUNTS{1'000, 1'000'000};
    std::array<Bench::Times, 2> times;
    int owners = 0;
    for (auto _ : state) {
        for (size_t i = 0; i < COUNTS.size(); ++i) {
            Feed feed(COUNTS[i]);
            times[i].Add([&] {
                feed.Open();
                feed.Scroll(STEPS, 50);
            });
            owners = std::max(owners, feed.provider.created);
        }
    }
    state.counters["step_us"] = times[0].MedianInMicroseconds() / STEPS;
    state.counters["1000000/1000"] = Ratio(times[1], times[0]);
    state.counters["owners"] = owners;
}
BENCHMARK(ScrollFewAndManyItems)->Iterations(15)->Unit(benchmark::kMillisecond);

/// Reports that items were inserted and that as many others were removed, all of them out of view.
/// The list has an item animation, so each batch leads to a pre-layout. With the argument 1 the
/// insertion is reported first, with 0 the removal.
void LargeBatch(benchmark::State& state) {
    constexpr std::array SIZES{10'000, 100'000};
    const bool insertsFirst = state.range(0) != 0;
    Feed feed(1'000'000);
    feed.list.SetItemAnimation(&feed.animation);
    feed.Open();
    std::array<Bench::Times, 2> times;
    for (auto _ : state) {
        for (size_t i = 0; i < SIZES.size(); ++i) {
            // All rows are alike, so the data does not have to change with the reports.
            times[i].Add([&] {
                if (insertsFirst) {
                    feed.provider.NotifyItemRangeInserted(/*start=*/1'000, SIZES[i]);
                }
                feed.provider.NotifyItemRangeRemoved(/*start=*/500'000, SIZES[i]);
                if (!insertsFirst) {
                    feed.provider.NotifyItemRangeInserted(/*start=*/1'000, SIZES[i]);
                }
                feed.window->DoTraverseHierarchy();
            });
        }
    }
    state.counters["batch_10000_us"] = times[0].MedianInMicroseconds();
    state.counters["100000/10000"] = Ratio(times[1], times[0]);
}
BENCHMARK(LargeBatch)->Arg(1)->Arg(0)->Iterations(51)->Unit(benchmark::kMicrosecond);

/// Reports that the first items have changed, which include all items in view. The list has an item
/// animation, so each report leads to a pre-layout.
void LargeChange(benchmark::State& state) {
    constexpr std::array SIZES{1'000, 100'000};
    Feed feed(1'000'000);
    feed.list.SetItemAnimation(&feed.animation);
    feed.Open();
    std::array<Bench::Times, 2> times;
    for (auto _ : state) {
        for (size_t i = 0; i < SIZES.size(); ++i) {
            times[i].Add([&] {
                feed.provider.NotifyItemRangeChanged(/*start=*/0, SIZES[i]);
                feed.window->DoTraverseHierarchy();
            });
            feed.animation.EndAnimations();
        }
    }
    state.counters["change_1000_us"] = times[0].MedianInMicroseconds();
    state.counters["100000/1000"] = Ratio(times[1], times[0]);
}
BENCHMARK(LargeChange)->Iterations(51)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
