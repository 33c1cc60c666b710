// Touches, taps, drags and long presses on a text component. `editing_` is created when it is first
// needed, so most labels have none.
#include "qor/component/own_coordinates.h"
#include "qor/editing/editing.h"
#include "qor/editing/focus_walk.h"
#include "qor/event/touch_event.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/scroll/scroller.h"
#include "qor/text/rich/rich_style_capabilities.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {

namespace {

Vector2<float> ToFloats(Vector2<double> point) {
    return {static_cast<float>(point.x), static_cast<float>(point.y)};
}

// Rich text styles with a listener. --------------------------------------------------------------

/// Returns the last style with this capability at `point`, or null.
RichStyle* FindRichStyleAt(const UIText& text, Vector2<double> point, uint32_t capability) {
    const RichText* source = text.GetRichText();
    if (source == nullptr) {
        return nullptr;
    }
    const uint32_t offset = text.GetCursorOffsetByCoordinates(point);
    RichText::RangedStyles styles;
    source->GetRangedRichStylesByCapability(offset, offset, capability, styles);
    return styles.empty() ? nullptr : styles.back()->style.Get();
}

bool HandleTouchRichStyle(UIText& text, const TouchEvent& event, Vector2<float> point) {
    if (text.GetLayout() == nullptr) {
        TEXT_ERROR("No layout.");
        return false;
    }
    const OnTouchCapability* style = RichStyleUtils::CastToOnTouch(
        FindRichStyleAt(text, {point.x, point.y}, RichStyle::ON_TOUCH));
    return style != nullptr && style->OnTouch(&text, event);
}

void HandleClickRichStyle(UIText& text, Vector2<double> point) {
    if (const OnClickCapability* link =
            RichStyleUtils::CastToOnClick(FindRichStyleAt(text, point, RichStyle::ON_CLICK))) {
        link->OnClick(&text);
    }
}

}  // namespace

// Touches and taps. ------------------------------------------------------------------------------

bool UIText::OnTouchEvent(const TouchEvent& event) {
    const TouchPointer* pointer = event.GetChangedPointer();
    const Vector2<float> finger = pointer != nullptr ? pointer->position : event.position;
    const Vector2<int> corner = GetLocationOnScreen();
    const Vector2<float> point = ToLocalPoint(
        *this, finger - Vector2<float>(static_cast<float>(corner.x), static_cast<float>(corner.y)));

    const bool consumed = HandleTouchRichStyle(*this, event, point);
    if (editing_ != nullptr || scroller_ != nullptr) {
        GetOrCreateEditing().touches.Follow(event.action, point, scroller_.get());
    }
    return consumed || UIComponent::OnTouchEvent(event);
}

void UIText::HandleTapUp(const TapUpDownInfo& info) {
    UIComponent::HandleTapUp(info);
    const Vector2<double> point = ToLocalPoint(*this, info.localPoint);
    // A text that is only selectable shows no cursor, but PlaceCursor also ends its selection.
    if (IsEditable() || (IsTextSelectable() && IsTextSelected())) {
        editing_->touches.PlaceCursor(point);
    }
    if (!IsEditable() && hyperLinkClickable_ && IsClickOnText(ToFloats(point))) {
        HandleClickRichStyle(*this, point);
    }
}

void UIText::HandleTap() {
    UIComponent::HandleTap();
    if (editing_ != nullptr) {
        editing_->touches.FinishTap();
    }
}

bool UIText::IsFocusedByTouch() const {
    return editing_ != nullptr && editing_->touches.HasShownKeyboard();
}

// Drags. -----------------------------------------------------------------------------------------

void UIText::HandleScrollStart(const DragInfo& /*info*/) {
    GetOrCreateEditing().touches.StartScroll();
}

void UIText::HandleScrollUpdate(const DragInfo& info) {
    if (editing_ != nullptr) {
        editing_->touches.Scroll(info);
    }
}

void UIText::HandleScrollEnd(const DragInfo& info) {
    if (editing_ != nullptr) {
        editing_->touches.FinishScroll(info);
    }
}

void UIText::HandleScrollCancel(const DragInfo& info) {
    // Called if no drag has started, for example because a tap or a container has won the finger.
    // The text must not take the focus then, as it does at the end of a drag. `info` has no point,
    // so set one that is outside the text.
    DragInfo outside = info;
    outside.updatePoint = {-1, -1};
    HandleScrollEnd(outside);
}

void UIText::SetAutoCursorAdjustmentEnabled(bool enabled) {
    GetOrCreateEditing().touches.SetAutoCursorAdjustment(enabled);
}

// Long presses. ----------------------------------------------------------------------------------

void UIText::HandleLongPressStart(const LongPressInfo& info) {
    if (editing_ != nullptr) {
        editing_->touches.ForgetLongPress();
        editing_->dragAndDrop.Forget();
    }
    const bool wasSelected = IsTextSelected();
    UIComponent::HandleLongPressStart(info);  // calls the host's listener, which may select text
    const Vector2<float> point = ToLocalPoint(*this, info.localPoint);
    if (wasSelected && IsFocused() && !IsTextDisplayedWithPassword() && IsClickInSelection(point)) {
        editing_->dragAndDrop.Start(info.globalPoint);
    } else if (editing_ != nullptr) {
        editing_->touches.LongPress(point);
    } else {
        TakeFocus(*this);
    }
}

void UIText::HandleLongPressMotion(const LongPressInfo& info) {
    UIComponent::HandleLongPressMotion(info);
    if (IsTextSelected() && !editing_->dragAndDrop.IsDragging()) {
        editing_->touches.MoveLongPress(ToLocalPoint(*this, info.localPoint));
    }
}

void UIText::HandleLongPressEnd(const LongPressInfo& info) {
    if (editing_ != nullptr) {
        editing_->dragAndDrop.Finish(info);
    }
    UIComponent::HandleLongPressEnd(info);  // drops the shadow on the component under the finger
    if (editing_ != nullptr) {
        editing_->dragAndDrop.ReleaseShadow();
        editing_->touches.FinishLongPress(info.wasCancelled);
    }
}

void UIText::IgnoreLongPressUpEvent() {
    GetOrCreateEditing().touches.IgnoreLongPressEnd();
}

// Dragged text. ----------------------------------------------------------------------------------

Vector2<int> UIText::GetShadowComponentStartPosition() const {
    return editing_ != nullptr && editing_->dragAndDrop.IsDragging()
               ? editing_->dragAndDrop.GetFirstCorner()
               : UIComponent::GetShadowComponentStartPosition();
}

Vector2<int> UIText::GetShadowComponentUpdatePosition(const LongPressInfo& info) const {
    return editing_ != nullptr && editing_->dragAndDrop.IsDragging()
               ? editing_->dragAndDrop.GetCorner(info.globalPoint)
               : UIComponent::GetShadowComponentUpdatePosition(info);
}

void UIText::HandleShadowComponentUpdate(const LongPressInfo& info) {
    const RectT<int> finger(TruncToInt(info.globalPoint.x), TruncToInt(info.globalPoint.y), 0, 0);
    const bool isOverText = GetLayerGroup().GetClipRect().Contains(finger);
    if (editing_ != nullptr && editing_->dragAndDrop.IsDragging() && IsFocused() && isOverText) {
        editing_->dragAndDrop.Follow(ToLocalPoint(*this, info.localPoint));
    }
}

void UIText::HandleShadowComponentDrop(const LongPressInfo& /*info*/) {
    if (IsEditable()) {
        editing_->dragAndDrop.Accept();
    }
}

}  // namespace KIVO::QOR
