#include "qor/widget/scroll/ui_tab.h"

#include "qor/widget/scroll/ui_tab_list.h"

namespace KIVO::QOR {

UITab::UITab() {
    SetClassName("UITab");
}

UITabList* UITab::GetTabList() const {
    // The parent of a tab is a container inside the tab list.
    return GetParent() != nullptr ? QorDynamicCast<UITabList>(GetParent()->GetParent()) : nullptr;
}

int UITab::GetTabPosition() const {
    const UITabList* list = GetTabList();
    return list != nullptr ? list->GetTabPosition(this) : UITabList::NO_TAB;
}

void UITab::Select() {
    if (UITabList* list = GetTabList()) {
        list->SelectTab(this);
    }
}

}  // namespace KIVO::QOR
