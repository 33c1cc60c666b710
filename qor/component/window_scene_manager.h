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

/// One tree of components as its window sees it: the scene, the scene graph that draws it, and the
/// hooks through which the components reach the window.
///
/// A frame is DoTraverseHierarchy on the UI thread, Sync on the render thread while the UI thread
/// waits, and Process on the render thread. All else belongs to the UI thread.
class WindowSceneManager {
public:
    /// The colour (ARGB) and the width are those of the default focus border.
    WindowSceneManager(int width, int height, float density, int deviceType, int focusBorderColor,
                       int focusBorderWidth);
    /// Runs the release callback.
    virtual ~WindowSceneManager();
    WindowSceneManager(const WindowSceneManager&) = delete;
    WindowSceneManager& operator=(const WindowSceneManager&) = delete;

    // The scene. ----------------------------------------------------------------------------------

    /// Never null.
    UISceneManager* GetUISceneManager() const { return scene_.get(); }
    /// Despite its name, makes the calling thread the scene's UI thread.
    void InitUIData();
    /// The root stays with the caller. Null shows nothing.
    void SetUIRoot(UIComponentContainer* root);
    UIComponentContainer* GetUIRoot() const;
    void Resize(int width, int height);
    /// Despite its name, makes the host's objects and the root known to the accessibility client,
    /// and only if `update` is set.
    void UpdateRootView(jobject context, jobject content, UIComponent& root, bool update,
                        int value);
    void OnInternalInsetsChanged(const InternalInsetsInfo& insets);

    /// Has the window release this manager. The callback may run more than once.
    void SetReleaseCallback(std::function<void(WindowSceneManager*)> callback);
    void BeforeRelease();

    // Frames. -------------------------------------------------------------------------------------

    /// Stays with the caller, and may be null.
    void SetRenderTarget(RenderTarget* target);
    /// Whether any window shows it.
    bool HasOutput() const { return hasOutput_; }
    /// Asks for a frame.
    void PostRenderEvent();
    /// Measures, lays out and records what changed.
    void DoTraverseHierarchy();
    /// Takes the changed layers over.
    void Sync();
    /// Returns whether nothing below the scene will show through it in this frame.
    bool HidesAllBelow();
    /// Draws the scene, holding the SyncMutex.
    void Process();

    // Input. --------------------------------------------------------------------------------------

    /// Despite its name, dispatches the touch. See SceneEventManager.
    bool SetTouchEvent(const TouchEvent& event);
    void SetSubscribeCallback(std::shared_ptr<IMultiEventCallback>& callback);
    void NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event);

    /// Whether the last input was a touch or a rotation, and no key or mouse.
    bool IsInTouchMode() const { return touchMode_; }
    void SetTouchMode(bool touchMode) { touchMode_ = touchMode; }
    /// A smart window has a look of its own for the focus, and more ways to move it.
    bool IsSmartWindow() const { return smartWindow_; }
    void SetSmartWindow(bool smartWindow) { smartWindow_ = smartWindow; }

    /// A key is about to move the focus.
    void RecordTick() { focus_.RecordTick(); }

    WindowFocus& GetFocus() { return focus_; }
    CursorInView& GetCursorInView() { return cursorInView_; }
    WheelLock& GetWheelLock() { return wheelLock_; }

    // The window's services. Each does nothing until the window has set its hook. -----------------

    void SetRestartInputMethodCallback(std::function<void()> callback);
    void SetStartInputMethodCallback(std::function<void()> callback);
    void SetStopInputMethodCallback(std::function<void()> callback);
    void SetStartNotifyCallback(std::function<void(int)> callback);
    void SetHapticFeedbackSettingsCaller(std::function<bool()> caller);
    void SetUpdateMousePointerStyleCaller(const std::function<void(UIComponent*, int)>& caller);

    void RestartInputMethod();
    void StartInputMethod();
    void StopInputMethod();
    void StartNotifyFocus(int value);
    /// True without a hook.
    bool GetHapticFeedbackSystemSettings() const;
    void UpdateMousePointerStyle(UIComponent* component, int style);
    /// An Audio::SOUND_TYPE. Those of navigation are silent in touch mode.
    void PlaySound(int sound) const;

    void SetWindowVisibleRect(const RectT<int>& rect) { windowVisibleRect_ = rect; }
    /// False, with a log line, when the rectangle is empty.
    bool GetWindowVisibleRect(RectT<int>& rect) const;

private:
    std::unique_ptr<SceneManager> sceneManager_;
    // The host may give a window another one on any thread.
    std::atomic<bool> hasOutput_ = false;
    std::atomic<bool> outputIsNew_ = false;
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
    WheelLock wheelLock_;
    RectT<int> windowVisibleRect_;
};

}  // namespace KIVO::QOR
