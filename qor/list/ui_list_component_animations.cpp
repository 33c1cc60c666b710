// How a layout pass becomes item animations, and what the list keeps for them while they run.

#include <utility>

#include "base/fire.h"
#include "base/logger.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_tasks.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

UIListComponent::OwnerInfo StoreInfoBefore(UIState& state, UIComponentOwner& owner, int moreFlags) {
    const int flags = UIItemAnimation::BuildProviderChangeFlagsForAnimations(owner) | moreFlags;
    return UIItemAnimation::StorePreLayoutInformation(state, owner, flags,
                                                      owner.GetUnmodifiedExtraData());
}

void TellOfList(UIItemAnimation& animation, UIListComponent* list) {
    if (auto* standard = QorDynamicCast<UIDefaultItemAnimation>(&animation)) {
        standard->SetListComponent(list);
    }
}

}  // namespace

void UIListComponent::SetItemAnimation(UIItemAnimation* animation) {
    LogInfo("UIListComponent:%s IN:%p", __func__, static_cast<void*>(animation));
    // It serves one list: the other would take it from this one again when it ends.
    if (animation != nullptr && itemAnimation_ != animation &&
        animation->GetListener() != nullptr) {
        Fire(animation->GetListener()->onAnimationTaken);
    }
    if (itemAnimation_) {
        itemAnimation_->EndAnimations();
    }
    // Not always the same one: the ends are told to the application.
    if (UIItemAnimation* last = std::exchange(itemAnimation_, animation).Get()) {
        last->SetListener(nullptr);
        TellOfList(*last, nullptr);
    }
    if (animation != nullptr) {
        animation->SetListener(itemAnimationListener_.get());
        TellOfList(*animation, this);
    }
}

bool UIListComponent::IsListAnimating() const {
    return itemAnimation_ && itemAnimation_->IsRunning();
}

void UIListComponent::PostAnimationRunner() {
    if (!std::exchange(isPostedAnimatorRunner_, true) && HasFrame()) {
        itemAnimationRunner_->Post(false);
    }
}

// Where the items are before and after a pass. ----------------------------------------------------

void UIListComponent::RecordItemsBeforeLayout() {
    for (int i = 0; i < childManager_->GetShownChildCount(); ++i) {
        UIComponentOwner* owner = GetShownOwner(i);
        if (owner == nullptr || owner->ShouldIgnore() || (owner->IsInvalid() && !HasStableIds())) {
            continue;
        }
        viewInfoManager_->AddToPreLayout(owner, StoreInfoBefore(*uiState_, *owner, 0));
        if (!owner->IsInvalid()) {
            RecordIfChanged(*owner);
        }
    }
}

void UIListComponent::RecordItemsOfPreLayout() {
    for (int i = 0; itemAnimation_ && i < childManager_->GetShownChildCount(); ++i) {
        UIComponentOwner* owner = GetShownOwner(i);
        if (owner == nullptr || owner->ShouldIgnore() || viewInfoManager_->IsInPreLayout(owner)) {
            continue;
        }
        if (owner->HasAnyOfTheFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN)) {
            RecordAnimationInfoIfBouncedHiddenView(owner, StoreInfoBefore(*uiState_, *owner, 0));
        } else {
            viewInfoManager_->AddToAppearedInPreLayoutOwners(
                owner,
                StoreInfoBefore(*uiState_, *owner, UIComponentOwner::APPEARED_IN_PRE_LAYOUT));
        }
    }
}

void UIListComponent::RecordAnimationInfoIfBouncedHiddenView(UIComponentOwner* owner,
                                                             OwnerInfo info) {
    if (owner == nullptr) {
        return;
    }
    owner->RemoveFlags(UIComponentOwner::BOUNCED_FROM_HIDDEN);
    RecordIfChanged(*owner);
    viewInfoManager_->AddToPreLayout(owner, std::move(info));
}

void UIListComponent::RecordIfChanged(UIComponentOwner& owner) {
    if (uiState_->IsTrackOldChangeOwner() && owner.IsUpdate() && !owner.IsRemoved() &&
        !owner.ShouldIgnore()) {
        viewInfoManager_->AddToOldChangeComponentOwner(GetChangedOwnerKey(owner), &owner);
    }
}

int64_t UIListComponent::GetChangedOwnerKey(const UIComponentOwner& owner) const {
    return HasStableIds() ? owner.GetItemId() : owner.GetPosition();
}

void UIListComponent::RecordItemsAfterLayout() {
    // Backwards: the animation of a change may hide the child.
    for (int i = childManager_->GetShownChildCount() - 1; itemAnimation_ && i >= 0; --i) {
        UIComponentOwner* owner = GetShownOwner(i);
        if (owner == nullptr) {
            break;
        }
        if (!owner->ShouldIgnore()) {
            RecordOrAnimateChange(*owner);
        }
    }
    viewInfoManager_->ProcessCallback(processCallback_);
}

void UIListComponent::RecordOrAnimateChange(UIComponentOwner& owner) {
    UIViewInfoManager& records = *viewInfoManager_;
    const int64_t key = GetChangedOwnerKey(owner);
    records.AddToPostLayout(&owner, UIItemAnimation::StorePostLayoutInformation(*uiState_, owner));
    UIComponentOwner* old = records.GetFromOldChangeOwners(key);
    if (old == nullptr || old->ShouldIgnore()) {
        return;
    }
    if (changes_.itemsAddedOrRemoved ||
        updateManager_->HasAnyUpdatesForTypes(~uint32_t{UIUpdateAc::UPDATE})) {
        return;  // items have shifted since the keys were noted: one disappears, the other appears
    }
    const bool oldDisappearing = records.IsDisappearing(old);
    const bool newDisappearing = records.IsDisappearing(&owner);
    if (old == &owner && oldDisappearing) {
        return;  // its disappearance is animated, not its change
    }
    const UIComponent* oldView = old->GetItemView();
    if (old != &owner && !oldDisappearing && oldView != nullptr &&
        childManager_->IndexOfChild(*oldView) >= 0) {
        return;  // nothing replaces an owner that the layout has shown again
    }
    OwnerInfo preInfo = records.PopFromPreLayout(old);
    OwnerInfo postInfo = records.PopFromPostLayout(&owner);
    records.PopFromPreLayout(&owner);  // it may have been seen before too, and is not to disappear
    if (preInfo == nullptr) {
        OwnerMissingPreInfoForChangeError(key, owner);
        return;
    }
    AnimateChange(old, &owner, std::move(preInfo), std::move(postInfo), oldDisappearing,
                  newDisappearing);
}

void UIListComponent::OwnerMissingPreInfoForChangeError(int64_t key,
                                                        const UIComponentOwner& owner) const {
    for (int i = 0; i < childManager_->GetShownChildCount(); ++i) {
        const UIComponentOwner* other = GetShownOwner(i);
        if (other == nullptr || other == &owner || GetChangedOwnerKey(*other) != key) {
            continue;
        }
        if (HasStableIds()) {
            LogError(
                "UIListComponent:%s Two different ComponentOwners have the same stableID. Stable "
                "IDs in your provider MUST BE unique and SHOULD NOT change.",
                __func__);
        } else {
            LogError(
                "UIListComponent:%s Two different ViewOweners have the same change ID. This might "
                "happen due to inconsistent Provider update events or if the LayoutManager lays "
                "out the same View multiple times.",
                __func__);
        }
    }
    LogError("UIListComponent:%s Problem while matching changed view holders with the new ones.",
             __func__);
}

// Asking for animations. --------------------------------------------------------------------------

void UIListComponent::AnimateAppearance(UIComponentOwner* owner, OwnerInfo preInfo,
                                        OwnerInfo postInfo) {
    if (!itemAnimation_ || owner == nullptr) {
        return;
    }
    owner->SetIsRecyclable(false);
    if (itemAnimation_->AnimateAppearance(*owner, std::move(preInfo), std::move(postInfo))) {
        PostAnimationRunner();
    }
}

void UIListComponent::AnimateDisappearance(UIComponentOwner* owner, OwnerInfo preInfo,
                                           OwnerInfo postInfo) {
    if (!itemAnimation_ || owner == nullptr) {
        return;
    }
    AddAnimatingView(owner);
    if (!itemAnimation_) {
        return;
    }
    owner->SetIsRecyclable(false);
    if (itemAnimation_->AnimateDisappearance(*owner, std::move(preInfo), std::move(postInfo))) {
        PostAnimationRunner();
    }
}

void UIListComponent::AnimateChange(UIComponentOwner* oldOwner, UIComponentOwner* newOwner,
                                    OwnerInfo preInfo, OwnerInfo postInfo, bool oldDisappearing,
                                    bool newDisappearing) {
    if (!itemAnimation_ || oldOwner == nullptr || newOwner == nullptr) {
        return;
    }
    const bool replaced = oldOwner != newOwner;
    oldOwner->SetIsRecyclable(false);
    if (replaced) {
        newOwner->SetIsRecyclable(false);
        oldOwner->SetShadowedOwner(*newOwner);
        newOwner->SetShadowingOwner(*oldOwner);
    }
    if (replaced && newDisappearing) {
        AddAnimatingView(newOwner);
    }
    if ((replaced || oldDisappearing) && itemAnimation_) {
        AddAnimatingView(oldOwner);
    }
    if (itemAnimation_ && itemAnimation_->AnimateChange(*oldOwner, *newOwner, std::move(preInfo),
                                                        std::move(postInfo))) {
        PostAnimationRunner();
    }
}

// The hidden children. ----------------------------------------------------------------------------

void UIListComponent::AddAnimatingView(UIComponentOwner* owner) {
    LogInfo("UIListComponent:%s componentOwner=%p", __func__, static_cast<void*>(owner));
    UIComponent* view = owner != nullptr ? owner->GetItemView() : nullptr;
    if (view == nullptr) {
        return;
    }
    if (UIComponentOwner* known = GetChildComponentOwner(view)) {
        cachePolicy_->UndripView(*known);
    }
    if (owner->IsTmpUnbound()) {
        childManager_->BoundViewToParent(*view, -1, *view->GetLayoutConfig(), true);
    } else if (view->GetParent() == this) {
        childManager_->Hide(*view);
    } else {
        childManager_->AddComponent(*view, true);
    }
}

bool UIListComponent::RemoveAnimatingView(UIComponent* view) {
    LogInfo("UIListComponent:%s view=%p", __func__, static_cast<void*>(view));
    if (view == nullptr) {
        return false;
    }
    UIComponentOwner* owner = GetChildComponentOwnerIn(view);
    InterceptScope scope(*this);
    if (!childManager_->RemoveViewIfHidden(*view)) {
        scope.PerformLayoutAtEnd();
        return false;
    }
    if (owner == nullptr) {
        return false;
    }
    cachePolicy_->UndripView(*owner);
    cachePolicy_->RecycleComponentOwnerInInternal(*owner);
    return true;
}

void UIListComponent::OnAnimationFinished(UIComponentOwner* owner) {
    LogInfo("UIListComponent:%s componentOwner=%p", __func__, static_cast<void*>(owner));
    if (owner == nullptr) {
        return;
    }
    owner->SetIsRecyclable(true);
    if (owner->GetShadowingOwner() == nullptr) {
        owner->ClearShadowedOwner();
    }
    owner->ClearShadowingOwner();
    if (!owner->IsKeptAsChild() && !RemoveAnimatingView(owner->GetItemView()) &&
        owner->IsTmpUnbound()) {
        RemoveUnboundedComponent(owner->GetItemView(), false);
    }
}

}  // namespace KIVO::QOR
