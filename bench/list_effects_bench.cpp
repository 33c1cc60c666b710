// Measures the frames of a swipe and of item animations, and the memory that they leave behind.
// Nothing is drawn, and the benchmark sets the clock.
#include <cstdint>
#include <memory>

#include "base/clock.h"
#include "base/logger.h"
#include "bench/bytes_in_use.h"
#include "bench/components.h"
#include "bench/display.h"
#include "bench/run.h"
#include "bench/times.h"
#include "benchmark/benchmark.h"
#include "qor/component/window_scene_manager.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/thread_looper.h"
#include "qorcoreui_adapter/thread/vsync_scheduler.h"
#include "testing/list_items.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

constexpr int ROW = 100;
constexpr int SWIPED = 3;  // position of the item that is swiped

const auto display = std::make_shared<Bench::Display>();
ThreadLooper* looper;

/// Lets the user swipe items to the right, which removes them.
struct Rules : UIItemTouchExpandBaseCallback {
    explicit Rules(VectorProvider& provider)
        : UIItemTouchExpandBaseCallback(/*dragDirections=*/0, /*swipeDirections=*/RIGHT),
          provider(provider) {}

    void OnSelectedChanged(UIComponentOwner&, int) override {}
    UIComponentOwner* ChooseDropTarget(UIComponentOwner&, Candidates&, int, int) override {
        return nullptr;
    }
    void OnSwiped(UIComponentOwner& item, int) override {
        ++swipes;
        provider.Remove(item.GetAbsoluteProviderPosition());
    }

    VectorProvider& provider;
    int swipes = 0;
};

/// A window filled by a list with swipes and item animations.
struct Inbox {
    explicit Inbox(int frameMs) : frameNs(frameMs * int64_t{1'000'000}) {
        Bench::FillParent(root);
        Bench::FillParent(list);
        window = Bench::CreateScene(root);
        root.AddComponent(&list);
        list.SetListCachedPool(&pool);
        list.SetListLayoutManager(&manager);
        list.SetItemAnimation(&animation);
        list.SetUnderOverCanvas(&under, &over);
        list.AddListAdornment(&expand);
        expand.BoundToListContainer(&list);
        provider.recordsCalls = false;
        provider.itemSize = ROW;
        provider.Fill(100);
        list.SetProvider(&provider);
        RunFrame();
        Play();
    }

    void RunFrame() {
        SteadyClock::Set(SteadyClock::NowNs() + frameNs);
        Bench::RunDueTasks(*looper);
        display->Tick();
        window->DoTraverseHierarchy();
        window->Sync();
    }
    /// Runs frames until none is requested.
    void Play() {
        while (display->requested) {
            RunFrame();
        }
    }

    /// Returns how often items have been bound, measured and laid out so far.
    int CountWork() const {
        int work = provider.binds;
        for (const auto& owner : provider.owners) {
            const auto& view = static_cast<const ItemView&>(*owner->view);
            work += view.measures + view.layouts;
        }
        return work;
    }

    void Down() { touch.Down({100, (SWIPED + 0.5f) * ROW}); }
    /// Moves the finger to `x`, and runs a frame.
    void MoveTo(float x) {
        touch.Move({x, (SWIPED + 0.5f) * ROW});
        RunFrame();
    }
    void SwipeAwayAndInsert() {
        Down();
        MoveTo(200);
        MoveTo(800);
        touch.Up();
        Play();
        provider.Insert(SWIPED);
        Play();
        provider.CollectGarbage();
    }

    const int64_t frameNs;
    VectorProvider provider;
    HoldingPool pool;
    UIListLinearLayoutManager manager;
    UIDefaultItemAnimation animation;
    // The adornments draw into these, below the items and on top of them.
    CanvasHolder under;
    CanvasHolder over;
    Rules rules{provider};
    UIItemTouchExpand expand{rules};
    WindowSceneManager* window;
    TouchPlayer touch{[this](const TouchEvent& event) { return window->SetTouchEvent(event); }};
    UIComponentContainer root;
    UIListComponent list;
};

/// Measures the frames of a swipe, of the item sliding back, and of item animations. Each time is
/// divided by that of a frame that binds and lays out all rows.
///
/// Goal: `work` = 0, so that the swipe, the return and the animations neither bind, measure nor lay
/// out an item.
void Frames(benchmark::State& state) {
    Inbox inbox(/*frameMs=*/16);
    Bench::Times swiping, returning, animating, layingOut;
    int work = 0;
    const auto play = [&inbox](Bench::Times& times) {
        while (display->requested) {
            times.Add([&] { inbox.RunFrame(); });
        }
    };
    // Runs `frames`, and adds to `work` what they bind, measure and lay out.
    const auto addWork = [&](const auto& frames) {
        const int before = inbox.CountWork();
        frames();
        work += inbox.CountWork() - before;
    };
    for (auto _ : state) {
        // A finger drags an item to the right and half back. Then the item slides to its place.
        addWork([&] {
            inbox.Down();
            for (const float x : {200, 300, 400, 500, 600, 500, 400, 300, 200}) {
                swiping.Add([&] { inbox.MoveTo(x); });
            }
            if (inbox.manager.GetShownChildOfIndex(SWIPED)->GetTranslationX() == 0) {
                state.SkipWithError("the item has not followed the finger");
            }
            // The finger rests for ten seconds, so that it has no speed when it is lifted.
            SteadyClock::Set(SteadyClock::NowNs() + 10'000'000'000);
            inbox.touch.Up();
            play(returning);
        });

        // One item is removed and another inserted. The first frame lays out the changed items and
        // starts their animations.
        inbox.provider.Remove(0);
        inbox.provider.Insert(20);
        inbox.RunFrame();
        addWork([&] { play(animating); });

        // All items have changed, so the next frame binds and lays out all rows.
        inbox.provider.Change(/*position=*/0, /*count=*/100, /*payload=*/1);
        layingOut.Add([&] { inbox.RunFrame(); });
        inbox.Play();
    }
    const double layoutUs = layingOut.MedianInMicroseconds();
    state.counters["layout_us"] = layoutUs;
    state.counters["swipe/layout"] = swiping.MedianInMicroseconds() / layoutUs;
    state.counters["return/layout"] = returning.MedianInMicroseconds() / layoutUs;
    state.counters["animation/layout"] = animating.MedianInMicroseconds() / layoutUs;
    state.counters["work"] = work;
}
BENCHMARK(Frames)->Iterations(31)->Unit(benchmark::kMillisecond);

/// Measures how much memory swipes leave behind. Each one removes an item, and another is inserted
/// in its place.
void Memory(benchmark::State& state) {
    constexpr int WARM_UP = 100;
    Inbox inbox(/*frameMs=*/100);
    for (int i = 0; i < WARM_UP; ++i) {
        inbox.SwipeAwayAndInsert();
    }
    const size_t before = Bench::BytesInUse();
    for (auto _ : state) {
        inbox.SwipeAwayAndInsert();
    }
    const auto after = static_cast<double>(Bench::BytesInUse());
    state.counters["swipes"] = inbox.rules.swipes - WARM_UP;
    state.counters["bytes_gained"] = after - static_cast<double>(before);
    state.counters["after/before"] = after / static_cast<double>(before);
    state.counters["owners"] = inbox.provider.created;
}
BENCHMARK(Memory)->Iterations(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace KIVO::QOR

int main(int argc, char** argv) {
    using namespace KIVO::QOR;
    SetGlobalLogLevel(Logger::FATAL);  // the first frame with an animator logs an error
    SteadyClock::Set(SteadyClock::NowNs());
    VsyncScheduler::SetFactory([] { return display; });
    const auto loop = ThreadLooper::Create();
    looper = loop.get();
    QORUIDirector::InstanceForThread()->SetFrameEnabled(true);
    Bench::Run(argc, argv);
}
