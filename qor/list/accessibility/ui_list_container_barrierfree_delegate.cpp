#include "qor/list/accessibility/ui_list_container_barrierfree_delegate.h"

#include "qor/list/accessibility/ui_list_item_barrierfree_delegate.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIListContainerBarrierfreeDelegate::UIListContainerBarrierfreeDelegate(UIListComponent* list)
    : list_(list), itemDelegate_(std::make_shared<UIListItemBarrierfreeDelegate>(this)) {}

UIListContainerBarrierfreeDelegate::~UIListContainerBarrierfreeDelegate() = default;

bool UIListContainerBarrierfreeDelegate::ShouldIgnore() const {
    // Ignore the layout manager until the updates are applied: it may have wrong positions.
    return list_ && list_->HasPendingProviderUpdates();
}

UIListLayoutManager* UIListContainerBarrierfreeDelegate::GetTrustedManager() const {
    return list_ && !ShouldIgnore() ? list_->GetListLayoutManager() : nullptr;
}

void UIListContainerBarrierfreeDelegate::InitBarrierfreeEvent(UIComponent& component,
                                                              BarrierfreeEvent& event) {
    component.InitBarrierfreeEventImpl(event);
    // Ask the layout manager of `component`. The functions below ask the manager of `list_`. An
    // application can set the delegate of one list on another: then the two managers differ, and
    // the application may rely on which one is asked.
    const auto* list = QorDynamicCast<UIListComponent>(&component);
    if (list != nullptr && !ShouldIgnore() && list->GetListLayoutManager() != nullptr) {
        list->GetListLayoutManager()->InitBarrierfreeEvent(event);
    }
}

void UIListContainerBarrierfreeDelegate::InitBarrierfreeNodeInfo(UIComponent& component,
                                                                 BarrierfreeNodeInfo& info) {
    component.InitBarrierfreeNodeInfoImpl(info);
    if (UIListLayoutManager* manager = GetTrustedManager()) {
        manager->InitBarrierfreeNodeInfo(info);
    }
}

bool UIListContainerBarrierfreeDelegate::PerformBarrierfreeAction(UIComponent& component,
                                                                  BarrierfreeAction& action) {
    if (component.PerformBarrierfreeActionImpl(action)) {
        return true;
    }
    UIListLayoutManager* manager = GetTrustedManager();
    return manager != nullptr && manager->PerformBarrierfreeAction(&action);
}

}  // namespace KIVO::QOR
