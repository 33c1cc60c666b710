// The two modes that change only the margins along the axis.
//
// Extending puts the default margin between the children. With EXTEND_REVEAL, it changes the margin
// so that whole children fill the layout, except for a strip at the end in which the next one
// begins.
//
// Equalizing divides the free length into equal gaps.
#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

namespace {

/// Sets the margins along the axis: top and bottom in a column, start and end in a row. Requests no
/// layout, since the size of the child does not depend on its margins.
void SetGaps(LayoutAxis axis, const UIComponent& child, UIMarginLayoutConfig& config,
             const AxisSides& gaps) {
    const Sides old = config.GetMargins();
    if (axis.IsVertical()) {
        config.SetMargins(old.left, gaps.before, old.right, gaps.after);
    } else {
        config.SetMarginsRelative(gaps.before, old.top, gaps.after, old.bottom);
    }
    config.ResolveLayoutDirection(child.GetLayoutDirection());
}

}  // namespace

// Extending. --------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::ExtendMargins(const Pass& pass) {
    if (!HasOption(EXTEND)) {
        return;
    }
    // 1. With EXTEND_REVEAL, fill the layout with whole children. All must have the same length.
    const bool isReveal = HasOption(EXTEND_REVEAL);
    const std::optional<int> childLength = isReveal ? GetCommonChildLength(pass) : std::nullopt;
    if (!pass) {  // a callback of a child has replaced this manager
        return;
    }
    if (childLength && pass.GetLength() != ENDLESS) {
        UpdateExtendAutoMargin(pass, int64_t{pass.GetLength()} - GetLayoutExtendRevealLength(),
                               *childLength);
        return;
    }

    // 2. In all other cases, use the default margin.
    if (!pass.axis.IsVertical()) {  // no failure, although it is logged as an error
        LogError("tresk layout extend default margin: %d.", GetLayoutDefaultExtendMargin());
    }
    if (isReveal && !childLength) {
        // The lengths differ. The option is switched off for later layouts too, which may change
        // the default margin.
        SetOption(EXTEND_REVEAL, false);
    }
    SetExtendChildMargin(pass, GetVirtualChildCount(), GetLayoutDefaultExtendMargin());
}

std::optional<int> UITreskDirectionalLayoutManager::GetCommonChildLength(const Pass& pass) {
    // Compare each child with the first. Its length counts as 0 if ForEach leaves it out.
    std::optional<int> common = 0;
    ForEach(pass, GetChildren(Among::ALL), [&](UIComponent& child, const Config&) {
        if (!common) {
            return;
        }
        int length = pass.axis.ConfiguredSize(child);
        if (length <= 0) {
            child.Measure(MeasureSpec::UNSPECIFIED, MeasureSpec::UNSPECIFIED);
            length = GetNeededLength(pass.axis, child);
        }
        if (&child == GetVirtualChildAt(0)) {
            common = length;
        } else if (length != *common) {
            common.reset();
        }
    });
    return common;
}

void UITreskDirectionalLayoutManager::UpdateExtendAutoMargin(const Pass& pass, int64_t available,
                                                             int childLength) {
    const int64_t lengthWithDefault = int64_t{childLength} + GetLayoutDefaultExtendMargin();
    if (lengthWithDefault == 0) {
        return;
    }
    // Choose the number of children that brings the margin nearest to the default, but not below
    // the minimum.
    int64_t count =
        std::llround(static_cast<double>(available) / static_cast<double>(lengthWithDefault));
    const int64_t lengthWithMinimum = int64_t{childLength} + GetLayoutMinExtendMargin();
    if (count > 0 && lengthWithMinimum > 0) {
        count = std::min(count, available / lengthWithMinimum);
    }
    // If no child fits, the margin takes the whole available length, and only the strip behind it
    // shows the first child.
    const double margin = count > 0 ? static_cast<double>(available - count * childLength) /
                                          static_cast<double>(count)
                                    : static_cast<double>(std::max<int64_t>(available, 0));
    SetExtendChildMargin(pass, count, margin);
}

void UITreskDirectionalLayoutManager::SetExtendChildMargin(const Pass& pass, int64_t fitCount,
                                                           double margin) {
    const int low = TruncToInt(std::floor(margin));
    const int high = TruncToInt(std::ceil(margin));
    // Some margins are rounded up and the rest down, so that their sum is nearest to the exact one.
    int64_t countToRoundUp = std::llround((margin - low) * static_cast<double>(fitCount));

    const Children children = GetChildren(Among::SHOWN);
    const bool fitsNoChild = fitCount == 0;
    ForEach(pass, children, [&](UIComponent& child, Config& config) {
        AxisSides gaps;
        if (fitsNoChild) {
            gaps.before = high;
        } else if (children.back() != &child) {
            gaps.after = countToRoundUp-- > 0 ? high : low;
        }
        AdaptConfig(child, config, [&] { SetGaps(pass.axis, child, config, gaps); });
    });
}

// Equalizing. -------------------------------------------------------------------------------------

void UITreskDirectionalLayoutManager::EqualizeMargins(const Pass& pass) {
    if (!HasOption(EQUALIZE)) {
        return;
    }
    const LayoutAxis axis = pass.axis;
    Children children = GetChildren(
        Among::ALL,
        "UITreskDirectionalLayoutManager::GetLayoutVisibleChildren child has no params");
    const auto takesTheFreeSpace = [axis](const UIComponent* child) {
        return FindConfig(*child)->weight != 0 && axis.ConfiguredSize(*child) == 0;
    };
    if (std::ranges::any_of(children, takesTheFreeSpace)) {
        return;
    }
    std::erase_if(children, [](const UIComponent* child) { return IsHidden(*child); });
    const auto hasOuterGaps = [&] {
        return GetEqualizeType() != EQUALIZE_BETWEEN || children.size() <= 1;
    };
    const auto getGaps = [&](const UIComponent& child, int gap) {
        const bool last = children.back() == &child;
        return hasOuterGaps() ? AxisSides{gap, last ? gap : 0} : AxisSides{0, last ? 0 : gap};
    };

    // 1. Measure each child in the space that the smallest gaps leave.
    int64_t free = pass.GetLength() != ENDLESS ? pass.GetLength() : 0;
    const auto measure = [&](UIComponent& child, const Config& config) {
        // The gaps are reserved on both axes, which callers rely on.
        const int reserved = getGaps(child, GetMinEqualizeMargin()).Sum();
        const uint32_t widthSpec = GetChildMeasureSpec(pass.specs.x, reserved, config.width);
        const uint32_t heightSpec = GetChildMeasureSpec(pass.specs.y, reserved, config.height);
        child.Measure(widthSpec, heightSpec);
        free -= GetNeededLength(axis, child);
    };
    if (!ForEach(pass, children, measure,
                 "UITreskDirectionalLayoutManager::GetChildMeasureSize child has no params")) {
        return;
    }

    // 2. Divide the free length among the gaps.
    const int64_t gapCount = std::ssize(children) + (hasOuterGaps() ? 1 : -1);
    const int gap =
        std::clamp(SaturatedInt(free / gapCount), GetMinEqualizeMargin(), GetMaxEqualizeMargin());
    const auto applyGaps = [&](UIComponent& child, Config& config) {
        AdaptConfig(child, config, [&] { SetGaps(axis, child, config, getGaps(child, gap)); });
    };
    ForEach(pass, children, applyGaps,
            axis.Of("UITreskDirectionalLayoutManager::SetHorizontalChildEqualizeMarginNormal child "
                    "has no params",
                    "UITreskDirectionalLayoutManager::SetVerticalChildEqualizeMargin child has no "
                    "params"));
}

}  // namespace KIVO::QOR
