/*
 * Relays calls in both directions between a scene and the input service, and turns a missing scene
 * or window into a no-op or false.
 */
#include "qorwindow/multimodal/multi_mode_sinks.h"

#include "qor/component/window_scene_manager.h"
#include "qorwindow/qor_window.h"

namespace KIVO::QOR {

void MultiModeInputEvent::NotifyEvents(std::unique_ptr<MultimodalEvent>& event) {
    // Without a scene, the event stays with the caller.
    if (scene_ != nullptr) {
        scene_->NotifyMultiModelEvent(event);
    }
}

void MultiModeInputEvent::NotifyServiceDeath() {
    // Clears only the window's pointer to the model. The model itself is not deleted.
    if (window_ != nullptr) {
        window_->UnSetMultiModel();
    }
}

bool MultiModeSubscribe::SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records,
                                              bool subscribe) {
    return window_ != nullptr && window_->SubscribeVoiceEvents(records, subscribe);
}

bool MultiModeSubscribe::SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                                bool subscribe) {
    return window_ != nullptr && window_->SubscribeGestureEvents(records, subscribe);
}

}  // namespace KIVO::QOR
