#pragma once

#include <memory>

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_clip_begin_layer.h"

namespace KIVO::QOR {

class UIOutLine;

/// Clips the layers after it in its group, up to a UIRestoreLayer.
class UIClipBeginLayer : public UILayerWithTask<RenderTaskClipBeginLayer> {
public:
    UIClipBeginLayer();

    /// Clips to a copy of the outline. An empty outline leaves the clip as it was.
    void SetClipBegin(const UIOutLine& outline);

private:
    void FillTask(RenderTaskClipBeginLayer& task) override { task.SetBoundary(boundary_); }

    std::shared_ptr<Boundary> boundary_;
};

}  // namespace KIVO::QOR
