#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"

#include <algorithm>
#include <array>
#include <climits>
#include <utility>

#include "gmock/gmock.h"
#include "qor/component/part_limit.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/ui_state.h"
#include "testing/capture_log.h"
#include "testing/list_direction_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Manager = UIListStaggeredGridLayoutManager;
using Config = UIListStaggeredGridLayoutConfig;
using Ints = std::vector<int>;
using Prefetches = std::vector<UILayoutPrefetchRegistryImpl::Entry>;

// The sides of a list, or of a lane.
constexpr int START = -1;
constexpr int END = 1;

// The lane index. ---------------------------------------------------------------------------------

/// An index in which item 0 is in lane 0, and so on up to item 9. Items 2, 5 and 8 span all lanes,
/// and have records.
class LaneIndexTest : public testing::Test {
protected:
    LaneIndexTest() {
        for (int position = 0; position < 10; ++position) {
            index_.SetLane(position, position);
        }
        // A record has the position of the item, the side of its gaps, whether there is an unwanted
        // gap behind it, and the length of the gap in each lane.
        index_.AddFullLaneItem({5, START, false, {}});
        index_.AddFullLaneItem({8, START, true, {}});
        index_.AddFullLaneItem({2, END, false, {}});
    }

    /// Describes the positions 0 to 11: each with its lane, or '.' if that is not known, and with
    /// '*' if it has a record.
    std::string Known() {
        std::string text;
        for (int position = 0; position < 12; ++position) {
            const int lane = index_.GetLane(position);
            text += lane < 0 ? '.' : static_cast<char>('0' + lane);
            text += index_.GetFullLaneItem(position) != nullptr ? "*" : "";
        }
        return text;
    }

    UILaneIndexHelper index_;
};

TEST_F(LaneIndexTest, TableDoublesAndKeepsLanes) {
    EXPECT_EQ(index_.GetSize(), 11u);  // the least size of a table
    index_.EnsureSize(11);
    EXPECT_EQ(index_.GetSize(), 22u);
    index_.EnsureSize(50);
    EXPECT_EQ(index_.GetSize(), 88u);  // doubled twice
    EXPECT_EQ(Known(), "012*345*678*9..");
}

TEST_F(LaneIndexTest, NegativePositionHasNoLane) {
    index_.SetLane(-1, 3);
    EXPECT_EQ(index_.GetLane(-1), -1);
    EXPECT_EQ(Known(), "012*345*678*9..");
}

TEST_F(LaneIndexTest, ClearForgetsLanesAndRecords) {
    index_.Clear();
    EXPECT_EQ(Known(), "............");
}

TEST_F(LaneIndexTest, InvalidationStopsAtFullLaneItemUnlessForced) {
    EXPECT_EQ(index_.InvalidateAfter(11), -1);  // not in the table
    // Forgets the items 2 to 5, and returns the end of this range.
    EXPECT_EQ(index_.InvalidateAfter(2), 6);
    EXPECT_EQ(Known(), "01....678*9..");
    // Forgets all items from 7 on, up to the end of the table.
    EXPECT_EQ(index_.ForceInvalidateAfter(7), 11);
    EXPECT_EQ(Known(), "01....6.....");
}

TEST_F(LaneIndexTest, LanesAndRecordsMoveWithItems) {
    // The arguments are the first position that is added or removed, and the number of items.
    index_.OffsetForAddition(1, 2);
    EXPECT_EQ(Known(), "0..12*345*678*9");
    index_.OffsetForRemoval(1, 2);
    EXPECT_EQ(Known(), "012*345*678*9..");
    index_.OffsetForRemoval(4, 2);
    EXPECT_EQ(Known(), "012*3678*9....");
    index_.OffsetForAddition(2, 3);
    EXPECT_EQ(Known(), "01...2*3678*9.");
    index_.OffsetForRemoval(6, INT_MAX);
    EXPECT_EQ(Known(), "01...2*......");
}

TEST_F(LaneIndexTest, FindsFirstMatchingRecordInRange) {
    constexpr int ANY_SIDE = 0;
    // Searches for a record whose gaps lie on the side `gapDir`.
    const auto first = [&](int min, int max, int gapDir, bool acceptUnwantedGap = false) {
        const FullLaneItem* item =
            index_.GetFirstFullLaneItemInRange(min, max, gapDir, acceptUnwantedGap);
        return item != nullptr ? item->position_ : -1;
    };
    EXPECT_EQ(first(2, 9, ANY_SIDE), 2);
    EXPECT_EQ(first(0, 9, START), 5);
    EXPECT_EQ(first(3, 9, END), -1);
    EXPECT_EQ(first(3, 9, END, /*acceptUnwantedGap=*/true), 8);
    EXPECT_EQ(first(3, 8, END, /*acceptUnwantedGap=*/true), -1);  // the range ends before item 8
}

TEST_F(LaneIndexTest, NewRecordReplacesThatOfSamePosition) {
    index_.AddFullLaneItem({5, END, false, {}});
    // Item 5 was the only one before item 8 with gaps on the side START.
    EXPECT_EQ(index_.GetFirstFullLaneItemInRange(/*minPos=*/0, /*maxPos=*/8, START,
                                                 /*acceptUnwantedGap=*/false),
              nullptr);
}

// The grid. ---------------------------------------------------------------------------------------

/// A grid with two lanes, in a list of 100 x 100 pixels. Items of the type FULL span both lanes.
/// Items are 20 pixels long unless a test sets another length.
///
/// `View` and `Owner` take the id of an item. ShownItems tells where the items begin along the
/// list: "2@0 3'@20", with a ' for each change of the item. `animation_` notes the corner of an
/// item before and after a change, or ? if it has none: "persist 9 50,80 > 50,60".
class StaggeredGridTest : public ListFixtureWith<Manager> {
protected:
    static constexpr int FULL = 1;

    StaggeredGridTest() {
        manager_.SetLaneCount(2);
        provider_.onBind = [this](ItemOwner& owner, int) {
            manager_.VerifyLayoutConfig(*owner.view);
            manager_.SetFullLane(owner.view.get(), owner.item.type == FULL);
            owner.view->SetFocusableInTouchMode(focusable_);
        };
    }

    /// Shows items with the lengths 30, 20, 20, 40 and 10, which repeat. Those at the positions
    /// `fullLane` span both lanes.
    void ShowMixed(int count, const Ints& fullLane = {}) {
        provider_.Fill(count);
        for (ListItem& item : provider_.items) {
            item.size = std::array{30, 20, 20, 40, 10}[item.id % 5];
        }
        for (const int position : fullLane) {
            provider_.items[position].type = FULL;
        }
        Show();
    }
    /// Returns how far the list has scrolled.
    int Scroll(int distance) {
        const Vector2<int> step = provider_.axis.Join(distance, 0);
        return provider_.axis.Of(list_.GetScrolling().ScrollStep(step.x, step.y));
    }
    void Jump(int position, int offset = Manager::INVALID_OFFSET) {
        manager_.ScrollToPositionWithOffset(position, offset);
        Draw();
    }
    void LayOutAgain() {
        list_.RequestLayout();
        Draw();
    }
    /// Notifies the manager that the list is idle. It repairs gaps then.
    void ComeToRest() {
        manager_.OnScrollStateChanged(static_cast<int>(UIComponent::ScrollState::IDLE));
        Draw();
    }
    /// Returns the id of the item that OnFindFocusFailed chooses after the item `from`, or -1.
    int64_t FindFocusAfter(int64_t from, int side) {
        const UIListComponent::InterceptScope intercept(list_);
        const UIComponent* found =
            manager_.OnFindFocusFailed(&View(from), side, list_.GetCachePolicy(), list_.GetState());
        return found != nullptr ? OwnerOf(*found).item.id : -1;
    }
    /// Returns the positions of the first visible items, the first fully visible ones, the last
    /// visible ones and the last fully visible ones, each for three lanes. 99 stands for a lane
    /// that does not exist.
    static std::vector<Ints> Positions(const Manager& manager) {
        std::vector<Ints> all(4, Ints(3, 99));
        manager.FindFirstShowItemPositions(all[0]);
        manager.FindFirstFullyShowItemPositions(all[1]);
        manager.FindLastShowItemPositions(all[2]);
        manager.FindLastFullyShowItemPositions(all[3]);
        return all;
    }

    bool focusable_ = false;
};

// All directions. ---------------------------------------------------------------------------------

class StaggeredDirectionTest : public ListDirectionFixture<StaggeredGridTest> {
protected:
    static constexpr int SPACE = 70;  // between the paddings, on both axes
    /// What Visible returns after ShowMixed.
    static constexpr const char* AT_START = "0a0 1b0 2b20 3a30 4b40 5b50";

    /// Describes the items between the paddings, by rising position. "3a20" is item 3 in lane a, 20
    /// pixels behind the padding with which the list begins. Lane a is the one that is filled
    /// first, and '*' stands for both lanes. Margins and insets belong to the items.
    std::string Visible() const {
        const LayoutAxis axis = provider_.axis;
        std::vector<ItemOwner*> owners = OwnersIn(list_);
        if (direction_.sign < 0) {
            std::ranges::reverse(owners);
        }
        std::string text;
        for (const ItemOwner* owner : owners) {
            const Area area = OuterAreaOf(*owner->view);
            const int length = axis.Of(area.width, area.height);
            const int start = axis.Of(area.x, area.y);
            const int offset = direction_.sign > 0 ? start : SPACE - start - length;
            EXPECT_EQ(length, owner->item.size);  // margins and insets are taken off a fixed size
            if (offset < SPACE && offset + length > 0) {
                text.append(text.empty() ? "" : " ").append(owner->Name());
                text += LaneAt(axis.Of(area.y, area.x), axis.Of(area.height, area.width));
                text.append(std::to_string(offset));
            }
        }
        return text;
    }
    /// Returns the side towards higher positions for 1, and towards lower positions for -1.
    UIComponent::FocusSide Side(int itemDirection) const {
        const bool toEnd = itemDirection == direction_.sign;
        return direction_.vertical ? (toEnd ? UIComponent::FOCUS_DOWN : UIComponent::FOCUS_UP)
                                   : (toEnd ? UIComponent::FOCUS_RIGHT : UIComponent::FOCUS_LEFT);
    }
    char LaneAt(int start, int breadth) const {
        if (breadth == SPACE / 2 && (start == 0 || start == breadth)) {
            return (start == 0) != (direction_.vertical && direction_.rtl) ? 'a' : 'b';
        }
        return start == 0 && breadth == SPACE ? '*' : '?';
    }
};

INSTANTIATE_TEST_SUITE_P(, StaggeredDirectionTest, testing::ValuesIn(LIST_DIRECTIONS),
                         testing::PrintToStringParamName());

TEST_P(StaggeredDirectionTest, FirstItemFollowsPaddingChanges) {
    provider_.Fill(60);
    ExpectItemFollowsPadding(0);
}

TEST_P(StaggeredDirectionTest, KeepsPlaceWhenFirstVisibleItemMovesAway) {
    constexpr const char* WITHOUT_ITEM_0 = "1a0 2b0 3a20 4b20 5b30 6a60 7b60";
    constexpr const char* WITHOUT_ITEM_30 = "31a-5 32b-5 33a15 34b15 35b25 36a55 37b55";
    // Each row names the first visible item, the change, and the items that are visible after it.
    const std::vector<Change> changes = {
        {0, [&] { provider_.Move(0, 59); }, WITHOUT_ITEM_0},
        {0, [&] { provider_.Remove(0); }, WITHOUT_ITEM_0},
        {0, [&] { provider_.Move(4, 0); }, "4a0 0b0 1a10 2a30 3b30 5a50"},
        {0, [&] { provider_.Insert(0); }, AT_START},
        {30, [&] { provider_.Move(30, 59); }, WITHOUT_ITEM_30},
        {30, [&] { provider_.Move(30, 0); }, WITHOUT_ITEM_30},
        {30, [&] { provider_.Remove(30); }, WITHOUT_ITEM_30},
    };
    ExpectAfterChanges(
        changes, [&] { ShowMixed(60); }, [&] { return Visible(); });
}

TEST_P(StaggeredDirectionTest, ScrollsToBothEndsAndItemsKeepTheirLanes) {
    ShowMixed(20);
    EXPECT_EQ(Visible(), AT_START);
    EXPECT_EQ(ScrollForward(-5), 0);
    EXPECT_EQ(ScrollForward(45), 45);
    EXPECT_EQ(Visible(), "3a-15 4b-5 5b5 6a25 7b35 8a45 9b55 10b65");
    EXPECT_EQ(manager_.GetShownChildCount(), 8);
    // The longer lane has 250 pixels, and 70 are visible: the list can scroll by 180.
    EXPECT_EQ(ScrollForward(INT_MAX), 135);
    EXPECT_EQ(Visible(), "13a-30 15b-10 16a10 17b20 18a30 19b40");
    EXPECT_EQ(ScrollForward(-135), -135);  // each item returns to its lane
    EXPECT_EQ(Visible(), "3a-15 4b-5 5b5 6a25 7b35 8a45 9b55 10b65");
    EXPECT_EQ(ScrollForward(-INT_MAX), -45);
    EXPECT_EQ(Visible(), AT_START);
    EXPECT_EQ(manager_.GetShownChildCount(), 6);
}

TEST_P(StaggeredDirectionTest, LayoutDuringOverscrollKeepsPlacesOfLanes) {
    list_.SetReboundEffect(true);
    ShowMixed(20);
    ScrollForward(INT_MAX);
    const std::string atEnd = Visible();
    list_.GetScrolling().SetState(UIComponent::ScrollState::SETTLING);
    const Vector2<int> step = provider_.axis.Join(direction_.sign * 30, 0);
    list_.ScrollBy(step.x, step.y);
    list_.ScrollBy(step.x, step.y);  // recycles the items that the first step has moved out of view
    ASSERT_EQ(list_.GetOverscroll(), step + step);
    LayOutAgain();
    list_.StopScroll();  // also ends the overscroll
    Draw();
    EXPECT_EQ(Visible(), atEnd);
}

TEST_P(StaggeredDirectionTest, FullLaneItemBeginsBehindLongestLane) {
    ShowMixed(20, {3});
    EXPECT_EQ(Visible(), "0a0 1b0 2b20 3*40");
    ScrollForward(50);
    LayOutAgain();
    EXPECT_EQ(Visible(), "3*-10 4a30 5b30 6a40 7a60 8b60");
    ScrollForward(100);
    ScrollForward(-150);
    EXPECT_EQ(Visible(), "0a0 1b0 2b20 3*40");
}

TEST_P(StaggeredDirectionTest, JumpToVisibleItemScrollsShortestWay) {
    ShowMixed(20);
    ScrollForward(45);
    Jump(3);
    EXPECT_EQ(Visible(), "2b-10 3a0 4b10 5b20 6a40 7b50 8a60");
    // Item 5 is fully visible already, and there are no items at -2 and 21.
    for (const int target : {5, -2, 21}) {
        Jump(target);
        EXPECT_EQ(Visible(), "2b-10 3a0 4b10 5b20 6a40 7b50 8a60") << target;
    }
    Jump(8);
    EXPECT_EQ(Visible(), "3a-30 5b-10 6a10 7b20 8a30 9b40 10b50");
    // With an offset, the list also scrolls to an item that is fully visible.
    Jump(7, 0);
    EXPECT_EQ(Visible(), "6a-10 7b0 8a10 9b20 10b30 11a50 12b60");
}

TEST_P(StaggeredDirectionTest, JumpWithOffsetAlignsLanesAndLeavesNoGap) {
    ShowMixed(20);
    Jump(10, 15);
    EXPECT_EQ(Visible(), "7b-15 8a-25 9b5 10a15 11b15 12b35 13a45 14b55 15b65");
    // Extreme offsets show the end and the start of the list. INT_MIN would stand for no offset.
    Jump(19, INT_MIN + 1);
    EXPECT_THAT(Visible(), testing::ContainsRegex(" 19[ab]60$"));
    Jump(2, INT_MAX);
    EXPECT_THAT(Visible(), testing::StartsWith("0a0 1b0 "));
}

TEST_P(StaggeredDirectionTest, JumpForwardsShowsTargetAtFarEdge) {
    ShowMixed(20);
    Jump(10);
    EXPECT_EQ(Visible(), "5a-10 6b0 7b20 8a20 9a60 10b40");
    LayOutAgain();
    EXPECT_EQ(Visible(), "5a-10 6b0 7b20 8a20 9a60 10b40");
}

TEST_P(StaggeredDirectionTest, JumpShowsBeginningOfOversizedItem) {
    provider_.Fill(40);
    provider_.items[4].size = 90;
    Show();
    for (int again = 0; again < 2; ++again) {
        Jump(4);
        EXPECT_EQ(Visible(), "4a0 5b0 6b20 7b40 8b60");
    }
}

TEST_P(StaggeredDirectionTest, JumpReachesTargetWhenLanesAreReassigned) {
    Show(40);
    provider_.Insert(2, 10);
    Jump(16);  // item 6, which the new items have pushed out of view
    EXPECT_THAT(Visible(), testing::ContainsRegex(" 6[ab]50"));

    Show(40);
    provider_.Insert(2, 2);
    Jump(8, 10);  // item 6 again
    EXPECT_THAT(Visible(), HasSubstr(" 6a10"));

    ShowMixed(40, {20});
    Jump(22, 10);  // fills backwards to the full-lane item 20, and repairs the gap behind it
    EXPECT_THAT(Visible(), testing::ContainsRegex("22[ab]10"));
}

TEST_P(StaggeredDirectionTest, IdleListRepairsGapsUnlessDisabled) {
    const struct {
        const char* where;
        Ints fullLane;
        // Jumps to `target` with `offset`, scrolls back by `scrollBack`, and then on by `scrollOn`.
        int target;
        int offset;
        int scrollBack;
        int scrollOn;
        const char* withGap;
        const char* repaired;
    } cases[] = {
        {"at the first item",
         {},
         10,
         Manager::INVALID_OFFSET,
         80,
         0,
         "0b0 1a30 2a50 3b30",
         AT_START},
        {"behind a new full-lane item",
         {22},
         25,
         0,
         60,
         0,
         "22*0 23a20 24b50 25a60 26b60",
         "22*0 23a20 24b20 25b30 26a60 27b60"},
        {"behind a full-lane item that has left the view",
         {22},
         25,
         0,
         60,
         25,
         "23a-5 24b25 25a35 26b35 27b55 28a65",
         "23a-5 24b-5 25b5 26a35 27b35 28a55 29b55 30b65"},
        {"behind a full-lane item that was shown before",
         {3},
         6,
         0,
         50,
         0,
         "3*-20 4a40 5b20 6a50 7b50",
         "3*-20 4a20 5b20 6a30 7a50 8b50"},
    };
    for (const auto& each : cases) {
        for (const bool repairs : {true, false}) {
            manager_.SetGapStrategy(repairs ? Manager::GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS
                                            : Manager::GAP_HANDLING_NONE);
            ShowMixed(40, each.fullLane);
            Jump(each.target, each.offset);
            ScrollForward(-each.scrollBack);
            ScrollForward(each.scrollOn);
            EXPECT_EQ(Visible(), each.withGap) << each.where;
            ComeToRest();
            EXPECT_EQ(Visible(), repairs ? each.repaired : each.withGap) << each.where;
        }
    }
}

TEST_P(StaggeredDirectionTest, ScrollByLeavesNoGap) {
    ShowMixed(40);
    Jump(10);
    const Vector2<int> offset = provider_.axis.Join(-80 * direction_.sign, 0);
    list_.ScrollBy(offset.x, offset.y);
    Draw();
    EXPECT_EQ(Visible(), AT_START);
}

TEST_P(StaggeredDirectionTest, GapRepairPutsFirstItemIntoFirstLane) {
    Show(20);
    Jump(11, 0);
    manager_.OnItemsChanged(&list_);  // forgets the lanes, so that the way back chooses new ones
    Draw();
    ScrollForward(-INT_MAX);
    manager_.SetGapStrategy(Manager::GAP_HANDLING_NONE);
    Draw();
    // There is no gap, but items 0 and 1 each have the lane of the other.
    EXPECT_THAT(Visible(), testing::StartsWith("0b0 1a0 2b20"));
    manager_.SetGapStrategy(Manager::GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS);
    Draw();
    EXPECT_EQ(Visible(), "0a0 1b0 2a20 3b20 4a40 5b40 6a60 7b60");
    EXPECT_LT(RunUntilIdle(), 100) << "the repair must not request a layout in every frame";
}

TEST_P(StaggeredDirectionTest, ItemsBehindDataChangeGetNewLanes) {
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
        ShowMixed(20);
        const auto after = [&](const auto& change) {
            change();
            Draw();
            animation_.EndAnimations();
            ExpectRightData();
            return Visible();
        };
        EXPECT_EQ(after([&] { provider_.Remove(1); }), "0a0 2b0 3b20 4a30 5a40 6b60");
        EXPECT_EQ(after([&] { provider_.Insert(1); }), "0a0 20b0 2b20 3a30 4b40 5b50");
        EXPECT_EQ(after([&] { provider_.Move(1, 3); }), "0a0 2b0 3b20 20a30 4a50 5a60 6b60");
        provider_.items[1].size += 20;
        EXPECT_EQ(after([&] { provider_.Change(1); }), "0a0 2'b0 3a30 20b40 4b60");
        EXPECT_EQ(after([&] { provider_.Remove(2, 18); }), "0a0 2'b0");
    }
}

TEST_P(StaggeredDirectionTest, ChangesBeforeVisibleItemsDoNotMoveThem) {
    const std::function<void()> changes[] = {
        [&] { provider_.Change(1); },
        [&] { provider_.Change(0, 9); },
        [&] { provider_.Insert(1); },
        [&] { provider_.Insert(3, 4); },
        [&] { provider_.Remove(2); },
        [&] { provider_.Remove(1, 4); },
        [&] { provider_.Move(1, 4); },
        [&] { provider_.Move(6, 2); },
        [&] { provider_.Insert(0, 9); },
        [&] { provider_.Insert(2, 50); },
        [&] {
            for (int position = 0; position < 30; ++position) {
                provider_.Insert(position);
            }
        },
    };
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
        for (const auto& change : changes) {
            for (const int target : {17, 21, 24}) {
                // One of the lists also has full-lane items, before and behind the visible items.
                ShowMixed(40, target == 21 ? Ints{9, 30} : Ints());
                Jump(target);
                const std::string before = Visible();
                change();
                Draw();
                animation_.EndAnimations();
                EXPECT_EQ(Visible(), before) << &change - changes << " to " << target;
                ExpectRightData();
            }
        }
    }
}

TEST_P(StaggeredDirectionTest, ChangesBeforeFullLaneItemKeepLaterLanes) {
    ShowMixed(40, {3});
    ScrollForward(150);
    const std::string before = Visible();
    provider_.Insert(1, 3);
    Draw();
    EXPECT_EQ(Visible(), before);
    provider_.Remove(0, 2);
    provider_.Move(0, 2);
    Draw();
    EXPECT_EQ(Visible(), before);
}

TEST_P(StaggeredDirectionTest, PreLayoutDoesNotMoveItems) {
    list_.SetItemAnimation(&animation_);
    ShowMixed(20);
    ScrollForward(45);
    provider_.Change(6);
    Draw();
    EXPECT_EQ(Visible(), "3a-15 4b-5 5b5 6'a25 7b35 8a45 9b55 10b65");
    EXPECT_EQ(animation_.TakeEvents("persist"), "");
}

TEST_P(StaggeredDirectionTest, SmoothScrollReachesNearAndFarItems) {
    provider_.recordsCalls = false;
    ShowMixed(600);
    // Each row has the target, and where it comes to rest. The space keeps " 5" from matching "15".
    const std::pair<int, const char*> steps[] = {
        {5, " 5b40"}, {8, " 8a30"}, {503, " 503a30"}, {498, " 498a0"}, {23, " 23a0"}};
    for (const auto& [target, place] : steps) {
        list_.SmoothScrollToPosition(target);
        RunUntilIdle();
        EXPECT_THAT(Visible().insert(0, 1, ' '), HasSubstr(place));
        EXPECT_FALSE(manager_.IsSmoothScrolling());
    }
}

TEST_P(StaggeredDirectionTest, SmoothScrollReachesItemThatSingleStepPasses) {
    ShowMixed(60);
    // Leaves 30 pixels between the paddings, so that a step of the scroll can pass a short item.
    provider_.axis.IsVertical() ? list_.SetHeight(60) : list_.SetWidth(60);
    for (const int target : {9, 31, 15}) {
        list_.SmoothScrollToPosition(target);
        RunUntilIdle();
        EXPECT_THAT(std::string(" ").append(Visible()),
                    HasSubstr(std::string(" ").append(std::to_string(target))));
    }
}

TEST_P(StaggeredDirectionTest, SmoothScrollShowsItemAlthoughGapsClose) {
    // In the lists with these seeds, gaps close while the list scrolls to the target.
    for (const int seed : {13, 20, 21, 43, 74}) {
        provider_.Fill(60);
        for (ListItem& item : provider_.items) {
            item.size = 10 + static_cast<int>(item.id * (seed + 1) % 6) * 10;
        }
        Show();
        Jump(30 + seed % 7);
        ScrollForward(-3 * (seed % 5));
        const int target = seed % 9;
        list_.SmoothScrollToPosition(target);
        RunUntilIdle();
        ASSERT_NE(FindOwner(target), nullptr) << seed;
        EXPECT_TRUE(list_.GetContentRect().Contains(View(target).GetRect())) << seed;
    }
}

TEST_P(StaggeredDirectionTest, PrefetchesNextItemOfEachLane) {
    // Returns the positions, and by how many pixels the list can scroll before it needs them.
    const auto ahead = [&](int distance, int across = 0) {
        const Vector2<int> step = provider_.axis.Join(direction_.sign * distance, across);
        UILayoutPrefetchRegistryImpl registry;
        manager_.GatherAdjacentPrefetchPositions(step.x, step.y, list_.GetState(), &registry);
        return registry.GetPositions();
    };
    ShowMixed(20);
    EXPECT_EQ(ahead(-1), Prefetches());  // there are no items before the first
    ScrollForward(47);
    EXPECT_EQ(ahead(30), (Prefetches{{11, 13}, {12, 23}}));
    EXPECT_EQ(ahead(-30), (Prefetches{{2, 7}, {1, 17}}));
    EXPECT_EQ(ahead(0, 30), Prefetches());  // the list does not scroll across its lanes
}

TEST_P(StaggeredDirectionTest, ScrollBarCountsPixels) {
    const auto& state = list_.GetState();
    const auto bar = [&] {
        const Ints values{manager_.ComputeVerticalScrollOffset(state),
                          manager_.ComputeVerticalScrollExtent(state),
                          manager_.ComputeVerticalScrollRange(state)};
        EXPECT_EQ(values, (Ints{manager_.ComputeHorizontalScrollOffset(state),
                                manager_.ComputeHorizontalScrollExtent(state),
                                manager_.ComputeHorizontalScrollRange(state)}));
        return values;
    };
    EXPECT_EQ(bar(), (Ints{0, 0, 0}));
    Show(40);
    ScrollForward(65);
    // 40 items of 20 pixels in two lanes. A reversed list begins at 400 - 70 and scrolls by -65.
    EXPECT_EQ(bar(), (Ints{direction_.sign > 0 ? 65 : 265, 70, 400}));
}

TEST_P(StaggeredDirectionTest, AccessibilityEventHasVisiblePositions) {
    Show(40);
    ScrollForward(65);  // items 0 to 5 are out of view, and 6 and 7 are cut
    BarrierfreeEvent event;
    manager_.InitBarrierfreeEvent(event);
    EXPECT_EQ((Ints{event.fromIndex, event.toIndex, event.itemCount}), (Ints{6, 13, 40}));
}

TEST_P(StaggeredDirectionTest, AccessibilityGetsItemCountAndLanes) {
    Show(40);
    BarrierfreeNodeInfo info;
    manager_.InitBarrierfreeNodeInfo(info);
    EXPECT_EQ((Ints{info.collection->rowCount, info.collection->columnCount}),
              (direction_.vertical ? Ints{40, 2} : Ints{2, 40}));
    // Item 5 is in the second lane. Its place along the list is reported as -1.
    manager_.InitBarrierfreeNodeInfoItem(View(5), info);
    EXPECT_EQ((Ints{info.collectionItem->row, info.collectionItem->column}),
              (direction_.vertical ? Ints{-1, direction_.rtl ? 0 : 1} : Ints{1, -1}));
}

TEST_P(StaggeredDirectionTest, FocusSearchLaysOutMoreItemsAndKeepsLane) {
    const int across = direction_.vertical ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_UP;
    focusable_ = true;
    ShowMixed(20);
    EXPECT_EQ(FindFocusAfter(5, across), -1);  // the grid has no other items across its lanes
    EXPECT_EQ(FindFocusAfter(5, Side(1)), 7);
    EXPECT_EQ(manager_.GetShownChildCount(), 8);  // one more in each lane

    Jump(10, 0);
    EXPECT_EQ(FindFocusAfter(10, Side(-1)), 8);
}

TEST_P(StaggeredDirectionTest, FocusLeavesListAtFirstAndLastItems) {
    focusable_ = true;
    ShowMixed(20);
    for (const int from : {0, 1}) {
        EXPECT_EQ(list_.FindFocusableComponent(&View(from), Side(-1)), nullptr) << from;
    }
    ScrollForward(INT_MAX);
    for (const int from : {18, 19}) {
        EXPECT_EQ(list_.FindFocusableComponent(&View(from), Side(1)), nullptr) << from;
    }
}

TEST_P(StaggeredDirectionTest, KeepsPlaceWhileDetachedFromWindow) {
    ShowMixed(20);
    ScrollForward(45);
    const std::string before = Visible();
    root_.RemoveComponent(&list_);
    Draw();
    root_.AddComponent(&list_);
    Draw();
    EXPECT_EQ(Visible(), before);
}

TEST_P(StaggeredDirectionTest, ItemMayBecomeFullLaneWhenAttached) {
    const auto callbacks = std::make_shared<OnChildBoundStateChangeCallbacks>();
    callbacks->onBound = [&](UIComponent* child) {
        manager_.SetFullLane(child, OwnerOf(*child).item.id == 3);
    };
    list_.AddOnChildBoundStateChangeCallback(callbacks);
    ShowMixed(20);
    EXPECT_EQ(Visible(), "0a0 1b0 2b20 3*40");
    ScrollForward(100);
    ScrollForward(-50);
    EXPECT_EQ(Visible(), "3*-10 4a30 5b30 6a40 7a60 8b60");
    ScrollForward(150);  // the component of item 3 shows an item in a single lane
    const std::string visible = Visible();
    EXPECT_THAT(visible, testing::Not(HasSubstr("*")));
    LayOutAgain();
    EXPECT_EQ(Visible(), visible);
}

TEST_P(StaggeredDirectionTest, FullLaneItemKeepsLanesWhenBindSetsSize) {
    const auto callbacks = std::make_shared<OnChildBoundStateChangeCallbacks>();
    callbacks->onBound = [&](UIComponent* child) {
        manager_.SetFullLane(child, OwnerOf(*child).item.id == 3);
    };
    list_.AddOnChildBoundStateChangeCallback(callbacks);
    provider_.onBind = [](ItemOwner& owner, int) {
        // An application can set a size like this, with a configuration that knows no lanes.
        const UIMarginLayoutConfig config(
            *QorDynamicCast<UIMarginLayoutConfig>(owner.view->GetLayoutConfig()));
        owner.view->SetLayoutConfig(&config);
    };
    for (const bool animated : {false, true}) {
        list_.SetItemAnimation(animated ? &animation_ : nullptr);
        ShowMixed(20);
        provider_.Change(3);
        Draw();
        animation_.EndAnimations();
        EXPECT_EQ(Visible(), "0a0 1b0 2b20 3'*40") << animated;
    }
}

TEST_P(StaggeredDirectionTest, WrappingListFitsFewerItemsThanLanes) {
    manager_.SetLaneCount(3);
    const auto expectAllItemsInside = [&](const char* when) {
        EXPECT_EQ(OwnersIn(list_).size(), provider_.items.size()) << when;
        for (const ItemOwner* owner : OwnersIn(list_)) {
            EXPECT_TRUE(list_.GetContentRect().Contains(owner->view->GetRect()))
                << when << ": " << ShownItems();
        }
    };
    for (const int across : {100, MATCH_CONTENT}) {
        const Vector2<int> size = provider_.axis.Join<int>(MATCH_CONTENT, across);
        list_.SetWidth(size.x);
        list_.SetHeight(size.y);
        for (const int count : {1, 2, 3, 1}) {
            SCOPED_TRACE(count);
            Show(count);
            expectAllItemsInside("in the first layout");
            LayOutAgain();
            expectAllItemsInside("in the second layout");
            provider_.Insert(0);
            Draw();
            expectAllItemsInside("with one more item");
            LayOutAgain();
        }
    }
}

// Settings and the pass. --------------------------------------------------------------------------

TEST_F(StaggeredGridTest, NewManagerTakesOrderAndLaneCountOfList) {
    Manager other;
    other.SetLaneCount(4);
    list_.SetLaneCount(0);  // counts as 1
    list_.SetReverseLayout(true);
    list_.SetListLayoutManager(&other);
    EXPECT_TRUE(other.GetReverseLayoutChild());
    EXPECT_EQ(other.GetLaneCount(), 1);
}

TEST_F(StaggeredGridTest, NewOrientationSetsDragModeAndNewManagerKeepsBoth) {
    using DragMode = UIComponent::DragMode;
    // The list of the fixture has no orientation, so its manager has stayed vertical.
    EXPECT_EQ(list_.GetDragMode(), DragMode::VERTICAL);

    Manager other;
    list_.SetDragMode(DragMode::BOTH);
    list_.SetListLayoutManager(&other);
    EXPECT_EQ(list_.GetDragMode(), DragMode::BOTH);
    other.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
    EXPECT_EQ(list_.GetDragMode(), DragMode::HORIZONTAL);
}

TEST_F(StaggeredGridTest, InvalidSettingsAreIgnored) {
    manager_.SetLayoutOrientation(UILayoutManager::HORIZONTAL);
    manager_.SetLayoutOrientation(2);  // neither HORIZONTAL nor VERTICAL
    EXPECT_EQ(manager_.GetLayoutOrientation(), UILayoutManager::HORIZONTAL);
    EXPECT_EQ(list_.GetDragMode(), UIComponent::DragMode::HORIZONTAL);

    EXPECT_THAT(CaptureLog([&] { manager_.SetGapStrategy(2); }),
                HasSubstr("invalid gap strategy."));
    EXPECT_EQ(manager_.GetGapStrategy(), Manager::GAP_HANDLING_MOVE_ITEMS_BETWEEN_SPANS);

    manager_.SetLaneCount(0);
    EXPECT_EQ(manager_.GetLaneCount(), 2);
}

TEST_F(StaggeredGridTest, LaneCountIsLimited) {
    manager_.SetLaneCount(INT_MAX);
    EXPECT_EQ(manager_.GetLaneCount(), PART_LIMIT);
}

TEST_F(StaggeredGridTest, ChildGetsConfigurationThatFillsItsLane) {
    UIComponent plain;
    manager_.SetFullLane(&plain, /*fullLane=*/true);  // ignored: it has no configuration of a grid
    manager_.VerifyLayoutConfig(plain);
    EXPECT_FALSE(manager_.IsFullLane(&plain));
    EXPECT_EQ(plain.GetLayoutConfig()->width, MATCH_PARENT);
    EXPECT_EQ(plain.GetLayoutConfig()->height, MATCH_CONTENT);
}

TEST_F(StaggeredGridTest, CopiedConfigurationKeepsLaneButIsNotFullLane) {
    ShowMixed(5, {0});
    const Config copy(*Config::Of(&View(0)));
    EXPECT_TRUE(manager_.IsFullLane(&View(0)));
    EXPECT_FALSE(copy.IsFullLane());
    EXPECT_EQ(copy.GetLaneIndex(), 0);
}

TEST_F(StaggeredGridTest, ConfigurationWithoutLanesIsReplacedAndKeepsOwner) {
    Show(5);
    const UIListLayoutConfig withoutLanes(*Config::Of(&View(0)));
    UIComponent plain;
    plain.SetLayoutConfig(&withoutLanes);
    manager_.VerifyLayoutConfig(plain);
    EXPECT_EQ(Config::Of(&plain)->GetComponentOwner(), &Owner(0));
}

TEST_F(StaggeredGridTest, FirstItemKeepsPlaceWithNewLaneCountOrDirection) {
    Show(40);
    Jump(10, -5);
    manager_.SetLaneCount(1);
    EXPECT_EQ(Config::Of(&View(11))->GetLaneIndex(), Config::INVALID_LANE_ID);
    Draw();
    EXPECT_EQ(ShownItems(), "10@-5 11@15 12@35 13@55 14@75 15@95");
    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    EXPECT_EQ(ShownItems(), "10@-5 11@15 12@35 13@55 14@75 15@95");
    manager_.SetReverseLayoutChild(true);  // now the first item is 5 pixels beyond the other edge
    Draw();
    EXPECT_EQ(ShownItems(), "15@-15 14@5 13@25 12@45 11@65 10@85");
}

TEST_F(StaggeredGridTest, JumpReachesVisibleItemWithNewLaneCountOrDirection) {
    Show(40);
    manager_.SetLaneCount(1);
    Jump(8, 0);
    EXPECT_EQ(ShownItems(), "8@0 9@20 10@40 11@60 12@80");
    manager_.SetReverseLayoutChild(true);
    Jump(9, 0);
    EXPECT_EQ(ShownItems(), "13@0 12@20 11@40 10@60 9@80");
}

TEST_F(StaggeredGridTest, FirstItemReturnsToFirstLaneAfterDirectionChange) {
    ShowMixed(20, {1});
    for (const bool rtl : {true, false}) {
        Scroll(60);
        ASSERT_EQ(FindOwner(0), nullptr);
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        Draw();
        Scroll(-60);
        Jump(0);
        RunUntilIdle();
        // Both items are in the first lane, which is the right one from right to left.
        EXPECT_EQ(View(0).GetLeft(), rtl ? 50 : 0);
        EXPECT_EQ(View(2).GetLeft(), rtl ? 50 : 0);
    }
}

TEST_F(StaggeredGridTest, NewItemsAppearAfterJumpInEmptiedList) {
    Show(20);
    provider_.Remove(0, 20);
    Jump(0);
    EXPECT_EQ(ShownItems(), "");
    EXPECT_EQ(Positions(manager_)[0], (Ints{-1, -1, 99}));
    provider_.Insert(0, 3);
    Draw();
    EXPECT_EQ(ShownItems(), "20@0 21@0 22@20");
}

TEST_F(StaggeredGridTest, ItemsReappearAfterAllChildrenWereRecycled) {
    Show(20);
    manager_.RemoveAndCacheAllViews(list_.GetCachePolicy());  // while the lanes are full
    LayOutAgain();
    EXPECT_EQ(ShownItems(), "0@0 1@0 2@20 3@20 4@40 5@40 6@60 7@60 8@80 9@80");
}

TEST_F(StaggeredGridTest, ListBeginsAtStartWhenFewItemsRemain) {
    for (const bool reported : {false, true}) {
        ShowMixed(60, {0});
        Jump(50);
        // Keeps only the first three items. The list is told which are removed, or only that the
        // data has changed.
        if (reported) {
            provider_.Remove(3, 57);
        } else {
            provider_.items.resize(3);
            provider_.NotifyDataChanged();
        }
        Draw();
        EXPECT_EQ(ShownItems(), "0@0 1@30 2@30") << reported;
    }
}

TEST_F(StaggeredGridTest, JumpReachesItemWithoutLength) {
    for (const int itemSize : {20, 50, 100}) {
        provider_.itemSize = itemSize;
        provider_.Fill(30);
        // The items 4, 9, 14 and so on have no length.
        for (int i = 4; i < 30; i += 5) {
            provider_.items[i].size = 0;
        }
        Show();
        for (const int from : {0, 13, 29}) {
            for (int to = 4; to < 30; to += 5) {
                Jump(from);
                Jump(to);
                ASSERT_NE(FindOwner(to), nullptr) << from << " to " << to << ": " << ShownItems();
            }
        }
    }
}

TEST_F(StaggeredGridTest, JumpToItemCountShowsLastItem) {
    Show(3);
    Jump(3);
    EXPECT_EQ(ShownItems(), "0@0 1@0 2@20");
    Show(31);
    Jump(31);
    EXPECT_THAT(ShownItems(), testing::EndsWith(" 30@80"));
}

TEST_F(StaggeredGridTest, PassThatRecyclesAnchorSkipsNoPosition) {
    manager_.SetGapStrategy(Manager::GAP_HANDLING_NONE);
    ShowMixed(40, {24});
    Jump(25, 20);  // fills backwards to item 24
    Jump(0);
    Jump(22, -30);  // item 22 is the anchor, but lies out of view
    int position = OwnersIn(list_).front()->GetLayoutPosition();
    for (const ItemOwner* owner : OwnersIn(list_)) {
        EXPECT_EQ(owner->GetLayoutPosition(), position++) << ShownItems();
    }
}

TEST_F(StaggeredGridTest, RecyclingKeepsLastChildOfEachLane) {
    provider_.Fill(2);
    provider_.items[1].size = 500;
    Show();
    EXPECT_EQ(Scroll(300), 300);
    // Item 0 is out of view, but it is the last child of its lane.
    EXPECT_EQ(ShownItems(), "0@-300 1@-300");
    EXPECT_EQ(Positions(manager_)[0], (Ints{-1, 1, 99}));
}

TEST_F(StaggeredGridTest, ScrollStepMeasuresOnlyNewItems) {
    ShowMixed(40, {7});
    // Counts how often the items have been measured and laid out.
    const auto work = [&] {
        Vector2<int> sum;
        for (const auto& owner : provider_.owners) {
            const auto& view = static_cast<const ItemView&>(*owner->view);
            sum += {view.measures, view.layouts};
        }
        return sum;
    };
    const Vector2<int> before = work();
    const int bound = provider_.binds;
    Scroll(60);
    Window().DoTraverseHierarchy();
    const int added = provider_.binds - bound;
    EXPECT_GT(added, 0);
    EXPECT_EQ(work() - before, Vector2(added, added));
}

TEST_F(StaggeredGridTest, WrappingLanesFitBroadestItem) {
    manager_.SetLaneCount(3);
    provider_.makeView = [](int type) { return std::make_unique<Tile>(type == FULL ? 95 : 30, 1); };
    provider_.onBind = [bind = provider_.onBind](ItemOwner& owner, int position) {
        bind(owner, position);
        owner.view->SetWidth(MATCH_CONTENT);
    };
    list_.SetPadding(1, 2, 3, 4);
    // Returns the size of the list, and where the first three items begin.
    const auto measure = [&](uint32_t widthSpec, uint32_t heightSpec) {
        list_.RequestLayout();
        list_.Measure(widthSpec, heightSpec);
        return Ints{list_.GetMeasuredWidth(), list_.GetMeasuredHeight(), View(0).GetLeft(),
                    View(1).GetLeft(), View(2).GetLeft()};
    };
    ShowMixed(4);
    // Three lanes of 30 pixels; the longest is 60 pixels long. The paddings add 4 and 6.
    EXPECT_EQ(measure(AtMost(184), AtMost(500)), (Ints{94, 66, 1, 31, 61}));
    // The width limit leaves 20 pixels for each lane.
    EXPECT_EQ(measure(AtMost(64), Exactly(80)), (Ints{64, 80, 1, 21, 41}));
    // The item across all lanes is 95 pixels wide, so that each lane gets 31. Without a limit of
    // the height, all items are laid out.
    ShowMixed(20, {3});
    View(3).RequestLayout();
    EXPECT_EQ(measure(AtMost(184), Unspecified(0)), (Ints{97, 216, 1, 32, 63}));

    // From right to left, the first lane begins at the right end of the 184 pixels.
    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    ShowMixed(4);
    EXPECT_EQ(measure(AtMost(184), AtMost(500)), (Ints{94, 66, 151, 121, 91}));
}

TEST_F(StaggeredGridTest, SuccessorsOfRemovedItemsMoveInFromOutside) {
    list_.SetItemAnimation(&animation_);
    Show(30);
    provider_.Remove(6, 2);
    Draw();
    const std::string events = animation_.TakeEvents();
    for (const char* event : {"disappear 6 0,60 > ?", "persist 9 50,80 > 50,60",
                              "appear 10 0,100 > 0,80", "appear 11 50,100 > 50,80"}) {
        EXPECT_THAT(events, HasSubstr(event));
    }
    provider_.Move(6, 27);
    Draw();
    EXPECT_THAT(animation_.TakeEvents(), HasSubstr("appear 12 0,100 > 50,80"));
}

TEST_F(StaggeredGridTest, PreLayoutEndsAtLastOldItem) {
    list_.SetItemAnimation(&animation_);
    Show(3);
    provider_.Insert(1, 50);
    // If the pre-layout asked for a fourth item, it would get no component, and log that.
    EXPECT_THAT(CaptureLog([&] { Draw(); }), testing::Not(HasSubstr("view is nullptr")));
}

TEST_F(StaggeredGridTest, OldOwnerOfChangedItemCanShowAnotherItem) {
    list_.SetItemAnimation(&animation_);
    Show(30);
    ItemOwner& old = Owner(8);
    provider_.Change(8);
    Draw();
    animation_.EndAnimation(old);
    // The items 10 and 11 come into view. Item 10 still has an owner, and item 11 gets the old one.
    Scroll(10);
    ASSERT_EQ(&Owner(11), &old);
    EXPECT_EQ(View(11).GetTop(), 90);
}

TEST_F(StaggeredGridTest, RemovalOfLastItemsKeepsListAtEnd) {
    list_.SetItemAnimation(&animation_);
    Show(60);
    Scroll(INT_MAX);
    animation_.TakeEvents();
    provider_.Remove(48, 12);
    Draw();
    EXPECT_THAT(ShownItems(), testing::EndsWith(" 47@80"));
    // The items that appear slide in from outside.
    EXPECT_THAT(animation_.TakeEvents("appear"), testing::Not(HasSubstr("?")));
}

TEST_F(StaggeredGridTest, ItemsPushedOutByOverscrollReturnWhenScrollStops) {
    list_.SetReboundEffect(true);
    Show(40);
    list_.ScrollToPosition(39);
    Draw();
    const std::string atRest = ShownItems();
    touch_.Down({50, 90});
    for (float y = 80; y > 0; y -= 10) {
        touch_.Move({50, y});
        Tick();
    }
    ASSERT_GT(list_.GetOverscroll().y, 0);
    list_.StopScroll();
    Draw();
    EXPECT_EQ(ShownItems(), atRest);
}

TEST_F(StaggeredGridTest, GapRepairIsAnimated) {
    list_.SetItemAnimation(&animation_);
    Show(30);
    Jump(21, 0);
    // Without its old lane, item 0 gets the second one on the way back.
    manager_.ClearLaneAssignments();
    Draw();
    Scroll(-INT_MAX);
    ComeToRest();
    EXPECT_THAT(animation_.TakeEvents(), HasSubstr("persist 0 50,0 > 0,0"));
}

TEST_F(StaggeredGridTest, OnlyChangesOfShownItemsRequestLayout) {
    Show(40);
    Jump(10, 0);
    // The items 10 to 19 are shown. Returns whether a change of `count` items from `start` on
    // requests a layout.
    const auto requestsLayout = [&](int start, int count) {
        LayOutAgain();
        manager_.OnItemsUpdated(&list_, start, count, NO_PAYLOAD);
        return list_.NeedLayout();
    };
    EXPECT_FALSE(requestsLayout(5, 5));
    EXPECT_TRUE(requestsLayout(5, 6));
    EXPECT_TRUE(requestsLayout(19, INT_MAX));
    EXPECT_FALSE(requestsLayout(20, 1));
}

// Queries. ----------------------------------------------------------------------------------------

TEST_F(StaggeredGridTest, FindsVisibleItemsOfEachLane) {
    ShowMixed(20);
    // The first lane now shows the items 3, 6, 8 and 11, and the second one 2, 4, 5, 7, 9 and 10.
    // The first and the last item of each lane are cut.
    Scroll(35);
    EXPECT_EQ(Positions(manager_),
              (std::vector<Ints>{{3, 2, 99}, {6, 4, 99}, {11, 10, 99}, {8, 9, 99}}));
    EXPECT_EQ(manager_.FindFirstShowedChildClosestToStart(/*fullyVisible=*/false), &View(2));
    EXPECT_EQ(manager_.FindFirstShowedChildClosestToStart(/*fullyVisible=*/true), &View(4));
    EXPECT_EQ(manager_.FindFirstShowedChildClosestToEnd(/*fullyVisible=*/true), &View(9));
    Ints one(1);  // has room for the first lane only
    manager_.FindLastShowItemPositions(one);
    EXPECT_EQ(one, Ints{11});

    manager_.SetReverseLayoutChild(true);
    ShowMixed(20);
    Scroll(-35);
    EXPECT_EQ(Positions(manager_),
              (std::vector<Ints>{{3, 2, 99}, {6, 4, 99}, {11, 10, 99}, {8, 9, 99}}));
}

TEST_F(StaggeredGridTest, FocusSearchFallsBackToPartlyVisibleItem) {
    Show(40);  // no item can take the focus
    Jump(10, -5);
    // Item 21, in the lane of item 13, is cut by the end of the list.
    EXPECT_EQ(FindFocusAfter(13, UIComponent::FOCUS_DOWN), 21);
    EXPECT_EQ(manager_.GetShownChildCount(), 14);  // the search lays out a third of the list more
    // The partly visible item of this lane is item 11 itself, so the search returns the outermost.
    EXPECT_EQ(FindFocusAfter(11, UIComponent::FOCUS_UP), 7);
}

TEST_F(StaggeredGridTest, FocusStaysInListWhileItemsFollow) {
    provider_.Fill(20);
    provider_.items[0].size = 250;  // it ends far below its neighbours
    focusable_ = true;
    Show();
    const UIComponent* next = list_.FindFocusableComponent(&View(0), UIComponent::FOCUS_DOWN);
    ASSERT_NE(next, nullptr);
    EXPECT_GE(next->GetTop(), 250);
}

TEST_F(StaggeredGridTest, FocusStaysOnOnlyFocusableItemWhileItemsFollow) {
    focusable_ = true;
    Show(40);
    Jump(11, -5);
    // Only item 16 can take the focus. Items without a component follow on both sides, so the focus
    // does not leave the list.
    for (const auto& owner : provider_.owners) {
        owner->view->SetFocusable(/*mode=*/0u);  // not focusable
    }
    focusable_ = false;
    View(16).SetFocusableInTouchMode(true);
    Window().SetTouchMode(false);
    ASSERT_TRUE(View(16).RequestFocus());
    for (const auto side : {UIComponent::FOCUS_UP, UIComponent::FOCUS_DOWN}) {
        EXPECT_EQ(list_.FindFocusableComponent(&View(16), side), &View(16)) << side;
    }
}

TEST_F(StaggeredGridTest, FocusMovesBeyondLastVisibleItem) {
    focusable_ = true;
    Show(40);
    const UIComponent* found = list_.FindFocusableComponent(&View(9), UIComponent::FOCUS_DOWN);
    EXPECT_EQ(found, &View(11));
}

TEST_F(StaggeredGridTest, FocusedItemStaysVisibleAlthoughGapsClose) {
    // With these sizes, gaps close while the focus moves back.
    constexpr int SIZES[] = {20, 10, 25, 10, 20, 20, 25, 10, 15, 25, 15, 20, 10, 25, 15,
                             20, 10, 10, 20, 15, 20, 25, 20, 15, 25, 10, 15, 20, 20, 20};
    focusable_ = true;
    provider_.Fill(30);
    for (ListItem& item : provider_.items) {
        item.size = SIZES[item.id];
    }
    Show();
    Window().SetTouchMode(false);
    ASSERT_TRUE(View(0).RequestFocus());
    for (int i = 1; i < 15; ++i) {
        root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_NEXT);
        RunUntilIdle();
    }
    provider_.items[2].size = 10;
    provider_.Change(2);
    RunUntilIdle();
    for (int id = 13; id >= 0; --id) {
        root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        EXPECT_TRUE(View(id).IsFocused()) << id;
        EXPECT_TRUE(RectT<int>(0, 0, 100, 100).Contains(View(id).GetRect())) << id;
    }
}

TEST_F(StaggeredGridTest, ItemKeepsFocusWhenNewItemsPushItOutDuringScroll) {
    focusable_ = true;
    Show(40);
    Window().SetTouchMode(false);
    Scroll(10);
    ASSERT_EQ(View(10).GetRect(), RectT<int>(0, 90, 50, 20));
    ASSERT_TRUE(View(10).RequestFocus());
    Draw();
    ASSERT_EQ(list_.GetListScrollState(), UIComponent::ScrollState::SETTLING);
    provider_.Insert(1, 6);
    RunUntilIdle();
    EXPECT_TRUE(View(10).IsFocused());
    EXPECT_TRUE(RectT<int>(0, 0, 100, 100).Contains(View(10).GetRect()));
}

// Lanes, and lifetimes. ---------------------------------------------------------------------------

constexpr int NO_LINE = 7;

Ints LinesOf(UILaneInfo& lane) {
    return {lane.GetLine(START, NO_LINE), lane.GetLine(END, NO_LINE)};
}

TEST_F(StaggeredGridTest, LaneLinesFollowItsChildren) {
    ShowMixed(20, {3});
    UILaneInfo lane(/*index=*/0, &manager_);
    EXPECT_EQ(LinesOf(lane), (Ints{NO_LINE, NO_LINE}));
    lane.SetLine(3);
    lane.Push(END, &View(3));
    // Item 3 lies between 40 and 80. The gap of 10 pixels before it belongs to the lane.
    EXPECT_EQ(LinesOf(lane), (Ints{30, 80}));
    lane.Push(START, &View(0));
    // Moves only the lines that the lane already knows. The start is read from item 0 afterwards.
    lane.OnOffset(5);
    EXPECT_EQ(LinesOf(lane), (Ints{0, 85}));
    lane.Pop(END);
    EXPECT_EQ(Config::Of(&View(3))->GetLaneInfo(), nullptr);
}

TEST_F(StaggeredGridTest, ClearedLaneKeepsLineOnlyAtPadding) {
    ShowMixed(20, {3});
    UILaneInfo lane(/*index=*/0, &manager_);
    lane.Push(END, &View(0));
    lane.CacheReferenceLineAndClear(/*reverse=*/false, /*offset=*/-4);
    EXPECT_EQ(LinesOf(lane), (Ints{-4, -4}));
    lane.CacheReferenceLineAndClear(/*reverse=*/true, /*offset=*/0);  // -4 is far from the end
    EXPECT_EQ(LinesOf(lane), (Ints{NO_LINE, NO_LINE}));
}

TEST_F(StaggeredGridTest, LaneRefusesChildWithoutLaneConfiguration) {
    UILaneInfo lane(/*index=*/0, &manager_);
    UIComponent plain;
    EXPECT_THAT(CaptureLog([&] { lane.Push(END, &plain); }),
                HasSubstr("AppendToLane lp is nullptr"));
    EXPECT_EQ(lane.GetViewsSize(), 0);
}

TEST_F(StaggeredGridTest, LaneCountMayChangeDuringFill) {
    Show(40);
    provider_.onBind = [&](ItemOwner&, int position) { manager_.SetLaneCount(1 + position % 3); };
    Scroll(100);
    provider_.onBind = nullptr;
    manager_.SetLaneCount(4);
    Jump(0, 0);
    EXPECT_THAT(ShownItems(), testing::StartsWith("0@0 1@0 2@0 3@0 4@20"));
}

TEST_F(StaggeredGridTest, ManagerMayBeDestroyedBeforeList) {
    auto manager = std::make_unique<Manager>();
    list_.SetListLayoutManager(manager.get());
    Show(20);
    UILaneInfo lane(/*index=*/0, manager.get());
    manager.reset();
    EXPECT_EQ(Config::Of(provider_.owners[0]->view.get())->GetLaneInfo(), nullptr);
    EXPECT_EQ(lane.FindFirstVisibleItemPosition(), 0);
    LayOutAgain();  // must not use the destroyed manager
}

TEST_F(StaggeredGridTest, ListMayBeDestroyedBeforeManager) {
    VectorProvider provider;
    provider.Fill(20);
    auto& list = AddHostOwned<UIListComponent>({0, 0, 100, 100});
    list->SetListCachedPool(&pool_);
    list->SetLaneCount(2);
    list->SetListLayoutManager(&manager_);
    list->SetProvider(&provider);
    Draw();
    EXPECT_EQ(Positions(manager_)[0], (Ints{0, 1, 99}));
    list.reset();
    RunTasks();
    EXPECT_EQ(Positions(manager_), std::vector(4, Ints{-1, -1, 99}));
}

}  // namespace
}  // namespace KIVO::QOR
