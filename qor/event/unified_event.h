#pragma once

#include <cstdint>
#include <memory>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class LoopTimer;
class UIComponent;
struct KeyEvent;
struct MouseEvent;

/// Turns keys and mouse events into gestures of a component (tap, long press and zoom), and keys
/// into edit commands. The functions that take an event return whether the component consumed it.
/// All state is static: keys and wheel share one zoom in the whole process. UI thread only.
class UnifiedEvent {
public:
    /// The modifiers of the last key event. The window sets them before it dispatches the event.
    /// They also count for mouse events, which have no modifiers of their own.
    static bool isShiftPressed_;
    static bool isCtrlPressed_;
    static bool isAltPressed_;

    /// Returns whether exactly these modifiers are pressed.
    static bool MatchCtrlAltShift(bool ctrl, bool alt, bool shift);
    /// Despite its name, ignores the Meta key: returns whether the event has Ctrl, and neither
    /// Shift nor Alt.
    static bool MetaCtrlOn(const KeyEvent& event);

    /// Returns whether the key clicks the component with the focus.
    static bool IsTapKey(const KeyEvent& event);

    /// Call this function when a key goes down, before the event is dispatched. Do not call it for
    /// repeats.
    static void NoteKeyDown(const KeyEvent& event);
    /// Handles the key as a gesture (see OnKeyGesture), an edit command or a deletion.
    static bool OnKeyEvent(UIComponent& component, const KeyEvent& event);
    /// Handles the key as a tap, a long press or a zoom. Ctrl with minus, equals or plus zooms by 5
    /// percent each time the key goes down or repeats. The zoom ends when that key goes up.
    static bool OnKeyGesture(UIComponent& component, const KeyEvent& event);

    /// Handles the release of the secondary button as a long press, and the wheel with Ctrl as a
    /// zoom. The zoom ends 100 ms after its last step.
    static bool OnMouseEvent(UIComponent& component, const MouseEvent& event);
    /// Despite its name, ends the zoom of the component, not a scroll.
    static void OnMouseScrollEnd(UIComponent& component);

    /// Returns the scale of the running zoom; 1 if there is none.
    static double GetCurrentScaleRatio() { return scaleRatio_; }

private:
    static bool TryResolveAsTap(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsLongPress(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsScale(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsEdit(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsRemove(UIComponent& component, const KeyEvent& event);

    /// Makes one step of a zoom.
    static void ZoomByKey(UIComponent& component, double factor);
    /// Makes one step of a zoom. Returns whether the component consumed it.
    static bool ZoomByWheel(UIComponent& component, const MouseEvent& event);
    /// Call it before each step of a zoom, with its component. Ends a zoom that began on another
    /// component.
    static void SetZoomedComponent(UIComponent& component);
    /// `component` is null if it has been destroyed.
    static void EndZoom(UIComponent* component);

    /// The key that went down last, and whether only Ctrl or only Shift was held with it. Commands
    /// run when the key goes up, and the modifier may be released before that.
    struct Chord {
        int32_t keyCode = 0;
        bool ctrl = false;
        bool shift = false;
    };
    static Chord lastDown_;

    // Whether keys and the wheel have taken part in the running zoom. Both false if there is none.
    static bool keysZoom_;
    static bool wheelZooms_;

    static double scaleRatio_;
    static SharedDataPointer<UIComponent> zoomed_;  // the component of the last zoom
    static std::unique_ptr<LoopTimer> mouseScrollEndTimer_;
};

}  // namespace KIVO::QOR
