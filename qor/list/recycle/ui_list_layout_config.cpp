/*
 * Ties the layout configuration of a list item to the item's owner. After SetComponentOwner has
 * stored the owner, the state and position queries forward to it at each call, so nothing is
 * cached here. Absorb keeps that link when a configuration of another class arrives.
 */
#include "qor/list/recycle/ui_list_layout_config.h"

#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIListLayoutConfig* UIListLayoutConfig::Of(const UIComponent* component) {
    return component != nullptr ? QorDynamicCast<UIListLayoutConfig>(component->GetLayoutConfig())
                                : nullptr;
}

bool UIListLayoutConfig::Absorb(const UILayoutConfig& other, const UIComponent& child) {
    if (IsInstanceOf<UIListLayoutConfig>(&other)) {
        return false;
    }
    const UIComponentContainer* parent = child.GetParent();
    if (parent == nullptr && owner_) {
        parent = owner_->GetListComponent();  // a pass binds the item before it adds the child
    }
    if (!IsInstanceOf<UIListComponent>(parent)) {
        return false;
    }
    const auto* const margins = QorDynamicCast<UIMarginLayoutConfig>(&other);
    // The qualified call assigns only the base part, so owner_, insets_ and both flags stay as
    // they are. If `other` has no margins, a temporary built from its size alone is assigned, so
    // the margins set earlier do not survive.
    UIMarginLayoutConfig::operator=(margins != nullptr
                                        ? UIMarginLayoutConfig(*margins)
                                        : UIMarginLayoutConfig(other.width, other.height));
    return true;
}

std::unique_ptr<UILayoutConfig> UIListLayoutConfig::clone() const {
    // The copy points to the same UIAround but has its own insetsDirty_, so marking one
    // configuration dirty later leaves the other unmarked.
    return std::make_unique<UIListLayoutConfig>(*this);
}

void UIListLayoutConfig::SetComponentOwner(UIComponentOwner* owner) {
    owner_ = owner;
}

bool UIListLayoutConfig::IsListViewInvalid() const {
    return owner_ && owner_->IsInvalid();
}

bool UIListLayoutConfig::IsListItemRemoved() const {
    return owner_ && owner_->IsRemoved();
}

bool UIListLayoutConfig::IsListItemChanged() const {
    return owner_ && owner_->IsUpdate();
}

int UIListLayoutConfig::GetListViewLayoutPosition() const {
    return owner_ ? owner_->GetLayoutPosition() : UIComponentOwner::NO_POSITION;
}

int UIListLayoutConfig::GetAbsoluteProviderPosition() const {
    return owner_ ? owner_->GetAbsoluteProviderPosition() : UIComponentOwner::NO_POSITION;
}

int UIListLayoutConfig::GetBindingProviderPosition() const {
    return owner_ ? owner_->GetBindingProviderPosition() : UIComponentOwner::NO_POSITION;
}

}  // namespace KIVO::QOR
