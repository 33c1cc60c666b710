// Measures a swipe among many pages against few, and how many pages it creates and measures.
// Nothing is drawn.
#include <array>
#include <map>

#include "bench/components.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/ui_page_slider.h"

namespace KIVO::QOR {
namespace {

constexpr int WIDTH = 1080;
constexpr int DRAG_FRAMES = 20;

using Page = Bench::CountsMeasures<UIComponent>;

/// A window filled by a page slider, and the provider of its pages. It shows the page in the
/// middle.
struct PagerWindow : UIPageSliderProvider {
    explicit PagerWindow(size_t pageCount) : count(pageCount) {
        Bench::FillParent(root);
        Bench::FillParent(slider);
        manager = Bench::CreateScene(root, WIDTH);
        // A slider does not create the containers for its pages. Its creator adds them in a holder.
        for (UIStackLayout& container : containers) {
            holder.AddComponent(&container);
        }
        slider.AddComponent(&holder);
        root.AddComponent(&slider);
        slider.SetProvider(this);
        slider.SetCurrentItem(count / 2, /*smooth=*/false);
        manager->DoTraverseHierarchy();
        createdPages = 0;
    }
    ~PagerWindow() override { slider.SetProvider(nullptr); }

    size_t GetCount() const override { return count; }
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        ++createdPages;
        container.AddComponent(&pages[position], MATCH_PARENT, MATCH_PARENT);
        return position;
    }
    void DestroyItem(UIComponentContainer&, size_t position, uint64_t) override {
        pages.erase(position);
    }
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

    /// Drags by a whole page, so that no distance is left to slide after the finger is lifted.
    void Swipe(int direction) {
        const int passesBefore = Bench::componentPasses;
        slider.HandleScrollStart({});
        for (int frame = 1; frame <= DRAG_FRAMES; ++frame) {
            slider.ScrollUpdate(-direction * WIDTH * frame / DRAG_FRAMES);
            manager->DoTraverseHierarchy();
        }
        measuredInDrags += Bench::componentPasses - passesBefore;
        slider.HandleScrollEnd({});
        manager->DoTraverseHierarchy();
    }

    size_t count;
    int createdPages = 0;     // how many pages the slider has asked for
    int measuredInDrags = 0;  // how often pages were measured while a finger dragged them
    UIComponentContainer root;
    WindowSceneManager* manager;
    std::map<size_t, Page> pages;
    std::array<UIStackLayout, 3> containers;
    UIDirectionalLayout holder;
    UIPageSlider slider;
};

void Swipe(benchmark::State& state) {
    PagerWindow fewPages(10), manyPages(1'000'000);
    Bench::Times fewTimes, manyTimes;
    int direction = 1;
    for (auto _ : state) {
        fewTimes.Add([&] { fewPages.Swipe(direction); });
        manyTimes.Add([&] { manyPages.Swipe(direction); });
        direction = -direction;
    }
    state.counters["10_us"] = fewTimes.MedianInMicroseconds();
    state.counters["1000000/10"] = Ratio(manyTimes, fewTimes);
    state.counters["created/swipe"] =
        static_cast<double>(manyPages.createdPages) / state.iterations();
    state.counters["measured_in_drags"] = manyPages.measuredInDrags;
}
BENCHMARK(Swipe)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    KIVO::QOR::Bench::RunAsUIThread(argc, argv);
}
