#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "base/listener_list.h"
#include "qor/component/drag_jni_listener.h"
#include "qor/component/ui_component.h"
#include "qor/event/unified_non_touch_scroller.h"
#include "qor/gesture/drag_gesture_recognizer.h"
#include "qor/scroll/scroller_owner.h"

namespace KIVO::QOR {

/// The settings, callbacks and state of a component for input and scrolling. Most components never
/// need them: UIComponent::EditInputState creates the object. Only the source files of components
/// include this header.
struct InputState {
    // Gestures.
    std::shared_ptr<GestureRecognizer> tapRecognizer;
    std::shared_ptr<GestureRecognizer> doubleTapRecognizer;
    std::shared_ptr<GestureRecognizer> longPressRecognizer;
    std::shared_ptr<BaseDragGestureRecognizer> scrollRecognizer;  // for SetDragMode
    Vector2<double> scrollRest;  // the fraction of a pixel by which the last step was cut
    std::shared_ptr<BaseDragGestureRecognizer> dragRecognizer;  // for SetOnDragCallback
    float dragAcceptAngle = BaseDragGestureRecognizer::DEFAULT_ACCEPT_ANGLE;
    std::shared_ptr<GestureRecognizer> scaleRecognizer;
    std::array<int, GESTURE_TYPE_COUNT> priorities{};
    bool longPressActive = false;
    bool dropClicksAfterPress = false;  // set if DropUnneededClicks was called during the press

    struct Tap {
        UIComponent::Action tap;
        UIComponent::TapCallback down, up;
        UIComponent::Action cancel;
    } onTap;
    UIComponent::Action onDoubleTap;
    struct LongPress {
        UIComponent::Action press;
        UIComponent::LongPressCallback start, motion, end;
        UIComponent::Action up;
    } onLongPress;
    struct Scale {
        UIComponent::ScaleCallback start, update, end;
    } onScale;
    DragJniListener onDrag;
    std::function<bool(UIComponent*, DragDirection, bool defaultValue)> canAcceptScroll;

    // Keys, mouse and rotation.
    struct Edit {
        UIComponent::EditCallback copy, paste, cut, undo, selectAll, erase, forwardErase;
    } onEdit;
    UIComponent::KeyCallback onKey, onUnconsumedKey;
    UIComponent::MouseCallback onMouse, onHover, onForwardHover;
    std::function<int(UIComponent*, const MouseEvent&)> onPointerStyle;
    std::function<bool(UIComponent*, const RotationEvent&)> onRotation;
    std::unique_ptr<UnifiedNonTouchScroller> nonTouchScroller;
    /// The last step of a zoom by keys or mouse wheel. The end of the zoom reports the same points
    /// again.
    ScaleInfo lastZoom{{}, {}, /*scale=*/1, /*scaleX=*/1, /*scaleY=*/1, /*rotation=*/0, {}, {}};

    // The focus.
    /// The root that this component was last removed from while it was focusable. A request for the
    /// focus that comes before the component is back waits in the window of this root.
    SharedDataPointer<UIComponent> lastRoot;
    /// The number of the last focus request that had to wait for a layout; 0 for none.
    uint64_t focusRequestNumber = 0;
    /// For a list: the component that had the focus when its item was last detached for recycling.
    /// If the item comes back and the same component still has the focus, nothing scrolls to it.
    SharedDataPointer<UIComponent> unboundFocus;

    // Drag and drop.
    std::function<bool(UIComponent*, int action, float x, float y)> onDragEvent;
    SharedDataPointer<UIComponent> dragRoot;  // the root in which this component started a drag
    /// For a root: the drag and drop that runs in its scene.
    struct Drag {
        SharedDataPointer<UIComponent> source;  // null if there is no drag
        SharedDataPointer<UIComponent> shadow;  // follows the finger
        /// The components under the finger, from the inside out. Empty until the finger moves.
        std::vector<SharedDataPointer<UIComponent>> zones;
        Vector2<int> point;                           // where the finger was last
        std::vector<UIComponent::Action> afterwards;  // called when the drag has ended
        /// The components whose callbacks got the start. They also get the end, even if they have
        /// left the root.
        std::vector<SharedDataPointer<UIComponent>> listeners;

        /// Finds the components that are under the finger now. Sends EXITED to those that it has
        /// left, and ENTERED to the new ones. Call it when the finger or the components may have
        /// moved.
        void UpdateZones(UIComponentContainer& root);
        /// Removes the shadow from the root. The host can use it as a normal component again.
        void RemoveShadow(UIComponentContainer& root);
    } drag;

    // Scrolling.
    /// The last change of the scroll offset. It tells how fast the content moves.
    struct Step {
        Vector2<int> offset;
        // The times of the previous step and of this one, in ns of SteadyClock.
        int64_t begin = 0;
        int64_t end = 0;
    } lastStep;
    UIComponent::ScrollChangeFunction onScrollChange;
    UIComponent::ScrollStateFunction onScrollState;
    ListenerList<UIComponent::ScrollCallback*> scrollListeners;
    ListenerList<UIComponent::ScrollStateCallback*> scrollStateListeners;
    struct ScrollBars {
        ScrollerOwner::Fading fading;
        Colors::RgbColor color = Colors::RgbPalette::White();
        Colors::RgbColor backgroundColor = Colors::RgbPalette::LightGray();
        // The corners of a straight bar.
        bool roundRect = false;
        float radius = 2;
        // The arc of a rounded bar, in degrees. Without a value, the bar uses its default.
        std::optional<float> startAngle;
        std::optional<float> sweepAngle;
        bool areRounded = false;  // set while the bars are arcs
    } bars;
};

}  // namespace KIVO::QOR
