#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "include/core/SkCanvas.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/text/decoration.h"

namespace KIVO::QOR {

class CanvasHolder;
class QORPath;

/// Lays text out and draws it, one font run at a time.
namespace Text {

/// Into the holder, or onto the canvas when there is none. `text` is UTF-16.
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
