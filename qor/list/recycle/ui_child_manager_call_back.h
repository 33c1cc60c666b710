#pragma once

#include "qor/list/recycle/ui_child_manager.h"

namespace KIVO::QOR {

class UIListComponent;

/// Makes a list the container of its child manager.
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
    /// The child has to be unbound, or ignored: see UIListLayoutManager::IgnoreChildView. Otherwise
    /// logs an error and does nothing.
    void BoundViewToParent(UIComponent* child, int offset, UILayoutConfig* config) override;
    /// The child must not be unbound already, unless it is ignored. Otherwise logs an error and
    /// does nothing.
    void UnboundViewFromParent(int offset) override;
    void OnEnteredHiddenState(UIComponent* child) override;
    void OnLeftHiddenState(UIComponent* child) override;

private:
    UIListComponent& list_;
};

}  // namespace KIVO::QOR
