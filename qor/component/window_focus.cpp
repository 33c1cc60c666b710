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

/// Returns the innermost closed container around the component, or null. It can be the component
/// itself. No key leads into a closed container: it is a blocked page, or it has
/// FOCUS_BLOCK_DESCENDANTS.
const UIComponentContainer* FindClosedContainer(const UIComponent& component) {
    const auto* self = QorDynamicCast<UIComponentContainer>(&component);
    const UIComponentContainer* container = self != nullptr ? self : component.GetParent();
    for (; container != nullptr; container = container->GetParent()) {
        const bool blocksDescendants =
            container->GetDescendantFocusability() == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS;
        // A container with FOCUS_BLOCK_DESCENDANTS can still have the focus itself.
        const bool isFocusableSelf = container == self && container->IsFocusable();
        if (container->IsFocusBlocked() || (blocksDescendants && !isFocusableSelf)) {
            return container;
        }
    }
    return nullptr;
}

/// Returns whether the component of the place would get the focus now if no other component had it.
bool IsWaiting(const WindowFocus::Place& place) {
    return place.component && place.kind != WindowFocus::Place::START &&
           place.component->CanTakeFocus();
}

/// Adds the place as the latest one. Removes the earlier place of the same component, and those for
/// which `isReplaced` returns true.
template <typename Predicate>
void AddPlace(std::vector<WindowFocus::Place>& places, const WindowFocus::Place& place,
              const Predicate& isReplaced) {
    std::erase_if(places, [&](const WindowFocus::Place& old) {
        return !old.component || old.component == place.component || isReplaced(old);
    });
    places.push_back(place);
}

}  // namespace

WindowFocus::Place WindowFocus::Place::At(UIComponent* component, Kind kind) {
    return {component, kind, /*keysToComponent=*/0, component};
}

WindowFocus::Place WindowFocus::Place::Gap(UIComponent* component, uint32_t keysToComponent,
                                           UIComponent* container) {
    return {component, START, keysToComponent, container};
}

WindowFocus* WindowFocus::Of(const UIComponent& component) {
    const UISceneManager* scene = component.GetSceneManager();
    WindowSceneManager* window = scene != nullptr ? scene->GetWindowSceneManager() : nullptr;
    return window != nullptr ? &window->GetFocus() : nullptr;
}

// The next component. -----------------------------------------------------------------------------

void WindowFocus::SetPending(UIComponent* component) {
    pendingCause_ = cause_;
    UIComponent* const last = std::exchange(pending_, component).Get();
    // The previous component no longer waits, unless it has moved to another window: then it waits
    // there.
    if (last != nullptr && last != component && (!last->IsAddedToScene() || Of(*last) == this)) {
        CancelPendingFocus(*last);
    }
}

UIComponent* WindowFocus::FindPendingFocus() const {
    if (!pending_ || Of(*pending_) != this) {
        return nullptr;
    }
    // The component stays the pending one until no further layout is needed. An older request may
    // still come into the window, and a key waits until the item of the component is laid out.
    const bool isPending =
        pending_->HasState(STATE_FOCUS_PENDING) || pending_->IsAttachedToWindow();
    return isPending ? pending_.Get() : nullptr;
}

void WindowFocus::OnTaken(const UIComponent& component) {
    // Now a listener may hand the focus on. That is a request, and no longer a key. But if nobody
    // has asked for the focus here, it is no request either, and does not end a fling.
    cause_ = IsAskedFor(cause_) ? FocusCause::REQUEST : FocusCause::SUCCESSOR;
    // Forget where the focus was lost. Only closed containers keep their places.
    std::erase_if(places_, [](const Place& place) {
        return !place.component || FindClosedContainer(*place.component) == nullptr;
    });
    // Of several requests, the latest wins. So those in blocked pages no longer take the focus from
    // another component.
    for (Place& place : places_) {
        if (place.kind == Place::REQUESTED) {
            place.kind = Place::GETS_FOCUS;
        }
    }
    if (pending_ && pending_ != &component) {  // another one, which no longer waits
        SetPending(nullptr);
    }
}

void WindowFocus::Give(UIComponent& component, FocusCause cause) {
    const FocusMove move(component, cause);
    component.RequestFocus();
}

void WindowFocus::GiveToPending(UIComponent& pending) {
    WindowFocus* const window = Of(pending);
    const FocusCause cause = window != nullptr ? window->pendingCause_ : FocusCause::REQUEST;
    // The end of a layout ends the wait, but a list that scrolls gives the focus without a layout.
    if (window != nullptr && window->pending_ == &pending &&
        !pending.GetSceneRoot()->IsInLayout()) {
        window->pending_ = {};
    }
    Give(pending, cause);
}

FocusMove::FocusMove(const UIComponent& component, FocusCause cause)
    : window_(component.GetWindowSceneManager()),
      previous_(window_ != nullptr ? std::exchange(window_->GetFocus().cause_, cause) : cause) {}

FocusMove::~FocusMove() {
    if (window_ != nullptr) {
        window_->GetFocus().cause_ = previous_;
    }
}

// Where the focus was lost. -----------------------------------------------------------------------

void WindowFocus::SetPlace(const Place& place) {
    WindowFocus* const window = place.component ? Of(*place.component) : nullptr;
    const UIComponentContainer* root =
        window != nullptr ? place.component->GetSceneRoot() : nullptr;
    if (root == nullptr) {
        return;
    }

    // 1. A closed container has only its latest place.
    if (const UIComponentContainer* closed = FindClosedContainer(*place.component)) {
        AddPlace(window->places_, place, [closed](const Place& old) {
            return FindClosedContainer(*old.component) == closed;
        });
        return;
    }

    // 2. Outside closed containers, a place is stored only while the focus is lost.
    if (root->GetFocusedChild() != nullptr) {
        return;
    }
    // A START place replaces no other. So after a dialog, keys start where the page has lost the
    // focus, and not from the gap that the dialog leaves.
    if (place.kind == Place::START && window->FindPlace() != nullptr) {
        return;
    }
    AddPlace(window->places_, place, [](const Place& old) {
        return old.kind == Place::START && FindClosedContainer(*old.component) == nullptr;
    });
}

void WindowFocus::StartKeysFrom(UIComponentContainer& container) {
    if (WindowFocus* window = Of(container)) {
        window->RemovePlacesIn(container);
    }
    SetPlace(Place::At(&container, Place::START));
}

bool WindowFocus::StoreRequestIfBlocked(UIComponent& component) {
    const WindowFocus* const window = Of(component);
    if (window == nullptr || !IsInBlockedPage(component)) {
        return false;
    }
    const Place::Kind kind = IsAskedFor(window->cause_) ? Place::REQUESTED : Place::GETS_FOCUS;
    SetPlace(Place::At(&component, kind));
    return true;
}

const WindowFocus::Place* WindowFocus::FindPlace() const {
    const auto found = std::find_if(places_.rbegin(), places_.rend(), [this](const Place& place) {
        return place.component && Of(*place.component) == this &&
               FindClosedContainer(*place.component) == nullptr;
    });
    return found != places_.rend() ? &*found : nullptr;
}

const WindowFocus::Place* WindowFocus::FindPlaceIn(const UIComponentContainer& container) const {
    const auto found = std::find_if(places_.rbegin(), places_.rend(), [&](const Place& place) {
        return container.HasChild(place.component.Get());
    });
    return found != places_.rend() ? &*found : nullptr;
}

std::vector<WindowFocus::Place> WindowFocus::RemovePlacesIn(const UIComponent& component) {
    std::vector<Place> taken;
    std::erase_if(places_, [&](const Place& place) {
        const bool isInside = (place.component && place.component->IsWithin(component)) ||
                              (place.container && place.container->IsWithin(component));
        if (isInside) {
            taken.push_back(place);
        }
        return isInside;
    });
    return taken;
}

void WindowFocus::SetEnabledKeepingFocus(UIComponent& component, bool enabled) {
    const std::shared_ptr<WindowSceneManager> window = component.GetWindowSceneManager();
    if (window == nullptr) {
        component.SetEnabled(enabled);
        return;
    }
    // A text that this call disables keeps the focus until the next Settle, as it may be enabled
    // again by then: see KeepFocusUntilSettle.
    ++window->GetFocus().setEnabledCalls_;
    component.SetEnabled(enabled);  // a listener may close the window
    --window->GetFocus().setEnabledCalls_;
}

bool WindowFocus::KeepFocusUntilSettle(UIComponent& text) {
    WindowFocus* const window = Of(text);
    const bool keeps = window != nullptr && window->setEnabledCalls_ > 0 && text.IsFocused();
    if (keeps) {
        // A text that its own focus listener disables will not get the focus back.
        window->disabledByListener_ = window->announced_ == &text ? &text : nullptr;
        text.Invalidate();  // requests a frame, which calls Settle
    }
    return keeps;
}

void WindowFocus::Settle(UIComponentContainer& root, bool mayGiveBack) {
    // `held` keeps this object alive: a listener may close the window.
    const std::shared_ptr<WindowSceneManager> held = root.GetWindowSceneManager();

    // 1. Forget a component that has left the window after it got the focus, or that a list has
    //    used for another item since the request.
    if (pending_ && !pending_->HasState(STATE_FOCUS_PENDING) && !root.NeedLayout()) {
        pending_ = {};
    }

    // 2. Take the focus from a text that is still disabled after SetEnabledKeepingFocus.
    UIComponent* const focused = root.HasFocus() ? root.FindFocus() : nullptr;
    if (focused != nullptr && !focused->IsEnabled()) {
        focused->ClearFocusWhenDisabled();
    }
    disabledByListener_ = nullptr;
    if (!mayGiveBack) {
        return;
    }

    // 3. Give the focus back to the latest component that waits for it and can take it.
    const auto found = std::find_if(places_.rbegin(), places_.rend(), [this](const Place& place) {
        return IsWaiting(place) && Of(*place.component) == this &&
               FindClosedContainer(*place.component) == nullptr &&
               (place.kind == Place::REQUESTED || IsFocusFree(*place.component));
    });
    if (found != places_.rend()) {
        const bool isRequested = found->kind == Place::REQUESTED;
        Give(*found->component, isRequested ? FocusCause::REQUEST : FocusCause::RETURN);
    }
}

bool WindowFocus::MoveFromPlace(int side) {
    const Place* const place = FindPlace();
    if (place == nullptr) {
        return false;
    }
    // Any request for the focus can change the places, and its listeners can destroy the component.
    const SharedDataPointer<UIComponent> component = place->component;
    const bool isGap = place->keysToComponent != 0;
    const bool isComponentOnSide = (place->keysToComponent >> side & 1) != 0;
    const auto moveFromComponent = [&](int to) {
        return component &&
               component->FindRequestNextFocus(static_cast<UIComponent::FocusSide>(to));
    };

    // 1. Move to what lies on this side of the place.
    if ((isComponentOnSide && component->RequestFocus()) || moveFromComponent(side)) {
        return true;
    }
    // FOCUS_IN and FOCUS_OUT lead nowhere else.
    if (!component || side > UIComponent::FOCUS_PREVIOUS) {
        return false;
    }
    // 2. Nothing lies there. From a gap, move to the component beside it.
    if (isGap) {
        return component->RequestFocus() || moveFromComponent(UIComponent::FOCUS_NEXT);
    }
    // 3. From a component, move back in the order of Tab, or else forward. A container usually
    // stands for a component in it that has lost the focus, so move forward, into the container.
    const bool isContainer = QorDynamicCast<UIComponentContainer>(component.Get()) != nullptr;
    UIComponent* const previous = isContainer ? nullptr : FindPreviousInTabOrder(*component);
    return (previous != nullptr && previous->RequestFocus()) ||
           moveFromComponent(UIComponent::FOCUS_NEXT);
}

// The keys that move the focus. -------------------------------------------------------------------

void WindowFocus::RecordMoveKey() {
    previousMoveKeyMs_ = std::exchange(lastMoveKeyMs_, TimeUtils::CurrentTimeMillis());
    isMoveKeyTaken_ = false;
}

bool WindowFocus::TakeRecentMoveKey() {
    const uint64_t rate = AppConfig::framePerSecond_;
    const int64_t frameMs = rate != 0 ? static_cast<int64_t>(1000 / rate) : 0;
    const bool isTaken = std::exchange(isMoveKeyTaken_, true);
    return !isTaken && TimeUtils::CurrentTimeMillis() - lastMoveKeyMs_ < frameMs;
}

int64_t WindowFocus::GetMsSincePreviousMoveKey() const {
    return TimeUtils::CurrentTimeMillis() - previousMoveKeyMs_;
}

// Functions for components. -----------------------------------------------------------------------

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

FocusCause GetFocusCause(const UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    return window != nullptr ? window->GetCause() : FocusCause::REQUEST;
}

bool IsUserTypingIn(UIComponent& component) {
    UIComponent* focused = component.HasFocus() ? component.FindFocus() : nullptr;
    return focused != nullptr && focused->isCurrentViewEditable();
}

bool CancelPendingFocus(UIComponent& component) {
    bool pending = component.HasState(STATE_FOCUS_PENDING);
    if (pending) {
        component.ClearFocus();
    }
    if (auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
        container->ForEachChild([&](UIComponent& child) { pending |= CancelPendingFocus(child); });
    }
    return pending;
}

void RememberLostFocus(UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    const bool returns = window == nullptr || !window->IsLostByListener(component);
    WindowFocus::SetPlace(WindowFocus::Place::At(
        &component, returns ? WindowFocus::Place::GETS_FOCUS : WindowFocus::Place::START));
}

void SettleFocusLater(UIComponent& component) {
    const WindowFocus* window = WindowFocus::Of(component);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlace() : nullptr;
    if (place != nullptr && place->component == &component) {
        component.Invalidate();
    }
}

UIComponent* FindLostFocus(const UIComponentContainer& container) {
    const WindowFocus* window = WindowFocus::Of(container);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlaceIn(container) : nullptr;
    return place != nullptr ? place->component.Get() : nullptr;
}

UIComponent* FindFocusHolder(UIComponentContainer& container) {
    if (container.HasFocus()) {
        return container.FindFocus();
    }
    const WindowFocus* window = WindowFocus::Of(container);
    const WindowFocus::Place* place = window != nullptr ? window->FindPlaceIn(container) : nullptr;
    return place != nullptr && place->kind != WindowFocus::Place::START ? place->component.Get()
                                                                        : nullptr;
}

void MoveFocusPlacesToContainer(UIComponentContainer& container, const UIComponent& leaving) {
    if (WindowFocus* window = WindowFocus::Of(container)) {
        for (const WindowFocus::Place& place : window->RemovePlacesIn(leaving)) {
            const bool isOnlyStart = place.kind == WindowFocus::Place::START;
            WindowFocus::SetPlace(
                WindowFocus::Place::At(&container, isOnlyStart ? WindowFocus::Place::START
                                                               : WindowFocus::Place::GETS_FOCUS));
        }
    }
}

}  // namespace KIVO::QOR
