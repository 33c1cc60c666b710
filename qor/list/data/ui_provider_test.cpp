#include "qor/list/data/ui_provider.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "gmock/gmock.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/ui_list_tasks.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Returns the text with the numbers after it, such as "added 1 2".
std::string Text(std::string what, std::initializer_list<int64_t> numbers) {
    for (const int64_t number : numbers) {
        what.append(" ").append(std::to_string(number));
    }
    return what;
}

/// Records each call: the observer's name, the kind of report and its numbers.
struct NotingObserver : UIProviderDataObserver {
    NotingObserver(Notes& notes, std::string name) : notes(notes), name(std::move(name)) {}

    void OnChanged() override {
        Note(" all", {});
        CallIfSet(onChanged);
    }
    void OnItemRangeChanged(int start, int count, int64_t payload) override {
        Note(" changed", {start, count, payload});
    }
    void OnItemRangeInserted(int start, int count) override { Note(" inserted", {start, count}); }
    void OnItemRangeRemoved(int start, int count) override { Note(" removed", {start, count}); }
    void OnItemRangeMoved(int from, int to, int count) override {
        Note(" moved", {from, to, count});
    }
    void Note(const char* what, std::initializer_list<int64_t> numbers) {
        notes.Note(Text(name + what, numbers));
    }

    Notes& notes;
    std::string name;
    std::function<void()> onChanged;
};

/// Records the reports that the list passes on to its layout manager.
struct NotingManager : UIListLinearLayoutManager, Notes {
    void OnItemsAdded(UIListComponent*, int start, int count) override {
        Note(Text("added", {start, count}));
    }
    void OnItemsRemoved(UIListComponent*, int start, int count) override {
        Note(Text("removed", {start, count}));
    }
    void OnItemsUpdated(UIListComponent*, int start, int count, int64_t payload) override {
        Note(Text("updated", {start, count, payload}));
    }
    void OnItemsMoved(UIListComponent*, int from, int to) override {
        Note(Text("moved", {from, to}));
    }
};

/// A list of 100 pixels with items of 20. ShownItems returns the id and the place of each item in
/// it: "0@0 1@20". An apostrophe after an id stands for a change of the item: 3' has changed once.
class Provider : public ListFixtureWith<NotingManager> {
protected:
    /// Returns the positions of the items with the ids 0 to 4.
    std::vector<int> Positions() {
        std::vector<int> positions;
        for (int id = 0; id < 5; ++id) {
            positions.push_back(Owner(id).GetPosition());
        }
        return positions;
    }
};

// The provider alone.

TEST_F(Provider, PassesEachKindOfReportToItsObservers) {
    Notes notes;
    NotingObserver a(notes, "a");
    provider_.RegisterProviderDataObserver(a);
    provider_.NotifyItemChanged(3);
    provider_.NotifyItemInserted(4);
    provider_.NotifyItemRemoved(6);
    provider_.NotifyItemMoved(2, 5);
    // The numbers are the position and the count, and for a change the payload, where -1 is none. A
    // move has two positions and a count.
    EXPECT_EQ(notes.TakeEvents(), "a changed 3 1 -1, a inserted 4 1, a removed 6 1, a moved 2 5 1");
}

TEST_F(Provider, LatestObserverIsNotifiedFirstAndMayRemoveOthers) {
    Notes notes;
    NotingObserver a(notes, "a"), b(notes, "b"), c(notes, "c");
    provider_.RegisterProviderDataObserver(a);
    provider_.RegisterProviderDataObserver(b);
    provider_.RegisterProviderDataObserver(c);
    c.onChanged = [&] { provider_.UnregisterProviderDataObserver(a); };

    provider_.NotifyDataChanged();
    EXPECT_EQ(notes.TakeEvents(), "c all, b all");
}

TEST_F(Provider, StableIdsCannotBeSwitchedWhileObserved) {
    Show(3);
    EXPECT_THAT(CaptureLog([&] { provider_.SetHasUniqueIdentifier(true); }),
                HasSubstr("Cannot change whether the provider has a stable id"));
    EXPECT_FALSE(provider_.HasUniqueIdentifier());
}

TEST_F(Provider, OnlyTheOutermostProviderSetsPositionIdAndFlags) {
    using Flags = UIComponentOwner;
    provider_.SetHasUniqueIdentifier(true);
    provider_.items = {{.id = 70}, {.id = 71}};
    ItemOwner owner;
    owner.AddFlags(Flags::INVALID | Flags::UPDATE | Flags::REMOVED);
    owner.AddChangeCrabId(8);  // a payload, which GetUnmodifiedExtraData returns
    // The provider passes each bind on to another one, which binds its own item 0.
    VectorProvider inner;
    inner.Fill(1);
    provider_.onBind = [&](ItemOwner& boundOwner, int) {
        inner.BindComponentOwner(boundOwner, /*position=*/0);
        EXPECT_THAT(boundOwner.GetUnmodifiedExtraData(), ElementsAre(8));
    };

    provider_.BindComponentOwner(owner, /*position=*/1);
    EXPECT_EQ(inner.TakeEvents(), "bind 0 with 8");
    EXPECT_EQ(owner.GetBindingProvider(), &inner);
    EXPECT_EQ(owner.GetPosition(), 1);
    EXPECT_EQ(owner.GetItemId(), 71);
    EXPECT_EQ(owner.GetFlags(), Flags::BOUND | Flags::REMOVED);
    EXPECT_THAT(owner.GetUnmodifiedExtraData(), ElementsAre());
}

// The reports of a provider in a list.

TEST_F(Provider, PayloadsReachTheBindUnlessTheItemAlsoChangedInFull) {
    Show(50);
    // The items 1 and 3 also change without a payload, and are bound in full.
    provider_.Change(0, /*count=*/3, /*payload=*/1'099'511'627'776);  // needs more than 32 bits
    provider_.Change(0, /*count=*/1, /*payload=*/7);
    provider_.Change(1);
    provider_.Change(3);
    provider_.Change(3, /*count=*/1, /*payload=*/9);
    Draw();
    EXPECT_EQ(provider_.TakeEvents("bind"),
              "bind 0'' with 1099511627776 7, bind 1'', bind 2' with 1099511627776, bind 3''");

    // The next payload counts again.
    provider_.Change(1, /*count=*/1, /*payload=*/5);
    Draw();
    EXPECT_EQ(provider_.TakeEvents("bind"), "bind 1''' with 5");
}

TEST_F(Provider, LayoutManagerGetsOnlyValidReports) {
    Show(50);
    provider_.NotifyItemRangeInserted(-1, /*count=*/2);
    provider_.NotifyItemRangeRemoved(2, /*count=*/INT_MAX);
    EXPECT_FALSE(list_.HasPendingProviderUpdates());
    EXPECT_FALSE(list_.IsLayoutRequested());

    provider_.Insert(1, /*count=*/2);
    provider_.Move(0, 3);
    provider_.Change(2, /*count=*/1, /*payload=*/6);
    provider_.Remove(7, /*count=*/3);
    Draw();
    EXPECT_EQ(manager_.TakeEvents(), "added 1 2, moved 0 3, updated 2 1 6, removed 7 3");
}

TEST_F(Provider, EqualReportsAreBothAppliedInAPreLayout) {
    list_.SetItemAnimation(&animation_);
    Show(50);
    provider_.Move(3, 1);
    provider_.Move(3, 1);
    provider_.Insert(1);
    Draw();

    // The insertion is applied first, so the positions of the moves are higher by 1.
    EXPECT_EQ(manager_.TakeEvents(), "added 1 1, moved 4 2, moved 4 2");
    EXPECT_EQ(ShownItems(), "0@0 50@20 2@40 3@60 1@80");
    ExpectRightData();
}

TEST_F(Provider, FixedSizeListAppliesReportsWithoutParentLayout) {
    list_.SetIsFixedSize(true);
    Show(50);
    provider_.Insert(1);
    provider_.Remove(3);

    EXPECT_FALSE(root_.NeedLayout());
    EXPECT_TRUE(list_.GetUpdateChildViewsRunner()->IsPosted());
    Tick();
    EXPECT_EQ(ShownItems(), "0@0 50@20 1@40 3@60 4@80");
}

TEST_F(Provider, ReportsDuringAndAfterABindAreShown) {
    Show(50);
    for (const bool fixedSize : {false, true}) {
        for (const bool inScroll : {false, true}) {
            SCOPED_TRACE(Text("fixed size, in scroll:", {fixedSize, inScroll}));
            list_.SetIsFixedSize(fixedSize);
            const int middle = OwnersIn(list_)[2]->GetPosition();
            // The first bind changes the item in the middle.
            provider_.onBind = [&](ItemOwner&, int) {
                provider_.onBind = nullptr;
                provider_.Change(middle);
            };

            // A scroll step or a pass binds an item.
            if (inScroll) {
                list_.ScrollBy(0, 20);
            } else {
                provider_.Change(middle + 1);
            }
            RunUntilIdle();
            ASSERT_EQ(provider_.onBind, nullptr);
            ExpectRightData();

            provider_.Remove(middle);
            RunUntilIdle();
            ExpectRightData();
        }
    }
}

TEST_F(Provider, OnlyMovesRenumberIgnoredOwners) {
    Show(50);
    list_.OffsetPositionRecordsForMove(/*from=*/1, /*to=*/3);
    EXPECT_THAT(Positions(), ElementsAre(0, 3, 1, 2, 4));

    // From now on, the list has to ignore item 3. It still follows the move back.
    Owner(3).AddFlags(UIComponentOwner::IGNORE);
    list_.OffsetPositionRecordsForMove(/*from=*/3, /*to=*/1);
    EXPECT_THAT(Positions(), ElementsAre(0, 1, 2, 3, 4));

    // Item 3 does not follow a removal. The removed items 1 and 2 get the position before them.
    list_.OffsetPositionRecordsForRemove(1, /*count=*/2, /*applyToPreLayout=*/true);
    EXPECT_THAT(Positions(), ElementsAre(0, 0, 0, 3, 2));
    EXPECT_TRUE(Owner(1).IsRemoved() && Owner(2).IsRemoved());

    // Nor does it follow an insertion.
    list_.OffsetPositionRecordsForInsert(2, /*count=*/5);
    EXPECT_THAT(Positions(), ElementsAre(0, 0, 0, 3, 7));
    EXPECT_EQ(Owner(4).GetLayoutPosition(), 2);  // a pre-layout does not show the insertion
}

TEST_F(Provider, ChangeOfIgnoredItemDoesNotCount) {
    Show(50);
    Owner(3).AddFlags(UIComponentOwner::IGNORE);
    list_.ViewRangeUpdate(3, /*count=*/1, /*payload=*/6);
    EXPECT_FALSE(list_.HasUpdatedView());
    list_.ViewRangeUpdate(4, /*count=*/1, /*payload=*/6);
    EXPECT_TRUE(list_.HasUpdatedView());
}

TEST_F(Provider, NullProviderIsIgnored) {
    Show(50);
    list_.SetProvider(nullptr);
    list_.SwapProvider(nullptr, /*removeAndRecycleExistingViews=*/true);
    EXPECT_EQ(list_.GetProvider(), &provider_);
    EXPECT_FALSE(list_.IsLayoutRequested());
}

TEST_F(Provider, NewProviderInheritsNoReports) {
    Show(50);
    VectorProvider other;
    other.Fill(2);
    provider_.Remove(0);
    list_.SetSuppressLayout(true);  // the new provider ends this

    list_.SetProvider(&other);
    EXPECT_EQ(list_.GetChildCount(), 0u);
    EXPECT_THAT(provider_.TakeEvents("recycle"), HasSubstr("recycle 0"));

    Draw();
    EXPECT_EQ(ShownItems(), "0@0 1@20");
    EXPECT_EQ(manager_.TakeEvents(), "");
}

TEST_F(Provider, ObserverAndTasksOfADestroyedListDoNothing) {
    auto list = std::make_unique<UIListComponent>();
    list->SetProvider(&provider_);
    UIListContainerProviderDataObserver observer(list.get());
    const auto task = list->GetUpdateScaleLayoutChildRunable();
    task->Post(/*force=*/false);

    list.reset();
    EXPECT_FALSE(provider_.HasObservers());
    observer.OnChanged();
    observer.OnItemRangeInserted(0, /*count=*/1);
    RunUntilIdle();
    EXPECT_FALSE(task->IsPosted());
}

TEST_F(Provider, DataChangeDuringABindReachesTheBoundItem) {
    // The first bind of item 2 changes all items.
    bool changed = false;
    provider_.onBind = [&](ItemOwner&, int position) {
        if (position == 2 && !std::exchange(changed, true)) {
            std::ranges::for_each(provider_.items, [](ListItem& item) { ++item.version; });
            provider_.NotifyDataChanged();
        }
    };
    Show(5);
    Draw();
    EXPECT_EQ(ShownItems(), "0'@0 1'@20 2'@40 3'@60 4'@80");
}

TEST_F(Provider, RecyclingListenerIsCalledUntilRemoved) {
    Show(50);
    int calls = 0;
    const auto listener = std::make_shared<OnCachePolicyCallbacks>();
    listener->onRecycled = [&](UIComponentOwner*) { ++calls; };
    list_.AddCachePolicyCallback(listener);
    provider_.Remove(0, /*count=*/2);
    Draw();
    EXPECT_EQ(calls, 2);

    list_.RemoveCachePolicyCallback(listener);
    provider_.Remove(0, /*count=*/2);
    Draw();
    EXPECT_EQ(calls, 2);
}

TEST_F(Provider, AnimationsQueuedWhileOthersStartRunInTheNextFrame) {
    struct Animation : RecordingAnimation {
        void RunPendingAnimations() override {
            RecordingAnimation::RunPendingAnimations();
            CallIfSet(std::exchange(onFirstRun, nullptr));
        }
        std::function<void()> onFirstRun;
    };
    Animation& animation = Make<Animation>();
    // While the first animations start, another pass queues further ones.
    animation.onFirstRun = [&] {
        provider_.Remove(0);
        list_.ConsumePendingUpdateOperations();
    };
    list_.SetItemAnimation(&animation);
    Show(50);

    provider_.Remove(0);
    RunUntilIdle();
    EXPECT_EQ(animation.TakeEvents("run"), "run, run");
}

}  // namespace
}  // namespace KIVO::QOR
