#include "qor/list/adornment_layer.h"

#include <utility>

#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

AdornmentLayer::AdornmentLayer(UIListComponent& list, Side side) : list_(list), side_(side) {
    layer_.deletedWithParent = false;
    layer_.SetDrawEnable(true);
    layer_.SetDrawTask(
        [this](const UIComponent*, CanvasHolder* canvas) { DrawAdornments(canvas); });
}

void AdornmentLayer::Refresh() {
    if (layer_.GetCanvasHolder() == nullptr && layer_.GetParent() == nullptr) {
        return;
    }
    PlaceBesideContent();
    layer_.SetRect({0, 0, list_.GetWidth(), list_.GetHeight()});
    const bool wasAdorned = std::exchange(adorned_, list_.GetListAdornmentCount() > 0);
    if (!wasAdorned && !adorned_) {
        return;  // or each change of an item would repaint the whole list
    }
    layer_.Invalidate();
    layer_.RefreshDrawCmdList(&list_);
}

// A slot that is filled later may come between the two.
void AdornmentLayer::PlaceBesideContent() {
    UILayerGroup& group = list_.GetLayerGroup();
    const UILayer& content = *list_.GetSlotLayer(UIComponent::LAYER_SLOT_CONTENT);
    const int index = group.GetChildIndex(layer_);
    if (index >= 0 && index == group.GetChildIndex(content) + (side_ == OVER ? 1 : -1)) {
        return;
    }
    group.DeleteChild(layer_);
    group.InsertChild(layer_, group.GetChildIndex(content) + (side_ == OVER ? 1 : 0));
    layer_.AddToScene();
}

void AdornmentLayer::DrawAdornments(CanvasHolder* canvas) const {
    for (const SharedDataPointer<UIListAdornment>& adornment : list_.GetListAdornments()) {
        if (adornment && side_ == UNDER) {
            adornment->OnDraw(canvas, &list_, list_.GetState());
        } else if (adornment) {
            adornment->OnDrawOver(canvas, &list_, list_.GetState());
        }
    }
}

}  // namespace KIVO::QOR
