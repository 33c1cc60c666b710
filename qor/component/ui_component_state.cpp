// The view flags, the visibility, and the state of a component, such as pressed or selected. Its
// elements may look different in each state.

#include "base/call_if_set.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_component_tree_observer.h"
#include "qor/component/window_scene_manager.h"
#include "qor/element/element.h"

namespace KIVO::QOR {

void UIComponent::SetFlags(uint32_t flags, uint32_t mask) {
    const uint32_t oldFlags = viewFlags_;
    viewFlags_ = (oldFlags & ~mask) | (flags & mask);
    // With FOCUS_ADAPTABLE, the component is focusable while it is clickable.
    if (HasFlag(FOCUS_ADAPTABLE) &&
        ((viewFlags_ ^ oldFlags) & (CLICKABLE | FOCUSABLE | FOCUS_ADAPTABLE)) != 0) {
        viewFlags_ = HasFlag(CLICKABLE) ? viewFlags_ | FOCUSABLE : viewFlags_ & ~FOCUSABLE;
    }
    const uint32_t changed = viewFlags_ ^ oldFlags;

    const bool lostFocusable = (changed & oldFlags & FOCUSABLE) != 0;
    if (lostFocusable && IsFocused()) {
        ClearFocus();
        RememberLostFocus(*this);
    } else if ((changed & FOCUSABLE) != 0) {
        // If the component has lost the focus before, it may get the focus back now.
        SettleFocusLater(*this);
    }
    if ((changed & VISIBILITY_MASK) != 0) {
        OnVisibilityChanged(changed & VISIBILITY_MASK);
    }
}

// Visibility. -------------------------------------------------------------------------------------

void UIComponent::SetVisibility(unsigned visibility) {
    SetFlags(visibility, VISIBILITY_MASK);
}

void UIComponent::OnVisibilityChanged(uint32_t changedBits) {
    UpdateRenderFlag(ShowsInTree());
    if (GetVisibility() != VISIBLE) {
        ReportHiddenToBarrierfree();
    }
    if (UIComponentContainer* parent = parent_) {
        parent->OnChildVisibilityChanged(this, changedBits, GetVisibility());
        parent->RequestLayout();
    }
    if ((changedBits & HIDDEN) != 0) {
        RequestLayout();  // also measures the component itself again
    }
    ClearFocusWhenHidden();
}

void UIComponent::SetVisibilityOfTree(bool shown) {
    if (shown == ancestorsVisible_) {
        return;
    }
    ancestorsVisible_ = shown;
    UpdateRenderFlag(ShowsInTree());
    if (!shown) {
        ReportHiddenToBarrierfree();
        ClearFocusWhenHidden();
    }
}

void UIComponent::ClearFocusWhenHidden() {
    if (!IsFocused() || ShowsInTree()) {
        return;
    }
    ClearFocus();
    // ClearFocus gives the focus to the root only outside touch mode. After a component is hidden
    // or removed, the root gets the focus in touch mode too.
    if (const UIComponentContainer* root = GetSceneRoot(); root != nullptr && !root->HasFocus()) {
        RootComponentRequestFocus();
    }
    RememberLostFocus(*this);
}

void UIComponent::OnParentVisibilityChanged(unsigned visibility) {
    CallIfSet(*parentVisibilityCallback_, this, static_cast<int>(visibility));
}

bool UIComponent::GetRenderFlag() const {
    return GetVisibility() == VISIBLE && (parent_ == nullptr || parent_->GetRenderFlag());
}

bool UIComponent::CanBeSeen() const {
    const WindowSceneManager* window = GetWindowSceneManager().get();
    // A component that waits for a layout may come into view with it.
    return addedToScene_ && (window == nullptr || window->HasOutput()) && ShowsInTree() &&
           (HasState(STATE_FORCE_LAYOUT) || layerGroup_.CanBeSeen());
}

// The state. --------------------------------------------------------------------------------------

UIComponentState UIComponent::GetComponentState() const {
    // No state uses the top bit. If it is set all the same, callers expect 0.
    return static_cast<int32_t>(stateFlags_) < 0 ? 0 : stateFlags_;
}

bool UIComponent::ChangeState(UIComponentState bit, bool on) {
    if (HasState(bit) == on) {
        return false;
    }
    WriteState(bit, on);
    PublishState();
    return true;
}

void UIComponent::PublishState() {
    NotifyComponentStateChanged();
    RefreshElementState();
}

void UIComponent::NotifyComponentStateChanged() {
    CallIfSet(*stateChangedCallback_, this, stateFlags_);
}

void UIComponent::RefreshElementState() {
    for (const LayerSlot slot :
         {LAYER_SLOT_BACKGROUND, LAYER_SLOT_CORNER_MARK_BACKGROUND, LAYER_SLOT_FOREGROUND}) {
        if (Element* element = GetSlotElement(slot)) {
            // Without the focused effect, only the content shows the focus.
            const UIComponentState hiddenState = focusedEffect_ ? 0 : STATE_FOCUSED;
            element->UpdateState(GetComponentState() & ~hiddenState);
        }
    }
    contentGroup_.UpdateElementState(stateFlags_);
    OnComponentStateChanged();
}

void UIComponent::SetSelected(bool selected) {
    if (selected == IsSelected()) {
        return;
    }
    WriteState(STATE_SELECTED, selected);
    if (!selected) {
        ResetPressedState();
    }
    PublishState();
}

void UIComponent::ResetPressedState() {
    if (IsPressed() && IsEnabled()) {
        SetPressed(false);
    }
}

void UIComponent::NotifyWindowFocusChange(bool hasFocus) {
    treeObserver_->DispatchOnWindowFocusChange(hasFocus);
    if (!hasFocus) {
        SetPressed(false);
    }
    SetWindowFocused(hasFocus);
}

}  // namespace KIVO::QOR
