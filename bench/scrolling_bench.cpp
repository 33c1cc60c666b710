// Measures the frames in which content follows a finger, and whether they measure, lay out or
// record anything. Nothing is drawn.
#include <deque>

#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/drag_infos.h"

namespace KIVO::QOR {

namespace {

using Bench::Times;

/// Counts its measures, layouts and recordings in Bench::componentPasses.
template <typename Base>
struct Counted : Bench::CountsMeasuresAndLayouts<Base> {
    void OnDraw() override {
        Bench::componentPasses += this->IsRedrawRequested();
        Base::OnDraw();
    }
};

/// A window filled by a `Widget`, whose content is a column of `count` rows. A finger has begun to
/// drag it.
template <typename Widget>
struct Screen {
    explicit Screen(size_t count) : rows(count) {
        Bench::FillParent(root);
        manager = Bench::CreateScene(root);
        root.AddComponent(&widget, MATCH_PARENT, MATCH_PARENT);
        for (UIComponent& row : rows) {
            column.AddComponent(&row, Bench::SCREEN_WIDTH, 100);
        }
        widget.AddComponent(&column, Bench::SCREEN_WIDTH, MATCH_CONTENT);
        if constexpr (std::is_same_v<Widget, UISlideDrawer>) {
            const UISlideDrawerConfig config(Bench::SCREEN_WIDTH, /*height=*/600,
                                             UISlideDrawer::SlideDirection::BOTTOM);
            side.SetLayoutConfig(&config);
            widget.AddComponent(&side);
        }
        manager->DoTraverseHierarchy();
        widget.HandleScrollStart({});
        // The first step of a drag does not move a drawer, which only chooses the side to open. The
        // benchmark measures later steps.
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

/// Moves the finger back and forth. Goal: `passes` = 0, so that nothing is measured, laid out or
/// recorded.
template <typename Widget>
void Follow(benchmark::State& state) {
    Screen<Widget> few(100), many(1000);
    Times inFew, inMany;
    int dy = 5;
    Bench::componentPasses = 0;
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
    state.counters["passes"] = Bench::componentPasses;
    state.counters["100_us"] = inFew.MedianInMicroseconds();
    state.counters["1000/100"] = Ratio(inMany, inFew);
}
BENCHMARK(Follow<UIScrollView>)->Unit(benchmark::kMicrosecond);
BENCHMARK(Follow<UISlideDrawer>)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::MakeProcessMultithreaded();  // like a real program
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
