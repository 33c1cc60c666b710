/*
 * Leads a fling to the next page on its side of the centre, using the speed only for its sign.
 * FindTargetStickPosition measures the laid out children first; if none lies on that side, it
 * derives the position from the nearest child on the other side and the direction of the layout.
 * The base class then scrolls there with the scroller from CreateScroller, whose time is capped.
 */
#include "qor/list/stick/ui_pager_stick_helper.h"

#include <algorithm>
#include <cstdint>

#include "qor/list/layout/ui_list_layout_manager.h"

namespace KIVO::QOR {
namespace {

constexpr int MAX_SCROLL_TIME = 100;  // milliseconds

/// Returns the shown child whose centre is nearest to that of the list, on one side of it or
/// exactly at it. Null if there is none.
const UIComponent* FindClosestChild(const UIOrientationHelper& helper, bool afterCenter) {
    const UIListLayoutManager& manager = *helper.GetListLayoutManager();
    const UIComponent* closest = nullptr;
    int64_t smallest = INT64_MAX;
    for (int index = 0; index < manager.GetShownChildCount(); ++index) {
        const UIComponent* child = manager.GetShownChildOfIndex(index);
        const int64_t offset = DistanceToStickPoint(STICK_TYPE_CENTER, child, helper);
        // Turns the offset so that children on the wanted side get a distance of 0 or more. A
        // child at -80 gets 80 in a search before the centre, and -80, which is rejected, in a
        // search after it.
        const int64_t distance = afterCenter ? offset : -offset;
        // The strict comparison keeps the earlier child when two are equally near.
        if (distance >= 0 && distance < smallest) {
            smallest = distance;
            closest = child;
        }
    }
    return closest;
}

}  // namespace

void UIPagerStickHelper::CalculateDistanceToFinalStick(UIListLayoutManager* manager,
                                                       UIComponent* target, Vector2<int>* outDist) {
    CalculateDistanceToStickPoint(STICK_TYPE_CENTER, manager, target, outDist);
}

UIComponent* UIPagerStickHelper::FindStickComponent(UIListLayoutManager* manager) {
    const int index = FindStickIndex(STICK_TYPE_CENTER, manager);
    return index >= 0 ? manager->GetShownChildOfIndex(index) : nullptr;
}

int UIPagerStickHelper::FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                                int velocityY) {
    const auto helper = GetOrientationHelper(manager);
    // Without a helper the count becomes 0, so the manager is not used and the function returns
    // early.
    const int count = helper ? manager->GetItemCount() : 0;
    if (count <= 0) {
        return NO_TARGET;
    }
    const bool forward = IsForwardFling(*manager, velocityX, velocityY);
    if (const UIComponent* ahead = FindClosestChild(*helper, forward)) {
        return UIListLayoutManager::GetLayoutPosition(ahead);
    }
    // The page on that side is not laid out. It is next to the nearest page on the other side.
    const UIComponent* behind = FindClosestChild(*helper, !forward);
    // Both searches accept a child exactly at the centre, so this means that no child is shown at
    // all.
    if (behind == nullptr) {
        return NO_TARGET;
    }
    // Positions grow towards the last item, which a forward fling approaches unless the layout is
    // reversed. With page 4 behind, a forward fling gives 5, or 3 in a reversed layout.
    const bool leadsToLastItem = forward != IsReverseLayout(*manager);
    const int target = UIListLayoutManager::GetLayoutPosition(behind) + (leadsToLastItem ? 1 : -1);
    // A fling beyond the first or last page has no target, so StickFromFling returns false and
    // starts no scroll.
    return target >= 0 && target < count ? target : NO_TARGET;
}

bool UIPagerStickHelper::IsForwardFling(const UIListLayoutManager& manager, int velocityX,
                                        int velocityY) {
    // A velocity of 0 on the chosen axis counts as backward.
    return (manager.CanScrollHorizontally() ? velocityX : velocityY) > 0;
}

bool UIPagerStickHelper::IsReverseLayout(UIListLayoutManager& manager) {
    // This is the direction in which the last item lies.
    const Vector2<float> direction =
        manager.ComputeSmoothScrollForPosition(manager.GetItemCount() - 1);
    // A zero vector, which shows no direction, counts as a normal layout.
    return direction.x < 0 || direction.y < 0;
}

// The scroller. -----------------------------------------------------------------------------------

std::shared_ptr<UISmoothScroller> UIPagerStickHelper::CreateScroller(UIListLayoutManager* manager) {
    return manager != nullptr ? std::make_shared<PagerStickScroller>(GetListComponent(), this)
                              : nullptr;
}

UIPagerStickHelper::PagerStickScroller::PagerStickScroller(UIListComponent* list,
                                                           UIPagerStickHelper* helper)
    : StickScroller(list, helper) {}

int UIPagerStickHelper::PagerStickScroller::CalculateTimeForScrolling(int distance) {
    // Shortens long scrolls and leaves short ones alone: 250 becomes 100, while 60 stays 60.
    return std::min(StickScroller::CalculateTimeForScrolling(distance), MAX_SCROLL_TIME);
}

}  // namespace KIVO::QOR
