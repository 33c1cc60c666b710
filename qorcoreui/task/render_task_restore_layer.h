#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

/// Ends the clip of the RenderTaskClipBeginLayer before it.
class RenderTaskRestoreLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskRestoreLayer> Create();

    int GetOpenedClips() const override { return -1; }

protected:
    void OnRender(CanvasHolder& holder) override;
};

}  // namespace KIVO::QOR
