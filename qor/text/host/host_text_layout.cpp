/*
 * Switches a ConstLayout between a plain text and a rich text, and puts range checks before its
 * drawing and offset lookups. Each switch sets the other source to null, so that the base class is
 * left with one text at most.
 */
#include "qor/text/host/host_text_layout.h"

#include <algorithm>

#include "qor/text/paragraph/const_layout_renderer.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {

HostTextLayout::HostTextLayout(const QORPaint* paint, float widthLimit, std::u16string text)
    : ConstLayout(paint, widthLimit, static_cast<const RichText*>(nullptr)) {
    UsePlainText(std::move(text));  // the base class only keeps a pointer to it
}

void HostTextLayout::UsePlainText(std::u16string text) {
    plainText_ = std::move(text);
    SetRichText(nullptr);
    SetText(&plainText_);
}

void HostTextLayout::UseRichText(const RichText* richText) {
    plainText_ = std::u16string();
    SetText(nullptr);
    SetRichText(richText);
}

void HostTextLayout::Draw(CanvasHolder* canvas) {
    // The renderer is created at the first call. Created without a paint, it would never draw.
    if (canvas != nullptr && GetPaint() != nullptr) {
        // The cast is unchecked: the plugin has to be a ConstLayoutRenderer.
        static_cast<ConstLayoutRenderer&>(*CreateLayoutRenderPlugin()).DrawInClip(*canvas);
    }
}

int HostTextLayout::FindLineOf(int offset) const {
    const bool inText = offset >= 0 && offset < GetTextLength();
    return inText ? static_cast<int>(GetLineIndexByCharIndex(offset)) : -1;
}

int HostTextLayout::MoveCursor(int offset, CursorMoveDirection direction) const {
    // Unlike in FindLineOf, an offset equal to the length is accepted, because a cursor can stand
    // behind the last character. With 5 units, -3 gives 0 and 9 gives 5. Without a text the result
    // is 0.
    if (GetText() == nullptr || offset < 0 || offset > GetTextLength()) {
        return std::clamp(offset, 0, GetTextLength());
    }
    return static_cast<int>(GetOffsetByMoveDirection(offset, direction));
}

int HostTextLayout::GetTextLength() const {
    return GetText() != nullptr ? static_cast<int>(GetText()->size()) : 0;
}

std::pair<uint32_t, uint32_t> HostTextLayout::GetEllipsis() const {
    // Starts as 0, 0, which stays if GetTruncationResult sets nothing.
    std::pair<uint32_t, uint32_t> range;
    GetTruncationResult(range.first, range.second);
    return range;
}

}  // namespace KIVO::QOR
