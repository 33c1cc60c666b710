#pragma once

#include <functional>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// The base of containers that pass their settings on to their layout manager. It creates a
/// `Manager`, which the application can replace. If the container then has no manager or one of
/// another class, its setters do nothing, and its getters return a fixed value.
template <typename Manager>
class ManagedLayout : public UIComponentContainer {
protected:
    ManagedLayout() { UIComponentContainer::SetLayoutManager(&manager_); }

    /// Returns null if the container has no manager of this class.
    Manager* FindManager() const { return QorDynamicCast<Manager>(GetLayoutManager()); }

    /// Calls a setter of the manager. Returns false if there is no manager of this class.
    template <typename Setter, typename Value>
    bool CallSetter(Setter set, Value value) {
        Manager* manager = FindManager();
        if (manager != nullptr) {
            std::invoke(set, *manager, value);
        }
        return manager != nullptr;
    }
    /// Calls a getter of the manager. Returns `fallback` if there is no manager of this class.
    template <typename Getter, typename Result>
    Result CallGetter(Getter get, Result fallback) const {
        const Manager* manager = FindManager();
        return manager != nullptr ? static_cast<Result>(std::invoke(get, *manager)) : fallback;
    }

private:
    Manager manager_;
};

}  // namespace KIVO::QOR
