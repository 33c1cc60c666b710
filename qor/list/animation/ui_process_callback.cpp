#include "qor/list/animation/ui_process_callback.h"

#include <utility>

#include "base/logger.h"
#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIProcessCallbackImplement::UIProcessCallbackImplement(UIListComponent* list) : list_(list) {}

void UIProcessCallbackImplement::ProcessDisappeared(UIComponentOwner* owner, Info preInfo,
                                                    Info postInfo) {
    if (list_ && owner != nullptr) {
        list_->GetCachePolicy()->UndripView(*owner);
        list_->AnimateDisappearance(owner, std::move(preInfo), std::move(postInfo));
    }
}

void UIProcessCallbackImplement::ProcessAppeared(UIComponentOwner* owner, Info preInfo,
                                                 Info postInfo) {
    if (list_) {
        LogInfo("UIListComponent:UIProcessCallbackImplement:%s", __func__);
        list_->AnimateAppearance(owner, std::move(preInfo), std::move(postInfo));
    }
}

void UIProcessCallbackImplement::ProcessPersistent(UIComponentOwner* owner, Info preInfo,
                                                   Info postInfo) {
    // Without an animation nobody would give the lock back.
    UIItemAnimation* animation = list_ ? list_->GetItemAnimation() : nullptr;
    if (animation == nullptr || owner == nullptr) {
        return;
    }
    const SharedDataPointer<UIListComponent> list = list_;
    owner->SetIsRecyclable(false);
    const bool queued = list->IsProviderChangedEntirely()
                            ? animation->AnimateChange(*owner, *owner, preInfo, postInfo)
                            : animation->AnimatePersistence(*owner, preInfo, postInfo);
    if (queued && list) {
        list->PostAnimationRunner();
    }
}

void UIProcessCallbackImplement::UnUsed(UIComponentOwner* owner) {
    UIListLayoutManager* manager = list_ ? list_->GetListLayoutManager() : nullptr;
    if (manager != nullptr && owner != nullptr && owner->GetItemView() != nullptr) {
        manager->RemoveAndCacheView(owner->GetItemView(), std::shared_ptr(list_->GetCachePolicy()));
    }
}

}  // namespace KIVO::QOR
