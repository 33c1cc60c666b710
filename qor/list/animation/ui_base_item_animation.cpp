#include "qor/list/animation/ui_base_item_animation.h"

#include "qor/component/ui_component.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {
namespace {

Vector2<int> GetTopLeft(const ItemOwnerInfo& info) {
    return {info.left, info.top};
}

}  // namespace

bool UIBaseItemAnimation::AnimateDisappearance(UIComponentOwner& owner, Info preInfo,
                                               Info postInfo) {
    UIComponent* component = owner.GetItemView();
    if (component == nullptr) {
        return false;
    }
    // An item that leaves the view has a `postInfo` if the layout manager has placed it outside.
    const Vector2<int> from = GetTopLeft(*preInfo);
    const Vector2<int> to = postInfo != nullptr
                                ? GetTopLeft(*postInfo)
                                : Vector2(component->GetLeft(), component->GetTop());
    if (owner.IsRemoved() || from == to) {
        return AnimateRemove(owner);
    }
    // The item still exists, and has only been pushed out of view.
    component->Layout({to.x, to.y, component->GetWidth(), component->GetHeight()});
    return AnimateMove(owner, from.x, from.y, to.x, to.y);
}

bool UIBaseItemAnimation::AnimateAppearance(UIComponentOwner& owner, Info preInfo, Info postInfo) {
    if (preInfo == nullptr || GetTopLeft(*preInfo) == GetTopLeft(*postInfo)) {
        return AnimateAdd(owner);
    }
    return AnimateMove(owner, preInfo->left, preInfo->top, postInfo->left, postInfo->top);
}

bool UIBaseItemAnimation::AnimatePersistence(UIComponentOwner& owner, Info preInfo, Info postInfo) {
    if (GetTopLeft(*preInfo) == GetTopLeft(*postInfo)) {
        ForwardMoveFinished(owner);  // the list does not recycle the owner before this call
        return false;
    }
    return AnimateMove(owner, preInfo->left, preInfo->top, postInfo->left, postInfo->top);
}

bool UIBaseItemAnimation::AnimateChange(UIComponentOwner& oldOwner, UIComponentOwner& newOwner,
                                        Info preInfo, Info postInfo) {
    // If the layout manager ignores the new owner, the change stays at the old position.
    const Vector2<int> to = GetTopLeft(newOwner.ShouldIgnore() ? *preInfo : *postInfo);
    return AnimateChange(oldOwner, newOwner, preInfo->left, preInfo->top, to.x, to.y);
}

bool UIBaseItemAnimation::CanReuseUpdatedComponentOwnerImpl(UIComponentOwner& owner) {
    // Only a change animation needs a second owner, which shows the new data beside the old. The
    // old data of an invalid owner may be wrong, so it gets no second one.
    return !supportsChangeAnimations_ || owner.IsInvalid();
}

// The start and the end of animations. ------------------------------------------------------------

void UIBaseItemAnimation::ForwardRemoveFinished(UIComponentOwner& owner) {
    OnRemoveFinished(owner);
    ForwardAnimationFinished(owner);
}

void UIBaseItemAnimation::ForwardMoveFinished(UIComponentOwner& owner) {
    OnMoveFinished(owner);
    ForwardAnimationFinished(owner);
}

void UIBaseItemAnimation::ForwardAddFinished(UIComponentOwner& owner) {
    OnAddFinished(owner);
    ForwardAnimationFinished(owner);
}

void UIBaseItemAnimation::ForwardChangeFinished(UIComponentOwner& owner, bool oldItem) {
    OnChangeFinished(owner, oldItem);
    ForwardAnimationFinished(owner);
}

void UIBaseItemAnimation::ForwardRemoveStarting(UIComponentOwner& owner) {
    OnRemoveStarting(owner);
    ForwardAnimationStarted(owner);
}

void UIBaseItemAnimation::ForwardMoveStarting(UIComponentOwner& owner) {
    OnMoveStarting(owner);
    ForwardAnimationStarted(owner);
}

void UIBaseItemAnimation::ForwardAddStarting(UIComponentOwner& owner) {
    OnAddStarting(owner);
    ForwardAnimationStarted(owner);
}

void UIBaseItemAnimation::ForwardChangeStarting(UIComponentOwner& owner, bool oldItem) {
    OnChangeStarting(owner, oldItem);
    ForwardAnimationStarted(owner);
}

}  // namespace KIVO::QOR
