// Scrolling: whether the list can scroll, bringing a child on screen, and the smooth scroller.
#include <algorithm>
#include <utility>

#include "base/numbers.h"
#include "qor/component/focus_scroll_limit.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/scroll/content_scroll.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/scroll/ui_smooth_scroller.h"
#include "qor/list/stick/ui_stick_helper.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_vsync_callback.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

/// Returns the shortest scroll that makes an area visible on one axis. `toStart` is the scroll that
/// aligns the start of the area with the start of the visible part, and `toEnd` the scroll that
/// aligns the two ends. An area that is too long shows its start, or with `preferEnd` its end.
int DistanceToShow(int64_t toStart, int64_t toEnd, bool preferEnd) {
    if (preferEnd) {
        return SaturatedInt(std::max(toEnd, std::min<int64_t>(toStart, 0)));
    }
    return SaturatedInt(std::min(toStart, std::max<int64_t>(toEnd, 0)));
}

/// Stops a running scroll at once. In a list with a stick helper, each scroll has to end with an
/// aligned child, so the helper then aligns one.
void EndRunningScroll(UIListComponent& list) {
    if (list.GetListFlinger()->GetRemainingScroll() == Vector2<int>()) {
        return;
    }
    UIStickHelper* helper = list.GetStickHelper();
    list.StopScroll();
    if (helper != nullptr) {
        helper->StickToTargetExistingComponent();
    }
}

}  // namespace

// Scrolling. --------------------------------------------------------------------------------------

bool UIListLayoutManager::CanScrollHorizontally(int direction) const {
    return CanScrollHorizontally() && CanScrollAlong(X_AXIS, direction, __func__);
}

bool UIListLayoutManager::CanScrollVertically(int direction) const {
    return CanScrollVertically() && CanScrollAlong(Y_AXIS, direction, __func__);
}

bool UIListLayoutManager::CanScrollAlong(LayoutAxis axis, int direction,
                                         const char* operation) const {
    const UIListComponent* list = RequireList(operation);
    if (list == nullptr) {
        return false;
    }
    const std::shared_ptr<UIState> state = list->GetState();
    const bool vertical = axis.IsVertical();
    const int offset =
        vertical ? ComputeVerticalScrollOffset(state) : ComputeHorizontalScrollOffset(state);
    const int64_t range =
        vertical ? ComputeVerticalScrollRange(state) : ComputeHorizontalScrollRange(state);
    const int extent =
        vertical ? ComputeVerticalScrollExtent(state) : ComputeHorizontalScrollExtent(state);
    if (range == extent) {
        return false;
    }
    // If only 1 is left to scroll, the list counts as being at its end.
    return direction < 0 ? offset > 0 : offset < range - extent - 1;
}

void UIListLayoutManager::OffsetChildrenHorizontal(int dx) {
    if (UIListComponent* list = RequireList(__func__)) {
        list->OffsetChildrenHorizontal(dx);
    }
}

void UIListLayoutManager::OffsetChildrenVertical(int dy) {
    if (UIListComponent* list = RequireList(__func__)) {
        list->OffsetChildrenVertical(dy);
    }
}

// Bringing a child on screen. ---------------------------------------------------------------------

bool UIListLayoutManager::RequestChildViewOnScreen(UIListComponent* list, UIComponent* child,
                                                   const RectT<int>& rect, bool immediate,
                                                   bool keepFocusedChildVisible) {
    UIDistance distance;
    GetChildScrollDistanceToScreen(child, rect, distance);
    const auto [dx, dy] = distance;
    if (list == nullptr || (keepFocusedChildVisible && !CanChildViewScrollToScreen(list, dx, dy))) {
        return false;
    }
    if (dx == 0 && dy == 0) {
        // The child is visible. A running scroll, such as one to the item that had the focus
        // before, would move it out of view.
        if (!keepFocusedChildVisible) {  // else the scroll may be to the focused child
            EndRunningScroll(*list);
        }
        return false;
    }
    if (UIStickHelper* helper = list->GetStickHelper()) {
        helper->PostponeAlignment();  // this scroll replaces a running alignment
    }
    if (immediate) {
        list->ScrollBy(dx, dy);
    } else {
        const int usualDuration =
            list->GetListFlinger()->ComputeScrollDuration(dx, dy, /*velocityX=*/0, /*velocityY=*/0);
        list->SmoothScrollBy(dx, dy, /*interpolator=*/nullptr,
                             GetFocusScrollDuration(*list, usualDuration));
    }
    return true;
}

void UIListLayoutManager::GetChildScrollDistanceToScreen(const UIComponent* child,
                                                         const RectT<int>& rect,
                                                         UIDistance& out) const {
    if (child == nullptr) {
        out = {};
        return;
    }
    const Sides box = GetPaddingBox();
    // Where `rect` lies in the list. The child may have scrolled its content.
    const Vector2<int> scroll = ContentScrollOf(*child);
    const int64_t left = int64_t{child->GetLeft()} + rect.x - scroll.x;
    const int64_t top = int64_t{child->GetTop()} + rect.y - scroll.y;
    out.dx = DistanceToShow(left - box.left, left + rect.width - box.right,
                            /*preferEnd=*/GetLayoutDirection() == LAYOUT_DIRECTION_RTL);
    out.dy = DistanceToShow(top - box.top, top + rect.height - box.bottom, /*preferEnd=*/false);
}

bool UIListLayoutManager::CanChildViewScrollToScreen(UIListComponent* list, int dx, int dy) const {
    UIComponent* focused = list != nullptr ? list->GetFocusedChild() : nullptr;
    if (focused == nullptr) {
        return false;
    }
    RectT<int> bounds;
    GetAdornedBoundsWithMargins(focused, bounds);
    const Sides box = GetPaddingBox();
    // Where the focused child would be after the scroll.
    const int64_t left = int64_t{bounds.x} - dx;
    const int64_t top = int64_t{bounds.y} - dy;
    return left < box.right && left + bounds.width > box.left && top < box.bottom &&
           top + bounds.height > box.top;
}

bool UIListLayoutManager::IsChildViewPartiallyVisible(UIComponent* child, bool completelyVisible,
                                                      bool /*acceptEndPointInclusion*/) const {
    const auto onBothAxes = [&](uint32_t flags) {
        return horizontalBoundsCheck_.IsViewSatisfyBoundFlags(child, flags) &&
               verticalBoundsCheck_.IsViewSatisfyBoundFlags(child, flags);
    };
    if (completelyVisible) {
        return onBothAxes(UIBoundFlags::COMPLETELY_INSIDE);
    }
    // Callers may rely on this: a child that is out of view on only one axis counts as visible.
    return !onBothAxes(UIBoundFlags::END_BEFORE_PARENT_START) &&
           !onBothAxes(UIBoundFlags::START_AFTER_PARENT_END);
}

Sides UIListLayoutManager::GetPaddingBox() const {
    return {GetPaddingLeft(), GetPaddingTop(), SaturatingSubtract(width_, GetPaddingRight()),
            SaturatingSubtract(height_, GetPaddingBottom())};
}

// Smooth scrolling, and tasks for the next frame. -------------------------------------------------

void UIListLayoutManager::StartSmoothScroll(std::shared_ptr<UISmoothScroller> scroller) {
    if (scroller == nullptr || RequireList(__func__) == nullptr) {
        return;
    }
    if (scroller != smoothScroller_) {
        StopSmoothScroller();
    }
    GetListComponent()->GetScrolling().GetDestination().Forget();  // that of an earlier scroll
    // The previous scroller may be in the middle of a step, so it is released later.
    ReleaseOnUiThread(std::exchange(smoothScroller_, scroller));
    scroller->Start(GetListComponent(), this);
}

void UIListLayoutManager::StopSmoothScroller() {
    if (smoothScroller_ != nullptr) {
        smoothScroller_->Stop();
    }
}

bool UIListLayoutManager::IsSmoothScrolling() const {
    return smoothScroller_ != nullptr && smoothScroller_->IsRunning();
}

void UIListLayoutManager::PostOnAnimation(const std::shared_ptr<UIVsyncCallback>& task) {
    if (task != nullptr && RequireList(__func__) != nullptr) {
        task->Post(/*force=*/false);
    }
}

bool UIListLayoutManager::RemoveCallbacks(const std::shared_ptr<UIVsyncCallback>& task) {
    return task != nullptr && RequireList(__func__) != nullptr && list_->RemoveCallbacks(task);
}

}  // namespace KIVO::QOR
