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

    /// Into the holder, or onto the canvas when there is none; nothing without either.
    void DrawDecorBefore(SkCanvas* canvas, CanvasHolder* holder) const;
};

}  // namespace KIVO::QOR
