// What a component tells the accessibility service.
//
// SendBarrierfreeEvent calls the delegate. By default, that calls SendBarrierfreeEventImpl:
//
// 1. InitBarrierfreeEvent describes the component in the event.
// 2. DispatchBarrierfreeEvent collects texts from the component and those below it, for some types
//    of events. FillDispatchBarrierfreeEvent adds those of one component.
// 3. The event goes up through the ancestors. At the root it is sent to the AccessibilityClient.

#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/accessibility/accessibility_client.h"
#include "qor/accessibility/barrierfree_delegate.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/event/scene_event_manager.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR {
namespace {

/// The events that gather texts from the subtree of their source.
constexpr int DISPATCHED_TYPES = BarrierfreeEvent::CLICKED | BarrierfreeEvent::LONG_CLICKED |
                                 BarrierfreeEvent::VALUE_CHANGED | BarrierfreeEvent::FOCUSED |
                                 BarrierfreeEvent::TEXT_CHANGED |
                                 BarrierfreeEvent::BARRIERFREE_FOCUSED;

AccessibilityClient& Client() {
    return *AccessibilityClient::GetInstance();
}

/// Returns the component's delegate, or else one that only calls the component. Keep the pointer
/// while the delegate runs: a listener may set another delegate.
std::shared_ptr<BarrierfreeDelegate> DelegateOf(const UIComponent& component) {
    std::shared_ptr<BarrierfreeDelegate> delegate = component.GetBarrierfreeDelegate();
    return delegate != nullptr ? delegate : std::make_shared<BarrierfreeDelegate>();
}

/// Lets each ancestor of `source`, except for the root, add to the event or drop it. If none drops
/// it, sends the event to the client.
void SendAndFillBarrierfreeEvent(UIComponent& source, std::unique_ptr<BarrierfreeEvent>& event) {
    UIComponent* child = &source;
    while (UIComponent* parent = child->GetParent()) {
        if (event == nullptr) {
            LogDebug("BF:SendEvent event is null");
            return;
        }
        const bool isRoot = parent->GetParent() == nullptr;
        if (isRoot) {
            LogDebug("BF:SendEvent(0x%x)", event->type);
            Client().SendBarrierfreeAsyncEvent(event);
            return;
        }
        if (!parent->FillBarrierfreeEventByParentImpl(*child, event)) {
            return;
        }
        child = parent;
    }
}

}  // namespace

struct UIComponent::BarrierfreeState {
    std::wstring description;
    std::shared_ptr<BarrierfreeDelegate> delegate;
    BarrierfreeFocusCallback onFocus;
    // Both are null until an event is posted.
    std::unique_ptr<ThreadHandler> handler;
    std::shared_ptr<ThreadLooperMessage> postedEvent;
};

std::atomic<int> UIComponent::currentBarrierfreeComponentId_{
    AccessibilityClient::ROOT_COMPONENT_ID + 1};

// Settings. ---------------------------------------------------------------------------------------

UIComponent::BarrierfreeState& UIComponent::GetOrCreateBarrierfreeState() {
    if (barrierfree_ == nullptr) {
        barrierfree_ = std::make_shared<BarrierfreeState>();
    }
    return *barrierfree_;
}

bool UIComponent::IsAccessibility() const {
    for (const UIComponent* each = this; each != nullptr; each = each->GetParent()) {
        if (each->accessibilityMode_ == ACCESSIBILITY_DISABLE) {
            return false;
        }
    }
    return true;
}

void UIComponent::SetBarrierfreeDescription(std::wstring description) {
    GetOrCreateBarrierfreeState().description = std::move(description);
}

std::wstring UIComponent::GetBarrierfreeDescription() const {
    return barrierfree_ != nullptr ? barrierfree_->description : std::wstring();
}

void UIComponent::SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate) {
    GetOrCreateBarrierfreeState().delegate = std::move(delegate);
}

std::shared_ptr<BarrierfreeDelegate> UIComponent::GetBarrierfreeDelegate() const {
    return barrierfree_ != nullptr ? barrierfree_->delegate : nullptr;
}

void UIComponent::SetBarrierfreeFocusCallback(BarrierfreeFocusCallback callback) {
    GetOrCreateBarrierfreeState().onFocus = std::move(callback);
}

void UIComponent::CancelPostedBarrierfreeEvent() {
    if (barrierfree_ != nullptr && barrierfree_->postedEvent != nullptr) {
        barrierfree_->handler->CancelTask(barrierfree_->postedEvent);
    }
}

bool UIComponent::AccessibilityCheck(const char* where) const {
    if (!Client().IsEnable()) {
        return false;
    }
    if (sceneManager_ == nullptr) {
        LogError("BF:%s %s is not in scene", where, GetDescription());
    }
    return sceneManager_ != nullptr;
}

bool UIComponent::AccessibilityCheck(const BarrierfreeEvent* event, const char* where) const {
    if (!Client().IsEnable() || event == nullptr) {
        return false;
    }
    if (sceneManager_ == nullptr) {
        LogError("BF:%s %s type(0x%x) skip", where, GetDescription(), event->type);
    }
    return sceneManager_ != nullptr;
}

// Sending events. ---------------------------------------------------------------------------------

void UIComponent::SendBarrierfreeEvent(int type, bool force) {
    auto event = std::make_unique<BarrierfreeEvent>();
    event->type = type;
    if (type == BarrierfreeEvent::HOST_TOAST) {
        event->type = BarrierfreeEvent::TOAST;
        event->className = BarrierfreeEvent::TOAST_CLASS_NAME;
    }
    SendBarrierfreeEvent(event, force);
}

void UIComponent::SendBarrierfreeEvent(std::unique_ptr<BarrierfreeEvent>& event, bool force) {
    lastBarrierfreeEventWasToast_ = event != nullptr && event->IsToast();
    if (!AccessibilityCheck(event.get(), __func__) || (!force && !IsAccessibility())) {
        return;
    }
    LogDebug("BF:%s %s type(0x%x)", __func__, GetDescription(), event->type);
    DelegateOf(*this)->SendBarrierfreeEvent(*this, event);
}

void UIComponent::PostBarrierfreeEvent(int type, long long delayNs) {
    if (!AccessibilityCheck(__func__)) {
        return;
    }
    BarrierfreeState& state = GetOrCreateBarrierfreeState();
    if (state.postedEvent == nullptr) {
        state.handler = ThreadHandler::Create();
        state.postedEvent =
            state.handler->CreateTask([self = SharedDataPointer<UIComponent>(this)](int posted) {
                if (self) {
                    self->SendBarrierfreeEvent(posted, /*force=*/true);
                }
            });
    }
    state.handler->PostTask(delayNs, state.postedEvent, type);
}

void UIComponent::AnnounceAccessibility(const std::wstring& text) {
    if (!Client().IsEnable()) {
        return;
    }
    auto event = std::make_unique<BarrierfreeEvent>();
    event->type = BarrierfreeEvent::ANNOUNCEMENT;
    lastBarrierfreeEventWasToast_ = false;
    InitBarrierfreeEventImpl(*event);
    event->description = text;
    LogDebug("BF:SendEvent (0x%x)", event->type);
    Client().SendBarrierfreeAsyncEvent(event);
}

bool UIComponent::RequestBarrierfreeFocus() {
    if (!IsShown() || barrierfreeFocused_) {
        return false;
    }
    barrierfreeFocused_ = true;  // stays set: the component asks for the focus only once
    sceneManager_->GetEventManager()->SetBarrierfreeFocus(*this, /*node=*/nullptr);
    SendBarrierfreeEvent(BarrierfreeEvent::BARRIERFREE_FOCUSED, /*force=*/false);
    return true;
}

void UIComponent::ReportHiddenToBarrierfree() {
    if (Client().GetFocusedComponent() == this) {
        SendBarrierfreeEvent(BarrierfreeEvent::BARRIERFREE_FOCUS_CLEARED, /*force=*/false);
    }
}

// Functions that call the delegate. ---------------------------------------------------------------

void UIComponent::InitBarrierfreeEvent(BarrierfreeEvent& event) {
    if (AccessibilityCheck(&event, __func__)) {
        DelegateOf(*this)->InitBarrierfreeEvent(*this, event);
    }
}

bool UIComponent::DispatchBarrierfreeEvent(BarrierfreeEvent& event) {
    return AccessibilityCheck(&event, __func__) &&
           DelegateOf(*this)->DispatchBarrierfreeEvent(*this, event);
}

void UIComponent::FillDispatchBarrierfreeEvent(BarrierfreeEvent& event) {
    if (AccessibilityCheck(&event, __func__)) {
        DelegateOf(*this)->FillDispatchBarrierfreeEvent(*this, event);
    }
}

std::shared_ptr<BarrierfreeNodeProvider> UIComponent::GetBarrierfreeNodeProvider() {
    return AccessibilityCheck(__func__) ? DelegateOf(*this)->GetBarrierfreeNodeProvider(*this)
                                        : nullptr;
}

void UIComponent::FillBarrierfreeNodeInfo(BarrierfreeNodeInfo& info) {
    if (AccessibilityCheck(__func__)) {
        DelegateOf(*this)->FillBarrierfreeNodeInfo(*this, info);
    }
}

void UIComponent::InitBarrierfreeNodeInfo(BarrierfreeNodeInfo& info) {
    if (AccessibilityCheck(__func__)) {
        DelegateOf(*this)->InitBarrierfreeNodeInfo(*this, info);
    }
}

bool UIComponent::PerformBarrierfreeAction(BarrierfreeAction& action) {
    return AccessibilityCheck(__func__) &&
           DelegateOf(*this)->PerformBarrierfreeAction(*this, action);
}

// What the delegate calls by default. -------------------------------------------------------------

void UIComponent::SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) {
    if (!AccessibilityCheck(event.get(), __func__)) {
        return;
    }
    InitBarrierfreeEvent(*event);
    if ((event->type & DISPATCHED_TYPES) != 0) {
        DispatchBarrierfreeEvent(*event);
    }
    SendAndFillBarrierfreeEvent(*this, event);
}

void UIComponent::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    if (event.IsToast()) {
        // No text is gathered for a toast later: its type is not one of DISPATCHED_TYPES.
        FillDispatchBarrierfreeEventImpl(event);
        if (event.text.empty()) {
            LogError("BF:InitBarrierfreeEventImpl event->GetText() is empty");
        }
    } else {
        event.className = GetClassName();
    }
    event.componentId = barrierfreeComponentId_;
    event.enabled = IsEnabled();
    event.description = GetBarrierfreeDescription();
}

bool UIComponent::DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    FillDispatchBarrierfreeEvent(event);
    return false;  // go on collecting texts
}

void UIComponent::FillBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    if (const std::shared_ptr<BarrierfreeNodeProvider> provider = GetBarrierfreeNodeProvider()) {
        // HOST_ID stands for this component, and not for one of its parts.
        provider->FillBarrierfreeNodeInfo(BarrierfreeNodeProvider::HOST_ID, info);
    } else {
        InitBarrierfreeNodeInfo(info);
    }
}

void UIComponent::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    info.componentId = barrierfreeComponentId_;
    info.virtualId = BarrierfreeNodeProvider::HOST_ID;
    if (GetParent() != nullptr) {
        info.parentId = GetParent()->GetBarrierfreeComponentId();
    }
    info.description = GetBarrierfreeDescription();
    info.name = GetName();
    info.className = GetClassName();
    const UILayerGroup& layers = GetLayerGroup();
    info.width = layers.GetWidth();
    info.height = layers.GetHeight();
    info.x = layers.GetAbsX();
    info.y = layers.GetAbsY();
    info.enabled = IsEnabled();
    info.focused = IsFocused();
    info.selected = IsSelected();
    info.clickable = HasClickCallback() && IsClickable();
    info.focusable = IsFocusable();
    info.longClickable = HasLongClickCallback() && IsLongClickable();
    info.visibleToUser = IsVisibleToUser();
}

bool UIComponent::PerformBarrierfreeActionImpl(BarrierfreeAction& action) {
    if (action.type == BarrierfreeAction::SET_FOCUS) {
        LogDebug("BF:SetFocus id=%d", barrierfreeComponentId_);
        Client().SetFocusedComponent(this);
    } else if (action.type == BarrierfreeAction::CLEAR_FOCUS) {
        LogDebug("BF:ClearFocus id=%d", barrierfreeComponentId_);
        if (Client().GetFocusedComponent() == this) {
            Client().SetFocusedComponent(nullptr);
        }
    } else {
        return false;
    }
    CallIfSet(GetOrCreateBarrierfreeState().onFocus, this, barrierfreeComponentId_,
              action.type == BarrierfreeAction::SET_FOCUS);
    return true;
}

// Containers. -------------------------------------------------------------------------------------

bool UIComponentContainer::DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    bool isComplete = UIComponent::DispatchBarrierfreeEventImpl(event);
    for (size_t index = 0; !isComplete && index < children_.size(); index++) {
        UIComponent& child = *children_[index];
        isComplete = child.GetVisibility() == VISIBLE && child.DispatchBarrierfreeEvent(event);
    }
    return isComplete;
}

void UIComponentContainer::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIComponent::InitBarrierfreeNodeInfoImpl(info);
    for (const UIComponent* child : children_) {
        if (child->GetVisibility() == VISIBLE && child->IsAccessibility()) {
            info.childIds.push_back(child->GetBarrierfreeComponentId());
        }
    }
}

}  // namespace KIVO::QOR
