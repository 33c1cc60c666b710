#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <memory>

#include "include/core/SkBitmap.h"
#include "include/core/SkCanvas.h"

namespace KIVO::QOR::Testing {

/// A bitmap with a canvas that draws on it. All pixels are transparent at first.
class Raster {
public:
    Raster(int width, int height) {
        bitmap_.allocN32Pixels(width, height);
        bitmap_.eraseColor(SK_ColorTRANSPARENT);
        canvas_ = std::make_unique<SkCanvas>(bitmap_);
    }

    SkCanvas& GetCanvas() { return *canvas_; }
    SkCanvas* operator->() { return canvas_.get(); }
    /// Returns the colour of a pixel as ARGB, not premultiplied.
    SkColor At(int x, int y) const { return bitmap_.getColor(x, y); }

private:
    SkBitmap bitmap_;
    std::unique_ptr<SkCanvas> canvas_;
};

/// Returns the largest difference between two pictures of the same size, in any channel of any
/// pixel.
inline int GetLargestDifference(const SkBitmap& a, const SkBitmap& b) {
    const auto* first = static_cast<const uint8_t*>(a.getPixels());
    const auto* second = static_cast<const uint8_t*>(b.getPixels());
    int largest = 0;
    for (size_t i = 0; i < a.computeByteSize(); ++i) {
        largest = std::max(largest, std::abs(first[i] - second[i]));
    }
    return largest;
}

}  // namespace KIVO::QOR::Testing
