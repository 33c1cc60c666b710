// The causes of a layout pass: layout requests, which may have to wait, and the provider's reports.

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/list/animation/ui_process_callback.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/scroll/ui_list_scrolling.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UIListPass::UIListPass(UIListComponent& list, UIListParts& parts)
    : list_(list),
      parts_(parts),
      focusKeeper_(list, parts),
      processCallback_(std::make_shared<UIProcessCallbackImplement>(list)) {
    InitUpdateManager();
}

UIListPass::~UIListPass() {
    // The update manager may be processing a batch, and must no longer call this object.
    parts_.updates->RegisterCallback({});
}

// Requests. ---------------------------------------------------------------------------------------

bool UIListPass::DeferRequestIfNeeded() {
    LogInfo("UIListComponent:%s, interceptRequestLayoutDeepness_:%d,isLayoutFrozen_:%d",
            "RequestLayout", requests_.interceptDepth, requests_.suppressed);
    const bool hasToWait = requests_.interceptDepth > 0 || requests_.suppressed;
    requests_.deferred |= hasToWait;
    return hasToWait;
}

void UIListPass::RequestAnotherPass() {
    // A normal request is lost only while requests are intercepted.
    needsAnotherPass_ |= requests_.interceptDepth > 0;
}

void UIListPass::StartInterceptRequestListLayout() {
    if (requests_.interceptDepth++ == 0 && !requests_.suppressed) {
        requests_.deferred = false;
    }
}

void UIListPass::StopInterceptRequestListLayout(bool performLayoutChildren) {
    requests_.interceptDepth = std::max(requests_.interceptDepth, 1);  // if Start was not called
    const bool outermost = requests_.interceptDepth == 1;
    if (outermost && performLayoutChildren && requests_.deferred && !requests_.suppressed) {
        ForwardListLayout();
    }
    const bool leavesRequestsToOuterCall = performLayoutChildren && !outermost;
    if (!leavesRequestsToOuterCall && !requests_.suppressed) {
        requests_.deferred = false;
    }
    --requests_.interceptDepth;
    // Changes that came during a pass wait until its last step has ended.
    if (outermost && parts_.state->GetLayoutStateStep() == UIState::STATE_START) {
        RequestLayoutForLateChanges();
    }
}

bool UIListPass::IsAnyItemOutdated() const {
    for (int i = 0, count = parts_.children->GetShownChildCount(); i < count; ++i) {
        if (parts_.children->GetShownChildOfIndex(i)->NeedLayout()) {
            return true;
        }
    }
    return false;
}

void UIListPass::RequestLayoutForLateChanges() {
    if (std::exchange(needsAnotherPass_, false) || changes_.entirely || IsAnyItemOutdated()) {
        list_.RequestLayout();
    } else if (parts_.updates->HasPendingUpdates()) {
        parts_.dataObserver->TriggerDataUpdateProcessor();
    }
}

void UIListPass::OnExitListLayoutOrScroll() {
    layoutOrScrollDepth_ = std::max(layoutOrScrollDepth_ - 1, 0);
}

// The provider's reports. -------------------------------------------------------------------------

void UIListPass::InitUpdateManager() {
    parts_.updates->RegisterCallback({
        .findComponentOwner = [this](int position) -> UIComponentOwner* {
            UIComponentOwner* owner =
                list_.FindComponentOwnerForPosition(position, /*checkNewPosition=*/true);
            const UIComponent* view = owner != nullptr ? owner->GetItemView() : nullptr;
            return view != nullptr && !parts_.children->IsHidden(*view) ? owner : nullptr;
        },
        .onReported =
            [this](const UIUpdateAc& op) {
                list_.GetScrolling().GetDestination().OnDataChangeReported(op);
                focusKeeper_.OnDataChangeReported(op);
            },
        .findNextOwnerPosition = [this](int position) { return FindNextShownPosition(position); },
        // For removed items that a pre-layout does not show. It already uses the new positions.
        .removeInvisibleOffsetPositions =
            [this](int start, int count) {
                changes_.itemsAddedOrRemoved = true;
                parts_.state->SetDeletedNotLaidItemCountSincePreviousLayout(SaturatingAdd(
                    parts_.state->GetDeletedNotLaidItemCountSincePreviousLayout(), count));
                list_.OffsetPositionRecordsForRemove(start, count, /*applyToPreLayout=*/true);
            },
        // For removed items that a pre-layout still shows. So it still uses the old positions.
        .removeLaidOutOrNewViewPositions =
            [this](int start, int count) {
                changes_.itemsAddedOrRemoved = true;
                list_.OffsetPositionRecordsForRemove(start, count, /*applyToPreLayout=*/false);
            },
        .markComponentOwnersUpdated =
            [this](int start, int count, int64_t payload) {
                changes_.itemsChanged = true;
                list_.ViewRangeUpdate(start, count, payload);
            },
        .onForwarded = [this](const UIUpdateAc& op, auto /*by*/) { list_.ForwardUpdate(op); },
        .offsetPositionsForAdd =
            [this](int start, int count) {
                changes_.itemsAddedOrRemoved = true;
                list_.OffsetPositionRecordsForInsert(start, count);
            },
        .offsetPositionsForMove =
            [this](int from, int to) {
                changes_.itemsAddedOrRemoved = true;
                list_.OffsetPositionRecordsForMove(from, to);
            },
    });
}

int UIListPass::FindNextShownPosition(int position) const {
    int next = UIComponentOwner::NO_POSITION;
    for (int i = 0, count = parts_.children->GetShownChildCount(); i < count; ++i) {
        const UIComponentOwner* owner = parts_.GetShownOwner(i);
        if (owner != nullptr && !owner->IsRemoved() && owner->GetPosition() > position &&
            (next < 0 || owner->GetPosition() < next)) {
            next = owner->GetPosition();
        }
    }
    return next;
}

void UIListPass::ConsumePendingUpdateOperations() {
    const bool hasPendingJump = parts_.layout && parts_.layout->HasPendingJump();
    if (IsCalculatingLayout() || !(hasPendingJump || HasPendingProviderUpdates())) {
        return;
    }
    if (hasPendingJump && !list_.HasSize()) {
        return;  // a layout now would place no item, and lose the jump
    }
    const bool onlyChanges = firstLayoutComplete_ && !hasPendingJump && !changes_.entirely &&
                             !parts_.updates->HasAnyUpdatesForTypes(~uint32_t{UIUpdateAc::UPDATE});
    if (!onlyChanges) {
        ForwardListLayout();
        return;
    }
    // Without additions, removals and moves, a pass is needed only if a shown item has changed.
    UIListComponent::LayoutOrScrollScope scope(list_);
    scope.PerformLayoutAtEnd();
    parts_.updates->PreProcess();
    if (requests_.deferred) {
        return;  // the end of `scope` runs the pass
    }
    if (list_.HasUpdatedView()) {
        ForwardListLayout();
    } else {
        parts_.updates->ConsumePostponedUpdates();
    }
}

void UIListPass::OnAllDataChanged(bool forwardItemsChanged) {
    changes_.dispatchItemsChanged |= forwardItemsChanged;
    changes_.entirely = true;
}

bool UIListPass::HasPendingProviderUpdates() const {
    return !firstLayoutComplete_ || changes_.entirely || parts_.updates->HasPendingUpdates();
}

void UIListPass::OnWindowBound() {
    layoutOrScrollDepth_ = 0;
    // A list that has left the window with a complete layout, and comes back unchanged, needs no
    // new first layout.
    firstLayoutComplete_ = !list_.IsLayoutRequested() && !HasPendingProviderUpdates();
}

}  // namespace KIVO::QOR
