// The provider, the window of its items, and the lines between them.
#include "qor/widget/data/ui_base_data_component.h"

#include <algorithm>
#include <climits>
#include <utility>

#include "base/logger.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/item_gestures.h"
#include "qor/component/window_focus.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

/// Of an element that serves as a line: that of its bounds, and without those its own size.
int ThicknessOf(const Element& element, LayoutAxis axis) {
    const int bounded = axis.Length(element.GetBounds());
    return bounded != INT_MAX ? bounded
                              : axis.Of(element.GetOptimalWidth(), element.GetOptimalHeight());
}

}  // namespace

UIBaseDataComponent::UIBaseDataComponent()
    : fadeShape_(std::make_unique<ShapeElement>()), fadeLayer_(std::make_unique<UIElementLayer>()) {
    SetClassName("UIBaseDataComponent");
    CutScrolledContent();
    SetDragMode(DragMode::VERTICAL);
    SetRotationDeadZoneEnabled(true);
    SetupUnifiedNonTouchScroller();
    boundary_.line = std::make_unique<ShapeElement>();
    boundary_.line->SetColor(boundary_.color);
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
        ReadCount();
        UpdateHolder(0, true);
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

void UIBaseDataComponent::ReadCount() {
    window_.SetCount(CountItems());
}

void UIBaseDataComponent::ResetItems() {
    pendingScrollItem_ = pendingFocusItem_ = pendingCenterItem_ = NONE;
    StopScroll();
    ClearItems();
    window_.Reset();
    scrollPosition_ = overscroll_ = {};
    reloadPending_ = changePassPending_ = false;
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
    if (changePassPending_ && IsAddedToScene() && !IsBusy()) {
        RunChangePass();
    }
    return provider_ != nullptr ? GetCachedComponent(position) : nullptr;
}

const UIBaseDataComponent::Position2Component* UIBaseDataComponent::FindEntry(
    const UIComponent* component) const {
    for (const auto* items : {&GetItems(), &kept_}) {
        const auto found = std::ranges::find(*items, component, &Position2Component::component);
        if (component != nullptr && found != items->end()) {
            return &*found;
        }
    }
    return nullptr;
}

UIComponent* UIBaseDataComponent::FindItemAround(UIComponent* part) const {
    while (part != nullptr && part->GetParent() != this) {
        part = part->GetParent();
    }
    return part;
}

size_t UIBaseDataComponent::GetCachedComponentPosition(const UIComponent* component) const {
    const Position2Component* entry = FindEntry(component);
    return entry != nullptr ? entry->position : NONE;
}

size_t UIBaseDataComponent::GetVirtualIndexOf(const UIComponent* component) {
    const size_t position = GetCachedComponentPosition(component);
    return position != NONE ? boundary_.ToVirtual(window_.LowerBound(position)) : NONE;
}

// Moving the window. ------------------------------------------------------------------------------

bool UIBaseDataComponent::UpdateHolder(size_t target, bool force) {
    if (!window_.MoveTo(target, force)) {
        return false;
    }
    if (!force) {  // or else a key still leads on from that item
        pendingFocusItem_ = NONE;
    }
    reloadPending_ = true;
    RequestLayout();
    return true;
}

void UIBaseDataComponent::ForceReload() {
    CorrectOverCount();
    const bool hasPlace = !GetItems().empty() || !geometry_.empty() || pendingScrollItem_ != NONE;
    UpdateHolder(hasPlace ? window_.GetHolder() : 0, true);
    DeleteBoundaries();
}

void UIBaseDataComponent::SetExtraItemsNumber(uint32_t number) {
    if (number == window_.GetExtraItems()) {
        return;
    }
    const size_t holder = window_.GetHolder();
    const bool laidOut =
        !reloadPending_ && !changePassPending_ && !IsBusy() && geometry_.Find(holder) != nullptr;
    window_.SetExtraItems(number);
    ForceReload();
    if (laidOut) {
        LayOutAgain(true, holder);
    }
}

void UIBaseDataComponent::SetOrientation(int orientation) {
    pendingScrollItem_ = NONE;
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
    const size_t position = provider_ != nullptr ? window_.Ask(n) : NONE;
    return position != NONE ? GetItemComponent(position) : nullptr;
}

UIComponent* UIBaseDataComponent::GetItemComponent(size_t position) {
    if (position >= GetTotalCount()) {
        LogWarn("UIBaseDataComponent::%s, the null result at incorrect %zu, total=%zu", __func__,
                position, GetTotalCount());
        return nullptr;
    }
    PutKeptItemsBack(position, position + 1);
    if (UIComponent* cached = GetCachedComponent(position)) {
        return ShowAsChild(cached);
    }
    if (const size_t index = window_.LowerBound(position); index >= GetItems().size()) {
        LogDebug("%s itemIndex is %zu ", __PRETTY_FUNCTION__, index);
    }
    const UIBaseItemProvider* asked = provider_;
    UIComponent* item = nullptr;
    CallOut([&] { item = TakeComponent(position); });
    if (item == nullptr) {
        ReadCount();  // a provider that the host has let go has nothing more to give
    }
    if (item == nullptr || GetCachedComponentPosition(item) != NONE ||
        (item->GetParent() != nullptr && item->GetParent() != this)) {
        LogWarn("UIBaseDataComponent::the null item at %zu", position);
        return nullptr;
    }
    if (provider_ != asked || position >= GetTotalCount()) {  // the data has gone meanwhile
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
    for (auto* items : {&removed_, &leaving_}) {
        if (std::erase_if(*items, [&](const auto& entry) { return entry.component == &item; })) {
            CallOut([&] { RemoveComponentInLayout(&item); });  // it is shown whole again
        }
    }
    item.GetDestroyNotificator().AddDestroyListener(this);
    window_.Put({position, &item, GetIdAt(position)});
    CallOut([&] { OnItemPositionChanged(item, position); });
    return ShowAsChild(GetCachedComponent(position));
}

UIComponent* UIBaseDataComponent::ShowAsChild(UIComponent* component) {
    if (component == nullptr || component->IsBeingDestroyed()) {
        return nullptr;
    }
    if (component->GetParent() != this && callsOut_ == 0) {
        // Where items overlap, the later ones are on top, as touches expect.
        const auto isAbove = [&](const Position2Component& entry) {
            return entry.component != nullptr && entry.component->GetParent() == this &&
                   entry.position > GetCachedComponentPosition(component);
        };
        const auto next = std::ranges::find_if(GetItems(), isAbove);
        const int index = next != GetItems().end() ? IndexOfChild(next->component) : -1;
        CallOut([&] {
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
    std::ranges::stable_partition(items, [this](auto* item) { return !IsCarriedAlong(*item); });
    const auto layerOf = [this](const UIComponent* item) {
        return GetContentLayerGroup().GetChildIndex(item->GetLayerGroup());
    };
    if (!std::ranges::is_sorted(items, {}, layerOf)) {
        std::ranges::for_each(items, [this](UIComponent* item) { BringChildToFront(item); });
    }
}

// Giving them back. -------------------------------------------------------------------------------

void UIBaseDataComponent::ClearItems() {
    EndItemTransition();
    pendingDragDelta_.reset();
    pendingOffset_.reset();
    geometry_.Clear();
    laidOutBase_ = NONE;
    window_.DropFilling(0);
    ReleaseItems(0, NONE);
    ReleaseKeptItems(true);
    DeleteBoundaries();
}

void UIBaseDataComponent::ReleaseItems(size_t from, size_t to) {
    while (const auto item = window_.TakeOut(from, to)) {
        ReleaseItemComponent(*item);
    }
}

void UIBaseDataComponent::ReleaseItemComponent(Position2Component entry) {
    if (entry.component == nullptr) {
        LogDebug("%s, component with pos %zu is null", __func__, entry.position);
        return;
    }
    CallOut([&] {
        const bool isCarried = IsCarried(*entry.component);
        TakeFocusOrigin(*this, *entry.component);
        RemoveComponentInLayout(entry.component);
        if (!IsEnabled()) {
            entry.component->SetEnabled(true);  // it will not hear when the others are enabled
        }
        if (!isCarried) {
            CancelGestures(*entry.component);
            ReleaseComponent(entry.position, entry.component);
            return;
        }
        AfterDrop([list = SharedDataPointer<UIComponent>(this), this, position = entry.position,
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
    KeepHeldItems();
    ReleaseItems(0, start);
    ReleaseItems(end, NONE);
    if (hadFocus && IsFocusFree(*this)) {
        WindowFocus::HandTo(*this);  // or the crown, which turns the list, would stop
    }
}

void UIBaseDataComponent::OnDestroy(const UIComponent* component) {
    for (const Position2Component& entry : GetItems()) {
        LogDebug("%s position= %zu, second= %p", __PRETTY_FUNCTION__, entry.position,
                 static_cast<void*>(entry.component));
    }
    window_.Forget(component);
    for (auto* items : {&kept_, &removed_, &leaving_}) {
        std::erase_if(*items, [=](const auto& entry) { return entry.component == component; });
    }
}

// Held items. -------------------------------------------------------------------------------------

bool UIBaseDataComponent::IsCarriedAlong(const UIComponent& item) const {
    return item.IsLongPressActive() && !IsCarried(item);
}

bool UIBaseDataComponent::IsHeld(UIComponent& item) const {
    return IsTypedIn(item) || (IsTouched(item) && !IsCarried(item)) ||
           (focusScrollPending_ && item.HasFocus());
}

std::optional<UIBaseDataComponent::Position2Component> UIBaseDataComponent::TakeKeptItem(
    const Test& test) {
    const auto found = std::ranges::find_if(kept_, test);
    if (found == kept_.end()) {
        return std::nullopt;
    }
    const Position2Component item = *found;
    kept_.erase(found);
    return item;
}

void UIBaseDataComponent::KeepHeldItems() {
    ReleaseKeptItems(false);
    for (const Position2Component& entry : std::vector(GetItems())) {
        UIComponent* item = entry.component;
        if (item == nullptr || window_.HasAskedFor(entry.position) || !IsHeld(*item)) {
            continue;
        }
        window_.TakeOut(*item);
        kept_.push_back(entry);
        if (!IsCarriedAlong(*item)) {
            const int length = GetMainAxis().Length(item->GetRect());
            item->SetPosition(GetMainAxis().Join(-2 * length, 0));  // nor is its shadow in view
        }
    }
}

void UIBaseDataComponent::KeepCarriedItems(const std::function<void()>& layOut) {
    std::vector<std::pair<SharedDataPointer<UIComponent>, Vector2<int>>> carried;
    for (const auto* items : {&GetItems(), &std::as_const(kept_)}) {
        for (const Position2Component& entry : *items) {
            if (entry.component != nullptr && IsCarriedAlong(*entry.component)) {
                carried.emplace_back(entry.component, entry.component->GetContentPosition());
            }
        }
    }
    layOut();
    for (const auto& [item, place] : carried) {
        if (item) {
            item->SetContentPosition(place.x, place.y);
        }
    }
}

void UIBaseDataComponent::PutKeptItemsBack(size_t from, size_t to) {
    while (const auto item = TakeKeptItem(
               [=](const auto& kept) { return kept.position >= from && kept.position < to; })) {
        window_.Put(*item);
        CallOut([&] { OnItemPositionChanged(*item->component, item->position); });
    }
}

void UIBaseDataComponent::ReleaseKeptItems(bool all) {
    while (const auto item =
               TakeKeptItem([&](const auto& kept) { return all || !IsHeld(*kept.component); })) {
        ReleaseItemComponent(*item);
    }
}

void UIBaseDataComponent::FollowHeldItems(const WhereTo& whereTo) {
    for (Position2Component& entry : kept_) {
        entry.position = whereTo(entry.position, entry.id);
    }
    std::vector<UIComponent*> gone;
    const UIComponent* lost = FindItemAround(FindFocusOrigin(*this));
    for (const Position2Component& entry : std::vector(GetItems())) {
        UIComponent* item = entry.component;
        if (item == nullptr || !(item == lost || item->HasFocus() || IsHeld(*item))) {
            continue;
        }
        const size_t now = whereTo(entry.position, entry.id);
        if (now == NONE) {
            gone.push_back(item);
        } else if (now != entry.position) {
            window_.TakeOut(*item);
            kept_.push_back({now, item, entry.id});
        }
    }
    while (const auto item = TakeKeptItem([](const auto&) { return true; })) {
        if (item->position == NONE) {
            ReleaseItemComponent(*item);
            continue;
        }
        ReleaseItems(item->position, item->position + 1);
        window_.Put(*item);
        CallOut([&] { OnItemPositionChanged(*item->component, item->position); });
    }
    for (UIComponent* item : gone) {  // another one takes its place, and nothing that was begun
        CallOut([&] { CancelGestures(*item); });
        if (IsTypedIn(*item)) {
            item->ClearFocus();
        }
    }
}

bool UIBaseDataComponent::BringBack(UIComponent& child) {
    // A step that waits for its window may take the child out of view for some layouts.
    return BringKeptBack(child) || pendingDragDelta_;
}

bool UIBaseDataComponent::BringKeptBack(UIComponent& child) {
    const auto kept = std::ranges::find(kept_, &child, &Position2Component::component);
    if (kept == kept_.end()) {
        return false;
    }
    const size_t position = kept->position;
    StopScroll();
    size_t holder = position;
    if (position > window_.GetBase()) {
        // It is to be the last in view. That is a guess, which is not made twice.
        const LayoutAxis axis = GetMainAxis();
        const int room =
            axis.Of(GetContentWidth(), GetContentHeight()) - axis.Length(child.GetRect());
        const int before = std::max(room, 0) / std::max(GetAverageLength(), 1);
        holder -= std::min<size_t>(before, holder);
        holder = holder == window_.GetHolder() ? position : holder;
    }
    pendingCenterItem_ = position;
    UpdateHolder(holder, true);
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
        holderEnd_ = GetMainAxis().Of(GetLayoutManager()->GetRequestedContentSize());
    }
    const size_t ordinal = boundary_.FromVirtual(index);
    if (boundary_.IsLine(index)) {
        return GetBoundaryInstance(ordinal);
    }
    return IsLoading() ? GetProviderItem(ordinal) : ShowAsChild(GetItemAt(ordinal));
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

void UIBaseDataComponent::SetBoundarySwitch(bool on) {
    if (std::exchange(boundary_.between, on) != on) {
        ForceReload();
    }
}

void UIBaseDataComponent::SetHeaderBoundarySwitch(bool on) {
    if (std::exchange(boundary_.header, on) != on) {
        ForceReload();
    }
}

void UIBaseDataComponent::SetFooterBoundarySwitch(bool on) {
    if (std::exchange(boundary_.footer, on) != on) {
        ForceReload();
    }
}

void UIBaseDataComponent::SetBoundary(Element* element) {
    if (element != GetBoundary()) {
        boundary_.custom = element;
        ForceReload();
    }
}

Element* UIBaseDataComponent::GetBoundary() const {
    return boundary_.custom.Get();
}

void UIBaseDataComponent::SetBoundaryColor(const Colors::RgbColor& color) {
    if (color == boundary_.color) {
        return;
    }
    boundary_.color = color;
    boundary_.line->SetColor(color);
    if (!boundary_.custom) {
        ForceReload();
    }
}

void UIBaseDataComponent::SetBoundaryThickness(uint32_t thickness) {
    if (std::exchange(boundary_.thickness, thickness) != thickness && !boundary_.custom) {
        ForceReload();
    }
}

UIComponent* UIBaseDataComponent::GetBoundaryInstance(size_t index) {
    auto& lines = boundary_.components;
    if (callsOut_ > 0 || idle_) {  // only a pass would measure and place a new one
        return index < lines.size() ? lines[index].get() : nullptr;
    }
    const LayoutAxis axis(GetOrientation() == UILayoutManager::VERTICAL);
    while (lines.size() <= index) {
        Element* custom = GetBoundary();
        const int thickness =
            custom != nullptr ? ThicknessOf(*custom, axis) : SaturatedInt(boundary_.thickness);
        const Vector2<int> size =
            axis.Join<int>(thickness == INT_MAX ? MATCH_PARENT : thickness, MATCH_PARENT);
        UIDirectionalLayoutConfig config(size.x, size.y);
        UIComponent* line = lines.emplace_back(std::make_unique<UIComponent>()).get();
        line->SetBackground(custom != nullptr ? custom : boundary_.line.get());
        line->SetFocusable(0);
        CallOut([&] { AddComponent(line, -1, &config); });
    }
    lines[index]->SetVisibility(VISIBLE);
    return lines[index].get();
}

void UIBaseDataComponent::HideUnusedBoundaries() {
    const size_t used = boundary_.CountWithLines(GetItemCount()) - GetItemCount();
    for (size_t i = used; i < boundary_.components.size(); ++i) {
        boundary_.components[i]->SetVisibility(INVISIBLE);
    }
}

void UIBaseDataComponent::DeleteBoundaries() {
    for (auto& line : std::exchange(boundary_.components, {})) {
        CallOut([&] { RemoveComponentInLayout(line.get()); });
        ReleaseOnUiThread(std::move(line));
    }
}

}  // namespace KIVO::QOR
