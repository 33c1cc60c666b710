#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qor/event/touch_event.h"
#include "qor/gesture/gesture_info.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Tells gesture recognizers what they need to know about their component.
/// UIComponent::GetGestureOwner() returns the GestureOwner of a component.
class GestureOwner {
public:
    /// The action and the time of a touch event that the component got. The action counts only the
    /// pointers on this component: a second finger on the screen may be the first one here.
    struct SeenTouch {
        TouchAction action = TouchAction::IGNORED;
        int64_t time = -1;  ///< In ns of the steady clock; -1 after a cancel, or before any touch.
    };

    virtual ~GestureOwner() = default;

    const SelfReference<GestureOwner>& GetSelfReference() const { return self_; }

    virtual UIComponent* GetComponent() const = 0;
    /// Returns a text for the log.
    virtual const char* GetDescription() const = 0;
    /// Returns the pixels of 1 vp.
    virtual float GetDensity() const = 0;
    /// Returns whether the component is still in its window. If not, its gestures are cancelled.
    virtual bool IsInWindow() const = 0;
    /// A hidden component wins no gesture, but keeps one that it has won.
    virtual bool IsVisible() const = 0;
    /// Returns whether the content moves by itself, and a finger could not hit a part of it on
    /// purpose.
    virtual bool IsTooUnsettledToTap() const = 0;
    /// A disabled component still wins gestures, but its listeners are not called.
    virtual bool IsEnabled() const = 0;
    /// Returns whether drags along one axis start after half the usual distance, as on a watch.
    virtual bool HasShortDragSlop() const = 0;
    /// If several components under a finger recognize a gesture of this type, the one with the
    /// highest priority wins.
    virtual int GetGestureResponsePriority(GestureType type) const = 0;

    virtual Vector2<int> GetLocationOnScreen() const = 0;
    /// Returns the visible part of the component, in the coordinates of touch events.
    virtual RectT<int> GetClipRect() const = 0;
    /// Converts a point relative to GetLocationOnScreen to the component's own axes, without its
    /// rotation and mirroring.
    virtual Vector2<float> UndoRotation(const Vector2<float>& point) const = 0;

    virtual SeenTouch GetLastSeenTouch() const = 0;
    /// Takes the touch away from the components inside this one. Returns false if one of them
    /// forbids that.
    virtual bool TryInterceptTouch() = 0;

private:
    SelfReference<GestureOwner> self_{this};
};

}  // namespace KIVO::QOR
