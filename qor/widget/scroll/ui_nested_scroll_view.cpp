#include "qor/widget/scroll/ui_nested_scroll_view.h"

#include <algorithm>
#include <utility>

#include "qor/component/own_coordinates.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qor/widget/scroll/scroll_points.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"

namespace KIVO::QOR {
namespace {

void HandOn(UIComponentContainer& outer, const Vector2<int>& distance) {
    Vector2<int> target = ScrollOf(outer) + distance;
    // It has no drag of its own, at whose end it would spring back.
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
    if (DeferJump(Vector2(x, y), {}) || !IsScrollable()) {
        return;
    }
    const Vector2<int> range = GetScrollRange();
    const Vector2<int> target(std::clamp(x, 0, range.x), std::clamp(y, 0, range.y));
    const Vector2<int> excess = Vector2(x, y) - target;
    ScrollToInner(target, excess);
    borderReached_ |= IsEndedByExcess(excess);
}

void UINestedScrollView::ScrollToInner(const Vector2<int>& target, const Vector2<int>& excess) {
    UIComponentContainer* outer = GetParentScrollView();
    if (outer != nullptr && excess != Vector2<int>()) {
        if (GetScroller().IsDragging()) {
            Vector2<int> consumed;
            outer->CanConsumeScrolling(0, excess.y, consumed.x, consumed.y);
            dragStartY_ -= consumed.y;  // or else it would be offered that again
            HandOn(*outer, excess);
        }
    } else if (outer != nullptr) {
        const double offset = GetScroller().IsDragging() ? dragStartY_ - dragY_
                                                         : static_cast<double>(target.y) - scrollY_;
        const int forward = TruncToInt(offset);
        Vector2<int> consumed;
        if (forward > 0 && outer->CanConsumeScrolling(0, forward, consumed.x, consumed.y)) {
            dragStartY_ = dragY_ + (offset - forward);  // parts of a pixel add up
            HandOn(*outer, consumed);
            // Neither a command nor the last step of a scroll is followed by one that would bring
            // the rest.
            const bool arrives =
                GetScroller().IsScrollingToTarget() && target.y == GetScroller().GetFinal().y;
            const bool goesOn = GetScroller().IsDragging() || GetScroller().IsStepping();
            if (goesOn ? !arrives : consumed.y == forward) {
                UIScrollView::ScrollTo(target.x, scrollY_);
                return;
            }
        }
    }
    UIScrollView::ScrollTo(target.x, target.y);
}

void UINestedScrollView::HandleScrollStart(const DragInfo& info) {
    UIComponentContainer* outer = GetParentScrollView();
    startedIn_ = outer;
    if (outer != nullptr) {
        outer->NestedScrollStarted();
    }
    startLocation_ = GetLocationOnScreen();
    fingerVelocity_.Clear();
    dragStartY_ = dragY_ = info.startPoint.y;
    UIScrollView::HandleScrollStart(info);
}

void UINestedScrollView::HandleScrollUpdate(const DragInfo& info) {
    // A finger's points are local to this view, which moves with what it hands on.
    Vector2<double> point = info.updatePoint;
    if (!GetScroller().turn.IsDragging()) {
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
    if (UIComponent* outer = std::exchange(startedIn_, {}).Get()) {
        static_cast<UIComponentContainer*>(outer)->NestedScrollStopped();
    }
    // The velocity is local too: near 0 while this view keeps pace with the finger.
    DragInfo release = info;
    if (const Vector2<int> velocity = fingerVelocity_.GetFlingVelocity();
        !info.takenAway && velocity != Vector2<int>() && GetLocationOnScreen() != startLocation_) {
        release.velocity = Velocity(velocity.x, velocity.y);
    }
    UIScrollView::HandleScrollEnd(release);
}

bool UINestedScrollView::ShouldAcceptCurrentGesture(DragDirection direction) const {
    return UIScrollView::FollowsWheel(direction) ||
           (QorDynamicCast<UINestedScrollCoordinator>(GetParentScrollView()) != nullptr &&
            FollowsWheel(direction));
}

bool UINestedScrollView::FollowsWheel(DragDirection direction) const {
    if (UIScrollView::FollowsWheel(direction)) {
        return true;
    }
    const UIComponentContainer* outer = GetParentScrollView();
    if (outer == nullptr) {
        return false;
    }
    // What lies between them may be a scroller of another kind, which comes first.
    for (const UIComponentContainer* each = GetParent(); each != outer; each = each->GetParent()) {
        if (DragsAlong(*each, direction) && each->FollowsWheel(direction)) {
            return false;
        }
    }
    // An outer nested view does not hand on what it is handed.
    const auto* nested = QorDynamicCast<UINestedScrollView>(outer);
    return nested != nullptr ? nested->UIScrollView::FollowsWheel(direction)
                             : outer->FollowsWheel(direction);
}

bool UINestedScrollView::DispatchRotationEvent(const RotationEvent& event) {
    if (UIScrollView::DispatchRotationEvent(event)) {
        return true;
    }
    if (HasFocus()) {
        return false;  // it has declined
    }
    const LayoutAxis main = GetMainAxis();
    const Vector2<int> before = ScrollOf(*this);
    const int turned = GetRotationEventOffsetInPixels(event);
    const int back = !main.IsVertical() && IsLayoutRtl() ? -turned : turned;
    const Vector2<int> target = main.Join(SaturatingSubtract(main.Of(before), back), 0);
    UIScrollView::ScrollTo(target.x, target.y);
    return ScrollOf(*this) != before;
}

}  // namespace KIVO::QOR
