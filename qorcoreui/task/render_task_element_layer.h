#pragma once

#include <memory>

#include "qorcoreui_adapter/canvas/i_element.h"
#include "qorcoreui_adapter/canvas/render_task.h"

namespace KIVO::QOR {

/// Shows an element, drawn by the plugin that the element gave.
class RenderTaskElementLayer : public RenderTask {
public:
    /// Stays with the caller. Null shows nothing.
    void SetElement(IElement* element);
    IElement* GetElement() const { return element_; }
    /// Does not ask for a new drawing by itself.
    void SetRenderPlugin(const std::shared_ptr<IElementRenderPlugin>& plugin) { plugin_ = plugin; }
    /// One of ScaleModeCalculater's. Without one the plugin fits the element into the task's area.
    void SetScaleMode(int mode);
    void SetLayoutRtlFlag(bool rtl);
    /// For the plugin; does nothing without one.
    void SetAdjustElementToContainer(bool adjust);

protected:
    void OnRender(CanvasHolder& holder) override;

private:
    void DrawScaled(CanvasHolder& holder);

    IElement* element_ = nullptr;
    int scaleMode_ = -1;
    bool layoutRtl_ = false;
    std::shared_ptr<IElementRenderPlugin> plugin_;
};

}  // namespace KIVO::QOR
