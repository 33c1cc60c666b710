// Creation and destruction of a window, its two scenes, its background, and objects of the host.
#include "qorwindow/qor_window.h"

#include <list>
#include <utility>

#include "base/logger.h"
#include "base/time_stamp_logger.h"
#include "qor/accessibility/accessibility_client.h"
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

jobject ObjectOf(const std::optional<GlobalWrapper>& reference) {
    return reference ? reference->Get() : nullptr;
}

void KeepFirst(std::optional<GlobalWrapper>& reference, jobject object, JNIEnv* env) {
    if (env != nullptr && ObjectOf(reference) == nullptr) {
        reference.emplace(object);
    }
}

/// Keeps the object alive until the process ends.
void KeepForGood(std::optional<GlobalWrapper>& reference) {
    static auto& kept = *new std::list<GlobalWrapper>();
    if (reference) {
        kept.push_back(std::move(*reference));
    }
}

}  // namespace

std::mutex QORWindow::renderMutex_;
std::atomic<int> QORWindow::windowsWithContent_{0};

QORWindow::QORWindow(float density, int windowType) : density_(density), windowType_(windowType) {
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        // On the UI thread, no content can be attached between the check and the call.
        RunOnUiThread([director] {
            if (windowsWithContent_ == 0) {
                director->SetFrameEnabled(false);
            }
        });
    }
}

QORWindow::~QORWindow() {
    self_.Clear();
    DetachRendererThread();
    ResetRenderTarget();
    SetFrameCallback(nullptr);
    {
        const std::lock_guard lock(renderMutex_);
        *renderLink_ = nullptr;
    }
    viewRoot_.reset();
    if (contentScene_ != nullptr) {
        contentScene_->SetRestartInputMethodCallback({});
        contentScene_->SetStartInputMethodCallback({});
        contentScene_->SetStopInputMethodCallback({});
        contentScene_->SetStartNotifyCallback({});
    }
    SetContentScene(nullptr);
    ReleaseHostObjects();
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
    return static_cast<UIComponentContainer*>(uiComponentContainer_.Get());
}

UIComponentContainer* QORWindow::GetContentRoot() const {
    return contentScene_ != nullptr ? contentScene_->GetUIRoot() : nullptr;
}

bool QORWindow::SetContentLayout(UIComponentContainer* container) {
    const TrackedSection section("QORWindow::SetContentLayout");
    TimeStampLogger::makeTimeStamp("", "QORWindow::SetContentLayout");
    {
        const std::lock_guard lock(uiReadyMutex_);
        pendingContent_.emplace(container);
    }
    const auto attach = [self = SharedDataPointer<QORWindow>(this)] {
        return self && self->TakePendingContent() &&
               (!self->viewRootScene_ || self->SetContentLayoutInternal());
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
    const std::lock_guard lock(uiReadyMutex_);
    if (!pendingContent_) {
        return false;
    }
    const SharedDataPointer<UIComponent> content = *std::exchange(pendingContent_, std::nullopt);
    if (HasParent(content.Get())) {
        return false;
    }
    uiComponentContainer_ = content;
    return true;
}

bool QORWindow::SetContentLayoutInternal() {
    UIComponentContainer* content = GetContent();
    if (content == nullptr) {
        return false;
    }
    content->SetGroupInvalidate();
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
    scene->SetSmartWindow(smartWindow_);
    if (accessibilityFlag_ != FLAG_WITHOUT_ACCESSIBILITY) {
        UpdateRootView(*scene);
    }
    scene->SetStartNotifyCallback(startNotifyFocus_);
    scene->SetHapticFeedbackSettingsCaller(hapticFeedbackSettingsCaller_);
    scene->SetUpdateMousePointerStyleCaller(updateMousePointerStyleCaller_);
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
        scene.BeforeRelease();  // if another window shows the scene, it forgets it
        if (contentScene_ != nullptr) {
            contentScene_->GetUISceneManager()->GetEventManager()->CancelTouch();
        }
        SetContentScene(&scene);
    }
    scene.SetRestartInputMethodCallback(restartInputMethod_);
    scene.SetStartInputMethodCallback(startInputMethod_);
    scene.SetStopInputMethodCallback(stopInputMethod_);
}

void QORWindow::ForgetScene(WindowSceneManager* scene) {
    if (GetContent() == scene->GetUIRoot()) {
        uiComponentContainer_ = nullptr;
    }
    SetContentScene(nullptr);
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

void QORWindow::InitAfterSetContentLayout() {
    OnWindowSceneManagerChanged();
    RequestFrame();
}

void QORWindow::OnWindowSceneManagerChanged() {
    if (multiModel_ != nullptr && contentScene_ != nullptr) {
        multiModelRegistered_ = false;
    }
}

bool QORWindow::Load(int width, int height) {
    width_ = width;
    height_ = height;
    if (viewRootScene_ != nullptr) {
        viewRootScene_->Resize(width, height);
    } else {
        CreateViewRoot();
    }
    viewRoot_->SetWidth(width);
    viewRoot_->SetHeight(height);
    viewRootScene_->SetUIRoot(viewRoot_.get());
    TakePendingContent();
    return SetContentLayoutInternal();
}

void QORWindow::CreateViewRoot() {
    viewRoot_ = std::make_unique<UIViewRoot>();
    viewRoot_->SetPosition({0, 0});
    background_.SetShape(ShapeElement::RECTANGLE);
    if (!transparent_ && !backgroundColorSet_) {
        background_.SetColor(backgroundColor_);
    }
    viewRoot_->SetBackground(&background_);

    auto scene = std::make_unique<WindowSceneManager>(width_, height_, density_, windowType_, 0, 0);
    scene->InitUIData();
    const std::lock_guard lock(renderMutex_);
    viewRootScene_ = std::move(scene);
    SetRenderTargetOfScenes();
}

bool QORWindow::LoadAndDraw(int width, int height) {
    RunRenderStep([](QORWindow& window) {
        window.InitRenderTarget();
        window.UnlockFrame();
    });
    WaitUIFinish();
    const bool hasContent = Load(width, height);
    ScheduleDraw();
    RequestFrame();
    return hasContent;
}

void QORWindow::NotifyUIFinish() {
    const std::lock_guard lock(uiReadyMutex_);
    isUiReady_ = true;
    uiReadyCondition_.notify_all();
}

void QORWindow::WaitUIFinish(std::chrono::milliseconds timeout) {
    std::unique_lock lock(uiReadyMutex_);
    uiReadyCondition_.wait_for(lock, timeout, [this] { return isUiReady_; });
    isUiReady_ = true;  // so that later calls do not wait
}

// Background and position. ------------------------------------------------------------------------

void QORWindow::SetWindowTransparent(bool transparent) {
    transparent_ = transparent;
    background_.SetColor(transparent ? Colors::RgbPalette::Transparent() : backgroundColor_);
    if (viewRoot_ != nullptr) {
        viewRoot_->SetBackground(&background_);
    }
}

void QORWindow::SetBackgroundColor(uint8_t red, uint8_t green, uint8_t blue) {
    backgroundColor_.SetRed(red);
    backgroundColor_.SetGreen(green);
    backgroundColor_.SetBlue(blue);
    background_.SetColor(backgroundColor_);
    backgroundColorSet_ = true;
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

void QORWindow::SaveAbility(jobject ability, JNIEnv* env) {
    KeepFirst(ability_, ability, env);
}

void QORWindow::SaveContentView(jobject contentView, JNIEnv* env) {
    KeepFirst(contentView_, contentView, env);
}

jobject QORWindow::GetAbility() const {
    return ObjectOf(ability_);
}

jobject QORWindow::GetJavaWindow() const {
    return ObjectOf(javaWindow_);
}

void QORWindow::ReleaseHostObjects() {
    if (accessibilityFlag_ == FLAG_WITHOUT_ACCESSIBILITY) {
        // With this flag, the accessibility client is not told to release them. It may have got
        // them from NotifyBarrierFree, and still use them.
        KeepForGood(ability_);
        KeepForGood(contentView_);
        return;
    }
    AccessibilityClient::GetInstance()->ReleaseAbilityContext(GetAbility());
    AccessibilityClient::GetInstance()->ReleaseContentComponent(ObjectOf(contentView_));
}

void QORWindow::UpdateRootView(WindowSceneManager& scene) {
    if (UIComponentContainer* content = GetContent()) {
        scene.UpdateRootView(GetAbility(), ObjectOf(contentView_), *content, barrierFree_,
                             accessibilityFlag_);
    }
}

void QORWindow::NotifyBarrierFree(bool enabled) {
    barrierFree_ = enabled;
    if (contentScene_ == nullptr) {
        LogError("BF:QORWindow OnTop fail");
        return;
    }
    UpdateRootView(*contentScene_);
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
