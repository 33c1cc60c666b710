// The focus in a list: the search among items that may not be laid out, and keeping the focused
// item in view.

#include <algorithm>
#include <cstdint>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/sought_part.h"
#include "qor/component/window_focus.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/scroll/content_scroll.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

using FocusSide = UIComponent::FocusSide;

constexpr int NO_COMPONENT_ID = -1;
/// How often one key may have more items laid out before the focus leaves the list.
constexpr int MOST_REACHES = 30;

constexpr std::pair<int32_t, FocusSide> SIDES_OF_KEYS[] = {
    {KeyCode::DPAD_LEFT, UIComponent::FOCUS_LEFT},   {KeyCode::DPAD_UP, UIComponent::FOCUS_UP},
    {KeyCode::DPAD_RIGHT, UIComponent::FOCUS_RIGHT}, {KeyCode::DPAD_DOWN, UIComponent::FOCUS_DOWN},
    {KeyCode::TAB, UIComponent::FOCUS_NEXT},
};

bool IsInOrder(FocusSide side) {
    return side == UIComponent::FOCUS_NEXT || side == UIComponent::FOCUS_PREVIOUS;
}

/// On one axis: 1 when the second span lies further on than the first, -1 when further back.
int CompareSpans(int start, int end, int nextStart, int nextEnd) {
    if ((start < nextStart || end <= nextStart) && end < nextEnd) {
        return 1;
    }
    return (end > nextEnd || start >= nextEnd) && start > nextStart ? -1 : 0;
}

RectT<int> OwnRect(const UIComponent& component) {
    return {0, 0, component.GetWidth(), component.GetHeight()};
}

/// With the adornments of an item, where they are known.
RectT<int> AdornedOwnRect(const UIComponent& component) {
    const UIListLayoutConfig* config = UIListLayoutConfig::Of(&component);
    if (config == nullptr || config->GetInsetsDirty()) {
        return OwnRect(component);
    }
    const UIAround& insets = *config->GetDecorInsets();
    return {SaturatedInt(-int64_t{insets.left}), SaturatedInt(-int64_t{insets.top}),
            SaturatingAdd(component.GetWidth(), insets.left, insets.right),
            SaturatingAdd(component.GetHeight(), insets.top, insets.bottom)};
}

/// Where the frames of its children count from.
Vector2<int> ChildOrigin(UIComponent& container) {
    if (QorDynamicCast<UIListComponent>(&container) != nullptr) {
        return {};
    }
    return {container.GetContentLeft(), container.GetContentTop()};
}

}  // namespace

// The search. -------------------------------------------------------------------------------------

bool UIListComponent::DispatchKeyEvent(const KeyEvent& event) {
    for (const auto& [keyCode, side] : SIDES_OF_KEYS) {
        if (keyCode == event.keyCode) {
            lastFocusSide_ = side;
        }
    }
    return UIComponentContainer::DispatchKeyEvent(event);
}

void UIListComponent::ScrollByFocusChange() {
    // Only for what the search lays out: the next key finds its item there.
    UIComponent* child = GetFocusedChild();
    if (parts_.layout && child != nullptr && !IsInOrder(lastFocusSide_) && MayLayOutForFocus() &&
        parts_.layout->OnInterceptFindFocus(child, lastFocusSide_) == nullptr &&
        FindNextFocusInternel(*child, lastFocusSide_) == nullptr) {
        LayOutForFocus(*child, lastFocusSide_);
    }
}

UIComponent* UIListComponent::FindFocusableComponent(UIComponent* focused, FocusSide side) {
    if (!parts_.layout || focused == nullptr) {
        return nullptr;
    }
    if (!HasChild(focused)) {
        return side == FOCUS_PREVIOUS ? FindFocusFromBehind() : nullptr;
    }
    UIComponent* const around = FindContainingChildView(focused);
    if (around != nullptr && MayLayOutForFocus() && ScrollBackToEdited(*around)) {
        ConsumePendingUpdateOperations();
    }
    if (UIComponent* chosen = parts_.layout->OnInterceptFindFocus(focused, side)) {
        return chosen;
    }
    if (focused == this) {
        UIComponent* const next = FindFocusInView(side);
        if (next != nullptr || !IsInOrder(side) || !MayLayOutForFocus()) {
            return next;
        }
        // In the order of Tab, what is out of view comes next.
        ConsumePendingUpdateOperations();
        UIComponent* const first = parts_.children->GetShownChildOfIndex(0);
        UIComponent* const last =
            parts_.children->GetShownChildOfIndex(parts_.children->GetShownChildCount() - 1);
        if (first == nullptr || last == nullptr) {
            return nullptr;
        }
        const bool ascending = GetChildLayoutPosition(first) <= GetChildLayoutPosition(last);
        return LayOutInOrder(ascending == (side == FOCUS_NEXT) ? *first : *last, side);
    }
    if (IsInOrder(side)) {
        return FindNextInOrderOrLayOut(*focused, side);
    }
    if (!MayLayOutForFocus()) {
        return FindNextFocusInternel(*focused, side);
    }
    UIComponent* next = FindNextFocusInternel(*focused, side);
    UIComponent* item = focused;
    for (int reach = 0; next == nullptr && reach <= MOST_REACHES; ++reach) {
        item = LayOutForFocus(*item, side);
        if (item == nullptr) {
            return nullptr;
        }
        // What has just been laid out may hold what takes the focus, or take it itself, or else it
        // is to be seen at least.
        next = FindNextFocusInternel(*focused, side);
        if (next == nullptr && item->CanTakeFocus()) {
            return item;
        }
        if (next == nullptr && MayShowBeside(*focused, *item) &&
            RequestChildOnScreen(item, nullptr)) {
            return focused;
        }
    }
    return next;
}

bool UIListComponent::MayShowBeside(UIComponent& focused, UIComponent& item) {
    const RectT<int> both = GetRectForFocus(focused).JoinRect(GetRectForFocus(item));
    const RectT<int> view = GetContentRect();
    // A text that can be edited comes back into view with each key, and would push the item out.
    return !focused.isCurrentViewEditable() ||
           (both.width <= view.width && both.height <= view.height);
}

bool UIListComponent::MayLayOutForFocus() const {
    return parts_.provider && !IsCalculatingLayout() && CanScrollNow();
}

UIComponent* UIListComponent::FindNextInOrderOrLayOut(UIComponent& focused, FocusSide side) {
    UIComponent* next = FindNextInOrder(focused, side);
    // Who only asks where the order leads may follow it through thousands of items: more are laid
    // out only on the way out of the one with the focus.
    UIComponent* place = HasFocus() ? FindFocus() : FindLostFocus(*this);
    if (next != nullptr || !MayLayOutForFocus() ||
        FindContainingChildView(&focused) != FindContainingChildView(place)) {
        return next;
    }
    ConsumePendingUpdateOperations();
    return LayOutInOrder(focused, side);
}

UIComponent* UIListComponent::LayOutInOrder(UIComponent& focused, FocusSide side) {
    const UIChildManager& children = *parts_.children;
    for (int reach = 0; reach < MOST_REACHES && FindContainingChildView(&focused); ++reach) {
        const int count = children.GetShownChildCount();
        UIComponent* first = children.GetShownChildOfIndex(0);
        UIComponent* last = children.GetShownChildOfIndex(count - 1);
        if (first == nullptr || last == nullptr) {
            return nullptr;
        }
        const bool ascending = GetChildLayoutPosition(first) < GetChildLayoutPosition(last);
        const bool isAtLast = ascending == (side == FOCUS_NEXT);
        LayOutForFocus(isAtLast ? *last : *first, GetSideInOrder(side));
        if (UIComponent* next = FindNextInOrder(focused, side)) {
            return next;
        }
        // As many items as before may have left on the other side.
        const int edge = isAtLast ? children.GetShownChildCount() - 1 : 0;
        if (children.GetShownChildOfIndex(edge) == (isAtLast ? last : first)) {
            break;
        }
    }
    RequestLayout();  // it takes back the items that are out of view
    return nullptr;
}

UIComponent::FocusSide UIListComponent::GetSideInOrder(FocusSide side) const {
    const bool vertical = parts_.layout->CanScrollVertically();
    const bool rtl = parts_.layout->GetLayoutDirection() == LAYOUT_DIRECTION_RTL;
    const bool reversed = parts_.layout->GetReverseLayoutChild() != (!vertical && rtl);
    const bool forward = (side == FOCUS_NEXT) != reversed;
    if (vertical) {
        return forward ? FOCUS_DOWN : FOCUS_UP;
    }
    return forward ? FOCUS_RIGHT : FOCUS_LEFT;
}

UIComponent* UIListComponent::LayOutForFocus(UIComponent& focused, FocusSide side) {
    ConsumePendingUpdateOperations();
    if (!parts_.layout || FindContainingChildView(&focused) == nullptr) {
        return nullptr;
    }
    const InterceptScope scope(*this);
    UIComponent* found =
        parts_.layout->OnFindFocusFailed(&focused, side, parts_.cachePolicy, parts_.state);
    // At its end the list has nothing more on that side, whatever the manager names: the search
    // leaves it.
    return IsPreferredNextFocus(FindContainingChildView(&focused), found, side) ? found : nullptr;
}

UIComponent* UIListComponent::FindNextFocusInternel(UIComponent& focused, FocusSide side) {
    if (GetSceneManager() == nullptr) {
        LogDebug("focus:Fail to next focus, manager_ is null");
        return nullptr;
    }
    if (UIComponent* chosen = FindChosenNextFocus(side)) {  // by the application, for the list
        return chosen;
    }
    UIComponent* next = FindNearestFocusableChild(focused, side);
    // Across the way it scrolls, the next row of a list around it is nearer than what lies
    // elsewhere in this one.
    const bool isElsewhere = next != nullptr && side != GetSideInOrder(FOCUS_NEXT) &&
                             side != GetSideInOrder(FOCUS_PREVIOUS) &&
                             !IsOverlap(GetRectForFocus(focused), GetRectForFocus(*next), side);
    UIComponent* beside = isElsewhere && GetParent() != nullptr
                              ? GetParent()->FindFocusableComponent(&focused, side)
                              : nullptr;
    return beside != nullptr ? beside : next;
}

UIComponent* UIListComponent::FindChosenNextFocus(FocusSide side) {
    const int id = GetUserNextFocus(side);
    UIComponent* chosen = id != NO_COMPONENT_ID ? FindComponentById(id) : nullptr;
    return chosen != nullptr && chosen->CanTakeFocus() ? chosen : nullptr;
}

UIComponent* UIListComponent::FindNextInOrder(UIComponent& focused, FocusSide side) {
    if (UIComponent* chosen = FindChosenNextFocus(side)) {
        return chosen;
    }
    std::vector<UIComponent*> order;
    GetFocusableList(order, &focused);
    std::erase(order, this);
    if (side == FOCUS_PREVIOUS) {
        std::ranges::reverse(order);
    }
    const auto place = std::ranges::find(order, &focused);
    const auto next = place != order.end() ? place + 1 : order.begin();
    return next != order.end() ? *next : nullptr;
}

UIComponent* UIListComponent::FindFocusInView(FocusSide side) {
    const bool forward = side == FOCUS_NEXT || side == GetSideInOrder(FOCUS_NEXT);
    if (!forward && side != FOCUS_PREVIOUS && side != GetSideInOrder(FOCUS_PREVIOUS)) {
        return nullptr;
    }
    std::vector<UIComponent*> order;
    GetFocusableList(order, this);
    std::erase(order, this);
    if (!forward) {
        std::ranges::reverse(order);
    }
    const auto isInView = [this](UIComponent* component) {
        return IsMostlyInView(OwnRect(*this), GetRectForFocus(*component));
    };
    const auto found = std::ranges::find_if(order, isInView);
    if (found != order.end() || IsInOrder(side) || !IsFocused()) {
        return found != order.end() ? *found : nullptr;
    }
    const LayoutAxis axis(side == FOCUS_UP || side == FOCUS_DOWN);
    const bool towardsEnd = side == FOCUS_RIGHT || side == FOCUS_DOWN;
    const int direction = towardsEnd ? 1 : -1;
    if (!(axis.IsVertical() ? parts_.layout->CanScrollVertically(direction)
                            : parts_.layout->CanScrollHorizontally(direction))) {
        return nullptr;
    }
    std::vector<RectT<int>> items;
    ForEachVirtualChild([&](UIComponent& item) { items.push_back(item.GetRect()); });
    const int offset = GetDistanceToNextView(axis, GetContentRect(), items, towardsEnd);
    SmoothScrollBy(axis.Of(offset, 0), axis.Of(0, offset));
    return this;
}

UIComponent* UIListComponent::FindFocusFromBehind() {
    const int last = MayLayOutForFocus() ? parts_.provider->GetItemCount() - 1 : -1;
    if (last < 0 || GetDescendantFocusability() == FOCUS_BLOCK_DESCENDANTS) {
        return nullptr;
    }
    const auto findLast = [this]() -> UIComponent* {
        std::vector<UIComponent*> order;
        GetFocusableList(order, nullptr);
        std::erase(order, this);
        return !order.empty() ? order.back() : nullptr;
    };
    ConsumePendingUpdateOperations();
    // The last items may take no focus, and what does may lie too far before them to be found.
    const int known = GetChildProviderPosition(FindContainingChildView(findLast()));
    for (const int position : {last, known}) {
        if (position >= 0 && FindComponentOwnerForProviderPosition(position) == nullptr) {
            ScrollToPosition(position);
            ConsumePendingUpdateOperations();
        }
        UIComponent* found = findLast();
        UIComponentOwner* owner = FindComponentOwnerForProviderPosition(position);
        if (found == nullptr && owner != nullptr && owner->GetItemView() != nullptr) {
            found = LayOutInOrder(*owner->GetItemView(), FOCUS_PREVIOUS);
        }
        if (found != nullptr) {
            return found;
        }
    }
    return this;
}

void UIListComponent::TakeLostFocus() {
    // The list would hand it on to an item, where the next key might act.
    if (IsFocusFree(*this) && FindLostFocus(*this) == nullptr) {
        RequestFocus();
    }
}

RectT<int> UIListComponent::GetRectForFocus(UIComponent& component) {
    // By the frames: on the screen, the items still lie where the last frame has drawn them.
    RectT<int> rect = OwnRect(component);
    OffsetDescendantRectToCoords(&component, &rect);
    return rect;
}

UIComponent* UIListComponent::FindNearestFocusableChild(UIComponent& focused, FocusSide side) {
    if (side == FOCUS_IN || side == FOCUS_OUT) {
        return nullptr;
    }
    std::vector<UIComponent*> candidates;
    GetFocusableList(candidates, &focused);
    UIComponent* best = nullptr;
    for (UIComponent* candidate : candidates) {
        if (candidate != this && candidate != &focused) {
            UpdateNearestCandidateComponent(best, focused, candidate, side);
        }
    }
    return best;
}

void UIListComponent::GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) {
    if (!parts_.layout) {
        return;
    }
    if (std::vector<UIComponent*> copy = list; parts_.layout->OnGetFocusableList(this, copy)) {
        return;
    }
    const size_t listed = list.size();
    UIComponentContainer::GetFocusableList(list, current);
    const auto own = list.begin() + static_cast<ptrdiff_t>(listed);
    list.erase(std::remove_if(own, list.end(),
                              [&](UIComponent* each) {
                                  const UIComponent* item = FindContainingChildView(each);
                                  return each != current && item != nullptr &&
                                         parts_.children->IsHidden(*item);
                              }),
               list.end());
    // Not all managers keep their children in the order of the items. The list itself comes first.
    std::ranges::stable_sort(own, list.end(), {}, [this](UIComponent* component) {
        return GetChildLayoutPosition(FindContainingChildView(component));
    });
}

bool UIListComponent::IsPreferredNextFocus(UIComponent* focused, UIComponent* next, int direction) {
    if (next == focused || FindContainingChildView(next) == nullptr) {
        return false;
    }
    if (FindContainingChildView(focused) == nullptr) {
        return true;
    }
    if (!parts_.layout) {
        return false;
    }
    RectT<int> from = OwnRect(*focused);
    RectT<int> to = OwnRect(*next);
    OffsetDescendantRectToCoords(focused, &from);
    OffsetDescendantRectToCoords(next, &to);
    const int rightness = CompareSpans(from.x, from.Right(), to.x, to.Right());
    const int downness = CompareSpans(from.y, from.Bottom(), to.y, to.Bottom());
    const bool rtl = parts_.layout->GetLayoutDirection() == LAYOUT_DIRECTION_RTL;
    const int inReadingOrder = downness != 0 ? downness : rtl ? -rightness : rightness;
    switch (direction) {
        case FOCUS_LEFT:
            return rightness < 0;
        case FOCUS_UP:
            return downness < 0;
        case FOCUS_RIGHT:
            return rightness > 0;
        case FOCUS_DOWN:
            return downness > 0;
        case FOCUS_NEXT:  // as the layout managers take it: towards the start
            return inReadingOrder < 0;
        case FOCUS_PREVIOUS:
            return inReadingOrder > 0;
        default:
            return false;
    }
}

// Keeping the focused item in view. ---------------------------------------------------------------

void UIListComponent::RequestChildFocus(UIComponent& child, UIComponent* focused) {
    if (!parts_.layout) {
        return;
    }
    if (IsFocusReturning(*this, focused)) {
        UIComponentContainer::RequestChildFocus(child, focused);
        return;
    }
    if (focused != nullptr && parts_.layout->IsSmoothScrolling() && !IsCalculatingLayout() &&
        IsKeyMovingFocus(*this) && !GetViewport(child).Contains(child.GetRect())) {
        StopScroll();  // the way to another item would carry this one away
    }
    const UIListFlinger& flinger = *GetListFlinger();
    if (!parts_.layout->OnRequestChildFocus(this, parts_.state, &child, focused) &&
        focused != nullptr && !(flinger.IsGliding() && IsFocusGoingToSuccessor(*this))) {
        const bool isInStep = IsCalculatingLayout() || flinger.IsStepping();
        if (flinger.IsGliding() && (!isInStep || IsKeyMovingFocus(*this))) {
            // Or else it would carry away what has just got the focus.
            GetScrolling().SetState(ScrollState::IDLE);
        }
        RequestChildOnScreen(&child, focused);
    }
    if (focused != nullptr) {
        pass_.GetFocusKeeper().OnFocusTaken(child);
    }
    if (child.GetParent() == this) {  // the scroll may have taken it off the list
        UIComponentContainer::RequestChildFocus(child, focused);
        if (UIStickHelper* helper = GetStickHelper()) {
            helper->AlignForFocus();
        }
    }
}

bool UIListComponent::RequestChildOnScreen(UIComponent* child, UIComponent* focused,
                                           bool immediate) {
    const UIComponent* target = focused != nullptr ? focused : child;
    if (target == nullptr || !parts_.layout) {
        return false;
    }
    RectT<int> rect = AdornedOwnRect(*target);
    if (focused != nullptr) {
        if (SoughtPart part(*focused, rect); part.GoUpTo(*this)) {
            rect = part.GetRectShownAfterMove();
        }
        OffsetRectIntoDescendantCoords(child, &rect);
    }
    const bool scrolls =
        parts_.layout->RequestChildViewOnScreen(this, child, rect, immediate, focused == nullptr);
    if (scrolls && !immediate && focused != nullptr) {
        GetScrolling().GetDestination().SetToFocus(GetChildLayoutPosition(child), *focused);
    }
    return scrolls;
}

RectT<int> UIListComponent::GetViewport(const UIComponent& /*child*/) const {
    const Vector2<int> rest = GetRemainingScroll();
    RectT<int> window = GetContentRect();
    window.x = SaturatingAdd(window.x, rest.x);
    window.y = SaturatingAdd(window.y, rest.y);
    return window;
}

Vector2<int> UIListComponent::GetRemainingScroll() const {
    return GetListFlinger()->GetRemainingScroll();
}

void UIListComponent::ScrollAtOnce(const Vector2<int>& by) {
    if (by != Vector2<int>() || GetListFlinger()->IsGliding()) {
        const Vector2<int> offset = GetRemainingScroll() + by;
        StopScroll();
        ScrollBy(offset.x, offset.y);
        if (UIStickHelper* helper = GetStickHelper()) {
            helper->AlignForCursor();
        }
    }
}

bool UIListComponent::ScrollBackToEdited(UIComponent& child) {
    const UIComponentOwner* owner = GetChildComponentOwnerIn(&child);
    if (owner == nullptr || owner->IsRemoved() || !parts_.children->IsHidden(child)) {
        return false;
    }
    ScrollToPosition(owner->GetPosition());
    return true;
}

void UIListComponent::OffsetDescendantRectToCoords(UIComponent* descendant, RectT<int>* rect) {
    OffsetRectBetweenParentAndChild(descendant, rect, true, false);
}

void UIListComponent::OffsetRectIntoDescendantCoords(UIComponent* descendant, RectT<int>* rect) {
    OffsetRectBetweenParentAndChild(descendant, rect, false, false);
}

void UIListComponent::OffsetRectBetweenParentAndChild(UIComponent* descendant, RectT<int>* rect,
                                                      bool childToParent, bool clipToBounds) {
    if (descendant == nullptr || rect == nullptr) {
        return;
    }
    const int64_t sign = childToParent ? 1 : -1;
    for (UIComponent* inner = descendant; inner != this; inner = inner->GetParent()) {
        UIComponent* outer = inner->GetParent();
        if (outer == nullptr) {
            LogError("The parameter must be a descendant of ListComponent");
            return;
        }
        const bool clip = clipToBounds && outer != this;
        if (clip && !childToParent) {
            *rect = rect->IntersectRect(OwnRect(*outer));
        }
        const Vector2<int> origin = ChildOrigin(*outer);
        const Vector2<int> scroll = ContentScrollOf(*inner);
        const int64_t x = int64_t{origin.x} + inner->GetLeft() - scroll.x;
        const int64_t y = int64_t{origin.y} + inner->GetTop() - scroll.y;
        rect->x = SaturatedInt(rect->x + sign * x);
        rect->y = SaturatedInt(rect->y + sign * y);
        if (clip && childToParent) {
            *rect = rect->IntersectRect(OwnRect(*outer));
        }
    }
}

}  // namespace KIVO::QOR
