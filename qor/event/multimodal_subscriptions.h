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

/// The words and body gestures that the components of one scene listen for. Subscriptions and the
/// components' callbacks belong to the UI thread; events come from the platform's.
class MultimodalSubscriptions {
public:
    static constexpr size_t MAX_VOICE_RECORDS = 512;
    static constexpr std::chrono::milliseconds VOICE_TIMEOUT{5000};

    const SelfReference<MultimodalSubscriptions>& GetSelfReference() const { return self_; }

    /// The callback is told of the subscriptions that there are already.
    void SetSubscribeCallback(const std::shared_ptr<IMultiEventCallback>& callback);
    /// Logged and refused beyond MAX_VOICE_RECORDS.
    void SubscribeVoiceEvents(UIComponent& component, const VoiceSubscribeEvent& record);
    void UnsubscribeVoiceEvents(const UIComponent& component);
    void SubscribeGestureEvents(UIComponent& component, const GestureSubscribeEvent& record);
    void UnsubscribeGestureEvents(const UIComponent& component);

    // For any thread.

    void NotifyMultiModelEvent(const std::shared_ptr<MultimodalEvent>& event);
    /// Special words go to all that listen for words, others to the first whose words they are.
    /// Waits for their answer; false when it does not come in time.
    bool NotifyVoiceEvent(const std::shared_ptr<MultimodalEvent>& event,
                          std::chrono::milliseconds timeout = VOICE_TIMEOUT);
    /// Goes to the first that listens for the gesture. Does not wait.
    void NotifyGestureEvent(const std::shared_ptr<MultimodalEvent>& event);

private:
    /// Records with their components, in the order in which they came.
    template <typename Record>
    struct Subscribed {
        void Add(const Record& record, UIComponent& component);
        /// Returns the records that were the component's.
        std::vector<Record> Remove(const UIComponent& component);
        /// The component of the first record that matches; null when there is none.
        template <typename Predicate>
        UIComponent* Find(Predicate matches) const;

        std::vector<Record> records;
        std::vector<SharedDataPointer<UIComponent>> components;
    };

    bool DeliverVoiceEvent(const std::shared_ptr<MultimodalEvent>& event);
    bool NotifyEventToComponent(const std::shared_ptr<MultimodalEvent>& event);
    bool NotifySpecialWords(const std::shared_ptr<MultimodalEvent>& event);
    void DeliverGestureEvent(const std::shared_ptr<MultimodalEvent>& event);

    SelfReference<MultimodalSubscriptions> self_{this};
    Subscribed<VoiceSubscribeEvent> voices_;
    Subscribed<GestureSubscribeEvent> gestures_;
    std::shared_ptr<IMultiEventCallback> callback_;
    std::atomic<QORUIDirector*> director_{nullptr};  // null until the first subscription
};

}  // namespace KIVO::QOR
