// What a recycling list costs among few and among many items, and for small and large batches of
// updates. Without the painting.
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

/// A window with rows of 100, and a list that will fill it.
struct Feed {
    explicit Feed(int count) {
        provider.itemSize = 100;
        provider.takesNotes = false;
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

void FewAndMany(benchmark::State& state) {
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
BENCHMARK(FewAndMany)->Iterations(15)->Unit(benchmark::kMillisecond);

/// Inserts items and removes as many others, all beyond the screen, with a pre-layout. The argument
/// tells whether the insertion is reported first.
void LargeBatch(benchmark::State& state) {
    constexpr std::array SIZES{10'000, 100'000};
    Feed feed(1'000'000);
    feed.list.SetItemAnimation(&feed.animation);
    feed.Open();
    std::array<Bench::Times, 2> times;
    for (auto _ : state) {
        for (size_t i = 0; i < SIZES.size(); ++i) {
            // The rows are all alike, so that the data need not change with the reports.
            times[i].Add([&] {
                if (state.range(0) != 0) {
                    feed.provider.NotifyItemRangeInserted(1'000, SIZES[i]);
                }
                feed.provider.NotifyItemRangeRemoved(500'000, SIZES[i]);
                if (state.range(0) == 0) {
                    feed.provider.NotifyItemRangeInserted(1'000, SIZES[i]);
                }
                feed.window->DoTraverseHierarchy();
            });
        }
    }
    state.counters["batch_10000_us"] = times[0].MedianInMicroseconds();
    state.counters["100000/10000"] = Ratio(times[1], times[0]);
}
BENCHMARK(LargeBatch)->Arg(1)->Arg(0)->Iterations(51)->Unit(benchmark::kMicrosecond);

/// Reports a change of so many items from the first on, the shown ones among them, with a
/// pre-layout.
void LargeChange(benchmark::State& state) {
    constexpr std::array SIZES{1'000, 100'000};
    Feed feed(1'000'000);
    feed.list.SetItemAnimation(&feed.animation);
    feed.Open();
    std::array<Bench::Times, 2> times;
    for (auto _ : state) {
        for (size_t i = 0; i < SIZES.size(); ++i) {
            times[i].Add([&] {
                feed.provider.NotifyItemRangeChanged(0, SIZES[i]);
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
