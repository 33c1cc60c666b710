#pragma once

#include <memory>

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_shadow_layer.h"

namespace KIVO::QOR {

class UIOutLine;

/// Draws the shadow that an outline casts, also beside the layer's own rectangle.
class UIShadowLayer : public UILayerWithTask<RenderTaskShadowLayer> {
public:
    UIShadowLayer();

    /// An empty outline stands for the layer's rectangle as it is now.
    void SetProperties(const UIOutLine& outline, const PlatformCanvas::ShadowInfo& shadow);
    const PlatformCanvas::ShadowInfo& GetShadowInfo() const { return shadow_; }

    /// All that Skia will draw on.
    RectT<int> GetDirtyRect() const override;

private:
    void FillTask(RenderTaskShadowLayer& task) override;

    std::unique_ptr<QORPath> path_;
    PlatformCanvas::ShadowInfo shadow_;
};

}  // namespace KIVO::QOR
