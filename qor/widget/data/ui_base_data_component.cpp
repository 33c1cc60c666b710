// The provider, the window of its items, the lines between them, and the focus among them.
#include "qor/widget/data/ui_base_data_component.h"

#include <algorithm>
#include <climits>
#include <ranges>
#include <utility>

#include "base/logger.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/focus_pace.h"
#include "qor/component/focus_place.h"
#include "qor/component/item_gestures.h"
#include "qor/component/sought_part.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout_config.h"
#include "qor/layout/ui_directional_layout_manager.h"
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
    const DragMode dragMode = orientation == 0 ? DragMode::HORIZONTAL : DragMode::VERTICAL;
    UILayoutManager* manager = GetLayoutManager();
    if (manager != nullptr && orientation == GetOrientation() && dragMode == GetDragMode()) {
        return;
    }
    pendingScrollItem_ = NONE;
    StopScroll();
    scrollPosition_ = {};
    ClearItems();
    SetDragMode(dragMode);
    if (manager != nullptr) {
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
    item->ForgetFrame();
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
    if (hadFocus && !HasFocus()) {
        TakeLostFocus();  // or the crown, which turns the list, would stop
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

// Focus. ------------------------------------------------------------------------------------------

UIComponent* UIBaseDataComponent::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (side == FOCUS_OUT || side == FOCUS_IN) {
        return side == FOCUS_IN ? focused : nullptr;
    }
    if (focused == this) {
        return FindFocusInView(side);
    }
    if (!HasChild(focused)) {
        return side == FOCUS_PREVIOUS ? FindFocusFromBehind() : nullptr;
    }
    UIComponent* item = FindItemAround(focused);
    if (item != nullptr && BringKeptBack(*item)) {
        focusScrollPending_ = true;
        return focused;
    }
    const bool isDirection = side <= FOCUS_DOWN;
    const bool isAcross =
        isDirection && GetMainAxis().IsVertical() != (side == FOCUS_UP || side == FOCUS_DOWN);
    if (!isDirection && item != nullptr) {
        const std::vector<UIComponent*> order = GetTabOrder(*item, side, focused);
        const auto place = std::ranges::find(order, focused);
        if (place != order.end() && place + 1 != order.end()) {
            return *(place + 1);
        }
    } else if (item != focused && item != nullptr) {
        auto& container = static_cast<UIComponentContainer&>(*item);
        UIComponent* inside = container.FindNearestFocusableComponent(focused, side);
        if (inside != nullptr || isAcross) {
            return inside;
        }
    }
    if (isAcross && QorDynamicCast<UIDirectionalLayoutManager>(GetLayoutManager()) != nullptr) {
        return nullptr;  // it has one lane
    }
    const FocusPlace place = item != nullptr ? FocusPlace(*item) : FocusPlace();
    for (UIComponent* from = item;;) {
        UIComponent* next = FindNearestComponent(from, side);
        if (next == nullptr) {
            // The next layout may take it further, or an item that takes no focus comes into view.
            const bool stays = pendingFocusItem_ != NONE ||
                               (from != item && isDirection && ShowBeside(*item, *from));
            // What has been switched off can't hold the focus until then.
            UIComponent* const holder = focused->CanTakeFocus() ? focused : this;
            return stays ? holder : nullptr;
        }
        if (next == from || next == item) {
            return IsInSmartWindow() ? next : nullptr;
        }
        const std::vector<UIComponent*> order =
            isDirection ? std::vector<UIComponent*>() : GetTabOrder(*next, side);
        if (UIComponent* target = !order.empty() ? order.front() : place.FindIn(*next)) {
            return isDirection && target != next ? FindFirstOnWay(*focused, *next, *target, side)
                                                 : target;
        }
        from = next;
    }
}

UIComponent* UIBaseDataComponent::FindFirstOnWay(UIComponent& focused, UIComponent& item,
                                                 UIComponent& target, FocusSide side) {
    GetSceneRoot()->Update();  // the item may have come since the last frame
    const RectT<int> place = GetRectForFocus(target);
    UIComponent* first = nullptr;
    for (UIComponent* each : GetTabOrder(item, FOCUS_NEXT)) {
        if (!target.IsDescendantOf(each) && IsOverlap(place, GetRectForFocus(*each), side)) {
            UpdateNearestCandidateComponent(first, focused, each, side);
        }
    }
    return first != nullptr ? first : &target;
}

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
    return forward != IsLayoutRtl() ? FOCUS_RIGHT : FOCUS_LEFT;
}

UIComponent* UIBaseDataComponent::FindFocusInView(FocusSide side) {
    const bool isForward = side == FOCUS_NEXT || side == GetSideInOrder(FOCUS_NEXT);
    if (!isForward && side != FOCUS_PREVIOUS && side != GetSideInOrder(FOCUS_PREVIOUS)) {
        return nullptr;
    }
    const RectT<int> view(0, 0, GetContentWidth(), GetContentHeight());
    UIComponent* found = nullptr;
    for (size_t i = 0; i < GetItemCount() && (found == nullptr || !isForward); ++i) {
        UIComponent* item = GetItemAt(i);
        if (item != nullptr && IsMostlyInView(view, item->GetRect())) {
            const std::vector<UIComponent*> order =
                GetTabOrder(*item, isForward ? FOCUS_NEXT : FOCUS_PREVIOUS);
            found = !order.empty() ? order.front() : found;
        }
    }
    const bool isArrow = side != FOCUS_NEXT && side != FOCUS_PREVIOUS;
    return found == nullptr && isArrow && IsFocused() && ShowFurther(isForward) ? this : found;
}

bool UIBaseDataComponent::ShowFurther(bool isForward) {
    const std::vector<Position2Component>& items = GetItems();
    if (items.empty() || (isForward ? IsAtEnd() : IsAtStart())) {
        return false;
    }
    StopScroll();
    const LayoutAxis axis = GetMainAxis();
    if (GetCentralScrollMode()) {
        const auto centre = std::ranges::min_element(items, {}, [&](const auto& item) {
            const size_t index = geometry_.IndexOf(item.position);
            return index != NONE ? std::abs(axis.Of(GetClosestToCenterComponentDistance(index)))
                                 : INT_MAX;
        });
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
    const int way = GetWayToNextView(axis, {scrollPosition_.x, scrollPosition_.y, size.x, size.y},
                                     places, isForward);
    flinging_ = true;  // through as many windows as it takes
    lastScrollerPosition_ = scrollPosition_;
    const FocusPace pace(*this, scroller_);
    scroller_.Settle(scrollPosition_, axis.Join(way, 0));
    return true;
}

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
    pendingFocusItem_ = count;
    pendingFocusSide_ = FOCUS_PREVIOUS;
    AwaitFocus();
    return this;
}

void UIBaseDataComponent::PassFocusOn() {
    if (reloadPending_) {
        return;
    }
    const size_t pending = std::exchange(pendingFocusItem_, NONE);
    if (UIComponent* from = GetCachedComponent(pending)) {
        UIComponent* focused = from->HasFocus() ? from->FindFocus() : nullptr;
        (focused != nullptr ? focused : from)->FindRequestNextFocus(pendingFocusSide_);
    } else if (pending == GetTotalCount()) {
        UIComponent* last = FindFocusFromBehind();
        last != nullptr ? last->RequestFocus() : false;
    }
    ScrollAfterReload();
}

void UIBaseDataComponent::TakeLostFocus(UIComponent* heir) {
    const FocusHandover handover;
    for (UIComponent* target : {heir, static_cast<UIComponent*>(this)}) {
        if (target != nullptr && IsFocusFree(*this)) {
            target->RequestFocus();
        }
    }
}

UIComponent* UIBaseDataComponent::FindSamePart(const Position2Component& item,
                                               const FocusPlace& place) const {
    const size_t now = FindItem(item.position, item.id);
    UIComponent* view = now != NONE ? GetCachedComponent(now) : nullptr;
    UIComponent* same = view != nullptr ? place.FindCounterpart(*view) : nullptr;
    return same != nullptr && same->IsFocusable() ? same : nullptr;
}

UIComponent* UIBaseDataComponent::FindHeir(const Position2Component& item,
                                           const FocusPlace& place) const {
    const size_t now = FindItem(item.position, item.id);  // it may only have a new component
    const size_t count = GetItemCount();
    const size_t after = count - window_.LowerBound(now != NONE ? now : item.position);
    UIComponent* target = nullptr;
    for (size_t n = 0; n < count && target == nullptr; ++n) {  // what comes after, then before
        UIComponent* neighbour = GetItemAt(n < after ? count - after + n : count - 1 - n);
        target = neighbour != nullptr ? place.FindIn(*neighbour) : nullptr;
    }
    // A text that nobody has chosen is not to receive what is typed.
    return target != nullptr && !target->isCurrentViewEditable() ? target : nullptr;
}

bool UIBaseDataComponent::ShowBeside(UIComponent& focusedItem, UIComponent& item) {
    if (GetCentralScrollMode()) {
        return false;  // the focused one stays in the centre
    }
    SoughtPart part(item);
    part.RiseTo(*this);
    const Vector2<int> way = AlongScrollAxes(part.GetWay());
    const RectT<int> window = part.GetWindow();
    const RectT<int> moved(SumOf(window.x, way.x), SumOf(window.y, way.y), window.width,
                           window.height);
    // A text that can be edited comes back into view with each key, and would push the item out.
    const bool stays = IsTypedIn(focusedItem) ? moved.Contains(focusedItem.GetRect())
                                              : moved.Overlaps(focusedItem.GetRect());
    if (way == Vector2<int>() || !stays) {
        return false;
    }
    SmoothScrollTo(scrollPosition_ + Mirror(Vector2<int>(window.x, window.y) + way));
    return true;
}

UIComponent* UIBaseDataComponent::FindNearestComponent(UIComponent* focused, FocusSide side) {
    const size_t position = GetCachedComponentPosition(focused);
    if (position == NONE || focused->GetParent() != this || GetLayoutManager() == nullptr) {
        LogError("focused is null, or parent is wrong, or focused component is not in cache");
        return nullptr;
    }
    const auto [step, shift] = GetLayoutManager()->CalcNextFocusDelta(position, side);
    const size_t target = position + step;
    if (step == 0 || target >= GetTotalCount()) {
        return nullptr;
    }
    if (UIComponent* cached = GetCachedComponent(target)) {
        return ShowAsChild(cached);
    }
    if (window_.HasAskedFor(target)) {
        return nullptr;  // an item without a component, which no other window would bring
    }
    StopScroll();
    if (UpdateHolder(std::max<int64_t>(static_cast<int64_t>(window_.GetHolder()) + shift, 0),
                     false)) {
        pendingFocusItem_ = position;
        pendingFocusSide_ = side;
        AwaitFocus();
    }
    return nullptr;
}

}  // namespace KIVO::QOR
