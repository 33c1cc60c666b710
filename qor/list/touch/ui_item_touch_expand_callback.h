#pragma once

#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class CanvasHolder;
class UIComponentOwner;
class UIItemTouchUITool;
class UIListComponent;
class UIRecoverAnimation;

/// Lets the application decide how a UIItemTouchExpand swipes and drags the items of a list, and
/// notifies it of the gestures. A recovery is the animation in which a released item slides back to
/// its place or off the list.
///
/// CanDropOver, ChooseDropTarget, OnSelectedChanged, OnSwiped and OnMove may change the data or
/// unbind the UIItemTouchExpand from its list. The getters may not.
class UIItemTouchExpandCallback {
public:
    using HandleType = UIItemTouchExpandCallback;  // the host's handles point to this base class

    enum Direction : unsigned {
        UP = 1,
        DOWN = 2,
        LEFT = 4,
        RIGHT = 8,
        START = 16,  // LEFT or RIGHT, by the layout direction of the list
        END = 32,    // the opposite of START
    };
    enum TouchState : int {
        ITME_TOUCH_IDLE_STATE = 0,
        ITME_TOUCH_SWIPE_STATE = 1,
        ITME_TOUCH_DRAG_STATE = 2,
    };
    enum RecoverType : int {
        RECOVER_TYPE_SWIPED = 2,      // the item leaves the list
        RECOVER_TYPE_SWIPE_BACK = 4,  // the item returns after a swipe that was too short
        RECOVER_TYPE_DRAG = 8,        // the item slides to its place after a drag
    };
    using Candidates = std::vector<SharedDataPointer<UIComponentOwner>>;
    using RecoverAnimations = std::vector<std::shared_ptr<UIRecoverAnimation>>;

    virtual ~UIItemTouchExpandCallback() = default;
    const SelfReference<UIItemTouchExpandCallback>& GetSelfReference() const { return self_; }

    // Movement flags. -----------------------------------------------------------------------------
    //
    // The flags of an item have a byte for each touch state, with the directions in which the item
    // can move in that state. The byte of the idle state has the directions of both other states.

    /// Returns the movement flags of the item, as MarkMovementFlags makes them.
    virtual unsigned GetMovementFlags(UIListComponent& list, UIComponentOwner& item) = 0;
    /// Like GetMovementFlags, but with LEFT and RIGHT instead of START and END.
    unsigned GetAbsoluteMovementFlags(UIListComponent& list, UIComponentOwner& item);
    bool HasDragFlag(UIListComponent& list, UIComponentOwner& item);
    bool HasSwipeFlag(UIListComponent& list, UIComponentOwner& item);

    /// Returns the movement flags for these directions.
    static unsigned MarkMovementFlags(unsigned dragDirections, unsigned swipeDirections);
    /// Returns flags that have the directions in the byte of this state, and 0 in the others.
    static unsigned MarkFlag(unsigned touchState, unsigned directions);
    /// Returns the directions in the byte of this state.
    static unsigned GetDirections(unsigned touchState, unsigned flags);
    /// Replaces LEFT and RIGHT by START and END, for all states. Layout direction 0 is left to
    /// right.
    static unsigned ConvertToRelativeDirection(unsigned flags, int layoutDirection);
    /// Replaces START and END by LEFT and RIGHT, for all states.
    static unsigned ConvertToAbsoluteDirection(unsigned flags, int layoutDirection);

    // Settings. -----------------------------------------------------------------------------------
    //
    // A threshold is set for all items, whatever `item` is. An override can return one for each
    // item.

    void SetLongPressDragEnabled(bool enabled) { longPressDragEnabled_ = enabled; }
    virtual bool GetLongPressDragEnabled() { return longPressDragEnabled_; }
    /// Set it before the UIItemTouchExpand is bound to its list: only then does the list get the
    /// drag mode BOTH, which swipes need.
    void SetItemViewSwipeEnabled(bool enabled) { itemViewSwipeEnabled_ = enabled; }
    virtual bool GetItemViewSwipeEnabled() { return itemViewSwipeEnabled_; }
    /// Sets how far from the dragged item drop targets can be.
    void SetMarginOfBoundingBox(int pixels) { marginOfBoundingBox_ = pixels; }
    virtual int GetMarginOfBoundingBox() { return marginOfBoundingBox_; }
    /// Sets how far a slow swipe has to go to succeed, as a share of the size of the list.
    virtual void SetSwipeThreshold(UIComponentOwner& /*item*/, float share) {
        swipeThreshold_ = share;
    }
    virtual float GetSwipeThreshold(UIComponentOwner& /*item*/) { return swipeThreshold_; }
    /// Sets how far an item has to be dragged before it can change places, as a share of its size.
    virtual void SetMoveThreshold(UIComponentOwner& /*item*/, float share) {
        moveThreshold_ = share;
    }
    virtual float GetMoveThreshold(UIComponentOwner& /*item*/) { return moveThreshold_; }

    // Selecting and swiping. ----------------------------------------------------------------------

    /// Called when a gesture has selected the item. Not called when the item is released.
    virtual void OnSelectedChanged(UIComponentOwner& item, int touchState) = 0;
    /// Does the engine's part of OnSelectedChanged. An override has to call it.
    static void OnSelectedChangedBase(UIComponentOwner& item, int touchState);
    /// Called when the item has been swiped off the list. It stays there until the application
    /// removes it from the data, or has it bound again. `direction` is UP, DOWN, START or END. It
    /// is LEFT or RIGHT if the movement flags of the item contain these directions.
    virtual void OnSwiped(UIComponentOwner& item, int direction) = 0;
    /// Returns the milliseconds for a recovery of this RecoverType: as long as the item animation
    /// of the list takes to move or remove an item. `dx` and `dy` have no effect.
    static long GetAnimationDuration(UIListComponent& list, int recoverType, float dx, float dy);

    // Dragging. -----------------------------------------------------------------------------------
    //
    // When a dragged item has moved far enough, CanDropOver, ChooseDropTarget, OnMove and OnMoved
    // are called in this order.

    /// Returns whether the dragged item may take the place of `target`, which it touches.
    virtual bool CanDropOver(UIListComponent& /*list*/, UIComponentOwner& /*dragged*/,
                             UIComponentOwner& /*target*/) {
        return true;
    }
    /// Returns the candidate whose place the dragged item takes, or null. The nearest candidate
    /// comes first. `curX` and `curY` are the corner of the dragged item in the list.
    virtual UIComponentOwner* ChooseDropTarget(UIComponentOwner& dragged, Candidates& candidates,
                                               int curX, int curY) = 0;
    /// Makes the usual choice: the candidate whose far edge the dragged item has passed by the
    /// most. Null if it has passed none.
    static UIComponentOwner* ChooseDropTargetBase(UIComponentOwner& dragged,
                                                  const std::vector<UIComponentOwner*>& candidates,
                                                  int curX, int curY);
    /// An override moves the dragged item to the position of `target` in the data, and returns
    /// whether it has done so.
    virtual bool OnMove(UIListComponent& /*list*/, UIComponentOwner& /*dragged*/,
                        UIComponentOwner& /*target*/) {
        return true;
    }
    /// Called when OnMove has returned true. Has the next layout keep the item in view. `x` and `y`
    /// are the corner of the dragged item in the list.
    static void OnMoved(UIListComponent& list, UIComponentOwner& dragged, int fromPosition,
                        UIComponentOwner& target, int toPosition, int x, int y);
    /// Returns by how many pixels the list scrolls in this frame because the dragged item sticks
    /// out of it; never 0. The result has the sign of `viewSizeOutOfBounds`, which is how far the
    /// item sticks out. `totalSize` is the length of the list.
    int InterpolateOutOfBoundsScroll(UIListComponent& list, int viewSize, int viewSizeOutOfBounds,
                                     int totalSize, long msSinceStartScroll) const;

    // Drawing. ------------------------------------------------------------------------------------
    //
    // The default tool draws all items. Items without a component are skipped.

    static std::shared_ptr<UIItemTouchUITool> GetDefaultTool();
    /// Updates the recoveries, and draws their items and the selected one, on the canvas below the
    /// list's items. `dx` and `dy` tell how far the selected item is shown from its place.
    static void OnDraw(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* selected,
                       const RecoverAnimations& animations, int touchState, float dx, float dy);
    /// Draws the same items on the canvas above the list's items. Then removes the recoveries that
    /// have ended, unless they keep a swiped item off the list. Requests a frame while one is
    /// running.
    static void OnDrawOver(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* selected,
                           RecoverAnimations& animations, int touchState, float dx, float dy);
    /// Lets the default tool draw one item. `active` is true for the selected one.
    static void OnChildDraw(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* item,
                            float dx, float dy, int touchState, bool active);
    static void OnChildDrawOver(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* item,
                                float dx, float dy, int touchState, bool active);
    /// Shows the item in its place again.
    static void ClearView(UIListComponent& list, UIComponentOwner& item);

private:
    SelfReference<UIItemTouchExpandCallback> self_{this};
    bool longPressDragEnabled_ = true;
    bool itemViewSwipeEnabled_ = true;
    float swipeThreshold_ = 0.5f;
    float moveThreshold_ = 0.5f;
    int marginOfBoundingBox_ = 0;
};

/// A callback that allows the same directions to all items.
class UIItemTouchExpandBaseCallback : public UIItemTouchExpandCallback {
public:
    UIItemTouchExpandBaseCallback(int dragDirections, int swipeDirections)
        : defaultSwipeDirections_(swipeDirections), defaultDragDirections_(dragDirections) {}

    void SetDefaultSwipeDirections(int directions) { defaultSwipeDirections_ = directions; }
    void SetDefaultDragDirections(int directions) { defaultDragDirections_ = directions; }
    int GetSwipeDirections(UIListComponent&, UIComponentOwner&) const {
        return defaultSwipeDirections_;
    }
    int GetDragDirections(UIListComponent&, UIComponentOwner&) const {
        return defaultDragDirections_;
    }
    unsigned GetMovementFlags(UIListComponent&, UIComponentOwner&) override {
        return MarkMovementFlags(defaultDragDirections_, defaultSwipeDirections_);
    }

private:
    int defaultSwipeDirections_;
    int defaultDragDirections_;
};

}  // namespace KIVO::QOR
