#pragma once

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

/// What a list shares with those who do its work.
struct UIListParts {
    explicit UIListParts(UIListComponent& list);

    bool HasStableIds() const;
    /// Null for a child that is no item.
    UIComponentOwner* GetShownOwner(int index) const;

    const std::shared_ptr<UIState> state;
    const std::shared_ptr<UIChildManager> children;
    const std::shared_ptr<UICachePolicy> cachePolicy;
    const std::shared_ptr<UIProviderUpdateManager> updates;
    const std::shared_ptr<UIListContainerProviderDataObserver> dataObserver;
    const std::shared_ptr<UIViewInfoManager> records;

    // Any call of the application may change these.
    SharedDataPointer<UIListLayoutManager> layout;
    SharedDataPointer<UIProvider> provider;
    SharedDataPointer<UIItemAnimation> animation;
};

}  // namespace KIVO::QOR
