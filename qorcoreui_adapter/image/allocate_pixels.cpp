#include "qorcoreui_adapter/image/allocate_pixels.h"

#include <limits>

namespace KIVO::QOR {

bool AllocatePixels(const SkImageInfo& info, SkBitmap& bitmap) {
    bitmap.reset();
    if (info.width() < 0 || info.height() < 0 ||
        info.computeMinByteSize() > std::numeric_limits<int32_t>::max()) {
        return false;
    }
    if (!bitmap.setInfo(info) || info.isEmpty()) {
        return true;  // no failure: an unknown alpha type or an empty size has no pixels
    }
    return bitmap.tryAllocPixels(info);
}

}  // namespace KIVO::QOR
