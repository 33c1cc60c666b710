// The provider of a data container, the moves of its window of items, and the boundary lines.
#include "qor/widget/data/ui_base_data_component.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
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
    // SetProvider stops a running scroll, which must not call the host any more.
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

void UIBaseDataComponent::UpdateTotalCount() {
    window_.SetCount(CountItems());
}

void UIBaseDataComponent::ResetItems() {
    pendingScroll_ = {};
    scrollsToFocus_ = false;  // so that StopScroll loads no items
    StopScroll();
    ClearItems();
    window_.Reset();
    scrollPosition_ = overscroll_ = {};
    pendingChanges_.clear();
}

UIComponent* UIBaseDataComponent::TakeComponent(size_t position) {
    return provider_ != nullptr
               ? provider_->GetComponent(position, /*convertComponent=*/nullptr, this)
               : nullptr;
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
        UpdateAllItems();  // the application expects the present data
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

bool UIBaseDataComponent::MoveWindowTo(size_t target) {
    if (!window_.MoveTo(target)) {
        return false;
    }
    RequestLayout();
    return true;
}

void UIBaseDataComponent::ReloadAt(size_t target) {
    window_.ReloadAt(target);
    RequestLayout();
}

bool UIBaseDataComponent::MoveWindowToward(const Vector2<int>& position) {
    const int excess = GetMainAxis().Of(position - ClampToRange(position));
    if (excess == 0 || geometry_.empty() || pendingScroll_.targetItem != NONE) {
        return false;
    }
    const size_t originItem = window_.GetOriginItem();
    return excess > 0 ? MoveWindowTo(originItem + 1)
                      : originItem > 0 && MoveWindowTo(originItem - 1);
}

size_t UIBaseDataComponent::GetOriginItemForView() const {
    size_t first = geometry_.FindFirstVisible(scrollPosition_);
    if (first == NONE) {
        return window_.GetOriginItem();
    }
    // A scroll to a distant item leaves out those on the way. If this gap is in view, the items on
    // the side of the centre count.
    const LayoutAxis axis = GetMainAxis();
    const int centre = axis.Of(scrollPosition_ + geometry_.GetHalfViewport());
    size_t next = first;
    for (size_t i = geometry_.IndexOf(first);
         i < geometry_.size() && axis.Of(geometry_[i].corner) <= centre; ++i) {
        const size_t position = geometry_[i].position;
        if (position == NONE) {
            continue;
        }
        // An item that the window has requested is only missing because the provider skips it.
        if (position != next && !window_.HasRequested(next)) {
            first = position;
        }
        next = position + 1;
    }
    const bool beginsBefore = axis.Of(geometry_.Find(first)->corner - scrollPosition_) > 0;
    return beginsBefore && geometry_.Find(first - 1) != nullptr ? first - 1 : first;
}

void UIBaseDataComponent::MoveWindowToView() {
    const size_t originItem = GetOriginItemForView();
    if (IsReloadPending() || HasStaleItems() || GetLayoutManager() == nullptr) {
        ReloadAt(originItem);
        return;
    }
    const auto anchor = geometry_.GetAnchor(originItem, scrollPosition_);
    window_.ReloadAt(originItem);
    do {  // after a gap, the window has to begin earlier for the origin item to stay in place
        LoadAndLayOut();
    } while (anchor && MoveWindowToward(geometry_.Restore(*anchor).value_or(scrollPosition_)));
    ShowAnchor(anchor);
}

void UIBaseDataComponent::ReloadForViewport() {
    const bool recenters =
        GetCentralScrollMode() && !IsReloadPending() && pendingScroll_.targetItem == NONE;
    const size_t centre = recenters ? GetCenterItemPosition() : NONE;
    // Request the centring here: LayOutMovedWindow only compares sizes, and the viewport may have
    // its old size again by the next layout.
    pendingScroll_.centerNearest |= recenters;
    ForceReload();
    if (const size_t target = centre != NONE ? centre : pendingScroll_.targetItem; target != NONE) {
        ReloadAt(target);
    }
}

bool UIBaseDataComponent::ScrollBackToKeptItem(UIComponent& child) {
    const std::vector<Position2Component>& keptItems = cache_.GetKept();
    const auto kept = std::ranges::find(keptItems, &child, &Position2Component::component);
    if (kept == keptItems.end()) {
        return false;
    }
    const size_t position = kept->position;
    StopScroll();
    size_t originItem = position;
    if (position > window_.GetBase()) {
        // The item comes after the window, so it is to be the last in view. How many others fit
        // before it is an estimate.
        const LayoutAxis axis = GetMainAxis();
        const int freeLength =
            axis.Of(GetContentWidth(), GetContentHeight()) - axis.Length(child.GetRect());
        const int itemsBefore = std::max(freeLength, 0) / std::max(GetAverageLength(), 1);
        originItem -= std::min<size_t>(itemsBefore, originItem);
        if (originItem == window_.GetOriginItem()) {
            originItem = position;  // the estimate is wrong: this window lacks the item
        }
    }
    pendingScroll_.itemToCenter = position;
    ReloadAt(originItem);
    return true;
}

bool UIBaseDataComponent::ScrollBackToEdited(UIComponent& child) {
    // While the rest of a scroll waits for the next window, the child may be out of view for some
    // layouts. So the caller has to try again.
    return ScrollBackToKeptItem(child) || pendingScroll_.step;
}

void UIBaseDataComponent::ForceReload() {
    ReleaseFillItems();  // loaded in addition, because the data ended before the view was full
    // After ClearItems, the window begins at the first item again.
    const bool keepsOriginItem =
        !GetItems().empty() || !geometry_.empty() || pendingScroll_.targetItem != NONE;
    // A scroll to an item of the present window would not arrive if the next one began in view.
    const bool scrollsInWindow =
        GetRemainingScroll() != Vector2<int>() && !scrollMayMoveWindow_ && !scrollsToFocus_;
    const bool startsInView =
        !IsReloadPending() && pendingScroll_.targetItem == NONE && !scrollsInWindow;
    const size_t start = startsInView ? GetOriginItemForView() : window_.GetOriginItem();
    ReloadAt(keepsOriginItem ? start : 0);
    DeleteBoundaries();
}

void UIBaseDataComponent::SetExtraItemsNumber(uint32_t number) {
    if (number == window_.GetExtraItems()) {
        return;
    }
    const size_t originItem = window_.GetOriginItem();
    const bool isLaidOut = !IsReloadPending() && pendingChanges_.empty() && !IsBusy() &&
                           geometry_.Find(originItem) != nullptr;
    window_.SetExtraItems(number);
    ForceReload();
    if (isLaidOut) {
        LayOutAgain(originItem);  // so that the extra items are there when this call returns
    }
}

void UIBaseDataComponent::SetOrientation(int orientation) {
    pendingScroll_.targetItem = NONE;
    StopScroll();
    scrollPosition_ = overscroll_ = {};
    ClearItems();
    SetDragMode(orientation == UILayoutManager::HORIZONTAL ? DragMode::HORIZONTAL
                                                           : DragMode::VERTICAL);
    if (UILayoutManager* manager = GetLayoutManager()) {
        manager->SetOrientation(static_cast<unsigned>(orientation));
    }
    ForceReload();
}

int UIBaseDataComponent::GetOrientation() const {
    const UILayoutManager* manager = GetLayoutManager();
    return manager != nullptr ? static_cast<int>(manager->GetOrientation())
                              : int{UILayoutManager::HORIZONTAL};
}

// The children. -----------------------------------------------------------------------------------

bool UIBaseDataComponent::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    LogDebug("UIBaseDataComponent::AddComponent this: %p, child: %p", static_cast<void*>(this),
             static_cast<void*>(child));
    LogDebug("UIBaseDataComponent::AddComponent %s", GetDescription());
    return child != nullptr && child != this && child->GetParent() == nullptr &&
           !child->IsAddedToScene() && AddComponent(child, index, config, /*requestLayout=*/false);
}

UIComponent* UIBaseDataComponent::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (side == FOCUS_OUT) {
        return nullptr;
    }
    return side == FOCUS_IN ? focused : itemFocus_.Find(focused, side);
}

RectT<int> UIBaseDataComponent::GetRectForFocus(UIComponent& component) {
    const auto matrixOf = [](const UIComponent& each) -> const SkMatrix& {
        return each.GetLayerGroup().GetGeometory().absMatrix;
    };
    const RectT<int> rect = component.GetRectOnScreen();
    const UIComponent* const item = FindItemAround(&component);
    SkMatrix toItem;
    if (item == nullptr || matrixOf(*item).isTranslate() || !matrixOf(*item).invert(&toItem)) {
        return rect;
    }
    const SkPoint inItem = toItem.mapPoint(matrixOf(component).mapXY(0, 0));
    const Vector2<int> corner = GetLocationOnScreen();
    return {corner.x + GetContentLeft() + item->GetLeft() + TruncToInt(std::round(inItem.x())),
            corner.y + GetContentTop() + item->GetTop() + TruncToInt(std::round(inItem.y())),
            rect.width, rect.height};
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
    if (isUpdatingWindow_ && !IsRunningHostCode()) {  // only a layout measures and places a line
        while (boundary_.Get(index) == nullptr) {
            UIComponent* line =
                boundary_.Make(LayoutAxis(GetOrientation() == UILayoutManager::VERTICAL));
            RunHostCode([&] { AddComponent(line, /*index=*/-1, /*config=*/nullptr); });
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
