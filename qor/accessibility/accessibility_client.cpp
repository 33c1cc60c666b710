#include "qor/accessibility/accessibility_client.h"

#include <utility>

#include "base/logger.h"
#include "qor/component/component_tree.h"
#include "qor/component/ui_component_container.h"
#include "qor/event/scene_event_manager.h"

namespace KIVO::QOR {

AccessibilityClient* AccessibilityClient::GetInstance() {
    return DelayedRefSingleton<AccessibilityClient>::GetInstance();
}

AccessibilityClient::AccessibilityClient()
    : dispatcher_([this](const BarrierfreeEvent& event) { SendBarrierfreeSyncEvent(event); }) {
    // The service sends its requests to the BarrierfreeAbilityClient, which calls these functions.
    BarrierfreeAbilityClient& receiver = BarrierfreeAbilityClient::GetInstance();
    receiver.fillNodeInfo = std::bind_front(&AccessibilityClient::FillBarrierfreeNodeInfo, this);
    receiver.performAction = std::bind_front(&AccessibilityClient::PerformBarrierfreeAction, this);
    LogDebug("BF:Client");
}

// Registration. -----------------------------------------------------------------------------------

void AccessibilityClient::RegisterSceneEventManager(SceneEventManager& manager,
                                                    ComponentTree& tree) {
    LogDebug("BF:Client Register");
    eventManager_ = &manager;
    componentTree_ = &tree;
}

void AccessibilityClient::UnRegisterSceneEventManager(SceneEventManager& manager,
                                                      ComponentTree& tree) {
    LogDebug("BF:Client UnRegister");
    if (eventManager_ == &manager) {
        LogDebug("BF:Client UnRegister eventManager");
        eventManager_ = nullptr;
    }
    if (componentTree_ == &tree) {
        LogDebug("BF:Client UnRegister componentTree");
        componentTree_ = nullptr;
    }
    focused_ = nullptr;
}

void AccessibilityClient::RegisterAbilityContext(jobject context) {
    LogDebug("BF:Client register new ability");
    const std::lock_guard lock(contextMutex_);
    context_ = context;
    if (context == nullptr) {
        LogError("BF:Client Context is null");
        return;
    }
    service_ = serviceSource_(context);
}

void AccessibilityClient::ReleaseAbilityContext(jobject context) {
    LogDebug("BF:Client release old ability");
    const std::lock_guard lock(contextMutex_);
    if (context == context_) {
        LogDebug("BF:Client release old ability success");
        context_ = nullptr;
        service_ = nullptr;
    }
}

void AccessibilityClient::RegisterContentComponent(jobject content, int windowKind) {
    LogDebug("BF:Client register new contentComponent");
    const std::lock_guard lock(contentMutex_);
    content_ = content;
    windowKind_ = windowKind;
}

void AccessibilityClient::ReleaseContentComponent(jobject content) {
    LogDebug("BF:Client release old contentComponent");
    const std::lock_guard lock(contentMutex_);
    if (content == content_) {
        LogDebug("BF:Client release contentComponent success");
        content_ = nullptr;
    }
}

void AccessibilityClient::SetServiceSource(std::function<Service(jobject)> source) {
    const std::lock_guard lock(contextMutex_);
    serviceSource_ = std::move(source);
}

// Components. -------------------------------------------------------------------------------------

void AccessibilityClient::SetUIRoot(UIComponent& root) {
    focused_ = nullptr;
    ComponentTree* tree = componentTree_;
    if (tree == nullptr) {
        LogError("BF:Client SetUIRoot componentTree is null");
        return;
    }
    rootId_ = static_cast<int64_t>(root.GetUniqueId());
    if (root.GetBarrierfreeComponentId() != NO_COMPONENT_ID) {
        tree->EraseBarrierfreeComponent(root.GetBarrierfreeComponentId());
    }
    if (UIComponent* previousRoot = GetBarrierfreeComponent(ROOT_COMPONENT_ID)) {
        LogError("BF:Client SetUIRoot already has rootComponentContainer");
        // If the previous root kept this id, its removal from the scene would also remove the entry
        // of the new root.
        previousRoot->SetBarrierfreeComponentId(NO_COMPONENT_ID);
    }
    tree->EraseBarrierfreeComponent(ROOT_COMPONENT_ID);
    tree->InsertBarrierfreeComponent(ROOT_COMPONENT_ID, root);
    root.SetBarrierfreeComponentId(ROOT_COMPONENT_ID);
}

UIComponent* AccessibilityClient::GetRootComponent() const {
    const SceneEventManager* manager = eventManager_;
    if (manager == nullptr) {
        LogDebug("BF:GetRootComponent eventManager is null");
        return nullptr;
    }
    return manager->GetUIRoot();
}

UIComponent* AccessibilityClient::GetBarrierfreeComponent(int id) const {
    const ComponentTree* tree = componentTree_;
    return tree != nullptr ? tree->GetComponentByBarrierfreeComponentId(id) : nullptr;
}

void AccessibilityClient::SetFocusedComponent(UIComponent* component) {
    focused_ = component;
}

// To the service. ---------------------------------------------------------------------------------

bool AccessibilityClient::IsEnable() {
    const std::lock_guard lock(contextMutex_);
    if (context_ == nullptr) {
        return false;
    }
    if (service_ == nullptr) {
        service_ = serviceSource_(context_);
        enabled_ = service_ != nullptr && service_->IsAccessibilityEnabled();
    } else if (std::exchange(newFrame_, false)) {  // asks again after each MarkNewFrame
        enabled_ = service_->IsAccessibilityEnabled();
    }
    return enabled_;
}

void AccessibilityClient::SendBarrierfreeAsyncEvent(std::unique_ptr<BarrierfreeEvent>& event) {
    dispatcher_.SendBarrierfreeEvent(std::move(event));
}

void AccessibilityClient::SendBarrierfreeSyncEvent(const BarrierfreeEvent& event) {
    const std::lock_guard lock(contextMutex_);
    if (context_ == nullptr) {
        LogError("BF:Client Context is null(0x%x)", event.type);
        return;
    }
    if (service_ == nullptr) {
        service_ = serviceSource_(context_);
        // Logged even if the lookup has found the service: it was null before.
        LogError("BF:SendBarrierfreeSyncEvent accessibilityService_ is null");
    }
    if (service_ == nullptr) {
        return;
    }
    // The event of a toast is sent from any kind of window, and always without `content_`.
    if (event.IsToast()) {
        if (!service_->SendBarrierfreeEvent(event, context_)) {
            LogError("BF:SendBarrierfreeSyncEvent Toast Dialog Client SendEvent fail(0x%x)",
                     event.type);
        }
        return;
    }
    const std::lock_guard contentLock(contentMutex_);
    if (windowKind_ == COMMON_DIALOG &&
        !service_->SendBarrierfreeEvent(event, context_, content_)) {
        LogError("BF:Common Dialog Client SendEvent fail(0x%x)", event.type);
    }
    if (windowKind_ == NORMAL_WINDOW && !service_->SendBarrierfreeEvent(event, context_)) {
        LogError("BF:Normal window Client SendEvent fail(0x%x)", event.type);
    }
}

// From the service. -------------------------------------------------------------------------------

bool AccessibilityClient::IsOnUiThread() const {
    const SceneEventManager* manager = eventManager_;
    return manager != nullptr && manager->CheckThread();
}

UIComponent* AccessibilityClient::EnsureRootId() {
    UIComponent* root = GetRootComponent();
    if (root != nullptr && root->GetBarrierfreeComponentId() != ROOT_COMPONENT_ID) {
        LogDebug("BF:Client FillNodeInfo rootComponent is:%d", root->GetBarrierfreeComponentId());
        SetUIRoot(*root);
    }
    return root;
}

bool AccessibilityClient::FillBarrierfreeNodeInfo(BarrierfreeNodeInfo& info) {
    const int id = info.componentId;
    if (componentTree_ == nullptr) {
        LogDebug("BF:Client FillNodeInfo componentTree is null(%u)", id);
        return false;
    }
    if (!IsOnUiThread()) {
        LogError("BF:Client FillBarrierfreeNodeInfo not in UIThread (%u)", id);
        return false;
    }
    UIComponent* component = id == ROOT_COMPONENT_ID ? EnsureRootId() : GetBarrierfreeComponent(id);
    if (component == nullptr) {
        if (id == ROOT_COMPONENT_ID) {
            LogError("BF:Client FillNodeInfo rootComponentContainer is null(%u)", id);
        } else {
            LogDebug("BF:Client FillNodeInfo component is still null(%u)", id);
        }
        return false;
    }
    component->FillBarrierfreeNodeInfo(info);
    return true;
}

bool AccessibilityClient::PerformBarrierfreeAction(BarrierfreeAction& action) {
    if (componentTree_ == nullptr) {
        LogDebug("BF:Client PerformAction componentTree is null.");
        return false;
    }
    if (action.componentId == NO_COMPONENT_ID) {
        LogDebug("BF:Client PerformAction invalid barrierfree componentId");
        return false;
    }
    if (!IsOnUiThread()) {
        LogError("BF:Client PerformAction not in UIThread (0x%x, id=%d)", action.type,
                 action.componentId);
        return false;
    }
    UIComponent* component = GetBarrierfreeComponent(action.componentId);
    if (component == nullptr) {
        LogDebug("BF:Client PerformAction component is null");
        return false;
    }
    return component->PerformBarrierfreeAction(action);
}

}  // namespace KIVO::QOR
