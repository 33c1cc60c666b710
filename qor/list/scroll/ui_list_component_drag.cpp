// How a list follows a finger, and what it does when the finger leaves.

#include <algorithm>
#include <cstdint>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "qor/list/scroll/saturated_vector.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

// Turns the phases of a finger's drag into scrolls of the list. The handlers do nothing while the
// list may not scroll, and those for down, start, update and end also give way when a listener
// claims the drag. The start stores the touch point, updates scroll by the distance from the
// stored point, and the velocity detector gathers points for a fling at the end. If no fling
// starts, or the drag is cancelled, the list scrolls back what lies beyond its edge or becomes
// idle.
Vector2<int> Rounded(const Vector2<double>& point) {
    return {TruncToInt(point.x + 0.5), TruncToInt(point.y + 0.5)};
}

void Track(VelocityDetector& detector, const Vector2<double>& point) {
    detector.Add(TruncToInt(point.x), TruncToInt(point.y));
}

/// The part of an over-scroll that lies beyond the limit of a list of this size.
int Excess(int over, int size, const OverscrollParams& params) {
    // With a limit of 100, an over-scroll of 120 leaves 20, -120 leaves -20 and 60 leaves 0. The
    // limit must not be negative, because std::clamp is undefined if its low bound exceeds its
    // high bound.
    const int limit = std::max(0, FlingScroller::GetOverscrollLimit(size, params));
    return over - std::clamp(over, -limit, limit);
}

}  // namespace

// The direction is only logged and has no influence on the answer.
bool UIListComponent::ShouldAcceptCurrentGesture(DragDirection direction) const {
    LogInfo("UIListComponent:%s, direction=%d", __func__, static_cast<int>(direction));
    return MayScroll();
}

// MayScroll comes first, so listeners hear nothing of a drag that the list could not follow
// anyway.
bool UIListComponent::IsDragLeftToList(const DragListeners& listeners, const DragInfo& info) {
    return MayScroll() && !listeners.CallUntilTrue(*this, info);
}

void UIListComponent::HandleScrollDown(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(listeners_.dragDown, info)) {
        return;
    }
    if (scroll_.state == ScrollState::SETTLING) {
        SetListScrollState(ScrollState::DRAGGING);
    }
    StopScrollersInternal();  // the list is not settling before a smooth scroller's first frame
    ResetScroll();
    const Vector2<int> over = flinger_->GetOverScrollToUndo();
    // Only the part beyond the limit is undone now; the rest stays while the finger is down. An
    // over-scroll of 120 with a limit of 100 asks for a scroll by -20.
    const Vector2<int> back = Reversed({Excess(over.x, GetWidth(), scroll_.overscrollParams),
                                        Excess(over.y, GetHeight(), scroll_.overscrollParams)});
    if (back != Vector2<int>()) {
        LogInfo("UIListComponent:%s yOver Final:%d", __func__, Reversed(back).y);
        ScrollBy(back.x, back.y);
    }
}

void UIListComponent::HandleScrollStart(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(listeners_.dragStart, info)) {
        return;
    }
    Track(scroll_.velocityDetector, info.startPoint);
    // The first update measures its step from here, not from the last touch of an earlier drag.
    scroll_.lastTouch = Rounded(info.startPoint);
    SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
}

void UIListComponent::HandleScrollUpdate(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(listeners_.dragUpdate, info)) {
        return;
    }
    Track(scroll_.velocityDetector, info.updatePoint);
    const Vector2<int> point = Rounded(info.updatePoint);
    // The old point minus the new one: a finger that moves up from 500 to 480 gives a step of 20.
    const Vector2<int> step = SaturatedDifference(scroll_.lastTouch, point);
    LogInfo("UIListComponent:%s dy:%d, lastTouchY_:%d", "HandleScrollUpdateImpl", step.y,
            scroll_.lastTouch.y);
    const Vector2<int> way = AlongScrollingAxes(step);
    if (way != Vector2<int>()) {
        SetListScrollState(ScrollState::DRAGGING);
    }
    // The state is read again because a hook called by SetListScrollState may have changed it. On
    // this return lastTouch keeps its value, so the movement counts in a later step.
    if (scroll_.state != ScrollState::DRAGGING) {
        return;
    }
    scroll_.lastTouch = point;
    ScrollByInternal(way.x, way.y);
    if (step != Vector2<int>() && prefetchWorker_ != nullptr) {
        prefetchWorker_->PostFromTraversal(this, step.x, step.y);
    }
}

void UIListComponent::HandleScrollEnd(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(listeners_.dragEnd, info)) {
        return;
    }
    Track(scroll_.velocityDetector, info.updatePoint);
    // The points are dropped before the velocity is read, so the movement so far does not count
    // towards a fling.
    if (info.takenAway) {
        ResetScroll();
    }
    // The items move against the scroll distance, so the finger's velocity changes its sign, like
    // the step in HandleScrollUpdate.
    const Vector2<int> velocity = Reversed(scroll_.velocityDetector.Get());
    LogInfo("UIListComponent:%s xvel:%f, yvel:%f", __func__, static_cast<double>(velocity.x),
            static_cast<double>(velocity.y));
    ResetScroll();
    if (!Fling(velocity.x, velocity.y)) {
        HandleScrollEndImpl();
    }
}

void UIListComponent::HandleScrollEndImpl() {
    ScrollBack(flinger_->GetOverScrollToUndo());
}

// An over-scroll of (0, 40) in a vertical list becomes a smooth scroll by (0, -40). With nothing
// to undo, no scroll follows, so the state has to become IDLE here.
void UIListComponent::ScrollBack(Vector2<int> over) {
    const Vector2<int> back = AlongScrollingAxes(Reversed(over));
    if (MayScroll() && back != Vector2<int>()) {
        SmoothScrollBy(back.x, back.y);
    } else {
        SetListScrollState(ScrollState::IDLE);
    }
}

void UIListComponent::HandleScrollCancel(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!MayScroll()) {
        return;
    }
    // Listeners are only told here; they cannot keep the list from ending the drag.
    listeners_.dragCancel.Call(*this, info);
    StopScrollersInternal();
    ResetScroll();
    ScrollBack(overscroll_);
}

void UIListComponent::ResetScroll() {
    scroll_.velocityDetector.Clear();
}

void UIListComponent::AddOnItemDragCallbacks(const OnItemDragCallbacks* callbacks) {
    if (callbacks == nullptr) {
        return;
    }
    // All five phases share one id, by which RemoveOnItemDragCallbacks finds them again.
    listeners_.dragDown.AddCallBack(callbacks->onDown, callbacks->id);
    listeners_.dragStart.AddCallBack(callbacks->onStart, callbacks->id);
    listeners_.dragUpdate.AddCallBack(callbacks->onUpdate, callbacks->id);
    listeners_.dragEnd.AddCallBack(callbacks->onEnd, callbacks->id);
    listeners_.dragCancel.AddCallBack(callbacks->onCancel, callbacks->id);
}

void UIListComponent::RemoveOnItemDragCallbacks(const OnItemDragCallbacks* callbacks) {
    if (callbacks == nullptr) {
        return;
    }
    const uint64_t id = callbacks->id;
    for (DragListeners* phase :
         {&listeners_.dragDown, &listeners_.dragStart, &listeners_.dragUpdate, &listeners_.dragEnd,
          &listeners_.dragCancel}) {
        phase->RemoveCallBack(id);
    }
}

}  // namespace KIVO::QOR
