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

/// A part of a text that is drawn by itself, but looks the same as if the whole text were drawn:
/// its letters are joined and kerned with those around it.
struct TextPart {
    static TextPart All(std::u16string_view text) {
        const auto length = static_cast<uint32_t>(text.size());
        return {text, /*shapedStart=*/0, /*shapedEnd=*/length, /*start=*/0, /*end=*/length};
    }

    /// The text that contains the part. Letters around the part decide how those at its ends are
    /// joined.
    std::u16string_view text;
    /// [shapedStart, shapedEnd) has one style and is shaped as a whole, so that kerning and
    /// ligatures work across the ends of the part. A ligature is drawn with the part that holds its
    /// first letter. If the part is only a piece of this range, the paint must force a direction:
    /// minikin::Bidi::FORCE_LTR or FORCE_RTL.
    uint32_t shapedStart;
    uint32_t shapedEnd;
    /// [start, end) is the part to draw.
    uint32_t start;
    uint32_t end;
};

/// Lays text out and draws it, one font run at a time.
namespace Text {

/// Draws the part into `holder`, or onto `canvas` if `holder` is null. Does nothing if both are
/// null. The left end of the baseline is at (x, y).
void DrawText(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint, const TextPart& part,
              float x, float y);
/// Draws a whole text in the same way, with `decoration` behind it if that is not null. `text` is
/// UTF-16. Logs an error if it is null.
void DrawText(SkCanvas* canvas, CanvasHolder* holder, const QORPaint& paint, const uint16_t* text,
              size_t length, float x, float y, const std::shared_ptr<Decoration>& decoration);

/// Draws the text along the path. The paint's alignment decides where on the path it stands.
/// `hOffset` moves it forwards along the path, `vOffset` moves it below the path. Glyphs whose
/// middle lies beyond an end of the path are left out.
void DrawTextOnPath(SkCanvas& canvas, const QORPaint& paint, const std::u16string& text,
                    const QORPath& path, float hOffset, float vOffset);

/// Adds the outlines of the letters to `destination`. The paint's alignment decides whether the
/// text begins, is centred or ends at `x`. Logs an error if `destination` is null.
void GetTextPath(const QORPaint& paint, const std::u16string& text, float x, float y,
                 QORPath* destination);

}  // namespace Text

}  // namespace KIVO::QOR
