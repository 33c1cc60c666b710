#include "qor/layer/ui_draw_cmd_list_layer.h"

#include "base/call_if_set.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

UIDrawCmdListLayer::UIDrawCmdListLayer() {
    SetDrawEnable(false);  // until the owner enables it
}

UIDrawCmdListLayer::~UIDrawCmdListLayer() {
    StopRecording();
}

void UIDrawCmdListLayer::SetCanvasHolder(CanvasHolder* holder) {
    if (holder_ == holder) {
        return;
    }
    StopRecording();
    holder_ = holder;
    if (holder != nullptr) {
        holder->SetDrawCmdList(list_);
    }
    // The owner invalidates the layer when it refreshes the recording.
    if (RenderTaskDrawCmdListLayer* task = GetTask()) {
        FillTask(*task);
    }
}

DrawCmdList* UIDrawCmdListLayer::GetDrawCmdListOfCanvasHolder() const {
    return holder_ ? holder_->GetDrawCmdList() : nullptr;
}

void UIDrawCmdListLayer::RefreshDrawCmdList(const UIComponent* component) {
    if (!holder_) {
        list_.ClearOpItems();  // recorded by an earlier holder
        SetRenderDirty();
        return;
    }
    if (!HasDrawTask()) {
        return;
    }
    // Each draw task begins without a matrix, clip and saves, also if the last one has left some. A
    // holder may record for several layers in turn.
    holder_->StartRecording(list_);
    holder_->Clear();
    SetRenderDirty();
    CallIfSet(drawTask_, component, holder_.Get());
}

void UIDrawCmdListLayer::FillTask(RenderTaskDrawCmdListLayer& task) {
    task.SetDrawCmdList(holder_ ? &list_ : nullptr);
}

void UIDrawCmdListLayer::StopRecording() {
    if (holder_) {
        holder_->ReleaseDrawCmdList(list_);
    }
}

}  // namespace KIVO::QOR
