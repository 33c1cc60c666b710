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

    // 1. If a reported change waits for the next layout, apply it first. That may release
    // `focused`.
    if (!list_.pendingChanges_.empty() && MayLoad()) {
        const SharedDataPointer<UIComponent> from(focused);
        list_.UpdateAllItems();
        if (!from || !from->IsAddedToScene()) {
            return nullptr;
        }
    }

    // 2. If no item has the focus, the key leads into the list: from the list itself, or with Shift
    // and Tab from a component behind it.
    if (focused == &list_) {
        return FindFocusOrScroll(side);
    }
    UIComponent* item = list_.FindItemAround(focused);
    if (item == nullptr) {
        return side == FOCUS_PREVIOUS ? FindFocusFromBehind() : nullptr;
    }

    // 3. If the window has left the focused item behind, return to it first.
    if (MayLoad() && list_.ScrollBackToKeptItem(*item)) {
        list_.LayOutAgain(std::nullopt);
    }

    // 4. Search in the focused item.
    if (UIComponent* part = FindNextPart(*item, *focused, side)) {
        return part;
    }

    // 5. Search in the items beside it. An arrow across the list finds one only from an item that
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
    const size_t mostToLoad = GetMostItemsToLoad(item);
    const SharedDataPointer<UIComponent> start(&item);
    const SharedDataPointer<UIComponent> from(&focused);
    UIComponent* last = &item;
    while (UIComponent* next = FindNearestComponent(last, side, mostToLoad)) {
        if (!start || !from || start->GetParent() != &list_) {
            return nullptr;  // the window was about to move, and has left the item behind
        }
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
    if (IsListLeaving(item)) {
        return FindFocusOrScroll(side);  // the key leads to the items that come into view
    }
    // Tab leads out of the list, and an arrow scrolls on to the items that take no focus.
    const bool scrolls =
        last != &item && UIComponent::IsArrow(side) && !list_.GetCentralScrollMode();
    UIComponent* const stays = scrolls ? ScrollOn(item, *last, focused, side) : nullptr;
    if (list_.window_.GetWidening() > 0 && !list_.IsScrollingInWidenedWindow()) {
        list_.ReloadAt(list_.window_.GetOriginItem());  // releases the items that were loaded here
    }
    return stays;
}

UIComponent* ItemFocus::ScrollOn(UIComponent& item, UIComponent& last, UIComponent& focused,
                                 FocusSide side) {
    // If the last item is in view, only the empty space of SetContentEndOffset may follow. The item
    // may be wider than a vertical list.
    const LayoutAxis axis = list_.GetMainAxis();
    const RectT<int> view = list_.GetViewport(last);
    const RectT<int>& rect = last.GetRect();
    const int start = axis.Of(rect.x - view.x, rect.y - view.y);
    if (start >= 0 && start + axis.Length(rect) <= axis.Length(view)) {
        return nullptr;
    }
    if (ScrollIntoViewBeside(item, last)) {
        // If `focused` has lost the focus and can't take it now, the list takes the focus for it.
        return focused.IsFocused() || focused.CanTakeFocus() ? &focused : &list_;
    }
    const bool isForward = side == GetSideInOrder(FOCUS_NEXT);
    if (!isForward && side != GetSideInOrder(FOCUS_PREVIOUS)) {
        return nullptr;  // an arrow across the list scrolls to no other items
    }
    return list_.ScrollByViewport(isForward) ? &list_ : nullptr;
}

UIComponent* ItemFocus::FindFirstPart(UIComponent& item, const PartPath& path, UIComponent& focused,
                                      FocusSide side) {
    if (!UIComponent::IsArrow(side)) {
        const std::vector<UIComponent*> order = GetTabOrder(item, side);
        return !order.empty() ? order.front() : path.FindIn(item);
    }
    // The item that the arrow leaves. Null if it has the focus itself, or if the host has removed
    // `focused` when it was asked for the next item.
    const UIComponent* const from = list_.FindItemAround(focused.GetParent());

    // 1. A list in an item counts only the parts that are loaded, and may have scrolled. So its
    // parts have no counterparts, and the arrow leads straight ahead on the screen. An item that
    // can be clicked gets the focus itself, unless the arrow leads from list to list in such items.
    if (from != nullptr && IsScrolledWithin(*from, focused)) {
        UIComponent* const ahead = FindPartAhead(item, focused, side);
        const bool isListToList =
            from->CanTakeFocus() && ahead != nullptr && IsScrolledWithin(item, *ahead);
        return item.CanTakeFocus() && !isListToList ? &item : ahead;
    }

    // 2. Elsewhere the arrow leads to the counterpart: rows that are built alike keep their
    // columns.
    UIComponent* const found = path.FindIn(item);
    if (found == nullptr || found == &item) {
        return found;
    }
    const bool isCounterpart =
        found == path.FindCounterpart(item) && !IsScrolledWithin(item, *found);
    return from == nullptr || isCounterpart ? FindFirstOnWay(focused, item, *found, side)
                                            : FindPartAhead(item, focused, side);
}

bool ItemFocus::IsScrolledWithin(const UIComponent& item, const UIComponent& part) {
    const UIComponent* inner = &part;
    while (inner != &item && inner->GetParent()->GetViewport(*inner).IsEmpty()) {
        inner = inner->GetParent();
    }
    return inner != &item;
}

UIComponent* ItemFocus::FindNearestComponent(UIComponent* item, FocusSide side, size_t mostToLoad) {
    const size_t position = list_.GetCachedComponentPosition(item);
    if (position == NONE || item->GetParent() != &list_ || list_.GetLayoutManager() == nullptr) {
        LogError("focused is null, or parent is wrong, or focused component is not in cache");
        return nullptr;
    }
    const int step = list_.GetLayoutManager()->CalcNextFocusDelta(position, side).step;
    const size_t target = position + step;
    if (step == 0 || target >= list_.GetTotalCount()) {
        return nullptr;
    }
    // Each load is twice as long as the last. The limit is for a host that moves the list
    // meanwhile.
    constexpr int MOST_LOADS = 20;
    for (int i = 0; i < MOST_LOADS && list_.GetCachedComponent(target) == nullptr; ++i) {
        if (IsListLeaving(*item) || !LoadTowards(target, mostToLoad)) {
            return nullptr;
        }
    }
    return list_.AddAsChild(list_.GetCachedComponent(target));
}

bool ItemFocus::IsListLeaving(const UIComponent& item) const {
    return list_.pendingScroll_.targetItem != NONE && !list_.IsReloadPending() &&
           !list_.window_.HasRequested(list_.GetCachedComponentPosition(&item)) &&
           !list_.IsFocused();
}

bool ItemFocus::MayLoad() const {
    const UIComponentContainer* root = list_.GetSceneRoot();
    return root != nullptr && !root->IsInLayout() && !list_.IsBusy();
}

bool ItemFocus::LoadTowards(size_t position, size_t mostToLoad) {
    if (!MayLoad()) {
        return false;
    }
    // 1. If the window is to move anyway, the item may come with the next layout.
    if (list_.IsReloadPending()) {
        constexpr int MOST_LAYOUTS = 3;
        for (int i = 0; i < MOST_LAYOUTS && list_.IsReloadPending(); ++i) {
            list_.GetSceneRoot()->LayOutForKey();
        }
        return !list_.IsReloadPending();
    }
    // 2. Load further items. If the window has asked for this one and got no component, it would
    // get none again.
    const size_t loaded = list_.window_.GetWidening();
    if (loaded >= mostToLoad || list_.window_.HasRequested(position)) {
        return false;
    }
    // Begin with one item, which usually takes the focus, and double their number each time.
    list_.LoadMoreItems(std::clamp<size_t>(loaded, 1, mostToLoad - loaded),
                        /*atEnd=*/position >= list_.window_.GetLoadedEnd());
    return true;
}

size_t ItemFocus::GetMostItemsToLoad(UIComponent& item) {
    const UIComponentContainer* root = list_.GetSceneRoot();
    const bool isFocusElsewhere = root != nullptr && root->GetFocusedChild() != nullptr &&
                                  !list_.IsFocused() && !item.HasFocus();
    if (!isFocusElsewhere || GetTabOrder(item, FOCUS_NEXT).empty()) {
        // If an item takes half a millisecond to make, so many take a tenth of a second, for which
        // the user waits.
        return 200;
    }
    // Someone asks for the order of focus, item by item. Enter in a text field does so, to find the
    // next field, which may lie behind items without one.
    return list_.HasFocus() ? 20 : 0;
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

UIComponent* ItemFocus::FindPartAhead(UIComponent& item, UIComponent& focused, FocusSide side) {
    list_.GetSceneRoot()->Update();  // the item may have come since the last frame
    const auto findNearest = [&](const std::vector<UIComponent*>& parts, FocusSide towards) {
        UIComponent* nearest = nullptr;
        for (UIComponent* part : parts) {
            list_.UpdateNearestCandidateComponent(nearest, focused, part, towards);
        }
        return nearest;
    };
    const std::vector<UIComponent*> order = GetTabOrder(item, FOCUS_NEXT);
    std::vector<UIComponent*> parts = order;
    std::erase_if(parts, [&](UIComponent* part) {
        return part == &item || findNearest({part}, side) == nullptr;
    });
    if (parts.empty()) {
        return !order.empty() ? order.front() : nullptr;
    }
    UIComponent* const nearest = findNearest(parts, side);
    // If this part does not lie straight ahead, none does: the row may be shorter. Then the one
    // that lies least to the side is next.
    const bool isVertical = side == FOCUS_UP || side == FOCUS_DOWN;
    for (const FocusSide beside :
         {isVertical ? FOCUS_LEFT : FOCUS_UP, isVertical ? FOCUS_RIGHT : FOCUS_DOWN}) {
        if (findNearest({nearest}, beside) != nullptr) {
            return findNearest(parts, beside);
        }
    }
    return nearest;
}

bool ItemFocus::ScrollIntoViewBeside(UIComponent& focusedItem, UIComponent& item) {
    PartToShow part(item);
    part.GoUpTo(list_);
    const Vector2<int> offset = list_.AlongScrollAxes(part.GetMoveDistance());
    const RectT<int> viewport = part.GetViewport();
    const RectT<int> newViewport(SaturatingAdd(viewport.x, offset.x),
                                 SaturatingAdd(viewport.y, offset.y), viewport.width,
                                 viewport.height);
    // A text that can be edited comes back into view with each key, and would push the item out.
    const bool stays = IsUserTypingIn(focusedItem)
                           ? newViewport.Contains(focusedItem.GetRect())
                           : IsMostlyInView(newViewport, focusedItem.GetRect());
    if (offset == Vector2<int>() || !stays) {
        return false;
    }
    list_.ScrollThroughWindows(list_.Mirror(Vector2<int>(viewport.x, viewport.y) + offset));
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

    // 1. Collect the items that can take the focus and are in view when the running scroll ends, in
    // the order in which the key goes. The items in view now may lie behind: an arrow has just
    // scrolled on from them.
    const FocusSide inOrder = isForward ? FOCUS_NEXT : FOCUS_PREVIOUS;
    const RectT<int> view = list_.GetViewport(list_);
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

    // 1. If the last item is not loaded, show it. Note what the list shows now, or will show when
    // the running scroll ends.
    const Vector2<int> scroll = list_.scrollPosition_ + list_.Mirror(list_.GetRemainingScroll());
    const ItemGeometry& geometry = list_.geometry_;
    const auto anchor = geometry.GetAnchor(geometry.FindFirstVisible(scroll), scroll);
    const size_t originItem = list_.window_.GetOriginItem();
    const bool moves = list_.GetCachedComponent(count - 1) == nullptr && MayLoad();
    if (moves) {
        list_.StopScroll();
        list_.ReloadAt(count - 1);
        list_.LayOutAgain(std::nullopt);
    }

    // 2. Search backwards from there.
    UIComponent* const last = list_.AddAsChild(list_.GetCachedComponent(count - 1));
    if (last != nullptr) {
        const std::vector<UIComponent*> order = GetTabOrder(*last, FOCUS_PREVIOUS);
        const SharedDataPointer<UIComponent> found(
            !order.empty() ? order.front() : FindInNextItems(*last, *last, FOCUS_PREVIOUS));
        const UIComponent* const item = list_.FindItemAround(found.Get());
        if (moves && item != nullptr && !list_.GetCentralScrollMode() &&
            !list_.GetViewport(*item).Overlaps(item->GetRect())) {
            // Do not show the end of the list, to scroll back from there.
            list_.ReloadAt(list_.GetCachedComponentPosition(item));
            list_.LayOutAgain(std::nullopt);
        }
        if (found) {
            return found.Get();
        }
    }
    if (!moves) {
        return nullptr;
    }

    // 3. That was in vain. Go back, and choose the last component there. The one that the caller
    // knows of may have been released meanwhile.
    list_.ReloadAt(originItem);
    list_.LayOutAgain(anchor);
    std::vector<UIComponent*> order;
    list_.GetFocusableList(order, /*current=*/nullptr);
    return !order.empty() ? order.back() : nullptr;
}

}  // namespace KIVO::QOR
