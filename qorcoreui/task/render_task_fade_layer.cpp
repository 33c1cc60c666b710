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
    const float width = static_cast<float>(width_);
    const float height = static_cast<float>(height_);
    const float left = static_cast<float>(left_);
    const float top = static_cast<float>(top_);
    const float right = static_cast<float>(right_);
    const float bottom = static_cast<float>(bottom_);
    const Edge edges[] = {
        {left_, {0, 0}, {left, 0}, {0, 0, left, height}},
        {top_, {0, 0}, {0, top}, {0, 0, width, top}},
        {right_, {width, 0}, {width - right, 0}, {width - right, 0, right, height}},
        {bottom_, {0, height}, {0, height - bottom}, {0, height - bottom, width, bottom}},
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
