#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>

#include "base/destroy_notificator.h"
#include "base/ui_observable.h"
#include "qor/widget/data/ui_data_set_observer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Supplies the items of a data container, and reports changes of the data with NotifyObservers.
/// The provider and its containers may be destroyed in any order.
class UIBaseItemProvider : public DestroyNotificator<UIBaseItemProvider>,
                           public UIObservable<UIDataSetObserver> {
public:
    using HandleType = UIBaseItemProvider;  // the host's handles point to this base class

    /// Chooses the items that the provider shows for a text. `done` may be empty.
    struct ItemFilter {
        virtual ~ItemFilter() = default;
        virtual void Filter(const std::u16string& text, const std::function<void()>& done) = 0;
    };

    UIBaseItemProvider() : DestroyNotificator(this) {}
    virtual ~UIBaseItemProvider() = default;

    virtual size_t GetCount() const = 0;
    /// For the application only: the containers do not call it.
    virtual void* GetItem(size_t position) const = 0;
    /// Returns an id that the item keeps when it moves, or `position` if the items have no ids.
    virtual size_t GetItemId(size_t position) const = 0;
    /// Returns a component that shows the item, or null to skip the item. The container does not
    /// own the component. If the data has changed, `convertComponent` is the component that has
    /// been shown at this position so far: the provider may fill it anew and return it. Otherwise
    /// it is null.
    virtual UIComponent* GetComponent(size_t position, UIComponent* convertComponent,
                                      UIComponentContainer* parent) = 0;

    /// Returns whether a scroll may end with this item in the centre.
    virtual bool IsSnapInCentralScrollMode(size_t /*position*/) const { return true; }
    /// Returns whether the item shrinks with its distance from the centre.
    virtual bool IsScaleInCentralScrollMode(size_t /*position*/) const { return true; }
    /// Returns whether the item fades with its distance from the centre.
    virtual bool IsAlphaVariesInCentralScrollMode(size_t /*position*/) const { return true; }

    /// Called when the filter text of a list changes. The provider may then show other items.
    virtual void Filter(const std::u16string& text) {
        if (filter_ != nullptr) {
            filter_->Filter(text, /*done=*/nullptr);
        }
    }
    // Called by a container when it begins to show the items, and when it stops.
    virtual void RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
        RegisterObserver(observer);
    }
    virtual void UnregisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
        UnregisterObserver(observer);
    }
    /// Called when the user has dragged an item to another position. The provider has to move it in
    /// the data too. The container then asks for the items again, without a notification.
    virtual void OnItemMoved(size_t /*from*/, size_t /*to*/) {}

protected:
    std::unique_ptr<ItemFilter> filter_;  // may be set by a subclass, for Filter
};

}  // namespace KIVO::QOR
