// The voice commands and body gestures that a component subscribes to. The engine only passes their
// numbers and flags on to the multimodal service.

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/device/multimodal_event.h"
#include "qor/device/subscribe_events.h"
#include "qor/event/scene_event_manager.h"

namespace KIVO::QOR {

// The two flags tell a created event from a default one. Badges, synonyms and callbacks can be set
// without an event, so the mere existence of this state doesn't mean that there is something to
// subscribe to.
struct UIComponent::MultimodalState {
    VoiceSubscribeEvent voice;
    GestureSubscribeEvent gesture;
    bool voiceCreated = false;
    bool gestureCreated = false;
    MultimodalCallback onVoice;
    MultimodalCallback onGesture;
};

// The state is made at the first setter call, so a component that uses neither voice nor gestures
// keeps a null pointer. The methods that only read must therefore check for null.
UIComponent::MultimodalState& UIComponent::GetOrCreateMultimodalState() {
    if (multimodal_ == nullptr) {
        multimodal_ = std::make_shared<MultimodalState>();
    }
    return *multimodal_;
}

// Replaces the whole event, so badges and synonyms have to be set after this call, and before
// subscribing.
void UIComponent::CreateVoiceEvents(const std::string& words, int scene, bool flag) {
    MultimodalState& state = GetOrCreateMultimodalState();
    state.voice = VoiceSubscribeEvent(words, static_cast<VoiceSubscribeEvent::Scene>(scene), flag);
    state.voiceCreated = true;
}

// Keys and values are paired by position. If both lists are empty or their lengths differ, as with
// two keys and one value, the earlier badges stay.
void UIComponent::SetVoiceEventsBadges(const std::list<std::string>& keys,
                                       const std::list<std::string>& values) {
    LogDebug("MMI: UIComponent::SetVoiceEventsBadges keyCount=%d, valueCount=%d",
             static_cast<int>(keys.size()), static_cast<int>(values.size()));
    if (keys.empty() || keys.size() != values.size()) {
        LogError("MMI: UIComponent::SetVoiceEventsBadges count not right.");
        return;
    }
    std::vector<std::pair<std::string, std::string>> badges;
    auto value = values.begin();
    for (const std::string& key : keys) {
        // The equal sizes checked above keep this second iterator in range.
        badges.emplace_back(key, *value++);
    }
    GetOrCreateMultimodalState().voice.SetBadges(badges);
}

// An empty list is refused, so it can't be used to clear the synonyms.
void UIComponent::SetVoiceEventsSynonyms(const std::list<std::string>& synonyms) {
    LogDebug("MMI: UIComponent::SetVoiceEventsSynonyms count=%d",
             static_cast<int>(synonyms.size()));
    if (synonyms.empty()) {
        LogError("MMI: UIComponent::SetVoiceEventsSynonyms count not right.");
        return;
    }
    GetOrCreateMultimodalState().voice.SetSynonyms(synonyms);
}

// Does nothing until the component has a scene manager and its voice event has been created. A
// call that comes too early isn't remembered; ReSubscribeCachedEvents can make up for it.
void UIComponent::SubscribeVoiceEvents() {
    if (sceneManager_ != nullptr && multimodal_ != nullptr && multimodal_->voiceCreated) {
        sceneManager_->GetEventManager()->SubscribeVoiceEvents(*this, multimodal_->voice);
    }
}

void UIComponent::UnsubscribeVoiceEvents() {
    if (sceneManager_ != nullptr) {
        sceneManager_->GetEventManager()->UnsubscribeVoiceEvents(*this);
    }
}

// Replaces the earlier gesture event but leaves its callback in place.
void UIComponent::CreateGestureEvent(int kind, bool flag, short value) {
    MultimodalState& state = GetOrCreateMultimodalState();
    state.gesture = GestureSubscribeEvent(kind, flag, value);
    state.gestureCreated = true;
}

void UIComponent::SubscribeGestureEvents() {
    if (sceneManager_ != nullptr && multimodal_ != nullptr && multimodal_->gestureCreated) {
        LogDebug("MMI: UIComponent::SubscribeGestureEvents");
        sceneManager_->GetEventManager()->SubscribeGestureEvents(*this, multimodal_->gesture);
    }
}

void UIComponent::UnsubscribeGestureEvents() {
    if (sceneManager_ != nullptr) {
        sceneManager_->GetEventManager()->UnsubscribeGestureEvents(*this);
    }
}

// Goes by what has been created, not by what was subscribed before, so an event that was
// unsubscribed in between is subscribed again.
void UIComponent::ReSubscribeCachedEvents() {
    SubscribeVoiceEvents();
    SubscribeGestureEvents();
}

// The events and their flags stay, so that ReSubscribeCachedEvents can later subscribe to the same
// ones.
void UIComponent::UnsubscribeVoiceAndGestureEvents() {
    if (multimodal_ != nullptr && multimodal_->voiceCreated) {
        UnsubscribeVoiceEvents();
    }
    if (multimodal_ != nullptr && multimodal_->gestureCreated) {
        UnsubscribeGestureEvents();
    }
}

// The callback is kept apart from the event, so it may be set before or after CreateVoiceEvents.
void UIComponent::SetOnVoiceEventCallback(MultimodalCallback callback) {
    LogDebug("MMI: UIComponent::SetOnVoiceEventCallback enter");
    GetOrCreateMultimodalState().onVoice = std::move(callback);
}

void UIComponent::SetOnGestureEventCallback(MultimodalCallback callback) {
    LogDebug("MMI: UIComponent::SetOnGestureEventCallback enter");
    GetOrCreateMultimodalState().onGesture = std::move(callback);
}

// The event must not be null. The result is false if the component has no state, or if the event
// is neither speech nor a gesture.
bool UIComponent::CallMultiModalEvents(const std::shared_ptr<MultimodalEvent>& event) {
    LogDebug("MMI: UIComponent::CallMultiModalEvents type=%d.", event->type);
    if (multimodal_ == nullptr) {
        return false;
    }
    // Speech is settled here and never reaches the gesture callback, even if no voice callback is
    // set.
    if (event->type == MultimodalEvent::SPEECH) {
        return CallIfSet(multimodal_->onVoice, this, *event);
    }
    return event->IsGesture() && CallIfSet(multimodal_->onGesture, this, *event);
}

}  // namespace KIVO::QOR
