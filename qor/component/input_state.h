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

/// What a component keeps for input and scrolling once it has a use for any of it. For the bodies
/// of UIComponent and UIComponentContainer alone.
struct InputState {
    // Gestures.
    std::shared_ptr<GestureRecognizer> tapRecognizer;
    std::shared_ptr<GestureRecognizer> doubleTapRecognizer;
    std::shared_ptr<GestureRecognizer> longPressRecognizer;
    std::shared_ptr<BaseDragGestureRecognizer> scrollRecognizer;  // of the drag mode
    Vector2<double> scrollRest;  // of its last step, less than a pixel
    std::shared_ptr<BaseDragGestureRecognizer> dragRecognizer;  // of the drag callback
    float dragAcceptAngle = BaseDragGestureRecognizer::DEFAULT_ACCEPT_ANGLE;
    std::shared_ptr<GestureRecognizer> scaleRecognizer;
    std::array<int, GESTURE_TYPE_COUNT> priorities{};
    bool longPressActive = false;
    bool releasesClicks = false;  // ReleaseClicks waits for the end of a press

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
    std::function<bool(UIComponent*, DragDirection, bool)> canAcceptScroll;

    // Keys, mouse and rotation.
    struct Edit {
        UIComponent::EditCallback copy, paste, cut, undo, selectAll, erase, forwardErase;
    } onEdit;
    UIComponent::KeyCallback onKey, onUnconsumedKey;
    UIComponent::MouseCallback onMouse, onHover, onForwardHover;
    std::function<int(UIComponent*, const MouseEvent&)> onPointerStyle;
    std::function<bool(UIComponent*, const RotationEvent&)> onRotation;
    std::unique_ptr<UnifiedNonTouchScroller> nonTouchScroller;
    /// The last step of a zoom by keys or wheel, which its end repeats. At first all ratios are 1.
    ScaleInfo lastZoom{{}, {}, 1, 1, 1, 0, {}, {}};

    // The focus.
    SharedDataPointer<UIComponent> lastRoot;  // in whose window this component was, while focusable
    uint64_t focusTurn = 0;                   // of the last request that had to wait
    /// A container's only: what had the focus in the child that was unbound with it last.
    SharedDataPointer<UIComponent> unboundFocus;

    // Drag and drop.
    std::function<bool(UIComponent*, int, float, float)> onDragEvent;
    SharedDataPointer<UIComponent> dragRoot;  // of the last drag that this component started
    /// For a root: the drag and drop that runs in its scene.
    struct Drag {
        SharedDataPointer<UIComponent> source;  // there is no drag without one
        SharedDataPointer<UIComponent> shadow;
        /// Under the finger, from the inside out; none before it first moves.
        std::vector<SharedDataPointer<UIComponent>> zones;
        Vector2<int> point;
        std::vector<UIComponent::Action> afterwards;
        /// The components whose callbacks got the start. They also get the end, even if they have
        /// left the root.
        std::vector<SharedDataPointer<UIComponent>> listeners;

        /// Finds the zones under the finger, and sends an exit to those that it has left and an
        /// enter to the new ones. Needed after a move of the finger or of the page.
        void UpdateZones(UIComponentContainer& root);
        /// Takes the shadow out of the root. From now on it is a component like any other.
        void RemoveShadow(UIComponentContainer& root);
    } drag;

    // Scrolling.
    struct Step {
        Vector2<int> offset;
        int64_t begin = 0;  // the time of the step before; nanoseconds of the steady clock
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
        bool roundRect = false;
        float radius = 2;
        std::optional<float> startAngle;  // the bar's own until it is set
        std::optional<float> sweepAngle;
        bool madeRounded = false;  // the kind of the bars in the slots
    } bars;
};

}  // namespace KIVO::QOR
