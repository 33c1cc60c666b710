// The content of a scroll view, its limits, and the scrolls that run by themselves.
#include "qor/widget/scroll/ui_scroll_view.h"

#include <algorithm>
#include <utility>

#include "qor/device/barrierfree_records.h"
#include "qor/widget/scroll/scroll_points.h"

namespace KIVO::QOR {
namespace {

/// A limit below 0 counts as 0.
int Within(int64_t position, int limit) {
    return static_cast<int>(std::clamp<int64_t>(position, 0, std::max(limit, 0)));
}

Vector2<int> Within(const Vector2<int>& position, const Vector2<int>& limits) {
    return {Within(position.x, limits.x), Within(position.y, limits.y)};
}

/// Negative before the start.
int Beyond(int position, int limit) {
    return position - Within(position, limit);
}

int RangeOf(int content, int room) {
    return content == 0 ? 0 : std::max(SaturatedInt(int64_t{content} - room), 0);
}

Vector2<int> MarginsBefore(const UIComponent& content) {
    return {X_AXIS.Margins(content).before, Y_AXIS.Margins(content).before};
}

Vector2<int> PlaceOf(const UIComponent& component) {
    return {component.GetLeft(), component.GetTop()};
}

/// The shortest scroll that shows `size` from `start` on; or its start, when it does not fit.
int DistanceIntoView(int start, int size, int view) {
    const int overhang = SaturatedInt(int64_t{start} + size - view);
    return start < 0 || size > view ? start : std::max(overhang, 0);
}

}  // namespace

UIScrollView::UIScrollView() {
    SetClassName("UIScrollView");
    UIComponentContainer::SetLayoutManager(&scrollLayoutManager_);
    SetClipEnabled(true);
    SetRotationDeadZoneEnabled(true);
    SetupUnifiedNonTouchScroller();
}

void UIScrollView::SetFillComponentPort(bool fill) {
    if (auto* manager = QorDynamicCast<UIScrollLayoutManager>(GetLayoutManager())) {
        manager->SetFillComponentPort(fill);
    }
}

bool UIScrollView::GetFillViewport() const {
    const auto* manager = QorDynamicCast<UIScrollLayoutManager>(GetLayoutManager());
    return manager != nullptr && manager->IsFillComponentPort();
}

// The content. ------------------------------------------------------------------------------------

bool UIScrollView::IsVerticalMode() const {
    return !IsScrollable() || GetChildAt(0)->GetWidth() <= GetWidth();
}

int UIScrollView::GetScrollContentWidth() const {
    const UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return GetWidth();
    }
    return layingOut_ ? content->GetMeasuredWidth() : content->GetWidth();
}

int UIScrollView::GetScrollContentHeight() const {
    return IsScrollable() ? GetChildAt(0)->GetHeight() : GetHeight();
}

int UIScrollView::ComputeHorizontalScrollRange() const {
    return IsScrollable() ? RangeOf(GetScrollContentWidth(), GetContentWidth()) : 0;
}

int UIScrollView::ComputeVerticalScrollRange() const {
    return IsScrollable() ? RangeOf(GetScrollContentHeight(), GetContentHeight()) : 0;
}

Vector2<int> UIScrollView::GetScrollRange() const {
    return {ComputeHorizontalScrollRange(), ComputeVerticalScrollRange()};
}

Vector2<int> UIScrollView::GetContentExcess() const {
    return SaturatedDifference({GetScrollContentWidth(), GetScrollContentHeight()},
                               {GetWidth(), GetHeight()});
}

Vector2<int> UIScrollView::RestingPlaceOf(const UIComponent& content) const {
    return SaturatedSum(MarginsBefore(content), alignmentShift_);
}

Vector2<int> UIScrollView::ComputeScrollLimits() {
    return {pausesX_.ComputeLimit(scrollX_, ComputeHorizontalScrollRange(), dragMoved_),
            pausesY_.ComputeLimit(scrollY_, ComputeVerticalScrollRange(), dragMoved_)};
}

int UIScrollView::GetOverBorderVal(int x, int y) const {
    const LayoutAxis main = GetMainAxis();
    return reboundEffect_ ? Beyond(main.Of(x, y), main.Of(GetScrollRange())) : 0;
}

void UIScrollView::OnLayout(const RectT<int>& rect) {
    UIStackLayout::OnLayout(rect);
    const UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return;
    }
    // A larger content that is aligned to the middle or the end would lose its start.
    const Vector2<int> shift = SaturatedDifference(SaturatedSum(PlaceOf(*content), ScrollOf(*this)),
                                                   MarginsBefore(*content));
    alignmentShift_ = {std::max(shift.x, 0), std::max(shift.y, 0)};
}

void UIScrollView::AfterLayout() {
    layingOut_ = false;
    UIStackLayout::AfterLayout();
    if (IsScrollable()) {
        const Vector2<int> excess = GetContentExcess();
        const DragMode ifWider = excess.y > 0 ? DragMode::BOTH : DragMode::HORIZONTAL;
        const DragMode mode = excess.x > 0 ? ifWider : DragMode::VERTICAL;
        if (mode != GetDragMode()) {
            SetDragMode(mode);
        }
    }
    if (std::exchange(scrollBarConfigChanged_, false)) {
        ScrollByFocusChange();
    }
    ScrollToBeginIfOverscrolled();
}

// Moving it. --------------------------------------------------------------------------------------

void UIScrollView::ScrollTo(int x, int y) {
    UIComponent* content = GetChildAt(0);
    if (content == nullptr) {
        return;
    }
    const LayoutAxis main = GetMainAxis();
    const Vector2<int> limits = ComputeScrollLimits();
    const int from = main.Of(scrollX_, scrollY_);
    crownTicks_.Count(*this, SaturatedInt(int64_t{main.Of(x, y)} - from), from <= 0,
                      from >= main.Of(limits));

    const Vector2<int> target = ClampTarget({x, y}, limits);
    const LayoutAxis cross = main.Cross();
    const bool goesOnAcross =
        cross.Of(target) == cross.Of(x, y) && cross.Of(target) != cross.Of(scrollX_, scrollY_);
    content->SetPosition(SaturatedDifference(RestingPlaceOf(*content), target));
    scroller_.ResetScrollBarFadeTimer();
    UIComponent::ScrollTo(target.x, target.y);
    const int reached = main.Of(target);
    borderReached_ = !reboundEffect_ && !goesOnAcross &&
                     (reached != main.Of(x, y) || reached == main.Of(limits));
}

Vector2<int> UIScrollView::ClampTarget(Vector2<int> target, const Vector2<int>& limits) {
    if (!reboundEffect_ && !scrollingBack_) {
        return Within(target, limits);
    }
    // No spring brings these back: a spline fling runs past the end and then jumps to it, and a
    // layout asks for places beyond the end to mean the end.
    const bool splineFling = scroller_.IsActive() && !scroller_.IsPhysical() &&
                             scroller_.GetMode() == Scroller::Mode::FLINGING;
    if (splineFling || layingOut_) {
        target = Within(target, GetScrollRange());
    }
    const LayoutAxis main = GetMainAxis();
    if (reboundEffect_ && (dragMoved_ || IsOverscrolled())) {
        overscroll_ = main.Join(Beyond(main.Of(target), main.Of(limits)), 0);
    }
    return main.Join(main.Of(target), main.Cross().Of(Within(target, limits)));
}

void UIScrollView::SmoothScrollTo(int x, int y) {
    const Vector2<int> delta = SaturatedDifference({x, y}, ScrollOf(*this));
    SmoothScrollBy(delta.x, delta.y);
}

void UIScrollView::SmoothScrollXTo(int x) {
    SmoothScrollByX(SaturatedInt(int64_t{x} - scrollX_));
}

void UIScrollView::SmoothScrollYTo(int y) {
    SmoothScrollByY(SaturatedInt(int64_t{y} - scrollY_));
}

void UIScrollView::SmoothScroll(std::optional<int> dx, std::optional<int> dy) {
    if (IsScrollable()) {
        const auto targetOf = [](int scroll, std::optional<int> delta, int excess) {
            return delta ? Within(int64_t{scroll} + *delta, excess) : scroll;
        };
        const Vector2<int> excess = GetContentExcess();
        const Vector2<int> target(targetOf(scrollX_, dx, excess.x),
                                  targetOf(scrollY_, dy, excess.y));
        Settle(SaturatedDifference(target, ScrollOf(*this)));
    }
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
}

void UIScrollView::Settle(const Vector2<int>& distance) {
    if (distance == Vector2<int>()) {
        overscroll_ = {};  // or the end would go to where the scroller's last run ended
    }
    SetScrollState(ScrollState::SETTLING);
    scroller_.StartScroll(scrollX_, scrollY_, distance.x, distance.y, 0, 0);
}

void UIScrollView::Fling(const Vector2<int>& velocity) {
    if (!std::exchange(flinging_, true)) {
        SetScrollState(ScrollState::SETTLING);
    }
    if (IsScrollable()) {
        const Vector2<int> range = GetScrollRange();
        scroller_.Fling(scrollX_, scrollY_, velocity.x, velocity.y, 0, range.x, 0, range.y);
    }
}

bool UIScrollView::ApplyReboundEffect() {
    if (!IsOverscrolled()) {
        return false;
    }
    const Vector2<int> back = SaturatedDifference({}, overscroll_);
    SmoothScrollBy(back.x, back.y);
    return true;
}

void UIScrollView::HandleScrollCancel(const DragInfo& /*info*/) {
    if (const UIComponent* content = GetChildAt(0)) {
        const Vector2<int> shown = SaturatedDifference(RestingPlaceOf(*content), PlaceOf(*content));
        overscroll_ = shown - Within(shown, ComputeScrollLimits());
    }
    if (!IsScrollable() || !ApplyReboundEffect()) {
        SetScrollState(ScrollState::IDLE);
    }
}

bool UIScrollView::ScrollToBeginIfOverscrolled() {
    // Without their frames, as on leaving a scene, the sizes of view and content mean nothing.
    if (dragging_ || !IsScrollable() || !HasFrame() || !GetChildAt(0)->HasFrame()) {
        return false;
    }
    const Vector2<int> left = SaturatedDifference(GetScrollRange(), ScrollOf(*this));
    if (left.x >= 0 && left.y >= 0) {
        return false;
    }
    scrollingBack_ = true;
    Settle({std::min(left.x, 0), std::min(left.y, 0)});
    return true;
}

void UIScrollView::OnScrollerFinished() {
    if (IsOverscrolled()) {
        ScrollTo(scroller_.GetCurrent().x, scroller_.GetCurrent().y);
    }
    flinging_ = scrollingBack_ = false;
    overscroll_ = {};
    UpdateLayerAttributes();
    if (ScrollToBeginIfOverscrolled()) {
        return;
    }
    if (!WasLastBarrierfreeEventToast()) {  // which the end of a scroll is not to cut short
        SendBarrierfreeEvent(BarrierfreeEvent::SCROLLED, false);
    }
    if (GetScrollState() == ScrollState::SETTLING) {
        SetScrollState(ScrollState::IDLE);
    }
}

void UIScrollView::ShowScrollBars() {
    scrollBarsShown_ = true;
    UpdateLayerAttributes();
    if (scroller_.IsActive()) {
        scroller_.UpdateFadeCounts();
        return;
    }
    SetScrollState(ScrollState::SETTLING);
    OnScrollerFinished();
}

void UIScrollView::ScrollByFocusChange() {
    const UIComponent* focused = FindFocus();
    if (focused == nullptr || !IsScrollable()) {
        return;
    }
    Vector2<int> corner;
    for (const UIComponent* link = focused;; link = link->GetParent()) {
        if (link == nullptr) {
            return;
        }
        corner = SaturatedSum(corner, PlaceOf(*link));
        if (link == children_.back()) {
            break;
        }
    }
    const int dx = DistanceIntoView(corner.x, focused->GetMeasuredWidth(), GetMeasuredWidth());
    const int dy = DistanceIntoView(corner.y, focused->GetMeasuredHeight(), GetMeasuredHeight());
    if (dx != 0 || dy != 0) {
        SmoothScrollBy(dx, dy);
    }
}

}  // namespace KIVO::QOR
