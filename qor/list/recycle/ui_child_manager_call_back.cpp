#include "qor/list/recycle/ui_child_manager_call_back.h"

#include "base/logger.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIChildManagerCallBack::UIChildManagerCallBack(UIListComponent& list) : list_(list) {}

int UIChildManagerCallBack::GetChildCount() const {
    // If the list is a root, children that are no items may float over it. They come last.
    return static_cast<int>(list_.GetChildCount() - CountFloatingChildren(list_));
}

int UIChildManagerCallBack::IndexOfChild(const UIComponent* child) const {
    return list_.IndexOfChild(child);
}

UIComponent* UIChildManagerCallBack::GetChildAt(int offset) const {
    return offset >= 0 ? list_.GetChildAt(offset) : nullptr;
}

UIComponentOwner* UIChildManagerCallBack::GetChildComponentOwner(UIComponent* child) const {
    return UIListComponent::GetChildComponentOwnerIn(child);
}

void UIChildManagerCallBack::AddComponent(UIComponent* child, int offset) {
    if (list_.AddComponent(child, offset)) {
        list_.ForwardChildViewBound(child);
    }
}

void UIChildManagerCallBack::RemoveViewAt(int offset) {
    if (UIComponent* const child = GetChildAt(offset)) {
        list_.ForwardChildViewUnbound(child);
        // Not by the offset, which a listener may have changed.
        list_.RemoveComponent(child);
    }
}

void UIChildManagerCallBack::RemoveUnboundedComponent(UIComponent* child, bool animate) {
    if (child != nullptr) {
        list_.RemoveUnboundedComponentInternal(child, animate);
    }
}

void UIChildManagerCallBack::RemoveAllViews() {
    list_.ForEachChild([this](UIComponent& child) { list_.ForwardChildViewUnbound(&child); });
    list_.RemoveRemoveAllComponents();
}

void UIChildManagerCallBack::BoundViewToParent(UIComponent* child, int offset,
                                               UILayoutConfig* config) {
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        // The layout manager can mark an item as ignored. Such an item is not checked.
        if (!owner->IsTmpUnbound() && !owner->ShouldIgnore()) {
            LogError("BoundViewToParent index=%d", offset);
            return;
        }
        owner->RemoveTmpUnboundFlag();
    }
    list_.BoundComponentToParent(child, offset, config);
}

void UIChildManagerCallBack::UnboundViewFromParent(int offset) {
    UIComponent* const child = GetChildAt(offset);
    if (child == nullptr) {
        return;
    }
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        // The layout manager can mark an item as ignored. Such an item is not checked.
        if (owner->IsTmpUnbound() && !owner->ShouldIgnore()) {
            LogError("UnboundViewFromParent offset=%d", offset);
            return;
        }
        owner->AddFlags(UIComponentOwner::TMP_UNBOUND);
    }
    list_.UnboundComponentFromParent(child);
}

void UIChildManagerCallBack::OnEnteredHiddenState(UIComponent* child) {
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        owner->OnHiddenStateChanged(list_, /*hidden=*/true);
    }
}

void UIChildManagerCallBack::OnLeftHiddenState(UIComponent* child) {
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        owner->OnHiddenStateChanged(list_, /*hidden=*/false);
    }
}

}  // namespace KIVO::QOR
