#include "qor/list/animation/ui_process_callback.h"

#include <utility>

#include "base/logger.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

void UIProcessCallbackImplement::ProcessDisappeared(UIComponentOwner* owner, Info preInfo,
                                                    Info postInfo) {
    if (owner != nullptr) {
        // The end of the pass recycles the drip list, but the animation still needs this owner.
        list_.GetCachePolicy()->UndripView(*owner);
        list_.AnimateDisappearance(owner, std::move(preInfo), std::move(postInfo));
    }
}

void UIProcessCallbackImplement::ProcessAppeared(UIComponentOwner* owner, Info preInfo,
                                                 Info postInfo) {
    LogInfo("UIListComponent:UIProcessCallbackImplement:%s", __func__);
    list_.AnimateAppearance(owner, std::move(preInfo), std::move(postInfo));
}

void UIProcessCallbackImplement::ProcessPersistent(UIComponentOwner* owner, Info preInfo,
                                                   Info postInfo) {
    // Without an animation, nothing would undo SetIsRecyclable(false) below.
    UIItemAnimation* animation = list_.GetItemAnimation();
    if (animation == nullptr || owner == nullptr) {
        return;
    }
    // While a finger drags or swipes an item, and while the item slides back, UIItemTouchExpand
    // moves it. The item animation must not interfere then, unless the pass has moved the item too.
    const UIItemTouchExpand* expand = list_.GetItemTouchExpand();
    if (expand != nullptr && expand->IsHandlingItem(*owner) && preInfo->left == postInfo->left &&
        preInfo->top == postInfo->top) {
        return;
    }
    owner->SetIsRecyclable(false);
    // After a change of all the data, each item may have changed, even if it has not moved.
    const bool queued = list_.IsProviderChangedEntirely()
                            ? animation->AnimateChange(*owner, *owner, preInfo, postInfo)
                            : animation->AnimatePersistence(*owner, preInfo, postInfo);
    if (queued) {
        list_.PostAnimationRunner();
    }
}

void UIProcessCallbackImplement::UnUsed(UIComponentOwner* owner) {
    UIListLayoutManager* manager = list_.GetListLayoutManager();
    if (manager != nullptr && owner != nullptr && owner->GetItemView() != nullptr) {
        manager->RemoveAndCacheView(owner->GetItemView(), list_.GetCachePolicy());
    }
}

}  // namespace KIVO::QOR
