#pragma once

#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

class DrawCmdList;

/// Shows the drawing that a component has recorded, until the component records another.
class RenderTaskDrawCmdListLayer : public RenderTask {
public:
    /// A new size does not make the task dirty: the recorded drawing does not depend on it.
    void SetWidth(int width) override { width_ = width; }
    void SetHeight(int height) override { height_ = height; }

    /// The caller keeps owning the list. Null shows nothing.
    void SetDrawCmdList(DrawCmdList* list);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    DrawCmdList* list_ = nullptr;
};

}  // namespace KIVO::QOR
