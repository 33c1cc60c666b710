/*
 * Prepares item owners for a list and passes reports of data changes on to the registered
 * observers. A bind runs from BindComponentOwner through AssignItem, which writes the position, id
 * and flags, to the application's OnBindComponentOwner. Providers can be nested on one owner: its
 * binding provider tells the outermost call from an inner one, and only the outermost does the
 * bookkeeping before and after the bind. The Notify functions hold no state and queue nothing
 * here; they just call the observers.
 */
#include "qor/list/data/ui_provider.h"

#include "base/logger.h"
#include "qor/component/ui_component.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"

namespace KIVO::QOR {

using Observer = UIProviderDataObserver;

namespace {

/// Gives the owner the position and the id of the item, and the flags of a bound owner.
void AssignItem(UIProvider& provider, UIComponentOwner& owner, int position) {
    using Owner = UIComponentOwner;
    // Compare before the setters below overwrite the old position and id. With ids, an item that
    // moves from position 3 to 5 is still the same item; without them, a new position counts as
    // another item.
    const bool hasIds = provider.HasUniqueIdentifier();
    const bool isSameItem = hasIds ? owner.GetItemId() == provider.GetItemId(position)
                                   : owner.GetPosition() == position;
    if (UIComponent* view = owner.GetItemView(); view != nullptr && !isSameItem) {
        view->MarkUnseen();  // a touch must not reach an item that the user has not seen yet
    }
    owner.SetPosition(position);
    if (hasIds) {
        owner.SetItemId(provider.GetItemId(position));
    }
    // The second argument is the mask: BOUND is set, the other flags named in it are cleared, and
    // flags outside it, such as REMOVED, stay as they are.
    owner.SetFlags(Owner::BOUND, Owner::BOUND | Owner::UPDATE | Owner::INVALID |
                                     Owner::PROVIDER_POSITION_UNKNOWN);
}

}  // namespace

void UIProvider::SetHasUniqueIdentifier(bool unique) {
    if (observable_.HasObservers()) {
        LogInfo(
            "Cannot change whether the provider has a stable id when the provider has registered "
            "an observer.");
        return;
    }
    hasUniqueIdentifier_ = unique;
}

int UIProvider::FindRelativeProviderPositionIn(UIProvider& provider, UIComponentOwner& /*owner*/,
                                               int position) {
    return &provider == this ? position : UIComponentOwner::NO_POSITION;
}

bool UIProvider::CanRestoreState() {
    // Reads the field, so an override of GetStateRestorationPolicy has no effect here. The answer
    // can change with the data: false for 0 items, true from 1 on.
    if (stateRestorationPolicy_ == PREVENT_WHEN_EMPTY) {
        return GetItemCount() > 0;
    }
    return stateRestorationPolicy_ != PREVENT;
}

// Owners. -----------------------------------------------------------------------------------------

void UIProvider::OnBindComponentOwner(UIComponentOwner& owner, int position,
                                      const std::vector<int64_t>& /*payloads*/) {
    OnBindComponentOwner(owner, position);
}

UIComponentOwner* UIProvider::CreateComponentOwner(UIComponentContainer& parent, int viewType) {
    UIComponentOwner* owner = OnCreateComponentOwner(parent, viewType);
    if (owner != nullptr) {
        owner->SetItemViewType(viewType);
    }
    return owner;
}

void UIProvider::BindComponentOwner(UIComponentOwner& owner, int position) {
    // The list clears the binding provider before it calls this function. So if one is set, it is
    // another provider, which has assigned the item and then passed the call on to this one.
    const bool isOutermost = owner.GetBindingProvider() == nullptr;
    if (isOutermost) {
        AssignItem(*this, owner, position);
    }
    // Must be set before the application's bind, so that a nested call for the same owner finds it
    // and skips the bookkeeping. The innermost provider writes last and remains set, but the
    // position stays that of the outermost: if item 1 is passed on as item 0 of another provider,
    // the owner keeps position 1.
    owner.SetBindingProvider(*this);

    const std::vector<int64_t> payloads = owner.GetUnmodifiedExtraData();
    OnBindComponentOwner(owner, position, payloads);
    // An inner call leaves the payloads in the owner, because the outer provider may still read
    // them after passing the bind on.
    if (!isOutermost) {
        return;
    }
    owner.ClearExtraData();
    // The item may need another space for its adornments now.
    if (UIListLayoutConfig* config = UIListLayoutConfig::Of(owner.GetItemView())) {
        config->SetInsetsDirty(true);
    }
}

// Observers. --------------------------------------------------------------------------------------

void UIProvider::RegisterProviderDataObserver(Observer& observer) {
    observable_.RegisterObserver(observer);
}

void UIProvider::UnregisterProviderDataObserver(Observer& observer) {
    observable_.UnregisterObserver(observer);
}

bool UIProvider::HasObservers() {
    return observable_.HasObservers();
}

void UIProvider::NotifyDataChanged() {
    observable_.NotifyObserversBackwards(&Observer::OnChanged);
}

void UIProvider::NotifyItemChanged(int position, int64_t payload) {
    // Observers have no call for a single item, so position 3 is reported as a range with start 3
    // and count 1.
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeChanged, position, /*count=*/1,
                                         payload);
}

void UIProvider::NotifyItemRangeChanged(int start, int count, int64_t payload) {
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeChanged, start, count, payload);
}

void UIProvider::NotifyItemInserted(int position) {
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeInserted, position, /*count=*/1);
}

void UIProvider::NotifyItemRangeInserted(int start, int count) {
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeInserted, start, count);
}

void UIProvider::NotifyItemRemoved(int position) {
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeRemoved, position, /*count=*/1);
}

void UIProvider::NotifyItemRangeRemoved(int start, int count) {
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeRemoved, start, count);
}

void UIProvider::NotifyItemMoved(int from, int to) {
    // The list's update manager rejects a move with any count but 1.
    observable_.NotifyObserversBackwards(&Observer::OnItemRangeMoved, from, to, /*count=*/1);
}

}  // namespace KIVO::QOR
