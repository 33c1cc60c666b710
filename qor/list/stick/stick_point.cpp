/*
 * Finds how far a list must scroll to align a child, and which child to align. The same routine
 * picks the start, centre or end of both a child and the padded list, so their difference is the
 * scroll distance. The search for the nearest child compares this distance across the shown
 * children.
 */
#include "qor/list/stick/stick_point.h"

#include <climits>
#include <cstdint>
#include <cstdlib>
#include <utility>

#include "base/numbers.h"
#include "qor/list/layout/ui_list_layout_manager.h"

namespace KIVO::QOR {
namespace {

/// Returns the start, the centre or the end of a span. `origin` is its left or top end.
int64_t GetPointOfSpan(StickType type, const UIOrientationHelper& helper, int64_t origin,
                       int length) {
    // Any type other than start and end counts as the centre. Half of an odd length rounds down:
    // origin 10 and length 25 give 22.
    if (type != STICK_TYPE_START && type != STICK_TYPE_END) {
        return origin + length / 2;
    }
    const UIListLayoutManager* manager = helper.GetListLayoutManager();
    // In a horizontal right-to-left list the start is the right edge: with origin 0 and length
    // 100, STICK_TYPE_START gives 100.
    const bool isMirrored = !helper.GetAxis().IsVertical() && manager != nullptr &&
                            manager->GetLayoutDirection() == LAYOUT_DIRECTION_RTL;
    const bool isAtOrigin = type == (isMirrored ? STICK_TYPE_END : STICK_TYPE_START);
    return isAtOrigin ? origin : origin + length;
}

}  // namespace

std::optional<UIOrientationHelper> GetOrientationHelper(UIListLayoutManager* manager) {
    if (manager == nullptr ||
        !(manager->CanScrollVertically() || manager->CanScrollHorizontally())) {
        return std::nullopt;
    }
    return UIOrientationHelper(manager, LayoutAxis(manager->CanScrollVertically()));
}

int GetStickPoint(StickType type, const UIOrientationHelper& helper) {
    return SaturatedInt(
        GetPointOfSpan(type, helper, helper.GetStartAfterPadding(), helper.GetTotalSpace()));
}

int DistanceToStickPoint(StickType type, const UIComponent* child,
                         const UIOrientationHelper& helper) {
    if (child == nullptr) {
        return 0;
    }
    const int64_t point = GetPointOfSpan(type, helper, helper.GetAdornedStart(child),
                                         helper.GetAdornedMeasurement(child));
    // Negative if the child's point lies before the stick point: the centre of a child from 30 to
    // 50, in an unpadded list of 100, gives 40 - 50 = -10.
    return SaturatedInt(point - GetStickPoint(type, helper));
}

int FindNearestChild(StickType type, const UIOrientationHelper& helper, bool keepsFocus) {
    const UIListLayoutManager* manager = helper.GetListLayoutManager();
    const int count = manager != nullptr ? manager->GetShownChildCount() : 0;
    UIComponent* focused = keepsFocus && count > 0 ? manager->GetFocusedChild() : nullptr;
    // If the focused component is already partly hidden, distance alone decides.
    const bool showsFocus = focused != nullptr && helper.GetHiddenLength(focused) == 0;
    // Children are compared by how much of the focused component their alignment would hide, and
    // then by their distance to the stick point.
    int nearest = -1;
    std::pair best(INT_MAX, INT64_MAX);
    for (int index = 0; index < count; ++index) {
        const int distance =
            DistanceToStickPoint(type, manager->GetShownChildOfIndex(index), helper);
        const int hidden = showsFocus ? helper.GetHiddenLength(focused, distance) : 0;
        // Widened before std::abs, because the magnitude of INT_MIN does not fit in an int.
        const std::pair candidate(hidden, std::abs(int64_t{distance}));
        // The strict comparison keeps the earlier child on a tie.
        if (candidate < best) {
            best = candidate;
            nearest = index;
        }
    }
    return nearest;
}

}  // namespace KIVO::QOR
