#pragma once

#include <jni.h>

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>

#include "qor/component/cursor_in_view.h"
#include "qor/component/window_focus.h"
#include "qor/event/wheel_lock.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO {
struct MultimodalEvent;
}

namespace KIVO::QOR {

class IMultiEventCallback;
class RenderTarget;
class SceneManager;
class UIComponent;
class UIComponentContainer;
class UISceneManager;
struct InternalInsetsInfo;
struct TouchEvent;

/// Connects a scene with its window. It owns the scene and the scene graph that draws it, and has
/// the callbacks through which components use the window. A window has two scenes: its background,
/// and the content above it.
///
/// For each frame, the window calls three functions:
/// 1. DoTraverseHierarchy, on the UI thread.
/// 2. Sync, on the render thread, while the UI thread waits.
/// 3. Process, on the render thread. The background does not need it if the content returns true
///    from HidesAllBelow.
///
/// The other functions are for the UI thread, except SetRenderTarget and NotifyMultiModelEvent.
class WindowSceneManager {
public:
    /// The last two values are the colour (ARGB) and the width of the default focus border.
    WindowSceneManager(int width, int height, float density, int deviceType, int focusBorderColor,
                       int focusBorderWidth);
    /// Calls the release callback.
    virtual ~WindowSceneManager();
    WindowSceneManager(const WindowSceneManager&) = delete;
    WindowSceneManager& operator=(const WindowSceneManager&) = delete;

    // The scene. ----------------------------------------------------------------------------------

    /// Never returns null.
    UISceneManager* GetUISceneManager() const { return scene_.get(); }
    /// Despite its name, makes the calling thread the scene's UI thread.
    void InitUIData();
    /// The caller owns the root. For null, the scene shows nothing.
    void SetUIRoot(UIComponentContainer* root);
    UIComponentContainer* GetUIRoot() const;
    void Resize(int width, int height);
    /// Despite its name, registers the host's objects and the root with the accessibility client.
    /// Does nothing if `update` is false, as it is while accessibility is off.
    void UpdateRootView(jobject context, jobject content, UIComponent& root, bool update,
                        int windowKind);
    /// Called when the insets that the host's components report have changed. Only logs that.
    void OnInternalInsetsChanged(const InternalInsetsInfo& insets);

    /// Sets the callback with which the window forgets this manager. It may be called more than
    /// once.
    void SetReleaseCallback(std::function<void(WindowSceneManager*)> callback);
    /// Calls the release callback. Needed before the scene is released or shown by another window.
    void BeforeRelease();

    // Frames. -------------------------------------------------------------------------------------

    /// The caller owns the target, which may be null.
    void SetRenderTarget(RenderTarget* target);
    /// Returns whether there is a render target, so that a window shows the scene.
    bool HasOutput() const { return hasOutput_; }
    /// Requests a frame.
    void PostRenderEvent();
    /// Measures, lays out and records what changed.
    void DoTraverseHierarchy();
    /// Copies the changed layers into the scene graph.
    void Sync();
    /// Returns whether this scene covers the scene below it wherever the frame has changed.
    bool HidesAllBelow();
    /// Draws the scene. Another thread can lock the SyncMutex to hold this up.
    void Process();

    // Input. --------------------------------------------------------------------------------------

    /// Despite its name, dispatches the touch. See SceneEventManager.
    bool SetTouchEvent(const TouchEvent& event);
    /// Sets the callback that tells the platform for which voice commands and body gestures the
    /// components have subscribed.
    void SetSubscribeCallback(std::shared_ptr<IMultiEventCallback>& callback);
    /// Called on the platform's thread. Passes a voice command or a body gesture to those who
    /// have subscribed for it.
    void NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event);

    /// Returns whether the window is in touch mode, in which no border marks the focus. A touch or
    /// a turn of the crown begins it, and a key or the mouse ends it. The mouse wheel does neither.
    bool IsInTouchMode() const { return touchMode_; }
    void SetTouchMode(bool touchMode) { touchMode_ = touchMode; }
    /// A smart window marks the focus in its own style, and has more keys that move the focus.
    bool IsSmartWindow() const { return smartWindow_; }
    void SetSmartWindow(bool smartWindow) { smartWindow_ = smartWindow; }

    /// Despite its name, stores the time of a key that is about to move the focus.
    void RecordTick() { focus_.RecordMoveKey(); }

    WindowFocus& GetFocus() { return focus_; }
    CursorInView& GetCursorInView() { return cursorInView_; }
    WheelLock& GetWheelLock() { return wheelLock_; }

    // Services of the window. ---------------------------------------------------------------------

    // The window sets a callback for each service. Without it, the service does nothing.

    void SetRestartInputMethodCallback(std::function<void()> callback);
    void SetStartInputMethodCallback(std::function<void()> callback);
    void SetStopInputMethodCallback(std::function<void()> callback);
    void SetStartNotifyCallback(std::function<void(int)> callback);
    void SetHapticFeedbackSettingsCaller(std::function<bool()> caller);
    void SetUpdateMousePointerStyleCaller(const std::function<void(UIComponent*, int)>& caller);

    void RestartInputMethod();
    void StartInputMethod();
    void StopInputMethod();
    /// Passes the value to the callback. The engine itself does not call this function.
    void StartNotifyFocus(int value);
    /// Returns whether the user wants haptic feedback. Without a callback, returns true.
    bool GetHapticFeedbackSystemSettings() const;
    void UpdateMousePointerStyle(UIComponent* component, int style);
    /// Plays an Audio::SOUND_TYPE, which may be a click or, outside touch mode, a navigation sound.
    void PlaySound(int sound) const;

    void SetWindowVisibleRect(const RectT<int>& rect) { windowVisibleRect_ = rect; }
    /// Returns false, and logs an error, if the rectangle is empty.
    bool GetWindowVisibleRect(RectT<int>& rect) const;

private:
    std::unique_ptr<SceneManager> sceneRenderer_;
    // Both are atomic because the host may set another render target on any thread.
    std::atomic<bool> hasOutput_ = false;
    std::atomic<bool> outputIsNew_ = false;  // set until the next frame
    std::unique_ptr<UISceneManager> scene_;
    std::function<void(WindowSceneManager*)> releaseCallback_;
    std::function<void()> restartInputMethod_;
    std::function<void()> startInputMethod_;
    std::function<void()> stopInputMethod_;
    std::function<void(int)> startNotify_;
    std::function<bool()> hapticFeedbackSettingsCaller_;
    std::function<void(UIComponent*, int)> updateMousePointerStyleCaller_;
    bool touchMode_ = false;
    bool smartWindow_ = false;
    WindowFocus focus_;
    CursorInView cursorInView_;
    WheelLock wheelLock_;  // keeps the wheel and the crown on the component that they scroll
    RectT<int> windowVisibleRect_;
};

}  // namespace KIVO::QOR
