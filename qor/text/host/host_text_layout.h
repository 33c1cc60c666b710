#pragma once

#include <string>
#include <utility>

#include "qor/text/paragraph/const_layout.h"

namespace KIVO::QOR {

class CanvasHolder;

/// A ConstLayout with the functions of the host's class TextLayout. It has either a plain text,
/// which it owns, or a rich text, which belongs to the caller.
class HostTextLayout final : public ConstLayout {
public:
    using ConstLayout::ConstLayout;

    HostTextLayout(const QORPaint* paint, float widthLimit, std::u16string text);

    void UsePlainText(std::u16string text);
    void UseRichText(const RichText* richText);

    /// Does nothing if `canvas` is null, or if the layout has no paint.
    void Draw(CanvasHolder* canvas);

    // The part of the text that an ellipsis replaces.

    uint32_t GetEllipsisStart() const { return GetEllipsis().first; }
    uint32_t GetEllipsisCount() const { return GetEllipsis().second; }

    bool HasLine(int line) const {
        return line >= 0 && static_cast<uint32_t>(line) < GetLineCount();
    }
    float GetLineBottom(uint32_t line) const { return GetLineStartY(line) + GetLineHeight(line); }
    float GetLineAscent(uint32_t line) const { return GetLineHeightMetrics(line).ascent; }
    float GetLineDescent(uint32_t line) const { return GetLineHeightMetrics(line).descent; }
    float GetLineTopPadding(uint32_t line) const {
        return GetLineHeightMetrics(line).top - GetLineAscent(line);
    }
    float GetLineBottomPadding(uint32_t line) const {
        return GetLineHeightMetrics(line).bottom - GetLineDescent(line);
    }

    /// Returns -1 for an offset outside the text.
    int FindLineOf(int offset) const;
    /// Returns the offset that a cursor at `offset` moves to. An offset outside the text moves to
    /// the nearest end of the text.
    int MoveCursor(int offset, CursorMoveDirection direction) const;

private:
    int GetTextLength() const;
    /// Returns the start and the length of the part that an ellipsis replaces.
    std::pair<uint32_t, uint32_t> GetEllipsis() const;

    std::u16string plainText_;
};

}  // namespace KIVO::QOR
