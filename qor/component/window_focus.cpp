#include "qor/component/window_focus.h"

#include <memory>
#include <utility>

#include "base/clock.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

namespace {

/// Whether a container keeps the focus out of where the component lies, as under a dialog. One that
/// can have the focus itself may still be left by a key.
bool IsBlocked(const UIComponent& component) {
    const auto* container = QorDynamicCast<UIComponentContainer>(&component);
    const UIComponentContainer* around =
        container != nullptr && !component.IsFocusable() ? container : component.GetParent();
    while (around != nullptr &&
           around->GetDescendantFocusability() != UIComponentContainer::FOCUS_BLOCK_DESCENDANTS) {
        around = around->GetParent();
    }
    return around != nullptr;
}

}  // namespace

WindowFocus* WindowFocus::Of(const UIComponent& component) {
    const UISceneManager* scene = component.GetSceneManager();
    WindowSceneManager* window = scene != nullptr ? scene->GetWindowSceneManager() : nullptr;
    return window != nullptr ? &window->GetFocus() : nullptr;
}

// Who gets it next. -------------------------------------------------------------------------------

void WindowFocus::SetPending(UIComponent* component) {
    isPendingHeir_ = handovers_ > 0;
    UIComponent* const last = std::exchange(pending_, component).Get();
    // A component that has moved to another window is awaited there.
    if (last != nullptr && last != component && (!last->IsAddedToScene() || Of(*last) == this)) {
        CancelPendingFocus(*last);
    }
}

UIComponent* WindowFocus::FindPendingFocus() const {
    UIComponent* const awaited = pending_.Get();
    const bool waits = awaited != nullptr && Of(*awaited) == this &&
                       (awaited->IsAttachedToWindow() || awaited->HasState(STATE_FOCUS_PENDING));
    return waits ? awaited : nullptr;
}

void WindowFocus::OnTaken(const UIComponent& component) {
    origin_ = {};
    // A list may hold the focus while it seeks the item that gets it.
    if (pending_ && pending_ != &component && !component.IsDescendantOf(pending_.Get())) {
        SetPending(nullptr);
    }
}

void WindowFocus::GiveToSuccessor(UIComponent& heir) {
    const std::shared_ptr<WindowSceneManager> window = heir.GetWindowSceneManager();
    if (window == nullptr) {
        heir.RequestFocus();
        return;
    }
    ++window->GetFocus().handovers_;
    heir.RequestFocus();  // a listener may close the window
    --window->GetFocus().handovers_;
}

void WindowFocus::GiveToPending(UIComponent& awaited) {
    const WindowFocus* window = Of(awaited);
    if (window != nullptr && window->isPendingHeir_) {
        GiveToSuccessor(awaited);
    } else {
        awaited.RequestFocus();
    }
}

// From where the next key sets out. ---------------------------------------------------------------

void WindowFocus::SetOrigin(const Origin& origin) {
    WindowFocus* const window = origin.part ? Of(*origin.part) : nullptr;
    const UIComponentContainer* root = window != nullptr ? origin.part->GetSceneRoot() : nullptr;
    if (root != nullptr && root->GetFocusedChild() == nullptr) {
        window->origin_ = origin;
    }
}

bool WindowFocus::MoveFromOrigin(int side) {
    const SharedDataPointer<UIComponent> part = origin_.part;
    const bool leadsToPart = (origin_.sidesOfPart >> side & 1) != 0;
    if (!part || !part->IsDescendantOf(part->GetSceneRoot()) || IsBlocked(*part)) {
        return false;
    }
    return (leadsToPart && part->RequestFocus()) ||
           (part && part->FindRequestNextFocus(static_cast<UIComponent::FocusSide>(side)));
}

bool WindowFocus::IsOriginShown() const {
    const UIComponent* part = origin_.part.Get();
    return part != nullptr && part->IsShown() && !IsBlocked(*part) &&
           (origin_.IsGap() || QorDynamicCast<UIComponentContainer>(part) == nullptr);
}

// The keys. ---------------------------------------------------------------------------------------

void WindowFocus::RecordTick() {
    tickBeforeMs_ = std::exchange(lastTickMs_, TimeUtils::CurrentTimeMillis());
    tickTaken_ = false;
}

bool WindowFocus::HasRecentTick() const {
    const uint64_t rate = AppConfig::framePerSecond_;
    const int64_t frameMs = rate != 0 ? static_cast<int64_t>(1000 / rate) : 0;
    return !tickTaken_ && TimeUtils::CurrentTimeMillis() - lastTickMs_ < frameMs;
}

bool WindowFocus::TakeRecentTick() {
    const bool recent = HasRecentTick();
    tickTaken_ = true;
    return recent;
}

int64_t WindowFocus::GetTickPace() const {
    return TimeUtils::CurrentTimeMillis() - tickBeforeMs_;
}

// What components ask. ----------------------------------------------------------------------------

bool IsNothingFocused(const UIComponent& component) {
    const UIComponentContainer* root = component.GetSceneRoot();
    return root != nullptr && root->GetFocusedChild() == nullptr &&
           root->FindPendingFocus() == nullptr;
}

bool IsKeyMovingFocus(const UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    return window != nullptr && window->HasRecentTick();
}

bool IsFocusGoingToSuccessor(const UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    return window != nullptr && window->IsGoingToSuccessor();
}

bool IsUserTypingIn(UIComponent& component) {
    UIComponent* focused = component.HasFocus() ? component.FindFocus() : nullptr;
    return focused != nullptr && focused->isCurrentViewEditable();
}

bool CancelPendingFocus(UIComponent& component) {
    bool awaited = component.HasState(STATE_FOCUS_PENDING);
    if (awaited) {
        component.ClearFocus();
    }
    if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
        container->ForEachChild([&](UIComponent& child) { awaited |= CancelPendingFocus(child); });
    }
    return awaited;
}

void MakeFocusOrigin(UIComponent& component) {
    WindowFocus::SetOrigin({&component, 0, &component});
}

UIComponent* FindFocusOrigin(const UIComponentContainer& container) {
    const WindowFocus* window = WindowFocus::Of(container);
    UIComponent* origin = window != nullptr ? window->GetOrigin().part.Get() : nullptr;
    return container.HasChild(origin) ? origin : nullptr;
}

void MoveFocusOriginToContainer(UIComponentContainer& container, const UIComponent& leaving) {
    const WindowFocus* window = WindowFocus::Of(container);
    const UIComponent* origin = window != nullptr ? window->GetOrigin().part.Get() : nullptr;
    if (origin != nullptr && origin->IsWithin(leaving)) {
        MakeFocusOrigin(container);
    }
}

}  // namespace KIVO::QOR
