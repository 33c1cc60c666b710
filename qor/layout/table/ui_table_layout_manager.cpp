#include "qor/layout/table/ui_table_layout_manager.h"

#include <algorithm>

#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"

namespace KIVO::QOR {

using Table::Cell;
using Table::Spec;

// Settings. ---------------------------------------------------------------------------------------

void UITableLayoutManager::SetCount(Table::Axis& tableAxis, int count) {
    tableAxis.SetDefinedCount(count);
    Invalidate();
    RequestLayout();
}

int UITableLayoutManager::GetCount(LayoutAxis axis) const {
    if (cellsValid_) {
        return GetTableAxis(axis).GetCount();
    }
    // Until the next layout gives cells to the children, find out which they would get now.
    int count = std::max(GetTableAxis(axis).GetDefinedCount(), 0);
    for (const Cell& cell : PlaceChildren()) {
        count = std::max(count, cell.Along(axis).span.max);
    }
    return count;
}

void UITableLayoutManager::SetAlignmentMode(int mode) {
    alignmentMode_ = mode;
    columns_.UseLineMargins(mode != OWN_MARGINS);
    rows_.UseLineMargins(mode != OWN_MARGINS);
    RequestLayout();
}

void UITableLayoutManager::SetUseDefaultMargins(bool use) {
    useDefaultMargins_ = use;
    RequestLayout();
}

void UITableLayoutManager::RequestLayout() {
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

// The cells. --------------------------------------------------------------------------------------

// The children fill one row after another or, if the table is VERTICAL, one column after another.
// The minor axis runs along these rows or columns, and the major axis across them.

void UITableLayoutManager::Invalidate() {
    cellsValid_ = false;
    columns_.InvalidateStructure();
    rows_.InvalidateStructure();
}

void UITableLayoutManager::VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const {
    VerifyLayoutConfigAs<UITableLayoutConfig>(child, config);
}

std::vector<Cell> UITableLayoutManager::PlaceChildren() const {
    const LayoutPass pass(*this);  // false once the host has given the container another manager
    Table::CellFlow flow(std::max(GetTableAxis(GetMinorAxis()).GetDefinedCount(), 0));
    std::vector<Cell> cells;
    cells.reserve(GetVirtualChildCount());
    for (size_t i = 0; pass && i < GetVirtualChildCount(); ++i) {
        if (UIComponent* child = GetVirtualChildAt(i)) {
            const auto& asked = GetConfigOrDefaults<UITableLayoutConfig>(*child);
            Cell& cell = cells.emplace_back(SharedDataPointer<UIComponent>(child), asked.columnSpec,
                                            asked.rowSpec);
            flow.Place(IsVertical() ? cell.column : cell.row,
                       IsVertical() ? cell.row : cell.column);
        }
    }
    return cells;
}

bool UITableLayoutManager::UpdateCells() {
    const LayoutPass pass(*this);
    std::vector<Cell> cells = PlaceChildren();
    if (!pass) {
        return false;
    }
    if (cells != cells_) {
        Invalidate();
        cells_ = std::move(cells);
        cellOfChild_.clear();
        for (size_t i = 0; i < cells_.size(); ++i) {
            cellOfChild_[cells_[i].child.Get()] = i;
        }
    }
    cellsValid_ = true;
    return true;
}

template <typename Visitor>
bool UITableLayoutManager::ForEachShownCell(const Visitor& visit) {
    const LayoutPass pass(*this);
    for (size_t i = 0; pass && i < cells_.size(); ++i) {
        if (cells_[i].IsShown() && cells_[i].child->GetParent() == container_) {
            visit(*cells_[i].child, i);
        }
    }
    return static_cast<bool>(pass);
}

// Measuring and placing. --------------------------------------------------------------------------

void UITableLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const LayoutAxis minor = GetMinorAxis();
    const LayoutAxis major = minor.Cross();
    const Vector2<uint32_t> specs(widthSpec, heightSpec);
    const auto measure = [&](UIComponent& child, int minorSize) {
        const Vector2<int> size = minor.Join(minorSize, major.ConfiguredSize(child));
        MeasureChildWithMargins(&child, widthSpec, size.x, heightSpec, size.y);
    };
    const auto measureAsAsked = [&](UIComponent& child, size_t /*index*/) {
        measure(child, minor.ConfiguredSize(child));
    };
    const auto measureToFill = [&](UIComponent& child, size_t index) {
        const Spec& spec = cells_[index].Along(minor);
        if (spec.GetAbsoluteAlignment(!minor.IsVertical()) == Table::Alignment::FILL) {
            measure(child, std::max(GetTableAxis(minor).GetAvailableSize(index), 0));
        }
    };

    // 1. Measure the children with the sizes that they ask for, and compute the lines of the minor
    // axis.
    Invalidate();
    if (!UpdateCells() || !ForEachShownCell(measureAsAsked)) {
        return;
    }
    const int minorLength = GetTableAxis(minor).GetMeasure(minor.Of(specs));

    // 2. Measure again those children that fill their cells. That may change their size on the
    // major axis, so its lines are computed only now.
    if (!ForEachShownCell(measureToFill)) {
        return;
    }
    const Vector2<int> size =
        minor.Join(minorLength, GetTableAxis(major).GetMeasure(major.Of(specs)));

    SetMeasuredDimension(
        UIComponent::ResolveSizeAndState(std::max(size.x, GetSuggestedMinimumWidth()), widthSpec,
                                         /*childState=*/0),
        UIComponent::ResolveSizeAndState(std::max(size.y, GetSuggestedMinimumHeight()), heightSpec,
                                         /*childState=*/0));
}

void UITableLayoutManager::MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec,
                                                   int childWidth, uint32_t heightSpec,
                                                   int childHeight) {
    if (child != nullptr) {
        child->Measure(
            GetChildMeasureSpec(widthSpec, GetTotalMargin(*child, X_AXIS), childWidth),
            GetChildMeasureSpec(heightSpec, GetTotalMargin(*child, Y_AXIS), childHeight));
    }
}

int UITableLayoutManager::GetTotalMargin(const UIComponent& child, LayoutAxis axis) {
    const auto cell =
        alignmentMode_ != OWN_MARGINS ? cellOfChild_.find(&child) : cellOfChild_.end();
    if (cell == cellOfChild_.end()) {
        return GetTableAxis(axis).GetOwnMargins(child).Sum();
    }
    return GetTableAxis(axis).GetLineMargins(cells_[cell->second].Along(axis).span).Sum();
}

void UITableLayoutManager::OnLayout(const RectT<int>& rect) {
    if (!UpdateCells()) {
        return;
    }
    columns_.Layout(rect.width);
    rows_.Layout(rect.height);

    const bool rtl = container_->IsLayoutRtl();
    ForEachShownCell([&](UIComponent& child, size_t index) {
        const auto [start, width] = columns_.GetExtent(index, rtl);
        const auto [y, height] = rows_.GetExtent(index, /*mirrored=*/false);
        if (width != child.GetMeasuredWidth() || height != child.GetMeasuredHeight()) {
            child.Measure(MeasureSpec::Make(std::max(width, 0), MeasureSpec::EXACTLY),
                          MeasureSpec::Make(std::max(height, 0), MeasureSpec::EXACTLY));
        }
        const int x = rtl ? SaturatingSubtract(rect.width, width, start) : start;
        child.Layout({x, y, width, height});
    });
}

// For containers that scroll over items. ----------------------------------------------------------

Vector2<int> UITableLayoutManager::GetRequestedContentSize() const {
    const LayoutAxis major = GetMinorAxis().Cross();
    const std::vector<int>& locations = GetTableAxis(major).GetLocations();
    return major.Join(locations.empty() ? 0 : locations.back(), 0);
}

void UITableLayoutManager::CalibrateIndex(size_t& index) const {
    if (const int count = GetCount(GetMinorAxis()); count != 0) {
        // Round to the first item of the nearest row, or column if VERTICAL.
        index = (index + count / 2) / count * count;
    }
}

size_t UITableLayoutManager::CalcProbablyIndex(const Vector2<int>& offset,
                                               const Vector2<int>& size) const {
    const LayoutAxis major = GetMinorAxis().Cross();
    const std::vector<int>& lines = GetTableAxis(major).GetLocations();
    const ptrdiff_t rowCount = std::max<ptrdiff_t>(std::ssize(lines) - 1, 0);
    // Both lines of an empty row, or column if VERTICAL, have the same position.
    const ptrdiff_t rowsBeforeFirstEmpty = std::ranges::adjacent_find(lines) - lines.begin();
    return CalcProbablyIndexInternal(major.Of(offset), major.Of(size),
                                     std::min(rowCount, rowsBeforeFirstEmpty),
                                     GetCount(GetMinorAxis()));
}

UILayoutManager::FocusDelta UITableLayoutManager::CalcNextFocusDelta(size_t index,
                                                                     UIComponent::FocusSide side) {
    // The window shift is a whole row, or a whole column if VERTICAL.
    const int count = GetCount(GetMinorAxis());
    if (side == UIComponent::FOCUS_NEXT) {
        return {.step = 1, .windowShift = count};
    }
    if (side == UIComponent::FOCUS_PREVIOUS) {
        return index > 0 ? FocusDelta{.step = -1, .windowShift = -count} : FocusDelta();
    }

    const bool leftOrRight = side == UIComponent::FOCUS_LEFT || side == UIComponent::FOCUS_RIGHT;
    const bool upOrDown = side == UIComponent::FOCUS_UP || side == UIComponent::FOCUS_DOWN;
    if (count == 0 || !(leftOrRight || upOrDown)) {
        return {};
    }
    const bool rtl = container_ != nullptr && container_->IsLayoutRtl();
    const bool forward = side == UIComponent::FOCUS_DOWN ||
                         side == (rtl ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_RIGHT);

    // Move the focus to a neighbour in the same row, or in the same column if VERTICAL.
    const bool alongMinorAxis = leftOrRight != GetMinorAxis().IsVertical();
    if (alongMinorAxis) {
        const int position = static_cast<int>(index % count);
        return position == (forward ? count - 1 : 0) ? FocusDelta()
                                                     : FocusDelta{.step = forward ? 1 : -1};
    }

    // Move the focus to the next or the previous row, or column if VERTICAL.
    if (forward) {
        return {.step = count, .windowShift = count};
    }
    return {.step = index < static_cast<size_t>(count) ? 0 : -count, .windowShift = -count};
}

}  // namespace KIVO::QOR
