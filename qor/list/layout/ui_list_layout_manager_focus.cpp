// What a list layout manager tells the focus search and accessibility.

#include <cstdint>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/window_focus.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

// The signs matter as much as the names: they pick the end that CanScroll tests, and
// PerformBarrierfreeAction multiplies the page length by them. Negative means toward the start of
// the list, positive toward its end.
constexpr int BACKWARD = -1;
constexpr int FORWARD = 1;

/// Converts BACKWARD or FORWARD in the reading direction to a direction along x. In a list that is
/// read from right to left, the two are opposite.
int AlongX(const UIListComponent& list, int direction) {
    return list.IsLayoutRtl() ? -direction : direction;
}

// Only the horizontal direction is mirrored, since top to bottom is the same in both reading
// directions. In a list read from right to left, FORWARD asks CanScrollHorizontally(-1) but
// CanScrollVertically(1). One axis with room left is enough.
bool CanScroll(const UIListLayoutManager& manager, const UIListComponent& list, int direction) {
    return manager.CanScrollHorizontally(AlongX(list, direction)) ||
           manager.CanScrollVertically(direction);
}

/// Returns the number of rows or of columns. Along the axis that scrolls, that is the number of
/// items; along the other, it is 1.
int CountAlong(bool scrolls, const UIListComponent* list) {
    // A missing list or provider also ends in the count of 1, even along the axis that scrolls.
    UIProvider* provider = scrolls && list != nullptr ? list->GetProvider() : nullptr;
    return provider != nullptr ? provider->GetItemCount() : 1;
}

}  // namespace

// Focus. ------------------------------------------------------------------------------------------

bool UIListLayoutManager::IsFocused() const {
    return list_ && list_->IsFocused();
}

bool UIListLayoutManager::HasFocus() const {
    return list_ && list_->HasFocus();
}

UIComponent* UIListLayoutManager::GetFocusedChild() const {
    // A child that waits for the focus, as under a dialog, counts too, so that it stays in view.
    UIComponent* child = list_ ? list_->FindContainingChildView(FindFocusHolder(*list_)) : nullptr;
    // A hidden child is withheld, so callers get null although the list does hold the focus.
    return child != nullptr && childManager_ != nullptr && !childManager_->IsHidden(*child)
               ? child
               : nullptr;
}

// Applies the same rule as GetFocusedChild: a hidden child is reported as null. The child manager
// is asked for only after the list has found a child, so a view outside the list ends the search
// early.
UIComponent* UIListLayoutManager::FindContainingChildView(UIComponent* view) const {
    UIComponent* child = list_ ? list_->FindContainingChildView(view) : nullptr;
    const UIChildManager* children = child != nullptr ? RequireChildManager(__func__) : nullptr;
    return children != nullptr && !children->IsHidden(*child) ? child : nullptr;
}

// The answer depends only on the state of the scroll and the layout, not on which child asks. A
// null list counts as one that is not calculating its layout.
bool UIListLayoutManager::OnRequestChildFocus(UIListComponent* list,
                                              const std::shared_ptr<UIState>& /*state*/,
                                              UIComponent* /*child*/, UIComponent* /*focused*/) {
    // True keeps the list from scrolling to the child.
    return IsSmoothScrolling() || (list != nullptr && list->IsCalculatingLayout());
}

// The list as accessibility sees it. --------------------------------------------------------------

void UIListLayoutManager::InitBarrierfreeNodeInfo(BarrierfreeNodeInfo& info) {
    // Fills in the list's own cache policy and state for the overload below. Without a list,
    // `info` keeps what the caller put there.
    if (const UIListComponent* list = RequireList(__func__)) {
        InitBarrierfreeNodeInfo(list->GetCachePolicy(), list->GetState(), info);
    }
}

void UIListLayoutManager::InitBarrierfreeNodeInfo(const std::shared_ptr<UICachePolicy>& cachePolicy,
                                                  const std::shared_ptr<UIState>& state,
                                                  BarrierfreeNodeInfo& info) {
    const UIListComponent* list = RequireList(__func__);
    if (list == nullptr) {
        return;
    }
    info.enabled = list->IsEnabled();
    for (const auto& [direction, action] :
         {std::pair(BACKWARD, BarrierfreeAction::SCROLL_BACKWARD),
          std::pair(FORWARD, BarrierfreeAction::SCROLL_FORWARD)}) {
        // Each direction is tested by itself, so a list at its very start offers only
        // SCROLL_FORWARD. A disabled list offers neither. `scrollable` is only ever set to true
        // here, so a value from the caller is not cleared.
        if (info.enabled && CanScroll(*this, *list, direction)) {
            info.actions.push_back(action);
            info.scrollable = true;
        }
    }
    // A list of 50 items that scrolls only vertically is described as 50 rows and 1 column.
    info.collection = {.rowCount = GetRowCountForBarrierfree(cachePolicy, state),
                       .columnCount = GetColumnCountForBarrierfree(cachePolicy, state)};
}

int UIListLayoutManager::GetRowCountForBarrierfree(const std::shared_ptr<UICachePolicy>&,
                                                   const std::shared_ptr<UIState>&) const {
    return CountAlong(CanScrollVertically(), RequireList(__func__));
}

int UIListLayoutManager::GetColumnCountForBarrierfree(const std::shared_ptr<UICachePolicy>&,
                                                      const std::shared_ptr<UIState>&) const {
    return CountAlong(CanScrollHorizontally(), RequireList(__func__));
}

void UIListLayoutManager::InitBarrierfreeEvent(BarrierfreeEvent& event) {
    const UIListComponent* list = RequireList(__func__);
    if (list == nullptr) {
        return;
    }
    // Unlike the node info above, this does not depend on whether the list is enabled.
    event.scrollable = CanScroll(*this, *list, BACKWARD) || CanScroll(*this, *list, FORWARD);
    // Without a provider, `itemCount` keeps the value it came with.
    if (UIProvider* provider = list->GetProvider()) {
        event.itemCount = provider->GetItemCount();
    }
}

// Scrolls by one page, which is the size of the list without its paddings. Returns true only if
// there was a distance to scroll, so false can also mean that the list is already at that end.
bool UIListLayoutManager::PerformBarrierfreeAction(BarrierfreeAction* action) {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr || action == nullptr) {
        return false;
    }
    if (action->type != BarrierfreeAction::SCROLL_FORWARD &&
        action->type != BarrierfreeAction::SCROLL_BACKWARD) {
        LogInfo("UIListLayoutManager unknow action: 0x%x", action->type);
        return false;
    }
    const int direction = action->type == BarrierfreeAction::SCROLL_FORWARD ? FORWARD : BACKWARD;
    // Returns the length between the paddings, negative for a scroll to the left or up.
    const auto page = [](int sign, int64_t size, int paddingBefore, int paddingAfter) {
        // `size` has 64 bits so that the subtraction cannot overflow before the result is clamped
        // to int. With a width of 1080, paddings of 40 and 40 and a sign of -1, the page is -1000.
        return SaturatedInt(sign * (size - paddingBefore - paddingAfter));
    };
    Vector2<int> offset;
    // At most one axis moves. The vertical one gets its turn only if the list cannot scroll
    // horizontally in this direction.
    if (const int alongX = AlongX(*list, direction); CanScrollHorizontally(alongX)) {
        offset.x = page(alongX, list->GetWidth(), GetPaddingLeft(), GetPaddingRight());
    } else if (CanScrollVertically(direction)) {
        offset.y = page(direction, list->GetHeight(), GetPaddingTop(), GetPaddingBottom());
    }
    list->SmoothScrollBy(offset.x, offset.y);
    return offset != Vector2<int>();
}

// An item as accessibility sees it. ---------------------------------------------------------------

void UIListLayoutManager::InitBarrierfreeNodeInfoItem(UIComponent& item,
                                                      BarrierfreeNodeInfo& info) {
    const UIListComponent* list = RequireList(__func__);
    const UIChildManager* children = list != nullptr ? RequireChildManager(__func__) : nullptr;
    const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
    // A removed or hidden item gets no description, and `info` stays as it was. The overload below
    // does not repeat these checks, so direct callers have to make them.
    if (children != nullptr && owner != nullptr && !owner->IsRemoved() &&
        !children->IsHidden(item)) {
        InitBarrierfreeNodeInfoItem(list->GetCachePolicy(), list->GetState(), item, info);
    }
}

void UIListLayoutManager::InitBarrierfreeNodeInfoItem(const std::shared_ptr<UICachePolicy>&,
                                                      const std::shared_ptr<UIState>&,
                                                      UIComponent& item,
                                                      BarrierfreeNodeInfo& info) {
    info.enabled = item.IsEnabled();
    info.selected = item.IsSelected();
    info.focusable = item.IsFocusable();
    // The position counts along the scrolling axis, to match the row and column counts of the
    // list: item 7 of a vertical list is at row 7, column 0.
    const int position = GetLayoutPosition(&item);
    info.collectionItem = {.row = CanScrollVertically() ? position : 0,
                           .column = CanScrollHorizontally() ? position : 0};
}

}  // namespace KIVO::QOR
