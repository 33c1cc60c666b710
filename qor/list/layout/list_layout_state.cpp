/*
 * Hands out the children of a layout pass one by one, with currentPosition_ as a cursor that moves
 * in the direction of itemDirection_. HasMoreItemInProvider tells whether the cursor is still
 * inside the list. Children normally come from the cache policy, and the cursor moves on by
 * itemDirection_. For leaving items they come from dripList_, whose positions may have gaps, so
 * the cursor jumps to the nearest one left.
 */
#include "qor/list/layout/list_layout_state.h"

#include "base/logger.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {
namespace {

/// Returns the component of the owner. Null if the component no longer exists, or if the item was
/// removed from the data.
UIComponent* GetItemUnlessRemoved(const SharedDataPointer<UIComponentOwner>& owner) {
    UIComponent* item = owner ? owner->GetItemView() : nullptr;
    const UIListLayoutConfig* config = UIListLayoutConfig::Of(item);
    return config != nullptr && !config->IsListItemRemoved() ? item : nullptr;
}

}  // namespace

bool ListLayoutState::HasMoreItemInProvider(const std::shared_ptr<UIState>& state) const {
    return state != nullptr && currentPosition_ >= 0 &&
           currentPosition_ < state->GetListItemCount();
}

UIComponent* ListLayoutState::GetNextChildView(const std::shared_ptr<UICachePolicy>& cachePolicy) {
    return IsForLeavingItems() ? GetNextChildViewFromDripList()
                               : GetChildViewFromCachePolicy(cachePolicy);
}

UIComponent* ListLayoutState::GetChildViewFromCachePolicy(
    const std::shared_ptr<UICachePolicy>& cachePolicy) {
    if (cachePolicy == nullptr) {
        LogError("UIListLayoutManager:%s cachePolicy is nullptr", __func__);
        return nullptr;
    }
    UIComponent* item = cachePolicy->GetViewOfPosition(currentPosition_);
    // Moves on even if the policy returned null, so that position is not asked for again.
    currentPosition_ += itemDirection_;
    return item;
}

// Needs an exact match, so UpdateCurrentPositionForNext must first put the cursor on a listed
// item. Without a match the cursor stays.
UIComponent* ListLayoutState::GetNextChildViewFromDripList() {
    for (const auto& owner : dripList_) {
        UIComponent* item = GetItemUnlessRemoved(owner);
        if (item != nullptr && UIListLayoutManager::GetLayoutPosition(item) == currentPosition_) {
            // The item itself is at distance 0 and would be chosen again if it were not ignored.
            UpdateCurrentPositionForNext(item);
            return item;
        }
    }
    return nullptr;
}

UIComponent* ListLayoutState::GetNextViewInDripListWithDirection(const UIComponent* ignore) const {
    if (isPreLayout_) {
        return nullptr;  // the items leave only in the pass after the pre-layout
    }
    UIComponent* nearest = nullptr;
    int64_t nearestDistance = INT64_MAX;
    for (const auto& owner : dripList_) {
        UIComponent* item = GetItemUnlessRemoved(owner);
        if (item == nullptr || item == ignore) {
            continue;
        }
        // Negative for items behind the cursor. From 7 with direction -1, position 4 gives 3 and
        // position 9 gives -2, so 4 is chosen.
        const int64_t distance =
            (int64_t{UIListLayoutManager::GetLayoutPosition(item)} - currentPosition_) *
            itemDirection_;
        if (distance >= 0 && distance < nearestDistance) {
            nearest = item;
            nearestDistance = distance;
        }
    }
    return nearest;
}

void ListLayoutState::UpdateCurrentPositionForNext(const UIComponent* ignore) {
    // Without a next item the position is -1, and HasMoreItemInProvider returns false.
    currentPosition_ =
        UIListLayoutManager::GetLayoutPosition(GetNextViewInDripListWithDirection(ignore));
}

}  // namespace KIVO::QOR
