/*
 * Tests how a child lies relative to the space between the list's paddings, for a single child or
 * in a search over a range of indexes. Both start from the parent's edges, add the child's, and
 * let IsBoundsMatch compare four pairs of edges with the flags. The search reads the parent's
 * edges once and overwrites just the child's edges for each candidate.
 */
#include "qor/list/layout/ui_bounds_check.h"

#include "qor/list/layout/ui_list_layout_manager.h"

namespace KIVO::QOR {

namespace {

/// Returns whether the flags match for this pair of edges. Each pair has three bits, for "after",
/// "at" and "before". `after` is the first of them. Flags without any of the three match.
bool Allows(uint32_t flags, uint32_t after, int childEdge, int parentEdge) {
    // For `after` 0x10, `at` is 0x20 and `before` is 0x40. A child from 90 to 120 in a parent from
    // 0 to 100 matches OVERLAPPING: 90 < 100 gives 0x40, 120 > 0 gives 0x100, and both are in the
    // set.
    const uint32_t at = after << 1;
    const uint32_t before = after << 2;
    const uint32_t actual = childEdge > parentEdge ? after : childEdge == parentEdge ? at : before;
    return (flags & (after | at | before)) == 0 || (flags & actual) != 0;
}

}  // namespace

bool UIBoundFlags::IsBoundsMatch(uint32_t flags) const {
    return Allows(flags, START_AFTER_PARENT_START, childStart, parentStart) &&
           Allows(flags, START_AFTER_PARENT_END, childStart, parentEnd) &&
           Allows(flags, END_AFTER_PARENT_START, childEnd, parentStart) &&
           Allows(flags, END_AFTER_PARENT_END, childEnd, parentEnd);
}

bool UIBoundsCheck::IsViewSatisfyBoundFlags(const UIComponent* child, uint32_t flags) const {
    UIBoundFlags bounds = ParentBounds();
    // Without a layout manager the child's edges stay 0, as for a null child.
    if (child != nullptr && helper_.GetListLayoutManager() != nullptr) {
        SetChildBounds(*child, bounds);
    }
    return bounds.IsBoundsMatch(flags);
}

UIComponent* UIBoundsCheck::FindFirstChildViewSatisfyBoundFlags(int fromIndex, int toIndex,
                                                                uint32_t preferredFlags,
                                                                uint32_t acceptableFlags) const {
    const UIListLayoutManager* manager = helper_.GetListLayoutManager();
    if (manager == nullptr) {
        return nullptr;
    }
    UIBoundFlags bounds = ParentBounds();
    UIComponent* lastAcceptable = nullptr;
    // Equal indexes give -1, but then the loop does not run. From 5 to 2 it visits 5, 4 and 3.
    const int step = toIndex > fromIndex ? 1 : -1;
    for (int index = fromIndex; index != toIndex; index += step) {
        UIComponent* child = manager->GetShownChildOfIndex(index);
        if (child == nullptr) {
            continue;
        }
        SetChildBounds(*child, bounds);
        // IsBoundsMatch accepts an empty set, so without the check for 0 any shown child would be
        // returned here.
        if (preferredFlags != 0 && bounds.IsBoundsMatch(preferredFlags)) {
            return child;
        }
        if (acceptableFlags != 0 && bounds.IsBoundsMatch(acceptableFlags)) {
            lastAcceptable = child;
        }
    }
    return lastAcceptable;
}

UIBoundFlags UIBoundsCheck::ParentBounds() const {
    return {.parentStart = helper_.GetStartAfterPadding(),
            .parentEnd = helper_.GetEndAfterPadding()};
}

void UIBoundsCheck::SetChildBounds(const UIComponent& child, UIBoundFlags& bounds) const {
    bounds.childStart = helper_.GetOuterStart(child);
    bounds.childEnd = helper_.GetOuterEnd(child);
}

}  // namespace KIVO::QOR
