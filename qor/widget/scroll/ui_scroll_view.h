#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "qor/component/layout_axis.h"
#include "qor/layout/ui_scroll_layout_manager.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/widget/scroll/drag_scroller.h"
#include "qor/widget/scroll/scroll_pauses.h"

namespace KIVO::QOR {

/// A stack whose first child, the content, may be larger than the view and is moved under it: by
/// drag, fling, wheel, crown, focus, accessibility and command. Without a child nothing scrolls.
class UIScrollView : public UIStackLayout {
    QOR_TYPE(UIScrollView, UIStackLayout)

public:
    UIScrollView();

    std::string GetClassName() const override { return "UIScrollView"; }
    /// Without the properties of a stack layout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Settings. -----------------------------------------------------------------------------------

    /// The layout manager's. Without one of its kind they do nothing and return false.
    void SetFillComponentPort(bool fill);
    bool GetFillViewport() const;
    /// Whether the content can be pulled beyond its ends, from where it springs back.
    void SetReboundEffect(bool enabled) { scroller_.settings.reboundEffect = enabled; }
    bool GetReboundEffect() const { return scroller_.settings.reboundEffect; }
    void SetOverscrollParams(const OverscrollParams& params) {
        scroller_.settings.overscrollParams = params;
    }
    const OverscrollParams& GetOverscrollParams() const {
        return scroller_.settings.overscrollParams;
    }
    /// Scrolling forwards stops there, and only a new drag goes on.
    void AddScrollPausePositionX(int position) { pausesX_.Add(position); }
    void AddScrollPausePositionY(int position) { pausesY_.Add(position); }

    // The content. --------------------------------------------------------------------------------

    /// Despite its name, returns whether the view has content, also if that fits into the view.
    bool IsScrollable() const { return GetChildCount() > 0; }
    /// Unless the content is wider than the view. It names the main axis, which rebounds.
    bool IsVerticalMode() const;
    /// With the margins of the content; the view's own size without one.
    int GetScrollContentWidth() const override { return GetScrollContentSize().x; }
    int GetScrollContentHeight() const override { return GetScrollContentSize().y; }
    /// By how much that is larger than the room inside the paddings.
    int ComputeHorizontalScrollRange() const { return GetScrollRange().x; }
    int ComputeVerticalScrollRange() const override { return GetScrollRange().y; }

    // Scrolling. ----------------------------------------------------------------------------------

    // While a layout is due, only that can tell the range: these wait for it. A finger that comes
    // before it stops what would only begin to run.

    /// Keeps within the range and before the next pause; with rebound, it goes past the pauses of
    /// the main axis. Ends a scroll that runs. While it waits, the scroll position is already the
    /// one that was asked for.
    void ScrollTo(int x, int y) override;
    void ScrollBy(int dx, int dy) override;
    // Smooth scrolls keep within the range, also with rebound.
    void SmoothScrollBy(int dx, int dy) { SmoothScroll(BY, dx, dy); }
    void SmoothScrollByX(int dx) { SmoothScroll(BY, dx, std::nullopt); }
    void SmoothScrollByY(int dy) { SmoothScroll(BY, std::nullopt, dy); }
    void SmoothScrollTo(int x, int y) { SmoothScroll(TO, x, y); }
    void SmoothScrollXTo(int x) { SmoothScroll(TO, x, std::nullopt); }
    void SmoothScrollYTo(int y) { SmoothScroll(TO, std::nullopt, y); }
    /// Pixels of the scroll position per second.
    void Fling(const Vector2<int>& velocity);
    /// Springs back. False when the content is held, or rests within its range.
    bool ApplyReboundEffect();
    /// What lies further on in the content comes before all that is around the view.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    void ScrollByFocusChange() override;
    /// For the content alone.
    RectT<int> GetViewport(const UIComponent& child) const override;
    Vector2<int> GetRemainingScroll() const override;
    void ScrollAtOnce(const Vector2<int>& by) override;

    // What the tree, the scroller and the input call. ---------------------------------------------

    void RemoveFromScene() override;
    void BeforeLayout() override;
    /// Turning the direction, and new content, leave the view as far from where reading begins.
    void OnLayout(const RectT<int>& rect) override;
    using UIStackLayout::OnLayout;
    /// The drag mode follows the content, and content that has shrunk is scrolled back into range.
    void AfterLayout() override;
    void ShowScrollBars() override;
    int GetOverBorderVal(int x, int y) const override;
    void OnScrollerFinished() override;

    /// Without rebound, a drag against an end is left to the scrollers around.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override {
        return GetReboundEffect() || UIScrollView::FollowsWheel(direction);
    }
    bool FollowsWheel(DragDirection direction) const override;
    /// Not while the content moves fast.
    bool IsChildGestureAllowed() const override;
    void HandleScrollDown(const DragInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;
    bool OnNonTouchScrollStart(const MultimodalEventImpl& event) override;
    bool OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) override;
    bool OnNonTouchScrollEnd() override;

    void InitBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

protected:
    LayoutAxis GetMainAxis() const { return LayoutAxis(IsVerticalMode()); }
    Vector2<int> GetScrollRange() const;
    /// With 0 for an axis that the drag mode leaves out.
    Vector2<int> AlongDragAxes(const Vector2<int>& vector) const;
    DragScroller& GetScroller() { return scroller_; }
    /// Stores a ScrollTo, or a ScrollBy if there is no `place`, until the next layout. Returns
    /// false if the caller has to scroll now.
    bool DeferJump(const std::optional<Vector2<int>>& place, const Vector2<int>& offset);
    /// Drops the commands that wait for the next layout. If a jump is among them, restores the
    /// scroll position from before it.
    void DropPendingCommands();
    /// Scrolls now, even if a layout is due. Leaves the pending commands alone.
    void MoveTo(const Vector2<int>& place);
    /// Returns whether a running scroll ends with a step that went beyond the range by `excess`:
    /// each axis has then reached an end or has finished.
    bool IsEndedByExcess(const Vector2<int>& excess) const;

private:
    enum Target { BY, TO };

    /// A ScrollTo or ScrollBy that waits for the layout.
    struct PendingJump {
        Vector2<int> start;
        std::optional<Vector2<int>> target;  // or else where the layout leaves the view
        std::vector<Vector2<int>> deltas;    // from there, each within the range
    };

    bool IsOverscrolled() const { return overscroll_ != Vector2<int>(); }
    Vector2<int> GetScrollContentSize() const;
    /// Where the content lies when nothing is scrolled.
    Vector2<int> RestingPlaceOf(const UIComponent& content) const;
    /// While the direction turns and the range changes.
    void StayOnContent();
    /// The next pauses, or else the ranges. A layout goes past the pauses.
    Vector2<int> ComputeScrollLimits();
    /// Where a ScrollTo ends. Also notes the over-scroll.
    Vector2<int> ClampTarget(Vector2<int> target, const Vector2<int>& limits);
    /// Call first in each command. True when the caller has to store it until the next layout.
    /// During a layout it drops the commands that wait.
    bool DeferCommand();
    /// Runs the commands that have waited for the layout. Returns whether there were any.
    bool RunPendingCommands();
    /// An axis without a target stays where it is.
    void SmoothScroll(Target target, std::optional<int> x, std::optional<int> y);
    void ScrollToFocus();
    /// What has the focus, if a view of that size shows it, or does once a scroll that is under way
    /// has ended. Null while a finger, a fling or a command leads on.
    UIComponent* FindFocusShownIn(const Vector2<int>& size);
    /// After a layout that may have pushed it out. Unless that is to be at once, the view goes
    /// along with a scroll or an animation that is under way.
    void KeepInView(UIComponent& focused, bool atOnce);
    /// Flings the content when a finger lets go. Does not wait for a layout, unless a jump already
    /// does: the fling then follows that jump.
    void FlingAfterDrag(const Vector2<int>& velocity);
    /// Scrolls content back that lies beyond the range, and returns whether a scroll runs. Unlike
    /// ApplyReboundEffect, it does not bring back what is pulled beyond a pause.
    bool ScrollIntoRange();

    UIScrollLayoutManager scrollLayoutManager_;
    ScrollPauses pausesX_;
    ScrollPauses pausesY_;
    Vector2<int> alignmentShift_;  // of a content that is smaller than the view
    bool scrollingBack_ = false;
    bool layingOut_ = false;
    // What waits for the layout, and is done in this order; then comes the focus into view, unless
    // it was asked for before the last command.
    std::optional<PendingJump> jump_;
    std::function<void()> smoothScroll_;
    /// Id of the last waiting command, from the same counter as GetFocusTurn(): the later request
    /// wins. 0 when the focus came last.
    uint64_t commandTurn_ = 0;
    bool focusIsSought_ = false;
    // As of the last layout.
    bool wasRtl_ = false;
    Vector2<int> lastRange_;
    Vector2<int> lastSize_;
    DragScroller scroller_{*this};  // ends first
};

}  // namespace KIVO::QOR
