#include "qor/layout/ui_dependent_layout.h"

namespace KIVO::QOR {

UIDependentLayout::UIDependentLayout() {
    SetClassName("UIDependentLayout");
    UIComponentContainer::SetLayoutManager(&manager_);
}

UIDependentLayoutManager* UIDependentLayout::GetDependentLayoutManager() const {
    return QorDynamicCast<UIDependentLayoutManager>(GetLayoutManager());
}

void UIDependentLayout::SetGravity(uint64_t gravity) {
    if (UIDependentLayoutManager* manager = GetDependentLayoutManager()) {
        manager->SetGravity(gravity);
    }
}

uint64_t UIDependentLayout::GetGravity() const {
    const UIDependentLayoutManager* manager = GetDependentLayoutManager();
    return manager != nullptr ? manager->GetGravity() : 0;
}

void UIDependentLayout::SetHorizontalGravity(uint64_t gravity) {
    if (UIDependentLayoutManager* manager = GetDependentLayoutManager()) {
        manager->SetHorizontalGravity(gravity);
    }
}

void UIDependentLayout::SetVerticalGravity(uint64_t gravity) {
    if (UIDependentLayoutManager* manager = GetDependentLayoutManager()) {
        manager->SetVerticalGravity(gravity);
    }
}

void UIDependentLayout::SetIgnoreGravity(int id) {
    if (UIDependentLayoutManager* manager = GetDependentLayoutManager()) {
        manager->SetIgnoreGravity(id);
    }
}

int UIDependentLayout::GetIgnoreGravity() const {
    const UIDependentLayoutManager* manager = GetDependentLayoutManager();
    return manager != nullptr ? manager->GetIgnoreGravity() : 0;
}

void UIDependentLayout::RequestLayout() {
    if (UIDependentLayoutManager* manager = GetDependentLayoutManager()) {
        manager->SetDirtyHierarchy();
    }
    if (GetLayoutManager() != nullptr) {
        UIComponentContainer::RequestLayout();
    }
}

}  // namespace KIVO::QOR
