#include "qor/list/touch/ui_recover_animation.h"

#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

UIRecoverAnimation::UIRecoverAnimation(UIComponentOwner& item, int animationType, int touchState,
                                       float startX, float startY, float targetX, float targetY)
    : start_(startX, startY),
      target_(targetX, targetY),
      owner_(&item),
      touchState_(touchState),
      animationType_(animationType) {
    animator_.SetUpdateCallback([this](float fraction) { SetFraction(fraction); });
    animator_.SetEndCallback([this] { OnAnimationEnd(); });
    animator_.SetCancelCallback([this] { OnAnimationCancel(); });
}

UIRecoverAnimation::~UIRecoverAnimation() {
    Unlock();
}

void UIRecoverAnimation::Start() {
    if (owner_ && !std::exchange(locked_, true)) {
        owner_->SetIsRecyclable(false);  // until Unlock
    }
    animator_.Start();
}

void UIRecoverAnimation::Unlock() {
    if (std::exchange(locked_, false) && owner_) {
        owner_->SetIsRecyclable(true);
    }
}

void UIRecoverAnimation::Update() {
    const UIComponent* view = owner_ ? owner_->GetItemView() : nullptr;
    const Vector2<float> translation =
        view != nullptr ? Vector2<float>(view->GetTranslationX(), view->GetTranslationY())
                        : offset_;
    for (const auto axis : {&Vector2<float>::x, &Vector2<float>::y}) {
        const float start = start_.*axis;
        const float target = target_.*axis;
        // On an axis on which the animation does not move the item, the item keeps its translation.
        offset_.*axis = start != target ? start + (target - start) * fraction_ : translation.*axis;
    }
}

void UIRecoverAnimation::OnAnimationCancel() {
    fraction_ = 1;
    Unlock();
}

void UIRecoverAnimation::OnAnimationEnd() {
    LogInfo("UIRecoverAnimation::OnAnimationEnd Start");
    Unlock();
    end_ = true;
    if (!overridden_ && owner_) {
        const std::shared_ptr<UIRecoverAnimation> animation = shared_from_this();
        ReleaseOnUiThread(animation);  // keeps it alive: the callback may drop its last reference
        CallIfSet(endCallback_, animation, *owner_, pendingClear_);
        LogInfo("UIRecoverAnimation::OnAnimationEnd End");
    }
}

}  // namespace KIVO::QOR
