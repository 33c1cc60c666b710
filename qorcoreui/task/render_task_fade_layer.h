#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// Draws a colour over the edges of its area. The colour fades out inwards.
class RenderTaskFadeLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskFadeLayer> Create();

    void SetColor(const Colors::RgbColor& color);
    /// Sets how far the colour reaches inwards from each edge, in pixels. 0 draws none.
    void SetFadeEdges(int left, int top, int right, int bottom);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    Colors::RgbColor color_{0};
    // How far the colour reaches inwards from each edge.
    int left_ = 0;
    int top_ = 0;
    int right_ = 0;
    int bottom_ = 0;
};

}  // namespace KIVO::QOR
