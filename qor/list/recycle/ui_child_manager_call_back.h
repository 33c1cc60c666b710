#pragma once

#include "qor/list/recycle/ui_child_manager.h"

namespace KIVO::QOR {

class UIListComponent;

/// Lets the child manager of a list find, add and remove the children of that list. An offset
/// counts the hidden children too.
class UIChildManagerCallBack final : public UIChildManager::Callback {
public:
    explicit UIChildManagerCallBack(UIListComponent& list);

    int GetChildCount() const override;
    void AddComponent(UIComponent* child, int offset) override;
    int IndexOfChild(const UIComponent* child) const override;
    void RemoveViewAt(int offset) override;
    void RemoveUnboundedComponent(UIComponent* child, bool animate) override;
    UIComponent* GetChildAt(int offset) const override;
    void RemoveAllViews() override;
    UIComponentOwner* GetChildComponentOwner(UIComponent* child) const override;
    /// Puts a child back that UnboundViewFromParent has taken off the list. For any other item,
    /// logs an error and does nothing. Does not check items that
    /// UIListLayoutManager::IgnoreChildView has marked.
    void BoundViewToParent(UIComponent* child, int offset, UILayoutConfig* config) override;
    /// Takes a child off the list during a layout pass. If the item is off the list already, logs
    /// an error and does nothing. Does not check the marked items either.
    void UnboundViewFromParent(int offset) override;
    void OnEnteredHiddenState(UIComponent* child) override;
    void OnLeftHiddenState(UIComponent* child) override;

private:
    UIListComponent& list_;
};

}  // namespace KIVO::QOR
