#include "qorcoreui/task/render_task_draw_cmd_list_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

namespace KIVO::QOR {

void RenderTaskDrawCmdListLayer::SetDrawCmdList(DrawCmdList* list) {
    list_ = list;
    SetDirty();
}

void RenderTaskDrawCmdListLayer::OnRender(CanvasHolder& holder) {
    if (list_ == nullptr) {
        return;
    }
    // Only a holder that records can take the items. On any other canvas, the task draws nothing.
    if (DrawCmdList* recording = holder.GetDrawCmdList()) {
        list_->ShareOpItems(*recording);
        hasSharedItems_ = true;  // other layers may draw the same items
    }
}

}  // namespace KIVO::QOR
