#pragma once

#include "qor/element/element.h"
#include "qor/layer/ui_layer_with_task.h"
#include "qorcoreui/task/render_task_element_layer.h"
#include "qorcoreui/task/scale_mode_calculater.h"

namespace KIVO::QOR {

/// Shows an element, and is drawn anew whenever that is invalidated.
class UIElementLayer : public UILayerWithTask<RenderTaskElementLayer>,
                       public OnDestroyListener<Element>,
                       public Element::AttributesChangedCallback {
public:
    ~UIElementLayer() override;

    /// The element stays with the caller, and either may end first. A new one is given the state
    /// and the layout direction; the present one again changes nothing.
    void SetElement(Element* element, UIComponentState state, int layoutDirection);
    Element* GetElement() const override { return element_; }

    /// One of ScaleModeCalculater's; NONE at first.
    void SetScaleMode(int mode);
    int GetScaleMode() const { return scaleMode_; }
    /// The scale mode FULL, or NONE.
    void AdjustToContainer(bool adjust);
    /// Where the scale modes see start and end.
    void SetLayoutRtlFlag(bool rtl);

    void OnDestroy(const Element* element) override;
    void OnAttributeChanged() override;
    bool CanBeSeen() const override { return GetTask() != nullptr && UILayer::CanBeSeen(); }

private:
    void FillTask(RenderTaskElementLayer& task) override;
    void LeaveElement();

    Element* element_ = nullptr;
    int scaleMode_ = ScaleModeCalculater::NONE;
    bool layoutRtl_ = false;
};

}  // namespace KIVO::QOR
