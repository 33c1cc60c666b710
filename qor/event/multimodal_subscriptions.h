#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/device/multimodal_event.h"
#include "qor/event/i_multi_event_callback.h"

namespace KIVO::QOR {

class QORUIDirector;
class UIComponent;

/// Stores for which voice commands and body gestures the components of one scene have subscribed,
/// and passes the events to these components.
///
/// - A component subscribes with a record of the words or the gesture. The IMultiEventCallback
///   passes the records to the platform.
/// - The platform calls NotifyMultiModelEvent on a thread of its own. From there, NotifyVoiceEvent
///   or NotifyGestureEvent posts the event to the UI thread.
/// - On the UI thread, DeliverVoiceEvent or DeliverGestureEvent finds the component whose record
///   matches, and calls it.
///
/// Call the functions on the UI thread, unless they say otherwise.
class MultimodalSubscriptions {
public:
    static constexpr size_t MAX_VOICE_RECORDS = 512;
    static constexpr std::chrono::milliseconds VOICE_TIMEOUT{5000};

    const SelfReference<MultimodalSubscriptions>& GetSelfReference() const { return self_; }

    /// Also passes the present subscriptions to the callback. Null removes it.
    void SetSubscribeCallback(const std::shared_ptr<IMultiEventCallback>& callback);
    /// If the scene has MAX_VOICE_RECORDS already, only logs an error.
    void SubscribeVoiceEvents(UIComponent& component, const VoiceSubscribeEvent& record);
    void UnsubscribeVoiceEvents(const UIComponent& component);
    void SubscribeGestureEvents(UIComponent& component, const GestureSubscribeEvent& record);
    void UnsubscribeGestureEvents(const UIComponent& component);

    // These functions can be called on any thread.

    void NotifyMultiModelEvent(const std::shared_ptr<MultimodalEvent>& event);
    /// Passes the words to the component of the first record that matches. Special words, which the
    /// platform marks by Speech::action, go to the components of all voice records. Waits for the
    /// components, and returns whether one of them has handled the event. Returns false after the
    /// timeout.
    bool NotifyVoiceEvent(const std::shared_ptr<MultimodalEvent>& event,
                          std::chrono::milliseconds timeout = VOICE_TIMEOUT);
    /// Passes the gesture to the component of the first record that matches. Does not wait for it.
    void NotifyGestureEvent(const std::shared_ptr<MultimodalEvent>& event);

private:
    /// The records in the order of subscription, with the component of each at the same index.
    template <typename Record>
    struct Subscribed {
        void Add(const Record& record, UIComponent& component);
        /// Removes all records of the component, and returns them.
        std::vector<Record> Remove(const UIComponent& component);
        /// Returns the component of the first record that matches, or null.
        template <typename Predicate>
        UIComponent* Find(Predicate matches) const;

        std::vector<Record> records;
        std::vector<SharedDataPointer<UIComponent>> components;
    };

    bool DeliverVoiceEvent(const std::shared_ptr<MultimodalEvent>& event);
    /// Calls the component of the first voice record that matches.
    bool NotifyEventToComponent(const std::shared_ptr<MultimodalEvent>& event);
    /// Calls the components of all voice records.
    bool NotifySpecialWords(const std::shared_ptr<MultimodalEvent>& event);
    void DeliverGestureEvent(const std::shared_ptr<MultimodalEvent>& event);

    SelfReference<MultimodalSubscriptions> self_{this};
    Subscribed<VoiceSubscribeEvent> voices_;
    Subscribed<GestureSubscribeEvent> gestures_;
    std::shared_ptr<IMultiEventCallback> callback_;
    std::atomic<QORUIDirector*> director_{nullptr};  // null before any subscription
};

}  // namespace KIVO::QOR
