// How a data container applies the changes that its provider reports.
#include <algorithm>
#include <iterator>
#include <utility>

#include "base/logger.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/focus_keeper.h"
#include "qor/component/item_gestures.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {

// Changes of all the data. ------------------------------------------------------------------------

bool UIBaseDataComponent::isApplyingChanges_ = false;

void UIBaseDataComponent::OnChanged() {
    OnDataReported();
    UpdateTotalCount();
    if (provider_ == nullptr) {
        window_.ForgetLastPossibleOrigin();
    } else {
        RequestUpdateOfAllItems();
    }
}

void UIBaseDataComponent::RequestUpdateOfAllItems() {
    pendingChanges_ = {ItemShift::Everything()};
    RequestLayout();
}

void UIBaseDataComponent::UpdateAllItems() {
    UpdateTotalCount();
    if (!IsBusy()) {
        ApplyChanges({ItemShift::Everything()});
    }
}

// Changes of a range. -----------------------------------------------------------------------------

void UIBaseDataComponent::HandleRangeReport(const ItemShift& shift) {
    OnDataReported();
    if (pendingChanges_.empty()) {
        countAfterPending_ = GetTotalCount();
    }
    UpdateTotalCount();
    if (provider_ == nullptr) {
        window_.ForgetLastPossibleOrigin();
        return;
    }
    // A negative number from the host has the highest bit set.
    const bool isNegative =
        static_cast<ptrdiff_t>(shift.start | shift.removed | shift.inserted) < 0;
    const bool isEverythingPending =
        !pendingChanges_.empty() && pendingChanges_.front().IsEverything();
    if (isNegative || IsBusy() || isEverythingPending) {
        RequestUpdateOfAllItems();
        return;
    }

    // The host may make several changes and report them afterwards. If the items have ids, the next
    // layout uses these to find out where the items are now. Without ids, the container collects
    // insertions and removals until they explain the item count, and then applies them in turn.
    countAfterPending_ += shift.inserted - shift.removed;
    const bool explainsCount = countAfterPending_ == GetTotalCount();
    const bool isOnlyChange = pendingChanges_.empty() && explainsCount && DoIdsMatch(shift);
    if (!isOnlyChange && (HasIds() || shift.ReplacesItems())) {
        RequestUpdateOfAllItems();
        return;
    }
    // This comes after DoIdsMatch, which calls the host: if the host then asks for an item,
    // GetCachedComponentAt applies what is pending.
    pendingChanges_.push_back(shift);
    if (explainsCount) {
        ApplyChanges(std::exchange(pendingChanges_, {}));
    } else {
        RequestLayout();
    }
}

void UIBaseDataComponent::ApplyChanges(const std::vector<ItemShift>& changes) {
    // 1. Note which item has the focus, and let the next layout correct the scroll.
    const FocusKeeper keeper(*this);
    const Position2Component* entry = cache_.FindEntry(keeper.GetItem());
    const Position2Component item = entry != nullptr ? *entry : Position2Component();
    const RectT<int> view(0, 0, GetContentWidth(), GetContentHeight());
    const bool isInView =
        entry != nullptr && (scrollsToFocus_ || view.Overlaps(item.component->GetRect()));
    isApplyingChanges_ = true;
    CorrectScrollAfterChange();
    ReleaseFillItems();

    // 2. Apply the changes.
    pendingChanges_.clear();
    for (const ItemShift& change : changes) {
        if (change.ReplacesItems()) {
            UpdateRange(change.start, change.start + change.removed);
        } else {
            ShiftItems(change);
        }
    }
    if (pendingScroll_.targetItem != NONE) {
        // The scroll to an item goes on, so the window has to contain that item.
        pendingScroll_.targetItem = window_.Clamp(pendingScroll_.targetItem);
        ReloadAt(pendingScroll_.targetItem);
    }
    isApplyingChanges_ = false;

    // 3. Give the focus back. An item out of view hands the focus to the container, not to a
    //    neighbour. Texts and gaps have no successor in any case.
    if (item.component == nullptr || !IsFocusFree(*this)) {
        return;
    }
    if (isInView || keeper.IsTextOrGap()) {
        RecoverFocus(keeper, item, changes);
    } else {
        keeper.Recover(*this, /*shown=*/{});
    }
}

void UIBaseDataComponent::RecoverFocus(const FocusKeeper& keeper, const Position2Component& item,
                                       const std::vector<ItemShift>& changes) {
    // 1. Find the new position of the item, or NONE if it was removed.
    const bool hasIds = HasIds();
    size_t newPosition = item.position;
    if (hasIds || changes.front().IsEverything()) {
        // Without ids, another item may be at this position now. If the user was typing, the next
        // letters must not go into the text of that item.
        const bool mayBeAnother = !hasIds && keeper.IsWaiting() && keeper.IsTextOrGap();
        newPosition = mayBeAnother ? NONE : FindItem(item.position, item.id);
    } else {
        for (const ItemShift& change : changes) {
            newPosition = change.ReplacesItems() ? newPosition : change.GetNewPosition(newPosition);
        }
    }

    // 2. Tell the keeper which items are there now. Only those with a component count: others may
    // come with the next layout.
    FocusKeeper::Shown shown;
    shown.isItemRemoved = newPosition == NONE;
    shown.item = shown.isItemRemoved ? nullptr : GetCachedComponent(newPosition);
    shown.sideOfNext = itemFocus_.GetSideInOrder(FOCUS_NEXT);
    const size_t start = shown.isItemRemoved ? item.position : newPosition;
    for (const Position2Component& each : GetItems()) {
        if (each.component != nullptr) {
            shown.position += each.position < start ? 1 : 0;
            shown.items.emplace(shown.items.size(), each.component);
        }
    }
    keeper.Recover(*this, shown);
}

void UIBaseDataComponent::ReleaseFillItems() {
    const size_t first = IsReloadPending() ? 0 : geometry_.FindFirstVisible(scrollPosition_);
    fillItemsReleased_ |= window_.ReleaseFillItems(first);
}

void UIBaseDataComponent::CorrectScrollAfterChange() {
    if (!scrollMayMoveWindow_) {  // otherwise a fling goes on, because only its steps count
        pendingScroll_.scrollToFocus |= scrollsToFocus_;
        pendingScroll_.centerNearest = GetCentralScrollMode();
    }
}

// Changed items. ----------------------------------------------------------------------------------

void UIBaseDataComponent::UpdateRange(size_t from, size_t to) {
    const bool isAllData = from == 0 && to == NONE;
    const NewPositionGetter getNewPosition = [&](size_t position, size_t id) {
        const size_t found = position != NONE ? FindItem(position, id) : NONE;
        // If only a range has changed, an item whose id has gone stays at its position: it has got
        // new data.
        return found == NONE && !isAllData ? position : found;
    };

    const std::vector<Position2Component> before = GetItems();

    // 1. Move the items in use to their new positions, and update the components.
    MoveItemsInUse(getNewPosition);
    RenewComponents(from, to);

    // 2. Update what depends on the positions, and let the next layout load the window again.
    const auto hasMoved = [this](const Position2Component& item) {
        const size_t newPosition = GetCachedComponentPosition(item.component);
        return newPosition != NONE && newPosition != item.position;
    };
    if (std::ranges::any_of(before, hasMoved)) {
        SortLayers();  // otherwise, an order that the application has chosen stays
    }
    UpdateStoredPositions(getNewPosition);
    cache_.UpdateIds([this](size_t position) { return GetIdAt(position); });
    ForceReload();
}

void UIBaseDataComponent::RenewComponents(size_t from, size_t to) {
    std::vector<const UIComponent*> claimed;  // components that no further position may get
    std::vector<size_t> positions;
    for (const auto& [position, component, id] : GetItems()) {
        if (position >= from && position < to) {
            positions.push_back(position);
        } else {
            claimed.push_back(component);
        }
    }
    for (const size_t position : positions) {
        if (GetCachedComponent(position) != nullptr) {
            ChangeItemComponent(position, claimed);
        }
    }
}

void UIBaseDataComponent::MoveItemsInUse(const NewPositionGetter& getNewPosition) {
    // 1. Give the kept items their new positions.
    for (const Position2Component& entry : std::vector(cache_.GetKept())) {
        cache_.Keep({getNewPosition(entry.position, entry.id), entry.component, entry.id});
    }

    // 2. Add the items in use that have moved, and the one that has or has lost the focus.
    std::vector<UIComponent*> removed;
    const UIComponent* itemOfLostFocus = FindItemAround(FindLostFocus(*this));
    for (const Position2Component& entry : std::vector(GetItems())) {
        UIComponent* item = entry.component;
        if (item == nullptr || !(item == itemOfLostFocus || item->HasFocus() || IsInUse(*item))) {
            continue;
        }
        const size_t newPosition = getNewPosition(entry.position, entry.id);
        if (newPosition == NONE) {
            removed.push_back(item);
        } else if (newPosition != entry.position) {
            cache_.Keep({newPosition, item, entry.id});
        }
    }

    // 3. Put all of these into the window, in place of the items at their new positions. If the
    // next load does not ask for one that is still in use, that becomes a kept item again.
    while (const auto item = cache_.TakeKept([](const auto&) { return true; })) {
        if (item->position == NONE) {
            ReleaseItemComponent(*item);
            continue;
        }
        ReleaseItems(item->position, item->position + 1);
        cache_.Put(*item);
        RunHostCode([&] { OnItemPositionChanged(*item->component, item->position); });
    }

    // 4. The component of a removed item may show another one next. End the clicks, drags and texts
    // that have begun there.
    for (UIComponent* item : removed) {
        RunHostCode([&] { CancelGestures(*item); });
        if (IsUserTypingIn(*item)) {
            item->ClearFocus();
        }
    }
}

void UIBaseDataComponent::ChangeItemComponent(size_t position,
                                              std::vector<const UIComponent*>& claimed) {
    const UIBaseItemProvider* providerBefore = provider_;
    UIComponent* old = GetCachedComponent(position);
    UIComponent* item = nullptr;
    if (position < GetTotalCount()) {
        RunHostCode([&] { item = TakeChangedComponent(position, old); });
    }
    if (item == nullptr || (item->GetParent() != nullptr && item->GetParent() != this)) {
        // There is no component, or it is a child of another container.
        ReleaseItems(position, position + 1);
        return;
    }
    if (provider_ != providerBefore && item->GetParent() == nullptr) {
        // A callback has replaced the provider, which has released all items, also `old`.
        if (item != old) {
            ReleaseItemComponent({position, item});
        }
        return;
    }
    if (std::ranges::find(claimed, item) != claimed.end()) {
        LogWarn("%s: the new component is already exists in the cache_!", __PRETTY_FUNCTION__);
        return;  // this position keeps `old`
    }
    claimed.push_back(item);
    if (const Position2Component* shown = cache_.FindEntry(item);
        shown == nullptr || shown->id != GetIdAt(position)) {
        item->MarkUnseen();  // it shows another item now, which gets no touch before the next frame
    }
    if (item == GetCachedComponent(position)) {
        RunHostCode([&] { VerifyLayoutConfig(*item, *item->GetLayoutConfig()); });
        return;
    }
    // If the component has shown another item until now, that one gets a new component with the
    // next load.
    cache_.Remove(*item);
    ReleaseItems(position, position + 1);
    AdoptItem(position, *item);
}

// Finding items by their ids. ---------------------------------------------------------------------

size_t UIBaseDataComponent::CountItems() const {
    const size_t count = provider_ != nullptr ? provider_->GetCount() : 0;
    return static_cast<ptrdiff_t>(count) < 0 ? 0 : count;
}

size_t UIBaseDataComponent::GetIdAt(size_t position) const {
    return provider_ != nullptr && position < GetTotalCount() ? provider_->GetItemId(position)
                                                              : NONE;
}

bool UIBaseDataComponent::HasIds() const {
    return std::ranges::any_of(GetItems(), [this](const Position2Component& item) {
        const size_t now = GetIdAt(item.position);
        return item.id != item.position || (now != NONE && now != item.position);
    });
}

bool UIBaseDataComponent::DoIdsMatch(const ItemShift& shift) const {
    // Returns whether the change moves `item` to a position at which the provider has another item
    // of the window.
    const auto isElsewhere = [&](const Position2Component& item) {
        const size_t id = GetIdAt(shift.GetNewPosition(item.position));
        return id != NONE && id != item.id &&
               std::ranges::find(GetItems(), id, &Position2Component::id) != GetItems().end();
    };
    return !HasIds() || std::ranges::none_of(GetItems(), isElsewhere);
}

size_t UIBaseDataComponent::FindItem(size_t position, size_t id) const {
    const size_t count = CountItems();
    const auto isThere = [&](size_t at) { return at < count && provider_->GetItemId(at) == id; };
    if (isThere(position)) {
        return position;
    }
    // Most items have not moved far, so the search starts at the old position.
    for (size_t offset = 1; offset <= std::max(position, count); ++offset) {
        // A position below 0 wraps to a large number, which isThere rejects.
        for (const size_t at : {position - offset, position + offset}) {
            if (isThere(at)) {
                // An id that neighbours share does not identify an item.
                return isThere(at - 1) || isThere(at + 1) ? NONE : at;
            }
        }
    }
    return NONE;
}

bool UIBaseDataComponent::HasStaleItems() const {
    return !pendingChanges_.empty() || CountItems() != GetTotalCount();
}

size_t UIBaseDataComponent::GetPresentPosition(size_t position, size_t id) const {
    return position != NONE && HasStaleItems() ? FindItem(position, id) : position;
}

size_t UIBaseDataComponent::GetPresentPosition(const UIComponent* item) const {
    const Position2Component* entry = cache_.FindEntry(item);
    return entry != nullptr ? GetPresentPosition(entry->position, entry->id) : NONE;
}

// Insertions and removals. ------------------------------------------------------------------------

void UIBaseDataComponent::ShiftItems(const ItemShift& shift) {
    // 1. Prepare the animation, and remove the items.
    itemTransition_.SetUp(shift, /*isAnimated=*/!scrollMayMoveWindow_ && IsAddedToScene());
    RemoveItems(shift);

    // 2. Update the stored positions. `follow` returns the new position of an item, or if it was
    // removed, that of the next one.
    const auto follow = [&](size_t position) {
        const size_t newPosition = shift.GetNewPosition(position);
        const bool isRemoved = position != NONE && newPosition == NONE;
        const size_t lastPosition = std::max<size_t>(GetTotalCount(), 1) - 1;
        return isRemoved ? std::min(shift.start, lastPosition) : newPosition;
    };
    const size_t originItem = follow(window_.GetOriginItem());
    // The item at `staying` stays where it is on the screen, so the window has to contain it.
    const size_t centre = GetCenterItemPosition();
    const size_t first = centre != NONE ? centre : geometry_.FindFirstVisible(scrollPosition_);
    const size_t staying = follow(first);
    if (staying != first && !toldOffset_) {
        toldOffset_ = ScrollOf(*this);
    }
    laidOutBase_ = follow(laidOutBase_);
    pendingScroll_.targetItem = follow(pendingScroll_.targetItem);
    pendingScroll_.itemToCenter = follow(pendingScroll_.itemToCenter);
    geometry_.Shift(shift);
    cache_.Shift(shift);
    UpdateStoredPositions([&](size_t position, size_t id) {
        const size_t newPosition = shift.GetNewPosition(position);
        const bool isDefaultId = id == position;  // such an id changes with the position
        // `newPosition` may be NONE, the greatest number. Then the search starts at `position`.
        return isDefaultId || GetIdAt(newPosition) == id
                   ? newPosition
                   : FindItem(std::min(newPosition, position), id);
    });
    cache_.UpdateIds([this](size_t position) { return GetIdAt(position); });

    // 3. Update the items whose positions have changed.
    for (size_t i = cache_.LowerBound(shift.start); i < GetItemCount(); ++i) {
        const Position2Component entry = GetItems()[i];
        if (entry.component != nullptr) {
            RunHostCode([&] { OnItemPositionChanged(*entry.component, entry.position); });
        }
    }

    // 4. Let the next layout load the window again. A pending scroll counts from the origin item.
    const bool isScrollPending = pendingScroll_.offsetFromOrigin || pendingScroll_.step;
    ReloadAt(isScrollPending || staying == NONE ? originItem : staying);
    ForceReload();
}

void UIBaseDataComponent::RemoveItems(const ItemShift& shift) {
    const size_t end = shift.start + shift.removed;
    while (const auto item = cache_.TakeKept([&](const auto& kept) {
        return kept.position >= shift.start && kept.position < end;
    })) {
        ReleaseItemComponent(*item);
    }
    while (const auto item = cache_.TakeOut(shift.start, end)) {
        if (!itemTransition_.TakeRemoved(*item)) {
            ReleaseItemComponent(*item);
            continue;
        }
        BringChildToRear(item->component);  // so that the items above it get the touches
        RunHostCode([&] { CancelGestures(*item->component); });
        if (item->component->HasFocus()) {
            item->component->ClearFocus();
        }
    }
}

void UIBaseDataComponent::SetComponentTransition(IComponentTransition* transition) {
    itemTransition_.Set(static_cast<UIComponentTransition*>(transition));
}

IComponentTransition* UIBaseDataComponent::GetComponentTransition() const {
    return itemTransition_.Get();
}

}  // namespace KIVO::QOR
