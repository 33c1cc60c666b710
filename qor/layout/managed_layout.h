#pragma once

#include <functional>

#include "qor/component/ui_component_container.h"

namespace KIVO::QOR {

/// A container whose settings are those of its layout manager. While it has none, or one of another
/// kind, the setters do nothing, and each getter has an answer of its own.
template <typename Manager>
class ManagedLayout : public UIComponentContainer {
protected:
    ManagedLayout() { UIComponentContainer::SetLayoutManager(&manager_); }

    /// Null for one of another kind.
    Manager* FindManager() const { return QorDynamicCast<Manager>(GetLayoutManager()); }

    /// Returns whether there was a manager to tell.
    template <typename Setter, typename Value>
    bool Tell(Setter set, Value value) {
        Manager* manager = FindManager();
        if (manager != nullptr) {
            std::invoke(set, *manager, value);
        }
        return manager != nullptr;
    }
    template <typename Getter, typename Answer>
    Answer Ask(Getter get, Answer otherwise) const {
        const Manager* manager = FindManager();
        return manager != nullptr ? static_cast<Answer>(std::invoke(get, *manager)) : otherwise;
    }

private:
    Manager manager_;
};

}  // namespace KIVO::QOR
