// Passes the input of a window to its content.
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/touch_event.h"
#include "qor/event/unified_event.h"
#include "qorwindow/multimodal/qor_window_multi_model.h"
#include "qorwindow/qor_window.h"

namespace KIVO::QOR {

bool QORWindow::DispatchTouchEvent(const TouchEvent& event) {
    if (event.action == TouchAction::NONE || contentScene_ == nullptr) {
        return false;
    }
    if (event.source == SourceDevice::MOUSE) {
        SetTouchMode(false);
    } else if (event.source == SourceDevice::TOUCH && !contentScene_->IsInTouchMode()) {
        SetTouchMode(true);
        ClearComponentTreeFocus();
    }
    // A focus listener may have removed the content.
    return contentScene_ != nullptr && contentScene_->SetTouchEvent(event);
}

UIComponent* QORWindow::FindFocus() const {
    UIComponentContainer* root = GetContentRoot();
    return root != nullptr ? root->FindFocus() : nullptr;
}

void QORWindow::SetTouchMode(bool on) {
    if (contentScene_->IsInTouchMode() == on) {
        return;
    }
    contentScene_->SetTouchMode(on);
    UIComponent* focused = FindFocus();
    if (focused == nullptr) {
        return;
    }
    if (!on && focused->isCurrentViewEditable()) {
        return;  // no border has to appear: the cursor already shows the focus
    }
    // These calls hide the border in touch mode, and show it outside touch mode. The focus does not
    // move, so the component takes the border over from itself.
    focused->SwitchDefaultFocusBorder();
    if (focused->GetFocusBorderEnable()) {
        focused->SwitchFocusBorder(/*old=*/focused);
    }
}

void QORWindow::ClearComponentTreeFocus() {
    UIComponent* focused = FindFocus();
    if (focused != nullptr && !focused->IsFocusableInTouchMode()) {
        focused->ClearFocus();
    }
}

bool QORWindow::DispatchKeyEvent(const KeyEvent& event) {
    UnifiedEvent::isShiftPressed_ = event.shift;
    UnifiedEvent::isCtrlPressed_ = event.ctrl;
    UnifiedEvent::isAltPressed_ = event.alt;
    if (contentScene_ == nullptr) {
        return false;
    }
    if (event.sourceDevice == SourceDevice::KEYBOARD) {
        SetTouchMode(false);
    }
    UIComponentContainer* root = GetContentRoot();
    return root != nullptr && root->DispatchKeyEvent(event);
}

bool QORWindow::DispatchRotationEvent(const RotationEvent& event) {
    RequestFrame();  // callers may rely on a frame for each turn, even without content
    if (contentScene_ == nullptr) {
        return false;
    }
    SetTouchMode(true);  // turning the crown counts as a touch
    UIComponentContainer* root = GetContentRoot();
    return root != nullptr && root->DispatchRotationEvent(event);
}

bool QORWindow::DispatchMouseEvent(const MouseEvent& event) {
    if (contentScene_ == nullptr) {
        return false;
    }
    if (!event.IsWheel()) {  // scrolling by the wheel must not bring the focus border back
        SetTouchMode(false);
    }
    if (UIComponentContainer* root = GetContentRoot(); root && root->DispatchMouseEvent(event)) {
        return true;
    }
    // The primary button also acts as a finger.
    const bool primary = event.actionButton == MouseEvent::PRIMARY_BUTTON ||
                         event.pressedButtons == MouseEvent::PRIMARY_BUTTON;
    // A mouse listener may have removed the content.
    return primary && contentScene_ != nullptr &&
           contentScene_->SetTouchEvent(event.ConvertToTouchEvent());
}

bool QORWindow::SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records,
                                     bool subscribe) {
    if (multiModel_ == nullptr) {
        return false;
    }
    if (subscribe) {
        return multiModel_->QORSubscribeVoiceEvents(records);
    }
    multiModel_->QORUnSubscribeVoiceEvents(records);
    return true;  // even if the service fails: callers may rely on it
}

bool QORWindow::SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                       bool subscribe) {
    if (multiModel_ == nullptr) {
        return false;
    }
    if (subscribe) {
        return multiModel_->QORSubscribeGestureEvents(records);
    }
    multiModel_->QORUnSubscribeGestureEvents(records);
    return true;  // even if the service fails: callers may rely on it
}

}  // namespace KIVO::QOR
