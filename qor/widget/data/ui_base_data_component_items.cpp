// How a data container takes the components of its items, releases them, and keeps those in use.
#include <algorithm>
#include <utility>
#include <vector>

#include "base/logger.h"
#include "qor/component/item_gestures.h"
#include "qor/component/window_focus.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

// Taking items. -----------------------------------------------------------------------------------

// The virtual children are the items and their boundary lines. While the container loads a new
// window of items, the layout manager asks for one after the other until the window is complete.

size_t UIBaseDataComponent::GetVirtualChildCount() const {
    return boundary_.CountWithLines(IsLoading() ? GetTotalCount() : GetItemCount());
}

UIComponent* UIBaseDataComponent::GetVirtualChildAt(size_t index) {
    if (index >= GetVirtualChildCount()) {
        return nullptr;
    }
    const bool isAfterOriginItem = index >= boundary_.ToVirtual(window_.GetItemsBeforeOrigin() + 1);
    if (IsLoading() && isAfterOriginItem && !originItemEnd_ && GetLayoutManager() != nullptr) {
        // The item begins where the content that was measured so far ends.
        originItemEnd_ = GetMainAxis().Of(GetLayoutManager()->GetRequestedContentSize());
    }
    if (boundary_.IsLine(index)) {
        return GetBoundaryInstance(boundary_.FromVirtual(index));
    }
    const size_t itemIndex = boundary_.FromVirtual(index);
    return IsLoading() ? GetProviderItem(itemIndex) : AddAsChild(GetItemAt(itemIndex));
}

UIComponent* UIBaseDataComponent::GetProviderItem(size_t n) {
    const size_t position = provider_ != nullptr ? window_.RequestPosition(n) : NONE;
    return position != NONE ? GetItemComponent(position) : nullptr;
}

UIComponent* UIBaseDataComponent::GetItemComponent(size_t position) {
    if (position >= GetTotalCount()) {
        LogWarn("UIBaseDataComponent::%s, the null result at incorrect %zu, total=%zu", __func__,
                position, GetTotalCount());
        return nullptr;
    }
    if (const auto kept =
            cache_.TakeKept([=](const auto& item) { return item.position == position; })) {
        cache_.Put(*kept);  // the window has come back to a kept item
        RunHostCode([&] { OnItemPositionChanged(*kept->component, position); });
    }
    if (UIComponent* cached = GetCachedComponent(position)) {
        return AddAsChild(cached);
    }
    const bool followsAllItems = cache_.LowerBound(position) == GetItems().size();
    if (followsAllItems) {
        LogDebug("%s itemIndex is %zu ", __PRETTY_FUNCTION__, GetItems().size());
    }
    return TakeFromProvider(position);
}

UIComponent* UIBaseDataComponent::TakeFromProvider(size_t position) {
    const UIBaseItemProvider* providerBefore = provider_;
    UIComponent* item = nullptr;
    RunHostCode([&] { item = TakeComponent(position); });
    if (item == nullptr) {
        UpdateTotalCount();  // 0 if the host has released its provider
    }
    // A component that already shows another item, or lies in another container, can't be used.
    if (item == nullptr || GetCachedComponentPosition(item) != NONE ||
        (item->GetParent() != nullptr && item->GetParent() != this)) {
        LogWarn("UIBaseDataComponent::the null item at %zu", position);
        return nullptr;
    }
    if (provider_ != providerBefore || position >= GetTotalCount()) {
        // The call to the host has removed this item.
        ReleaseItemComponent({position, item});
        return nullptr;
    }
    item->MarkUnseen();  // it gets no touch before a frame has shown it
    return AdoptItem(position, *item);
}

UIComponent* UIBaseDataComponent::AdoptItem(size_t position, UIComponent& item) {
    if (auto* container = QorDynamicCast<UIComponentContainer>(&item)) {
        // Tab leads to the item first, and then to its parts.
        container->SetDescendantFocusability(FOCUS_BEFORE_DESCENDANTS);
    }
    if (itemTransition_.Forget(&item)) {
        // The component was still a child, to animate a removal.
        RunHostCode([&] { RemoveComponentInLayout(&item); });
    }
    item.GetDestroyNotificator().AddDestroyListener(this);
    cache_.Put({position, &item, GetIdAt(position)});
    RunHostCode([&] { OnItemPositionChanged(item, position); });
    return AddAsChild(GetCachedComponent(position));
}

UIComponent* UIBaseDataComponent::AddAsChild(UIComponent* component) {
    if (component == nullptr || component->IsBeingDestroyed()) {
        return nullptr;
    }
    if (component->GetParent() != this && !IsRunningHostCode()) {
        // Where items overlap, a touch goes to the later one, which therefore has to be on top. The
        // boundary lines are above all items, whose soft edges would fade them.
        const auto isAbove = [&](const Position2Component& entry) {
            return entry.component != nullptr && entry.component->GetParent() == this &&
                   entry.position > GetCachedComponentPosition(component);
        };
        const auto next = std::ranges::find_if(GetItems(), isAbove);
        const UIComponent* const above =
            next != GetItems().end() ? next->component : boundary_.Get(0);
        const int index = above != nullptr ? IndexOfChild(above) : -1;
        RunHostCode([&] {
            if (AddComponent(component, index, /*config=*/nullptr) && !IsEnabled()) {
                component->SetEnabled(false);  // it was no child when the others were disabled
            }
        });
    }
    return component->GetParent() == this ? component : nullptr;
}

void UIBaseDataComponent::SortLayers() {
    std::vector<UIComponent*> items;
    for (const Position2Component& entry : GetItems()) {
        if (entry.component != nullptr && entry.component->GetParent() == this) {
            items.push_back(entry.component);
        }
    }
    // An item under the finger stays above all others.
    std::ranges::stable_partition(items, [this](auto* item) { return !IsBeingReordered(*item); });
    const auto layerOf = [this](const UIComponent* item) {
        return GetContentLayerGroup().GetChildIndex(item->GetLayerGroup());
    };
    if (!std::ranges::is_sorted(items, {}, layerOf)) {
        std::ranges::for_each(items, [this](UIComponent* item) { BringChildToFront(item); });
    }
}

// Releasing items. --------------------------------------------------------------------------------

void UIBaseDataComponent::ClearItems() {
    itemTransition_.End();
    pendingScroll_.step.reset();
    pendingScroll_.offsetFromOrigin.reset();
    geometry_.Clear();
    laidOutBase_ = NONE;
    window_.ReleaseFillItems(/*firstVisible=*/0);  // forgets them, and moves nothing
    ReleaseItems(0, NONE);
    ReleaseKeptItems(/*all=*/true);
    DeleteBoundaries();
}

void UIBaseDataComponent::ReleaseIrrelevantItems() {
    const size_t start = window_.GetLoadedStart();
    const size_t end = window_.GetLoadedEnd();
    if (end == 0) {  // the last load has asked for no item
        return;
    }
    if (end <= start) {
        LogWarn("%s nextItemPos_ <= startPosition_", __PRETTY_FUNCTION__);
        return;
    }
    const bool hadFocus = GetFocusedChild() != nullptr;
    KeepItemsInUse();
    ReleaseItems(0, start);
    ReleaseItems(end, NONE);
    if (hadFocus && IsFocusFree(*this)) {
        // The crown scrolls the list only while the focus is in it.
        WindowFocus::Give(*this, FocusCause::SUCCESSOR);
    }
}

void UIBaseDataComponent::ReleaseItems(size_t from, size_t to) {
    while (const auto item = cache_.TakeOut(from, to)) {
        ReleaseItemComponent(*item);
    }
}

void UIBaseDataComponent::ReleaseItemComponent(Position2Component entry) {
    if (entry.component == nullptr) {
        LogDebug("%s, component with pos %zu is null", __func__, entry.position);
        return;
    }
    RunHostCode([&] {
        const bool isDragSource = IsDragSource(*entry.component);
        MoveFocusPlacesToContainer(*this, *entry.component);
        RemoveComponentInLayout(entry.component);
        if (!IsEnabled()) {
            entry.component->SetEnabled(true);  // SetEnabled of the list no longer reaches it
        }
        if (!isDragSource) {
            CancelGestures(*entry.component);
            ReleaseComponent(entry.position, entry.component);
            return;
        }
        // A drag and drop needs its source until it ends. The component may show an item again by
        // then.
        CallWhenDragEnds([list = SharedDataPointer<UIComponent>(this), this,
                          position = entry.position,
                          item = SharedDataPointer<UIComponent>(entry.component)] {
            if (list && item && GetCachedComponentPosition(item.Get()) == NONE) {
                ReleaseComponent(position, item.Get());
            }
        });
    });
}

void UIBaseDataComponent::OnDestroy(const UIComponent* component) {
    for (const Position2Component& entry : GetItems()) {
        LogDebug("%s position= %zu, second= %p", __PRETTY_FUNCTION__, entry.position,
                 static_cast<void*>(entry.component));
    }
    cache_.Forget(component);
    itemTransition_.Forget(component);
}

// Items in use. -----------------------------------------------------------------------------------

bool UIBaseDataComponent::IsInUse(UIComponent& item) {
    return IsUserTypingIn(item) || (IsTouchedOrPressed(item) && !IsDragSource(item)) ||
           (pendingScroll_.scrollToFocus && &item == FindItemAround(FindFocusHolder(*this)));
}

bool UIBaseDataComponent::IsBeingReordered(const UIComponent& item) const {
    return item.IsLongPressActive() && !IsDragSource(item);
}

void UIBaseDataComponent::KeepItemsInUse() {
    ReleaseKeptItems(/*all=*/false);
    for (const Position2Component& entry : std::vector(GetItems())) {
        UIComponent* item = entry.component;
        if (item == nullptr || window_.HasRequested(entry.position) || !IsInUse(*item)) {
            continue;
        }
        cache_.Keep(entry);
        if (!IsBeingReordered(*item)) {
            // Move it out of view. Twice its length leaves room for its shadow.
            const int length = GetMainAxis().Length(item->GetRect());
            item->SetPosition(GetMainAxis().Join(-2 * length, 0));
        }
    }
}

void UIBaseDataComponent::ReleaseKeptItems(bool all) {
    while (const auto item = cache_.TakeKept(
               [&](const auto& kept) { return all || !IsInUse(*kept.component); })) {
        ReleaseItemComponent(*item);
    }
}

void UIBaseDataComponent::KeepReorderedItemsInPlace(const std::function<void()>& layOut) {
    std::vector<std::pair<SharedDataPointer<UIComponent>, Vector2<int>>> reordered;
    for (const auto* items : {&GetItems(), &cache_.GetKept()}) {
        for (const Position2Component& entry : *items) {
            if (entry.component != nullptr && IsBeingReordered(*entry.component)) {
                reordered.emplace_back(entry.component, entry.component->GetContentPosition());
            }
        }
    }
    layOut();
    for (const auto& [item, position] : reordered) {
        if (item) {
            item->SetContentPosition(position.x, position.y);
        }
    }
}

void UIBaseDataComponent::AfterUpdate() {
    UIComponentContainer::AfterUpdate();
    // The user may go on typing in a kept item, although it is out of view. Enter works there only
    // if the item counts as shown, which this call sees to.
    for (const Position2Component& item : std::vector(cache_.GetKept())) {
        item.component->AfterUpdate();
    }
}

}  // namespace KIVO::QOR
