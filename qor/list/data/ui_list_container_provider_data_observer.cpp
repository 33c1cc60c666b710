#include "qor/list/data/ui_list_container_provider_data_observer.h"

#include <functional>

#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_tasks.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UIListContainerProviderDataObserver::UIListContainerProviderDataObserver(UIListComponent* list)
    : list_(list) {}

void UIListContainerProviderDataObserver::OnChanged() {
    if (!list_) {
        return;
    }
    list_->GetState()->SetStructureChange(true);
    list_->ProcessProviderDataSetCompletelyChanged(true);
    if (list_ && !list_->GetProviderUpdateManager()->HasPendingUpdates()) {
        list_->RequestLayout();
    }
}

void UIListContainerProviderDataObserver::OnItemRangeChanged(int start, int count, int64_t crabId) {
    Report(&UIProviderUpdateManager::OnItemRangeChanged, start, count, crabId);
}

void UIListContainerProviderDataObserver::OnItemRangeInserted(int start, int count) {
    Report(&UIProviderUpdateManager::OnItemRangeInserted, start, count);
}

void UIListContainerProviderDataObserver::OnItemRangeRemoved(int start, int count) {
    Report(&UIProviderUpdateManager::OnItemRangeRemoved, start, count);
}

void UIListContainerProviderDataObserver::OnItemRangeMoved(int from, int to, int count) {
    Report(&UIProviderUpdateManager::OnItemRangeMoved, from, to, count);
}

template <typename Operation, typename... Arguments>
void UIListContainerProviderDataObserver::Report(Operation operation, Arguments... arguments) {
    if (!list_) {
        return;
    }
    if (std::invoke(operation, *list_->GetProviderUpdateManager(), arguments...)) {
        TriggerDataUpdateProcessor();
    }
}

void UIListContainerProviderDataObserver::TriggerDataUpdateProcessor() {
    if (!list_) {
        return;
    }
    if (list_->IsFixedSize() && list_->HasFrame()) {
        list_->GetUpdateChildViewsRunner()->Post(false);
    } else {
        list_->RequestLayout();
    }
}

}  // namespace KIVO::QOR
