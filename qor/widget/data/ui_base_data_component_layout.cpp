// Measuring and laying out the window of a data container, and the range in which it scrolls.
#include <algorithm>
#include <utility>

#include "qor/component/focus_keeper.h"
#include "qor/component/part_to_show.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/component/window_focus.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {

// Measuring. --------------------------------------------------------------------------------------

void UIBaseDataComponent::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    specs_ = {widthSpec, heightSpec};

    // 1. Apply what has changed. This may move the window.
    if (boundary_.HaveLostElement()) {
        ForceReload();  // plain boundary lines replace those whose element was destroyed
    }
    if (!pendingChanges_.empty()) {
        UpdateAllItems();
    }

    // 2. If the window has moved, load it. This measures its items.
    if (IsReloadPending()) {
        LoadWindow();
        if (pendingScroll_.targetItem == NONE) {
            return;
        }
    }

    // 3. Measure the items of the present window. During a scroll to an item, these are also the
    // items of the old window, which stay until the scroll ends.
    MeasureItems();
}

void UIBaseDataComponent::MeasureItems() {
    UIComponentContainer::OnMeasureContent(specs_.x, specs_.y);
    const LayoutAxis axis = GetMainAxis();
    const int available = GetAvailableSize();
    // Without a limit, the container is at most GetAvailableSize long. Only a layout manager that
    // loads all items may make it longer.
    if (MeasureSpec::GetMode(axis.Of(specs_)) != MeasureSpec::UNSPECIFIED || available == 0 ||
        !IsInstanceOf<UIDirectionalLayoutManager>(GetLayoutManager())) {
        return;
    }
    Vector2<int> size = MeasuredViewport();
    int& length = axis.IsVertical() ? size.y : size.x;
    length = std::min(length, available);
    SetContentMeasuredDimension(size.x, size.y);
}

int UIBaseDataComponent::GetAvailableSize() const {
    const LayoutAxis axis = GetMainAxis();
    const uint32_t spec = axis.Of(specs_);
    const int specSize = MeasureSpec::GetSize(spec);
    if (MeasureSpec::GetMode(spec) != MeasureSpec::UNSPECIFIED) {
        return specSize;
    }
    const UISceneManager* scene = GetSceneManager();
    const int screenful = scene != nullptr ? axis.Of(scene->GetWidth(), scene->GetHeight()) : 0;
    return std::max({specSize, screenful / 2, axis.SuggestedMinimum(*this)});
}

void UIBaseDataComponent::LoadWindow() {
    LoadItems();
    if (scrollsToFocus_ && pendingScroll_.targetItem == NONE) {
        LoadItemsUpTo(GetCachedComponentPosition(FocusKeeper(*this).GetItem()));
    }
}

void UIBaseDataComponent::LoadItemsUpTo(size_t position) {
    const auto [first, last] = std::minmax({position, window_.GetOriginItem()});
    // Do not make the user wait for very many new items.
    if (last - first < 2 * GetItemCount() && window_.WidenTo(position)) {
        LoadItems();
    }
}

void UIBaseDataComponent::LoadItems() {
    UILayoutManager* manager = GetLayoutManager();
    if (manager == nullptr) {
        return;
    }
    isUpdatingWindow_ = true;
    boundary_.BeginLoad();
    originItemEnd_.reset();
    window_.BeginLoad();
    manager->SetViewPortFilledCallback(
        [this](size_t measured) { return OnViewPortFilled(measured); });
    MeasureItems();
    manager->SetViewPortFilledCallback(nullptr);
    if (window_.EndLoad() && pendingScroll_.offsetFromOrigin) {
        // The data ended before the view was full: show their end.
        pendingScroll_.offsetFromOrigin = Vector2<int>(INT_MAX, INT_MAX);
    }
}

bool UIBaseDataComponent::OnViewPortFilled(size_t measured) {
    if (!boundary_.MayEndLoad(measured)) {
        return false;
    }
    // The window moves on only when the view has scrolled past the origin item. So the items after
    // the origin item have to fill the view.
    const UILayoutManager& manager = *GetLayoutManager();
    const int64_t lengthOutOfView = window_.NeedsItemsAfterOrigin()
                                        ? originItemEnd_.value_or(INT_MAX)
                                        : manager.GetFirstItemLength();
    const int64_t length = GetMainAxis().Of(manager.GetRequestedContentSize());
    return length - lengthOutOfView >= GetAvailableSize() && window_.CountFilled();
}

// Layout. -----------------------------------------------------------------------------------------

void UIBaseDataComponent::OnSizeChanged(int, int, int, int) {
    CorrectScrollAfterChange();
    // A window that was loaded in this frame has been loaded for the new size.
    if (!window_.IsLoaded()) {
        ReloadForViewport();
    }
}

void UIBaseDataComponent::OnLayout(const RectT<int>& rect) {
    if (LayOutAndTell(rect)) {
        // Show in this frame already what a listener has changed: removed items would leave a gap.
        // What it changes after that waits for the next frame.
        OnMeasureContent(specs_.x, specs_.y);
        LayOutAndTell(rect);
    }
}

bool UIBaseDataComponent::LayOutAndTell(const RectT<int>& rect) {
    scrollInLayout_ = scrollInLayout_.value_or(Vector2<int>());
    LayOut(rect);
    if (IsReloadPending()) {
        return false;  // the next layout completes this one
    }
    // The layout is complete, so a listener may change the data. It gets the offset from before the
    // layout as the old one.
    const bool wasUpdatingWindow = std::exchange(isUpdatingWindow_, false);
    const Vector2<int> offset = ScrollOf(*this);
    const Vector2<int> distance = *std::exchange(scrollInLayout_, {});
    scrollX_ -= distance.x;
    scrollY_ -= distance.y;
    TellScrollListeners(offset);
    isUpdatingWindow_ = wasUpdatingWindow;
    return IsReloadPending();
}

void UIBaseDataComponent::LayOut(const RectT<int>& rect) {
    fadeLayer_->SetRect({0, 0, GetWidth(), GetHeight()});
    if (!IsReloadPending() && !geometry_.empty() && geometry_.GetViewport() != MeasuredViewport()) {
        ReloadForViewport();  // the padding has changed
    }

    // 1. If the window has moved since it was measured, leave it to the next layout. But a new size
    // across the scroll axis changes all items in view, and a new width shifts those of a mirrored
    // row. So load the window now, or they would be wrong for a frame.
    const LayoutAxis across = GetMainAxis().Cross();
    const bool hasNewBreadth = across.Of(geometry_.GetViewport()) != across.Of(MeasuredViewport());
    if (IsReloadPending() && !window_.IsLoaded() && (hasNewBreadth || GetScrollAxes().mirrored)) {
        OnMeasureContent(specs_.x, specs_.y);
    }
    if (IsReloadPending() && !window_.IsLoaded()) {
        UIComponent::OnLayout(rect);
        return;
    }

    // 2. Lay out a window that was loaded by this layout.
    if (IsReloadPending()) {
        const bool wasPulled = IsOverscrolled();
        LayOutMovedWindow();
        RunPendingScroll(wasPulled);
        return;
    }

    // 3. Otherwise, lay out the present window again.
    const Vector2<int> oldSize = geometry_.GetContentSize();
    if (IsScrollingInWidenedWindow()) {
        LayOutAgain(FindAnchor());  // an item that the scroll has passed may have another length
    } else {
        LayOutWindow();
        RestoreView(scrollPosition_);
        SetComponentPortPosition(scrollPosition_);
    }
    // If the free space after the last item has become smaller, the view may lie beyond its end.
    const bool isBeyondEnd = geometry_.GetDistanceBeyondData(scrollPosition_) != overscroll_;
    if (pendingScroll_.targetItem != NONE) {
        if (!scroller_.IsActive()) {
            ScrollToItemPrivate(pendingScroll_.targetItem);
        }
    } else if ((geometry_.GetContentSize() != oldSize || isBeyondEnd) && !GetItems().empty()) {
        ForceReload();
    }
    // Items may have changed their lengths, so a scroll to the focus may have to lead elsewhere.
    pendingScroll_.scrollToFocus |= scrollsToFocus_;
    ScrollAfterLayout();
}

void UIBaseDataComponent::LayOutWindow() {
    boundary_.HideUnused(GetItemCount());
    laidOutBase_ = NONE;  // the layout moves the components away from the scroll position
    KeepReorderedItemsInPlace([&] {
        UIComponentContainer::OnLayout({0, 0, GetContentWidth(), GetContentHeight()});
    });
    RecordGeometry();
}

void UIBaseDataComponent::LayOutMovedWindow() {
    window_.SetLaidOut();
    const Vector2<int> step = std::exchange(pendingScroll_.step, {}).value_or(Vector2<int>());
    const bool showedFreeSpace = IsOverscrolled() || GetMainAxis().Of(scrollPosition_) < 0;

    // 1. Choose the anchor, an item that stays where it is on the screen. That is the item in the
    // centre, or else one of the items that both windows have, so first release the others. During
    // a scroll to an item, the items of the old window stay until the scroll ends.
    const bool anchorsCenter = ShouldAnchorCenter();
    std::optional<ItemGeometry::Anchor> anchor;
    if (anchorsCenter) {
        anchor = geometry_.GetAnchor(GetCenterItemPosition(), scrollPosition_, /*centered=*/true);
    }
    std::optional<ItemGeometry::Anchor> focused;  // the focused item, if it has to stay in view
    if (pendingScroll_.targetItem == NONE) {
        focused = FindFocusedItemInView();
        const bool hasNewSize = geometry_.GetViewport() != MeasuredViewport();
        // After a change of the size, CursorInView scrolls to a text cursor.
        pendingScroll_.scrollToFocus |= focused && hasNewSize && !IsUserTypingIn(*this);
        if (!focused || hasNewSize || IsInTouchMode() || step != Vector2<int>()) {
            focused.reset();
        } else {
            LoadItemsUpTo(focused->position);  // new items may have pushed it out of the window
            window_.SetLaidOut();
        }
        ReleaseIrrelevantItems();
    }
    if (!anchor) {
        anchor = FindAnchor();
    }

    // 2. Lay out the new window.
    const bool hadItemsInView = geometry_.FindFirstVisible(scrollPosition_) != NONE;
    const size_t oldBase = laidOutBase_;
    LayOutWindow();
    pendingScroll_.centerNearest |= anchor && anchor->centered;
    if (anchor && pendingScroll_.centerNearest && !pendingScroll_.HasRequestedPosition()) {
        LoadItemsBefore(*anchor);
    }

    // 3. Bring the anchor back to its place. But if new items have pushed the focused one beyond
    // the end of the view, bring that back.
    std::optional<Vector2<int>> restored = anchor ? geometry_.Restore(*anchor) : std::nullopt;
    const ItemGeometry::Place* place = focused ? geometry_.Find(focused->position) : nullptr;
    if (restored && place != nullptr &&
        GetMainAxis().Of(place->corner + place->size - *restored - geometry_.GetViewport()) > 0) {
        anchor = focused;
        restored = geometry_.Restore(*anchor);
    }
    const bool lostFillItems = std::exchange(fillItemsReleased_, false);
    const bool isSameWindow =
        !anchorsCenter && oldBase == window_.GetBase() && pendingScroll_.targetItem == NONE;
    if (!restored && !isSameWindow) {
        ShowUnrelatedWindow(oldBase);
        return;
    }
    const auto isEmptyAt = [this](const Vector2<int>& position) {
        return geometry_.FindFirstVisible(position) == NONE;
    };
    const Vector2<int> position = restored.value_or(scrollPosition_);
    if (IsOverscrolled() && isEmptyAt(position)) {
        // All items that a pulled view has shown were removed. The next ones take their place, or
        // if they are too short to be in view there, come back to the end of the list.
        const Vector2<int> end = ClampToRange(position);
        const Vector2<int> pulled = end + overscroll_;
        RestoreView(hadItemsInView && isEmptyAt(pulled) ? end : pulled);
    } else if (restored) {
        RestoreView(*restored);
        const LayoutAxis axis = GetMainAxis();
        const ItemGeometry::Place& item = *geometry_.Find(anchor->position);
        const bool isOutOfView = axis.Of(scrollPosition_ - item.corner) > axis.Of(item.size);
        if (isOutOfView && lostFillItems && !isSameWindow && !window_.IsAtEnd()) {
            scrollPosition_ = item.corner;
        }
        if (focused && window_.IsWidened()) {
            MoveWindowToView();
        }
    }

    // 4. Complete the step that has moved the window.
    CompleteStep(step, showedFreeSpace);
}

bool UIBaseDataComponent::ShouldAnchorCenter() const {
    const bool hasNewSize = geometry_.GetViewport() != MeasuredViewport();
    return GetCentralScrollMode() && pendingScroll_.targetItem == NONE && !geometry_.empty() &&
           (pendingScroll_.centerNearest || hasNewSize);
}

void UIBaseDataComponent::ShowUnrelatedWindow(size_t oldBase) {
    const bool isScrollUnderWay = scrollMayMoveWindow_ || scroller_.IsDragging() ||
                                  pendingScroll_.offsetFromOrigin.has_value();
    pendingScroll_.centerNearest |= GetCentralScrollMode() && !isScrollUnderWay;
    const bool fromEnd = oldBase != NONE && oldBase > window_.GetBase();
    MoveComponentPortTo(fromEnd ? geometry_.GetMax() : geometry_.GetMin(), Overscroll::FORBIDDEN);
}

void UIBaseDataComponent::CompleteStep(const Vector2<int>& step, bool showedFreeSpace) {
    Vector2<int> target = scrollPosition_ + step;
    // The window has moved before the lengths of its new items were known. If it does not reach the
    // target, it moves on at once: in the next frame, the rest of the step would be a jerk. Only
    // where very many items lie on the way, the next layouts complete the step.
    constexpr int MOST_LOADS = 20;
    int loads = 0;
    const bool mayMoveOn = (step != Vector2<int>() || scrollMayMoveWindow_ || showedFreeSpace) &&
                           !pendingScroll_.HasRequestedPosition();
    while (mayMoveOn && loads < MOST_LOADS && target != ClampToRange(target)) {
        const auto anchor = geometry_.GetAnchor(FindItemAtStep(target), target);
        if (!anchor || !window_.MoveTo(CalcProbablyItemPos(target - scrollPosition_))) {
            break;
        }
        LoadAndLayOut();
        // Positions count from the start of the new window now.
        const Vector2<int> restored = geometry_.Restore(*anchor).value_or(geometry_.GetMin());
        RestoreView(scrollPosition_ + restored - std::exchange(target, restored));
        ++loads;
    }
    MoveComponentPortTo(target, Overscroll::IF_PULLED);
    const Vector2<int> rest = target - scrollPosition_;
    if (scrollMayMoveWindow_ && GetCentralScrollMode()) {
        lastScrollerPosition_ -= rest;  // the next step of the fling makes up for it
    } else if (loads == MOST_LOADS) {
        DeferStep(rest, /*unlessDataEnd=*/true);
    }
}

std::optional<ItemGeometry::Anchor> UIBaseDataComponent::FindAnchor() const {
    const size_t first = geometry_.FindFirstVisible(scrollPosition_);
    if (GetCachedComponent(first) != nullptr) {
        return geometry_.GetAnchor(first, scrollPosition_);
    }
    for (const Position2Component& item : GetItems()) {
        if (const auto anchor = geometry_.GetAnchor(item.position, scrollPosition_)) {
            return anchor;
        }
    }
    return std::nullopt;
}

std::optional<ItemGeometry::Anchor> UIBaseDataComponent::FindFocusedItemInView() {
    UIComponent* const focused = FindFocusHolder(*this);
    UIComponent* item = FindItemAround(focused);
    if (item == nullptr || GetCentralScrollMode() || pendingScroll_.offsetFromOrigin ||
        GetScrollState() != ScrollState::IDLE) {
        return std::nullopt;
    }
    // CursorInView only shows the field in which the user types, and not all of its item.
    PartToShow part(IsUserTypingIn(*item) ? *focused : *item);
    part.GoUpTo(*this);
    const Vector2<int> viewport = geometry_.GetViewport();
    if (!RectT<int>(0, 0, viewport.x, viewport.y).Contains(part.GetPart())) {
        return std::nullopt;
    }
    const Vector2<int> corner(item->GetLeft(), item->GetTop());
    return ItemGeometry::Anchor{GetCachedComponentPosition(item), /*centered=*/false,
                                geometry_.MirrorCorner(corner, item->GetWidth())};
}

void UIBaseDataComponent::RunPendingScroll(bool wasPulled) {
    AmendCentralScrollFling();
    if (const auto offset = std::exchange(pendingScroll_.offsetFromOrigin, {})) {
        MoveComponentPortTo(geometry_.GetOrigin() + *offset, Overscroll::FORBIDDEN);
    }
    if (GetCentralScrollMode() && pendingScroll_.targetItem != NONE) {
        // The target can only come to the centre if enough items lie before it.
        LoadItemsBefore({pendingScroll_.targetItem, /*centered=*/true, /*offset=*/{}});
        SetComponentPortPosition(scrollPosition_);
    }
    ShowScrollBars();
    UpdateFadeLayer();
    if (pendingScroll_.targetItem == NONE) {
        // The end of the data may have moved, so pulled content springs back to another place. If
        // it is not pulled any more, it goes on to where it would have come to rest, unless the
        // change has left nothing of it in view.
        if (wasPulled && !IsHeld() && (IsOverscrolled() || !scrollMayMoveWindow_)) {
            const bool goesOn = !IsOverscrolled() && scroller_.GetCurrent() == scrollPosition_;
            SmoothScrollTo(goesOn ? scroller_.GetFinal() : scrollPosition_);
        }
    } else if (!IsReloadPending()) {  // otherwise, the next layout loads the item
        // If the item was removed meanwhile, the nearest one moves to the centre.
        pendingScroll_.centerNearest = geometry_.Find(pendingScroll_.targetItem) == nullptr;
        ScrollToItemPrivate(pendingScroll_.targetItem);
    }
    ScrollAfterLayout();
}

void UIBaseDataComponent::ScrollAfterLayout() {
    if (!IsReloadPending() && std::exchange(pendingScroll_.scrollToFocus, false)) {
        ScrollByFocusChange();
    }
    if (!IsReloadPending()) {
        HandleCentralModeInLayout();
    }
}

void UIBaseDataComponent::LoadMoreItems(size_t number, bool atEnd) {
    // A running scroll to an item has to arrive there, although the new items may lie before it.
    const auto target = geometry_.GetAnchor(pendingScroll_.targetItem, scrollPosition_);
    const auto anchor = target ? target : FindAnchor();
    window_.Widen(number, atEnd);
    LayOutAgain(anchor);
}

void UIBaseDataComponent::LoadAndLayOut() {
    const bool wasUpdatingWindow = std::exchange(isUpdatingWindow_, true);
    if (IsReloadPending()) {
        LoadWindow();
    }
    window_.SetLaidOut();
    if (pendingScroll_.targetItem == NONE) {
        ReleaseIrrelevantItems();
    }
    MeasureItems();
    LayOutWindow();
    isUpdatingWindow_ = wasUpdatingWindow;
}

void UIBaseDataComponent::LayOutAgain(const std::optional<ItemGeometry::Anchor>& anchor) {
    LoadAndLayOut();
    ShowAnchor(anchor);
}

void UIBaseDataComponent::ShowAnchor(const std::optional<ItemGeometry::Anchor>& anchor) {
    UpdateFadeLayer();
    const auto restored = anchor ? geometry_.Restore(*anchor) : std::nullopt;
    if (restored) {
        RestoreView(*restored);
    }
    const Vector2<int> target = restored.value_or(geometry_.GetMin());
    overscroll_ = IsOverscrolled() ? geometry_.GetDistanceBeyondData(target) : Vector2<int>();
    SetComponentPortPosition(ClampToRange(target) + overscroll_);
}

void UIBaseDataComponent::AfterLayout() {
    if (!IsReloadPending()) {
        itemTransition_.Run();
    }
    UIComponentContainer::AfterLayout();
    isUpdatingWindow_ = false;
    // Requests that came after the measuring end with this layout too, so they need another one.
    if (GetLayoutManager() != nullptr && (IsReloadPending() || !pendingChanges_.empty())) {
        RequestLayout();
    }
}

// The geometry. -----------------------------------------------------------------------------------

Vector2<int> UIBaseDataComponent::MeasuredViewport() const {
    return {GetContentMeasuredWidth(), GetContentMeasuredHeight()};
}

void UIBaseDataComponent::RecordGeometry() {
    const UILayoutManager* manager = GetLayoutManager();
    const Vector2<int> viewport = MeasuredViewport();
    geometry_.Begin(GetScrollAxes(), viewport,
                    manager != nullptr ? manager->GetRequestedContentSize() : viewport);
    laidOutBase_ = GetItems().empty() ? NONE : window_.GetBase();
    const size_t count = GetItems().empty() ? 0 : GetVirtualChildCount();
    for (size_t i = 0; i < count; ++i) {
        ItemGeometry::Place place;
        if (const UIComponent* child = GetVirtualChildAt(i)) {
            place.size = {child->GetMeasuredWidth(), child->GetMeasuredHeight()};
            place.corner =
                geometry_.MirrorCorner({child->GetLeft(), child->GetTop()}, place.size.x);
            place.position = GetCachedComponentPosition(child);
        }
        geometry_.Add(place);
    }
    CalcScrollRange();
}

void UIBaseDataComponent::CalcScrollRange() {
    if (geometry_.empty()) {
        return;
    }
    ItemGeometry::Limits limits;
    limits.wholeWindow =
        GetCentralScrollMode() || pendingScroll_.targetItem != NONE || IsScrollingInWidenedWindow();
    // `position` is that of the first or the last item of the data.
    const auto makeEnd = [&](size_t position, bool isWindowAtEnd, int offset) {
        const bool isInWindow = geometry_.Find(position) != nullptr;
        const bool canBeCentred = GetCentralScrollMode() && isInWindow && provider_ != nullptr &&
                                  provider_->IsSnapInCentralScrollMode(position);
        const bool isReached = isWindowAtEnd || (limits.wholeWindow && isInWindow);
        return ItemGeometry::End{isReached, canBeCentred ? position : NONE, offset};
    };
    limits.originItem = window_.GetItemsBeforeOrigin() > 0 ? window_.GetOriginItem() : NONE;
    limits.viewportEnd = window_.IsAtEnd() ? NONE : window_.GetViewportEnd();
    limits.start = makeEnd(/*position=*/0, window_.IsAtStart(), contentStartOffset_);
    // If the items do not fill the view, some of the free space after them is in view already, or
    // all of it. Only in central scroll mode does such a list scroll nevertheless.
    int endOffset = contentEndOffset_;
    const int rest = GetMainAxis().Of(geometry_.GetViewport() - geometry_.GetContentSize());
    if (rest > 0 && !GetCentralScrollMode()) {
        endOffset =
            std::max(SaturatingSubtract(endOffset, rest), -std::max(contentStartOffset_, 0));
    }
    // The last item may be in view before the window has moved as far as it can.
    const bool isEndInViewport = window_.GetViewportEnd() == GetTotalCount();
    limits.end = makeEnd(GetTotalCount() - 1, window_.IsAtEnd() || isEndInViewport, endOffset);
    geometry_.SetRange(limits);
}

}  // namespace KIVO::QOR
