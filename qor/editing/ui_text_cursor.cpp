// The cursor of a text component: its layer, its blinking, and keeping it in view.
#include "base/fire.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/label/whole_pixels.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// The layer. -------------------------------------------------------------------------------------

void UIText::InitCursorLayer() {
    if (IsCursorValid()) {
        return;
    }
    cursorLayer_ = new UIElementLayer();
    AddLayer(*cursorLayer_);
    cursorWidth_ = ConvertVp2Px(CURSOR_WIDTH_VP);
    cursorLayer_->SetWidth(cursorWidth_);
    TEXT_TRACE("%s cursor width: %d", cursorWidth_);
}

void UIText::SetTextCursorElement(Element* element) {
    if (!IsCursorValid() || element == nullptr) {
        return;
    }
    element->SetBlendMode(SkBlendMode::kDst);
    cursorLayer_->SetElement(element, GetComponentState(), GetLayoutDirection());
}

Element* UIText::GetTextCursorElement() const {
    return IsCursorValid() ? cursorLayer_->GetElement() : nullptr;
}

void UIText::SetCursorPosition(uint32_t offset) {
    if (std::exchange(cursorPosition_, offset) == offset || !cursorTimer_.IsActive()) {
        return;
    }
    cursorBlinkOn_ = true;
    SetCursorVisibility(true, true);
    cursorTimer_.Stop();
    cursorTimer_.Start();
}

void UIText::SetCursorPosition(Vector2<int> position) {
    if (IsCursorValid()) {
        cursorLayer_->SetPosition(position);
    }
}

void UIText::SetCursorHeight(uint32_t offset) {
    if (IsCursorValid()) {
        cursorLayer_->SetHeight(DeterminCursorHeight(offset));
    }
}

int UIText::DeterminCursorHeight(uint32_t offset) {
    return SumOf(GetLineHeightByOffset(offset), ConvertVp2Px(CURSOR_WIDTH_VP));
}

void UIText::OnCursorChange(uint32_t offset) {
    Fire(onCursorChangeCallback_, offset, offset);
}

// Showing and blinking. --------------------------------------------------------------------------

void UIText::SetCursorVisible(bool visible) {
    if (visible && editor_ == nullptr) {
        TEXT_WARN("%s Set cursor visible fail.");
        return;
    }
    cursorVisible_ = visible;
    if (IsFocused()) {
        visible ? StartCursor() : StopCursor();
        UpdateCursorAndBubbleVisibility();
    }
}

void UIText::SetCursorVisibility(bool visible, bool force) {
    if (!IsCursorValid()) {
        return;
    }
    if (visible && !force && cursorTimer_.IsActive()) {
        TEXT_TRACE("%s Do not set visible when blinking.");
        return;
    }
    if (const float alpha = visible ? 1 : 0; alpha != cursorLayer_->GetAlpha()) {
        cursorLayer_->SetAlpha(alpha);  // which asks for a frame
    }
}

void UIText::ShowCursor() {
    if (IsCursorVisible()) {
        SetCursorVisibility(true, false);
    }
}

void UIText::HideCursor() {
    cursorTimer_.Stop();
    SetCursorVisibility(false, false);
}

void UIText::StartCursor() {
    if (!IsCursorShowable()) {
        TEXT_WARN("%s can not show cursor, timer can not started: %d %d %d", cursorVisible_,
                  IsEditable(), textSelected_);
        return;
    }
    if (!cursorTimer_.IsActive()) {
        cursorBlinkOn_ = true;
        cursorTimer_.Start();
    }
}

void UIText::StartBlink() {
    if (!IsCursorVisible() || textSelected_ || cursorTimer_.IsActive() ||
        GetSceneRoot() == nullptr) {
        return;
    }
    cursorWidth_ = ConvertVp2Px(CURSOR_WIDTH_VP);  // only in its scene does it know the density
    cursorLayer_->SetWidth(cursorWidth_);
    OnTextUpdateInternal();
    ShowCursor();
    StartCursor();
}

void UIText::StopBlink() {
    cursorTimer_.Stop();
    if (IsCursorVisible()) {
        SetCursorVisibility(false, false);
        OnTextUpdateInternal();
    }
}

void UIText::OnCursorTimer() {
    if (!HasBubbles()) {
        cursorTimer_.Stop();
        return;
    }
    const bool steady = textSelected_ || IsBubbleDragged();
    if (steady && cursorBlinkOn_) {
        return;
    }
    cursorBlinkOn_ = !cursorBlinkOn_;
    SetCursorVisibility(cursorBlinkOn_, true);
}

// Keeping it in view. ----------------------------------------------------------------------------

UIText::ScrollStep UIText::CheckTextScroll(uint32_t offset) const {
    if (layout_ == nullptr) {
        TEXT_TRACE("%s layout is null");
        return {};
    }
    const RectT<int> box = textLayer_->GetRect();
    const Vector2<int> point = GetCursorPositionByOffset(offset);
    const int x = RestOf(point.x, box.x);
    const int y = RestOf(point.y, box.y);
    if (x < 0) {
        return scrollX_ > GetScrollRangeRect().left ? ScrollStep{{x, 0}, true} : ScrollStep{};
    }
    if (y < 0) {
        return scrollY_ > 0 ? ScrollStep{{0, y}, true} : ScrollStep{};
    }
    if (x > box.width && !IsMultipleLine()) {  // spaces may hang beyond a wrapped line
        return {{x - box.width, 0}, scrollable_};
    }
    const int bottom =
        SumOf(y, CeilToInt(layout_->GetLineHeight(layout_->GetLineIndexByCharIndex(offset))));
    return scrollable_ && bottom > box.height ? ScrollStep{{0, bottom - box.height}, true}
                                              : ScrollStep{};
}

bool UIText::MoveToPosition(uint32_t offset) {
    const ScrollStep step = CheckTextScroll(offset);
    if (step.allowed) {
        ScrollTo(SumOf(scrollX_, step.distance.x), SumOf(scrollY_, step.distance.y));
    }
    return step.allowed;
}

void UIText::ShowTargetCursorOffset(uint32_t offset) {
    if (const Vector2<int> step = CheckTextScroll(offset).distance; step != Vector2<int>()) {
        ScrollTo(SumOf(scrollX_, step.x), SumOf(scrollY_, step.y));
    }
}

void UIText::CheckCursorPositionAndTryScroll() {
    if (cursorPosition_ != NO_CURSOR) {
        MoveToPosition(cursorPosition_);
    }
}

bool UIText::AdjustCursorPosition() {
    const int offset = GetSelectionStart();
    const RectT<int>& clip = GetLayerGroup().GetClipRect();
    if (offset < 0 || offset != GetSelectionEnd() || (clip.width < 1 && clip.height < 1) ||
        !IsTargetCursorOffsetOutOfRange(offset)) {
        return false;
    }
    const uint32_t nearest = FindNearestCursor(offset);
    return SetSelectText(nearest, nearest);
}

}  // namespace KIVO::QOR
