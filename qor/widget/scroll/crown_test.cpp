// Tests which component the crown scrolls: the one with the focus, or a scroller around it.
#include <chrono>

#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/rotation_event.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "qor/widget/picker/ui_picker.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"
#include "testing/list_items.h"
#include "testing/square_rows.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

const RectT<int> WINDOW{0, 0, 200, 200};
constexpr float PIXELS_PER_STEP = 64;  // of the crown, at a sensitivity of 1

/// Three pages, of which the first one holds the component `first`.
struct Pages : UIPageSliderProvider {
    size_t GetCount() const override { return 3; }
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        if (position == 0 && first != nullptr) {
            container.AddComponent(first);
        }
        return position;
    }
    void DestroyItem(UIComponentContainer& container, size_t, uint64_t) override {
        container.RemoveRemoveAllComponents();
    }
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

    UIComponent* first = nullptr;
};

class CrownTest : public InputFixture {
protected:
    /// Turns the crown so far that it scrolls by `forwards` pixels at a sensitivity of 1. Forwards
    /// means in the direction of reading. Returns whether the turn was consumed.
    bool Turn(float forwards) {
        // A negative value turns the crown forwards.
        const RotationEvent turn(-forwards / PIXELS_PER_STEP, SourceDevice::ROTATION, L"", 0, 0);
        const bool consumed = root_.DispatchRotationEvent(turn);
        Draw();
        return consumed;
    }
    /// Waits so long that another component may get the next turn.
    void Rest() {
        Advance(1000ms);
        RunUntilIdle();
    }
    static void Focus(UIComponent& component) {
        component.SetFocusable(UIComponent::FOCUSABLE);
        EXPECT_TRUE(component.RequestFocus());
    }

    /// Expects that a turn forwards scrolls in the direction of reading, and a turn back returns.
    /// `addScroller` adds the component for each of the two directions.
    void ExpectTurnToFollowReading(const std::function<UIComponent&()>& addScroller) {
        for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
            SCOPED_TRACE(direction);
            UIComponent& scroller = addScroller();
            scroller.SetLayoutDirection(direction);
            RunUntilIdle();
            Focus(scroller);
            const int start = scroller.GetScrollX();
            Turn(20);
            const int offset = scroller.GetScrollX() - start;
            EXPECT_GT(direction == LAYOUT_DIRECTION_LTR ? offset : -offset, 10);
            Turn(-20);
            EXPECT_EQ(scroller.GetScrollX(), start);
            Rest();
            root_.RemoveComponent(&scroller);
        }
    }

    /// Adds a page slider with a container for each of the three pages.
    UIPageSlider& AddSlider(Pages& pages) {
        auto& holder = Make<UIDirectionalLayout>();
        auto& slider = Add<UIPageSlider>(root_, WINDOW);
        slider.AddComponent(&holder);
        for (int i = 0; i < 3; ++i) {
            holder.AddComponent(&Make<UIStackLayout>());
        }
        slider.SetProvider(&pages);
        return slider;
    }
    UIListComponent& MakeList(int orientation, int rows = 20) {
        auto& provider = Make<VectorProvider>();
        auto& manager = Make<UIListLinearLayoutManager>();
        manager.SetLayoutOrientation(orientation);
        auto& list = Make<UIListComponent>();
        list.SetWidth(200);
        list.SetHeight(200);
        list.SetListCachedPool(&Make<HoldingPool>());
        list.SetListLayoutManager(&manager);
        provider.Fill(rows);
        list.SetProvider(&provider);
        return list;
    }
};

TEST_F(CrownTest, PickerAtLastValueKeepsCrownUntilRest) {
    auto& page = Add<UIScrollView>(root_, WINDOW);
    auto& content = Add<UIComponentContainer>(page, {0, 0, 200, 1000});
    Add(content, {0, 900, 200, 100});  // at the end of the page
    auto& picker = Add<UIPicker>(content, {0, 0, 100, 200});
    picker.SetMaxValue(40);
    picker.SetValue(39);
    RunUntilIdle();
    Focus(picker);

    // Without a rest, the picker gets all turns, also those beyond its last value.
    for (int i = 0; i < 5; ++i) {
        EXPECT_TRUE(Turn(100));
        Advance(300ms);
        Draw();
    }
    EXPECT_EQ(picker.GetValue(), 40u);
    EXPECT_EQ(page.GetScrollY(), 0);
    Turn(-100);
    EXPECT_EQ(picker.GetValue(), 39u);
    Turn(100);
    Rest();
    EXPECT_EQ(picker.GetValue(), 40u);

    // After the rest, the page gets the turns in both directions.
    Turn(250);
    EXPECT_EQ(page.GetScrollY(), 250);
    Turn(-20);
    EXPECT_EQ(page.GetScrollY(), 230);

    // After a further rest the page still gets them, because the picker is out of view.
    Rest();
    page.ScrollTo(0, 400);
    Rest();
    Turn(-20);
    EXPECT_EQ(page.GetScrollY(), 380);
    EXPECT_EQ(picker.GetValue(), 40u);
}

TEST_F(CrownTest, ScrollViewOutOfViewLeavesCrownToPage) {
    auto& page = Add<UIScrollView>(root_, WINDOW);
    auto& content = Add<UIComponentContainer>(page, {0, 0, 200, 1000});
    Add(content, {0, 900, 200, 100});  // at the end of the page
    UIScrollView* const views[] = {&Add<UIScrollView>(content, {0, 0, 100, 100}),
                                   &Add<UINestedScrollView>(content, {100, 0, 100, 100})};
    for (UIScrollView* view : views) {
        auto& text = Make<Tile>(100, 500);
        view->AddComponent(&text);
        RunUntilIdle();
        page.ScrollTo(0, 0);
        Focus(text);
        Rest();
        page.ScrollTo(0, 300);  // the view with the focus leaves the window
        Rest();
        EXPECT_TRUE(Turn(50));
        EXPECT_EQ(page.GetScrollY(), 350);
        EXPECT_EQ(view->GetScrollY(), 0);
        Rest();
    }
}

TEST_F(CrownTest, PickerTurnsAtOnceAfterGettingFocus) {
    UIPicker* const pickers[] = {&Add<UIPicker>(root_, {0, 0, 100, 200}),
                                 &Add<UIPicker>(root_, {100, 0, 100, 200})};
    Draw();
    const auto turn = [&](UIPicker& picker) {
        const size_t start = picker.GetValue();
        Focus(picker);
        Turn(100);
        EXPECT_GT(picker.GetValue(), start);
    };
    // The pickers get the focus by turns: at first, after a tap, and after a key.
    turn(*pickers[0]);
    touch_.Tap({150, 100});
    turn(*pickers[1]);
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_LEFT));
    turn(*pickers[0]);
}

TEST_F(CrownTest, ListLeavesCrownToPagesIfRowsFit) {
    // 20 rows can be scrolled, and a single one can't.
    for (const int rows : {20, 1}) {
        Pages& pages = Make<Pages>();
        UIListComponent& list = MakeList(UILayoutManager::VERTICAL, rows);
        pages.first = &list;
        UIPageSlider& slider = AddSlider(pages);
        RunUntilIdle();
        Focus(list);
        for (int i = 0; i < 10; ++i) {
            Turn(120);
        }
        EXPECT_EQ(list.GetScrollY() > 0, rows > 1);

        // Unlike a picker, a list that can scroll also consumes turns at its end, even after a
        // rest.
        Rest();
        for (int i = 0; i < 3; ++i) {
            Turn(60);
        }
        Rest();
        EXPECT_EQ(slider.GetCurrentItem() > 0, rows == 1);
        slider.SetProvider(nullptr);
        root_.RemoveComponent(&slider);
    }
}

TEST_F(CrownTest, TurnForwardsScrollsViewInReadingDirection) {
    ExpectTurnToFollowReading([&]() -> UIComponent& {
        auto& view = Add<UIScrollView>(root_, WINDOW);
        view.AddComponent(&Make<Tile>(1000, 100));
        return view;
    });
}

TEST_F(CrownTest, TurnForwardsScrollsNestedViewInReadingDirection) {
    ExpectTurnToFollowReading([&]() -> UIComponent& {
        auto& nested = Add<UINestedScrollView>(root_, WINDOW);
        nested.AddComponent(&Make<Tile>(1000, 100));
        return nested;
    });
}

TEST_F(CrownTest, TurnForwardsScrollsListContainerInReadingDirection) {
    ExpectTurnToFollowReading([&]() -> UIComponent& {
        auto& container = Add<UIListContainer>(root_, WINDOW);
        auto& manager = Make<UIDirectionalLayoutManager>();
        manager.SetOrientation(UILayoutManager::HORIZONTAL);
        container.SetLayoutManager(&manager);
        container.SetProvider(&Make<SquareRows>());
        return container;
    });
}

TEST_F(CrownTest, TurnForwardsScrollsListComponentInReadingDirection) {
    ExpectTurnToFollowReading([&]() -> UIComponent& {
        UIListComponent& list = MakeList(UILayoutManager::HORIZONTAL);
        root_.AddComponent(&list);
        return list;
    });
}

TEST_F(CrownTest, TurnForwardsLeadsToNextPageInBothLayoutDirections) {
    for (const int direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
        SCOPED_TRACE(direction);
        Pages& pages = Make<Pages>();
        UIPageSlider& slider = AddSlider(pages);
        slider.SetLayoutDirection(direction);
        RunUntilIdle();
        Focus(slider);
        Turn(150);
        Rest();
        EXPECT_EQ(slider.GetCurrentItem(), 1u);
        slider.SetProvider(nullptr);
        root_.RemoveComponent(&slider);
    }
}

TEST_F(CrownTest, ListScrollsOnAfterFocusedRowLeavesView) {
    auto& list = Add<UIListContainer>(root_, WINDOW);
    list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list.SetProvider(&Make<SquareRows>());
    list.SetFocusable(UIComponent::FOCUSABLE);
    RunUntilIdle();
    Focus(*list.GetItemAt(0));
    size_t first = 0;
    for (int i = 0; i < 6; ++i) {
        Turn(150);
        Rest();
        EXPECT_GT(list.GetFirstVisiblePosition(), first) << i;
        first = list.GetFirstVisiblePosition();
    }
}

}  // namespace
}  // namespace KIVO::QOR
