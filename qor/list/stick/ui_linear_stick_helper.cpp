/*
 * Picks the item to align and converts the distance of a fling into a number of items. On a fling,
 * the base class asks FindTargetStickPosition for a position and scrolls there; if it gets none,
 * OnFling scrolls by stickDistance_ instead. FindTargetFrom must call GetDeltaJump before
 * GetUnskippedPosition, because the count of items also stores flingDirection_, which the choice
 * of a neighbour reads. That direction outlives the fling and also steers FindStickComponent when
 * the list aligns at rest.
 */
#include "qor/list/stick/ui_linear_stick_helper.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

/// Returns the distance of the fling on the axis on which it goes further.
int PredictDistance(UIStickHelper& helper, int velocityX, int velocityY) {
    Vector2<int> offset;
    helper.CalculateScrollDistance(velocityX, velocityY, &offset);
    // The values are widened because the absolute value of INT_MIN does not fit an int. The result
    // keeps its sign, which becomes the direction of the fling.
    return std::abs(int64_t{offset.x}) > std::abs(int64_t{offset.y}) ? offset.x : offset.y;
}

int CountItems(int distance, float itemLength) {
    // Rounds to the nearest item, halves away from zero: with items of 100 pixels, 240 gives 2,
    // 250 gives 3 and -250 gives -3. Anything shorter than half an item gives 0, which
    // FindTargetFrom treats as a weak fling.
    return itemLength > 0 ? TruncToInt(std::round(static_cast<float>(distance) / itemLength)) : 0;
}

}  // namespace

// The centre. -------------------------------------------------------------------------------------

void UILinearStickHelper::SetStickType(int type) {
    LogInfo("UILinearStickHelper:%s IN:%d, %d", __func__, type, GetStickType());
    if (type < STICK_TYPE_START || type > STICK_TYPE_END) {
        return;
    }
    stickType_ = static_cast<StickType>(type);
    ApplyCenterExtraSpace();
}

void UILinearStickHelper::BoundToListContainer(UIListComponent* list) {
    UIStickHelper::BoundToListContainer(list);
    // Comes after the base call, which stores the new list; before it, GetListComponent would
    // still return the previous one.
    ApplyCenterExtraSpace();
}

void UILinearStickHelper::ApplyCenterExtraSpace() {
    UIListComponent* list = GetListComponent();
    if (list == nullptr || stickType_ != STICK_TYPE_CENTER) {
        return;
    }
    // With this space the list can rest overscrolled, so that its first and last items reach the
    // centre.
    Vector2<int> space;
    // Fills in just the coordinate of the scrolling axis, so the other one stays 0 and gets no
    // extra space.
    GetCenterPosition(list->GetListLayoutManager(), space);
    list->GetListFlinger()->SetOverScrollExtraSpace(space);
}

// The stick component. ----------------------------------------------------------------------------

void UILinearStickHelper::CalculateDistanceToFinalStick(UIListLayoutManager* manager,
                                                        UIComponent* target,
                                                        Vector2<int>* outDist) {
    CalculateDistanceToStickPoint(stickType_, manager, target, outDist);
}

UIComponent* UILinearStickHelper::FindStickComponent(UIListLayoutManager* manager) {
    const int index = FindStickIndex(stickType_, manager);
    return index >= 0 ? FindComponent(*manager, index) : nullptr;
}

UIComponent* UILinearStickHelper::FindComponent(UIListLayoutManager& manager, int index) const {
    const UIListComponent* list = GetListComponent();
    if (list == nullptr || list->GetProvider() == nullptr) {
        return nullptr;
    }
    UIComponent* child = manager.GetShownChildOfIndex(index);
    const int position = list->GetChildProviderPosition(child);
    if (position < 0) {
        return nullptr;
    }
    if (!IsSkipped(position)) {
        return child;
    }
    // The next item in the direction of the last fling is aligned instead.
    const int neighbour = index + flingDirection_;
    // Without a fling so far the direction is 0, the neighbour equals the index, and the result is
    // null, so nothing is aligned. With direction 1, a marked child at index 2 gives the child at
    // index 3. The mark of the neighbour itself is not tested.
    return neighbour != index && neighbour >= 0 && neighbour < manager.GetShownChildCount()
               ? manager.GetShownChildOfIndex(neighbour)
               : nullptr;
}

bool UILinearStickHelper::IsSkipped(int position) const {
    const UIListComponent* list = GetListComponent();
    UIProvider* provider = list != nullptr ? list->GetProvider() : nullptr;
    // Tests a single bit, so the remaining bits of the view type can still tell kinds of items
    // apart.
    return provider != nullptr && (provider->GetItemViewType(position) & SKIP_MARK) != 0;
}

// The target of a fling. --------------------------------------------------------------------------

bool UILinearStickHelper::OnFling(int velocityX, int velocityY) {
    UIListComponent* list = GetListComponent();
    // If the base class returns true, it has already started a spring back or a scroll to a
    // target. A second scroll from here would compete with that one.
    if (UIStickHelper::OnFling(velocityX, velocityY) || list == nullptr) {
        return true;
    }
    list->SmoothScrollBy(stickDistance_.x, stickDistance_.y);
    // If that has started no scroll, end the drag: the list does not after a consumed fling.
    if (list->GetListScrollState() == UIComponent::ScrollState::DRAGGING) {
        list->GetScrolling().HandleScrollEndImpl();
    }
    return true;
}

int UILinearStickHelper::FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                                 int velocityY) {
    UIComponent* origin = FindFlingOrigin(manager);
    return origin != nullptr ? FindTargetFrom(*manager, *origin, velocityX, velocityY) : NO_TARGET;
}

UIComponent* UILinearStickHelper::FindFlingOrigin(UIListLayoutManager* manager) {
    if (manager == nullptr || manager->GetItemCount() <= 0) {
        return nullptr;
    }
    UIComponent* child = FindStickComponent(manager);
    // FindTargetFrom adds the change to this position, so a child without a valid one can't serve
    // as the origin.
    return UIListLayoutManager::GetLayoutPosition(child) >= 0 ? child : nullptr;
}

int UILinearStickHelper::FindTargetFrom(UIListLayoutManager& manager, UIComponent& origin,
                                        int velocityX, int velocityY) {
    const int count = manager.GetItemCount();
    // Only the sign of this vector matters later: it tells on which side the last item lies. A
    // zero vector gives no direction, so no target can be derived from it.
    const Vector2<float> towardsLastItem = manager.ComputeSmoothScrollForPosition(count - 1);
    if (count <= 0 || towardsLastItem == Vector2<float>()) {
        return NO_TARGET;
    }
    const int64_t change = GetDeltaJump(manager, velocityX, velocityY, towardsLastItem);
    if (change == 0) {
        // The fling is too weak to move the list by an item. OnFling scrolls by this distance.
        CalculateDistanceToFinalStick(&manager, &origin, &stickDistance_);
        return NO_TARGET;
    }
    // The sum is made in 64 bits and then limited to the existing items. From position 7 in a list
    // of 10, a change of 5 gives 12, which becomes 9.
    const int target = SaturatedInt(UIListLayoutManager::GetLayoutPosition(&origin) + change);
    return GetUnskippedPosition(count, std::clamp(target, 0, count - 1));
}

int UILinearStickHelper::GetUnskippedPosition(int count, int position) const {
    // Expects the direction of the present fling, stored by CalculateItemsForDistance. A marked
    // item 4 yields 5 for direction 1 and 3 for direction -1. A marked item 0 yields 1 even for
    // direction -1. The neighbour is taken without a look at its own mark.
    if (flingDirection_ == 0 || !IsSkipped(position)) {
        return position;
    }
    if (flingDirection_ > 0) {
        return std::min(position + 1, count - 1);  // the last item is aligned despite its mark
    }
    if (position > 0) {
        return position - 1;
    }
    return count > 1 ? 1 : NO_TARGET;  // nothing lies before the first item
}

int UILinearStickHelper::GetDeltaJump(UIListLayoutManager& manager, int velocityX, int velocityY,
                                      Vector2<float> towardsLastItem) {
    const auto helper = GetOrientationHelper(&manager);
    if (!helper) {
        return 0;
    }
    const LayoutAxis axis = helper->GetAxis();
    // Only the velocity along the axis counts.
    const Vector2<int> velocity = axis.Join(axis.Of(velocityX, velocityY), 0);
    // This call is virtual, and a subclass may take the distance from elsewhere than these
    // velocities. The sign of its result is turned below if the last item lies towards the left or
    // the top: 3 items to the right then become -3 positions.
    const int change = CalculateNextPositionDiffForFling(&manager, *helper, velocity.x, velocity.y);
    if (axis.IsVertical()) {
        LogDebug("@@@@@UILinearStickHelper::GetDeltaJump verticalDeltaJump = %d", change);
    }
    // `change` counts towards the right or the bottom, where the first item may lie.
    return axis.Of(towardsLastItem) < 0 ? SaturatedInt(-int64_t{change}) : change;
}

// From a fling to a count of items. ---------------------------------------------------------------

int UILinearStickHelper::CalculateNextPositionDiffForFling(UIListLayoutManager* manager,
                                                           const UIOrientationHelper& helper,
                                                           int velocityX, int velocityY) {
    return CalculateItemsForDistance(manager, helper, PredictDistance(*this, velocityX, velocityY));
}

int UILinearStickHelper::EstimateNextPositionDiffForFling(UIListLayoutManager* manager,
                                                          const UIOrientationHelper& helper,
                                                          int velocityX, int velocityY) {
    return CountItems(PredictDistance(*this, velocityX, velocityY),
                      ComputeDistancePerChild(manager, helper));
}

int UILinearStickHelper::CalculateItemsForDistance(UIListLayoutManager* manager,
                                                   const UIOrientationHelper& helper,
                                                   int distance) {
    const float itemLength = ComputeDistancePerChild(manager, helper);
    // Returns before the direction is stored, so the one of the previous fling stays in force.
    if (itemLength <= 0) {
        return 0;
    }
    // Taken from the distance and not from the rounded count, so that a weak fling has a direction
    // too. A distance of 30 with items of 100 pixels moves by 0 items but stores 1, which the next
    // FindStickComponent uses to pass over a marked item.
    flingDirection_ = (distance > 0) - (distance < 0);
    // std::clamp needs a lower bound that is not above the upper one, so a negative maximum counts
    // as 0. With 0, the result is 0 for any fling, and FindTargetFrom falls back to the stick
    // distance.
    const int limit = std::max(0, maxPositionOffsetForFling_);
    return std::clamp(CountItems(distance, itemLength), -limit, limit);
}

float UILinearStickHelper::ComputeDistancePerChild(UIListLayoutManager* manager,
                                                   const UIOrientationHelper& helper) {
    // Being above 0, this value still lets CountItems work: each pixel then counts as an item. A
    // distance of 500 gives 500 items, which CalculateItemsForDistance cuts to the limit.
    constexpr float UNKNOWN = 1;
    struct Item {
        const UIComponent* child = nullptr;
        int position = -1;
    } lowest, highest;
    for (int i = 0; manager != nullptr && i < manager->GetShownChildCount(); ++i) {
        const UIComponent* child = manager->GetShownChildOfIndex(i);
        const Item item{child, UIListLayoutManager::GetLayoutPosition(child)};
        // Searches by position, since the order of the children need not follow it. Children with
        // a negative position change neither end, and a single valid child becomes both.
        if (item.position >= 0 && (lowest.child == nullptr || item.position < lowest.position)) {
            lowest = item;
        }
        if (item.position > highest.position) {
            highest = item;
        }
    }
    if (lowest.child == nullptr) {
        return UNKNOWN;
    }
    // Both ends are compared because in a reversed layout the item with the highest position comes
    // first on the axis.
    const int64_t start =
        std::min(helper.GetAdornedStart(lowest.child), helper.GetAdornedStart(highest.child));
    const int64_t end =
        std::max(helper.GetAdornedEnd(lowest.child), helper.GetAdornedEnd(highest.child));
    // Counts positions rather than children. Items 3 to 5 that span 900 pixels give 3 positions
    // and a length of 300.
    const int count = highest.position - lowest.position + 1;
    return end != start ? static_cast<float>(end - start) / static_cast<float>(count) : UNKNOWN;
}

}  // namespace KIVO::QOR
