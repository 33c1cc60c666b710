#pragma once

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "qor/component/ui_layout_manager.h"
#include "qor/layout/table/axis.h"
#include "qor/layout/table/ui_table_layout_config.h"

namespace KIVO::QOR {

/// Puts the children into a grid; those that name no cell flow into the next free ones.
///
/// HORIZONTAL, as at first, they flow along the rows, as far as the column count allows, and the
/// table scrolls vertically. VERTICAL, it is all the other way round.
class UITableLayoutManager : public UILayoutManager {
    QOR_TYPE(UITableLayoutManager, UILayoutManager)

public:
    /// Each child has its own margins. In any other mode it has the largest of its grid lines.
    static constexpr int OWN_MARGINS = 1;

    UITableLayoutManager() { orientation_ = HORIZONTAL; }

    /// At most Table::MAX_SIZE. A negative count means that none is set.
    void SetColumnCount(int count) { SetCount(columns_, count); }
    void SetRowCount(int count) { SetCount(rows_, count); }
    /// Table::UNDEFINED when none is set.
    int GetConfiguredColumnCount() const { return columns_.GetDefinedCount(); }
    int GetConfiguredRowCount() const { return rows_.GetDefinedCount(); }
    /// What is set, or more when the children need more.
    int GetColumnCount() const { return GetCount(X_AXIS); }
    int GetRowCount() const { return GetCount(Y_AXIS); }

    void SetAlignmentMode(int mode);
    int GetAlignmentMode() const { return alignmentMode_; }
    /// The default margin of a component is 0 either way.
    void SetUseDefaultMargins(bool use);
    bool GetUseDefaultMargins() const { return useDefaultMargins_; }

    void Invalidate() override;
    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    /// Unlike the base it takes the size that the child wants, not the space that is used.
    void MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int childWidth,
                                 uint32_t heightSpec, int childHeight) override;
    void OnLayout(const RectT<int>& rect) override;
    using UILayoutManager::OnLayout;

    bool IsVerticalScrollable() const override { return !IsVertical(); }
    bool IsHorizontalScrollable() const override { return IsVertical(); }
    /// Up to the last line in the direction of scrolling, and no breadth.
    Vector2<int> GetRequestedContentSize() const override;
    /// To the nearest beginning of a line.
    void CalibrateIndex(size_t& index) const override;
    size_t CalcProbablyIndex(const Vector2<int>& offset, const Vector2<int>& size) const override;
    FocusDelta CalcNextFocusDelta(size_t index, UIComponent::FocusSide side) override;

private:
    /// The one along which the children flow.
    LayoutAxis GetMinorAxis() const { return LayoutAxis(IsVertical()); }
    Table::Axis& Lines(LayoutAxis axis) { return axis.IsVertical() ? rows_ : columns_; }
    const Table::Axis& Lines(LayoutAxis axis) const { return axis.IsVertical() ? rows_ : columns_; }

    void SetCount(Table::Axis& lines, int count);
    int GetCount(LayoutAxis axis) const;
    void RequestLayout();

    /// The children with the cells that they get. Their configurations keep what they asked for.
    std::vector<Table::Cell> PlaceChildren() const;
    /// Returns whether the pass goes on.
    bool UpdateCells();
    /// Gives `visit` each child that is shown, and the index of its cell. Returns whether the pass
    /// goes on.
    template <typename Visitor>
    bool ForEachShownCell(const Visitor& visit);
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
