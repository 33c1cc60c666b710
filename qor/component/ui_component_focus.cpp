// Which component has the focus, and how it gets and loses it.
#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/input_state.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/window_scene_manager.h"
#include "qor/device/audio_manager.h"
#include "qor/device/barrierfree_records.h"

namespace KIVO::QOR {

namespace {

/// Returns the child of `container` that contains `component`. Returns null if `component` is the
/// container, or a child of it.
UIComponentContainer* FindChildAround(const UIComponentContainer& container,
                                      const UIComponent& component) {
    UIComponentContainer* child = nullptr;
    if (&component != &container) {
        for (auto* each = component.GetParent(); each != &container; each = each->GetParent()) {
            child = each;
        }
    }
    return child;
}

/// Lets Shift+Tab enter a list at its last item. Called for FOCUS_PREVIOUS, when the search has
/// found `next`. Returns the component that gets the focus instead, or `next`.
///
/// The search can't find an item that is not laid out yet. So each list that the focus enters is
/// asked for its last item, the outermost list first.
UIComponent* EnterFromBehind(UIComponent& from, UIComponent* next) {
    UIComponentContainer* around = from.GetParent();
    while (around != nullptr && !around->HasChild(next)) {
        around = around->GetParent();
    }
    if (around == nullptr) {
        return next;
    }
    while (UIComponentContainer* entered = FindChildAround(*around, *next)) {
        const SharedDataPointer<UIComponent> found(next);
        UIComponent* last = entered->FindFocusableComponent(&from, UIComponent::FOCUS_PREVIOUS);
        if (last == nullptr && (!found || !next->IsDescendantOf(entered))) {
            return nullptr;  // the list has loaded other items, and has released this one
        }
        next = last != nullptr ? last : next;
        around = entered;
    }
    return next;
}

/// Returns the number for a request of `component` that waits for its first layout. Of several
/// requests, the one with the greatest number wins.
uint64_t NumberWaitingRequest(const UIComponent& component) {
    // The pending component may have got the focus in this layout, and its listener may now hand
    // the focus on to `component`. That is no new request, so `component` takes over the number of
    // the pending component. A request that a third component has made since then still wins.
    const UIComponent* pending = component.FindPendingFocus();
    const bool isHandedOn =
        pending != nullptr && pending->HasFocus() && component.GetSceneRoot()->IsInLayout();
    return isHandedOn ? pending->GetFocusRequestNumber() : ID::GenerateID();
}

/// Returns whether an arrow key, Tab or Shift+Tab leads to this side. The application can choose
/// the next component for these, but not for FOCUS_IN and FOCUS_OUT.
bool IsArrowOrTab(UIComponent::FocusSide side) {
    return side >= UIComponent::FOCUS_LEFT && side <= UIComponent::FOCUS_PREVIOUS;
}

/// Returns the component that the application has chosen for this side of `from`. Returns null if
/// there is none, or if it can't take the focus.
UIComponent* FindChosenByApplication(const UIComponent& from, UIComponentContainer& root,
                                     UIComponent::FocusSide side) {
    const int id = from.GetUserNextFocus(side);
    UIComponent* const chosen = id != -1 ? root.FindComponentById(id) : nullptr;
    const bool isFree = chosen != nullptr && chosen->CanTakeFocus() && !IsInBlockedPage(*chosen);
    return isFree ? chosen : nullptr;
}

/// Asks the containers with their own order of focus: `from` itself, if it is a container, and then
/// those around it. Returns the first component that one of them chooses, or null.
UIComponent* FindChosenByContainers(UIComponent& from, UIComponent::FocusSide side) {
    UIComponentContainer* const parent = from.GetParent();
    if (!IsArrowOrTab(side)) {  // for FOCUS_IN and FOCUS_OUT, only the parent is asked
        return parent != nullptr ? parent->FindFocusableComponent(&from, side) : nullptr;
    }
    UIComponentContainer* chooser = QorDynamicCast<UIComponentContainer>(&from);
    // If a container comes before its children in the order of Tab, Shift+Tab leads out of it, and
    // to none of them.
    const bool leadsOut =
        side == UIComponent::FOCUS_PREVIOUS && chooser != nullptr &&
        chooser->GetDescendantFocusability() == UIComponentContainer::FOCUS_BEFORE_DESCENDANTS;
    if (chooser == nullptr || leadsOut) {
        chooser = parent;
    }
    UIComponent* next = nullptr;
    while (next == nullptr && chooser != nullptr) {
        next = chooser->FindFocusableComponent(&from, side);
        chooser = chooser->GetParent();
    }
    return next;
}

}  // namespace

// Focusability. -----------------------------------------------------------------------------------

void UIComponent::SetFocusable(unsigned mode) {
    constexpr uint32_t MODES = FOCUS_ADAPTABLE | FOCUSABLE;
    if ((mode & MODES) == 0) {
        SetFlags(0, FOCUSABLE_IN_TOUCH_MODE);
    }
    SetFlags(mode, MODES);
}

unsigned UIComponent::GetFocusable() const {
    return HasFlag(FOCUS_ADAPTABLE) ? FOCUS_ADAPTABLE : viewFlags_ & FOCUSABLE;
}

void UIComponent::SetFocusableInTouchMode(bool focusable) {
    SetFlags(focusable ? FOCUSABLE_IN_TOUCH_MODE : 0u, FOCUSABLE_IN_TOUCH_MODE);
    if (focusable) {
        SetFocusable(FOCUSABLE);
    }
}

bool UIComponent::CanTakeFocus() const {
    // Before its first layout in a window, the component may have no size yet.
    return IsFocusable() && IsEnabled() && ShowsInTree() && (!attachedToWindow_ || HasSize());
}

bool UIComponent::IsShown() const {
    for (const UIComponent* each = this; each != nullptr; each = each->parent_) {
        if (each->GetVisibility() != VISIBLE || !each->ancestorsVisible_ || !each->HasSize() ||
            !each->addedToScene_) {
            return false;
        }
    }
    return true;
}

bool UIComponent::WasVisibleInLastFrame() const {
    const UIComponent* root = GetSceneRoot();
    if (root == nullptr || root->lastShownFrame_ == 0) {
        return false;
    }
    // The last frame of the root must have shown the component and all its ancestors.
    const UIComponent* each = this;
    while (each != nullptr && each != root && each->lastShownFrame_ == root->lastShownFrame_) {
        each = each->parent_;
    }
    return each == root;
}

// Getting the focus. ------------------------------------------------------------------------------

// Every listener that is called here may move the focus again.

bool UIComponent::RequestFocus() {
    LogDebug("RequestFocus");
    if (!CanTakeFocus() || IsRefusedByTouchMode()) {
        return false;
    }
    if (WindowFocus::StoreRequestIfBlocked(*this)) {
        return true;  // in a blocked page: the request is stored until the page is unblocked
    }
    if (!attachedToWindow_) {
        StoreRequestForFirstLayout();
        return true;
    }
    ClearParentsRequestFocus();  // ends the waiting requests of this component and its ancestors

    ClearFocus();      // a component that already has the focus loses it and gets it again
    if (HasFocus()) {  // a listener has given the focus to this component, or to one in it
        return IsFocused();
    }
    return MoveFocusHere();
}

void UIComponent::StoreRequestForFirstLayout() {
    EditInputState().focusRequestNumber = NumberWaitingRequest(*this);
    MarkFocusPending();
    WriteState(STATE_FOCUS_PENDING, true);
}

bool UIComponent::MoveFocusHere() {
    WriteState(STATE_FOCUSED, true);
    UIComponentContainer* const root = GetSceneRoot();
    UIComponent* const old = root != nullptr ? root->FindFocus() : nullptr;
    if (parent_ != nullptr) {
        parent_->RequestChildFocus(*this, this);  // takes the focus from the old component
    }
    // Normally, AnnounceFocus takes the border from the old component. But if a listener has moved
    // the focus on, the old component may still show its border.
    if (!IsFocused()) {
        if (old != nullptr && !old->IsFocused()) {
            old->ClearFocusDecorations();
        }
        return false;
    }
    AnnounceFocus(old);
    if (windowSceneManager_ != nullptr && IsFocused()) {
        windowSceneManager_->GetCursorInView().OnFocused(*this);
    }
    return true;
}

void UIComponent::MarkFocusPending() {
    // Outside a window, the component is pending in the one that it was in last. If there was none,
    // only its state tells of the request, until it joins a window.
    const UIComponent* inWindow = addedToScene_ ? this : GetInputState().lastRoot.Get();
    if (WindowFocus* window = inWindow != nullptr ? WindowFocus::Of(*inWindow) : nullptr) {
        window->SetPending(this);
    }
}

void UIComponent::RenewFocusRequest() {
    const UIComponent* pending = FindPendingFocus();
    const bool isOutdated =
        pending != nullptr && pending->GetFocusRequestNumber() > GetFocusRequestNumber();
    // In a blocked page, StoreRequestIfBlocked stores the request for later.
    if (!IsRefusedByTouchMode() && !isOutdated && !WindowFocus::StoreRequestIfBlocked(*this)) {
        MarkFocusPending();
    } else if (pending == this) {
        WindowFocus::Of(*this)->SetPending(nullptr);  // or keys would wait for it
    } else {
        WriteState(STATE_FOCUS_PENDING, false);
    }
}

UIComponent* UIComponent::FindPendingFocus() const {
    const WindowFocus* window = WindowFocus::Of(*this);
    return window != nullptr ? window->FindPendingFocus() : nullptr;
}

uint64_t UIComponent::GetFocusRequestNumber() const {
    return GetInputState().focusRequestNumber;
}

void UIComponent::AnnounceFocus(UIComponent* old) {
    // While the root has the focus, the window remembers where the focus was lost.
    if (windowSceneManager_ != nullptr && parent_ != nullptr) {
        windowSceneManager_->GetFocus().OnTaken(*this);
    }
    SwitchFocusBorder(old);
    if (IsInSmartWindow()) {
        SwitchFocusShape(old);
    }
    treeObserver_->DispatchOnGlobalFocusChange(old, this);
    if (!IsFocused()) {
        return;
    }
    // Play a sound if a key has moved the focus. All keys have the same sound.
    if (windowSceneManager_ != nullptr && windowSceneManager_->GetFocus().TakeRecentMoveKey() &&
        IsSoundEnable()) {
        windowSceneManager_->PlaySound(Audio::SOUND_NAVIGATION_DOWN);
    }
    // Call the focus listener. SetAnnounced is for WindowFocus::IsLostByListener: if the listener
    // itself makes the component lose the focus, the component does not get it back.
    const std::shared_ptr<WindowSceneManager> window = windowSceneManager_;
    const UIComponent* previous =
        window != nullptr ? window->GetFocus().SetAnnounced(this) : nullptr;
    OnFocusChanged(/*focused=*/true);
    if (window != nullptr) {
        window->GetFocus().SetAnnounced(previous);
    }
    PublishState();
}

void UIComponent::OnFocusChanged(bool focused) {
    CallIfSet(*focusChangedCallback_, this, focused);
    if (focused) {
        SendBarrierfreeEvent(BarrierfreeEvent::FOCUSED, /*force=*/false);
    } else {
        SetPressed(false);
    }
    SwitchDefaultFocusBorder();
}

UIComponent* UIComponent::FindFocus() {
    return IsFocused() ? this : nullptr;
}

bool UIComponent::RootComponentRequestFocus() {
    if (sceneManager_ == nullptr) {
        return false;
    }
    LogDebug("RootComponentRequestFocus");
    UIComponentContainer* root = GetSceneRoot();
    return root != nullptr && root->RequestFocus();
}

void UIComponent::SetWindowFocused(bool focused) {
    // Only the root takes the new value. All others follow their parents.
    ChangeState(STATE_WINDOW_FOCUSED, parent_ != nullptr ? parent_->IsWindowFocused() : focused);
}

// Losing the focus. -------------------------------------------------------------------------------

void UIComponent::ClearFocus() {
    const bool wasFocused = IsFocused();
    ClearFocusInternal(/*propagate=*/true, /*refocus=*/!IsInTouchMode());
    if (!wasFocused) {
        return;
    }
    LogDebug("ClearFocus");
    if (!IsFocused()) {  // a root may already have the focus again
        ClearFocusDecorations();
    }
    if (windowSceneManager_ != nullptr) {
        windowSceneManager_->StopInputMethod();
    }
}

void UIComponent::UnFocus(UIComponent* /*focused*/) {
    ClearFocusInternal(/*propagate=*/false, /*refocus=*/false);
}

void UIComponent::ClearFocusInternal(bool propagate, bool refocus) {
    WriteState(STATE_FOCUS_PENDING, false);
    if (!IsFocused()) {
        return;
    }
    WriteState(STATE_FOCUSED, false);
    if (propagate && parent_ != nullptr) {
        parent_->ClearChildFocus(*this);
    }
    OnFocusChanged(/*focused=*/false);
    PublishState();
    if (!propagate || IsFocused()) {
        return;
    }
    // If a listener has given the focus to another component, the root does not take it from there.
    // Otherwise the listener and the root could take the focus from each other for ever.
    UIComponentContainer* const root = GetSceneRoot();
    const bool taken = root != nullptr && root->HasFocus() && root->FindFocus() != nullptr;
    if (taken || !refocus || !RootComponentRequestFocus()) {
        NotifyGlobalFocusCleared(*this);
    }
}

void UIComponent::ClearParentsRequestFocus() {
    for (UIComponent* each = this; each != nullptr; each = each->parent_) {
        each->WriteState(STATE_FOCUS_PENDING, false);
    }
}

void UIComponent::NotifyGlobalFocusCleared(UIComponent& old) {
    // Nothing has the focus now. Yet this component is reported as the new one, not null: hosts may
    // rely on it.
    treeObserver_->DispatchOnGlobalFocusChange(&old, this);
}

// Moving the focus. -------------------------------------------------------------------------------

void UIComponent::SetUserNextFocus(FocusSide side, int id) {
    if (IsArrowOrTab(side)) {
        nextFocusIds_[side] = id;
    }
}

int UIComponent::GetUserNextFocus(FocusSide side) const {
    return IsArrowOrTab(side) ? nextFocusIds_[side] : -1;
}

UIComponent* UIComponent::FindNextFocus(FocusSide side) {
    if (sceneManager_ == nullptr) {
        LogDebug("focus:Fail to next focus, manager_ is null");
        return nullptr;
    }
    UIComponentContainer* const root = GetSceneRoot();
    UIComponent* next = root != nullptr ? FindChosenByApplication(*this, *root, side) : nullptr;
    if (next == nullptr) {
        next = FindChosenByContainers(*this, side);
    }
    if (next == nullptr && root != nullptr) {
        root->Update();  // a key before this one may have scrolled since the last frame
        next = root->FindNearestFocusableComponent(this, side);
    }
    return next != this ? next : nullptr;
}

bool UIComponent::FindRequestNextFocus(FocusSide side) {
    UIComponent* next = FindNextFocus(side);
    LogDebug("FindRequestNextFocus");
    // A component that the application has chosen gets the focus itself, even if it lies in a list.
    const bool isChosen =
        GetUserNextFocus(side) != -1 && next != nullptr && next->GetId() == GetUserNextFocus(side);
    if (side == FOCUS_PREVIOUS && next != nullptr && !isChosen) {
        next = EnterFromBehind(*this, next);
    }
    return next != nullptr && next->RequestFocus();
}

}  // namespace KIVO::QOR
