// The provider, the window of its items, and the lines between them.
#include "qor/widget/data/ui_base_data_component.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "qor/component/item_gestures.h"
#include "qor/component/window_focus.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

UIBaseDataComponent::UIBaseDataComponent()
    : fadeShape_(std::make_unique<ShapeElement>()), fadeLayer_(std::make_unique<UIElementLayer>()) {
    SetClassName("UIBaseDataComponent");
    ClipScrolledContent();
    SetDragMode(DragMode::VERTICAL);
    SetRotationDeadZoneEnabled(true);
}

UIBaseDataComponent::~UIBaseDataComponent() {
    scrollFinishedCallback_ = nullptr;
    SetOnScrollStateCallback(nullptr);
    SetProvider(nullptr);
    UIBaseDataComponent::SetComponentTransition(nullptr);
    DeleteBoundaries();
}

// The provider. -----------------------------------------------------------------------------------

void UIBaseDataComponent::SetProvider(UIBaseItemProvider* provider) {
    if (provider == provider_) {
        return;
    }
    ResetItems();
    if (UIBaseItemProvider* old = std::exchange(provider_, provider)) {
        old->RemoveDestroyListener(this);
        old->UnregisterDataSetObserverPrivate(*this);
    }
    if (provider != nullptr) {
        provider->AddDestroyListener(this);
        provider->RegisterDataSetObserverPrivate(*this);
        UpdateTotalCount();
        ReloadAt(0);
    }
}

void UIBaseDataComponent::OnDestroy(const UIBaseItemProvider* provider) {
    if (provider == provider_) {
        provider_ = nullptr;
        ResetItems();
    }
}

size_t UIBaseDataComponent::CountItems() const {
    const size_t count = provider_ != nullptr ? provider_->GetCount() : 0;
    return static_cast<ptrdiff_t>(count) < 0 ? 0 : count;
}

void UIBaseDataComponent::UpdateTotalCount() {
    window_.SetCount(CountItems());
}

void UIBaseDataComponent::ResetItems() {
    pendingScroll_ = {};
    itemFocus_.Cancel();
    StopScroll();
    ClearItems();
    window_.Reset();
    scrollPosition_ = overscroll_ = {};
    pendingChanges_.clear();
}

UIComponent* UIBaseDataComponent::TakeComponent(size_t position) {
    return provider_ != nullptr ? provider_->GetComponent(position, nullptr, this) : nullptr;
}

UIComponent* UIBaseDataComponent::TakeChangedComponent(size_t position, UIComponent* old) {
    return provider_ != nullptr ? provider_->GetComponent(position, old, this) : nullptr;
}

void UIBaseDataComponent::ReleaseComponent(size_t /*position*/, UIComponent* component) {
    if (component != nullptr) {
        component->GetDestroyNotificator().RemoveDestroyListener(this);
    }
}

// Finding items. ----------------------------------------------------------------------------------

UIComponent* UIBaseDataComponent::GetItemAt(size_t index) const {
    return index < GetItems().size() ? GetItems()[index].component : nullptr;
}

size_t UIBaseDataComponent::GetItemPos(const UIComponent* component) const {
    return provider_ != nullptr ? GetCachedComponentPosition(component) : NONE;
}

UIComponent* UIBaseDataComponent::GetCachedComponentAt(size_t position) {
    if (!pendingChanges_.empty() && IsAddedToScene() && !IsBusy()) {
        RunChangePass();
    }
    return provider_ != nullptr ? GetCachedComponent(position) : nullptr;
}

UIComponent* UIBaseDataComponent::FindItemAround(UIComponent* part) const {
    while (part != nullptr && part->GetParent() != this) {
        part = part->GetParent();
    }
    return part;
}

size_t UIBaseDataComponent::GetCachedComponentPosition(const UIComponent* component) const {
    const Position2Component* entry = cache_.FindEntry(component);
    return entry != nullptr ? entry->position : NONE;
}

size_t UIBaseDataComponent::GetVirtualIndexOf(const UIComponent* component) {
    const size_t position = GetCachedComponentPosition(component);
    return position != NONE ? boundary_.ToVirtual(cache_.LowerBound(position)) : NONE;
}

// Moving the window. ------------------------------------------------------------------------------

bool UIBaseDataComponent::UpdateHolder(size_t target) {
    if (!window_.MoveTo(target)) {
        return false;
    }
    itemFocus_.Cancel();
    RequestLayout();
    return true;
}

void UIBaseDataComponent::ReloadAt(size_t target) {
    window_.ReloadAt(target);
    RequestLayout();
}

void UIBaseDataComponent::ForceReload() {
    ReleaseFillItems();
    const bool keepsHolder =
        !GetItems().empty() || !geometry_.empty() || pendingScroll_.targetItem != NONE;
    ReloadAt(keepsHolder ? window_.GetHolder() : 0);
    DeleteBoundaries();
}

void UIBaseDataComponent::SetExtraItemsNumber(uint32_t number) {
    if (number == window_.GetExtraItems()) {
        return;
    }
    const size_t holder = window_.GetHolder();
    const bool isLaidOut = !IsReloadPending() && pendingChanges_.empty() && !IsBusy() &&
                           geometry_.Find(holder) != nullptr;
    window_.SetExtraItems(number);
    ForceReload();
    if (isLaidOut) {
        LayOutAgain(holder);
    }
}

void UIBaseDataComponent::SetOrientation(int orientation) {
    pendingScroll_.targetItem = NONE;
    StopScroll();
    scrollPosition_ = {};
    ClearItems();
    SetDragMode(orientation == 0 ? DragMode::HORIZONTAL : DragMode::VERTICAL);
    if (UILayoutManager* manager = GetLayoutManager()) {
        manager->SetOrientation(static_cast<unsigned>(orientation));
    }
    ForceReload();
}

int UIBaseDataComponent::GetOrientation() const {
    const UILayoutManager* manager = GetLayoutManager();
    return manager != nullptr ? static_cast<int>(manager->GetOrientation()) : 0;
}

// Taking items. -----------------------------------------------------------------------------------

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
        cache_.Put(*kept);
        RunHostCode([&] { OnItemPositionChanged(*kept->component, position); });
    }
    if (UIComponent* cached = GetCachedComponent(position)) {
        return ShowAsChild(cached);
    }
    if (const size_t index = cache_.LowerBound(position); index >= GetItems().size()) {
        LogDebug("%s itemIndex is %zu ", __PRETTY_FUNCTION__, index);
    }
    const UIBaseItemProvider* providerBefore = provider_;
    UIComponent* item = nullptr;
    RunHostCode([&] { item = TakeComponent(position); });
    if (item == nullptr) {
        UpdateTotalCount();  // 0 if the host has released its provider
    }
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
    item->MarkUnseen();
    return AdoptItem(position, *item);
}

UIComponent* UIBaseDataComponent::AdoptItem(size_t position, UIComponent& item) {
    if (auto* container = QorDynamicCast<UIComponentContainer>(&item)) {
        container->SetDescendantFocusability(FOCUS_BEFORE_DESCENDANTS);
    }
    if (itemTransition_.Forget(&item)) {
        // The component was still a child, to animate a removal.
        RunHostCode([&] { RemoveComponentInLayout(&item); });
    }
    item.GetDestroyNotificator().AddDestroyListener(this);
    cache_.Put({position, &item, GetIdAt(position)});
    RunHostCode([&] { OnItemPositionChanged(item, position); });
    return ShowAsChild(GetCachedComponent(position));
}

UIComponent* UIBaseDataComponent::ShowAsChild(UIComponent* component) {
    if (component == nullptr || component->IsBeingDestroyed()) {
        return nullptr;
    }
    if (component->GetParent() != this && hostCodeDepth_ == 0) {
        // Where items overlap, a touch goes to the later one, which therefore has to be on top.
        const auto isAbove = [&](const Position2Component& entry) {
            return entry.component != nullptr && entry.component->GetParent() == this &&
                   entry.position > GetCachedComponentPosition(component);
        };
        const auto next = std::ranges::find_if(GetItems(), isAbove);
        const int index = next != GetItems().end() ? IndexOfChild(next->component) : -1;
        RunHostCode([&] {
            if (AddComponent(component, index, nullptr) && !IsEnabled()) {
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
    pendingScroll_.offsetFromHolder.reset();
    geometry_.Clear();
    laidOutBase_ = NONE;
    window_.ReleaseFillItems(0);
    ReleaseItems(0, NONE);
    ReleaseKeptItems(/*all=*/true);
    DeleteBoundaries();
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

void UIBaseDataComponent::ReleaseIrrelevantItems() {
    const size_t start = window_.GetLoadedStart();
    const size_t end = window_.GetLoadedEnd();
    if (end == 0) {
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
        WindowFocus::GiveToSuccessor(*this);
    }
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

bool UIBaseDataComponent::IsBeingReordered(const UIComponent& item) const {
    return item.IsLongPressActive() && !IsDragSource(item);
}

bool UIBaseDataComponent::IsInUse(UIComponent& item) {
    return IsUserTypingIn(item) || (IsTouched(item) && !IsDragSource(item)) ||
           (pendingScroll_.scrollToFocus && &item == FindItemAround(FindFocusHolder(*this)));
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
            // Twice its length leaves room for its shadow, which is not to be in view either.
            const int length = GetMainAxis().Length(item->GetRect());
            item->SetPosition(GetMainAxis().Join(-2 * length, 0));
        }
    }
}

void UIBaseDataComponent::AfterUpdate() {
    UIComponentContainer::AfterUpdate();
    for (const Position2Component& item : std::vector(cache_.GetKept())) {
        item.component->AfterUpdate();  // who types there may go on with any key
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

void UIBaseDataComponent::ReleaseKeptItems(bool all) {
    while (const auto item = cache_.TakeKept(
               [&](const auto& kept) { return all || !IsInUse(*kept.component); })) {
        ReleaseItemComponent(*item);
    }
}

void UIBaseDataComponent::UpdateKeptPositions(const NewPositionGetter& getNewPosition) {
    for (const Position2Component& entry : std::vector(cache_.GetKept())) {
        cache_.Keep({getNewPosition(entry.position, entry.id), entry.component, entry.id});
    }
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
    // The moved items replace those that have been at their new positions.
    while (const auto item = cache_.TakeKept([](const auto&) { return true; })) {
        if (item->position == NONE) {
            ReleaseItemComponent(*item);
            continue;
        }
        ReleaseItems(item->position, item->position + 1);
        cache_.Put(*item);
        RunHostCode([&] { OnItemPositionChanged(*item->component, item->position); });
    }
    // The component of a removed item may show another one next. No click, drag or text that has
    // begun may go on there.
    for (UIComponent* item : removed) {
        RunHostCode([&] { CancelGestures(*item); });
        if (IsUserTypingIn(*item)) {
            item->ClearFocus();
        }
    }
}

bool UIBaseDataComponent::ScrollBackToEdited(UIComponent& child) {
    // A step that waits for the next window may take the child out of view for some layouts.
    return ScrollBackToKeptItem(child) || pendingScroll_.step;
}

bool UIBaseDataComponent::ScrollBackToKeptItem(UIComponent& child) {
    const std::vector<Position2Component>& items = cache_.GetKept();
    const auto kept = std::ranges::find(items, &child, &Position2Component::component);
    if (kept == items.end()) {
        return false;
    }
    const size_t position = kept->position;
    StopScroll();
    size_t holder = position;
    if (position > window_.GetBase()) {
        // The item is to be the last in view. How many others fit before it is an estimate. If that
        // leads to the present window, which has failed to show the item, begin with the item.
        const LayoutAxis axis = GetMainAxis();
        const int lengthBefore =
            axis.Of(GetContentWidth(), GetContentHeight()) - axis.Length(child.GetRect());
        const int itemsBefore = std::max(lengthBefore, 0) / std::max(GetAverageLength(), 1);
        holder -= std::min<size_t>(itemsBefore, holder);
        holder = holder == window_.GetHolder() ? position : holder;
    }
    pendingScroll_.itemToCenter = position;
    ReloadAt(holder);
    return true;
}

// The children. -----------------------------------------------------------------------------------

bool UIBaseDataComponent::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    LogDebug("UIBaseDataComponent::AddComponent this: %p, child: %p", static_cast<void*>(this),
             static_cast<void*>(child));
    LogDebug("UIBaseDataComponent::AddComponent %s", GetDescription());
    return child != nullptr && child != this && child->GetParent() == nullptr &&
           !child->IsAddedToScene() && AddComponent(child, index, config, false);
}

size_t UIBaseDataComponent::GetVirtualChildCount() const {
    return boundary_.CountWithLines(IsLoading() ? GetTotalCount() : GetItemCount());
}

UIComponent* UIBaseDataComponent::GetVirtualChildAt(size_t index) {
    if (index >= GetVirtualChildCount()) {
        return nullptr;
    }
    if (IsLoading() && !holderEnd_ && GetLayoutManager() != nullptr &&
        index >= boundary_.ToVirtual(window_.GetItemsBeforeHolder() + 1)) {
        // The layout manager has measured the holder, and asks for the item after it.
        holderEnd_ = GetMainAxis().Of(GetLayoutManager()->GetRequestedContentSize());
    }
    const size_t ordinal = boundary_.FromVirtual(index);
    if (boundary_.IsLine(index)) {
        return GetBoundaryInstance(ordinal);
    }
    return IsLoading() ? GetProviderItem(ordinal) : ShowAsChild(GetItemAt(ordinal));
}

UIComponent* UIBaseDataComponent::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (side == FOCUS_OUT || side == FOCUS_IN) {
        return side == FOCUS_IN ? focused : nullptr;
    }
    return itemFocus_.Find(focused, side);
}

void UIBaseDataComponent::SetLayoutManager(UILayoutManager* manager) {
    if (manager == GetLayoutManager()) {
        return;
    }
    UIComponentContainer::SetLayoutManager(manager);
    if (GetLayoutManager() != nullptr) {
        return;
    }
    LogDebug("%s layoutManager_ is nullptr %s", __PRETTY_FUNCTION__, GetDescription());
    if (scroller_.IsActive()) {
        StopScroll();
        LogDebug("%s reset scroll animation %s", __PRETTY_FUNCTION__, GetDescription());
    }
}

// Boundary lines. ---------------------------------------------------------------------------------

UIComponent* UIBaseDataComponent::GetBoundaryInstance(size_t index) {
    if (hostCodeDepth_ == 0 && !idle_) {  // only a layout measures and places a new line
        while (boundary_.Get(index) == nullptr) {
            UIComponent* line =
                boundary_.Make(LayoutAxis(GetOrientation() == UILayoutManager::VERTICAL));
            RunHostCode([&] { AddComponent(line, -1, nullptr); });
        }
        boundary_.Get(index)->SetVisibility(VISIBLE);
    }
    return boundary_.Get(index);
}

void UIBaseDataComponent::DeleteBoundaries() {
    for (auto& line : boundary_.TakeAll()) {
        RunHostCode([&] { RemoveComponentInLayout(line.get()); });
        ReleaseOnUiThread(std::move(line));
    }
}

}  // namespace KIVO::QOR
