#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/list/recycle/ui_around.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentOwner;

/// What every child of a list carries: the way to its owner, and its adornment insets. A copy has
/// the same owner and shares the insets.
class UIListLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIListLayoutConfig, UIMarginLayoutConfig)

public:
    UIListLayoutConfig(int width, int height) : UIMarginLayoutConfig(width, height) {}
    explicit UIListLayoutConfig(const UIMarginLayoutConfig& other) : UIMarginLayoutConfig(other) {}

    /// Null for null, and for a component whose configuration is of another kind.
    static UIListLayoutConfig* Of(const UIComponent* component);

    std::unique_ptr<UILayoutConfig> clone() const override;
    /// A row of a list takes on the size and margins of another kind of configuration, so that it
    /// keeps its owner and its lane, and a heading its breadth.
    bool Absorb(const UILayoutConfig& other, const UIComponent& child) override;

    void SetComponentOwner(UIComponentOwner* owner);
    UIComponentOwner* GetComponentOwner() const { return owner_.Get(); }

    /// The sum over all adornments; stale while dirty. Never null.
    UIAround* GetDecorInsets() const { return insets_.get(); }
    void SetInsetsDirty(bool dirty) { insetsDirty_ = dirty; }
    bool GetInsetsDirty() const { return insetsDirty_; }
    /// Whether the child is to be invalidated when the layout manager next adds it.
    void SetPendingInvalidate(bool pending) { pendingInvalidate_ = pending; }
    bool GetPendingInvalidate() const { return pendingInvalidate_; }

    // What the owner says; false and -1 without one. ----------------------------------------------

    bool IsListViewInvalid() const;
    bool IsListItemRemoved() const;
    bool IsListItemChanged() const;
    bool IsListViewNeedsUpdate() const { return IsListItemChanged(); }
    int GetListViewLayoutPosition() const;
    int GetAbsoluteProviderPosition() const;
    int GetBindingProviderPosition() const;

private:
    SharedDataPointer<UIComponentOwner> owner_;
    std::shared_ptr<UIAround> insets_ = std::make_shared<UIAround>();
    bool insetsDirty_ = true;
    bool pendingInvalidate_ = false;
};

}  // namespace KIVO::QOR
