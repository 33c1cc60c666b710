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

/// One window of the host: its own scene with the background, the scene of the host's content on
/// top, the output that both are drawn to, and the way in for input.
///
///     auto* window = new QORWindow(3, 0);
///     window->CreateOutput(&ReceivePixels, 1080, 2340, 432, 936);
///     window->SetContentLayout(&content);
///     window->NotifyUIFinish();
///     window->LoadAndDraw(1080, 2340);  // further frames follow the display's ticks
///     QORWindow::Destroy(window);
///
/// It belongs to the UI thread, unless an operation says otherwise. The pixel function and the
/// window-blur listener run on the render thread, and must not call any window.
class QORWindow {
public:
    using PixelFunction = NativeWindowToJavaWin32::PixelFunction;

    /// For SaveFlag: the window stays out of the accessibility client's books.
    static constexpr int FLAG_WITHOUT_ACCESSIBILITY = 5;
    static constexpr std::chrono::milliseconds CONTENT_TIMEOUT{5000};

    /// Disables frames until there is content, unless another window shows some.
    QORWindow(float density, int windowType);
    /// The content and its scene stay with their owner.
    virtual ~QORWindow();
    QORWindow(const QORWindow&) = delete;
    QORWindow& operator=(const QORWindow&) = delete;

    /// From any thread. The pixel function is not called after it, and a load waits no longer for
    /// content; the window ends on the UI thread.
    static void Destroy(QORWindow* window);

    const SelfReference<QORWindow>& GetSelfReference() const { return self_; }

    // Content and size. ---------------------------------------------------------------------------

    /// The container stays with the caller and may end at any time; a window that showed it loses
    /// it. It is attached by the first load, or at once after that: false when this fails. Any
    /// thread may call; the UI thread attaches.
    bool SetContentLayout(UIComponentContainer* container);
    /// Gives the container a scene of this size ahead of time. It does not become the content.
    bool SetPreContentLayout(UIComponentContainer* container, int width, int height);
    /// Builds the scenes, or resizes them. False without content.
    bool Load(int width, int height);
    /// The host's load: waits for the content, loads, and draws a frame at once.
    bool LoadAndDraw(int width, int height);

    /// Ends the wait of WaitUIFinish: the content is set. Any thread may call.
    void NotifyUIFinish();
    /// Waits for NotifyUIFinish. Only the first call waits.
    void WaitUIFinish(std::chrono::milliseconds timeout = CONTENT_TIMEOUT);

    void InitAfterSetContentLayout();
    void OnWindowSceneManagerChanged();

    // Background and place. -----------------------------------------------------------------------

    void SetWindowTransparent(bool transparent);
    /// Shown also by a transparent window.
    void SetBackgroundColor(uint8_t red, uint8_t green, uint8_t blue);
    /// Where the window is on the screen.
    void SetWindowOffset(int x, int y);
    void SetRootViewOnScreenOffset();

    // What the next content is given. -------------------------------------------------------------

    void SetIsSmartWindow(bool smartWindow) { smartWindow_ = smartWindow; }
    void SetDefaultFocusBorderParams(int color, int width);
    void SetRestartInputMethod(std::function<void()> hook);
    void SetStartInputMethod(std::function<void()> hook);
    void SetStopInputMethod(std::function<void()> hook);
    void SetStartNotifyFocus(std::function<void(int)> hook);
    void SetHapticFeedbackSettingsCaller(std::function<bool()> hook);
    void SetUpdateMousePointerStyleCaller(std::function<void(UIComponent*, int)> hook);

    // The host's objects, and what the host reports. ----------------------------------------------

    /// The kind of window, for the accessibility client.
    void SaveFlag(int flag, JNIEnv* /*env*/ = nullptr) { accessibilityFlag_ = flag; }
    // SaveAbility and SaveContentView keep the first object that they are given.
    void SaveAbility(jobject ability, JNIEnv* env);
    void SaveContentView(jobject contentView, JNIEnv* env);
    jobject GetAbility() const;
    /// Keeps the object alive, in place of the one before.
    void SetJavaWindow(jobject window) { javaWindow_.emplace(window); }
    jobject GetJavaWindow() const;

    void NotifyBarrierFree(bool enabled);
    void SetWindowVisibleRect(const RectT<int>& rect);
    void NotifyWindowFocusChange(bool focused);

    // The output. Any thread may call these, one at a time. ---------------------------------------

    /// Frames of a window of `width` x `height` go to the function from now on, scaled to the
    /// buffer's size. All windows share the scale that was set last. A null function or a length
    /// below 1 changes nothing.
    void CreateOutput(PixelFunction function, int width, int height, int bufferWidth,
                      int bufferHeight);
    /// Has the window drawn with each tick. `host` is kept alive that long.
    void StartRender(jobject host = nullptr);
    /// Ends that and deletes the output, after the frame that is being drawn.
    void StopRender();
    // Despite their names, these two start and stop no thread: they allow and forbid drawing.
    void AttachRendererThread() { attached_ = true; }
    void DetachRendererThread() { attached_ = false; }

    /// Takes the target over. A window that is not attached deletes it at once.
    void SetRenderTarget(RenderTarget* target);
    RenderTarget* GetRenderTarget() const;
    void ResetRenderTarget();

    // A frame. ------------------------------------------------------------------------------------

    /// Asks for one.
    void PostRenderEvent();
    /// Traverses, has the render thread draw, and waits until that has taken the changes over.
    void ScheduleDraw();
    /// Measures, lays out and records what changed.
    void DoTraverseHierarchy();
    /// Takes the changes over and draws them, on the calling thread. False when the window is not
    /// attached, or lacks its output or a scene.
    bool Draw();

    // Input. True means consumed. -----------------------------------------------------------------

    bool DispatchTouchEvent(const TouchEvent& event);
    /// Writes the modifier flags that all windows share, also without content.
    bool DispatchKeyEvent(const KeyEvent& event);
    bool DispatchRotationEvent(const RotationEvent& event);
    /// What the primary button does and nobody consumes becomes a touch.
    bool DispatchMouseEvent(const MouseEvent& event);
    /// Despite its name, removes the focus only from a component that cannot have it in
    /// touch mode.
    void ClearComponentTreeFocus();

    // Voice and gestures. On the desktop a window takes no model, and subscribes to nothing. ------

    bool InitMultiModel() { return true; }
    void SetMultiModel(QORWindowMultiModel* /*model*/) {}
    void UnSetMultiModel() { multiModel_ = nullptr; }
    bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records, bool subscribe);
    bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records, bool subscribe);

private:
    UIComponentContainer* GetContent() const;
    /// The root of the content's scene.
    UIComponentContainer* GetContentRoot() const;
    /// The component in the content that has the focus.
    UIComponent* FindFocus() const;
    /// Needs a content scene. The focus border shows only outside touch mode.
    void SetTouchMode(bool on);
    bool TakePendingContent();
    bool SetContentLayoutInternal();
    void CreateViewRoot();
    /// Null when it cannot be made.
    WindowSceneManager* CreateSceneOf(UIComponentContainer& container, int width, int height) const;
    void UpdateRootView(WindowSceneManager& scene);
    void ShowScene(WindowSceneManager& scene);
    void ForgetScene(WindowSceneManager* scene);
    void SetContentScene(WindowSceneManager* scene);
    void ReleaseHostObjects();

    static void RequestFrame();
    void UpdateFrameCallback(jobject host);
    void SetFrameCallback(std::shared_ptr<VsyncCallback> callback);

    /// A task for the render thread. It runs the step under renderMutex_, if the window still
    /// lives.
    std::function<void()> RenderStep(std::function<void(QORWindow&)> step) const;
    // The frame lock: RunRenderStep sets the flag, posts a step before all that waits there, and
    // waits in LockFrame until the step calls UnlockFrame.
    void RunRenderStep(std::function<void(QORWindow&)> step);
    void SetLockFlag() { frameLocked_ = true; }
    void ResetLockFlag() { frameLocked_ = false; }
    /// Despite its name, locks nothing: waits for UnlockFrame, if the lock flag is set.
    void LockFrame();
    void UnlockFrame();

    // With renderMutex_ held:
    void InitRenderTarget();
    void SetRenderTargetOfScenes();
    bool DrawLocked();
    void SyncScenes();
    void ClearDirtyRegion();
    void RenderFrame();

    /// Guards the render targets and scenes of all windows. While holding it, post no draw task:
    /// the render thread takes its own mutex first, and then this one. Delete no
    /// WindowSceneManager: its destructor takes this mutex.
    static std::mutex renderMutex_;
    static std::atomic<int> windowsWithContent_;

    SelfReference<QORWindow> self_{this};
    const float density_;
    const int windowType_;
    int width_ = 0;
    int height_ = 0;
    Vector2<int> offset_;

    ShapeElement background_;
    Colors::RgbColor backgroundColor_ = Colors::RgbPalette::White();
    bool backgroundColorSet_ = false;
    bool transparent_ = false;
    std::unique_ptr<UIViewRoot> viewRoot_;
    SharedDataPointer<UIComponent> uiComponentContainer_;

    std::mutex uiReadyMutex_;  // guards pendingContent_ and isUiReady_
    std::condition_variable uiReadyCondition_;
    std::optional<SharedDataPointer<UIComponent>> pendingContent_;  // on its way to the UI thread
    bool isUiReady_ = false;

    // Change these members, up to repaintAll_, under renderMutex_ only.
    const std::shared_ptr<QORWindow*> renderLink_ = std::make_shared<QORWindow*>(this);
    std::unique_ptr<WindowSceneManager> viewRootScene_;
    WindowSceneManager* contentScene_ = nullptr;  // its root owns it
    std::unique_ptr<NativeWindow> nativeWindow_;
    std::unique_ptr<RenderTarget> renderTarget_;
    bool repaintAll_ = false;

    std::atomic<bool> attached_{false};
    std::shared_ptr<VsyncCallback> frameCallback_;
    std::atomic<bool> frameLocked_{false};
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

    int accessibilityFlag_ = 0;
    bool barrierFree_ = false;
    std::optional<GlobalWrapper> javaWindow_;
    std::optional<GlobalWrapper> ability_;
    std::optional<GlobalWrapper> contentView_;

    QORWindowMultiModel* multiModel_ = nullptr;
    bool multiModelRegistered_ = false;
};

}  // namespace KIVO::QOR
