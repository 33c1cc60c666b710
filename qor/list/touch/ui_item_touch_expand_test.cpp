#include "qor/list/touch/ui_item_touch_expand.h"

#include <array>
#include <bit>
#include <climits>
#include <random>
#include <type_traits>
#include <utility>

#include "gmock/gmock.h"
#include "qor/component/own_coordinates.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/grid/ui_lane_info_helper.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/list/touch/item_touch_axis.h"
#include "qor/list/touch/ui_recover_animation.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace ItemTouch;
using namespace std::chrono_literals;
using Point = Vector2<float>;
using Callback = UIItemTouchExpandCallback;
using DragMode = UIComponent::DragMode;

std::string NameOf(UIComponentOwner& item) {
    return ItemOwner::Of(item).Name();
}

/// Allows all items to be dragged along the list and swiped across it, and moves the data when an
/// item is dragged to another place. Notes its calls, with the names of the items:
///
///     "select 1 swipe", "swiped 1 left", "over 1 2", "choose 2 3 at 0,45", "move 1 2"
struct Rules : UIItemTouchExpandBaseCallback, Notes {
    explicit Rules(VectorProvider* provider)
        : UIItemTouchExpandBaseCallback(UP | DOWN, LEFT | RIGHT), provider(provider) {}

    void OnSelectedChanged(UIComponentOwner& item, int state) override {
        Tell({"select", NameOf(item), std::array{"idle", "swipe", "drag"}.at(state)});
    }
    void OnSwiped(UIComponentOwner& item, int direction) override {
        const std::array names{"up", "down", "left", "right", "start", "end"};
        if (removesSwiped) {
            provider->Remove(item.GetAbsoluteProviderPosition());
        }
        Tell({"swiped", NameOf(item), names.at(std::countr_zero<unsigned>(direction))});
    }
    bool CanDropOver(UIListComponent&, UIComponentOwner& item, UIComponentOwner& target) override {
        const bool allowed = NameOf(target) != pinned;
        Tell({"over", NameOf(item), NameOf(target)});
        return allowed;
    }
    UIComponentOwner* ChooseDropTarget(UIComponentOwner& item, Candidates& candidates, int x,
                                       int y) override {
        std::vector<UIComponentOwner*> owners;
        std::string names;
        for (const auto& candidate : candidates) {
            owners.push_back(candidate.Get());
            names.append(NameOf(*candidate)).append(" ");
        }
        UIComponentOwner* const target = ChooseDropTargetBase(item, owners, x, y);
        Tell({"choose", names.append("at"),
              std::to_string(x).append(",").append(std::to_string(y))});
        return target;
    }
    bool OnMove(UIListComponent&, UIComponentOwner& item, UIComponentOwner& target) override {
        const bool moved = moves;
        if (moved) {
            provider->Move(item.GetAbsoluteProviderPosition(),
                           target.GetAbsoluteProviderPosition());
        }
        Tell({"move", NameOf(item), NameOf(target)});
        return moved;
    }

    /// Notes a call. Each callback does this last, because `after` may release its arguments.
    void Tell(std::array<std::string, 3> words) {
        Note(std::string(words[0]).append(" ").append(words[1]).append(" ").append(words[2]));
        CallIfSet(after, words[0]);
    }

    VectorProvider* provider;
    bool removesSwiped = false;
    bool moves = true;
    std::string pinned;  // the name of an item over which nothing can be dropped
    /// Called at the end of each call, with the first word of its note. May release any object.
    std::function<void(const std::string& hook)> after;
};

/// A list whose items can be swiped and dragged. Each item is 20 pixels high and fills the width of
/// 100, so item 1 lies at (0, 20) and its middle at (50, 30). A swipe leaves the list if it is
/// longer than half the width or fast enough.
template <typename Manager>
class TouchFixtureWith : public ListFixtureWith<Manager> {
protected:
    TouchFixtureWith() { this->list_.SetUnderOverCanvas(&under_, &over_); }

    void Open(int count = 30) {
        this->Show(count);
        Bind(expand_, this->list_);
        this->RunUntilIdle();
    }
    static void Bind(UIItemTouchExpand& expand, UIListComponent& list) {
        expand.BoundToListContainer(&list);
        list.AddListAdornment(&expand);
    }

    void Down(Point point) { this->touch_.Down(finger_ = point); }
    /// Moves the finger, and draws a frame.
    void MoveBy(Point offset) {
        this->touch_.Move(finger_ += offset);
        this->Tick();
    }
    /// Moves the finger in two steps. The first, of 9 pixels, only starts the drag of the list.
    void Slide(Point offset) {
        const float share = 9 / std::hypot(offset.x, offset.y);
        const Point first(std::round(offset.x * share), std::round(offset.y * share));
        MoveBy(first);
        MoveBy(offset - first);
    }
    void Pull(Point from, Point offset) {
        Down(from);
        Slide(offset);
    }
    /// Lifts the finger after a long rest, so that its speed does not count.
    void Drop() {
        this->Advance(10s);
        this->touch_.Up();
    }
    void AwaitLongPress(const UIComponent& view) {
        this->Advance(600ms);
        ASSERT_TRUE(view.IsLongPressActive());
        this->Tick();
    }
    /// Presses the item with this id until its drag begins.
    void Lift(int64_t id) {
        Down(Corner(id) + Point(10, 10));
        AwaitLongPress(this->View(id));
    }

    /// Returns the top left corner of the item where it is shown.
    Point Corner(int64_t id) const {
        const UIComponent& view = this->View(id);
        return {view.GetLeft() + view.GetTranslationX(), view.GetTop() + view.GetTranslationY()};
    }
    void ExpectToSettle() {
        this->RunUntilIdle();
        this->ExpectAtRest();
        EXPECT_EQ(expand_.GetSelected(), nullptr);
    }
    /// Returns how often items have been bound, measured or laid out so far.
    int Work() const {
        int work = this->provider_.binds;
        for (const auto& owner : this->provider_.owners) {
            const auto& view = static_cast<const ItemView&>(*owner->view);
            work += view.measures + view.layouts;
        }
        return work;
    }

    Point finger_;
    CanvasHolder under_;
    CanvasHolder over_;
    UIDefaultItemAnimation defaultAnimation_;  // used only by tests that give it to the list
    Rules rules_{&this->provider_};
    UIItemTouchExpand expand_{rules_};
};

using ItemSwipe = TouchFixtureWith<UIListLinearLayoutManager>;
using ItemDrag = ItemSwipe;
using ItemTouchBinding = ItemSwipe;
using ItemTouchRules = ItemSwipe;

// Swiping. ----------------------------------------------------------------------------------------

TEST_F(ItemSwipe, ItemFollowsFingerInAllowedDirectionWithoutLayout) {
    provider_.onBind = [this](ItemOwner& owner, int position) {
        Paint(*owner.view, position == 1 ? SK_ColorRED : SK_ColorBLUE);
    };
    rules_.SetDefaultSwipeDirections(RIGHT);
    Open();
    const int workBefore = Work();

    Pull({50, 30}, {30, 0});
    EXPECT_EQ(rules_.TakeEvents(), "select 1 swipe");
    EXPECT_EQ(received.At(29, 30), SK_ColorWHITE);
    EXPECT_EQ(received.At(30, 30), SK_ColorRED);
    EXPECT_EQ(received.At(100, 30), SK_ColorWHITE);
    MoveBy({-60, 25});  // the finger is 30 left of where it began
    EXPECT_EQ(Corner(1), Point(0, 20));
    MoveBy({70, 0});
    EXPECT_EQ(Corner(1), Point(40, 20));

    Drop();
    AdvanceAnimators(125);  // half of the time that the item takes to return
    EXPECT_EQ(Corner(1), Point(20, 20));
    EXPECT_FALSE(Owner(1).IsRecyclable());
    ExpectToSettle();
    EXPECT_EQ(received.At(0, 30), SK_ColorRED);
    EXPECT_EQ(rules_.TakeEvents(), "");
    EXPECT_EQ(ShownItems(), "0@0 1@20 2@40 3@60 4@80");
    EXPECT_EQ(Work(), workBefore);
}

TEST_F(ItemSwipe, SwipeSucceedsIfLongOrFastEnough) {
    // A swipe is reported as "start" or "end" if the callback has allowed it so.
    constexpr bool LTR = false, RTL = true;
    constexpr bool SLOW = false, FAST = true;
    const struct {
        unsigned allowedDirections;
        bool rtl;
        float offset;
        bool fast;
        const char* events;
        float finalX;
    } cases[] = {
        {LEFT | RIGHT, LTR, 50, SLOW, "select 1 swipe", 0},
        {LEFT | RIGHT, LTR, 51, SLOW, "select 1 swipe, swiped 1 right", 100},
        {LEFT | RIGHT, LTR, -20, FAST, "select 1 swipe, swiped 1 left", -100},
        {LEFT, RTL, -60, SLOW, "select 1 swipe, swiped 1 left", -100},
        {LEFT, LTR, 60, FAST, "", 0},
        {START, LTR, -60, SLOW, "select 1 swipe, swiped 1 start", -100},
        {START, RTL, 60, SLOW, "select 1 swipe, swiped 1 start", 100},
        {START, RTL, -60, FAST, "", 0},
        {END, RTL, -20, FAST, "select 1 swipe, swiped 1 end", -100},
        {0, LTR, 60, FAST, "", 0},
    };
    Open();
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        list_.SetLayoutDirection(c.rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        rules_.SetDefaultSwipeDirections(c.allowedDirections);
        RunUntilIdle();
        Pull({c.offset > 0 ? 20.0f : 80.0f, 30}, {c.offset, 0});
        c.fast ? void(touch_.Up()) : Drop();
        RunUntilIdle();
        EXPECT_EQ(rules_.TakeEvents(), c.events);
        EXPECT_EQ(Corner(1), Point(c.finalX, 20));
        expand_.BoundToListContainer(nullptr);  // returns the item to its place
        expand_.BoundToListContainer(&list_);
    }
}

TEST_F(ItemSwipe, CancelledSwipeReturnsItem) {
    Open();
    Pull({80, 30}, {-60, 0});
    touch_.Cancel();
    RunUntilIdle();
    EXPECT_EQ(rules_.TakeEvents(), "select 1 swipe");
    EXPECT_EQ(Corner(1), Point(0, 20));
}

TEST_F(ItemSwipe, FastSwipeNeedsEscapeSpeedAwayFromItsPlace) {
    const struct {
        Point fling;        // the last 100 ms of the swipe, after a slow pull of 20 to the right
        float escapeSpeed;  // in pixels per second
        float threshold;    // the share of the list's width from which a slow swipe succeeds
        bool leaves;
    } cases[] = {
        {{13, 0}, 120, 0.5f, true},    // 130 pixels per second
        {{11, 0}, 120, 0.5f, false},   // 110 pixels per second
        {{13, 0}, 140, 0.5f, false},   // 130, but 140 are needed
        {{-15, 0}, 120, 0.5f, false},  // back to its place
        {{15, 16}, 120, 0.5f, false},  // more across the swipe than along it
        {{-15, 0}, 120, 0.04f, true},  // back too, but the item is still 5 pixels away
    };
    Open();
    rules_.removesSwiped = true;
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        expand_.SetSwipeEscapeSpeed(c.escapeSpeed);
        rules_.SetSwipeThreshold(Owner(0), c.threshold);
        Pull({20, 30}, {20, 0});
        Advance(1s);
        touch_.Move(finger_);
        Advance(100ms);
        touch_.Move(finger_ + c.fling);
        touch_.Up();
        ExpectToSettle();
        EXPECT_EQ(!rules_.TakeEvents("swiped").empty(), c.leaves);
        list_.ScrollToPosition(0);
        RunUntilIdle();
    }
}

TEST_F(ItemSwipe, FlingOfItemInItsPlaceIsNoSwipe) {
    rules_.SetDefaultSwipeDirections(LEFT);
    Open();
    Pull({50, 30}, {-20, 0});
    MoveBy({60, 0});  // the item does not follow to the right of its place
    // The finger rests for a second, and then moves quickly to the left.
    Advance(1s);
    MoveBy({0, 0});
    MoveBy({-15, 0});
    MoveBy({-15, 0});
    touch_.Up();
    ExpectToSettle();
    EXPECT_EQ(rules_.TakeEvents("swiped"), "");
}

TEST_F(ItemSwipe, FingerThatHeldItemDoesNotFlingList) {
    rules_.moves = false;
    Open();
    for (const bool drags : {false, true}) {
        SCOPED_TRACE(drags);
        Down({20, 70});
        if (drags) {
            expand_.StartDrag(Owner(2));
        }
        Slide({60, -25});
        touch_.Up();
        RunUntilIdle();
        EXPECT_EQ(ShownItems(), "0@0 1@20 2@40 3@60 4@80");
    }
    Pull({50, 30}, {0, -25});  // holds no item
    touch_.Up();
    EXPECT_EQ(list_.GetListScrollState(), UIComponent::ScrollState::SETTLING);
}

TEST_F(ItemSwipe, SwipedItemReturnsWhenOtherItemIsDragged) {
    Open();
    Pull({20, 30}, {60, 0});
    expand_.StartDrag(Owner(3));
    AdvanceAnimators(125);  // half of the way back
    EXPECT_EQ(Corner(1), Point(30, 20));
    Drop();
    ExpectToSettle();
    EXPECT_EQ(rules_.TakeEvents("swiped"), "");
}

TEST_F(ItemSwipe, SwipedItemMovesUpWithItsNeighbours) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    Pull({20, 50}, {40, 0});
    provider_.Remove(0);
    Draw();
    EXPECT_EQ(View(2).GetContentPosition(), Vector2(40, 40));
    do {
        // Item 2 was swiped by 40 pixels. It keeps this distance while both items move up.
        ASSERT_EQ(View(2).GetContentPosition(), View(1).GetContentPosition() + Vector2(40, 20));
    } while (Tick());
    EXPECT_EQ(View(2).GetContentPosition(), Vector2(40, 20));
    Drop();
    ExpectToSettle();
}

TEST_F(ItemSwipe, HorizontalListSwipesUpwardsAndScrollsSideways) {
    MakeHorizontal();
    rules_.SetDefaultSwipeDirections(UP | LEFT);
    Open();
    Pull({30, 80}, {0, -60});
    Drop();
    RunUntilIdle();
    EXPECT_EQ(rules_.TakeEvents(), "select 1 swipe, swiped 1 up");
    EXPECT_EQ(Corner(1), Point(20, -100));

    Pull({70, 50}, {-10, 0});
    MoveBy({0, -40});  // no swipe, because the list already scrolls with this finger
    EXPECT_EQ(rules_.TakeEvents(), "");
    EXPECT_EQ(Corner(3), Point(50, 0));
}

TEST_F(ItemSwipe, OuterScrollViewGetsFingerThatMovesNoItem) {
    auto& view = Make<UIScrollView>();
    root_.RemoveComponent(&list_);
    Place(root_, view, {0, 0, 100, 100});
    auto& page = Make<UIComponentContainer>();
    view.AddComponent(&page, 300, 300);
    Place(page, list_, {100, 100, 100, 100});
    rules_.SetDefaultSwipeDirections(LEFT);
    Open(3);
    const struct {
        const char* name;
        Point offset;
        const char* events;
        Vector2<int> scroll;  // of the outer scroll view, which begins at (100, 100)
    } cases[] = {{"swiped", {-30, 0}, "select 1 swipe", {100, 100}},
                 {"not swiped to that side", {30, 0}, "", {70, 100}},
                 {"too few items to scroll", {0, 30}, "", {100, 70}}};
    for (const auto& [name, offset, events, scroll] : cases) {
        SCOPED_TRACE(name);
        view.ScrollTo(100, 100);
        RunUntilIdle();
        Pull({50, 30}, offset);
        EXPECT_EQ(rules_.TakeEvents(), events);
        Drop();
        RunUntilIdle();
        EXPECT_EQ(Vector2(view.GetScrollX(), view.GetScrollY()), scroll);
    }
    page.RemoveComponent(&list_);
}

TEST_F(ItemSwipe, DisabledSwipesBeginOnlyWithStartSwipe) {
    Open();
    rules_.SetItemViewSwipeEnabled(false);
    Pull({20, 30}, {60, 0});
    Drop();
    EXPECT_EQ(rules_.TakeEvents(), "");

    Down({20, 30});
    expand_.StartSwipe(Owner(2));
    Slide({60, 0});
    EXPECT_EQ(Corner(2), Point(60, 40));
    Drop();
    RunUntilIdle();
    EXPECT_EQ(rules_.TakeEvents(), "select 2 swipe, swiped 2 right");

    Down({20, 30});
    expand_.StartSwipe(Owner(1));
    touch_.Up();  // the finger has not moved, so the drag of the list is cancelled
    EXPECT_EQ(expand_.GetSelected(), nullptr);
}

TEST_F(ItemSwipe, SwipesAreReportedOnceWhileListKeepsAnimating) {
    list_.SetItemAnimation(&animation_);
    animation_.SetRemoveDuration(1000);
    Open();
    provider_.Remove(4);
    Tick();
    ASSERT_TRUE(list_.IsListAnimating());
    // A fast swipe to the left leaves the list.
    Pull({80, 10}, {-20, 0});
    touch_.Up();
    // Item 1 moves back towards its place when the finger is lifted, so it returns.
    Pull({20, 30}, {20, 0});
    MoveBy({-15, 0});
    MoveBy({-4, 0});
    touch_.Up();
    // Item 2 leaves the list too.
    Pull({20, 50}, {20, 0});
    touch_.Up();
    EXPECT_EQ(rules_.TakeEvents("swiped"), "");
    for (int frame = 0; frame < 120; ++frame) {
        Tick();
    }
    EXPECT_EQ(rules_.TakeEvents(), "swiped 0 left, swiped 2 right");
    EXPECT_TRUE(list_.IsListAnimating());
    animation_.EndAnimations();
    RunUntilIdle();
    EXPECT_EQ(rules_.TakeEvents(), "");
    EXPECT_EQ(Corner(1), Point(0, 20));
}

TEST_F(ItemSwipe, SwipeIsReportedWhileOtherItemKeepsChanging) {
    list_.SetItemAnimation(&defaultAnimation_);
    rules_.removesSwiped = true;
    Open();
    const auto keepChangingItem3 = [&](std::chrono::milliseconds time) {
        for (auto passed = 0ms; passed < time; passed += 20ms) {
            if (passed % 100ms == 0ms) {
                // Item 3 of 30 is the 27th from the end, also after item 1 was removed.
                provider_.Change(static_cast<int>(provider_.items.size()) - 27);
            }
            Tick(20ms);
        }
    };
    keepChangingItem3(300ms);
    Pull({20, 30}, {60, 0});
    touch_.Up();
    keepChangingItem3(900ms);
    EXPECT_EQ(rules_.TakeEvents("swiped"), "swiped 1 right");
    keepChangingItem3(600ms);
    EXPECT_TRUE(list_.IsListAnimating());
    EXPECT_EQ(FindOwner(1), nullptr);
    EXPECT_EQ(Corner(2), Point(0, 20));
    ExpectToSettle();
}

TEST_F(ItemSwipe, SwipeIsReportedAfterItemAnimationEnds) {
    list_.SetItemAnimation(&animation_);
    Open();
    Pull({20, 30}, {60, 0});
    provider_.Remove(0);
    Tick();
    touch_.Up();
    // The item slides off the list. The report then waits for the item animation, but for at most
    // 500 ms, which are not over yet after these frames.
    for (int frame = 0; frame < 40; ++frame) {
        Tick();
    }
    EXPECT_EQ(rules_.TakeEvents("swiped"), "");
    animation_.EndAnimations();
    RunUntilIdle();
    EXPECT_EQ(rules_.TakeEvents("swiped"), "swiped 1 right");
}

TEST_F(ItemSwipe, OwnersOfRemovedSwipedItemsAreReused) {
    list_.SetItemAnimation(&defaultAnimation_);
    rules_.removesSwiped = true;
    Open();
    for (int round = 0; round < 4; ++round) {
        Pull({20, 30}, {60, 0});
        touch_.Up();
        while (HiddenItems().empty() && Tick()) {
        }
        Tick();
        EXPECT_EQ(Corner(round + 1), Point(100, 20));  // the removed item fades beside the list
        const int workBefore = Work();
        ExpectToSettle();
        EXPECT_EQ(Work(), workBefore);
    }
    EXPECT_EQ(ShownItems(), "0@0 5@20 6@40 7@60 8@80");
    EXPECT_LE(provider_.created, 7);  // 5 are in view; without reuse, each round would add one
}

TEST_F(ItemSwipe, ListThatLeavesWindowDropsUnreportedSwipes) {
    const struct {
        const char* events;
        std::function<void()> leave;
        const char* shown;  // after the list has returned to the window
    } cases[] = {
        // The list leaves before both reports.
        {"", [this] { root_.RemoveComponent(&list_); }, "0@0 1@20 2@40 3@60 4@80"},
        // The list leaves during the first report, which removes item 0.
        {"swiped 0 right",
         [this] {
             rules_.after = [this](const std::string& hook) {
                 if (hook == "swiped") {
                     root_.RemoveComponent(&list_);
                 }
             };
         },
         "1@0 2@20 3@40 4@60 5@80"},
    };
    rules_.removesSwiped = true;
    Open();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.events);
        for (const float y : {10.0f, 50.0f}) {  // the middles of the items 0 and 2
            Pull({20, y}, {60, 0});
            touch_.Up();
            AdvanceAnimators(100);
        }
        rules_.TakeEvents();
        c.leave();
        RunUntilIdle();
        EXPECT_EQ(rules_.TakeEvents(), c.events);
        rules_.after = nullptr;
        root_.AddComponent(&list_);
        ExpectToSettle();
        EXPECT_EQ(ShownItems(), c.shown);
        EXPECT_EQ(rules_.TakeEvents(), "");
    }
}

TEST_F(ItemSwipe, SwipedItemStaysOffListWhileItsRowMoves) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    Pull({20, 50}, {60, 0});
    touch_.Up();
    RunUntilIdle();
    provider_.Remove(0);
    while (Tick()) {
        ASSERT_EQ(Corner(2).x, 100);
    }
}

TEST_F(ItemSwipe, SwipedItemReturnsWhenBoundAgain) {
    // An application that does not remove the swiped item notifies the list in one of these ways.
    const std::function<void()> REFUSALS[] = {
        [this] { provider_.Change(1); },
        [this] { provider_.Change(1, /*count=*/1, /*payload=*/7); },
        [this] { provider_.NotifyDataChanged(); },
    };
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &defaultAnimation_ : nullptr);
        Open();
        for (const auto& refuse : REFUSALS) {
            rules_.after = [&](const std::string& hook) {
                if (hook == "swiped") {
                    refuse();
                }
            };
            Pull({20, 30}, {60, 0});
            touch_.Up();
            ExpectToSettle();
            EXPECT_EQ(Corner(1), Point(0, 20));
        }
    }
}

TEST_F(ItemSwipe, ChangeOfItemDuringSwipeDoesNotReturnIt) {
    Open();
    Pull({20, 30}, {60, 0});
    touch_.Up();
    Tick();
    provider_.Change(1, /*count=*/1, /*payload=*/7);
    RunUntilIdle();
    EXPECT_EQ(rules_.TakeEvents("swiped"), "swiped 1' right");  // the mark stands for the change
    EXPECT_EQ(Corner(1), Point(100, 20));
}

TEST_F(ItemSwipe, ConstantRefreshesLoseNoSwipe) {
    provider_.SetHasUniqueIdentifier(true);
    const std::function<void()> REFRESHES[] = {[this] { provider_.NotifyDataChanged(); },
                                               [this] { provider_.Change(1); }};
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &defaultAnimation_ : nullptr);
        for (const auto& refresh : REFRESHES) {
            Open();
            const auto keepRefreshing = [&](std::chrono::milliseconds time) {
                for (auto passed = 0ms; passed < time; passed += 20ms) {
                    refresh();
                    Tick(20ms);
                }
            };
            Down({20, 30});
            keepRefreshing(40ms);
            Slide({60, 0});
            keepRefreshing(40ms);
            touch_.Up();
            keepRefreshing(1000ms);
            EXPECT_THAT(rules_.TakeEvents("swiped"), testing::MatchesRegex("swiped 1'* right"));
        }
    }
}

TEST_F(ItemSwipe, FingerCatchesSlidingItemWhereShown) {
    Open();
    Pull({20, 70}, {60, 0});
    Drop();
    AdvanceAnimators(125);  // half of the way from 60 to 100
    ASSERT_EQ(Corner(3), Point(80, 60));
    rules_.TakeEvents();

    touch_.Tap({90, 10});  // would hit the item if its offset counted from the list's corner
    touch_.Tap({70, 70});  // hits only the place that the item has left
    EXPECT_EQ(rules_.TakeEvents(), "");

    Down({90, 70});
    Tick();
    EXPECT_EQ(Corner(3), Point(80, 60));
    EXPECT_TRUE(Owner(3).IsRecyclable());  // as its recovery has ended
    Slide({-70, 0});
    EXPECT_EQ(Corner(3), Point(10, 60));
    Drop();
    ExpectToSettle();
    EXPECT_EQ(rules_.TakeEvents(), "select 3 swipe");
}

TEST_F(ItemSwipe, LongPressOnCaughtItemDragsIt) {
    Open();
    Pull({20, 30}, {60, 0});
    Drop();
    Down({70, 30});  // before the first frame of the recovery
    AwaitLongPress(View(1));
    RunUntilIdle();
    EXPECT_EQ(Corner(1), Point(60, 20));
    touch_.Up();
    ExpectToSettle();
    EXPECT_EQ(rules_.TakeEvents(), "select 1 swipe, select 1 swipe, select 1 drag");
}

TEST_F(ItemSwipe, ItemThatScrollsOutOfViewLosesItsSwipe) {
    // When the list scrolls: while the finger holds the item, while the item slides off the list,
    // or before its swipe is reported.
    enum Moment { HELD, LEAVING, WAITING };
    list_.SetChildCacheSize(0);
    Open();
    for (const Moment moment : {HELD, LEAVING, WAITING}) {
        SCOPED_TRACE(moment);
        Pull({20, 10}, {60, 0});
        if (moment != HELD) {
            Drop();
            AdvanceAnimators(moment == LEAVING ? 100 : 250);
        }
        ASSERT_EQ(rules_.TakeEvents("swiped"), "");
        provider_.TakeEvents();
        ItemOwner& owner = *OwnersIn(list_).front();
        // Scroll item 0 out of view, and so far that its owner is bound to another item.
        list_.ScrollBy(0, 30);
        list_.ScrollBy(0, 30);
        EXPECT_EQ(owner.view->GetParent(), &list_);  // as the component of another item
        ExpectAtRest();
        if (moment == HELD) {
            MoveBy({5, 8});  // moves neither another item nor the list
            EXPECT_EQ(ShownItems(), "3@0 4@20 5@40 6@60 7@80");
            Drop();
        }
        ExpectToSettle();
        EXPECT_EQ(rules_.TakeEvents(), "");
        list_.ScrollToPosition(0);
        RunUntilIdle();
    }
}

TEST_F(ItemSwipe, ItemRemovedDuringSwipeDoesNotStayHidden) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    Pull({20, 30}, {30, 0});
    provider_.Remove(1);
    for (int frame = 0; frame < 6; ++frame) {  // 96 of the 120 ms in which the item fades out
        Tick();
    }
    ASSERT_EQ(HiddenItems(), "1@20");
    Drop();
    ExpectToSettle();
}

// Dragging. ---------------------------------------------------------------------------------------

TEST_F(ItemDrag, LongPressedItemIsDraggedToNewPlace) {
    Open();
    Lift(1);
    EXPECT_EQ(rules_.TakeEvents(), "select 1 drag");
    MoveBy({30, 9});  // less than half the height of the item, so no target is looked for
    EXPECT_EQ(Corner(1), Point(0, 29));
    EXPECT_EQ(rules_.TakeEvents(), "");
    MoveBy({0, 11});  // touches item 3, but has not passed item 2
    EXPECT_EQ(rules_.TakeEvents(), "over 1 2, over 1 3, choose 2 3 at 0,40");
    MoveBy({0, 6});
    EXPECT_EQ(rules_.TakeEvents("move"), "move 1 2");
    EXPECT_EQ(ShownItems(), "0@0 2@20 1@40 3@60 4@80");
    EXPECT_EQ(Corner(1), Point(0, 46));

    touch_.Up();
    AdvanceAnimators(100);  // half of the way to the new place at 40
    EXPECT_EQ(Corner(1), Point(0, 43));
    ExpectToSettle();
    ExpectRightData();
    EXPECT_EQ(rules_.TakeEvents(), "");
}

TEST_F(ItemDrag, AdornmentsSeeDraggedItemUnderFinger) {
    struct Line : UIListAdornment {
        void OnDraw(CanvasHolder*, UIListComponent*, std::shared_ptr<UIState>) override {
            corner = Point(view->GetLeft(), view->GetTop());
        }
        const UIComponent* view = nullptr;
        Point corner;
    };
    Open();
    Line line;
    line.view = &View(1);
    list_.AddListAdornment(&line, /*index=*/0);
    Lift(1);
    for (const int offset : {3, 4, 2}) {
        MoveBy({0, static_cast<float>(offset)});
        EXPECT_EQ(line.corner, Corner(1)) << offset;
    }
    list_.RemoveListAdornment(&line);
}

TEST_F(ItemDrag, DraggedItemStaysUnderFingerWhileItsRowMoves) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    Lift(0);
    MoveBy({0, 25});
    EXPECT_EQ(ShownItems(), "1@0 0@20 2@40 3@60 4@80") << "the list does not follow its first item";
    int frames = 0;
    for (; Tick(); ++frames) {
        ASSERT_EQ(View(0).GetContentPosition(), Vector2(0, 25)) << frames;
    }
    EXPECT_GT(frames, 10);
    touch_.Up();
    ExpectToSettle();
}

TEST_F(ItemDrag, ItemThatScrollsIntoViewDoesNotMoveWithDraggedItem) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    Lift(3);
    MoveBy({0, 21});
    Tick();
    ASSERT_EQ(Owner(3).GetPosition(), 4) << "item 3 has not changed places with the last one";
    list_.ScrollBy(0, 10);
    Tick();
    EXPECT_EQ(View(5).GetAnimationOffset(), Vector2<int>());
}

TEST_F(ItemDrag, DraggedItemStaysUnderFingerWhenItsRowLeavesView) {
    for (const bool animated : {false, true}) {
        for (const int insertedCount : {2, 20}) {
            SCOPED_TRACE(testing::Message() << insertedCount << (animated ? ", animated" : ""));
            list_.SetItemAnimation(animated ? &defaultAnimation_ : nullptr);
            Open();
            Lift(3);
            provider_.Insert(1, insertedCount);
            AdvanceAnimators(500);
            ASSERT_NE(expand_.GetSelected(), nullptr);
            EXPECT_EQ(Corner(3), Point(0, 60));
            touch_.Up();
            ExpectToSettle();
            provider_.Remove(1, insertedCount);
            RunUntilIdle();
        }
    }
}

TEST_F(ItemDrag, CallbackCanRefuseTargetOrMove) {
    Open();
    rules_.pinned = "2";
    Lift(1);
    MoveBy({0, 25});
    EXPECT_EQ(rules_.TakeEvents(), "select 1 drag, over 1 2, over 1 3, choose 3 at 0,45");
    rules_.moves = false;
    MoveBy({0, 20});
    EXPECT_EQ(rules_.TakeEvents("move"), "move 1 3");
    EXPECT_EQ(ShownItems(), "0@0 1@20 2@40 3@60 4@80");
}

TEST_F(ItemDrag, RemovedItemChangesNoPlacesWhileFading) {
    list_.SetItemAnimation(&defaultAnimation_);
    rules_.moves = false;
    Open();
    Lift(1);
    provider_.Remove(1);
    Tick();
    MoveBy({0, 25});
    EXPECT_EQ(rules_.TakeEvents("move"), "");
    ExpectToSettle();
}

TEST_F(ItemDrag, RemovedDraggedItemNeverFadesInAgain) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    for (int framesUntilDrop = 0; framesUntilDrop < 12; ++framesUntilDrop) {
        SCOPED_TRACE(framesUntilDrop);
        const int64_t id = provider_.items[1].id;
        Lift(id);
        MoveBy({0, 15});
        const UIComponent& view = View(id);
        provider_.Remove(1);
        float lowestAlpha = 1;
        for (int frame = 0; frame < 30; ++frame) {
            if (frame == framesUntilDrop) {
                touch_.Up();
            }
            Tick();
            const float alpha = view.GetLayerGroup().GetAlpha();
            EXPECT_TRUE(alpha <= lowestAlpha || view.GetParent() == nullptr) << frame;
            lowestAlpha = std::min(lowestAlpha, alpha);
        }
        ExpectToSettle();
    }
}

TEST_F(ItemDrag, DropTargetsWithinMarginComeNearestFirst) {
    Open();
    rules_.moves = false;
    rules_.SetMoveThreshold(Owner(2), 0);  // looks for targets before the item has moved
    Lift(2);
    // Without a margin, item 2 touches its neighbours. The next items are 20 pixels away.
    for (const auto& [margin, events] : {std::pair{0, "choose 3 1 at 0,40"},
                                         {19, "choose 3 1 at 0,40"},
                                         {20, "choose 3 1 4 0 at 0,40"},
                                         {-1, ""},
                                         {INT_MIN, ""}}) {
        rules_.SetMarginOfBoundingBox(margin);
        MoveBy({0, 0});
        EXPECT_EQ(rules_.TakeEvents("choose"), events) << margin;
    }
    rules_.SetMarginOfBoundingBox(INT_MAX);
    MoveBy({0, 0});
    EXPECT_NE(rules_.TakeEvents("choose"), "");
}

/// A column or a row of 100 pixels. The finger has dragged item 3 from 60 to 80, where it ends
/// exactly at the edge of the list.
class ItemDragToEdge : public ItemDrag, public testing::WithParamInterface<LayoutAxis> {
protected:
    static constexpr auto FRAME = 100ms;
    static constexpr int FRAMES_TO_TOP_SPEED = 20;  // two seconds
    static constexpr int TOP_SPEED = 2;             // pixels in a frame, a 40th of the list

    void SetUp() override {
        if (GetParam() == X_AXIS) {
            MakeHorizontal();
            rules_.SetDefaultDragDirections(START | END);
        }
        Open();
        Lift(3);
        MoveAlong(20);
        RunUntilIdle();
    }
    void MoveAlong(float distance) { MoveBy(GetParam().Join(distance, 0.0f)); }
    void HoldBeyondEdge() {
        MoveAlong(25);
        for (int frame = 0; frame < 60; ++frame) {
            Tick(FRAME);
        }
    }
    /// Returns how far the list is scrolled, in pixels.
    int GetScrollOffset() const {
        const UIComponent& first = *OwnersIn(list_).front()->view;
        return list_.GetChildLayoutPosition(&first) * provider_.itemSize -
               GetParam().Of(CornerOf(first));
    }
};
INSTANTIATE_TEST_SUITE_P(, ItemDragToEdge, testing::Values(Y_AXIS, X_AXIS),
                         [](const auto& test) { return test.param == Y_AXIS ? "Column" : "Row"; });

TEST_P(ItemDragToEdge, ListRestsWhileItemOnlyTouchesEdge) {
    EXPECT_EQ(GetScrollOffset(), 0);
}

TEST_P(ItemDragToEdge, ListScrollsUnderItemHeldBeyondEdge) {
    MoveAlong(25);
    for (int frame = 1; frame <= 60; ++frame) {
        const int before = GetScrollOffset();
        Tick(FRAME);
        ASSERT_EQ(GetScrollOffset(), before + (frame < FRAMES_TO_TOP_SPEED ? 1 : TOP_SPEED))
            << frame;
        ASSERT_EQ(GetParam().Of(Corner(3)), 60 + 20 + 25);
    }
}

TEST_P(ItemDragToEdge, HeldItemChangesPlacesWithItemsThatScrollPast) {
    HoldBeyondEdge();
    EXPECT_GE(Owner(3).GetLayoutPosition(), 7);
    touch_.Up();
    ExpectToSettle();
    ExpectRightData();
}

TEST_P(ItemDragToEdge, ListScrollsNoFasterForItemFurtherOut) {
    HoldBeyondEdge();
    MoveAlong(50);
    const int before = GetScrollOffset();
    for (int frame = 0; frame < 60; ++frame) {
        Tick();
    }
    EXPECT_EQ(GetScrollOffset(), before + TOP_SPEED * 60);
}

TEST_P(ItemDragToEdge, ListScrollsBackAtOtherEdge) {
    HoldBeyondEdge();
    MoveAlong(-60);  // into the list, which stops
    RunUntilIdle();
    const int offsetAtRest = GetScrollOffset();
    MoveAlong(-50);  // 5 pixels beyond the other edge
    Tick();
    EXPECT_EQ(GetScrollOffset(), offsetAtRest - 2);  // by a pixel in each of the two frames
    touch_.Up();
    ExpectToSettle();
    ExpectRightData();
}

struct Flow {
    const char* name;
    bool horizontal;
    bool rtl;
};
/// A list that a stick helper aligns. Its length of 90 pixels is no multiple of that of its items,
/// so the items lie differently for each stick type.
class ItemDragInStickyList : public ItemDrag, public testing::WithParamInterface<Flow> {
protected:
    void SetUp() override {
        list_.SetItemAnimation(&defaultAnimation_);
        Open(50);
        helper_.BoundToListContainer(&list_);
        // The list may become a row while it shows items.
        list_.SetLayoutDirection(GetParam().rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        if (GetParam().horizontal) {
            MakeHorizontal();
            provider_.NotifyDataChanged();
            rules_.SetDefaultDragDirections(START | END);
        }
        GetParam().horizontal ? list_.SetWidth(90) : list_.SetHeight(90);
    }

    /// Drags an item so that the list is no longer aligned. Then calls `endDrag`, and expects the
    /// list to align itself again.
    void ExpectListToSnapAfter(const std::function<void()>& endDrag) {
        for (const StickType type : {STICK_TYPE_START, STICK_TYPE_CENTER, STICK_TYPE_END}) {
            SCOPED_TRACE(type);
            list_.SetEnabled(true);  // `endDrag` may have disabled it
            helper_.SetStickType(type);
            list_.ScrollToPosition(10);
            RunUntilIdle();
            const int alignedOffset = GetOffset();
            DragItemBeyondEdgeAndBack();
            EXPECT_NE(GetOffset(), alignedOffset) << ShownItems();

            endDrag();
            RunUntilIdle();
            EXPECT_EQ(GetOffset(), alignedOffset) << ShownItems();
            LiftAllFingers();
        }
    }

private:
    /// Returns how far the items are from a multiple of their size, 20. That is the same for each
    /// item. Adding 100 keeps the dividend from being negative.
    int GetOffset() const {
        return (provider_.axis.Of(CornerOf(*OwnersIn(list_).back()->view)) + 100) % 20;
    }
    /// Beyond the edge, the item scrolls the list.
    void DragItemBeyondEdgeAndBack() {
        Lift(OwnersIn(list_)[2]->item.id);
        const Point step = provider_.axis.Join(GetParam().rtl ? -90.0f : 90.0f, 0.0f);
        MoveBy(step);
        for (int frame = 0; frame < 6; ++frame) {
            Tick();
        }
        MoveBy(-step);
        RunUntilIdle();
    }
    void LiftAllFingers() {
        // Adds a finger, so that there is always a touch to cancel.
        touch_.Down({199, 199}, /*id=*/1);
        touch_.Cancel();
    }

    UILinearStickHelper helper_;
};
INSTANTIATE_TEST_SUITE_P(, ItemDragInStickyList,
                         testing::Values(Flow{"Column", false, false}, Flow{"Row", true, false},
                                         Flow{"RightToLeftRow", true, true}),
                         [](const auto& test) { return test.param.name; });

TEST_P(ItemDragInStickyList, ListSnapsWhenItemIsDropped) {
    ExpectListToSnapAfter([&] { touch_.Up(); });
}

TEST_P(ItemDragInStickyList, ListSnapsWhenItemIsDroppedAndAllAreBoundAnew) {
    ExpectListToSnapAfter([&] { touch_.Up(), provider_.NotifyDataChanged(); });
}

TEST_P(ItemDragInStickyList, ListSnapsWhenTouchIsCancelled) {
    ExpectListToSnapAfter([&] { touch_.Cancel(); });
}

TEST_P(ItemDragInStickyList, ListSnapsWhenDraggedItemIsRemoved) {
    ExpectListToSnapAfter(
        [&] { provider_.Remove(expand_.GetSelected()->GetAbsoluteProviderPosition()); });
}

TEST_P(ItemDragInStickyList, ListSnapsWhenDisabled) {
    ExpectListToSnapAfter([&] { list_.SetEnabled(false); });
}

TEST_P(ItemDragInStickyList, ListSnapsWhenItemIsDroppedOffWindow) {
    ExpectListToSnapAfter([&] {
        root_.RemoveComponent(&list_);
        touch_.Up();
        RunUntilIdle();
        root_.AddComponent(&list_);
    });
}

TEST_F(ItemDrag, ResizedDraggedItemKeepsItsStartEdge) {
    Open();
    MakeHorizontal();
    provider_.NotifyDataChanged();
    rules_.SetDefaultDragDirections(START | END);
    for (const bool rtl : {false, true}) {
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        RunUntilIdle();
        UIComponent& view = View(2);
        const int startEdge = rtl ? view.GetRight() : view.GetLeft();
        const int width = view.GetWidth() + 10;
        Lift(2);
        view.SetWidth(width);
        Tick();
        EXPECT_EQ(view.GetWidth(), width);
        EXPECT_EQ(Corner(2).x, rtl ? startEdge - width : startEdge);
        Drop();
        RunUntilIdle();
    }
}

TEST_F(ItemDrag, ListCaughtWhileSnappingWaitsForDraggedItem) {
    Open();
    UILinearStickHelper helper;
    helper.SetStickType(STICK_TYPE_START);
    helper.BoundToListContainer(&list_);
    // Leaves an item partly out of view, so that the list begins to snap.
    Pull({50, 90}, {0, -32});
    Drop();
    AdvanceAnimators(60);
    const std::string caught = ShownItems();
    ASSERT_NE(OwnersIn(list_)[0]->view->GetTop(), 0);
    Lift(OwnersIn(list_)[2]->item.id);
    RunUntilIdle();
    EXPECT_EQ(ShownItems(), caught);
    touch_.Up();
    ExpectToSettle();
    EXPECT_EQ(OwnersIn(list_)[0]->view->GetTop(), 0) << ShownItems() << " after " << caught;
}

TEST_F(ItemDrag, ScrollEdgeLiesInsidePaddingAndItemOffsets) {
    struct Gap : UIListAdornment {
        void GetItemOffsets(UIAround* out, UIComponent*, UIListComponent*,
                            std::shared_ptr<UIState>) override {
            out->bottom = 5;
        }
    } gap;
    list_.AddListAdornment(&gap);
    list_.SetPadding(0, 0, 0, 10);
    rules_.moves = false;
    Open();
    Lift(2);
    // The item ends at 70, its gap at 75 and the list, without its padding, at 90.
    MoveBy({0, 15});
    EXPECT_EQ(View(2).GetTop(), 50);
    MoveBy({0, 1});
    EXPECT_EQ(View(2).GetTop(), 49);
}

TEST_F(ItemDrag, LongPressStartsNoDragIfSwitchedOff) {
    Open();
    rules_.SetLongPressDragEnabled(false);
    Lift(1);
    MoveBy({0, 25});
    touch_.Up();
    EXPECT_EQ(rules_.TakeEvents(), "");
}

TEST_F(ItemDrag, StartDragGivesItemToFingerThatIsDown) {
    Open();
    rules_.SetLongPressDragEnabled(false);
    Down({50, 30});
    expand_.StartDrag(Owner(1));
    touch_.Up();
    EXPECT_EQ(expand_.GetSelected(), nullptr);
    ExpectToSettle();
    rules_.TakeEvents();

    // The next finger can swipe again.
    Pull({20, 30}, {30, 0});
    EXPECT_EQ(rules_.TakeEvents(), "select 1 swipe");
    Drop();
    ExpectToSettle();
}

TEST_F(ItemDrag, StartDragWithoutFingerGivesItemToNextFinger) {
    Open();
    rules_.SetLongPressDragEnabled(false);
    expand_.StartDrag(Owner(1));
    Pull({50, 30}, {0, 25});
    EXPECT_EQ(ShownItems(), "0@0 2@20 1@40 3@60 4@80");
    EXPECT_EQ(Corner(1), Point(0, 45));
    Drop();
    ExpectToSettle();
}

TEST_F(ItemDrag, LongClickCallbackCanStartDrag) {
    Open();
    rules_.SetLongPressDragEnabled(false);
    View(1).SetOnLongClickCallback([this](UIComponent*) { expand_.StartDrag(Owner(1)); });
    Lift(1);
    MoveBy({0, 25});
    EXPECT_EQ(ShownItems(), "0@0 2@20 1@40 3@60 4@80");
    touch_.Up();
    ExpectToSettle();
}

TEST_F(ItemDrag, GripDragsItemInsideScrollView) {
    auto& view = Make<UIScrollView>();
    auto& page = Make<UIDirectionalLayout>();
    page.SetOrientation(UILayoutManager::VERTICAL);
    root_.RemoveComponent(&list_);
    Place(root_, view, {0, 0, 100, 100});
    view.AddComponent(&page, 100, 300);
    page.AddComponent(&list_, 100, 100);
    page.AddComponent(&Make<UIComponent>(), 100, 200);
    Open();
    // All of item 1 is a grip: a finger on it drags the item at once, without a long press.
    UIComponent& item = View(1);
    item.SetOnTouchCallback([this](auto*, const auto&, int, int, int action, int) {
        if (action == 1) {  // the finger goes down
            expand_.StartDrag(Owner(1));
        }
        return true;
    });
    for (const DragMode mode : {DragMode::BOTH, DragMode::VERTICAL}) {
        SCOPED_TRACE(static_cast<int>(mode));
        list_.SetDragMode(mode);
        const float y = Corner(1).y + 10;
        Pull({50, y}, {0, 25});
        EXPECT_EQ(View(1).GetTop(), static_cast<int>(y) + 10);  // one place further down
        EXPECT_EQ(view.GetScrollY(), 0);
        Drop();
        ExpectToSettle();
    }
    list_.SetDragMode(DragMode::BOTH);
    Pull({50, 10}, {0, -20});  // elsewhere the page scrolls
    EXPECT_NE(view.GetScrollY(), 0);
    Drop();
    page.RemoveComponent(&list_);
}

TEST_F(ItemDrag, GripDragsItemWhileSecondFingerHoldsAnother) {
    list_.SetTouchEventSplitable(true);
    Open();
    for (const bool otherIsDragged : {false, true}) {
        SCOPED_TRACE(otherIsDragged ? "the other is dragged" : "the other rests");
        rules_.SetLongPressDragEnabled(otherIsDragged);
        View(1).SetOnTouchCallback([this](auto*, const auto&, int, int, int action, int) {
            if (action == 1) {  // the finger goes down
                expand_.StartDrag(Owner(1));
            }
            return true;
        });
        const Point start = Corner(1);
        const Point grip = start + Point(10, 10);
        touch_.Down(Corner(4) + Point(10, 10), 1);
        AwaitLongPress(View(4));
        touch_.Down(grip, 0);
        touch_.Move(grip + Point(0, 8), 0);
        Tick();
        EXPECT_EQ(Corner(1), start + Point(0, 8));
        touch_.Move({30, 95}, 1);
        touch_.Move(grip + Point(0, 25), 0);
        Tick();
        EXPECT_EQ(Corner(1), start + Point(0, 25));
        touch_.Up(0);
        ExpectToSettle();
        touch_.Up(1);
        ExpectToSettle();
    }
}

TEST_F(ItemDrag, DisabledListSelectsNoItem) {
    Open();
    list_.SetEnabled(false);
    expand_.StartDrag(Owner(1));
    expand_.StartSwipe(Owner(1));
    EXPECT_EQ(expand_.GetSelected(), nullptr);
}

struct Transform {
    const char* name;
    float scale;
    float degrees;
    Point fingerStep;  // along the list, as it is shown
};
/// A list that is scaled or rotated about its middle.
class ItemDragInTransformedList : public ItemDrag, public testing::WithParamInterface<Transform> {
protected:
    void SetUp() override {
        list_.SetTouchEventSplitable(true);
        list_.SetPivotX(50);
        list_.SetPivotY(50);
        Open();
        list_.SetScaleX(GetParam().scale);
        list_.SetScaleY(GetParam().scale);
        list_.SetRotation(GetParam().degrees);
        RunUntilIdle();
    }
    Point GetMiddleOnScreen(int64_t id) {
        const Vector2<int> middle = LocalPointInWindow(View(id), {50, 10});
        return Point(static_cast<float>(middle.x), static_cast<float>(middle.y));
    }
};
INSTANTIATE_TEST_SUITE_P(, ItemDragInTransformedList,
                         testing::Values(Transform{"Doubled", 2, 0, {0, 12}},
                                         Transform{"Halved", 0.5f, 0, {0, 4}},
                                         Transform{"Rotated", 1, 90, {-8, 0}}),
                         [](const auto& test) { return test.param.name; });

TEST_P(ItemDragInTransformedList, LongPressedItemFollowsFinger) {
    const Point start = GetMiddleOnScreen(2);
    touch_.Down(start);
    AwaitLongPress(View(2));
    touch_.Move(start + GetParam().fingerStep);
    Tick();
    EXPECT_EQ(GetMiddleOnScreen(2), start + GetParam().fingerStep);
    Drop();
    ExpectToSettle();
}

TEST_P(ItemDragInTransformedList, ItemOfStartDragFollowsSecondFinger) {
    rules_.SetLongPressDragEnabled(false);
    touch_.Down(GetMiddleOnScreen(2));
    AwaitLongPress(View(2));
    const Point start = GetMiddleOnScreen(1);
    touch_.Down(start, /*id=*/1);
    expand_.StartDrag(Owner(1));
    touch_.Move(start + GetParam().fingerStep, /*id=*/1);
    Tick();
    EXPECT_EQ(GetMiddleOnScreen(1), start + GetParam().fingerStep);
    Advance(10s);
    touch_.Up(/*id=*/1);
    touch_.Up();
    ExpectToSettle();
}

TEST_F(ItemDrag, DroppedItemGlidesOnWhileItemAboveItIsRemoved) {
    list_.SetItemAnimation(&defaultAnimation_);
    Open();
    Lift(2);
    MoveBy({0, 8});
    Drop();
    Tick();
    provider_.Remove(0);
    int top = 48;
    do {
        const int lastTop = std::exchange(top, View(2).GetContentPosition().y);
        ASSERT_LT(lastTop - top, 10);  // an item is 20 pixels high
    } while (Tick());
    EXPECT_EQ(top, 20);
    ExpectToSettle();
}

TEST_F(ItemDrag, SettlingItemCanBeCaughtAndDraggedOn) {
    // What the finger does after it has caught the item.
    enum NextStep { GOES_UP, SLIDES, PRESSES_LONG_AND_SLIDES };
    Open();
    for (const NextStep next : {GOES_UP, SLIDES, PRESSES_LONG_AND_SLIDES}) {
        SCOPED_TRACE(next);
        const int top = View(0).GetTop();
        Lift(0);
        MoveBy({0, 8});
        touch_.Up();
        AdvanceAnimators(100);
        Down({50, top + 15.0f});
        ASSERT_EQ(expand_.GetSelected(), &Owner(0));
        if (next == PRESSES_LONG_AND_SLIDES) {
            AwaitLongPress(View(0));
        }
        if (next != GOES_UP) {
            Slide({0, 25});
            EXPECT_EQ(View(0).GetTop(), top + 20);
            Advance(10s);
        }
        touch_.Up();
        ExpectToSettle();
    }
}

TEST_F(ItemDrag, GesturesNeedAllowedDirectionAndItemOfList) {
    Open();
    ItemOwner ownerOutsideList;
    expand_.StartDrag(ownerOutsideList);
    expand_.StartSwipe(ownerOutsideList);

    rules_.SetDefaultDragDirections(0);
    expand_.StartDrag(Owner(1));
    Lift(1);
    touch_.Up();

    rules_.SetDefaultDragDirections(UP);
    rules_.SetDefaultSwipeDirections(0);
    expand_.StartSwipe(Owner(1));

    EXPECT_EQ(rules_.TakeEvents(), "");  // nothing was selected
}

// Grids. ------------------------------------------------------------------------------------------

/// A grid with four lanes of 25 pixels.
template <typename Manager>
class ItemTouchInGrid : public TouchFixtureWith<Manager> {
protected:
    struct SingleLanes : UILaneInfoHelper {
        int GetLaneSize(int) override { return 1; }
    };

    ItemTouchInGrid() {
        if constexpr (std::is_same_v<Manager, UIListGridLayoutManager>) {
            this->manager_.SetLaneInfoHelper(&this->template Make<SingleLanes>());
        }
        this->manager_.SetLaneCount(4);
        this->list_.SetItemAnimation(&this->defaultAnimation_);
        this->rules_.SetDefaultDragDirections(UP | DOWN | START | END);
        this->rules_.removesSwiped = true;
    }
};
using Grids = testing::Types<UIListGridLayoutManager, UIListStaggeredGridLayoutManager>;
TYPED_TEST_SUITE(ItemTouchInGrid, Grids);

TYPED_TEST(ItemTouchInGrid, DraggedItemChangesPlacesAlongBothAxes) {
    this->Open();
    this->Lift(0);
    this->MoveBy({27, 0});
    EXPECT_EQ(this->rules_.TakeEvents("move"), "move 0 1");
    this->RunUntilIdle();
    // Item 9 begins at (25, 40), in the third row.
    this->MoveBy({-2, 42});
    EXPECT_EQ(this->rules_.TakeEvents("move"), "move 0 9");
    this->RunUntilIdle();
    EXPECT_EQ(this->Corner(0), Point(25, 42));
    this->touch_.Up();
    this->ExpectToSettle();
    EXPECT_EQ(this->Corner(0), Point(25, 40));

    // Item 6 is at (25, 20) now, and item 1 comes first.
    this->Lift(6);
    this->MoveBy({-27, -22});
    EXPECT_EQ(this->rules_.TakeEvents("move"), "move 6 1");
    this->touch_.Up();
    this->ExpectToSettle();
    EXPECT_EQ(this->Corner(6), Point(0, 0));
    this->ExpectRightData();
}

TYPED_TEST(ItemTouchInGrid, OtherItemsStayInRowsOfUnequalHeight) {
    this->provider_.Fill(40);
    // In every second row, the second item is higher than the others.
    for (size_t i = 1; i < 40; i += 8) {
        this->provider_.items[i].size = 35;
    }
    this->TouchFixtureWith<TypeParam>::Show();
    this->Bind(this->expand_, this->list_);
    this->RunUntilIdle();
    this->Lift(2);
    for (int i = 0; i < 10; ++i) {
        this->MoveBy({0, 5});
        EXPECT_EQ(this->View(0).GetTop(), 0);
    }
    EXPECT_GT(this->Owner(2).GetPosition(), 3);  // the dragged item has left the first row
}

TYPED_TEST(ItemTouchInGrid, TwoMovesInSameFrameChangePlacesOnce) {
    this->list_.SetIsFixedSize(true);  // no layout is requested between the two moves
    this->Open();
    this->Lift(5);
    this->touch_.Move(this->finger_ += Point(27, 0));
    this->MoveBy({1, 0});
    EXPECT_EQ(this->rules_.TakeEvents("move"), "move 5 6");
}

TYPED_TEST(ItemTouchInGrid, NextItemTakesPlaceOfSwipedItem) {
    this->Open();
    this->Pull({30, 30}, {12, 0});
    this->MoveBy({48, 0});
    EXPECT_EQ(this->Corner(5), Point(85, 20));
    this->Drop();
    this->ExpectToSettle();
    EXPECT_EQ(this->rules_.TakeEvents(), "select 5 swipe, swiped 5 right");
    EXPECT_EQ(this->Corner(6), Point(25, 20));
}

TYPED_TEST(ItemTouchInGrid, ItemHeldBeyondEdgeMovesOnThroughData) {
    this->Open(200);
    this->Lift(13);
    for (const float offset : {25, -90}) {
        SCOPED_TRACE(offset);
        const int before = this->Owner(13).GetLayoutPosition();
        this->MoveBy({0, offset});
        for (int frame = 0; frame < 100; ++frame) {
            this->Tick();
            ASSERT_EQ(this->Corner(13), this->finger_ - Point(10, 10)) << frame;
        }
        // The item has moved on by at least four rows of four items.
        EXPECT_GE(std::abs(this->Owner(13).GetLayoutPosition() - before), 16);
    }
    this->touch_.Up();
    this->ExpectToSettle();
    this->ExpectRightData();
}

TYPED_TEST(ItemTouchInGrid, ListSettlesAfterRandomGesturesAndDataChanges) {
    VectorProvider& provider = this->provider_;
    provider.recordsCalls = false;
    std::mt19937 random(1);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    const auto anyShown = [&]() -> ItemOwner& {
        const auto owners = this->OwnersIn(this->list_);
        return *owners.at(below(owners.size()));
    };
    provider.Fill(200);
    for (ListItem& item : provider.items) {
        item.size = 15 + below(20);
    }
    this->Show();
    this->Bind(this->expand_, this->list_);
    for (int round = 0; round < 30 && !this->HasFailure(); ++round) {
        SCOPED_TRACE(round);
        this->list_.SetIsFixedSize(below(2) == 0);
        this->list_.SetItemAnimation(below(3) > 0 ? &this->defaultAnimation_ : nullptr);
        for (int gesture = 0; gesture < 3; ++gesture) {
            this->Down(Point(below(100), below(100)));
            if (below(2) == 0) {
                this->expand_.StartDrag(anyShown());
            }
            for (int step = 0; step < 8; ++step) {
                const int position = std::max(0, anyShown().GetAbsoluteProviderPosition());
                switch (below(12)) {
                    case 0:
                        provider.Insert(position);
                        break;
                    case 1:
                        provider.Remove(position);
                        break;
                    case 2:
                        provider.Change(position);
                        break;
                }
                this->touch_.Move(this->finger_ += Point(below(61) - 30, below(41) - 20));
                if (below(3) > 0) {
                    this->Tick(std::chrono::milliseconds(below(40)));
                }
            }
            this->touch_.Up();
        }
        this->ExpectToSettle();
        this->ExpectRightData();
    }
}

// Binding and lifetimes. --------------------------------------------------------------------------

TEST_F(ItemTouchBinding, NewExpanderReplacesPreviousExpander) {
    Open();
    EXPECT_EQ(list_.GetDragMode(), DragMode::BOTH);
    Rules otherRules(&provider_);
    otherRules.SetItemViewSwipeEnabled(false);
    auto other = std::make_unique<UIItemTouchExpand>(otherRules);
    Bind(*other, list_);
    EXPECT_EQ(list_.GetDragMode(), DragMode::VERTICAL);
    EXPECT_EQ(expand_.GetListComponent(), nullptr);

    // The new expander allows no swipes, but drags.
    Pull({20, 30}, {60, 0});
    touch_.Up();
    list_.ScrollToPosition(20);
    RunUntilIdle();
    Lift(20);
    touch_.Up();
    EXPECT_EQ(rules_.TakeEvents(), "");
    EXPECT_EQ(otherRules.TakeEvents(), "select 20 drag");

    // Without an expander, the list can only be dragged along its axis.
    MakeHorizontal();
    list_.SetDragMode(DragMode::BOTH);
    other.reset();
    EXPECT_EQ(list_.GetItemTouchExpand(), nullptr);
    EXPECT_EQ(list_.GetDragMode(), DragMode::HORIZONTAL);
    ExpectToSettle();
}

TEST_F(ItemTouchBinding, ExpanderTakesLongClicksOfItemsButNotClicks) {
    Show(10);
    View(1).SetOnClickCallback(EventRecorder("click"));
    View(1).SetOnLongClickCallback(EventRecorder("long click"));
    Bind(expand_, list_);
    Lift(1);
    touch_.Up();
    RunUntilIdle();
    touch_.Tap({50, 30});
    EXPECT_EQ(TakeEvents(), "click");
    EXPECT_EQ(rules_.TakeEvents(), "select 1 drag");

    UIComponent& inner = Add(static_cast<ItemView&>(View(2)), {0, 0, 100, 20});
    inner.SetOnLongClickCallback(EventRecorder("inner long click"));
    Draw();
    touch_.Down({50, 50});
    Advance(600ms);
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "inner long click");
    EXPECT_EQ(rules_.TakeEvents(), "");
}

TEST_F(ItemTouchBinding, UnboundExpanderReturnsItemsAndCanBeBoundAgain) {
    Open();
    // Item 0 slides off the list.
    Pull({20, 10}, {60, 0});
    Drop();
    AdvanceAnimators(200);
    // Item 3 slides back to its place.
    expand_.StartSwipe(Owner(3));
    Down({20, 70});
    touch_.Move({30, 70});
    touch_.Move({50, 70});
    touch_.Up();
    // The finger drags item 1.
    expand_.StartDrag(Owner(1));
    Pull({50, 30}, {0, 15});
    ASSERT_EQ(Corner(1), Point(0, 35));
    while (Corner(0).x < 100) {
        Tick(1ms);
    }
    ASSERT_EQ(rules_.TakeEvents("swiped"), "");  // the swipe of item 0 is not reported yet

    expand_.BoundToListContainer(nullptr);
    ExpectAtRest();
    expand_.BoundToListContainer(&list_);
    Drop();
    ExpectToSettle();
    Lift(2);
    EXPECT_EQ(rules_.TakeEvents(), "select 2 drag");
}

/// For tests that release a list and the objects that belong to it. They use the list in `Pieces`
/// instead of `list_`.
class ItemTouchLifetimes : public ItemSwipe {
protected:
    enum Piece { LIST, ITEMS, EXPANDER, RULES, ANIMATION, PIECE_COUNT };

    struct Pieces {
        void Release(int piece) {
            switch (piece) {
                case LIST:
                    return list.reset();
                case ITEMS:
                    return provider.owners.clear();
                case EXPANDER:
                    return expand.reset();
                case RULES:
                    return rules.reset();
                default:
                    return animation.reset();
            }
        }

        VectorProvider provider;
        HoldingPool pool;
        UIListLinearLayoutManager manager;
        HostOwned<UIListComponent> list = MakeHostOwned<UIListComponent>();
        HostOwned<Rules> rules = MakeHostOwned<Rules>(&provider);
        HostOwned<UIItemTouchExpand> expand = MakeHostOwned<UIItemTouchExpand>(*rules);
        HostOwned<UIItemAnimation> animation = MakeHostOwned<UIDefaultItemAnimation>();
    };

    ItemTouchLifetimes() {
        list_.SetUnderOverCanvas(nullptr, nullptr);
        root_.RemoveComponent(&list_);
    }

    void Open(Pieces& pieces) {
        UIListComponent& list = *pieces.list;
        Place(root_, list, {0, 0, 100, 100});
        list.SetListCachedPool(&pieces.pool);
        list.SetListLayoutManager(&pieces.manager);
        list.SetItemAnimation(pieces.animation.get());
        list.SetUnderOverCanvas(&under_, &over_);
        pieces.provider.Fill(20);
        list.SetProvider(&pieces.provider);
        Bind(*pieces.expand, list);
        RunUntilIdle();
    }
    void ExpectItemsFree(const Pieces& pieces) {
        RunUntilIdle();
        for (const auto& owner : pieces.provider.owners) {
            EXPECT_TRUE(owner->IsRecyclable());
            EXPECT_EQ(owner->view->GetTranslationY(), 0);
        }
    }
};

TEST_F(ItemTouchLifetimes, ObjectsMayBeReleasedInAnyOrderDuringGestures) {
    std::array<int, PIECE_COUNT> order{LIST, ITEMS, EXPANDER, RULES, ANIMATION};
    do {
        SCOPED_TRACE(testing::PrintToString(order));
        Pieces pieces;
        Open(pieces);
        Pull({20, 90}, {60, 0});
        touch_.Up();
        Down({20, 30});
        pieces.expand->StartDrag(*OwnersIn(*pieces.list).at(1));
        Slide({0, 25});
        ASSERT_TRUE(pieces.list->IsListAnimating() && pieces.expand->HasRecoverAnimation());
        for (const int piece : order) {
            pieces.Release(piece);
            MoveBy({0, 7});
        }
        touch_.Up();
        ExpectItemsFree(pieces);
    } while (std::ranges::next_permutation(order).found);
}

TEST_F(ItemTouchLifetimes, CallbacksMayUnbindExpanderOrReleaseObjects) {
    for (const std::string hook : {"select", "over", "choose", "move", "swiped"}) {
        for (int piece = 0; piece <= PIECE_COUNT; ++piece) {
            const bool unbinds = piece == PIECE_COUNT;  // and releases nothing
            SCOPED_TRACE(testing::Message() << hook << " " << piece);
            Pieces pieces;
            Open(pieces);
            int calls = 0;
            pieces.rules->after = [&](const std::string& calledHook) {
                if (calledHook == hook && ++calls == 1) {
                    unbinds ? pieces.expand->BoundToListContainer(nullptr) : pieces.Release(piece);
                }
            };
            if (hook == "select" || hook == "swiped") {
                // Swipe two items off the list.
                for (const float y : {30, 70}) {
                    Pull({20, y}, {60, 0});
                    touch_.Up();
                }
            } else {
                // Drag an item over the next two.
                Down({20, 30});
                AwaitLongPress(*OwnersIn(*pieces.list).at(1)->view);
                Slide({0, 25});
                MoveBy({0, 20});
                Drop();
            }
            ExpectItemsFree(pieces);
            EXPECT_GE(calls, 1);
            // A released object may still be called until the message of the release ends.
            if (unbinds) {
                EXPECT_EQ(calls, 1);
            }
        }
    }
}

// Without a gesture. ------------------------------------------------------------------------------

TEST_F(ItemTouchRules, MovementFlagsHoldByteForEachState) {
    // From the left: the directions of drags, those of swipes, and both together.
    EXPECT_EQ(Callback::MarkMovementFlags(UP | DOWN, LEFT | RIGHT), 0x030C0Fu);
    EXPECT_EQ(Callback::MarkFlag(5, UP), 0x100u);  // a shift by 5 * 8 bits wraps around at 32
}

TEST_F(ItemTouchRules, MovementFlagsConvertBetweenRelativeAndAbsolute) {
    const struct {
        unsigned relative, leftToRight, rightToLeft;
    } cases[] = {
        {0x001010, 0x000404, 0x000808},        // START to swipe
        {0x211233, 0x09060F, 0x050A0F},        // END and UP to drag, START and DOWN to swipe
        {0xFF0303C3, 0xFF0303C3, 0xFF0303C3},  // UP, DOWN, and bits without a meaning: all stay
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Callback::ConvertToAbsoluteDirection(c.relative, LAYOUT_DIRECTION_LTR),
                  c.leftToRight);
        EXPECT_EQ(Callback::ConvertToAbsoluteDirection(c.relative, LAYOUT_DIRECTION_RTL),
                  c.rightToLeft);
        EXPECT_EQ(Callback::ConvertToRelativeDirection(c.leftToRight, LAYOUT_DIRECTION_LTR),
                  c.relative);
        EXPECT_EQ(Callback::ConvertToRelativeDirection(c.rightToLeft, LAYOUT_DIRECTION_RTL),
                  c.relative);
    }
}

TEST_F(ItemTouchRules, DefaultDropTargetIsItemPassedFurthest) {
    constexpr int NO_TARGET = -1;
    std::array<ItemOwner, 9> cells;  // three rows of three
    std::vector<UIComponentOwner*> candidates{nullptr};
    for (int i = 0; i < 9; ++i) {
        Place(root_, *cells[i].view, {i % 3 * 20, i / 3 * 20, 20, 20});
        candidates.push_back(&cells[i]);
    }
    Draw();
    // The finger has moved the corner of the dragged cell to (x, y). A cell can be the target if
    // the dragged one has passed its far edge, on either axis. The target is the one that was
    // passed furthest. All cells of a row, or of a column, are passed equally far: the first of
    // them is the target.
    const struct {
        const char* name;
        int dragged, x, y, target;
    } cases[] = {
        {"the middle cell in its place", 4, 20, 20, NO_TARGET},
        {"down to the far edge of the last row", 4, 20, 40, NO_TARGET},
        {"down past the last row", 4, 20, 41, 6},
        {"up to the far edge of the first row", 4, 20, 0, NO_TARGET},
        {"up past the first row", 4, 20, -1, 0},
        {"right past the last column", 4, 41, 20, 2},
        {"further to the right than down", 4, 45, 42, 2},
        {"further down than to the right", 4, 42, 45, 6},
        {"further to the left than down", 4, -5, 42, 0},
        {"the first cell down past two rows", 0, 0, 45, 3},
        {"the last cell up past two rows", 8, 40, -5, 3},
        {"the last cell to the left past a column", 8, 15, 40, 1},
        {"the last cell where nothing lies", 8, 45, 45, NO_TARGET},
        {"down as far as possible", 4, 20, INT_MAX, 6},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Callback::ChooseDropTargetBase(cells[c.dragged], candidates, c.x, c.y),
                  c.target == NO_TARGET ? nullptr : &cells[c.target])
            << c.name;
    }
    cells[4].view.reset();
    EXPECT_EQ(Callback::ChooseDropTargetBase(cells[4], candidates, 45, 45), nullptr);
    EXPECT_EQ(Callback::ChooseDropTargetBase(cells[3], {&cells[4]}, 45, 45), nullptr);
}

TEST_F(ItemTouchRules, OtherLayoutManagersScrollToTargetAtPadding) {
    struct Manager : UIListLayoutManager {
        bool CanScrollVertically() const override { return true; }
        void ScrollToPosition(int position) override { scrolledTo = position; }
        int scrolledTo = -1;
    } manager;
    list_.SetListLayoutManager(&manager);
    list_.SetPadding(0, 5, 0, 10);
    ItemOwner item, target;
    Place(root_, *target.view, {0, 0, 100, 20});
    // The list scrolls if the target begins at 5 or before, or ends at 100 - 10 or behind.
    for (const auto& [top, scrolledTo] : {std::pair{5, 7}, {6, -1}, {69, -1}, {70, 7}}) {
        target.view->SetPositionY(top);
        Draw();
        manager.scrolledTo = -1;
        Callback::OnMoved(list_, item, /*fromPosition=*/6, target, /*toPosition=*/7, /*x=*/0,
                          /*y=*/0);
        EXPECT_EQ(manager.scrolledTo, scrolledTo) << top;
    }
}

TEST_F(ItemTouchRules, RecoveriesTakeDurationsOfItemAnimation) {
    const auto durations = [this] {
        const auto of = [this](int type) {
            return Callback::GetAnimationDuration(list_, type, 0, 0);
        };
        return std::array{of(RECOVER_TYPE_SWIPED), of(RECOVER_TYPE_SWIPE_BACK),
                          of(RECOVER_TYPE_DRAG)};
    };
    EXPECT_EQ(durations(), (std::array<long, 3>{250, 250, 200}));
    list_.SetItemAnimation(&animation_);
    animation_.SetRemoveDuration(7);
    animation_.SetMoveDuration(9);
    EXPECT_EQ(durations(), (std::array<long, 3>{7, 7, 9}));
}

TEST_F(ItemTouchRules, ScrollTowardsDraggedItemSpeedsUp) {
    const auto scrollStep = [this](int itemSize, int overflow, int ms) {
        return rules_.InterpolateOutOfBoundsScroll(list_, itemSize, overflow, /*totalSize=*/2000,
                                                   ms);
    };
    // An item that is outside as a whole scrolls the list by up to 2000 / 40 = 50 pixels in a
    // frame. The list reaches this speed after 2000 ms.
    for (const int itemSize : {0, 20}) {
        for (const auto& [ms, step] : {std::pair{0, 1}, {1000, 1}, {2000, 50}, {60000, 50}}) {
            for (const int overflow : {INT_MIN, -20, 20, INT_MAX}) {
                EXPECT_EQ(scrollStep(itemSize, overflow, ms), overflow > 0 ? step : -step);
            }
        }
    }
    // An item that sticks out by a 20th scrolls the list more slowly, by 1 - 0.95^5 of 50 pixels.
    EXPECT_EQ(scrollStep(/*itemSize=*/20, /*overflow=*/1, /*ms=*/2000), 11);
    EXPECT_EQ(scrollStep(/*itemSize=*/20, /*overflow=*/0, /*ms=*/2000), -1);  // never 0
}

/// A recovery that slides an item from (10, 0) to (300, 0), and is halfway there.
class ItemRecovery : public ItemSwipe {
protected:
    ItemRecovery() {
        item_.view->SetTranslationY(7);
        item_.SetIsRecyclable(false);  // the recovery must not undo this call
        recovery_->SetAnimationEndCallback(
            [](const auto&, auto&, bool& pendingClear) { pendingClear = true; });
        recovery_->SetDuration(200);
        recovery_->Start();
        AdvanceAnimators(100);
        recovery_->Update();
    }
    void RunToEnd() { Tick(100ms); }
    void ExpectItemAtTarget() {
        recovery_->Update();
        EXPECT_EQ(recovery_->GetX(), 300);
    }
    /// Releases the recovery. Then only the call in the constructor keeps the item from being
    /// recycled.
    void ExpectToUnlockItem() {
        recovery_.reset();
        EXPECT_FALSE(item_.IsRecyclable());
        item_.SetIsRecyclable(true);
        EXPECT_TRUE(item_.IsRecyclable());
        RunUntilIdle();
    }

    ItemOwner item_;
    std::shared_ptr<UIRecoverAnimation> recovery_ = std::make_shared<UIRecoverAnimation>(
        item_, RECOVER_TYPE_SWIPED, ITME_TOUCH_SWIPE_STATE, /*startX=*/10, /*startY=*/0,
        /*targetX=*/300, /*targetY=*/0);
};

TEST_F(ItemRecovery, RecoveryKeepsTranslationOnAxisThatItDoesNotMove) {
    EXPECT_EQ(Point(recovery_->GetX(), recovery_->GetY()), Point(155, 7));
}

TEST_F(ItemRecovery, EndedRecoveryCallsItsCallback) {
    RunToEnd();
    ExpectItemAtTarget();
    EXPECT_TRUE(recovery_->IsEnd());
    EXPECT_TRUE(recovery_->IsPendingClear());  // set by the callback
    recovery_->Cancel();                       // has no effect any more
    ExpectToUnlockItem();
}

TEST_F(ItemRecovery, OverriddenRecoveryEndsWithoutCallback) {
    recovery_->SetOverridden(true);
    RunToEnd();
    ExpectItemAtTarget();
    EXPECT_TRUE(recovery_->IsEnd());
    EXPECT_FALSE(recovery_->IsPendingClear());
    ExpectToUnlockItem();
}

TEST_F(ItemRecovery, CancelledRecoveryGoesToTargetWithoutEnding) {
    recovery_->Cancel();
    ExpectItemAtTarget();
    EXPECT_FALSE(recovery_->IsEnd());
    EXPECT_FALSE(recovery_->IsPendingClear());
    recovery_->Cancel();  // has no effect any more
    ExpectToUnlockItem();
}

TEST_F(ItemRecovery, DestroyedRecoveryUnlocksItem) {
    ExpectToUnlockItem();
}

}  // namespace
}  // namespace KIVO::QOR
