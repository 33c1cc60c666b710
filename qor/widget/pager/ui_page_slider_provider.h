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

/// Creates and removes the pages of a page slider. The slider has a container for each page. An
/// `object` is the number by which the provider knows a page.
class UIPageSliderProvider {
public:
    static constexpr int POSITION_UNCHANGED = -1;

    virtual ~UIPageSliderProvider() = default;

    virtual size_t GetCount() const = 0;
    /// Called before the slider adds a page to the container, or removes it. FinishUpdate is called
    /// afterwards.
    virtual void StartUpdate(UIComponentContainer& /*container*/) {}
    /// Adds the page at `position` to the container, and returns its object.
    virtual uint64_t InstantiateItem(UIComponentContainer& container, size_t position) = 0;
    /// Removes the page from the container. The provider may keep the page, and add it again later.
    virtual void DestroyItem(UIComponentContainer& container, size_t position, uint64_t object) = 0;
    virtual void FinishUpdate(UIComponentContainer& /*container*/) {}
    /// Returns whether the component is the page that the provider knows as `object`. The engine
    /// calls neither this function nor GetPageTitle, but hosts implement both.
    virtual bool IsComponentFromObject(const UIComponent& component, uint64_t object) const = 0;
    /// Called after the data has changed. If the result for any page is not POSITION_UNCHANGED, the
    /// slider removes all its pages, and has them created again.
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
