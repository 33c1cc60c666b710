// How an expander is bound to a list, selects an item, and shows it under the finger.

#include "qor/list/touch/ui_item_touch_expand.h"

#include <functional>
#include <utility>

#include "base/logger.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/touch/item_touch_axis.h"
#include "qor/list/touch/ui_recover_animation.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {
namespace {

using namespace ItemTouch;
using DragMode = UIComponent::DragMode;

// An item without a view counts as no child of another list, so it passes this check.
// InitSelection then selects nothing for it.
bool IsChildOfAnother(const UIComponentOwner& item, const UIListComponent& list) {
    return item.GetItemView() != nullptr && item.GetItemView()->GetParent() != &list;
}

}  // namespace

UIItemTouchExpand::UIItemTouchExpand(UIItemTouchExpandCallback& callback)
    : callback_(&callback),
      childBoundCallbacks_(std::make_shared<OnChildBoundStateChangeCallbacks>()) {
    // Adapts a member handler to the list's callback type by dropping the list argument. The
    // lambda holds a plain `this`, so the list must not keep these callbacks longer than the
    // expander lives; UnsetCallbacks removes them.
    const auto callbackTo = [this](bool (UIItemTouchExpand::*handler)(const DragInfo&)) {
        return [this, handler](UIListComponent&, const DragInfo& info) {
            return std::invoke(handler, this, info);
        };
    };
    LogInfo("UIItemTouchExpand::UIItemTouchExpand Start");
    itemDragCallbacks_.onDown = callbackTo(&UIItemTouchExpand::ScrollDown);
    itemDragCallbacks_.onStart = callbackTo(&UIItemTouchExpand::ScrollStart);
    itemDragCallbacks_.onUpdate = callbackTo(&UIItemTouchExpand::ScrollUpdate);
    itemDragCallbacks_.onEnd = callbackTo(&UIItemTouchExpand::ScrollEnd);
    itemDragCallbacks_.onCancel = callbackTo(&UIItemTouchExpand::ScrollCancel);
    childBoundCallbacks_->onUnbound = [this](UIComponent* child) {
        OnChildViewUnboundFromWindow(child);
    };
    LogInfo("UIItemTouchExpand::UIItemTouchExpand End");
}

UIItemTouchExpand::~UIItemTouchExpand() {
    LogInfo("UIItemTouchExpand::~UIItemTouchExpand Start");
    // The list holds pointers to this object and to its member `itemDragCallbacks_`, so both have
    // to be withdrawn before the members are destroyed.
    UnBoundFromListContainer();
}

// Binding. ----------------------------------------------------------------------------------------

void UIItemTouchExpand::BoundToListContainer(UIListComponent* list) {
    LogInfo("UIItemTouchExpand::BoundToListContainer start ");
    if (listComponent_ == list) {
        return;
    }
    // An expander serves one list at a time. Passing null therefore only unbinds, and binding the
    // same list again returns above without disturbing a running gesture.
    UnBoundFromListContainer();
    if (list == nullptr) {
        return;
    }
    list->SetItemTouchExpandInt(this);
    listComponent_ = list;
    SetCallbacks(*list);
    // A swipe may run across the scroll direction, so the list has to report drags on both axes.
    // Unbinding sets the mode back to the axis of the layout.
    if (callback_ && callback_->GetItemViewSwipeEnabled()) {
        list->SetDragMode(DragMode::BOTH);
    }
    LogInfo("UIItemTouchExpand::BoundToListContainer end ");
}

// Detaches from the list and puts back each item that is selected or still recovering.
// `listComponent_` is emptied first, so a nested call finds null and returns at once.
void UIItemTouchExpand::UnBoundFromListContainer() {
    UIListComponent* const list = std::exchange(listComponent_, {}).Get();
    if (list == nullptr) {
        return;
    }
    // Another expander may have been bound to this list in the meantime; its registration must
    // stay.
    if (list->GetItemTouchExpand() == this) {
        list->SetItemTouchExpandInt(nullptr);
    }
    UnsetCallbacks(*list);

    // The first entry is null if nothing is selected, which is why the loop below checks each
    // item.
    std::vector<UIComponentOwner*> held{std::exchange(selected_, {}).Get()};
    touchState_ = ITME_TOUCH_IDLE_STATE;
    isListDragActive_ = isMovedByLongPress_ = false;
    downPointer_.reset();
    // The member is emptied before the first Cancel, so the loop walks over its own copy and code
    // that runs during a Cancel can't change it.
    for (const Recovery& recovery : std::exchange(recoverAnimations_, {})) {
        recovery->Cancel();
        held.push_back(recovery->GetComponentOwner());
    }
    waitingSwipes_.clear();

    // The next calls may run code of the application, so all members are cleared before.
    for (UIComponentOwner* item : held) {
        if (item != nullptr) {
            Callback::ClearView(*list, *item);
            DropIfLeftHidden(*list, *item);
        }
    }
    if (const UIListLayoutManager* manager = list->GetListLayoutManager()) {
        const bool horizontal = manager->GetLayoutOrientation() == UILayoutManager::HORIZONTAL;
        list->SetDragMode(horizontal ? DragMode::HORIZONTAL : DragMode::VERTICAL);
    }
}

void UIItemTouchExpand::SetCallbacks(UIListComponent& list) {
    LogInfo("UIItemTouchExpand::SetCallbacks start ");
    list.AddOnItemDragCallbacks(&itemDragCallbacks_);
    list.AddOnChildBoundStateChangeCallback(childBoundCallbacks_);
    StartGestureDetection(list);
    LogInfo("UIItemTouchExpand::SetCallbacks end ");
}

// Undoes SetCallbacks and also stops both frame callbacks, so that no scroll or swipe step runs
// for a list that is no longer bound. Items that already listen to long presses keep their
// callbacks.
void UIItemTouchExpand::UnsetCallbacks(UIListComponent& list) {
    list.RemoveOnItemDragCallbacks(&itemDragCallbacks_);
    list.RemoveOnChildBoundStateChangeCallback(childBoundCallbacks_);
    list.GetChildManager()->UnregisterAddViewCallback(this);
    scrollVsyncCallback_.UnRegister();
    swipeVsyncCallback_.UnRegister();
}

void UIItemTouchExpand::StartGestureDetection(UIListComponent& list) {
    LogInfo("UIItemTouchExpand::StartGestureDetection start ");
    UIChildManager& children = *list.GetChildManager();
    // Covers children that are added later, while the loop below covers those already shown.
    // `this` is the key by which UnsetCallbacks removes the registration.
    children.RegisterAddViewCallback(this,
                                     [this](UIComponent& item) { ListenToLongPresses(item); });
    for (int i = 0; i < children.GetShownChildCount(); ++i) {
        ListenToLongPresses(*children.GetShownChildOfIndex(i));
    }
    LogInfo("UIItemTouchExpand::StartGestureDetection END ");
}

void UIItemTouchExpand::ListenToLongPresses(UIComponent& item) {
    // The item keeps these callbacks even when the expander has been destroyed.
    const auto callbackTo = [this](void (UIItemTouchExpand::*handler)(const LongPressInfo&)) {
        return [expand = Link(this), handler](const LongPressInfo& info) {
            if (expand) {
                std::invoke(handler, *expand, info);
            }
        };
    };
    item.SetOnLongPressCallbacks(/*longPress=*/nullptr,
                                 callbackTo(&UIItemTouchExpand::OnLongPressStart),
                                 callbackTo(&UIItemTouchExpand::OnItemLongPressMove),
                                 callbackTo(&UIItemTouchExpand::OnItemLongPressEnd),
                                 /*up=*/nullptr);
    item.SetLongClickable(true);
}

void UIItemTouchExpand::OnChildViewUnboundFromWindow(UIComponent* child) {
    UIComponentOwner* item = listComponent_->GetChildComponentOwner(child);
    if (item == nullptr) {
        return;
    }
    // The gesture ends with the item: its owner may be bound to another item next.
    if (selected_ == item) {
        // Releasing the item can start a recovery animation for it, so this has to come before
        // PutBack. PutBack also runs for items that were not selected.
        Select(nullptr, ITME_TOUCH_IDLE_STATE);
    }
    PutBack(item);
}

// The selection. ----------------------------------------------------------------------------------

void UIItemTouchExpand::StartDrag(UIComponentOwner& item) {
    UIListComponent* list = listComponent_.Get();
    if (list == nullptr || !list->IsEnabled() ||
        (callback_ && !callback_->HasDragFlag(*list, item)) || IsChildOfAnother(item, *list)) {
        return;
    }
    // Movement from an earlier gesture must not count towards the speed of this one.
    velocityDetector_.Clear();
    SelectAtRest(item, ITME_TOUCH_DRAG_STATE);
    KeepTouchFromParents();
}

// Starts a swipe from code instead of from a recognised gesture. Without a callback the flag check
// is passed over, but InitSelection then selects nothing and KeepTouchFromParents has no effect.
void UIItemTouchExpand::StartSwipe(UIComponentOwner& item) {
    UIListComponent* list = listComponent_.Get();
    if (list == nullptr || !list->IsEnabled()) {
        return;
    }
    if (callback_ && !callback_->HasSwipeFlag(*list, item)) {
        LogInfo("UIItemTouchExpand::StartSwipe HasSwipeFlag");
        return;
    }
    LogInfo("UIItemTouchExpand::StartSwipe GetItemView");
    if (IsChildOfAnother(item, *list)) {
        LogInfo("UIItemTouchExpand::StartSwipe view->GetParent() != listComponent_");
        return;
    }
    velocityDetector_.Clear();
    SelectAtRest(item, ITME_TOUCH_SWIPE_STATE);
    KeepTouchFromParents();
}

// Selects an item with no drag distance yet. The offset has to be reset before Select, because
// InitSelection sets a new start but leaves `dragOffset_` as it is.
void UIItemTouchExpand::SelectAtRest(UIComponentOwner& item, int touchState) {
    ResetDragOffsetFor(item);
    Select(&item, touchState);
}

void UIItemTouchExpand::ResetDragOffsetFor(const UIComponentOwner& item) {
    if (selected_ != &item) {
        // The shown corner is start plus offset, so moving the offset into the start leaves the
        // sum unchanged. With a start of (0, 200) and an offset of (0, 35), the start becomes (0,
        // 235) and the offset (0, 0), and the previous item can be released from where it is seen.
        selectedStart_ += dragOffset_;  // keeps the selected item where it is shown
    }
    dragOffset_ = {};
    isMovedByLongPress_ = false;
}

// Must follow the selection: if Select refused the item, `selected_` is empty and the parents keep
// their normal touch handling.
void UIItemTouchExpand::KeepTouchFromParents() const {
    UIComponentContainer* parent = selected_ ? listComponent_->GetParent() : nullptr;
    if (parent != nullptr) {
        parent->RequestForceForwardTouchEvent(true);
    }
}

// Handles the beginning of a gesture, a change of touch state and, with a null item, the release.
// The steps depend on their order: the old item is released while `selected_` still refers to it,
// and the new one is set up only after `touchState_` has its new value.
void UIItemTouchExpand::Select(UIComponentOwner* item, int touchState, bool wasCancelled) {
    LogInfo("UIItemTouchExpand::Select Start touchState:%d", touchState);
    if (selected_ == item && touchState == touchState_) {
        LogInfo(
            "UIItemTouchExpand::Select Start selected == selected_ && touchState == touchState_");
        return;
    }
    UIListComponent* list = listComponent_.Get();
    if (list == nullptr) {
        return;
    }
    dragScrollStartTime_.reset();
    if (item == nullptr) {
        scrollVsyncCallback_.Post(/*force=*/false);  // calls AlignAfterRelease
    }
    // The recovery below needs the state in which the old item was held, while InitSelection reads
    // the new one from the member.
    const int heldState = std::exchange(touchState_, touchState);

    // 1. Release the previous item, unless only the touch state of the same item changes.
    const bool hadItem = GetSelectedView() != nullptr;
    if (hadItem && selected_ != item) {
        LogInfo("UIItemTouchExpand::Select selected_ != nullptr");
        // A swiped item may slide off the list, but not if the gesture was cancelled, or if a drag
        // of another item begins.
        StartRecoverAnimation(heldState,
                              /*mayLeave=*/!wasCancelled && touchState != ITME_TOUCH_DRAG_STATE);
    }
    // Cleared even if the item stays the same, so that nothing is left selected when InitSelection
    // returns early.
    selected_ = {};

    // 2. Select the new item.
    if (item != nullptr) {
        // The item may still be on its way back from an earlier release; that animation would
        // compete with the finger for its position.
        StopRecoverAnimation(*item);
        InitSelection(*item);
    }
    LogInfo("UIItemTouchExpand::Select preventLayout:%d", hadItem);
    // When a gesture begins, have the next layout animate what it moves, even without new data.
    if (UIListLayoutManager* manager = list->GetListLayoutManager(); manager && !hadItem) {
        LogInfo("UIItemTouchExpand::Select lm != nullptr");
        manager->RequestSimpleAnimationsInNextLayout();
    }
    list->Invalidate();

    // 3. Notify the application.
    if (selected_) {  // InitSelection selects nothing without a callback
        callback_->OnSelectedChanged(*selected_, touchState_);
    } else {
        LogInfo("UIItemTouchExpand::selected_ == nullptr");
    }
    LogInfo("UIItemTouchExpand::Select End");
}

void UIItemTouchExpand::InitSelection(UIComponentOwner& item) {
    const UIComponent* view = item.GetItemView();
    if (!callback_ || view == nullptr) {
        // Its recovery has been stopped, so nothing else would put the item back.
        Callback::ClearView(*listComponent_, item);
        return;
    }
    // The allowed directions depend on `touchState_`, so the same item gets new flags when a swipe
    // turns into a drag.
    selectedFlags_ = Callback::GetDirections(
        touchState_, callback_->GetAbsoluteMovementFlags(*listComponent_, item));
    // The corner is taken from the layout, without translation. The finger's movement is kept
    // apart in `dragOffset_`.
    selectedStart_ = Offset(view->GetLeft(), view->GetTop());
    selectedWidth_ = view->GetWidth();
    selected_ = &item;
}

bool UIItemTouchExpand::IsDragging() const {
    return touchState_ == ITME_TOUCH_DRAG_STATE && GetSelectedView() != nullptr;
}

UIComponent* UIItemTouchExpand::GetSelectedView() const {
    return selected_ ? selected_->GetItemView() : nullptr;
}

// Returns where the selected item should appear, in the list's coordinates. In a right-to-left
// list its right edge follows the finger: with a start of 300, a width that grew from 100 to 140
// and an offset of -20, x is 300 - 20 - 40 = 240, so the right edge is at 380, which is 20 left of
// the original 400.
UIItemTouchExpand::Offset UIItemTouchExpand::GetSelectedCorner() const {
    const UIComponent* view = GetSelectedView();
    // In a right-to-left list, an item that gets wider grows to the left.
    const bool mirrored = view != nullptr && listComponent_->IsLayoutRtl();
    const int growth = mirrored ? SaturatingSubtract(view->GetWidth(), selectedWidth_) : 0;
    return selectedStart_ + dragOffset_ - Offset(static_cast<float>(growth), 0);
}

// One permitted direction is enough: an item that may only go LEFT still counts as moved along the
// x axis.
bool UIItemTouchExpand::IsMovedAlong(LayoutAxis axis) const {
    return (selectedFlags_ & BothDirections(axis)) != 0;
}

// Returns the translation that brings the item from its current layout position to the finger. If
// it started at y = 200, was dragged by 90 and has since been laid out at 260, the result is 290 -
// 260 = 30, so a new layout doesn't make it jump. On an axis without permitted directions the
// present translation is returned, which leaves the item as it is.
UIItemTouchExpand::Offset UIItemTouchExpand::GetSelectedDxAndDy() const {
    const UIComponent* view = GetSelectedView();
    if (view == nullptr) {
        return {};
    }
    LogInfo("UIItemTouchExpand::GetSelectedDxAndDy selectedFlags_:%d diffX_:%f GetLeft():%d",
            selectedFlags_, dragOffset_.x, view->GetLeft());
    const auto along = [&](LayoutAxis axis) {
        return IsMovedAlong(axis) ? axis.Of(GetSelectedCorner()) - axis.Of(CornerOf(*view))
                                  : axis.Of(view->GetTranslationX(), view->GetTranslationY());
    };
    return {along(X_AXIS), along(Y_AXIS)};
}

// Drawing. ----------------------------------------------------------------------------------------

void UIItemTouchExpand::OnDraw(CanvasHolder* canvas, UIListComponent* list,
                               std::shared_ptr<UIState> /*state*/) {
    const Offset offset = GetSelectedDxAndDy();
    LogInfo("UIItemTouchExpand::OnDraw dx:%f dy:%f", offset.x, offset.y);
    if (UIComponent* view = GetSelectedView()) {
        // Where the finger moves the item, no animation may move it as well.
        view->EndAnimationOffset(IsMovedAlong(X_AXIS), IsMovedAlong(Y_AXIS));
    }
    if (canvas != nullptr && list != nullptr) {
        // Called even when nothing is selected, since released items in `recoverAnimations_` still
        // have to be drawn. The item is then null and the offset zero.
        Callback::OnDraw(*canvas, *list, selected_.Get(), recoverAnimations_, touchState_, offset.x,
                         offset.y);
    }
}

void UIItemTouchExpand::OnDrawOver(CanvasHolder* canvas, UIListComponent* list,
                                   std::shared_ptr<UIState> /*state*/) {
    // Computed anew from the current layout and not kept from OnDraw.
    const Offset offset = GetSelectedDxAndDy();
    LogInfo("UIItemTouchExpand::OnDrawOver dx:%f dy:%f", offset.x, offset.y);
    if (canvas != nullptr && list != nullptr) {
        Callback::OnDrawOver(*canvas, *list, selected_.Get(), recoverAnimations_, touchState_,
                             offset.x, offset.y);
    }
}

}  // namespace KIVO::QOR
