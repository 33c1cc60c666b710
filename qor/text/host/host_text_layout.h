#pragma once

#include <string>
#include <utility>

#include "qor/text/paragraph/const_layout.h"

namespace KIVO::QOR {

class CanvasHolder;

/// A paragraph layout with the operations as the host sees them. It has either a plain text, which
/// it owns, or a rich one, which it does not.
class HostTextLayout final : public ConstLayout {
public:
    using ConstLayout::ConstLayout;

    HostTextLayout(const QORPaint* paint, float widthLimit, std::u16string text);

    void UsePlainText(std::u16string text);
    void UseRichText(const RichText* richText);

    /// Null draws nothing.
    void Draw(CanvasHolder* canvas);

    // What was cut off to make room for an ellipsis.

    uint32_t GetEllipsisStart() const { return GetEllipsis().first; }
    uint32_t GetEllipsisCount() const { return GetEllipsis().second; }

    bool HasLine(int line) const { return static_cast<uint32_t>(line) < GetLineCount(); }
    float GetLineBottom(uint32_t line) const { return GetLineStartY(line) + GetLineHeight(line); }
    float GetLineAscent(uint32_t line) const { return GetLineHeightMetrics(line).ascent; }
    float GetLineDescent(uint32_t line) const { return GetLineHeightMetrics(line).descent; }
    float GetLineTopPadding(uint32_t line) const {
        return GetLineHeightMetrics(line).top - GetLineAscent(line);
    }
    float GetLineBottomPadding(uint32_t line) const {
        return GetLineHeightMetrics(line).bottom - GetLineDescent(line);
    }

    // Offsets are held against the text as it is now, laid out or not.

    /// -1 outside the text.
    int FindLineOf(int offset) const;
    /// An offset outside the text goes to its nearer end.
    int MoveCursor(int offset, CursorMoveDirection direction) const;

private:
    int GetTextLength() const;
    std::pair<uint32_t, uint32_t> GetEllipsis() const;

    std::u16string plainText_;
};

}  // namespace KIVO::QOR
