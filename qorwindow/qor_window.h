#pragma once

#include <jni.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/device/subscribe_events.h"
#include "qor/element/shape_element.h"
#include "qorcoreui_adapter/geometry/vector2.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorwindow/accessibility_context.h"
#include "qorwindow/pending_content.h"

namespace KIVO::QOR {

class QORWindowMultiModel;
class RenderTarget;
class UIComponent;
class UIComponentContainer;
class UIViewRoot;
class VsyncCallback;
class WindowSceneManager;
struct KeyEvent;
struct MouseEvent;
struct RotationEvent;
struct TouchEvent;

/// A window of the host. It draws two scenes to one output: the background scene, which is its own,
/// and over it the content scene, which belongs to the content. The content is a container of the
/// host, and receives the input.
///
///     auto* window = new QORWindow(/*density=*/3, /*windowType=*/0);
///     window->CreateOutput(&ReceivePixels, 1080, 2340, 432, 936);
///     window->SetContentLayout(&content);
///     window->NotifyUIFinish();
///     window->LoadAndDraw(1080, 2340);  // later frames are drawn at the ticks of the display
///     QORWindow::Destroy(window);
///
/// How a container becomes the content:
/// 1. SetContentLayout stores it as pending, on any thread.
/// 2. On the UI thread, the pending container becomes the content: at once if SetContentLayout was
///    called there, otherwise in a task or in the next Load.
/// 3. Once the window has been loaded, SetContentLayoutInternal gives the content a scene of the
///    window's size, and shows that scene.
///
/// A frame:
/// 1. A tick calls ScheduleDraw on the UI thread. DoTraverseHierarchy measures, lays out and
///    records what has changed in both scenes.
/// 2. RunRenderStep posts DrawHoldingMutex to the render thread and makes the UI thread wait.
/// 3. DrawHoldingMutex copies the changes with SyncScenes. Then UnlockFrame lets the UI thread go
///    on.
/// 4. The render thread draws both scenes, and RenderFrame passes the pixels to the pixel function.
///
/// Only the UI thread may call a function, unless its comment says otherwise. The pixel function
/// and the window-blur listener run on the render thread. They must not call any window, because
/// some functions wait for that thread.
class QORWindow {
public:
    using PixelFunction = NativeWindowToJavaWin32::PixelFunction;

    /// A value for SaveFlag. Attaching content and destroying the window then do not tell the
    /// accessibility client.
    static constexpr int FLAG_WITHOUT_REPORTS = AccessibilityContext::FLAG_WITHOUT_REPORTS;
    static constexpr std::chrono::milliseconds CONTENT_TIMEOUT{5000};

    /// `density` is the number of pixels of 1 vp. `windowType` is the type of the device, such as
    /// DeviceType::WATCH.
    ///
    /// Disables the frames of all windows, unless one of these has content already. Attaching
    /// content enables them.
    QORWindow(float density, int windowType);
    /// Does not destroy the content and its scene.
    virtual ~QORWindow();
    QORWindow(const QORWindow&) = delete;
    QORWindow& operator=(const QORWindow&) = delete;

    /// Destroys the window on the UI thread. Any thread may call this. After the call, the pixel
    /// function is not called any more, and a load that waits for content stops waiting.
    static void Destroy(QORWindow* window);

    const SelfReference<QORWindow>& GetSelfReference() const { return self_; }

    // Content and size. ---------------------------------------------------------------------------

    /// Sets the content. The caller keeps the container and may destroy it at any time. If another
    /// window shows it, that window loses it. The first Load attaches the content; after that, this
    /// function does.
    ///
    /// Returns false if the container has a parent or can't be attached. Any thread may call this.
    /// From another than the UI thread it returns true, and the UI thread attaches later.
    bool SetContentLayout(UIComponentContainer* container);
    /// Tells WaitUIFinish that the content is set. Any thread may call this.
    void NotifyUIFinish() { pendingContent_.NotifyReady(); }

    /// Waits for the content as WaitUIFinish does, loads, and draws a frame. Returns the result of
    /// Load.
    bool LoadAndDraw(int width, int height);
    /// Waits for NotifyUIFinish, for at most `timeout`. Only the first call waits.
    void WaitUIFinish(std::chrono::milliseconds timeout = CONTENT_TIMEOUT) {
        pendingContent_.WaitUntilReady(timeout);
    }
    /// Creates or resizes both scenes, and attaches the content. Returns false if there is none.
    bool Load(int width, int height);

    /// Gives the container a scene of this size, lays it out, and shows that scene at once in place
    /// of the present one. But the container becomes the content only with SetContentLayout: a Load
    /// before that shows the old content again. Returns false if the container is null or has a
    /// parent, or if the scene can't be created.
    bool SetPreContentLayout(UIComponentContainer* container, int width, int height);

    /// Called when content has been attached. Requests a frame.
    void InitAfterSetContentLayout();
    /// Does nothing: on the desktop, a window is not registered with the service for voice commands
    /// and body gestures, and so does not have to register again.
    void OnWindowSceneManagerChanged() {}

    // Background and position. --------------------------------------------------------------------

    void SetWindowTransparent(bool transparent);
    /// Sets the colour behind the content. A transparent window shows it too, until the next call
    /// of SetWindowTransparent.
    void SetBackgroundColor(uint8_t red, uint8_t green, uint8_t blue);
    /// Sets the position of the window on the screen, in pixels.
    void SetWindowOffset(int x, int y);
    /// Passes the position to the content, if there is any.
    void SetRootViewOnScreenOffset();

    // Settings for the content. -------------------------------------------------------------------
    // They take effect when content is attached, which each Load does again.

    void SetIsSmartWindow(bool smartWindow) { smartWindow_ = smartWindow; }
    /// Takes effect only for content that has no scene yet.
    void SetDefaultFocusBorderParams(int color, int width);
    void SetRestartInputMethod(std::function<void()> hook);
    void SetStartInputMethod(std::function<void()> hook);
    void SetStopInputMethod(std::function<void()> hook);
    /// Nothing in the engine calls this hook.
    void SetStartNotifyFocus(std::function<void(int)> hook);
    void SetHapticFeedbackSettingsCaller(std::function<bool()> hook);
    void SetUpdateMousePointerStyleCaller(std::function<void(UIComponent*, int)> hook);

    // Objects and events of the host. -------------------------------------------------------------

    /// Stores the kind of window, for the accessibility client.
    void SaveFlag(int flag, JNIEnv* /*env*/ = nullptr) { accessibility_.SetWindowKind(flag); }
    // SaveAbility and SaveContentView store only the first object. Later calls do nothing.
    void SaveAbility(jobject ability, JNIEnv* env) { accessibility_.SetAbility(ability, env); }
    void SaveContentView(jobject contentView, JNIEnv* env) {
        accessibility_.SetContentView(contentView, env);
    }
    jobject GetAbility() const { return accessibility_.GetAbility(); }
    /// Stores the host's window object and keeps it alive, in place of the previous one.
    void SetJavaWindow(jobject window) { javaWindow_.emplace(window); }
    jobject GetJavaWindow() const;

    /// Called when accessibility is switched on or off. If it is on, makes the content known to the
    /// accessibility client.
    void NotifyBarrierFree(bool enabled);
    void SetWindowVisibleRect(const RectT<int>& rect);
    void NotifyWindowFocusChange(bool focused);

    // The output. ---------------------------------------------------------------------------------
    // Any thread may call these functions, but only one at a time. CreateOutput may be called by
    // several threads at once: the last output stays.

    /// Passes the frames to `function` from now on. They are scaled from the size of the window,
    /// `width` x `height`, to that of the buffer. All windows share the scale that was set last.
    /// Does nothing if the function is null or a length is below 1.
    void CreateOutput(PixelFunction function, int width, int height, int bufferWidth,
                      int bufferHeight);
    /// Draws the window at each tick from now on, and keeps `host` alive until StopRender. If the
    /// window is drawn already, this ignores `host`.
    void StartRender(jobject host = nullptr);
    /// Stops drawing and deletes the output. Waits for a frame that is being drawn.
    void StopRender();
    /// Despite its name, starts no thread: allows drawing.
    void AttachRendererThread() { attached_ = true; }
    /// Despite its name, stops no thread: forbids drawing.
    void DetachRendererThread() { attached_ = false; }

    /// Takes ownership of the target. Deletes it at once if drawing is forbidden.
    void SetRenderTarget(RenderTarget* target);
    RenderTarget* GetRenderTarget() const;
    /// Deletes the target and its native window.
    void ResetRenderTarget();

    // Frames. -------------------------------------------------------------------------------------

    /// Requests a frame if there is content.
    void PostRenderEvent();
    /// Updates both scenes and has the render thread draw them. Waits only until that thread has
    /// copied the changes.
    void ScheduleDraw();
    /// Measures, lays out and records what has changed in both scenes.
    void DoTraverseHierarchy();
    /// Copies the changes and draws both scenes, on the calling thread. Returns false if drawing is
    /// forbidden, or if the output or a scene is missing.
    bool Draw();

    // Input. --------------------------------------------------------------------------------------
    // The Dispatch functions return whether the event was consumed.

    bool DispatchTouchEvent(const TouchEvent& event);
    /// First stores which modifier keys are pressed, for all windows. This happens even if there is
    /// no content.
    bool DispatchKeyEvent(const KeyEvent& event);
    bool DispatchRotationEvent(const RotationEvent& event);
    /// If no component consumes an event of the primary button, dispatches it as a touch.
    bool DispatchMouseEvent(const MouseEvent& event);
    /// Despite its name, removes the focus only from a component that cannot have it in
    /// touch mode.
    void ClearComponentTreeFocus();

    // Voice commands and body gestures. -----------------------------------------------------------
    // A QORWindowMultiModel registers a window with the service for these events. On the desktop, a
    // window never has one, so it can't subscribe to any event.

    bool InitMultiModel() { return true; }
    void SetMultiModel(QORWindowMultiModel* /*model*/) {}
    void UnSetMultiModel() { multiModel_ = nullptr; }
    // With `subscribe` false, these two unsubscribe, and return true even if the service fails.
    bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records, bool subscribe);
    bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records, bool subscribe);

private:
    UIComponentContainer* GetContent() const;
    /// Returns the root of the content scene, or null.
    UIComponentContainer* GetContentRoot() const;

    /// Makes the pending content the content. Returns false if none is pending or it has a parent.
    bool TakePendingContent();
    void CreateBackgroundScene();
    /// Attaches the content: gives it a scene of the window's size, and shows that. Returns false
    /// if there is no content or the scene can't be created.
    bool SetContentLayoutInternal();
    /// Returns null if the scene can't be created.
    WindowSceneManager* CreateSceneOf(UIComponentContainer& container, int width, int height) const;
    /// Makes this the content scene. If another window shows it, that window loses it.
    void ShowScene(WindowSceneManager& scene);
    void SetContentScene(WindowSceneManager* scene);
    /// Called when the content scene is released, or when another window shows it.
    void ForgetScene(WindowSceneManager* scene);
    /// If accessibility is on, makes the content known to the accessibility client.
    void TellAccessibilityClient(WindowSceneManager& scene);

    static void RequestFrame();
    void UpdateFrameCallback(jobject host);
    void SetFrameCallback(std::shared_ptr<VsyncCallback> callback);

    /// Returns a task for the render thread. It runs the step under renderMutex_, or does nothing
    /// if the window has been destroyed.
    std::function<void()> RenderStep(std::function<void(QORWindow&)> step) const;
    /// Runs `step` on the render thread, before all tasks that are waiting there. Returns when the
    /// step calls UnlockFrame, so every path through the step has to call that. Does nothing if
    /// drawing is forbidden or the render thread does not run.
    void RunRenderStep(std::function<void(QORWindow&)> step);
    /// Despite its name, locks nothing: makes the UI thread wait for the render thread, until
    /// UnlockFrame lets it go on.
    void LockFrame();
    void UnlockFrame();

    // The caller of these functions holds renderMutex_.
    void InitRenderTarget();
    void SetRenderTargetOfScenes();
    bool DrawHoldingMutex();
    void SyncScenes();
    void ClearDirtyRegion();
    void RenderFrame();

    /// Returns the focused component of the content, or null.
    UIComponent* FindFocus() const;
    /// Requires a content scene. Shows or hides the default focus border, which is visible only
    /// outside touch mode.
    void SetTouchMode(bool on);

    /// Guards the render targets and scenes of all windows. While holding it, do not post a draw
    /// task: the render thread may lock its own mutex first, and then this one. Do not delete a
    /// WindowSceneManager either: its destructor locks this mutex.
    static std::mutex renderMutex_;
    static std::atomic<int> windowsWithContent_;

    SelfReference<QORWindow> self_{this};
    const float density_;
    const int windowType_;
    int width_ = 0;
    int height_ = 0;
    Vector2<int> offset_;

    PendingContent pendingContent_;
    SharedDataPointer<UIComponent> content_;

    ShapeElement background_;
    Colors::RgbColor backgroundColor_ = Colors::RgbPalette::White();
    bool transparent_ = false;
    std::unique_ptr<UIViewRoot> backgroundRoot_;

    // Change the members from here to repaintAll_ under renderMutex_ only.

    /// Render steps find the window through this link. It leads to null once the window is
    /// destroyed.
    const std::shared_ptr<QORWindow*> renderLink_ = std::make_shared<QORWindow*>(this);
    std::unique_ptr<WindowSceneManager> backgroundScene_;  // null before the first Load
    WindowSceneManager* contentScene_ = nullptr;           // owned by its root
    std::unique_ptr<NativeWindow> nativeWindow_;
    std::unique_ptr<RenderTarget> renderTarget_;
    bool repaintAll_ = false;

    std::mutex outputMutex_;             // locked while CreateOutput replaces the output
    std::atomic<bool> attached_{false};  // whether drawing is allowed
    std::shared_ptr<VsyncCallback> frameCallback_;
    std::atomic<bool> uiThreadWaits_{false};  // from RunRenderStep until UnlockFrame
    std::mutex frameMutex_;
    std::condition_variable frameCondition_;

    bool smartWindow_ = false;
    int focusBorderColor_ = 0;
    int focusBorderWidth_ = 0;
    std::function<void()> restartInputMethod_;
    std::function<void()> startInputMethod_;
    std::function<void()> stopInputMethod_;
    std::function<void(int)> startNotifyFocus_;
    std::function<bool()> hapticFeedbackSettingsCaller_;
    std::function<void(UIComponent*, int)> updateMousePointerStyleCaller_;

    AccessibilityContext accessibility_;
    std::optional<GlobalWrapper> javaWindow_;

    QORWindowMultiModel* multiModel_ = nullptr;
};

}  // namespace KIVO::QOR
