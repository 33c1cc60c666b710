#include "qor/layout/table/ui_table_layout.h"

namespace KIVO::QOR {

UITableLayout::UITableLayout() {
    SetClassName("UITableLayout");
    UIComponentContainer::SetLayoutManager(&manager_);
}

UITableLayoutManager* UITableLayout::FindManager() const {
    return QorDynamicCast<UITableLayoutManager>(GetLayoutManager());
}

void UITableLayout::SetColumnCount(int count) {
    if (UITableLayoutManager* manager = FindManager()) {
        manager->SetColumnCount(count);
    }
}

int UITableLayout::GetColumnCount() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetColumnCount() : 0;
}

int UITableLayout::GetConfiguredColumnCount() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetConfiguredColumnCount() : Table::UNDEFINED;
}

void UITableLayout::SetRowCount(int count) {
    if (UITableLayoutManager* manager = FindManager()) {
        manager->SetRowCount(count);
    }
}

int UITableLayout::GetRowCount() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetRowCount() : 0;
}

int UITableLayout::GetConfiguredRowCount() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetConfiguredRowCount() : Table::UNDEFINED;
}

void UITableLayout::SetOrientation(int orientation) {
    if (UITableLayoutManager* manager = FindManager()) {
        manager->SetOrientation(orientation);
    }
}

int UITableLayout::GetOrientation() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetOrientation() : 0;
}

void UITableLayout::SetAlignmentMode(int mode) {
    if (UITableLayoutManager* manager = FindManager()) {
        manager->SetAlignmentMode(mode);
    }
}

int UITableLayout::GetAlignmentMode() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr ? manager->GetAlignmentMode() : UITableLayoutManager::OWN_MARGINS;
}

void UITableLayout::SetUseDefaultMargins(bool use) {
    if (UITableLayoutManager* manager = FindManager()) {
        manager->SetUseDefaultMargins(use);
    }
}

bool UITableLayout::GetUseDefaultMargins() const {
    const UITableLayoutManager* manager = FindManager();
    return manager != nullptr && manager->GetUseDefaultMargins();
}

void UITableLayout::OnChildVisibilityChanged(UIComponent* child, unsigned changedBits,
                                             unsigned /*visibility*/) {
    if ((changedBits & HIDDEN) != 0) {
        InvalidateFor(child);
    }
}

void UITableLayout::InvalidateFor(const UIComponent* child) {
    UITableLayoutManager* manager = FindManager();
    if (child != nullptr && manager != nullptr) {
        manager->Invalidate();
    }
}

}  // namespace KIVO::QOR
