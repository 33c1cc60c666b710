#include "qor/list/layout/ui_list_linear_layout_manager.h"

#include <algorithm>
#include <array>
#include <climits>
#include <optional>
#include <utility>

#include "gmock/gmock.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/focus_direction.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/scroll/ui_linear_smooth_scroller.h"
#include "qor/list/ui_state.h"
#include "qoranimation/interpolators.h"
#include "testing/capture_log.h"
#include "testing/list_direction_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Prefetches = std::vector<UILayoutPrefetchRegistryImpl::Entry>;

/// A list of 100 x 100 pixels with items of 20 pixels. ShownItems returns "0@0 1@20" if item 0
/// begins at 0, and item 1 at 20.
class LinearManagerTest : public ListFixture {
protected:
    /// Returns how far the manager has scrolled.
    int Scroll(int distance) {
        const Vector2<int> step = provider_.axis.Join(distance, 0);
        return provider_.axis.Of(list_.GetScrolling().ScrollStep(step.x, step.y));
    }
    void Jump(int position, int offset) {
        manager_.ScrollToPositionWithOffset(position, offset);
        Draw();
    }
    void MakeItemsFocusable() {
        provider_.onBind = [](ItemOwner& owner, int) { owner.view->SetFocusableInTouchMode(true); };
    }
    /// Returns the child that OnFindFocusFailed finds in this direction, such as FOCUS_UP.
    UIComponent* FindFocusTowards(int direction) {
        const UIListComponent::InterceptScope intercept(list_);
        return manager_.OnFindFocusFailed(/*focused=*/nullptr, direction, list_.GetCachePolicy(),
                                          list_.GetState());
    }
};

// All directions. ---------------------------------------------------------------------------------

/// A linear list in each direction. An item is 20 pixels long, with its margins and insets. The
/// loading side is that of the first item or, after SetLoadFromEnd(true), that of the last one.
class LinearDirectionTest : public ListDirectionFixture<LinearManagerTest> {
protected:
    static constexpr int PADDING_SUM = 30;  // on both axes

    LinearDirectionTest() { provider_.itemSize = 20 - AROUND_ITEM; }

    /// Gives the list a length of `space` pixels between the paddings. It is 70 at first.
    void Resize(int space) {
        direction_.vertical ? list_.SetHeight(space + PADDING_SUM)
                            : list_.SetWidth(space + PADDING_SUM);
        Draw();
    }

    /// Describes the visible items. "1@-5 2@15" says that item 1 begins 5 pixels before the padding
    /// at the side of the first item, and item 2 begins 15 pixels behind it.
    std::string VisibleItems() const {
        const LayoutAxis axis = provider_.axis;
        const int space = axis.Of(list_.GetWidth(), list_.GetHeight()) - PADDING_SUM;
        const int right = list_.GetWidth() - PADDING_SUM;
        std::string text;
        for (const ItemOwner* owner : OwnersIn(list_)) {
            const Area area = OuterAreaOf(*owner->view);
            const int length = axis.Of(area.width, area.height);
            const int start = axis.Of(area.x, area.y);
            const int offset = direction_.sign > 0 ? start : space - start - length;
            EXPECT_EQ(length, owner->item.size + AROUND_ITEM);
            // Each item lies at the top of a row, or at the side of a column where reading begins.
            const int fromSide = direction_.rtl ? right - area.x - area.width : area.x;
            EXPECT_EQ(axis.Of(area.y, fromSide), 0);
            if (offset < space && offset + length > 0) {
                text.append(text.empty() ? "" : " ").append(owner->Name()).append("@");
                text.append(std::to_string(offset));
            }
        }
        return text;
    }
};

INSTANTIATE_TEST_SUITE_P(, LinearDirectionTest, testing::ValuesIn(LIST_DIRECTIONS),
                         testing::PrintToStringParamName());

TEST_P(LinearDirectionTest, BeginsWithFirstItemOrLoadsFromEnd) {
    const struct {
        bool fromEnd;
        int count;
        const char* visible;
    } cases[] = {
        {false, 30, "0@0 1@20 2@40 3@60"},
        {true, 30, "26@-10 27@10 28@30 29@50"},
        {false, 2, "0@0 1@20"},
        {true, 2, "0@30 1@50"},
        {false, 0, ""},
    };
    for (const auto& each : cases) {
        manager_.SetLoadFromEnd(each.fromEnd);
        Show(each.count);
        EXPECT_EQ(VisibleItems(), each.visible);
        EXPECT_EQ(manager_.GetShownChildCount(), std::min(each.count, 4));
    }
}

TEST_P(LinearDirectionTest, OutermostItemFollowsPaddingChanges) {
    provider_.Fill(30);
    for (const bool fromEnd : {false, true}) {
        manager_.SetLoadFromEnd(fromEnd);
        ExpectItemFollowsPadding(fromEnd ? 29 : 0);
    }
}

TEST_P(LinearDirectionTest, ScrollReturnsItsDistanceAndStopsAtBothEnds) {
    constexpr int RANGE = 530;  // 30 items of 20 pixels, without the 70 pixels in view
    Show(30);
    EXPECT_EQ(ScrollForward(-5), 0);
    EXPECT_EQ(ScrollForward(25), 25);
    EXPECT_EQ(VisibleItems(), "1@-5 2@15 3@35 4@55");
    EXPECT_EQ(Scroll(direction_.sign > 0 ? INT_MAX : INT_MIN), direction_.sign * (RANGE - 25));
    EXPECT_EQ(VisibleItems(), "26@-10 27@10 28@30 29@50");
    EXPECT_EQ(ScrollForward(1), 0);
    EXPECT_EQ(ScrollForward(-31), -31);
    EXPECT_EQ(VisibleItems(), "24@-19 25@1 26@21 27@41 28@61");
    EXPECT_EQ(Scroll(direction_.sign > 0 ? INT_MIN : INT_MAX), direction_.sign * (31 - RANGE));
    EXPECT_EQ(VisibleItems(), "0@0 1@20 2@40 3@60");
    EXPECT_LE(provider_.created, 12);  // items that come into view reuse components
}

TEST_P(LinearDirectionTest, JumpScrollsShortestWayOrToOffset) {
    constexpr const char* UNMOVED = "10@-5 11@15 12@35 13@55";
    constexpr const char* FIRST_ITEMS = "0@0 1@20 2@40 3@60";
    constexpr const char* LAST_ITEMS = "26@-10 27@10 28@30 29@50";
    // Each case begins with item 10, which is 5 pixels before the padding.
    const struct {
        int position;
        std::optional<int> offset;
        const char* visible;
    } cases[] = {
        // Without an offset, the jump scrolls only until the item is visible.
        {11, {}, UNMOVED},
        {10, {}, "10@0 11@20 12@40 13@60"},
        {13, {}, "10@-10 11@10 12@30 13@50"},
        {3, {}, "3@0 4@20 5@40 6@60"},
        {20, {}, "17@-10 18@10 19@30 20@50"},
        // With an offset, the item is there, unless the list would then have a gap at an end.
        {20, 33, "18@-7 19@13 20@33 21@53"},
        {20, -5, "20@-5 21@15 22@35 23@55"},
        {1, 50, FIRST_ITEMS},
        {28, 0, LAST_ITEMS},
        {20, INT_MAX, FIRST_ITEMS},
        {20, INT_MIN + 1, LAST_ITEMS},  // INT_MIN would stand for no offset
        // Position 30, the item count, leads to the last item. Others without an item are ignored.
        {30, {}, LAST_ITEMS},
        {31, {}, UNMOVED},
        {-2, 0, UNMOVED},
        {INT_MAX, 0, UNMOVED},
    };
    Show(30);
    for (const auto& each : cases) {
        Jump(10, -5);
        each.offset ? manager_.ScrollToPositionWithOffset(each.position, *each.offset)
                    : list_.ScrollToPosition(each.position);
        Draw();
        EXPECT_EQ(VisibleItems(), each.visible) << each.position << ", " << each.offset.value_or(0);
    }
}

TEST_P(LinearDirectionTest, JumpToItemThatIsThenRemovedShowsLastItem) {
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
        Show(30);
        list_.ScrollToPosition(29);
        provider_.Remove(29);
        Draw();
        EXPECT_EQ(VisibleItems(), "25@-10 26@10 27@30 28@50");
        animation_.EndAnimations();
    }
}

TEST_P(LinearDirectionTest, JumpShowsBeginningOfOversizedItem) {
    provider_.Fill(5);
    provider_.items[1].size = 90;
    Show();
    list_.ScrollToPosition(1);
    Draw();
    EXPECT_EQ(VisibleItems(), "1@0");
}

TEST_P(LinearDirectionTest, JumpKeepsFewItemsAtLoadingSide) {
    Show(1);
    provider_.Insert(1);
    list_.ScrollToPosition(1);
    Draw();
    EXPECT_EQ(VisibleItems(), "0@0 1@20");
    manager_.SetLoadFromEnd(true);
    Jump(0, 5);
    EXPECT_EQ(VisibleItems(), "0@30 1@50");
}

TEST_P(LinearDirectionTest, JumpCountsFromWhereResizedListHasItsEnd) {
    // The list has 70 pixels, and item 20 begins at `start`. Then the list gets the length `space`,
    // and jumps to an item in the same frame. All items follow the end of the list.
    const struct {
        int start;
        int space;
        int position;
        const char* visible;
    } cases[] = {
        {10, 90, 21, "18@-10 19@10 20@30 21@50 22@70"},  // the item is in view, and stays there
        {-5, 90, 23, "19@-10 20@10 21@30 22@50 23@70"},  // its last 5 pixels come into view
        {10, 40, 20, "20@0 21@20"},                      // without the jump, it would be at -20
    };
    manager_.SetLoadFromEnd(true);
    Show(30);
    for (const auto& each : cases) {
        Resize(70);
        Jump(20, each.start);
        list_.ScrollToPosition(each.position);
        Resize(each.space);
        EXPECT_EQ(VisibleItems(), each.visible) << each.position;
    }
}

TEST_P(LinearDirectionTest, PreparedDropMovesOnlyDraggedItemAndTarget) {
    const struct {
        int from;
        int to;
        const char* visible;
    } cases[] = {
        {10, 11, "11@-5 10@25 12@45 13@65"},
        {11, 10, "11@-5 10@25 12@45 13@65"},
        {11, 12, "10@-5 12@15 11@35 13@65"},
        {12, 10, "12@-5 10@15 11@35 13@65"},
    };
    for (const auto& each : cases) {
        provider_.Fill(30);
        provider_.items[11].size += 10;  // so that items 10 and 11 have different lengths
        Show();
        Jump(10, -5);
        manager_.PrepareForDrop(View(each.from), View(each.to), /*x=*/0, /*y=*/0);
        provider_.Move(each.from, each.to);
        Draw();
        EXPECT_EQ(VisibleItems(), each.visible) << each.from << " on " << each.to;
    }
}

TEST_P(LinearDirectionTest, ResizingKeepsItemsAtLoadingSide) {
    Show(30);
    Jump(10, -5);
    Resize(90);
    EXPECT_EQ(VisibleItems(), "10@-5 11@15 12@35 13@55 14@75");
    Resize(30);
    EXPECT_EQ(VisibleItems(), "10@-5 11@15");

    manager_.SetLoadFromEnd(true);
    Resize(70);
    ScrollForward(-25);
    EXPECT_EQ(VisibleItems(), "25@-5 26@15 27@35 28@55");
    Resize(40);
    EXPECT_EQ(VisibleItems(), "26@-15 27@5 28@25");
}

TEST_P(LinearDirectionTest, ShrinkingKeepsFocusedItemVisible) {
    MakeItemsFocusable();
    Show(30);
    ASSERT_TRUE(View(2).RequestFocus());
    RunUntilIdle();
    Resize(65);
    EXPECT_EQ(VisibleItems(), "0@0 1@20 2@40 3@60");
    Resize(35);
    EXPECT_EQ(VisibleItems(), "1@-5 2@15");
    Resize(10);
    EXPECT_EQ(VisibleItems(), "2@0");
}

TEST_P(LinearDirectionTest, DataChangesKeepPlaceAndLeaveNoGap) {
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
        Show(30);
        Jump(10, -5);
        const auto after = [&](const auto& change) {
            change();
            Draw();
            animation_.EndAnimations();
            return VisibleItems();
        };
        // Each change follows the previous one. Item 30 is the inserted item.
        EXPECT_EQ(after([&] { provider_.Remove(0, 2); }), "10@-5 11@15 12@35 13@55");
        EXPECT_EQ(after([&] { provider_.Insert(9); }), "10@-5 30@15 11@35 12@55");
        EXPECT_EQ(after([&] { provider_.Remove(10, 2); }), "10@-5 30@15 13@35 14@55");
        EXPECT_EQ(after([&] { provider_.Remove(11, 16); }), "9@-10 10@10 30@30 13@50");
        EXPECT_EQ(after([&] { provider_.Remove(0, 9); }), "30@0 13@20");
    }
}

TEST_P(LinearDirectionTest, KeepsPlaceWhenFirstVisibleItemMovesAway) {
    constexpr const char* WITHOUT_ITEM_10 = "9@-5 11@15 12@35 13@55";
    // Each row names the first visible item, the change, and the items that are visible after it.
    const std::vector<Change> changes = {
        {0, [&] { provider_.Move(0, 29); }, "1@0 2@20 3@40 4@60"},
        {0, [&] { provider_.Move(0, 29), provider_.Move(0, 29); }, "2@0 3@20 4@40 5@60"},
        {0, [&] { provider_.Move(0, 1); }, "1@0 0@20 2@40 3@60"},
        {0, [&] { provider_.Move(2, 0); }, "2@0 0@20 1@40 3@60"},
        {0, [&] { provider_.Remove(0); }, "1@0 2@20 3@40 4@60"},
        {0, [&] { provider_.Move(29, 0); }, "0@0 1@20 2@40 3@60"},
        {0, [&] { provider_.Insert(0); }, "0@0 1@20 2@40 3@60"},
        {10, [&] { provider_.Move(10, 29); }, WITHOUT_ITEM_10},
        {10, [&] { provider_.Move(10, 0); }, WITHOUT_ITEM_10},
        {10, [&] { provider_.Remove(10); }, WITHOUT_ITEM_10},
        {10, [&] { provider_.Move(11, 0); }, "10@-5 12@15 13@35 14@55"},
    };
    ExpectAfterChanges(
        changes, [&] { Show(30); }, [&] { return VisibleItems(); });
}

TEST_P(LinearDirectionTest, ShowsNextItemWhenOnlyVisibleItemLeaves) {
    provider_.itemSize = 100 - AROUND_ITEM;  // longer than the list
    const std::vector<Change> changes = {
        {0, [&] { provider_.Move(0, 29); }, "1@0"},
        {10, [&] { provider_.Move(10, 29); }, "11@0"},
        {10, [&] { provider_.Remove(10); }, "11@0"},
        {10, [&] { provider_.Move(10, 29), provider_.Insert(0, 5); }, "11@0"},
        {10, [&] { provider_.Move(10, 29), provider_.Remove(0, 5); }, "11@0"},
        {10, [&] { provider_.Move(10, 29), provider_.Move(0, 29); }, "11@0"},
        {10, [&] { provider_.Move(10, 29), provider_.Move(28, 0); }, "11@0"},
        {10, [&] { provider_.Move(10, 0), provider_.Move(0, 28); }, "11@0"},
        {10, [&] { provider_.Move(10, 29), provider_.Move(29, 10); }, "10@0"},
    };
    ExpectAfterChanges(
        changes, [&] { Show(30); }, [&] { return VisibleItems(); }, /*offset=*/0);
}

TEST_P(LinearDirectionTest, StaysAtLoadingEndWhenLastItemMoves) {
    manager_.SetLoadFromEnd(true);
    const std::vector<Change> changes = {
        {29, [&] { provider_.Move(29, 0); }, "25@-10 26@10 27@30 28@50"},
        {29, [&] { provider_.Move(27, 29); }, "26@-10 28@10 29@30 27@50"},
    };
    ExpectAfterChanges(
        changes, [&] { Show(30); }, [&] { return VisibleItems(); });
}

TEST_P(LinearDirectionTest, RemovalNearLastItemKeepsPlace) {
    const struct {
        int first;
        int count;
        const char* visible;
    } cases[] = {
        {28, 1, "27@0 29@20"},
        {22, 6, "21@0 28@20 29@40"},          // the first visible item, and some before it
        {27, 3, "23@-10 24@10 25@30 26@50"},  // all visible items
    };
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
        for (const auto& each : cases) {
            provider_.Fill(30);
            provider_.items[29].size = 90;  // longer than the list
            Show();
            Jump(27, 0);
            provider_.Remove(each.first, each.count);
            Draw();
            animation_.EndAnimations();
            EXPECT_EQ(VisibleItems(), each.visible) << (animated ? "animated" : "plain");
        }
    }
}

TEST_P(LinearDirectionTest, SmoothScrollEndsWhenItemIsCompletelyVisible) {
    const struct {
        int target;
        const char* visible;
    } steps[] = {
        {2, "0@0 1@20 2@40 3@60"},
        {3, "0@-10 1@10 2@30 3@50"},
        {5, "2@-10 3@10 4@30 5@50"},
        {700, "697@-10 698@10 699@30 700@50"},  // further than SEEK_DISTANCE, 10000 pixels
        {697, "697@0 698@20 699@40 700@60"},
        {640, "640@0 641@20 642@40 643@60"},
    };
    provider_.recordsCalls = false;
    Show(800);
    for (const auto& step : steps) {
        list_.SmoothScrollToPosition(step.target);
        RunUntilIdle();
        EXPECT_EQ(VisibleItems(), step.visible) << step.target;
        EXPECT_FALSE(manager_.IsSmoothScrolling());
        EXPECT_EQ(list_.GetListScrollState(), UIComponent::ScrollState::IDLE);
    }
}

TEST_P(LinearDirectionTest, FindsOutermostVisiblePositions) {
    // Returns the first visible item, the first and the last completely visible ones, and the last
    // visible one. -1 stands for none.
    const auto positions = [&] {
        return std::vector{manager_.FindFirstVisibleChildViewPosition(),
                           manager_.FindFirstCompletelyVisibleChildViewPosition(),
                           manager_.FindLastCompletelyVisibleChildViewPosition(),
                           manager_.FindLastVisibleChildViewPosition()};
    };
    EXPECT_EQ(positions(), (std::vector{-1, -1, -1, -1}));
    Show(30);
    EXPECT_EQ(positions(), (std::vector{0, 0, 2, 3}));
    ScrollForward(65);
    EXPECT_EQ(positions(), (std::vector{3, 4, 5, 6}));
    Resize(10);
    EXPECT_EQ(positions(), (std::vector{3, -1, -1, 3}));
}

TEST_P(LinearDirectionTest, FindsChildByPosition) {
    Show(30);
    ScrollForward(65);
    EXPECT_EQ(manager_.FindChildViewByPosition(5), &View(5));
    EXPECT_EQ(manager_.FindChildViewByPosition(INT_MIN), nullptr);
}

TEST_P(LinearDirectionTest, AccessibilityEventHasVisiblePositions) {
    Show(30);
    ScrollForward(65);
    BarrierfreeEvent event;
    manager_.InitBarrierfreeEvent(event);
    EXPECT_EQ((std::vector{event.fromIndex, event.toIndex, event.itemCount}),
              (std::vector{3, 6, 30}));
}

TEST_P(LinearDirectionTest, ScrollBarCountsPixelsOrItems) {
    const auto offsetExtentAndRange = [&] {
        const auto& state = list_.GetState();
        return direction_.vertical ? std::vector{manager_.ComputeVerticalScrollOffset(state),
                                                 manager_.ComputeVerticalScrollExtent(state),
                                                 manager_.ComputeVerticalScrollRange(state)}
                                   : std::vector{manager_.ComputeHorizontalScrollOffset(state),
                                                 manager_.ComputeHorizontalScrollExtent(state),
                                                 manager_.ComputeHorizontalScrollRange(state)};
    };
    EXPECT_EQ(offsetExtentAndRange(), (std::vector{0, 0, 0}));
    Show(30);
    ScrollForward(65);
    // The offset counts from the left or the top, also if the first item is at the other side.
    EXPECT_EQ(offsetExtentAndRange(),
              (std::vector{direction_.sign > 0 ? 65 : 600 - 65 - 70, 70, 600}));
    // In items: 4 and 5 are completely visible.
    manager_.SetSmoothScrollbarEnabled(false);
    EXPECT_EQ(offsetExtentAndRange(), (std::vector{direction_.sign > 0 ? 4 : 30 - 4 - 2, 2, 30}));
}

TEST_P(LinearDirectionTest, PrefetchesNextItemOfScroll) {
    // Returns the positions, and by how many pixels the list can scroll before it needs them.
    const auto prefetch = [&](int distance, int across = 0) {
        const Vector2<int> step = provider_.axis.Join(direction_.sign * distance, across);
        UILayoutPrefetchRegistryImpl registry;
        manager_.GatherAdjacentPrefetchPositions(step.x, step.y, list_.GetState(), &registry);
        return registry.GetPositions();
    };
    Show(30);
    EXPECT_EQ(prefetch(-1), Prefetches());  // there are no items before the first
    // The list shows 70 pixels. Item 14 begins at 77 then, and item 9 ends at -3.
    Jump(10, -3);
    EXPECT_EQ(prefetch(30), (Prefetches{{14, 7}}));
    EXPECT_EQ(prefetch(-30), (Prefetches{{9, 3}}));
    EXPECT_EQ(prefetch(0, 30), Prefetches());  // the list does not scroll that way
}

// Settings and the pass. --------------------------------------------------------------------------

TEST_F(LinearManagerTest, NewManagerTakesSettingsOfList) {
    UIListLinearLayoutManager other;
    other.SetReverseLayoutChild(true);
    list_.SetOrientation(UILayoutManager::HORIZONTAL);
    list_.SetLoadFromEnd(true);
    list_.SetListLayoutManager(&other);
    EXPECT_EQ(other.GetLayoutOrientation(), UILayoutManager::HORIZONTAL);
    EXPECT_FALSE(other.GetReverseLayoutChild());
    EXPECT_TRUE(other.GetLoadFromEnd());
    EXPECT_EQ(list_.GetDragMode(), UIComponent::DragMode::HORIZONTAL);
}

TEST_F(LinearManagerTest, InvalidOrientationChangesNothing) {
    MakeHorizontal();
    manager_.SetLayoutOrientation(2);  // neither HORIZONTAL nor VERTICAL
    EXPECT_EQ(manager_.GetLayoutOrientation(), UILayoutManager::HORIZONTAL);
    EXPECT_EQ(list_.GetDragMode(), UIComponent::DragMode::HORIZONTAL);
}

TEST_F(LinearManagerTest, DragModeFollowsOrientationUnlessItIsBoth) {
    using DragMode = UIComponent::DragMode;
    EXPECT_EQ(list_.GetDragMode(), DragMode::VERTICAL);
    manager_.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
    EXPECT_EQ(list_.GetDragMode(), DragMode::HORIZONTAL);
    list_.SetDragMode(DragMode::BOTH);
    manager_.SetLayoutOrientation(UILayoutManager::VERTICAL);
    EXPECT_EQ(list_.GetDragMode(), DragMode::BOTH);
}

TEST_F(LinearManagerTest, NewOrderAndOrientationApplyWithNextFrame) {
    provider_.onBind = [](ItemOwner& owner, int) { owner.view->SetWidth(40); };
    Show(30);
    manager_.SetReverseLayoutChild(true);
    Draw();
    EXPECT_EQ(ShownItems(), "0@80 1@60 2@40 3@20 4@0");
    MakeHorizontal();
    Draw();
    EXPECT_EQ(ShownItems(), "0@60 1@20 2@-20");
}

TEST_F(LinearManagerTest, FullWidthItemLiesBetweenPaddingsFromRightToLeft) {
    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    list_.SetPadding(5, 0, 25, 0);
    Show(1);
    EXPECT_EQ(AreaOf(View(0)), (Area{5, 0, 70, 20}));
}

TEST_F(LinearManagerTest, WithoutHeightLimitAllItemsAreLaidOut) {
    Show(12);
    list_.RequestLayout();
    list_.Measure(Exactly(100), Unspecified());
    EXPECT_EQ(list_.GetMeasuredHeight(), 240);
}

TEST_F(LinearManagerTest, FocusedItemStaysVisibleInSmallerLayout) {
    MakeItemsFocusable();
    Show(30);
    list_.RequestLayout();
    list_.Measure(Exactly(100), AtMost(100));
    ASSERT_TRUE(View(3).RequestFocus());
    list_.Layout({0, 0, 100, 40});  // less than the measured height of 100
    EXPECT_EQ(ShownItems(), "2@0 3@20");
}

TEST_F(LinearManagerTest, FlexibleItemsAreMeasuredTwiceWithoutExactSize) {
    provider_.itemSize = MATCH_CONTENT;
    Show(1);
    manager_.SetMeasureSpecs(AtMost(100), AtMost(100));
    EXPECT_TRUE(manager_.ShouldMeasureTwice());
    manager_.SetMeasureSpecs(AtMost(100), Exactly(100));
    EXPECT_FALSE(manager_.ShouldMeasureTwice());
    manager_.SetMeasureSpecs(Exactly(100), AtMost(100));
    EXPECT_FALSE(manager_.ShouldMeasureTwice());
}

TEST_F(LinearManagerTest, JumpInEmptiedListRecyclesChildren) {
    Show(3);
    provider_.Remove(0, 3);
    list_.ScrollToPosition(1);
    Draw();
    EXPECT_EQ(list_.GetChildCount(), 0u);
    provider_.Insert(0, 2);
    Draw();
    EXPECT_EQ(ShownItems(), "3@0 4@20");
}

TEST_F(LinearManagerTest, MissingPolicyOrStateIsLoggedAndChangesNothing) {
    Show(3);
    const std::string log = CaptureLog([&] {
        manager_.OnLayoutChildren(nullptr, list_.GetState());
        EXPECT_EQ(manager_.ScrollVerticallyBy(5, list_.GetCachePolicy(), nullptr), 0);
        EXPECT_EQ(manager_.OnFindFocusFailed(/*focused=*/nullptr, UIComponent::FOCUS_DOWN,
                                             /*cachePolicy=*/nullptr, /*state=*/nullptr),
                  nullptr);
    });
    for (std::string operation : {"OnLayoutChildren", "ScrollBy", "OnFindFocusFailed"}) {
        EXPECT_THAT(log, HasSubstr(operation.append(" cachePolicy or state is nullptr")));
    }
    EXPECT_EQ(manager_.ComputeVerticalScrollRange(nullptr), 0);
    EXPECT_EQ(ShownItems(), "0@0 1@20 2@40");
}

// Scrolling. --------------------------------------------------------------------------------------

TEST_F(LinearManagerTest, ScrollStepBindsAndMeasuresOnlyNewItems) {
    Show(30);
    auto& staying = static_cast<ItemView&>(View(3));
    staying.measures = staying.layouts = 0;
    Scroll(39);
    EXPECT_EQ(ShownItems(), "1@-19 2@1 3@21 4@41 5@61 6@81");
    Scroll(1);
    EXPECT_EQ(ShownItems(), "2@0 3@20 4@40 5@60 6@80");
    EXPECT_EQ(provider_.TakeEvents("bind"), "bind 5, bind 6");
    Scroll(-20);
    EXPECT_EQ(ShownItems(), "1@0 2@20 3@40 4@60 5@80");
    Draw();
    EXPECT_EQ(staying.measures + staying.layouts, 0);
}

TEST_F(LinearManagerTest, VerticalListDoesNotScrollToSide) {
    Show(30);
    EXPECT_EQ(manager_.ScrollHorizontallyBy(5, list_.GetCachePolicy(), list_.GetState()), 0);
}

TEST_F(LinearManagerTest, ReversedListRecyclesAtOppositeEnd) {
    manager_.SetReverseLayoutChild(true);
    Show(30);
    Scroll(-45);
    EXPECT_EQ(ShownItems(), "2@85 3@65 4@45 5@25 6@5 7@-15");
    Scroll(35);
    EXPECT_EQ(ShownItems(), "0@90 1@70 2@50 3@30 4@10 5@-10");
}

TEST_F(LinearManagerTest, ItemWithNegativeMarginIsRecycledOnceInvisible) {
    // Each item overlaps the next one by 10 pixels.
    provider_.makeView = [](int) {
        UIMarginLayoutConfig config(0, 0);
        config.SetMargins(0, 0, 0, -10);
        auto view = std::make_unique<ItemView>();
        view->SetLayoutConfig(&config);
        return view;
    };
    Show(30);
    Scroll(19);
    EXPECT_EQ(OwnersIn(list_).front()->Name(), "0");
    Scroll(1);
    EXPECT_EQ(OwnersIn(list_).front()->Name(), "1");
}

TEST_F(LinearManagerTest, SmoothScrollLaysOutExtraPageAhead) {
    Show(30);
    Jump(15, 0);
    list_.GetState()->SetTargetListScrollPosition(0);  // as during a smooth scroll to item 0
    // Besides item 14, the list lays out 100 pixels more: the items 9 to 13.
    Scroll(-20);
    EXPECT_EQ(OwnersIn(list_).front()->Name(), "9");
    list_.RequestLayout();
    Draw();
    EXPECT_EQ(ShownItems(), "9@-100 10@-80 11@-60 12@-40 13@-20 14@0 15@20 16@40 17@60 18@80");
}

TEST_F(LinearManagerTest, NestedListPrefetchesFirstVisibleItems) {
    // Returns the positions that a nested list with `count` items prefetches. By default, these are
    // two.
    const auto prefetch = [&](int count) {
        UILayoutPrefetchRegistryImpl registry;
        manager_.GatherInitialPrefetchPositions(count, &registry);
        return registry.GetPositions();
    };
    EXPECT_EQ(prefetch(5), (Prefetches{{0, 0}, {1, 0}}));
    EXPECT_EQ(prefetch(1), (Prefetches{{0, 0}}));
    manager_.SetReverseLayoutChild(true);
    EXPECT_EQ(prefetch(5), (Prefetches{{4, 0}, {3, 0}}));
    manager_.SetInitialPrefetchItemCount(4);
    manager_.ScrollToPosition(2);
    EXPECT_EQ(prefetch(5), (Prefetches{{2, 0}, {1, 0}, {0, 0}}));
    manager_.SetInitialPrefetchItemCount(-1);
    EXPECT_EQ(prefetch(5), Prefetches());
}

// Predictive animations. --------------------------------------------------------------------------

class LinearAnimationTest : public LinearManagerTest {
protected:
    LinearAnimationTest() {
        list_.SetItemAnimation(&animation_);
        Show(50);
        Jump(10, 0);
        animation_.TakeEvents();
    }

    /// Draws a frame, and returns the animations that begin with it. "persist 15 0,100 > 0,60" says
    /// that item 15 moves from (0, 100) to (0, 60). "?" stands for an unknown place.
    std::string TakeAnimations() {
        Draw();
        return animation_.TakeEvents();
    }
};

TEST_F(LinearAnimationTest, SuccessorsOfRemovedItemsMoveInFromOutside) {
    provider_.Remove(11, 2);
    const std::string events = TakeAnimations();
    EXPECT_THAT(events, HasSubstr("15 0,100 > 0,60"));
    EXPECT_THAT(events, HasSubstr("16 0,120 > 0,80"));
    EXPECT_THAT(events, HasSubstr("disappear 11 0,20 > ?"));
    EXPECT_EQ(ShownItems(), "10@0 13@20 14@40 15@60 16@80");
}

TEST_F(LinearAnimationTest, LaterItemsMoveInWhenAllVisibleItemsAreRemoved) {
    provider_.Remove(10, 5);
    EXPECT_THAT(TakeAnimations(), HasSubstr("15 0,100 > 0,0"));
    EXPECT_EQ(ShownItems(), "15@0 16@20 17@40 18@60 19@80");
}

TEST_F(LinearAnimationTest, EarlierItemsMoveInAtEndOfList) {
    Jump(45, 0);
    provider_.Remove(47);
    EXPECT_THAT(TakeAnimations(), HasSubstr("44 0,-20 > 0,0"));
    animation_.EndAnimations();
    provider_.Remove(44, 5);
    EXPECT_THAT(TakeAnimations(), HasSubstr("43 0,-20 > 0,80"));
}

TEST_F(LinearAnimationTest, LastItemStaysInPlaceWhenListLoadsFromEnd) {
    manager_.SetLoadFromEnd(true);
    Jump(45, 0);
    provider_.Remove(45, 4);
    Draw();
    EXPECT_EQ(ShownItems(), "41@0 42@20 43@40 44@60 49@80");
}

TEST_F(LinearAnimationTest, PushedOutItemsDisappearBeyondBothEdges) {
    provider_.Insert(12, 2);
    provider_.Move(11, 0);
    const std::string events = TakeAnimations();
    EXPECT_THAT(events, HasSubstr("disappear 11 0,20 > 0,-20"));
    EXPECT_THAT(events, HasSubstr("disappear 14 0,80 > 0,100"));
    EXPECT_EQ(ShownItems(), "10@0 50@20 51@40 12@60 13@80");
    animation_.EndAnimations();
    ExpectAtRest();
}

TEST_F(LinearAnimationTest, JumpToVisibleItemMovesItsNeighboursIn) {
    manager_.ScrollToPositionWithOffset(10, 40);
    provider_.Remove(40);
    EXPECT_THAT(TakeAnimations(), HasSubstr("8 0,-40 > 0,0"));
    animation_.EndAnimations();

    manager_.ScrollToPositionWithOffset(10, 20);
    provider_.Remove(40);
    EXPECT_THAT(TakeAnimations(), HasSubstr("13 0,100 > 0,80"));
}

TEST_F(LinearAnimationTest, ChangeOfLoadFromEndHasNoPreLayout) {
    manager_.SetLoadFromEnd(true);
    provider_.Remove(49);
    // After a pre-layout, item 14 would have a place where it disappears.
    EXPECT_THAT(TakeAnimations(), HasSubstr("disappear 14 0,80 > ?"));
    EXPECT_EQ(ShownItems(), "44@0 45@20 46@40 47@60 48@80");
    EXPECT_TRUE(manager_.SupportsPredictiveItemAnimations());
}

// Focus. ------------------------------------------------------------------------------------------

TEST_F(LinearManagerTest, FocusSidesFollowOrientationAndLayoutDirection) {
    constexpr int START = UIListLayoutManager::LayoutState::LAYOUT_START;
    constexpr int END = UIListLayoutManager::LayoutState::LAYOUT_END;
    constexpr int NONE = NO_SIDE;
    // Returns the sides of the list to which the focus moves with left, up, right, down, next,
    // previous and in. Despite their names, next leads to where reading begins, and previous to
    // where it ends.
    const auto sides = [&] {
        std::vector<int> all;
        for (int move = UIComponent::FOCUS_LEFT; move <= UIComponent::FOCUS_IN; ++move) {
            all.push_back(GetOrientationFromFocusDirection(manager_, move));
        }
        return all;
    };
    MakeHorizontal();
    EXPECT_EQ(sides(), (std::vector{START, NONE, END, NONE, START, END, NONE}));
    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    EXPECT_EQ(sides(), (std::vector{START, NONE, END, NONE, END, START, NONE}));
    manager_.SetLayoutOrientation(UILayoutManager::VERTICAL);
    EXPECT_EQ(sides(), (std::vector{NONE, START, NONE, END, START, END, NONE}));
}

TEST_F(LinearManagerTest, FocusSearchFindsNothingBeforeFirstItemOrAcrossList) {
    Show(30);
    EXPECT_EQ(FindFocusTowards(UIComponent::FOCUS_UP), nullptr);
    Jump(10, 0);
    EXPECT_EQ(FindFocusTowards(UIComponent::FOCUS_RIGHT), nullptr);
}

TEST_F(LinearManagerTest, FocusSearchLaysOutAThirdOfTheListWithoutFocusableItems) {
    Show(30);
    Jump(10, 0);
    const UIComponent* found = FindFocusTowards(UIComponent::FOCUS_DOWN);
    EXPECT_EQ(found, &View(16));
    EXPECT_EQ(ShownItems(), "10@0 11@20 12@40 13@60 14@80 15@100 16@120");
}

TEST_F(LinearManagerTest, FocusSearchEndsAtFirstFocusableItem) {
    MakeItemsFocusable();
    Show(30);
    Jump(10, 0);
    const UIComponent* found = FindFocusTowards(UIComponent::FOCUS_UP);
    EXPECT_EQ(found, &View(9));
    // The next search keeps that item.
    found = FindFocusTowards(UIComponent::FOCUS_DOWN);
    EXPECT_EQ(found, &View(15));
    EXPECT_EQ(ShownItems(), "9@-20 10@0 11@20 12@40 13@60 14@80 15@100");
}

// Central scaling. --------------------------------------------------------------------------------

/// A list on a watch, which is device type 6. The scales change over a distance of 76 vp. That is
/// the length of an item here, 38 pixels. Five items fill the list.
class CentralScalingTest : public RootFixture {
protected:
    CentralScalingTest() : RootFixture(200, 200, /*density=*/0.5f, /*deviceType=*/6) {
        Place(root_, list_, {0, 0, 100, 190});
        list_.SetListCachedPool(&pool_);
        list_.SetListLayoutManager(&manager_);
        provider_.itemSize = 38;
        provider_.Fill(30);
        list_.SetProvider(&provider_);
    }

    /// Expects these scales of the children. The alpha is the same, but at most 1.
    void ExpectScales(const std::vector<float>& scales) const {
        ASSERT_EQ(list_.GetChildCount(), scales.size());
        for (size_t i = 0; i < scales.size(); ++i) {
            const UIComponent& child = *list_.GetChildAt(i);
            EXPECT_NEAR(child.GetScaleX(), scales[i], 1e-4) << i;
            EXPECT_NEAR(child.GetScaleY(), scales[i], 1e-4) << i;
            EXPECT_NEAR(child.GetAlpha(), std::min(scales[i], 1.0f), 0.01) << i;
        }
    }

    VectorProvider provider_;
    HoldingPool pool_;
    RecordingAnimation animation_;
    UIListLinearLayoutManager manager_;
    UIListComponent list_;
};

TEST_F(CentralScalingTest, ItemsShrinkAndFadeAwayFromMiddle) {
    constexpr float LEAST = 1.0f / 3;      // the scale does not fall below it
    provider_.items[4].type = 0x20000001;  // the bit 0x20000000 switches the scaling off
    Draw();
    // 1.12 - 0.34 * d * d, where d is the distance from the middle in items.
    ExpectScales({LEAST, 0.78f, 1.12f, 0.78f, 1});
    // Half an item further, the middle of the list lies between two items.
    list_.ScrollBy(0, 19);
    ExpectScales({LEAST, 0.355f, 1.035f, 1.035f, 1, LEAST});
}

TEST_F(CentralScalingTest, MinScaleIsLimitedByMaxScale) {
    manager_.SetMaxScale(0.9f);
    manager_.SetMinScale(1.5f);
    Draw();
    ExpectScales({0.9f, 0.9f, 0.9f, 0.9f, 0.9f});
}

TEST_F(CentralScalingTest, WrappingListScalesItemsWhenHeightIsKnown) {
    list_.SetHeight(MATCH_CONTENT);
    list_.Layout({0, 0, 100, 0});
    provider_.Fill(3);
    list_.Measure(Exactly(100), AtMost(200));
    ExpectScales({1, 1, 1});
    list_.Layout({0, 0, 100, 114});
    Tick();
    Draw();
    ExpectScales({0.78f, 1.12f, 0.78f});
}

TEST_F(CentralScalingTest, ProviderIsNotAskedAboutRemovedItem) {
    list_.SetItemAnimation(&animation_);
    manager_.SetInterpolator(-0.1f);  // the scale sinks by 0.1 over one item, and by 0.4 over two
    Draw();

    provider_.Remove(0);
    Draw();  // the provider would throw if it were asked for the view type of the removed item
    animation_.EndAnimations();
    ExpectScales({0.72f, 1.02f, 1.12f, 1.02f, 0.72f});
}

TEST_F(LinearManagerTest, OtherDevicesDoNotScale) {
    Show(30);
    Scroll(10);
    EXPECT_EQ(View(0).GetScaleY(), 1);
    EXPECT_EQ(View(0).GetAlpha(), 1);
}

// The smooth scroller. ----------------------------------------------------------------------------

/// Makes the protected functions public.
struct OpenScroller : UILinearSmoothScroller {
    using UILinearSmoothScroller::OnSeekTargetStep;
    using UILinearSmoothScroller::OnTargetFound;
    using UILinearSmoothScroller::UILinearSmoothScroller;
};

/// The scroller seeks an item at 25 ms for 160 pixels. When it has found the item, it slows down,
/// which takes 1 / 0.3356 times as long. Both times are rounded up.
class LinearScrollerTest : public LinearManagerTest {
protected:
    void StartTo(int position) {
        scroller_->SetTargetPosition(position);
        manager_.StartSmoothScroll(scroller_);
    }
    /// Shows the items 0 to 4, and begins to seek item 20. `action_` is then the first stretch.
    void BeginSeeking() {
        Show(30);
        StartTo(20);
        scroller_->OnSeekTargetStep(/*dx=*/0, /*dy=*/0, /*state=*/nullptr, action_);
    }
    /// Returns the distances and the duration of the scroll that the scroller has requested since
    /// the last call. All are 0 if there is none.
    std::vector<int> TakeAction() {
        const SmoothAction action = std::exchange(*action_, SmoothAction(0, 0, 0, nullptr));
        return {action.GetDx(), action.GetDy(), action.GetDuration()};
    }

    const std::shared_ptr<OpenScroller> scroller_ = std::make_shared<OpenScroller>(&list_);
    const std::shared_ptr<SmoothAction> action_ = std::make_shared<SmoothAction>(0, 0, 0, nullptr);
};

TEST_F(LinearScrollerTest, SeeksInStretchesAtConstantSpeed) {
    // A stretch is 10000 pixels long, but the scroller requests 20 % more: 12000 pixels in 1875 ms.
    BeginSeeking();
    EXPECT_EQ(action_->GetInterpolator()->Interpolate(0.5f), 0.5f);  // a constant speed
    EXPECT_EQ(TakeAction(), (std::vector{0, 12000, 1875}));
    // The scroller requests the next stretch only when it has scrolled to the end of this one:
    // not after 9999 pixels, but after 2 more.
    scroller_->OnSeekTargetStep(0, 9999, nullptr, action_);
    EXPECT_EQ(TakeAction(), (std::vector{0, 0, 0}));
    scroller_->OnSeekTargetStep(0, 2, nullptr, action_);
    EXPECT_EQ(TakeAction(), (std::vector{0, 12000, 1875}));
}

TEST_F(LinearScrollerTest, SlowsDownToBringTargetToEndOfList) {
    BeginSeeking();
    TakeAction();
    // Item 4 lies at the end of the list already. Item 0 has to move there by 80 pixels.
    scroller_->OnTargetFound(&View(4), nullptr, action_);
    EXPECT_EQ(TakeAction(), (std::vector{0, 0, 0}));
    scroller_->OnTargetFound(&View(0), nullptr, action_);
    EXPECT_EQ(action_->GetInterpolator()->Interpolate(0.5f), 0.75f);  // slows down
    EXPECT_EQ(TakeAction(), (std::vector{0, -80, 39}));
}

TEST_F(LinearScrollerTest, StoppedScrollerHasNoDirectionAndNoDistance) {
    BeginSeeking();
    // A stopped scroller has no manager, and so it returns no distance.
    scroller_->Stop();
    EXPECT_EQ(scroller_->GetVerticalStickPreference(), UILinearSmoothScroller::STICK_TO_ANY);
    EXPECT_EQ(scroller_->CalculateDyToMakeVisible(&View(1), OpenScroller::STICK_TO_START), 0);
}

TEST_F(LinearScrollerTest, ScrollTimesDoNotOverflow) {
    EXPECT_EQ(scroller_->CalculateTimeForScrolling(-10000), 1563);
    EXPECT_EQ(scroller_->CalculateTimeForScrolling(INT_MIN), 335544320);
    EXPECT_EQ(scroller_->CalculateTimeForDeceleration(100), 48);
    EXPECT_EQ(UILinearSmoothScroller(/*list=*/nullptr).CalculateTimeForDeceleration(100), 0);
}

TEST_F(LinearScrollerTest, DistanceLeftAfterStepDoesNotOverflow) {
    // A step beyond the target leaves 0.
    for (const auto [remaining, delta, left] : std::initializer_list<std::array<int, 3>>{
             {100, 30, 70}, {100, 120, 0}, {-100, -30, -70}, {0, 5, 0}, {9, INT_MIN, INT_MAX}}) {
        EXPECT_EQ(OpenScroller::ClampApplyScroll(remaining, delta), left);
    }
}

TEST_F(LinearScrollerTest, DistanceToPreferredEdgeDoesNotOverflow) {
    // The preferences are -1 for the start of the list, 1 for its end, and 0 for the edge that the
    // item exceeds. There is no preference 2.
    const struct {
        int start;  // of the item, in a list that is 500 pixels long
        int end;
        int preference;
        int distance;
    } fits[] = {{-20, 80, 0, 20},         {450, 550, 0, -50}, {100, 200, 0, 0},
                {100, 200, -1, -100},     {100, 200, 1, 300}, {-20, 80, 2, 0},
                {INT_MIN, 0, -1, INT_MAX}};
    for (const auto& fit : fits) {
        EXPECT_EQ(OpenScroller::CalculateDtToFit(fit.start, fit.end, /*boxStart=*/0, /*boxEnd=*/500,
                                                 fit.preference),
                  fit.distance);
    }
}

TEST_F(LinearScrollerTest, SlowsDownOverLongDistance) {
    Show(30);
    StartTo(0);
    View(0).SetPositionY(-100000);  // in pixels above the list
    scroller_->OnTargetFound(&View(0), nullptr, action_);
    EXPECT_EQ(TakeAction(), (std::vector{0, -100000, 46559}));
}

TEST_F(LinearScrollerTest, JumpsWhenManagerKnowsNoDirection) {
    struct ManagerWithoutDirection : UIListLinearLayoutManager {
        Vector2<float> ComputeSmoothScrollForPosition(int) override { return {}; }
    } manager;
    list_.SetListLayoutManager(&manager);
    Show(30);
    list_.SmoothScrollToPosition(20);
    EXPECT_LE(RunUntilIdle(), 3);  // a jump instead of a smooth scroll
    EXPECT_EQ(ShownItems(), "16@0 17@20 18@40 19@60 20@80");
    EXPECT_FALSE(manager.IsSmoothScrolling());
}

TEST_F(LinearScrollerTest, StopsWithoutChildren) {
    Show(0);
    StartTo(3);
    RunUntilIdle();
    EXPECT_FALSE(scroller_->IsRunning());
}

TEST_F(LinearScrollerTest, StopsAtLastItemIfTargetDoesNotExist) {
    Show(30);
    list_.SmoothScrollToPosition(99);
    RunUntilIdle();
    EXPECT_EQ(View(29).GetBottom(), 100);
    EXPECT_FALSE(manager_.IsSmoothScrolling());
}

TEST_F(LinearScrollerTest, ListAndManagerMayBeDestroyedDuringScroll) {
    provider_.Fill(500);
    for (const bool listFirst : {false, true}) {
        auto& list = AddHostOwned<UIListComponent>({100, 0, 100, 100});
        auto manager = std::make_unique<UIListLinearLayoutManager>();
        list->SetListCachedPool(&pool_);
        list->SetListLayoutManager(manager.get());
        list->SetProvider(&provider_);
        Draw();
        list->SmoothScrollToPosition(400);
        Tick();
        Tick();
        const auto scroller = manager->GetSmoothScroller();
        ASSERT_TRUE(scroller->IsRunning());
        listFirst ? list.reset() : manager.reset();
        RunUntilIdle();
        EXPECT_FALSE(scroller->IsRunning());
    }
}

}  // namespace
}  // namespace KIVO::QOR
