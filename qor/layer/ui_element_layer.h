#pragma once

#include "qor/element/element.h"
#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_element_layer.h"
#include "qorcoreui/task/scale_mode_calculater.h"

namespace KIVO::QOR {

/// Shows an element. The layer is drawn again whenever the element is invalidated.
class UIElementLayer : public UILayerWithTask<RenderTaskElementLayer>,
                       public OnDestroyListener<Element>,
                       public Element::AttributesChangedCallback {
public:
    ~UIElementLayer() override;

    /// Shows `element`, or nothing for null, and gives it the state and the layout direction. A
    /// state that is negative as an int, such as -1, counts as 0. Does nothing if the layer shows
    /// this element already. The caller keeps owning the element, and may destroy it before the
    /// layer.
    void SetElement(Element* element, UIComponentState state, int layoutDirection);
    Element* GetElement() const override { return element_; }

    /// Sets a mode of ScaleModeCalculater. The default is NONE.
    void SetScaleMode(int mode);
    int GetScaleMode() const { return scaleMode_; }
    /// Sets the scale mode to FULL, or to NONE for false.
    void AdjustToContainer(bool adjust);
    /// Sets on which side FIT_START and FIT_END place the element.
    void SetLayoutRtlFlag(bool rtl);

    void OnDestroy(const Element* element) override;
    void OnAttributeChanged() override;
    /// Tells the element whether this layer may show it in the next frame.
    bool CanBeSeen() const override { return GetTask() != nullptr && UILayer::CanBeSeen(); }

private:
    void FillTask(RenderTaskElementLayer& task) override;
    /// Removes the listeners of this layer from the element.
    void LeaveElement();

    Element* element_ = nullptr;
    int scaleMode_ = ScaleModeCalculater::NONE;
    bool layoutRtl_ = false;
};

}  // namespace KIVO::QOR
