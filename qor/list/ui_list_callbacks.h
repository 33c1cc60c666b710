#pragma once

#include <cstdint>
#include <functional>

namespace KIVO::QOR {

struct DragInfo;
struct TouchEvent;
class UIComponent;
class UIComponentOwner;
class UIListComponent;

/// A group of listeners of a list. The list files a copy of each function that is set under `id`,
/// and removes them all by it.
struct UIListCallbacks {
    uint64_t id = reinterpret_cast<uintptr_t>(this);
};

struct OnChildBoundStateChangeCallbacks : UIListCallbacks {
    using Function = std::function<void(UIComponent* child)>;
    Function onBound;
    Function onUnbound;
};

struct OnBounceBackStartCallbacks : UIListCallbacks {
    using Function = std::function<void(UIComponent* list, int x, int y)>;
    Function onStart;
    Function onChange;
    Function onEnd;
};

struct OnCachePolicyCallbacks : UIListCallbacks {
    using Function = std::function<void(UIComponentOwner* owner)>;
    Function onRecycled;
};

// The callbacks below return true to take the event from the list and from later listeners.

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

struct OnItemTouchCallbacks : UIListCallbacks {
    using Function = std::function<bool(UIListComponent* list, const TouchEvent& event)>;
    Function onTouch;
};

}  // namespace KIVO::QOR
