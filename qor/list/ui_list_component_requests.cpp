// What becomes of a list's layout requests while it lays out, scrolls or is suppressed.

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

void UIListComponent::RequestLayout() {
    LogInfo("UIListComponent:%s, interceptRequestLayoutDeepness_:%d,isLayoutFrozen_:%d", __func__,
            requests_.interceptDepth, requests_.frozen);
    // Inside a bracket the note is for the bracket's end; while the list is suppressed it is for
    // the call that resumes it.
    if (requests_.interceptDepth > 0 || requests_.frozen) {
        requests_.deferred = true;
    } else {
        UIComponent::RequestLayout();
    }
}

void UIListComponent::SetSuppressLayout(bool suppress) {
    if (suppress == requests_.frozen) {
        return;
    }
    AssertNotInListLayoutOrScroll("Do not suppressLayout in layout or scroll");
    if (!suppress) {
        // Has to precede RequestLayout, which would otherwise only note the request again.
        requests_.frozen = false;
        if (requests_.deferred && CanLayOut()) {
            RequestLayout();
        }
        requests_.deferred = false;
        return;
    }
    // Suppressing ends a drag and a running scroll, so the list stands still until it is resumed.
    HandleScrollCancel(DragInfo());
    requests_.frozen = true;
    StopScroll();
}

// The two brackets. -------------------------------------------------------------------------------

void UIListComponent::StartInterceptRequestListLayout() {
    // Only the outermost start forgets older requests. While the list is suppressed they are kept,
    // because resuming depends on them.
    if (requests_.interceptDepth++ == 0 && !requests_.frozen) {
        requests_.deferred = false;
    }
}

void UIListComponent::StopInterceptRequestListLayout(bool performLayoutChildren) {
    // An end without a start counts as an outermost one, and the depth returns to 0 instead of
    // going below it.
    requests_.interceptDepth = std::max(requests_.interceptDepth, 1);
    const bool outermost = requests_.interceptDepth == 1;
    if (outermost && performLayoutChildren && requests_.deferred && !requests_.frozen) {
        // Runs before the depth is lowered, so requests made during this layout are noted and then
        // dropped below.
        ForwardListLayout();
    }
    // After two starts and a request, an inner end with true keeps the request for the outer one.
    // An inner end with false drops it, so a pass run inside a bracket is not repeated at the
    // bracket's end.
    if ((outermost || !performLayoutChildren) && !requests_.frozen) {
        requests_.deferred = false;
    }
    --requests_.interceptDepth;
    // The depth is 0 by now, so a request goes through. In the middle of a pass nothing is
    // requested, as its next step takes up the changes.
    if (outermost && uiState_->GetLayoutStateStep() == UIState::STATE_START) {
        RequestLayoutForLateChanges();
    }
}

void UIListComponent::RequestLayoutForLateChanges() {
    // `entirely` is still set here only if all the data changed after step 1.
    if (std::exchange(pass_.outdated, false) || changes_.entirely) {
        RequestLayout();
    } else if (updateManager_->HasPendingUpdates()) {
        dataObserver_->TriggerDataUpdateProcessor();
    }
}

void UIListComponent::OnExitListLayoutOrScroll(bool enableChangeEvents) {
    pass_.layoutOrScrollDepth = std::max(pass_.layoutOrScrollDepth - 1, 0);
    // In nested scopes, only the end of the outermost one sends the events.
    if (!IsCalculatingLayout() && enableChangeEvents) {
        ForwardContentChangedWhenNecessary();
        ForwardPendingImportantForBarrierFreeChanges();
    }
}

void UIListComponent::AssertNotInListLayoutOrScroll(const std::string& message) const {
    // A violation is only logged, and the caller goes on. An empty message silences the check.
    if (IsCalculatingLayout() && !message.empty()) {
        LogError("UIListComponent::AssertNotInListLayoutOrScroll %s", message.c_str());
    }
}

void UIListComponent::AssertInListLayoutOrScroll(const std::string& message) const {
    if (!IsCalculatingLayout() && !message.empty()) {
        LogError("UIListComponent::AssertInListLayoutOrScroll %s", message.c_str());
    }
}

UIListComponent::InterceptScope::InterceptScope(UIListComponent& list) : list_(list) {
    list.StartInterceptRequestListLayout();
}

UIListComponent::InterceptScope::~InterceptScope() {
    list_.StopInterceptRequestListLayout(performLayout_);
}

UIListComponent::LayoutOrScrollScope::LayoutOrScrollScope(UIListComponent& list)
    : InterceptScope(list) {
    list.OnEnterListLayoutOrScroll();
}

// This body runs before the base destructor, so a layout performed at the end of the bracket no
// longer counts as nested in this scope.
UIListComponent::LayoutOrScrollScope::~LayoutOrScrollScope() {
    list_.OnExitListLayoutOrScroll();
}

}  // namespace KIVO::QOR
