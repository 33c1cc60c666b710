#include "qor/layout/ui_directional_layout.h"

#include "base/logger.h"

namespace KIVO::QOR {

UIDirectionalLayout::UIDirectionalLayout() {
    SetClassName("UIDirectionalLayout");
    UIComponentContainer::SetLayoutManager(&manager_);
}

UIDirectionalLayoutManager* UIDirectionalLayout::FindManager() const {
    return QorDynamicCast<UIDirectionalLayoutManager>(GetLayoutManager());
}

UIDirectionalLayoutManager* UIDirectionalLayout::GetDirectionalLayoutManager() const {
    UIDirectionalLayoutManager* manager = FindManager();
    if (manager == nullptr) {
        LogError("UIDirectionalLayout::GetDirectionalLayoutManager Error: layoutManager_ is null");
    }
    return manager;
}

void UIDirectionalLayout::SetOrientation(int orientation) {
    if (UIDirectionalLayoutManager* manager = FindManager()) {
        manager->SetOrientation(orientation);
        RequestLayout();
    }
}

int UIDirectionalLayout::GetOrientation() const {
    const UIDirectionalLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetOrientation() : unsigned{UILayoutManager::VERTICAL};
}

bool UIDirectionalLayout::IsVertical() const {
    const UIDirectionalLayoutManager* manager = FindManager();
    return manager != nullptr && manager->IsVertical();
}

void UIDirectionalLayout::SetWeightSum(float sum) {
    if (UIDirectionalLayoutManager* manager = FindManager()) {
        manager->SetWeightSum(sum);
        RequestLayout();
    }
}

float UIDirectionalLayout::GetWeightSum() const {
    const UIDirectionalLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetWeightSum() : 0;
}

void UIDirectionalLayout::SetMeasureWithLargestChildEnabled(bool enabled) {
    if (UIDirectionalLayoutManager* manager = FindManager()) {
        manager->SetMeasureWithLargestChildEnabled(enabled);
        RequestLayout();
    }
}

bool UIDirectionalLayout::GetMeasureWithLargestChildEnabled() const {
    const UIDirectionalLayoutManager* manager = FindManager();
    return manager != nullptr && manager->GetMeasureWithLargestChildEnabled();
}

void UIDirectionalLayout::SetGravity(uint64_t gravity) {
    if (UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager()) {
        manager->SetGravity(gravity);
    }
}

uint64_t UIDirectionalLayout::GetGravity() const {
    const UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager();
    return manager != nullptr ? manager->GetGravity() : DEFAULT_GRAVITY;
}

void UIDirectionalLayout::SetLayoutBaselined(bool baselined) {
    UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager();
    if (manager != nullptr && manager->IsLayoutBaselined() != baselined) {
        manager->SetLayoutBaselined(baselined);
        RequestLayout();
    }
}

bool UIDirectionalLayout::IsLayoutBaselined() const {
    const UIDirectionalLayoutManager* manager = GetDirectionalLayoutManager();
    return manager == nullptr || manager->IsLayoutBaselined();
}

}  // namespace KIVO::QOR
