/*
 * Exchanges the trees at once, without an animation: the root's first child moves into the given
 * container, and then the layout is added to the root.
 */
#include "qor/transition/transition_scene.h"

#include "base/logger.h"

namespace KIVO::QOR {

void TransitionScene::Enter(UIComponentContainer* container) {
    if (container == nullptr || !root_) {
        LogError("root is empty when entering into new scene");
        return;
    }
    if (UIComponent* shown = root_->GetChildAt(0)) {
        MoveComponent(*shown, container);
    }
    if (layout_) {
        root_->AddComponent(layout_.Get());
    } else {
        LogError("layout is empty when entering into new scene");
    }
}

}  // namespace KIVO::QOR
