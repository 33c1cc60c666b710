#pragma once

#include <memory>

#include "qorcoreui/task/boundary.h"
#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

/// Clips the layers that follow in the same parent, until a RenderTaskRestoreLayer ends the clip.
class RenderTaskClipBeginLayer : public RenderTask {
public:
    static std::unique_ptr<RenderTaskClipBeginLayer> Create();

    int GetOpenedClips() const override { return 1; }

    /// Null clips nothing.
    void SetBoundary(std::shared_ptr<Boundary> boundary);
    std::shared_ptr<Boundary> GetBoundary() const { return boundary_; }

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    std::shared_ptr<Boundary> boundary_;
};

}  // namespace KIVO::QOR
