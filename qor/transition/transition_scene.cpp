#include "qor/transition/transition_scene.h"

#include "base/logger.h"

namespace KIVO::QOR {

void TransitionScene::Enter(UIComponentContainer* container) {
    if (container == nullptr || !root_) {
        LogError("root is empty when entering into new scene");
        return;
    }
    const TransitionScene scene = *this;  // a listener may destroy this one
    if (UIComponent* shown = root_->GetChildAt(0)) {
        MoveComponent(*shown, container);
    }
    if (!scene.layout_) {
        LogError("layout is empty when entering into new scene");
    } else if (scene.root_) {
        scene.root_->AddComponent(scene.layout_.Get());
    }
}

}  // namespace KIVO::QOR
