#include <algorithm>
#include <climits>
#include <functional>
#include <memory>
#include <string>
#include <tuple>
#include <utility>

#include "gmock/gmock.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_state.h"
#include "qoranimation/interpolators.h"
#include "testing/capture_log.h"
#include "testing/drag_infos.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using ScrollState = UIComponent::ScrollState;
using Point = Vector2<int>;
using testing::HasSubstr;

/// What ShownItems returns for a list that has not been scrolled: each item with its top. A changed
/// item has a mark, as in "2'@40".
constexpr const char* AT_START = "0@0 1@20 2@40 3@60 4@80";

class ListScrolling : public ListFixture {
protected:
    ListScrolling() {
        list_.SetOnScrollStateCallback([](UIComponent*, ScrollState state) {
            static constexpr const char* NAMES[] = {"idle", "dragging", "settling"};
            Note(NAMES[static_cast<int>(state)]);
        });
    }

    /// Returns by how many pixels the items are scrolled: how far item 0 would lie before the start
    /// of the list. Negative if the list is pulled beyond its start.
    int ContentOffset() const {
        const ItemOwner& first = *OwnersIn(list_).at(0);
        return first.GetPosition() * provider_.itemSize -
               provider_.axis.Of(first.view->GetLeft(), first.view->GetTop());
    }
    int Overscroll() const { return provider_.axis.Of(list_.GetOverscroll()); }
    UIListFlinger& Flinger() const { return *list_.GetListFlinger(); }

    // Grab, Drag and Release play a drag that the recognizer has accepted. A positive step scrolls
    // towards the end of the list. The drag ends in a fling only if the test advances the clock.

    void Grab() {
        finger_ = {500, 500};
        DragInfo info;
        info.startPoint = {499.6, 500.4};  // the list rounds it to `finger_`
        list_.HandleScrollDown({});
        list_.HandleScrollStart(info);
    }
    void Drag(int step) {
        finger_ -= provider_.axis.Join(step, 0);
        list_.HandleScrollUpdate(DragUpdate(finger_));
    }
    void Release() { list_.HandleScrollEnd(DragUpdate(finger_)); }
    /// Makes the list settle. ScrollBy does not overscroll an idle list.
    void BeginToSettle() { list_.GetScrolling().SetState(ScrollState::SETTLING); }
    void RunFrames(int frames) {
        for (int i = 0; i < frames; ++i) {
            Tick();
        }
    }
    void Grow(int position) {
        provider_.items[position].size = 60;
        provider_.Change(position);
    }

    static std::shared_ptr<OnFlingCallbacks> FlingListener(std::string name, bool consumes) {
        auto listener = std::make_shared<OnFlingCallbacks>();
        listener->onFling = [name, consumes](int x, int y) {
            Note(name + " " + std::to_string(x) + "," + std::to_string(y));
            return consumes;
        };
        return listener;
    }

    Point finger_;
};

TEST_F(ListScrolling, JumpListenerMayChangeItemsAndOtherComponents) {
    Show(50);
    UIComponent& other = Add(root_, {0, 150, 10, 10});
    list_.SetOnScrollChangeCallback([&](auto&&...) {
        list_.SetOnScrollChangeCallback(nullptr);
        provider_.Change(45);
        other.SetHeight(30);
    });

    list_.ScrollToPosition(45);
    RunUntilIdle();

    EXPECT_EQ(ShownItems(), "41@0 42@20 43@40 44@60 45'@80");
    EXPECT_EQ(other.GetHeight(), 30);
}

TEST_F(ListScrolling, ListenersAreNotifiedWhenOtherItemsAreShown) {
    Show(50);
    list_.SetOnScrollChangeCallback([](UIComponent*, int, int y, int, int oldY) {
        Note(std::to_string(oldY).append(">").append(std::to_string(y)));
    });
    // The events are the old and the new scroll position, which differ only after a scroll.
    const std::tuple<const char*, std::function<void()>, const char*> changes[] = {
        {"a scroll", [&] { list_.ScrollBy(0, 30); }, "0>30"},
        {"a jump", [&] { list_.ScrollToPosition(45); }, "30>30"},
        {"removed items", [&] { provider_.Remove(10, 40); }, "30>30"},
        {"a changed item", [&] { provider_.Change(7); }, ""},
        {"removal of the list", [&] { root_.RemoveComponent(&list_); }, ""},
        {"return of the list", [&] { root_.AddComponent(&list_); }, ""},
    };
    for (const auto& [name, change, expectedEvents] : changes) {
        SCOPED_TRACE(name);
        change();
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), expectedEvents);
    }
}

TEST_F(ListScrolling, CancelledTouchStartsNoFling) {
    Show(100);
    const std::function<void()> cancels[] = {[&] { touch_.Cancel(); },
                                             [&] { list_.SetEnabled(false), touch_.Up(); }};
    for (const auto& cancel : cancels) {
        list_.SetEnabled(true);
        touch_.Down({50, 90});
        for (float y = 80; y >= 40; y -= 10) {
            Advance(10ms);
            touch_.Move({50, y});
        }
        TakeEvents();
        cancel();
        EXPECT_EQ(TakeEvents(), "idle");
    }
}

// Scrolling at once. ------------------------------------------------------------------------------

TEST_F(ListScrolling, ScrollPositionChangesByConsumedDistance) {
    Show(10);
    // Notes the old and the new vertical position, and the horizontal one.
    list_.SetOnScrollChangeCallback([](UIComponent*, int x, int y, int, int oldY) {
        Note(std::to_string(oldY) + ">" + std::to_string(y) + " " + std::to_string(x));
    });
    list_.ScrollBy(7, 30);
    EXPECT_EQ(ShownItems(), "1@-10 2@10 3@30 4@50 5@70 6@90");
    list_.ScrollBy(0, 500);  // only 70 pixels are left
    list_.ScrollBy(0, 1);    // does not move the list, and is not reported
    list_.SmoothScrollBy(0, -10, /*interpolator=*/nullptr, /*duration=*/0);  // scrolls at once
    EXPECT_EQ(TakeEvents(), "0>30 0, 30>100 0, 100>90 0");

    Grab();
    Drag(-15);
    EXPECT_EQ(TakeEvents(), "dragging, 90>75 0");
    EXPECT_EQ(ContentOffset(), 75);
}

TEST_F(ListScrolling, ScrollIsDrawnInNextFrame) {
    provider_.onBind = [this](ItemOwner& owner, int position) {
        Paint(*owner.view, position == 5 ? SK_ColorRED : SK_ColorBLUE);
    };
    Show(10);
    RunUntilIdle();
    list_.ScrollBy(0, 30);
    EXPECT_TRUE(IsFrameRequested());
    Draw();
    EXPECT_EQ(received.At(50, 69), SK_ColorBLUE);
    EXPECT_EQ(received.At(50, 70), SK_ColorRED);     // item 5 begins at 5 * 20 - 30
    EXPECT_EQ(received.At(50, 105), SK_ColorWHITE);  // below the list
}

TEST_F(ListScrolling, ScrollAppliesPendingDataChangesFirst) {
    Show(10);
    provider_.Remove(0, 2);
    list_.ScrollBy(0, 10);
    EXPECT_EQ(ShownItems(), "2@-10 3@10 4@30 5@50 6@70 7@90");
}

TEST_F(ListScrolling, ScrollRightAfterJumpContinuesFromThere) {
    Show(50);
    list_.ScrollToPosition(30);
    list_.ScrollBy(0, 5);
    Draw();
    EXPECT_EQ(ShownItems(), "26@-5 27@15 28@35 29@55 30@75 31@95");
}

TEST_F(ListScrolling, JumpEndsFlingAndKeepsScrollPosition) {
    Show(100);
    list_.Fling(0, 2000);
    list_.ScrollToPosition(50);
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "settling, idle");
    EXPECT_EQ(View(50).GetTop(), 80);  // at the bottom edge
    EXPECT_EQ(list_.GetScrollY(), 0);
}

TEST_F(ListScrolling, SuppressedLayoutOrMissingManagerPreventsScrolling) {
    Show(50);
    const auto tryAll = [this] {
        list_.ScrollBy(0, 30);
        list_.SmoothScrollBy(0, 30);
        list_.ScrollToPosition(20);
        list_.SmoothScrollToPosition(20);
        EXPECT_FALSE(list_.Fling(0, 1000));
        EXPECT_FALSE(list_.ShouldAcceptCurrentGesture(DragDirection::UP));
        Grab();
        Drag(30);
        Release();
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), "");
    };

    list_.SetSuppressLayout(true);
    tryAll();
    list_.SetSuppressLayout(false);
    RunUntilIdle();
    EXPECT_EQ(ShownItems(), AT_START);

    list_.SetListLayoutManager(nullptr);
    tryAll();
}

TEST_F(ListScrolling, ScrollPositionSaturates) {
    Show(10);
    list_.ScrollTo(0, INT_MAX - 5);  // sets only the scroll position

    list_.ScrollBy(INT_MAX, INT_MAX);

    EXPECT_EQ(list_.GetScrollY(), INT_MAX);
    EXPECT_EQ(ContentOffset(), 100);  // the end of the list
}

TEST_F(ListScrolling, ExtremeSmoothScrollAndFlingEndAtStart) {
    Show(10);
    list_.ScrollBy(0, 100);

    list_.SmoothScrollBy(INT_MIN, INT_MIN);
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), 0);

    EXPECT_TRUE(list_.Fling(INT_MIN, INT_MIN));
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), 0);
}

TEST_F(ListScrolling, ListSpringsBackFromExtremeOverscroll) {
    Show(10);
    list_.SetReboundEffect(true);
    BeginToSettle();
    list_.ScrollBy(0, INT_MIN);
    list_.ScrollBy(0, INT_MIN);
    EXPECT_EQ(Overscroll(), INT_MIN);

    Grab();
    list_.HandleScrollUpdate(DragUpdate({INT_MIN, INT_MIN}));
    list_.HandleScrollCancel({});
    RunUntilIdle();
    EXPECT_EQ(Overscroll(), 0);
}

TEST_F(ListScrolling, ReplacedComponentScrollsWithItsReplacement) {
    list_.SetItemAnimation(&animation_);
    Show(10);
    provider_.Change(2);
    Draw();
    list_.ScrollBy(0, 15);
    // The old component of item 2 stays as a hidden child while the change is animated.
    EXPECT_EQ(HiddenItems(), "2@25");
}

// Drags. ------------------------------------------------------------------------------------------

TEST_F(ListScrolling, FingerDragsAndFlingsThroughAllStates) {
    Show(500);

    touch_.Down({50, 95});
    for (int y = 80; y >= 5; y -= 15) {
        Tick();
        touch_.Move(TouchPlayer::Point(50, y));
    }
    const int dragged = ContentOffset();
    // The finger has moved 90 pixels, but the first of them only make the touch a drag.
    EXPECT_GT(dragged, 40);
    EXPECT_EQ(TakeEvents(), "dragging");

    touch_.Up();
    EXPECT_EQ(TakeEvents(), "settling");
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "idle");
    EXPECT_GT(ContentOffset(), dragged + 200);
    EXPECT_EQ(list_.GetScrollY(), ContentOffset());
    ExpectRightData();
}

TEST_F(ListScrolling, TapStopsFling) {
    Show(500);
    list_.Fling(0, 3000);
    Tick();
    touch_.Down({50, 50});
    const int caught = ContentOffset();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "settling, dragging");
    touch_.Up();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "idle");
    EXPECT_GT(caught, 0);
    EXPECT_EQ(ContentOffset(), caught);
}

TEST_F(ListScrolling, OnlyMoveAlongScrollAxisStartsDrag) {
    MakeHorizontal();
    Show(50);
    Grab();
    list_.HandleScrollUpdate(DragUpdate({500, 470}));  // up, across the list
    EXPECT_EQ(TakeEvents(), "");
    Drag(30);
    Release();
    EXPECT_EQ(TakeEvents(), "dragging, idle");
    EXPECT_EQ(ContentOffset(), 30);
}

TEST_F(ListScrolling, ListenerConsumesDragButNotCancel) {
    Show(50);
    // The listeners let the down pass, and consume all that follows.
    const auto listener = [](const std::string& name) {
        OnItemDragCallbacks callbacks;
        callbacks.id = name[0];  // any number that differs for both listeners
        callbacks.onDown = EventRecorder(name + " down", /*answer=*/false);
        callbacks.onStart = EventRecorder(name + " start");
        callbacks.onUpdate = EventRecorder(name + " update");
        callbacks.onEnd = EventRecorder(name + " end");
        callbacks.onCancel = EventRecorder(name + " cancel");
        return callbacks;
    };
    const OnItemDragCallbacks a = listener("a");
    const OnItemDragCallbacks b = listener("b");
    list_.AddOnItemDragCallbacks(&a);
    list_.AddOnItemDragCallbacks(nullptr);  // ignored
    list_.AddOnItemDragCallbacks(&b);
    const auto allPhases = [this] {
        Grab();
        Drag(30);
        Release();
        list_.HandleScrollCancel({});
        return TakeEvents();
    };
    EXPECT_EQ(allPhases(), "a down, b down, a start, a update, a end, a cancel, b cancel");
    EXPECT_EQ(ContentOffset(), 0);

    list_.RemoveOnItemDragCallbacks(&a);
    list_.RemoveOnItemDragCallbacks(&b);
    EXPECT_EQ(allPhases(), "dragging, idle");
    EXPECT_EQ(ContentOffset(), 30);
}

TEST_F(ListScrolling, DragsAndFlingsPrefetchNextItem) {
    Show(500);
    const auto& registry = list_.GetPrefetchRegistry();
    Grab();
    Drag(15);
    Tick();
    EXPECT_TRUE(registry->LastPrefetchIncludedPosition(6));  // the items 0 to 5 are shown

    list_.Fling(0, 500);
    RunFrames(10);
    ASSERT_EQ(registry->GetPositions().size(), 1u);
    EXPECT_GT(registry->GetPositions()[0].position, 7);  // the list has moved on since the drag
}

// Flings. -----------------------------------------------------------------------------------------

TEST_F(ListScrolling, FlingSpeedHasLimitsAlongScrollAxis) {
    MakeHorizontal();
    Show(50);
    // The least speed is 50, and the greatest is 8000.
    EXPECT_FALSE(list_.Fling(49, 0));
    EXPECT_FALSE(list_.Fling(0, 1000));
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_TRUE(list_.Fling(-9000, 1000));
    EXPECT_EQ(Flinger().GetScrollHelper()->AxisX().GetInitialVelocity(), -8000);
    EXPECT_EQ(Flinger().GetScrollHelper()->AxisY().GetInitialVelocity(), 0);
    list_.StopScroll();
    EXPECT_TRUE(list_.Fling(50, 0));
}

TEST_F(ListScrolling, FlingEndsAtLastItem) {
    Show(10);
    list_.Fling(0, 8000);
    EXPECT_LT(RunUntilIdle(), 6) << "the fling went on after it had reached the end";
    EXPECT_EQ(TakeEvents(), "settling, idle");
    // The items are 200 pixels long, and the list shows 100.
    EXPECT_EQ(ContentOffset(), 100);
    EXPECT_EQ(list_.GetScrollY(), 100);
    EXPECT_EQ(Overscroll(), 0);
}

TEST_F(ListScrolling, ConsumedFlingLeavesListDragging) {
    Show(50);
    const auto consumer = FlingListener("consumer", /*consumes=*/true);
    const auto first = FlingListener("first", /*consumes=*/false);
    const auto last = FlingListener("last", /*consumes=*/false);
    for (const auto& listener : {first, consumer, last}) {
        list_.AddOnFlingCallback(listener);
    }
    Grab();
    // 20 pixels in 20 ms give a speed of 1000.
    Advance(20ms);
    Drag(20);
    Release();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "dragging, first 0,1000, consumer 0,1000");
    EXPECT_EQ(ContentOffset(), 20);

    // Without the consumer, the last listener is called too, and the list flings.
    list_.RemoveOnFlingCallback(consumer);
    list_.Fling(70, 9000);
    EXPECT_EQ(TakeEvents(), "first 0,9000, last 0,9000, settling");
}

// Smooth scrolls. ---------------------------------------------------------------------------------

TEST_F(ListScrolling, SmoothScrollUsesDurationAndInterpolator) {
    Show(50);
    // Scrolls by 200 pixels in 100 ms, evenly.
    list_.SmoothScrollBy(0, 200, std::make_shared<LinearInterpolator>(), /*duration=*/100);
    Tick(25ms);
    EXPECT_EQ(ContentOffset(), 50);
    EXPECT_EQ(list_.GetState()->GetSurplusScrollVertical(), 150);
    Tick(75ms);
    EXPECT_EQ(ContentOffset(), 200);
    EXPECT_EQ(TakeEvents(), "settling, idle");
}

TEST_F(ListScrolling, SmoothScrollIsFastAtFirstByDefault) {
    Show(50);
    // A scroll by the length of the list takes 600 ms. Half of the time is enough for 97 of the 100
    // pixels.
    list_.SmoothScrollBy(0, 100);
    Tick(300ms);
    EXPECT_EQ(ContentOffset(), 97);
    Tick(300ms);
    EXPECT_EQ(ContentOffset(), 100);
    EXPECT_EQ(TakeEvents(), "settling, idle");
}

TEST_F(ListScrolling, SmoothScrollIgnoresDistanceAcrossList) {
    Show(50);
    list_.SmoothScrollBy(30, 0);
    EXPECT_EQ(TakeEvents(), "");

    list_.SmoothScrollBy(9, 200);
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), 200);
    EXPECT_EQ(list_.GetScrollX(), 0);
}

TEST_F(ListScrolling, DurationWithoutSpeedGrowsWithDistance) {
    list_.SetWidth(200);
    Show(1);
    // 300 ms, and 300 ms more for each width or height of the list; at most 2000 ms.
    const struct {
        int dx, dy, duration;
    } cases[] = {
        {0, 50, 300 + 300 / 2},    // half the height of 100
        {0, -300, 300 + 3 * 300},  // three times the height
        {0, 800, 2000},
        {100, 50, 300 + 300 / 2},  // the longer way counts: half the width of 200
        {INT_MIN, 0, 2000},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Flinger().ComputeScrollDuration(c.dx, c.dy, /*velocityX=*/0, /*velocityY=*/0),
                  c.duration)
            << c.dx << "," << c.dy;
    }
    EXPECT_EQ(UIListFlinger(nullptr).ComputeScrollDuration(600, 0, 0, 0), 0);
}

TEST_F(ListScrolling, DurationWithSpeedDependsLittleOnDistance) {
    Show(1);
    // Four times as long as about half the height of the list takes at this speed.
    const struct {
        int dx, dy, velocityX, velocityY, duration;
    } cases[] = {
        {0, 50, 0, -1000, 4 * 50},            // 50 pixels, at a pixel per millisecond
        {0, 100, 600, 800, 4 * 62},           // at most 62 pixels, at the same speed
        {70000, 70000, 60000, 80000, 4 * 1},  // 0.62 ms, rounded up
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Flinger().ComputeScrollDuration(c.dx, c.dy, c.velocityX, c.velocityY), c.duration)
            << c.dx << "," << c.dy;
    }
}

TEST_F(ListScrolling, SmoothScrollArrivesWithAndWithoutRebound) {
    Show(300);
    for (const bool rebound : {false, true}) {
        list_.SetReboundEffect(rebound);
        // A target below the list stops at the bottom edge, and one above it at the top edge.
        // There is no item 1000: the list stops at its end.
        for (const auto& [target, offset] :
             {std::pair{200, 201 * 20 - 100}, {1000, 300 * 20 - 100}, {150, 150 * 20}, {0, 0}}) {
            SCOPED_TRACE(testing::Message() << target << (rebound ? " with rebound" : ""));
            list_.SmoothScrollToPosition(target);
            RunUntilIdle();
            EXPECT_EQ(ContentOffset(), offset);
            EXPECT_EQ(Overscroll(), 0);
            EXPECT_EQ(TakeEvents(), "settling, idle");
            EXPECT_FALSE(manager_.IsSmoothScrolling());
        }
    }
}

TEST_F(ListScrolling, SmoothScrollFindsItemDespiteChanges) {
    const struct {
        const char* name;
        int from, target;
        std::function<void()> before;  // called before the smooth scroll starts
        std::function<void()> during;  // called after its first frame
        int64_t expectedId;
    } cases[] = {
        {"item from below moves to target", 0, 0, [&] { provider_.Move(3, 0); }, {}, 3},
        {"item from above moves to target", 20, 24, [&] { provider_.Move(2, 24); }, {}, 2},
        {"list has shrunk", 299, 299, [&] { list_.SetHeight(50); }, {}, 299},
        {"list shrinks", 0, 299, {}, [&] { list_.SetHeight(50); }, 299},
        {"list shrinks just before the end",
         270,
         290,
         {},
         [&] {
             // Waits until item 290 is at most 4 pixels from the bottom edge.
             while (FindOwner(290) == nullptr || View(290).GetBottom() > 104) {
                 Tick();
             }
             list_.SetHeight(90);
         },
         290},
        {"target has grown", 299, 299, [&] { Grow(299); }, {}, 299},
        {"target grows", 290, 299, {}, [&] { Grow(299); }, 299},
        {"items inserted at start", 0, 150, {}, [&] { provider_.Insert(0, 50); }, 150},
        {"items inserted on the way", 145, 150, {}, [&] { provider_.Insert(149, 50); }, 150},
        {"items removed at start", 299, 150, {}, [&] { provider_.Remove(0, 50); }, 150},
        {"target moves", 0, 150, {}, [&] { provider_.Move(150, 250); }, 150},
        {"target removed with neighbours", 0, 150, {}, [&] { provider_.Remove(140, 20); }, 160},
        {"target moves to a place that the list has passed", 270, 290,
         [&] { list_.SetItemAnimation(&Make<UIDefaultItemAnimation>()); },
         [&] {
             RunFrames(5);
             provider_.Move(290, 280);
         },
         290},
    };
    Show(0);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        list_.SetHeight(100);
        provider_.Fill(300);
        provider_.NotifyDataChanged();
        list_.ScrollToPosition(c.from);
        RunUntilIdle();
        CallIfSet(c.before);
        list_.SmoothScrollToPosition(c.target);
        if (c.during) {
            Tick();
            c.during();
        }
        RunUntilIdle();
        const ItemOwner* owner = FindOwner(c.expectedId);
        EXPECT_TRUE(owner != nullptr && owner->view->GetTop() >= 0 &&
                    owner->view->GetBottom() <= list_.GetHeight())
            << ShownItems();
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
        list_.SetItemAnimation(nullptr);
    }
}

TEST_F(ListScrolling, SmoothScrollEndsAtItemThatKeepsResizing) {
    Show(300);
    for (const int from : {270, 299}) {
        list_.ScrollToPosition(from);
        RunUntilIdle();
        list_.SmoothScrollToPosition(299);
        // The target gets another height in each frame.
        for (int frame = 0; frame < 60; ++frame) {
            if (const ItemOwner* owner = FindOwner(299)) {
                owner->view->SetHeight(frame % 2 == 0 ? 24 : 20);
            }
            Tick();
        }
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
    }
}

TEST_F(ListScrolling, ImmediateScrollReplacesEndingSmoothScroll) {
    Show(300);
    const std::function<void()> scrolls[] = {[&] { list_.ScrollBy(0, -1000); },
                                             [&] { manager_.ScrollToPositionWithOffset(100, 5); }};
    for (const auto& scroll : scrolls) {
        list_.ScrollToPosition(120);
        RunUntilIdle();
        list_.SmoothScrollToPosition(150);
        // The smooth scroller stops when it has found the item and started the last scroll to it.
        while (FindOwner(150) == nullptr || manager_.IsSmoothScrolling()) {
            ASSERT_TRUE(Tick());
        }
        scroll();
        RunUntilIdle();
        // The smooth scroll alone would end with item 146 at the top.
        EXPECT_LT(OwnersIn(list_)[0]->GetPosition(), 110) << ShownItems();
    }
}

TEST_F(ListScrolling, JumpNearFarItemShortensSmoothScroll) {
    Show(5000);
    list_.ScrollToPosition(4980);
    list_.SmoothScrollToPosition(4999);
    EXPECT_LT(RunUntilIdle(), 20) << "frames, too many for the way from item 4980";
    EXPECT_EQ(View(4999).GetBottom(), 100);
}

TEST_F(ListScrolling, SmoothScrollStopsForFinger) {
    Show(300);
    list_.SmoothScrollToPosition(250);
    Tick();
    Tick();
    Grab();
    EXPECT_FALSE(manager_.IsSmoothScrolling());
    Release();
    EXPECT_EQ(TakeEvents(), "settling, dragging, idle");
}

TEST_F(ListScrolling, SmoothScrollStopsWhenAllItemsAreRemoved) {
    Show(300);
    list_.SmoothScrollToPosition(250);
    Tick();
    provider_.Remove(0, 300);
    RunUntilIdle();
    EXPECT_FALSE(manager_.IsSmoothScrolling());
    EXPECT_EQ(TakeEvents(), "settling, idle");
}

TEST_F(ListScrolling, TapStopsSmoothScrollBeforeItsFirstFrame) {
    Show(300);
    list_.SmoothScrollToPosition(250);
    list_.HandleScrollDown({});
    list_.HandleScrollCancel({});
    list_.SmoothScrollBy(0, 7);
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), 7);
}

TEST_F(ListScrolling, ListenersMayStartAnotherScroll) {
    Show(300);
    bool turned = false;
    list_.SetOnScrollChangeCallback([&](UIComponent*, int, int y, int, int) {
        if (y > 500 && !std::exchange(turned, true)) {
            list_.SmoothScrollToPosition(3);
        }
    });
    bool added = false;
    list_.SetOnScrollStateCallback([&](UIComponent*, ScrollState state) {
        if (state == ScrollState::IDLE && !std::exchange(added, true)) {
            list_.SmoothScrollBy(0, 7);
        }
    });
    list_.SmoothScrollToPosition(250);
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), 3 * 20 + 7);  // item 3 at the top, and then 7 pixels further
    EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
}

TEST_F(ListScrolling, ListenerMayReleaseSettlingList) {
    provider_.Fill(10);
    for (const std::string releaseAt : {"settling", "scroll", "bounce", "idle"}) {
        UIListLinearLayoutManager manager;
        auto list = MakeHostOwned<UIListComponent>();
        Place(root_, *list, {100, 0, 100, 100});
        list->SetListCachedPool(&pool_);
        list->SetListLayoutManager(&manager);
        list->SetProvider(&provider_);
        list->SetReboundEffect(true);
        Draw();
        const auto releaseIfAt = [&](const char* event) {
            if (releaseAt == event) {
                list.reset();
            }
        };
        list->SetOnScrollStateCallback([&](UIComponent*, ScrollState state) {
            releaseIfAt(state == ScrollState::IDLE ? "idle" : "settling");
        });
        list->SetOnScrollChangeCallback([&](const auto&...) { releaseIfAt("scroll"); });
        const auto bounce = std::make_shared<OnBounceBackStartCallbacks>();
        bounce->onStart = [&](const auto&...) { releaseIfAt("bounce"); };
        list->AddOnBounceBackStartCallback(bounce);
        // The fling passes the end of the list, so that the list also springs back.
        list->Fling(0, 3000);
        RunUntilIdle();
        EXPECT_EQ(list, nullptr) << releaseAt;
        EXPECT_EQ(manager.GetListComponent(), nullptr);
    }
}

// Rebound. ----------------------------------------------------------------------------------------

class ListRebound : public ListScrolling {
protected:
    ListRebound() {
        const auto recorder = [this](std::string what) {
            return [this, what](UIComponent*, int x, int y) {
                bounces_.Note(what + " " + std::to_string(x) + "," + std::to_string(y));
            };
        };
        listener_->onStart = recorder("start");
        listener_->onChange = recorder("change");
        listener_->onEnd = recorder("end");
        list_.AddOnBounceBackStartCallback(listener_);
        list_.SetReboundEffect(true);
    }

    void ExpectRestAt(const testing::Matcher<int>& offset) {
        RunUntilIdle();
        EXPECT_THAT(ContentOffset(), offset);
        EXPECT_EQ(Overscroll(), 0);
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
    }

    Notes bounces_;
    const std::shared_ptr<OnBounceBackStartCallbacks> listener_ =
        std::make_shared<OnBounceBackStartCallbacks>();
};

TEST_F(ListRebound, DragStopsAtEdgeWithoutRebound) {
    list_.SetReboundEffect(false);
    Show(10);
    Grab();
    Drag(-30);
    EXPECT_EQ(ShownItems(), AT_START);
    EXPECT_EQ(bounces_.TakeEvents(), "");
}

TEST_F(ListRebound, OverscrollIsDampedReportedAndUndone) {
    Show(10);
    Grab();
    Drag(-10);
    Drag(-20);
    // The list is already pulled by 10 percent, so the items follow only three quarters of the
    // second step.
    EXPECT_EQ(ContentOffset(), -10 - 15);
    EXPECT_EQ(bounces_.TakeEvents(), "start 0,-10, change 0,-25");
    for (int i = 0; i < 30; ++i) {
        Drag(-50);
    }
    EXPECT_EQ(ContentOffset(), -80);  // the items always cover 20 percent of the list
    Release();
    ExpectRestAt(0);
    EXPECT_EQ(TakeEvents(), "dragging, settling, idle");
    EXPECT_THAT(bounces_.TakeEvents(), testing::MatchesRegex("(change 0,-[0-9]+, )+end 0,0"));
    EXPECT_EQ(list_.GetScrollY(), 0);
}

TEST_F(ListRebound, HorizontalListSpringsBackFromItsEnd) {
    MakeHorizontal();
    Show(10);
    Grab();
    Drag(130);  // the end is at 100
    EXPECT_EQ(bounces_.TakeEvents(), "start 30,0");
    EXPECT_EQ(ContentOffset(), 130);
    Release();
    ExpectRestAt(100);
    EXPECT_EQ(bounces_.TakeEvents("end"), "end 0,0");
}

TEST_F(ListRebound, RemovedListenersAreNotCalled) {
    Show(10);
    BeginToSettle();
    list_.RemoveOnBounceBackStartCallback(listener_);
    list_.ScrollBy(0, -5);
    list_.AddOnBounceBackStartCallback(listener_);
    list_.ClearOnBounceBackStartCallback();
    list_.ScrollBy(0, -5);
    EXPECT_EQ(Overscroll(), -10);
    list_.ScrollBy(0, 10);
    EXPECT_EQ(bounces_.TakeEvents(), "");
}

TEST_F(ListRebound, OverscrollEqualsDistanceOfItemsBeyondEdge) {
    for (const int count : {3, 5, 6, 30}) {
        provider_.Fill(count);
        provider_.NotifyDataChanged();
        Show();
        BeginToSettle();
        const int maxOffset = std::max(0, count * 20 - 100);
        int position = 0;
        // Steps that end within the list, and beyond both of its ends.
        for (const int step : {-30, 10, 70, -20, -60, 400, 400, -15, -800, 35, 1}) {
            SCOPED_TRACE(testing::Message() << count << " items, " << position << " + " << step);
            list_.ScrollBy(0, step);
            position += step;
            EXPECT_EQ(ContentOffset(), position);
            ASSERT_EQ(Overscroll(), position - std::clamp(position, 0, maxOffset));
        }
        list_.ScrollBy(0, -position);  // back to the start, for the next number of items
    }
}

class ListReboundInLayout
    : public ListRebound,
      public testing::WithParamInterface<std::tuple<LayoutAxis, bool, bool, int, int>> {
protected:
    /// Pulls the list, lays it out meanwhile, and releases it. Returns where item 1 comes to rest.
    std::string PullAndRelease(int offset) {
        Grab();
        Drag(offset);
        LayOut();
        Drag(-offset / 4);
        Release();
        RunUntilIdle();
        return PlaceOfItem1();
    }
    void LayOut() {
        list_.RequestLayout();
        Draw();
    }
    std::string PlaceOfItem1() { return Describe({&Owner(1)}, provider_.axis); }
};
INSTANTIATE_TEST_SUITE_P(, ListReboundInLayout,
                         testing::Combine(testing::Values(Y_AXIS, X_AXIS),
                                          /*reversed=*/testing::Bool(),
                                          /*loadsFromEnd=*/testing::Bool(),
                                          testing::Values(LAYOUT_DIRECTION_LTR,
                                                          LAYOUT_DIRECTION_RTL),
                                          // Enough items to fill the list, or too few.
                                          /*itemCount=*/testing::Values(5, 2)));

TEST_P(ListReboundInLayout, PullReturnsToSamePlace) {
    const auto& [axis, reversed, loadsFromEnd, direction, itemCount] = GetParam();
    list_.SetPadding(3, 5, 7, 9);
    Show(5);
    PullAndRelease(60);  // in the default layout, which the list leaves now
    if (axis == X_AXIS) {
        MakeHorizontal();
    }
    manager_.SetReverseLayoutChild(reversed);
    manager_.SetLoadFromEnd(loadsFromEnd);
    list_.SetLayoutDirection(direction);
    provider_.Fill(itemCount);
    provider_.NotifyDataChanged();
    Show();
    for (const int offset : {-60, 60}) {
        const std::string placeAtEdge = PullAndRelease(offset);
        EXPECT_EQ(PullAndRelease(offset), placeAtEdge);
        EXPECT_EQ(Overscroll(), 0);
        LayOut();
        EXPECT_EQ(PlaceOfItem1(), placeAtEdge);
    }
}

TEST_F(ListRebound, FlingsReturnToEdge) {
    Show(10);
    for (int speed = 60; speed < 8000; speed += speed / 8) {
        SCOPED_TRACE(speed);
        list_.ScrollBy(0, 10);
        Advance(1s);  // flings in quick succession would become faster
        list_.Fling(0, -speed);
        const int maxOffset = speed < 300 ? 10 : 0;  // a slow fling may not reach the edge
        ExpectRestAt(testing::AllOf(testing::Ge(0), testing::Le(maxOffset)));
        list_.ScrollBy(0, -ContentOffset());
    }
}

TEST_F(ListRebound, SmoothScrollsReturnToEdge) {
    Show(10);
    for (const int duration : {1, 20, 400}) {
        SCOPED_TRACE(duration);
        bounces_.TakeEvents();
        list_.SmoothScrollBy(0, -40, /*interpolator=*/nullptr, duration);
        ExpectRestAt(0);
        EXPECT_EQ(bounces_.TakeEvents("end"), "end 0,0");
    }
}

TEST_F(ListRebound, ReleasedPullGoesStraightBackAndGainsSpeed) {
    list_.SetHeight(1000);
    for (const int speed : {0, 20}) {  // of the finger at the end, in pixels per frame
        SCOPED_TRACE(speed);
        Show(100);
        Grab();
        Drag(-300);
        for (int frame = 0; frame < 10; ++frame) {
            Tick();
            Drag(-speed);
        }
        Release();
        const auto step = [&] {
            const int before = Overscroll();
            Tick();
            return Overscroll() - before;
        };
        for (int frame = 0, previous = 0; frame < 4; ++frame) {
            const int next = step();
            EXPECT_GT(next, previous) << frame;
            previous = next;
        }
        ExpectRestAt(0);
    }
}

TEST_F(ListRebound, SpringBackIgnoresVelocityOfEarlierFling) {
    Show(10);
    list_.Fling(0, -8000);
    Grab();
    Drag(-30);
    Release();

    // The list never moves further out.
    for (int previous = Overscroll(); Tick(); previous = Overscroll()) {
        ASSERT_GE(Overscroll(), previous);
    }
    ExpectRestAt(0);
}

TEST_F(ListRebound, InterruptedSpringBackEndsWithinList) {
    UIListLinearLayoutManager otherManager;
    const std::pair<const char*, std::function<void()>> INTERRUPTIONS[] = {
        {"smooth scroll to the start", [&] { list_.SmoothScrollToPosition(0); }},
        {"smooth scroll to the end", [&] { list_.SmoothScrollToPosition(9); }},
        {"stop", [&] { list_.StopScroll(); }},
        {"consumed touch", [&] { list_.GetScrolling().CancelScroll(); }},
        {"suppressed layout",
         [&] {
             list_.SetSuppressLayout(true);
             EXPECT_EQ(Overscroll(), 0);
             list_.SetSuppressLayout(false);
         }},
        {"another layout manager", [&] { list_.SetListLayoutManager(&otherManager); }},
        {"return of the first layout manager", [&] { list_.SetListLayoutManager(&manager_); }},
        {"removed items", [&] { provider_.Remove(0, 3); }},
        {"only two items left", [&] { provider_.Remove(1, 8); }},
        {"inserted items", [&] { provider_.Insert(0, 3), provider_.Insert(10, 3); }},
        {"new data", [&] { provider_.Fill(8), provider_.NotifyDataChanged(); }},
        {"smaller list", [&] { list_.SetHeight(70); }},
        {"larger list", [&] { list_.SetHeight(130); }},
        {"no rebound", [&] { list_.SetReboundEffect(false); }},
        {"removal and return of the list",
         [&] {
             root_.RemoveComponent(&list_);
             root_.AddComponent(&list_);
         }},
    };
    for (const auto& [name, interrupt] : INTERRUPTIONS) {
        for (const int offset : {-60, 160}) {  // beyond the start, and beyond the end at 100
            SCOPED_TRACE(testing::Message() << name << " after " << offset);
            list_.SetHeight(100);
            list_.SetReboundEffect(true);
            Show(10);
            list_.ScrollToPosition(0);
            RunUntilIdle();
            Grab();
            Drag(offset);
            Release();
            Tick();
            Tick();
            ASSERT_NE(Overscroll(), 0);
            interrupt();
            RunUntilIdle();
            EXPECT_EQ(Overscroll(), 0);
            EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
            // The items fill the list. If they are too few for that, they begin at its start.
            const std::vector<ItemOwner*> shown = OwnersIn(list_);
            EXPECT_LE(shown.front()->view->GetTop(), 0) << ShownItems();
            EXPECT_TRUE(shown.back()->view->GetBottom() >= list_.GetHeight() ||
                        (shown.front()->view->GetTop() == 0 &&
                         std::ssize(shown) == provider_.GetItemCount()))
                << ShownItems();
        }
    }
}

TEST_F(ListRebound, StopDuringBindLeavesNoGap) {
    Show(10);
    Grab();
    Drag(-60);
    Release();
    Tick();
    provider_.onBind = [this](ItemOwner&, int) { list_.StopScroll(); };
    provider_.Change(1);
    RunUntilIdle();
    EXPECT_EQ(ShownItems(), "0@0 1'@20 2@40 3@60 4@80");
}

TEST_F(ListRebound, ScrollByDoesNotOverscrollIdleList) {
    Show(10);
    list_.ScrollBy(0, -30);
    EXPECT_EQ(ShownItems(), AT_START);
    EXPECT_EQ(list_.GetScrollY(), 0);
    EXPECT_EQ(bounces_.TakeEvents(), "");
}

TEST_F(ListRebound, ItemsInsertedDuringPullFillGap) {
    Show(10);
    Grab();
    Drag(130);  // the end is at 100
    provider_.Insert(10, 10);
    Draw();
    Drag(20);
    const int offset = ContentOffset();
    EXPECT_GT(offset, 130);
    list_.HandleScrollCancel({});
    ExpectRestAt(offset);
    EXPECT_EQ(bounces_.TakeEvents(), "start 0,30, end 0,0");
}

TEST_F(ListRebound, JumpEndsOverscroll) {
    Show(50);
    const std::pair<std::function<void()>, int> JUMPS[] = {
        {[&] { list_.ScrollToPosition(20); }, 21 * 20 - 100},  // item 20 is at the bottom edge
        {[&] { manager_.ScrollToPositionWithOffset(20, 5); }, 20 * 20 - 5},
    };
    for (const auto& [jump, offset] : JUMPS) {
        Grab();
        Drag(-30);
        Release();
        jump();
        ExpectRestAt(offset);
        EXPECT_EQ(bounces_.TakeEvents(), "start 0,-30, end 0,0");
        list_.ScrollBy(0, -offset);
    }
}

TEST_F(ListRebound, JumpInStateListenerEndsOverscroll) {
    Show(50);
    list_.SetOnScrollStateCallback([&](UIComponent*, ScrollState state) {
        if (state == ScrollState::SETTLING) {
            manager_.ScrollToPositionWithOffset(20, 5);
        }
    });
    Grab();
    Drag(-30);
    Release();
    ExpectRestAt(20 * 20 - 5);
}

TEST_F(ListRebound, SpringBackWithoutReboundEndsAtEdge) {
    Show(50);
    Grab();
    Drag(-30);
    Release();
    Tick();
    list_.SetReboundEffect(false);
    list_.RequestLayout();
    ExpectRestAt(0);
}

TEST_F(ListRebound, PullSurvivesLayoutAndSpringsBack) {
    Show(10);
    Grab();
    Drag(-30);
    provider_.Change(1);
    Draw();
    EXPECT_EQ(ContentOffset(), -30);
    list_.HandleScrollCancel({});
    ExpectRestAt(0);
    EXPECT_EQ(bounces_.TakeEvents("end"), "end 0,0");
}

TEST_F(ListRebound, TouchReducesOverscrollToLimit) {
    Show(10);
    BeginToSettle();
    list_.ScrollBy(0, 190);  // 90 pixels beyond the end
    list_.HandleScrollDown({});
    EXPECT_EQ(Overscroll(), 80);  // the items always cover 20 percent of the list

    // A touch that stops the way back applies the new limit.
    list_.SetOverscrollParams({/*percent=*/40, /*rate=*/0.6f, /*remainVisible=*/50});
    list_.SmoothScrollBy(0, -80);
    list_.HandleScrollDown({});
    EXPECT_EQ(Overscroll(), 50);
    EXPECT_EQ(ContentOffset(), 150);
}

TEST_F(ListRebound, NegativeExtraSpaceIsLoggedAndIgnored) {
    Flinger().SetOverScrollExtraSpace({3, 0});
    const std::string log = CaptureLog([&] { Flinger().SetOverScrollExtraSpace({-5, 40}); });
    EXPECT_THAT(log, HasSubstr("SetOverScrollExtraSpace should not be minus value:-5, 40"));
    EXPECT_EQ(Flinger().GetOverScrollExtraSpace(), Point(3, 40));
}

TEST_F(ListRebound, ExtraSpaceMayStayOverscrolled) {
    Show(10);
    // The list does not spring back from an overscroll of up to 40 pixels.
    Flinger().SetOverScrollExtraSpace({0, 40});
    Grab();
    Drag(-30);
    Release();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "dragging, idle");
    EXPECT_EQ(ContentOffset(), -30);
    list_.HandleScrollCancel({});  // as after a tap
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), -30);
}

TEST_F(ListRebound, PullBeyondExtraSpaceSpringsBackToItsEnd) {
    Show(10);
    Flinger().SetOverScrollExtraSpace({0, 40});
    Grab();
    Drag(-60);
    Release();
    RunUntilIdle();
    EXPECT_EQ(ContentOffset(), -40);
}

TEST(FlingScroller, FollowsDragLessAndLessUpToLimit) {
    // At an overscroll of 10 percent, the items follow by three quarters of the drag, and further
    // out by less. The limit is 80 percent of the size, rounded up. Beyond it, any drag moves the
    // items back to it.
    const struct {
        int size, drag, overscroll, expected;
    } cases[] = {
        // A drag further out, at either end of the list.
        {1000, -100, -100, -75},
        {1000, 100, 100, 75},
        // Beyond 40 percent, the items resist more.
        {1000, -100, -500, -15},
        // To the limit of 800, and back from there.
        {1000, -100, -795, -5},
        {1000, 100, -800, 15},
        // From beyond the limit.
        {1000, -1, -900, 100},
        {1000, -1, 900, -100},
        // 80 percent of 54 is 43.2, so the limit is 44.
        {54, 100, -44, 15},
        // Without a drag, and in a list without size.
        {1000, 0, -900, 0},
        {0, 100, -100, 0},
    };
    FlingScroller scroller(nullptr);
    for (const auto& c : cases) {
        EXPECT_EQ(scroller.GetFollowHandValue(c.size, c.drag, -c.overscroll, /*params=*/{}),
                  c.expected)
            << c.drag << " at " << c.overscroll << " of " << c.size;
    }
}

}  // namespace
}  // namespace KIVO::QOR
