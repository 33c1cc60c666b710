// The gestures of an expander, which lets the user swipe and drag the items of a list: the drags of
// the list, and the long presses on the items.

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/own_coordinates.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/item_touch_axis.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/touch/ui_recover_animation.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

using namespace ItemTouch;

/// Turns and scales a point of the scene's root like the list, but does not move it to the list's
/// origin. So only the distance between two results has a meaning. The local point of a long press
/// can't be used instead: it is relative to the item, which moves.
Vector2<double> ToListAxes(const UIListComponent& list, const Vector2<float>& rootPoint) {
    return ToLocalDistance(list, {rootPoint.x, rootPoint.y});
}

Vector2<float> ToFloat(const Vector2<double>& point) {
    return Vector2<float>(point.x, point.y);
}

/// Returns whether `point` is in the item if its top left corner is shown at `corner`. The edges
/// belong to the item.
bool HitTest(const UIComponent& item, Vector2<float> point, Vector2<float> corner) {
    return point.x >= corner.x && point.x <= corner.x + item.GetWidth() && point.y >= corner.y &&
           point.y <= corner.y + item.GetHeight();
}

UIComponent* ViewOf(const UIRecoverAnimation& recovery) {
    const UIComponentOwner* item = recovery.GetComponentOwner();
    return item != nullptr ? item->GetItemView() : nullptr;
}

}  // namespace

// The list's drags. -------------------------------------------------------------------------------

bool UIItemTouchExpand::ScrollDown(const DragInfo& info) {
    isListDragActive_ = true;
    initialTouch_ = ToFloat(info.downPoint);
    velocityDetector_.Clear();
    if (selected_ && GetSelectedView() == nullptr) {  // the item has lost its component
        HandleFingerUp();
    }
    KeepTouchFromParents();
    const Recovery recovery = selected_ ? nullptr : QueryAnimation(info.downPoint);
    dragHasHadItem_ = recovery != nullptr;
    if (recovery == nullptr) {
        return false;
    }
    // Go on as if this finger had moved the item to where it is now.
    initialTouch_ -= {recovery->GetX(), recovery->GetY()};
    UIComponentOwner& item = *recovery->GetComponentOwner();
    if (recovery->IsPendingClear()) {
        Callback::ClearView(*listComponent_, item);  // the next draw moves the item again
    }
    isMovedByLongPress_ = false;
    Select(&item, recovery->GetTouchSate());
    UpdateDxAndDy(info.downPoint);
    return true;
}

bool UIItemTouchExpand::ScrollStart(const DragInfo& info) {
    AddVelocitySample(info.startPoint);
    return false;
}

bool UIItemTouchExpand::ScrollUpdate(const DragInfo& info) {
    AddVelocitySample(info.updatePoint);
    if (dragHasHadItem_ && !selected_) {  // the item of this drag has left the list
        return true;
    }
    CheckSelectForSwipe(info.updatePoint);  // may select the item under the finger
    if (!selected_) {
        return false;
    }
    dragHasHadItem_ = true;
    MoveSelectedItemTo(info.updatePoint);
    return true;
}

bool UIItemTouchExpand::ScrollEnd(const DragInfo& info) {
    isListDragActive_ = false;
    AddVelocitySample(info.updatePoint);
    if (std::exchange(dragHasHadItem_, false)) {
        // Without this call, the list would fling with the speed of the item.
        listComponent_->GetScrolling().ResetScroll();
    }
    HandleFingerUp(info.wasCancelled);
    return false;
}

bool UIItemTouchExpand::ScrollCancel(const DragInfo& info) {
    isListDragActive_ = dragHasHadItem_ = false;
    // A long press that wins the finger cancels the drag of the list. The item must not be released
    // then: the long press goes on to move it.
    if (!IsDragging() || !isMovedByLongPress_) {
        velocityDetector_.Clear();
        HandleFingerUp(info.wasCancelled);
    }
    return true;
}

// Long presses. -----------------------------------------------------------------------------------

void UIItemTouchExpand::OnLongPressStart(const LongPressInfo& info) {
    LogInfo("UIItemTouchExpand::OnLongPressStart start");
    UIListComponent* list = listComponent_.Get();
    UIComponentOwner* item =
        list != nullptr ? list->GetChildComponentOwner(info.component) : nullptr;
    if (item == nullptr || !callback_ || !callback_->HasDragFlag(*list, *item)) {
        return;
    }
    const bool isOtherItemHeld = selected_ && selected_ != item;
    if (isOtherItemHeld && !callback_->GetLongPressDragEnabled()) {
        return;
    }
    const Point point = ToListAxes(*list, info.globalPoint);
    initialTouch_ = ToFloat(point);
    velocityDetector_.Clear();
    AddVelocitySample(point);
    LogInfo("UIItemTouchExpand::OnLongPressStart  x:%f, y:%f", initialTouch_.x, initialTouch_.y);
    ResetDragOffsetFor(*item);
    if (callback_->GetLongPressDragEnabled()) {
        Select(item, ITME_TOUCH_DRAG_STATE);
    }
    isMovedByLongPress_ = selected_ == item;  // selected above, or by StartDrag
    LogInfo("UIItemTouchExpand::OnLongPressStart end");
}

void UIItemTouchExpand::OnItemLongPressMove(const LongPressInfo& info) {
    if (selected_ && isMovedByLongPress_) {
        const Point point = ToListAxes(*listComponent_, info.globalPoint);
        AddVelocitySample(point);
        MoveSelectedItemTo(point);
    }
}

void UIItemTouchExpand::OnItemLongPressEnd(const LongPressInfo& info) {
    if (isMovedByLongPress_) {
        AddVelocitySample(ToListAxes(*listComponent_, info.globalPoint));
        HandleFingerUp();
    }
}

// The finger. -------------------------------------------------------------------------------------

void UIItemTouchExpand::OnTouch(const TouchEvent& event) {
    const TouchPointer* changed = event.GetChangedPointer();
    const bool belongsToGesture = isMovedByLongPress_ || isListDragActive_;
    // An item that StartDrag or StartSwipe has selected follows the finger even without a gesture.
    if (selected_ && downPointer_ && !belongsToGesture) {
        HandleTouchWithoutGesture(event);
    } else if (IsDown(event.action) && changed != nullptr) {
        downPointer_ = *changed;
    }
    const bool isDownPointerLifted =
        IsUp(event.action) && downPointer_ && changed != nullptr && changed->id == downPointer_->id;
    if (event.action == TouchAction::CANCEL || isDownPointerLifted) {
        downPointer_.reset();
    }
}

void UIItemTouchExpand::HandleTouchWithoutGesture(const TouchEvent& event) {
    if (event.action == TouchAction::CANCEL) {
        HandleFingerUp(/*wasCancelled=*/true);
        return;
    }
    const auto pointers = event.GetPointers();
    const auto heldPointer = std::ranges::find(pointers, downPointer_->id, &TouchPointer::id);
    if (heldPointer == pointers.end()) {
        return;
    }
    if (event.action == TouchAction::MOVE) {
        const Point point = ToListAxes(*listComponent_, heldPointer->position);
        // No gesture has stored where the movement began. It is where the finger went down.
        initialTouch_ = ToFloat(ToListAxes(*listComponent_, downPointer_->position));
        AddVelocitySample(point);
        MoveSelectedItemTo(point);
    } else if (IsUp(event.action) && event.GetChangedPointer() == &*heldPointer) {
        HandleFingerUp();
    }
}

void UIItemTouchExpand::AddVelocitySample(const Point& point) {
    velocityDetector_.Add(TruncToInt(point.x), TruncToInt(point.y));
}

void UIItemTouchExpand::MoveSelectedItemTo(const Point& point) {
    UpdateDxAndDy(point);
    scrollVsyncCallback_.Post(/*force=*/false);
    listComponent_->Invalidate();
    MoveIfNeed();
}

void UIItemTouchExpand::HandleFingerUp(bool wasCancelled) {
    if (touchState_ != ITME_TOUCH_IDLE_STATE) {
        Select(nullptr, ITME_TOUCH_IDLE_STATE, wasCancelled);
    }
    velocityDetector_.Clear();
}

UIItemTouchExpand::Offset UIItemTouchExpand::GetDistanceTo(const Point& point) const {
    return ToFloat(point) - initialTouch_;
}

void UIItemTouchExpand::UpdateDxAndDy(const Point& point) {
    const Offset offset = GetDistanceTo(point);
    LogInfo("UIItemTouchExpand::UpdateDxAndDy diffX_:%f diffY_:%f directionFlags:%x", offset.x,
            offset.y, selectedFlags_);
    const auto allowed = [&](LayoutAxis axis) {
        return (selectedFlags_ & DirectionOf(axis, axis.Of(offset))) != 0 ? axis.Of(offset) : 0;
    };
    dragOffset_ = {allowed(X_AXIS), allowed(Y_AXIS)};
}

// Items under the finger. -------------------------------------------------------------------------

UIComponent* UIItemTouchExpand::QueryChildView(const Point& point) const {
    const Offset at = ToFloat(point);
    for (const Recovery& recovery : recoverAnimations_) {
        UIComponent* view = ViewOf(*recovery);
        if (view != nullptr &&
            HitTest(*view, at,
                    {view->GetLeft() + recovery->GetX(), view->GetTop() + recovery->GetY()})) {
            return view;
        }
    }
    return listComponent_->FindChildViewUnder(at.x, at.y);
}

UIItemTouchExpand::Recovery UIItemTouchExpand::QueryAnimation(const Point& point) const {
    const UIComponent* hit = recoverAnimations_.empty() ? nullptr : QueryChildView(point);
    if (hit == nullptr) {
        return nullptr;
    }
    const auto found = std::ranges::find_if(
        recoverAnimations_, [hit](const Recovery& recovery) { return ViewOf(*recovery) == hit; });
    return found != recoverAnimations_.end() ? *found : nullptr;
}

}  // namespace KIVO::QOR
