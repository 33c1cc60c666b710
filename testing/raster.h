#pragma once

#include <memory>

#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"

namespace KIVO::QOR::Testing {

/// Transparent pixels to draw on and to look at.
class Raster {
public:
    Raster(int width, int height) {
        bitmap_.allocN32Pixels(width, height);
        bitmap_.eraseColor(SK_ColorTRANSPARENT);
        canvas_ = std::make_unique<SkCanvas>(bitmap_);
    }

    SkCanvas& GetCanvas() { return *canvas_; }
    SkCanvas* operator->() { return canvas_.get(); }
    /// ARGB, not premultiplied.
    SkColor At(int x, int y) const { return bitmap_.getColor(x, y); }

private:
    SkBitmap bitmap_;
    std::unique_ptr<SkCanvas> canvas_;
};

}  // namespace KIVO::QOR::Testing
