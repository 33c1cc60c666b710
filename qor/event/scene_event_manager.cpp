/*
 * Brings touches to the components and gesture recognizers of a scene, and hands most other
 * requests to the objects that the scene owns or registers with. SetTouchEvent leads to
 * SetOldTouchEvent, which either runs DispatchTouch at once or has PostTouch queue a task that
 * calls SetOldTouchEvent again on the UI thread. InitUIData has to run before touches from other
 * threads can get through. The id of the UI thread is atomic and read without a lock, while the
 * handler needs handlerMutex_.
 */
#include "qor/event/scene_event_manager.h"

#include <thread>

#include "base/call_if_set.h"
#include "base/clock.h"
#include "base/logger.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/component/component_tree.h"
#include "qor/component/ui_component_container.h"
#include "qor/event/multimodal_subscriptions.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

namespace {

std::function<void()> exceptionCallback;

}  // namespace

SceneEventManager::SceneEventManager() : SceneEventManager(0, 0) {}

SceneEventManager::SceneEventManager(int width, int height)
    : uiThreadId_(GetThreadId()),
      componentTree_(std::make_unique<ComponentTree>()),
      sceneSize_{width, height},
      subscriptions_(std::make_unique<MultimodalSubscriptions>()) {}

SceneEventManager::~SceneEventManager() {
    // Runs while componentTree_ still exists, since the members are destroyed after this body.
    AccessibilityClient::GetInstance()->UnRegisterSceneEventManager(*this, *componentTree_);
}

bool SceneEventManager::Set(int width, int height) {
    sceneSize_ = {width, height};
    return true;
}

// ---- The UI thread

void SceneEventManager::InitUIData() {
    // A thread that already sees the new id waits for this lock in PostTouch, and so finds the new
    // handler too.
    std::lock_guard<std::mutex> lock(handlerMutex_);
    uiThreadId_ = GetThreadId();
    uiThreadHandler_ = ThreadHandler::Create();
}

uint64_t SceneEventManager::GetThreadId() {
    return std::hash<std::thread::id>()(std::this_thread::get_id());
}

bool SceneEventManager::CheckThread() const {
    // Read once, so that the log and the result agree even if InitUIData changes the id meanwhile.
    const uint64_t uiThreadId = uiThreadId_;
    const uint64_t threadId = GetThreadId();
    if (threadId != uiThreadId) {
        LogDebug("SceneEventManager::CheckThread mainThread:%u vs currentTread:%u",
                 static_cast<unsigned>(uiThreadId), static_cast<unsigned>(threadId));
    }
    return threadId == uiThreadId;
}

bool SceneEventManager::CheckThreadWithException() const {
    if (CheckThread()) {
        return true;
    }
    CallIfSet(exceptionCallback);
    return false;
}

void SceneEventManager::SetExceptionCallBack(const std::function<void()>& callback) {
    exceptionCallback = callback;
}

void SceneEventManager::PostRenderEvent() {
    if (!CheckThread()) {
        LogDebug("SceneEventManager, Please PostRenderEvent in UITread!");
        return;
    }
    // On a thread without a director, no frame is requested and nothing is logged.
    if (QORUIDirector* director = QORUIDirector::InstanceForThread()) {
        director->ScheduleDoFrame(/*force=*/false);
    }
}

// ---- Components

void SceneEventManager::SetUIRoot(UIComponentContainer* root) {
    componentTree_->SetUIRoot(root);
}

UIComponentContainer* SceneEventManager::GetUIRoot() const {
    return componentTree_->GetUIRoot();
}

bool SceneEventManager::AddComponent(UIComponent& component) {
    // A second call for the same component stops at the first test, so a single DelComponent is
    // enough.
    return componentTree_->ContainsComponent(component) || componentTree_->AddComponent(component);
}

bool SceneEventManager::DelComponent(UIComponent& component) {
    // A component that is not in the tree, such as a root known only from SetUIRoot, keeps its
    // touch.
    if (!componentTree_->ContainsComponent(component)) {
        return true;
    }
    touchEventDispatcher_.RemoveComponent(component);
    return componentTree_->DelComponent(component);
}

// ---- Accessibility

void SceneEventManager::UpdateRootComponent(jobject context, jobject content, UIComponent& root,
                                            int windowKind) {
    AccessibilityClient& client = *AccessibilityClient::GetInstance();
    client.RegisterAbilityContext(context);
    client.RegisterContentComponent(content, windowKind);
    client.RegisterSceneEventManager(*this, *componentTree_);
    client.SetUIRoot(root);
}

void SceneEventManager::SetBarrierfreeFocus(UIComponent& component, void* node) {
    if (component.GetBarrierfreeComponentId() == 0) {  // the id of the root
        LogDebug("BF: setBfFocus to rootcomponent");
    }
    barrierfreeFocus_ = node;
}

// ---- Voice commands and body gestures

void SceneEventManager::SetSubscribeCallback(const std::shared_ptr<IMultiEventCallback>& callback) {
    subscriptions_->SetSubscribeCallback(callback);
}

void SceneEventManager::SubscribeVoiceEvents(UIComponent& component,
                                             const VoiceSubscribeEvent& record) {
    subscriptions_->SubscribeVoiceEvents(component, record);
}

void SceneEventManager::UnsubscribeVoiceEvents(UIComponent& component) {
    subscriptions_->UnsubscribeVoiceEvents(component);
}

void SceneEventManager::SubscribeGestureEvents(UIComponent& component,
                                               const GestureSubscribeEvent& record) {
    subscriptions_->SubscribeGestureEvents(component, record);
}

void SceneEventManager::UnsubscribeGestureEvents(UIComponent& component) {
    subscriptions_->UnsubscribeGestureEvents(component);
}

void SceneEventManager::NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event) {
    subscriptions_->NotifyMultiModelEvent(std::move(event));
}

// ---- Touches

bool SceneEventManager::SetTouchEvent(const TouchEvent& event) {
    return event.action != TouchAction::IGNORED && SetOldTouchEvent(event);
}

bool SceneEventManager::SetOldTouchEvent(const TouchEvent& event) {
    // A posted touch comes through here again. If InitUIData has chosen another UI thread by then,
    // the touch is posted once more.
    if (CheckThread()) {
        return DispatchTouch(event);
    }
    PostTouch(event);
    return false;
}

bool SceneEventManager::DispatchTouch(const TouchEvent& event) {
    bool consumed = false;
    if (UIComponentContainer* root = GetUIRoot()) {
        // Updates the positions of the components: the previous touch may have moved them since the
        // last frame.
        root->Update();
        consumed = touchEventDispatcher_.Dispatch(*root, event);
    }
    // Gestures compete even if a component has consumed the touch or there is no root. The lifted
    // finger is cleared last, so that it is not yet cleared during the competition: for an up of
    // finger 2, the order is Dispatch, CompeteForGesture, Clear(2).
    touchEventManager_.CompeteForGesture(event, touchEventDispatcher_);
    if (const TouchPointer* lifted = event.GetChangedPointer(); lifted && IsUp(event.action)) {
        touchEventDispatcher_.Clear(lifted->id);
    }
    return consumed;
}

// Unlike SetTouchEvent, runs on the calling thread without checking it. The gestures get the
// cancel even if the scene has no root.
void SceneEventManager::CancelTouch() {
    TouchEvent cancel;
    cancel.action = TouchAction::CANCEL;
    cancel.time = SteadyClock::NowNs();
    if (UIComponentContainer* root = GetUIRoot()) {
        touchEventDispatcher_.Dispatch(*root, cancel);
    }
    touchEventManager_.CompeteForGesture(cancel, touchEventDispatcher_);
}

void SceneEventManager::PostTouch(const TouchEvent& event) {
    // Held until the task is posted, so that InitUIData cannot replace the handler during the
    // call.
    std::lock_guard<std::mutex> lock(handlerMutex_);
    if (uiThreadHandler_ == nullptr) {
        LogWarn("SceneEventManager::SetOldTouchEvent, uiThreadHandler_ is nullptr");
        return;
    }
    // The task has its own copy of the event, as the caller's may be gone when it runs. If the
    // manager has been released by then, `self` is null and the touch is dropped.
    uiThreadHandler_->PostTask([self = SharedDataPointer<SceneEventManager>(this), event] {
        if (self) {
            self->SetOldTouchEvent(event);
        }
    });
}

}  // namespace KIVO::QOR
