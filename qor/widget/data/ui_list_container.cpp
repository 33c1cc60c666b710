#include "qor/widget/data/ui_list_container.h"

#include <algorithm>
#include <climits>
#include <ranges>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/accessibility/barrierfree_delegate.h"
#include "qor/animation/view_property_animator.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

using WeakComponent = SharedDataPointer<UIComponent>;

constexpr long REORDER_DURATION = 120;  // milliseconds
constexpr float ROTATION_SENSITIVITY = 0.6f;

Vector2<int> PlaceOf(const UIComponent& component) {
    return {component.GetLeft(), component.GetTop()};
}

/// Returns whether any part of an item is in the viewport, on one axis. An item whose end is too
/// large for an int counts as out of view: callers may rely on it.
bool Overlaps(int start, int size, int viewport) {
    const int64_t end = int64_t{start} + size;
    return end > 0 && end <= INT_MAX && start < viewport;
}

bool Covers(int start, int size, int point) {
    return start <= point && point <= int64_t{start} + size;
}

/// Returns the new position of an item after another one has moved between these positions. NONE
/// stays NONE.
size_t GetPositionAfterMove(size_t position, size_t from, size_t to) {
    if (position == UIListContainer::NONE) {
        return position;
    }
    // The items between the two positions move by one.
    if (to <= position && position < from) {
        return position + 1;
    }
    return from < position && position <= to ? position - 1 : position;
}

}  // namespace

class UIListContainer::ItemBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit ItemBarrierfreeDelegate(UIListContainer& list) : list_(&list) {}

    void InitBarrierfreeNodeInfo(UIComponent& component, BarrierfreeNodeInfo& info) override {
        component.InitBarrierfreeNodeInfoImpl(info);
        const auto* list = static_cast<UIListContainer*>(list_.Get());
        if (list != nullptr && list->GetCachedComponentPosition(&component) != NONE) {
            list->InitBarrierfreeNodeInfoItem(component, info);
        }
    }

private:
    WeakComponent list_;
};

UIListContainer::UIListContainer()
    : itemDelegate_(std::make_shared<ItemBarrierfreeDelegate>(*this)) {
    SetClassName("UIListContainer");
    SetClickable(true);
    SetLongClickable(true);
    SetRotationSensitivity(ROTATION_SENSITIVITY);
    onTextChanged_ = [this](const std::u16string& text, uint32_t, uint32_t, int) {
        SetFilterText(text);
    };
    dragAnimator_.SetStopCallback([this] {
        SuppressTransition();
        SortLayers();  // the dropped item is still on top
        RequestUpdateOfAllItems();
    });
}

UIListContainer::~UIListContainer() {
    dragAnimator_.Stop();
    ClearSelection();
    // Releases the items while the members exist that their callbacks use.
    SetOnScrollFinishedCallback(nullptr);
    SetProvider(nullptr);
}

// The items. --------------------------------------------------------------------------------------

bool UIListContainer::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    if (!UIBaseDataComponent::AddComponent(child, index, config)) {
        return false;
    }
    child->SetBarrierfreeDelegate(itemDelegate_);
    return true;
}

void UIListContainer::OnItemPositionChanged(UIComponent& item, size_t position) {
    const auto forwardTo = [list = WeakComponent(this), this](auto handler) {
        return [list, this, handler](const auto& info) {
            // Ignores the event while the items still move to their places after a drop, and if the
            // gesture has ended only because the list removes or changes the item.
            if (list && !dragAnimator_.IsRunning() && !IsRunningHostCode() &&
                GetPresentPosition(info.component) != NONE) {
                (this->*handler)(info);
            }
        };
    };
    item.SetOnTapUpCallback(forwardTo(&UIListContainer::OnItemTapUp));
    item.SetClickable(true);
    if (IsLongClickable()) {
        item.SetOnLongPressCallbacks(
            /*longPress=*/nullptr, forwardTo(&UIListContainer::OnItemLongPressStart),
            forwardTo(&UIListContainer::OnItemLongPressMove),
            forwardTo(&UIListContainer::OnItemLongPressEnd), /*up=*/nullptr);
        item.SetLongClickable(true);
    }
    item.SetSelected(position == selectedPosition_);
}

void UIListContainer::AfterAddToScene(UISceneManager* manager) {
    UIBaseDataComponent::AfterAddToScene(manager);
    if (IsInSmartWindow()) {  // there, the list comes before its items in the order of focus
        SetDescendantFocusability(FOCUS_BEFORE_DESCENDANTS);
    }
}

void UIListContainer::BringChildToPosition(UIComponent* child, int index) {
    if (child == nullptr) {
        LogError("UIListContainer::BringChildToPosition: component param == nullptr");
        return;
    }
    if (child->GetParent() != this) {
        return;
    }
    UILayerGroup& group = GetContentLayerGroup();
    group.DeleteChild(child->GetLayerGroup());
    group.InsertChild(child->GetLayerGroup(), index);
    group.SetRenderDirtyRecursive();
    RequestLayout();
    Invalidate();
}

void UIListContainer::SetFilterText(const std::u16string& text) {
    filterText_ = text;
    if (GetProvider() != nullptr && filterEnabled_) {
        GetProvider()->Filter(text);
    }
}

void UIListContainer::UpdateStoredPositions(const NewPositionGetter& getNewPosition) {
    StoreSelection(getNewPosition(selectedPosition_, selectedId_));
    ShowSelection();
}

void UIListContainer::OnDataReported() {
    dragAnimator_.Stop();
    dragAnimator_.Clear();
}

// Visible items. ----------------------------------------------------------------------------------

bool UIListContainer::IsItemVisible(const UIComponent* item) const {
    return item != nullptr && item->GetParent() == this &&
           Overlaps(item->GetLeft(), item->GetWidth(), GetContentMeasuredWidth()) &&
           Overlaps(item->GetTop(), item->GetHeight(), GetContentMeasuredHeight());
}

template <typename Items, typename Matches>
size_t UIListContainer::FindPresentPosition(const Items& items, const Matches& matches) const {
    for (const auto& [position, item, id] : items) {
        const size_t present = matches(item) ? GetPresentPosition(position, id) : NONE;
        if (present != NONE) {
            return present;
        }
    }
    return NONE;
}

size_t UIListContainer::GetFirstVisiblePosition() const {
    return FindPresentPosition(GetItems(),
                               [this](const UIComponent* item) { return IsItemVisible(item); });
}

size_t UIListContainer::GetLastVisiblePosition() const {
    return FindPresentPosition(std::views::reverse(GetItems()),
                               [this](const UIComponent* item) { return IsItemVisible(item); });
}

size_t UIListContainer::GetCenterFocusablePosition() const {
    return FindPresentPosition(GetItems(), [this](const UIComponent* item) {
        return item != nullptr && item->IsFocusable() &&
               Covers(item->GetLeft(), item->GetWidth(), GetContentMeasuredWidth() / 2) &&
               Covers(item->GetTop(), item->GetHeight(), GetContentMeasuredHeight() / 2);
    });
}

size_t UIListContainer::RemGetPositionForComponent(const UIComponent* component,
                                                   const UIComponentContainer* container) const {
    if (container != nullptr && container != this) {
        return static_cast<size_t>(container->IndexOfChild(component));
    }
    while (component != nullptr && component->GetParent() != this) {
        component = component->GetParent();
    }
    return GetPresentPosition(component);
}

bool UIListContainer::CanScrollUp() const {
    return !GetItems().empty() && GetFirstVisiblePosition() != 0;
}

bool UIListContainer::CanScrollDown() const {
    return !GetItems().empty() && GetLastVisiblePosition() < GetTotalCount() - 1;
}

int UIListContainer::GetComponentSize(const UIComponent* component) const {
    return component != nullptr ? component->GetMeasuredHeight() : 0;
}

// Selection. --------------------------------------------------------------------------------------

bool UIListContainer::SetItemChecked(size_t position, bool select) {
    const bool isSelected = position == GetSelectedPosition();
    if (select == isSelected) {
        return false;
    }
    // A position before the window of items is refused, while one behind it is not: callers rely on
    // it. While the window is about to change, any position is allowed.
    const bool isWindowSettled = !HasStaleItems() && !IsReloadPending();
    if (isWindowSettled && position < GetBaseItemPos()) {
        LogWarn("UIListContainer::SetItemChecked wrong, itemPos: %d, baseItemPos_: %d",
                static_cast<int>(position), static_cast<int>(GetBaseItemPos()));
        return false;
    }
    return Select(select ? position : NONE);
}

bool UIListContainer::Select(size_t position) {
    if (choiceMode_ != CHOICE_MODE_SINGLE || position == GetSelectedPosition()) {
        return false;
    }
    if (HasStaleItems()) {
        // `position` counts in the present data. The reports of earlier changes must not shift it.
        RequestUpdateOfAllItems();
    }
    StoreSelection(position);
    ShowSelection();
    return true;
}

size_t UIListContainer::GetItemCheckedPosition() const {
    return choiceMode_ == CHOICE_MODE_SINGLE ? GetSelectedPosition() : NONE;
}

void UIListContainer::StoreSelection(size_t position) {
    selectedPosition_ = position;
    selectedId_ = GetIdAt(position);
}

void UIListContainer::ShowSelection() {
    for (size_t i = 0; i < GetItems().size(); ++i) {
        if (UIComponent* item = GetItemAt(i)) {
            item->SetSelected(GetPresentPosition(item) == selectedPosition_);
        }
    }
}

void UIListContainer::ClearSelection() {
    StoreSelection(NONE);
    ShowSelection();
}

void UIListContainer::CallItemCallback(const ItemCallback& callback, UIComponent& item,
                                       size_t position) {
    CallIfSet(callback, this, &item, static_cast<int>(position), static_cast<size_t>(item.GetId()));
}

void UIListContainer::OnItemTapUp(const TapUpDownInfo& info) {
    UIComponent& item = *info.component;
    CallItemCallback(clickCallback_, item, GetPresentPosition(&item));
    const size_t position = GetPresentPosition(&item);  // the click callback may have moved it
    if (position != NONE && Select(position)) {
        CallItemCallback(selectedCallback_, item, position);
    }
}

// Reordering. -------------------------------------------------------------------------------------

// GetCachedComponentPosition returns the position that the list has stored for an item: it says how
// the items lie on the screen. GetPresentPosition returns where the item is in the provider's
// present data: the provider and the callbacks get this one.

void UIListContainer::SetOnItemLongPressAnimCallback(LongPressAnimCallback start,
                                                     LongPressAnimCallback move,
                                                     LongPressAnimCallback end) {
    longPressStartCallback_ = std::move(start);
    longPressMoveCallback_ = std::move(move);
    longPressEndCallback_ = std::move(end);
}

void UIListContainer::OnItemLongPressStart(const LongPressInfo& info) {
    BringChildToFront(info.component);
    CallItemCallback(longClickCallback_, *info.component, GetPresentPosition(info.component));
    CallIfSet(longPressStartCallback_, info, this);
}

void UIListContainer::OnItemLongPressMove(const LongPressInfo& info) {
    if (longPressMoveCallback_) {
        CallIfSet(longPressMoveCallback_, info, this);
        return;
    }
    UIComponent& item = *info.component;
    const Vector2<int> position = item.GetContentPosition();
    item.SetContentPosition(TruncToInt(static_cast<float>(position.x) - info.offset.x),
                            TruncToInt(static_cast<float>(position.y) - info.offset.y));
}

void UIListContainer::OnItemLongPressEnd(const LongPressInfo& info) {
    // 1. Find the item whose place the dragged one takes. That may be the dragged item itself.
    UIComponent& item = *info.component;
    const UIComponent* target =
        info.wasCancelled ? &item : GetComponentByPoint(item.GetContentPosition(), &item);
    if (GetPresentPosition(target) == NONE) {
        target = &item;
    }
    const size_t from = GetPresentPosition(&item);
    const size_t to = GetPresentPosition(target);
    const size_t selected = GetSelectedPosition();
    const bool isItemSelected = selected == from;
    size_t newSelected = isItemSelected ? to : selected;

    // 2. Let the host finish the drop, or move the items on the screen and in the provider's data.
    if (longPressEndCallback_) {
        // The application moves the items itself. The list does not know how the others move, so it
        // only adjusts the selection of the dragged item.
        CallIfSet(longPressEndCallback_, info, this);
    } else {
        SetupDragAnimation(item, *target);
        if (GetProvider() != nullptr) {
            GetProvider()->OnItemMoved(from, to);
        }
        if (!isItemSelected) {
            newSelected = GetPositionAfterMove(selected, from, to);
        }
    }

    // 3. Let the selection stay with its item.
    StoreSelection(newSelected);
    if (!dragAnimator_.IsRunning()) {
        ShowSelection();  // while it runs, the selected component is still moving to its position
    }
}

UIComponent* UIListContainer::GetComponentByPoint(const Vector2<int>& point,
                                                  const UIComponent* item) {
    // The item takes the place of the child in which its trailing edge lies: its end if it was
    // dragged back, and else its start.
    const Vector2<int> size(item->GetWidth(), item->GetHeight());
    // The window may have moved on since the press began, and begin behind the item now.
    bool isAfterItem =
        !GetItems().empty() && GetCachedComponentPosition(item) < GetItems().front().position;
    const bool mirrored = IsLayoutRtl() && IsHorizontalScrollable();
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        UIComponent* child = GetVirtualChildAt(i);
        if (child == nullptr || child == item) {
            isAfterItem = true;  // also for null, as if that was the item: callers may rely on it
            continue;
        }
        Vector2<int> start = point - PlaceOf(*child);  // of the item, from the start of the child
        if (mirrored) {
            start.x = child->GetWidth() - item->GetWidth() - start.x;
        }
        const Vector2<int> edge = isAfterItem ? start : start + size;
        const bool isInX = edge.x >= 0 && edge.x < child->GetWidth();
        const bool isInY = edge.y >= 0 && edge.y < child->GetHeight();
        if ((isInX || !IsHorizontalScrollable()) && (isInY || !IsVerticalScrollable())) {
            return child;
        }
    }
    return nullptr;
}

void UIListContainer::SetupDragAnimation(UIComponent& dragged, const UIComponent& target) {
    dragAnimator_.Stop();
    dragAnimator_.Clear();
    for (auto& animator : std::exchange(itemAnimators_, {})) {
        ReleaseOnUiThread(std::move(animator));
    }
    std::vector<Animator*> group;
    const auto move = [&](UIComponent& item, const Vector2<int>& end) {
        auto& animator = *itemAnimators_.emplace_back(std::make_unique<ViewPropertyAnimator>());
        animator.SetTarget(&item);
        animator.SetDuration(REORDER_DURATION);
        animator.MoveFromX(static_cast<float>(item.GetContentPosition().x));
        animator.MoveFromY(static_cast<float>(item.GetContentPosition().y));
        animator.MoveToX(static_cast<float>(end.x));
        animator.MoveToY(static_cast<float>(end.y));
        group.push_back(&animator);
    };

    const LayoutAxis axis(IsVerticalScrollable());
    const int length = axis.Length(dragged.GetRect());
    const bool movesToLaterPosition =
        GetCachedComponentPosition(&dragged) < GetCachedComponentPosition(&target);
    // The items between the two places make room: they move the other way. If the dragged item
    // returns to its own place, they stay.
    const bool changesPlace = &dragged != &target;
    const bool othersMoveLeftOrUp = movesToLaterPosition != (!axis.IsVertical() && IsLayoutRtl());
    // The target leaves room at its end if it moves left or up, and else at its start.
    const int room = othersMoveLeftOrUp ? axis.Length(target.GetRect()) - length : 0;
    move(dragged, PlaceOf(target) + axis.Join(room, 0));
    const auto [first, last] =
        std::minmax({GetVirtualIndexOf(&dragged), GetVirtualIndexOf(&target)});
    for (size_t i = first; changesPlace && i <= last; ++i) {
        UIComponent* passed = GetVirtualChildAt(i);
        if (passed != nullptr && passed != &dragged) {
            move(*passed, PlaceOf(*passed) + axis.Join(othersMoveLeftOrUp ? -length : length, 0));
        }
    }
    dragAnimator_.AddParallelAnimators(group);
    dragAnimator_.Start();
}

// Accessibility. ----------------------------------------------------------------------------------

void UIListContainer::InitBarrierfreeEventImpl(BarrierfreeEvent& event) {
    UIComponent::InitBarrierfreeEventImpl(event);
    event.className = GetClassName();
    event.scrollable = CanScrollUp() || CanScrollDown();
    event.enabled = IsEnabled();
    event.index = event.fromIndex = static_cast<int32_t>(GetFirstVisiblePosition());
    event.toIndex = static_cast<int32_t>(GetLastVisiblePosition());
    event.itemCount = SaturatedInt(static_cast<int64_t>(GetTotalCount()));
}

bool UIListContainer::DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) {
    // Only the first item adds its texts to the event.
    UIComponent* first = GetItemAt(0);
    if (first == nullptr) {
        LogWarn("BF:ListContainer DispatchEvent: firstComponent is null");
        return false;
    }
    return first->GetVisibility() == VISIBLE && first->DispatchBarrierfreeEvent(event);
}

void UIListContainer::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    UIComponent::InitBarrierfreeNodeInfoImpl(info);
    info.className = GetClassName();
    info.scrollable = CanScrollUp() || CanScrollDown();
    info.enabled = IsEnabled();
    if (info.enabled && CanScrollUp()) {
        info.actions.push_back(BarrierfreeAction::SCROLL_BACKWARD);
    }
    if (info.enabled && CanScrollDown()) {
        info.actions.push_back(BarrierfreeAction::SCROLL_FORWARD);
    }
    info.collection.emplace().rowCount = SaturatedInt(static_cast<int64_t>(GetTotalCount()));
    AddVisibleItemIds(info);
}

void UIListContainer::AddVisibleItemIds(BarrierfreeNodeInfo& info) const {
    const size_t first = GetFirstVisiblePosition();
    const size_t last = GetLastVisiblePosition();
    if (first == NONE) {
        LogError("BF:listContainer visiblePosition is =%zu-%zu", first, last);
        return;
    }
    for (const auto& [position, item, id] : GetItems()) {
        if (item == nullptr) {
            LogDebug("BF:listContainer component is null pos=%zu", position);
        } else if (IsItemVisible(item) && item->GetVisibility() == VISIBLE &&
                   item->IsAccessibility() && item->GetBarrierfreeComponentId() >= 0) {
            info.childIds.push_back(item->GetBarrierfreeComponentId());
        }
    }
    LogDebug("BF:listContainer firstPos=%zu, lastPos=%zu, size=%zu, baseItemPos_=%zu", first, last,
             GetItems().size(), GetBaseItemPos());
}

void UIListContainer::InitBarrierfreeNodeInfoItem(UIComponent& item,
                                                  BarrierfreeNodeInfo& info) const {
    info.enabled = item.IsEnabled();
    info.selected = item.IsSelected();
    info.clickable = (item.IsClickable() && item.HasClickCallback()) || clickCallback_;
    info.longClickable =
        (item.IsLongClickable() && item.HasLongClickCallback()) || longClickCallback_;
    info.focusable = IsFocusable();
    info.collectionItem.emplace().row = static_cast<int32_t>(GetPresentPosition(&item));
}

bool UIListContainer::PerformBarrierfreeActionImpl(BarrierfreeAction& action) {
    if (UIComponent::PerformBarrierfreeActionImpl(action)) {
        return true;
    }
    if (action.type == BarrierfreeAction::SCROLL_FORWARD) {
        if (!IsEnabled() || !CanScrollDown()) {
            return false;
        }
        LogDebug("BF:ListContainer ScrollDown:%zu/%zu", GetLastVisiblePosition(), GetTotalCount());
        // If one item fills the list, it is both the first and the last visible one.
        ScrollToItem(std::max(GetLastVisiblePosition(), GetFirstVisiblePosition() + 1));
        return true;
    }
    if (action.type != BarrierfreeAction::SCROLL_BACKWARD) {
        LogDebug("BF:ListContainer unknown action: 0x%x", action.type);
        return false;
    }
    const size_t first = GetFirstVisiblePosition();
    const UIComponent* item = GetCachedComponentAt(first);
    if (!IsEnabled()) {
        return false;
    }
    if (item == nullptr) {
        LogDebug("BF:ListContainer component is null. pos:%zu", first);
        return false;
    }
    LogDebug("BF:ListContainer ScrollUp%d:%zu", CanScrollUp() ? 2 : 1, first);
    // If the first visible item is wholly in view, scroll to the one before it. In a row from right
    // to left, it is the right edge of the item that may be out of view.
    const bool isWhole = item->GetLeft() >= 0 && item->GetTop() >= 0 &&
                         (!IsHorizontalScrollable() || item->GetRight() <= GetContentWidth());
    ScrollToItem(isWhole && first > 0 ? first - 1 : first);
    return true;
}

}  // namespace KIVO::QOR
