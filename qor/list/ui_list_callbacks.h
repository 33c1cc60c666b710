#pragma once

#include <cstdint>
#include <functional>

namespace KIVO::QOR {

struct DragInfo;
struct TouchEvent;
class UIComponent;
class UIComponentOwner;
class UIListComponent;

/// The base of the groups of listeners below. The list copies the functions when a group is added,
/// and finds its copies by `id` when the group is removed.
struct UIListCallbacks {
    uint64_t id = reinterpret_cast<uintptr_t>(this);
};

/// Called after a child has been added to the list, and before one is removed.
struct OnChildBoundStateChangeCallbacks : UIListCallbacks {
    using Function = std::function<void(UIComponent* child)>;
    Function onBound;
    Function onUnbound;
};

/// Despite its name, has callbacks for the start, each change and the end of an overscroll. `x` and
/// `y` are the overscroll in pixels.
struct OnBounceBackStartCallbacks : UIListCallbacks {
    using Function = std::function<void(UIComponent* list, int x, int y)>;
    Function onStart;
    Function onChange;
    Function onEnd;
};

/// Called before an owner goes to the UIListComponentPool.
struct OnCachePolicyCallbacks : UIListCallbacks {
    using Function = std::function<void(UIComponentOwner* owner)>;
    Function onRecycled;
};

// The callbacks below return true to consume the event. Then the next listeners do not get it, and
// the list does not handle it. The cancel of a touch or a drag can't be consumed.

struct OnFlingCallbacks : UIListCallbacks {
    using Function = std::function<bool(int velocityX, int velocityY)>;
    Function onFling;
};

struct OnItemDragCallbacks : UIListCallbacks {
    using Function = std::function<bool(UIListComponent& list, const DragInfo& info)>;
    Function onDown;
    Function onStart;
    Function onUpdate;
    Function onEnd;
    Function onCancel;
};

/// If a touch is consumed, the list also stops scrolling.
struct OnItemTouchCallbacks : UIListCallbacks {
    using Function = std::function<bool(UIListComponent* list, const TouchEvent& event)>;
    Function onTouch;
};

}  // namespace KIVO::QOR
