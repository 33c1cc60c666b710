#pragma once

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "qor/component/ui_layout_manager.h"
#include "qor/layout/table/axis.h"
#include "qor/layout/table/ui_table_layout_config.h"

namespace KIVO::QOR {

/// Puts the children into the cells of a grid. A child can ask for certain cells; the others take
/// the next free cells.
///
/// A HORIZONTAL table, which is the default, fills one row after another, each up to the column
/// count, and scrolls vertically. Without a column count, each child begins a new row. A VERTICAL
/// table fills columns up to the row count, and scrolls horizontally. The minor axis is the one
/// along which the cells are filled, the major axis the one along which the table scrolls.
///
/// OnMeasure gives cells to the children, measures them, and lets a Table::Axis for the columns and
/// another for the rows compute the grid lines. OnLayout computes the lines for the final size, and
/// places each child in its cells.
class UITableLayoutManager : public UILayoutManager {
    QOR_TYPE(UITableLayoutManager, UILayoutManager)

public:
    /// The alignment mode in which each child has its own margins. In any other mode a child gets
    /// the largest margins that the children at its grid lines have.
    static constexpr int OWN_MARGINS = 1;

    UITableLayoutManager() { orientation_ = HORIZONTAL; }

    // A count is at most Table::MAX_SIZE. A negative one means that no count is set.
    void SetColumnCount(int count) { SetCount(columns_, count); }
    void SetRowCount(int count) { SetCount(rows_, count); }
    /// Returns Table::UNDEFINED if no count is set.
    int GetConfiguredColumnCount() const { return columns_.GetDefinedCount(); }
    int GetConfiguredRowCount() const { return rows_.GetDefinedCount(); }
    /// Returns the count that is set, or more if the children need more.
    int GetColumnCount() const { return GetCount(X_AXIS); }
    int GetRowCount() const { return GetCount(Y_AXIS); }

    void SetAlignmentMode(int mode);
    int GetAlignmentMode() const { return alignmentMode_; }
    /// Despite its name, only requests a layout: the default margin of a component is 0 in any
    /// case.
    void SetUseDefaultMargins(bool use);
    bool GetUseDefaultMargins() const { return useDefaultMargins_; }

    void Invalidate() override;
    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Unlike in the base class, `childWidth` and `childHeight` are the sizes that the child wants,
    /// not the space that is used.
    void MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int childWidth,
                                 uint32_t heightSpec, int childHeight) override;
    void OnLayout(const RectT<int>& rect) override;
    using UILayoutManager::OnLayout;

    bool IsVerticalScrollable() const override { return !IsVertical(); }
    bool IsHorizontalScrollable() const override { return IsVertical(); }
    /// Returns the length in the direction of scrolling, and 0 in the other direction.
    Vector2<int> GetRequestedContentSize() const override;
    /// Rounds the index to that of the nearest child that begins a row, or a column if VERTICAL.
    void CalibrateIndex(size_t& index) const override;
    size_t CalcProbablyIndex(const Vector2<int>& offset, const Vector2<int>& size) const override;
    FocusDelta CalcNextFocusDelta(size_t index, UIComponent::FocusSide side) override;

private:
    LayoutAxis GetMinorAxis() const { return LayoutAxis(IsVertical()); }
    Table::Axis& GetTableAxis(LayoutAxis axis) { return axis.IsVertical() ? rows_ : columns_; }
    const Table::Axis& GetTableAxis(LayoutAxis axis) const {
        return axis.IsVertical() ? rows_ : columns_;
    }

    void SetCount(Table::Axis& tableAxis, int count);
    int GetCount(LayoutAxis axis) const;
    void RequestLayout();

    /// Returns the children with the cells that they get. Does not change their configurations.
    std::vector<Table::Cell> PlaceChildren() const;
    /// Gives cells to the children. Returns false if the pass has to end, because the container has
    /// got another manager meanwhile.
    bool UpdateCells();
    /// Calls `visit` with each child that is shown, and with the index of its cell. Returns false
    /// if the pass has to end.
    template <typename Visitor>
    bool ForEachShownCell(const Visitor& visit);
    /// Returns the sum of both margins that the child has in the present alignment mode.
    int GetTotalMargin(const UIComponent& child, LayoutAxis axis);

    int alignmentMode_ = OWN_MARGINS;
    bool useDefaultMargins_ = false;
    std::vector<Table::Cell> cells_;
    std::unordered_map<const UIComponent*, size_t> cellOfChild_;
    bool cellsValid_ = false;
    Table::Axis columns_{X_AXIS, cells_};
    Table::Axis rows_{Y_AXIS, cells_};
};

}  // namespace KIVO::QOR
