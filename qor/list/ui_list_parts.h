#pragma once

#include <functional>
#include <memory>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UICachePolicy;
class UIChildManager;
class UIComponentOwner;
class UIItemAnimation;
class UIListComponent;
class UIListContainerProviderDataObserver;
class UIListLayoutManager;
class UIProvider;
class UIProviderUpdateManager;
class UIState;
class UIViewInfoManager;

/// The parts of a list that it shares with UIListPass, UIListFocusKeeper and UIListFocusSearch.
struct UIListParts {
    explicit UIListParts(UIListComponent& list);

    bool HasStableIds() const;
    /// Returns the owner of the shown child at `index`, or null if there is no such child or it is
    /// no item.
    UIComponentOwner* GetShownOwner(int index) const;

    /// Whether ForEachOwner visits the owners that the layout manager ignores.
    enum class Ignored { SKIPPED, INCLUDED };
    /// Calls `visit` for the owners of all children, shown and hidden.
    void ForEachOwner(const std::function<void(UIComponentOwner&)>& visit,
                      Ignored ignored = Ignored::SKIPPED) const;

    const std::shared_ptr<UIState> state;
    const std::shared_ptr<UIChildManager> children;
    const std::shared_ptr<UICachePolicy> cachePolicy;
    const std::shared_ptr<UIProviderUpdateManager> updates;
    const std::shared_ptr<UIListContainerProviderDataObserver> dataObserver;
    const std::shared_ptr<UIViewInfoManager> records;  // where items were and are, for animations

    // The application can replace or destroy these during any call to it. They are null then, or if
    // they were not set.
    SharedDataPointer<UIListLayoutManager> layout;
    SharedDataPointer<UIProvider> provider;
    SharedDataPointer<UIItemAnimation> animation;
};

}  // namespace KIVO::QOR
