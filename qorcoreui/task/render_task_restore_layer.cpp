/*
 * Draws nothing and only restores the canvas, which matches the -1 that the class reports as
 * opened clips.
 */
#include "qorcoreui/task/render_task_restore_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

std::unique_ptr<RenderTaskRestoreLayer> RenderTaskRestoreLayer::Create() {
    return std::make_unique<RenderTaskRestoreLayer>();
}

void RenderTaskRestoreLayer::OnRender(CanvasHolder& holder) {
    holder.RestoreDirectly();
}

}  // namespace KIVO::QOR
