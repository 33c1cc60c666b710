#include <climits>
#include <numeric>
#include <random>

#include "gmock/gmock.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/ui_state.h"
#include "testing/capture_log.h"
#include "testing/lane_pattern.h"
#include "testing/list_direction_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Ints = std::vector<int>;
using Prefetches = std::vector<UILayoutPrefetchRegistryImpl::Entry>;

/// The number of lanes, unless a test says otherwise.
constexpr int LANE_COUNT = 3;

/// Lane sizes that repeat. In three lanes they make the groups "0 1 1", "2 3 -", "4 4 4": item 1
/// spans two lanes, item 4 all, and the lane after item 3 stays empty.
const Ints MIXED = {1, 2, 1, 1, 3};

/// Records the positions for which a lane size is asked.
struct WatchedLanes : LanePattern {
    using LanePattern::LanePattern;

    int GetLaneSize(int position) override {
        asked.push_back(position);
        return LanePattern::GetLaneSize(position);
    }
    int GetLaneIndex(int position, int laneCount) override {
        return wrongIndex ? *wrongIndex : LanePattern::GetLaneIndex(position, laneCount);
    }
    /// Returns the positions since the last call.
    Ints TakeAsked() { return std::exchange(asked, {}); }

    Ints asked;
    std::optional<int> wrongIndex;  // if set, the lane index of all items
};

// The lane helper. --------------------------------------------------------------------------------

TEST(LaneInfoHelper, CachesAndOrderOfQueriesDoNotChangeLanes) {
    const struct {
        Ints sizes;
        Ints lanes, groups;  // expected for the positions 0 to 7 in three lanes
    } cases[] = {
        {MIXED, {0, 1, 0, 1, 0, 0, 1, 0}, {0, 0, 1, 1, 2, 3, 3, 4}},
        {{2, 2, 1, 3, 3, 1, 1, 1}, {0, 0, 2, 0, 0, 0, 1, 2}, {0, 1, 1, 2, 3, 4, 4, 4}},
        // Sizes below 1 count as 1.
        {{0, -1, INT_MIN, 2}, {0, 1, 2, 0, 2, 0, 1, 0}, {0, 0, 0, 1, 1, 2, 2, 3}},
        // An item that is larger than a group gets a group of its own.
        {{1, INT_MAX, INT_MAX, 1}, {0, 0, 0, 0, 1, 0, 0, 0}, {0, 1, 2, 3, 3, 4, 5, 6}},
    };
    std::mt19937 random;
    Ints order(8);
    std::iota(order.begin(), order.end(), 0);
    for (const auto& c : cases) {
        for (int run = 0; run < 24; ++run) {
            LanePattern helper(c.sizes);
            // Each combination of the two caches comes in six runs.
            helper.SetLaneIndexCacheEnabled((run & 1) != 0);
            helper.SetLaneGroupIndexCacheEnabled((run & 2) != 0);
            Ints lanes(8), groups(8);
            std::ranges::shuffle(order, random);
            for (const int position : order) {
                groups[position] = helper.GetCachedLaneGroupIndex(position, LANE_COUNT);
                lanes[position] = helper.GetCachedLaneIndex(position, LANE_COUNT);
            }
            EXPECT_EQ(lanes, c.lanes) << run;
            EXPECT_EQ(groups, c.groups) << run;
        }
    }
}

TEST(LaneInfoHelper, ItemAcrossAllLanesIsFoundWithoutOtherItems) {
    WatchedLanes helper(MIXED);
    helper.GetCachedLaneIndex(9, LANE_COUNT);  // item 9 spans all lanes
    EXPECT_EQ(helper.TakeAsked(), Ints{9});
}

TEST(LaneInfoHelper, SearchBeginsAtNearestCachedItem) {
    WatchedLanes helper(MIXED);
    helper.SetCachesEnabled(true);
    helper.GetCachedLaneIndex(10, LANE_COUNT);
    helper.GetCachedLaneGroupIndex(10, LANE_COUNT);
    helper.TakeAsked();
    const auto findItem12 = [&] {
        helper.GetCachedLaneIndex(12, LANE_COUNT);
        helper.GetCachedLaneGroupIndex(12, LANE_COUNT);
        return helper.TakeAsked();
    };
    // The search for the lane and that for the group each ask for the items 10 to 12.
    EXPECT_THAT(findItem12(), testing::UnorderedElementsAre(10, 11, 12, 10, 11, 12));
    EXPECT_EQ(findItem12(), Ints());  // both are cached now
}

TEST(LaneInfoHelper, DisablingCachesClearsThem) {
    LanePattern helper(MIXED);
    helper.SetCachesEnabled(true);
    helper.GetCachedLaneIndex(10, LANE_COUNT);
    helper.GetCachedLaneGroupIndex(10, LANE_COUNT);
    helper.SetCachesEnabled(false);
    helper.SetCachesEnabled(true);
    helper.sizes = {1};  // now item 10 is the second item of the fourth group
    EXPECT_EQ(helper.GetCachedLaneIndex(10, LANE_COUNT), 1);
    EXPECT_EQ(helper.GetCachedLaneGroupIndex(10, LANE_COUNT), 3);
}

TEST(LaneInfoHelper, CachesLimitSearchToSingleGroup) {
    WatchedLanes helper(MIXED);
    helper.SetCachesEnabled(true);
    helper.GetCachedLaneIndex(2001, LANE_COUNT);
    helper.GetCachedLaneGroupIndex(2001, LANE_COUNT);
    helper.TakeAsked();
    for (int position = 2000; position > 1900; --position) {
        helper.GetCachedLaneIndex(position, LANE_COUNT);
        helper.GetCachedLaneGroupIndex(position, LANE_COUNT);
        // Without the caches, it would be all earlier items.
        EXPECT_LE(helper.TakeAsked().size(), 8u) << position;
    }
}

TEST(LaneInfoHelper, FindFirstKeyLessThanReturnsGreatestKeyBelow) {
    const std::map<int, int> cache{{2, 0}, {5, 0}, {9, 0}};
    for (const auto& [position, key] : {std::pair{6, 5}, {5, 2}, {2, -1}, {100, 9}}) {
        EXPECT_EQ(UILaneInfoHelper::FindFirstKeyLessThan(cache, position), key);
    }
    EXPECT_EQ(UILaneInfoHelper::FindFirstKeyLessThan({}, 3), -1);
}

// The grid. ---------------------------------------------------------------------------------------

class GridTest : public ListFixtureWith<UIListGridLayoutManager> {
protected:
    GridTest() {
        manager_.SetLaneInfoHelper(lanes_.get());
        manager_.SetLaneCount(LANE_COUNT);
    }

    int Scroll(int distance) {
        const Vector2<int> step = provider_.axis.Join(distance, 0);
        return provider_.axis.Of(list_.GetScrolling().ScrollStep(step.x, step.y));
    }
    void Jump(int position, int offset) {
        manager_.ScrollToPositionWithOffset(position, offset);
        Draw();
    }
    /// Shows items whose contents have these sizes, which repeat.
    void ShowTiles(int count, std::vector<Vector2<int>> contents) {
        provider_.itemSize = MATCH_CONTENT;
        provider_.makeView = [](int) { return std::make_unique<Tile>(); };
        provider_.onBind = [contents](ItemOwner& owner, int position) {
            static_cast<Tile&>(*owner.view).content = contents[position % contents.size()];
            owner.view->RequestLayout();
        };
        Show(count);
    }
    void MakeFocusable(std::function<bool(int)> focusable = [](int) { return true; }) {
        provider_.onBind = [focusable](ItemOwner& owner, int position) {
            owner.view->SetFocusableInTouchMode(true);
            owner.view->SetEnabled(focusable(position));
        };
    }
    /// Returns the position of the item that OnFindFocusFailed chooses after the item `from`, or
    /// -1.
    int FindFocusAfter(int from, int side) {
        const UIListComponent::InterceptScope intercept(list_);
        return manager_.GetLayoutPosition(manager_.OnFindFocusFailed(
            &View(from), side, list_.GetCachePolicy(), list_.GetState()));
    }

    std::unique_ptr<WatchedLanes> lanes_ = std::make_unique<WatchedLanes>();
};

// All directions. ---------------------------------------------------------------------------------

/// A grid with MIXED items in each direction. A group is 20 pixels long.
class GridDirectionTest : public ListDirectionFixture<GridTest> {
protected:
    static constexpr int GROUP_LENGTH = 20;
    static constexpr int SPACE = 70;  // between the paddings, on both axes

    GridDirectionTest() {
        lanes_->sizes = MIXED;
        provider_.itemSize = GROUP_LENGTH - AROUND_ITEM;
    }

    /// Returns the side towards higher positions for 1, and towards lower positions for -1.
    UIComponent::FocusSide Side(int itemDirection) const {
        const bool toEnd = itemDirection == direction_.sign;
        return direction_.vertical ? (toEnd ? UIComponent::FOCUS_DOWN : UIComponent::FOCUS_UP)
                                   : (toEnd ? UIComponent::FOCUS_RIGHT : UIComponent::FOCUS_LEFT);
    }

    /// Shows 50 items, which make the groups 0 to 29. Of group 6, which begins with item 10, the
    /// first 3 pixels are out of view. The groups 7 and 8, with the items 12 to 14, are completely
    /// visible.
    void ShowFromGroup6() {
        Show(50);
        Jump(10, -3);
    }
    /// Returns the offset and the range of the scroll bar. If the first item lies at the end of the
    /// list, the offset is what follows the visible items in the data.
    Ints ScrollBar() const {
        const auto& state = list_.GetState();
        return direction_.vertical ? Ints{manager_.ComputeVerticalScrollOffset(state),
                                          manager_.ComputeVerticalScrollRange(state)}
                                   : Ints{manager_.ComputeHorizontalScrollOffset(state),
                                          manager_.ComputeHorizontalScrollRange(state)};
    }

    /// Returns the row and the column that accessibility reports for a group and a lane.
    Ints RowAndColumn(int group, int lane) const {
        return direction_.vertical ? Ints{group, lane} : Ints{lane, group};
    }

    /// Describes the visible groups: the item in each lane, and the distance in pixels between the
    /// padding with which the list begins and the group. In "0 1 1@-5, 2 3 -@15", the first group
    /// is cut by 5 pixels, and item 1 spans two lanes.
    std::string DescribeGroups() const {
        const Ints borders{0, 23, 46, SPACE};  // where the lanes begin, and the last one ends
        const bool mirrored = direction_.vertical && direction_.rtl;  // lane 0 is the right one
        const LayoutAxis axis = provider_.axis;
        std::map<int, std::vector<std::string>> groups;
        for (const ItemOwner* owner : OwnersIn(list_)) {
            const Area area = OuterAreaOf(*owner->view);
            EXPECT_EQ(axis.Of(area.width, area.height), GROUP_LENGTH);
            const int start = axis.Of(area.x, area.y);
            const int offset = direction_.sign > 0 ? start : SPACE - GROUP_LENGTH - start;
            const int from = axis.Of(area.y, area.x);
            const int to = from + axis.Of(area.height, area.width);
            EXPECT_THAT(borders, testing::IsSupersetOf({from, to}));
            if (offset <= -GROUP_LENGTH || offset >= SPACE) {
                continue;  // the item lies outside the paddings
            }
            auto& group = groups.try_emplace(offset, 3, "-").first->second;
            for (int lane = 0; lane < 3; ++lane) {
                if (borders[lane] >= from && borders[lane] < to) {
                    group[mirrored ? 2 - lane : lane] = owner->Name();
                }
            }
        }
        std::string text;
        for (const auto& [offset, group] : groups) {
            text.append(text.empty() ? "" : ", ").append(group[0]).append(" ").append(group[1]);
            text.append(" ").append(group[2]).append("@").append(std::to_string(offset));
        }
        return text;
    }
};

INSTANTIATE_TEST_SUITE_P(, GridDirectionTest, testing::ValuesIn(LIST_DIRECTIONS),
                         testing::PrintToStringParamName());

TEST_P(GridDirectionTest, FirstItemFollowsPaddingChanges) {
    provider_.Fill(60);
    ExpectItemFollowsPadding(0);
}

TEST_P(GridDirectionTest, KeepsPlaceWhenFirstVisibleItemMovesAway) {
    lanes_->sizes = {1};
    constexpr const char* WITHOUT_ITEM_0 = "1 2 3@0, 4 5 6@20, 7 8 9@40, 10 11 12@60";
    constexpr const char* WITHOUT_ITEM_30 = "31 32 33@-5, 34 35 36@15, 37 38 39@35, 40 41 42@55";
    // Each row names the first visible item, the change, and the groups that are visible after it.
    const std::vector<Change> changes = {
        {0, [&] { provider_.Move(0, 59); }, WITHOUT_ITEM_0},
        {0, [&] { provider_.Remove(0); }, WITHOUT_ITEM_0},
        {0, [&] { provider_.Move(4, 0); }, "4 0 1@0, 2 3 5@20, 6 7 8@40, 9 10 11@60"},
        {30, [&] { provider_.Move(30, 59); }, WITHOUT_ITEM_30},
        {30, [&] { provider_.Remove(30); }, WITHOUT_ITEM_30},
        {30, [&] { provider_.Move(30, 0); }, "29 31 32@-5, 33 34 35@15, 36 37 38@35, 39 40 41@55"},
    };
    ExpectAfterChanges(
        changes, [&] { Show(60); }, [&] { return DescribeGroups(); });
}

TEST_P(GridDirectionTest, ChangeBeforeVisibleItemsMovesThemByOneLane) {
    lanes_->sizes = {1};
    constexpr const char* ONE_BACK = "29 30 31@-5, 32 33 34@15, 35 36 37@35, 38 39 40@55";
    constexpr const char* ONE_ON = "31 32 33@-5, 34 35 36@15, 37 38 39@35, 40 41 42@55";
    // Each row names the first visible item, the change, and the groups that are visible after it.
    const std::vector<Change> changes = {
        {0, [&] { provider_.Insert(0); }, "60 0 1@0, 2 3 4@20, 5 6 7@40, 8 9 10@60"},
        {30, [&] { provider_.Insert(0); }, ONE_BACK},
        {30, [&] { provider_.Insert(0, 2); }, ONE_ON},
        {30, [&] { provider_.Remove(0); }, ONE_ON},
        {30, [&] { provider_.Remove(0, 2); }, ONE_BACK},
    };
    ExpectAfterChanges(
        changes, [&] { Show(60); }, [&] { return DescribeGroups(); });
}

TEST_P(GridDirectionTest, ShowsSameGroupsWhenScrolledBack) {
    Show(24);
    for (const bool cached : {false, true}) {
        lanes_->SetCachesEnabled(cached);
        EXPECT_EQ(DescribeGroups(), "0 1 1@0, 2 3 -@20, 4 4 4@40, 5 6 6@60");
        EXPECT_EQ(ScrollForward(-1), 0);
        // The 14 groups are 280 pixels long. So the list can scroll by 210 pixels, or 15 times 14.
        std::vector<std::string> seen;
        for (int step = 0; step < 14; ++step) {
            seen.push_back(DescribeGroups());
            ASSERT_EQ(ScrollForward(14), 14);
        }
        EXPECT_EQ(ScrollForward(INT_MAX), 14);
        EXPECT_EQ(DescribeGroups(), "17 18 -@-10, 19 19 19@10, 20 21 21@30, 22 23 -@50");
        EXPECT_EQ(ScrollForward(-14), -14);
        for (; !seen.empty(); seen.pop_back()) {
            ASSERT_EQ(ScrollForward(-14), -14);
            EXPECT_EQ(DescribeGroups(), seen.back());
        }
    }
    EXPECT_LT(provider_.created, 20);  // the components are recycled
}

TEST_P(GridDirectionTest, TranslatedItemDoesNotSplitItsGroup) {
    lanes_->sizes = {1};
    Show(60);
    ASSERT_EQ(ScrollForward(100), 100);
    const std::string groups = DescribeGroups();  // from "15 16 17@0" to "24 25 26@60"
    for (const int direction : {1, -1}) {
        for (const int position : {14, 16, 17, 25, 26}) {
            // Because of its translation, the item stays in view for longer than its group.
            UIComponent& moved = View(position);
            const Vector2<int> shift = provider_.axis.Join(-40 * direction * direction_.sign, 0);
            moved.SetTranslationX(static_cast<float>(shift.x));
            moved.SetTranslationY(static_cast<float>(shift.y));
            ASSERT_EQ(ScrollForward(-60 * direction), -60 * direction);
            ASSERT_EQ(ScrollForward(60 * direction), 60 * direction);
            EXPECT_EQ(DescribeGroups(), groups) << position << " " << direction;
            moved.SetTranslationX(0);
            moved.SetTranslationY(0);
        }
    }
}

TEST_P(GridDirectionTest, JumpShowsWholeGroupOfTarget) {
    Show(60);
    Jump(21, -5);
    EXPECT_EQ(DescribeGroups(), "20 21 21@-5, 22 23 -@15, 24 24 24@35, 25 26 26@55");
    list_.ScrollToPosition(42);
    Draw();
    EXPECT_EQ(DescribeGroups(), "37 38 -@-10, 39 39 39@10, 40 41 41@30, 42 43 -@50");
    list_.ScrollToPosition(8);
    Draw();
    EXPECT_EQ(DescribeGroups(), "7 8 -@0, 9 9 9@20, 10 11 11@40, 12 13 -@60");
}

TEST_P(GridDirectionTest, KeepsPlaceWhenNoVisibleItemIsInFirstLane) {
    // A single group is visible, with the items 21 to 23. In five lanes, none of them is in the
    // first.
    list_.SetPadding(0, 0, 0, 0);
    lanes_->sizes = {1};
    provider_.itemSize = 100;  // the length of the list
    Show(60);
    Jump(21, 0);
    manager_.SetLaneCount(5);
    Draw();
    EXPECT_EQ(manager_.FindFirstVisibleChildViewPosition(), 20);  // it begins their group now
}

TEST_P(GridDirectionTest, AnimatedRemovalOfLastGroupsShowsEarlierGroups) {
    list_.SetItemAnimation(&animation_);
    Show(30);
    ScrollForward(INT_MAX);
    provider_.Remove(20, 10);
    Draw();
    EXPECT_EQ(DescribeGroups(), "14 14 14@0, 15 16 16@20, 17 18 -@40, 19 19 19@60");
}

TEST_P(GridDirectionTest, SmoothScrollReachesNearAndFarItems) {
    provider_.recordsCalls = false;
    lanes_->SetCachesEnabled(true);
    Show(1200);
    const std::pair<int, const char*> steps[] = {
        {8, "2 3 -@-10, 4 4 4@10, 5 6 6@30, 7 8 -@50"},
        {1001, "995 996 996@-10, 997 998 -@10, 999 999 999@30, 1000 1001 1001@50"},
        {994, "994 994 994@0, 995 996 996@20, 997 998 -@40, 999 999 999@60"},
        {901, "900 901 901@0, 902 903 -@20, 904 904 904@40, 905 906 906@60"},
    };
    for (const auto& [target, groups] : steps) {
        list_.SmoothScrollToPosition(target);
        RunUntilIdle();
        EXPECT_EQ(DescribeGroups(), groups);
    }
}

TEST_P(GridDirectionTest, FindsOutermostVisibleItems) {
    Show(60);
    Jump(10, -3);  // "10 11 11@-3, 12 13 -@17, 14 14 14@37, 15 16 16@57"
    EXPECT_EQ(manager_.FindFirstVisibleChildViewPosition(), 10);
    EXPECT_EQ(manager_.FindFirstCompletelyVisibleChildViewPosition(), 12);
    EXPECT_EQ(manager_.FindLastCompletelyVisibleChildViewPosition(), 14);
    EXPECT_EQ(manager_.FindLastVisibleChildViewPosition(), 16);
}

TEST_P(GridDirectionTest, PrefetchesItemsOfNextGroup) {
    // Returns the positions, and by how many pixels the list can scroll before it needs them.
    const auto prefetch = [&](int distance) {
        const Vector2<int> step = provider_.axis.Join(direction_.sign * distance, 0);
        UILayoutPrefetchRegistryImpl registry;
        manager_.GatherAdjacentPrefetchPositions(step.x, step.y, list_.GetState(), &registry);
        return registry.GetPositions();
    };
    Show(60);
    Jump(10, -3);
    EXPECT_EQ(prefetch(-30), (Prefetches{{9, 3}}));                    // item 9 spans all lanes
    EXPECT_EQ(prefetch(30), (Prefetches{{17, 7}, {18, 7}, {19, 7}}));  // 19 is in the group after
    lanes_->sizes = {0};                                               // counts as 1
    EXPECT_EQ(prefetch(-30), (Prefetches{{9, 3}, {8, 3}, {7, 3}}));
    lanes_.reset();  // without a helper, the grid does not know which items the next group has
    EXPECT_EQ(prefetch(30), Prefetches());
}

TEST_P(GridDirectionTest, SmoothScrollBarMeasuresGroups) {
    manager_.SetReckonScrollbarInfoWithLanes(true);
    EXPECT_EQ(ScrollBar(), (Ints{0, 0}));  // the list is empty
    ShowFromGroup6();
    constexpr int RANGE = 30 * GROUP_LENGTH;
    constexpr int OFFSET = 6 * GROUP_LENGTH + 3;
    EXPECT_EQ(ScrollBar(), (Ints{direction_.sign > 0 ? OFFSET : RANGE - OFFSET - SPACE, RANGE}));
}

TEST_P(GridDirectionTest, ScrollBarCountsGroupsWithLaneInfoHelper) {
    ShowFromGroup6();
    manager_.SetReckonScrollbarInfoWithLanes(true);
    manager_.SetSmoothScrollbarEnabled(false);
    EXPECT_EQ(ScrollBar(), (Ints{direction_.sign > 0 ? 7 : 29 - 8, 30}));
    lanes_.reset();
    EXPECT_EQ(ScrollBar(), (Ints{0, 0}));
}

TEST_P(GridDirectionTest, ScrollBarCountsItemsWithoutLanes) {
    ShowFromGroup6();
    manager_.SetReckonScrollbarInfoWithLanes(false);
    manager_.SetSmoothScrollbarEnabled(false);
    lanes_.reset();
    EXPECT_EQ(ScrollBar(), (Ints{direction_.sign > 0 ? 12 : 49 - 14, 50}));
}

TEST_P(GridDirectionTest, AccessibilityCountsGroupsAndLanes) {
    const auto counts = [&] {
        BarrierfreeNodeInfo info;
        manager_.InitBarrierfreeNodeInfo(info);
        return Ints{info.collection.value().rowCount, info.collection.value().columnCount};
    };
    EXPECT_EQ(counts(), RowAndColumn(0, 3));
    Show(11);
    // The 11 items make 7 groups.
    EXPECT_EQ(counts(), RowAndColumn(7, 3));
}

TEST_P(GridDirectionTest, AccessibilityGetsGroupAndLaneOfItem) {
    Show(11);
    View(6).SetSelected(true);
    BarrierfreeNodeInfo info;
    manager_.InitBarrierfreeNodeInfoItem(View(6), info);
    // Item 6 begins in the second lane of the fourth group, "5 6 6".
    EXPECT_EQ((Ints{info.collectionItem.value().row, info.collectionItem.value().column}),
              RowAndColumn(3, 1));
    EXPECT_TRUE(info.enabled && info.selected && !info.focusable);
}

TEST_P(GridDirectionTest, FocusMovesToSameLaneOfNewGroup) {
    lanes_->sizes = {1};
    MakeFocusable();
    Show(60);
    Jump(30, -5);
    EXPECT_EQ(FindFocusAfter(40, Side(1)), 43);
    EXPECT_EQ(FindFocusAfter(32, Side(-1)), 29);
    // The grid does not scroll across its lanes, so it has no other items there.
    EXPECT_EQ(
        FindFocusAfter(32, direction_.vertical ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_UP),
        -1);
}

TEST_P(GridDirectionTest, FocusLeavesListAtFirstAndLastGroup) {
    MakeFocusable();
    Show(24);
    for (const int from : {0, 1}) {
        EXPECT_EQ(list_.FindFocusableComponent(&View(from), Side(-1)), nullptr) << from;
    }
    ScrollForward(INT_MAX);  // "22 23 -" is the last group
    for (const int from : {22, 23}) {
        EXPECT_EQ(list_.FindFocusableComponent(&View(from), Side(1)), nullptr) << from;
    }
}

// Settings. ---------------------------------------------------------------------------------------

TEST_F(GridTest, NullLaneInfoHelperIsIgnored) {
    Show(30);
    manager_.SetLaneInfoHelper(nullptr);
    EXPECT_EQ(manager_.GetLaneInfoHelper(), lanes_.get());
    EXPECT_FALSE(list_.NeedLayout());
}

TEST_F(GridTest, GridNeverLoadsFromEnd) {
    Show(30);
    manager_.SetLoadFromEnd(true);
    EXPECT_FALSE(manager_.GetLoadFromEnd());
    EXPECT_FALSE(list_.NeedLayout());
}

TEST_F(GridTest, InvalidOrPresentLaneCountIsIgnored) {
    Show(30);
    for (const int count : {0, -1, LANE_COUNT}) {  // the grid has LANE_COUNT lanes already
        manager_.SetLaneCount(count);
    }
    EXPECT_EQ(manager_.GetLaneCount(), LANE_COUNT);
    EXPECT_FALSE(list_.NeedLayout());
}

TEST_F(GridTest, NewLaneCountPreventsPredictiveAnimationsInNextLayout) {
    Show(30);
    manager_.SetLaneCount(2);
    EXPECT_FALSE(manager_.SupportsPredictiveItemAnimations());
    Draw();
    EXPECT_TRUE(manager_.SupportsPredictiveItemAnimations());
    EXPECT_EQ(AreaOf(View(3)), (Area{50, 20, 50, 20}));  // the second item of the second group
}

TEST_F(GridTest, LaneCountIsIgnoredWithoutLaneInfoHelper) {
    lanes_.reset();
    manager_.SetLaneCount(4);
    EXPECT_EQ(manager_.GetLaneCount(), LANE_COUNT);
}

TEST_F(GridTest, GridWithoutLaneInfoHelperHasSingleLane) {
    const Areas inSingleLane{{0, 0, 100, 20}, {0, 20, 100, 20}};
    UIListGridLayoutManager bare;
    list_.SetLaneCount(4);  // ignored by a grid without a helper
    list_.SetListLayoutManager(&bare);
    EXPECT_THAT(CaptureLog([&] { Show(2); }), testing::Not(HasSubstr("is nullptr")));
    EXPECT_EQ(bare.GetLaneCount(), 0);  // none is set
    EXPECT_EQ(AreasIn(list_), inSingleLane);

    // A helper that comes later does not change that, even if its items span two lanes.
    lanes_->sizes = {2};
    bare.SetLaneInfoHelper(lanes_.get());
    list_.RequestLayout();
    Draw();
    EXPECT_EQ(AreasIn(list_), inSingleLane);
}

TEST_F(GridTest, GridWithLaneInfoHelperTakesLaneCountAndOrderOfList) {
    Show(2);  // with another layout manager
    UIListGridLayoutManager grid;
    grid.SetLaneInfoHelper(lanes_.get());
    list_.SetLaneCount(4);
    list_.SetReverseLayout(true);  // the first group lies at the bottom
    list_.SetLoadFromEnd(true);    // ignored
    list_.SetListLayoutManager(&grid);
    Draw();
    EXPECT_EQ(AreasIn(list_), (Areas{{0, 80, 25, 20}, {25, 80, 25, 20}}));
}

TEST_F(GridTest, ChildGetsConfigurationThatFillsItsLane) {
    UIComponent plain;
    manager_.VerifyLayoutConfig(plain);
    ASSERT_NE(manager_.GetLayoutConfig(&plain), nullptr);
    EXPECT_EQ(plain.GetLayoutConfig()->width, MATCH_PARENT);
    EXPECT_EQ(plain.GetLayoutConfig()->height, MATCH_CONTENT);
}

TEST_F(GridTest, CopiedConfigurationHasNoLanes) {
    lanes_->sizes = MIXED;
    Show(5);
    const UIListGridLayoutConfig& config = *manager_.GetLayoutConfig(&View(1));
    const UIListGridLayoutConfig copy(config);
    EXPECT_EQ((Ints{config.GetLaneIndex(), config.GetLaneSize()}), (Ints{1, 2}));
    EXPECT_EQ((Ints{copy.GetLaneIndex(), copy.GetLaneSize()}), (Ints{0, 0}));
    EXPECT_EQ(copy.GetComponentOwner(), &Owner(1));
}

TEST_F(GridTest, ChangesOfDataAndLaneCountClearBothCaches) {
    VectorProvider other;
    other.Fill(30);
    const std::function<void()> changes[] = {
        [&] { provider_.Insert(25); },          [&] { provider_.Remove(25); },
        [&] { provider_.Move(25, 26); },        [&] { provider_.Change(25); },
        [&] { provider_.NotifyDataChanged(); }, [&] { manager_.SetLaneCount(4); },
        [&] { list_.SetProvider(&other); }};
    lanes_->SetCachesEnabled(true);
    Show(30);
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        const int count = manager_.GetLaneCount();
        lanes_->GetCachedLaneIndex(22, count);
        lanes_->GetCachedLaneGroupIndex(22, count);
        // With other lane sizes, each value that is still cached would be wrong.
        lanes_->sizes = {lanes_->sizes[0] == 1 ? 3 : 1};
        change();
        Draw();
        LanePattern fresh(lanes_->sizes);  // has no cached values
        const int now = manager_.GetLaneCount();
        EXPECT_EQ(lanes_->GetCachedLaneIndex(22, now), fresh.GetLaneIndex(22, now));
        EXPECT_EQ(lanes_->GetCachedLaneGroupIndex(22, now), fresh.GetLaneGroupIndex(22, now));
    }
    list_.SetProvider(&provider_);
}

// Measuring. --------------------------------------------------------------------------------------

TEST(GridBorders, OddPixelsAreSpreadOverTheLanes) {
    // Each list has the beginnings of the lanes, and then the end of the last lane.
    for (const Ints& borders : {Ints{0, 3, 6, 10}, Ints{0, 4, 7, 11}, Ints{0, 2, 5, 7, 10},
                                Ints{0, 0, 0, 1}, Ints{0, INT_MAX / 2, INT_MAX}}) {
        EXPECT_EQ(UIListGridLayoutManager::CalculateLaneInfoOfPerGroup(
                      static_cast<int>(borders.size()) - 1, borders.back()),
                  borders);
    }
}

TEST_F(GridTest, ItemsAreStretchedToLongestOfTheirGroup) {
    ShowTiles(4, {{5, 40}, {5, 60}, {5, 50}});
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_EQ(AreasIn(list_),
                  (Areas{{0, 0, 33, 60}, {33, 0, 33, 60}, {66, 0, 34, 60}, {0, 60, 33, 40}}));
        EXPECT_EQ(static_cast<Tile&>(View(0)).specs.y, Exactly(60));
        EXPECT_EQ(static_cast<Tile&>(View(1)).measures, 1);
        // In the second pass, the frame of item 0 has the length of the group already. But the item
        // is measured with its own length first.
        View(0).RequestLayout();
        Draw();
    }
}

TEST_F(GridTest, StretchedItemShrinksWhenLongNeighbourIsRemoved) {
    ShowTiles(4, {{5, 20}, {5, 60}, {5, 30}});
    provider_.Remove(1);
    Draw();
    EXPECT_EQ(AreasIn(list_), (Areas{{0, 0, 33, 30}, {33, 0, 33, 30}, {66, 0, 34, 30}}));
}

TEST_F(GridTest, WrappingLanesFitBroadestItem) {
    lanes_->sizes = {1, 2, 1};
    list_.SetPadding(1, 2, 3, 4);
    list_.SetWidth(MATCH_CONTENT);
    list_.SetHeight(MATCH_CONTENT);
    ShowTiles(3, {{10, 20}, {40, 10}, {5, 15}});
    // The broadest item spans two lanes, so a lane is 20 pixels wide. The paddings add 4 and 6.
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_EQ(AreaOf(list_), (Area{0, 0, 64, 41}));
        EXPECT_EQ(AreasIn(list_), (Areas{{1, 2, 20, 20}, {21, 2, 40, 20}, {1, 22, 20, 15}}));
        View(2).RequestLayout();  // the second pass finds the lanes as broad as before
        Draw();
    }
}

TEST_F(GridTest, WrappingRowsFitHighestItem) {
    MakeHorizontal();
    list_.SetHeight(MATCH_CONTENT);
    ShowTiles(4, {{20, 10}, {30, 15}, {10, 5}});
    EXPECT_EQ(AreaOf(list_), (Area{0, 0, 100, 45}));
    EXPECT_EQ(AreasIn(list_),
              (Areas{{0, 0, 30, 15}, {0, 15, 30, 15}, {0, 30, 30, 15}, {30, 0, 20, 15}}));
}

TEST_F(GridTest, ScrollStepMeasuresOnlyNewGroup) {
    // A component that shows another item has to be measured again.
    provider_.onBind = [](ItemOwner& owner, int) { owner.view->RequestLayout(); };
    Show(300);
    Jump(150, 0);
    const auto takeMeasuresAndLayouts = [&] {
        Ints sum{0, 0};
        for (const auto& owner : provider_.owners) {
            sum[0] += std::exchange(static_cast<ItemView&>(*owner->view).measures, 0);
            sum[1] += std::exchange(static_cast<ItemView&>(*owner->view).layouts, 0);
        }
        return sum;
    };
    takeMeasuresAndLayouts();
    lanes_->TakeAsked();
    Scroll(5);  // the group with the items 165 to 167 comes into view
    EXPECT_EQ(takeMeasuresAndLayouts(), (Ints{3, 3}));
    EXPECT_EQ(lanes_->TakeAsked(), (Ints{165, 166, 167}));
}

// Animations. -------------------------------------------------------------------------------------

/// Gives two lanes to the item with id 1, also when its position changes.
struct LanesOfItems : UILaneInfoHelper {
    explicit LanesOfItems(VectorProvider& data) : provider(data) {}
    int GetLaneSize(int position) override { return provider.items.at(position).id == 1 ? 2 : 1; }

    VectorProvider& provider;
};

TEST_F(GridTest, PreLayoutKeepsLanesOfRemovedItem) {
    LanesOfItems lanes(provider_);
    manager_.SetLaneInfoHelper(&lanes);
    list_.SetHeight(40);
    list_.SetItemAnimation(&animation_);
    Show(20);
    animation_.EndAnimations();
    animation_.TakeEvents();
    provider_.Remove(1);
    Draw();
    const std::string events = animation_.TakeEvents();
    // Each event names an item, and its corner in the pre-layout and in the new layout. A removed
    // item has none in the new layout.
    for (const char* event :
         {"disappear 1 33,0 > ?", "2 0,20 > 33,0", "5 0,40 > 33,20", "6 33,40 > 66,20"}) {
        EXPECT_THAT(events, HasSubstr(event));
    }
}

TEST_F(GridTest, PreLayoutAsksOnlyForPresentItems) {
    list_.SetItemAnimation(&animation_);
    Show(30);
    for (const auto& change : {std::function<void()>([&] { provider_.Remove(3, 27); }),
                               {[&] { provider_.Insert(0, 2); }}}) {
        lanes_->TakeAsked();
        change();
        EXPECT_THAT(CaptureLog([&] { Draw(); }), testing::Not(HasSubstr("Cannot find lane size")));
        EXPECT_THAT(lanes_->TakeAsked(), testing::Each(testing::Lt(provider_.GetItemCount())));
    }
}

TEST_F(GridTest, ItemsPushedOutOfViewDisappear) {
    list_.SetHeight(40);
    list_.SetItemAnimation(&animation_);
    Show(20);
    animation_.EndAnimations();
    animation_.TakeEvents();
    provider_.Insert(1, 2);
    Draw();
    EXPECT_EQ(animation_.TakeEvents("disappear"),
              "disappear 4 33,20 > 0,40, disappear 5 66,20 > 33,40");
}

// Focus. ------------------------------------------------------------------------------------------

TEST_F(GridTest, FocusPrefersItemThatSharesMostLanesThenLeftmost) {
    // The list shows one group. The focus moves from it down to the next.
    const struct {
        Ints sizes;     // lane sizes of the items in both groups
        int from;       // the item with the focus
        Ints disabled;  // items that can't take the focus
        int ltr, rtl;   // the expected item from left to right, and from right to left
    } cases[] = {
        // "0 1 1", "2 3 3": item 3 has both lanes of item 1.
        {{1, 2, 1, 2}, 1, {}, 3, 3},
        // "0 0 0", "1 2 2": item 2 has two lanes of item 0, and item 1 has one.
        {{3, 1, 2}, 0, {}, 2, 2},
        // "0 1 1", "2 3 4": the items 3 and 4 have one lane of item 1 each.
        {{1, 2, 1, 1, 1}, 1, {}, 3, 4},
        // "0 1 1", "2 3 3": item 3 is disabled.
        {{1, 2, 1, 2}, 1, {3}, 2, 2},
        // "0 1 2", "3 3 4": no item of the next group can take the focus. The search still returns
        // the best one, so that the list can scroll to it.
        {{1, 1, 1, 2, 1}, 0, {3, 4}, 3, 3},
    };
    list_.SetHeight(20);
    for (const auto& c : cases) {
        for (const bool rtl : {false, true}) {
            list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
            lanes_->sizes = c.sizes;
            MakeFocusable(
                [&](int position) { return std::ranges::count(c.disabled, position) == 0; });
            Show(30);
            EXPECT_EQ(FindFocusAfter(c.from, UIComponent::FOCUS_DOWN), rtl ? c.rtl : c.ltr)
                << &c - cases;
        }
    }
}

TEST_F(GridTest, FocusMovesToOutermostGroup) {
    lanes_->sizes = MIXED;
    MakeFocusable();
    Show(60);
    // The list shows the groups "22 23 -", "24 24 24", "25 26 26", "27 28 -" and "29 29 29". The
    // searches lay out "30 31 31" below them and "20 21 21" above.
    Jump(22, 0);
    EXPECT_EQ(FindFocusAfter(29, UIComponent::FOCUS_DOWN), 31);
    EXPECT_EQ(FindFocusAfter(22, UIComponent::FOCUS_UP), 20);
}

TEST_F(GridTest, FocusKeepsItsLaneOverSeveralMoves) {
    MakeFocusable();
    Show(60);
    UIComponent* focused = &View(13);
    ASSERT_TRUE(focused->RequestFocus());
    for (const int next : {16, 19, 22}) {
        focused = list_.FindFocusableComponent(focused, UIComponent::FOCUS_DOWN);
        ASSERT_EQ(manager_.GetLayoutPosition(focused), next);
        focused->RequestFocus();
        RunUntilIdle();
    }
    EXPECT_EQ(AreaOf(*focused), (Area{33, 80, 33, 20}));
}

TEST_F(GridTest, FocusSearchUsesNewLaneCountBeforeLayout) {
    MakeFocusable();
    Show(60);
    manager_.SetLaneCount(5);
    // Item 13 still lies in the second lane. The search lays out the items 15 to 19 in five lanes.
    EXPECT_EQ(FindFocusAfter(13, UIComponent::FOCUS_DOWN), 16);
    EXPECT_EQ(AreaOf(View(19)), (Area{80, 100, 20, 20}));
}

// Edges, and a faulty or missing helper. ----------------------------------------------------------

TEST_F(GridTest, KeepsPlaceWhenGroupEndsAtListEdge) {
    Show(60);
    list_.ScrollToPosition(50);
    RunUntilIdle();
    list_.SmoothScrollToPosition(6);  // the group before it stays laid out
    RunUntilIdle();
    ASSERT_EQ(View(5).GetBottom(), 0) << ShownItems();
    list_.RequestLayout();
    Draw();
    EXPECT_EQ(View(6).GetTop(), 0) << ShownItems();
}

TEST_F(GridTest, LaneSizeBelowOneCountsAsOne) {
    lanes_->sizes = {0, -1, INT_MIN};
    Show(60);
    Jump(31, 10);
    EXPECT_EQ(AreaOf(View(29)), (Area{66, -10, 34, 20}));
    EXPECT_EQ(AreaOf(View(31)), (Area{33, 10, 33, 20}));
}

TEST_F(GridTest, NothingIsLaidOutBeyondOversizedItem) {
    lanes_->sizes = {1, 1, 1, 1, INT_MAX, 1, 1, 1, 1, 4};  // items 4 and 9 do not fit
    Show(30);
    EXPECT_EQ(ShownItems(), "0@0 1@0 2@0 3@20");
    Jump(8, 60);
    EXPECT_EQ(ShownItems(), "5@0 6@0 7@0 8@20");
    EXPECT_EQ(Scroll(-50), 0);
    EXPECT_EQ(Scroll(50), 0);
}

TEST_F(GridTest, WrongLaneIndexCountsAsNearestLane) {
    Show(90);
    for (const int index : {7, INT_MAX, INT_MIN}) {
        lanes_->wrongIndex.reset();
        Jump(45, 0);
        lanes_->wrongIndex = index;
        EXPECT_EQ(Scroll(-20), -20);
        EXPECT_EQ(AreaOf(View(44)), (index > 0 ? Area{66, 0, 34, 20} : Area{0, 0, 33, 20}));
    }
}

TEST_F(GridTest, ItemsSpanSingleLanesAfterHelperIsDestroyed) {
    lanes_->sizes = {3};
    Show(4);
    lanes_.reset();
    list_.RequestLayout();
    EXPECT_THAT(CaptureLog([&] { Draw(); }),
                HasSubstr("UIListGridLayoutManager:GetLaneSize cachePolicy or state is nullptr"));
    EXPECT_EQ(AreasIn(list_),
              (Areas{{0, 0, 33, 20}, {33, 0, 33, 20}, {66, 0, 34, 20}, {0, 20, 33, 20}}));
}

TEST_F(GridTest, LayoutWithoutArgumentsIsLogged) {
    EXPECT_THAT(CaptureLog([&] { manager_.OnLayoutChildren(nullptr, nullptr); }),
                HasSubstr("UIListGridLayoutManager:OnLayoutChildren cachePolicy or state is"));
}

TEST_F(GridTest, QueriesAfterRemovalAskOnlyForPresentItems) {
    manager_.SetReckonScrollbarInfoWithLanes(true);
    Show(30);
    for (const int remaining : {6, 0}) {
        provider_.Remove(remaining, provider_.GetItemCount() - remaining);
        lanes_->TakeAsked();
        BarrierfreeNodeInfo info;
        manager_.InitBarrierfreeNodeInfo(info);
        manager_.InitBarrierfreeNodeInfoItem(View(14), info);
        manager_.ComputeVerticalScrollRange(list_.GetState());
        EXPECT_THAT(lanes_->TakeAsked(), testing::Each(testing::Lt(remaining)));
    }
}

TEST_F(GridTest, JumpBeyondLastItemAsksOnlyForPresentItems) {
    Show(31);
    list_.ScrollToPosition(31);
    Draw();
    EXPECT_THAT(ShownItems(), testing::EndsWith(" 30@80"));
    EXPECT_THAT(lanes_->TakeAsked(), testing::Each(testing::Lt(31)));
}

}  // namespace
}  // namespace KIVO::QOR
