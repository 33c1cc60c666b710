// How a list follows a finger, and what it does when the finger leaves.

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/device/barrierfree_records.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/scroll/ui_list_scrolling.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

Vector2<int> Rounded(const Vector2<double>& point) {
    // Also beyond the list's corner, where the coordinates are negative.
    return {TruncToInt(std::floor(point.x + 0.5)), TruncToInt(std::floor(point.y + 0.5))};
}

/// The part of an over-scroll that lies beyond the limit of a list of this size.
int Excess(int over, int size, const OverscrollParams& params) {
    const int limit = std::max(0, FlingScroller::GetOverscrollLimit(size, params));
    return over - std::clamp(over, -limit, limit);
}

}  // namespace

bool UIListScrolling::IsDragLeftToList(const DragListeners& listeners, const DragInfo& info) {
    return CanScrollNow() && !listeners.CallUntilTrue(list_, info);
}

void UIListScrolling::HandleScrollDown(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(dragDown_, info)) {
        return;
    }
    if (state_ == ScrollState::SETTLING) {
        SetState(ScrollState::DRAGGING);
    }
    StopScrollers();  // the list is not settling before a smooth scroller's first frame
    ResetScroll();
    const Vector2<int> over = flinger_->GetOverScrollToUndo();
    const Vector2<int> back =
        -Vector2<int>(Excess(over.x, list_.GetWidth(), settings.overscrollParams),
                      Excess(over.y, list_.GetHeight(), settings.overscrollParams));
    if (back != Vector2<int>()) {
        LogInfo("UIListComponent:%s yOver Final:%d", __func__, SaturatingSubtract(0, back.y));
        list_.ScrollBy(back.x, back.y);
    }
}

void UIListScrolling::HandleScrollStart(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(dragStart_, info)) {
        return;
    }
    lastTouch_ = Rounded(info.startPoint);
    velocityDetector_.Add(lastTouch_.x, lastTouch_.y);
    list_.SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, false);
}

void UIListScrolling::HandleScrollUpdate(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(dragUpdate_, info)) {
        return;
    }
    const Vector2<int> point = Rounded(info.updatePoint);
    velocityDetector_.Add(point.x, point.y);
    const Vector2<int> step = lastTouch_ - point;
    LogInfo("UIListComponent:%s dy:%d, lastTouchY_:%d", "HandleScrollUpdateImpl", step.y,
            lastTouch_.y);
    const Vector2<int> offset = AlongScrollingAxes(step);
    if (offset != Vector2<int>()) {
        SetState(ScrollState::DRAGGING);
    }
    if (state_ != ScrollState::DRAGGING) {
        return;
    }
    lastTouch_ = point;
    ScrollByInternal(offset.x, offset.y);
    const auto& worker = list_.GetPrefetchWorker();
    if (step != Vector2<int>() && worker != nullptr) {
        worker->PostFromTraversal(&list_, step.x, step.y);
    }
}

void UIListScrolling::HandleScrollEnd(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!IsDragLeftToList(dragEnd_, info)) {
        return;
    }
    // The end tells where the finger is, and the updates how far the list has followed it.
    velocityDetector_.Add(lastTouch_.x, lastTouch_.y);
    if (info.takenAway) {
        ResetScroll();
    }
    const Vector2<int> velocity = -velocityDetector_.GetFlingVelocity();
    LogInfo("UIListComponent:%s xvel:%f, yvel:%f", __func__, static_cast<double>(velocity.x),
            static_cast<double>(velocity.y));
    ResetScroll();
    if (!list_.Fling(velocity.x, velocity.y)) {
        HandleScrollEndImpl();
    }
}

void UIListScrolling::HandleScrollCancel(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!CanScrollNow()) {
        return;
    }
    dragCancel_.Call(list_, info);
    StopScrollers();
    ResetScroll();
    HandleScrollEndImpl();
}

void UIListScrolling::AddOnItemDragCallbacks(const OnItemDragCallbacks& callbacks) {
    dragDown_.AddCallBack(callbacks.onDown, callbacks.id);
    dragStart_.AddCallBack(callbacks.onStart, callbacks.id);
    dragUpdate_.AddCallBack(callbacks.onUpdate, callbacks.id);
    dragEnd_.AddCallBack(callbacks.onEnd, callbacks.id);
    dragCancel_.AddCallBack(callbacks.onCancel, callbacks.id);
}

void UIListScrolling::RemoveOnItemDragCallbacks(uint64_t id) {
    for (DragListeners* phase : {&dragDown_, &dragStart_, &dragUpdate_, &dragEnd_, &dragCancel_}) {
        phase->RemoveCallBack(id);
    }
}

}  // namespace KIVO::QOR
