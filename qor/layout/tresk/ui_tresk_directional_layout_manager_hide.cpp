// The mode that hides children by priority. The virtual children are those that a layout measures
// and places, usually all.
#include <algorithm>
#include <climits>
#include <functional>
#include <utility>

#include "base/logger.h"
#include "qor/layout/tresk/ui_tresk_directional_layout_manager.h"

namespace KIVO::QOR {

// Decides first and applies afterwards: FindChildrenToHide measures the children and picks whole
// priority groups, then one sweep over the virtual children sets the visibility of each and notes
// in isHidden which ones are hidden here. UndoHiding relies on that note to leave alone the
// children that the layout did not hide.
void UITreskDirectionalLayoutManager::UpdateLayoutHideStatus(const Pass& pass) {
    if (!HasOption(HIDE)) {
        return;
    }

    // If nothing needs hiding, the empty list makes the sweep show each child, so children hidden
    // by an earlier measuring come back.
    const Children childrenToHide =
        IsLayoutNeedHideProcess(pass.axis) ? FindChildrenToHide(pass) : Children();
    // All other children become visible, even if the application has hidden them.
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (pass) {  // false if the container has got another layout manager meanwhile
                const bool hidden = std::ranges::count(childrenToHide, &child) != 0;
                GetOrCreateRecord(child).isHidden = hidden;
                RunWithoutLayoutRequests([&] {
                    child.SetVisibility(hidden ? UIComponent::HIDDEN : UIComponent::VISIBLE);
                });
            }
        },
        0, GetVirtualChildCount());
}

void UITreskDirectionalLayoutManager::UndoHiding(UIComponent& child) {
    // The exchange stands first so that the mark is cleared even when the child is no longer
    // hidden. A second call then does nothing.
    if (std::exchange(GetOrCreateRecord(child).isHidden, false) && IsHidden(child)) {
        RunWithoutLayoutRequests([&] { child.SetVisibility(UIComponent::VISIBLE); });
    }
}

bool UITreskDirectionalLayoutManager::IsLayoutNeedHideProcess(LayoutAxis axis) const {
    constexpr char NO_CONFIG[] =
        "UITreskDirectionalLayoutManager::IsLayoutNeedHideProcess firstChild has no params";
    const UIComponent* first = GetVirtualChildAt(0);
    // With equal priorities there is just one group, and ChooseByHidePriority never hides all
    // children. A MATCH_CONTENT container takes its length from the children, so it sets no limit
    // that they could exceed. An empty layout ends at the first test.
    return !IsAllChildSameHidePriority() && first != nullptr &&
           FindConfig(*first, NO_CONFIG) != nullptr &&
           axis.ConfiguredSize(*container_) != MATCH_CONTENT;
}

bool UITreskDirectionalLayoutManager::IsAllChildSameHidePriority() const {
    const Children children = GetChildren(
        Among::ALL,
        "UITreskDirectionalLayoutManager::IsAllChildSameHidePriority child has no params");
    // For an empty list, all_of returns true without calling the predicate, so front() is not
    // reached.
    return std::ranges::all_of(children, [&](const UIComponent* child) {
        return FindConfig(*child)->hidePriority == FindConfig(*children.front())->hidePriority;
    });
}

int64_t UITreskDirectionalLayoutManager::GetOccupiedLength(LayoutAxis axis,
                                                           const UIComponent& child) {
    // FindChildrenToHide only measures children with a UITreskLayoutConfig. Any other child counts
    // with its minimum length, without margins.
    const bool isMeasured = FindConfig(child) != nullptr;
    const int64_t length = isMeasured ? GetNeededLength(axis, child)
                                      : axis.Of(child.GetMinWidth(), child.GetMinHeight());
    if (length == 0) {
        LogWarn(
            "UITreskDirectionalLayoutManager::CalcChildEqualizeSizeWithMargin the value of "
            "childSizeRequired is illegal");
        return 0;
    }
    // A child 100 long with margins of 10 and 5 counts as 115.
    return length + (isMeasured ? axis.Margins(child).Sum() : 0);
}

UITreskDirectionalLayoutManager::Children UITreskDirectionalLayoutManager::FindChildrenToHide(
    const Pass& pass) {
    // Measure all children, also hidden ones, each as if it were alone in the layout.
    const Children children = GetChildren(
        Among::ALL, "UITreskDirectionalLayoutManager::UpdateVisibleChildSize child has no params");
    const auto measure = [&](UIComponent& child, const Config&) {
        MeasureChildWithMargins(&child, pass.specs.x, /*widthUsed=*/0, pass.specs.y,
                                /*heightUsed=*/0);
    };
    // An empty result hides nothing here, because the sweep in UpdateLayoutHideStatus tests the
    // pass again before it touches a child.
    if (!ForEach(pass, children, measure)) {
        return {};  // the container has got another layout manager meanwhile
    }
    return ChooseByHidePriority(pass.axis, GetOverflow(pass));
}

int64_t UITreskDirectionalLayoutManager::GetOverflow(const Pass& pass) const {
    // Starts below zero by the available length, so a positive result means too long: 300
    // available and children of 120, 120 and 100 give 40. Zero or less means that all fit.
    int64_t overflow = -pass.GetLength();
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        if (const UIComponent* child = GetVirtualChildAt(i)) {
            overflow += GetOccupiedLength(pass.axis, *child);
        } else {
            LogError("UITreskDirectionalLayoutManager::UpdateLayoutHideStatus child has no params");
        }
    }
    return overflow;
}

UITreskDirectionalLayoutManager::Children UITreskDirectionalLayoutManager::ChooseByHidePriority(
    LayoutAxis axis, int64_t overflow) const {
    Children candidates = GetChildren(
        Among::ALL,
        "UITreskDirectionalLayoutManager::HideLayoutLowerPriorityChild child has no params");
    const auto priorityOf = [](const UIComponent* child) {
        return FindConfig(*child)->hidePriority;
    };
    // Puts equal priorities next to each other, which the search for groupEnd needs.
    std::ranges::stable_sort(candidates, std::greater(), priorityOf);

    // Hide one priority after another, until the rest fits.
    Children childrenToHide;
    // The overflow is tested between groups only, so a group goes as a whole even if one of its
    // children would be enough. With an overflow of 70, a child of priority 2 that takes 50 leaves
    // 20; two children of priority 1 that take 30 each then both go, provided that another child
    // remains.
    for (auto next = candidates.begin(); overflow > 0 && next != candidates.end();) {
        const int priority = priorityOf(*next);
        const auto groupEnd = std::find_if(next, candidates.end(), [&](const UIComponent* other) {
            return priorityOf(other) != priority;
        });
        // If three children have the priorities 2, 1 and 1, the second group would make 1 + 2 ==
        // 3, so those two stay visible even if they do not fit. INT_MIN can only be the last group
        // of the descending order, so stopping there skips no other candidates.
        const bool hidesAll = childrenToHide.size() + (groupEnd - next) == GetVirtualChildCount();
        if (hidesAll || priority == INT_MIN) {
            break;
        }
        for (; next != groupEnd; ++next) {
            overflow -= GetOccupiedLength(axis, **next);
            childrenToHide.push_back(*next);
        }
    }
    return childrenToHide;
}

}  // namespace KIVO::QOR
