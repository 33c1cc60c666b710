#include "qor/widget/data/item_focus.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/items_in_view.h"
#include "qor/component/part_to_show.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

using enum UIComponent::FocusSide;

UIComponent* ItemFocus::Find(UIComponent* focused, FocusSide side) {
    // The items of a disabled list are disabled too, however many the search would load. Those of a
    // collapsed list are not visible.
    if (!list_.IsEnabled() || list_.IsCollapsed()) {
        return nullptr;
    }
    if (!isContinuing_ && !IsPending()) {
        search_ = {focused};
    }

    // 1. If no item has the focus, the key leads into the list: from the list itself, or with Shift
    // and Tab from a component behind it.
    if (focused == &list_) {
        return FindFocusOrScroll(side);
    }
    UIComponent* item = list_.FindItemAround(focused);
    if (item == nullptr) {
        return side == FOCUS_PREVIOUS ? FindFocusFromBehind() : nullptr;
    }

    // 2. If the window has left the focused item behind, return to it first.
    const size_t position = list_.GetCachedComponentPosition(item);
    if (list_.ScrollBackToKeptItem(*item)) {
        Wait(position, side);
        return focused;
    }

    // 3. Search in the focused item.
    if (UIComponent* part = FindNextPart(*item, *focused, side)) {
        return part;
    }

    // 4. Search in the items beside it. An arrow across the list finds one only from an item that
    // has the focus itself, and only if there are several lanes.
    const bool isAcross =
        UIComponent::IsArrow(side) &&
        list_.GetMainAxis().IsVertical() != (side == FOCUS_UP || side == FOCUS_DOWN);
    const bool hasOneLane =
        QorDynamicCast<UIDirectionalLayoutManager>(list_.GetLayoutManager()) != nullptr;
    if (isAcross && (item != focused || hasOneLane)) {
        return nullptr;
    }
    return FindInNextItems(*item, *focused, side);
}

// From an item to the next. -----------------------------------------------------------------------

UIComponent* ItemFocus::FindNextPart(UIComponent& item, UIComponent& focused, FocusSide side) {
    if (!UIComponent::IsArrow(side)) {
        const std::vector<UIComponent*> order = GetTabOrder(item, side, &focused);
        const auto place = std::ranges::find(order, &focused);
        return place != order.end() && place + 1 != order.end() ? *(place + 1) : nullptr;
    }
    if (&item == &focused) {
        return nullptr;  // an arrow leads from a whole item to the next item
    }
    auto& container = static_cast<UIComponentContainer&>(item);  // it contains `focused`
    return container.FindNearestFocusableComponent(&focused, side);
}

UIComponent* ItemFocus::FindInNextItems(UIComponent& item, UIComponent& focused, FocusSide side) {
    const PartPath path(item, focused);
    const bool mayLoad = CanLoadMoreForFocus(item);
    UIComponent* last = &item;
    while (UIComponent* next = FindNearestComponent(last, side, mayLoad)) {
        if (next == last || next == &item) {
            // The layout manager leads in a circle, on which no other item takes the focus. In a
            // smart window, the item gets the focus nevertheless: callers rely on that.
            return list_.IsInSmartWindow() ? next : nullptr;
        }
        if (UIComponent* part = FindFirstPart(*next, path, focused, side)) {
            return part;
        }
        last = next;
    }
    // The focus stays in the list if the next layout continues the search, or if an item that takes
    // no focus comes into view.
    const bool staysInList = IsPending() || (last != &item && UIComponent::IsArrow(side) &&
                                             ScrollIntoViewBeside(item, *last));
    if (!staysInList) {
        return nullptr;
    }
    // If `focused` has lost the focus and can't take it now, the list takes the focus for it.
    return focused.IsFocused() || focused.CanTakeFocus() ? &focused : &list_;
}

UIComponent* ItemFocus::FindFirstPart(UIComponent& item, const PartPath& path, UIComponent& focused,
                                      FocusSide side) {
    if (!UIComponent::IsArrow(side)) {
        const std::vector<UIComponent*> order = GetTabOrder(item, side);
        return !order.empty() ? order.front() : path.FindIn(item);
    }
    UIComponent* counterpart = path.FindIn(item);
    return counterpart != nullptr && counterpart != &item
               ? FindFirstOnWay(focused, item, *counterpart, side)
               : counterpart;
}

UIComponent* ItemFocus::FindNearestComponent(UIComponent* item, FocusSide side, bool mayLoad) {
    const size_t position = list_.GetCachedComponentPosition(item);
    if (position == NONE || item->GetParent() != &list_ || list_.GetLayoutManager() == nullptr) {
        LogError("focused is null, or parent is wrong, or focused component is not in cache");
        return nullptr;
    }
    const auto [step, windowShift] = list_.GetLayoutManager()->CalcNextFocusDelta(position, side);
    const size_t target = position + step;
    if (step == 0 || target >= list_.GetTotalCount()) {
        return nullptr;
    }
    if (UIComponent* cached = list_.GetCachedComponent(target)) {
        return list_.AddAsChild(cached);
    }
    // If the window has asked for this item and got no component, another window would get none
    // either.
    const bool canLoad = !list_.window_.HasRequested(target);
    if (canLoad && (mayLoad || KeepsFocusInWindow(windowShift))) {
        LoadAndWait(position, windowShift, side);
    }
    return nullptr;
}

void ItemFocus::LoadAndWait(size_t startPosition, int64_t windowShift, FocusSide side) {
    const int64_t originItem = static_cast<int64_t>(list_.window_.GetOriginItem()) + windowShift;
    MoveWindowAndWait(std::max<int64_t>(originItem, 0), startPosition, side);
}

bool ItemFocus::MoveWindowAndWait(size_t originItem, size_t startPosition, FocusSide side) {
    if (search_.loadsLeft == 0) {
        return false;
    }
    if (search_.originItem == NONE) {
        // Store what the list shows, or will show when the running scroll ends.
        const Vector2<int> scroll =
            list_.scrollPosition_ + list_.Mirror(list_.GetRemainingScroll());
        const ItemGeometry& geometry = list_.geometry_;
        search_.originItem = list_.window_.GetOriginItem();
        search_.anchor = geometry.GetAnchor(geometry.FindFirstVisible(scroll), scroll);
    }
    list_.StopScroll();
    if (!list_.UpdateHolder(originItem)) {  // moves the window
        return false;
    }
    --search_.loadsLeft;
    Wait(startPosition, side);
    return true;
}

bool ItemFocus::CanLoadMoreForFocus(UIComponent& item) {
    const UIComponentContainer* root = list_.GetSceneRoot();
    const bool isFocusElsewhere = root != nullptr && root->GetFocusedChild() != nullptr &&
                                  !list_.IsFocused() && !item.HasFocus();
    return !isFocusElsewhere || GetTabOrder(item, FOCUS_NEXT).empty();
}

bool ItemFocus::KeepsFocusInWindow(int64_t shift) const {
    const auto& items = list_.GetItems();
    const auto focused = std::ranges::find_if(items, [](const ItemCache::Position2Component& each) {
        return each.component != nullptr && each.component->HasFocus();
    });
    if (focused == items.end()) {
        return false;
    }
    // Instead of the window, shift the item the other way.
    const auto position = static_cast<int64_t>(focused->position) - shift;
    return position >= static_cast<int64_t>(list_.window_.GetOriginItem()) &&
           position < static_cast<int64_t>(list_.window_.GetViewportEnd());
}

UIComponent* ItemFocus::FindFirstOnWay(UIComponent& focused, UIComponent& item, UIComponent& target,
                                       FocusSide side) {
    // Compute where the parts are in the window: the item may have come since the last frame.
    list_.GetSceneRoot()->Update();
    const RectT<int> place = list_.GetRectForFocus(target);
    UIComponent* first = nullptr;
    for (UIComponent* each : GetTabOrder(item, FOCUS_NEXT)) {
        if (!target.IsDescendantOf(each) &&
            list_.IsOverlap(place, list_.GetRectForFocus(*each), side)) {
            list_.UpdateNearestCandidateComponent(first, focused, each, side);
        }
    }
    return first != nullptr ? first : &target;
}

bool ItemFocus::ScrollIntoViewBeside(UIComponent& focusedItem, UIComponent& item) {
    if (list_.GetCentralScrollMode()) {
        return false;  // the focused item stays in the centre
    }
    PartToShow part(item);
    part.GoUpTo(list_);
    const Vector2<int> offset = list_.AlongScrollAxes(part.GetMoveDistance());
    const RectT<int> viewport = part.GetViewport();
    const RectT<int> newViewport(SaturatingAdd(viewport.x, offset.x),
                                 SaturatingAdd(viewport.y, offset.y), viewport.width,
                                 viewport.height);
    // A text that can be edited comes back into view with each key, and would push the item out.
    const bool stays = IsUserTypingIn(focusedItem) ? newViewport.Contains(focusedItem.GetRect())
                                                   : newViewport.Overlaps(focusedItem.GetRect());
    if (offset == Vector2<int>() || !stays) {
        return false;
    }
    list_.SmoothScrollTo(list_.scrollPosition_ +
                         list_.Mirror(Vector2<int>(viewport.x, viewport.y) + offset));
    return true;
}

std::vector<UIComponent*> ItemFocus::GetTabOrder(UIComponent& item, FocusSide side,
                                                 UIComponent* present) {
    std::vector<UIComponent*> order;
    if (auto* container = QorDynamicCast<UIComponentContainer>(&item)) {
        container->GetFocusableList(order, present);
    } else if (&item == present || item.CanTakeFocus()) {
        order.push_back(&item);
    }
    if (side == FOCUS_PREVIOUS) {
        std::ranges::reverse(order);
    }
    return order;
}

UIComponent::FocusSide ItemFocus::GetSideInOrder(FocusSide side) const {
    const bool forward = side == FOCUS_NEXT;
    if (list_.GetMainAxis().IsVertical()) {
        return forward ? FOCUS_DOWN : FOCUS_UP;
    }
    return forward != list_.IsLayoutRtl() ? FOCUS_RIGHT : FOCUS_LEFT;
}

// Into the list. ----------------------------------------------------------------------------------

UIComponent* ItemFocus::FindFocusOrScroll(FocusSide side) {
    const bool isForward = side == FOCUS_NEXT || side == GetSideInOrder(FOCUS_NEXT);
    if (!isForward && side != FOCUS_PREVIOUS && side != GetSideInOrder(FOCUS_PREVIOUS)) {
        return nullptr;  // an arrow across the list leads out of it
    }

    // 1. Collect the items in view that can take the focus, in the order in which the key goes.
    const FocusSide inOrder = isForward ? FOCUS_NEXT : FOCUS_PREVIOUS;
    const RectT<int> view(0, 0, list_.GetContentWidth(), list_.GetContentHeight());
    std::vector<UIComponent*> items;
    for (size_t i = 0; i < list_.GetItemCount(); ++i) {
        UIComponent* item = list_.GetItemAt(i);
        if (item != nullptr && IsMostlyInView(view, item->GetRect()) &&
            !GetTabOrder(*item, inOrder).empty()) {
            items.push_back(item);
        }
    }
    if (!isForward) {
        std::ranges::reverse(items);
    }

    // 2. Choose the first of them or, in central scroll mode, the item in the centre.
    UIComponent* chosen = !items.empty() ? items.front() : nullptr;
    if (const auto* centre =
            list_.GetCentralScrollMode() ? list_.FindItemNearestToCenter() : nullptr) {
        // The user sees the item in the centre as the current one.
        const auto current = std::ranges::find(items, centre->component);
        chosen = current != items.end() ? *current : chosen;
    }
    if (chosen != nullptr) {
        return GetTabOrder(*chosen, inOrder).front();
    }

    // 3. If there is none, an arrow scrolls the list, and Tab searches the items out of view.
    if (!list_.IsFocused()) {
        return nullptr;
    }
    if (UIComponent::IsArrow(side)) {
        return list_.ScrollByViewport(isForward) ? &list_ : nullptr;
    }
    const size_t count = list_.GetItemCount();
    UIComponent* const from = count > 0 ? list_.GetItemAt(isForward ? 0 : count - 1) : nullptr;
    return from != nullptr ? FindInNextItems(*from, *from, side) : nullptr;
}

UIComponent* ItemFocus::FindFocusFromBehind() {
    const size_t count = list_.GetTotalCount();
    if (count == 0) {
        return nullptr;
    }
    if (UIComponent* last = list_.AddAsChild(list_.GetCachedComponent(count - 1))) {
        const std::vector<UIComponent*> order = GetTabOrder(*last, FOCUS_PREVIOUS);
        return !order.empty() ? order.front() : list_.FindFocusableComponent(last, FOCUS_PREVIOUS);
    }
    // Move the window to the end. `count` stands for a search from behind the list.
    return MoveWindowAndWait(count - 1, count, FOCUS_PREVIOUS) ? &list_ : nullptr;
}

// The pending search. -----------------------------------------------------------------------------

void ItemFocus::Wait(size_t startPosition, FocusSide side) {
    start_ = startPosition;
    side_ = side;
    list_.MarkFocusPending();
}

void ItemFocus::Continue() {
    if (isContinuing_) {
        return;  // the host has pressed a key while it made an item for this search
    }
    // The search may need many more items. Lay them out at once, as the list would otherwise run
    // before the user's eyes. If the data have changed, the next layout has to come first.
    isContinuing_ = true;
    while (IsPending()) {
        MoveFocusFromStart();
        if (!IsPending() || !list_.pendingChanges_.empty()) {
            break;
        }
        list_.LayOutAgain(start_);
        if (list_.FindPendingFocus() != &list_) {
            Cancel();  // the host has given the focus to another component
        }
    }
    isContinuing_ = false;
    if (!IsPending()) {
        list_.ReleaseKeptItems(/*all=*/false);  // the item in which the key started
    }
}

void ItemFocus::MoveFocusFromStart() {
    // 1. Search from the focused part of the item, or from the item if no part has the focus.
    const size_t start = std::exchange(start_, NONE);
    const bool isFromBehindList = start == list_.GetTotalCount();
    UIComponent* from = list_.GetCachedComponent(start);
    if (from == nullptr && !isFromBehindList && IsInWindow(search_.from.Get())) {
        // The scroll to the item that an earlier key has reached has moved the window since.
        from = search_.from.Get();
    }
    if (from != nullptr && from->HasFocus() && from->FindFocus() != nullptr) {
        from = from->FindFocus();
    }
    UIComponent* next = nullptr;
    if (isFromBehindList) {
        next = FindFocusFromBehind();
    } else if (from != nullptr) {
        next = from->FindNextFocus(side_);
    }
    if (IsPending()) {
        return;
    }

    // 2. Move the focus. Tab passes a list by in which it finds nothing. An arrow may lead out at
    // the place that it has reached: arrows also scroll to items that take no focus.
    const bool leadsOut = next == nullptr || !next->IsWithin(list_);
    const bool mayStay = UIComponent::IsArrow(side_) && !list_.GetCentralScrollMode();
    if (leadsOut && !mayStay) {
        GoBack();
        return;
    }
    if (next != nullptr && !isFromBehindList && side_ == FOCUS_PREVIOUS) {
        from->FindRequestNextFocus(side_);  // may enter another list in the item, from behind
    } else if (next != nullptr) {
        next->RequestFocus();
    }

    // 3. The focus must not stay on an item that the window has left behind.
    if (list_.GetFocusedChild() != nullptr && !IsInWindow(list_.GetFocusedChild())) {
        GoBack();
    }
}

bool ItemFocus::IsInWindow(UIComponent* part) const {
    const UIComponent* item = list_.FindItemAround(part);
    return item != nullptr &&
           list_.GetCachedComponent(list_.GetCachedComponentPosition(item)) == item;
}

void ItemFocus::GoBack() {
    if (const size_t origin = std::exchange(search_.originItem, NONE); origin != NONE) {
        list_.StopScroll();
        list_.ReloadAt(origin);
        list_.LayOutAgain(search_.anchor);
    }
    search_.loadsLeft = 0;
    // If the data have changed since the key, the component may have left the list.
    const bool isPresent = search_.from && search_.from->IsAddedToScene();
    UIComponent& from = isPresent ? *search_.from.Get() : list_;
    from.FindRequestNextFocus(side_);
}

void ItemFocus::MoveStart(size_t newPosition, size_t removedFrom) {
    const bool leadsBack = side_ == FOCUS_PREVIOUS || side_ == GetSideInOrder(FOCUS_PREVIOUS);
    // If there is no item before the gap, `neighbour` wraps to NONE, which ends the search.
    const size_t neighbour = leadsBack ? removedFrom : removedFrom - 1;
    start_ = newPosition != NONE ? newPosition : neighbour;
}

}  // namespace KIVO::QOR
