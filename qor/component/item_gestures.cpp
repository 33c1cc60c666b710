#include "qor/component/item_gestures.h"

#include <algorithm>

#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {

bool IsTouched(UIComponent& item) {
    if (const UIComponent* focused = item.HasFocus() ? item.FindFocus() : nullptr;
        focused != nullptr && focused->IsPressed()) {
        return true;
    }
    if (item.GetSceneManager() == nullptr) {
        return false;
    }
    const TouchEventDispatcher& touches =
        item.GetSceneManager()->GetEventManager()->GetTouchEventDispatcher();
    const auto isInItem = [&item](const auto& recognizer) {
        const GestureOwner* owner = recognizer->GetOwner();
        const UIComponent* touched = owner != nullptr ? owner->GetComponent() : nullptr;
        return touched != nullptr && (touched == &item || touched->IsDescendantOf(&item));
    };
    const uint32_t pointers = touches.GetTrackedPointers();
    for (int id = 0; pointers >> id != 0; ++id) {
        if (std::ranges::any_of(touches.CollectRecognizers(id), isInItem)) {
            return true;
        }
    }
    return false;
}

void CancelGestures(UIComponent& item) {
    item.GetGestureDetector()->CancelGestures();
    item.SetPressed(false);  // by a key
    const auto* container = QorDynamicCast<UIComponentContainer>(&item);
    for (size_t i = container != nullptr ? container->GetChildCount() : 0; i-- > 0;) {
        if (UIComponent* child = container->GetChildAt(i)) {
            CancelGestures(*child);
        }
    }
}

}  // namespace KIVO::QOR
