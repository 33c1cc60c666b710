// Tests of the mouse wheel over each kind of scroller. Most scrollers lie in a page that the wheel
// can scroll too. The first component that a turn scrolls gets all further turns, even at the end
// of its content, until the wheel rests or the pointer moves away (see WheelLock).
#include <chrono>

#include "gtest/gtest.h"
#include "qor/component/drag_jni_listener.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/layout_fixture.h"
#include "testing/list_items.h"
#include "testing/mouse_wheel.h"
#include "testing/square_rows.h"
#include "testing/text_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

const RectT<int> UPPER_HALF{0, 0, 200, 100};

class WheelTest : public TextFixture {
protected:
    WheelTest() { Add(content_, {0, 900, 200, 100}); }  // at the end of the page

    /// Turns the wheel at `pointer_`, so that the content moves right and down by these pixels.
    /// Returns whether the turn was consumed.
    bool Turn(float right, float down) {
        const float pixelsPerStep = 3 * 64;  // the density, and the vp of a step
        const bool consumed = root_.DispatchMouseEvent(
            WheelAt(pointer_, down / pixelsPerStep, right / pixelsPerStep));
        Draw();
        return consumed;
    }
    void TurnTwentyTimes(float down) {
        for (int i = 0; i < 20; ++i) {
            Turn(0, down);
        }
    }

    UIListComponent& AddList(UIComponentContainer& parent, const RectT<int>& rect,
                             int itemSize = 20) {
        auto& provider = Make<VectorProvider>();
        auto& list = Add<UIListComponent>(parent, rect);
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
        provider.Fill(20);
        for (ListItem& item : provider.items) {
            item.size = itemSize;
        }
        list.SetProvider(&provider);
        return list;
    }

    /// Expects that the wheel scrolls only `inner` up to the end of its content, and the page after
    /// a rest. While `inner` is disabled, the page scrolls at once. Removes the page afterwards.
    void ExpectToScrollFirst(UIComponent& inner) {
        RunUntilIdle();
        ExpectPageToScrollWhileDisabled(inner);
        ExpectToScrollOnlyByTurns(inner);
        ExpectToKeepWheelAtEndUntilRest(inner);
        root_.RemoveComponent(&page_);
    }
    void ExpectPageToScrollWhileDisabled(UIComponent& inner) {
        inner.SetEnabled(false);
        // The page gets the turns in both directions.
        Turn(0, -20);
        Turn(0, 20);
        Turn(0, -20);
        EXPECT_EQ(inner.GetScrollY(), 0);
        EXPECT_EQ(page_.GetScrollY(), 20);
        inner.SetEnabled(true);
        page_.ScrollTo(0, 0);
        Rest();
    }
    void ExpectToScrollOnlyByTurns(UIComponent& inner) {
        EXPECT_TRUE(Turn(0, -20));
        Advance(50ms);
        EXPECT_TRUE(Turn(0, -20));
        const int offset = TruncToInt(40 * inner.GetRotationSensitivity());
        EXPECT_EQ(inner.GetScrollY(), offset);
        Advance(100ms);
        RunUntilIdle();
        EXPECT_EQ(inner.GetScrollY(), offset);
        Rest();
        EXPECT_FALSE(Turn(-20, 0));  // nothing here scrolls sideways
    }
    void ExpectToKeepWheelAtEndUntilRest(UIComponent& inner) {
        for (int last = 0; last != inner.GetScrollY();) {  // until the end of the content
            last = inner.GetScrollY();
            EXPECT_TRUE(Turn(0, -20));
        }
        EXPECT_EQ(page_.GetScrollY(), 0);
        Rest();
        // After the rest, the page gets the turns in both directions.
        const int end = inner.GetScrollY();
        Turn(0, -20);
        EXPECT_EQ(page_.GetScrollY(), 20);
        Turn(0, 10);
        EXPECT_EQ(page_.GetScrollY(), 10);
        EXPECT_EQ(inner.GetScrollY(), end);
        Rest();
    }

    /// Expects that the page scrolls when the wheel turns over this component. Removes the
    /// component afterwards.
    void ExpectPageToScrollOver(UIComponent& underPointer, const char* name) {
        SCOPED_TRACE(name);
        RunUntilIdle();
        EXPECT_TRUE(Turn(0, -20));
        EXPECT_EQ(page_.GetScrollY(), 20);
        content_.RemoveComponent(&underPointer);
        page_.ScrollTo(0, 0);
        Rest();
    }

    /// Lets the wheel rest, which ends its lock.
    void Rest() {
        Advance(1000ms);
        RunUntilIdle();
    }

    Vector2<float> pointer_{100, 20};
    UIScrollView& page_ = Add<UIScrollView>(root_, {0, 0, 200, 200});
    UIComponentContainer& content_ = Add<UIComponentContainer>(page_, {0, 0, 200, 1000});
};

TEST_F(WheelTest, ScrollViewScrollsBeforePage) {
    auto& view = Add<UIScrollView>(content_, UPPER_HALF);
    view.AddComponent(&Make<Tile>(200, 400));
    ExpectToScrollFirst(view);
}

TEST_F(WheelTest, ListContainerScrollsBeforePage) {
    auto& list = Add<UIListContainer>(content_, UPPER_HALF);
    list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list.SetProvider(&Make<SquareRows>());
    ExpectToScrollFirst(list);
}

TEST_F(WheelTest, ListComponentScrollsBeforePage) {
    ExpectToScrollFirst(AddList(content_, UPPER_HALF));
}

TEST_F(WheelTest, TextScrollsBeforePage) {
    UIText& text = MakeText(u"A\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA");
    text.SetMultipleLine(true, /*updateConversion=*/true);
    text.SetScrollable(true);
    Place(content_, text, UPPER_HALF);
    ExpectToScrollFirst(text);
}

TEST_F(WheelTest, HeaderShrinksBeforePageScrolls) {
    auto& coordinator = Add<UINestedScrollCoordinator>(content_, UPPER_HALF);
    Tile& header = Make<Tile>(200, 90);
    header.SetMinHeight(30);
    UIDirectionalLayoutConfig sizedByContent;
    coordinator.AddComponent(&header, &sizedByContent);
    ExpectToScrollFirst(coordinator);
}

TEST_F(WheelTest, NestedViewSharesTurnsWithHeaderWithoutRest) {
    pointer_ = {100, 90};
    auto& coordinator = Add<UINestedScrollCoordinator>(content_, UPPER_HALF);
    Tile& header = Make<Tile>(200, 40);
    header.SetMinHeight(10);
    UIDirectionalLayoutConfig sizedByContent;
    coordinator.AddComponent(&header, &sizedByContent);
    auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, 100});
    view.AddComponent(&Make<Tile>(200, 150));
    RunUntilIdle();
    // The header shrinks and the view scrolls. On the way back, both return.
    TurnTwentyTimes(-10);
    EXPECT_EQ(header.GetHeight(), 10);
    EXPECT_GT(view.GetScrollY(), 0);
    TurnTwentyTimes(10);
    EXPECT_EQ(view.GetScrollY(), 0);
    EXPECT_EQ(header.GetHeight(), 40);
}

TEST_F(WheelTest, NestedViewPassesTurnsOnToPageWithoutRest) {
    auto& view = Add<UINestedScrollView>(content_, {0, 100, 200, 100});
    view.AddComponent(&Make<Tile>(200, 150));
    pointer_ = {100, 150};
    RunUntilIdle();
    TurnTwentyTimes(-20);
    // Of the 400 pixels, the view takes the 50 that it can scroll, and the page the others.
    EXPECT_EQ(view.GetScrollY(), 50);
    EXPECT_EQ(page_.GetScrollY(), 350);
}

TEST_F(WheelTest, HeaderAndContentScrollTogetherWhereverPointerIs) {
    // The header is 40 high, and shrinks to 10. So the pointer is over the content at 90, over the
    // header at 5, and over one after the other at 20. Content of 75 fits under the small header,
    // but not under the large one.
    for (const auto& [pointerY, height] :
         {std::pair{90, 50}, {90, 75}, {90, 150}, {20, 150}, {5, 150}}) {
        SCOPED_TRACE(testing::Message() << pointerY << ", " << height);
        pointer_.y = pointerY;
        auto& coordinator = Add<UINestedScrollCoordinator>(content_, UPPER_HALF);
        Tile& header = Make<Tile>(200, 40);
        header.SetMinHeight(10);
        UIDirectionalLayoutConfig sizedByContent;
        coordinator.AddComponent(&header, &sizedByContent);
        UIStackLayoutConfig config;
        auto& hidden = Add<UINestedScrollView>(coordinator, {0, 0, 200, MATCH_PARENT});
        hidden.AddComponent(&Make<Tile>(200, 500), &config);
        RunUntilIdle();
        hidden.SetVisibility(UIComponent::HIDDEN);  // like the page of another tab
        auto& view = Add<UINestedScrollView>(coordinator, {0, 0, 200, MATCH_PARENT});
        view.AddComponent(&Make<Tile>(200, height), &config);
        RunUntilIdle();

        // The wheel turns down and back up, first without a rest in between, and then with rests.
        for (const bool withoutRest : {true, false}) {
            for (const float offset : {-10, 10}) {
                for (int i = 0; i < 15; ++i) {
                    Turn(0, offset);
                }
                EXPECT_EQ(header.GetHeight(), offset < 0 ? 10 : 40);
                // The small header leaves 90 pixels for the content.
                EXPECT_EQ(view.GetScrollY(), offset < 0 ? std::max(height - 90, 0) : 0);
                EXPECT_EQ(page_.GetScrollY(), 0);
                if (!withoutRest) {
                    Rest();
                }
            }
        }

        // When both are at their ends, the page scrolls.
        coordinator.ScrollTo(0, 30);
        RunUntilIdle();
        view.ScrollTo(0, 1000);
        Turn(0, -20);
        EXPECT_EQ(page_.GetScrollY(), 20);
        page_.ScrollTo(0, 0);
        Rest();
        content_.RemoveComponent(&coordinator);
    }
}

TEST_F(WheelTest, PageScrollsWhenNestedViewsAreAtEnd) {
    // The inner view fits into the outer one, or the outer one can scroll.
    for (const int height : {50, 150}) {
        SCOPED_TRACE(height);
        auto& outer = Add<UINestedScrollView>(content_, UPPER_HALF);
        auto& inner = Add<UINestedScrollView>(outer, {0, 0, 200, height});
        inner.AddComponent(&Make<Tile>(200, 30));
        RunUntilIdle();
        outer.ScrollTo(0, 1000);
        Turn(0, -20);
        EXPECT_EQ(page_.GetScrollY(), 20);
        page_.ScrollTo(0, 0);
        Rest();
        content_.RemoveComponent(&outer);
    }
}

TEST_F(WheelTest, ListScrollsBeforePageOverNestedViewInRow) {
    UIListComponent& list = AddList(content_, UPPER_HALF);
    RunUntilIdle();
    auto& row = static_cast<UIComponentContainer&>(*list.GetChildAt(0));
    auto& view = Add<UINestedScrollView>(row, {0, 0, 200, row.GetHeight()});
    view.AddComponent(&Make<Tile>(200, 5));
    pointer_ = {100, 5};
    RunUntilIdle();
    Turn(0, -20);
    EXPECT_EQ(list.GetScrollY(), 20);
    EXPECT_EQ(page_.GetScrollY(), 0);
}

TEST_F(WheelTest, WheelDoesNotScrollPageUnderDialog) {
    Add(root_, {50, 0, 100, 100});  // the dialog, which covers the pointer
    RunUntilIdle();
    EXPECT_FALSE(Turn(0, -20));
    EXPECT_EQ(page_.GetScrollY(), 0);
}

TEST_F(WheelTest, NewDialogScrollsOnlyAfterWheelRests) {
    RunUntilIdle();
    Turn(0, -20);
    auto& dialog = Add<UIScrollView>(root_, {0, 0, 200, 200});
    dialog.AddComponent(&Make<Tile>(200, 1000));
    Draw();
    Turn(0, -20);
    EXPECT_EQ(page_.GetScrollY(), 20);
    EXPECT_EQ(dialog.GetScrollY(), 0);
    Rest();
    Turn(0, -20);
    EXPECT_EQ(dialog.GetScrollY(), 20);
}

TEST_F(WheelTest, TurnAcrossRowScrollsPageAtOnce) {
    auto& row = Add<UIScrollView>(content_, UPPER_HALF);
    row.AddComponent(&Make<Tile>(400, 100));
    RunUntilIdle();
    // The row scrolls sideways and the page down, without a rest in between.
    Turn(-20, 0);
    Turn(0, -20);
    EXPECT_EQ(page_.GetScrollY(), 20);
    Turn(-20, 0);
    EXPECT_EQ(row.GetScrollX(), 40);
}

TEST_F(WheelTest, MouseListenerDoesNotLockWheel) {
    root_.SetOnMouseCallback([](auto&&...) { return true; });
    RunUntilIdle();
    EXPECT_TRUE(Turn(0, 20));
    Turn(0, -20);
    EXPECT_EQ(page_.GetScrollY(), 20);
}

TEST_F(WheelTest, WheelStopsAtEndsDespiteRebound) {
    const auto expectToStop = [this](UIComponent& scroller) {
        RunUntilIdle();
        // Beyond the start, and beyond the end.
        for (const float step : {20, -500}) {
            for (int i = 0; i < 3; ++i) {
                Turn(0, step);
                EXPECT_EQ(scroller.GetOverscroll(), Vector2<int>());
            }
            const int end = scroller.GetScrollY();
            EXPECT_EQ(end == 0, step > 0);
            Advance(100ms);
            RunUntilIdle();
            EXPECT_EQ(scroller.GetScrollY(), end);
        }
        root_.RemoveComponent(&scroller);
    };
    UIListComponent& list = AddList(root_, UPPER_HALF);
    list.SetReboundEffect(true);
    expectToStop(list);

    auto& container = Add<UIListContainer>(root_, UPPER_HALF);
    container.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    container.SetProvider(&Make<SquareRows>());
    container.SetReboundEffect(true);
    expectToStop(container);

    auto& view = Add<UIScrollView>(root_, UPPER_HALF);
    view.AddComponent(&Make<Tile>(200, 400));
    view.SetReboundEffect(true);
    expectToStop(view);
}

TEST_F(WheelTest, ListSticksOnceWheelRests) {
    UIListComponent& list = AddList(root_, {0, 0, 200, 50});
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list);
    RunUntilIdle();
    Turn(0, -10);
    Advance(50ms);
    Turn(0, -10);
    EXPECT_EQ(list.GetScrollY(), 20);
    Advance(100ms);
    RunUntilIdle();
    EXPECT_EQ(list.GetScrollY(), 25);  // moves item 2, from 40 to 60, to the middle of the list
}

TEST_F(WheelTest, SlowNotchesAddUpOverStickingList) {
    UIListComponent& list = AddList(root_, {0, 0, 200, 50});
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list);
    RunUntilIdle();
    Turn(0, -20);
    Rest();
    EXPECT_EQ(list.GetScrollY(), 25);  // item 2 is in the middle

    // After a turn of less than half an item, the list slides back. But two such turns in the same
    // direction add up: the third and the fourth turn lead to the next item. After the fifth, the
    // list slides back again.
    for (const int offset : {-6, 6, -6, -6, -6}) {
        Turn(0, offset);
        Advance(100ms);
        RunUntilIdle();
    }
    EXPECT_EQ(list.GetScrollY(), 45);  // an item further

    // With a rest after each one, they do not add up.
    for (int notch = 0; notch < 5; ++notch) {
        Rest();
        Turn(0, -6);
    }
    Rest();
    EXPECT_EQ(list.GetScrollY(), 45);
}

TEST_F(WheelTest, AlternatingNotchesAddUpInRowAndColumn) {
    // The items of the row are 200 wide, and the first one holds the column. Its items are 20 high.
    UIListComponent& row = AddList(root_, {0, 0, 200, 50}, /*itemSize=*/200);
    row.GetListLayoutManager()->SetLayoutOrientation(UILayoutManager::HORIZONTAL);
    RunUntilIdle();
    auto& column =
        AddList(*QorDynamicCast<UIComponentContainer>(row.GetChildAt(0)), {0, 0, 200, 50});
    UILinearStickHelper helpers[2];
    helpers[0].BoundToListContainer(&row);
    helpers[1].BoundToListContainer(&column);
    RunUntilIdle();
    Turn(0, -20);
    Rest();
    ASSERT_EQ(column.GetScrollY(), 25);
    for (int notch = 0; notch < 4; ++notch) {  // each is less than half an item
        for (const auto& [right, down] : {std::pair{0, -6}, {-30, 0}}) {
            Turn(right, down);
            for (auto time = 0ms; time < 250ms; time += 10ms) {
                Tick(10ms);
            }
        }
    }
    Rest();
    // Two notches of the column are more than half an item, so each second one leads to the next
    // item. In the row, it takes all four notches.
    EXPECT_EQ(column.GetScrollY(), 25 + 2 * 20);
    EXPECT_EQ(row.GetScrollX(), 200);
}

TEST_F(WheelTest, HorizontalListFollowsWheelInBothLayoutDirections) {
    for (const bool mirrored : {false, true}) {
        auto& manager = Make<UIListLinearLayoutManager>();
        manager.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
        UIListComponent& list = AddList(root_, {0, 0, 200, 100});
        list.SetLayoutDirection(mirrored ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list.SetListLayoutManager(&manager);
        RunUntilIdle();

        // The list is at its start, so it consumes only turns towards its end.
        const float towardsEnd = mirrored ? 20 : -20;
        EXPECT_FALSE(Turn(-towardsEnd, 0));
        EXPECT_FALSE(Turn(0, -20));
        EXPECT_TRUE(Turn(towardsEnd, 0));
        EXPECT_TRUE(Turn(-towardsEnd, 0));  // back to the start
        Rest();
        EXPECT_FALSE(Turn(-towardsEnd, 0));
        root_.RemoveComponent(&list);
    }
}

TEST_F(WheelTest, FingerTakesListOverFromWheel) {
    UIListComponent& list = AddList(root_, {0, 0, 200, 100});
    TouchPlayer touch(Window());
    RunUntilIdle();
    Turn(0, -20);  // the wheel begins to scroll
    touch.Down({100, 90});
    for (int y = 80; y >= 40; y -= 10) {
        touch.Move({100, static_cast<float>(y)});
        Advance(50ms);
    }
    EXPECT_EQ(list.GetListScrollState(), UIComponent::ScrollState::DRAGGING);
    const int dragged = list.GetScrollY();
    // The finger has scrolled the list further. The wheel still adds its turns.
    EXPECT_GT(dragged, 40);
    Turn(0, -20);
    EXPECT_EQ(list.GetScrollY(), dragged + 20);
    touch.Cancel();
}

TEST_F(WheelTest, CardSwipedSidewaysTakesOnlyTurnsSideways) {
    int steps = 0;
    DragJniListener swipe;
    swipe.onDown = [](auto&&...) {};
    swipe.onUpdate = [&](auto&&...) { ++steps; };
    UIComponent& card = Add(content_, UPPER_HALF);
    card.SetOnDragCallback(UIComponent::DragMode::HORIZONTAL, swipe);
    RunUntilIdle();
    Turn(-20, 0);
    EXPECT_EQ(steps, 1);
    Rest();
    ExpectPageToScrollOver(card, "a card that is swiped");
    EXPECT_EQ(steps, 1);
}

TEST_F(WheelTest, PageScrollsOverDisabledComponents) {
    DragJniListener drag;
    drag.onDown = [](auto&&...) {};
    drag.onUpdate = [](auto&&...) {};
    UIComponent& card = Add(content_, UPPER_HALF);
    card.SetOnDragCallback(UIComponent::DragMode::VERTICAL, drag);
    card.SetEnabled(false);
    ExpectPageToScrollOver(card, "a disabled card");

    auto& date = Add<UIDatePicker>(content_, UPPER_HALF);
    date.SetEnabled(false);
    ExpectPageToScrollOver(date, "a disabled picker");
}

TEST_F(WheelTest, ScrollersAtEndLeaveWheelToPageInsteadOfRebounding) {
    for (const int height : {50, 150}) {
        SCOPED_TRACE(height);
        auto& view = Add<UIScrollView>(content_, UPPER_HALF);
        view.AddComponent(&Make<Tile>(200, height));
        view.SetReboundEffect(true);
        RunUntilIdle();
        view.ScrollTo(0, view.ComputeVerticalScrollRange());
        ExpectPageToScrollOver(view, "a view that rebounds");
    }
    auto& list = Add<UIListContainer>(content_, UPPER_HALF);
    list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list.SetProvider(&Make<SquareRows>());
    list.SetReboundEffect(true);
    RunUntilIdle();
    list.ScrollTo(0, 10000);
    RunUntilIdle();
    ExpectPageToScrollOver(list, "a list that rebounds");

    UIListComponent& rows = AddList(content_, UPPER_HALF);
    rows.SetReboundEffect(true);
    RunUntilIdle();
    rows.ScrollBy(0, 1000);
    ExpectPageToScrollOver(rows, "a list component that rebounds");
}

TEST_F(WheelTest, SlantedTouchpadScrollStillScrollsPage) {
    // Three components lie on top of each other, and take only turns sideways. The wheel turns over
    // the topmost, which is then removed.
    auto& row = Add<UIScrollView>(content_, UPPER_HALF);
    row.AddComponent(&Make<Tile>(400, 100));
    auto& manager = Make<UIListLinearLayoutManager>();
    manager.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
    UIListComponent& list = AddList(content_, UPPER_HALF);
    list.SetListLayoutManager(&manager);
    DragJniListener swipe;
    int steps = 0;
    swipe.onDown = [](auto&&...) {};
    swipe.onUpdate = [&](auto&&...) { ++steps; };
    Add(content_, UPPER_HALF).SetOnDragCallback(UIComponent::DragMode::HORIZONTAL, swipe);
    RunUntilIdle();
    for (int i = 2; i >= 0; --i) {
        SCOPED_TRACE(i);
        Turn(-4, -20);
        EXPECT_EQ(page_.GetScrollY(), 20);
        page_.ScrollTo(0, 0);
        content_.RemoveComponentAt(1 + i);  // child 0 is the one at the end of the page
        Rest();
    }
    EXPECT_EQ(steps, 0);
}

TEST_F(WheelTest, NothingScrollsAfterRemovalUntilWheelRests) {
    auto& view = Add<UIScrollView>(content_, UPPER_HALF);
    view.AddComponent(&Make<Tile>(200, 400));
    RunUntilIdle();
    Turn(0, -20);
    content_.RemoveComponent(&view);
    // A picker comes into the place of the removed view.
    auto& date = Add<UIDatePicker>(content_, UPPER_HALF);
    int changes = 0;
    date.onDateChanged_ = [&](auto&&...) { ++changes; };
    RunUntilIdle();
    Turn(0, -200);
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(page_.GetScrollY(), 0);
    Rest();
    Turn(0, -200);
    EXPECT_GT(changes, 0);
}

TEST_F(WheelTest, RowThatMovesUnderWheelDoesNotScroll) {
    content_.SetWidth(1000);
    Add(content_, {900, 0, 100, 100});
    auto& row = Add<UIScrollView>(content_, {150, 0, 150, 100});
    row.AddComponent(&Make<Tile>(400, 100));
    RunUntilIdle();
    // The page moves the row under the pointer, and keeps the wheel. Turns down in between do not
    // change that.
    for (int i = 1; i <= 5; ++i) {
        Turn(-40, 0);
        Turn(0, -5);
        EXPECT_EQ(page_.GetScrollX(), 40 * i);
    }
    EXPECT_EQ(row.GetScrollX(), 0);
    // After a rest, the row under the pointer gets the wheel.
    page_.ScrollTo(100, 0);
    Rest();
    Turn(-40, 0);
    EXPECT_EQ(row.GetScrollX(), 40);
}

TEST_F(WheelTest, FormScrollsPastPickersUntilWheelRests) {
    std::vector<UIDatePicker*> dates;
    int changes = 0;
    for (int i = 0; i < 4; ++i) {
        dates.push_back(&Add<UIDatePicker>(content_, {0, 100 + 200 * i, 200, 150}));
        dates.back()->onDateChanged_ = [&](auto&&...) { ++changes; };
    }
    RunUntilIdle();
    for (int i = 1; i <= 10; ++i) {
        Turn(0, -60);
        Advance(300ms);
        Draw();
        EXPECT_EQ(page_.GetScrollY(), 60 * i);
    }
    EXPECT_EQ(changes, 0);
    Rest();
    Turn(0, -200);
    EXPECT_GT(changes, 0);
    EXPECT_EQ(page_.GetScrollY(), 600);

    // The picker gets all further turns, until the pointer moves away. Here it moves into the gap
    // between two pickers.
    const int before = changes;
    Turn(0, -200);
    EXPECT_GT(changes, before);
    pointer_ = {100, 80};
    Turn(0, -60);
    EXPECT_EQ(page_.GetScrollY(), 660);
}

}  // namespace
}  // namespace KIVO::QOR
