// The cursor of a text component: its layer, its blinking, and keeping it in view.
#include "base/fire.h"
#include "base/numbers.h"
#include "qor/editing/editing.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

// The layer. -------------------------------------------------------------------------------------

void UIText::InitCursorLayer() {
    if (IsCursorValid()) {
        return;
    }
    Editing& editing = ProvideEditing();
    editing.cursorTimer.SetInterval(CURSOR_BLINK_MS);
    editing.cursorTimer.SetCallback([this] { OnCursorTimer(); });
    editing.cursorLayer = new UIElementLayer();
    AddLayer(*editing.cursorLayer);
    SetCursorWidth();
    TEXT_TRACE("%s cursor width: %d", editing.cursorWidth);
}

void UIText::SetCursorWidth() {
    editing_->cursorWidth = ConvertVp2Px(CURSOR_WIDTH_VP);
    editing_->cursorLayer->SetWidth(editing_->cursorWidth);
}

UIElementLayer* UIText::GetCursorLayer() const {
    return GetEditing().cursorLayer;
}

uint32_t UIText::GetCursorPosition() const {
    return GetEditing().cursorPosition;
}

int UIText::GetCursorWidth() const {
    return GetEditing().cursorWidth;
}

void UIText::SetTextCursorElement(Element* element) {
    if (!IsCursorValid() || element == nullptr) {
        return;
    }
    element->SetBlendMode(SkBlendMode::kDst);
    GetCursorLayer()->SetElement(element, GetComponentState(), GetLayoutDirection());
}

Element* UIText::GetTextCursorElement() const {
    return IsCursorValid() ? GetCursorLayer()->GetElement() : nullptr;
}

void UIText::SetCursorPosition(uint32_t offset) {
    Editing& editing = ProvideEditing();
    if (std::exchange(editing.cursorPosition, offset) == offset ||
        !editing.cursorTimer.IsActive()) {
        return;
    }
    editing.cursorBlinkOn = true;
    SetCursorVisibility(true, true);
    editing.cursorTimer.Stop();
    editing.cursorTimer.Start();
}

void UIText::SetCursorPosition(Vector2<int> position) {
    if (IsCursorValid()) {
        GetCursorLayer()->SetPosition(position);
    }
}

void UIText::SetCursorHeight(uint32_t offset) {
    if (IsCursorValid()) {
        GetCursorLayer()->SetHeight(DeterminCursorHeight(offset));
    }
}

int UIText::DeterminCursorHeight(uint32_t offset) {
    return SumOf(GetLineHeightByOffset(offset), ConvertVp2Px(CURSOR_WIDTH_VP));
}

void UIText::SetOnCursorChangeCallback(const std::function<void(uint32_t, uint32_t)>& callback) {
    ProvideEditing().onCursorChange = callback;
}

void UIText::OnCursorChange(uint32_t offset) {
    Fire(GetEditing().onCursorChange, offset, offset);
}

// Showing and blinking. --------------------------------------------------------------------------

bool UIText::IsCursorVisible() const {
    return editable_ && editing_->cursorVisible;
}

bool UIText::IsCursorShowable() const {
    return IsCursorVisible() && IsEditable() && !textSelected_;
}

void UIText::SetCursorVisible(bool visible) {
    if (visible && GetEditor() == nullptr) {
        TEXT_WARN("%s Set cursor visible fail.");
        return;
    }
    ProvideEditing().cursorVisible = visible;
    if (IsFocused()) {
        visible ? StartCursor() : StopCursor();
        UpdateCursorAndBubbleVisibility();
    }
}

void UIText::SetCursorVisibility(bool visible, bool force) {
    if (!IsCursorValid()) {
        return;
    }
    if (visible && !force && editing_->cursorTimer.IsActive()) {
        TEXT_TRACE("%s Do not set visible when blinking.");
        return;
    }
    if (const float alpha = visible ? 1 : 0; alpha != GetCursorLayer()->GetAlpha()) {
        GetCursorLayer()->SetAlpha(alpha);  // which asks for a frame
    }
}

void UIText::ShowCursor() {
    if (IsCursorVisible()) {
        SetCursorVisibility(true, false);
    }
}

void UIText::HideCursor() {
    if (IsCursorValid()) {
        editing_->cursorTimer.Stop();
        SetCursorVisibility(false, false);
    }
}

void UIText::StartCursor() {
    if (!IsCursorShowable()) {
        TEXT_WARN("%s can not show cursor, timer can not started: %d %d %d",
                  GetEditing().cursorVisible, IsEditable(), textSelected_);
        return;
    }
    if (!editing_->cursorTimer.IsActive()) {
        editing_->cursorBlinkOn = true;
        editing_->cursorTimer.Start();
    }
}

void UIText::StartBlink() {
    if (!IsCursorVisible() || textSelected_ || editing_->cursorTimer.IsActive() ||
        GetSceneRoot() == nullptr) {
        return;
    }
    SetCursorWidth();  // only in its scene does it know the density
    OnTextUpdateInternal();
    ShowCursor();
    StartCursor();
}

void UIText::StopBlink() {
    if (IsCursorValid()) {
        editing_->cursorTimer.Stop();
    }
    if (IsCursorVisible()) {
        SetCursorVisibility(false, false);
        const bool showsCursorNext = showsCursorNext_;
        OnTextUpdateInternal();
        showsCursorNext_ = showsCursorNext;  // the text is the same
    }
}

void UIText::OnCursorTimer() {
    if (!HasBubbles()) {
        editing_->cursorTimer.Stop();
        return;
    }
    const bool steady = textSelected_ || IsBubbleDragged();
    bool& on = editing_->cursorBlinkOn;
    if (steady && on) {
        return;
    }
    on = !on;
    SetCursorVisibility(on, true);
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
    if (GetCursorPosition() != NO_CURSOR) {
        MoveToPosition(GetCursorPosition());
    }
}

void UIText::SetAutoCursorAdjustmentEnabled(bool enabled) {
    ProvideEditing().autoCursorAdjustment = enabled;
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
