// The item animation of a list, and what the list keeps for it while it runs.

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

void TellOfList(UIItemAnimation& animation, UIListComponent* list) {
    if (auto* standard = QorDynamicCast<UIDefaultItemAnimation>(&animation)) {
        standard->SetListComponent(list);
    }
}

}  // namespace

void UIListComponent::SetItemAnimation(UIItemAnimation* animation) {
    LogInfo("UIListComponent:%s IN:%p", __func__, static_cast<void*>(animation));
    // It serves one list: the other would take it from this one again when it ends.
    if (animation != nullptr && parts_.animation != animation &&
        animation->GetListener() != nullptr) {
        CallIfSet(animation->GetListener()->onAnimationTaken);
    }
    if (parts_.animation) {
        parts_.animation->EndAnimations();
    }
    // Not always the same one: the ends are told to the application.
    if (UIItemAnimation* last = std::exchange(parts_.animation, animation).Get()) {
        last->SetListener(nullptr);
        TellOfList(*last, nullptr);
    }
    if (animation != nullptr) {
        animation->SetListener(itemAnimationListener_.get());
        TellOfList(*animation, this);
    }
}

bool UIListComponent::IsListAnimating() const {
    return parts_.animation && parts_.animation->IsRunning();
}

void UIListComponent::PostAnimationRunner() {
    if (!std::exchange(isPostedAnimatorRunner_, true) && IsAttachedToWindow()) {
        itemAnimationRunner_->Post(false);
    }
}

// Asking for animations. --------------------------------------------------------------------------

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
        return;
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
    if ((replaced || oldDisappearing) && parts_.animation) {
        AddAnimatingView(oldOwner);
    }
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
    if (UIComponentOwner* known = GetChildComponentOwner(view)) {
        parts_.cachePolicy->UndripView(*known);
    }
    if (view->GetParent() != this) {  // the layout has left it where it was without the over-scroll
        view->SetPosition({SaturatingSubtract(view->GetLeft(), GetOverscroll().x),
                           SaturatingSubtract(view->GetTop(), GetOverscroll().y)});
    }
    if (owner->IsTmpUnbound()) {
        parts_.children->BoundViewToParent(*view, -1, *view->GetLayoutConfig(), true);
    } else if (view->GetParent() == this) {
        parts_.children->Hide(*view);
    } else {
        parts_.children->AddComponent(*view, true);
    }
}

bool UIListComponent::RemoveAnimatingView(UIComponent* view) {
    LogInfo("UIListComponent:%s view=%p", __func__, static_cast<void*>(view));
    if (view == nullptr) {
        return false;
    }
    UIComponentOwner* owner = GetChildComponentOwnerIn(view);
    if (parts_.children->IsHidden(*view) && parts_.cachePolicy->KeepEditedItem(*view)) {
        parts_.cachePolicy->UpdateEditedItem();
        return true;
    }
    InterceptScope scope(*this);
    if (!parts_.children->RemoveViewIfHidden(*view)) {
        scope.PerformLayoutAtEnd();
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
