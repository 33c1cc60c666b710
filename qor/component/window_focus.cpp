#include "qor/component/window_focus.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "base/clock.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_scene_manager.h"
#include "qorcoreui/timer/app_config.h"

namespace KIVO::QOR {

namespace {

/// Returns the innermost container around the component that keeps keys out, or null. Besides a
/// blocked page, that is one with FOCUS_BLOCK_DESCENDANTS. If the component is such a container and
/// can have the focus itself, keys may still lead from it.
const UIComponentContainer* FindBlockedPage(const UIComponent& component) {
    const auto* self = QorDynamicCast<UIComponentContainer>(&component);
    const UIComponentContainer* page = self != nullptr ? self : component.GetParent();
    const auto isBlocked = [&] {
        return page->IsFocusBlocked() || (page->GetDescendantFocusability() ==
                                              UIComponentContainer::FOCUS_BLOCK_DESCENDANTS &&
                                          !(page == self && self->IsFocusable()));
    };
    while (page != nullptr && !isBlocked()) {
        page = page->GetParent();
    }
    return page;
}

/// Whether the part would get the focus now, if nothing else had it.
bool IsWaiting(const WindowFocus::Place& place) {
    return place.part && place.kind != WindowFocus::Place::START && place.part->CanTakeFocus();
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
    std::erase_if(places_, [](const Place& place) {
        return !place.part || FindBlockedPage(*place.part) == nullptr;
    });
    for (Place& place : places_) {  // this request is the later one
        place.kind = std::min(place.kind, Place::HOLDER);
    }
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
    const SharedDataPointer<UIComponent> link(&awaited);
    if (window != nullptr && window->isPendingHeir_) {
        GiveToSuccessor(awaited);
    } else {
        awaited.RequestFocus();
    }
    // A layout still needs to know which request came last. A list that scrolls has none, and keys
    // would wait for one.
    const UIComponentContainer* root = link ? link->GetSceneRoot() : nullptr;
    if (root != nullptr && !root->IsInLayout()) {
        if (WindowFocus* now = Of(*link); now != nullptr && now->pending_ == link) {
            now->pending_ = {};
        }
    }
}

// Where the focus was lost. -----------------------------------------------------------------------

void WindowFocus::SetPlace(const Place& place) {
    WindowFocus* const window = place.part ? Of(*place.part) : nullptr;
    const UIComponentContainer* root = window != nullptr ? place.part->GetSceneRoot() : nullptr;
    const UIComponentContainer* page = root != nullptr ? FindBlockedPage(*place.part) : nullptr;
    if (root == nullptr || (page == nullptr && root->GetFocusedChild() != nullptr)) {
        return;
    }
    // After a dialog, its page still waits for the focus when the dialog leaves a gap.
    const auto stays = [&](const Place& old) {
        return page == nullptr && old.part && old.kind != Place::START &&
               FindBlockedPage(*old.part) == nullptr;
    };
    if (place.kind == Place::START && std::ranges::any_of(window->places_, stays)) {
        return;
    }
    std::erase_if(window->places_, [&](const Place& old) {
        return !old.part || old.part == place.part ||
               (FindBlockedPage(*old.part) == page && !stays(old));
    });
    window->places_.push_back(place);
}

bool WindowFocus::KeepRequest(UIComponent& component) {
    const WindowFocus* const window = Of(component);
    if (window == nullptr || !IsInBlockedPage(component)) {
        return false;
    }
    const bool isAsked = window->handovers_ == 0;  // by the application, and not by a container
    SetPlace({&component, isAsked ? Place::REQUESTED : Place::HOLDER, 0, &component});
    return true;
}

const WindowFocus::Place* WindowFocus::FindPlace() const {
    const auto found = std::find_if(places_.rbegin(), places_.rend(), [this](const Place& place) {
        return place.part && Of(*place.part) == this && FindBlockedPage(*place.part) == nullptr;
    });
    return found != places_.rend() ? &*found : nullptr;
}

const WindowFocus::Place* WindowFocus::FindPlaceIn(const UIComponentContainer& container) const {
    const auto found = std::find_if(places_.rbegin(), places_.rend(), [&](const Place& place) {
        return container.HasChild(place.part.Get());
    });
    return found != places_.rend() ? &*found : nullptr;
}

std::vector<WindowFocus::Place> WindowFocus::TakePlacesIn(const UIComponent& component) {
    std::vector<Place> taken;
    std::erase_if(places_, [&](const Place& place) {
        const bool isInside = (place.part && place.part->IsWithin(component)) ||
                              (place.around && place.around->IsWithin(component));
        if (isInside) {
            taken.push_back(place);
        }
        return isInside;
    });
    return taken;
}

void WindowFocus::SetEnabledForTask(UIComponent& component, bool enabled) {
    const std::shared_ptr<WindowSceneManager> window = component.GetWindowSceneManager();
    if (window == nullptr) {
        component.SetEnabled(enabled);
        return;
    }
    ++window->GetFocus().enablings_;
    component.SetEnabled(enabled);  // a listener may close the window
    --window->GetFocus().enablings_;
}

bool WindowFocus::KeepsFocusForTask(UIComponent& text) {
    WindowFocus* const window = Of(text);
    const bool keeps = window != nullptr && window->enablings_ > 0 && text.IsFocused();
    if (keeps) {
        window->disabledByListener_ = window->announced_ == &text ? &text : nullptr;
        text.Invalidate();  // with the frame comes Settle
    }
    return keeps;
}

void WindowFocus::Settle(UIComponentContainer& root, bool mayGiveBack) {
    const std::shared_ptr<WindowSceneManager> held = root.GetWindowSceneManager();
    if (pending_ && !pending_->HasState(STATE_FOCUS_PENDING) && !root.NeedLayout()) {
        pending_ = {};  // it left the window during the layout that gave it the focus
    }
    UIComponent* const focused = root.HasFocus() ? root.FindFocus() : nullptr;
    if (focused != nullptr && !focused->IsEnabled()) {
        focused->GiveUpDisabledFocus();
    }
    disabledByListener_ = nullptr;
    if (!mayGiveBack) {
        return;
    }
    const auto found = std::find_if(places_.rbegin(), places_.rend(), [this](const Place& place) {
        return IsWaiting(place) && Of(*place.part) == this &&
               FindBlockedPage(*place.part) == nullptr &&
               (place.kind == Place::REQUESTED || IsFocusFree(*place.part));
    });
    if (found != places_.rend()) {
        returning_ = found->kind == Place::HOLDER ? found->part.Get() : nullptr;
        GiveToSuccessor(*found->part);
        returning_ = nullptr;
    }
}

bool WindowFocus::MoveFromPlace(int side) {
    const Place* const place = FindPlace();
    if (place == nullptr) {
        return false;
    }
    const SharedDataPointer<UIComponent> part = place->part;
    const bool isGap = place->sidesOfPart != 0;
    const bool leadsToPart = (place->sidesOfPart >> side & 1) != 0;
    const auto move = [&](int to) {
        return part && part->FindRequestNextFocus(static_cast<UIComponent::FocusSide>(to));
    };
    if ((leadsToPart && part->RequestFocus()) || move(side)) {
        return true;
    }
    if (!part || side > UIComponent::FOCUS_PREVIOUS) {
        return false;
    }
    // Nothing lies on that side. A container leads to what it shows, other places go back first.
    if (isGap) {
        return part->RequestFocus() || move(UIComponent::FOCUS_NEXT);
    }
    const bool isContainer = QorDynamicCast<UIComponentContainer>(part.Get()) != nullptr;
    UIComponent* const previous = isContainer ? nullptr : FindPreviousInTabOrder(*part);
    return (previous != nullptr && previous->RequestFocus()) || move(UIComponent::FOCUS_NEXT);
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

bool IsInBlockedPage(const UIComponent& component) {
    const auto* page = QorDynamicCast<UIComponentContainer>(&component);
    page = page != nullptr ? page : component.GetParent();
    while (page != nullptr && !page->IsFocusBlocked()) {
        page = page->GetParent();
    }
    return page != nullptr;
}

bool IsFocusFree(const UIComponent& component) {
    const UIComponentContainer* root = component.GetSceneRoot();
    return root != nullptr && (IsInBlockedPage(component) || (root->GetFocusedChild() == nullptr &&
                                                              root->FindPendingFocus() == nullptr));
}

bool IsKeyMovingFocus(const UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    return window != nullptr && window->HasRecentTick();
}

bool IsFocusGoingToSuccessor(const UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    return window != nullptr && window->IsGoingToSuccessor();
}

bool IsFocusReturning(const UIComponent& component, const UIComponent* focused) {
    const WindowFocus* window = WindowFocus::Of(component);
    return window != nullptr && window->IsReturningTo(focused);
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

void KeepPlaceOf(UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    const bool returns = window == nullptr || !window->IsLostByListener(component);
    WindowFocus::SetPlace({&component,
                           returns ? WindowFocus::Place::HOLDER : WindowFocus::Place::START, 0,
                           &component});
}

void SettleFocusLater(UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlace() : nullptr;
    if (place != nullptr && place->part == &component) {
        component.Invalidate();
    }
}

UIComponent* FindLostFocus(const UIComponentContainer& container) {
    const WindowFocus* window = WindowFocus::Of(container);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlaceIn(container) : nullptr;
    return place != nullptr ? place->part.Get() : nullptr;
}

UIComponent* FindFocusHolder(UIComponentContainer& container) {
    if (container.HasFocus()) {
        return container.FindFocus();
    }
    const WindowFocus* window = WindowFocus::Of(container);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlaceIn(container) : nullptr;
    return place != nullptr && place->kind != WindowFocus::Place::START ? place->part.Get()
                                                                        : nullptr;
}

void MovePlacesToContainer(UIComponentContainer& container, const UIComponent& leaving) {
    if (WindowFocus* window = WindowFocus::Of(container)) {
        for (const WindowFocus::Place& place : window->TakePlacesIn(leaving)) {
            const auto kind = std::min(place.kind, WindowFocus::Place::HOLDER);
            WindowFocus::SetPlace({&container, kind, 0, &container});
        }
    }
}

}  // namespace KIVO::QOR
