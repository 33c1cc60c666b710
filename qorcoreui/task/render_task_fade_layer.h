#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// Lets its area run into a colour towards the edges.
class RenderTaskFadeLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskFadeLayer> Create();

    void SetColor(const Colors::RgbColor& color);
    /// How far each fade reaches inwards; 0 for none.
    void SetFadeEdges(int left, int top, int right, int bottom);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    Colors::RgbColor color_{0};
    int left_ = 0;
    int top_ = 0;
    int right_ = 0;
    int bottom_ = 0;
};

}  // namespace KIVO::QOR
