// Touches, taps and drags on a text component.
#include "base/numbers.h"
#include "qor/editing/editing.h"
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

}  // namespace

// The touch itself. ------------------------------------------------------------------------------

bool UIText::OnTouchEvent(const TouchEvent& event) {
    const TouchPointer* pointer = event.GetChangedPointer();
    const Vector2<int> corner = GetLocationOnScreen();
    const Vector2<float> point =
        (pointer != nullptr ? pointer->position : event.position) -
        Vector2<float>(static_cast<float>(corner.x), static_cast<float>(corner.y));

    const bool consumed = HandleTouchRichStyle(event, point);
    ReadTouchHandleEvent(event.action, point);
    if (handleState_ == HandleState::SCROLL_ENDED) {
        handleState_ = HandleState::IDLE;
    }
    return consumed || UIComponent::OnTouchEvent(event);
}

void UIText::ReadTouchHandleEvent(TouchAction action, Vector2<float> point) {
    if (action == TouchAction::FIRST_DOWN) {
        handleState_ = HandleState::DOWN;
    }
    if (scroller_ == nullptr) {
        return;
    }
    VelocityDetector& detector = ProvideEditing().velocityDetector;
    if (action == TouchAction::FIRST_DOWN) {
        detector.Clear();
        scroller_->AbortAnimation();
    } else if (action == TouchAction::MOVE) {
        detector.Add(TruncToInt(point.x), TruncToInt(point.y));
    } else if (action == TouchAction::LAST_UP) {
        const Vector2<int> velocity = detector.Get();
        detector.Clear();
        if (handleState_ != HandleState::SCROLLING || IsEditable() || !CanDoTextScroll()) {
            return;
        }
        const Sides range = GetScrollRangeRect();
        const bool vertical = IsMultipleLine();
        scroller_->Fling(scrollX_, scrollY_, vertical ? 0 : RestOf(0, velocity.x),
                         vertical ? RestOf(0, velocity.y) : 0, range.left, range.right, range.top,
                         range.bottom);
    }
}

// The styles that listen. ------------------------------------------------------------------------

RichStyle* UIText::FindRichStyleAt(Vector2<double> point, uint32_t capability) const {
    if (!richText_) {
        return nullptr;
    }
    const uint32_t offset = GetCursorOffsetByCoordinates(point);
    RichText::RangedStyles styles;
    richText_->GetRangedRichStylesByCapability(offset, offset, capability, styles);
    return styles.empty() ? nullptr : styles.back()->style.Get();
}

bool UIText::HandleTouchRichStyle(const TouchEvent& event, Vector2<float> point) {
    if (layout_ == nullptr) {
        TEXT_ERROR("%s No layout.");
        return false;
    }
    const OnTouchCapability* style =
        RichStyleUtils::CastToOnTouch(FindRichStyleAt({point.x, point.y}, RichStyle::ON_TOUCH));
    return style != nullptr && style->OnTouch(this, event);
}

void UIText::HandleClickRichStyle(Vector2<double> point) {
    if (const OnClickCapability* link =
            RichStyleUtils::CastToOnClick(FindRichStyleAt(point, RichStyle::ON_CLICK))) {
        link->OnClick(this);
    }
}

// Taps. ------------------------------------------------------------------------------------------

void UIText::HandleTapUp(const TapUpDownInfo& info) {
    UIComponent::HandleTapUp(info);
    if (IsEditable()) {
        InternalClickAction(info.localPoint);
    } else if (hyperLinkClickable_ && IsClickOnText(ToFloats(info.localPoint))) {
        HandleClickRichStyle(info.localPoint);
    }
}

void UIText::InternalClickAction(Vector2<double> point) {
    if (!IsFocused()) {
        return;
    }
    CaptureCursorBubble();
    if (CountClick() && editing_->selectAll) {
        SelectAllText();
        return;
    }
    const uint32_t offset = GetCursorOffsetByCoordinates(point);
    SetSelectText(offset, offset);
}

void UIText::HandleTap() {
    UIComponent::HandleTap();
    abandonActionUp_ = false;
    OnTouchReleased();
}

void UIText::OnTouchReleased() {
    if (IsEditable()) {
        focusSelectedByTap_ = true;
        RequestInputMethodShowKeyboard();
    }
}

// Drags. -----------------------------------------------------------------------------------------

void UIText::HandleScrollStart(const DragInfo& /*info*/) {
    handleState_ = HandleState::SCROLLING;
    ProvideEditing().dragRest = {};
}

void UIText::HandleScrollUpdate(const DragInfo& info) {
    Vector2<double>& rest = ProvideEditing().dragRest;
    rest -= {info.deltaX, info.deltaY};
    const Vector2<int> step(TruncToInt(rest.x), TruncToInt(rest.y));
    rest -= Vector2<double>(step.x, step.y);
    if (scrollable_ && step != Vector2<int>()) {
        ScrollTo(SumOf(scrollX_, step.x), SumOf(scrollY_, step.y));
    }
}

void UIText::HandleScrollEnd(const DragInfo& info) {
    if (handleState_ == HandleState::SCROLLING) {
        handleState_ = HandleState::SCROLL_ENDED;
    }
    if (!IsFocused()) {
        const int x = TruncToInt(info.updatePoint.x);
        const int y = TruncToInt(info.updatePoint.y);
        if (info.takenAway || x < 0 || x > GetWidth() || y < 0 || y > GetHeight()) {
            return;
        }
        // A cursor on a line that is cut off would scroll.
        const uint32_t offset = FindNearestCursor(GetCursorOffsetByCoordinates(info.updatePoint));
        SetSelectText(offset, offset);
    }
    InternalDragFinishAction();
}

void UIText::HandleScrollCancel(const DragInfo& info) {
    // It has no point, and also comes when a tap or a container has won: that gives no focus.
    DragInfo outside = info;
    outside.updatePoint = {-1, -1};
    HandleScrollEnd(outside);
}

void UIText::InternalDragFinishAction() {
    if (!textSelected_ && GetEditing().autoCursorAdjustment) {
        AdjustCursorPosition();
    }
    UpdateCursorAndBubbleVisibility();
    TakeFocus();
}

bool UIText::TakeFocus() {
    if (!IsFocusable() || IsFocused()) {
        return false;
    }
    RequestFocus();
    return true;
}

}  // namespace KIVO::QOR
