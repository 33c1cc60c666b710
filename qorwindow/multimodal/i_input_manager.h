#pragma once

#include <memory>
#include <vector>

#include "qor/device/multimodal_event.h"
#include "qor/device/subscribe_events.h"

namespace KIVO {

namespace QOR {
class QORWindowMultiModel;
}

/// Identifies a window to the platform.
class WindowToken;

/// Receives the events of the multimodal input service.
class IInputEventCallback {
public:
    virtual ~IInputEventCallback() = default;

    virtual void NotifyEvents(std::unique_ptr<MultimodalEvent>& event) = 0;
    /// Called when the service has ended.
    virtual void NotifyServiceDeath() = 0;
};

/// The multimodal input service of the platform, for voice commands and body gestures.
class IInputManager {
public:
    using Model = QOR::QORWindowMultiModel;  // the registration of a window
    using VoiceEvents = std::vector<VoiceSubscribeEvent>;
    using GestureEvents = std::vector<GestureSubscribeEvent>;

    /// Returns null: the desktop has no such service.
    static std::shared_ptr<IInputManager> GetInstance() { return nullptr; }

    virtual ~IInputManager() = default;

    virtual bool Register(Model& model) = 0;
    virtual void Unregister(Model& model) = 0;
    virtual bool SetCallback(Model& model, std::shared_ptr<IInputEventCallback>& callback) = 0;
    virtual bool SubscribeVoiceEvents(Model& model, const VoiceEvents& records) = 0;
    virtual bool UnsubscribeVoiceEvents(Model& model, const VoiceEvents& records) = 0;
    virtual bool SubscribeGestureEvents(Model& model, const GestureEvents& records) = 0;
    virtual bool UnsubscribeGestureEvents(Model& model, const GestureEvents& records) = 0;
    virtual void UnsubscribeAllEvents(Model& model) = 0;
};

}  // namespace KIVO
