/*
 * Sets the size of a task, which makes it dirty, and intersects rectangles.
 */
#include "qorcoreui_adapter/canvas/render_task.h"

#include <algorithm>

#include "base/numbers.h"

namespace KIVO::QOR {

void RenderTask::SetWidth(int width) {
    width_ = width;
    SetDirty();
}

void RenderTask::SetHeight(int height) {
    height_ = height;
    SetDirty();
}

Rect RenderTask::IntersectRect(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x);
    const float y = std::max(a.y, b.y);
    // Negative if the rectangles lie apart; the clamp below makes it 0.
    const float width = std::min(a.x + a.width, b.x + b.width) - x;
    const float height = std::min(a.y + a.height, b.y + b.height) - y;
    // Only the size loses its fraction: a width of 5.2 becomes 5.
    return Rect(x, y, static_cast<float>(std::max(TruncToInt(width), 0)),
                static_cast<float>(std::max(TruncToInt(height), 0)));
}

}  // namespace KIVO::QOR
