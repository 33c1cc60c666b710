/*
 * Divides the window width into equal columns, with gutters between them and a margin on both
 * sides, and derives the minimum and maximum content widths. UpdateConfiguration only stores the
 * window's values, so they take effect with the next OnUpdateConfig, which SetColumnConfig calls.
 */
#include "qor/component/ui_column_policy.h"

#include "base/numbers.h"

namespace KIVO::QOR {

void UIColumnPolicy::UpdateConfiguration(int width, int height, float density) {
    windowWidth_ = width;
    windowHeight_ = height;
    density_ = density;
}

void UIColumnPolicy::SetColumnConfig(int margin, int gutter, int minColumns, int maxColumns,
                                     int totalColumns) {
    margin_ = margin;
    gutter_ = gutter;
    minColumns_ = minColumns;
    maxColumns_ = maxColumns;
    totalColumns_ = totalColumns;
    OnUpdateConfig();
}

float UIColumnPolicyImpl::GetColumnWidth(int columns) const {
    if (columns < 1) {
        return 0;
    }
    const int64_t gutters = int64_t{columns - 1} * gutter_;
    return static_cast<float>(gutters) + static_cast<float>(columns) * columnWidth_;
}

void UIColumnPolicyImpl::OnUpdateConfig() {
    // Prevents a division by zero. The widths keep their previous values.
    if (totalColumns_ == 0) {
        return;
    }
    // For a window of 360 with margins and gutters of 24 and 4 columns, 360 - 48 - 72 = 240 is
    // left, or 60 for each column.
    const int64_t available =
        windowWidth_ - 2 * int64_t{margin_} - (int64_t{totalColumns_} - 1) * gutter_;
    columnWidth_ = static_cast<float>(available) / static_cast<float>(totalColumns_);
    // GetColumnWidth needs columnWidth_, and GetContentWidth may need totalColumnWidth_, so the
    // order of these steps matters.
    totalColumnWidth_ = TruncToInt(GetColumnWidth(totalColumns_) + 0.5f);
    minWidth_ = GetContentWidth(minColumns_, /*forMinimum=*/true);
    maxWidth_ = GetContentWidth(maxColumns_, /*forMinimum=*/false);
}

int UIColumnPolicyImpl::GetContentWidth(int columns, bool forMinimum) const {
    if (columns == WHOLE_GRID) {
        return SaturatedInt(totalColumnWidth_ + 2 * int64_t{margin_});
    }
    const float additional = static_cast<float>(GetAdditionalWidth(forMinimum));
    return TruncToInt(GetColumnWidth(columns) + additional + 0.5f);
}

int UIColumnPolicyImpl::GetAdditionalWidth(bool forMinimum) const {
    const bool isNarrowWindow = totalColumns_ == 4;
    const bool isWideWindow = totalColumns_ == 8 || totalColumns_ == 12;
    // Content of these column types also takes the gutters on both sides. The types are numbers of
    // the host, which have no names.
    const bool usesGutters =
        ((columnType_ == 1 || columnType_ == 17) && isNarrowWindow && forMinimum) ||
        (columnType_ == 19 && isWideWindow);
    // Type 19 gets the gutters for both limits, types 1 and 17 only for the minimum.
    return usesGutters ? SaturatedInt(2 * int64_t{gutter_}) : 0;
}

}  // namespace KIVO::QOR
