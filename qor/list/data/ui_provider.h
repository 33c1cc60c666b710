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

/// The data of a list, implemented by the application. A provider counts the items, creates their
/// owners, binds the data to them, and reports changes.
///
/// After a change of the data, the application calls a Notify function. With the next frame, the
/// list lays out its items again, and calls BindComponentOwner for each that has changed or come
/// into view.
///
/// A list does not own its provider. When that is destroyed, the list has none.
class UIProvider {
    QOR_ROOT_TYPE(UIProvider)

public:
    enum StateRestorationPolicy : int { ALLOW = 0, PREVENT_WHEN_EMPTY = 1, PREVENT = 2 };

    UIProvider() = default;
    virtual ~UIProvider() = default;

    const SelfReference<UIProvider>& GetSelfReference() const { return self_; }

    // Items

    virtual int GetItemCount() = 0;
    /// Returns the view type of an item. An owner is reused only for items with the same view type.
    virtual int GetItemViewType(int /*position*/) { return 0; }
    /// Returns the id of an item. Called only if HasUniqueIdentifier returns true.
    virtual int64_t GetItemId(int /*position*/) { return -1; }
    /// Returns whether the items have stable ids: each item has an id of its own, and keeps it when
    /// its position changes.
    bool HasUniqueIdentifier() const { return hasUniqueIdentifier_; }
    /// While there are observers, this only writes to the log.
    void SetHasUniqueIdentifier(bool unique);
    /// Returns `position` if `provider` is this one, otherwise -1.
    int FindRelativeProviderPositionIn(UIProvider& provider, UIComponentOwner& owner, int position);

    // Creating and binding owners

    /// Creates an owner and its component. The provider keeps both alive. Returns null on failure.
    virtual UIComponentOwner* OnCreateComponentOwner(UIComponentContainer& parent,
                                                     int viewType) = 0;
    /// Shows all data of the item in the owner's component.
    virtual void OnBindComponentOwner(UIComponentOwner& owner, int position) = 0;
    /// Called for each bind. If `payloads` is not empty, only the data that these payloads stand
    /// for have changed. The base version ignores them and calls the function above.
    virtual void OnBindComponentOwner(UIComponentOwner& owner, int position,
                                      const std::vector<int64_t>& payloads);
    /// Calls OnCreateComponentOwner, and stores the view type in the owner.
    virtual UIComponentOwner* CreateComponentOwner(UIComponentContainer& parent, int viewType);
    /// Binds an item to the owner: sets the position and the id, calls OnBindComponentOwner, and
    /// clears the payloads. If another provider passes the call on to this one, this only calls
    /// OnBindComponentOwner: the other provider does the rest.
    void BindComponentOwner(UIComponentOwner& owner, int position);

    // Recycling owners. Those that are not used go to a pool, which several lists may share.

    /// Called when an owner goes to the pool.
    virtual void OnComponentOwnerToCachePool(UIComponentOwner& /*owner*/) {}
    /// Called when an owner leaves the pool. The provider has to keep it alive from now on.
    virtual void HoldComponentOwner(UIComponentOwner& /*owner*/) {}
    /// Called when the provider need not keep the owner alive any longer: the pool holds it now, or
    /// does not want it.
    virtual void ReleaseComponentOwner(UIComponentOwner& /*owner*/) {}
    /// The engine does not call this function.
    virtual void ReleaseAllComponentOwner() {}
    /// Despite its name, called when the owner's component has been added to the list.
    virtual void OnViewBoundToWindow(UIComponentOwner& /*owner*/) {}
    /// Despite its name, called when the owner's component is removed from the list.
    virtual void OnViewUnboundFromWindow(UIComponentOwner& /*owner*/) {}
    /// Despite its name, does not intercept anything. Always returns false.
    bool OnInterceptRecycleView(UIComponentOwner& /*owner*/) { return false; }

    // Lists and other observers

    virtual void OnBoundToListContainer(UIComponentContainer& /*list*/) {}
    virtual void OnUnboundFromListContainer(UIComponentContainer& /*list*/) {}
    void RegisterProviderDataObserver(UIProviderDataObserver& observer);
    void UnregisterProviderDataObserver(UIProviderDataObserver& observer);
    virtual bool HasObservers();

    // Reports. Call these functions after the data have changed. The observer that was registered
    // last is notified first.
    //
    // A payload is a number by which the application remembers what has changed. It is passed to
    // OnBindComponentOwner when the item is bound again.

    virtual void NotifyDataChanged();
    virtual void NotifyItemChanged(int position, int64_t payload = NO_PAYLOAD);
    virtual void NotifyItemRangeChanged(int start, int count, int64_t payload = NO_PAYLOAD);
    virtual void NotifyItemInserted(int position);
    virtual void NotifyItemRangeInserted(int start, int count);
    virtual void NotifyItemRemoved(int position);
    virtual void NotifyItemRangeRemoved(int start, int count);
    virtual void NotifyItemMoved(int from, int to);

    // Whether a list may restore its state. The engine does not call these functions.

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
