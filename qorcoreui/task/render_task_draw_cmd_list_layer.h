#pragma once

#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

class DrawCmdList;

/// Shows what a component has recorded. What was shown stays until the component records again.
class RenderTaskDrawCmdListLayer : public RenderTask {
public:
    /// The size is no part of the drawing.
    void SetWidth(int width) override { width_ = width; }
    void SetHeight(int height) override { height_ = height; }

    /// The list stays with the caller; null shows nothing.
    void SetDrawCmdList(DrawCmdList* list);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    DrawCmdList* list_ = nullptr;
};

}  // namespace KIVO::QOR
