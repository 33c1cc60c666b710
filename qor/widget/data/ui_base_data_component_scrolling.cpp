// How a data container scrolls: within its window of items, and by moving the window.
#include <algorithm>
#include <climits>
#include <cmath>
#include <optional>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/cursor_in_view.h"
#include "qor/component/focus_scroll_limit.h"
#include "qor/component/items_in_view.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/part_to_show.h"
#include "qor/component/window_focus.h"
#include "qor/device/barrierfree_records.h"
#include "qor/scroll/ui_scroll_bar.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {
namespace {

constexpr LayoutAxis AXES[] = {X_AXIS, Y_AXIS};

bool IsVertical(DragDirection direction) {
    return direction == DragDirection::UP || direction == DragDirection::DOWN;
}

DragDirection Opposite(DragDirection direction) {
    switch (direction) {
        case DragDirection::UP:
            return DragDirection::DOWN;
        case DragDirection::DOWN:
            return DragDirection::UP;
        case DragDirection::LEFT:
            return DragDirection::RIGHT;
        case DragDirection::RIGHT:
            return DragDirection::LEFT;
    }
    return direction;
}

/// Returns whether the point lies on the thumb of a scroll bar. If a finger drags the thumb, the
/// content moves in the opposite direction.
bool IsOnScrollBar(const UIComponent& list, const Vector2<double>& point) {
    const Vector2<int> inWindow = LocalPointInWindow(list, TruncToInt(point));
    return list.IsHitScrollBar(inWindow.x, inWindow.y);
}

/// Estimates the length of `itemCount` items from that of the `windowCount` items in the window.
double Extrapolate(int windowLength, size_t itemCount, size_t windowCount) {
    return static_cast<double>(windowLength) * static_cast<double>(itemCount) /
           static_cast<double>(windowCount);
}

}  // namespace

// Axes, range and borders. ------------------------------------------------------------------------

bool UIBaseDataComponent::IsHorizontalScrollable() const {
    return GetLayoutManager() != nullptr && GetLayoutManager()->IsHorizontalScrollable();
}

bool UIBaseDataComponent::IsVerticalScrollable() const {
    return GetLayoutManager() != nullptr && GetLayoutManager()->IsVerticalScrollable();
}

// While a step is pending, these two functions return false: the view is still to move.

bool UIBaseDataComponent::IsViewAtStart(int tolerance) const {
    const Vector2<int> distance = AlongScrollAxes(scrollPosition_ - geometry_.GetMin());
    return window_.IsAtStart() && !pendingScroll_.step && distance.x <= tolerance &&
           distance.y <= tolerance;
}

bool UIBaseDataComponent::IsViewAtEnd(int tolerance) const {
    const Vector2<int> distance = AlongScrollAxes(geometry_.GetMax() - scrollPosition_);
    return window_.IsAtEnd() && !pendingScroll_.step && distance.x <= tolerance &&
           distance.y <= tolerance;
}

bool UIBaseDataComponent::LeadsForward(DragDirection direction) const {
    return direction == DragDirection::UP ||
           direction == (IsLayoutRtl() ? DragDirection::RIGHT : DragDirection::LEFT);
}

bool UIBaseDataComponent::CanScroll(DragDirection direction) const {
    return GetLayoutManager() != nullptr &&
           !(LeadsForward(direction) ? IsViewAtEnd() : IsViewAtStart());
}

bool UIBaseDataComponent::CanBeScrolledByWheel(DragDirection direction) const {
    return GetScrollAxes().Has(LayoutAxis(IsVertical(direction))) &&
           !(LeadsForward(direction) ? IsViewAtEnd(/*tolerance=*/1)
                                     : IsViewAtStart(/*tolerance=*/1));
}

bool UIBaseDataComponent::ShouldAcceptCurrentGesture(DragDirection direction) const {
    return GetReboundEffect() ||
           CanBeScrolledByWheel(scrollBarDrag_ ? Opposite(direction) : direction);
}

void UIBaseDataComponent::UpdateBorderState() {
    // The scroller stops once borderReached_ is set. An overscrolled view still has to spring back,
    // even if it has lost the rebound effect meanwhile.
    borderReached_ = !GetReboundEffect() && !IsOverscrolled() &&
                     pendingScroll_.targetItem == NONE && (IsViewAtStart() || IsViewAtEnd());
}

int UIBaseDataComponent::GetOverBorderVal(int x, int y) const {
    if (!scrollMayMoveWindow_ || !GetReboundEffect() || IsReloadPending()) {
        return 0;
    }
    const LayoutAxis axis = GetMainAxis();
    // The view will move by the distance from the scroller's last position to this one.
    const Vector2<int> step =
        centralFling_.AmendScrollToPosition({x, y}, axis) - lastScrollerPosition_;
    const int64_t beyond = axis.Of(geometry_.GetDistanceBeyondData(scrollPosition_ + step));
    return centralFling_.RevertAmendedDistance(beyond, axis);
}

void UIBaseDataComponent::SetContentStartOffset(int offset) {
    if (offset == contentStartOffset_) {
        return;
    }
    const LayoutAxis axis = GetMainAxis();
    const int before = std::exchange(contentStartOffset_, offset);
    const int pull = SaturatingSubtract(0, before, axis.Of(scrollPosition_));
    if (pull < 0 || geometry_.Find(0) == nullptr || GetCentralScrollMode()) {
        return;
    }
    CalcScrollRange();  // the list may be let go, and spring back, before the next layout
    if (pull > 0 && !IsHeld()) {
        // It springs back already, unless the application has let it scroll to an item.
        if (pendingScroll_.targetItem == NONE) {
            SmoothScrollTo(geometry_.GetMin());
        }
        return;
    }
    // The view is at its start, and the next layout moves the items so that it stays there. If it
    // is pulled beyond its start, the new space comes into view where there is nothing yet.
    const int growth = SaturatingSubtract(offset, before);
    const int move = pull > 0 ? std::max(SaturatingSubtract(growth, pull), 0) : growth;
    RestoreView(scrollPosition_ - axis.Join(move, 0));
}

// Estimates. --------------------------------------------------------------------------------------

int UIBaseDataComponent::GetAverageLength() const {
    return GetItems().empty()
               ? 0
               : GetMainAxis().Of(geometry_.GetContentSize()) / static_cast<int>(GetItemCount());
}

int UIBaseDataComponent::EstimateContentSize(LayoutAxis axis) const {
    const int size = axis.Of(geometry_.GetContentSize());
    return GetScrollAxes().Has(axis) && !GetItems().empty()
               ? TruncToInt(Extrapolate(size, GetTotalCount(), GetItemCount()))
               : size;
}

Vector2<int> UIBaseDataComponent::EstimateScroll() const {
    // Count the items before the view that are not in the window. During a scroll to an item, some
    // may be missing inside the window. Estimate their length from that of the window.
    const size_t first = geometry_.FindFirstVisible(scrollPosition_);
    const size_t missing = first != NONE ? first - cache_.LowerBound(first) : window_.GetBase();
    const auto lengthBefore = [&](int windowLength) {
        return TruncToInt(std::ceil(Extrapolate(windowLength, missing, GetItemCount())));
    };
    const Vector2<int> size = geometry_.GetContentSize();
    Vector2<int> scroll = scrollPosition_;
    if (!GetItems().empty()) {
        scroll += AlongScrollAxes({lengthBefore(size.x), lengthBefore(size.y)});
    }
    if (GetScrollAxes().mirrored) {  // scroll bars count from the left
        scroll.x = SaturatingSubtract(GetScrollContentWidth(), geometry_.GetViewport().x, scroll.x);
    }
    return scroll;
}

bool UIBaseDataComponent::IsUpdateRequired(const Vector2<int>& delta, bool unlessDataEnd) const {
    const Vector2<int> position = scrollPosition_ + delta;
    const bool atStart = unlessDataEnd && window_.IsAtStart();
    const bool atEnd = unlessDataEnd && window_.IsAtEnd();
    // The end of the range already counts as outside, its start does not.
    return std::ranges::any_of(AXES, [&](LayoutAxis axis) {
        return GetScrollAxes().Has(axis) &&
               ((axis.Of(position) < axis.Of(geometry_.GetMin()) && !atStart) ||
                (axis.Of(position) >= axis.Of(geometry_.GetMax()) && !atEnd));
    });
}

size_t UIBaseDataComponent::FindItemAtStep(const Vector2<int>& position) const {
    const size_t first = geometry_.FindFirstVisible(position);
    // The thumb of a scroll bar may lead too far away, and a fling in central scroll mode makes up
    // for what is missing.
    if (first != NONE || scrollBarDrag_ || (scrollMayMoveWindow_ && GetCentralScrollMode()) ||
        GetItems().empty()) {
        return first;
    }
    // With few frames, a step is longer than the view. The nearest item shows how far the view has
    // moved, so that a finger, the wheel and a fling scroll as far as with many frames.
    return GetMainAxis().Of(position) < 0 ? GetItems().front().position
                                          : GetItems().back().position;
}

size_t UIBaseDataComponent::CalcProbablyItemPos(const Vector2<int>& delta) const {
    const size_t originItem = window_.GetOriginItem();
    if (GetLayoutManager() == nullptr || provider_ == nullptr || GetItems().empty()) {
        return originItem;
    }
    const Vector2<int> position = scrollPosition_ + delta;
    const Vector2<int> excess = position - ClampToRange(position);
    const LayoutAxis axis = GetMainAxis();
    const bool isBack = axis.Of(excess) < 0;
    size_t target = FindItemAtStep(position);
    const ItemGeometry::Place* place = geometry_.Find(target);  // null if its component is gone
    if (target == NONE) {
        // The thumb of a scroll bar may lead far away. Estimate how many items lie on the way. With
        // boundary lines, only every other virtual child is an item. Round up.
        const auto virtualChildren = static_cast<int64_t>(
            GetLayoutManager()->CalcProbablyIndex(excess, geometry_.GetContentSize()));
        const size_t items = boundary_.FromVirtual(static_cast<size_t>(std::abs(virtualChildren)) +
                                                   boundary_.Stride() - 1);
        target = isBack ? originItem - std::min(originItem, items) : originItem + items;
    } else if (target > 0 && place != nullptr && axis.Of(place->corner - position) > 0) {
        // The view begins before the loaded items. Nobody knows yet how long the next one is. If it
        // is too short, CompleteStep loads further ones.
        --target;
    }
    // The step leads out of the scroll range, so the window has to move by one item at least.
    return isBack ? std::min(target, std::max<size_t>(originItem, 1) - 1)
                  : std::max(target, originItem + 1);
}

std::pair<size_t, Vector2<int>> UIBaseDataComponent::CalcProbablyItemPosWithOffset(
    const Vector2<int>& offset) const {
    const LayoutAxis axis = GetMainAxis();
    const int average = GetAverageLength();
    if (provider_ == nullptr || average < 1) {
        return {window_.GetOriginItem(), offset};
    }
    int64_t target = static_cast<int64_t>(window_.GetOriginItem()) + axis.Of(offset) / average;
    int remainder = axis.Of(offset) % average;
    // For an item that begins exactly at the offset, take the one before it. So if the offset leads
    // to the estimated start of the data, the target is -1, and the view goes to their real start.
    if (remainder <= 0) {
        --target;
        remainder += average;
    }
    const size_t position = window_.Clamp(static_cast<size_t>(std::max<int64_t>(target, 0)));
    if (static_cast<int64_t>(position) != target) {  // the offset leads out of the data
        remainder = target < 0 ? INT_MIN : INT_MAX;
    }
    return {position, axis.Join(remainder, 0)};
}

// Moving the viewport. ----------------------------------------------------------------------------

void UIBaseDataComponent::RestoreView(const Vector2<int>& position) {
    const Vector2<int> distance = position - std::exchange(scrollPosition_, position);
    if (scroller_.IsScrollingToTarget()) {
        scroller_.Shift(distance);
        lastScrollerPosition_ += distance;
    }
    StoreScrollOffset(EstimateScroll());
}

void UIBaseDataComponent::StoreScrollOffset(const Vector2<int>& offset) {
    if (offset != ScrollOf(*this)) {
        scrollX_ = offset.x;
        scrollY_ = offset.y;
        SetFadeEdges();
        UpdateLayerAttributes();  // lays out the scroll bars
    }
}

void UIBaseDataComponent::SetComponentPortPosition(Vector2<int> target) {
    const Vector2<int> delta = target - std::exchange(scrollPosition_, target);
    KeepReorderedItemsInPlace([&] {
        for (size_t i = geometry_.size(); i-- > 0;) {
            ShowOneItem(i);
        }
    });
    if (!isUpdatingWindow_) {  // a layout leaves the removed items where they are on the screen
        itemTransition_.MoveRemoved(-Mirror(delta));
    }
    HandleRotationVibrationEffect(delta);
    if (scroller_.IsActive()) {
        scroller_.ResetScrollBarFadeTimer();
    }
    const Vector2<int> offset = EstimateScroll();
    if (scrollInLayout_) {
        *scrollInLayout_ += offset - ScrollOf(*this);
        StoreScrollOffset(offset);
    } else {
        TellScrollListeners(offset);
    }
}

void UIBaseDataComponent::TellScrollListeners(const Vector2<int>& offset) {
    const auto told = std::exchange(toldOffset_, {});
    if (offset != ScrollOf(*this)) {
        UIComponent::ScrollTo(offset.x, offset.y);
    } else if (told && offset != *told) {
        NotifyScrolled(offset.x, offset.y);
    }
}

void UIBaseDataComponent::MoveComponentPortTo(const Vector2<int>& target, Overscroll overscroll) {
    // A finger can pull the content beyond its end, also through a nested scroll view around this
    // container, and so can a fling. The scroll bar and the wheel can't. A scroll that begins in
    // pulled content leads it back step by step.
    const bool isPulledThere =
        scroller_.IsDragging() ||
        (scroller_.IsPhysical() && (scrollMayMoveWindow_ || nestedScrolling_));
    const bool isPulled = (IsOverscrolled() || (GetReboundEffect() && isPulledThere)) &&
                          !scrollBarDrag_ && !scroller_.nonTouchScroller.IsDraggingByWheel();
    overscroll_ = overscroll == Overscroll::IF_PULLED && isPulled
                      ? geometry_.GetDistanceBeyondData(target)
                      : Vector2<int>();
    const Vector2<int> position = ClampToRange(target) + overscroll_;
    // A layout has placed the components without regard to the scroll position. So they have to be
    // moved there even if the position stays the same.
    if (position != scrollPosition_ || IsInLayout()) {
        SetComponentPortPosition(position);
    }
}

bool UIBaseDataComponent::DeferStep(const Vector2<int>& delta, bool unlessDataEnd) {
    if (pendingScroll_.step) {
        *pendingScroll_.step += delta;
        return true;
    }
    if (delta == Vector2<int>()) {
        return false;
    }
    // The next window may begin at what is in view now, so the step has to wait for it. But a
    // scroll to an item needs the present window until it has arrived.
    if (IsReloadPending() ||
        (pendingScroll_.targetItem == NONE && IsUpdateRequired(delta, unlessDataEnd) &&
         MoveWindowTo(CalcProbablyItemPos(delta)))) {
        pendingScroll_.step = delta;
    }
    return pendingScroll_.step.has_value();  // false if the window can't move any further
}

// Commands. ---------------------------------------------------------------------------------------

void UIBaseDataComponent::ScrollTo(int x, int y) {
    if (!scroller_.IsStepping()) {
        // This scroll may move the text cursor out of view.
        CursorInView::Suspend(*this);
        StopScroll();  // the next step of the scroller would undo this call
    }
    if (scrollMayMoveWindow_) {  // a fling or a scroll by the viewport
        const Vector2<int> point = centralFling_.AmendScrollToPosition({x, y}, GetMainAxis());
        ApplyScrollerStep(point - std::exchange(lastScrollerPosition_, point));
    } else if (nestedScrolling_ && !scroller_.IsStepping()) {  // a step of a nested scroll view
        ApplyScrollerStep(Mirror(Vector2<int>(x, y) - ScrollOf(*this)));
    } else if (scroller_.IsStepping()) {  // a scroll within the window
        MoveComponentPortTo({x, y}, Overscroll::IF_PULLED);
    } else if (GetCentralScrollMode() || pendingScroll_.targetItem != NONE) {
        // A call by the application that must not move the window.
        MoveComponentPortTo({x, y}, Overscroll::FORBIDDEN);
    } else {  // a call by the application
        ScrollToPoint({x, y});
    }
    UpdateBorderState();
}

void UIBaseDataComponent::ApplyScrollerStep(const Vector2<int>& delta) {
    const bool mayOverscroll = GetReboundEffect() && scroller_.IsPhysical();
    if (!DeferStep(AlongScrollAxes(delta), /*unlessDataEnd=*/mayOverscroll)) {
        MoveComponentPortTo(scrollPosition_ + delta, Overscroll::IF_PULLED);
    }
}

void UIBaseDataComponent::ScrollBy(int dx, int dy) {
    CursorInView::Suspend(*this);
    if (IsScrollingInWidenedWindow()) {
        StopScroll();  // the distance counts from a window that begins in view
    }
    const Vector2<int> delta = AlongScrollAxes(Mirror({dx, dy}));
    // If an earlier step waits for the next window, this one waits with it.
    if (pendingScroll_.step && !pendingScroll_.offsetFromOrigin) {
        *pendingScroll_.step += delta;
    } else {
        MoveBy(delta);
    }
}

Vector2<int> UIBaseDataComponent::GetOffsetFromOrigin() const {
    return pendingScroll_.offsetFromOrigin.value_or(scrollPosition_ - geometry_.GetOrigin());
}

void UIBaseDataComponent::MoveBy(const Vector2<int>& delta) {
    if (!pendingChanges_.empty()) {
        window_.ForgetLastPossibleOrigin();  // there may be more items now
    }
    const Vector2<int> target = scrollPosition_ + delta;
    const bool leavesWindow = IsUpdateRequired(delta, /*unlessDataEnd=*/false);
    const auto [originItem, offset] = CalcProbablyItemPosWithOffset(GetOffsetFromOrigin() + delta);
    if (pendingScroll_.offsetFromOrigin) {  // an earlier call waits for the next layout
        ReloadAt(originItem);
        pendingScroll_.offsetFromOrigin = offset;
    } else if (leavesWindow && MoveWindowTo(originItem)) {
        pendingScroll_.offsetFromOrigin = offset;
    } else if (leavesWindow && MoveWindowToward(target)) {
        pendingScroll_.step = delta;
    } else {
        MoveComponentPortTo(target, Overscroll::FORBIDDEN);
    }
}

void UIBaseDataComponent::ScrollToPoint(Vector2<int> point) {
    StopScroll();
    if (provider_ == nullptr || GetItems().empty()) {
        return;
    }
    const LayoutAxis axis = GetMainAxis();
    const double originItemStart =
        static_cast<double>(GetAverageLength()) * static_cast<double>(window_.GetOriginItem());
    const double distance = axis.Of(point) - originItemStart - axis.Of(GetOffsetFromOrigin());
    MoveBy(axis.Join(TruncToInt(distance), 0));
}

void UIBaseDataComponent::ScrollToItem(size_t position) {
    CursorInView::Suspend(*this);
    StopScrollWithoutLoading();  // the focused item may be out of view yet, and the target
    if (GetTotalCount() == 0) {
        return;
    }
    SetHiPerformance(true);
    position = std::min(position, GetTotalCount() - 1);
    pendingScroll_ = {};  // this call replaces all earlier ones
    if (GetCentralScrollMode()) {
        ReloadAt(position);
    } else {
        MoveWindowTo(position);
    }
    if (IsReloadPending() || NeedLayout()) {
        pendingScroll_.targetItem = position;
        return;
    }
    ScrollToItemPrivate(position);
    // The listener may go on to the next item at the end of each scroll, also where the list can't
    // scroll any further. Such a scroll ends once more in the next layout, so that the listener
    // hears of it and comes to the first item again. But if it asks for the item to which the last
    // scroll has led, or if all items are in view, it would be called without end.
    if (finishedTarget_ && *finishedTarget_ != position && !scroller_.IsActive() &&
        !scroller_.IsInterrupted() && !(IsViewAtStart() && IsViewAtEnd())) {
        ReloadAt(position);
        pendingScroll_.targetItem = position;
    }
}

void UIBaseDataComponent::ScrollToItemPrivate(size_t position) {
    const ItemGeometry::Place* item = geometry_.Find(position);
    if (item == nullptr) {
        LogError("%s, given item pos=%zu is incorrect for the base=%zu", __func__, position,
                 window_.GetBase());
        ResetScrollState();
        return;
    }
    std::optional<FocusScrollLimit> limit;  // shortens the scroll below while a key is held
    if (position == GetCachedComponentPosition(GetFocusedChild())) {
        limit.emplace(*this, scroller_);
    }
    // Before the first item, the free space of SetContentStartOffset is shown too.
    const Vector2<int> start = position == 0 ? geometry_.GetMin() : item->corner;
    SmoothScrollTo(GetCentralScrollMode() ? item->Center() - geometry_.GetHalfViewport() : start);
}

void UIBaseDataComponent::ScrollByFocusChange() {
    // 1. Let a running scroll go on, or stop it.
    const FocusCause cause = GetFocusCause(*this);
    if ((scroller_.IsFlinging() || pendingScroll_.targetItem != NONE) &&
        cause == FocusCause::SUCCESSOR) {
        return;  // the user has not moved the focus, so the scroll goes on
    }
    // A fling would move the focused component out of view. But it goes on if an item has requested
    // the focus while it was loaded.
    const bool isInStep = IsInLayout() || scroller_.IsStepping();
    if (scroller_.IsFlinging() && (!isInStep || cause == FocusCause::KEY)) {
        StopScroll();
    }

    // 2. Find the focused component and its item. If the window is not laid out, the next layout
    // scrolls to them.
    UIComponent* const focused = FindFocusHolder(*this);
    UIComponent* const child = focused != nullptr ? FindItemAround(focused) : GetFocusedChild();
    if (child != nullptr && !IsReloadPending()) {
        ScrollBackToKeptItem(*child);
    }
    const ItemGeometry::Place* item = geometry_.Find(GetCachedComponentPosition(child));
    const bool isLaidOut = !IsReloadPending() && laidOutBase_ != NONE;
    if (item == nullptr || !isLaidOut) {
        // A fling may leave the focused component behind.
        pendingScroll_.scrollToFocus = !isLaidOut && !scroller_.IsFlinging();
        return;
    }

    // 3. Scroll to them.
    if (!GetCentralScrollMode()) {
        ScrollIntoView(focused != nullptr ? *focused : *child, *child);
        return;
    }
    const size_t index = geometry_.IndexOf(item->position);
    if (GetClosestToCenterComponentDistance(index) != Vector2<int>()) {
        // The end of an earlier scroll would release this item.
        pendingScroll_.targetItem = NONE;
        ScrollToItem(item->position);
    }
}

RectT<int> UIBaseDataComponent::GetRectWithFreeSpace(const UIComponent& item) const {
    const LayoutAxis axis = GetMainAxis();
    const RectT<int>& rect = item.GetRect();
    const size_t position = GetCachedComponentPosition(&item);
    const int room = std::max(axis.Of(geometry_.GetViewport()) - axis.Length(rect), 0);
    const int before = position == 0 ? std::clamp(contentStartOffset_, 0, room) : 0;
    const int after =
        position + 1 == GetTotalCount() ? std::clamp(contentEndOffset_, 0, room - before) : 0;
    const int length = axis.Length(rect) + before + after;
    return axis.IsVertical()
               ? RectT<int>(rect.x, rect.y - before, rect.width, length)
               : RectT<int>(rect.x - (IsLayoutRtl() ? after : before), rect.y, length, rect.height);
}

void UIBaseDataComponent::ScrollIntoView(UIComponent& focused, UIComponent& item) {
    PartToShow part(focused);
    part.GoUpTo(*this);
    part.SetSurroundings(item.GetRect());
    // A bar may lie over the free space at an end of the data. So show that space too, but do not
    // scroll only for it if a finger has tapped the item.
    if (GetFocusCause(*this) == FocusCause::KEY ||
        AlongScrollAxes(part.GetMoveDistance()) != Vector2<int>()) {
        part.SetSurroundings(GetRectWithFreeSpace(item));
    }
    const Vector2<int> distance = AlongScrollAxes(Mirror(part.GetMoveDistance()));
    if (distance == Vector2<int>()) {
        return;
    }
    // A scroll to another item may go on if the focused component will be in view too.
    const bool goesOn =
        scroller_.IsScrollingToTarget() && pendingScroll_.targetItem != NONE && part.IsInView();
    if (scroller_.IsActive() && !goesOn && !IsScrollingInWidenedWindow()) {
        StopScroll();
        if (!scroller_.IsActive()) {  // otherwise, a listener has started another scroll
            ScrollByFocusChange();    // StopScroll may have laid out the window again
        }
        return;
    }
    const Vector2<int> way = Mirror(GetRemainingScroll()) + distance;
    const Vector2<int> target = scrollPosition_ + way;
    scrollsToFocus_ = true;
    if (pendingScroll_.targetItem == NONE &&
        (window_.IsWidened() || ClampToRange(target) != target)) {
        // Load the items on the way, and release those that a running scroll has passed: a held key
        // would gather them.
        MoveWindowToView();
    }
    const FocusScrollLimit limit(*this, scroller_);  // shortens the scroll while a key is held
    SmoothScrollTo(scrollPosition_ + way);
}

Vector2<int> UIBaseDataComponent::GetRemainingScroll() const {
    return scroller_.IsScrollingToTarget() ? Mirror(scroller_.GetFinal() - scrollPosition_)
                                           : Vector2<int>();
}

RectT<int> UIBaseDataComponent::GetViewport(const UIComponent& /*child*/) const {
    const Vector2<int> corner = GetRemainingScroll();
    return {corner.x, corner.y, GetContentWidth(), GetContentHeight()};
}

void UIBaseDataComponent::ScrollAtOnce(const Vector2<int>& by) {
    if (AlongScrollAxes(by) == Vector2<int>() && !scroller_.IsFlinging()) {
        return;
    }
    Vector2<int> step = AlongScrollAxes(Mirror(GetRemainingScroll() + by));
    StopScroll();
    const size_t focusedIndex = geometry_.IndexOf(GetCachedComponentPosition(GetFocusedChild()));
    const LayoutAxis axis = GetMainAxis();
    if (GetCentralScrollMode() && focusedIndex != NONE &&
        axis.Of(geometry_[focusedIndex].size) <= axis.Of(geometry_.GetViewport())) {
        step = GetClosestToCenterComponentDistance(focusedIndex);
    }
    if (!DeferStep(step, /*unlessDataEnd=*/true)) {
        MoveComponentPortTo(scrollPosition_ + step, Overscroll::FORBIDDEN);
    }
}

// The scroller. -----------------------------------------------------------------------------------

void UIBaseDataComponent::SmoothScrollTo(const Vector2<int>& target) {
    const Vector2<int> end = ClampToRange(target);
    // A layout may have moved the view away from the position of the scroller.
    const bool isUnderWay =
        scroller_.IsScrollingToTarget() && scroller_.GetCurrent() == scrollPosition_;
    if (isUnderWay && scroller_.GetFinal() == end) {
        return;
    }
    scrollMayMoveWindow_ = false;
    scroller_.ScrollSmoothlyBy(scrollPosition_, end - scrollPosition_);
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
}

void UIBaseDataComponent::Fling(const Vector2<int>& velocity) {
    // If a scroll across windows runs already, the fling begins at the scroller's last position.
    if (!std::exchange(scrollMayMoveWindow_, true)) {
        lastScrollerPosition_ = scrollPosition_;
        SetScrollState(ScrollState::SETTLING);
    }
    centralFling_.StopAmending();
    pendingScroll_.targetItem = NONE;
    const Vector2<int> start = scrollPosition_;
    // The fling has no limits, because it may lead through many windows.
    const Vector2<int> end =
        scroller_.Fling(lastScrollerPosition_.x, lastScrollerPosition_.y, velocity.x, velocity.y,
                        INT_MIN, INT_MAX, INT_MIN, INT_MAX);
    centralFling_.Begin(start, end);
    AmendCentralScrollFling();
}

bool UIBaseDataComponent::ApplyReboundEffect() {
    overscroll_ = geometry_.GetDistanceBeyondData(scrollPosition_);
    if (!IsOverscrolled()) {
        return false;
    }
    scrollMayMoveWindow_ = false;
    // A listener may scroll, or add free space at the start. If the content fits that space, it has
    // come to rest already.
    SetScrollState(ScrollState::SETTLING);
    if (GetScrollState() == ScrollState::SETTLING && !HasHostStartedScroll()) {
        scroller_.ScrollSmoothlyBy(scrollPosition_, -overscroll_);
    }
    return true;
}

void UIBaseDataComponent::OnScrollerFinished() {
    const bool flingRanOut =
        !scroller_.IsInterrupted() && scrollMayMoveWindow_ && IsAttachedToWindow();
    SetHiPerformance(false);
    const auto isItemInCentre = [this] {
        return !IsReloadPending() &&
               GetClosestToCenterComponentDistance(GetCenterItemIndex()) == Vector2<int>();
    };
    if (flingRanOut && GetCentralScrollMode() && !geometry_.empty() && !isItemInCentre()) {
        // The items at the end of the fling were loaded too late to let it end with one of them in
        // the centre.
        scrollMayMoveWindow_ = false;
        centralFling_.StopAmending();
        ScrollToCenterItem();
        return;
    }
    const size_t target = pendingScroll_.targetItem;
    ResetScrollState();
    if (!scroller_.IsInterrupted() && !IsHeld() && ApplyReboundEffect()) {
        return;  // a finger has pulled the content away from where the scroll has led
    }
    // The listener may scroll to where the list is already. Such a scroll ends at once, and is not
    // told: the listener would do the same again, without end.
    if (!finishedTarget_) {
        finishedTarget_ = target;
        CallIfSet(scrollFinishedCallback_);
        finishedTarget_.reset();
    }
}

void UIBaseDataComponent::StopScrollWithoutLoading() {
    if (IsScrollingInWidenedWindow()) {
        ReloadAt(GetOriginItemForView());
    }
    StopScroll();
}

void UIBaseDataComponent::ResetScrollState() {
    const bool wasWindowWidened = IsScrollingInWidenedWindow();
    scrollsToFocus_ = false;
    centralFling_.StopAmending();
    if (std::exchange(scrollMayMoveWindow_, false)) {
        scroller_.crownTicks.EndRotation();
        UpdateLayerAttributes();
        SendBarrierfreeEvent(BarrierfreeEvent::SCROLLED, /*force=*/false);
    }
    // Outside a scene, a scroll to an item waits for the next layout.
    const size_t arrivedAt =
        IsAddedToScene() ? std::exchange(pendingScroll_.targetItem, NONE) : NONE;
    if (arrivedAt != NONE && !IsReloadPending()) {
        toldOffset_ = ScrollOf(*this);  // a rough estimate, because items on the way were missing
        LayOutAgain(arrivedAt);         // releases the items that the scroll has passed
        const size_t index = geometry_.IndexOf(arrivedAt);
        if (GetCentralScrollMode() && index != NONE) {
            const Vector2<int> toCenter = GetClosestToCenterComponentDistance(index);
            MoveComponentPortTo(scrollPosition_ + toCenter, Overscroll::FORBIDDEN);
        }
    }
    if (wasWindowWidened) {
        MoveWindowToView();
    }
    if (GetScrollState() == ScrollState::SETTLING) {
        SetScrollState(ScrollState::IDLE);
    }
}

bool UIBaseDataComponent::ScrollByViewport(bool isForward) {
    const std::vector<Position2Component>& items = GetItems();
    if (items.empty() || (isForward ? IsViewAtEnd() : IsViewAtStart())) {
        return false;
    }
    if (GetCentralScrollMode()) {
        StopScroll();
        const Position2Component* nearest = FindItemNearestToCenter();
        if (nearest == nullptr) {
            return true;  // a listener has replaced the items at the end of the scroll
        }
        const size_t centre = nearest->position;
        if (centre == (isForward ? GetTotalCount() - 1 : 0)) {
            return false;
        }
        ScrollToItem(isForward ? centre + 1 : centre - 1);
        return true;
    }
    const LayoutAxis axis = GetMainAxis();
    const Vector2<int> size = geometry_.GetViewport();
    std::vector<RectT<int>> places;
    for (size_t i = 0; i < geometry_.size(); ++i) {
        const ItemGeometry::Place& place = geometry_[i];
        places.emplace_back(place.corner.x, place.corner.y, place.size.x, place.size.y);
    }
    // If the list still scrolls to the focused item, go on from there.
    const Vector2<int> rest =
        IsScrollingInWidenedWindow() ? Mirror(GetRemainingScroll()) : Vector2<int>();
    const Vector2<int> start = scrollPosition_ + rest;
    const int offset =
        GetDistanceToNextView(axis, {start.x, start.y, size.x, size.y}, places, isForward);
    StopScroll();
    ScrollThroughWindows(rest + axis.Join(offset, 0));
    return true;
}

void UIBaseDataComponent::ScrollThroughWindows(const Vector2<int>& distance) {
    if (!IsScrollingInWidenedWindow()) {  // otherwise, StopScroll would release the focused item
        StopScroll();
        scrollMayMoveWindow_ = true;
        lastScrollerPosition_ = scrollPosition_;
    }
    const FocusScrollLimit limit(*this, scroller_);  // shortens the scroll while a key is held
    scroller_.ScrollSmoothlyBy(scrollPosition_, distance);
}

void UIBaseDataComponent::ShowScrollBars() {
    scrollBarsShown_ = true;
    UpdateLayerAttributes();
    scroller_.UpdateFadeCounts();
}

void UIBaseDataComponent::RemoveFromScene() {
    if (scroller_.IsScrollingToTarget() && !IsOverscrolled() && !IsReloadPending()) {
        // The scroll counts as completed.
        MoveComponentPortTo(scroller_.GetFinal(), Overscroll::FORBIDDEN);
    }
    StopScrollWithoutLoading();  // the data may be gone
    overscroll_ = {};
    itemTransition_.End();
    if (!IsReloadPending()) {
        const bool centers = GetCentralScrollMode() && !geometry_.empty();
        const Vector2<int> target =
            scrollPosition_ +
            (centers ? GetClosestToCenterComponentDistance(GetCenterItemIndex()) : Vector2<int>());
        if (!centers || !MoveWindowToward(target)) {
            MoveComponentPortTo(target, Overscroll::FORBIDDEN);
        }
    }
    pendingScroll_.centerNearest |= IsReloadPending() && GetCentralScrollMode();
    UIComponentContainer::RemoveFromScene();
}

void UIBaseDataComponent::SetHiPerformance(bool on) {
    if (std::exchange(isHighPerformance_, on) != on) {
        LogDebug("After SetHiPerformance isBolvexOpen_ = %d", isHighPerformance_);
    }
}

// Drags. ------------------------------------------------------------------------------------------

void UIBaseDataComponent::HandleScrollDown(const DragInfo& info) {
    scrollBarDrag_ = IsOnScrollBar(*this, info.downPoint);
    CancelScrollToItem();
    scroller_.HandleDown();
}

void UIBaseDataComponent::CancelScrollToItem() {
    if (std::exchange(pendingScroll_.targetItem, NONE) != NONE) {
        toldOffset_ = ScrollOf(*this);  // a rough estimate, because items on the way were missing
        MoveWindowToView();
    }
}

void UIBaseDataComponent::HandleScrollStart(const DragInfo& info) {
    scrollBarDrag_ =
        !scroller_.nonTouchScroller.IsDragging() && IsOnScrollBar(*this, info.startPoint);
    scrollMayMoveWindow_ = false;
    CancelScrollToItem();
    scroller_.SetDeviceType(GetDeviceType());
    scroller_.HandleStart(info, /*physical=*/true);
    SetHiPerformance(true);
}

void UIBaseDataComponent::HandleScrollUpdate(const DragInfo& info) {
    if (provider_ == nullptr || GetLayoutManager() == nullptr) {
        return;
    }
    const Vector2<int> point = scrollBarDrag_ ? scroller_.GetDragPoint() + GetMoveByScrollBar(info)
                                              : TruncToInt(info.updatePoint);
    const Vector2<int> step = AlongScrollAxes(Mirror(scroller_.Advance(point)));
    if (IsOverscrolled() || !DeferStep(step, /*unlessDataEnd=*/GetReboundEffect())) {
        MoveComponentPortTo(scrollPosition_ + scroller_.Damp(step), Overscroll::IF_PULLED);
    }
}

Vector2<int> UIBaseDataComponent::GetMoveByScrollBar(const DragInfo& info) const {
    // CalcContentMove assumes a scroll bar that is as long as the view without its padding. The bar
    // is as long as the whole view.
    const auto moveOf = [this](const UIScrollBar* bar, LayoutAxis axis, double delta) {
        const int64_t move = bar != nullptr ? bar->CalcContentMove(TruncToInt(delta)) : 0;
        return SaturatedInt(move * axis.ContentSize(*this) / std::max(axis.Length(GetRect()), 1));
    };
    return {moveOf(GetHorizontalScrollBar(), X_AXIS, info.deltaX),
            moveOf(GetVerticalScrollBar(), Y_AXIS, info.deltaY)};
}

void UIBaseDataComponent::HandleScrollEnd(const DragInfo& info) {
    scroller_.HandleEnd();
    const bool onScrollBar = std::exchange(scrollBarDrag_, false);
    if (provider_ == nullptr || GetLayoutManager() == nullptr) {
        SetScrollState(ScrollState::IDLE);
        return;
    }
    if (HasHostStartedScroll() || ApplyReboundEffect()) {
        return;
    }
    const auto velocity =
        scroller_.GetFlingVelocity(AlongScrollAxes(Mirror(TruncToInt(info.velocity))));
    if (velocity && !onScrollBar) {
        Fling(*velocity);
    } else if (!ScrollToCenterItem()) {
        scroller_.Rest();
    }
}

void UIBaseDataComponent::HandleScrollCancel(const DragInfo& /*info*/) {
    if (!HasHostStartedScroll() && !ApplyReboundEffect() && !ScrollToCenterItem()) {
        SetScrollState(ScrollState::IDLE);
    }
}

void UIBaseDataComponent::NestedScrollStarted() {
    StopScroll();
    nestedScrolling_ = true;
}

void UIBaseDataComponent::NestedScrollStopped() {
    nestedScrolling_ = false;
    if (!HasHostStartedScroll() && !ApplyReboundEffect()) {
        OnScrollerFinished();
        ScrollToCenterItem();
    }
}

// Wheel and crown. --------------------------------------------------------------------------------

bool UIBaseDataComponent::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    lastCenterItem_ = NONE;
    scroller_.StartNonTouchDrag(event);
    return true;
}

bool UIBaseDataComponent::OnNonTouchScrollUpdate(const MultimodalEventImpl& /*event*/, float dx,
                                                 float dy) {
    scroller_.nonTouchScroller.MoveDrag(GetMainAxis(), dx, dy);
    return true;
}

bool UIBaseDataComponent::OnNonTouchScrollEnd() {
    SetHiPerformance(false);
    scroller_.nonTouchScroller.EndDrag();
    if (!scrollMayMoveWindow_) {  // otherwise a fling goes on, and its end also ends the ticks
        scroller_.crownTicks.EndRotation();
    }
    return true;
}

}  // namespace KIVO::QOR
