#include "qorcoreui_adapter/image/allocate_pixels.h"

#include <limits>

namespace KIVO::QOR {

bool AllocatePixels(const SkImageInfo& info, SkBitmap& bitmap) {
    bitmap.reset();
    if (info.width() < 0 || info.height() < 0 ||
        info.computeMinByteSize() > std::numeric_limits<int32_t>::max()) {
        return false;
    }
    return !bitmap.setInfo(info) || info.isEmpty() || bitmap.tryAllocPixels(info);
}

}  // namespace KIVO::QOR
