#include "qorcoreui/task/render_task_draw_cmd_list_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

namespace KIVO::QOR {

void RenderTaskDrawCmdListLayer::SetDrawCmdList(DrawCmdList* list) {
    list_ = list;
    SetDirty();
}

void RenderTaskDrawCmdListLayer::OnRender(CanvasHolder& holder) {
    // Only a holder that records can take the items. On any other canvas, the task draws nothing.
    DrawCmdList* recording = list_ != nullptr ? holder.GetDrawCmdList() : nullptr;
    if (recording == nullptr) {
        return;
    }
    list_->ShareOpItems(*recording);
    hasSharedItems_ = true;
}

}  // namespace KIVO::QOR
