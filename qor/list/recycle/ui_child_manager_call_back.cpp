#include "qor/list/recycle/ui_child_manager_call_back.h"

#include "base/logger.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIChildManagerCallBack::UIChildManagerCallBack(UIListComponent* list) : list_(list) {}

int UIChildManagerCallBack::GetChildCount() const {
    return list_ ? static_cast<int>(list_->GetChildCount()) : 0;
}

int UIChildManagerCallBack::IndexOfChild(const UIComponent* child) const {
    return list_ ? list_->IndexOfChild(child) : -1;
}

UIComponent* UIChildManagerCallBack::GetChildAt(int offset) const {
    return list_ && offset >= 0 ? list_->GetChildAt(offset) : nullptr;
}

UIComponentOwner* UIChildManagerCallBack::GetChildComponentOwner(UIComponent* child) const {
    return list_ ? UIListComponent::GetChildComponentOwnerIn(child) : nullptr;
}

void UIChildManagerCallBack::AddComponent(UIComponent* child, int offset) {
    const SharedDataPointer<UIListComponent> list = list_;
    const SharedDataPointer<UIComponent> added(child);
    if (list && list->AddComponent(child, offset) && list && added) {
        list->ForwardChildViewBound(child);
    }
}

void UIChildManagerCallBack::RemoveViewAt(int offset) {
    const SharedDataPointer<UIListComponent> list = list_;
    const SharedDataPointer<UIComponent> child(GetChildAt(offset));
    if (!child) {
        return;
    }
    list->ForwardChildViewUnbound(child.Get());
    if (list && child) {
        list->RemoveComponent(child.Get());  // a listener may have changed its offset
    }
}

void UIChildManagerCallBack::RemoveUnboundedComponent(UIComponent* child, bool animate) {
    if (list_ && child != nullptr) {
        list_->RemoveUnboundedComponentInternal(child, animate);
    }
}

void UIChildManagerCallBack::RemoveAllViews() {
    const SharedDataPointer<UIListComponent> list = list_;
    if (!list) {
        return;
    }
    list->ForEachChild([&list](UIComponent& child) { list->ForwardChildViewUnbound(&child); });
    if (list) {
        list->RemoveRemoveAllComponents();
    }
}

void UIChildManagerCallBack::BoundViewToParent(UIComponent* child, int offset,
                                               UILayoutConfig* config) {
    if (!list_) {
        return;
    }
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        if (!owner->IsTmpUnbound() && !owner->ShouldIgnore()) {
            LogError("BoundViewToParent index=%d", offset);
            return;
        }
        owner->RemoveTmpUnboundFlag();
    }
    list_->BoundComponentToParent(child, offset, config);
}

void UIChildManagerCallBack::UnboundViewFromParent(int offset) {
    UIComponent* const child = GetChildAt(offset);
    if (child == nullptr) {
        return;
    }
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        if (owner->IsTmpUnbound() && !owner->ShouldIgnore()) {
            LogError("UnboundViewFromParent offset=%d", offset);
            return;
        }
        owner->AddFlags(UIComponentOwner::TMP_UNBOUND);
    }
    list_->UnboundComponentFromParent(child);
}

void UIChildManagerCallBack::OnEnteredHiddenState(UIComponent* child) {
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        owner->OnHiddenStateChanged(*list_, true);
    }
}

void UIChildManagerCallBack::OnLeftHiddenState(UIComponent* child) {
    if (UIComponentOwner* owner = GetChildComponentOwner(child)) {
        owner->OnHiddenStateChanged(*list_, false);
    }
}

}  // namespace KIVO::QOR
