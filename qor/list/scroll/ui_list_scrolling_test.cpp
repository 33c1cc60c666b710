#include <climits>
#include <memory>
#include <string>
#include <tuple>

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

constexpr const char* AT_START = "0@0 1@20 2@40 3@60 4@80";

class ListScrolling : public ListFixture {
protected:
    ListScrolling() {
        list_.SetOnScrollStateCallback([](UIComponent*, ScrollState state) {
            static constexpr const char* NAMES[] = {"idle", "dragging", "settling"};
            Note(NAMES[static_cast<int>(state)]);
        });
    }

    /// How far the first item lies before the list's start.
    int Offset() const {
        const ItemOwner& first = *OwnersIn(list_).at(0);
        return first.GetPosition() * provider_.itemSize -
               provider_.axis.Of(first.view->GetLeft(), first.view->GetTop());
    }
    int Over() const { return provider_.axis.Of(list_.GetOverscroll()); }
    UIListFlinger& Flinger() const { return *list_.GetListFlinger(); }

    /// A finger that the recognizer has accepted. It moves the items towards the end for a positive
    /// step, and is too slow for a fling unless the test moves the clock.
    void Grab() {
        finger_ = {500, 500};
        DragInfo info;
        info.startPoint = {499.6, 500.4};
        list_.HandleScrollDown({});
        list_.HandleScrollStart(info);
    }
    void Drag(int step) {
        finger_ -= provider_.axis.Join(step, 0);
        list_.HandleScrollUpdate(DragUpdate(finger_));
    }
    void Release() { list_.HandleScrollEnd(DragUpdate(finger_)); }
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            Tick();
        }
    }
    void Grow(int position) {
        provider_.items[position].size = 60;
        provider_.Change(position);
    }

    static std::shared_ptr<OnFlingCallbacks> FlingListener(std::string name, bool takes) {
        auto listener = std::make_shared<OnFlingCallbacks>();
        listener->onFling = [name, takes](int x, int y) {
            Note(name + " " + std::to_string(x) + "," + std::to_string(y));
            return takes;
        };
        return listener;
    }

    Point finger_;
};

TEST_F(ListScrolling, WhoHearsOfAJumpMayChangeRowsAndOtherViews) {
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

TEST_F(ListScrolling, ItsListenersHearWheneverOtherItemsComeIntoView) {
    Show(50);
    list_.SetOnScrollChangeCallback([](UIComponent*, int, int y, int, int oldY) {
        Note(std::to_string(oldY).append(">").append(std::to_string(y)));
    });
    const std::tuple<const char*, std::function<void()>, const char*> changes[] = {
        {"a scroll", [&] { list_.ScrollBy(0, 30); }, "0>30"},
        {"a jump", [&] { list_.ScrollToPosition(45); }, "30>30"},
        {"fewer rows", [&] { provider_.Remove(10, 40); }, "30>30"},
        {"a change", [&] { provider_.Change(7); }, ""},
        {"away", [&] { root_.RemoveComponent(&list_); }, ""},
        {"back", [&] { root_.AddComponent(&list_); }, ""},
    };
    for (const auto& [what, change, heard] : changes) {
        SCOPED_TRACE(what);
        change();
        RunUntilIdle();
        EXPECT_EQ(TakeEvents(), heard);
    }
}

TEST_F(ListScrolling, ATouchThatIsTakenAwayThrowsNothing) {
    Show(100);
    const std::function<void()> ends[] = {[&] { touch_.Cancel(); },
                                          [&] { list_.SetEnabled(false), touch_.Up(); }};
    for (const auto& end : ends) {
        list_.SetEnabled(true);
        touch_.Down({50, 90});
        for (float y = 80; y >= 40; y -= 10) {
            Advance(10ms);
            touch_.Move({50, y});
        }
        TakeEvents();
        end();
        EXPECT_EQ(TakeEvents(), "idle");
    }
}

// Scrolling at once. ------------------------------------------------------------------------------

TEST_F(ListScrolling, TheScrollPositionMovesOnceByWhatWasConsumed) {
    Show(10);
    list_.SetOnScrollChangeCallback([](UIComponent*, int x, int y, int, int oldY) {
        Note(std::to_string(oldY) + ">" + std::to_string(y) + " " + std::to_string(x));
    });
    list_.ScrollBy(7, 30);
    EXPECT_EQ(ShownItems(), "1@-10 2@10 3@30 4@50 5@70 6@90");
    list_.ScrollBy(0, 500);
    list_.ScrollBy(0, 1);
    list_.SmoothScrollBy(0, -10, nullptr, 0);
    EXPECT_EQ(TakeEvents(), "0>30 0, 30>100 0, 100>90 0");
    Grab();
    Drag(-15);
    EXPECT_EQ(TakeEvents(), "dragging, 90>75 0");
    EXPECT_EQ(Offset(), 75);
}

TEST_F(ListScrolling, AScrollShowsInTheNextFrame) {
    provider_.onBind = [this](ItemOwner& owner, int position) {
        Paint(*owner.view, position == 5 ? SK_ColorRED : SK_ColorBLUE);
    };
    Show(10);
    RunUntilIdle();
    list_.ScrollBy(0, 30);
    EXPECT_TRUE(IsFrameRequested());
    Draw();
    EXPECT_EQ(host.At(50, 69), SK_ColorBLUE);
    EXPECT_EQ(host.At(50, 70), SK_ColorRED);
    EXPECT_EQ(host.At(50, 105), SK_ColorWHITE);
}

TEST_F(ListScrolling, AScrollAppliesPendingUpdatesFirst) {
    Show(10);
    provider_.Remove(0, 2);
    list_.ScrollBy(0, 10);
    EXPECT_EQ(ShownItems(), "2@-10 3@10 4@30 5@50 6@70 7@90");
}

TEST_F(ListScrolling, AScrollInTheFrameOfAJumpGoesOnFromThere) {
    Show(50);
    list_.ScrollToPosition(30);
    list_.ScrollBy(0, 5);
    Draw();
    EXPECT_EQ(ShownItems(), "26@-5 27@15 28@35 29@55 30@75 31@95");
}

TEST_F(ListScrolling, AJumpEndsAFlingAndLeavesTheScrollPosition) {
    Show(100);
    list_.Fling(0, 2000);
    list_.ScrollToPosition(50);
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "settling, idle");
    EXPECT_EQ(View(50).GetTop(), 80);
    EXPECT_EQ(list_.GetScrollY(), 0);
}

TEST_F(ListScrolling, NothingScrollsWhileLayoutIsSuppressedOrWithoutAManager) {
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

TEST_F(ListScrolling, ExtremeDistancesSaturate) {
    Show(10);
    list_.ScrollTo(0, INT_MAX - 5);
    list_.ScrollBy(INT_MAX, INT_MAX);
    EXPECT_EQ(list_.GetScrollY(), INT_MAX);
    EXPECT_EQ(Offset(), 100);
    list_.ScrollTo(0, 100);
    list_.SmoothScrollBy(INT_MIN, INT_MIN);
    RunUntilIdle();
    EXPECT_EQ(Offset(), 0);
    EXPECT_TRUE(list_.Fling(INT_MIN, INT_MIN));
    RunUntilIdle();

    list_.SetReboundEffect(true);
    list_.GetScrolling().SetState(ScrollState::SETTLING);
    list_.ScrollBy(0, INT_MIN);
    list_.ScrollBy(0, INT_MIN);
    EXPECT_EQ(Over(), INT_MIN);
    Grab();
    list_.HandleScrollUpdate(DragUpdate({INT_MIN, INT_MIN}));
    list_.HandleScrollCancel({});
    RunUntilIdle();
    EXPECT_EQ(Over(), 0);
}

TEST_F(ListScrolling, AReplacedItemFollowsItsSuccessor) {
    list_.SetItemAnimation(&animation_);
    Show(10);
    provider_.Change(2);
    Draw();
    list_.ScrollBy(0, 15);
    EXPECT_EQ(HiddenItems(), "2@25");
}

// Drags. ------------------------------------------------------------------------------------------

TEST_F(ListScrolling, AFingerDragsAndFlingsThroughTheThreeStates) {
    Show(500);
    touch_.Down({50, 95});
    for (int y = 80; y >= 5; y -= 15) {
        Tick();
        touch_.Move(TouchPlayer::Point(50, y));
    }
    const int dragged = Offset();
    EXPECT_GT(dragged, 40);
    EXPECT_EQ(TakeEvents(), "dragging");
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "settling");
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "idle");
    EXPECT_GT(Offset(), dragged + 200);
    EXPECT_EQ(list_.GetScrollY(), Offset());
    ExpectRightData();
}

TEST_F(ListScrolling, ATapCatchesAFling) {
    Show(500);
    list_.Fling(0, 3000);
    Tick();
    touch_.Down({50, 50});
    const int caught = Offset();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "settling, dragging");
    touch_.Up();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "idle");
    EXPECT_GT(caught, 0);
    EXPECT_EQ(Offset(), caught);
}

TEST_F(ListScrolling, OnlyAMoveAlongTheAxisBeginsADrag) {
    MakeHorizontal();
    Show(50);
    Grab();
    list_.HandleScrollUpdate(DragUpdate({500, 470}));
    EXPECT_EQ(TakeEvents(), "");
    Drag(30);
    Release();
    EXPECT_EQ(TakeEvents(), "dragging, idle");
    EXPECT_EQ(Offset(), 30);
}

TEST_F(ListScrolling, TheFirstListenerThatAnswersTrueTakesADragButACancelReachesAll) {
    Show(50);
    const auto listener = [](const std::string& name) {
        OnItemDragCallbacks callbacks;
        callbacks.id = name[0];
        callbacks.onDown = EventRecorder(name + " down", false);
        callbacks.onStart = EventRecorder(name + " start");
        callbacks.onUpdate = EventRecorder(name + " update");
        callbacks.onEnd = EventRecorder(name + " end");
        callbacks.onCancel = EventRecorder(name + " cancel");
        return callbacks;
    };
    const OnItemDragCallbacks a = listener("a");
    const OnItemDragCallbacks b = listener("b");
    list_.AddOnItemDragCallbacks(&a);
    list_.AddOnItemDragCallbacks(nullptr);
    list_.AddOnItemDragCallbacks(&b);
    const auto allPhases = [this] {
        Grab();
        Drag(30);
        Release();
        list_.HandleScrollCancel({});
        return TakeEvents();
    };
    EXPECT_EQ(allPhases(), "a down, b down, a start, a update, a end, a cancel, b cancel");
    EXPECT_EQ(Offset(), 0);
    list_.RemoveOnItemDragCallbacks(&a);
    list_.RemoveOnItemDragCallbacks(&b);
    EXPECT_EQ(allPhases(), "dragging, idle");
    EXPECT_EQ(Offset(), 30);
}

TEST_F(ListScrolling, DragsAndFlingsFetchTheNextItemAhead) {
    Show(500);
    const auto& registry = list_.GetPrefetchRegistry();
    Grab();
    Drag(15);
    Tick();
    EXPECT_TRUE(registry->LastPrefetchIncludedPosition(6));
    list_.Fling(0, 500);
    for (int i = 0; i < 10; ++i) {
        Tick();
    }
    ASSERT_EQ(registry->GetPositions().size(), 1u);
    EXPECT_GT(registry->GetPositions()[0].position, 7);
}

// Flings. -----------------------------------------------------------------------------------------

TEST_F(ListScrolling, AFlingNeedsItsLeastSpeedAlongTheAxisAndIsHeldToTheGreatest) {
    MakeHorizontal();
    Show(50);
    EXPECT_FALSE(list_.Fling(49, 0));
    EXPECT_FALSE(list_.Fling(0, 1000));
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_TRUE(list_.Fling(-9000, 1000));
    EXPECT_EQ(Flinger().GetScrollHelper()->AxisX().GetInitialVelocity(), -8000);
    EXPECT_EQ(Flinger().GetScrollHelper()->AxisY().GetInitialVelocity(), 0);
    list_.StopScroll();
    EXPECT_TRUE(list_.Fling(50, 0));
}

TEST_F(ListScrolling, AFlingEndsAtTheLastItem) {
    Show(10);
    list_.Fling(0, 8000);
    EXPECT_LT(RunUntilIdle(), 6);
    EXPECT_EQ(TakeEvents(), "settling, idle");
    EXPECT_EQ(Offset(), 100);
    EXPECT_EQ(list_.GetScrollY(), 100);
    EXPECT_EQ(Over(), 0);
}

TEST_F(ListScrolling, AFlingThatAListenerTakesLeavesTheListDragging) {
    Show(50);
    const auto taker = FlingListener("taker", true);
    const auto first = FlingListener("first", false);
    const auto last = FlingListener("last", false);
    for (const auto& listener : {first, taker, last}) {
        list_.AddOnFlingCallback(listener);
    }
    Grab();
    Advance(20ms);
    Drag(20);
    Release();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "dragging, first 0,1000, taker 0,1000");
    EXPECT_EQ(Offset(), 20);
    list_.RemoveOnFlingCallback(taker);
    list_.Fling(70, 9000);
    EXPECT_EQ(TakeEvents(), "first 0,9000, last 0,9000, settling");
}

// Smooth scrolls. ---------------------------------------------------------------------------------

TEST_F(ListScrolling, ASmoothScrollTakesItsTimeAndItsCurve) {
    Show(50);
    list_.SmoothScrollBy(9, 200, std::make_shared<LinearInterpolator>(), 100);
    Tick(25ms);
    EXPECT_EQ(Offset(), 50);
    EXPECT_EQ(list_.GetState()->GetSurplusScrollVertical(), 150);
    Tick(75ms);
    EXPECT_EQ(Offset(), 200);
    EXPECT_EQ(TakeEvents(), "settling, idle");

    list_.SmoothScrollBy(0, -100);  // one page: 600 ms on the list's own curve
    Tick(300ms);
    EXPECT_EQ(Offset(), 103);
    Tick(300ms);
    EXPECT_EQ(Offset(), 100);
    EXPECT_EQ(TakeEvents(), "settling, idle");
    list_.SmoothScrollBy(30, 0);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ListScrolling, TheDurationFollowsFromDistanceOrSpeed) {
    list_.SetWidth(200);
    Show(1);
    const struct {
        int dx, dy, velocityX, velocityY, duration;
    } cases[] = {
        {0, 50, 0, 0, 450},       {0, -300, 0, 0, 1200},           {0, 800, 0, 0, 2000},
        {100, 50, 0, 0, 450},     {0, 100, 600, 800, 4 * 62},      {0, 50, 0, -1000, 4 * 50},
        {INT_MIN, 0, 0, 0, 2000}, {70000, 70000, 60000, 80000, 4},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Flinger().ComputeScrollDuration(c.dx, c.dy, c.velocityX, c.velocityY), c.duration)
            << c.dx << "," << c.dy;
    }
    EXPECT_EQ(UIListFlinger(nullptr).ComputeScrollDuration(600, 0, 0, 0), 0);
}

TEST_F(ListScrolling, ASmoothScrollerArrivesWithAndWithoutRebound) {
    Show(300);
    for (const bool rebound : {false, true}) {
        list_.SetReboundEffect(rebound);
        for (const auto& [target, offset] :
             {std::pair{200, 3920}, {1000, 5900}, {150, 3000}, {0, 0}}) {
            SCOPED_TRACE(testing::Message() << target << (rebound ? " with rebound" : ""));
            list_.SmoothScrollToPosition(target);
            RunUntilIdle();
            EXPECT_EQ(Offset(), offset);
            EXPECT_EQ(Over(), 0);
            EXPECT_EQ(TakeEvents(), "settling, idle");
            EXPECT_FALSE(manager_.IsSmoothScrolling());
        }
    }
}

TEST_F(ListScrolling, ASmoothScrollEndsWhereItsItemIsWhateverChangesWithItAndOnTheWay) {
    const struct {
        const char* name;
        int from, target;
        std::function<void()> before, during;
        int64_t id;
    } cases[] = {
        {"its item has just come there", 0, 0, [&] { provider_.Move(3, 0); }, {}, 3},
        {"its item has just come from above", 20, 24, [&] { provider_.Move(2, 24); }, {}, 2},
        {"the list is lower", 299, 299, [&] { list_.SetHeight(50); }, {}, 299},
        {"the list becomes lower", 0, 299, {}, [&] { list_.SetHeight(50); }, 299},
        {"the list becomes lower as it arrives",
         270,
         290,
         {},
         [&] {
             while (FindOwner(290) == nullptr || View(290).GetBottom() > 104) {
                 Tick();
             }
             list_.SetHeight(90);
         },
         290},
        {"its item has grown", 299, 299, [&] { Grow(299); }, {}, 299},
        {"its item grows", 290, 299, {}, [&] { Grow(299); }, 299},
        {"others come before it", 0, 150, {}, [&] { provider_.Insert(0, 50); }, 150},
        {"others come between", 145, 150, {}, [&] { provider_.Insert(149, 50); }, 150},
        {"others go before it", 299, 150, {}, [&] { provider_.Remove(0, 50); }, 150},
        {"it moves", 0, 150, {}, [&] { provider_.Move(150, 250); }, 150},
        {"it goes", 0, 150, {}, [&] { provider_.Remove(140, 20); }, 160},
        {"it moves to where the list has just been", 270, 290,
         [&] { list_.SetItemAnimation(&Make<UIDefaultItemAnimation>()); },
         [&] {
             Run(5);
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
        const ItemOwner* owner = FindOwner(c.id);
        EXPECT_TRUE(owner != nullptr && owner->view->GetTop() >= 0 &&
                    owner->view->GetBottom() <= list_.GetHeight())
            << ShownItems();
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
        list_.SetItemAnimation(nullptr);
    }
}

TEST_F(ListScrolling, ASmoothScrollEndsAlsoAtAnItemThatNeverRests) {
    Show(300);
    for (const int from : {270, 299}) {
        list_.ScrollToPosition(from);
        RunUntilIdle();
        list_.SmoothScrollToPosition(299);
        for (int frame = 0; frame < 60; ++frame) {
            if (const ItemOwner* owner = FindOwner(299)) {
                owner->view->SetHeight(frame % 2 == 0 ? 24 : 20);
            }
            Tick();
        }
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
    }
}

TEST_F(ListScrolling, AScrollAtOnceIsNotTakenBackByTheEndOfASmoothOne) {
    Show(300);
    const std::function<void()> scrolls[] = {[&] { list_.ScrollBy(0, -1000); },
                                             [&] { manager_.ScrollToPositionWithOffset(100, 5); }};
    for (const auto& scroll : scrolls) {
        list_.ScrollToPosition(120);
        RunUntilIdle();
        list_.SmoothScrollToPosition(150);
        while (FindOwner(150) == nullptr || manager_.IsSmoothScrolling()) {
            ASSERT_TRUE(Tick());
        }
        scroll();
        RunUntilIdle();
        EXPECT_LT(OwnersIn(list_)[0]->GetPosition(), 110) << ShownItems();
    }
}

TEST_F(ListScrolling, AJumpNearAFarItemShortensTheWayThere) {
    Show(5000);
    list_.ScrollToPosition(4980);
    list_.SmoothScrollToPosition(4999);
    EXPECT_LT(RunUntilIdle(), 20);
    EXPECT_EQ(View(4999).GetBottom(), 100);
}

TEST_F(ListScrolling, ASmoothScrollerStopsForAFingerAndWhenTheItemsAreGone) {
    Show(300);
    list_.SmoothScrollToPosition(250);
    Tick();
    Tick();
    Grab();
    EXPECT_FALSE(manager_.IsSmoothScrolling());
    Release();
    EXPECT_EQ(TakeEvents(), "settling, dragging, idle");

    list_.SmoothScrollToPosition(250);
    Tick();
    provider_.Remove(0, 300);
    RunUntilIdle();
    EXPECT_FALSE(manager_.IsSmoothScrolling());
    EXPECT_EQ(TakeEvents(), "settling, idle");
}

TEST_F(ListScrolling, ATapStopsASmoothScrollerBeforeItsFirstFrameToo) {
    Show(300);
    list_.SmoothScrollToPosition(250);
    list_.HandleScrollDown({});
    list_.HandleScrollCancel({});
    list_.SmoothScrollBy(0, 7);
    RunUntilIdle();
    EXPECT_EQ(Offset(), 7);
}

TEST_F(ListScrolling, ListenersMayStartAnotherScrollInAFrameAndAtItsEnd) {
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
    EXPECT_EQ(Offset(), 67);
    EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
}

TEST_F(ListScrolling, AListenerMayReleaseTheListWhileItSettles) {
    provider_.Fill(10);
    for (const std::string when : {"settling", "scroll", "bounce", "idle"}) {
        UIListLinearLayoutManager manager;
        auto list = MakeHostOwned<UIListComponent>();
        Place(root_, *list, {100, 0, 100, 100});
        list->SetListCachedPool(&pool_);
        list->SetListLayoutManager(&manager);
        list->SetProvider(&provider_);
        list->SetReboundEffect(true);
        Draw();
        const auto at = [&](const char* now) { when == now ? list.reset() : void(); };
        list->SetOnScrollStateCallback([&](UIComponent*, ScrollState state) {
            at(state == ScrollState::IDLE ? "idle" : "settling");
        });
        list->SetOnScrollChangeCallback([&](const auto&...) { at("scroll"); });
        const auto bounce = std::make_shared<OnBounceBackStartCallbacks>();
        bounce->onStart = [&](const auto&...) { at("bounce"); };
        list->AddOnBounceBackStartCallback(bounce);
        list->Fling(0, 3000);
        RunUntilIdle();
        EXPECT_EQ(list, nullptr) << when;
        EXPECT_EQ(manager.GetListComponent(), nullptr);
    }
}

// Rebound. ----------------------------------------------------------------------------------------

class ListRebound : public ListScrolling {
protected:
    ListRebound() {
        const auto notes = [this](std::string what) {
            return [this, what](UIComponent*, int x, int y) {
                bounces_.Note(what + " " + std::to_string(x) + "," + std::to_string(y));
            };
        };
        listener_->onStart = notes("start");
        listener_->onChange = notes("change");
        listener_->onEnd = notes("end");
        list_.AddOnBounceBackStartCallback(listener_);
        list_.SetReboundEffect(true);
    }

    void ExpectRestAt(int offset) {
        RunUntilIdle();
        EXPECT_EQ(Offset(), offset);
        EXPECT_EQ(Over(), 0);
        EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
    }

    Notes bounces_;
    const std::shared_ptr<OnBounceBackStartCallbacks> listener_ =
        std::make_shared<OnBounceBackStartCallbacks>();
};

TEST_F(ListRebound, WithoutItTheListStaysAtItsEdge) {
    list_.SetReboundEffect(false);
    Show(10);
    Grab();
    Drag(-30);
    EXPECT_EQ(ShownItems(), AT_START);
    EXPECT_EQ(bounces_.TakeEvents(), "");
}

TEST_F(ListRebound, APullIsDampedReportedAndUndone) {
    Show(10);
    Grab();
    Drag(-10);
    Drag(-20);
    EXPECT_EQ(Offset(), -25);
    EXPECT_EQ(bounces_.TakeEvents(), "start 0,-10, change 0,-25");
    for (int i = 0; i < 30; ++i) {
        Drag(-50);
    }
    EXPECT_EQ(Offset(), -80);
    Release();
    ExpectRestAt(0);
    EXPECT_EQ(TakeEvents(), "dragging, settling, idle");
    EXPECT_THAT(bounces_.TakeEvents(), testing::MatchesRegex("(change 0,-[0-9]+, )+end 0,0"));
    EXPECT_EQ(list_.GetScrollY(), 0);
}

TEST_F(ListRebound, AHorizontalListBouncesAtItsEnd) {
    MakeHorizontal();
    Show(10);
    Grab();
    Drag(130);
    EXPECT_EQ(bounces_.TakeEvents(), "start 30,0");
    EXPECT_EQ(Offset(), 130);
    Release();
    ExpectRestAt(100);
    EXPECT_EQ(bounces_.TakeEvents("end"), "end 0,0");

    list_.GetScrolling().SetState(ScrollState::SETTLING);
    list_.RemoveOnBounceBackStartCallback(listener_);
    list_.ScrollBy(5, 0);
    list_.AddOnBounceBackStartCallback(listener_);
    list_.ClearOnBounceBackStartCallback();
    list_.ScrollBy(5, 0);
    list_.ScrollBy(-10, 0);
    EXPECT_EQ(bounces_.TakeEvents(), "");
}

TEST_F(ListRebound, TheOverscrollIsAlwaysHowFarTheItemsLieBeyondTheirEdge) {
    for (const int count : {3, 5, 6, 30}) {
        provider_.Fill(count);
        provider_.NotifyDataChanged();
        Show();
        list_.GetScrolling().SetState(ScrollState::SETTLING);
        const int room = std::max(0, count * 20 - 100);
        int position = 0;
        for (const int step : {-30, 10, 70, -20, -60, 400, 400, -15, -800, 35, 1}) {
            SCOPED_TRACE(testing::Message() << count << " items, " << position << " + " << step);
            list_.ScrollBy(0, step);
            position += step;
            EXPECT_EQ(Offset(), position);
            ASSERT_EQ(Over(), position - std::clamp(position, 0, room));
        }
        list_.ScrollBy(0, -position);
    }
}

TEST_F(ListRebound, EveryLayoutComesBackToWhereItWas) {
    list_.SetPadding(3, 5, 7, 9);
    for (int kind = 0; kind < 32; ++kind) {
        SCOPED_TRACE(kind);
        if (kind == 16) {
            MakeHorizontal();
        }
        manager_.SetReverseLayoutChild(kind & 1);
        manager_.SetLoadFromEnd(kind & 2);
        list_.SetLayoutDirection(kind & 4 ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        provider_.Fill(kind & 8 ? 2 : 5);
        provider_.NotifyDataChanged();
        Show();
        for (const int offset : {-60, 60}) {
            const auto pull = [&] {
                Grab();
                Drag(offset);
                list_.RequestLayout();
                Draw();
                Drag(-offset / 4);
                Release();
                RunUntilIdle();
                return Describe({&Owner(provider_.items[1].id)}, provider_.axis);
            };
            const std::string atEdge = pull();
            EXPECT_EQ(pull(), atEdge);
            EXPECT_EQ(Over(), 0);
            list_.RequestLayout();
            Draw();
            EXPECT_EQ(Describe({&Owner(provider_.items[1].id)}, provider_.axis), atEdge);
        }
    }
}

TEST_F(ListRebound, FlingsAndSmoothScrollsOfAnyStrengthComeBackToTheEdge) {
    Show(10);
    for (int speed = 60; speed < 8000; speed += speed / 8) {
        SCOPED_TRACE(speed);
        list_.ScrollBy(0, 10);
        Advance(1s);
        list_.Fling(0, -speed);
        RunUntilIdle();
        ExpectRestAt(std::clamp(Offset(), 0, speed < 300 ? 10 : 0));
        list_.ScrollBy(0, -Offset());
    }
    for (const int duration : {1, 20, 400}) {
        SCOPED_TRACE(duration);
        bounces_.TakeEvents();
        list_.SmoothScrollBy(0, -40, nullptr, duration);
        ExpectRestAt(0);
        EXPECT_EQ(bounces_.TakeEvents("end"), "end 0,0");
    }
}

TEST_F(ListRebound, TheWayBackOwesNothingToAnEarlierFling) {
    Show(10);
    list_.Fling(0, -8000);
    Grab();
    Drag(-30);
    Release();
    for (int before = Over(); Tick(); before = Over()) {
        ASSERT_GE(Over(), before);
    }
    ExpectRestAt(0);
}

TEST_F(ListRebound, WhateverInterruptsTheWayBackTheListRestsWithinItsEnds) {
    UIListLinearLayoutManager otherManager;
    const std::pair<const char*, std::function<void()>> DEEDS[] = {
        {"smooth scroll to the start", [&] { list_.SmoothScrollToPosition(0); }},
        {"smooth scroll to the end", [&] { list_.SmoothScrollToPosition(9); }},
        {"stop", [&] { list_.StopScroll(); }},
        {"touch that is taken", [&] { list_.GetScrolling().CancelScroll(); }},
        {"suppressed layout",
         [&] {
             list_.SetSuppressLayout(true);
             EXPECT_EQ(Over(), 0);
             list_.SetSuppressLayout(false);
         }},
        {"another manager", [&] { list_.SetListLayoutManager(&otherManager); }},
        {"first manager", [&] { list_.SetListLayoutManager(&manager_); }},
        {"removal", [&] { provider_.Remove(0, 3); }},
        {"removal of all but a few", [&] { provider_.Remove(1, 8); }},
        {"insertion", [&] { provider_.Insert(0, 3), provider_.Insert(10, 3); }},
        {"new data", [&] { provider_.Fill(8), provider_.NotifyDataChanged(); }},
        {"smaller", [&] { list_.SetHeight(70); }},
        {"larger", [&] { list_.SetHeight(130); }},
        {"no rebound", [&] { list_.SetReboundEffect(false); }},
        {"another window",
         [&] {
             root_.RemoveComponent(&list_);
             root_.AddComponent(&list_);
         }},
    };
    for (const auto& [deed, interrupt] : DEEDS) {
        for (const int offset : {-60, 160}) {
            SCOPED_TRACE(testing::Message() << deed << " after " << offset);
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
            ASSERT_NE(Over(), 0);
            interrupt();
            RunUntilIdle();
            EXPECT_EQ(Over(), 0);
            EXPECT_EQ(list_.GetListScrollState(), ScrollState::IDLE);
            const std::vector<ItemOwner*> shown = OwnersIn(list_);
            EXPECT_LE(shown.front()->view->GetTop(), 0) << ShownItems();
            EXPECT_TRUE(shown.back()->view->GetBottom() >= list_.GetHeight() ||
                        (shown.front()->view->GetTop() == 0 &&
                         std::ssize(shown) == provider_.GetItemCount()))
                << ShownItems();
        }
    }
}

TEST_F(ListRebound, AStopThatAnItemAsksForAsItIsBoundLeavesNoGap) {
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

TEST_F(ListRebound, AListAtRestIsNotPulled) {
    Show(10);
    list_.ScrollBy(0, -30);
    EXPECT_EQ(ShownItems(), AT_START);
    EXPECT_EQ(list_.GetScrollY(), 0);
    EXPECT_EQ(bounces_.TakeEvents(), "");
}

TEST_F(ListRebound, ItemsThatArriveDuringAPullLeaveNothingToUndo) {
    Show(10);
    Grab();
    Drag(130);
    provider_.Insert(10, 10);
    Draw();
    Drag(20);
    const int offset = Offset();
    EXPECT_GT(offset, 130);
    list_.HandleScrollCancel({});
    ExpectRestAt(offset);
    EXPECT_EQ(bounces_.TakeEvents(), "start 0,30, end 0,0");
}

TEST_F(ListRebound, AJumpEndsTheOverscroll) {
    Show(50);
    Grab();
    Drag(-30);
    Release();
    list_.ScrollToPosition(20);
    ExpectRestAt(320);
    EXPECT_EQ(bounces_.TakeEvents(), "start 0,-30, end 0,0");
}

TEST_F(ListRebound, ALayoutDuringAPullStillEndsAtTheEdge) {
    Show(10);
    Grab();
    Drag(-30);
    provider_.Change(1);
    Draw();
    EXPECT_EQ(Offset(), -30);
    list_.HandleScrollCancel({});
    ExpectRestAt(0);
    EXPECT_EQ(bounces_.TakeEvents("end"), "end 0,0");
}

TEST_F(ListRebound, ATouchBringsTheListBackToItsLimit) {
    Show(10);
    list_.GetScrolling().SetState(ScrollState::SETTLING);
    list_.ScrollBy(0, 190);
    list_.HandleScrollDown({});
    EXPECT_EQ(Over(), 80);
    list_.SetOverscrollParams({40, 0.6f, 50});
    list_.SmoothScrollBy(0, -80);
    list_.HandleScrollDown({});
    EXPECT_EQ(Over(), 50);
    EXPECT_EQ(Offset(), 150);
}

TEST_F(ListRebound, TheExtraSpaceMayStayAlsoAfterATap) {
    Show(10);
    Flinger().SetOverScrollExtraSpace({3, 0});
    const std::string log = CaptureLog([&] { Flinger().SetOverScrollExtraSpace({-5, 40}); });
    EXPECT_THAT(log, HasSubstr("SetOverScrollExtraSpace should not be minus value:-5, 40"));
    EXPECT_EQ(Flinger().GetOverScrollExtraSpace(), Point(3, 40));
    Grab();
    Drag(-30);
    Release();
    RunUntilIdle();
    EXPECT_EQ(TakeEvents(), "dragging, idle");
    EXPECT_EQ(Offset(), -30);
    list_.HandleScrollCancel({});
    RunUntilIdle();
    EXPECT_EQ(Offset(), -30);
}

TEST(FlingScroller, FollowsTheHandEverLessUpToTheLimit) {
    const struct {
        int size, delta, offset, followed;
    } cases[] = {
        {1000, -100, 100, -75}, {1000, 100, -100, 75},
        {1000, -100, 500, -15},  // beyond 40 percent the rate applies
        {1000, -100, 795, -5},  {1000, 100, 800, 15},
        {1000, -1, 900, 100},   {1000, -1, -900, -100},
        {54, 100, 44, 15},      {1000, 0, 900, 0},
        {0, 100, 100, 0},
    };
    FlingScroller scroller(nullptr);
    for (const auto& c : cases) {
        EXPECT_EQ(scroller.GetFollowHandValue(c.size, c.delta, c.offset, {}), c.followed)
            << c.delta << " at " << c.offset << " of " << c.size;
    }
}

}  // namespace
}  // namespace KIVO::QOR
