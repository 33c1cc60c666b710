#include "qor/list/data/ui_list_container_provider_data_observer.h"

#include <functional>

#include "base/logger.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_tasks.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UIListContainerProviderDataObserver::UIListContainerProviderDataObserver(UIListComponent* list)
    : list_(list) {}

void UIListContainerProviderDataObserver::OnChanged() {
    LogInfo("UIListContainerProviderDataObserver:%s", __func__);
    if (!list_) {
        return;
    }
    list_->GetState()->SetStructureChange(true);
    // If other changes are pending, the first of them has already requested a layout pass.
    if (!list_->GetProviderUpdateManager()->HasPendingUpdates()) {
        list_->RequestLayout();
    }
    list_->ProcessProviderDataSetCompletelyChanged(/*forwardItemsChanged=*/true);
}

void UIListContainerProviderDataObserver::OnItemRangeChanged(int start, int count,
                                                             int64_t payload) {
    LogInfo("UIListContainerProviderDataObserver:%s", __func__);
    Report(&UIProviderUpdateManager::OnItemRangeChanged, start, count, payload);
}

void UIListContainerProviderDataObserver::OnItemRangeInserted(int start, int count) {
    LogInfo("UIListContainerProviderDataObserver:%s", __func__);
    Report(&UIProviderUpdateManager::OnItemRangeInserted, start, count);
}

void UIListContainerProviderDataObserver::OnItemRangeRemoved(int start, int count) {
    LogInfo("UIListContainerProviderDataObserver:%s", __func__);
    Report(&UIProviderUpdateManager::OnItemRangeRemoved, start, count);
}

void UIListContainerProviderDataObserver::OnItemRangeMoved(int from, int to, int count) {
    LogInfo("UIListContainerProviderDataObserver:%s", __func__);
    Report(&UIProviderUpdateManager::OnItemRangeMoved, from, to, count);
}

template <typename Operation, typename... Arguments>
void UIListContainerProviderDataObserver::Report(Operation operation, Arguments... arguments) {
    if (!list_) {
        return;
    }
    const bool isFirstInQueue =
        std::invoke(operation, *list_->GetProviderUpdateManager(), arguments...);
    if (isFirstInQueue) {
        TriggerDataUpdateProcessor();
    }
}

void UIListContainerProviderDataObserver::TriggerDataUpdateProcessor() {
    if (!list_) {
        return;
    }
    LogInfo("UIListContainerProviderDataObserver:%s INIsFixedSize:%d,IsAttachedToWindow:%d",
            __func__, list_->IsFixedSize(), list_->IsAttachedToWindow());
    // If the items can't change the size of the list, its parents need no layout.
    if (list_->IsFixedSize() && list_->IsAttachedToWindow()) {
        list_->GetUpdateChildViewsRunner()->Post(/*force=*/false);
    } else {
        list_->RequestLayout();
    }
}

}  // namespace KIVO::QOR
