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

/// Passes touches, voice commands and body gestures to the components of one scene. Owns the
/// scene's ComponentTree and knows its UI thread.
///
/// The course of a touch:
/// 1. SetTouchEvent gets it from the window. If it comes on another thread, it is posted to the UI
///    thread.
/// 2. The TouchEventDispatcher passes it to the components under the fingers.
/// 3. The TouchEventManager passes it to their gesture recognizers.
///
/// Call the functions on the UI thread, unless they say otherwise.
class SceneEventManager {
public:
    /// The calling thread counts as the UI thread until InitUIData.
    SceneEventManager();
    SceneEventManager(int width, int height);
    ~SceneEventManager();

    const SelfReference<SceneEventManager>& GetSelfReference() const { return self_; }

    /// Sets the size of the scene. Always returns true.
    bool Set(int width, int height);
    SizeT<int> GetSceneSize() const { return sceneSize_; }

    // ---- The UI thread

    // These functions can be called on any thread.

    /// Despite its name, makes the calling thread the UI thread. From now on, touches that come on
    /// other threads are posted to its message loop.
    void InitUIData();
    /// Returns a hash of the calling thread's id.
    static uint64_t GetThreadId();
    /// Returns whether the calling thread is the UI thread, and logs it if not.
    bool CheckThread() const;
    /// Like CheckThread, but also calls the exception callback if the result is false.
    bool CheckThreadWithException() const;
    /// Sets the exception callback for all scenes. Call this before there is any scene: no lock
    /// guards the callback.
    static void SetExceptionCallBack(const std::function<void()>& callback);
    /// Requests a frame. If the calling thread is not the UI thread, only writes to the log.
    void PostRenderEvent();

    // ---- Components

    /// Null leaves the scene without a root.
    void SetUIRoot(UIComponentContainer* root);
    UIComponentContainer* GetUIRoot() const;
    ComponentTree& GetComponentTree() const { return *componentTree_; }
    /// Called when the component joins the scene. Always returns true.
    bool AddComponent(UIComponent& component);
    /// Called when the component leaves the scene. Takes the component out of the current touch.
    /// Always returns true.
    bool DelComponent(UIComponent& component);

    // ---- Touches

    /// Despite its name, passes the touch to the components. Returns whether one of them has
    /// consumed it. Drops events with the action IGNORED. On another thread, posts the touch to the
    /// UI thread and returns false; before InitUIData, drops it.
    bool SetTouchEvent(const TouchEvent& event);
    /// Like SetTouchEvent, but also passes on events with the action IGNORED.
    bool SetOldTouchEvent(const TouchEvent& event);
    /// Cancels the touch of all fingers. Called when the window shows another scene.
    void CancelTouch();
    TouchEventDispatcher& GetTouchEventDispatcher() { return touchEventDispatcher_; }

    // ---- Accessibility

    /// Despite its name, registers the host's objects, this scene and its root with the
    /// accessibility client.
    void UpdateRootComponent(jobject context, jobject content, UIComponent& root, int windowKind);
    /// Only stores `node` for GetBarrierfreeFocus. The engine itself always passes null.
    void SetBarrierfreeFocus(UIComponent& component, void* node);
    void* GetBarrierfreeFocus() const { return barrierfreeFocus_; }

    // ---- Voice commands and body gestures

    // These functions call those of MultimodalSubscriptions, which describes them.

    void SetSubscribeCallback(const std::shared_ptr<IMultiEventCallback>& callback);
    void SubscribeVoiceEvents(UIComponent& component, const VoiceSubscribeEvent& record);
    void UnsubscribeVoiceEvents(UIComponent& component);
    void SubscribeGestureEvents(UIComponent& component, const GestureSubscribeEvent& record);
    void UnsubscribeGestureEvents(UIComponent& component);
    /// Called on the platform's thread. Takes ownership of the event.
    void NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event);

private:
    bool DispatchTouch(const TouchEvent& event);
    void PostTouch(const TouchEvent& event);

    SelfReference<SceneEventManager> self_{this};
    std::atomic<uint64_t> uiThreadId_;
    std::mutex handlerMutex_;                         // guards uiThreadHandler_
    std::unique_ptr<ThreadHandler> uiThreadHandler_;  // null until InitUIData
    const std::unique_ptr<ComponentTree> componentTree_;
    TouchEventDispatcher touchEventDispatcher_;
    TouchEventManager touchEventManager_;
    SizeT<int> sceneSize_;
    void* barrierfreeFocus_ = nullptr;
    const std::unique_ptr<MultimodalSubscriptions> subscriptions_;
};

}  // namespace KIVO::QOR
