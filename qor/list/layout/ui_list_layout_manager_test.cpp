#include "qor/list/layout/ui_list_layout_manager.h"

#include "gmock/gmock.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/layout/ui_scroll_bar_assistant.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_state.h"
#include "qor/list/ui_vsync_callback.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using Manager = UIListLayoutManager;

// Functions that need no list. --------------------------------------------------------------------

TEST(ListMeasureRules, ChildSpecDependsOnParentSpecAndScrolling) {
    const struct {
        uint32_t parent;
        int padding;
        int child;                // the size in the child's configuration
        uint32_t fixedSpec;       // expected if the parent does not scroll
        uint32_t scrollableSpec;  // expected if it does
    } cases[] = {
        {Exactly(100), 200, 30, Exactly(30), Exactly(30)},
        {Unspecified(500), 40, 0, Exactly(0), Exactly(0)},
        {Exactly(500), 40, MATCH_PARENT, Exactly(460), Exactly(460)},
        {AtMost(500), 40, MATCH_PARENT, AtMost(460), AtMost(460)},
        {Unspecified(500), 40, MATCH_PARENT, Unspecified(460), Unspecified(0)},
        {Exactly(500), 40, MATCH_CONTENT, AtMost(460), Unspecified(0)},
        {AtMost(500), 40, MATCH_CONTENT, AtMost(460), Unspecified(0)},
        {Unspecified(500), 40, MATCH_CONTENT, Unspecified(460), Unspecified(0)},
        {Exactly(100), 200, MATCH_PARENT, Exactly(0), Exactly(0)},
        {Exactly(100), 0, -3, Unspecified(0), Unspecified(0)},  // -3 is not a valid size
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        const int size = MeasureSpec::GetSize(c.parent);
        const uint32_t mode = MeasureSpec::GetMode(c.parent);
        EXPECT_EQ(Manager::GetChildMeasureSpec(size, mode, c.padding, c.child, /*canScroll=*/false),
                  c.fixedSpec);
        EXPECT_EQ(Manager::GetChildMeasureSpec(size, mode, c.padding, c.child, /*canScroll=*/true),
                  c.scrollableSpec);
    }
}

TEST(ListMeasureRules, ChosenSizeStaysWithinSpec) {
    // The arguments are the spec, the size of the content, and the least size.
    EXPECT_EQ(Manager::ChooseSize(Exactly(300), 100, 400), 300);
    EXPECT_EQ(Manager::ChooseSize(AtMost(300), 500, 0), 300);
    EXPECT_EQ(Manager::ChooseSize(AtMost(300), 100, 200), 200);
    EXPECT_EQ(Manager::ChooseSize(AtMost(300), 100, 400), 300);
    EXPECT_EQ(Manager::ChooseSize(Unspecified(50), 100, 200), 200);
}

TEST(ListMeasureRules, ChildSizeMustMatchSpecAndConfiguration) {
    // The child has been measured with 50 pixels. `dimension` is the size in its configuration. The
    // last spec has an unknown mode.
    const struct {
        uint32_t spec;
        int dimension;
        bool current;
    } cases[] = {
        {Unspecified(), MATCH_CONTENT, true}, {Unspecified(), 0, true},
        {Unspecified(), 51, false},           {AtMost(50), MATCH_CONTENT, true},
        {AtMost(49), MATCH_CONTENT, false},   {Exactly(50), 50, true},
        {Exactly(51), MATCH_PARENT, false},   {MeasureSpec::MODE_MASK | 50, 50, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Manager::IsMeasurementLatest(50, c.spec, c.dimension), c.current) << &c - cases;
    }
}

TEST(ListBoundFlags, FlagsMatchIfEachPairOfEdgesMatches) {
    using enum UIBoundFlags::Relation;
    constexpr int PARENT_START = 0;
    constexpr int PARENT_END = 500;
    const struct {
        int start;
        int end;
        uint32_t flags;
        bool matches;
    } cases[] = {
        {-20, 30, COMPLETELY_INSIDE, false},
        {0, 50, COMPLETELY_INSIDE, true},
        {450, 500, COMPLETELY_INSIDE, true},
        {450, 501, COMPLETELY_INSIDE, false},
        {-30, 0, END_AT_PARENT_START, true},
        {-30, 0, END_BEFORE_PARENT_START, false},
        {-30, -1, END_BEFORE_PARENT_START, true},
        {500, 530, START_AFTER_PARENT_END, false},
        {501, 530, START_AFTER_PARENT_END, true},
        {-30, 0, OVERLAPPING, false},
        {-30, 1, OVERLAPPING, true},
        {500, 530, OVERLAPPING, false},
        {-1, 501, START_BEFORE_PARENT_START | END_AFTER_PARENT_END, true},
        {INT_MIN, INT_MAX, 0, true},
    };
    for (const auto& c : cases) {
        const UIBoundFlags bounds{c.start, c.end, PARENT_START, PARENT_END};
        EXPECT_EQ(bounds.IsBoundsMatch(c.flags), c.matches) << &c - cases;
    }
}

// The link to the list. ---------------------------------------------------------------------------

/// The list has 100 x 100 pixels, and its items are 20 pixels high. ShownItems returns each item
/// with its top: "0@0 1@20".
using ListManagerTest = ListFixture;

TEST_F(ListManagerTest, ManagerLeavesFirstListForSecond) {
    Show(10);
    VectorProvider otherProvider;
    otherProvider.Fill(2);
    UIListComponent second;
    Place(root_, second, {0, 0, 50, 60});
    second.SetListCachedPool(&pool_);
    second.SetProvider(&otherProvider);

    second.SetListLayoutManager(&manager_);
    list_.RequestLayout();
    Draw();

    EXPECT_EQ(list_.GetListLayoutManager(), nullptr);
    EXPECT_EQ(ShownItems(), "");
    EXPECT_EQ(Describe(OwnersIn(second)), "0@0 1@20");
    EXPECT_EQ(manager_.GetItemCount(), 2);
    EXPECT_EQ(manager_.GetHeight(), 60);
}

TEST_F(ListManagerTest, UnboundManagerForgetsList) {
    list_.SetPadding(1, 2, 3, 4);
    Show(10);
    UIComponent& item = View(0);
    manager_.SetMeasureSpecs(AtMost(70), Unspecified(80));
    list_.SetListLayoutManager(nullptr);

    EXPECT_EQ(manager_.GetListComponent(), nullptr);
    EXPECT_EQ(manager_.GetPaddingTop(), 0);
    EXPECT_EQ(manager_.GetItemCount(), 0);
    EXPECT_EQ(manager_.GetWidth(), 0);
    EXPECT_EQ(manager_.GetWidthMode(), MeasureSpec::EXACTLY);
    EXPECT_THAT(CaptureLog([&] { manager_.AddComponent(&item); }),
                HasSubstr("UIListLayoutManager:AddComponentInternal listContainer_ is null"));
    EXPECT_EQ(list_.GetChildCount(), 0u);
}

TEST_F(ListManagerTest, ManagerWithoutListKeepsOrClearsInsets) {
    Show(10);
    UIComponent& item = View(0);
    list_.SetListLayoutManager(nullptr);

    // The first of these functions keeps the insets, and the second clears them.
    UIAround insets{1, 2, 3, 4};
    manager_.SetChildListAdornment(&item, insets);
    EXPECT_EQ(insets, (UIAround{1, 2, 3, 4}));
    manager_.CalculateListAdornmentsForChild(&item, insets);
    EXPECT_EQ(insets, UIAround());
}

TEST_F(ListManagerTest, ItemsLieWithinLargerOfBothPaddings) {
    list_.SetPadding(10, 0, 0, 0);
    list_.SetBgPadding(4, 6, 8, 30, /*apply=*/true);
    list_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Show(10);

    // The paddings are 10 at the left, 6 at the top, 8 at the right and 30 at the bottom.
    EXPECT_EQ(ShownItems(), "0@6 1@26 2@46 3@66");
    EXPECT_EQ(View(0).GetWidth(), 100 - 10 - 8);
    EXPECT_EQ(manager_.GetPaddingStart(), 8);
    EXPECT_EQ(manager_.GetPaddingEnd(), 10);
}

TEST_F(ListManagerTest, PostedTaskRunsOnceUnlessCancelled) {
    struct Task : UIVsyncCallback {
        void OnVsync(long long) override { ++runs; }
        int runs = 0;
    };
    const auto task = std::make_shared<Task>();
    Show(10);

    manager_.PostOnAnimation(task);
    RunUntilIdle();
    EXPECT_FALSE(manager_.RemoveCallbacks(task));  // no longer posted
    EXPECT_EQ(task->runs, 1);

    manager_.PostOnAnimation(task);
    EXPECT_TRUE(manager_.RemoveCallbacks(task));
    RunUntilIdle();
    EXPECT_EQ(task->runs, 1);
}

TEST_F(ListManagerTest, DisabledPrefetchingShrinksPuddle) {
    Show(20);
    // The puddle holds the last owners that have left the list, still bound to their items. It
    // takes all five children: two by default, and three more because of prefetching.
    manager_.SetPrefetchPeak(3, /*initial=*/false);
    list_.GetCachePolicy()->UpdateCachedPuddle();
    manager_.RemoveAndCacheAllViews(list_.GetCachePolicy());
    manager_.SetPrefetchWorkerEnabled(true);  // it is enabled already, so nothing changes
    EXPECT_EQ(pool_.held.size(), 0u);

    manager_.SetPrefetchWorkerEnabled(false);
    EXPECT_EQ(pool_.held.size(), 3u);
}

// Children. ---------------------------------------------------------------------------------------

class ListChildrenTest : public ListFixture {
protected:
    ListChildrenTest() { Show(10); }

    const std::shared_ptr<UICachePolicy>& Cache() const { return list_.GetCachePolicy(); }
};

TEST_F(ListChildrenTest, ChildSearchSkipsRemovedIgnoredAndHiddenItems) {
    Owner(1).AddFlags(UIComponentOwner::REMOVED);
    manager_.IgnoreChildView(&View(2));
    list_.GetChildManager()->Hide(View(3));

    // Indices skip only the hidden child.
    EXPECT_EQ(manager_.GetShownChildCount(), 4);
    EXPECT_EQ(manager_.GetShownChildOfIndex(3), &View(4));
    EXPECT_EQ(manager_.GetShownChildOfIndex(4), nullptr);
    // Removed items are found only in a pre-layout.
    for (const bool preLayout : {true, false}) {
        list_.GetState()->SetInPreLayout(preLayout);
        const auto find = [&](int position) {
            return manager_.Manager::FindChildViewByPosition(position);  // not the override
        };
        EXPECT_EQ(find(1), preLayout ? &View(1) : nullptr);
        EXPECT_EQ(find(2), nullptr);
        EXPECT_EQ(find(3), nullptr);
        EXPECT_EQ(find(4), &View(4));
    }
}

TEST_F(ListChildrenTest, AddedChildMovesWithoutLeavingWindow) {
    manager_.AddComponent(&View(0), /*index=*/-1);
    manager_.AddComponent(&View(3), /*index=*/0);
    manager_.AddComponent(&View(1), /*index=*/1);

    EXPECT_EQ(ShownItems(), "3@60 1@20 2@40 4@80 0@0");
    EXPECT_EQ(provider_.TakeEvents(), "");  // neither "attach" nor "detach"
}

TEST_F(ListChildrenTest, ForeignComponentIsNotAdded) {
    UIComponent stranger;
    EXPECT_THAT(CaptureLog([&] { manager_.AddComponent(&stranger); }),
                HasSubstr("UIListLayoutManager:AddComponentInternal owner is null"));
    manager_.AddComponent(nullptr);
    EXPECT_EQ(list_.GetChildCount(), 5u);
    EXPECT_EQ(Manager::GetLayoutPosition(&stranger), -1);
    EXPECT_EQ(Manager::GetItemViewType(&stranger), 0);
}

TEST_F(ListChildrenTest, RemovedChildIsBoundAgainAsHidden) {
    ItemOwner& first = Owner(0);
    list_.GetChildManager()->Hide(View(4));
    manager_.UnboundView(&View(4));  // does nothing for a hidden child
    manager_.UnboundView(&root_);    // or for a component that is no child
    manager_.UnboundView(first.view.get());
    EXPECT_EQ(ShownItems(), "1@20 2@40 3@60");
    EXPECT_EQ(HiddenItems(), "4@80");

    first.AddFlags(UIComponentOwner::REMOVED);
    manager_.BoundView(first.view.get(), /*index=*/0);
    EXPECT_EQ(HiddenItems(), "0@0 4@80");
    EXPECT_TRUE(list_.GetViewInfoManager()->IsDisappearing(&first));
}

TEST_F(ListChildrenTest, DrippedChildrenReturnOrAreRecycledAfterPass) {
    ItemOwner& one = Owner(1);
    ItemOwner& two = Owner(2);
    manager_.UnboundAndDripBoundViews(Cache());
    EXPECT_EQ(ShownItems(), "");

    // The items 1 and 2 return. They have never left the window.
    manager_.AddComponent(Cache()->GetViewOfPosition(1));
    manager_.AddDisappearingComponent(two.view.get(), /*index=*/0);
    EXPECT_EQ(ShownItems(), "2@40 1@20");
    EXPECT_EQ(provider_.TakeEvents(), "");
    EXPECT_FALSE(one.IsDrip() || one.IsReturnedFromDrip() || one.IsTmpUnbound() || two.IsDrip());
    EXPECT_FALSE(UIListLayoutConfig::Of(one.view.get())->GetPendingInvalidate());
    EXPECT_FALSE(list_.GetViewInfoManager()->IsDisappearing(&one));
    EXPECT_TRUE(list_.GetViewInfoManager()->IsDisappearing(&two));

    // The other three are recycled.
    manager_.RemoveAndCacheDripInt(Cache());
    EXPECT_EQ(provider_.TakeEvents("detach"), "detach 0, detach 3, detach 4");
    EXPECT_EQ(Cache()->GetDripViewCount(), 0);
    EXPECT_EQ(pool_.held.size(), 1u);  // the puddle holds the other two
    ExpectAtRest();
}

TEST_F(ListChildrenTest, AnimatedItemLeftInDripIsRecycledOnce) {
    list_.SetItemAnimation(&animation_);
    list_.SetChildCacheSize(0);  // so that recycled owners go to the pool at once
    provider_.Remove(0);
    Draw();
    ASSERT_FALSE(Owner(1).IsRecyclable());  // the item is moving up
    provider_.TakeEvents();

    manager_.UnboundAndDripView(&View(1), Cache());
    manager_.RemoveAndCacheDripInt(Cache());
    EXPECT_EQ(provider_.TakeEvents("recycle"), "recycle 1");
    animation_.EndAnimations();
    ExpectAtRest();
}

TEST_F(ListChildrenTest, DrippingRecyclesInvalidAndLeavesIgnoredChildren) {
    Owner(0).AddFlags(UIComponentOwner::INVALID);
    Owner(1).AddFlags(UIComponentOwner::INVALID | UIComponentOwner::REMOVED);
    manager_.IgnoreChildView(&View(2));

    // Item 0 is recycled, and the items 1, 3 and 4 are dripped.
    manager_.UnboundAndDripBoundViews(Cache());
    EXPECT_EQ(provider_.TakeEvents("recycle"), "recycle 0");
    EXPECT_EQ(Cache()->GetDripViewCount(), 3);

    // The ignored item 2 stays in the list.
    manager_.RemoveAndCacheDripInt(Cache());
    manager_.RemoveAndCacheAllViews(Cache());
    EXPECT_EQ(ShownItems(), "2@40");

    manager_.StopIgnoringChildView(&View(2));
    EXPECT_EQ(Owner(2).GetFlags(), UIComponentOwner::INVALID);  // its data may be old
    manager_.RemoveAndCacheAllViews(Cache());
    EXPECT_EQ(ShownItems(), "");
}

TEST_F(ListChildrenTest, ChildrenStayWithoutCachePolicy) {
    const std::shared_ptr<UICachePolicy> noPolicy;
    EXPECT_THAT(CaptureLog([&] { manager_.RemoveAndCacheView(&View(0), noPolicy); }),
                HasSubstr("RemoveAndCacheView cachePolicy or child is nullptr"));
    EXPECT_THAT(CaptureLog([&] { manager_.UnboundAndDripViewAt(0, noPolicy); }),
                HasSubstr("DripOrRecycleView cachePolicy is nullptr"));
    manager_.RemoveAndCacheViewOfIndex(0, noPolicy);
    manager_.RemoveAndCacheAllViews(noPolicy);
    EXPECT_EQ(manager_.GetShownChildCount(), 5);
}

TEST_F(ListChildrenTest, VerifiedConfigurationKeepsSizeOnlyWithMargins) {
    // Without margins, the child loses its size.
    UIComponent child;
    const UILayoutConfig plain(30, 40);
    child.SetLayoutConfig(&plain);
    manager_.VerifyLayoutConfig(child);
    ASSERT_NE(Manager::GetLayoutConfig(&child), nullptr);
    EXPECT_EQ(child.GetLayoutConfig()->width, MATCH_CONTENT);

    // With margins, it keeps both.
    UIMarginLayoutConfig margins(30, 40);
    margins.SetMargins(1, 2, 3, 4);
    child.SetLayoutConfig(&margins);
    manager_.VerifyLayoutConfig(child);
    ASSERT_NE(Manager::GetLayoutConfig(&child), nullptr);
    EXPECT_EQ(child.GetLayoutConfig()->height, 40);
    EXPECT_EQ(Manager::GetLayoutConfig(&child)->GetMargins().bottom, 4);
}

TEST_F(ListChildrenTest, VerifiedItemKeepsLinkToItsOwner) {
    // The link is in the configuration, from which GetLayoutPosition reads it.
    manager_.VerifyLayoutConfig(View(3));
    EXPECT_EQ(Manager::GetLayoutPosition(&View(3)), 3);
}

TEST_F(ListChildrenTest, ChildIsFlexibleWithoutFixedWidthAndHeight) {
    // The items fill the width of the list, but have a fixed height.
    EXPECT_FALSE(manager_.HasFlexibleChildInBothOrientations());
    View(4).SetHeight(MATCH_CONTENT);
    EXPECT_TRUE(manager_.HasFlexibleChildInBothOrientations());
}

TEST_F(ListChildrenTest, FillUsesDripListInOrderWithoutRemovedItems) {
    constexpr int FORWARD = Manager::LayoutState::ITEM_DIRECTION_TAIL;
    constexpr int BACKWARD = Manager::LayoutState::ITEM_DIRECTION_HEAD;
    Owner(3).AddFlags(UIComponentOwner::REMOVED);
    Manager::LayoutState cursor;
    cursor.dripList_ = {&Owner(4), nullptr, &Owner(0), &Owner(3), &Owner(2)};
    // Returns the names of the items that a fill gets from this position on, towards higher
    // positions (FORWARD) or lower ones (BACKWARD).
    const auto fill = [&](int from, int direction) {
        cursor.currentPosition_ = from;
        cursor.itemDirection_ = direction;
        cursor.UpdateCurrentPositionForNext();
        std::string names;
        while (cursor.HasMoreItemInProvider(list_.GetState())) {
            names += OwnerOf(*cursor.GetNextChildView(Cache())).Name();
        }
        return names;
    };
    EXPECT_EQ(fill(1, FORWARD), "24");
    EXPECT_EQ(fill(3, BACKWARD), "20");
    EXPECT_EQ(fill(0, FORWARD), "024");
    cursor.isPreLayout_ = true;
    EXPECT_EQ(fill(0, FORWARD), "");  // the items leave only after the pre-layout
}

TEST_F(ListChildrenTest, FillWithoutDripListGetsAnyItem) {
    Manager::LayoutState cursor;
    cursor.itemDirection_ = Manager::LayoutState::ITEM_DIRECTION_TAIL;
    cursor.currentPosition_ = 9;
    EXPECT_EQ(OwnerOf(*cursor.GetNextChildView(Cache())).Name(), "9");
    EXPECT_FALSE(cursor.HasMoreItemInProvider(list_.GetState()));
}

// Geometry. ---------------------------------------------------------------------------------------

/// A list with paddings, margins and adornment insets, each different on every side. An item has 58
/// x 20 pixels, and takes 75 x 39 with its margins and insets.
class ListGeometryTest : public ListFixture {
protected:
    struct Spacer : UIListAdornment {
        void GetItemOffsets(UIAround* offsets, UIComponent*, UIListComponent*,
                            std::shared_ptr<UIState>) override {
            *offsets = insets;
        }
        UIAround insets{2, 1, 3, 4};
    };

    ListGeometryTest() {
        provider_.makeView = [](int) {
            auto view = std::make_unique<Tile>();
            UIMarginLayoutConfig config(0, 0);
            config.SetMargins(5, 6, 7, 8);
            view->SetLayoutConfig(&config);
            return view;
        };
        list_.SetPadding(10, 5, 20, 15);
        list_.AddListAdornment(&spacer_);
        Show(10);
    }

    Spacer spacer_;
};

TEST_F(ListGeometryTest, MarginsAndInsetsSeparateItems) {
    // The first item begins behind the padding, the inset and the margin: at x = 10 + 2 + 5 and
    // y = 5 + 1 + 6. The next ones follow at distances of 39.
    EXPECT_EQ(AreasIn(list_), (Areas{{17, 12, 58, 20}, {17, 51, 58, 20}, {17, 90, 58, 20}}));
}

TEST_F(ListGeometryTest, MarginsReduceMeasureSpecButInsetsDoNot) {
    auto& tile = static_cast<Tile&>(View(0));
    tile.SetHeight(MATCH_PARENT);
    // The paddings leave 70 x 80 pixels. Of these, 4 and 9 are used already.
    manager_.MeasureChild(&tile, /*widthUsed=*/4, /*heightUsed=*/9);
    EXPECT_EQ(tile.specs, Vector2(Exactly(70 - 4), Exactly(80 - 9)));
    // The margins take another 12 and 14.
    manager_.MeasureChildWithMargins(&tile, /*widthUsed=*/4, /*heightUsed=*/9);
    EXPECT_EQ(tile.specs, Vector2(Exactly(66 - 12), Exactly(71 - 14)));
}

TEST_F(ListGeometryTest, ChildIsPlacedWithinInsetsAndMargins) {
    auto& tile = static_cast<Tile&>(View(0));
    // The insets take 5 x 5 pixels of the rectangle, and the margins 12 x 14.
    Manager::LayoutAdorned(&tile, {0, 0, 117, 50});
    EXPECT_EQ(AreaOf(tile), (Area{2, 1, 112, 45}));
    Manager::LayoutAdornedWithMargins(&tile, {0, 0, 117, 50});
    EXPECT_EQ(AreaOf(tile), (Area{7, 7, 100, 31}));
}

TEST_F(ListGeometryTest, ChildIsMeasuredAgainOnlyIfNecessary) {
    auto& tile = static_cast<Tile&>(View(0));
    tile.measures = 0;
    const auto measure = [&](int widthUsed) {
        manager_.MeasureChildWithMargins(&tile, widthUsed, /*heightUsed=*/0);
        return tile.measures;
    };
    EXPECT_EQ(measure(0), 0);  // as in the layout
    EXPECT_EQ(measure(1), 1);  // in another width
    tile.RequestLayout();
    EXPECT_EQ(measure(0), 2);
}

TEST_F(ListGeometryTest, ListWrapsChildrenWithInsetsAndMargins) {
    const auto measure = [&](uint32_t widthSpec, uint32_t heightSpec) {
        manager_.SetMeasuredDimensionFromChildren(widthSpec, heightSpec);
        return std::pair(list_.GetMeasuredWidth(), list_.GetMeasuredHeight());
    };
    // The paddings take 30 x 20 pixels, and each of the three items 75 x 39.
    EXPECT_EQ(measure(Unspecified(), AtMost(500)), std::pair(30 + 75, 20 + 3 * 39));
    EXPECT_EQ(measure(Exactly(200), AtMost(90)), std::pair(200, 90));
    list_.SetMinHeight(150);
    EXPECT_EQ(measure(AtMost(200), Unspecified()), std::pair(30 + 75, 150));
    manager_.RemoveAllViews();
    EXPECT_EQ(measure(AtMost(200), Unspecified()), std::pair(30, 150));
}

TEST_F(ListGeometryTest, PreLayoutKeepsInsetsOfChangedItem) {
    const UIAround before = spacer_.insets;
    spacer_.insets = {9, 9, 9, 9};
    list_.SetItemDecorInsetsDirty();
    Owner(0).AddFlags(UIComponentOwner::UPDATE);
    UIAround insets;

    list_.GetState()->SetInPreLayout(true);
    manager_.CalculateListAdornmentsForChild(&View(0), insets);
    EXPECT_EQ(insets, before);

    list_.GetState()->SetInPreLayout(false);
    manager_.CalculateListAdornmentsForChild(&View(0), insets);
    EXPECT_EQ(insets, spacer_.insets);
}

struct ListValues {
    int startAfterPadding = 0;
    int endBeforePadding = 0;
    int endPadding = 0;
    int end = 0;
    int space = 0;  // between the paddings
    bool operator==(const ListValues&) const = default;
};
ListValues ListValuesOf(const UIOrientationHelper& helper) {
    return {helper.GetStartAfterPadding(), helper.GetEndAfterPadding(), helper.GetEndPadding(),
            helper.GetEnd(), helper.GetTotalSpace()};
}

struct ChildValues {
    // With margins and insets.
    int start = 0;
    int end = 0;
    int length = 0;
    int breadth = 0;
    // With insets only.
    int insetStart = 0;
    int insetEnd = 0;
    bool operator==(const ChildValues&) const = default;
};
ChildValues ChildValuesOf(const UIOrientationHelper& helper, const UIComponent* child) {
    return {helper.GetAdornedStart(child),
            helper.GetAdornedEnd(child),
            helper.GetAdornedMeasurement(child),
            helper.GetAnotherAdornedMeasurement(child),
            helper.GetTransformedStartWithAdornment(child),
            helper.GetTransformedEndWithAdornment(child)};
}

TEST_F(ListGeometryTest, OrientationHelperMeasuresAlongAxis) {
    UIOrientationHelper across(&manager_, X_AXIS);
    UIOrientationHelper along(&manager_, Y_AXIS);
    EXPECT_EQ(along.GetTotalSpaceChange(), 0);
    along.OnListLayoutComplete();  // remembers the present space, to compare it later
    manager_.SetMeasureSpecs(AtMost(320), Exactly(90));

    EXPECT_EQ(along.GetTotalSpaceChange(), -10);
    EXPECT_EQ(ListValuesOf(across), (ListValues{.startAfterPadding = 10,
                                                .endBeforePadding = 300,
                                                .endPadding = 20,
                                                .end = 320,
                                                .space = 290}));
    EXPECT_EQ(ListValuesOf(along), (ListValues{.startAfterPadding = 5,
                                               .endBeforePadding = 75,
                                               .endPadding = 15,
                                               .end = 90,
                                               .space = 70}));
    EXPECT_EQ(across.GetCurrentMode(), MeasureSpec::AT_MOST);
    EXPECT_EQ(across.GetAnotherMode(), MeasureSpec::EXACTLY);
    EXPECT_EQ(along.GetCurrentMode(), MeasureSpec::EXACTLY);
    EXPECT_EQ(ChildValuesOf(across, &View(0)), (ChildValues{.start = 10,
                                                            .end = 85,
                                                            .length = 75,
                                                            .breadth = 39,
                                                            .insetStart = 15,
                                                            .insetEnd = 78}));
    EXPECT_EQ(
        ChildValuesOf(along, &View(0)),
        (ChildValues{
            .start = 5, .end = 44, .length = 39, .breadth = 75, .insetStart = 11, .insetEnd = 36}));
}

TEST_F(ListGeometryTest, OrientationHelperMovesChildrenAlongAxis) {
    UIOrientationHelper across(&manager_, X_AXIS);
    UIOrientationHelper along(&manager_, Y_AXIS);
    // The items were at x = 17, and at y = 12, 51 and 90.
    across.OffsetChildrenView(100);
    along.OffsetChildrenView(-2);
    across.OffsetChildView(&View(1), 3);
    along.OffsetChildView(&View(2), 7);
    EXPECT_EQ(AreasIn(list_), (Areas{{117, 10, 58, 20}, {120, 49, 58, 20}, {117, 95, 58, 20}}));
}

TEST_F(ListGeometryTest, HelperWithoutManagerOnlyMovesSingleChildren) {
    auto manager = std::make_unique<Manager>();
    manager->SetListComponent(&list_);
    const UIOrientationHelper helper(manager.get(), Y_AXIS);
    ASSERT_EQ(helper.GetTotalSpace(), 80);
    manager.reset();

    // All values are 0 now.
    EXPECT_EQ(ListValuesOf(helper), ListValues());
    EXPECT_EQ(ChildValuesOf(helper, &View(0)), ChildValues());
    // The item was at 12. Only the second function moves it.
    helper.OffsetChildrenView(100);
    helper.OffsetChildView(&View(0), 3);
    EXPECT_EQ(View(0).GetTop(), 12 + 3);
}

TEST_F(ListGeometryTest, ForeignComponentHasNoInsetsAndIsNotPlaced) {
    UIComponent& plain = Add(root_, {40, 30, 10, 20});
    Draw();
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(Manager::GetAdornedBottom(&plain), 50); }),
                HasSubstr("GetAdornedBottom Invalid lp"));
    EXPECT_EQ(Manager::GetAdornedMeasuredWidth(&plain), 0);
    EXPECT_EQ(Manager::GetAdornedRight(nullptr), 0);
    EXPECT_EQ(ChildValuesOf(UIOrientationHelper(&manager_, Y_AXIS), &plain), ChildValues());
    Manager::LayoutAdornedWithMargins(&plain, {0, 0, 5, 5});
    EXPECT_EQ(AreaOf(plain), (Area{40, 30, 10, 20}));
}

TEST_F(ListGeometryTest, SearchReturnsFirstPreferredOrLastAcceptableChild) {
    const auto find = [&](LayoutAxis axis, int from, int to) {
        const UIComponent* child =
            manager_.GetBoundsCheck(axis).FindFirstChildViewSatisfyBoundFlags(
                from, to, UIBoundFlags::COMPLETELY_INSIDE, UIBoundFlags::OVERLAPPING);
        return Manager::GetLayoutPosition(child);
    };
    // Between the paddings, y is 5 to 85 and x is 10 to 80. The items begin at y = 5, 44 and 83,
    // and end at x = 85.
    EXPECT_EQ(find(Y_AXIS, 0, 3), 0);
    EXPECT_EQ(find(Y_AXIS, 7, -1), 1);  // item 2 is not completely inside
    EXPECT_EQ(find(Y_AXIS, 2, 1), 2);   // but acceptable, if there is no other
    EXPECT_EQ(find(Y_AXIS, 1, 1), -1);  // there are no items to search
    EXPECT_EQ(find(X_AXIS, 0, 3), 2);   // none is completely inside
    EXPECT_EQ(manager_.GetBoundsCheck(Y_AXIS).FindFirstChildViewSatisfyBoundFlags(
                  0, 3, /*preferredFlags=*/0, /*acceptableFlags=*/0),
              nullptr);

    manager_.OffsetChildrenVertical(-1);  // now item 0 reaches into the padding
    EXPECT_EQ(find(Y_AXIS, 0, 3), 1);
}

// Scrolling. --------------------------------------------------------------------------------------

TEST_F(ListChildrenTest, ChildIsInvisibleOnlyIfOutsideOnBothAxes) {
    // The child has 100 x 20 pixels, and the list 100 x 100.
    const struct {
        Vector2<int> corner;
        bool completely;
        bool partly;
    } cases[] = {
        {{0, 80}, true, true},       {{0, 81}, false, true},     {{1, 0}, false, true},
        {{0, 500}, false, true},     {{101, 101}, false, false}, {{100, 101}, false, true},
        {{-101, -21}, false, false}, {{-101, 101}, false, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        View(0).SetPosition(c.corner);
        EXPECT_EQ(manager_.IsChildViewPartiallyVisible(&View(0), /*completelyVisible=*/true,
                                                       /*acceptEndPointInclusion=*/false),
                  c.completely);
        EXPECT_EQ(manager_.IsChildViewPartiallyVisible(&View(0), /*completelyVisible=*/false,
                                                       /*acceptEndPointInclusion=*/false),
                  c.partly);
    }
}

TEST_F(ListGeometryTest, ScrollToRectangleIsShortestPossible) {
    // Between the paddings, x is 10 to 80 and y is 5 to 85. Of a rectangle that is larger, the top
    // comes into view, and the side where a line of text starts.
    const struct {
        RectT<int> rect;
        int dx;
        int rtlDx;
        int dy;
    } cases[] = {
        {{10, 5, 70, 80}, 0, 0, 0},        {{4, 2, 20, 20}, -6, -6, -3},
        {{70, 80, 20, 20}, 10, 10, 15},    {{0, 0, 200, 200}, -10, 120, -5},
        {{30, 30, 200, 200}, 20, 150, 25}, {{-150, -150, 200, 200}, -160, -30, -155},
    };
    for (const bool rtl : {false, true}) {
        list_.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        Draw();
        UIComponent& child = View(0);
        // The child is scrolled by as much as it is moved, so `rect` is in the list's coordinates.
        child.SetPosition({30, 40});
        child.ScrollTo(30, 40);
        for (const auto& c : cases) {
            SCOPED_TRACE(&c - cases);
            Manager::UIDistance distance;
            manager_.GetChildScrollDistanceToScreen(&child, c.rect, distance);
            EXPECT_EQ(distance.dx, rtl ? c.rtlDx : c.dx);
            EXPECT_EQ(distance.dy, c.dy);
        }
    }
}

TEST_F(ListChildrenTest, ListScrollsToRectangleAtOnceOrSmoothly) {
    // Item 4 lies at 80, and the list ends at 100.
    EXPECT_FALSE(manager_.RequestChildViewOnScreen(&list_, &View(4), {0, 0, 100, 20},
                                                   /*immediate=*/true));
    EXPECT_TRUE(manager_.RequestChildViewOnScreen(&list_, &View(4), {0, 0, 100, 25},
                                                  /*immediate=*/true));
    EXPECT_EQ(View(4).GetTop(), 75);
    EXPECT_TRUE(manager_.RequestChildViewOnScreen(&list_, &View(4), {0, 0, 100, 55},
                                                  /*immediate=*/false));
    EXPECT_EQ(View(4).GetTop(), 75);
    RunUntilIdle();
    EXPECT_EQ(View(4).GetTop(), 45);
}

TEST_F(ListChildrenTest, ScrollCanKeepFocusedChildPartlyVisible) {
    const auto request = [&](int beyond) {
        return manager_.RequestChildViewOnScreen(&list_, &View(4), {0, 0, 100, 20 + beyond},
                                                 /*immediate=*/true, /*keepFocusedVisible=*/true);
    };
    EXPECT_FALSE(request(1));  // nobody has the focus
    View(0).SetFocusableInTouchMode(true);
    ASSERT_TRUE(View(0).RequestFocus());
    // The focused item 0 has 20 pixels. A scroll by all of them would hide it.
    EXPECT_FALSE(request(20));
    EXPECT_TRUE(request(19));
    EXPECT_EQ(View(0).GetTop(), -19);
}

TEST_F(ListManagerTest, CanScrollDependsOnScrollBarValues) {
    struct Bar : Manager {
        using Manager::CanScrollHorizontally;
        using State = const std::shared_ptr<UIState>&;
        bool CanScrollHorizontally() const override { return true; }
        int ComputeHorizontalScrollOffset(State) const override { return offset; }
        int ComputeHorizontalScrollRange(State) const override { return range; }
        int ComputeHorizontalScrollExtent(State) const override { return 400; }
        int ComputeVerticalScrollRange(State) const override { return 1000; }
        int offset = 0;
        int range = 1000;
    } bar;
    EXPECT_FALSE(bar.CanScrollHorizontally(1));  // it has no list yet
    list_.SetListLayoutManager(&bar);
    EXPECT_FALSE(bar.CanScrollVertically(1));  // it does not scroll along this axis

    // With a range of 1000, the list can scroll by 600 pixels. A single pixel that is left does not
    // count.
    const struct {
        int offset;
        int range;
        bool backwards;
        bool forwards;
    } cases[] = {{0, 1000, false, true},   {300, 1000, true, true}, {598, 1000, true, true},
                 {599, 1000, true, false}, {-1, 1000, false, true}, {-5, 400, false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        bar.offset = c.offset;
        bar.range = c.range;
        EXPECT_EQ(bar.CanScrollHorizontally(-1), c.backwards);
        EXPECT_EQ(bar.CanScrollHorizontally(1), c.forwards);
    }
}

TEST_F(ListManagerTest, ScrollBarValuesCountItemsOrEstimatePixels) {
    provider_.Fill(20);
    provider_.items[3].size = 31;
    Show();
    list_.ScrollBy(0, 45);
    ASSERT_EQ(ShownItems(), "2@-5 3@15 4@46 5@66 6@86");

    const auto helper = std::make_shared<UIOrientationHelper>(&manager_, Y_AXIS);
    const auto values = [&](const UIComponent* start, const UIComponent* end, bool smooth,
                            bool reverse) {
        std::vector<int> all;
        for (const auto compute : {UIScrollBarAssistant::ComputeScrollOffset,
                                   UIScrollBarAssistant::ComputeScrollShowContent,
                                   UIScrollBarAssistant::ComputeScrollTotalContent}) {
            all.push_back(
                compute(list_.GetState(), helper, start, end, &manager_, smooth, reverse));
        }
        return all;
    };
    constexpr bool ITEMS = false;  // the values of `smooth`
    constexpr bool PIXELS = true;
    constexpr bool REVERSED = true;  // the values of `reverse`
    constexpr bool IN_ORDER = false;
    // The values are the offset, the visible part and the range.
    EXPECT_EQ(values(&View(2), &View(6), ITEMS, IN_ORDER), (std::vector{2, 5, 20}));
    EXPECT_EQ(values(&View(6), &View(2), ITEMS, REVERSED), (std::vector{13, 5, 20}));
    // The items 2 to 6 are 22.2 pixels long on average, and the items 2 to 4 23.67 pixels. The
    // offset is rounded, and the range is cut off to whole pixels.
    EXPECT_EQ(values(&View(2), &View(6), PIXELS, IN_ORDER), (std::vector{49, 100, 444}));
    EXPECT_EQ(values(&View(2), &View(4), PIXELS, IN_ORDER), (std::vector{52, 71, 473}));
    EXPECT_EQ(values(&View(2), &View(6), PIXELS, REVERSED), (std::vector{294, 100, 444}));

    // Without a child or without items, all values are 0.
    EXPECT_EQ(values(&View(2), nullptr, PIXELS, IN_ORDER), std::vector(3, 0));
    list_.GetState()->SetListItemCount(0);
    EXPECT_EQ(values(&View(2), &View(6), ITEMS, IN_ORDER), std::vector(3, 0));
}

}  // namespace
}  // namespace KIVO::QOR
