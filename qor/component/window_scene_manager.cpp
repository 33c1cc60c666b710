#include "qor/component/window_scene_manager.h"

#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/sync_mutex.h"
#include "qor/component/tracked_section.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/device/audio_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qorcoreui/scene/scene_manager.h"

namespace KIVO::QOR {
namespace {

/// Called when the window has a new size. In a page that scrolls, the length of a data container
/// depends on that size. But the specs from its parent may stay the same, and then it would not be
/// laid out again.
void RequestLayoutOfDataContainers(UIComponentContainer& container) {
    container.ForEachChild([](UIComponent& child) {
        if (IsInstanceOf<UIBaseDataComponent>(&child)) {
            child.RequestLayout();
        }
        if (auto* inner = QorDynamicCast<UIComponentContainer>(&child)) {
            RequestLayoutOfDataContainers(*inner);
        }
    });
}

}  // namespace

WindowSceneManager::WindowSceneManager(int width, int height, float density, int deviceType,
                                       int focusBorderColor, int focusBorderWidth)
    : sceneRenderer_(std::make_unique<SceneManager>()),
      scene_(std::make_unique<UISceneManager>(sceneRenderer_.get(), width, height)) {
    scene_->SetWindowSceneManager(this);
    scene_->InitEventManager(width, height);  // gives the size to the event manager too
    scene_->SetDensity(density);
    scene_->SetDeviceType(deviceType);
    scene_->SetFocusBorderColor(focusBorderColor);
    scene_->SetFocusBorderWidth(focusBorderWidth);
}

WindowSceneManager::~WindowSceneManager() {
    BeforeRelease();
    scene_.reset();  // first, because its root may still call the callbacks
}

// The scene. --------------------------------------------------------------------------------------

void WindowSceneManager::InitUIData() {
    scene_->GetEventManager()->InitUIData();
}

void WindowSceneManager::SetUIRoot(UIComponentContainer* root) {
    if (root != nullptr) {
        // Animations in the tree pause while this returns false.
        root->GetLayerGroup().SetOutputQuery([root] {
            const WindowSceneManager* window = root->GetWindowSceneManager().get();
            return window == nullptr || window->HasOutput();
        });
    }
    scene_->SetUIRoot(root);  // draws the first frame, whose listeners may destroy the root
    if (UIComponentContainer* currentRoot = GetUIRoot()) {
        // The root may outlive this manager, so the listener asks the root for its present one.
        currentRoot->SetInternalInsetsListener([currentRoot](const InternalInsetsInfo& insets) {
            const UISceneManager* scene = currentRoot->GetSceneManager();
            if (scene != nullptr && scene->GetWindowSceneManager() != nullptr) {
                scene->GetWindowSceneManager()->OnInternalInsetsChanged(insets);
            }
        });
    }
}

UIComponentContainer* WindowSceneManager::GetUIRoot() const {
    // While the destructor deletes the scene, the link to it is null already.
    return scene_ != nullptr ? scene_->GetUIRoot() : nullptr;
}

void WindowSceneManager::Resize(int width, int height) {
    const bool hasNewSize = width != scene_->GetWidth() || height != scene_->GetHeight();
    scene_->InitEventManager(width, height);  // sets the size of the scene
    if (UIComponentContainer* root = GetUIRoot()) {
        root->RequestLayout();
        if (hasNewSize) {
            RequestLayoutOfDataContainers(*root);
        }
    }
}

void WindowSceneManager::UpdateRootView(jobject context, jobject content, UIComponent& root,
                                        bool update, int windowKind) {
    if (update) {
        scene_->GetEventManager()->UpdateRootComponent(context, content, root, windowKind);
    }
}

void WindowSceneManager::OnInternalInsetsChanged(const InternalInsetsInfo& /*insets*/) {
    LogDebug("OnInternalInsetsChanged called");
}

void WindowSceneManager::SetReleaseCallback(std::function<void(WindowSceneManager*)> callback) {
    releaseCallback_ = std::move(callback);
}

void WindowSceneManager::BeforeRelease() {
    CallIfSet(releaseCallback_, this);
}

// Frames. -----------------------------------------------------------------------------------------

void WindowSceneManager::SetRenderTarget(RenderTarget* target) {
    sceneRenderer_->SetRenderTarget(target);
    hasOutput_ = target != nullptr;
    outputIsNew_ = true;
}

void WindowSceneManager::PostRenderEvent() {
    scene_->GetEventManager()->PostRenderEvent();
}

void WindowSceneManager::DoTraverseHierarchy() {
    if (UIComponentContainer* root = GetUIRoot()) {
        if (HasOutput() && outputIsNew_.exchange(false)) {
            // Animations pause while no window shows the scene. They go on when the positions of
            // their components are computed again.
            root->GetLayerGroup().InvalidatePosition();
        }
        root->TraverseHierarchy();
        // Components that have left the scene during a touch get a cancel now.
        scene_->GetEventManager()->GetTouchEventDispatcher().CancelDetached();
    }
}

void WindowSceneManager::Sync() {
    // The root may have been destroyed since the last frame.
    sceneRenderer_->SetRootLayer(scene_->GetRootLayer());
    sceneRenderer_->Sync();
}

bool WindowSceneManager::HidesAllBelow() {
    return sceneRenderer_->HidesAllBelow();
}

void WindowSceneManager::Process() {
    const std::lock_guard lock(SyncMutex::GetInstance());
    const TrackedSection section("WindowSceneManager::Process");
    const FunctionTrace trace("WindowSceneManager::Process");
    sceneRenderer_->Process();
}

// Input. ------------------------------------------------------------------------------------------

bool WindowSceneManager::SetTouchEvent(const TouchEvent& event) {
    const FunctionTrace trace("WindowSceneManager::SetTouchEvent");
    if (event.action == TouchAction::FIRST_DOWN) {
        wheelLock_.Unlock();  // the next turn of the wheel may scroll another component
    }
    return scene_->SetTouchEvent(event);
}

void WindowSceneManager::SetSubscribeCallback(std::shared_ptr<IMultiEventCallback>& callback) {
    LogDebug("MMI: WindowSceneManager SetSubscribeCallback.");
    scene_->SetSubscribeCallback(callback);
}

void WindowSceneManager::NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event) {
    LogDebug("MMI: WindowSceneManager NotifyMultiModelEvent.");
    scene_->NotifyMultiModelEvent(event);
}

// Services of the window. -------------------------------------------------------------------------

void WindowSceneManager::SetRestartInputMethodCallback(std::function<void()> callback) {
    restartInputMethod_ = std::move(callback);
}

void WindowSceneManager::SetStartInputMethodCallback(std::function<void()> callback) {
    startInputMethod_ = std::move(callback);
}

void WindowSceneManager::SetStopInputMethodCallback(std::function<void()> callback) {
    stopInputMethod_ = std::move(callback);
}

void WindowSceneManager::SetStartNotifyCallback(std::function<void(int)> callback) {
    startNotify_ = std::move(callback);
}

void WindowSceneManager::SetHapticFeedbackSettingsCaller(std::function<bool()> caller) {
    hapticFeedbackSettingsCaller_ = std::move(caller);
}

void WindowSceneManager::SetUpdateMousePointerStyleCaller(
    const std::function<void(UIComponent*, int)>& caller) {
    LogDebug("WindowSceneManager::SetUpdateMousePointerStyleCaller");
    updateMousePointerStyleCaller_ = caller;
}

void WindowSceneManager::RestartInputMethod() {
    CallIfSet(restartInputMethod_);
}

void WindowSceneManager::StartInputMethod() {
    CallIfSet(startInputMethod_);
}

void WindowSceneManager::StopInputMethod() {
    CallIfSet(stopInputMethod_);
}

void WindowSceneManager::StartNotifyFocus(int value) {
    CallIfSet(startNotify_, value);
}

bool WindowSceneManager::GetHapticFeedbackSystemSettings() const {
    return !hapticFeedbackSettingsCaller_ || CallIfSet(hapticFeedbackSettingsCaller_);
}

void WindowSceneManager::UpdateMousePointerStyle(UIComponent* component, int style) {
    if (updateMousePointerStyleCaller_) {
        LogDebug("WindowSceneManager updateMousePointerStyleCaller_");
        CallIfSet(updateMousePointerStyleCaller_, component, style);
    }
}

void WindowSceneManager::PlaySound(int sound) const {
    const bool navigation =
        sound >= Audio::SOUND_NAVIGATION_UP && sound <= Audio::SOUND_NAVIGATION_RIGHT;
    if (sound == Audio::SOUND_CLICK || (navigation && !touchMode_)) {
        Audio::AudioManager().PlaySound(static_cast<Audio::SOUND_TYPE>(sound));
    }
}

bool WindowSceneManager::GetWindowVisibleRect(RectT<int>& rect) const {
    rect = windowVisibleRect_;
    if (rect.IsEmpty()) {
        LogError("Invalid rect obtained in WindowSceneManager::GetWindowVisibleRect");
        return false;
    }
    return true;
}

}  // namespace KIVO::QOR
