// The layer slots, and what is drawn in them: draw tasks, background, foreground and corner mark.

#include <algorithm>

#include "base/logger.h"
#include "qor/component/background_changed_callback.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_corner_mark.h"
#include "qor/component/ui_relief.h"
#include "qor/layer/ui_draw_cmd_list_layer.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

SizeT<int> GetOptimalSize(const Element& element) {
    // A negative size counts as 0, so -1 and 0 compare as equal in SetBackground.
    return {std::max(element.GetOptimalWidth(), 0), std::max(element.GetOptimalHeight(), 0)};
}

}  // namespace

// The slots. --------------------------------------------------------------------------------------

void UIComponent::InsertToLayerGroup(LayerSlot slot, UILayer* layer) {
    if (slot >= LAYER_SLOT_COUNT || layer == nullptr) {
        LogWarn("InsertToLayerGroup unexpected input %u %p %s", slot, static_cast<void*>(layer),
                GetDescription());
        return;
    }
    // Inserting the layer that is already in the slot changes nothing. Without this check, the
    // code below would remove it first, and might delete it.
    UILayer* const old = FindSlotLayer(slot);
    if (layer == old) {
        return;
    }
    if (old != nullptr) {
        LogWarn("InsertToLayerGroup replace layer %u %s", slot, GetDescription());
        RemoveFromLayerGroup(slot);
    }
    // Put the layer below those of all higher slots.
    int index = 0;
    // The children are sorted by slot, and a null child marks the end. With slots 1, 4 and 7
    // present, a layer for slot 5 passes two of them and gets index 2.
    const UILayer* above = layerGroup_.GetChildByIndex(0);
    while (above != nullptr && above->slot < static_cast<int>(slot)) {
        above = layerGroup_.GetChildByIndex(++index);
    }
    // FindSlotLayer and later insertions compare this field, so it has to be set for every layer
    // in the group. As an int8_t, it holds slots up to 127.
    layer->slot = static_cast<int8_t>(slot);
    layerGroup_.InsertChild(*layer, index);
    layer->AddToScene();
}

void UIComponent::RemoveFromLayerGroup(LayerSlot slot) {
    UILayer* layer = FindSlotLayer(slot);
    if (layer == nullptr) {
        return;
    }
    layer->RemoveFromSceneGraph();
    // Detaches the layer but does not free it: its flag is read next.
    layerGroup_.DeleteChild(*layer);
    // The flag decides the ownership. A flagged layer dies here, so no pointer to it may be used
    // afterwards. Others stay with their owner.
    if (layer->deletedWithParent) {
        delete layer;
    }
    if (addedToScene_) {
        layerGroup_.Invalidate();
    }
}

UILayer* UIComponent::FindSlotLayer(LayerSlot slot) const {
    // Ends at the first null child, and returns null for an empty slot.
    for (size_t i = 0; UILayer* layer = layerGroup_.GetChildByIndex(i); ++i) {
        if (layer->slot == static_cast<int>(slot)) {
            return layer;
        }
    }
    return nullptr;
}

void UIComponent::InsertLayer(UILayer& layer, int index) {
    // The index counts the children of the content group. These layers have no slot, so the caller
    // chooses the order.
    contentGroup_.InsertChild(layer, index);
    if (addedToScene_) {
        layer.AddToScene();
    }
}

void UIComponent::RemoveLayer(UILayer& layer) {
    if (addedToScene_) {
        layer.Invalidate();  // requests a frame that no longer shows the layer
        layer.RemoveFromSceneGraph();
    }
    // The layer is detached, not deleted, so the caller can insert it again.
    contentGroup_.DeleteChild(layer);
}

void UIComponent::SetClipEnabled(bool enabled) {
    const UILayer::ClipMode mode = enabled ? UILayer::CLIP_ALWAYS : UILayer::CLIP_NEVER;
    layerGroup_.SetClipMode(mode);
    contentGroup_.SetClipMode(mode);
    if (addedToScene_) {
        layerGroup_.Invalidate();
    }
}

void UIComponent::AllowDrawingOutsideFrame() {
    // Unlike CLIP_NEVER, this leaves the clips of the scrolling containers around the component.
    layerGroup_.SetClipEnable(false);
    contentGroup_.SetClipEnable(false);
}

// Draw tasks. -------------------------------------------------------------------------------------

void UIComponent::OnDraw() {
    // RequestInvalidate sets this flag. It is cleared before the draw tasks run, so a task that
    // asks for another redraw sets it again and the request is not lost.
    if (!std::exchange(redrawRequested_, false)) {
        return;
    }
    for (const LayerSlot slot : {LAYER_SLOT_DRAW_UNDER_CONTENT, LAYER_SLOT_DRAW_OVER_CONTENT}) {
        auto* layer = GetSlotLayer<UIDrawCmdListLayer>(slot);
        if (layer != nullptr && layer->HasDrawTask()) {
            layer->Invalidate();
            layer->RefreshDrawCmdList(this);
        }
    }
    SetElementBounds();  // also updates the padding and the outline that the background gives
}

void UIComponent::SetDrawTaskUnderContent(const DrawTask& task, CanvasHolder* canvas) {
    SetDrawTask(LAYER_SLOT_DRAW_UNDER_CONTENT, task, canvas);
}

void UIComponent::SetDrawTaskOverContent(const DrawTask& task, CanvasHolder* canvas) {
    SetDrawTask(LAYER_SLOT_DRAW_OVER_CONTENT, task, canvas);
}

void UIComponent::SetDrawTask(LayerSlot slot, const DrawTask& task, CanvasHolder* canvas) {
    UIDrawCmdListLayer& layer = GetOrCreateLayer<UIDrawCmdListLayer>(slot);
    // A null task stops the drawing but keeps the layer in its slot for the next task.
    layer.SetDrawEnable(task != nullptr);
    layer.SetDrawTask(task);
    layer.SetCanvasHolder(canvas);
    // Sets the redraw flag, without which OnDraw would return before it records the new task.
    Invalidate();
}

// Elements. ---------------------------------------------------------------------------------------

Element* UIComponent::GetSlotElement(LayerSlot slot) const {
    const auto* layer = GetSlotLayer<UIElementLayer>(slot);
    // Null can mean an empty slot or a layer without an element.
    return layer != nullptr ? layer->GetElement() : nullptr;
}

UIElementLayer& UIComponent::GetOrCreateElementLayer(LayerSlot slot) {
    // Has to be read before GetOrCreateLayer fills the slot.
    const bool isNew = FindSlotLayer(slot) == nullptr;
    UIElementLayer& layer = GetOrCreateLayer<UIElementLayer>(slot);
    // Outside a scene, only the layer group knows the size that the last layout has set.
    if (isNew && !attachedToWindow_ && !layerGroup_.GetRect().IsEmpty()) {
        // A new layer has missed the resizing done by the last layout. Its position is relative to
        // the group, so a group of 80 by 60 at (100, 20) gives {0, 0, 80, 60}.
        layer.SetRect({0, 0, layerGroup_.GetWidth(), layerGroup_.GetHeight()});
    }
    layer.AdjustToContainer(true);
    return layer;
}

void UIComponent::ShowElement(UIElementLayer& layer, Element* element) {
    SetDirty();
    // With the focus effect off, the element is shown as if the component had no focus. The other
    // state flags pass through.
    const UIComponentState hiddenState = focusedEffect_ ? 0 : STATE_FOCUSED;
    layer.SetElement(element, stateFlags_ & ~hiddenState, GetLayoutDirection());
}

void UIComponent::SetBackground(Element* element) {
    // One callback object serves all backgrounds of the component, so the pointer that is removed
    // below is the one that was added.
    if (backgroundChanged_ == nullptr) {
        backgroundChanged_ = std::make_unique<BackgroundChangedCallback>(*this);
    }
    Element* old = GetBackground();
    if (old != nullptr && old != element) {
        // Otherwise the old element would go on reporting its changes to a component that no
        // longer shows it.
        old->RemoveAttributesChangedCallBack(backgroundChanged_.get());
    }
    if (element != nullptr) {
        element->AddAttributesChangedCallBack(backgroundChanged_.get());
    }
    // The minimum size of the component depends on the optimal size of the background. Another
    // background of the same size needs no layout, but the first one and its removal always do.
    const bool sameSize =
        old != nullptr && element != nullptr && GetOptimalSize(*old) == GetOptimalSize(*element);
    ShowElement(GetOrCreateElementLayer(LAYER_SLOT_BACKGROUND), element);
    // SetElementBounds skips a missing background, so the padding that the old one gave has to be
    // cleared here.
    if (element == nullptr) {
        SetBgPadding(0, 0, 0, 0, /*apply=*/true);
    }
    SetElementBounds();
    SwitchDefaultFocusBorder();
    // Replacing a 40 by 40 background with another of 40 by 40 skips the layout. Going from none
    // to 40 by 40 does not.
    if (!sameSize) {
        RequestLayout();
    }
}

void UIComponent::SetForeground(Element* element) {
    // Unlike a background, a foreground sets no padding here and requests no layout.
    ShowElement(GetOrCreateElementLayer(LAYER_SLOT_FOREGROUND), element);
    SwitchDefaultFocusBorder();
}

void UIComponent::SetElementBounds() {
    if (Element* background = GetBackground()) {
        if (HasSize()) {
            background->SetSize({GetWidth(), GetHeight()});
        }
        // Runs even while the component has no size, because the padding comes from the element.
        SetPaddingFromBackground(/*apply=*/true);
    }
    // Comes last, since the outline can depend on the background, which has its new size by now.
    if (relief_ != nullptr) {
        relief_->RebuildOutLine();
    }
}

UIRelief& UIComponent::GetRelief() {
    if (relief_ == nullptr) {
        relief_ = std::make_unique<UIRelief>(*this);
    }
    return *relief_;
}

void UIComponent::RefreshElement(Element* element) {
    // Ignores an element that the component does not show, such as a background replaced
    // meanwhile.
    if (verifyElement(element)) {
        Invalidate();
    }
}

bool UIComponent::verifyElement(Element* element) const {
    // A null element matches a slot that is empty.
    return element == GetBackground() || element == GetForeground() ||
           element == GetSlotElement(LAYER_SLOT_FOCUS_BORDER);
}

// The corner mark. --------------------------------------------------------------------------------

void UIComponent::SetCornerMark(UICornerMark* mark) {
    // While a mark is set, another one is refused and the old one stays. To change marks, pass
    // null first.
    if (cornerMark_ != nullptr || mark == nullptr) {
        LogWarn("SetCornerMark could be called only once, and input can't be null");
        if (mark == nullptr) {  // removes the mark, despite the warning
            DropCornerMark();
        }
        return;
    }
    // If another component still shows the mark, remove it there.
    UIComponent* previous = mark->shownOn_.Get();
    // DropCornerMark does not reset `shownOn_`, so the pointer alone does not prove that the mark
    // is still shown there. The text layer in the slot does.
    if (previous != nullptr &&
        previous->GetSlotLayer(LAYER_SLOT_CORNER_MARK_TEXT) == mark->GetMarkTextLayer()) {
        previous->DropCornerMark();
    }
    DropCornerMark();  // a destroyed mark may have left its layers here
    cornerMark_ = mark;
    mark->shownOn_ = this;
    InsertToLayerGroup(LAYER_SLOT_CORNER_MARK_BACKGROUND, mark->GetMarkBackgroundLayer());
    InsertToLayerGroup(LAYER_SLOT_CORNER_MARK_TEXT, mark->GetMarkTextLayer());
    // Needs `cornerMark_` and both layers in place, as it positions the layers and shows the
    // element.
    RefreshCornerMark();
}

void UIComponent::DropCornerMark() {
    // Also works without a mark, since RemoveFromLayerGroup ignores an empty slot.
    cornerMark_ = nullptr;
    RemoveFromLayerGroup(LAYER_SLOT_CORNER_MARK_BACKGROUND);
    RemoveFromLayerGroup(LAYER_SLOT_CORNER_MARK_TEXT);
}

bool UIComponent::RefreshCornerMark() {
    // The result tells the caller whether there is a mark.
    if (cornerMark_ == nullptr) {
        return false;
    }
    PlaceCornerMark(GetWidth());
    cornerMark_->ReLayoutText(this);
    Invalidate();
    ShowElement(*cornerMark_->GetMarkBackgroundLayer(), cornerMark_->GetElement());
    return true;
}

void UIComponent::PlaceCornerMark(int width) {
    for (const LayerSlot slot : {LAYER_SLOT_CORNER_MARK_BACKGROUND, LAYER_SLOT_CORNER_MARK_TEXT}) {
        if (UILayer* layer = GetSlotLayer(slot)) {
            // The mark sits at the left edge, or at the right edge in a right-to-left layout: a
            // width of 100 and a layer of 30 give x = 70. A layer wider than the component gets a
            // negative x.
            const int x = IsLayoutRtl() ? SaturatingSubtract(width, layer->GetWidth()) : 0;
            layer->SetPosition(x, 0);
        }
    }
}

void UIComponent::EnableCornerMark(bool enabled) {
    if (cornerMark_ == nullptr) {
        return;
    }
    // Both layers stay in their slots, so the mark can be shown again without another
    // SetCornerMark.
    cornerMark_->GetMarkBackgroundLayer()->SetDrawEnable(enabled);
    cornerMark_->GetMarkTextLayer()->SetDrawEnable(enabled);
    RequestLayout();
    Invalidate();
}

}  // namespace KIVO::QOR
