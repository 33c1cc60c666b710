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

/// The recycler of a list: finds or creates the owner of the item at a position, and takes back the
/// owners that are no longer needed.
///
/// An owner that is not shown waits in one of these places. A lookup searches them in this order:
///
/// - the *change drip*: the old owners of changed items, which only a pre-layout places again. They
///   are kept apart so that the change can be animated;
/// - the *drip*: the other owners that the layout manager has taken off the list in this pass;
/// - the *hidden children*, which stay until their animation ends, or while the user types in them;
/// - the *puddle*: the last few owners that have scrolled away or were prefetched, with their data;
/// - the *pool*: owners without data, which several lists may share.
///
/// The course of events in a pass:
///
/// 1. The layout manager moves the children to the drip lists, with DripView.
/// 2. For each position that it fills, it calls GetViewOfPosition. If the lookup finds no owner, it
///    has the provider create one. If the owner does not show the item yet, the provider binds it.
///    Without a pool, nothing is created or bound.
/// 3. At the end of the pass, the owners that are left in the drip lists are recycled: they go to
///    the puddle, from where the oldest ones go to the pool.
class UICachePolicy {
public:
    using OwnerLinks = std::vector<SharedDataPointer<UIComponentOwner>>;

    static constexpr int64_t NO_DEADLINE = INT64_MAX;
    static constexpr int DEFAULT_CACHE_SIZE = 2;

    /// `list` must already have its child manager.
    explicit UICachePolicy(UIListComponent& list);
    ~UICachePolicy();
    const SelfReference<UICachePolicy>& GetSelfReference() const { return self_; }
    std::shared_ptr<UIChildManager> GetChildManager() const { return childManager_; }

    // Lookup. -------------------------------------------------------------------------------------
    //
    // Positions are those of the layout manager: in a pre-layout, the ones before the postponed
    // updates of the data.
    //
    // With `dryRun`, which the engine itself never sets, a lookup leaves the owners in the hidden
    // children and in the puddle, and recycles none. It may still take one from the drip lists or
    // the pool, or create one.

    /// Returns the component of the item at the position, bound to its data. Returns null if the
    /// position is out of range, or if there is no owner and none can be created.
    UIComponent* GetViewOfPosition(int position, bool dryRun = false);
    /// Like GetViewOfPosition, but returns the owner, and does not begin what would probably end
    /// after `deadlineNs`. Returns null if there is no time to create an owner. If there is only no
    /// time to bind the owner, returns it as it is. The deadline is on the clock of
    /// UIListComponent::GetNanoTime.
    UIComponentOwner* TryGetComponentOwnerForPositionByDeadline(int position, bool dryRun,
                                                                int64_t deadlineNs);
    /// Binds the owner of the child to the item at the position. Does nothing if the position is
    /// out of range.
    void BindViewToPosition(UIComponent& child, int position);
    /// During a pre-layout, converts a position to the one after the postponed updates. At other
    /// times returns it unchanged. Returns -1 if it is out of range or the updates remove the item.
    int ApplyPreLayoutPositionToPostLayout(int position);

    // Recycling. ----------------------------------------------------------------------------------

    /// Recycles the owner of a child that has been removed or unbound, or is in a drip list. Ends
    /// its item animation.
    void RecycleUnboundView(UIComponent& child);
    /// Puts the owner into the puddle or, if that does not take it, into the pool. Refuses an owner
    /// that is in use or locked against recycling, or that the layout manager has marked as
    /// ignored.
    void RecycleComponentOwnerInInternal(UIComponentOwner& owner);
    /// Puts the owner into the puddle. If that is full, its oldest owner goes to the pool. The
    /// owners at the positions in `registry`, which were just prefetched, stay the newest. Returns
    /// false if the puddle has no room at all or the data of the owner are out of date.
    bool RecycleComponentOwner(UIComponentOwner& owner,
                               const std::shared_ptr<UILayoutPrefetchRegistryImpl>& registry);
    /// Puts the owner into the pool, and has the provider release it, even if the pool is full.
    /// With `dispatchRecycled`, first notifies the listeners of the list and the provider.
    void AddComponentOwnerToListComponentPool(UIComponentOwner& owner, bool dispatchRecycled);

    /// Called after a change of all the data. Returns the new position of the item with this id, or
    /// NO_POSITION if it has gone or the provider has no stable ids. Begins to search at the old
    /// position.
    int FindPositionAgain(int64_t id, int oldPosition) const;

    // The edited item. ----------------------------------------------------------------------------
    //
    // The edited item is the one in which the user types. When it scrolls away, it becomes a hidden
    // child, so that the user can go on typing.

    /// Returns whether the user types in the item, and the provider still has it. If so, corrects
    /// the position of the owner, which is out of date after a change of all the data.
    bool UpdateIfEdited(UIComponentOwner& owner) const;
    /// Called before a child is recycled. If its item is being edited, makes it a hidden child and
    /// returns true: it must not be recycled then.
    bool HideItemIfEdited(UIComponent& child);
    /// Called before and after a pass, and after each scroll step. Moves the hidden edited item out
    /// of view. Recycles it if it is no longer edited.
    void UpdateEditedItem();

    // The drip lists. -----------------------------------------------------------------------------

    /// Returns whether a lookup could find the owner again in a drip list. After a change of all
    /// the data, the owners are invalid: their positions may be wrong. Such an owner can be found
    /// by its id if the provider has stable ids. Otherwise it can be found only while its
    /// item is pressed: a pressed item keeps its position.
    bool CanBeDripped(const UIComponentOwner& owner) const;
    /// Puts the owner of an unbound child into one of the drip lists.
    void DripView(UIComponent& child);
    /// Takes the owner out of its drip list.
    void UndripView(UIComponentOwner& owner);
    /// Recycles the owner of a child in a drip list, but leaves its entry there. The caller has to
    /// empty the list.
    void QuickRecycleyDripView(UIComponent& child);
    OwnerLinks GetDripList() const { return drip_; }
    OwnerLinks GetChangeDripList() const { return changeDrip_; }
    int GetDripViewCount() const { return static_cast<int>(drip_.size()); }
    UIComponent* GetDripViewOfIndex(int index) const;
    /// Empties both drip lists, without recycling the owners.
    void ClearDrip();
    /// Empties only the change drip, without recycling the owners.
    void ClearChangeDirp();

    // The puddle and the pool. --------------------------------------------------------------------

    /// Sets how many owners the puddle can hold, besides the room for prefetched items. That room
    /// is the largest number of items that the layout manager has had prefetched at once.
    void SetChildCacheSize(int size);
    /// Called when the room for prefetched items has changed. If the puddle now holds too many
    /// owners, the newest ones go to the pool.
    void UpdateCachedPuddle();
    /// Moves an owner from the puddle to the pool. Index 0 is the oldest.
    void RecycleCachedPuddleOfIndex(int index);
    /// Moves all owners from the puddle to the pool, and clears the list's prefetch registry.
    void RecycleAndClearCachedPuddle();
    /// Returns -1 if the owner is not in the puddle.
    int GetIndexCachedPuddle(const UIComponentOwner& owner) const;
    /// Recycles the hidden edited item, empties the drip, but not the change drip, and moves the
    /// puddle to the pool.
    void Clear();

    void SetListCachedPool(UIListComponentPool* pool);
    UIListComponentPool* GetListCachedPool() const { return pool_.Get(); }
    /// Called when the list has got another provider, or none. Calls Clear and notifies the pool,
    /// which may drop its owners too, unless the new provider can bind them:
    /// `compatibleWithPrevious`.
    void OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider,
                           bool compatibleWithPrevious);

    // The provider's reports. ---------------------------------------------------------------------
    //
    // These functions apply a report to the owners in the puddle. Those whose items have been
    // removed or changed go to the pool.

    void OffsetPositionForInsert(int start, int count);
    /// With `applyToPreLayout`, also shifts the positions that the owners have in a pre-layout.
    void OffsetPositionForRemove(int start, int count, bool applyToPreLayout);
    void OffsetPositionForMove(int from, int to);
    void UpdateViewRange(int start, int count);
    /// Called after a change of all the data. With stable ids the owners stay in the puddle, where
    /// they can be found by their ids. Without them, they go to the pool.
    void MarkCacheViewsInvalid();
    /// Called when a pass no longer needs the positions from before the change of the data. Forgets
    /// those of the owners in the puddle and in the drip lists.
    void ClearOldPositions();
    /// Marks the space of the adornments as out of date for the items in the puddle.
    void MarkItemDecorToInsetsDirty();

private:
    // The steps of a lookup, in their order. A step that finds no owner returns null.

    /// Searches the change drip, by the position and then by the item id.
    UIComponentOwner* GetChangedDripViewForPosition(int position);
    /// Searches the drip, the hidden children and the puddle by the position. Discards the owner if
    /// it does not fit the item that is there now.
    UIComponentOwner* TryGetComponentOwnerFromDripOrHiddenOrCacheOfPosition(int position,
                                                                            bool dryRun);
    /// Does the search of the function above, without checking the owner.
    UIComponentOwner* GetDripOrHiddenOrCachedOwnerForPosition(int position, bool dryRun);
    /// Moves a hidden child to the drip, and returns its owner as if the lookup had found it there.
    UIComponentOwner* TakeHiddenChild(UIComponent& child);
    /// Removes the owner from the puddle, except in a dry run. Without stable ids, an item that
    /// returns into view is bound again, because nothing tells whether its data are still right. An
    /// item that was prefetched and not shown yet keeps its data.
    UIComponentOwner* TakeFromPuddle(UIComponentOwner& owner, bool dryRun);
    /// Returns whether an owner that was found by its position fits the item that is there now.
    bool ValidateComponentOwnerForOffsetPosition(const UIComponentOwner& owner) const;
    /// Recycles an owner that was found but does not fit the item.
    void Discard(UIComponentOwner& owner);
    /// Searches the drip, the hidden children and the puddle by the item id. If the provider has no
    /// stable ids, finds only the owner of a pressed item, by its position.
    UIComponentOwner* TryGetComponentOwnerFromDripOrCachedOfStableIds(int position, int viewType,
                                                                      bool dryRun);
    UIComponentOwner* GetDripOrCachedViewForId(int64_t id, int viewType, bool dryRun);
    /// Searches only the hidden children. Ends the animation of the child that it finds.
    UIComponentOwner* TakeHiddenChildWithId(int64_t id, int viewType);
    UIComponentOwner* TakeFromPool(int viewType);
    UIComponentOwner* TryGetComponentOwnerByCreate(int64_t deadlineNs, int viewType);
    /// Binds the owner if necessary, and prepares its layout configuration. `fromList` is false for
    /// an owner from the pool and for a new one.
    void ConfigComponentOwner(UIComponentOwner& owner, bool fromList, int position,
                              int64_t deadlineNs);
    /// Called when the layout places a hidden child again that the pre-layout has not placed.
    /// Records where the child is now, so that the item animation begins there.
    void RecordFrameOfHiddenChild(UIComponentOwner& owner);
    /// Binds the owner to the item that the provider has at `dataPosition`. In a pre-layout, the
    /// item is shown at `position`. Returns false without binding the owner if there is no time, no
    /// pool or no provider.
    bool TryBindComponentOwnerByDeadline(UIComponentOwner& owner, int dataPosition, int position,
                                         int64_t deadlineNs);
    void BoundAccessibilityDelegateOnBind(UIComponentOwner& owner);
    /// Links the layout configuration of the component with the owner. With `pendingInvalidate`,
    /// the component is drawn again when the layout manager adds it to the list.
    void SetListLayoutConfig(UIComponentOwner& owner, bool pendingInvalidate);

    /// Notifies the listeners of the list and the provider that the owner goes to the pool.
    void ViewRecycledForwarded(UIComponentOwner& owner);
    /// Moves the newest owners to the pool until `size` are left.
    void ShrinkPuddle(int size);
    /// Adds the flag to the owners of these positions, and moves them from the puddle to the pool.
    void EvictRange(int start, int count, uint32_t flag);

    // The state of the list.

    UIProvider* GetProvider() const;
    bool IsPreLayout() const;
    bool IsInLayoutRange(int position) const;
    bool IsInProviderRange(int position) const;
    /// Converts a position before the postponed updates to the one after them; -1 if they remove
    /// the item.
    int GetPositionAfterUpdates(int position) const;

    SelfReference<UICachePolicy> self_{this};
    OwnerLinks drip_;
    OwnerLinks cachedPuddle_;
    OwnerLinks changeDrip_;
    SharedDataPointer<UIComponentOwner> editedItem_;  // set once HideItemIfEdited has hidden it
    int requestedCacheMax_ = DEFAULT_CACHE_SIZE;  // the size of the puddle, from SetChildCacheSize
    int viewCacheMax_ = DEFAULT_CACHE_SIZE;       // that size, plus the room for prefetched items
    unsigned changesOfAllData_ = 0;               // how often all the data have changed
    /// The last id that FindPositionAgain has not found, and the value of changesOfAllData_ then.
    /// Another search for it would ask the provider for all ids again.
    mutable std::pair<int64_t, unsigned> missingId_{-1, 0};
    SharedDataPointer<UIListComponentPool> pool_;
    /// Set while the list has a provider, or had one that was destroyed. The pool then counts the
    /// list among its users.
    bool usesPool_ = false;
    std::shared_ptr<UIChildManager> childManager_;
    UIListComponent& list_;
    UIChildManagerCallBack callback_;
};

}  // namespace KIVO::QOR
