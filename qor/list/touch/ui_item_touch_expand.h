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

/// Lets the user swipe the items of a list away, and drag them to other places. It moves them as
/// the list draws, so the list must have it as an adornment, have its canvases, and not be a root:
///
///     UIItemTouchExpand expand(callback);
///     expand.BoundToListContainer(&list);
///     list.AddListAdornment(&expand);
///     list.SetUnderOverCanvas(&under, &over);
///
/// One item at a time is *selected* and follows the finger. Each that was let go *recovers*: it
/// slides to its place or off the list. List, items, callback and expander may end in any order.
class UIItemTouchExpand : public UIListAdornment {
public:
    using HandleType = UIListAdornment;  // the host adds it to a list by its handle

    explicit UIItemTouchExpand(UIItemTouchExpandCallback& callback);
    /// Unbinds.
    ~UIItemTouchExpand() override;
    const SelfReference<UIItemTouchExpand>& GetSelfReference() const { return self_; }

    /// Takes the place of the list's last expander, and the long presses of all its items. For
    /// swipes the list gets the drag mode BOTH. Null unbinds.
    void BoundToListContainer(UIListComponent* list);
    /// All items are back in their places at once, swipes that were not reported yet are dropped,
    /// and the list has the drag mode of its orientation.
    void UnBoundFromListContainer();
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }

    /// Select a child of the list whose flags allow it, unless the list is disabled. It follows the
    /// finger that is down, or else the next one, which nothing around the list may take then. Of
    /// several, that is the newest.
    void StartDrag(UIComponentOwner& item);
    void StartSwipe(UIComponentOwner& item);

    /// Pixels per second. A swipe that ends so fast succeeds, however short it is.
    void SetSwipeEscapeSpeed(float speed) { swipeEscapeSpeed_ = speed; }
    float GetSwipeEscapeSpeed() const { return swipeEscapeSpeed_; }

    /// Null when there is none.
    UIComponentOwner* GetSelected() const { return selected_.Get(); }
    /// Whether the item is selected, recovers, or was swiped off the list.
    bool IsHandlingItem(const UIComponentOwner& item) const;
    /// Returns whether a drag in this direction, by the finger that is down, moves an item.
    bool CanMoveItem(DragDirection direction) const;
    /// Whether some item is on its way to rest.
    bool HasRecoverAnimation() const;

    /// For the list, when it has bound the item again. One that was swiped off it, and whose swipe
    /// the callback has heard of, is back in its place: the application has not let it go.
    void OnItemBound(UIComponentOwner& item);
    /// For the list, when a removed item has faded out: it slides nowhere any more.
    void OnRemovedItemFaded(UIComponentOwner& item) { PutBack(&item); }
    /// For the list, of each touch on it or an item, before its gestures hear of that.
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
    /// Listens to the long presses of all items, those to come too.
    void StartGestureDetection(UIListComponent& list);
    void AddComponent(UIComponent& item);
    void OnChildViewUnboundFromWindow(UIComponent* child);

    SelfReference<UIItemTouchExpand> self_{this};
    const SharedDataPointer<Callback> callback_;
    /// Never null while an item is selected or recovers: a list that ends unbinds its expander.
    SharedDataPointer<UIListComponent> listComponent_;
    OnItemDragCallbacks itemDragCallbacks_;
    const std::shared_ptr<OnChildBoundStateChangeCallbacks> childBoundCallbacks_;

    // Gestures. The points of drags are the list's, those of long presses the window's. -----------

    /// True keeps the phase from the list.
    bool ScrollDown(const DragInfo& info);
    bool ScrollStart(const DragInfo& info);
    bool ScrollUpdate(const DragInfo& info);
    bool ScrollEnd(const DragInfo& info);
    bool ScrollCancel(const DragInfo& info);
    void OnLongPressStart(const LongPressInfo& info);
    void OnItemLongPressMove(const LongPressInfo& info);
    void OnItemLongPressEnd(const LongPressInfo& info);

    /// Moves or releases the selected item by touches that belong to no gesture: while another
    /// finger is held, the drag of the list does not begin.
    void HandleTouchWithoutGesture(const TouchEvent& event);

    void AddVelocitySample(const Point& point);
    /// Moves the selected item with the finger, which is at `point`.
    void MoveSelectedItemTo(const Point& point);
    /// Releases the selected item. With `takenAway` the gesture was cancelled before the finger was
    /// lifted, and swipes nothing off the list.
    void HandleFingerUp(bool takenAway = false);
    void UpdateDxAndDy(const Point& point);
    /// Returns how far `point` lies from where the gesture began.
    Offset GetDistanceTo(const Point& point) const;

    /// While none is selected. Items that recover come first.
    UIComponent* QueryChildView(const Point& point) const;
    Recovery QueryAnimation(const Point& point) const;

    VelocityDetector velocityDetector_;
    Offset initialTouch_;
    Offset diff_;  // the drag offset from there, as far as the item may follow
    std::optional<TouchPointer> downPointer_;
    bool isListDragActive_ = false;
    /// The list's present drag has had an item. It gets no other, and does not move the list.
    bool dragHasHadItem_ = false;

    // The selection. ------------------------------------------------------------------------------

    /// Releases the one before. Null selects none.
    void Select(UIComponentOwner* item, int touchState);
    /// As Select, for a finger that has not moved yet.
    void SelectAtRest(UIComponentOwner& item, int touchState);
    /// Keeps the scrollers around the list from taking the finger.
    void KeepTouchFromParents() const;
    /// Sets the drag offset to 0 for a gesture on `item`. If another item is still selected, that
    /// stays where it is shown.
    void ResetDragOffsetFor(const UIComponentOwner& item);
    void InitSelection(UIComponentOwner& item);
    bool IsDragging() const;
    UIComponent* GetSelectedView() const;
    /// Where the finger has the corner of the selected item, in the list. Another place may give
    /// the item another width: it keeps the side where one begins to read.
    Offset GetSelectedCorner() const;
    /// Whether it is the finger that moves the selected item so, and no animation.
    bool IsMovedAlong(LayoutAxis axis) const;
    /// From the frame of the selected item; 0 without one.
    Offset GetSelectedDxAndDy() const;

    SharedDataPointer<UIComponentOwner> selected_;
    int touchState_ = Callback::ITME_TOUCH_IDLE_STATE;
    unsigned selectedFlags_ = 0;       // its absolute directions in that state
    Offset selectedStart_;             // the corner of its frame when it was selected
    int selectedWidth_ = 0;            // at that time
    bool isMovedByLongPress_ = false;  // and not by a drag of the list

    // Swiping and recovering. ---------------------------------------------------------------------

    /// The absolute directions in which the callback lets it be swiped.
    unsigned GetSwipeFlags(UIComponentOwner& item) const;
    void CheckSelectForSwipe(const Point& point);
    /// Null also when the finger goes where the list scrolls.
    UIComponentOwner* QuerySwipedView(const Point& point) const;
    /// Returns the direction in which the released item leaves, as OnSwiped gets it; 0 if the item
    /// returns.
    unsigned SwipeIfNeed(UIComponentOwner& item) const;
    unsigned CheckSwipe(LayoutAxis axis, UIComponentOwner& item, unsigned swipeFlags) const;
    /// The offset at which it comes to rest.
    Offset GetTranslate(unsigned swipeDirection) const;

    /// For the selected item, which was held in `touchState`.
    void StartRecoverAnimation(int touchState);
    /// Forgets the recovery of the item, and a swipe that is not reported yet. Returns false if the
    /// item has no recovery.
    bool StopRecoverAnimation(const UIComponentOwner& item);
    /// Ends its recovery in its place. Null is ignored.
    void PutBack(UIComponentOwner* item);
    void OnAnimationEnd(UIComponentOwner& item, unsigned swipeDirection, bool& pendingClear);
    /// An item whose own animation has ended during its recovery was kept as a hidden child.
    static void DropIfLeftHidden(UIListComponent& list, UIComponentOwner& item);
    struct Swipe {
        SharedDataPointer<UIComponentOwner> item;
        unsigned direction;
        int64_t endTime;  // of its recovery, in milliseconds
    };

    /// Reports the waiting swipes in a frame in which no item is animated and none recovers. In a
    /// list that never rests, each swipe waits half a second at most. Outside a window nothing is
    /// reported, and the items are back.
    void ForwardAnimationSwipes();
    bool HasToWait(const Swipe& swipe) const;

    float swipeEscapeSpeed_ = 120;
    bool takenAway_ = false;                         // the finger that lets go now
    Callback::RecoverAnimations recoverAnimations_;  // oldest first, at most one for an item
    std::vector<Swipe> waitingSwipes_;
    UIItemTouchExpandVsyncCallback swipeVsyncCallback_{[this] { ForwardAnimationSwipes(); }};

    // Dragging. -----------------------------------------------------------------------------------

    /// Has the dragged item change places with one that it has passed.
    void MoveIfNeed();
    /// The shown items that it touches, nearest first; of two as near, the later one.
    Callback::Candidates QuerySwapComponentOwners() const;
    /// Called in each frame while the selected item sticks out of the list. Scrolls the list, and
    /// lets the item change places.
    void ContinueDragScroll();
    /// Called after an item was released. Aligns an idle list that has a stick helper; if a layout
    /// is due, in the next frame.
    void AlignAfterRelease();
    /// Despite its name, scrolls the list by one step if the selected item sticks out of it.
    /// Returns whether it did.
    bool IsScroll();
    /// How far it sticks out on the side towards which it was moved.
    int GetOverflow(LayoutAxis axis, const UIComponent& view, const UIAround& insets) const;

    std::optional<int64_t> dragScrollStartTime_;  // milliseconds
    UIItemTouchExpandVsyncCallback scrollVsyncCallback_{
        [this] { selected_ ? ContinueDragScroll() : AlignAfterRelease(); }};
};

}  // namespace KIVO::QOR
