/*
 * Passes the setting for hidden children on to the current layout manager; while that is not a
 * UIStackLayoutManager, the setter changes nothing and the getter returns false.
 */
#include "qor/layout/ui_stack_layout.h"

namespace KIVO::QOR {

UIStackLayout::UIStackLayout() {
    SetClassName("UIStackLayout");
    UIComponentContainer::SetLayoutManager(&manager_);
}

void UIStackLayout::SetMeasureAllChildren(bool all) {
    if (auto* manager = QorDynamicCast<UIStackLayoutManager>(GetLayoutManager())) {
        manager->SetMeasureAllChildren(all);
    }
}

bool UIStackLayout::GetMeasureAllChildren() const {
    const auto* manager = QorDynamicCast<UIStackLayoutManager>(GetLayoutManager());
    return manager != nullptr && manager->GetMeasureAllChildren();
}

}  // namespace KIVO::QOR
