#pragma once

#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_transparent_layer.h"

namespace KIVO::QOR {

/// Makes its area transparent, whatever was drawn there before.
class UITransparentLayer : public UILayerWithTask<RenderTaskTransparentLayer> {};

}  // namespace KIVO::QOR
