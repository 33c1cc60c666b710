#include "qorcoreui/task/render_task_color_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

std::unique_ptr<RenderTaskColorLayer> RenderTaskColorLayer::Create() {
    return std::make_unique<RenderTaskColorLayer>();
}

void RenderTaskColorLayer::SetColor(const Colors::RgbColor& color) {
    color_ = color;
    SetDirty();
}

void RenderTaskColorLayer::OnRender(CanvasHolder& holder) {
    Brush brush;
    brush.SetColor(color_.AsArgbInt());
    holder.DrawRect(GetArea(), brush);
}

}  // namespace KIVO::QOR
