/*
 * Keeps the voice and gesture records with their components, reports changes to the callback, and
 * routes events to the components that match. Subscribing stores the director of the UI thread in
 * `director_`, through which other threads hand over their events; before the first subscription,
 * events are dropped. The lists have no lock, so they have to be read and changed on the UI thread
 * alone. A voice event makes a notifying thread wait for the answer or the timeout, while a
 * gesture is posted without waiting.
 */
#include "qor/event/multimodal_subscriptions.h"

#include <algorithm>
#include <future>

#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {
namespace {

// The values of Speech::action for special words. These events go to all components that have
// subscribed to voice events, whatever the text is.
constexpr int FIRST_SPECIAL_ACTION = 6;
constexpr int LAST_SPECIAL_ACTION = 8;

bool IsSpecialWords(const MultimodalEvent& event) {
    const int action = event.speech.action;
    // Both ends belong to the range: 6, 7 and 8 are special, 5 and 9 are not.
    return action >= FIRST_SPECIAL_ACTION && action <= LAST_SPECIAL_ACTION;
}

/// Returns whether the record is for these words, or has them as a synonym.
bool IsMatchWords(const std::string& words, const VoiceSubscribeEvent& record) {
    LogDebug("MMI: SceneEventManager words=%s,voice=%s.", words.c_str(),
             record.GetVoiceContent().c_str());
    return record == words || std::ranges::count(record.GetSynonyms(), words) > 0;
}

}  // namespace

// Adds to both vectors, because Find and Remove rely on equal indices. Does not look for
// duplicates, so a component has one entry for each of its records.
template <typename Record>
void MultimodalSubscriptions::Subscribed<Record>::Add(const Record& record,
                                                      UIComponent& component) {
    records.push_back(record);
    components.emplace_back(&component);
}

template <typename Record>
std::vector<Record> MultimodalSubscriptions::Subscribed<Record>::Remove(
    const UIComponent& component) {
    std::vector<Record> removed;
    std::vector<Record> kept;
    // Has to run before the components are erased, because it looks up the owner at the same
    // index. If three records belong to A, B and A, the first and third go to `removed` and the
    // second to `kept`; erasing A then leaves B at index 0, beside its record.
    for (size_t index = 0; index < records.size(); index++) {
        (components[index] == &component ? removed : kept).push_back(std::move(records[index]));
    }
    records = std::move(kept);
    std::erase(components, &component);
    return removed;
}

template <typename Record>
template <typename Predicate>
UIComponent* MultimodalSubscriptions::Subscribed<Record>::Find(Predicate matches) const {
    const auto found = std::ranges::find_if(records, matches);
    // Also null if the component of the matching record has gone; later records are not tried
    // then.
    return found == records.end() ? nullptr : components[found - records.begin()].Get();
}

// Subscribing. ------------------------------------------------------------------------------------

// After a subscription, the callback gets all records, not only the new one. After an
// unsubscription, it gets the removed ones.

void MultimodalSubscriptions::SetSubscribeCallback(
    const std::shared_ptr<IMultiEventCallback>& callback) {
    callback_ = callback;
    LogDebug("MMI: SceneEventManager::SetSubscribeCallback enter.");
    if (callback == nullptr) {
        return;
    }
    if (!voices_.records.empty()) {
        LogDebug("MMI: SceneEventManager::SetSubscribeCallback SubscribeVoiceEvents count=%d.",
                 static_cast<int>(voices_.records.size()));
        callback->SubscribeVoiceEvents(voices_.records, /*subscribe=*/true);
    }
    if (!gestures_.records.empty()) {
        callback->SubscribeGestureEvents(gestures_.records, /*subscribe=*/true);
    }
}

void MultimodalSubscriptions::SubscribeVoiceEvents(UIComponent& component,
                                                   const VoiceSubscribeEvent& record) {
    // Counts the records of all components together. With 511, one more fits; with 512, it is
    // refused and the callback is not called.
    if (voices_.records.size() >= MAX_VOICE_RECORDS) {
        LogError("MMI: SceneEventManager::SubscribeVoiceEvents count over max.");
        return;
    }
    voices_.Add(record, component);
    // The director depends on the calling thread, so it is fetched here, on the UI thread, and not
    // when an event comes in on another one.
    director_ = QORUIDirector::InstanceForThread();
    LogDebug("MMI: SceneEventManager::SubscribeVoiceEvents speech=%s.",
             record.GetVoiceContent().c_str());
    if (callback_ != nullptr) {
        callback_->SubscribeVoiceEvents(voices_.records, /*subscribe=*/true);
    }
}

void MultimodalSubscriptions::UnsubscribeVoiceEvents(const UIComponent& component) {
    LogDebug("MMI: SceneEventManager::UnsubscribeVoiceEvents enter");
    // Happens without a callback too, so that events no longer find the component.
    const std::vector<VoiceSubscribeEvent> removed = voices_.Remove(component);
    if (callback_ != nullptr) {
        callback_->SubscribeVoiceEvents(removed, /*subscribe=*/false);
    }
}

void MultimodalSubscriptions::SubscribeGestureEvents(UIComponent& component,
                                                     const GestureSubscribeEvent& record) {
    gestures_.Add(record, component);
    director_ = QORUIDirector::InstanceForThread();
    if (callback_ != nullptr) {
        callback_->SubscribeGestureEvents(gestures_.records, /*subscribe=*/true);
    }
}

void MultimodalSubscriptions::UnsubscribeGestureEvents(const UIComponent& component) {
    const std::vector<GestureSubscribeEvent> removed = gestures_.Remove(component);
    if (callback_ != nullptr) {
        callback_->SubscribeGestureEvents(removed, /*subscribe=*/false);
    }
}

// Events, on the platform's thread. ---------------------------------------------------------------

void MultimodalSubscriptions::NotifyMultiModelEvent(const std::shared_ptr<MultimodalEvent>& event) {
    if (event == nullptr) {
        return;
    }
    LogDebug("MMI: SceneEventManager::NotifyMultiModelEvent type=%d.", event->type);
    if (event->type == MultimodalEvent::SPEECH) {
        NotifyVoiceEvent(event);
    } else if (event->IsGesture()) {
        NotifyGestureEvent(event);
    }
}

bool MultimodalSubscriptions::NotifyVoiceEvent(const std::shared_ptr<MultimodalEvent>& event,
                                               std::chrono::milliseconds timeout) {
    // Read once, so that the check and the calls below use the same value.
    QORUIDirector* director = director_;
    if (director == nullptr) {
        return false;
    }
    LogDebug("MMI: SceneEventManager::NotifyVoiceEvent enter");
    if (director->IsUIThread()) {
        return DeliverVoiceEvent(event);  // the UI thread cannot wait for its own task
    }
    // Shared with the task, which may run only after a timeout, when this function has returned,
    // and still needs a promise to set.
    const auto promise = std::make_shared<std::promise<bool>>();
    std::future<bool> handled = promise->get_future();
    director->PostUIThread(
        [self = SharedDataPointer<MultimodalSubscriptions>(this), event, promise] {
            // `self` is null if the subscriptions were destroyed before the task ran. The answer
            // is then false, and a thread that still waits goes on at once.
            promise->set_value(self && self->DeliverVoiceEvent(event));
        });
    // The timeout ends the wait but does not cancel the task: the components still get the event
    // later, and their answer is lost.
    if (handled.wait_for(timeout) != std::future_status::ready) {
        LogWarn("MMI: SceneEventManager::NotifyVoiceEvent timeout");
        return false;
    }
    return handled.get();
}

void MultimodalSubscriptions::NotifyGestureEvent(const std::shared_ptr<MultimodalEvent>& event) {
    if (QORUIDirector* director = director_) {
        director->PostUIThread([self = SharedDataPointer<MultimodalSubscriptions>(this), event] {
            if (self) {
                self->DeliverGestureEvent(event);
            }
        });
    }
}

// Events, on the UI thread. -----------------------------------------------------------------------

bool MultimodalSubscriptions::DeliverVoiceEvent(const std::shared_ptr<MultimodalEvent>& event) {
    return IsSpecialWords(*event) ? NotifySpecialWords(event) : NotifyEventToComponent(event);
}

bool MultimodalSubscriptions::NotifyEventToComponent(
    const std::shared_ptr<MultimodalEvent>& event) {
    // Tries the records in the order of subscription. Of two components with the same words, the
    // earlier one gets the event, and the other does not get it even if the first returns false.
    UIComponent* component =
        voices_.Find([&](const auto& record) { return IsMatchWords(event->speech.text, record); });
    if (component == nullptr) {
        return false;
    }
    LogDebug("MMI: SceneEventManager::NotifyEventToComponent OnMultiModalEvent.");
    return component->CallMultiModalEvents(event);
}

bool MultimodalSubscriptions::NotifySpecialWords(const std::shared_ptr<MultimodalEvent>& event) {
    bool handled = false;
    // Go through a copy, because a component may subscribe or unsubscribe when it is called.
    for (const SharedDataPointer<UIComponent>& component : std::vector(voices_.components)) {
        // Calls the component even if `handled` is already true, which `handled || ...` would not
        // do. Answers of true and then false give true. An entry whose component has gone is
        // skipped.
        handled |= component && component->CallMultiModalEvents(event);
    }
    return handled;
}

void MultimodalSubscriptions::DeliverGestureEvent(const std::shared_ptr<MultimodalEvent>& event) {
    const auto matches = [&](const auto& record) { return record == event->GetGesture(); };
    // The component's answer is dropped, because no caller waits for it.
    if (UIComponent* component = gestures_.Find(matches)) {
        component->CallMultiModalEvents(event);
    }
}

}  // namespace KIVO::QOR
