#pragma once

#include "qor/event/i_multi_event_callback.h"
#include "qorwindow/multimodal/i_input_manager.h"

namespace KIVO::QOR {

class QORWindow;
class WindowSceneManager;

// These two classes connect a scene with the multimodal input service. The scene and the window
// that they get may be null, and must outlive them.

/// Passes events of the service to the scene.
class MultiModeInputEvent : public IInputEventCallback {
public:
    MultiModeInputEvent(WindowSceneManager* scene, QORWindow* window)
        : scene_(scene), window_(window) {}

    void NotifyEvents(std::unique_ptr<MultimodalEvent>& event) override;
    /// Called when the service has ended. The window forgets its registration with it.
    void NotifyServiceDeath() override;

private:
    WindowSceneManager* scene_;
    QORWindow* window_;
};

/// Passes subscriptions of the scene to the service, through the window.
class MultiModeSubscribe : public IMultiEventCallback {
public:
    explicit MultiModeSubscribe(QORWindow* window) : window_(window) {}

    bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records,
                              bool subscribe) override;
    bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                bool subscribe) override;

private:
    QORWindow* window_;
};

}  // namespace KIVO::QOR
