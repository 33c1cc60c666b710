// UICachePolicy and UIChildManager, as parts of a list.
#include "qor/list/recycle/ui_cache_policy.h"

#include <algorithm>
#include <functional>
#include <map>
#include <random>
#include <tuple>

#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

/// The list shows 5 items at first, 0 to 4, which are 20 pixels high. Its puddle can hold 2 owners.
/// It prefetches none. After Show(50), the first item that is inserted has the number 50.
class CachePolicyTest : public ListFixture {
protected:
    CachePolicyTest() { manager_.SetPrefetchWorkerEnabled(false); }

    /// Returns the owners in the puddle, the oldest first. "3@2" is item 3 at position 2. This is
    /// unlike ShownItems of the base class, where "3@2" is item 3 at pixel 2.
    std::string Puddle() const {
        std::map<int, std::string> entries;
        for (const auto& owner : provider_.owners) {
            if (const int index = cache_.GetIndexCachedPuddle(*owner); index >= 0) {
                entries[index] =
                    owner->Name().append("@").append(std::to_string(owner->GetPosition()));
            }
        }
        std::string text;
        for (const auto& [index, entry] : entries) {
            text.append(text.empty() ? "" : " ").append(entry);
        }
        return text;
    }

    /// Fetches the owners of these positions, and recycles them in this order: they go to the
    /// puddle.
    void Cache(const std::vector<int>& positions) {
        std::vector<UIComponent*> views;
        for (const int position : positions) {
            views.push_back(cache_.GetViewOfPosition(position));
        }
        for (UIComponent* view : views) {
            cache_.RecycleUnboundView(*view);
        }
    }

    /// Expects that no owner is lost or in two places. Call it between passes. An owner that the
    /// provider holds is a child of a list, in a puddle, or waits for the end of its animation. An
    /// owner that the pool holds is in the pool. The two never hold the same owner.
    void ExpectEachOwnerInOnePlace(const std::vector<const UIListComponent*>& lists) {
        for (const auto& owner : provider_.owners) {
            SCOPED_TRACE(owner->Name());
            int places = 0;  // apart from the pool
            for (const UIListComponent* list : lists) {
                places += list->IndexOfChild(owner->view.get()) >= 0 ? 1 : 0;
                places += list->GetCachePolicy()->GetIndexCachedPuddle(*owner) >= 0 ? 1 : 0;
            }
            const auto& running = animation_.running;
            if (places == 0 && std::count(running.begin(), running.end(), owner.get()) > 0) {
                places = 1;
            }
            EXPECT_EQ(places, owner->heldByProvider ? 1 : 0);
            const auto& pooled = pool_.GetDripDataOfType(owner->GetItemViewType())->owners;
            EXPECT_EQ(std::count(pooled.begin(), pooled.end(), owner.get()),
                      owner->heldByPool ? 1 : 0);
            EXPECT_FALSE(owner->heldByProvider && owner->heldByPool);
            EXPECT_FALSE(owner->IsDrip() || owner->IsTmpUnbound() || owner->IsReturnedFromDrip());
        }
    }

    /// Another list with the same pool.
    struct SecondList {
        SecondList(CachePolicyTest& test, int count, const RectT<int>& frame) {
            provider.Fill(count);
            list.SetProvider(&provider);
            list.SetListCachedPool(&test.pool_);
            list.SetListLayoutManager(&manager);
            Place(test.root_, list, frame);
        }

        VectorProvider provider;
        UIListLinearLayoutManager manager;
        UIListComponent list;
    };

    UICachePolicy& cache_ = *list_.GetCachePolicy();
    UIChildManager& children_ = *list_.GetChildManager();
};

// From the list to the pool, and back. ------------------------------------------------------------

TEST_F(CachePolicyTest, OwnerMovesThroughPuddleAndPoolToNewItem) {
    const auto listener = std::make_shared<OnCachePolicyCallbacks>();
    listener->onRecycled = [this](UIComponentOwner* owner) {
        provider_.Note(std::string("listener ").append(std::to_string(owner->GetPosition())));
    };
    list_.AddCachePolicyCallback(listener);
    Show(50);
    ItemOwner& first = Owner(0);

    // The items 0 and 1 leave the view. Their owners go to the puddle, and stay bound.
    list_.ScrollBy(0, 45);
    EXPECT_EQ(Puddle(), "0@0 1@1");
    EXPECT_TRUE(first.IsBound());
    provider_.TakeEvents();

    // Item 2 leaves too. The puddle is full, so its oldest owner moves on to the pool, and the
    // provider need not keep it alive any longer ("release").
    list_.ScrollBy(0, 15);
    EXPECT_EQ(provider_.TakeEvents(), "detach 2, listener 0, recycle 0, release 0");
    EXPECT_EQ(Puddle(), "1@1 2@2");
    EXPECT_TRUE(first.heldByPool);
    EXPECT_FALSE(first.IsBound());
    EXPECT_EQ(first.GetListComponent(), nullptr);

    // Item 8 comes into view, and gets the owner from the pool. The provider keeps it alive again.
    list_.ScrollBy(0, 5);
    EXPECT_EQ(provider_.TakeEvents(), "hold 0, bind 8, attach 8");
    EXPECT_EQ(&Owner(8), &first);
    EXPECT_EQ(first.GetBindingProviderPosition(), 8);
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(CachePolicyTest, PassPlacesItsItemsAgainWithoutNotifyingProvider) {
    Show(50);
    list_.RequestLayout();
    Draw();
    EXPECT_EQ(provider_.TakeEvents(), "");
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(CachePolicyTest, DripListReturnsEachOwnerOnce) {
    Show(50);
    UIComponent* const view = &View(2);
    manager_.UnboundAndDripView(view, list_.GetCachePolicy());
    EXPECT_EQ(cache_.GetDripViewOfIndex(0), view);
    EXPECT_EQ(cache_.GetViewOfPosition(2), view);
    EXPECT_NE(cache_.GetViewOfPosition(2), view);  // a new one
    EXPECT_EQ(cache_.GetViewOfPosition(-1), nullptr);
    EXPECT_EQ(cache_.GetViewOfPosition(50), nullptr);
    cache_.RecycleUnboundView(*view);
    EXPECT_EQ(cache_.GetDripViewCount(), 0);
    EXPECT_EQ(Puddle(), "2@2");
}

TEST_F(CachePolicyTest, OwnerIsNoLongerDripAfterClearDrip) {
    Show(50);
    ItemOwner& owner = Owner(2);
    manager_.UnboundAndDripView(owner.view.get(), list_.GetCachePolicy());
    cache_.ClearDrip();
    EXPECT_FALSE(owner.IsDrip());
    cache_.RecycleUnboundView(*owner.view);  // no child may stay unbound
}

TEST_F(CachePolicyTest, ReturningItemIsBoundAgainWithoutStableIds) {
    Show(50);
    list_.ScrollBy(0, 25);
    provider_.TakeEvents();
    list_.ScrollBy(0, -25);
    EXPECT_EQ(provider_.TakeEvents("bind"), "bind 0");
}

TEST_F(CachePolicyTest, ReturningItemKeepsDataWithStableIds) {
    provider_.SetHasUniqueIdentifier(true);
    Show(50);
    const ItemOwner* const first = &Owner(0);
    list_.ScrollBy(0, 25);
    provider_.TakeEvents();
    EXPECT_EQ(cache_.GetViewOfPosition(0, /*dryRun=*/true), first->view.get());
    EXPECT_EQ(Puddle(), "0@0") << "a dry run takes nothing";
    list_.ScrollBy(0, -25);
    EXPECT_EQ(provider_.TakeEvents("bind"), "");
    EXPECT_EQ(&Owner(0), first);
}

// In the next three tests, the lookup finds the old owner of an item, but rejects it, because the
// item has another view type now. The old owner goes to the pool.

TEST_F(CachePolicyTest, ChangedItemWithNewViewTypeGetsAnotherOwner) {
    provider_.SetHasUniqueIdentifier(true);
    Show(50);
    const ItemOwner& old = Owner(1);  // found by its position
    provider_.items[1].type = 1;
    provider_.Change(1);
    Draw();
    EXPECT_TRUE(old.heldByPool);
    EXPECT_EQ(Owner(1).GetItemViewType(), 1);
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(CachePolicyTest, ItemWithNewViewTypeGetsAnotherOwnerWhenAllDataChange) {
    provider_.SetHasUniqueIdentifier(true);
    Show(50);
    const ItemOwner& old = Owner(2);  // found by the id of its item
    provider_.items[2].type = 1;
    provider_.NotifyDataChanged();
    Draw();
    EXPECT_TRUE(old.heldByPool);
    EXPECT_EQ(Owner(2).GetItemViewType(), 1);
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(CachePolicyTest, CachedItemWithNewViewTypeGetsAnotherOwner) {
    provider_.SetHasUniqueIdentifier(true);
    Show(50);
    Cache({20});
    provider_.items[20].type = 1;
    provider_.NotifyDataChanged();
    Draw();
    EXPECT_EQ(Puddle(), "20@20");  // the old owner: item 20 is not shown, so no lookup has found it
    Cache({20});
    EXPECT_EQ(pool_.GetCachedViewCount(/*viewType=*/0), 1);
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(CachePolicyTest, FullChangeOverridesEarlierPayload) {
    Show(50);
    provider_.Change(1, 2, /*payload=*/7);
    provider_.Change(1);
    Draw();
    // Each ' stands for a change of the item.
    EXPECT_EQ(provider_.TakeEvents("bind"), "bind 1'', bind 2' with 7");
}

TEST_F(CachePolicyTest, ChildCanBeBoundToAnotherPosition) {
    Show(50);
    UIComponent& view = View(1);
    cache_.BindViewToPosition(view, 50);  // does nothing: the last item is 49
    cache_.BindViewToPosition(view, 30);
    EXPECT_EQ(provider_.TakeEvents(), "bind 30");
    EXPECT_EQ(list_.GetChildLayoutPosition(&view), 30);
}

TEST_F(CachePolicyTest, NoOwnerIsCreatedWithoutPool) {
    cache_.SetListCachedPool(nullptr);
    Show(50);
    EXPECT_EQ(provider_.created, 0);
}

TEST_F(CachePolicyTest, BoundItemGetsAccessibilityDelegateOfList) {
    Show(50);
    EXPECT_EQ(View(0).GetAccessibility(), UIComponent::ACCESSIBILITY_ENABLE);
    EXPECT_EQ(View(0).GetBarrierfreeDelegate(), list_.GetBarrierfreeDelegate());
}

TEST_F(CachePolicyTest, ContainersInPooledItemAreDrawnAgainWhenReused) {
    // A container is drawn again when its visibility is changed and restored.
    struct Switched : UIComponentContainer {
        void SetVisibility(unsigned visibility) override {
            seen.push_back(visibility);
            UIComponentContainer::SetVisibility(visibility);
        }
        std::vector<unsigned> seen;
    } outer, inner;
    list_.SetChildCacheSize(0);  // owners go straight to the pool
    Show(50);
    inner.UIComponentContainer::SetVisibility(UIComponent::INVISIBLE);
    outer.AddComponent(&inner);
    static_cast<ItemView&>(View(0)).AddComponent(&outer);
    list_.ScrollBy(0, 45);
    EXPECT_EQ(outer.seen, (std::vector<unsigned>{UIComponent::INVISIBLE, UIComponent::VISIBLE}));
    EXPECT_EQ(inner.seen, (std::vector<unsigned>{UIComponent::VISIBLE, UIComponent::INVISIBLE}));
}

TEST_F(CachePolicyTest, OwnerInUseIgnoredOrLockedIsNotRecycled) {
    Show(50);
    cache_.RecycleComponentOwnerInInternal(Owner(0));  // is shown
    ItemOwner& owner = OwnerOf(*cache_.GetViewOfPosition(20));
    for (const uint32_t flag : {UIComponentOwner::TMP_UNBOUND, UIComponentOwner::IGNORE,
                                UIComponentOwner::NOT_RECYCLABLE}) {
        owner.AddFlags(flag);
        cache_.RecycleComponentOwnerInInternal(owner);
        owner.RemoveFlags(flag);
    }
    EXPECT_EQ(Puddle(), "");
    EXPECT_EQ(pool_.Size(), 0);
    cache_.RecycleComponentOwnerInInternal(owner);  // no flag is left
    EXPECT_EQ(Puddle(), "20@20");
}

TEST_F(CachePolicyTest, OwnerRecycledTwiceIsInPuddleOnce) {
    Show(50);
    ItemOwner& owner = OwnerOf(*cache_.GetViewOfPosition(20));
    cache_.RecycleComponentOwnerInInternal(owner);
    cache_.RecycleComponentOwnerInInternal(owner);
    EXPECT_EQ(Puddle(), "20@20");
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(CachePolicyTest, AnimationEndsWhenItemScrollsAway) {
    list_.SetItemAnimation(&animation_);
    Show(50);
    provider_.Insert(1);
    Draw();
    ItemOwner& appearing = Owner(50);
    ASSERT_FALSE(appearing.IsRecyclable());
    list_.ScrollBy(0, 45);
    EXPECT_EQ(Puddle(), "0@0 50@1");
    EXPECT_TRUE(appearing.IsRecyclable());
}

TEST_F(CachePolicyTest, OwnerStaysInPuddleWhileComponentIsElsewhere) {
    provider_.SetHasUniqueIdentifier(true);
    Show(50);
    UIComponent* const view = cache_.GetViewOfPosition(20);
    cache_.RecycleUnboundView(*view);
    root_.AddComponent(view);
    EXPECT_NE(cache_.GetViewOfPosition(20), view);
    root_.RemoveComponent(view);
    EXPECT_EQ(cache_.GetViewOfPosition(20), view);
}

// The puddle. -------------------------------------------------------------------------------------

TEST_F(CachePolicyTest, ShrunkPuddleKeepsOldestOwners) {
    Show(50);
    list_.SetChildCacheSize(4);
    Cache({10, 11, 12, 13});
    list_.SetChildCacheSize(2);
    EXPECT_EQ(provider_.TakeEvents("recycle"), "recycle 13, recycle 12");
    EXPECT_EQ(Puddle(), "10@10 11@11");
    list_.SetChildCacheSize(-1);  // like 0
    Cache({14});
    EXPECT_EQ(Puddle(), "");
}

TEST_F(CachePolicyTest, PrefetchedOwnerIsEvictedLast) {
    Show(50);
    list_.SetChildCacheSize(3);
    list_.GetPrefetchRegistry()->AddPosition(11, /*pixelDistance=*/0);  // as if prefetched
    Cache({10, 11, 12, 13, 14});
    EXPECT_EQ(Puddle(), "13@13 14@14 11@11");
}

TEST_F(CachePolicyTest, DestroyedOwnerIsEvictedLikeOthers) {
    Show(50);
    Cache({10, 11});
    std::erase_if(provider_.owners, [](const auto& owner) { return owner->item.id == 10; });
    RunTasks();
    Cache({12, 13, 14});
    EXPECT_EQ(Puddle(), "13@13 14@14");
}

TEST_F(CachePolicyTest, PuddleFollowsReportsOfProvider) {
    // Before each case, the puddle holds the owners of the items 11, 13 and 16. "13@15" is item 13,
    // now at position 15. The numbers in the calls are the first position and the count of items,
    // or for a move, the old and the new position.
    const std::pair<std::function<void()>, const char*> CASES[] = {
        {[&] { cache_.OffsetPositionForInsert(13, 2); }, "11@11 13@15 16@18"},
        {[&] { cache_.OffsetPositionForRemove(12, 4, /*applyToPreLayout=*/false); }, "11@11 16@12"},
        {[&] { cache_.OffsetPositionForRemove(13, INT_MAX, /*applyToPreLayout=*/false); }, "11@11"},
        {[&] { cache_.OffsetPositionForMove(11, 13); }, "11@13 13@12 16@16"},
        {[&] { cache_.OffsetPositionForMove(16, 11); }, "11@12 13@14 16@11"},
        {[&] { cache_.UpdateViewRange(11, 5); }, "16@16"},
        {[&] { cache_.MarkCacheViewsInvalid(); }, ""},
    };
    Show(50);
    list_.SetChildCacheSize(3);
    for (const auto& [update, expected] : CASES) {
        Cache({11, 13, 16});
        update();
        EXPECT_EQ(Puddle(), expected);
        ExpectEachOwnerInOnePlace({&list_});
        cache_.Clear();
    }
}

TEST_F(CachePolicyTest, ListenerMayDestroyOwnerThatFullPoolRefuses) {
    pool_.SetMaxCachedSize(/*viewType=*/0, /*max=*/0);
    const auto listener = std::make_shared<OnCachePolicyCallbacks>();
    listener->onRecycled = [this](UIComponentOwner* recycled) {
        std::erase_if(provider_.owners, [=](const auto& owner) { return owner.get() == recycled; });
    };
    list_.AddCachePolicyCallback(listener);
    Show(50);
    list_.ScrollBy(0, 200);
    RunTasks();
    EXPECT_EQ(ShownItems(), "10@0 11@20 12@40 13@60 14@80");
    EXPECT_EQ(provider_.owners.size(), 5u + UICachePolicy::DEFAULT_CACHE_SIZE);
}

// Lists that share a pool. ------------------------------------------------------------------------

TEST_F(CachePolicyTest, SecondListReusesPooledOwnersOfFirst) {
    Show(50);
    list_.SetHeight(20);  // leaves one item in view, two owners in the puddle, and two in the pool
    Draw();
    ASSERT_EQ(pool_.Size(), 2);

    SecondList second(*this, 2, {0, 20, 100, 80});
    Draw();
    EXPECT_EQ(Describe(OwnersIn(second.list)), "0@0 1@20");
    EXPECT_EQ(second.provider.created, 0);
    EXPECT_EQ(OwnersIn(second.list)[0]->GetBindingProvider(), &second.provider);
    ExpectEachOwnerInOnePlace({&list_, &second.list});

    VectorProvider next;
    second.list.SetProvider(&next);
    EXPECT_EQ(pool_.Size(), 2) << "the first list still has use for them";
}

TEST_F(CachePolicyTest, DisabledListDisablesOnlyItsOwnItems) {
    SecondList second(*this, 50, {0, 100, 100, 20});
    const auto countEnabled = [this](UIListComponent& list) {
        return std::ranges::count_if(
            OwnersIn(list), [](const ItemOwner* owner) { return owner->view->IsEnabled(); });
    };
    list_.SetItemAnimation(&animation_);
    Show(50);
    list_.ScrollBy(0, 45);
    list_.SetEnabled(false);
    provider_.Insert(4, 3);
    Draw();
    animation_.EndAnimations();
    // The items that come into view get owners from the pool, and some from the puddle.
    for (const int step : {-45, 200, 70}) {
        list_.ScrollBy(0, step);
        EXPECT_EQ(countEnabled(list_), 0) << ShownItems();
    }
    // The second list is enabled. It takes more owners from the pool that both lists share.
    second.list.SetHeight(100);
    Draw();
    EXPECT_EQ(countEnabled(second.list), 5);
}

TEST_F(CachePolicyTest, ItemDisabledWhileBoundStaysDisabled) {
    Show(50);
    // Fill the puddle and the pool with owners that were disabled together with the list. The items
    // that get these owners have to be enabled.
    list_.SetEnabled(false);
    list_.ScrollBy(0, 270);
    list_.SetEnabled(true);
    provider_.onBind = [](const ItemOwner& owner, int position) {
        owner.view->SetEnabled(position != 30);
    };
    // Item 30 comes into view with the third step, and stays there.
    for (const int step : {-40, -200, 500, 60, -60}) {
        list_.ScrollBy(0, step);
        for (const ItemOwner* owner : OwnersIn(list_)) {
            EXPECT_EQ(owner->view->IsEnabled(), owner->item.id != 30) << owner->Name();
        }
    }
    EXPECT_FALSE(View(30).IsEnabled());
}

TEST_F(CachePolicyTest, ListDisabledDuringBindDisablesAllItems) {
    Show(50);
    for (const bool enabled : {false, true}) {
        provider_.onBind = [&](ItemOwner&, int) { list_.SetEnabled(enabled); };
        provider_.Insert(2);
        Draw();
        for (const ItemOwner* owner : OwnersIn(list_)) {
            EXPECT_EQ(owner->view->IsEnabled(), enabled) << owner->Name();
        }
    }
}

TEST_F(CachePolicyTest, PoolDoesNotCountListWithoutProvider) {
    // The list has no provider yet, so this exchange of its pools must not change their counts.
    UIListComponentPool other;
    list_.SetListCachedPool(&other);
    list_.SetListCachedPool(&pool_);
    Show(50);
    // The new provider clears the pool, since no other list uses it.
    VectorProvider next;
    list_.SetProvider(&next);
    EXPECT_EQ(pool_.Size(), 0);
}

TEST_F(CachePolicyTest, SetProviderClearsPoolAndSwapProviderKeepsIt) {
    Show(50);
    VectorProvider compatible;
    list_.SwapProvider(&compatible, /*removeAndRecycleExistingViews=*/true);
    EXPECT_EQ(pool_.Size(), 5);
    list_.SetProvider(&provider_);
    EXPECT_EQ(pool_.Size(), 0);
    EXPECT_TRUE(pool_.held.empty());
}

TEST_F(CachePolicyTest, PoolDoesNotCountDestroyedList) {
    Show(50);
    {
        UIListComponent second;
        second.SetListCachedPool(&pool_);
        second.SetProvider(&provider_);
    }
    // The new provider clears the pool, since no other list uses it.
    VectorProvider next;
    list_.SetProvider(&next);
    EXPECT_EQ(pool_.Size(), 0);
}

TEST_F(CachePolicyTest, NewProviderClearsPoolAfterPreviousWasDestroyed) {
    {
        VectorProvider destroyed;
        list_.SetProvider(&destroyed);
    }
    Show(50);
    VectorProvider next;
    list_.SetProvider(&next);
    EXPECT_EQ(pool_.Size(), 0);
}

TEST_F(CachePolicyTest, PoolSetByProviderCountsListOnce) {
    struct PoolingProvider : VectorProvider {
        void OnBoundToListContainer(UIComponentContainer& list) override {
            static_cast<UIListComponent&>(list).SetListCachedPool(&pool);
        }
        HoldingPool pool;
    } provider;
    provider.Fill(50);
    list_.SetProvider(&provider);
    Draw();
    // If the pool had counted the list twice, it would keep its owners for another list.
    VectorProvider next;
    list_.SetProvider(&next);
    EXPECT_EQ(provider.pool.Size(), 0);
}

/// The parameters tell whether the provider has stable ids, and whether the list has an item
/// animation.
class RandomRecyclingTest : public CachePolicyTest,
                            public testing::WithParamInterface<std::tuple<bool, bool>> {
protected:
    int RandomBelow(int end) { return static_cast<int>(random_() % end); }

    void DoRandomAction(UIListComponent& list) {
        const int count = provider_.GetItemCount();
        const int position = RandomBelow(count - 2);
        const std::function<void()> ACTIONS[] = {
            [&] { provider_.Insert(position, 1 + RandomBelow(2)); },
            [&] { provider_.Remove(position, count > 12 ? 2 : 0); },
            [&] { provider_.Move(position, RandomBelow(count)); },
            [&] {
                const int64_t payload = RandomBelow(2) == 0 ? NO_PAYLOAD : 0;
                provider_.Change(position, 2, payload);
            },
            [&] {
                provider_.items[position].type = RandomBelow(2);
                provider_.Change(position);
            },
            [&] {
                if (RandomBelow(4) == 0) {
                    provider_.NotifyDataChanged();
                } else {
                    list.SetChildCacheSize(RandomBelow(4));
                }
            },
            [&] {
                const int dy = RandomBelow(161) - 80;
                list.ScrollBy(0, dy);
                list.GetPrefetchWorker()->PostFromTraversal(&list, 0, dy);
            },
            [&] { animation_.EndAnimations(); },
        };
        ACTIONS[RandomBelow(std::size(ACTIONS))]();
    }

    std::mt19937 random_{7};
};

TEST_P(RandomRecyclingTest, EachOwnerOfTwoListsIsInSinglePlace) {
    const auto [stableIds, animated] = GetParam();
    provider_.SetHasUniqueIdentifier(stableIds);
    provider_.recordsCalls = false;
    list_.SetItemAnimation(animated ? &animation_ : nullptr);
    manager_.SetPrefetchWorkerEnabled(true);
    UIListLinearLayoutManager manager;
    UIListComponent second;
    second.SetListLayoutManager(&manager);
    second.SetListCachedPool(&pool_);
    second.SetProvider(&provider_);
    Place(root_, second, {0, 0, 100, 60});
    Show(16);

    for (int round = 0; round < 200 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        for (int actions = 1 + RandomBelow(3); actions > 0; --actions) {
            DoRandomAction(RandomBelow(3) == 0 ? second : list_);
        }
        Draw();
        ExpectEachOwnerInOnePlace({&list_, &second});
        ExpectRightData();
        provider_.CollectGarbage();
    }
    animation_.EndAnimations();
    ExpectAtRest();
    ExpectEachOwnerInOnePlace({&list_, &second});
}

INSTANTIATE_TEST_SUITE_P(, RandomRecyclingTest, testing::Combine(testing::Bool(), testing::Bool()));

// Hidden children. --------------------------------------------------------------------------------

class ChildManagerTest : public CachePolicyTest {
protected:
    ChildManagerTest() { Show(50); }

    /// Returns the names of the shown children by rising index, and checks these indexes.
    std::string ByIndex() const {
        std::string names;
        const int count = children_.GetShownChildCount();
        for (int index = 0; index < count; ++index) {
            const UIComponent& child = *children_.GetShownChildOfIndex(index);
            EXPECT_EQ(children_.IndexOfChild(child), index);
            names += OwnerOf(child).Name();
        }
        EXPECT_EQ(children_.GetOffsetOfIndex(count), -1);
        return names;
    }
};

TEST_F(ChildManagerTest, IndexesSkipHiddenChildren) {
    for (const int id : {4, 2, 0}) {
        children_.Hide(View(id));
    }
    EXPECT_EQ(ByIndex(), "13");
    EXPECT_EQ(children_.IndexOfChild(View(2)), -1);
    EXPECT_EQ(children_.GetFirtShowPosition(), 1);

    children_.AddComponent(*cache_.GetViewOfPosition(7), /*index=*/1, /*hidden=*/false);
    children_.AddComponent(*cache_.GetViewOfPosition(8), /*index=*/3, /*hidden=*/false);
    children_.AddComponent(*cache_.GetViewOfPosition(9), /*index=*/0, /*hidden=*/true);
    // These calls do nothing: the four shown children have the indexes 0 to 3.
    children_.RemoveViewOfIndex(4);
    children_.UnboundViewFromParent(4);
    EXPECT_EQ(ByIndex(), "1738");
    for (const int id : {0, 2, 4, 9}) {
        children_.Unhide(View(id));
    }
    // Item 9 was added at index 0, which was that of item 1: the hidden item 0 did not count.
    EXPECT_EQ(ByIndex(), "09127348");
}

TEST_F(ChildManagerTest, HiddenChildrenRemovedWithoutManagerDoNotCount) {
    ItemOwner& removed = Owner(1);
    children_.Hide(*removed.view);
    children_.Hide(View(2));
    children_.Hide(View(4));
    Owner(0).view.reset();  // destroys a shown child
    EXPECT_EQ(ByIndex(), "3");
    Owner(2).view.reset();  // destroys a hidden child
    list_.RemoveComponent(removed.view.get());
    EXPECT_EQ(ByIndex(), "3");
    EXPECT_FALSE(children_.IsHidden(*removed.view));
    EXPECT_EQ(children_.GetHiddenViews(1), nullptr);

    children_.AddComponent(*removed.view, /*hidden=*/false);
    EXPECT_EQ(ByIndex(), "31");
}

TEST_F(ChildManagerTest, RemovalObserversRunBeforeRemovalAndMayUnregister) {
    children_.Hide(View(2));
    std::string seen;
    int keys[2];
    for (int& key : keys) {
        children_.RegisterRemoveViewCallback(&key, [&](UIComponent&) {
            seen.append(ByIndex()).append(" ");
            children_.UnregisterRemoveViewCallback(&key);
        });
        // The key is registered already, so this function is ignored.
        children_.RegisterRemoveViewCallback(&key, [](UIComponent&) { FAIL(); });
    }
    children_.RemoveViewOfIndex(0);
    children_.RemoveViewOfIndex(0);
    EXPECT_EQ(seen, "0134 0134 ");
    EXPECT_EQ(ByIndex(), "34");
}

TEST_F(ChildManagerTest, RemoveViewIfHiddenKeepsShownChild) {
    UIComponent& view = View(1);
    EXPECT_FALSE(children_.RemoveViewIfHidden(view));
    children_.Hide(view);
    EXPECT_TRUE(children_.RemoveViewIfHidden(view));
    EXPECT_EQ(provider_.TakeEvents(), "detach 1");
    EXPECT_TRUE(children_.RemoveViewIfHidden(view));  // no longer a child
    EXPECT_EQ(ByIndex(), "0234");
}

TEST_F(ChildManagerTest, MisuseIsLoggedAndChangesNothing) {
    UIComponent& hidden = View(0);
    UIComponent& gone = View(1);
    children_.Hide(hidden);
    children_.Hide(gone);
    list_.RemoveComponent(&gone);
    const std::pair<std::function<void()>, const char*> CASES[] = {
        {[&] { children_.Hide(hidden); }, ":Hide can not hide same view twice."},
        {[&] { children_.Hide(gone); }, ":Hide view is not a child, cannot hide."},
        {[&] { children_.Unhide(View(2)); }, ":Unhide can not unhide same view twice."},
        {[&] { EXPECT_FALSE(children_.RemoveViewIfHidden(gone)); }, "but not in view group."},
        {[&] {  // only a child that a layout pass has unbound can be bound again
             children_.BoundViewToParent(gone, /*index=*/-1, *gone.GetLayoutConfig(),
                                         /*hidden=*/false);
         },
         "BoundViewToParent index=4"},  // behind the four children that are left
    };
    for (const auto& [misuse, message] : CASES) {
        EXPECT_NE(CaptureLog(misuse).find(message), std::string::npos) << message;
        EXPECT_EQ(ByIndex(), "234");
    }
}

TEST_F(ChildManagerTest, UnhiddenItemRegainsAccessibilityImportance) {
    constexpr int HIDDEN_IMPORTANCE = 4;  // hides a component from the accessibility service
    list_.OnEnterListLayoutOrScroll();    // the list stores the importance only during a pass
    children_.Hide(View(1));
    EXPECT_EQ(Owner(1).GetPendingAccessibilityState(), HIDDEN_IMPORTANCE);
    children_.Unhide(View(1));
    EXPECT_EQ(Owner(1).GetPendingAccessibilityState(), UIComponent::ACCESSIBILITY_ENABLE);
    list_.OnExitListLayoutOrScroll();
}

TEST_F(ChildManagerTest, ItemReturningDuringDisappearanceKeepsOwner) {
    list_.SetItemAnimation(&animation_);
    const ItemOwner* const last = &Owner(4);
    provider_.Insert(1);
    Draw();
    ASSERT_EQ(HiddenItems(), "4@100");
    provider_.TakeEvents();

    list_.ScrollBy(0, 10);
    EXPECT_EQ(HiddenItems(), "");
    EXPECT_EQ(&Owner(4), last);
    EXPECT_EQ(provider_.TakeEvents(), "");
    EXPECT_FALSE(last->HasAnyOfTheFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN));
    animation_.EndAnimations();
    EXPECT_EQ(ShownItems(), "0@-10 50@10 1@30 2@50 3@70 4@90");
    ExpectEachOwnerInOnePlace({&list_});
}

TEST_F(ChildManagerTest, ReturningHiddenItemIsAnimatedFromLastPosition) {
    list_.SetItemAnimation(&animation_);
    provider_.Insert(1);
    Draw();
    ASSERT_EQ(HiddenItems(), "4@100");
    animation_.TakeEvents();

    View(3).SetHeight(10);  // makes room for item 4
    manager_.RequestSimpleAnimationsInNextLayout();
    Draw();
    EXPECT_EQ(animation_.TakeEvents("persist 4"), "persist 4 0,100 > 0,90");
    animation_.EndAnimations();
    ExpectAtRest();
}

}  // namespace
}  // namespace KIVO::QOR
