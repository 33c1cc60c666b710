/*
 * Counts the vertices of a mesh from its cells.
 */
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

int PlatformCanvas::PixelMapDrawInfo::CountVertices() const {
    constexpr int64_t MAX_VERTICES = 65536;  // their indexes have 16 bits
    if (meshWidth <= 0 || meshHeight <= 0) {
        return 0;
    }
    // 64 bits keep the product from overflowing; 255 by 255 cells give 65,536, which still passes.
    const int64_t count = (int64_t{meshWidth} + 1) * (int64_t{meshHeight} + 1);
    return count <= MAX_VERTICES ? static_cast<int>(count) : 0;
}

}  // namespace KIVO::QOR
