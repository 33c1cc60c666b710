#include "qor/component/item_gestures.h"

#include <algorithm>

#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/gesture/gesture_recognizer.h"

namespace KIVO::QOR {
namespace {

/// Returns the item, or the component in it, that a held key presses. Returns null if there is
/// none.
UIComponent* FindPressedByKey(UIComponent& item) {
    UIComponent* focused = item.HasFocus() ? item.FindFocus() : nullptr;
    return focused != nullptr && focused->IsPressed() ? focused : nullptr;
}

}  // namespace

bool AnyUnderFinger(const UIComponent& within, const RecognizerTest& test) {
    const UISceneManager* const scene = within.GetSceneManager();
    SceneEventManager* const events = scene != nullptr ? scene->GetEventManager() : nullptr;
    if (events == nullptr) {
        return false;
    }
    const TouchEventDispatcher& touches = events->GetTouchEventDispatcher();
    const auto passesTest = [&](const auto& recognizer) {
        const GestureOwner* owner = recognizer->GetOwner();
        const UIComponent* touched = owner != nullptr ? owner->GetComponent() : nullptr;
        return touched != nullptr && touched->IsWithin(within) && test(*recognizer, *touched);
    };
    const uint32_t pointers = touches.GetTrackedPointers();
    for (int id = 0; pointers >> id != 0; ++id) {  // bit n stands for the finger with the id n
        if (std::ranges::any_of(touches.CollectRecognizers(id), passesTest)) {
            return true;
        }
    }
    return false;
}

bool IsTouchedOrPressed(UIComponent& item) {
    return FindPressedByKey(item) != nullptr ||
           AnyUnderFinger(item, [](const auto&, const auto&) { return true; });
}

void CancelGestures(UIComponent& item) {
    if (UIComponent* pressed = FindPressedByKey(item)) {
        pressed->SetPressed(false);
    }
    item.GetGestureDetector()->CancelGestures();
    const auto* container = QorDynamicCast<UIComponentContainer>(&item);
    // Backwards, so that a callback that removes children makes the loop leave out none.
    for (size_t i = container != nullptr ? container->GetChildCount() : 0; i-- > 0;) {
        if (UIComponent* child = container->GetChildAt(i)) {
            CancelGestures(*child);
        }
    }
}

}  // namespace KIVO::QOR
