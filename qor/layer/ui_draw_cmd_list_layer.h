#pragma once

#include <functional>

#include "base/shared_data_pointer.h"
#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_draw_cmd_list_layer.h"
#include "qorcoreui_adapter/canvas/draw_cmd_list.h"

namespace KIVO::QOR {

class UIComponent;

/// Shows what a component's draw task has recorded. It is hidden until its owner enables drawing.
class UIDrawCmdListLayer : public UILayerWithTask<RenderTaskDrawCmdListLayer> {
public:
    using DrawTask = std::function<void(const UIComponent*, CanvasHolder*)>;

    UIDrawCmdListLayer();
    ~UIDrawCmdListLayer() override;

    void SetDrawTask(const DrawTask& task) { drawTask_ = task; }
    bool HasDrawTask() const { return drawTask_ != nullptr; }
    /// Sets the canvas that records into the layer's list. The caller keeps owning it, and may
    /// destroy it before the layer. Without a canvas, the layer shows nothing.
    void SetCanvasHolder(CanvasHolder* holder);
    CanvasHolder* GetCanvasHolder() const { return holder_.Get(); }
    /// Returns null without a canvas.
    DrawCmdList* GetDrawCmdListOfCanvasHolder() const;
    /// Calls the draw task, which replaces the recording. To show the new one, also call
    /// Invalidate. The task may destroy the layer. Without a canvas, only removes the recording.
    void RefreshDrawCmdList(const UIComponent* component);

private:
    void FillTask(RenderTaskDrawCmdListLayer& task) override;
    void StopRecording();

    DrawTask drawTask_;
    SharedDataPointer<CanvasHolder> holder_;
    DrawCmdList list_;
};

}  // namespace KIVO::QOR
