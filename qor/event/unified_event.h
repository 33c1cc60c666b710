#pragma once

#include <cstdint>
#include <memory>

#include "base/shared_data_pointer.h"

namespace KIVO::QOR {

class LoopTimer;
class UIComponent;
struct KeyEvent;
struct MouseEvent;

/// Makes keys and the mouse act like the gestures that a component knows: tap, long press and
/// pinch; and turns keys into edit commands. True means consumed. Its state is one for the process,
/// and belongs to the UI thread.
class UnifiedEvent {
public:
    /// The modifiers of the last key event, written by the window before it dispatches that.
    static bool isShiftPressed_;
    static bool isCtrlPressed_;
    static bool isAltPressed_;

    /// Whether those three are exactly so.
    static bool MatchCtrlAltShift(bool ctrl, bool alt, bool shift);
    /// Despite its name, ignores the Meta key: returns whether the event has Ctrl, and neither
    /// Shift nor Alt.
    static bool MetaCtrlOn(const KeyEvent& event);

    /// Whether the key clicks what has the focus.
    static bool IsTapKey(const KeyEvent& event);

    /// Before a key that goes down is dispatched, whoever takes it.
    static void NoteKeyDown(const KeyEvent& event);
    /// A gesture, an edit command or a delete.
    static bool OnKeyEvent(UIComponent& component, const KeyEvent& event);
    /// A tap, a long press, or a zoom: 5 percent for each down of Ctrl with minus or equals, until
    /// that key goes up.
    static bool OnKeyGesture(UIComponent& component, const KeyEvent& event);

    /// The secondary button is a long press, and Ctrl with the wheel a zoom that ends 100 ms after
    /// its last step.
    static bool OnMouseEvent(UIComponent& component, const MouseEvent& event);
    /// Despite its name, ends the zoom that is under way, and no scroll.
    static void OnMouseScrollEnd(UIComponent& component);

    /// The scale of the zoom under way; else 1.
    static double GetCurrentScaleRatio() { return scaleRatio_; }

private:
    static bool TryResolveAsTap(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsLongPress(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsScale(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsEdit(UIComponent& component, const KeyEvent& event);
    static bool TryResolveAsRemove(UIComponent& component, const KeyEvent& event);

    /// Call it before each step of a zoom, with its component. Ends a zoom that began on another
    /// component.
    static void SetZoomedComponent(UIComponent& component);
    /// Null when the component is gone.
    static void EndZoom(UIComponent* component);

    /// The key that went down last, and whether Ctrl or Shift alone was held with it. The modifier
    /// may be released before the key.
    struct Chord {
        int32_t keyCode = 0;
        bool ctrl = false;
        bool shift = false;
    };
    static Chord lastDown_;

    static bool isEqualOrMinusPressed_;  // a zoom by keys is under way
    static bool isMouseScrolling_;       // a zoom by the wheel is under way
    static double scaleRatio_;
    static SharedDataPointer<UIComponent> zoomed_;  // the component of the last zoom
    static std::unique_ptr<LoopTimer> mouseScrollEndTimer_;
};

}  // namespace KIVO::QOR
