#pragma once

#include <memory>

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_shadow_layer.h"

namespace KIVO::QOR {

class UIOutLine;

/// Draws the shadow of an outline. It may reach out of the rectangle of the layer.
class UIShadowLayer : public UILayerWithTask<RenderTaskShadowLayer> {
public:
    UIShadowLayer();

    /// An empty outline stands for a rectangle of the layer's present size.
    void SetProperties(const UIOutLine& outline, const PlatformCanvas::ShadowInfo& shadow);
    const PlatformCanvas::ShadowInfo& GetShadowInfo() const { return shadow_; }

    /// Returns the whole area that Skia draws on, or the layer's rectangle if there is no shadow.
    RectT<int> GetDirtyRect() const override;

private:
    void FillTask(RenderTaskShadowLayer& task) override;

    std::unique_ptr<QORPath> path_;
    PlatformCanvas::ShadowInfo shadow_;
};

}  // namespace KIVO::QOR
