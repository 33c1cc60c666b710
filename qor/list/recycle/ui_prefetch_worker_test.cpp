#include "qor/list/recycle/ui_prefetch_worker.h"

#include <functional>
#include <map>

#include "base/clock.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

/// Entries of the form {position, distance in pixels}.
using Entries = std::vector<UILayoutPrefetchRegistryImpl::Entry>;

/// Requests the items in `ahead`. If there are none, requests the usual ones.
struct ForeseeingManager : UIListLinearLayoutManager {
    void GatherAdjacentPrefetchPositions(int dx, int dy, const std::shared_ptr<UIState>& state,
                                         UILayoutPrefetchRegistry* registry) override {
        if (ahead.empty()) {
            UIListLinearLayoutManager::GatherAdjacentPrefetchPositions(dx, dy, state, registry);
        }
        for (const auto [position, distance] : ahead) {
            registry->AddPosition(position, distance);
        }
    }

    Entries ahead;
};

/// `list_` is 100 pixels high, and each of its items 20.
class PrefetchWorkerTest : public ListFixtureWith<ForeseeingManager> {
protected:
    PrefetchWorkerTest() {
        second_.SetListCachedPool(&pool_);
        second_.SetListLayoutManager(&secondManager_);
    }

    /// Shows the same items in both lists.
    void ShowBoth() {
        second_.SetProvider(&provider_);
        Place(root_, second_, {0, 0, 100, 100});
        Show(50);
    }

    /// Scrolls, and notifies the worker of the step, as a drag or a fling does.
    void Step(UIListComponent& list, int dy) {
        list.ScrollBy(0, dy);
        worker_.PostFromTraversal(&list, 0, dy);
    }

    static void AdvanceClock(int ms) {
        SteadyClock::Set(SteadyClock::NowNs() + ms * int64_t{1'000'000});
    }

    /// Runs a frame, and returns which items were bound in it.
    std::string BindsOfNextFrame() {
        provider_.TakeEvents();
        Tick();
        return provider_.TakeEvents("bind");
    }

    UIPrefetchWorker& worker_ = *UIPrefetchWorker::GetInstance(nullptr);
    ForeseeingManager secondManager_;
    UIListComponent second_;
};

TEST_F(PrefetchWorkerTest, NextItemIsBoundAfterScrollStep) {
    Show(50);
    Step(list_, 5);  // now items 0 to 5 are in view
    provider_.TakeEvents();

    Tick();
    EXPECT_EQ(provider_.TakeEvents(), "create 0, bind 6");  // creates an owner of type 0
    EXPECT_FALSE(list_.IsCalculatingLayout());
    EXPECT_EQ(BindsOfNextFrame(), "");

    // Item 6 comes into view without another bind.
    list_.ScrollBy(0, 20);
    EXPECT_EQ(provider_.TakeEvents(), "detach 0, attach 6");
}

TEST_F(PrefetchWorkerTest, DragAndFlingBindEachRowOnce) {
    std::map<int, int> binds;
    provider_.onBind = [&](ItemOwner&, int position) { ++binds[position]; };
    Show(500);

    for (int i = 0; i < 80; ++i) {
        Step(list_, 5);
        Tick();
    }
    // The list has shown 80 * 5 + 100 pixels, which are 25 rows, and has prefetched the next one.
    EXPECT_EQ(binds.size(), 26u);

    list_.Fling(0, 2000);
    RunUntilIdle();
    EXPECT_GT(binds.size(), 40u) << "the fling was too short";

    for (const auto& [position, count] : binds) {
        EXPECT_EQ(count, 1) << position;
    }
}

// Immediate items come first: those that are nearer than the length of the last step. Then come the
// items of the list with the shorter step, and then the nearer ones.
TEST_F(PrefetchWorkerTest, MostUrgentItemsAreFetchedFirst) {
    ShowBoth();
    manager_.ahead = {{10, 70}, {11, 50}, {12, 49}, {13, 70}, {14, 0}};
    // Item 2 is shown already, and the last two entries are not valid.
    secondManager_.ahead = {{20, 90}, {21, 9}, {2, 0}, {-1, 0}, {22, -1}};

    worker_.PostFromTraversal(&list_, 0, 1);      // replaced by the next step
    worker_.PostFromTraversal(&list_, -20, 30);   // a step of 50 pixels, the sum of both axes
    worker_.PostFromTraversal(&second_, 0, -10);  // a step of 10 pixels

    EXPECT_EQ(BindsOfNextFrame(), "bind 21, bind 14, bind 12, bind 20, bind 11, bind 10, bind 13");
    EXPECT_EQ(manager_.GetPrefetchPeakCount(), 5);  // the length of `manager_.ahead`
}

TEST_F(PrefetchWorkerTest, OnlyImmediateItemsAreBoundAfterFrameEnds) {
    // A frame takes 16 ms, so there is time for two binds.
    provider_.onBind = [](ItemOwner&, int) { AdvanceClock(6); };
    Show(50);
    manager_.ahead = {{10, 10}, {11, 20}, {12, 30}, {13, 40}, {14, 50}, {15, 60}};

    worker_.PostFromTraversal(&list_, 0, 5);  // all these items are farther away than 5 pixels
    EXPECT_EQ(BindsOfNextFrame(), "bind 10, bind 11");
    EXPECT_EQ(pool_.held.size(), 1u) << "the owner that was left unbound";

    // Now all items but the last are nearer than the step is long. Items 10 and 11 are bound
    // already.
    worker_.PostFromTraversal(&list_, 0, 55);
    EXPECT_EQ(BindsOfNextFrame(), "bind 12, bind 13, bind 14");
}

TEST_F(PrefetchWorkerTest, NoOwnerIsCreatedIfFrameIsTooShort) {
    provider_.makeView = [](int) {
        AdvanceClock(17);  // longer than a frame, which takes 16 ms
        return std::make_unique<ItemView>();
    };
    Show(50);
    manager_.ahead = {{10, 10}};

    worker_.PostFromTraversal(&list_, 0, 5);
    EXPECT_EQ(BindsOfNextFrame(), "");
    EXPECT_EQ(provider_.created, 5);  // those that the list shows

    worker_.SetRefreshRate(30);  // now a frame takes 33 ms
    worker_.PostFromTraversal(&list_, 0, 5);
    EXPECT_EQ(BindsOfNextFrame(), "bind 10");
}

TEST_F(PrefetchWorkerTest, NothingIsPrefetchedWhileReportsArePending) {
    Show(50);
    manager_.ahead = {{10, 0}};
    provider_.Remove(40);

    worker_.RunTask();

    EXPECT_EQ(provider_.TakeEvents("bind"), "");
}

TEST_F(PrefetchWorkerTest, LayoutManagerCanSwitchPrefetchingOff) {
    Show(50);
    manager_.ahead = {{10, 0}};
    manager_.SetPrefetchWorkerEnabled(false);

    worker_.RunTask();

    EXPECT_EQ(provider_.TakeEvents("bind"), "");
}

TEST_F(PrefetchWorkerTest, PrefetchingContinuesWhenListBecomesVisibleAgain) {
    Show(50);
    Step(list_, 5);
    list_.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_EQ(BindsOfNextFrame(), "");

    list_.SetVisibility(UIComponent::VISIBLE);
    Draw();
    Step(list_, 5);  // items 0 to 5 are in view
    EXPECT_EQ(BindsOfNextFrame(), "bind 6");
}

TEST_F(PrefetchWorkerTest, RemovedListDoesNotStopPrefetchingForOthers) {
    ShowBoth();
    Step(second_, 5);
    root_.RemoveComponent(&second_);  // cancels the run that is posted
    EXPECT_EQ(BindsOfNextFrame(), "");

    Step(list_, 25);  // items 1 to 6 are in view
    EXPECT_EQ(BindsOfNextFrame(), "bind 7");
}

TEST_F(PrefetchWorkerTest, MisuseOfRegistrationIsLoggedAndPostsNothing) {
    Show(50);
    const std::string log = CaptureLog([&] {
        worker_.Add(&list_);  // the list was added when it was attached to the window
        worker_.Remove(&list_);
        worker_.Remove(&list_);  // the list is no longer there
        Step(list_, 5);
    });
    for (const char* line : {"::Add fail.", "::Remove fail.", "::PostFromTraversal fail."}) {
        EXPECT_NE(log.find(line), std::string::npos) << line;
    }
    EXPECT_FALSE(worker_.IsPosted());
}

TEST_F(PrefetchWorkerTest, ListReleasedDuringBindIsServedUntilFrameEnds) {
    auto list = MakeHostOwned<UIListComponent>();
    list->SetListCachedPool(&pool_);
    list->SetListLayoutManager(&secondManager_);
    list->SetProvider(&provider_);
    Place(root_, *list, {0, 0, 100, 100});
    Show(50);
    secondManager_.ahead = {{10, 0}, {11, 0}};
    worker_.PostFromTraversal(list.get(), 0, 5);
    provider_.onBind = [&list](ItemOwner&, int) { list.reset(); };
    EXPECT_EQ(BindsOfNextFrame(), "bind 10, bind 11");

    // Before the next frame, the released list is deleted. That cancels the run for all lists.
    worker_.PostFromTraversal(&list_, 0, 5);
    EXPECT_EQ(BindsOfNextFrame(), "");
}

TEST_F(PrefetchWorkerTest, ItemThatCannotBeBoundInTimeIsRecycled) {
    provider_.onBind = [](ItemOwner&, int) { AdvanceClock(5); };
    Show(50);
    list_.ScrollBy(0, 25);
    provider_.TakeEvents();
    const int64_t soon = SteadyClock::NowNs() + 1;

    // Item 0 has left the view. Without stable ids, its owner has to be bound again. There is no
    // time for that, so the owner goes to the pool, and the provider releases it.
    UIPrefetchWorker::PrefetchPositionWithDeadline(&list_, 0, soon);
    EXPECT_EQ(provider_.TakeEvents(), "recycle 0, release 0");

    // Item 20 gets this owner from the pool, but there is no time to bind it either. It has shown
    // no item since, so it is not recycled again.
    UIPrefetchWorker::PrefetchPositionWithDeadline(&list_, 20, soon);
    EXPECT_EQ(provider_.TakeEvents(), "hold 0, release 0");
}

TEST_F(PrefetchWorkerTest, NestedListPrefetchesFirstItemsBeforeFirstLayout) {
    provider_.Fill(50);
    second_.SetProvider(&provider_);
    secondManager_.SetInitialPrefetchItemCount(3);

    UIPrefetchWorker::PrefetchInnerListWithDeadline(&second_, UICachePolicy::NO_DEADLINE);

    EXPECT_EQ(provider_.TakeEvents("bind"), "bind 0, bind 1, bind 2");
    EXPECT_TRUE(secondManager_.IsPrefetchPeakInitial());
}

TEST_F(PrefetchWorkerTest, NestedListPrefetchesAgainOnlyAfterDataChange) {
    VectorProvider innerItems;
    innerItems.Fill(9);
    HoldingPool innerPool;
    second_.SetListCachedPool(&innerPool);
    second_.SetProvider(&innerItems);

    // Item 6 contains the second list, with room for one inner item.
    constexpr int TYPE_WITH_LIST = 1;
    provider_.makeView = [this](int type) {
        auto view = std::make_unique<ItemView>();
        if (type == TYPE_WITH_LIST) {
            Place(*view, second_, {0, 0, 100, 20});
        }
        return view;
    };
    provider_.Fill(50);
    provider_.items[6].type = TYPE_WITH_LIST;
    Show();

    // By default, the first two items of a nested list are prefetched.
    constexpr const char* INITIAL_BINDS = "bind 0, bind 1";

    // While item 6 is the next item, only the first run prefetches the inner items.
    for (int i = 0; i < 4; ++i) {
        Step(list_, 4);
        Tick();
        EXPECT_EQ(innerItems.TakeEvents("bind"), i == 0 ? INITIAL_BINDS : "");
        EXPECT_EQ(second_.GetChildCount(), 0u);
    }

    // Item 6 comes into view, and shows a prefetched inner item.
    list_.ScrollBy(0, 10);
    Draw();
    EXPECT_EQ(second_.GetChildCount(), 1u);
    EXPECT_EQ(innerItems.TakeEvents("bind"), "");

    // While the inner list is out of view, it keeps its children until its data change.
    list_.ScrollBy(0, 120);
    Draw();
    Step(list_, -1);  // back towards item 6, which is now the next item again
    Tick();
    EXPECT_EQ(innerItems.TakeEvents("bind"), "");
    EXPECT_EQ(second_.GetChildCount(), 1u);

    innerItems.NotifyDataChanged();
    Step(list_, -1);
    Tick();
    EXPECT_EQ(innerItems.TakeEvents("bind"), INITIAL_BINDS);
}

TEST_F(PrefetchWorkerTest, NestedListShowsChangesMadeAfterPrefetching) {
    const std::function<void(VectorProvider&)> changes[] = {
        [](auto& items) { items.Change(0); },
        [](auto& items) { items.Insert(0); },
        [](auto& items) { items.Remove(0); },
        [](auto& items) { items.Move(0, 1); },
    };
    Show(50);
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        VectorProvider items;
        items.Fill(9);
        UIListLinearLayoutManager manager;
        UIListComponent list;
        list.SetListCachedPool(&pool_);
        list.SetListLayoutManager(&manager);
        list.SetProvider(&items);
        UIPrefetchWorker::PrefetchInnerListWithDeadline(&list, UICachePolicy::NO_DEADLINE);

        change(items);
        Place(root_, list, {0, 0, 100, 100});
        Draw();

        // Each child shows the item that is now at its position.
        for (const ItemOwner* owner : OwnersIn(list)) {
            EXPECT_EQ(owner->item, items.items.at(owner->GetPosition()))
                << Describe(OwnersIn(list));
        }
        EXPECT_EQ(list.GetChildCount(), 5u);
    }
}

}  // namespace
}  // namespace KIVO::QOR
