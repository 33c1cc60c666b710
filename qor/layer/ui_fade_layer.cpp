/*
 * Stores the fade colour and edge widths, which FillTask passes on together.
 */
#include "qor/layer/ui_fade_layer.h"

namespace KIVO::QOR {

void UIFadeLayer::SetFadeEffectColor(const Colors::RgbColor& color) {
    color_ = color;
    UpdateTask();
}

void UIFadeLayer::SetFadeEdges(const Vector4<int>& edges) {
    edges_ = edges;
    UpdateTask();
}

void UIFadeLayer::FillTask(RenderTaskFadeLayer& task) {
    task.SetColor(color_);
    // x, y, z and w are left, top, right and bottom.
    task.SetFadeEdges(edges_.x, edges_.y, edges_.z, edges_.w);
}

}  // namespace KIVO::QOR
