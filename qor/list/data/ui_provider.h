#pragma once

#include <cstdint>
#include <vector>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "base/ui_observable.h"
#include "qor/list/data/ui_provider_data_observer.h"
#include "qor/list/data/ui_update_ac.h"

namespace KIVO::QOR {

class UIComponentContainer;
class UIComponentOwner;

using UIProviderDataObservable = UIObservable<UIProviderDataObserver>;

/// The data of a list: counts the items, makes their owners, binds the data into them, and reports
/// changes. Lists only link to it; one whose provider has ended has none.
class UIProvider {
    QOR_ROOT_TYPE(UIProvider)

public:
    enum StateRestorationPolicy : int { ALLOW = 0, PREVENT_WHEN_EMPTY = 1, PREVENT = 2 };

    UIProvider() = default;
    virtual ~UIProvider() = default;

    const SelfReference<UIProvider>& GetSelfReference() const { return self_; }

    // Items

    virtual int GetItemCount() = 0;
    /// Owners are reused only among items of one type.
    virtual int GetItemViewType(int /*position*/) { return 0; }
    /// Asked only of a provider with unique identifiers.
    virtual int64_t GetItemId(int /*position*/) { return -1; }
    /// Whether an item keeps its id wherever it goes.
    bool HasUniqueIdentifier() const { return hasUniqueIdentifier_; }
    /// Logged and refused while there are observers.
    void SetHasUniqueIdentifier(bool unique);
    /// `position` if `provider` is this one, else -1.
    int FindRelativeProviderPositionIn(UIProvider& provider, UIComponentOwner& owner, int position);

    // Making and binding owners

    /// The owner and its component stay the provider's. Null when it cannot make one.
    virtual UIComponentOwner* OnCreateComponentOwner(UIComponentContainer& parent,
                                                     int viewType) = 0;
    virtual void OnBindComponentOwner(UIComponentOwner& owner, int position) = 0;
    /// The form that lists call. With payload ids, only what they name has changed; without, the
    /// item is to be bound in full, as the base always does.
    virtual void OnBindComponentOwner(UIComponentOwner& owner, int position,
                                      const std::vector<int64_t>& crabIds);
    /// OnCreateComponentOwner, and the owner learns its type.
    virtual UIComponentOwner* CreateComponentOwner(UIComponentContainer& parent, int viewType);
    /// Gives the owner its position, id and data, and uses up its payload ids. One that has a
    /// binding provider already, which is passing the call on, gets only the data.
    void BindComponentOwner(UIComponentOwner& owner, int position);

    // What becomes of owners

    /// It goes to the pool.
    virtual void OnComponentOwnerToCachePool(UIComponentOwner& /*owner*/) {}
    /// It has left the pool, and the provider is to hold it.
    virtual void HoldComponentOwner(UIComponentOwner& /*owner*/) {}
    /// The list needs it no more: the pool has it, or has refused it.
    virtual void ReleaseComponentOwner(UIComponentOwner& /*owner*/) {}
    virtual void ReleaseAllComponentOwner() {}
    virtual void OnViewBoundToWindow(UIComponentOwner& /*owner*/) {}
    virtual void OnViewUnboundFromWindow(UIComponentOwner& /*owner*/) {}
    /// Whether an owner that is not recyclable is to be recycled all the same: never.
    bool OnInterceptRecycleView(UIComponentOwner& /*owner*/) { return false; }

    // Lists and other observers

    virtual void OnBoundToListContainer(UIComponentContainer& /*list*/) {}
    virtual void OnUnboundFromListContainer(UIComponentContainer& /*list*/) {}
    void RegisterProviderDataObserver(UIProviderDataObserver& observer);
    void UnregisterProviderDataObserver(UIProviderDataObserver& observer);
    virtual bool HasObservers();

    // Reports, made after the data has changed. The last observer to come hears them first. A crab
    // id is a payload that comes back when the item is bound.

    virtual void NotifyDataChanged();
    virtual void NotifyItemChanged(int position, int64_t crabId = NO_CRAB_ID);
    virtual void NotifyItemRangeChanged(int start, int count, int64_t crabId = NO_CRAB_ID);
    virtual void NotifyItemInserted(int position);
    virtual void NotifyItemRangeInserted(int start, int count);
    virtual void NotifyItemRemoved(int position);
    virtual void NotifyItemRangeRemoved(int start, int count);
    virtual void NotifyItemMoved(int from, int to);

    // Restoring a list's state

    virtual int GetStateRestorationPolicy() { return stateRestorationPolicy_; }
    bool CanRestoreState();

protected:
    int stateRestorationPolicy_ = ALLOW;

private:
    SelfReference<UIProvider> self_{this};
    UIProviderDataObservable observable_;
    bool hasUniqueIdentifier_ = false;
};

}  // namespace KIVO::QOR
