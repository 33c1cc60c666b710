// The accessibility events of a list. While it lays out its items or scrolls them by a step, events
// are dropped, because some items may not be bound or laid out yet. One event at the end stands for
// all of them.

#include <utility>

#include "qor/device/barrierfree_records.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

void UIListComponent::SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event) {
    if (!ShouldDeferBarrierfreeEvent(event.get())) {
        UIComponent::SendBarrierfreeEventImpl(event);
    }
}

bool UIListComponent::FillBarrierfreeEventByParentImpl(UIComponent& /*child*/,
                                                       std::unique_ptr<BarrierfreeEvent>& event) {
    return !ShouldDeferBarrierfreeEvent(event.get());
}

bool UIListComponent::DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    FillDispatchBarrierfreeEvent(event);
    return true;
}

/// Returns whether the event has to be dropped. If so, notes that one has to follow at the end.
bool UIListComponent::ShouldDeferBarrierfreeEvent(const BarrierfreeEvent* event) {
    if (!IsCalculatingLayout()) {
        return false;
    }
    if (event != nullptr) {
        listAccessibility_.hasDroppedEvent = event->type != 0;
    }
    return true;
}

void UIListComponent::OnExitListLayoutOrScroll(bool enableChangeEvents) {
    pass_.OnExitListLayoutOrScroll();
    if (!IsCalculatingLayout() && enableChangeEvents) {
        ForwardContentChangedWhenNecessary();
        ForwardPendingImportantForBarrierFreeChanges();  // only forgets the changes
    }
}

void UIListComponent::ForwardContentChangedWhenNecessary() {
    if (std::exchange(listAccessibility_.hasDroppedEvent, false) && IsBarrierFreeEnabled()) {
        SendBarrierfreeEvent(BarrierfreeEvent::CONTENT_CHANGED, /*force=*/false);
    }
}

bool UIListComponent::SetChildImportantForBarrierFreeInternal(UIComponentOwner* owner,
                                                              int importance) {
    if (owner == nullptr) {
        return false;
    }
    if (!IsCalculatingLayout()) {
        return true;
    }
    owner->SetPendingAccessibilityState(importance);
    listAccessibility_.pendingOwners.emplace_back(owner);
    return false;
}

/// Despite its name, changes no component: only forgets the importance that the owners have stored
/// since the layout or the scroll step began.
void UIListComponent::ForwardPendingImportantForBarrierFreeChanges() {
    for (const auto& owner : std::exchange(listAccessibility_.pendingOwners, {})) {
        const UIComponent* view = owner ? owner->GetItemView() : nullptr;
        if (view != nullptr && view->GetParent() == this && !owner->ShouldIgnore()) {
            owner->SetPendingAccessibilityState(UIComponentOwner::NO_PENDING_ACCESSIBILITY);
        }
    }
}

}  // namespace KIVO::QOR
