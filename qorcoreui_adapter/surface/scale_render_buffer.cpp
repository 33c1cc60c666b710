#include "qorcoreui_adapter/surface/scale_render_buffer.h"

#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {

ScaleRenderBuffer& ScaleRenderBuffer::GetInstance() {
    static ScaleRenderBuffer instance;
    return instance;
}

bool ScaleRenderBuffer::IsScaled() const {
    return !NearlyEqual(scaleX, 1) || !NearlyEqual(scaleY, 1);
}

RectT<int> ScaleRenderBuffer::ToOutput(const RectT<int>& rect) const {
    if (!IsScaled() || rect.IsEmpty()) {
        return rect;
    }
    const float sx = scaleX;
    const float sy = scaleY;
    const int x = TruncToInt(rect.x * sx);
    const int y = TruncToInt(rect.y * sy);
    // The right and the bottom edge of a vast rectangle could overflow an int. So the sums are made
    // in floats, and the differences in 64 bits.
    const Rect exact = rect.ToRect();
    const int64_t right = TruncToInt(std::ceil((exact.x + exact.width) * sx));
    const int64_t bottom = TruncToInt(std::ceil((exact.y + exact.height) * sy));
    return RectT<int>(x, y, SaturatedInt(right - x), SaturatedInt(bottom - y));
}

}  // namespace KIVO::QOR
