#pragma once

#include <string>

#include "qor/component/ui_component_container.h"
#include "qor/layout/table/ui_table_layout_manager.h"

namespace KIVO::QOR {

/// A grid of rows and columns; its manager tells what the settings mean. While the container has no
/// manager, or one of another kind, the setters do nothing and the getters answer the defaults.
class UITableLayout : public UIComponentContainer {
    QOR_TYPE(UITableLayout, UIComponentContainer)

public:
    UITableLayout();

    std::string GetClassName() const override { return "UITableLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    void SetColumnCount(int count);
    int GetColumnCount() const;
    int GetConfiguredColumnCount() const;
    void SetRowCount(int count);
    int GetRowCount() const;
    int GetConfiguredRowCount() const;
    void SetOrientation(int orientation);
    int GetOrientation() const;
    void SetAlignmentMode(int mode);
    int GetAlignmentMode() const;
    void SetUseDefaultMargins(bool use);
    bool GetUseDefaultMargins() const;

    void OnComponentAdded(UIComponent* child) override { InvalidateFor(child); }
    void OnComponentRemoved(UIComponent* child) override { InvalidateFor(child); }
    void OnChildVisibilityChanged(UIComponent* child, unsigned changedBits,
                                  unsigned visibility) override;

private:
    UITableLayoutManager* FindManager() const;
    void InvalidateFor(const UIComponent* child);

    UITableLayoutManager manager_;
};

}  // namespace KIVO::QOR
