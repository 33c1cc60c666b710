#pragma once

#include <jni.h>

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>

#include "base/shared_data_pointer.h"
#include "qor/event/touch_event_dispatcher.h"
#include "qor/event/touch_event_manager.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO {
class GestureSubscribeEvent;
class VoiceSubscribeEvent;
struct MultimodalEvent;
}  // namespace KIVO

namespace KIVO::QOR {

class ComponentTree;
class IMultiEventCallback;
class MultimodalSubscriptions;
class ThreadHandler;
class UIComponent;
class UIComponentContainer;
struct TouchEvent;

/// The door through which touches, voice and gesture events enter one scene. It knows the scene's
/// components and its UI thread, to which all operations belong unless they say otherwise.
class SceneEventManager {
public:
    /// The calling thread counts as the UI thread until InitUIData.
    SceneEventManager();
    SceneEventManager(int width, int height);
    ~SceneEventManager();

    const SelfReference<SceneEventManager>& GetSelfReference() const { return self_; }

    /// Stores the scene's size. Always true.
    bool Set(int width, int height);
    SizeT<int> GetSceneSize() const { return sceneSize_; }

    // ---- The UI thread. For any thread.

    /// Despite its name, makes the calling thread the UI thread. Touches from other threads are
    /// posted to its loop.
    void InitUIData();
    /// The hash of the calling thread's id.
    static uint64_t GetThreadId();
    /// Whether the caller is the UI thread. Logs when it is not.
    bool CheckThread() const;
    /// CheckThread, which also calls the exception callback when it is not.
    bool CheckThreadWithException() const;
    /// The whole process shares it. Set it before any scene is made.
    static void SetExceptionCallBack(const std::function<void()>& callback);
    /// Asks for a frame. Only logs on another thread.
    void PostRenderEvent();

    // ---- Components

    /// Null when the root goes.
    void SetUIRoot(UIComponentContainer* root);
    UIComponentContainer* GetUIRoot() const;
    ComponentTree& GetComponentTree() const { return *componentTree_; }
    /// The component joins the scene. True also when it is known already.
    bool AddComponent(UIComponent& component);
    /// It leaves the scene, and the touch that is under way. True also when it is not known.
    bool DelComponent(UIComponent& component);

    // ---- Touches

    /// Despite its name, dispatches the touch, and returns whether a component consumed it. Another
    /// thread posts the touch to the UI thread, or drops it before InitUIData, and gets false.
    bool SetTouchEvent(const TouchEvent& event);
    /// SetTouchEvent, without sorting out the action IGNORED.
    bool SetOldTouchEvent(const TouchEvent& event);
    /// The window shows another scene, which the fingers now belong to.
    void CancelTouch();
    TouchEventDispatcher& GetTouchEventDispatcher() { return touchEventDispatcher_; }

    // ---- Accessibility

    /// Despite its name, registers the host's objects, this scene and its root with the
    /// accessibility client.
    void UpdateRootComponent(jobject context, jobject content, UIComponent& root, int windowKind);
    void SetBarrierfreeFocus(UIComponent& component, void* node);
    void* GetBarrierfreeFocus() const { return barrierfreeFocus_; }

    // ---- Voice and gesture events, as MultimodalSubscriptions has them

    void SetSubscribeCallback(const std::shared_ptr<IMultiEventCallback>& callback);
    void SubscribeVoiceEvents(UIComponent& component, const VoiceSubscribeEvent& record);
    void UnsubscribeVoiceEvents(UIComponent& component);
    void SubscribeGestureEvents(UIComponent& component, const GestureSubscribeEvent& record);
    void UnsubscribeGestureEvents(UIComponent& component);
    /// On the platform's thread. Takes the event over.
    void NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event);

private:
    bool DispatchTouch(const TouchEvent& event);
    void PostTouch(const TouchEvent& event);

    SelfReference<SceneEventManager> self_{this};
    std::atomic<uint64_t> uiThreadId_;
    std::mutex handlerMutex_;
    std::unique_ptr<ThreadHandler> uiThreadHandler_;  // null until InitUIData
    const std::unique_ptr<ComponentTree> componentTree_;
    TouchEventDispatcher touchEventDispatcher_;
    TouchEventManager touchEventManager_;
    SizeT<int> sceneSize_;
    void* barrierfreeFocus_ = nullptr;
    const std::unique_ptr<MultimodalSubscriptions> subscriptions_;
};

}  // namespace KIVO::QOR
