/*
 * Measures the children of a stack, takes its size from the largest of them, and places the shown
 * ones by gravity, margins and scroll offset. Children that match the parent may need a second
 * measuring, because their size depends on what the first one yields. Placing relies on the
 * measured sizes, so OnMeasure has to run before OnLayout. Measuring a child can replace the
 * container's layout manager, so OnMeasure checks its LayoutPass before it goes on.
 */
#include "qor/layout/ui_stack_layout_manager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"
#include "qor/layout/ui_stack_layout_config.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

bool MatchesParent(const UIComponent& child) {
    const UILayoutConfig& config = *child.GetLayoutConfig();
    return config.width == MATCH_PARENT || config.height == MATCH_PARENT;
}

uint64_t GetAbsoluteAlignment(const UIComponent& child, int direction) {
    // A child with a config of another type gets the defaults, so its own alignment has no effect.
    const int64_t alignment = GetConfigOrDefaults<UIStackLayoutConfig>(child).alignment;
    return UIGravity::GetAbsoluteGravity(alignment != UIStackLayoutConfig::NO_ALIGNMENT
                                             ? static_cast<uint64_t>(alignment)
                                             : DEFAULT_GRAVITY,
                                         direction);
}

}  // namespace

void UIStackLayoutManager::SetMeasureAllChildren(bool all) {
    // The new value is stored even without a container; an unchanged one requests no layout.
    if (std::exchange(measureAllChildren_, all) != all && container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UIStackLayoutManager::VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const {
    VerifyLayoutConfigAs<UIStackLayoutConfig>(child, config);
}

void UIStackLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const LayoutPass pass(*this);  // false once a child has given the container another manager
    const bool isSizeExact = GetMode(widthSpec) == EXACTLY && GetMode(heightSpec) == EXACTLY;

    // 1. Measure the children. The largest of them decide the size of the stack.
    std::vector<UIComponent*> matchParentChildren;
    int width = GetSuggestedMinimumWidth();
    int height = GetSuggestedMinimumHeight();
    uint32_t childState = 0;
    for (size_t i = 0, count = GetVirtualChildCount(); i < count && pass; ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (child == nullptr || (IsHidden(*child) && !measureAllChildren_)) {
            continue;
        }
        MeasureChildWithMargins(child, widthSpec, /*widthUsed=*/0, heightSpec, /*heightUsed=*/0);
        width = std::max(width, X_AXIS.MeasuredSizeWithMargins(*child));
        height = std::max(height, Y_AXIS.MeasuredSizeWithMargins(*child));
        childState = UIComponent::CombineMeasuredStates(childState, child->GetMeasuredState());
        // One matching axis is enough. With two exact specs the first measuring is final: in a
        // stack of 148 with paddings of 8, a matching child with margins of 20 gets 148 - 8 - 20 =
        // 120. Measured again, it would get 148 - 20 = 128.
        if (!isSizeExact && MatchesParent(*child)) {
            matchParentChildren.push_back(child);
        }
    }
    if (!pass) {
        return;
    }
    // This has to precede step 2, which reads the measured size of the container.
    SetMeasuredDimension(X_AXIS.ResolveSizeAndState(width, widthSpec, childState),
                         Y_AXIS.ResolveSizeAndState(height, heightSpec, childState));

    // 2. Measure the children that match the parent again, now that its size is known. That size
    //    includes the paddings. Callers rely on this.
    const auto getFinalSpec = [this](LayoutAxis axis, const UIComponent& child, uint32_t spec) {
        return axis.ConfiguredSize(child) == MATCH_PARENT
                   ? Make(axis.MeasuredSize(*container_), EXACTLY)
                   : spec;
    };
    for (UIComponent* child : matchParentChildren) {
        if (pass) {
            MeasureChildWithMargins(child, getFinalSpec(X_AXIS, *child, widthSpec), /*widthUsed=*/0,
                                    getFinalSpec(Y_AXIS, *child, heightSpec), /*heightUsed=*/0);
        }
    }
}

void UIStackLayoutManager::OnLayout(const RectT<int>& rect) {
    // The temporary LayoutPass lives until the end of this whole statement, so it covers every
    // placement.
    LayoutPass(*this).ForEachShownChild([&](UIComponent& child) {
        const auto getPosition = [&](LayoutAxis axis, uint64_t gravity, int scroll) {
            const int start = axis.Place(gravity, axis.MeasuredSize(child), axis.Length(rect),
                                         axis.Margins(child));
            // A left margin of 1 and a scroll offset of 30 give 1 - 30 = -29.
            return SaturatingSubtract(start, scroll);
        };
        const uint64_t gravity = GetAbsoluteAlignment(child, container_->GetLayoutDirection());
        // A child that is too wide begins at the left, whatever its alignment says.
        const bool tooWide = X_AXIS.MeasuredSizeWithMargins(child) > rect.width;
        PlaceAt(child,
                {getPosition(X_AXIS, tooWide ? GRAVITY_LEFT : gravity, container_->GetScrollX()),
                 getPosition(Y_AXIS, gravity, container_->GetScrollY())});
    });
}

}  // namespace KIVO::QOR
