#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qor/event/touch_event.h"
#include "qor/gesture/gesture_info.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// A component as its recognizers see it: `UIComponent::GetGestureOwner()`.
class GestureOwner {
public:
    /// The action of a touch event as the component saw it, which has only its own pointers.
    struct SeenTouch {
        TouchAction action = TouchAction::IGNORED;
        int64_t time = -1;
    };

    virtual ~GestureOwner() = default;

    const SelfReference<GestureOwner>& GetSelfReference() const { return self_; }

    /// What the listeners are told.
    virtual UIComponent* GetComponent() const = 0;
    virtual const char* GetDescription() const = 0;
    virtual float GetDensity() const = 0;
    /// Whether it is still in its window. Its gestures end when they find that it is not.
    virtual bool IsInWindow() const = 0;
    /// A hidden component wins no gesture, but keeps one that it has won.
    virtual bool IsVisible() const = 0;
    /// Whether its content moves by itself, and too fast for a finger to choose anything on it.
    virtual bool IsTooFastToTap() const = 0;
    /// A disabled component still wins gestures, but its listeners are not told.
    virtual bool IsEnabled() const = 0;
    /// Whether drags along one axis start after half the usual way, as on a watch.
    virtual bool HasShortDragSlop() const = 0;
    virtual int GetGestureResponsePriority(GestureType type) const = 0;

    virtual Vector2<int> GetLocationOnScreen() const = 0;
    /// What can be seen of the component, in the coordinates of the touches.
    virtual RectT<int> GetClipRect() const = 0;
    /// Converts a point that counts from GetLocationOnScreen to the component's axes: its rotation
    /// and mirroring are undone.
    virtual Vector2<float> UndoRotation(const Vector2<float>& point) const = 0;

    virtual SeenTouch GetLastSeenTouch() const = 0;
    /// Takes the touch away from the components below, unless one of them forbids it.
    virtual bool TryInterceptTouch() = 0;

private:
    SelfReference<GestureOwner> self_{this};
};

}  // namespace KIVO::QOR
