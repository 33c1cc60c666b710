// Recycling: moving owners to the drip lists, to the puddle, and to the pool. The pool holds owners
// without data, and several lists may share it.
#include <algorithm>
#include <utility>

#include "base/find_from_ends.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/item_gestures.h"
#include "qor/component/window_focus.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_layout_prefetch_registry.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

namespace {

using OwnerLink = SharedDataPointer<UIComponentOwner>;

/// The data of an owner with one of these flags are out of date, so it goes to the pool.
constexpr uint32_t STALE_FLAGS = UIComponentOwner::UPDATE | UIComponentOwner::INVALID |
                                 UIComponentOwner::REMOVED |
                                 UIComponentOwner::PROVIDER_POSITION_UNKNOWN;

/// Calls `visit` for each owner that still exists. `visit` must not call the application, which
/// could change the list of owners.
template <typename Visitor>
void ForEachOwner(const UICachePolicy::OwnerLinks& owners, const Visitor& visit) {
    for (const OwnerLink& owner : owners) {
        if (owner) {
            visit(*owner);
        }
    }
}

void EmptyDripList(UICachePolicy::OwnerLinks& drip) {
    ForEachOwner(drip, [](UIComponentOwner& owner) { owner.ClearDripContainer(); });
    drip.clear();
}

/// Returns the log message that tells why the owner can't be recycled now, or null if it can.
const char* FindRefusal(const UIComponentOwner& owner) {
    const UIComponent* const item = owner.GetItemView();
    if (owner.IsDrip() || (item != nullptr && item->GetParent() != nullptr)) {
        return "Drpped or Bound views may not be recycled";
    }
    if (owner.IsTmpUnbound()) {
        return "Tmp unbound view should be removed from UIListComponent before it can be recycled";
    }
    return owner.ShouldIgnore() ? "Trying to recycle an ignored view owner" : nullptr;
}

}  // namespace

// Recycling. --------------------------------------------------------------------------------------

void UICachePolicy::RecycleUnboundView(UIComponent& child) {
    UIComponentOwner* const owner = callback_.GetChildComponentOwner(&child);
    if (owner == nullptr) {
        return;
    }
    if (owner->IsTmpUnbound()) {
        list_.RemoveUnboundedComponent(&child, /*animate=*/false);
    }
    owner->Undrip();
    owner->RemoveReturnedFromDripFlag();
    RecycleComponentOwnerInInternal(*owner);
    // An item animation may have locked the owner against recycling. Then end the animation, so
    // that the list recycles the owner.
    UIItemAnimation* const animation = list_.GetItemAnimation();
    if (animation != nullptr && !owner->IsRecyclable()) {
        animation->EndAnimation(*owner);
    }
}

void UICachePolicy::RecycleComponentOwnerInInternal(UIComponentOwner& owner) {
    if (const char* refusal = FindRefusal(owner)) {
        LogInfo("%s", refusal);
        return;
    }
    // The callbacks for the removal of the child may have recycled the owner already. The owner is
    // in the puddle then, or no longer belongs to the list.
    if (GetIndexCachedPuddle(owner) >= 0 || owner.GetListComponent() != &list_) {
        return;
    }
    list_.GetViewInfoManager()->RemoveComponentOwner(&owner);
    if (owner.IsRecyclable() && !RecycleComponentOwner(owner, list_.GetPrefetchRegistry())) {
        AddComponentOwnerToListComponentPool(owner, /*dispatchRecycled=*/true);
    }
}

bool UICachePolicy::RecycleComponentOwner(
    UIComponentOwner& owner, const std::shared_ptr<UILayoutPrefetchRegistryImpl>& registry) {
    if (viewCacheMax_ < 1 || owner.HasAnyOfTheFlags(STALE_FLAGS)) {
        return false;
    }
    if (std::ssize(cachedPuddle_) >= viewCacheMax_) {
        RecycleCachedPuddleOfIndex(0);  // the oldest owner
    }
    // Prefetched owners stay at the end of the puddle, where they are evicted last.
    const auto isPrefetchedOrGone = [&registry](const OwnerLink& link) {
        return !link || registry->LastPrefetchIncludedPosition(link->GetPosition());
    };
    auto insertBefore = cachedPuddle_.end();
    if (registry != nullptr && !isPrefetchedOrGone(&owner)) {
        insertBefore =
            std::find_if_not(cachedPuddle_.rbegin(), cachedPuddle_.rend(), isPrefetchedOrGone)
                .base();
    }
    cachedPuddle_.emplace(insertBefore, &owner);
    return true;
}

void UICachePolicy::AddComponentOwnerToListComponentPool(UIComponentOwner& owner,
                                                         bool dispatchRecycled) {
    // While the user drags and drops the component, it must not show another item.
    const bool isDragged =
        owner.GetItemView() != nullptr && list_.IsDragSource(*owner.GetItemView());
    if (owner.GetItemView() != nullptr && !isDragged) {
        owner.GetItemView()->SetBarrierfreeDelegate(list_.GetBarrierfreeDelegate());
        CancelGestures(*owner.GetItemView());
    }
    if (dispatchRecycled) {
        ViewRecycledForwarded(owner);
    }
    owner.ClearBindingProvider();
    owner.ClearListComponent();
    if (!pool_) {
        return;
    }
    if (!isDragged && pool_->PutCachedView(owner)) {
        // The pool holds the owner before the provider releases it, so that it stays alive.
        pool_->HoldComponentOwner(&owner);
    }
    if (UIProvider* provider = GetProvider()) {
        provider->ReleaseComponentOwner(owner);
    }
}

void UICachePolicy::ViewRecycledForwarded(UIComponentOwner& owner) {
    list_.ForwardCachePolicyCallback(&owner);
    if (UIProvider* provider = GetProvider()) {
        provider->OnComponentOwnerToCachePool(owner);
    }
    list_.GetViewInfoManager()->RemoveComponentOwner(&owner);
}

int UICachePolicy::FindPositionAgain(int64_t id, int oldPosition) const {
    UIProvider* const provider = GetProvider();
    const int count =
        provider != nullptr && provider->HasUniqueIdentifier() ? provider->GetItemCount() : 0;
    const auto isAt = [&](int position) {
        return position >= 0 && position < count && provider->GetItemId(position) == id;
    };
    if (isAt(oldPosition)) {
        return oldPosition;
    }
    // missingId_ is the last search that has found nothing. The same one would fail again.
    const std::pair search(id, changesOfAllData_);
    if (missingId_ == search) {
        return UIComponentOwner::NO_POSITION;
    }
    // Search from the old position to both sides: most items are still near it.
    const int old = std::clamp(oldPosition, 0, count);
    for (int offset = 0; offset <= std::max(old, count - old); ++offset) {
        for (const int position : {old - offset, old + offset}) {
            if (isAt(position)) {
                return position;
            }
        }
    }
    missingId_ = search;
    return UIComponentOwner::NO_POSITION;
}

// The edited item. --------------------------------------------------------------------------------

bool UICachePolicy::UpdateIfEdited(UIComponentOwner& owner) const {
    UIProvider* const provider = GetProvider();
    if (provider == nullptr || owner.IsRemoved() || owner.ShouldIgnore() ||
        owner.GetItemView() == nullptr || !IsUserTypingIn(*owner.GetItemView())) {
        return false;
    }
    if (!owner.IsInvalid()) {
        return true;
    }
    const int position = FindPositionAgain(owner.GetItemId(), owner.GetPosition());
    if (position == UIComponentOwner::NO_POSITION) {
        return false;
    }
    owner.SetPosition(position);
    // The position is right again. The flag UPDATE stays: the item has yet to be bound again.
    owner.RemoveFlags(UIComponentOwner::INVALID);
    return true;
}

bool UICachePolicy::HideItemIfEdited(UIComponent& child) {
    UIComponentOwner* const owner = callback_.GetChildComponentOwner(&child);
    if (owner == nullptr || !UpdateIfEdited(*owner)) {
        return false;
    }
    if (editedItem_ != owner) {
        UpdateEditedItem();  // recycles the previous edited item, which has lost the focus
    }
    owner->Undrip();
    owner->RemoveReturnedFromDripFlag();
    list_.GetViewInfoManager()->RemoveComponentOwner(owner);
    if (owner->IsTmpUnbound()) {
        childManager_->BoundViewToParent(child, /*index=*/-1, *child.GetLayoutConfig(),
                                         /*hidden=*/true);
    } else if (!childManager_->IsHidden(child)) {
        childManager_->Hide(child);
    }
    editedItem_ = owner;
    return true;
}

void UICachePolicy::UpdateEditedItem() {
    UIComponentOwner* const owner = editedItem_.Get();
    UIComponent* const item = owner != nullptr ? owner->GetItemView() : nullptr;
    if (item == nullptr || !childManager_->IsHidden(*item)) {
        editedItem_ = {};
    } else if (UpdateIfEdited(*owner)) {
        list_.MoveOutOfView(*item);
    } else {
        editedItem_ = {};
        childManager_->RemoveViewIfHidden(*item);
        RecycleComponentOwnerInInternal(*owner);
    }
}

// The drip lists. ---------------------------------------------------------------------------------

bool UICachePolicy::CanBeDripped(const UIComponentOwner& owner) const {
    if (!owner.IsInvalid() || owner.IsRemoved()) {
        return true;
    }
    // After a change of all the data, an owner is invalid: a lookup can find it only by its id, or
    // at its old position while it is touched.
    const UIProvider* const provider = GetProvider();
    const bool hasStableIds = provider != nullptr && provider->HasUniqueIdentifier();
    UIComponent* const item = owner.GetItemView();
    return hasStableIds || (item != nullptr && IsTouchedOrPressed(*item));
}

void UICachePolicy::DripView(UIComponent& child) {
    UIComponentOwner* const owner = callback_.GetChildComponentOwner(&child);
    if (owner == nullptr || GetProvider() == nullptr) {
        return;
    }
    if (!CanBeDripped(*owner)) {
        LogError(
            "UICachePolicy:%s Call the drip view with an invalid view. Invalid views cannot be "
            "reused from drip, they should be bounced from the list container pool.",
            __func__);
        return;
    }
    // If true, the changed item gets a second owner, so that the change can be animated.
    const bool replaced = owner->IsUpdate() && !owner->IsInvalid() && !owner->IsRemoved() &&
                          !list_.CanReuseUpdatedComponentOwner(owner);
    owner->SetDripContainer(*this, replaced);
    (replaced ? changeDrip_ : drip_).emplace_back(owner);
}

void UICachePolicy::UndripView(UIComponentOwner& owner) {
    OwnerLinks& drip = owner.GetInChangeDrip() ? changeDrip_ : drip_;
    if (const auto found = FindFromEnds(drip, &owner); found != drip.end()) {
        drip.erase(found);
    }
    owner.ClearDripContainer();
    owner.RemoveReturnedFromDripFlag();
}

void UICachePolicy::QuickRecycleyDripView(UIComponent& child) {
    if (UIComponentOwner* owner = callback_.GetChildComponentOwner(&child)) {
        owner->ClearDripContainer();
        owner->RemoveReturnedFromDripFlag();
        RecycleComponentOwnerInInternal(*owner);
    }
}

UIComponent* UICachePolicy::GetDripViewOfIndex(int index) const {
    const bool exists = index >= 0 && index < GetDripViewCount() && drip_[index];
    return exists ? drip_[index]->GetItemView() : nullptr;
}

void UICachePolicy::ClearDrip() {
    EmptyDripList(drip_);
    ClearChangeDirp();
}

void UICachePolicy::ClearChangeDirp() {
    EmptyDripList(changeDrip_);
}

// The puddle and the pool. ------------------------------------------------------------------------

void UICachePolicy::SetChildCacheSize(int size) {
    requestedCacheMax_ = size;
    UpdateCachedPuddle();
}

void UICachePolicy::UpdateCachedPuddle() {
    const UIListLayoutManager* const layout = list_.GetListLayoutManager();
    viewCacheMax_ =
        SaturatingAdd(requestedCacheMax_, layout != nullptr ? layout->GetPrefetchPeakCount() : 0);
    ShrinkPuddle(viewCacheMax_);
}

void UICachePolicy::ShrinkPuddle(int size) {
    while (std::ssize(cachedPuddle_) > std::max(size, 0)) {
        // The newest owner goes first here, while a new owner replaces the oldest one in a full
        // puddle. Callers may rely on that.
        RecycleCachedPuddleOfIndex(static_cast<int>(cachedPuddle_.size()) - 1);
    }
}

void UICachePolicy::RecycleCachedPuddleOfIndex(int index) {
    if (index < 0 || index >= std::ssize(cachedPuddle_)) {
        LogInfo("UICachePolicy:%s index is out off range.", __func__);
        return;
    }
    UIComponentOwner* const owner = cachedPuddle_[index].Get();
    cachedPuddle_.erase(cachedPuddle_.begin() + index);
    if (owner != nullptr) {
        AddComponentOwnerToListComponentPool(*owner, /*dispatchRecycled=*/true);
    }
}

void UICachePolicy::RecycleAndClearCachedPuddle() {
    ShrinkPuddle(0);
    list_.GetPrefetchRegistry()->ClearPrefetchPositions();
}

int UICachePolicy::GetIndexCachedPuddle(const UIComponentOwner& owner) const {
    const auto found = FindFromEnds(cachedPuddle_, &owner);
    return found != cachedPuddle_.end() ? static_cast<int>(found - cachedPuddle_.begin()) : -1;
}

void UICachePolicy::Clear() {
    if (UIComponentOwner* owner = std::exchange(editedItem_, {}).Get();
        owner != nullptr && owner->GetItemView() != nullptr &&
        childManager_->RemoveViewIfHidden(*owner->GetItemView())) {
        RecycleComponentOwnerInInternal(*owner);
    }
    EmptyDripList(drip_);  // the change drip stays, and callers may rely on that
    RecycleAndClearCachedPuddle();
}

void UICachePolicy::SetListCachedPool(UIListComponentPool* pool) {
    if (pool == pool_.Get()) {
        LogInfo("UICachePolicy::SetListCachedPool same return.");
        return;
    }
    if (usesPool_ && pool_) {
        pool_->Unbound();
    }
    pool_ = pool;
    if (usesPool_ && pool_) {
        pool_->Bound();
    }
}

void UICachePolicy::OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider,
                                      bool compatibleWithPrevious) {
    Clear();
    const bool usedPool = std::exchange(usesPool_, newProvider != nullptr);
    if (!pool_) {
        return;
    }
    if (usedPool && oldProvider == nullptr) {
        pool_->Unbound();  // the call below does this only if the old provider still exists
    }
    pool_->OnProviderChanged(oldProvider, newProvider, compatibleWithPrevious);
}

// The provider's reports. -------------------------------------------------------------------------

void UICachePolicy::OffsetPositionForInsert(int start, int count) {
    ForEachOwner(cachedPuddle_, [=](UIComponentOwner& owner) {
        if (owner.GetPosition() >= start) {
            owner.SetPositionByOffset(count, /*applyToPreLayout=*/false);
        }
    });
}

void UICachePolicy::OffsetPositionForRemove(int start, int count, bool applyToPreLayout) {
    EvictRange(start, count, UIComponentOwner::REMOVED);
    ForEachOwner(cachedPuddle_, [=](UIComponentOwner& owner) {
        if (owner.GetPosition() >= start) {
            owner.SetPositionByOffset(-count, applyToPreLayout);
        }
    });
}

void UICachePolicy::OffsetPositionForMove(int from, int to) {
    ForEachOwner(cachedPuddle_, [=](UIComponentOwner& owner) {
        const int position = owner.GetPosition();
        if (position == from) {
            owner.SetPositionByOffset(to - from, /*applyToPreLayout=*/false);
        } else if (position >= std::min(from, to) && position <= std::max(from, to)) {
            owner.SetPositionByOffset(to > from ? -1 : 1, /*applyToPreLayout=*/false);
        }
    });
}

void UICachePolicy::UpdateViewRange(int start, int count) {
    EvictRange(start, count, UIComponentOwner::UPDATE);
}

void UICachePolicy::EvictRange(int start, int count, uint32_t flag) {
    for (size_t i = cachedPuddle_.size(); i-- > 0;) {
        if (i >= cachedPuddle_.size()) {
            continue;  // a listener has removed owners meanwhile
        }
        UIComponentOwner* const owner = cachedPuddle_[i].Get();
        if (owner != nullptr && owner->GetPosition() >= start &&
            owner->GetPosition() < int64_t{start} + count) {
            owner->AddFlags(flag);
            RecycleCachedPuddleOfIndex(static_cast<int>(i));
        }
    }
}

void UICachePolicy::MarkCacheViewsInvalid() {
    ++changesOfAllData_;
    ForEachOwner(cachedPuddle_, [](UIComponentOwner& owner) {
        owner.AddFlags(UIComponentOwner::INVALID);
        owner.RequestFullBind();
    });
    const UIProvider* const provider = GetProvider();
    if (provider == nullptr || !provider->HasUniqueIdentifier()) {
        RecycleAndClearCachedPuddle();
    }
}

void UICachePolicy::ClearOldPositions() {
    for (const OwnerLinks* owners : {&cachedPuddle_, &drip_, &changeDrip_}) {
        ForEachOwner(*owners, [](UIComponentOwner& owner) { owner.ClearOldPosition(); });
    }
}

void UICachePolicy::MarkItemDecorToInsetsDirty() {
    ForEachOwner(cachedPuddle_, [](const UIComponentOwner& owner) {
        if (UIListLayoutConfig* config = UIListLayoutConfig::Of(owner.GetItemView())) {
            config->SetInsetsDirty(true);
        }
    });
}

}  // namespace KIVO::QOR
