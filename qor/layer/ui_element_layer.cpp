#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {

UIElementLayer::~UIElementLayer() {
    LeaveElement();
}

void UIElementLayer::SetElement(Element* element, UIComponentState state, int layoutDirection) {
    if (element == element_) {
        return;
    }
    LeaveElement();
    element_ = element;
    if (RenderTaskElementLayer* task = GetTask()) {
        FillTask(*task);
    }
    Invalidate();
    if (element == nullptr) {
        return;
    }
    element->GetDestroyNotificator().AddDestroyListener(this);
    element->AddAttributesChangedCallBack(this);
    // These calls come last: they may call listeners of the host, which may destroy this layer.
    element->SetLayoutDirection(layoutDirection);
    element->UpdateState(static_cast<int32_t>(state) < 0 ? 0 : state);  // -1 stands for no state
}

void UIElementLayer::SetScaleMode(int mode) {
    Change(scaleMode_, mode);
}

void UIElementLayer::AdjustToContainer(bool adjust) {
    SetScaleMode(adjust ? ScaleModeCalculater::FULL : ScaleModeCalculater::NONE);
}

void UIElementLayer::SetLayoutRtlFlag(bool rtl) {
    Change(layoutRtl_, rtl);
}

void UIElementLayer::OnDestroy(const Element* /*element*/) {
    element_ = nullptr;
    if (RenderTaskElementLayer* task = GetTask()) {
        task->SetElement(nullptr);
        Invalidate();  // or else the element would stay on the screen
    }
}

void UIElementLayer::OnAttributeChanged() {
    SetRenderDirty();
    Invalidate();
}

void UIElementLayer::FillTask(RenderTaskElementLayer& task) {
    // The task does not draw the element itself, but with the plugin that the element creates.
    const std::shared_ptr<IElementRenderPlugin> plugin =
        element_ != nullptr ? element_->CreateElementRenderPlugin() : nullptr;
    if (plugin != nullptr) {
        plugin->scaleMode = scaleMode_;
    }
    task.SetRenderPlugin(plugin);
    task.SetElement(element_);
    task.SetScaleMode(scaleMode_);
    task.SetLayoutRtlFlag(layoutRtl_);
}

void UIElementLayer::LeaveElement() {
    if (element_ != nullptr) {
        element_->GetDestroyNotificator().RemoveDestroyListener(this);
        element_->RemoveAttributesChangedCallBack(this);
    }
}

}  // namespace KIVO::QOR
