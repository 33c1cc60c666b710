// Creation and destruction of a window, its two scenes, its background, and objects of the host.
#include "qorwindow/qor_window.h"

#include <utility>

#include "base/logger.h"
#include "base/time_stamp_logger.h"
#include "qor/component/tracked_section.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/ui_view_root.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

constexpr const char* NO_CONTENT = "uiComponentContainer_ in QORWindow is null";

/// Returns whether the container has a parent, and then logs an error. Such a container can't be
/// the content, because the window that shows its parent would lose it.
bool HasParent(const UIComponent* container) {
    if (container == nullptr || container->GetParent() == nullptr) {
        return false;
    }
    LogError("The content of a window has a parent: %s", container->GetDescription());
    return true;
}

}  // namespace

std::mutex QORWindow::renderMutex_;
std::atomic<int> QORWindow::windowsWithContent_{0};

QORWindow::QORWindow(float density, int windowType) : density_(density), windowType_(windowType) {
    background_.SetColor(backgroundColor_);
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        // As long as no window has content, nothing needs frames. This is checked on the UI thread,
        // so that no content is attached between the check and the call.
        RunOnUiThread([director] {
            if (windowsWithContent_ == 0) {
                director->SetFrameEnabled(false);
            }
        });
    }
}

QORWindow::~QORWindow() {
    self_.Clear();           // posted tasks no longer find the window
    DetachRendererThread();  // forbids drawing
    ResetRenderTarget();
    SetFrameCallback(nullptr);
    {
        const std::lock_guard lock(renderMutex_);
        *renderLink_ = nullptr;  // render steps that are still waiting no longer find it either
    }
    backgroundRoot_.reset();
    if (contentScene_ != nullptr) {
        // The scene lives on with its other two callbacks, for haptic feedback and the mouse
        // pointer: the application may rely on them.
        contentScene_->SetRestartInputMethodCallback({});
        contentScene_->SetStartInputMethodCallback({});
        contentScene_->SetStopInputMethodCallback({});
        contentScene_->SetStartNotifyCallback({});
    }
    SetContentScene(nullptr);
    accessibility_.Release();
}

void QORWindow::Destroy(QORWindow* window) {
    if (window != nullptr) {
        window->StopRender();
        window->NotifyUIFinish();  // the UI thread may be waiting for content that will not come
        ReleaseOnUiThread(window);
    }
}

// Content and size. -------------------------------------------------------------------------------

UIComponentContainer* QORWindow::GetContent() const {
    return static_cast<UIComponentContainer*>(content_.Get());
}

UIComponentContainer* QORWindow::GetContentRoot() const {
    return contentScene_ != nullptr ? contentScene_->GetUIRoot() : nullptr;
}

bool QORWindow::SetContentLayout(UIComponentContainer* container) {
    const TrackedSection section("QORWindow::SetContentLayout");
    TimeStampLogger::makeTimeStamp(/*filePath=*/"", "QORWindow::SetContentLayout");
    pendingContent_.Set(container);
    // Before the first Load there is no background scene. That Load then attaches the content.
    const auto attach = [self = SharedDataPointer<QORWindow>(this)] {
        return self && self->TakePendingContent() &&
               (!self->backgroundScene_ || self->SetContentLayoutInternal());
    };
    QORUIDirector* director = QORUIDirector::GetExistingInstance();
    if (director == nullptr || director->IsUIThread()) {
        return attach();
    }
    // If a load is waiting on the UI thread, it attaches the content before this task runs.
    director->PostUIThread(attach);
    return true;
}

bool QORWindow::TakePendingContent() {
    const std::optional<PendingContent::Link> content = pendingContent_.Take();
    if (!content || HasParent(content->Get())) {
        return false;
    }
    content_ = *content;
    return true;
}

bool QORWindow::LoadAndDraw(int width, int height) {
    // Create the surface of a new output even if no content comes: callers may rely on that. With
    // content, the first frame would create it too.
    RunRenderStep([](QORWindow& window) {
        window.InitRenderTarget();
        window.UnlockFrame();  // lets RunRenderStep return
    });
    WaitUIFinish();  // waits until the content is set
    const bool hasContent = Load(width, height);
    ScheduleDraw();
    RequestFrame();  // callers may rely on a second frame, at the next tick
    return hasContent;
}

bool QORWindow::Load(int width, int height) {
    width_ = width;
    height_ = height;
    if (backgroundScene_ != nullptr) {
        backgroundScene_->Resize(width, height);
    } else {
        CreateBackgroundScene();
    }
    backgroundRoot_->SetWidth(width);
    backgroundRoot_->SetHeight(height);
    backgroundScene_->SetUIRoot(backgroundRoot_.get());
    TakePendingContent();  // if there is any; otherwise the present content stays
    return SetContentLayoutInternal();
}

void QORWindow::CreateBackgroundScene() {
    backgroundRoot_ = std::make_unique<UIViewRoot>();
    backgroundRoot_->SetPosition({0, 0});
    background_.SetShape(ShapeElement::RECTANGLE);
    backgroundRoot_->SetBackground(&background_);

    auto scene = std::make_unique<WindowSceneManager>(
        width_, height_, density_, windowType_, /*focusBorderColor=*/0, /*focusBorderWidth=*/0);
    scene->InitUIData();
    const std::lock_guard lock(renderMutex_);
    backgroundScene_ = std::move(scene);
    SetRenderTargetOfScenes();
}

bool QORWindow::SetContentLayoutInternal() {
    UIComponentContainer* content = GetContent();
    if (content == nullptr) {
        return false;
    }
    // 1. Get or create a scene of the window's size.
    content->SetGroupInvalidate();  // the next frame runs all draw tasks
    WindowSceneManager* scene = content->GetWindowSceneManager().get();
    const bool isNew = scene == nullptr;
    if (isNew) {
        scene = CreateSceneOf(*content, width_, height_);
    } else {
        scene->Resize(width_, height_);
    }
    if (scene == nullptr) {
        return false;
    }

    // 2. Pass the settings of the window on.
    scene->SetSmartWindow(smartWindow_);
    if (accessibility_.ReportsToClient()) {
        TellAccessibilityClient(*scene);
    }
    scene->SetStartNotifyCallback(startNotifyFocus_);
    scene->SetHapticFeedbackSettingsCaller(hapticFeedbackSettingsCaller_);
    scene->SetUpdateMousePointerStyleCaller(updateMousePointerStyleCaller_);

    // 3. Show the scene, and draw frames from now on.
    ShowScene(*scene);
    SetRootViewOnScreenOffset();
    if (isNew) {
        scene->SetUIRoot(content);
    }
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        director->SetFrameEnabled(true);
    }
    InitAfterSetContentLayout();
    return true;
}

void QORWindow::InitAfterSetContentLayout() {
    RequestFrame();
}

bool QORWindow::SetPreContentLayout(UIComponentContainer* container, int width, int height) {
    if (container == nullptr || HasParent(container)) {
        return false;
    }
    WindowSceneManager* scene = container->GetWindowSceneManager().get();
    if (scene != nullptr) {
        scene->Resize(width, height);
    } else {
        scene = CreateSceneOf(*container, width, height);
        if (scene == nullptr) {
            return false;
        }
        // Passes the position to the present content, and not to `container`. Callers may rely on
        // this.
        SetRootViewOnScreenOffset();
    }
    ShowScene(*scene);
    scene->SetUIRoot(container);
    return true;
}

WindowSceneManager* QORWindow::CreateSceneOf(UIComponentContainer& container, int width,
                                             int height) const {
    WindowSceneManager* scene = container.CreateWindowSceneManager(
        width, height, density_, windowType_, focusBorderColor_, focusBorderWidth_);
    if (scene != nullptr) {
        scene->InitUIData();
    }
    return scene;
}

void QORWindow::ShowScene(WindowSceneManager& scene) {
    if (&scene != contentScene_) {
        scene.BeforeRelease();  // if another window shows the scene, that window forgets it
        if (contentScene_ != nullptr) {
            // The old scene will not hear that the fingers on it are lifted.
            contentScene_->GetUISceneManager()->GetEventManager()->CancelTouch();
        }
        SetContentScene(&scene);
    }
    scene.SetRestartInputMethodCallback(restartInputMethod_);
    scene.SetStartInputMethodCallback(startInputMethod_);
    scene.SetStopInputMethodCallback(stopInputMethod_);
}

void QORWindow::SetContentScene(WindowSceneManager* scene) {
    const std::lock_guard lock(renderMutex_);
    if (WindowSceneManager* old = std::exchange(contentScene_, scene)) {
        old->SetReleaseCallback({});
        old->SetRenderTarget(nullptr);
        --windowsWithContent_;
    }
    if (scene != nullptr) {
        scene->SetReleaseCallback([this](WindowSceneManager* released) { ForgetScene(released); });
        ++windowsWithContent_;
    }
    SetRenderTargetOfScenes();
    repaintAll_ = true;  // the new scene does not know what the old one covered
}

void QORWindow::ForgetScene(WindowSceneManager* scene) {
    if (GetContent() == scene->GetUIRoot()) {
        content_ = nullptr;
    }
    SetContentScene(nullptr);
}

void QORWindow::TellAccessibilityClient(WindowSceneManager& scene) {
    if (UIComponentContainer* content = GetContent()) {
        accessibility_.ShowContent(scene, *content);
    }
}

// Background and position. ------------------------------------------------------------------------

void QORWindow::SetWindowTransparent(bool transparent) {
    transparent_ = transparent;
    background_.SetColor(transparent ? Colors::RgbPalette::Transparent() : backgroundColor_);
    if (backgroundRoot_ != nullptr) {
        backgroundRoot_->SetBackground(&background_);
    }
}

void QORWindow::SetBackgroundColor(uint8_t red, uint8_t green, uint8_t blue) {
    backgroundColor_.SetRed(red);
    backgroundColor_.SetGreen(green);
    backgroundColor_.SetBlue(blue);
    background_.SetColor(backgroundColor_);  // even in a transparent window: callers may rely on it
}

void QORWindow::SetWindowOffset(int x, int y) {
    offset_ = {x, y};
    SetRootViewOnScreenOffset();
}

void QORWindow::SetRootViewOnScreenOffset() {
    if (UIComponentContainer* content = GetContent()) {
        content->SetWindowOffset(offset_);
    }
}

// Settings for the content. -----------------------------------------------------------------------

void QORWindow::SetDefaultFocusBorderParams(int color, int width) {
    focusBorderColor_ = color;
    focusBorderWidth_ = width;
}

void QORWindow::SetRestartInputMethod(std::function<void()> hook) {
    restartInputMethod_ = std::move(hook);
}

void QORWindow::SetStartInputMethod(std::function<void()> hook) {
    startInputMethod_ = std::move(hook);
}

void QORWindow::SetStopInputMethod(std::function<void()> hook) {
    stopInputMethod_ = std::move(hook);
}

void QORWindow::SetStartNotifyFocus(std::function<void(int)> hook) {
    startNotifyFocus_ = std::move(hook);
}

void QORWindow::SetHapticFeedbackSettingsCaller(std::function<bool()> hook) {
    hapticFeedbackSettingsCaller_ = std::move(hook);
}

void QORWindow::SetUpdateMousePointerStyleCaller(std::function<void(UIComponent*, int)> hook) {
    updateMousePointerStyleCaller_ = std::move(hook);
}

// Objects and events of the host. -----------------------------------------------------------------

jobject QORWindow::GetJavaWindow() const {
    return javaWindow_ ? javaWindow_->Get() : nullptr;
}

void QORWindow::NotifyBarrierFree(bool enabled) {
    accessibility_.SetEnabled(enabled);
    if (contentScene_ == nullptr) {
        LogError("BF:QORWindow OnTop fail");
        return;
    }
    TellAccessibilityClient(*contentScene_);
}

void QORWindow::SetWindowVisibleRect(const RectT<int>& rect) {
    const UIComponentContainer* content = GetContent();
    if (content == nullptr) {
        LogError(NO_CONTENT);
    } else if (content->GetWindowSceneManager() == nullptr) {
        LogError("curManager in QORWindow::SetWindowVisibleRect is null");
    } else {
        content->GetWindowSceneManager()->SetWindowVisibleRect(rect);
    }
}

void QORWindow::NotifyWindowFocusChange(bool focused) {
    if (UIComponentContainer* content = GetContent()) {
        content->NotifyWindowFocusChange(focused);
    } else {
        LogError(NO_CONTENT);
    }
}

}  // namespace KIVO::QOR
