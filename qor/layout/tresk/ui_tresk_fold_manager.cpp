/*
 * Collects measured children into lines and turns the lines into child positions. Each finished
 * line goes through Add, which updates the block's total height and greatest width. Arrange needs
 * both totals, so all lines must be added before it is called. It changes no child and only
 * returns the origins.
 */
#include "qor/layout/tresk/ui_tresk_fold_manager.h"

#include <algorithm>
#include <utility>

#include "qor/component/layout_axis.h"
#include "qor/layout/tresk/ui_tresk_layout_config.h"

namespace KIVO::QOR {

void UITreskFoldManager::Line::AddChild(UIComponent& child, int referenceSize) {
    const int width = X_AXIS.MeasuredSizeWithMargins(child);
    children.emplace_back(&child);
    totalWidth = SaturatingAdd(totalWidth, width);
    maxHeight = std::max(maxHeight, Y_AXIS.MeasuredSizeWithMargins(child));
    // With a reference size of 80, a child 100 wide adds 80 here but 100 to the total width, so
    // filling and placing use different widths.
    referenceWidth +=
        referenceSize != UITreskLayoutConfig::NO_REFERENCE_SIZE ? referenceSize : width;
}

void UITreskFoldManager::Add(Line line) {
    totalHeight_ = SaturatingAdd(totalHeight_, line.maxHeight);
    maxWidth_ = std::max(maxWidth_, line.totalWidth);
    lines_.push_back(std::move(line));
}

std::vector<UITreskFoldManager::Placement> UITreskFoldManager::Arrange(
    const RectT<int>& containerRect, uint64_t alignment, uint64_t foldAlignment,
    int layoutDirection) const {
    const auto getLeft = [layoutDirection](uint64_t gravity, int width, int availableWidth) {
        return X_AXIS.Place(
            UIGravity::GetAbsoluteGravity(gravity & GRAVITY_HORIZONTAL_MASK, layoutDirection),
            width, availableWidth);
    };
    const bool rtl = layoutDirection == LAYOUT_DIRECTION_RTL;
    // The block contains all lines.
    const int64_t blockLeft = getLeft(alignment, maxWidth_, containerRect.width);
    int64_t top = Y_AXIS.Place(alignment, totalHeight_, containerRect.height);

    std::vector<Placement> placements;
    for (size_t i = 0; i < lines_.size(); ++i) {
        // Only the order of the lines is reversed; the children within a line keep theirs.
        const Line& line = lines_[upwards_ ? lines_.size() - 1 - i : i];
        const int64_t lineLeft = blockLeft + getLeft(foldAlignment, line.totalWidth, maxWidth_);
        int64_t usedWidth = 0;
        for (const SharedDataPointer<UIComponent>& child : line.children) {
            if (!child) {
                continue;
            }
            const int width = X_AXIS.MeasuredSizeWithMargins(*child);
            // From right to left, the first child ends at the right edge of its line: in a line of
            // 300, a child of 100 starts at 200, and the next one of 50 at 150.
            const int64_t x = lineLeft + (rtl ? line.totalWidth - usedWidth - width : usedWidth);
            const int64_t y =
                top +
                Y_AXIS.Place(foldAlignment, Y_AXIS.MeasuredSizeWithMargins(*child), line.maxHeight);
            // The origin is that of the child itself, so its leading margins are added to the
            // corner of its box.
            placements.push_back({child.Get(),
                                  {SaturatedInt(x + X_AXIS.Margins(*child).before),
                                   SaturatedInt(y + Y_AXIS.Margins(*child).before)}});
            usedWidth += width;
        }
        top += line.maxHeight;
    }
    return placements;
}

}  // namespace KIVO::QOR
