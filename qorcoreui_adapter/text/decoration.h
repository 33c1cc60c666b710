#pragma once

#include "include/core/SkCanvas.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

class CanvasHolder;

/// A filled rectangle behind a text.
struct Decoration {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
    Colors::RgbColor color;

    /// Draws the rectangle into `holder`, or onto `canvas` if `holder` is null. Does nothing if
    /// both are null. Call it before the text is drawn.
    void DrawDecorBefore(SkCanvas* canvas, CanvasHolder* holder) const;
};

}  // namespace KIVO::QOR
