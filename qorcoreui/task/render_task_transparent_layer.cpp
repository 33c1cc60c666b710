/*
 * Clips the canvas to the task's area before clearing, so that the clear stays inside it.
 */
#include "qorcoreui/task/render_task_transparent_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

void RenderTaskTransparentLayer::OnRender(CanvasHolder& holder) {
    holder.ClipRect(GetArea(), PlatformCanvas::INTERSECT);
    holder.ClearDraw();
}

}  // namespace KIVO::QOR
