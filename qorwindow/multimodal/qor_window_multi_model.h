#pragma once

#include <memory>

#include "qorwindow/multimodal/i_input_manager.h"

namespace KIVO::QOR {

/// A window's registration with the multimodal input service.
class QORWindowMultiModel {
public:
    explicit QORWindowMultiModel(
        std::shared_ptr<IInputManager> inputManager = IInputManager::GetInstance());
    ~QORWindowMultiModel();
    QORWindowMultiModel(const QORWindowMultiModel&) = delete;
    QORWindowMultiModel& operator=(const QORWindowMultiModel&) = delete;

    /// Sets what identifies the window to the platform. Null is ignored.
    void QORSetWindowtoken(const std::shared_ptr<WindowToken>& token);
    /// Registers the window with the service and sets the callback for its events. Returns false if
    /// there is no service or no token, or if the service refuses.
    bool QORSetCallback(std::shared_ptr<IInputEventCallback>& callback);

    // These functions do nothing while the window is not registered. They return the result of the
    // service, or false without a registration.

    bool QORSubscribeVoiceEvents(const IInputManager::VoiceEvents& records);
    bool QORUnSubscribeVoiceEvents(const IInputManager::VoiceEvents& records);
    bool QORSubscribeGestureEvents(const IInputManager::GestureEvents& records);
    bool QORUnSubscribeGestureEvents(const IInputManager::GestureEvents& records);
    void QORUnSubscribeAllEvents();

private:
    std::shared_ptr<WindowToken> windowToken_;
    std::shared_ptr<IInputManager> inputManager_;
    bool registered_ = false;
};

}  // namespace KIVO::QOR
