#pragma once

#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

/// Makes its area transparent, whatever was drawn there before.
class RenderTaskTransparentLayer : public RenderTask {
protected:
    void OnRender(CanvasHolder& holder) override;
};

}  // namespace KIVO::QOR
