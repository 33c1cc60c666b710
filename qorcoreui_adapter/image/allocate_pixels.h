#pragma once

#include "include/core/SkBitmap.h"

namespace KIVO::QOR {

/// Gives the bitmap transparent pixels. False, and no pixels, for a negative size, for more than
/// 2^31 - 1 bytes, and when memory is short. An empty size and an unknown type take no pixels and
/// succeed.
bool AllocatePixels(const SkImageInfo& info, SkBitmap& bitmap);

}  // namespace KIVO::QOR
