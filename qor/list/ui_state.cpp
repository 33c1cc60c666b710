/*
 * Logs unexpected layout steps, and resets a list's state for prefetching outside a pass.
 */
#include "qor/list/ui_state.h"

#include "base/logger.h"
#include "qor/list/data/ui_provider.h"

namespace KIVO::QOR {

void UIState::AssertLayoutStateStep(int accepted) const {
    if ((accepted & layoutStateStep_) == 0) {
        LogError("UIState:%s accepted and layoutStateStep_ is 0", __func__);
    }
}

void UIState::PrepareForNestedPrefetch(UIProvider* provider) {
    layoutStateStep_ = STATE_START;
    if (provider != nullptr) {
        providerItemCount_ = provider->GetItemCount();
    }
    // From here on, GetListItemCount returns providerItemCount_, not the count of the last pass.
    inPreLayout_ = false;
    trackOldChangeOwner_ = false;
    listMeasuring_ = false;
}

}  // namespace KIVO::QOR
