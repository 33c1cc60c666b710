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

/// The source of the items of a data container. It tells of changes with NotifyObservers. Provider
/// and containers may end in any order.
class UIBaseItemProvider : public DestroyNotificator<UIBaseItemProvider>,
                           public UIObservable<UIDataSetObserver> {
public:
    using HandleType = UIBaseItemProvider;

    struct ItemFilter {
        virtual ~ItemFilter() = default;
        virtual void Filter(const std::u16string& text, const std::function<void()>& done) = 0;
    };

    UIBaseItemProvider() : DestroyNotificator(this) {}
    virtual ~UIBaseItemProvider() = default;

    virtual size_t GetCount() const = 0;
    virtual void* GetItem(size_t position) const = 0;
    virtual size_t GetItemId(size_t position) const = 0;
    /// `convertComponent` is the one that has shown a changed item so far, else null; it may be
    /// answered again. The answer stays with the provider; null skips the item.
    virtual UIComponent* GetComponent(size_t position, UIComponent* convertComponent,
                                      UIComponentContainer* parent) = 0;

    /// Whether the item may rest in the centre, and shrinks and fades with its distance from there.
    virtual bool IsSnapInCentralScrollMode(size_t /*position*/) const { return true; }
    virtual bool IsScaleInCentralScrollMode(size_t /*position*/) const { return true; }
    virtual bool IsAlphaVariesInCentralScrollMode(size_t /*position*/) const { return true; }

    virtual void Filter(const std::u16string& text) {
        if (filter_ != nullptr) {
            filter_->Filter(text, nullptr);
        }
    }
    virtual void RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
        RegisterObserver(observer);
    }
    virtual void UnregisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
        UnregisterObserver(observer);
    }
    /// The user has dragged an item to another place.
    virtual void OnItemMoved(size_t /*from*/, size_t /*to*/) {}

protected:
    std::unique_ptr<ItemFilter> filter_;
};

}  // namespace KIVO::QOR
