#pragma once

#include <memory>

#include "platform/font/font_manager.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "testing/box_font.h"

namespace KIVO::QOR::Testing {

/// Returns a paint that draws each A as a box of 40 x 70 pixels, with an advance of 50 pixels.
inline QORPaint MakeBoxPaint() {
    const std::unique_ptr<Font> font(
        FontManager::CreateFontFromFamilies({MakeBoxFamily()}, /*weight=*/400, /*italic=*/0));
    QORPaint paint;
    paint.SetFont(font.get());
    paint.SetTextSize(100);
    return paint;
}

}  // namespace KIVO::QOR::Testing
