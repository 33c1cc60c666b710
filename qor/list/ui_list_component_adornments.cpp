// The adornments of a list: the space that they need, and the layers in which they draw.

#include <algorithm>

#include "base/logger.h"
#include "qor/list/adornment_layer.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

namespace {

// Adds the four sides one by one through pointers to members. The addition saturates, so very
// large offsets stop at the limit instead of overflowing.
void Add(UIAround& sum, const UIAround& more) {
    for (const auto side : {&UIAround::left, &UIAround::top, &UIAround::right, &UIAround::bottom}) {
        sum.*side = SaturatingAdd(sum.*side, more.*side);
    }
}

}  // namespace

// Inserts before the entry at index, and appends for an index outside the list. With three
// adornments, index 1 puts the new one second, while -1, 3 and 7 all put it last. Null is ignored.
void UIListComponent::AddListAdornment(UIListAdornment* adornment, int index) {
    LogInfo("UIListComponent:%s IN", __func__);
    if (adornment == nullptr) {
        return;
    }
    const int count = GetListAdornmentCount();
    uiListAdornments_.emplace(
        uiListAdornments_.begin() + (index >= 0 && index < count ? index : count), adornment);
    if (parts_.layout) {
        RefreshAdornmentInsets();
    }
}

void UIListComponent::RemoveListAdornment(UIListAdornment* adornment) {
    LogInfo("UIListComponent:%s IN", __func__);
    // The check comes before the list is touched, so a call during a layout or scroll is reported
    // while the adornments are still unchanged.
    if (parts_.layout) {
        parts_.layout->AssertNotInLayoutOrScroll(
            "Cannot remove item decoration during a scroll or layout");
    }
    // Null is ignored: it would match the entry of an adornment that has been destroyed.
    const auto entry = std::find(uiListAdornments_.begin(), uiListAdornments_.end(), adornment);
    if (adornment != nullptr && entry != uiListAdornments_.end()) {
        uiListAdornments_.erase(entry);
    }
    if (uiListAdornments_.empty()) {
        LogInfo("UIListComponent:%s uiListAdornments_ is empty", __func__);
    }
    RefreshAdornmentInsets();
}

void UIListComponent::RemoveListAdornmentAt(int index) {
    if (index >= 0 && index < GetListAdornmentCount()) {
        RemoveListAdornment(GetListAdornmentAt(index));
    }
}

UIListAdornment* UIListComponent::GetListAdornmentAt(int index) const {
    return index >= 0 && index < GetListAdornmentCount() ? uiListAdornments_[index].Get() : nullptr;
}

void UIListComponent::InvalidateListAdornments() {
    LogInfo("UIListComponent:%s IN", __func__);
    // With no adornments there are no insets to renew, so this returns before the check below and
    // is allowed even during a layout or scroll.
    if (uiListAdornments_.empty()) {
        return;
    }
    if (parts_.layout) {
        parts_.layout->AssertNotInLayoutOrScroll(
            "Cannot invalidate item decorations during a scroll or layout");
    }
    RefreshAdornmentInsets();
}

// Both steps are needed: GetItemAdornmentsForChild returns the stored insets until they are marked
// dirty, so a layout alone would reuse the old space.
void UIListComponent::RefreshAdornmentInsets() {
    SetItemDecorInsetsDirty();
    RequestLayout();
}

// Returns a pointer into the child's layout config, not a copy, or null if the child has none. The
// insets are the sum over the adornments: left offsets of 4 and 6 give a left inset of 10.
UIAround* UIListComponent::GetItemAdornmentsForChild(UIComponent* child) {
    UIListLayoutConfig* config = UIListLayoutConfig::Of(child);
    if (config == nullptr) {
        return nullptr;
    }
    // In the pre-layout, a changed item keeps the space that it had before the change.
    const bool keepsFormerSpace = parts_.state->IsInPreLayout() &&
                                  (config->IsListItemChanged() || config->IsListViewInvalid());
    // The early return leaves the dirty flag as it is, so a changed item that is dirty gets its
    // new insets on the first call after the pre-layout.
    if (!config->GetInsetsDirty() || keepsFormerSpace) {
        return config->GetDecorInsets();
    }

    UIAround sum;
    for (const SharedDataPointer<UIListAdornment>& adornment : GetListAdornments()) {
        if (adornment) {
            // Each adornment gets fresh offsets, so values left by one are not counted again for
            // the next.
            UIAround offsets;
            adornment->GetItemOffsets(&offsets, child, this, parts_.state);
            Add(sum, offsets);
        }
    }
    config = UIListLayoutConfig::Of(child);  // the adornments may have replaced it
    if (config == nullptr) {
        return nullptr;
    }
    *config->GetDecorInsets() = sum;
    // Cleared only once the sum is stored, and on the config that was fetched again, so the flag
    // and the insets belong to the same object.
    config->SetInsetsDirty(false);
    return config->GetDecorInsets();
}

// Moving a child leaves its insets valid, so this asks for a redraw and not for a layout.
void UIListComponent::OnChildMoved() {
    if (!uiListAdornments_.empty()) {
        RequestInvalidate();
    }
}

void UIListComponent::SetUnderOverCanvas(CanvasHolder* under, CanvasHolder* over) {
    underLayer_->SetCanvas(under);
    overLayer_->SetCanvas(over);
}

void UIListComponent::CheckCanvasLayer() {
    underLayer_->Refresh();
    overLayer_->Refresh();
}

}  // namespace KIVO::QOR
