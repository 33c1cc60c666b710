#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "include/core/SkCanvas.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/text/decoration.h"

namespace KIVO::QOR {

class CanvasHolder;
class QORPath;

/// A part of a text that is drawn by itself, and looks as it does in it. Unless it is all of the
/// text, the paint's direction is one of the forced ones.
struct TextPart {
    static TextPart All(std::u16string_view text) {
        const auto length = static_cast<uint32_t>(text.size());
        return {text, 0, length, 0, length};
    }

    /// Includes the letters around the part, which decide how those of the part join.
    std::u16string_view text;
    /// [shapedStart, shapedEnd) has one style and is shaped as a whole, so that kerning and
    /// ligatures work across the ends of the part. A ligature is drawn with the part that holds its
    /// first letter.
    uint32_t shapedStart;
    uint32_t shapedEnd;
    /// [start, end) is drawn.
    uint32_t start;
    uint32_t end;
};

/// Lays text out and draws it, one font run at a time.
namespace Text {

/// Into the holder, or onto the canvas when there is none. The part begins at `x`.
void DrawText(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint, const TextPart& part,
              float x, float y);
/// All of a text; `text` is UTF-16.
void DrawText(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint, const uint16_t* text,
              size_t length, float x, float y, const std::shared_ptr<Decoration>& decoration);

/// Glyphs whose middle lies beyond the path are left out.
void DrawTextOnPath(SkCanvas& canvas, const QORPaint& paint, const std::u16string& text,
                    const QORPath& path, float hOffset, float vOffset);

/// Appends the outlines to `destination`.
void GetTextPath(const QORPaint& paint, const std::u16string& text, float x, float y,
                 QORPath* destination);

}  // namespace Text

}  // namespace KIVO::QOR
