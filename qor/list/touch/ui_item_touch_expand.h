#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/event/touch_event.h"
#include "qor/gesture/gesture_info.h"
#include "qor/gesture/velocity_detector.h"
#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/touch/ui_item_touch_expand_callback.h"
#include "qor/list/ui_list_callbacks.h"
#include "qor/list/ui_vsync_callback.h"

namespace KIVO::QOR {

class LayoutAxis;

/// A frame task that calls a function.
class UIItemTouchExpandVsyncCallback : public UIVsyncCallback {
public:
    explicit UIItemTouchExpandVsyncCallback(std::function<void()> function)
        : function_(std::move(function)) {}
    void OnVsync(long long /*timestampNs*/) override { function_(); }

private:
    const std::function<void()> function_;
};

/// Lets the user swipe the items of a list away, and drag them to other places. It moves the items
/// when the list draws its adornments. So it has to be an adornment of the list, and the list needs
/// the two canvases for adornments:
///
///     UIItemTouchExpand expand(callback);
///     expand.BoundToListContainer(&list);
///     list.AddListAdornment(&expand);
///     list.SetUnderOverCanvas(&under, &over);
///
/// The list can't be the root of a scene: that would not draw again while an item slides back.
///
/// Its terms:
///
/// - *selected item*: the item that follows the finger; there is at most one;
/// - *place* of an item: where the layout has put it, without its translation;
/// - *recovery*: the animation in which a released item slides back to its place or off the list.
///
/// The course of events:
///
/// 1. A drag across the scroll axis of the list selects an item for a swipe, in ScrollUpdate. A
///    long press selects an item for a drag, in OnLongPressStart.
/// 2. MoveSelectedItemTo moves the item with the finger. While it is dragged, MoveIfNeed lets it
///    change places with other items, and ContinueDragScroll scrolls the list if the item sticks
///    out.
/// 3. HandleFingerUp releases the item, and StartRecoverAnimation starts its recovery.
/// 4. If the item was swiped off the list, ForwardAnimationSwipes reports that to the callback.
///
/// The list, the items, the callback and this object, the expander, may be destroyed in any order.
class UIItemTouchExpand : public UIListAdornment {
public:
    using HandleType = UIListAdornment;  // the host adds it to a list by its handle

    explicit UIItemTouchExpand(UIItemTouchExpandCallback& callback);
    /// Unbinds the expander from its list.
    ~UIItemTouchExpand() override;
    const SelfReference<UIItemTouchExpand>& GetSelfReference() const { return self_; }

    /// Binds the expander to the list. Replaces the previous expander of the list, and the long
    /// press callbacks of all its items. If the callback allows swipes, the list gets the drag mode
    /// BOTH. Null only unbinds.
    void BoundToListContainer(UIListComponent* list);
    /// Puts all items back in their places at once, and drops the swipes that have not been
    /// reported yet. The list gets the drag mode of its orientation.
    void UnBoundFromListContainer();
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }

    /// These functions select a child of the list, which then follows the finger that went down
    /// last. If no finger is down, the child follows the next one. The containers around the list
    /// can't take over that touch. The functions do nothing if the list is disabled, or if the
    /// movement flags of the item do not allow the move.
    void StartDrag(UIComponentOwner& item);
    void StartSwipe(UIComponentOwner& item);

    /// Sets the speed in pixels per second from which a swipe always succeeds, even if it is short.
    void SetSwipeEscapeSpeed(float speed) { swipeEscapeSpeed_ = speed; }
    float GetSwipeEscapeSpeed() const { return swipeEscapeSpeed_; }

    /// Returns the selected item, or null.
    UIComponentOwner* GetSelected() const { return selected_.Get(); }
    /// Returns whether the item is selected, has a recovery, or was swiped off the list.
    bool IsHandlingItem(const UIComponentOwner& item) const;
    /// Returns whether a drag in this direction, by the finger that is down, moves an item.
    bool CanMoveItem(DragDirection direction) const;
    /// Returns whether a recovery is running.
    bool HasRecoverAnimation() const;

    /// Called by the list when it has bound the item again. If the item was swiped off the list and
    /// that was reported, puts it back in its place: the application has kept it.
    void OnItemBound(UIComponentOwner& item);
    /// Called by the list when a removed item has faded out. Ends its recovery.
    void OnRemovedItemFaded(UIComponentOwner& item) { PutBack(&item); }
    /// Called by the list for each touch on it or on an item, before the recognizers get the touch.
    void OnTouch(const TouchEvent& event);

    void OnDraw(CanvasHolder* canvas, UIListComponent* list,
                std::shared_ptr<UIState> state) override;
    void OnDrawOver(CanvasHolder* canvas, UIListComponent* list,
                    std::shared_ptr<UIState> state) override;

private:
    using Callback = UIItemTouchExpandCallback;
    using Link = SharedDataPointer<UIItemTouchExpand>;
    using Point = Vector2<double>;
    using Offset = Vector2<float>;
    using Recovery = std::shared_ptr<UIRecoverAnimation>;

    // Binding. ------------------------------------------------------------------------------------

    void SetCallbacks(UIListComponent& list);
    void UnsetCallbacks(UIListComponent& list);
    /// Sets the long press callbacks of all items, including those that will be added.
    void StartGestureDetection(UIListComponent& list);
    void ListenToLongPresses(UIComponent& item);
    /// Called when a child of the list is detached from the window. Ends its gesture and recovery.
    void OnChildViewUnboundFromWindow(UIComponent* child);

    SelfReference<UIItemTouchExpand> self_{this};
    const SharedDataPointer<Callback> callback_;
    /// Never null while an item is selected or has a recovery: a list that is destroyed unbinds its
    /// expander.
    SharedDataPointer<UIListComponent> listComponent_;
    OnItemDragCallbacks itemDragCallbacks_;
    const std::shared_ptr<OnChildBoundStateChangeCallbacks> childBoundCallbacks_;

    // Gestures. -----------------------------------------------------------------------------------

    // Called for the drags of the list, with points in its coordinates. Return true to consume the
    // event, so that the list does not scroll.

    bool ScrollDown(const DragInfo& info);
    bool ScrollStart(const DragInfo& info);
    bool ScrollUpdate(const DragInfo& info);
    bool ScrollEnd(const DragInfo& info);
    bool ScrollCancel(const DragInfo& info);

    // Called for long presses on the items, with points in the coordinates of the scene's root.

    void OnLongPressStart(const LongPressInfo& info);
    void OnItemLongPressMove(const LongPressInfo& info);
    void OnItemLongPressEnd(const LongPressInfo& info);

    /// Called for a touch that belongs to no drag and no long press. Moves or releases the selected
    /// item. Needed while another finger is down, because the list then starts no drag.
    void HandleTouchWithoutGesture(const TouchEvent& event);

    void AddVelocitySample(const Point& point);
    /// Moves the selected item with the finger, which is at `point`.
    void MoveSelectedItemTo(const Point& point);
    /// Releases the selected item. With `wasCancelled`, the gesture ended before the finger was
    /// lifted, and the item returns to its place.
    void HandleFingerUp(bool wasCancelled = false);
    /// Sets the drag offset for a finger at `point`.
    void UpdateDxAndDy(const Point& point);
    /// Returns how far `point` lies from where the gesture began.
    Offset GetDistanceTo(const Point& point) const;

    /// Returns the item at `point`, or null. Items with a recovery come first. Call it only if no
    /// item is selected.
    UIComponent* QueryChildView(const Point& point) const;
    /// Returns the recovery of the item at `point`, or null.
    Recovery QueryAnimation(const Point& point) const;

    VelocityDetector velocityDetector_;
    /// Where the gesture began. In a drag of the list, it counts from the list's corner. In other
    /// gestures, it only serves to compute the distance to a later point.
    Offset initialTouch_;
    /// How far the finger has moved from initialTouch_. 0 on an axis on which the selected item
    /// can't follow it.
    Offset dragOffset_;
    std::optional<TouchPointer> downPointer_;  // the finger that went down last
    bool isListDragActive_ = false;
    /// Set if the present drag of the list has moved an item. The drag then selects no other item,
    /// and does not scroll the list.
    bool dragHasHadItem_ = false;

    // The selection. ------------------------------------------------------------------------------

    /// Selects the item, and releases the previous one. Null only releases. With `wasCancelled`, a
    /// swiped item returns to its place, however far it was swiped.
    void Select(UIComponentOwner* item, int touchState, bool wasCancelled = false);
    /// Like Select, but first sets the drag offset to 0.
    void SelectAtRest(UIComponentOwner& item, int touchState);
    /// While an item is selected, keeps the containers around the list from taking over the touch.
    void KeepTouchFromParents() const;
    /// Sets the drag offset to 0 for a gesture on `item`. If another item is still selected, keeps
    /// that one where it is shown.
    void ResetDragOffsetFor(const UIComponentOwner& item);
    /// Makes `item` the selected item, and stores its place, its width and its flags.
    void InitSelection(UIComponentOwner& item);
    bool IsDragging() const;
    UIComponent* GetSelectedView() const;
    /// Returns the point of the list to which the finger has moved the top left corner of the
    /// selected item. If the item has become wider in its new place, its start side stays under the
    /// finger.
    Offset GetSelectedCorner() const;
    /// Returns whether the finger moves the selected item on this axis. If not, an animation may.
    bool IsMovedAlong(LayoutAxis axis) const;
    /// Returns how far the selected item is shown from its place; 0 if no item is selected.
    Offset GetSelectedDxAndDy() const;

    SharedDataPointer<UIComponentOwner> selected_;
    int touchState_ = Callback::ITME_TOUCH_IDLE_STATE;
    unsigned selectedFlags_ = 0;  // the absolute directions in which the selected item can move
    Offset selectedStart_;        // its top left corner when it was selected
    int selectedWidth_ = 0;       // its width when it was selected
    bool isMovedByLongPress_ = false;  // false if a drag of the list moves the item

    // Swiping and recovering. ---------------------------------------------------------------------

    /// Returns the absolute directions in which the callback allows to swipe the item.
    unsigned GetSwipeFlags(UIComponentOwner& item) const;
    /// Despite its name, selects the item at `point`, if it can be swiped in the direction of the
    /// drag.
    void CheckSelectForSwipe(const Point& point);
    /// Returns the item at `point`. Null if there is none, or if the finger moves along the scroll
    /// axis of the list.
    UIComponentOwner* QuerySwipedView(const Point& point) const;
    /// Despite its name, only returns the direction in which the released item leaves, as OnSwiped
    /// gets it; 0 if the item returns.
    unsigned SwipeIfNeed(UIComponentOwner& item) const;
    /// Returns the direction in which the item was swiped off the list on this axis, or 0.
    unsigned GetSwipeDirectionAlong(LayoutAxis axis, UIComponentOwner& item,
                                    unsigned swipeFlags) const;
    /// Returns how far from its place the released item comes to rest.
    Offset GetTranslate(unsigned swipeDirection) const;

    /// Starts the recovery of the selected item. `heldState` is the touch state in which the finger
    /// has moved it. Only an item that was swiped and `mayLeave` can slide off the list.
    void StartRecoverAnimation(int heldState, bool mayLeave);
    /// Cancels the recovery of the item, and drops its swipe if that has not been reported yet.
    /// Returns false if the item has no recovery.
    bool StopRecoverAnimation(const UIComponentOwner& item);
    /// Cancels the recovery of the item, if it has one, and shows the item in its place. Ignores
    /// null.
    void PutBack(UIComponentOwner* item);
    /// Called when a recovery has reached its target. Shows a returned item in its place. Sets
    /// `pendingClear` for a swiped item, which keeps it off the list, and lets the swipe wait to be
    /// reported.
    void OnAnimationEnd(UIComponentOwner& item, unsigned swipeDirection, bool& pendingClear);
    /// Removes the item if it is a hidden child that only its recovery has kept in the list. A
    /// removed item is hidden until both its item animation and its recovery have ended.
    static void DropIfLeftHidden(UIListComponent& list, UIComponentOwner& item);

    /// A swipe off the list that has not been reported to the callback yet.
    struct Swipe {
        SharedDataPointer<UIComponentOwner> item;
        unsigned direction;
        int64_t endTime;  // end of the recovery, in milliseconds
    };

    /// Called in each frame while swipes wait to be reported. Reports them when no item animation
    /// and no recovery is running, but each at the latest half a second after its recovery. If the
    /// list is not attached to a window, reports nothing and puts the items back.
    void ForwardAnimationSwipes();
    bool HasToWait(const Swipe& swipe) const;

    float swipeEscapeSpeed_ = 120;
    Callback::RecoverAnimations recoverAnimations_;  // oldest first, at most one for an item
    std::vector<Swipe> waitingSwipes_;               // oldest first
    UIItemTouchExpandVsyncCallback swipeVsyncCallback_{[this] { ForwardAnimationSwipes(); }};

    // Dragging. -----------------------------------------------------------------------------------

    /// Lets the dragged item change places with an item that it has passed.
    void MoveIfNeed();
    /// Returns whether the dragged item is still too near to its place to change places. `corner`
    /// is where its top left corner is shown.
    bool IsNearItsPlace(const Vector2<int>& corner) const;
    /// Lets the application choose the item whose place the dragged item takes. Returns null if it
    /// chooses none, or if it has ended the drag.
    UIComponentOwner* AskForDropTarget(const Vector2<int>& corner);
    /// Returns the shown items that the dragged item touches, the nearest first. If two are equally
    /// near, the later child comes first.
    Callback::Candidates QuerySwapComponentOwners() const;
    /// Called in the frame after each move of the selected item, and then in each frame while the
    /// item sticks out of the list. Scrolls the list, and lets the item change places.
    void ContinueDragScroll();
    /// Called after an item was released. Aligns an idle list that has a stick helper; if a layout
    /// is due, in the next frame.
    void AlignAfterRelease();
    /// Despite its name, scrolls the list by one step if the selected item sticks out of it.
    /// Returns whether it did.
    bool IsScroll();
    /// Returns how far the selected item sticks out of the list on the side towards which the
    /// finger has moved it. Negative at the left and at the top.
    int GetOverflow(LayoutAxis axis, const UIComponent& view, const UIAround& insets) const;

    /// When ContinueDragScroll began to scroll, in milliseconds. Unset while it does not scroll.
    std::optional<int64_t> dragScrollStartTime_;
    UIItemTouchExpandVsyncCallback scrollVsyncCallback_{
        [this] { selected_ ? ContinueDragScroll() : AlignAfterRelease(); }};
};

}  // namespace KIVO::QOR
