#include "qorcoreui/task/render_task_fade_layer.h"

#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

std::unique_ptr<RenderTaskFadeLayer> RenderTaskFadeLayer::Create() {
    return std::make_unique<RenderTaskFadeLayer>();
}

void RenderTaskFadeLayer::SetColor(const Colors::RgbColor& color) {
    color_ = color;
    SetDirty();
}

void RenderTaskFadeLayer::SetFadeEdges(int left, int top, int right, int bottom) {
    left_ = left;
    top_ = top;
    right_ = right;
    bottom_ = bottom;
    SetDirty();
}

void RenderTaskFadeLayer::OnRender(CanvasHolder& holder) {
    struct Edge {
        int length;      // how far the colour reaches inwards
        QORPoint outer;  // where the colour is full
        QORPoint inner;  // where it has faded out
        Rect area;
    };
    const float w = static_cast<float>(width_);
    const float h = static_cast<float>(height_);
    const float l = static_cast<float>(left_);
    const float t = static_cast<float>(top_);
    const float r = static_cast<float>(right_);
    const float b = static_cast<float>(bottom_);
    const Edge edges[] = {
        {left_, {0, 0}, {l, 0}, {0, 0, l, h}},
        {top_, {0, 0}, {0, t}, {0, 0, w, t}},
        {right_, {w, 0}, {w - r, 0}, {w - r, 0, r, h}},
        {bottom_, {0, h}, {0, h - b}, {0, h - b, w, b}},
    };

    const uint32_t color = color_.AsArgbInt();
    const uint32_t transparent = color & 0xFFFFFF;
    for (const Edge& edge : edges) {
        if (edge.length <= 0) {
            continue;
        }
        const QORLinearGradientShader shader(/*matrix=*/nullptr, {edge.outer, edge.inner}, {0, 1},
                                             {color, transparent}, /*tileMode=*/0);
        QORPaint paint;
        paint.SetShader(&shader);
        holder.DrawRect(edge.area, paint);
    }
}

}  // namespace KIVO::QOR
