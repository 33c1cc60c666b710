#include "qorcoreui/task/render_task_clip_begin_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

std::unique_ptr<RenderTaskClipBeginLayer> RenderTaskClipBeginLayer::Create() {
    return std::make_unique<RenderTaskClipBeginLayer>();
}

void RenderTaskClipBeginLayer::SetBoundary(std::shared_ptr<Boundary> boundary) {
    boundary_ = std::move(boundary);
    SetDirty();
}

void RenderTaskClipBeginLayer::OnRender(CanvasHolder& holder) {
    if (boundary_ == nullptr || !boundary_->ClipBoundary(holder)) {
        holder.Save();  // RenderTaskRestoreLayer always restores
    }
}

}  // namespace KIVO::QOR
