#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/accessibility/barrierfree_delegate.h"

namespace KIVO::QOR {

class UIListComponent;
class UIListItemBarrierfreeDelegate;
class UIListLayoutManager;

/// Despite its name, the accessibility delegate of a UIListComponent. Like the base class, it first
/// calls the component's own function. Then the layout manager adds rows, columns and scrolling.
class UIListContainerBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit UIListContainerBarrierfreeDelegate(UIListComponent* list);
    ~UIListContainerBarrierfreeDelegate() override;

    /// Returns a delegate that an application can set on items; never null. The list itself does
    /// not use it.
    std::shared_ptr<UIListItemBarrierfreeDelegate> GetItemDelegate() const { return itemDelegate_; }
    /// Returns the list, or null if it has been destroyed.
    UIListComponent* GetListComponent() const { return list_.Get(); }
    /// Returns whether the layout manager must not be asked now: the data have changed since the
    /// last layout, so the positions of the items may be wrong.
    bool ShouldIgnore() const;

    void InitBarrierfreeEvent(UIComponent& component, BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeAction(UIComponent& component, BarrierfreeAction& action) override;

    const SelfReference<UIListContainerBarrierfreeDelegate>& GetSelfReference() const {
        return self_;
    }

private:
    /// Returns the list's layout manager, or null if there is none or it must not be asked now.
    UIListLayoutManager* GetTrustedManager() const;

    SelfReference<UIListContainerBarrierfreeDelegate> self_{this};
    SharedDataPointer<UIListComponent> list_;
    std::shared_ptr<UIListItemBarrierfreeDelegate> itemDelegate_;
};

}  // namespace KIVO::QOR
