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

/// What the application decides about the items that a UIItemTouchExpand swipes and drags.
///
/// CanDropOver, ChooseDropTarget and the three On... hooks may change the data or unbind the
/// expander. The getters only answer.
class UIItemTouchExpandCallback {
public:
    using HandleType = UIItemTouchExpandCallback;

    enum Direction : unsigned {
        UP = 1,
        DOWN = 2,
        LEFT = 4,
        RIGHT = 8,
        START = 16,  // these two by the list's layout direction
        END = 32,
    };
    enum TouchState : int {
        ITME_TOUCH_IDLE_STATE = 0,
        ITME_TOUCH_SWIPE_STATE = 1,
        ITME_TOUCH_DRAG_STATE = 2,
    };
    enum RecoverType : int {
        RECOVER_TYPE_SWIPED = 2,      // off the list
        RECOVER_TYPE_SWIPE_BACK = 4,  // from a swipe that was too short
        RECOVER_TYPE_DRAG = 8,
    };
    using Candidates = std::vector<SharedDataPointer<UIComponentOwner>>;
    using RecoverAnimations = std::vector<std::shared_ptr<UIRecoverAnimation>>;

    virtual ~UIItemTouchExpandCallback() = default;
    const SelfReference<UIItemTouchExpandCallback>& GetSelfReference() const { return self_; }

    // Movement flags: a byte of directions for each touch state; that of idle has them all. -------

    /// See MarkMovementFlags.
    virtual unsigned GetMovementFlags(UIListComponent& list, UIComponentOwner& item) = 0;
    /// With LEFT and RIGHT for START and END.
    unsigned GetAbsoluteMovementFlags(UIListComponent& list, UIComponentOwner& item);
    bool HasDragFlag(UIListComponent& list, UIComponentOwner& item);
    bool HasSwipeFlag(UIListComponent& list, UIComponentOwner& item);

    static unsigned MarkMovementFlags(unsigned dragDirections, unsigned swipeDirections);
    /// Directions in the byte of a state, and back.
    static unsigned MarkFlag(unsigned touchState, unsigned directions);
    static unsigned GetDirections(unsigned touchState, unsigned flags);
    /// In all three bytes. Layout direction 0 is left to right.
    static unsigned ConvertToRelativeDirection(unsigned flags, int layoutDirection);
    static unsigned ConvertToAbsoluteDirection(unsigned flags, int layoutDirection);

    // Settings. A threshold holds for all items. --------------------------------------------------

    void SetLongPressDragEnabled(bool enabled) { longPressDragEnabled_ = enabled; }
    virtual bool GetLongPressDragEnabled() { return longPressDragEnabled_; }
    /// When the expander is bound, this also decides whether the list follows fingers across its
    /// axis.
    void SetItemViewSwipeEnabled(bool enabled) { itemViewSwipeEnabled_ = enabled; }
    virtual bool GetItemViewSwipeEnabled() { return itemViewSwipeEnabled_; }
    /// How far around a dragged item drop targets are sought.
    void SetMarginOfBoundingBox(int pixels) { marginOfBoundingBox_ = pixels; }
    virtual int GetMarginOfBoundingBox() { return marginOfBoundingBox_; }
    /// The share of the list's size that a slow swipe has to pass.
    virtual void SetSwipeThreshold(UIComponentOwner& /*item*/, float share) {
        swipeThreshold_ = share;
    }
    virtual float GetSwipeThreshold(UIComponentOwner& /*item*/) { return swipeThreshold_; }
    /// The share of its own size that an item is dragged before drop targets are sought.
    virtual void SetMoveThreshold(UIComponentOwner& /*item*/, float share) {
        moveThreshold_ = share;
    }
    virtual float GetMoveThreshold(UIComponentOwner& /*item*/) { return moveThreshold_; }

    // Selecting and swiping. ----------------------------------------------------------------------

    /// A gesture has taken the item. Not called when it lets go.
    virtual void OnSelectedChanged(UIComponentOwner& item, int touchState) = 0;
    /// What the engine has to do then, for an override to call.
    static void OnSelectedChangedBase(UIComponentOwner& item, int touchState);
    /// The item has left the list, and nothing animates. It stays away until it is removed. The
    /// direction is START or END, unless the item's flags name LEFT or RIGHT.
    virtual void OnSwiped(UIComponentOwner& item, int direction) = 0;
    /// In milliseconds, for a RecoverType: as the list's item animation moves or removes an item.
    static long GetAnimationDuration(UIListComponent& list, int recoverType, float dx, float dy);

    // Dragging: each change of places goes through these in turn. ---------------------------------

    virtual bool CanDropOver(UIListComponent& /*list*/, UIComponentOwner& /*current*/,
                             UIComponentOwner& /*target*/) {
        return true;
    }
    /// One of the candidates, which come nearest first, or null. The dragged item's corner is at
    /// `curX`, `curY` in the list.
    virtual UIComponentOwner* ChooseDropTarget(UIComponentOwner& selected, Candidates& candidates,
                                               int curX, int curY) = 0;
    /// The usual choice: the one whose far edge the dragged item has passed by the most.
    static UIComponentOwner* ChooseDropTargetBase(UIComponentOwner& selected,
                                                  const std::vector<UIComponentOwner*>& candidates,
                                                  int curX, int curY);
    /// Moves the item to the target's place in the data, and returns whether it did.
    virtual bool OnMove(UIListComponent& /*list*/, UIComponentOwner& /*from*/,
                        UIComponentOwner& /*target*/) {
        return true;
    }
    /// Sees to it that the next layout still shows the item.
    static void OnMoved(UIListComponent& list, UIComponentOwner& item, int fromPosition,
                        UIComponentOwner& target, int toPosition, int x, int y);
    /// How far a list of this length scrolls in one frame for an item that sticks out of it. Never
    /// 0, and towards the item.
    int InterpolateOutOfBoundsScroll(UIListComponent& list, int viewSize, int viewSizeOutOfBounds,
                                     int totalSize, long msSinceStartScroll) const;

    // Drawing, all through the one tool. An item without a component is passed over. --------------

    static std::shared_ptr<UIItemTouchUITool> GetDefaultTool();
    /// Brings the animations up to date, and shows their items and the selected one.
    static void OnDraw(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* selected,
                       const RecoverAnimations& animations, int touchState, float dx, float dy);
    /// Also drops the animations that are done with, and asks for a frame while one runs.
    static void OnDrawOver(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* selected,
                           RecoverAnimations& animations, int touchState, float dx, float dy);
    static void OnChildDraw(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* item,
                            float dx, float dy, int touchState, bool active);
    static void OnChildDrawOver(CanvasHolder& canvas, UIListComponent& list, UIComponentOwner* item,
                                float dx, float dy, int touchState, bool active);
    /// Puts the item back on its frame.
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
