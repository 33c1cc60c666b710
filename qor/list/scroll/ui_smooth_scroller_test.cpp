#include "qor/list/scroll/ui_smooth_scroller.h"

#include <functional>
#include <utility>

#include "gmock/gmock.h"
#include "qor/list/ui_state.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::AnyOf;
using testing::HasSubstr;
using testing::Not;

/// Seeks with scrolls of 50 pixels that last one frame. Then scrolls its target to the top of the
/// list. Records each step as "seek", with the pixels that the list has just scrolled.
struct SteppingScroller : UISmoothScroller, Notes {
    static constexpr int FRAME_MS = 16;

    void OnStart() override { Note("start"); }
    void OnStop() override { Note("stop"); }
    void OnSeekTargetStep(int /*dx*/, int dy, const std::shared_ptr<UIState>&,
                          const std::shared_ptr<SmoothAction>& action) override {
        Note(std::string("seek ").append(std::to_string(dy)));
        if (const auto replacement = std::exchange(nextStep, nullptr)) {
            replacement(*action);
            return;
        }
        const float direction = ComputeSmoothScrollForPosition(GetTargetPosition()).y;
        action->Update(/*dx=*/0, direction < 0 ? -50 : 50, FRAME_MS, /*interpolator=*/nullptr);
    }
    void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>&,
                       const std::shared_ptr<SmoothAction>& action) override {
        Note(std::string("found ").append(std::to_string(GetChildPosition(target))));
        action->Update(/*dx=*/0, target->GetTop(), 10 * FRAME_MS, /*interpolator=*/nullptr);
    }

    std::function<void(SmoothAction&)> nextStep;  // replaces the next seek step, if set
};

/// A list of 100 pixels with items of 20 pixels.
class SmoothScrollerTest : public ListFixture {
protected:
    SmoothScrollerTest() { Show(1000); }

    std::shared_ptr<SteppingScroller> StartFor(int position) {
        const auto scroller = std::make_shared<SteppingScroller>();
        scroller->SetTargetPosition(position);
        list_.GetListLayoutManager()->StartSmoothScroll(scroller);
        return scroller;
    }
    /// Returns the target position that the state of the list reports; -1 for none.
    int TargetOfState() const { return list_.GetState()->GetTargetListScrollPosition(); }

    /// Waits until the list rests, and expects the item at the top.
    void ExpectToRestAt(int position) {
        RunUntilIdle();
        const ItemOwner* owner = FindOwner(position);
        EXPECT_TRUE(owner != nullptr && owner->view->GetTop() == 0) << ShownItems();
        EXPECT_FALSE(manager_.IsSmoothScrolling());
        EXPECT_EQ(TargetOfState(), -1);
        EXPECT_EQ(list_.GetListScrollState(), UIComponent::ScrollState::IDLE);
    }
};

TEST_F(SmoothScrollerTest, VisibleTargetIsFoundInFirstFrame) {
    const auto scroller = StartFor(3);
    EXPECT_TRUE(manager_.IsSmoothScrolling());
    Tick();
    EXPECT_EQ(scroller->TakeEvents(), "start, found 3, stop");
    EXPECT_EQ(View(0).GetTop(), 0);
    ExpectToRestAt(3);

    // The scroller has stopped by itself, so another call changes nothing.
    scroller->Stop();
    EXPECT_EQ(scroller->TakeEvents(), "");
    EXPECT_EQ(manager_.GetSmoothScroller(), scroller);
    EXPECT_EQ(scroller->GetListLayoutManager(), nullptr);
}

// The first frame scrolls by one pixel. While the list has a target, such a step also lays out the
// items of the next 100 pixels, which is the height of the list.
TEST_F(SmoothScrollerTest, NearTargetIsFoundAfterFirstPixel) {
    const auto scroller = StartFor(8);
    Tick();
    EXPECT_EQ(View(0).GetTop(), -1);
    EXPECT_EQ(scroller->TakeEvents(), "start, found 8, stop");
    ExpectToRestAt(8);
}

TEST_F(SmoothScrollerTest, SeeksInBothDirectionsUntilTargetIsAttached) {
    const auto down = StartFor(16);
    EXPECT_EQ(TargetOfState(), 16);
    ExpectToRestAt(16);
    EXPECT_EQ(down->TakeEvents(), "start, seek 0, seek 50, seek 50, found 16, stop");

    const auto up = StartFor(6);
    ExpectToRestAt(6);
    EXPECT_EQ(up->TakeEvents(), "start, seek 0, seek -50, found 6, stop");
}

TEST_F(SmoothScrollerTest, JumpRestartsScrollerAndReplacesScroll) {
    const auto scroller = StartFor(900);
    scroller->nextStep = [](SmoothAction& action) {
        action.SetDy(-5000);
        action.JumpTo(895);
    };
    Tick();
    EXPECT_TRUE(scroller->IsPendingInitialRun());

    // From item 895, the target is found at once. The scroll by -5000 was not made.
    ExpectToRestAt(900);
    EXPECT_EQ(scroller->TakeEvents(), "start, seek 0, found 900, stop");
    EXPECT_LT(provider_.binds, 40);  // the jump skips the items between
}

TEST_F(SmoothScrollerTest, ScrollerMayJumpAndStopInSameStep) {
    const auto scroller = StartFor(900);
    scroller->nextStep = [&](SmoothAction& action) {
        action.JumpTo(900);
        scroller->Stop();
    };
    RunUntilIdle();
    EXPECT_EQ(View(900).GetBottom(), 100);  // the jump has brought the item to the bottom edge
    EXPECT_EQ(scroller->TakeEvents(), "start, seek 0, stop");
}

TEST_F(SmoothScrollerTest, TargetPassedByLongStepIsSoughtAgain) {
    // After the shorter steps, the component of the target is in the puddle. After the longest it
    // shows another item.
    for (const int step : {420, 440, 460, 800}) {
        SCOPED_TRACE(step);
        list_.ScrollToPosition(0);
        Draw();
        StartFor(20)->nextStep = [step](SmoothAction& action) {
            action.Update(/*dx=*/0, step, /*duration=*/1, /*interpolator=*/nullptr);
        };
        ExpectToRestAt(20);
    }
}

TEST_F(SmoothScrollerTest, StopsInFirstFrameWithoutTarget) {
    std::shared_ptr<SteppingScroller> scroller;
    EXPECT_THAT(CaptureLog([&] { scroller = StartFor(-1); }),
                HasSubstr("UISmoothScroller:Start LIST_NO_POSITION"));
    ExpectToRestAt(0);
    EXPECT_EQ(scroller->TakeEvents(), "start, stop");
}

TEST_F(SmoothScrollerTest, StartEndsFlingAndPreviousScroller) {
    ASSERT_TRUE(list_.Fling(0, 3000));
    const auto first = StartFor(500);
    const auto second = StartFor(2);
    EXPECT_EQ(first->TakeEvents(), "start, stop");
    EXPECT_EQ(TargetOfState(), 2);
    ExpectToRestAt(2);
}

TEST_F(SmoothScrollerTest, ListenerMayReplaceRunningScroller) {
    // Only the layout manager owns the first scroller, which is replaced while its action runs.
    StartFor(500);
    bool replaced = false;
    list_.SetOnScrollStateCallback([&](UIComponent*, UIComponent::ScrollState) {
        if (!std::exchange(replaced, true)) {
            StartFor(30);
        }
    });
    ExpectToRestAt(30);
    list_.SetOnScrollStateCallback(nullptr);
}

TEST_F(SmoothScrollerTest, StopsWhenLayoutManagerIsDestroyed) {
    auto manager = std::make_unique<UIListLinearLayoutManager>();
    list_.SetListLayoutManager(manager.get());
    Draw();
    const auto scroller = StartFor(500);
    Tick();
    manager.reset();
    EXPECT_FALSE(scroller->IsRunning());
    EXPECT_EQ(TargetOfState(), -1);
    RunUntilIdle();
}

TEST_F(SmoothScrollerTest, ManagerDropsScrollerOfDestroyedList) {
    auto other = std::make_unique<UIListComponent>();
    other->SetListLayoutManager(&manager_);  // takes the manager from `list_`
    const auto scroller = std::make_shared<SteppingScroller>();
    scroller->SetTargetPosition(500);
    manager_.StartSmoothScroll(scroller);
    other.reset();

    list_.SetListLayoutManager(&manager_);
    EXPECT_FALSE(manager_.IsSmoothScrolling());
}

TEST(SmoothAction, LogsTooManyConsecutiveChangesAndMissingDuration) {
    SmoothAction action(/*dx=*/0, /*dy=*/0, /*duration=*/100, /*interpolator=*/nullptr);
    // Changes and runs the action, as in so many frames. Returns what this logs.
    const auto run = [&](int times) {
        return CaptureLog([&] {
            for (int i = 0; i < times; ++i) {
                action.SetDx(i);
                action.RunIfNecessary(/*list=*/nullptr);
            }
        });
    };
    // Ten changes in a row are allowed.
    EXPECT_THAT(run(10), Not(HasSubstr("consecutiveUpdates_")));
    EXPECT_THAT(run(1), HasSubstr("UISmoothScroller:RunIfNecessary consecutiveUpdates_ > 10"));
    // A run without a change starts the count again.
    action.RunIfNecessary(/*list=*/nullptr);
    EXPECT_THAT(run(10), Not(AnyOf(HasSubstr("consecutiveUpdates_"), HasSubstr("Validate"))));

    action.SetDuration(SmoothAction::UNDEFINED_DURATION);
    EXPECT_THAT(run(1), HasSubstr("UISmoothScroller:Validate duration_ < 1"));
}

}  // namespace
}  // namespace KIVO::QOR
