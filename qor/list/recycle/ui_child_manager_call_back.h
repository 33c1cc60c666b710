#pragma once

#include "qor/list/recycle/ui_child_manager.h"

namespace KIVO::QOR {

class UIListComponent;

/// Connects a child manager with its list: each function finds, adds or removes a child of the
/// list. An offset counts the hidden children too.
class UIChildManagerCallBack final : public UIChildManager::Callback {
public:
    explicit UIChildManagerCallBack(UIListComponent& list);

    int GetChildCount() const override;
    void AddComponent(UIComponent* child, int offset) override;
    int IndexOfChild(const UIComponent* child) const override;
    void RemoveViewAt(int offset) override;
    UIComponent* GetChildAt(int offset) const override;
    void RemoveAllViews() override;
    UIComponentOwner* GetChildComponentOwner(UIComponent* child) const override;

    // A layout pass detaches children, and later attaches them again or removes them.

    /// Detaches a child. If it is detached already, only logs an error.
    void UnboundViewFromParent(int offset) override;
    /// Attaches a detached child. If an item is not detached, only logs an error.
    void BoundViewToParent(UIComponent* child, int offset, UILayoutConfig* config) override;
    /// Removes a detached child for good. `animate` has no effect.
    void RemoveUnboundedComponent(UIComponent* child, bool animate) override;

    // These functions notify the UIComponentOwner of the child.

    void OnEnteredHiddenState(UIComponent* child) override;
    void OnLeftHiddenState(UIComponent* child) override;

private:
    UIListComponent& list_;
};

}  // namespace KIVO::QOR
