#include "qor/widget/scroll/ui_tab_list.h"

#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "gtest/gtest.h"
#include "qor/widget/scroll/ui_tab.h"
#include "testing/scroll_view_fixture.h"

namespace KIVO::QOR {
namespace {

/// A list of 200 pixels with five tabs of 80 pixels. Records each selection as "previous>index".
class TabListTest : public ScrollViewFixture {
protected:
    TabListTest() {
        list_.SetTabTextSize(10);
        list_.SetTabLength(80);
        for (unsigned i = 0; i < 5; ++i) {
            list_.AddTab(tabs_.emplace_back(std::make_unique<UITab>()).get(), i);
        }
        Listen([](int index, int previous) {
            Note(std::to_string(previous) + ">" + std::to_string(index));
        });
        RunUntilIdle();
    }

    void Listen(std::function<void(int, int)> function) {
        const auto listener = std::make_shared<UITabList::TabSelectionListener>();
        listener->function = std::move(function);
        list_.AddOnSelectedTabCallback(listener);
    }

    UITabList& list_ = Add<UITabList>(root_, {0, 0, 200, 40});
    std::vector<std::unique_ptr<UITab>> tabs_;
};

TEST_F(TabListTest, SelectionStaysWithTabWhenIndicesChange) {
    const Colors::RgbColor red(255, 0, 0);
    list_.SetTabTextColors({0, 0, 0}, red);
    EXPECT_EQ(list_.GetScrollX(), 0);
    touch_.Tap({100, 20});  // tab 1
    tabs_[1]->Select();
    EXPECT_EQ(TakeEvents(), "-1>1, 1>1");
    list_.RemoveTab(tabs_[4].get());
    list_.AddTab(tabs_[4].get(), 0);
    tabs_[0].reset();
    // Each of these three changes selects tab 1 again, at its new index.
    EXPECT_EQ(TakeEvents(), "1>1, 1>2, 2>1");
    EXPECT_EQ(tabs_[1]->GetTextColor().AsArgbInt(), red.AsArgbInt());
    EXPECT_NE(tabs_[2]->GetTextColor().AsArgbInt(), red.AsArgbInt());
    tabs_[1].reset();
    EXPECT_EQ(TakeEvents(), "1>-1");
    EXPECT_EQ(list_.GetTabCount(), 3);
}

TEST_F(TabListTest, ListRefusesComponentsOtherThanTabs) {
    EXPECT_FALSE(list_.AddComponent(&Make<UIComponent>()));
    EXPECT_EQ(list_.GetTabCount(), 5);
}

TEST_F(TabListTest, TabOutsideListHasNoPosition) {
    UITab& stray = Add<UITab>(Add<UIComponentContainer>(root_, WHOLE), WHOLE);
    stray.Select();
    EXPECT_EQ(stray.GetTabPosition(), -1);
}

TEST_F(TabListTest, ListenerMayRemoveAllListeners) {
    Listen([&](int, int) { list_.RemoveAllOnSelectedTabCallbacks(); });
    Listen(EventRecorder("removed"));
    tabs_[2]->Select();
    EXPECT_EQ(TakeEvents(), "-1>2");
}

TEST_F(TabListTest, SelectedTabIsShownWithHalfOfNeighbour) {
    tabs_[3]->Select();
    RunUntilIdle();
    // The view ends with tab 3, which ends at 320, and half of tab 4.
    EXPECT_EQ(list_.GetScrollX(), 320 + 40 - 200);
    tabs_[1]->Select();
    RunUntilIdle();
    // The view starts with half of tab 0, and tab 1, which starts at 80.
    EXPECT_EQ(list_.GetScrollX(), 80 - 40);
}

TEST_F(TabListTest, SelectedTabInColumnIsShownWithHalfOfNeighbour) {
    tabs_[4]->Select();
    RunUntilIdle();
    EXPECT_GT(list_.GetScrollX(), 0) << "the row, before it becomes a column";
    list_.SetOrientation(UILayoutManager::VERTICAL);
    list_.SetTabLength(20);
    tabs_[3]->Select();
    RunUntilIdle();
    // The list has a height of 40. It ends with tab 3, which ends at 80, and half of tab 4.
    EXPECT_EQ(ScrollOf(list_), Point(0, 80 + 10 - 40));
}

TEST_F(TabListTest, SelectedTabStaysInViewWhenSizesChange) {
    const auto isInView = [&](int length) {
        RunUntilIdle();
        const int start = tabs_[3]->GetLocationOnScreen().x;
        return start >= 0 && start + tabs_[3]->GetWidth() <= length;
    };
    const auto setTabWidths = [&](int width) {
        for (const auto& tab : tabs_) {
            tab->SetWidth(width);
        }
    };
    for (const bool rtl : {false, true}) {
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        tabs_[3]->Select();
        EXPECT_TRUE(isInView(200));
        setTabWidths(130);
        EXPECT_TRUE(isInView(200)) << rtl;
        list_.SetWidth(140);
        EXPECT_TRUE(isInView(140)) << rtl;
        list_.ScrollTo(rtl ? 500 : 0, 0);  // a tab that was scrolled out of view stays there
        setTabWidths(80);
        EXPECT_FALSE(isInView(140)) << rtl;
        list_.SetWidth(200);
        tabs_[0]->Select();
        RunUntilIdle();
    }
}

TEST_F(TabListTest, TabSelectedDuringFlingComesIntoView) {
    list_.Fling({2000, 0});
    Tick();
    Tick();
    tabs_[1]->Select();
    RunUntilIdle();
    EXPECT_EQ(list_.GetScrollX(), 80 - 40);
}

TEST_F(TabListTest, LastOfSelectionAndScrollWins) {
    const std::function<void()> scrolls[] = {[&] { list_.SmoothScrollTo(190, 0); },
                                             [&] { list_.ScrollTo(190, 0); },
                                             [&] { list_.ScrollBy(190, 0); },
                                             [&] {
                                                 list_.Fling({3000, 0});
                                             }};
    for (const auto& scroll : scrolls) {
        for (const bool isLaidOut : {true, false}) {
            SCOPED_TRACE(testing::Message() << &scroll - scrolls << isLaidOut);
            list_.SelectTab(nullptr);
            list_.ScrollTo(0, 0);
            RunUntilIdle();
            if (!isLaidOut) {
                list_.RequestLayout();
            }

            // The selection comes last: the list shows half of tab 0, and tab 1 from 80 on.
            scroll();
            tabs_[1]->Select();
            RunUntilIdle();
            EXPECT_EQ(list_.GetScrollX(), 80 - 40);

            // The scroll comes last.
            tabs_[0]->Select();
            RunUntilIdle();
            tabs_[1]->Select();
            scroll();
            RunUntilIdle();
            EXPECT_GE(list_.GetScrollX(), 190);
        }
    }
}

TEST_F(TabListTest, RightToLeftListShowsFirstTabAtRight) {
    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    // Tab 0 ends with the list. Tab 3 is in view beside half of tab 4.
    for (const auto& [index, left] : {std::pair{0, 120}, {3, 40}}) {
        tabs_[index]->Select();
        RunUntilIdle();
        EXPECT_EQ(tabs_[index]->GetLocationOnScreen().x, left);
    }
}

TEST_F(TabListTest, ListStartsAtFirstTabAndStaysWhereDragged) {
    // From right to left, the list starts at the end of its range: 5 * 80 - 200.
    for (const auto& [direction, start, dragged] :
         {std::tuple{LAYOUT_DIRECTION_LTR, 0, 30}, {LAYOUT_DIRECTION_RTL, 200, 170}}) {
        UITabList& list = Make<UITabList>();
        list.SetTabLength(80);
        list.SetLayoutDirection(direction);
        for (int i = 0; i < 5; ++i) {
            list.AddTab(&Make<UITab>(), i);
        }
        Place(root_, list, {0, 50, 200, 40});
        RunUntilIdle();
        EXPECT_EQ(list.GetScrollX(), start);
        Pull(list, {dragged < start ? 30 : -30, 0});
        Release(list);
        list.GetTabAt(1)->RequestLayout();
        list.RequestLayout();
        RunUntilIdle();
        EXPECT_EQ(list.GetScrollX(), dragged);
    }
}

TEST_F(TabListTest, AddedTabDoesNotReplaceScrollToSelectedTab) {
    list_.ScrollTo(0, 0);
    tabs_[3]->Select();
    list_.AddTab(&Make<UITab>(), 5);
    RunUntilIdle();
    EXPECT_EQ(list_.GetScrollX(), 320 + 40 - 200);  // shows tab 3 and half of tab 4
}

TEST_F(TabListTest, TabAddedAtEndComesIntoView) {
    tabs_[0]->Select();
    RunUntilIdle();
    for (int count = 6; count <= 8; ++count) {
        list_.AddTab(&Make<UITab>(), /*position=*/UINT_MAX);  // at the end
    }
    RunUntilIdle();
    EXPECT_EQ(list_.GetScrollX(), 8 * 80 - 200);  // the end of eight tabs
    EXPECT_EQ(list_.GetSelectedTab(), tabs_[0].get());
}

TEST_F(TabListTest, UnchangedLayoutSettingsStillShowSelectedTab) {
    tabs_[0]->Select();
    const std::function<void()> settings[] = {
        [&] { list_.SetTabLength(list_.GetTabLength()); },
        [&] { list_.SetTabMargin(list_.GetTabMargin()); },
        [&] { list_.SetOrientation(list_.GetOrientation()); },
        [&] { list_.SetFixedMode(list_.IsFixedMode()); },
    };
    for (const auto& set : settings) {
        RunUntilIdle();
        list_.ScrollTo(150, 0);
        set();
        RunUntilIdle();
        EXPECT_EQ(list_.GetScrollX(), 0) << &set - settings;
    }
}

TEST_F(TabListTest, FixedTabsShareLengthUntilMarginIsSet) {
    list_.SetFixedMode(true);
    RunUntilIdle();
    // Each of the five tabs has 200 / 5 pixels.
    EXPECT_EQ(AreaOf(*tabs_[2]), (Area{80, 0, 40, 40}));
    list_.SetTabMargin(8);
    RunUntilIdle();
    EXPECT_FALSE(list_.IsFixedMode());
    // Tabs have their own length again, 80, and margins of 8 on both sides: 80 + 3 * 8.
    EXPECT_EQ(AreaOf(*tabs_[1]), (Area{104, 0, 80, 40}));
}

TEST_F(TabListTest, IndicatorTypeDecidesMarkedArea) {
    list_.SetSelectedTabIndicatorHeight(6);
    tabs_[0]->Select();
    // At the bottom, at the left, in the middle and in the upper right corner. The indicator is
    // green by default.
    const Point probes[] = {{40, 35}, {4, 20}, {40, 20}, {78, 1}};
    constexpr int ANY_OTHER_TYPE = 7;
    const std::pair<int, const char*> cases[] = {{UITabList::INDICATOR_BOTTOM_LINE, "x..."},
                                                 {UITabList::INDICATOR_LEFT_LINE, ".x.."},
                                                 {UITabList::INDICATOR_OVAL, "xxx."},
                                                 {ANY_OTHER_TYPE, "xxxx"},
                                                 {UITabList::INDICATOR_NONE, "...."}};
    for (const auto& [type, marks] : cases) {
        list_.SetSelectedTabIndicatorType(type);
        Draw();
        std::string found;
        for (const Point probe : probes) {
            found += received.At(probe.x, probe.y) == SK_ColorGREEN ? 'x' : '.';
        }
        EXPECT_EQ(found, marks) << type;
        EXPECT_EQ(list_.IsSelectedTabIndicatorVisible(), type != UITabList::INDICATOR_NONE);
    }
}

}  // namespace
}  // namespace KIVO::QOR
