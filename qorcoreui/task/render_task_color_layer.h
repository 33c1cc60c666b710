#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/render_task.h"
#include "qorcoreui_adapter/color/colors.h"

namespace KIVO::QOR {

/// Fills its area with one colour, which is white by default.
class RenderTaskColorLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskColorLayer> Create();

    void SetColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetColor() const { return color_; }

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    Colors::RgbColor color_;
};

}  // namespace KIVO::QOR
