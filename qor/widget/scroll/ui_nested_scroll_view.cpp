#include "qor/widget/scroll/ui_nested_scroll_view.h"

#include <algorithm>
#include <utility>

#include "qor/component/own_coordinates.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"

namespace KIVO::QOR {
namespace {

/// The axis for CanConsumeScrolling. No container of the engine reads it.
constexpr int ANY_AXIS = 0;

void ScrollOuter(UIComponentContainer& outer, const Vector2<int>& distance) {
    Vector2<int> target = ScrollOf(outer) + distance;
    // A scroll view has to stay within its range here. It would spring back only at the end of a
    // drag of its own.
    if (const auto* view = QorDynamicCast<UIScrollView>(&outer)) {
        target = {std::clamp(target.x, 0, view->ComputeHorizontalScrollRange()),
                  std::clamp(target.y, 0, view->ComputeVerticalScrollRange())};
    }
    outer.ScrollTo(target.x, target.y);
}

bool DragsAlong(const UIComponent& component, DragDirection direction) {
    using DragMode = UIComponent::DragMode;
    const bool vertical = direction == DragDirection::UP || direction == DragDirection::DOWN;
    const DragMode mode = component.GetDragMode();
    return mode == DragMode::BOTH || mode == (vertical ? DragMode::VERTICAL : DragMode::HORIZONTAL);
}

}  // namespace

UINestedScrollView::UINestedScrollView() {
    SetClassName("UINestedScrollView");
}

UIComponentContainer* UINestedScrollView::GetParentScrollView() const {
    UIComponentContainer* outer = GetParent();
    while (outer != nullptr && !IsInstanceOf<UIScrollView>(outer) &&
           !IsInstanceOf<UINestedScrollCoordinator>(outer) &&
           !IsInstanceOf<UIBaseDataComponent>(outer)) {
        outer = outer->GetParent();
    }
    return outer;
}

void UINestedScrollView::ScrollTo(int x, int y) {
    if (DeferJumpTo({x, y}) || !IsScrollable()) {
        return;
    }
    const Vector2<int> range = GetScrollRange();
    const Vector2<int> target(std::clamp(x, 0, range.x), std::clamp(y, 0, range.y));
    const Vector2<int> excess = Vector2(x, y) - target;
    ShareScroll(target, excess);
    borderReached_ |= IsEndedByExcess(excess);  // true ends the running scroll
}

void UINestedScrollView::ShareScroll(const Vector2<int>& target, const Vector2<int>& excess) {
    UIComponentContainer* outer = GetParentScrollView();
    int y = target.y;
    if (outer != nullptr && excess != Vector2<int>()) {
        PassOnExcess(*outer, excess);
    } else if (outer != nullptr) {
        y = OfferScroll(*outer, target.y);
    }
    UIScrollView::ScrollTo(target.x, y);
}

void UINestedScrollView::PassOnExcess(UIComponentContainer& outer, const Vector2<int>& excess) {
    if (GetScroller().IsDragging()) {
        Vector2<int> consumed;
        outer.CanConsumeScrolling(ANY_AXIS, excess.y, consumed.x, consumed.y);
        offerStartY_ -= consumed.y;  // this part of the drag must not be offered again
        ScrollOuter(outer, excess);
    }
}

int UINestedScrollView::OfferScroll(UIComponentContainer& outer, int targetY) {
    // A drag offers the distance from offerStartY_ to the finger, and any other scroll the distance
    // to its target. Both are positive if the view scrolls down.
    const DragScroller& scroller = GetScroller();
    const double offset =
        scroller.IsDragging() ? offerStartY_ - dragY_ : static_cast<double>(targetY) - scrollY_;
    const int forward = TruncToInt(offset);
    Vector2<int> consumed;
    if (forward <= 0 || !outer.CanConsumeScrolling(ANY_AXIS, forward, consumed.x, consumed.y)) {
        return targetY;
    }
    offerStartY_ = dragY_ + (offset - forward);  // keeps the fraction of a pixel
    ScrollOuter(outer, consumed);
    const bool isLastStep = scroller.IsScrollingToTarget() && targetY == scroller.GetFinal().y;
    if (scroller.IsDragging() || scroller.IsStepping()) {
        return isLastStep ? targetY : scrollY_;  // the next step scrolls this view by the rest
    }
    const bool outerTookAll = consumed.y == forward;
    return outerTookAll ? scrollY_ : targetY;
}

void UINestedScrollView::HandleScrollStart(const DragInfo& info) {
    UIComponentContainer* outer = GetParentScrollView();
    notifiedScroller_ = outer;
    if (outer != nullptr) {
        outer->NestedScrollStarted();
    }
    startLocation_ = GetLocationOnScreen();
    fingerVelocity_.Clear();
    offerStartY_ = dragY_ = info.startPoint.y;
    UIScrollView::HandleScrollStart(info);
}

void UINestedScrollView::HandleScrollUpdate(const DragInfo& info) {
    // The points of a finger are in the coordinates of this view. Add how far the outer scroller
    // has moved the view since the start of the drag. The wheel and the crown have no such points.
    Vector2<double> point = info.updatePoint;
    if (!GetScroller().nonTouchScroller.IsDragging()) {
        const Vector2<int> moved = GetLocationOnScreen() - startLocation_;
        point += ToLocalDistance(*this, Vector2<double>(moved.x, moved.y));
        fingerVelocity_.Add(TruncToInt(point.x), TruncToInt(point.y));
    }
    if (GetDragMode() != DragMode::HORIZONTAL) {
        dragY_ = point.y;
    }
    const Vector2<int> target =
        ScrollOf(*this) + AlongDragAxes(GetScroller().Advance(TruncToInt(point)));
    ScrollTo(target.x, target.y);
}

void UINestedScrollView::HandleScrollEnd(const DragInfo& info) {
    if (UIComponent* outer = std::exchange(notifiedScroller_, {}).Get()) {
        static_cast<UIComponentContainer*>(outer)->NestedScrollStopped();
    }
    // If the view has moved along with the finger, the velocity in `info` is near 0, because it is
    // in the coordinates of the view.
    DragInfo release = info;
    if (const Vector2<int> velocity = fingerVelocity_.GetFlingVelocity();
        !info.wasCancelled && velocity != Vector2<int>() &&
        GetLocationOnScreen() != startLocation_) {
        release.velocity = Velocity(velocity.x, velocity.y);
    }
    UIScrollView::HandleScrollEnd(release);
}

bool UINestedScrollView::ShouldAcceptCurrentGesture(DragDirection direction) const {
    // The first call asks only this view, and the second one the outer scroller too.
    return UIScrollView::CanBeScrolledByWheel(direction) ||
           (QorDynamicCast<UINestedScrollCoordinator>(GetParentScrollView()) != nullptr &&
            CanBeScrolledByWheel(direction));
}

bool UINestedScrollView::CanBeScrolledByWheel(DragDirection direction) const {
    if (UIScrollView::CanBeScrolledByWheel(direction)) {
        return true;
    }
    const UIComponentContainer* outer = GetParentScrollView();
    if (outer == nullptr) {
        return false;
    }
    // A scroller of another kind, such as a list, may lie between them. It is closer, so it scrolls
    // before the outer scroller does.
    for (const UIComponentContainer* between = GetParent(); between != outer;
         between = between->GetParent()) {
        if (DragsAlong(*between, direction) && between->CanBeScrolledByWheel(direction)) {
            return false;
        }
    }
    // An outer nested view passes only its own drags on to the next scroller, and not the excess of
    // this view.
    const auto* nested = QorDynamicCast<UINestedScrollView>(outer);
    return nested != nullptr ? nested->UIScrollView::CanBeScrolledByWheel(direction)
                             : outer->CanBeScrolledByWheel(direction);
}

bool UINestedScrollView::DispatchRotationEvent(const RotationEvent& event) {
    if (UIScrollView::DispatchRotationEvent(event)) {
        return true;
    }
    if (HasFocus()) {
        return false;  // the base version has already tried to scroll this view
    }
    const LayoutAxis main = GetMainAxis();
    const Vector2<int> before = ScrollOf(*this);
    const int offset = GetRotationEventOffsetInPixels(event);
    const int distanceBack = !main.IsVertical() && IsLayoutRtl() ? -offset : offset;
    // Across the main axis, the view goes back to 0. Callers may rely on that.
    const Vector2<int> target = main.Join(SaturatingSubtract(main.Of(before), distanceBack), 0);
    UIScrollView::ScrollTo(target.x, target.y);
    return ScrollOf(*this) != before;
}

}  // namespace KIVO::QOR
