#pragma once

#include "qor/gesture/velocity_detector.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {

/// A scroll view that scrolls together with the scroller around it, which is called the outer one.
///
/// - Before the view scrolls down, it offers the distance to the outer scroller. Only a
///   UINestedScrollCoordinator takes a part of it, to shrink its header.
/// - If a drag goes beyond the range of the view, the outer scroller scrolls by the excess. The
///   content can't be pulled beyond its ends, even with SetReboundEffect.
class UINestedScrollView : public UIScrollView {
    QOR_TYPE(UINestedScrollView, UIScrollView)

public:
    UINestedScrollView();

    /// Returns the outer scroller: the nearest scroll view, UINestedScrollCoordinator or
    /// UIBaseDataComponent above this view. Null if there is none.
    UIComponentContainer* GetParentScrollView() const;

    void ScrollTo(int x, int y) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    /// Returns false at the end of the content, even with SetReboundEffect. But if the outer
    /// scroller is a coordinator whose header can still move, the view takes the drag and moves the
    /// header.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    /// Returns whether the wheel scrolls the view in this direction, or else the outer scroller.
    bool CanBeScrolledByWheel(DragDirection direction) const override;
    /// Without the focus, the crown scrolls only this view, and not the outer scroller.
    bool DispatchRotationEvent(const RotationEvent& event) override;

private:
    /// Shares a scroll between this view and the outer scroller. `target` lies in the range of the
    /// view. `excess` is how far the scroll should have gone beyond that.
    void ShareScroll(const Vector2<int>& target, const Vector2<int>& excess);
    /// During a drag, scrolls the outer scroller by the excess. Does nothing otherwise.
    void PassOnExcess(UIComponentContainer& outer, const Vector2<int>& excess);
    /// Offers the distance down to `targetY` to the outer scroller. Returns the position to which
    /// this view scrolls now: `targetY`, or the present one while the outer scroller moves instead.
    int OfferScroll(UIComponentContainer& outer, int targetY);

    /// The scroller that was told of the start of the drag, and has to be told of its end. The view
    /// may have been moved elsewhere by then.
    SharedDataPointer<UIComponent> notifiedScroller_;

    // The drag. Its points and its velocity are in the coordinates that the view had at the start,
    // before the outer scroller moved it.
    VelocityDetector fingerVelocity_;
    Vector2<int> startLocation_;  // position of the view on the screen
    double dragY_ = 0;            // where the drag is now
    /// The next offer to the outer scroller is the distance from here to `dragY_`.
    double offerStartY_ = 0;
};

}  // namespace KIVO::QOR
