/*
 * Draws the shadow of a path that SetProperties has handed over together with the shadow's
 * settings. Until a usable path has come, rendering only logs an error.
 */
#include "qorcoreui/task/render_task_shadow_layer.h"

#include "base/logger.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

std::unique_ptr<RenderTaskShadowLayer> RenderTaskShadowLayer::Create() {
    return std::make_unique<RenderTaskShadowLayer>();
}

void RenderTaskShadowLayer::SetProperties(const std::unique_ptr<QORPath>& path,
                                          const PlatformCanvas::ShadowInfo& shadow) {
    if (path == nullptr || path->IsEmpty()) {
        LogError("RenderTaskShadowLayer::SetProperties path is empty");
        return;
    }
    // The task owns this copy, so the caller may change or drop its own path afterwards.
    path_.reset(QORPath::CloneQORPath(*path));
    shadow_ = shadow;
    SetDirty();
}

void RenderTaskShadowLayer::OnRender(CanvasHolder& holder) {
    if (path_ == nullptr) {
        LogError("RenderTaskShadowLayer::OnRender path is empty");
        return;
    }
    holder.DrawShadow(path_.get(), shadow_);
}

}  // namespace KIVO::QOR
