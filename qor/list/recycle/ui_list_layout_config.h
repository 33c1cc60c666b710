#pragma once

#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/list/recycle/ui_around.h"

namespace KIVO::QOR {

class UIComponent;
class UIComponentOwner;

/// The layout configuration of a list's child. Besides size and margins, it has the owner of the
/// item, and the adornment insets: the space that the adornments take around the item. A copy has
/// the same owner and shares the insets.
class UIListLayoutConfig : public UIMarginLayoutConfig {
    QOR_TYPE(UIListLayoutConfig, UIMarginLayoutConfig)

public:
    UIListLayoutConfig(int width, int height) : UIMarginLayoutConfig(width, height) {}
    explicit UIListLayoutConfig(const UIMarginLayoutConfig& other) : UIMarginLayoutConfig(other) {}

    /// Returns the component's layout configuration, or null if that has another class. Returns
    /// null for null.
    static UIListLayoutConfig* Of(const UIComponent* component);

    std::unique_ptr<UILayoutConfig> clone() const override;
    /// Called when the application sets a layout configuration of another class on an item. Copies
    /// only its size and margins, so that the item keeps its owner and its lane. Returns false if
    /// `other` is of this class, or the child is not in a list: `other` replaces this one then.
    bool Absorb(const UILayoutConfig& other, const UIComponent& child) override;

    void SetComponentOwner(UIComponentOwner* owner);
    UIComponentOwner* GetComponentOwner() const { return owner_.Get(); }

    /// Returns the insets of all adornments together, as they were last computed. They are out of
    /// date while GetInsetsDirty returns true. Never null.
    UIAround* GetDecorInsets() const { return insets_.get(); }
    void SetInsetsDirty(bool dirty) { insetsDirty_ = dirty; }
    bool GetInsetsDirty() const { return insetsDirty_; }
    /// Sets whether the child has to be drawn again when the layout manager next adds it.
    void SetPendingInvalidate(bool pending) { pendingInvalidate_ = pending; }
    bool GetPendingInvalidate() const { return pendingInvalidate_; }

    // The state of the owner. ---------------------------------------------------------------------
    //
    // These functions return the owner's IsInvalid, IsRemoved, IsUpdate and positions. Without an
    // owner, they return false or -1.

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
