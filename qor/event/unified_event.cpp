#include "qor/event/unified_event.h"

#include <cmath>
#include <utility>

#include "qor/component/ui_component.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qorcoreui/timer/loop_timer.h"

namespace KIVO::QOR {
namespace {

constexpr double KEY_ZOOM_OUT = 0.95;
constexpr double KEY_ZOOM_IN = 1.05;
constexpr double ZOOM_PER_1000_VP = 0.05;  // for wheel events without a zoomPerStep

/// Returns the factor by which a turn of the wheel zooms.
double GetWheelZoom(const MouseEvent& event, float sensitivity) {
    if (event.zoomPerStep > 0) {
        return std::pow(event.zoomPerStep, sensitivity * event.scrollY);
    }
    const float vp = sensitivity * UnifiedNonTouchScroller::VP_PER_STEP;
    return 1 + vp * (event.scrollY * ZOOM_PER_1000_VP) / 1000;
}

/// Plus is a key of its own on number pads and some keyboards. On others it is Shift with equals.
bool IsZoomKey(int32_t keyCode) {
    return keyCode == KeyCode::MINUS || keyCode == KeyCode::EQUALS || keyCode == KeyCode::PLUS;
}

}  // namespace

bool UnifiedEvent::isShiftPressed_ = false;
bool UnifiedEvent::isCtrlPressed_ = false;
bool UnifiedEvent::isAltPressed_ = false;
bool UnifiedEvent::keysZoom_ = false;
bool UnifiedEvent::wheelZooms_ = false;
UnifiedEvent::Chord UnifiedEvent::lastDown_;
double UnifiedEvent::scaleRatio_ = 1;
SharedDataPointer<UIComponent> UnifiedEvent::zoomed_;
std::unique_ptr<LoopTimer> UnifiedEvent::mouseScrollEndTimer_;

bool UnifiedEvent::MatchCtrlAltShift(bool ctrl, bool alt, bool shift) {
    return isCtrlPressed_ == ctrl && isAltPressed_ == alt && isShiftPressed_ == shift;
}

bool UnifiedEvent::MetaCtrlOn(const KeyEvent& event) {
    return event.ctrl && !event.shift && !event.alt;
}

bool UnifiedEvent::IsTapKey(const KeyEvent& event) {
    return event.keyCode == KeyCode::DPAD_CENTER || event.keyCode == KeyCode::SPACE ||
           event.keyCode == KeyCode::ENTER || event.keyCode == KeyCode::NUMPAD_ENTER;
}

// Keys. -------------------------------------------------------------------------------------------
//
// Each key belongs to only one of the TryResolve functions. So after one of them has called a
// listener, the others do nothing.

void UnifiedEvent::NoteKeyDown(const KeyEvent& event) {
    // Ctrl or Shift may be released before the key. The up of the key then still counts as one with
    // Ctrl or Shift.
    const bool onlyShift = MatchCtrlAltShift(/*ctrl=*/false, /*alt=*/false, /*shift=*/true);
    lastDown_ = {event.keyCode, MetaCtrlOn(event), onlyShift};
}

bool UnifiedEvent::OnKeyEvent(UIComponent& component, const KeyEvent& event) {
    return OnKeyGesture(component, event) || TryResolveAsEdit(component, event) ||
           TryResolveAsRemove(component, event);
}

bool UnifiedEvent::OnKeyGesture(UIComponent& component, const KeyEvent& event) {
    return TryResolveAsTap(component, event) || TryResolveAsLongPress(component, event) ||
           TryResolveAsScale(component, event);
}

bool UnifiedEvent::TryResolveAsTap(UIComponent& component, const KeyEvent& event) {
    if (!IsTapKey(event)) {
        return false;
    }
    if (event.IsRepeat()) {  // a held key must not begin a new press after a cancelled one
        return component.IsClickable();
    }
    return component.ResolveAsTap(event.IsKeyUp());
}

bool UnifiedEvent::TryResolveAsLongPress(UIComponent& component, const KeyEvent& event) {
    const bool withShift = MatchCtrlAltShift(/*ctrl=*/false, /*alt=*/false, /*shift=*/true) ||
                           (lastDown_.keyCode == event.keyCode && lastDown_.shift);
    const bool isLongPressKey =
        event.keyCode == KeyCode::MENU || (event.keyCode == KeyCode::F10 && withShift);
    return isLongPressKey && event.IsKeyUp() && component.OnLongPress();
}

bool UnifiedEvent::TryResolveAsScale(UIComponent& component, const KeyEvent& event) {
    if (!IsZoomKey(event.keyCode)) {
        return false;
    }
    const bool canZoom = MetaCtrlOn(event) && component.HasScaleCallback();
    if (event.IsKeyDown() && canZoom) {
        ZoomByKey(component, event.keyCode == KeyCode::MINUS ? KEY_ZOOM_OUT : KEY_ZOOM_IN);
        return true;
    }
    // A zoom by keys also ends if Ctrl was released before the key. With Ctrl, a component that can
    // zoom gets an end even if no key has zoomed: hosts may rely on that.
    if (event.IsKeyUp() && (keysZoom_ || canZoom)) {
        EndZoom(keysZoom_ ? zoomed_.Get() : &component);
        return true;
    }
    return false;
}

bool UnifiedEvent::TryResolveAsEdit(UIComponent& component, const KeyEvent& event) {
    static constexpr std::pair<int32_t, bool (UIComponent::*)()> COMMANDS[] = {
        {KeyCode::A, &UIComponent::OnSelectAll}, {KeyCode::C, &UIComponent::OnCopy},
        {KeyCode::V, &UIComponent::OnPaste},     {KeyCode::X, &UIComponent::OnCut},
        {KeyCode::Z, &UIComponent::OnUndo},
    };
    const bool withCtrl =
        MetaCtrlOn(event) || (lastDown_.keyCode == event.keyCode && lastDown_.ctrl);
    if (!event.IsKeyUp() || !withCtrl) {
        return false;
    }
    for (const auto& [keyCode, command] : COMMANDS) {
        if (keyCode == event.keyCode) {
            return (component.*command)();
        }
    }
    return false;
}

bool UnifiedEvent::TryResolveAsRemove(UIComponent& component, const KeyEvent& event) {
    if (!event.IsKeyDown()) {
        return false;
    }
    if (event.keyCode == KeyCode::BACKSPACE) {
        return component.OnDelete();
    }
    return event.keyCode == KeyCode::FORWARD_DELETE && component.OnForwardDelete();
}

// The mouse. --------------------------------------------------------------------------------------

bool UnifiedEvent::OnMouseEvent(UIComponent& component, const MouseEvent& event) {
    if (event.action == MouseAction::RELEASE &&
        event.actionButton == MouseEvent::SECONDARY_BUTTON) {
        return component.OnLongPress();
    }
    // All components under the pointer get the event until one consumes it. A component that does
    // not zoom leaves it to the others.
    const bool turnsWheel = event.scrollY != 0 && !std::isnan(event.scrollY);
    return isCtrlPressed_ && turnsWheel && component.HasScaleCallback() &&
           ZoomByWheel(component, event);
}

void UnifiedEvent::OnMouseScrollEnd(UIComponent& component) {
    EndZoom(&component);
}

// Keys and wheel share one zoom. ------------------------------------------------------------------

void UnifiedEvent::ZoomByKey(UIComponent& component, double factor) {
    SetZoomedComponent(component);
    scaleRatio_ *= factor;
    const Vector2<float> centre(component.GetWidth() / 2, component.GetHeight() / 2);
    const bool starts = !std::exchange(keysZoom_, true) && !wheelZooms_;
    if (starts) {
        component.OnScaleUpdate(centre.x, centre.y, /*start=*/true);
    }
    component.OnScaleUpdate(centre.x, centre.y, /*start=*/false);
}

bool UnifiedEvent::ZoomByWheel(UIComponent& component, const MouseEvent& event) {
    SetZoomedComponent(component);
    mouseScrollEndTimer_ = std::make_unique<LoopTimer>();
    mouseScrollEndTimer_->Start(UnifiedNonTouchScroller::END_DELAY, [] { EndZoom(zoomed_.Get()); });
    scaleRatio_ *= GetWheelZoom(event, component.GetRotationSensitivity());
    const bool starts = !std::exchange(wheelZooms_, true) && !keysZoom_;
    const bool consumed = component.OnScaleUpdate(event.position.x, event.position.y, starts);
    // The call above only reports the start. A zoom by zoomPerStep is so large that it has to show
    // at once, as with keys. A smaller one shows with the next step.
    if (starts && event.zoomPerStep > 0) {
        component.OnScaleUpdate(event.position.x, event.position.y, /*start=*/false);
    }
    return consumed;
}

void UnifiedEvent::SetZoomedComponent(UIComponent& component) {
    if ((keysZoom_ || wheelZooms_) && zoomed_ != &component) {
        EndZoom(zoomed_.Get());
    }
    zoomed_ = &component;
}

void UnifiedEvent::EndZoom(UIComponent* component) {
    mouseScrollEndTimer_.reset();
    keysZoom_ = wheelZooms_ = false;
    if (component != nullptr) {
        component->OnScaleEnd();
    }
    scaleRatio_ = 1;
}

}  // namespace KIVO::QOR
