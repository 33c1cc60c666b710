#pragma once

#include "base/ref_base.h"
#include "platform/image/pixel_map.h"

namespace KIVO::Media {

/// What a host's pixel map leads to: a strong reference of its own, so that the engine may come and
/// go with its references.
struct PixelMapManager {
    StrongPtr<PixelMap> pixelMap;
};

}  // namespace KIVO::Media
