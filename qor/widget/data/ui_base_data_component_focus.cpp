// The focus among the items of a data container: the search, which may bring items, and its return
// to what has changed.
#include <algorithm>
#include <climits>
#include <utility>

#include "base/logger.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/focus_scroll_limit.h"
#include "qor/component/part_to_show.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

// Moves the focus between the items of a list that holds components for just a window of its
// positions. A search first tries the parts of the focused item, then walks over the neighbours,
// and may move the window when the neighbour has no component yet. In that case it leaves the
// position and side in destination_.key, marks the focus as pending and keeps the focus where it
// is. CompletePendingFocus takes that key later and repeats the search from there, so the key has
// to be set before the focus is marked. After changes to the data, RecoverFocus works out where
// the focused item is now and hands the shown items to the keeper.
UIComponent* UIBaseDataComponent::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (side == FOCUS_OUT || side == FOCUS_IN) {
        return side == FOCUS_IN ? focused : nullptr;
    }
    if (focused == this) {
        return FindFocusInView(side);
    }
    // A focus that comes from outside the items enters at the end for FOCUS_PREVIOUS; other sides
    // find nothing here.
    if (!HasChild(focused)) {
        return side == FOCUS_PREVIOUS ? FindFocusFromBehind() : nullptr;
    }
    UIComponent* item = FindItemAround(focused);
    if (item != nullptr && ScrollBackToKeptItem(*item)) {
        // The focus stays put for now, and CompletePendingFocus repeats the search with this side
        // from the stored position.
        destination_.key = {destination_.centre, side};
        MarkFocusPending();
        return focused;
    }
    const bool isArrow = IsArrow(side);
    const bool isAcross =
        isArrow && GetMainAxis().IsVertical() != (side == FOCUS_UP || side == FOCUS_DOWN);
    if (!isArrow && item != nullptr) {
        // The order is already reversed for FOCUS_PREVIOUS, so the entry after the focused one is
        // right both ways. If the focused part is the last entry, the search goes on to the
        // neighbouring items.
        const std::vector<UIComponent*> order = GetTabOrder(*item, side, focused);
        const auto place = std::ranges::find(order, focused);
        if (place != order.end() && place + 1 != order.end()) {
            return *(place + 1);
        }
    } else if (item != focused && item != nullptr) {
        auto& container = static_cast<UIComponentContainer&>(*item);
        UIComponent* inside = container.FindNearestFocusableComponent(focused, side);
        // Across the main axis the result counts even if it is null: an arrow key pressed inside
        // an item does not leave it sideways.
        if (inside != nullptr || isAcross) {
            return inside;
        }
    }
    if (isAcross && QorDynamicCast<UIDirectionalLayoutManager>(GetLayoutManager()) != nullptr) {
        return nullptr;  // it has one lane
    }
    const PartPath path = item != nullptr ? PartPath(*item, *focused) : PartPath();
    const bool mayLoad = item != nullptr && CanLoadMoreForFocus(*item);
    // The walk passes over items that have nothing to focus. `item` stays the start, while `from`
    // is the last item reached.
    for (UIComponent* from = item;;) {
        UIComponent* next = FindNearestComponent(from, side, mayLoad);
        if (next == nullptr) {
            // The next layout may take it further, or an item that takes no focus comes into view.
            const bool stays = destination_.key.item != NONE ||
                               (from != item && isArrow && ShowBeside(*item, *from));
            // What has lost the focus may not be able to take it until then.
            const bool holds = focused->IsFocused() || focused->CanTakeFocus();
            // A non-null result tells the caller that the key was used, so the focus doesn't leave
            // the list while it waits or scrolls. The container itself stands in for a part that
            // can't hold the focus at present.
            UIComponent* const holder = holds ? focused : this;
            return stays ? holder : nullptr;
        }
        // The walk is back where it was, so no item on the way could take the focus. Without this
        // check a layout that leads round in a circle would keep the loop running forever.
        if (next == from || next == item) {
            return IsInSmartWindow() ? next : nullptr;
        }
        const std::vector<UIComponent*> order =
            isArrow ? std::vector<UIComponent*>() : GetTabOrder(*next, side);
        if (UIComponent* target = !order.empty() ? order.front() : path.FindIn(*next)) {
            return isArrow && target != next ? FindFirstOnWay(*focused, *next, *target, side)
                                             : target;
        }
        from = next;
    }
}

// While another part of the scene has the focus, a search from this item may load more only if the
// item has nothing to focus itself. Otherwise looking for a neighbour would move the window of a
// list that nobody is using.
bool UIBaseDataComponent::CanLoadMoreForFocus(UIComponent& item) {
    const UIComponentContainer* root = GetSceneRoot();
    const bool isFocusElsewhere =
        root != nullptr && root->GetFocusedChild() != nullptr && !IsFocused() && !item.HasFocus();
    return !isFocusElsewhere || GetTabOrder(item, FOCUS_NEXT).empty();
}

// Tells whether the focused item is still between the holder and the viewport end once the window
// has moved by `shift`. Subtracting the shift from the position equals moving both bounds: with
// bounds 10 and 20 and a shift of 3, item 13 becomes 10 and stays, while item 12 becomes 9 and
// does not.
bool UIBaseDataComponent::KeepsFocusInWindow(int64_t shift) const {
    const auto& items = GetItems();
    const auto focused = std::ranges::find_if(items, [](const Position2Component& each) {
        return each.component != nullptr && each.component->HasFocus();
    });
    if (focused == items.end()) {
        return false;
    }
    const auto position = static_cast<int64_t>(focused->position) - shift;
    return position >= static_cast<int64_t>(window_.GetHolder()) &&
           position < static_cast<int64_t>(window_.GetViewportEnd());
}

// The target was chosen by its place in the item, so other parts may lie between it and the
// focused one. This takes the nearest part that overlaps the target's lane in the direction of the
// key, or the target if there is none.
UIComponent* UIBaseDataComponent::FindFirstOnWay(UIComponent& focused, UIComponent& item,
                                                 UIComponent& target, FocusSide side) {
    GetSceneRoot()->Update();  // the item may have come since the last frame
    const RectT<int> place = GetRectForFocus(target);
    UIComponent* first = nullptr;
    for (UIComponent* each : GetTabOrder(item, FOCUS_NEXT)) {
        // A part that contains the target overlaps it by nature and would win wrongly, so it is
        // left out.
        if (!target.IsDescendantOf(each) && IsOverlap(place, GetRectForFocus(*each), side)) {
            UpdateNearestCandidateComponent(first, focused, each, side);
        }
    }
    return first != nullptr ? first : &target;
}

// Lists what can take the focus in an item, reversed for FOCUS_PREVIOUS. `present` lets the caller
// find the place of a component that has the focus but may no longer be able to take it. An item
// that is no container yields itself or an empty list.
std::vector<UIComponent*> UIBaseDataComponent::GetTabOrder(UIComponent& item, FocusSide side,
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

UIComponent::FocusSide UIBaseDataComponent::GetSideInOrder(FocusSide side) const {
    const bool forward = side == FOCUS_NEXT;
    if (GetMainAxis().IsVertical()) {
        return forward ? FOCUS_DOWN : FOCUS_UP;
    }
    // From right to left the sides swap: forward gives true != true, hence FOCUS_LEFT, and
    // backward gives FOCUS_RIGHT.
    return forward != IsLayoutRtl() ? FOCUS_RIGHT : FOCUS_LEFT;
}

// Chooses the first part to focus when the container itself is the start. Arrows across the main
// axis find nothing; those along it act like Tab forward or backward.
UIComponent* UIBaseDataComponent::FindFocusInView(FocusSide side) {
    const bool isForward = side == FOCUS_NEXT || side == GetSideInOrder(FOCUS_NEXT);
    if (!isForward && side != FOCUS_PREVIOUS && side != GetSideInOrder(FOCUS_PREVIOUS)) {
        return nullptr;
    }
    const FocusSide inOrder = isForward ? FOCUS_NEXT : FOCUS_PREVIOUS;
    const RectT<int> view(0, 0, GetContentWidth(), GetContentHeight());
    std::vector<UIComponent*> items;
    for (size_t i = 0; i < GetItemCount(); ++i) {
        UIComponent* item = GetItemAt(i);
        // Items without a focusable part are dropped here, which is why front() below can't meet
        // an empty list.
        if (item != nullptr && IsMostlyInView(view, item->GetRect()) &&
            !GetTabOrder(*item, inOrder).empty()) {
            items.push_back(item);
        }
    }
    if (!isForward) {
        std::ranges::reverse(items);
    }
    UIComponent* found = !items.empty() ? items.front() : nullptr;
    if (const auto* centre = GetCentralScrollMode() ? FindCenterItem() : nullptr) {
        // The user sees the item in the centre as the current one.
        const auto current = std::ranges::find(items, centre->component);
        found = current != items.end() ? *current : found;
    }
    found = found != nullptr ? GetTabOrder(*found, inOrder).front() : nullptr;
    const bool isArrow = side != FOCUS_NEXT && side != FOCUS_PREVIOUS;
    // With nothing to focus in view, an arrow key scrolls instead. Returning the container keeps
    // the focus on it, so the next key can scroll on.
    return found == nullptr && isArrow && IsFocused() && ScrollByViewport(isForward) ? this : found;
}

// Returns null only for an empty list. Items without geometry count as farthest away, and of two
// equally near ones the first in the list wins.
auto UIBaseDataComponent::FindCenterItem() const -> const Position2Component* {
    const std::vector<Position2Component>& items = GetItems();
    const auto centre = std::ranges::min_element(items, {}, [this](const auto& item) {
        const size_t index = geometry_.IndexOf(item.position);
        return index != NONE
                   ? std::abs(GetMainAxis().Of(GetClosestToCenterComponentDistance(index)))
                   : INT_MAX;
    });
    return centre != items.end() ? &*centre : nullptr;
}

// Returns false when there is nothing further to show, which lets the key move the focus out of
// the list.
bool UIBaseDataComponent::ScrollByViewport(bool isForward) {
    const std::vector<Position2Component>& items = GetItems();
    if (items.empty() || (isForward ? IsAtEnd() : IsAtStart())) {
        return false;
    }
    // The running scroll has to end first, because the distances below start from the present
    // scroll position.
    StopScroll();
    const LayoutAxis axis = GetMainAxis();
    if (GetCentralScrollMode()) {
        const Position2Component* centre = FindCenterItem();
        // In this mode a key moves by one item. With 10 items, position 9 in the centre ends the
        // way forward, and position 0 the way back.
        if (centre->position == (isForward ? GetTotalCount() - 1 : 0)) {
            return false;
        }
        ScrollToItem(isForward ? centre->position + 1 : centre->position - 1);
        return true;
    }
    const Vector2<int> size = geometry_.GetViewport();
    std::vector<RectT<int>> places;
    for (size_t i = 0; i < geometry_.size(); ++i) {
        const ItemGeometry::Place& place = geometry_[i];
        places.emplace_back(place.corner.x, place.corner.y, place.size.x, place.size.y);
    }
    const int offset = GetDistanceToNextView(
        axis, {scrollPosition_.x, scrollPosition_.y, size.x, size.y}, places, isForward);
    scrollsAcrossWindows_ = true;  // through as many windows as it takes
    lastScrollerPosition_ = scrollPosition_;
    // The limit lives until the method returns, so it is in place when the scroll starts.
    const FocusScrollLimit limit(*this, scroller_);
    scroller_.ScrollSmoothlyBy(scrollPosition_, axis.Join(offset, 0));
    return true;
}

// Enters the list from its end. If the last item has a component, its last focusable part is
// taken, or the search goes further back from it. Otherwise the window moves to the end and the
// container holds the focus until the layout is done.
UIComponent* UIBaseDataComponent::FindFocusFromBehind() {
    const size_t count = GetTotalCount();
    if (count == 0) {
        return nullptr;
    }
    if (UIComponent* last = ShowAsChild(GetCachedComponent(count - 1))) {
        const std::vector<UIComponent*> order = GetTabOrder(*last, FOCUS_PREVIOUS);
        return !order.empty() ? order.front() : FindFocusableComponent(last, FOCUS_PREVIOUS);
    }
    StopScroll();
    if (!UpdateHolder(count - 1, false)) {
        return nullptr;
    }
    // One past the last position marks this case: with 10 items the key is 10, which no item has.
    // CompletePendingFocus compares it with the total count and calls this method again.
    destination_.key.item = count;
    destination_.key.side = FOCUS_PREVIOUS;
    MarkFocusPending();
    return this;
}

void UIBaseDataComponent::AfterUpdate() {
    UIComponentContainer::AfterUpdate();
    // The loop runs over a copy, so it stays valid if a call changes the kept items.
    for (const Position2Component& item : std::vector(window_.GetKept())) {
        item.component->AfterUpdate();  // who types there may go on with any key
    }
}

void UIBaseDataComponent::CompletePendingFocus() {
    // The key is left as it is, so the request survives until the reload is over.
    if (IsReloadPending()) {
        return;
    }
    // The key is emptied before the search, since the search may have to move the window again and
    // store a new one.
    const size_t pending = std::exchange(destination_.key.item, NONE);
    if (UIComponent* from = GetCachedComponent(pending)) {
        UIComponent* focused = from->HasFocus() ? from->FindFocus() : nullptr;
        (focused != nullptr ? focused : from)->FindRequestNextFocus(destination_.key.side);
    } else if (pending == GetTotalCount()) {
        UIComponent* last = FindFocusFromBehind();
        last != nullptr ? last->RequestFocus() : false;
    }
    ScrollAfterLayout();
}

// Needs at least one change if the items have no ids. The shifts are applied in order, as each
// refers to the positions that the one before has left.
void UIBaseDataComponent::RecoverFocus(const FocusKeeper& keeper, const Position2Component& item,
                                       const std::vector<ItemShift>& changes) {
    const bool hasIds = HasIds();
    size_t now = item.position;
    for (const ItemShift& change : changes) {
        now = change.ReplacesItems() ? now : change.GetNewPosition(now);
    }
    if (hasIds || changes.front().IsEverything()) {
        // Without ids, another text may be there now.
        const bool isSure = hasIds || !keeper.IsWaiting() || !keeper.IsTextOrGap();
        now = isSure ? FindItem(item.position, item.id) : NONE;
    }
    FocusKeeper::Shown shown;
    shown.isItemRemoved = now == NONE;
    shown.item = shown.isItemRemoved ? nullptr : GetCachedComponent(now);
    shown.sideOfNext = GetSideInOrder(FOCUS_NEXT);
    // For a removed item its old position serves as the place, so the keeper learns which items
    // are now around the gap.
    const size_t place = shown.isItemRemoved ? item.position : now;
    for (const Position2Component& each : GetItems()) {
        if (each.component != nullptr) {  // numbered without those that the next layout brings
            // Both numbers count shown items only. With components at 4, 6 and 7 and none at 5,
            // place 7 gives position 2, and the item there has number 2 as well.
            shown.position += each.position < place ? 1 : 0;
            shown.items.emplace(shown.items.size(), each.component);
        }
    }
    keeper.Recover(*this, shown);
}

// Scrolls to an item that can't take the focus, so that the user can still see it, provided the
// focused item remains at least partly in view. False means that nothing was scrolled and the
// focus may go elsewhere.
bool UIBaseDataComponent::ShowBeside(UIComponent& focusedItem, UIComponent& item) {
    if (GetCentralScrollMode()) {
        return false;  // the focused one stays in the centre
    }
    PartToShow part(item);
    part.GoUpTo(*this);
    const Vector2<int> offset = AlongScrollAxes(part.GetMoveDistance());
    const RectT<int> viewport = part.GetViewport();
    // Saturating sums keep a very distant item from overflowing the coordinates.
    const RectT<int> moved(SaturatingAdd(viewport.x, offset.x), SaturatingAdd(viewport.y, offset.y),
                           viewport.width, viewport.height);
    // A text that can be edited comes back into view with each key, and would push the item out.
    const bool stays = IsUserTypingIn(focusedItem) ? moved.Contains(focusedItem.GetRect())
                                                   : moved.Overlaps(focusedItem.GetRect());
    if (offset == Vector2<int>() || !stays) {
        return false;
    }
    SmoothScrollTo(scrollPosition_ + Mirror(Vector2<int>(viewport.x, viewport.y) + offset));
    return true;
}

// Returns the neighbour if it has a component. Otherwise it may move the window and still returns
// null; the caller sees from destination_.key whether a search is waiting.
UIComponent* UIBaseDataComponent::FindNearestComponent(UIComponent* focused, FocusSide side,
                                                       bool mayLoad) {
    const size_t position = GetCachedComponentPosition(focused);
    if (position == NONE || focused->GetParent() != this || GetLayoutManager() == nullptr) {
        LogError("focused is null, or parent is wrong, or focused component is not in cache");
        return nullptr;
    }
    const auto [step, shift] = GetLayoutManager()->CalcNextFocusDelta(position, side);
    const size_t target = position + step;
    // A step back from position 0 wraps round to a huge number, so this one comparison covers both
    // ends of the list.
    if (step == 0 || target >= GetTotalCount()) {
        return nullptr;
    }
    if (UIComponent* cached = GetCachedComponent(target)) {
        return ShowAsChild(cached);
    }
    const bool hasNoComponent = window_.HasRequested(target);  // and no other window would bring it
    // Unless the caller allows loading, the window moves only if the focused item stays inside it
    // and so keeps its component.
    if (hasNoComponent || !(mayLoad || KeepsFocusInWindow(shift))) {
        return nullptr;
    }
    StopScroll();
    // The start can't go below the first item: holder 2 with a shift of -3 gives 0. If the window
    // doesn't move, no key is stored, as no layout would follow to complete it.
    if (UpdateHolder(std::max<int64_t>(static_cast<int64_t>(window_.GetHolder()) + shift, 0),
                     false)) {
        // This is the item the walk has reached, not necessarily the focused one, so items already
        // passed are not searched again.
        destination_.key.item = position;
        destination_.key.side = side;
        MarkFocusPending();
    }
    return nullptr;
}

}  // namespace KIVO::QOR
