#include "qor/list/animation/ui_item_animation.h"

#include "base/call_if_set.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {
namespace {

UIItemAnimation::Info CopyRectangle(UIComponentOwner& owner) {
    UIItemAnimation::Info info = UIItemAnimation::ObtainOwnerInfo();
    info->SetByComponentOwner(owner);
    return info;
}

}  // namespace

bool UIItemAnimation::CanReuseUpdatedComponentOwner(UIComponentOwner& owner,
                                                    const std::vector<int64_t>& /*payloads*/) {
    return CanReuseUpdatedComponentOwnerImpl(owner);
}

UIItemAnimation::Info UIItemAnimation::StorePreLayoutInformation(
    UIState& /*state*/, UIComponentOwner& owner, int /*flags*/,
    const std::vector<int64_t>& /*payloads*/) {
    return CopyRectangle(owner);
}

UIItemAnimation::Info UIItemAnimation::StorePostLayoutInformation(UIState& /*state*/,
                                                                  UIComponentOwner& owner) {
    return CopyRectangle(owner);
}

int UIItemAnimation::BuildProviderChangeFlagsForAnimations(UIComponentOwner& owner) {
    if (owner.IsInvalid()) {
        return UIComponentOwner::INVALID;
    }
    int flags = 0;
    if (owner.IsRemoved()) {
        flags |= UIComponentOwner::REMOVED;
    }
    if (owner.IsUpdate()) {
        flags |= UIComponentOwner::UPDATE;
    }
    const int oldPosition = owner.GetOldPosition();
    const int position = owner.GetAbsoluteProviderPosition();
    if (oldPosition != UIComponentOwner::NO_POSITION && position != UIComponentOwner::NO_POSITION &&
        oldPosition != position) {
        flags |= UIComponentOwner::MOVED;
    }
    return flags;
}

void UIItemAnimation::ForwardAnimationFinished(UIComponentOwner& owner) {
    OnAnimationFinished(owner);
    if (listener_) {
        CallIfSet(listener_->onAnimationFinished, &owner);
    }
}

void UIItemAnimation::ForwardAnimationsFinished() {
    if (finishedListener_ != nullptr) {
        CallIfSet(finishedListener_->onAnimationsFinished);
    }
}

}  // namespace KIVO::QOR
