// Hiding children by priority.
#include <algorithm>
#include <climits>
#include <functional>
#include <utility>

#include "base/logger.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

void UITreskDirectionalLayoutManager::UpdateLayoutHideStatus(const Pass& pass) {
    if (!HasOption(HIDE)) {
        return;
    }

    const Children victims =
        IsLayoutNeedHideProcess(pass.axis) ? FindLowerPriorityChildren(pass) : Children();
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (pass) {
                const bool hidden = std::ranges::count(victims, &child) != 0;
                RecordOf(child).isHidden = hidden;
                Adapt([&] {
                    child.SetVisibility(hidden ? UIComponent::HIDDEN : UIComponent::VISIBLE);
                });
            }
        },
        0, GetVirtualChildCount());
}

void UITreskDirectionalLayoutManager::TakeOutOfHiding(UIComponent& child) {
    if (std::exchange(RecordOf(child).isHidden, false)) {
        Adapt([&] { child.SetVisibility(UIComponent::VISIBLE); });
    }
}

bool UITreskDirectionalLayoutManager::IsLayoutNeedHideProcess(LayoutAxis axis) const {
    constexpr char NO_CONFIG[] =
        "UITreskDirectionalLayoutManager::IsLayoutNeedHideProcess firstChild has no params";
    const UIComponent* first = GetVirtualChildAt(0);
    return !IsAllChildSameHidePriority() && first != nullptr &&
           ConfigOf(*first, NO_CONFIG) != nullptr &&
           axis.ConfiguredSize(*container_) != MATCH_CONTENT;
}

bool UITreskDirectionalLayoutManager::IsAllChildSameHidePriority() const {
    const Children children = GetChildren(
        Among::ALL,
        "UITreskDirectionalLayoutManager::IsAllChildSameHidePriority child has no params");
    return std::ranges::all_of(children, [&](const UIComponent* child) {
        return ConfigOf(*child)->hidePriority == ConfigOf(*children.front())->hidePriority;
    });
}

int64_t UITreskDirectionalLayoutManager::GetLengthToHide(LayoutAxis axis,
                                                         const UIComponent& child) {
    // One of another kind was not measured for this, and counts by its minimum alone.
    const bool known = ConfigOf(child) != nullptr;
    const int64_t length =
        known ? GetNeededLength(axis, child) : axis.Of(child.GetMinWidth(), child.GetMinHeight());
    if (length == 0) {
        LogWarn(
            "UITreskDirectionalLayoutManager::CalcChildEqualizeSizeWithMargin the value of "
            "childSizeRequired is illegal");
        return 0;
    }
    return length + (known ? axis.Margins(child).Sum() : 0);
}

UITreskDirectionalLayoutManager::Children
UITreskDirectionalLayoutManager::FindLowerPriorityChildren(const Pass& pass) {
    // 1. All are measured as if each had the layout to itself, also those that are hidden.
    const Children children = GetChildren(
        Among::ALL, "UITreskDirectionalLayoutManager::UpdateVisibleChildSize child has no params");
    const auto measure = [&](UIComponent& child, const Config&) {
        MeasureChildWithMargins(&child, pass.specs.x, 0, pass.specs.y, 0);
    };
    if (!ForEach(pass, children, measure)) {
        return {};
    }

    // 2. What is too much goes.
    int64_t overflow = -pass.GetLength();
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        if (const UIComponent* child = GetVirtualChildAt(i)) {
            overflow += GetLengthToHide(pass.axis, *child);
        } else {
            LogError("UITreskDirectionalLayoutManager::UpdateLayoutHideStatus child has no params");
        }
    }
    Children candidates = GetChildren(
        Among::ALL,
        "UITreskDirectionalLayoutManager::HideLayoutLowerPriorityChild child has no params");
    const auto priorityOf = [](const UIComponent* child) { return ConfigOf(*child)->hidePriority; };
    std::ranges::stable_sort(candidates, std::greater(), priorityOf);

    // Children of one priority are hidden together; but not the last that are left, and none of the
    // least.
    Children victims;
    for (auto next = candidates.begin(); overflow > 0 && next != candidates.end();) {
        const int priority = priorityOf(*next);
        const auto end = std::find_if(next, candidates.end(), [&](const UIComponent* other) {
            return priorityOf(other) != priority;
        });
        if (priority == INT_MIN || victims.size() + (end - next) == GetVirtualChildCount()) {
            break;
        }
        for (; next != end; ++next) {
            overflow -= GetLengthToHide(pass.axis, **next);
            victims.push_back(*next);
        }
    }
    return victims;
}

}  // namespace KIVO::QOR
