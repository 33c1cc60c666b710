// Measures a UIListContainer without drawing it:
// - opening and scrolling it with many items against few,
// - how many components it asks for and measures during a long scroll, and how much memory that
//   leaves behind.
#include <array>

#include "bench/bytes_in_use.h"
#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_list_container.h"

namespace KIVO::QOR {
namespace {

constexpr int ROW_HEIGHT = 120;

using Row = Bench::CountsMeasures<UIComponent>;

/// A window filled by a list, and the provider of its rows.
struct Feed : UIBaseItemProvider {
    explicit Feed(size_t rowCount) : count(rowCount) {
        Bench::FillParent(root);
        Bench::FillParent(list);
        window = Bench::CreateScene(root);
        list.SetLayoutManager(&manager);
        root.AddComponent(&list);
        window->DoTraverseHierarchy();
    }

    size_t GetCount() const override { return count; }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return position; }
    /// Returns one of `rows`, which take turns: they are more than fit into the window.
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        ++taken;
        Row& row = rows[position % rows.size()];
        row.SetWidth(MATCH_PARENT);
        row.SetHeight(ROW_HEIGHT);
        return &row;
    }

    void Open() {
        list.SetProvider(this);
        window->DoTraverseHierarchy();
    }

    /// Drags the content by `step` pixels before each frame.
    void Scroll(int frames, int step) {
        list.HandleScrollStart({});
        DragInfo info;
        for (int frame = 0; frame < frames; ++frame) {
            info.updatePoint.y -= step;
            list.HandleScrollUpdate(info);
            window->DoTraverseHierarchy();
        }
    }

    size_t count;
    int taken = 0;  // number of components that the list has asked for
    WindowSceneManager* window;
    std::array<Row, 32> rows;
    UIComponentContainer root;
    UIDirectionalLayoutManager manager;
    UIListContainer list;
};

void OpenAndScrollFewAndManyItems(benchmark::State& state) {
    constexpr int FRAMES = 60;
    std::array<Feed, 2> feeds{Feed(100), Feed(1'000'000)};
    std::array<Bench::Times, 2> opening, scrolling;
    for (auto _ : state) {
        for (size_t i = 0; i < feeds.size(); ++i) {
            feeds[i].list.SetProvider(nullptr);
            opening[i].Add([&] { feeds[i].Open(); });
            scrolling[i].Add([&] { feeds[i].Scroll(FRAMES, ROW_HEIGHT / 2); });
        }
    }
    state.counters["frame_us"] = scrolling[0].MedianInMicroseconds() / FRAMES;
    state.counters["opening_1000000/100"] = Ratio(opening[1], opening[0]);
    state.counters["frame_1000000/100"] = Ratio(scrolling[1], scrolling[0]);
}
BENCHMARK(OpenAndScrollFewAndManyItems)->Unit(benchmark::kMicrosecond);

void LongScroll(benchmark::State& state) {
    constexpr int ROWS = 100'000;
    Feed feed(1'000'000);
    feed.Open();
    feed.Scroll(200, ROW_HEIGHT / 2);  // fills pools and caches
    feed.taken = Bench::componentPasses = 0;
    state.counters["grown_bytes"] = Bench::MeasureGrowth([&] {
        for (auto _ : state) {
            feed.Scroll(2 * ROWS, ROW_HEIGHT / 2);  // moves the content by ROWS rows
        }
    });
    state.counters["taken/row"] = static_cast<double>(feed.taken) / ROWS;
    state.counters["measured/row"] = static_cast<double>(Bench::componentPasses) / ROWS;
}
BENCHMARK(LongScroll)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
