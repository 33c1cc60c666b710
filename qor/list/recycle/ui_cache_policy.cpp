// Lookups: finding or creating the owner of the item at a position, and binding it.
#include "qor/list/recycle/ui_cache_policy.h"

#include "base/logger.h"
#include "qor/component/window_focus.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_component_pool.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

using OwnerLink = SharedDataPointer<UIComponentOwner>;

/// Returns the first owner of a drip list that matches, or null, and flags it as returned. Skips
/// the owners that were returned before in this layout pass.
template <typename Predicate>
UIComponentOwner* HandOut(const UICachePolicy::OwnerLinks& drip, const Predicate& matches) {
    for (const OwnerLink& owner : drip) {
        if (owner && !owner->IsReturnedFromDrip() && matches(*owner)) {
            owner->AddFlags(UIComponentOwner::RETURNED_FROM_DRIP);
            return owner.Get();
        }
    }
    return nullptr;
}

/// Has all containers below the component drawn again, by changing their visibility and restoring
/// it.
void InvalidateDisplayListInt(UIComponent* component) {
    const auto* const container = QorDynamicCast<UIComponentContainer>(component);
    for (size_t i = container != nullptr ? container->GetChildCount() : 0; i-- > 0;) {
        auto* const child = QorDynamicCast<UIComponentContainer>(container->GetChildAt(i));
        if (child == nullptr) {
            continue;
        }
        InvalidateDisplayListInt(child);
        const unsigned visibility = child->GetVisibility();
        child->SetVisibility(visibility == UIComponent::INVISIBLE ? UIComponent::VISIBLE
                                                                  : UIComponent::INVISIBLE);
        child->SetVisibility(visibility);
    }
}

/// Returns whether a change of the data during the layout pass has moved the item at the position.
/// The provider has another item there now than the list expects.
bool IsShiftedByLateChange(const UIListComponent& list, int position) {
    return list.GetProviderUpdateManager()->GetPositionByPendingUpdates(position) != position;
}

}  // namespace

UICachePolicy::UICachePolicy(UIListComponent& list)
    : childManager_(list.GetChildManager()), list_(list), callback_(list) {
    childManager_->RegisterCallback(callback_);
}

UICachePolicy::~UICachePolicy() {
    childManager_->ClearCallback();
    if (usesPool_ && pool_) {
        pool_->Unbound();
    }
}

UIProvider* UICachePolicy::GetProvider() const {
    return list_.GetProvider();
}

bool UICachePolicy::IsPreLayout() const {
    return list_.GetState()->IsInPreLayout();
}

bool UICachePolicy::IsInLayoutRange(int position) const {
    return position >= 0 && position < list_.GetState()->GetListItemCount();
}

bool UICachePolicy::IsInProviderRange(int position) const {
    UIProvider* const provider = GetProvider();
    return provider != nullptr && position >= 0 && position < provider->GetItemCount();
}

int UICachePolicy::GetPositionAfterUpdates(int position) const {
    return list_.GetProviderUpdateManager()->GetPositionOffsetByPostponed(position);
}

int UICachePolicy::ApplyPreLayoutPositionToPostLayout(int position) {
    if (!IsInLayoutRange(position)) {
        return UIComponentOwner::NO_POSITION;
    }
    return IsPreLayout() ? GetPositionAfterUpdates(position) : position;
}

// Finding or creating an owner. -------------------------------------------------------------------

UIComponent* UICachePolicy::GetViewOfPosition(int position, bool dryRun) {
    const UIComponentOwner* const owner =
        TryGetComponentOwnerForPositionByDeadline(position, dryRun, NO_DEADLINE);
    return owner != nullptr ? owner->GetItemView() : nullptr;
}

UIComponentOwner* UICachePolicy::TryGetComponentOwnerForPositionByDeadline(int position,
                                                                           bool dryRun,
                                                                           int64_t deadlineNs) {
    LogInfo("UIListComponent:UICachePolicy:%s IN:%d", __func__, position);
    if (!IsInLayoutRange(position)) {
        return nullptr;
    }
    // 1. A pre-layout shows a changed item with its old owner.
    UIComponentOwner* owner = IsPreLayout() ? GetChangedDripViewForPosition(position) : nullptr;
    // 2. Search by the position.
    if (owner == nullptr) {
        owner = TryGetComponentOwnerFromDripOrHiddenOrCacheOfPosition(position, dryRun);
    }
    bool fromList = owner != nullptr;
    const int dataPosition = GetPositionAfterUpdates(position);
    if (!fromList && pool_ && IsInProviderRange(dataPosition)) {
        const int viewType = GetProvider()->GetItemViewType(dataPosition);
        // 3. Search by the item id.
        owner = TryGetComponentOwnerFromDripOrCachedOfStableIds(position, viewType, dryRun);
        fromList = owner != nullptr;
        // 4. The list has no owner for the item. Take one from the pool, or create one.
        if (owner == nullptr) {
            owner = TakeFromPool(viewType);
        }
        if (owner == nullptr) {
            owner = TryGetComponentOwnerByCreate(deadlineNs, viewType);
        }
    }
    LogInfo("UIListComponent:UICachePolicy:%s owner:%p", __func__, static_cast<void*>(owner));
    if (owner != nullptr) {
        ConfigComponentOwner(*owner, fromList, position, deadlineNs);
    }
    return owner;
}

UIComponentOwner* UICachePolicy::GetChangedDripViewForPosition(int position) {
    UIComponentOwner* const found = HandOut(changeDrip_, [position](const UIComponentOwner& owner) {
        return owner.GetLayoutPosition() == position;
    });
    UIProvider* const provider = GetProvider();
    if (found != nullptr || changeDrip_.empty() || provider == nullptr ||
        !provider->HasUniqueIdentifier()) {
        return found;
    }
    const int dataPosition = GetPositionAfterUpdates(position);
    // The first item is not searched by its id, and callers may rely on that.
    if (dataPosition == 0 || !IsInProviderRange(dataPosition)) {
        return nullptr;
    }
    const int64_t id = provider->GetItemId(dataPosition);
    return HandOut(changeDrip_,
                   [id](const UIComponentOwner& owner) { return owner.GetItemId() == id; });
}

UIComponentOwner* UICachePolicy::TryGetComponentOwnerFromDripOrHiddenOrCacheOfPosition(
    int position, bool dryRun) {
    UIComponentOwner* const owner = GetDripOrHiddenOrCachedOwnerForPosition(position, dryRun);
    if (owner == nullptr || ValidateComponentOwnerForOffsetPosition(*owner)) {
        return owner;
    }
    if (!dryRun) {
        Discard(*owner);
    }
    return nullptr;
}

UIComponentOwner* UICachePolicy::GetDripOrHiddenOrCachedOwnerForPosition(int position,
                                                                         bool dryRun) {
    const bool preLayout = IsPreLayout();
    const auto holdsPosition = [=](const UIComponentOwner& owner) {
        return owner.GetLayoutPosition() == position && !owner.IsInvalid() &&
               (preLayout || !owner.IsRemoved());
    };
    if (UIComponentOwner* owner = HandOut(drip_, holdsPosition)) {
        LogInfo("UIListComponent:UICachePolicy:%s OUT 1:%p", __func__, static_cast<void*>(owner));
        return owner;
    }
    // A hidden child stays only until its animation ends, or while the user types in it.
    if (UIComponent* hidden = dryRun ? nullptr : childManager_->GetHiddenViews(position)) {
        UIComponentOwner* const owner = TakeHiddenChild(*hidden);
        LogInfo("UIListComponent:UICachePolicy:%s OUT 2:%p", __func__, static_cast<void*>(owner));
        return owner;
    }
    // The position of an invalid owner is not reliable. It may still be found by its id.
    for (const OwnerLink& owner : cachedPuddle_) {
        if (owner && !owner->IsInvalid() && owner->GetLayoutPosition() == position &&
            !owner->IsBoundToListContainer()) {
            LogInfo("UIListComponent:UICachePolicy:%s OUT 3:%p", __func__,
                    static_cast<void*>(owner.Get()));
            return TakeFromPuddle(*owner, dryRun);
        }
    }
    return nullptr;
}

UIComponentOwner* UICachePolicy::TakeHiddenChild(UIComponent& child) {
    UIComponentOwner* const owner = callback_.GetChildComponentOwner(&child);
    childManager_->Unhide(child);
    childManager_->UnboundViewFromParent(childManager_->IndexOfChild(child));
    DripView(child);
    owner->AddFlags(UIComponentOwner::RETURNED_FROM_DRIP | UIComponentOwner::BOUNCED_FROM_HIDDEN);
    return owner;
}

UIComponentOwner* UICachePolicy::TakeFromPuddle(UIComponentOwner& owner, bool dryRun) {
    if (dryRun) {
        return &owner;
    }
    const UIProvider* provider = GetProvider();
    const bool isPrefetched = owner.HasAnyOfTheFlags(UIComponentOwner::FETCHED_AHEAD);
    if (!isPrefetched && provider != nullptr && !provider->HasUniqueIdentifier()) {
        // Have the item bound again: without ids, nothing tells whether its data are still right.
        owner.RemoveFlags(UIComponentOwner::BOUND);
    }
    owner.RemoveFlags(UIComponentOwner::FETCHED_AHEAD);
    std::erase(cachedPuddle_, &owner);
    return &owner;
}

bool UICachePolicy::ValidateComponentOwnerForOffsetPosition(const UIComponentOwner& owner) const {
    if (owner.IsRemoved()) {
        return IsPreLayout();  // only a pre-layout still shows removed items
    }
    const int position = owner.GetPosition();
    if (!IsInProviderRange(position)) {
        return false;
    }
    UIProvider& provider = *GetProvider();
    if (!IsPreLayout() && provider.GetItemViewType(position) != owner.GetItemViewType()) {
        return false;
    }
    return !provider.HasUniqueIdentifier() || provider.GetItemId(position) == owner.GetItemId();
}

void UICachePolicy::Discard(UIComponentOwner& owner) {
    // An animation may keep the owner from being recycled now. Until it ends, changes of the data
    // do not update the owner's position, so no search by position may find the owner.
    owner.AddFlags(UIComponentOwner::INVALID);
    if (owner.IsDrip()) {
        // The removal may end the animation of the item. That must not recycle the owner, because
        // this function does.
        owner.SetIsRecyclable(false);
        list_.RemoveUnboundedComponent(owner.GetItemView(), /*animate=*/false);
        owner.SetIsRecyclable(true);
    }
    owner.Undrip();
    owner.RemoveReturnedFromDripFlag();
    RecycleComponentOwnerInInternal(owner);
}

UIComponentOwner* UICachePolicy::TryGetComponentOwnerFromDripOrCachedOfStableIds(int position,
                                                                                 int viewType,
                                                                                 bool dryRun) {
    UIProvider* const provider = GetProvider();
    if (provider == nullptr) {
        return nullptr;
    }
    if (!provider->HasUniqueIdentifier()) {
        // Without ids, an invalid owner is in the drip list only if its item was removed, or if a
        // finger or a held key presses the item. A pressed one stays at its position, whatever item
        // is there now.
        return HandOut(drip_, [=](const UIComponentOwner& owner) {
            return owner.IsInvalid() && !owner.IsRemoved() &&
                   owner.GetLayoutPosition() == position && owner.GetItemViewType() == viewType;
        });
    }
    const int dataPosition = GetPositionAfterUpdates(position);
    const int64_t id = provider->GetItemId(dataPosition);
    UIComponentOwner* const owner = GetDripOrCachedViewForId(id, viewType, dryRun);
    if (owner != nullptr) {
        owner->SetPosition(dataPosition);
        if (IsShiftedByLateChange(list_, dataPosition)) {
            owner->RequestFullBind();
        }
    }
    return owner;
}

UIComponentOwner* UICachePolicy::GetDripOrCachedViewForId(int64_t id, int viewType, bool dryRun) {
    // An owner of another view type is found too, so that it is recycled below. A dry run recycles
    // nothing, and skips it.
    const auto matches = [=](const UIComponentOwner& owner) {
        return owner.GetItemId() == id && (!dryRun || owner.GetItemViewType() == viewType);
    };
    while (UIComponentOwner* owner = HandOut(drip_, matches)) {
        if (owner->GetItemViewType() != viewType) {
            Discard(*owner);
            continue;
        }
        if (owner->IsRemoved() && !IsPreLayout()) {  // the item has been added again
            owner->RemoveFlags(UIComponentOwner::INVALID | UIComponentOwner::REMOVED);
            owner->RequestFullBind();
        }
        return owner;
    }
    // If all the data have changed since a child was hidden, the search by position has not found
    // it.
    if (UIComponentOwner* owner = dryRun ? nullptr : TakeHiddenChildWithId(id, viewType)) {
        return owner;
    }
    for (const OwnerLink& owner : cachedPuddle_) {
        if (!owner || !matches(*owner) || owner->IsBoundToListContainer()) {
            continue;
        }
        if (owner->GetItemViewType() == viewType) {
            return TakeFromPuddle(*owner, dryRun);
        }
        RecycleCachedPuddleOfIndex(GetIndexCachedPuddle(*owner));
        break;  // the puddle has changed, so the loop can't go on
    }
    return nullptr;
}

UIComponentOwner* UICachePolicy::TakeHiddenChildWithId(int64_t id, int viewType) {
    UIComponentOwner* const owner = list_.FindComponentOwnerForItemId(id);
    if (owner == nullptr || owner->GetItemViewType() != viewType ||
        !childManager_->IsHidden(*owner->GetItemView())) {
        return nullptr;
    }
    // End the fade-out of the item, but without recycling the owner.
    owner->SetIsRecyclable(false);
    if (UIItemAnimation* animation = list_.GetItemAnimation()) {
        animation->EndAnimation(*owner);
    }
    owner->SetIsRecyclable(true);
    return TakeHiddenChild(*owner->GetItemView());
}

UIComponentOwner* UICachePolicy::TakeFromPool(int viewType) {
    UIProvider* const provider = GetProvider();
    UIListComponentPool* const pool = pool_.Get();
    UIComponentOwner* const owner =
        pool != nullptr && provider != nullptr ? pool->GetCachedView(viewType) : nullptr;
    if (owner == nullptr) {
        return nullptr;
    }
    // From now on the provider keeps the owner alive, and not the pool.
    provider->HoldComponentOwner(*owner);
    pool->ReleaseComponentOwner(owner);
    owner->Reset();
    if (UIComponent* item = owner->GetItemView()) {
        CancelPendingFocus(*item);  // the focus was requested for the previous item
    }
    InvalidateDisplayListInt(owner->GetItemView());  // draws the containers in it again
    return owner;
}

UIComponentOwner* UICachePolicy::TryGetComponentOwnerByCreate(int64_t deadlineNs, int viewType) {
    UIProvider* const provider = GetProvider();
    if (!pool_ || provider == nullptr) {
        return nullptr;
    }
    const int64_t start = UIListComponent::GetNanoTime();
    if (deadlineNs != NO_DEADLINE &&
        !pool_->WillCreateComponentOwnerInTime(viewType, start, deadlineNs)) {
        return nullptr;
    }
    UIComponentOwner* const owner = provider->CreateComponentOwner(list_, viewType);
    LogInfo("UIListComponent:UICachePolicy:%s Create:%p", __func__, static_cast<void*>(owner));
    if (owner == nullptr) {
        return nullptr;
    }
    if (UIListComponent* nested = UIListComponent::FindNestedListComponent(owner->GetItemView())) {
        owner->SetNestedListContainer(*nested);
    }
    pool_->CalcWeightAverageAboutCreateTime(viewType, UIListComponent::GetNanoTime() - start);
    return owner;
}

// Binding an owner. -------------------------------------------------------------------------------

void UICachePolicy::ConfigComponentOwner(UIComponentOwner& owner, bool fromList, int position,
                                         int64_t deadlineNs) {
    const bool preLayout = IsPreLayout();
    if (!preLayout) {
        // The successor of a moved item is the item that followed it before the move. It tells what
        // to lay out in the old place. This item gets its new place now, and needs it no more.
        owner.ClearSuccessor();
    }
    if (fromList && !preLayout && owner.HasAnyOfTheFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN)) {
        owner.RemoveFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN);
        RecordFrameOfHiddenChild(owner);
    }
    bool bound = false;
    if (preLayout && owner.IsBound()) {
        owner.SetPreLayoutPosition(position);  // the pre-layout shows the old data
    } else if (!owner.IsBound() || owner.IsUpdate() || owner.IsInvalid()) {
        bound = TryBindComponentOwnerByDeadline(owner, GetPositionAfterUpdates(position), position,
                                                deadlineNs);
    }
    // An item that the list still had, and that shows other data now, has to be drawn again.
    SetListLayoutConfig(owner, /*pendingInvalidate=*/fromList && bound);
}

void UICachePolicy::RecordFrameOfHiddenChild(UIComponentOwner& owner) {
    if (!list_.GetState()->IsOperaSimpleAnimations() || list_.GetItemAnimation() == nullptr) {
        return;
    }
    const int flags = UIItemAnimation::BuildProviderChangeFlagsForAnimations(owner) |
                      UIComponentOwner::APPEARED_IN_PRE_LAYOUT;
    const UIItemAnimation::Info info = UIItemAnimation::StorePreLayoutInformation(
        *list_.GetState(), owner, flags, owner.GetUnmodifiedExtraData());
    // If the list is overscrolled, the layout has moved all items to their rest position. The
    // animation has to begin where the item was seen before: pulled away from there.
    info->MoveBy(-list_.GetOverscroll());
    list_.GetPass().RecordAnimationInfoIfBouncedHiddenView(&owner, info);
}

void UICachePolicy::BindViewToPosition(UIComponent& child, int position) {
    UIComponentOwner* const owner = callback_.GetChildComponentOwner(&child);
    const int dataPosition = GetPositionAfterUpdates(position);
    if (owner == nullptr || !IsInProviderRange(dataPosition)) {
        return;
    }
    TryBindComponentOwnerByDeadline(*owner, dataPosition, position, NO_DEADLINE);
    if (owner->GetItemView() != nullptr) {
        SetListLayoutConfig(*owner,
                            /*pendingInvalidate=*/owner->GetItemView()->GetParent() == nullptr);
    }
}

bool UICachePolicy::TryBindComponentOwnerByDeadline(UIComponentOwner& owner, int dataPosition,
                                                    int position, int64_t deadlineNs) {
    owner.ClearBindingProvider();
    owner.SetListComponent(list_);
    const int viewType = owner.GetItemViewType();
    const int64_t start = UIListComponent::GetNanoTime();
    UIProvider* const provider = GetProvider();
    if (!pool_ || provider == nullptr ||
        (deadlineNs != NO_DEADLINE &&
         !pool_->WillBindComponentOwnerIntime(viewType, start, deadlineNs))) {
        return false;
    }

    const bool isOtherItem = IsShiftedByLateChange(list_, dataPosition);
    const unsigned changesBefore = changesOfAllData_;
    provider->BindComponentOwner(owner, dataPosition);
    // The provider may have another item at the position, or may have changed all its data during
    // the binding.
    if (isOtherItem || changesBefore != changesOfAllData_) {
        owner.RequestFullBind();
    }
    pool_->CalcWeightAverageAboutBindTime(viewType, UIListComponent::GetNanoTime() - start);
    BoundAccessibilityDelegateOnBind(owner);
    if (UIItemTouchExpand* expand = list_.GetItemTouchExpand()) {
        expand->OnItemBound(owner);
    }
    if (IsPreLayout()) {
        owner.SetPreLayoutPosition(position);
    }
    return true;
}

void UICachePolicy::BoundAccessibilityDelegateOnBind(UIComponentOwner& owner) {
    UIComponent* const item = owner.GetItemView();
    if (item == nullptr || !list_.IsBarrierFreeEnabled()) {
        return;
    }
    if (item->GetAccessibility() == UIComponent::ACCESSIBILITY_DEFAULT) {
        item->SetAccessibility(UIComponent::ACCESSIBILITY_ENABLE);
    }
    if (item->GetBarrierfreeDelegate() == nullptr) {
        item->SetBarrierfreeDelegate(list_.GetBarrierfreeDelegate());
    }
}

void UICachePolicy::SetListLayoutConfig(UIComponentOwner& owner, bool pendingInvalidate) {
    UIComponent* const item = owner.GetItemView();
    if (item == nullptr) {
        return;
    }
    list_.VerifyLayoutConfig(*item);
    if (auto* config = UIListLayoutConfig::Of(item)) {
        config->SetComponentOwner(&owner);
        config->SetPendingInvalidate(pendingInvalidate);
    }
}

}  // namespace KIVO::QOR
