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

/// A stack layout that scrolls its first child, the content. The other children do not scroll.
///
/// - Scroll position: how far the content is moved to the left and up, in pixels. It goes from 0 to
///   the scroll range.
/// - Rebound: a finger can pull the content beyond its ends, from where it springs back. Only along
///   the main axis, which IsVerticalMode returns.
/// - Pause: a scroll position at which a scroll towards larger positions stops.
/// - Jump: a scroll without an animation, by ScrollTo or ScrollBy.
///
/// Drags, jumps and each frame of a smooth scroll or a fling lead to ScrollTo, and from there to
/// MoveTo. This limits the position and moves the content. While a layout is pending, the range is
/// not known yet, so commands of the application are stored until then. The layout takes these
/// steps:
///
/// 1. BeforeLayout restores the position from before a stored jump.
/// 2. OnLayout places the content at the old distance from its start, and keeps the component with
///    the focus in view.
/// 3. AfterLayout sets the drag mode, runs the stored commands, and scrolls to a new focus. Then it
///    scrolls content back that lies beyond its range.
class UIScrollView : public UIStackLayout {
    QOR_TYPE(UIScrollView, UIStackLayout)

public:
    UIScrollView();

    std::string GetClassName() const override { return "UIScrollView"; }
    /// Applies the properties of UIComponent and UIScrollView, but not those of UIStackLayout.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Settings. -----------------------------------------------------------------------------------

    /// Sets whether content that is smaller than the view is stretched to fill it. Does nothing if
    /// the layout manager was replaced by one that is not a UIScrollLayoutManager.
    void SetFillComponentPort(bool fill);
    bool GetFillViewport() const;
    /// Sets whether the content can be pulled beyond its ends, from where it springs back.
    void SetReboundEffect(bool enabled) { scroller_.settings.reboundEffect = enabled; }
    bool GetReboundEffect() const { return scroller_.settings.reboundEffect; }
    void SetOverscrollParams(const OverscrollParams& params) {
        scroller_.settings.overscrollParams = params;
    }
    const OverscrollParams& GetOverscrollParams() const {
        return scroller_.settings.overscrollParams;
    }

    // A pause stops a scroll towards larger positions, and only a new drag can go on from there.
    // With rebound, a pause on the main axis stops only drags.

    void AddScrollPausePositionX(int position) { pausesX_.Add(position); }
    void AddScrollPausePositionY(int position) { pausesY_.Add(position); }

    // The content. --------------------------------------------------------------------------------

    /// Despite its name, returns whether the view has content, also if that fits into the view.
    bool IsScrollable() const { return GetChildCount() > 0; }
    /// Returns whether the main axis is the vertical one. It is horizontal if the content is wider
    /// than the view. Rebound, the crown and the accessibility service use only the main axis.
    bool IsVerticalMode() const;

    // The size of the content with its margins. Without content, it is the size of the view.

    int GetScrollContentWidth() const override { return GetScrollContentSize().x; }
    int GetScrollContentHeight() const override { return GetScrollContentSize().y; }

    // The scroll range is the largest scroll position: by how much the content with its margins is
    // larger than the view without its paddings.

    int ComputeHorizontalScrollRange() const { return GetScrollRange().x; }
    int ComputeVerticalScrollRange() const override { return GetScrollRange().y; }

    // Scrolling. ----------------------------------------------------------------------------------

    // While a layout is pending, a jump, a smooth scroll and a fling wait for it. If a finger
    // touches the view before the layout, a waiting smooth scroll or fling is dropped.

    /// Jumps to this position, or to the nearest one within the range. The next pause stops the
    /// jump, except along the main axis with rebound. Ends a running scroll. While the jump waits
    /// for a layout, GetScrollX and GetScrollY already return `x` and `y`.
    void ScrollTo(int x, int y) override;
    /// Jumps by this distance. See ScrollTo.
    void ScrollBy(int dx, int dy) override;
    // Smooth scrolls end within the range, also with rebound.
    void SmoothScrollBy(int dx, int dy) { SmoothScroll(BY, dx, dy); }
    void SmoothScrollByX(int dx) { SmoothScroll(BY, dx, std::nullopt); }
    void SmoothScrollByY(int dy) { SmoothScroll(BY, std::nullopt, dy); }
    void SmoothScrollTo(int x, int y) { SmoothScroll(TO, x, y); }
    void SmoothScrollXTo(int x) { SmoothScroll(TO, x, std::nullopt); }
    void SmoothScrollYTo(int y) { SmoothScroll(TO, std::nullopt, y); }
    /// `velocity` is that of the scroll position, in pixels per second.
    void Fling(const Vector2<int>& velocity);
    /// Starts to scroll back content that is pulled beyond an end or lies beyond its range. Returns
    /// whether any scroll runs now.
    bool ApplyReboundEffect();
    /// Called when a key moves the focus. For an arrow key, returns the nearest component in the
    /// content on that side, which is preferred to those around the view.
    UIComponent* FindFocusableComponent(UIComponent* focused, FocusSide side) override;
    /// Called when a component in the view has got the focus. Scrolls to it now or, if a layout is
    /// pending, after that. But a fling goes on if nobody has asked for this focus.
    void ScrollByFocusChange() override;
    /// Returns the rectangle that will be visible at the end of the running scroll, relative to
    /// what is visible now. Empty for a child that is not the content.
    RectT<int> GetViewport(const UIComponent& child) const override;
    /// Returns how far the running scroll or the waiting jump still leads. 0 for a fling.
    Vector2<int> GetRemainingScroll() const override;
    /// Jumps to the end of the running scroll, and by this distance further. If the distance is 0,
    /// only ends a fling.
    void ScrollAtOnce(const Vector2<int>& by) override;

    // Called by the tree, the scroller and the input. ---------------------------------------------

    void RemoveFromScene() override;
    void BeforeLayout() override;
    /// If the layout direction or the content has changed, keeps the distance between the view and
    /// the start of the content. From right to left, the start is on the right.
    void OnLayout(const RectT<int>& rect) override;
    using UIStackLayout::OnLayout;
    void AfterLayout() override;
    void ShowScrollBars() override;
    /// Returns how far this scroll position lies beyond an end of the main axis. 0 without rebound.
    int GetOverBorderVal(int x, int y) const override;
    void OnScrollerFinished() override;

    /// Without rebound, returns false if the content is already at its end in this direction. A
    /// scroller around the view can then take the drag.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override {
        return GetReboundEffect() || UIScrollView::CanBeScrolledByWheel(direction);
    }
    bool CanBeScrolledByWheel(DragDirection direction) const override;
    /// Returns false while the content moves fast. A touch then only stops it.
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
    /// Returns the largest scroll position.
    Vector2<int> GetScrollRange() const;
    /// Returns `vector` with 0 for an axis along which the content can't be dragged.
    Vector2<int> AlongDragAxes(const Vector2<int>& vector) const;
    DragScroller& GetScroller() { return scroller_; }
    /// Stores a jump until the next layout. Returns false if the caller has to scroll now.
    bool DeferJumpTo(const Vector2<int>& target);
    bool DeferJumpBy(const Vector2<int>& distance);
    /// Drops the commands that wait for the next layout. If a jump is among them, restores the
    /// scroll position from before it.
    void DropPendingCommands();
    /// Scrolls now, even if a layout is pending. Does not change the stored commands.
    void MoveTo(const Vector2<int>& position);
    /// Returns whether a running scroll is over after a step that would have gone beyond the range
    /// by `excess`. It is over if each axis has reached an end or has finished.
    bool IsEndedByExcess(const Vector2<int>& excess) const;

private:
    enum Target { BY, TO };

    /// A jump to a target, then by some distances, that waits for the layout. Before each distance,
    /// the position is clamped to the range.
    struct PendingJump {
        Vector2<int> start;                  // the scroll position before the jump
        std::optional<Vector2<int>> target;  // empty if the jump only goes by distances
        std::vector<Vector2<int>> distances;
    };

    bool IsOverscrolled() const { return overscroll_ != Vector2<int>(); }
    Vector2<int> GetScrollContentSize() const;
    /// Returns where the content lies in the view at the scroll position 0.
    Vector2<int> GetUnscrolledPosition(const UIComponent& content) const;
    /// Called in a layout. Keeps the distance to the start of the content, as OnLayout describes.
    void KeepDistanceToStart();
    /// If the running scroll leads beyond the range, replaces it by one that ends at the limit.
    void KeepScrollTargetInRange();
    /// Finds the next pause of each axis. Returns the largest position that a scroll can reach now:
    /// that pause, or the end of the range. A layout ignores the pauses.
    Vector2<int> UpdateScrollLimits();
    /// Returns where a scroll to `target` ends.
    Vector2<int> ClampTarget(Vector2<int> target, const Vector2<int>& limits) const;
    /// Each command calls this first. Returns true if the caller has to store the command until the
    /// next layout. During a layout, drops the stored commands.
    bool DeferCommand();
    /// Like DeferCommand, for jumps. Also keeps the view from scrolling back to a text cursor for
    /// now, unless this is a step of a running scroll.
    bool DeferJump();
    /// Adds a distance to the stored jump, or stores a new jump by this distance.
    void AddToJump(const Vector2<int>& distance);
    /// Runs the stored commands. Returns whether there were any.
    bool RunPendingCommands();
    /// An axis without a value does not scroll.
    void SmoothScroll(Target target, std::optional<int> x, std::optional<int> y);
    void ScrollToFocus();
    /// Returns the component with the focus if a viewport of this size shows all of it, now or at
    /// the end of the running scroll. Null if not, and while a finger, a fling or the application
    /// scrolls the view.
    UIComponent* FindVisibleFocus(const Vector2<int>& viewportSize);
    /// Scrolls back to the component if the layout has pushed it out of view. Jumps if `atOnce` is
    /// set. Otherwise, a running scroll or an animation of the component goes on, and the view
    /// moves along with it.
    void KeepInView(UIComponent& focused, bool atOnce);
    /// Flings the content. Unlike Fling, waits for a layout only if a jump does. The fling then
    /// follows that jump.
    void StartFling(const Vector2<int>& velocity);
    /// Starts to scroll content back that lies beyond its range. Returns whether any scroll runs
    /// now. Unlike ApplyReboundEffect, does not bring back content that is pulled beyond a pause.
    bool ScrollIntoRange();

    UIScrollLayoutManager scrollLayoutManager_;
    ScrollPauses pausesX_;
    ScrollPauses pausesY_;
    /// How far the alignment moves content that is smaller than the view.
    Vector2<int> alignmentShift_;
    bool scrollingBack_ = false;  // set while the scroll of ScrollIntoRange runs
    bool layingOut_ = false;      // set from BeforeLayout to AfterLayout

    // The stored commands. The layout runs them in this order. Then it scrolls to the focus, unless
    // that was requested before the last command.
    std::optional<PendingJump> jump_;
    std::function<void()> smoothScroll_;  // a smooth scroll or a fling
    /// Compared with GetFocusRequestNumber() to find the later request. 0 if that is the one for
    /// the focus.
    uint64_t lastCommandNumber_ = 0;
    bool focusScrollPending_ = false;

    // The state at the last layout.
    bool wasRtl_ = false;
    Vector2<int> lastRange_;
    Vector2<int> lastViewportSize_;

    DragScroller scroller_{*this};  // destroyed first, because its timers use the other members
};

}  // namespace KIVO::QOR
