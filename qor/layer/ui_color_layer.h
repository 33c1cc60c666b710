/*
 * Keeps one colour in the layer, from which FillTask hands it to the render task.
 */
#pragma once

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_color_layer.h"

namespace KIVO::QOR {

/// Fills its area with one colour, white at first.
class UIColorLayer : public UILayerWithTask<RenderTaskColorLayer> {
public:
    void SetBackgroundColor(const Colors::RgbColor& color) {
        color_ = color;
        UpdateTask();
    }
    // The reference shows later changes of the colour and must not outlive the layer.
    const Colors::RgbColor& GetBackgroundColor() const { return color_; }

private:
    void FillTask(RenderTaskColorLayer& task) override { task.SetColor(color_); }

    Colors::RgbColor color_ = Colors::RgbPalette::White();
};

}  // namespace KIVO::QOR
