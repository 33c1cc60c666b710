#pragma once

#include "include/core/SkBitmap.h"

namespace KIVO::QOR {

/// Gives the bitmap transparent pixels. Returns false, and leaves the bitmap without pixels, if the
/// width or height is negative, if the pixels would take more than 2^31 - 1 bytes, or if memory is
/// short. If the width or height is 0, or if the colour or alpha type is unknown, the bitmap gets
/// no pixels either, but the function returns true.
bool AllocatePixels(const SkImageInfo& info, SkBitmap& bitmap);

}  // namespace KIVO::QOR
