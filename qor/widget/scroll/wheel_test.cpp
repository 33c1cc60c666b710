// The wheel over each kind of scroller, which lies in a larger page that scrolls too.
#include "qor/event/mouse_event.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/layout_fixture.h"
#include "testing/list_items.h"
#include "testing/square_rows.h"
#include "testing/text_fixture.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

const RectT<int> UPPER_HALF{0, 0, 200, 100};

class WheelTest : public TextFixture {
protected:
    WheelTest() { Add(content_, {0, 900, 200, 100}); }

    /// In pixels, as a finger there would go.
    bool Turn(float right, float down) {
        MouseEvent wheel(SourceDevice::MOUSE, L"", 0, 0);
        wheel.position = {100, 20};
        const float pixelsPerStep = 3 * 64;
        wheel.scrollX = right / pixelsPerStep;
        wheel.scrollY = down / pixelsPerStep;
        const bool taken = root_.DispatchMouseEvent(wheel);
        Draw();
        return taken;
    }

    UIListComponent& AddList(UIComponentContainer& parent, const RectT<int>& frame) {
        auto& provider = Make<VectorProvider>();
        auto& list = Add<UIListComponent>(parent, frame);
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&Make<UIListLinearLayoutManager>());
        provider.Fill(20);
        list.SetProvider(&provider);
        return list;
    }

    /// It scrolls by the wheel alone, as far as it goes. Then the page does.
    void ExpectToScrollFirst(UIComponent& inner) {
        Settle();
        EXPECT_TRUE(Turn(0, -20));
        Advance(50ms);
        EXPECT_TRUE(Turn(0, -20));
        const int way = TruncToInt(40 * inner.GetRotationSensitivity());
        EXPECT_EQ(inner.GetScrollY(), way);
        Advance(100ms);
        Settle();
        EXPECT_EQ(inner.GetScrollY(), way);
        EXPECT_FALSE(Turn(-20, 0));

        for (int last = 0; last != inner.GetScrollY();) {
            EXPECT_EQ(page_.GetScrollY(), 0);
            last = inner.GetScrollY();
            Turn(0, -20);
        }
        EXPECT_EQ(page_.GetScrollY(), 20);
        Turn(0, 20);
        EXPECT_EQ(page_.GetScrollY(), 20);
        Advance(100ms);
        root_.RemoveComponent(&page_);
    }

    UIScrollView& page_ = Add<UIScrollView>(root_, {0, 0, 200, 200});
    UIComponentContainer& content_ = Add<UIComponentContainer>(page_, {0, 0, 200, 1000});
};

TEST_F(WheelTest, AScrollViewGoesFirst) {
    auto& view = Add<UIScrollView>(content_, UPPER_HALF);
    view.AddComponent(&Make<Tile>(200, 400));
    ExpectToScrollFirst(view);
}

TEST_F(WheelTest, AListContainerGoesFirst) {
    auto& list = Add<UIListContainer>(content_, UPPER_HALF);
    list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list.SetProvider(&Make<SquareRows>());
    ExpectToScrollFirst(list);
}

TEST_F(WheelTest, AListComponentGoesFirst) {
    ExpectToScrollFirst(AddList(content_, UPPER_HALF));
}

TEST_F(WheelTest, ATextGoesFirst) {
    UIText& text = MakeText(u"A\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA\nA");
    text.SetMultipleLine(true, true);
    text.SetScrollable(true);
    Place(content_, text, UPPER_HALF);
    ExpectToScrollFirst(text);
}

TEST_F(WheelTest, AHeaderThatShrinksGoesFirst) {
    auto& coordinator = Add<UINestedScrollCoordinator>(content_, UPPER_HALF);
    Tile& header = Make<Tile>(200, 90);
    header.SetMinHeight(30);
    UIDirectionalLayoutConfig wrapped;
    coordinator.AddComponent(&header, &wrapped);
    ExpectToScrollFirst(coordinator);
}

TEST_F(WheelTest, WhatADialogCoversStays) {
    Add(root_, {50, 0, 100, 100});
    Settle();
    EXPECT_FALSE(Turn(0, -20));
    EXPECT_EQ(page_.GetScrollY(), 0);
}

TEST_F(WheelTest, ItStopsAtTheEndsOfWhatAFingerPullsBeyondThem) {
    const auto expectToStop = [this](UIComponent& scroller) {
        Settle();
        for (const float step : {20, -500}) {
            for (int i = 0; i < 3; ++i) {
                Turn(0, step);
                EXPECT_EQ(scroller.GetOverscroll(), Vector2<int>());
            }
            const int end = scroller.GetScrollY();
            EXPECT_EQ(end == 0, step > 0);
            Advance(100ms);
            Settle();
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

TEST_F(WheelTest, AListSticksOnceTheWheelRests) {
    UIListComponent& list = AddList(root_, {0, 0, 200, 50});
    UILinearStickHelper helper;
    helper.BoundToListContainer(&list);
    Settle();
    Turn(0, -10);
    Advance(50ms);
    Turn(0, -10);
    EXPECT_EQ(list.GetScrollY(), 20);
    Advance(100ms);
    Settle();
    EXPECT_EQ(list.GetScrollY(), 25);  // an item is in the middle
}

TEST_F(WheelTest, ARowGoesAsUnderAFingerInBothDirections) {
    for (const bool mirrored : {false, true}) {
        auto& manager = Make<UIListLinearLayoutManager>();
        manager.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
        UIListComponent& list = AddList(root_, {0, 0, 200, 100});
        list.SetLayoutDirection(mirrored ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list.SetListLayoutManager(&manager);
        Settle();
        const float forth = mirrored ? 20 : -20;
        EXPECT_FALSE(Turn(-forth, 0));
        EXPECT_FALSE(Turn(0, -20));
        EXPECT_TRUE(Turn(forth, 0));
        EXPECT_TRUE(Turn(-forth, 0));
        EXPECT_FALSE(Turn(-forth, 0));
        root_.RemoveComponent(&list);
    }
}

TEST_F(WheelTest, AFingerTakesAListOver) {
    UIListComponent& list = AddList(root_, {0, 0, 200, 100});
    TouchPlayer touch(Window());
    Settle();
    Turn(0, -20);
    touch.Down({100, 90});
    for (int y = 80; y >= 40; y -= 10) {
        touch.Move({100, static_cast<float>(y)});
        Advance(50ms);
    }
    EXPECT_EQ(list.GetListScrollState(), UIComponent::ScrollState::DRAGGING);
    const int dragged = list.GetScrollY();
    EXPECT_GT(dragged, 40);
    Turn(0, -20);
    EXPECT_EQ(list.GetScrollY(), dragged + 20);
    touch.Cancel();
}

}  // namespace
}  // namespace KIVO::QOR
