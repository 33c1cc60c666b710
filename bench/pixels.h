#pragma once

#include <algorithm>
#include <cstring>

#include "include/core/SkBitmap.h"
#include "platform/image/pixel_map.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR::Bench {

inline SkBitmap NewWhitePixels(int width, int height) {
    SkBitmap pixels;
    pixels.allocN32Pixels(width, height);
    pixels.eraseColor(SK_ColorWHITE);
    return pixels;
}

/// Compares two bitmaps of the same size.
inline bool HaveSamePixels(const SkBitmap& one, const SkBitmap& other) {
    return std::memcmp(one.getPixels(), other.getPixels(), one.computeByteSize()) == 0;
}

/// Gives the bitmap a half transparent picture, which has to be blended when it is drawn.
inline void SetTranslucentPicture(PlatformBitmap& bitmap, int width, int height) {
    const StrongPtr<Media::PixelMap> pixelMap(
        Media::PixelMap::Create(
            {width, height, Media::PixelFormat::BGRA_8888, Media::AlphaType::PREMULTIPLIED})
            .release());
    std::fill_n(pixelMap->GetPixels(), pixelMap->GetByteCount(), 0x80);
    bitmap.SetPixelMap(pixelMap.Get());
}

}  // namespace KIVO::QOR::Bench
