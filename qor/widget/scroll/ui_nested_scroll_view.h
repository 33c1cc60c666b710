#pragma once

#include "qor/gesture/velocity_detector.h"
#include "qor/widget/scroll/ui_scroll_view.h"

namespace KIVO::QOR {

/// A scroll view that first offers a forward scroll to the scroller around it, and hands that what
/// a drag brings beyond its own range. It never leaves that range.
class UINestedScrollView : public UIScrollView {
    QOR_TYPE(UINestedScrollView, UIScrollView)

public:
    UINestedScrollView();

    /// The nearest scroll view, coordinator or data container above; null when there is none.
    UIComponentContainer* GetParentScrollView() const;

    void ScrollTo(int x, int y) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    /// Not against an end, also with rebound, unless a header around it can follow: one drag moves
    /// both.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    /// Also as long as the scroller around it does.
    bool FollowsWheel(DragDirection direction) const override;
    /// A turn without the focus scrolls this view alone.
    bool DispatchRotationEvent(const RotationEvent& event) override;

private:
    /// `target` lies in the range, and `excess` is what was asked for beyond it.
    void ScrollToInner(const Vector2<int>& target, const Vector2<int>& excess);

    SharedDataPointer<UIComponent> startedIn_;  // which this view may leave during the drag
    VelocityDetector fingerVelocity_;           // on the screen
    Vector2<int> startLocation_;                // on the screen, when the drag began
    double dragStartY_ = 0;                     // or where the outer scroller last took a step
    double dragY_ = 0;
};

}  // namespace KIVO::QOR
