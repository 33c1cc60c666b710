#pragma once

#include <memory>

#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/canvas/i_element.h"
#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

/// Shows an element, which is drawn by the render plugin that the element has created.
class RenderTaskElementLayer : public RenderTask {
public:
    /// The caller keeps owning the element. Null shows nothing.
    void SetElement(IElement* element);
    IElement* GetElement() const { return element_; }
    /// Does not mark the task as dirty. Call SetElement afterwards, which does.
    void SetRenderPlugin(const std::shared_ptr<IElementRenderPlugin>& plugin) { plugin_ = plugin; }
    /// Sets a mode of ScaleModeCalculater. With NONE, the default, the plugin itself fits the
    /// element into the task's area.
    void SetScaleMode(int mode);
    /// Sets whether the layout runs from right to left. FIT_START and FIT_END depend on this.
    void SetLayoutRtlFlag(bool rtl);
    /// Passes the flag on to the plugin, which ignores it. Does nothing without a plugin.
    void SetAdjustElementToContainer(bool adjust);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    void DrawScaled(CanvasHolder& holder);

    IElement* element_ = nullptr;
    int scaleMode_ = ScaleModeCalculater::NONE;
    bool layoutRtl_ = false;
    std::shared_ptr<IElementRenderPlugin> plugin_;
};

}  // namespace KIVO::QOR
