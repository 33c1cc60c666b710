#include "qor/list/ui_list_focus_search.h"

#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/logger.h"
#include "qor/component/items_in_view.h"
#include "qor/component/window_focus.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_list_parts.h"

namespace KIVO::QOR {
namespace {

using FocusSide = UIComponent::FocusSide;
using enum UIComponent::FocusSide;

constexpr int NO_COMPONENT_ID = -1;
/// A key may have more items laid out this often before the focus leaves the list.
constexpr int MOST_LAYOUTS_PER_KEY = 30;

constexpr std::pair<int32_t, FocusSide> SIDES_OF_KEYS[] = {
    {KeyCode::DPAD_LEFT, FOCUS_LEFT},   {KeyCode::DPAD_UP, FOCUS_UP},
    {KeyCode::DPAD_RIGHT, FOCUS_RIGHT}, {KeyCode::DPAD_DOWN, FOCUS_DOWN},
    {KeyCode::TAB, FOCUS_NEXT},
};

bool IsInOrder(FocusSide side) {
    return side == FOCUS_NEXT || side == FOCUS_PREVIOUS;
}

/// Compares two spans on one axis. Returns 1 if the second one lies further on than the first, -1
/// if it lies further back, and 0 if neither does.
int CompareSpans(int start, int end, int nextStart, int nextEnd) {
    // The second conditions are for an empty first span at an edge of the second one.
    const bool beginsBefore = start < nextStart || end <= nextStart;
    const bool endsBehind = end > nextEnd || start >= nextEnd;
    if (beginsBefore && end < nextEnd) {
        return 1;
    }
    return endsBehind && start > nextStart ? -1 : 0;
}

}  // namespace

void UIListFocusSearch::OnKey(const KeyEvent& event) {
    for (const auto& [keyCode, side] : SIDES_OF_KEYS) {
        if (keyCode == event.keyCode) {
            lastFocusSide_ = side;
        }
    }
}

UIComponent* UIListFocusSearch::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (!parts_.layout || focused == nullptr) {
        return nullptr;
    }
    // The items of a disabled list are disabled too, however many the search would lay out. That of
    // a collapsed list is not visible.
    if (!list_.IsEnabled() || list_.IsCollapsed()) {
        return nullptr;
    }
    if (!list_.HasChild(focused)) {  // the focus is outside, and Shift+Tab enters from behind
        return side == FOCUS_PREVIOUS ? FindFocusFromBehind() : nullptr;
    }
    // 1. If the user has scrolled away from the item in which he types, go back to it: the search
    // begins there.
    UIComponent* const item = list_.FindContainingChildView(focused);
    if (item != nullptr && MayLayOutForFocus() && list_.ScrollBackToEdited(*item)) {
        list_.ConsumePendingUpdateOperations();
    }
    // 2. The layout manager can choose the component.
    if (UIComponent* chosen = parts_.layout->OnInterceptFindFocus(focused, side)) {
        return chosen;
    }
    // 3. Search the items, and lay out more of them if necessary.
    if (focused == &list_) {
        return FindFocusInside(side);
    }
    return IsInOrder(side) ? FindNextInOrderOrLayOut(*focused, side)
                           : FindNextFocusOrLayOut(*focused, side);
}

void UIListFocusSearch::LayOutNextItem() {
    UIComponent* child = list_.GetFocusedChild();
    if (parts_.layout && child != nullptr && !IsInOrder(lastFocusSide_) && MayLayOutForFocus() &&
        parts_.layout->OnInterceptFindFocus(child, lastFocusSide_) == nullptr &&
        FindNextFocusInternel(*child, lastFocusSide_) == nullptr) {
        LayOutForFocus(*child, lastFocusSide_);
    }
}

// The order of Tab. -------------------------------------------------------------------------------

FocusSide UIListFocusSearch::GetSideInOrder(FocusSide side) const {
    const bool vertical = parts_.layout->CanScrollVertically();
    const bool rtl = parts_.layout->GetLayoutDirection() == LAYOUT_DIRECTION_RTL;
    const bool reversed = parts_.layout->GetReverseLayoutChild() != (!vertical && rtl);
    const bool towardsEnd = (side == FOCUS_NEXT) != reversed;
    if (vertical) {
        return towardsEnd ? FOCUS_DOWN : FOCUS_UP;
    }
    return towardsEnd ? FOCUS_RIGHT : FOCUS_LEFT;
}

UIComponent* UIListFocusSearch::FindNextInOrderOrLayOut(UIComponent& focused, FocusSide side) {
    UIComponent* next = FindNextInOrder(focused, side);
    if (next != nullptr || !MayLayOutForFocus()) {
        return next;
    }
    // Lay out more items only if the focus leaves the child that has it, or where it was lost.
    // Other callers only ask for the order of Tab, and may follow it through thousands of items.
    UIComponent* const place = list_.HasFocus() ? list_.FindFocus() : FindLostFocus(list_);
    const bool isLeavingChild =
        list_.FindContainingChildView(&focused) == list_.FindContainingChildView(place);
    if (!isLeavingChild) {
        return nullptr;
    }
    list_.ConsumePendingUpdateOperations();
    return LayOutInOrder(focused, side);
}

UIComponent* UIListFocusSearch::FindNextInOrder(UIComponent& focused, FocusSide side) {
    if (UIComponent* chosen = FindChosenNextFocus(side)) {
        return chosen;
    }
    const std::vector<UIComponent*> order = GetTabOrder(&focused, side);
    const auto current = std::ranges::find(order, &focused);
    const auto next = current != order.end() ? current + 1 : order.begin();
    return next != order.end() ? *next : nullptr;
}

std::vector<UIComponent*> UIListFocusSearch::GetTabOrder(UIComponent* current,
                                                         FocusSide side) const {
    std::vector<UIComponent*> order;
    list_.GetFocusableList(order, current);
    std::erase(order, &list_);
    if (side == FOCUS_PREVIOUS) {
        std::ranges::reverse(order);
    }
    return order;
}

UIComponent* UIListFocusSearch::FindOutermostChild(FocusSide side) const {
    const UIChildManager& children = *parts_.children;
    UIComponent* const first = children.GetShownChildOfIndex(0);
    UIComponent* const last = children.GetShownChildOfIndex(children.GetShownChildCount() - 1);
    if (first == nullptr || last == nullptr) {
        return nullptr;
    }
    // The children may be in the reverse order of the items.
    const bool ascending =
        list_.GetChildLayoutPosition(first) <= list_.GetChildLayoutPosition(last);
    return ascending == (side == FOCUS_NEXT) ? last : first;
}

UIComponent* UIListFocusSearch::LayOutInOrder(UIComponent& focused, FocusSide side) {
    for (int layouts = 0; layouts < MOST_LAYOUTS_PER_KEY && list_.FindContainingChildView(&focused);
         ++layouts) {
        UIComponent* const outermost = FindOutermostChild(side);
        if (outermost == nullptr) {
            return nullptr;
        }
        LayOutForFocus(*outermost, GetSideInOrder(side));
        if (UIComponent* next = FindNextInOrder(focused, side)) {
            return next;
        }
        // Stop if no items have come. The count does not tell: as many may have left on the other
        // side.
        if (FindOutermostChild(side) == outermost) {
            break;
        }
    }
    list_.RequestLayout();  // takes back the items that are out of view
    return nullptr;
}

// Arrow keys. -------------------------------------------------------------------------------------

UIComponent* UIListFocusSearch::FindNextFocusOrLayOut(UIComponent& focused, FocusSide side) {
    UIComponent* next = FindNextFocusInternel(focused, side);
    if (next != nullptr || !MayLayOutForFocus()) {
        return next;
    }
    UIComponent* item = &focused;  // each layout begins at the item that the last one has found
    for (int layouts = 0; layouts <= MOST_LAYOUTS_PER_KEY; ++layouts) {
        item = LayOutForFocus(*item, side);
        if (item == nullptr) {
            return nullptr;
        }
        next = FindNextFocusInternel(focused, side);
        if (next != nullptr) {
            return next;
        }
        if (item->CanTakeFocus()) {
            return item;
        }
        // Nothing in the new items can take the focus, so the key only scrolls to them.
        if (MayShowBeside(focused, *item) &&
            list_.RequestChildOnScreen(item, /*focused=*/nullptr)) {
            return &focused;
        }
    }
    return nullptr;
}

UIComponent* UIListFocusSearch::FindNextFocusInternel(UIComponent& focused, FocusSide side) {
    if (list_.GetSceneManager() == nullptr) {
        LogDebug("focus:Fail to next focus, manager_ is null");
        return nullptr;
    }
    if (UIComponent* chosen = FindChosenNextFocus(side)) {
        return chosen;
    }
    UIComponent* next = FindNearestFocusableChild(focused, side);
    // A key across the direction of scrolling first leads to a component straight ahead, then to
    // the next row of a list around this one, and only then to other components here.
    const bool isElsewhere =
        next != nullptr && !IsAlongList(side) &&
        !list_.IsOverlap(list_.GetRectForFocus(focused), list_.GetRectForFocus(*next), side);
    UIComponent* beside = isElsewhere && list_.GetParent() != nullptr
                              ? list_.GetParent()->FindFocusableComponent(&focused, side)
                              : nullptr;
    return beside != nullptr ? beside : next;
}

UIComponent* UIListFocusSearch::FindNearestFocusableChild(UIComponent& focused, FocusSide side) {
    if (side == FOCUS_IN || side == FOCUS_OUT) {
        return nullptr;
    }
    std::vector<UIComponent*> candidates;
    list_.GetFocusableList(candidates, &focused);
    UIComponent* best = nullptr;
    for (UIComponent* candidate : candidates) {
        if (candidate != &list_ && candidate != &focused) {
            list_.UpdateNearestCandidateComponent(best, focused, candidate, side);
        }
    }
    return best;
}

bool UIListFocusSearch::MayShowBeside(UIComponent& focused, UIComponent& item) {
    const RectT<int> both = list_.GetRectForFocus(focused).JoinRect(list_.GetRectForFocus(item));
    const RectT<int> view = list_.GetContentRect();
    // Each key scrolls back to an editable text, which would push the item out of view again.
    return !focused.isCurrentViewEditable() ||
           (both.width <= view.width && both.height <= view.height);
}

// The way into the list. --------------------------------------------------------------------------

UIComponent* UIListFocusSearch::FindFocusInside(FocusSide side) {
    if (UIComponent* next = FindFocusInView(side)) {
        return next;
    }
    if (!IsInOrder(side)) {
        // An arrow key scrolls on, and the list keeps the focus.
        return list_.IsFocused() && ScrollToNextView(side) ? &list_ : nullptr;
    }
    if (!MayLayOutForFocus()) {
        return nullptr;
    }
    // In the order of Tab, the items out of view come next. Search for them from the first item
    // that is laid out, or for Shift+Tab from the last.
    list_.ConsumePendingUpdateOperations();
    UIComponent* const from = FindOutermostChild(side == FOCUS_NEXT ? FOCUS_PREVIOUS : FOCUS_NEXT);
    return from != nullptr ? LayOutInOrder(*from, side) : nullptr;
}

UIComponent* UIListFocusSearch::FindFocusInView(FocusSide side) const {
    if (!IsInOrder(side) && !IsAlongList(side)) {
        return nullptr;
    }
    const bool forward = side == FOCUS_NEXT || side == GetSideInOrder(FOCUS_NEXT);
    const std::vector<UIComponent*> order =
        GetTabOrder(&list_, forward ? FOCUS_NEXT : FOCUS_PREVIOUS);
    const RectT<int> view{0, 0, list_.GetWidth(), list_.GetHeight()};
    const auto found = std::ranges::find_if(order, [&](UIComponent* component) {
        return IsMostlyInView(view, list_.GetRectForFocus(*component));
    });
    return found != order.end() ? *found : nullptr;
}

bool UIListFocusSearch::ScrollToNextView(FocusSide side) {
    const LayoutAxis axis(side == FOCUS_UP || side == FOCUS_DOWN);
    const bool towardsEnd = side == FOCUS_RIGHT || side == FOCUS_DOWN;
    const int direction = towardsEnd ? 1 : -1;
    const bool canScroll =
        IsAlongList(side) && (axis.IsVertical() ? parts_.layout->CanScrollVertically(direction)
                                                : parts_.layout->CanScrollHorizontally(direction));
    if (!canScroll) {
        return false;
    }
    std::vector<RectT<int>> items;
    list_.ForEachVirtualChild([&](UIComponent& item) { items.push_back(item.GetRect()); });
    const int offset = GetDistanceToNextView(axis, list_.GetContentRect(), items, towardsEnd);
    list_.SmoothScrollBy(axis.Of(offset, 0), axis.Of(0, offset));
    return true;
}

UIComponent* UIListFocusSearch::FindFocusFromBehind() {
    if (!MayLayOutForFocus()) {
        return nullptr;
    }
    const int itemCount = parts_.provider->GetItemCount();
    if (itemCount <= 0 ||
        list_.GetDescendantFocusability() == UIComponentContainer::FOCUS_BLOCK_DESCENDANTS) {
        return nullptr;
    }
    list_.ConsumePendingUpdateOperations();
    const int lastKnownFocusable =
        list_.GetChildProviderPosition(list_.FindContainingChildView(FindLastFocusable()));
    // Begin at the last item. If none of the last items can take the focus, that search gives up
    // after MOST_LAYOUTS_PER_KEY layouts. Then begin at the last item that could take it before.
    UIComponent* found = FindLastFocusableFrom(itemCount - 1);
    if (found == nullptr) {
        found = FindLastFocusableFrom(lastKnownFocusable);
    }
    return found != nullptr ? found : &list_;
}

UIComponent* UIListFocusSearch::FindLastFocusableFrom(int position) {
    const bool hasToJump =
        position >= 0 && list_.FindComponentOwnerForProviderPosition(position) == nullptr;
    if (hasToJump) {
        JumpTo(position);
    }
    if (UIComponent* found = FindLastFocusable()) {
        return found;
    }
    const UIComponentOwner* owner = list_.FindComponentOwnerForProviderPosition(position);
    UIComponent* const item = owner != nullptr ? owner->GetItemView() : nullptr;
    UIComponent* const found = item != nullptr ? LayOutInOrder(*item, FOCUS_PREVIOUS) : nullptr;
    if (found == nullptr || !hasToJump) {
        return found;
    }
    // Jump on to the component that was found. The focus would scroll back there from the end.
    JumpTo(list_.GetChildProviderPosition(list_.FindContainingChildView(found)));
    return FindLastFocusable();
}

void UIListFocusSearch::JumpTo(int position) {
    list_.ScrollToPosition(position);
    list_.ConsumePendingUpdateOperations();
}

UIComponent* UIListFocusSearch::FindLastFocusable() {
    const std::vector<UIComponent*> order = GetTabOrder(/*current=*/nullptr, FOCUS_NEXT);
    return !order.empty() ? order.back() : nullptr;
}

// For Tab and arrow keys. -------------------------------------------------------------------------

UIComponent* UIListFocusSearch::FindChosenNextFocus(FocusSide side) {
    const int id = list_.GetUserNextFocus(side);
    UIComponent* chosen = id != NO_COMPONENT_ID ? list_.FindComponentById(id) : nullptr;
    return chosen != nullptr && chosen->CanTakeFocus() ? chosen : nullptr;
}

bool UIListFocusSearch::IsAlongList(FocusSide side) const {
    return side == GetSideInOrder(FOCUS_NEXT) || side == GetSideInOrder(FOCUS_PREVIOUS);
}

bool UIListFocusSearch::MayLayOutForFocus() const {
    return parts_.provider && !list_.IsCalculatingLayout() && list_.GetScrolling().CanScrollNow();
}

UIComponent* UIListFocusSearch::LayOutForFocus(UIComponent& from, FocusSide side) {
    list_.ConsumePendingUpdateOperations();
    if (!parts_.layout || list_.FindContainingChildView(&from) == nullptr) {
        return nullptr;
    }
    // The manager places the new items itself. The layout requests that they cause are dropped.
    const UIListComponent::InterceptScope scope(list_);
    UIComponent* found =
        parts_.layout->OnFindFocusFailed(&from, side, parts_.cachePolicy, parts_.state);
    // At the end of the list, the manager may return a child that does not lie on that side. The
    // focus leaves the list then.
    return IsPreferredNextFocus(list_.FindContainingChildView(&from), found, side) ? found
                                                                                   : nullptr;
}

bool UIListFocusSearch::IsPreferredNextFocus(UIComponent* focused, UIComponent* next,
                                             int direction) const {
    if (next == focused || list_.FindContainingChildView(next) == nullptr) {
        return false;
    }
    if (list_.FindContainingChildView(focused) == nullptr) {
        return true;
    }
    if (!parts_.layout) {
        return false;
    }
    const RectT<int> from = list_.GetRectForFocus(*focused);
    const RectT<int> to = list_.GetRectForFocus(*next);
    const int rightness = CompareSpans(from.x, from.Right(), to.x, to.Right());
    const int downness = CompareSpans(from.y, from.Bottom(), to.y, to.Bottom());
    const bool rtl = parts_.layout->GetLayoutDirection() == LAYOUT_DIRECTION_RTL;
    const int inReadingOrder = downness != 0 ? downness : rtl ? -rightness : rightness;
    switch (direction) {
        case FOCUS_LEFT:
            return rightness < 0;
        case FOCUS_UP:
            return downness < 0;
        case FOCUS_RIGHT:
            return rightness > 0;
        case FOCUS_DOWN:
            return downness > 0;
        // Despite their names, NEXT leads to where reading begins, and PREVIOUS to where it ends.
        case FOCUS_NEXT:
            return inReadingOrder < 0;
        case FOCUS_PREVIOUS:
            return inReadingOrder > 0;
        default:
            return false;
    }
}

}  // namespace KIVO::QOR
