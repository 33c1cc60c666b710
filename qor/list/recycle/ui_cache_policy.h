#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/list/recycle/ui_child_manager_call_back.h"

namespace KIVO::QOR {

class UILayoutPrefetchRegistryImpl;
class UIListComponentPool;
class UIProvider;

/// The recycler of one list: it hands out the item of a position, and takes back those that are
/// no longer needed. An owner that is not shown waits in one of these places, which a lookup
/// searches in this order before it has the provider create one:
///
/// - the change drip: changed items, set aside during a pass so that the change can be animated;
/// - the drip: the other items that the layout manager took off the list for a pass;
/// - the hidden children, which animate out, or are typed in;
/// - the cached puddle: the last few that scrolled away or were prefetched, still bound;
/// - the pool, which lists may share. Without one nothing is created or bound.
class UICachePolicy {
public:
    using OwnerLinks = std::vector<SharedDataPointer<UIComponentOwner>>;

    static constexpr int64_t NO_DEADLINE = INT64_MAX;
    static constexpr int DEFAULT_CACHE_SIZE = 2;

    /// The list has its child manager already.
    explicit UICachePolicy(UIListComponent& list);
    ~UICachePolicy();
    const SelfReference<UICachePolicy>& GetSelfReference() const { return self_; }
    std::shared_ptr<UIChildManager> GetChildManager() const { return childManager_; }

    // Lookup. Positions are those of the layout; a dry run takes nothing from the hidden children
    // or the puddle, and recycles nothing. --------------------------------------------------------

    /// Bound, and with its owner in its configuration. Null for a position out of range.
    UIComponent* GetViewOfPosition(int position, bool dryRun = false);
    /// Null as well when creating would take beyond the deadline, on the list's clock; when only
    /// binding would, the owner comes unbound.
    UIComponentOwner* TryGetComponentOwnerForPositionByDeadline(int position, bool dryRun,
                                                                int64_t deadlineNs);
    void BindViewToPosition(UIComponent& child, int position);
    /// In pre-layout, the position after the postponed updates. -1 for one out of range.
    int ApplyPreLayoutPositionToPostLayout(int position);

    // Recycling. ----------------------------------------------------------------------------------

    /// For a child that was removed or unbound, or that waits in a drip list.
    void RecycleUnboundView(UIComponent& child);
    /// Into the puddle or else the pool. Refuses an owner that is still in use, ignored or locked.
    void RecycleComponentOwnerInInternal(UIComponentOwner& owner);
    /// Whether the puddle took it. It goes in front of what `registry` has just prefetched.
    bool RecycleComponentOwner(UIComponentOwner& owner,
                               const std::shared_ptr<UILayoutPrefetchRegistryImpl>& registry);
    /// The provider releases the owner, also when the pool is full.
    void AddComponentOwnerToListComponentPool(UIComponentOwner& owner, bool dispatchRecycled);

    /// Where the item with the id is after a change of all the data: NO_POSITION when it has gone,
    /// or without stable ids. Quick near its old position.
    int FindPositionAgain(int64_t id, int oldPosition) const;

    // The edited item, whose text field has the focus. When it scrolls away it becomes a hidden
    // child, so that typing can go on. ------------------------------------------------------------

    /// Whether the item is edited, and still among the data. After a change of all data only its
    /// id tells where: it gets that position.
    bool IsBeingEdited(UIComponentOwner& owner) const;
    /// For a child that the layout has no more place for. Returns whether it stays.
    bool KeepEditedItem(UIComponent& child);
    /// Call it around a pass and after a step: keeps the edited item out of view, or recycles it
    /// once it is no longer edited.
    void UpdateEditedItem();

    // The drip lists. Emptying them recycles nothing. ---------------------------------------------

    /// Whether the layout can find the owner in the drip: by its position, by its id, or because a
    /// finger is down on it. The same position then keeps it, whatever item that has now.
    bool CanBeDripped(const UIComponentOwner& owner) const;
    /// Parks an unbound child until the end of the pass.
    void DripView(UIComponent& child);
    void UndripView(UIComponentOwner& owner);
    /// Leaves the entry in the drip list to the caller.
    void QuickRecycleyDripView(UIComponent& child);
    OwnerLinks GetDripList() const { return drip_; }
    OwnerLinks GetChangeDripList() const { return changeDrip_; }
    int GetDripViewCount() const { return static_cast<int>(drip_.size()); }
    UIComponent* GetDripViewOfIndex(int index) const;
    // Clear one of the two drip lists.
    void ClearDrip();
    void ClearChangeDirp();

    // The cached puddle and the pool. -------------------------------------------------------------

    /// The puddle holds so many, and as many more as the layout manager ever prefetched at once.
    void SetChildCacheSize(int size);
    /// Works that sum out anew; the newest beyond it go to the pool.
    void UpdateCachedPuddle();
    /// Index 0 is the oldest.
    void RecycleCachedPuddleOfIndex(int index);
    void RecycleAndClearCachedPuddle();
    /// -1 when it is not there.
    int GetIndexCachedPuddle(const UIComponentOwner& owner) const;
    /// Empties the drip, and the puddle into the pool.
    void Clear();

    void SetListCachedPool(UIListComponentPool* pool);
    UIListComponentPool* GetListCachedPool() const { return pool_.Get(); }
    void OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider,
                           bool compatibleWithPrevious);

    // The puddle follows the provider's updates. What is removed or changed goes to the pool. -----

    void OffsetPositionForInsert(int start, int count);
    void OffsetPositionForRemove(int start, int count, bool applyToPreLayout);
    void OffsetPositionForMove(int from, int to);
    void UpdateViewRange(int start, int count);
    /// With stable ids the owners stay, to be found by id.
    void MarkCacheViewsInvalid();
    /// In the drip lists too.
    void ClearOldPositions();
    void MarkItemDecorToInsetsDirty();

private:
    // The steps of a lookup, in their order.
    UIComponentOwner* GetChangedDripViewForPosition(int position);
    UIComponentOwner* TryGetComponentOwnerFromDripOrHiddenOrCacheOfPosition(int position,
                                                                            bool dryRun);
    UIComponentOwner* GetDripOrHiddenOrCachedOwnerForPosition(int position, bool dryRun);
    /// Moves it to the drip, and hands it out from there.
    UIComponentOwner* BounceHiddenChild(UIComponent& child);
    /// Without stable ids nobody can tell whether an item that has left the view still shows its
    /// data: it is to be bound again. One that was fetched ahead is not.
    UIComponentOwner* TakeFromPuddle(UIComponentOwner& owner, bool dryRun);
    bool ValidateComponentOwnerForOffsetPosition(const UIComponentOwner& owner) const;
    /// Recycles an owner that was found, and no longer fits its item.
    void Discard(UIComponentOwner& owner);
    /// Goes on to the pool and the provider. Sets `fromDrip` when it finds the owner by its id.
    UIComponentOwner* TryGetComponentOwnerFromDripOrCachedOfStableIds(int position, bool dryRun,
                                                                      int64_t deadlineNs,
                                                                      bool& fromDrip);
    UIComponentOwner* GetDripOrCachedViewForId(int64_t id, int viewType, bool dryRun);
    UIComponentOwner* TakeFromPool(int viewType);
    UIComponentOwner* TryGetComponentOwnerByCreate(int64_t deadlineNs, int viewType);
    /// `fromDrip`: it was found by position or id.
    void ConfigComponentOwner(UIComponentOwner& owner, bool fromDrip, int position,
                              int64_t deadlineNs);
    /// Notes where an item comes from that was hidden until the real layout asked for it.
    void RecordBounce(UIComponentOwner& owner);
    bool TryBindComponentOwnerByDeadline(UIComponentOwner& owner, int offsetPosition, int position,
                                         int64_t deadlineNs);
    void BoundAccessibilityDelegateOnBind(UIComponentOwner& owner);
    void SetListLayoutConfig(UIComponentOwner& owner, bool pendingInvalidate);

    /// Tells the list's listeners and the provider that the owner goes to the pool.
    void ViewRecycledForwarded(UIComponentOwner& owner);
    /// The newest go to the pool first.
    void ShrinkPuddle(int size);
    /// Flags the cached owners of these positions and moves them to the pool.
    void EvictRange(int start, int count, uint32_t flag);

    // What the list says.
    UIProvider* GetProvider() const;
    bool IsPreLayout() const;
    bool IsInLayoutRange(int position) const;
    bool IsInProviderRange(int position) const;
    int GetPositionAfterUpdates(int position) const;

    SelfReference<UICachePolicy> self_{this};
    OwnerLinks drip_;
    OwnerLinks cachedPuddle_;
    OwnerLinks changeDrip_;
    SharedDataPointer<UIComponentOwner> editedItem_;  // that was kept
    int requestedCacheMax_ = DEFAULT_CACHE_SIZE;
    int viewCacheMax_ = DEFAULT_CACHE_SIZE;
    unsigned changesOfAllData_ = 0;  // counts them: one may come in the middle of a bind
    /// The last id that was not found, and after which change: all the others were asked for.
    mutable std::pair<int64_t, unsigned> missing_{-1, 0};
    SharedDataPointer<UIListComponentPool> pool_;
    /// Whether the list counts among the users of its pool: it was last given a provider, even if
    /// that has ended since.
    bool usesPool_ = false;
    std::shared_ptr<UIChildManager> childManager_;
    UIListComponent& list_;
    UIChildManagerCallBack callback_;
};

}  // namespace KIVO::QOR
