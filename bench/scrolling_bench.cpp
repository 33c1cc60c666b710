// What a frame costs while content follows a finger, without the painting, and whether it measures,
// lays out or records anything.
#include <deque>
#include <thread>

#include "base/logger.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "qorcoreui_adapter/thread/thread_looper.h"
#include "testing/drag_infos.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

int g_passes = 0;

/// Counts the passes that reach it.
template <typename Base>
struct Counted : Base {
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++g_passes;
        Base::OnMeasureContent(widthSpec, heightSpec);
    }
    void OnLayout(const RectT<int>& rect) override {
        ++g_passes;
        Base::OnLayout(rect);
    }
    using Base::OnLayout;
    void OnDraw() override {
        g_passes += this->IsRedrawRequested();
        Base::OnDraw();
    }
};

/// A window that a `Widget` fills, whose content is a column of rows.
template <typename Widget>
struct Screen {
    explicit Screen(size_t count) : rows(count) {
        root.SetWidth(MATCH_PARENT);
        root.SetHeight(MATCH_PARENT);
        manager = root.CreateWindowSceneManager(1080, 2340, 3, 0, 0, 0);
        manager->InitUIData();
        manager->SetUIRoot(&root);
        root.AddComponent(&widget, MATCH_PARENT, MATCH_PARENT);
        for (UIComponent& row : rows) {
            column.AddComponent(&row, 1080, 100);
        }
        widget.AddComponent(&column, 1080, MATCH_CONTENT);
        if constexpr (std::is_same_v<Widget, UISlideDrawer>) {
            const UISlideDrawerConfig config(1080, 600, UISlideDrawer::SlideDirection::BOTTOM);
            side.SetLayoutConfig(&config);
            widget.AddComponent(&side);
        }
        manager->DoTraverseHierarchy();
        widget.HandleScrollStart({});
        Step(-10);
        Step(-10);
    }

    void Step(int dy) {
        y += dy;
        widget.HandleScrollUpdate(DragUpdate({0, y}, {0, dy}));
        manager->DoTraverseHierarchy();
    }

    UIComponentContainer root;
    WindowSceneManager* manager;
    Counted<Widget> widget;
    Counted<UIDirectionalLayout> column;
    Counted<UIComponent> side;
    std::deque<Counted<UIComponent>> rows;
    int y = 0;
};

/// The finger goes to and fro. `passes` is to be 0.
template <typename Widget>
void Follow(benchmark::State& state) {
    Screen<Widget> few(100), many(1000);
    Times inFew, inMany;
    int dy = 5;
    g_passes = 0;
    for (auto _ : state) {
        dy = -dy;
        const int before = many.column.GetLocationOnScreen().y;
        inFew.Add([&] { few.Step(dy); });
        inMany.Add([&] { many.Step(dy); });
        if (many.column.GetLocationOnScreen().y != before + dy) {
            state.SkipWithError("the content did not follow");
            return;
        }
    }
    state.counters["passes"] = g_passes;
    state.counters["100_us"] = inFew.MedianInMicroseconds();
    state.counters["1000/100"] = inMany.MedianInMicroseconds() / inFew.MedianInMicroseconds();
}
BENCHMARK(Follow<UIScrollView>)->Unit(benchmark::kMicrosecond);
BENCHMARK(Follow<UISlideDrawer>)->Unit(benchmark::kMicrosecond);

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
