// How a list follows a finger, the wheel and the crown, and what it does when the finger is lifted.

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/device/barrierfree_records.h"
#include "qor/event/multimodal_event_impl.h"
#include "qor/event/wheel_lock.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_prefetch_worker.h"
#include "qor/list/scroll/ui_list_flinger.h"
#include "qor/list/scroll/ui_list_scrolling.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

Vector2<int> Rounded(const Vector2<double>& point) {
    // Coordinates outside the list can be negative. Without std::floor, these would be truncated
    // towards 0, and so rounded up.
    return {TruncToInt(std::floor(point.x + 0.5)), TruncToInt(std::floor(point.y + 0.5))};
}

/// Returns by how much the overscroll exceeds the limit of a list of this size.
int GetExcess(int overscroll, int size, const OverscrollParams& params) {
    const int limit = std::max(0, FlingScroller::GetOverscrollLimit(size, params));
    return overscroll - std::clamp(overscroll, -limit, limit);
}

/// Returns whether the list can be scrolled in any direction.
bool HoldsMoreThanFits(const UIListComponent& list) {
    const UIListLayoutManager* layout = list.GetListLayoutManager();
    return list.ComputeHorizontalScrollOffset() != 0 || list.ComputeVerticalScrollOffset() != 0 ||
           (layout != nullptr &&
            (layout->CanScrollHorizontally(1) || layout->CanScrollVertically(1)));
}

}  // namespace

// The finger. -------------------------------------------------------------------------------------

bool UIListScrolling::OfferToListeners(const DragListeners& listeners, const DragInfo& info) {
    return CanScrollNow() && !listeners.CallUntilTrue(list_, info);
}

void UIListScrolling::HandleScrollDown(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!OfferToListeners(dragDown_, info)) {
        return;
    }
    if (state_ == ScrollState::SETTLING) {
        SetState(ScrollState::DRAGGING);
    }
    // Stop the scrollers even if the list is not settling: a smooth scroller may be waiting for its
    // first frame.
    StopScrollers();
    ResetScroll();
    // If the items are pulled further than a finger could pull them, move them back to that limit.
    const Vector2<int> overscroll = flinger_->GetOverScrollToUndo();
    const Vector2<int> back =
        -Vector2<int>(GetExcess(overscroll.x, list_.GetWidth(), settings.overscrollParams),
                      GetExcess(overscroll.y, list_.GetHeight(), settings.overscrollParams));
    if (back != Vector2<int>()) {
        LogInfo("UIListComponent:%s yOver Final:%d", __func__, SaturatingSubtract(0, back.y));
        list_.ScrollBy(back.x, back.y);
    }
}

void UIListScrolling::HandleScrollStart(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!OfferToListeners(dragStart_, info)) {
        return;
    }
    lastTouch_ = Rounded(info.startPoint);
    velocityDetector_.Add(lastTouch_.x, lastTouch_.y);
    list_.SendBarrierfreeEvent(BarrierfreeEvent::SCROLL_STARTED, /*force=*/false);
}

void UIListScrolling::HandleScrollUpdate(const DragInfo& info) {
    LogInfo("UIListComponent:%s", __func__);
    if (!OfferToListeners(dragUpdate_, info)) {
        return;
    }
    const Vector2<int> point = Rounded(info.updatePoint);
    velocityDetector_.Add(point.x, point.y);
    const Vector2<int> step = lastTouch_ - point;
    LogInfo("UIListComponent:HandleScrollUpdateImpl dy:%d, lastTouchY_:%d", step.y, lastTouch_.y);
    const Vector2<int> offset = AlongScrollingAxes(step);
    if (offset != Vector2<int>()) {
        SetState(ScrollState::DRAGGING);
    }
    // The drag has not begun if the finger has moved only across the list. And a listener that is
    // notified of the new state may have ended it.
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
    if (!OfferToListeners(dragEnd_, info)) {
        return;
    }
    // Use the point of the last update, which may lag behind the finger. The way from there to the
    // place of the finger, `info.updatePoint`, would count as a fast move.
    velocityDetector_.Add(lastTouch_.x, lastTouch_.y);
    if (info.wasCancelled) {
        ResetScroll();  // without samples, the velocity is 0: no fling follows
    }
    const Vector2<int> velocity = -velocityDetector_.GetFlingVelocity();
    LogInfo("UIListComponent:%s xvel:%f, yvel:%f", __func__, static_cast<double>(velocity.x),
            static_cast<double>(velocity.y));
    ResetScroll();  // the samples must not count in the next drag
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

// Wheel and crown. --------------------------------------------------------------------------------

bool UIListScrolling::OnNonTouchScrollStart(const MultimodalEventImpl& event) {
    SetState(ScrollState::DRAGGING);
    isDraggedByWheel_ = event.sourceDevice == SourceDevice::MOUSE;
    return true;
}

bool UIListScrolling::OnNonTouchScrollUpdate(const MultimodalEventImpl& event, float dx, float dy) {
    const Vector2<int> before(list_.GetScrollX(), list_.GetScrollY());
    // The crown scrolls a row that begins at the right the other way.
    const bool isMirrored = event.sourceDevice == SourceDevice::ROTATION && list_.IsLayoutRtl();
    Vector2<int> offset(TruncToInt(isMirrored ? dx : -dx), TruncToInt(-dy));
    // After the last step, the stick helper may have scrolled back to align an item. A step in the
    // same direction goes on from where the last one had come, or slow steps would never add up.
    if (const auto reached = WheelLock::TakePlace(list_)) {
        const auto ifSameDirection = [](int scrolledBack, int step) {
            return int64_t{scrolledBack} * step > 0 ? scrolledBack : 0;
        };
        offset += {ifSameDirection(reached->x - before.x, offset.x),
                   ifSameDirection(reached->y - before.y, offset.y)};
    }
    list_.ScrollBy(offset.x, offset.y);
    return before != Vector2<int>(list_.GetScrollX(), list_.GetScrollY()) ||
           (event.sourceDevice == SourceDevice::ROTATION && HoldsMoreThanFits(list_));
}

bool UIListScrolling::OnNonTouchScrollEnd() {
    isDraggedByWheel_ = false;
    if (state_ == ScrollState::DRAGGING) {
        HandleScrollEndImpl();
    }
    return true;
}

}  // namespace KIVO::QOR
