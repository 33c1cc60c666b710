#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "base/shared_data_pointer.h"
#include "base/ui_observable.h"
#include "qor/widget/data/ui_data_set_observer.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentContainer;

/// Where a page slider gets its pages. An object is the provider's own handle of a page.
class UIPageSliderProvider {
public:
    static constexpr int POSITION_UNCHANGED = -1;

    virtual ~UIPageSliderProvider() = default;

    virtual size_t GetCount() const = 0;
    /// Before each InstantiateItem and DestroyItem; FinishUpdate follows each.
    virtual void StartUpdate(UIComponentContainer& /*container*/) {}
    /// Puts the page into the container, and returns its object.
    virtual uint64_t InstantiateItem(UIComponentContainer& container, size_t position) = 0;
    virtual void DestroyItem(UIComponentContainer& container, size_t position, uint64_t object) = 0;
    virtual void FinishUpdate(UIComponentContainer& /*container*/) {}
    virtual bool IsComponentFromObject(const UIComponent& component, uint64_t object) const = 0;
    /// After a change of the data. Any other result makes the slider build its pages anew.
    virtual int GetItemPosition(uint64_t /*object*/) const { return POSITION_UNCHANGED; }
    virtual std::string GetPageTitle(int /*position*/) const { return {}; }

    virtual void RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
        observers_.RegisterObserver(observer);
    }
    virtual void UnregisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
        observers_.UnregisterObserver(observer);
    }

    const SelfReference<UIPageSliderProvider>& GetSelfReference() const { return self_; }

protected:
    UIObservable<UIDataSetObserver> observers_;

private:
    SelfReference<UIPageSliderProvider> self_{this};
};

}  // namespace KIVO::QOR
