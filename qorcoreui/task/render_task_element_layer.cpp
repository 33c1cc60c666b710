#include "qorcoreui/task/render_task_element_layer.h"

#include "base/numbers.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

void RenderTaskElementLayer::SetElement(IElement* element) {
    element_ = element;
    SetDirty();
}

void RenderTaskElementLayer::SetScaleMode(int mode) {
    scaleMode_ = mode;
    SetDirty();
}

void RenderTaskElementLayer::SetLayoutRtlFlag(bool rtl) {
    layoutRtl_ = rtl;
    SetDirty();
}

void RenderTaskElementLayer::SetAdjustElementToContainer(bool adjust) {
    if (plugin_ != nullptr) {
        plugin_->adjustElementToContainer = adjust;
        SetDirty();
    }
}

void RenderTaskElementLayer::OnRender(CanvasHolder& holder) {
    const bool isElementShown = element_ != nullptr && element_->GetCurrent() != nullptr;
    if (!isElementShown || plugin_ == nullptr) {
        return;
    }
    const bool isFittedByPlugin = scaleMode_ == ScaleModeCalculater::NONE;
    const bool isAreaEmpty = width_ == 0 || height_ == 0;
    if (isAreaEmpty && !isFittedByPlugin) {
        return;
    }
    if (isFittedByPlugin || scaleMode_ == ScaleModeCalculater::FULL) {
        plugin_->DrawElement(holder, element_, width_, height_);
    } else {
        DrawScaled(holder);
    }
    hasSharedItems_ = true;  // the plugin may have added items that other recordings hold too
}

void RenderTaskElementLayer::DrawScaled(CanvasHolder& holder) {
    const Rect source(0, 0, static_cast<float>(element_->GetOptimalWidth()),
                      static_cast<float>(element_->GetOptimalHeight()));
    const ScaleModeCalculater scaled(source, GetArea(), scaleMode_, layoutRtl_);
    const Rect content = ScaleModeCalculater::AtWholeUnit(scaled.GetContentRect());
    holder.Save();
    holder.Translate(content.x, content.y);
    plugin_->DrawElement(holder, element_, TruncToInt(content.width), TruncToInt(content.height));
    holder.Restore();
}

}  // namespace KIVO::QOR
