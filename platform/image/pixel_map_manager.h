#pragma once

#include "base/ref_base.h"
#include "platform/image/pixel_map.h"

namespace KIVO::Media {

/// The object whose handle a PixelMap of the host has. It holds a strong reference, so that the
/// pixel map lives as long as the host uses it.
struct PixelMapManager {
    StrongPtr<PixelMap> pixelMap;
};

}  // namespace KIVO::Media
