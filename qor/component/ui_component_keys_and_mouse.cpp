// What a component does with keys, the mouse and the crown.

#include <cmath>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/input_state.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/part_to_show.h"
#include "qor/component/window_scene_manager.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/unified_event.h"
#include "qorcoreui/geometry2d/qor_shapes.h"

namespace KIVO::QOR {
namespace {

/// Returns a simulated pinch. Its two fingers lie on both sides of `center`, along a diagonal of a
/// component of this size. The larger the ratio, the further apart they are.
ScaleInfo MakePinch(const Vector2<double>& center, int width, int height, double ratio) {
    const double slope = width != 0 ? static_cast<double>(height) / width : 1;
    // The distance from `center` to the right or the top edge, whichever the diagonal meets first.
    Vector2<double> reach(width - center.x, (width - center.x) * slope);
    if (center.y <= reach.y && slope != 0) {
        reach = {center.y / slope, center.y};
    }
    ScaleInfo info;
    info.scale = ratio;
    const double angle = std::atan(slope);
    info.scaleX = static_cast<float>(ratio * std::cos(angle));
    info.scaleY = static_cast<float>(ratio * std::sin(angle));
    const Vector2<double> half(0.5 * reach.x * info.scaleX, 0.5 * reach.y * info.scaleY);
    info.firstPoint = center + half;
    info.secondPoint = center - half;
    return info;
}

}  // namespace

// Callbacks. --------------------------------------------------------------------------------------

void UIComponent::SetOnKeyCallback(KeyCallback callback) {
    EditInputState().onKey = std::move(callback);
}

void UIComponent::SetOnUnconsumedKeyCallback(KeyCallback callback) {
    EditInputState().onUnconsumedKey = std::move(callback);
}

void UIComponent::SetOnEditCallback(EditCallback copy, EditCallback paste, EditCallback cut,
                                    EditCallback undo, EditCallback selectAll, EditCallback erase,
                                    EditCallback forwardErase) {
    EditInputState().onEdit = {std::move(copy),        std::move(paste),     std::move(cut),
                               std::move(undo),        std::move(selectAll), std::move(erase),
                               std::move(forwardErase)};
}

void UIComponent::SetOnMouseCallback(MouseCallback callback) {
    EditInputState().onMouse = std::move(callback);
}

void UIComponent::SetOnHoverCallback(MouseCallback callback) {
    EditInputState().onHover = std::move(callback);
}

void UIComponent::SetOnForwardHoverCallback(MouseCallback callback) {
    EditInputState().onForwardHover = std::move(callback);
}

void UIComponent::SetOnUpdatePointerStyleCallback(
    std::function<int(UIComponent*, const MouseEvent&)> callback) {
    EditInputState().onPointerStyle = std::move(callback);
}

void UIComponent::SetOnRotationCallback(
    std::function<bool(UIComponent*, const RotationEvent&)> callback) {
    EditInputState().onRotation = std::move(callback);
}

// Keys. -------------------------------------------------------------------------------------------

bool UIComponent::DispatchKeyEvent(const KeyEvent& event) {
    return OfferKeyToCallback(event) || UnifiedEvent::OnKeyEvent(*this, event);
}

bool UIComponent::OfferKeyToCallback(const KeyEvent& event) {
    return CallIfSet(GetInputState().onKey, this, event);
}

UIComponent* UIComponent::DispatchUnhandledKeyEvent(const KeyEvent& event) {
    return OnUnhandledKeyEvent(event) ? this : nullptr;
}

bool UIComponent::OnUnhandledKeyEvent(const KeyEvent& event) {
    return CallIfSet(GetInputState().onUnconsumedKey, this, event);
}

bool UIComponent::OnCopy() {
    return CallIfSet(GetInputState().onEdit.copy);
}

bool UIComponent::OnPaste() {
    return CallIfSet(GetInputState().onEdit.paste);
}

bool UIComponent::OnCut() {
    return CallIfSet(GetInputState().onEdit.cut);
}

bool UIComponent::OnSelectAll() {
    return CallIfSet(GetInputState().onEdit.selectAll);
}

bool UIComponent::OnUndo() {
    return CallIfSet(GetInputState().onEdit.undo);
}

bool UIComponent::OnDelete() {
    return CallIfSet(GetInputState().onEdit.erase);
}

bool UIComponent::OnForwardDelete() {
    return CallIfSet(GetInputState().onEdit.forwardErase);
}

// Keys and mouse as gestures. ---------------------------------------------------------------------

bool UIComponent::ResolveAsTap(bool isKeyUp) {
    const bool clickable = IsClickable();
    if (!isKeyUp) {
        if (clickable && IsEnabled()) {
            SetPressed(true);
        }
        return clickable;
    }
    // End the press even if the component can no longer be clicked.
    const bool pressed = IsPressed();
    SetPressed(false);
    if (!pressed || !IsEnabled() || !clickable) {
        return clickable;
    }
    HandleTap();
    HandleKeyTapUp();
    return true;
}

void UIComponent::HandleKeyTapUp() {
    const Vector2<int> pivot(TruncToInt(GetPivotX()), TruncToInt(GetPivotY()));
    // The local point of a tap is relative to the component's corner in the window.
    const Vector2<int> tapped = LocalPointInWindow(*this, pivot) - GetLocationOnScreen();
    HandleTapUp({/*globalPoint=*/{}, Vector2<double>(tapped.x, tapped.y), this});
}

bool UIComponent::OnLongPress() {
    // After a long press by a finger, this is called last. Here it comes first: callers may rely on
    // it.
    HandleLongPressUp();
    if (!HasLongClickCallback()) {
        return false;
    }
    CallIfSet(GetInputState().onLongPress.press);
    return true;
}

bool UIComponent::OnScaleUpdate(float focusX, float focusY, bool start) {
    const ScaleInfo info =
        MakePinch({focusX, focusY}, GetWidth(), GetHeight(), UnifiedEvent::GetCurrentScaleRatio());
    EditInputState().lastZoom = info;
    const ScaleCallback& callback = start ? input_->onScale.start : input_->onScale.update;
    if (!callback) {
        return false;
    }
    if (!start) {
        LogDebug("Invoke unifiedEvent scaleUpdate callback at %s", GetDescription());
    }
    CallIfSet(callback, this, info);
    return true;
}

bool UIComponent::OnScaleEnd() {
    const InputState& input = GetInputState();
    if (!input.onScale.end) {
        return false;
    }
    ScaleInfo info = input.lastZoom;
    info.scale = UnifiedEvent::GetCurrentScaleRatio();
    LogDebug("Invoke unifiedEvent scaleEnd callback at %s", GetDescription());
    CallIfSet(input.onScale.end, this, info);
    return true;
}

// The mouse. --------------------------------------------------------------------------------------

bool UIComponent::CanHandleMouseEvent(const MouseEvent& event) {
    return IsShown() && WasVisibleInLastFrame() &&
           IsHotZoneHit(QorVec2(event.position.x, event.position.y));
}

bool UIComponent::DispatchMouseEvent(const MouseEvent& event) {
    if (CallIfSet(GetInputState().onMouse, this, event) ||
        UnifiedEvent::OnMouseEvent(*this, event)) {
        return true;
    }
    const bool isWheelStep =
        std::fabs(event.scrollX) > EPSILON || std::fabs(event.scrollY) > EPSILON;
    return isWheelStep ? ScrollByWheelOrCrown(event) : OnMouseEvent(event);
}

bool UIComponent::ScrollByWheelOrCrown(const MouseEvent& event) {
    if (!WheelLock::IsScrollAllowed(*this)) {
        return false;  // another component scrolled first, and gets all steps for now
    }
    UnifiedNonTouchScroller* const scroller = GetInputState().nonTouchScroller.get();
    const bool scrolls =
        scroller != nullptr ? scroller->OnProcessMultimodalScrollEvent(event) : OnMouseEvent(event);
    return WheelLock::LockIfScrolled(*this, scroller, scrolls);
}

bool UIComponent::DispatchHoverEvent(const MouseEvent& event) {
    return CallIfSet(GetInputState().onHover, this, event) || OnHoverEvent(event);
}

bool UIComponent::OnHoverEvent(const MouseEvent& event) {
    // A hovered component also gets the exit if it was disabled meanwhile.
    if (!IsHoverable() && !IsHovered()) {
        return false;
    }
    if (event.action == MouseAction::HOVER_ENTER || event.action == MouseAction::HOVER_EXIT) {
        SetHovered(event.action == MouseAction::HOVER_ENTER);
    }
    return true;
}

void UIComponent::SetHovered(bool hovered) {
    if (ChangeState(STATE_HOVERED, hovered)) {
        OnHoverChanged(hovered);
    }
}

std::pair<UIComponent*, int> UIComponent::OnUpdatePointerStyle(const MouseEvent& event) {
    const auto& callback = GetInputState().onPointerStyle;
    return {this, callback ? CallIfSet(callback, this, event) : OnUpdateSystemPointerStyle(event)};
}

// Rotation of the crown. --------------------------------------------------------------------------

bool UIComponent::DispatchRotationEvent(const RotationEvent& event) {
    return CallIfSet(GetInputState().onRotation, this, event) || ScrollByWheelOrCrown(event);
}

bool UIComponent::ScrollByWheelOrCrown(const RotationEvent& event) {
    if (!WheelLock::IsScrollAllowed(*this) || IsScrolledAway(*this)) {
        return false;
    }
    UnifiedNonTouchScroller* const scroller = GetInputState().nonTouchScroller.get();
    const bool scrolls = scroller != nullptr && scroller->OnProcessMultimodalScrollEvent(event);
    // A turn that is too small to scroll is consumed, but does not lock the crown to the component.
    if (scrolls && scroller->IsInDeadZone()) {
        return true;
    }
    return WheelLock::LockIfScrolled(*this, scroller, scrolls || OnRotationEvent(event));
}

int UIComponent::GetRotationEventOffsetInPixels(const RotationEvent& event) const {
    return TruncToInt(GetDensity() * UnifiedNonTouchScroller::VP_PER_STEP * rotationSensitivity_ *
                      event.rotationValue);
}

UnifiedNonTouchScroller& UIComponent::SetupUnifiedNonTouchScroller() {
    std::unique_ptr<UnifiedNonTouchScroller>& scroller = EditInputState().nonTouchScroller;
    if (scroller == nullptr) {
        scroller = std::make_unique<UnifiedNonTouchScroller>(*this);
    }
    return *scroller;
}

}  // namespace KIVO::QOR
