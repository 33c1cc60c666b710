// Hiding children by priority.
#include <algorithm>
#include <climits>
#include <functional>

#include "base/logger.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

void UITreskDirectionalLayoutManager::UpdateLayoutHideStatus(const Pass& pass) {
    if (!HasOption(HIDE)) {
        return;
    }

    // 1. All are shown, and measured as if each had the layout to itself.
    container_->ForEachVirtualChild(
        [](UIComponent& child) { child.SetVisibility(UIComponent::VISIBLE); }, 0,
        GetVirtualChildCount());
    if (!pass) {
        return;
    }
    const Children children = GetChildren(
        Among::ALL, "UITreskDirectionalLayoutManager::UpdateVisibleChildSize child has no params");
    const auto measure = [&](UIComponent& child, const Config&) {
        MeasureChildWithMargins(&child, pass.specs.x, 0, pass.specs.y, 0);
    };
    if (!ForEach(pass, children, measure) || !IsLayoutNeedHideProcess(pass.axis)) {
        return;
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
    if (overflow > 0) {
        HideLayoutLowerPriorityChild(pass, overflow);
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

void UITreskDirectionalLayoutManager::HideLayoutLowerPriorityChild(const Pass& pass,
                                                                   int64_t overflow) {
    struct Candidate {
        int priority;
        UIComponent* child;
    };
    std::vector<Candidate> candidates;
    const Children shown = GetChildren(
        Among::SHOWN,
        "UITreskDirectionalLayoutManager::HideLayoutLowerPriorityChild child has no params");
    ForEach(pass, shown, [&](UIComponent& child, const Config& config) {
        candidates.push_back({config.hidePriority, &child});
    });
    std::ranges::stable_sort(candidates, std::greater(), &Candidate::priority);

    // Those of one priority go together; but not the last that are left, and none of the least.
    Children victims;
    for (auto next = candidates.begin(); overflow > 0 && next != candidates.end();) {
        const int priority = next->priority;
        const auto end = std::find_if(next, candidates.end(), [priority](const Candidate& other) {
            return other.priority != priority;
        });
        if (priority == INT_MIN || victims.size() + (end - next) == GetVirtualChildCount()) {
            break;
        }
        for (; next != end; ++next) {
            overflow -= GetLengthToHide(pass.axis, *next->child);
            victims.push_back(next->child);
        }
    }
    ForEach(pass, victims,
            [](UIComponent& child, const Config&) { child.SetVisibility(UIComponent::HIDDEN); });
}

}  // namespace KIVO::QOR
