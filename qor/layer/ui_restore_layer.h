#pragma once

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_restore_layer.h"

namespace KIVO::QOR {

/// Ends the clip of the UIClipBeginLayer that precedes it in the same UILayerGroup.
class UIRestoreLayer : public UILayerWithTask<RenderTaskRestoreLayer> {};

}  // namespace KIVO::QOR
