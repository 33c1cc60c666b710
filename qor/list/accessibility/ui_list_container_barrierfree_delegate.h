#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/accessibility/barrierfree_delegate.h"

namespace KIVO::QOR {

class UIListComponent;
class UIListItemBarrierfreeDelegate;
class UIListLayoutManager;

/// Speaks for a list: what the component says of itself, and then what its layout manager knows of
/// rows, columns and scrolling.
class UIListContainerBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit UIListContainerBarrierfreeDelegate(UIListComponent* list);
    ~UIListContainerBarrierfreeDelegate() override;

    /// Never null. The list installs it on no item.
    std::shared_ptr<UIListItemBarrierfreeDelegate> GetItemDelegate() const { return itemDelegate_; }
    /// Null once it is gone.
    UIListComponent* GetListComponent() const { return list_.Get(); }
    /// While the list has yet to apply reports of its provider, positions cannot be trusted, and
    /// the layout manager is not asked.
    bool ShouldIgnore() const;

    void InitBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeAction(UIComponent& component, BarrierfreeAction& action) override;

    const SelfReference<UIListContainerBarrierfreeDelegate>& GetSelfReference() const {
        return self_;
    }

private:
    /// The list's, when it may be asked; else null.
    UIListLayoutManager* GetTrustedManager() const;

    SelfReference<UIListContainerBarrierfreeDelegate> self_{this};
    SharedDataPointer<UIListComponent> list_;
    std::shared_ptr<UIListItemBarrierfreeDelegate> itemDelegate_;
};

}  // namespace KIVO::QOR
