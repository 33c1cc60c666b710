/*
 * Passes the table's settings on to its UITableLayoutManager and stores none itself. Setting a
 * count, the alignment mode or the default margins makes the manager request a layout. Added,
 * removed or hidden children only mark the cells as out of date, and the next measuring, placing
 * or count query works them out again.
 */
#pragma once

#include <string>

#include "qor/layout/managed_layout.h"
#include "qor/layout/table/ui_table_layout_manager.h"

namespace KIVO::QOR {

/// A container that lays its children out in rows and columns. UITableLayoutManager describes the
/// settings.
class UITableLayout : public ManagedLayout<UITableLayoutManager> {
    QOR_TYPE(UITableLayout, UIComponentContainer)

    using Manager = UITableLayoutManager;

public:
    UITableLayout() { SetClassName("UITableLayout"); }

    std::string GetClassName() const override { return "UITableLayout"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    void SetColumnCount(int count) { CallSetter(&Manager::SetColumnCount, count); }
    int GetColumnCount() const { return CallGetter(&Manager::GetColumnCount, 0); }
    int GetConfiguredColumnCount() const {
        return CallGetter(&Manager::GetConfiguredColumnCount, Table::UNDEFINED);
    }
    void SetRowCount(int count) { CallSetter(&Manager::SetRowCount, count); }
    int GetRowCount() const { return CallGetter(&Manager::GetRowCount, 0); }
    int GetConfiguredRowCount() const {
        return CallGetter(&Manager::GetConfiguredRowCount, Table::UNDEFINED);
    }
    void SetOrientation(int orientation) { CallSetter(&Manager::SetOrientation, orientation); }
    int GetOrientation() const { return CallGetter(&Manager::GetOrientation, 0); }
    void SetAlignmentMode(int mode) { CallSetter(&Manager::SetAlignmentMode, mode); }
    int GetAlignmentMode() const {
        return CallGetter(&Manager::GetAlignmentMode, int{Manager::OWN_MARGINS});
    }
    void SetUseDefaultMargins(bool use) { CallSetter(&Manager::SetUseDefaultMargins, use); }
    bool GetUseDefaultMargins() const { return CallGetter(&Manager::GetUseDefaultMargins, false); }

    void OnComponentAdded(UIComponent* child) override { InvalidateCells(child); }
    // Later children may move up: with two columns and children A, B and C without set starts,
    // removing A moves C from the second row to the first.
    void OnComponentRemoved(UIComponent* child) override { InvalidateCells(child); }
    // A hidden child keeps its cells, and comparing cells ignores visibility, so UpdateCells alone
    // would not notice the change.
    void OnChildVisibilityChanged(UIComponent* child, unsigned changedBits,
                                  unsigned visibility) override;

private:
    /// Marks the cells as out of date, since a child has changed. Does nothing for a null child.
    void InvalidateCells(const UIComponent* changedChild);
};

}  // namespace KIVO::QOR
