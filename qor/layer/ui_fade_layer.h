#pragma once

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_fade_layer.h"
#include "qorcoreui_adapter/geometry/vector4.h"

namespace KIVO::QOR {

/// Covers its edges with a colour that fades out towards the middle.
class UIFadeLayer : public UILayerWithTask<RenderTaskFadeLayer> {
public:
    void SetFadeEffectColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetFadeEffectColor() const { return color_; }
    /// Sets how many pixels the colour reaches inwards from the left, top, right and bottom edge.
    void SetFadeEdges(const Vector4<int>& edges);

private:
    void FillTask(RenderTaskFadeLayer& task) override;

    Vector4<int> edges_;
    Colors::RgbColor color_{0};
};

}  // namespace KIVO::QOR
