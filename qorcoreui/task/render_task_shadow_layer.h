#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

/// Draws the shadow that a shape casts.
class RenderTaskShadowLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskShadowLayer> Create();

    /// Returns false: a picture that is drawn without a scene graph has no shadows.
    bool NeedRenderToBitmap() const override { return false; }

    /// Keeps a copy of the path. A path that is null or empty is logged and changes nothing.
    void SetProperties(const std::unique_ptr<QORPath>& path,
                       const PlatformCanvas::ShadowInfo& shadow);
    const PlatformCanvas::ShadowInfo& GetShadowInfo() const { return shadow_; }

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    std::unique_ptr<QORPath> path_;
    PlatformCanvas::ShadowInfo shadow_;
};

}  // namespace KIVO::QOR
