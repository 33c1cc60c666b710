#pragma once

#include <climits>
#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class UICachePolicy;
class UIComponent;
class UIComponentOwner;
class UIState;

/// The cursor of a fill: which item comes next, and where it goes. A fill adds children in one
/// direction, until the space there is full or there are no more items.
///
/// Layout managers use its other name, UIListLayoutManager::LayoutState.
struct ListLayoutState {
    // Values of `layoutDirection_`: towards the left or the top, or towards the other end.
    static constexpr int LAYOUT_START = -1;
    static constexpr int LAYOUT_END = 1;
    // Values of `itemDirection_`: to lower positions, or to higher ones.
    static constexpr int ITEM_DIRECTION_HEAD = -1;
    static constexpr int ITEM_DIRECTION_TAIL = 1;
    // The value of `scrollingOffset_` in a fill that does not belong to a scroll.
    static constexpr int NOT_SCROLLING = INT_MIN;

    bool IsForScroll() const { return scrollingOffset_ != NOT_SCROLLING; }
    /// Returns whether the fill places only the items that a change of the data has pushed out of
    /// view, so that they can be animated out.
    bool IsForLeavingItems() const { return !dripList_.empty(); }

    bool HasMoreItemInProvider(const std::shared_ptr<UIState>& state) const;
    /// Returns the component of the item at `currentPosition_`, or null, and goes on to the next
    /// position.
    UIComponent* GetNextChildView(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Does the work of GetNextChildView, except in a fill for leaving items.
    UIComponent* GetChildViewFromCachePolicy(const std::shared_ptr<UICachePolicy>& cachePolicy);
    /// Does the work of GetNextChildView in a fill for leaving items.
    UIComponent* GetNextChildViewFromDripList();
    /// Returns the first item of `dripList_` from `currentPosition_` on, in the direction of
    /// `itemDirection_`, or null. Skips removed items and `ignore`. Always null in a pre-layout.
    UIComponent* GetNextViewInDripListWithDirection(const UIComponent* ignore) const;
    /// Sets `currentPosition_` to the position of the item that GetNextViewInDripListWithDirection
    /// returns, or to -1.
    void UpdateCurrentPositionForNext(const UIComponent* ignore = nullptr);

    int lastScrollDelta_ = 0;  // distance of the last scroll step; for overrides of the managers
    bool isPreLayout_ = false;
    int extraFillSpace_ = 0;   // pixels to fill in addition to `availableSpace_`
    int scrollingOffset_ = 0;  // pixels that the list can scroll with its present children
    int layoutDirection_ = LAYOUT_START;
    int itemDirection_ = ITEM_DIRECTION_HEAD;
    int availableSpace_ = 0;  // pixels that are still to be filled
    int offset_ = 0;          // coordinate that the fill has reached; the next child goes there
    int currentPosition_ = 0;
    bool recycle_ = true;    // whether to recycle the children that a scroll moves out of view
    bool infinite_ = false;  // whether to add all items, since the list has no size limit
    /// In a fill for leaving items, all items that were taken off the list in this pass and not
    /// placed again. The fill uses only these. Empty in any other fill.
    std::vector<SharedDataPointer<UIComponentOwner>> dripList_;
};

}  // namespace KIVO::QOR
