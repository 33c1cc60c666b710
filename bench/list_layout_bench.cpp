// Measures a scroll step with each layout manager of lists, near the first item and far from it.
// Nothing is drawn.
#include <array>

#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "testing/lane_pattern.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

constexpr int ROW = 100;  // the length of an item in pixels

// The kinds of layout managers. The constructor of each sets up its manager. Feed calls it when the
// list has the manager, but no items yet.

struct Linear {
    using Manager = UIListLinearLayoutManager;

    Linear(Manager& /*manager*/, VectorProvider& /*provider*/) {}
};

/// Three lanes. In turn, the items take up 1, 2, 1, 1 and 3 of them. `lanes` tells the grid so, and
/// computes in which lane an item lies. Its caches are off at first.
struct Grid {
    using Manager = UIListGridLayoutManager;

    Grid(Manager& manager, VectorProvider& /*provider*/) {
        manager.SetLaneInfoHelper(&lanes);
        manager.SetLaneCount(3);
    }

    LanePattern lanes{{1, 2, 1, 1, 3}};
};

/// Three lanes. Every tenth item takes up all of them.
struct Staggered {
    using Manager = UIListStaggeredGridLayoutManager;

    Staggered(Manager& manager, VectorProvider& provider) {
        manager.SetLaneCount(3);
        provider.onBind = [&manager](ItemOwner& owner, int position) {
            // Gives the item a layout configuration of the class that SetFullLane needs.
            manager.VerifyLayoutConfig(*owner.view);
            manager.SetFullLane(owner.view.get(), position % 10 == 0);
        };
    }
};

/// A window filled by a list.
template <typename Kind>
struct Feed {
    Feed() {
        Bench::FillParent(root);
        Bench::FillParent(list);
        window = Bench::CreateScene(root);
        root.AddComponent(&list);
        list.SetListCachedPool(&pool);
        list.SetListLayoutManager(&manager);
        kind = std::make_unique<Kind>(manager, provider);
        provider.recordsCalls = false;
        provider.itemSize = ROW;
        provider.Fill(110'000);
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
    /// Scrolls until at least `items` items have been scrolled out of the list.
    void ScrollThrough(int items) {
        while (manager.GetLayoutPosition(manager.GetShownChildOfIndex(0)) < items) {
            Scroll(/*frames=*/1, 10 * ROW);
        }
    }

    /// Returns the sum of this counter over the components of all items.
    int Sum(int ItemView::*counter) const {
        int sum = 0;
        for (const auto& owner : provider.owners) {
            sum += static_cast<const ItemView&>(*owner->view).*counter;
        }
        return sum;
    }

    VectorProvider provider;
    HoldingPool pool;
    typename Kind::Manager manager;
    std::unique_ptr<Kind> kind;
    WindowSceneManager* window;
    UIComponentContainer root;
    UIListComponent list;
};

template <typename Kind>
void ScrollNearAndFar(benchmark::State& state) {
    constexpr int STEPS = 10;
    std::array<Feed<Kind>, 2> feeds;
    feeds[0].ScrollThrough(100);
    feeds[1].ScrollThrough(100'000);
    const Feed<Kind>& far = feeds[1];
    const int measuresBefore = far.Sum(&ItemView::measures);
    const int layoutsBefore = far.Sum(&ItemView::layouts);
    const int bindsBefore = far.provider.binds;
    std::array<Bench::Times, 2> times;
    for (auto _ : state) {
        for (size_t i = 0; i < feeds.size(); ++i) {
            times[i].Add([&] { feeds[i].Scroll(STEPS, ROW / 2); });
        }
    }
    const double added = far.provider.binds - bindsBefore;  // items scrolled into the list
    state.counters["step_us"] = times[0].MedianInMicroseconds() / STEPS;
    state.counters["step_100000/100"] = Ratio(times[1], times[0]);
    state.counters["measured/added"] = (far.Sum(&ItemView::measures) - measuresBefore) / added;
    state.counters["laid_out/added"] = (far.Sum(&ItemView::layouts) - layoutsBefore) / added;
}
// The iterations are few, so that the first list stays near its first item.
BENCHMARK(ScrollNearAndFar<Linear>)->Iterations(40)->Unit(benchmark::kMicrosecond);
BENCHMARK(ScrollNearAndFar<Grid>)->Iterations(40)->Unit(benchmark::kMicrosecond);
BENCHMARK(ScrollNearAndFar<Staggered>)->Iterations(40)->Unit(benchmark::kMicrosecond);

/// Scrolls back after a jump. Both caches of `lanes` are on, but empty at first.
void ScrollBackAfterJump(benchmark::State& state) {
    constexpr std::array POSITIONS{1'000, 100'000};
    constexpr int STEPS = 20;
    std::array<Feed<Grid>, 2> feeds;
    std::array<Bench::Times, 2> times;
    for (auto _ : state) {
        for (size_t i = 0; i < feeds.size(); ++i) {
            Feed<Grid>& feed = feeds[i];
            feed.kind->lanes.SetCachesEnabled(false);  // empties them
            feed.kind->lanes.SetCachesEnabled(true);
            feed.list.ScrollToPosition(POSITIONS[i]);
            feed.Scroll(/*frames=*/1, /*step=*/0);  // the layout makes the jump
            times[i].Add([&] { feed.Scroll(STEPS, -ROW); });
        }
    }
    state.counters["step_us"] = times[0].MedianInMicroseconds() / STEPS;
    state.counters["step_100000/1000"] = Ratio(times[1], times[0]);
}
BENCHMARK(ScrollBackAfterJump)->Iterations(9)->Unit(benchmark::kMillisecond);

/// Asks for the lane and the group (the line of the grid) of each item in turn. Both caches are on.
void LaneHelper(benchmark::State& state) {
    constexpr int LANES = 3;
    const auto measure = [](Bench::Times& times, int count) {
        LanePattern lanes({1, 2, 1, 1, 3});
        lanes.SetCachesEnabled(true);
        times.Add([&] {
            for (int position = 0; position < count; ++position) {
                benchmark::DoNotOptimize(lanes.GetCachedLaneIndex(position, LANES));
                benchmark::DoNotOptimize(lanes.GetCachedLaneGroupIndex(position, LANES));
            }
        });
    };
    Bench::Times few;
    Bench::Times many;
    for (auto _ : state) {
        measure(few, 10'000);
        measure(many, 100'000);
    }
    state.counters["100000/10000"] = Ratio(many, few);
}
BENCHMARK(LaneHelper)->Iterations(9)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
