// The item animation of a list, and the hidden children that stay until their animations end.

#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_tasks.h"

namespace KIVO::QOR {

namespace {

/// Only a UIDefaultItemAnimation needs to know its list.
void SetListIfDefault(UIItemAnimation& animation, UIListComponent* list) {
    if (auto* standard = QorDynamicCast<UIDefaultItemAnimation>(&animation)) {
        standard->SetListComponent(list);
    }
}

}  // namespace

void UIListComponent::SetItemAnimation(UIItemAnimation* animation) {
    LogInfo("UIListComponent:%s IN:%p", __func__, static_cast<void*>(animation));
    // If another list has this animation, that list gives it up now. Otherwise it would remove the
    // listener of this list later, in its destructor.
    if (animation != nullptr && parts_.animation != animation &&
        animation->GetListener() != nullptr) {
        CallIfSet(animation->GetListener()->onAnimationTaken);
    }
    if (parts_.animation) {
        parts_.animation->EndAnimations();
    }
    // EndAnimations may have called the application, which may have set another animation.
    if (UIItemAnimation* last = std::exchange(parts_.animation, animation).Get()) {
        last->SetListener(nullptr);
        SetListIfDefault(*last, /*list=*/nullptr);
    }
    if (animation != nullptr) {
        animation->SetListener(itemAnimationListener_.get());
        SetListIfDefault(*animation, this);
    }
}

bool UIListComponent::IsListAnimating() const {
    return parts_.animation && parts_.animation->IsRunning();
}

void UIListComponent::PostAnimationRunner() {
    if (!std::exchange(isPostedAnimatorRunner_, true) && IsAttachedToWindow()) {
        itemAnimationRunner_->Post(/*force=*/false);
    }
}

// Starting animations. ----------------------------------------------------------------------------

void UIListComponent::AnimateAppearance(UIComponentOwner* owner, OwnerInfo preInfo,
                                        OwnerInfo postInfo) {
    if (!parts_.animation || owner == nullptr) {
        return;
    }
    owner->SetIsRecyclable(false);
    if (parts_.animation->AnimateAppearance(*owner, std::move(preInfo), std::move(postInfo))) {
        PostAnimationRunner();
    }
}

void UIListComponent::AnimateDisappearance(UIComponentOwner* owner, OwnerInfo preInfo,
                                           OwnerInfo postInfo) {
    if (!parts_.animation || owner == nullptr) {
        return;
    }
    AddAnimatingView(owner);
    if (!parts_.animation) {
        return;  // AddAnimatingView may call the application, which may remove the item animation
    }
    owner->SetIsRecyclable(false);
    if (parts_.animation->AnimateDisappearance(*owner, std::move(preInfo), std::move(postInfo))) {
        PostAnimationRunner();
    }
}

void UIListComponent::AnimateChange(UIComponentOwner* oldOwner, UIComponentOwner* newOwner,
                                    OwnerInfo preInfo, OwnerInfo postInfo, bool oldDisappearing,
                                    bool newDisappearing) {
    if (!parts_.animation || oldOwner == nullptr || newOwner == nullptr) {
        return;
    }
    // 1. Keep the owners from being recycled, and link them if there are two.
    const bool replaced = oldOwner != newOwner;
    oldOwner->SetIsRecyclable(false);
    if (replaced) {
        newOwner->SetIsRecyclable(false);
        oldOwner->SetShadowedOwner(*newOwner);
        newOwner->SetShadowingOwner(*oldOwner);
    }
    // 2. The component of an owner that the layout no longer shows becomes a hidden child.
    // AddAnimatingView may call the application, which may remove the item animation.
    if (replaced && newDisappearing) {
        AddAnimatingView(newOwner);
    }
    if ((replaced || oldDisappearing) && parts_.animation) {
        AddAnimatingView(oldOwner);
    }
    // 3. Queue the animation.
    if (parts_.animation && parts_.animation->AnimateChange(
                                *oldOwner, *newOwner, std::move(preInfo), std::move(postInfo))) {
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
    if (UIComponentOwner* ownerInList = GetChildComponentOwner(view)) {
        parts_.cachePolicy->UndripView(*ownerInList);
    }
    // While the list is pulled beyond its end, its children are displaced by the overscroll. A
    // component that is not a child now still has its position without the overscroll.
    if (view->GetParent() != this) {
        view->SetPosition({SaturatingSubtract(view->GetLeft(), GetOverscroll().x),
                           SaturatingSubtract(view->GetTop(), GetOverscroll().y)});
    }
    if (owner->IsTmpUnbound()) {
        parts_.children->BoundViewToParent(*view, /*index=*/-1, *view->GetLayoutConfig(),
                                           /*hidden=*/true);
    } else if (view->GetParent() == this) {
        parts_.children->Hide(*view);
    } else {
        parts_.children->AddComponent(*view, /*hidden=*/true);
    }
}

bool UIListComponent::RemoveAnimatingView(UIComponent* view) {
    LogInfo("UIListComponent:%s view=%p", __func__, static_cast<void*>(view));
    if (view == nullptr) {
        return false;
    }
    UIComponentOwner* owner = GetChildComponentOwnerIn(view);
    // An item in which the user types stays a hidden child.
    if (parts_.children->IsHidden(*view) && parts_.cachePolicy->HideItemIfEdited(*view)) {
        parts_.cachePolicy->UpdateEditedItem();
        return true;
    }
    InterceptScope scope(*this);  // drops the layout request, which a hidden child does not need
    if (!parts_.children->RemoveViewIfHidden(*view)) {
        scope.PerformLayoutAtEnd();  // something else may have requested it
        return false;
    }
    if (owner == nullptr) {
        return false;
    }
    parts_.cachePolicy->UndripView(*owner);
    parts_.cachePolicy->RecycleComponentOwnerInInternal(*owner);
    return true;
}

void UIListComponent::OnAnimationFinished(UIComponentOwner* owner) {
    LogInfo("UIListComponent:%s componentOwner=%p", __func__, static_cast<void*>(owner));
    if (owner == nullptr) {
        return;
    }
    owner->SetIsRecyclable(true);
    if (itemTouchExpand_ && owner->IsRemoved()) {
        itemTouchExpand_->OnRemovedItemFaded(*owner);
    }
    // Remove the link between the two owners of a changed item. The new owner may already be the
    // old one of the next change, and keeps that link.
    if (owner->GetShadowingOwner() == nullptr) {
        owner->ClearShadowedOwner();
    }
    owner->ClearShadowingOwner();
    if (!owner->IsRecyclable()) {
        return;  // another animation still locks the owner
    }
    // Remove the component if it is a hidden child, or if the running pass has taken it off the
    // list.
    const bool wasHidden = RemoveAnimatingView(owner->GetItemView());
    if (!wasHidden && owner->IsTmpUnbound()) {
        RemoveUnboundedComponent(owner->GetItemView(), /*animate=*/false);
    }
}

}  // namespace KIVO::QOR
