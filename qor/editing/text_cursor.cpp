/*
 * Shows and hides the cursor through the alpha of its layer, which a timer toggles by calling
 * Blink. Each change of the alpha goes through SetVisibility, so a missing layer or a pause also
 * holds back the blinking.
 */
#include "qor/editing/text_cursor.h"

#include <utility>

#include "qor/editing/text_bubbles.h"
#include "qor/label/text_log.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

TextCursor::TextCursor(UIText& text, const TextBubbles& bubbles) : text_(text), bubbles_(bubbles) {
    timer_.SetInterval(BLINK_MS);
    timer_.SetCallback([this] { Blink(); });
    timer_.RunOnlyWhile([this] { return text_.CanBeSeen(); });  // a running timer requests frames
}

void TextCursor::CreateLayer() {
    if (layer_ != nullptr) {
        return;
    }
    layer_ = new UIElementLayer();
    text_.AddLayer(*layer_);
    UpdateWidth();
    TEXT_TRACE("cursor width: %d", width_);
}

void TextCursor::UpdateWidth() {
    width_ = text_.ConvertVp2Px(WIDTH_VP);
    layer_->SetWidth(width_);
}

void TextCursor::SetOffset(uint32_t offset) {
    // Stores the new offset in any case, and compares the old one with it.
    if (std::exchange(offset_, offset) == offset || !IsBlinking()) {
        return;
    }
    // Needed first, because StartBlinking does nothing while the timer runs.
    StopBlinking();
    StartBlinking();
}

void TextCursor::SetVisibility(bool visible, bool force) {
    if (layer_ == nullptr) {
        return;
    }
    if (visible && !force && IsBlinking()) {
        TEXT_TRACE("Do not set visible when blinking.");
        return;
    }
    if (const float alpha = visible && !paused_ ? 1 : 0; alpha != layer_->GetAlpha()) {
        layer_->SetAlpha(alpha);  // would request a frame even for the same alpha
    }
}

void TextCursor::Hide() {
    // Otherwise the next Blink could show the cursor again.
    StopBlinking();
    SetVisibility(/*visible=*/false, /*force=*/false);
}

void TextCursor::StartBlinking() {
    if (!IsBlinking() && !paused_) {
        blinkOn_ = true;
        SetVisibility(/*visible=*/true, /*force=*/true);
        timer_.Start();
    }
}

void TextCursor::Blink() {
    if (!bubbles_.AreAttached()) {
        StopBlinking();
        return;
    }
    // The timer runs on meanwhile. If a selection begins while the cursor is invisible, the next
    // call shows it, and later calls return early until the selection and any drag are over.
    const bool staysVisible = text_.IsTextSelected() || bubbles_.IsDragged();
    if (staysVisible && blinkOn_) {
        return;
    }
    blinkOn_ = !blinkOn_;
    SetVisibility(blinkOn_, /*force=*/true);
}

}  // namespace KIVO::QOR
