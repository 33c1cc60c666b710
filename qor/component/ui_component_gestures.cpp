// The gesture recognizers of a component, and what it does when they report a gesture.
//
// SetTakesClicks and its siblings, SetDragMode, SetOnDragCallback and SetOnScaleCallback add and
// remove the recognizers. These call the Handle functions, which call the application's callbacks.
// Drags of the component's own content go through FingerDrag. The recognizers for drag and scale
// callbacks call the application directly.

#include <functional>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/input_state.h"
#include "qor/component/own_coordinates.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"
#include "qor/device/audio_manager.h"
#include "qor/device/barrierfree_records.h"
#include "qor/device/vibrator.h"
#include "qor/gesture/double_tap_gesture_recognizer.h"
#include "qor/gesture/gesture_detector.h"
#include "qor/gesture/long_press_gesture_recognizer.h"
#include "qor/gesture/scale_gesture_recognizer.h"
#include "qor/gesture/tap_gesture_recognizer.h"

namespace KIVO::QOR {
namespace {

/// The point of the gestures that PerformScale and PerformDrag simulate.
const Vector2<double> SIMULATED_POINT(100, 200);

/// Returns a function that calls `callback` unless the component is disabled. The recognizers of a
/// disabled component call no listener anyway, but PerformClick and the menu key would. Returns
/// null if `callback` is empty.
UIComponent::Action WhileEnabled(UIComponent* component, UIComponent::Callback callback) {
    if (!callback) {
        return nullptr;
    }
    return [component, callback = std::move(callback)] {
        if (component->IsEnabled()) {
            callback(component);
        }
    };
}

/// Returns a function that calls the callback in `slot`. It reads the slot at each call, so the
/// callback can be replaced while a gesture is under way.
template <typename Info>
std::function<void(const Info&)> CallCurrent(
    UIComponent* component, const std::function<void(UIComponent*, const Info&)>& slot) {
    return [component, &slot](const Info& info) { CallIfSet(slot, component, info); };
}

void FinishNonTouchScroll(const InputState& input) {
    if (input.nonTouchScroller != nullptr) {
        input.nonTouchScroller->Finish();
    }
}

/// Ends a scroll by wheel or crown, because a finger takes hold of the component. If that scroll
/// ended later, it might fling the content under the finger.
void TakeDragFromWheel(const InputState& input) {
    if (input.nonTouchScroller != nullptr) {
        input.nonTouchScroller->YieldDragToFinger();
    }
}

/// Passes the drag of a finger on to the HandleScroll hooks of a component, in the component's own
/// coordinates. The wheel or crown can drag the same content. Whichever moved last has the drag:
///
/// 1. A finger that touches the component, or starts to drag it, takes the drag from the wheel.
/// 2. If the wheel turns after that, it starts a drag of its own. The finger's drag gets no end.
/// 3. If the finger moves again, it starts a new drag. If it is only lifted, the component is not
///    told: the wheel's drag has an end of its own.
class FingerDrag {
public:
    FingerDrag(UIComponent& component, InputState& input) : component_(component), input_(input) {}

    void Down(const DragInfo& info) {
        TakeDragFromWheel(input_);
        component_.HandleScrollDown(ToOwnCoordinates(info));
    }

    void Start(const DragInfo& info) {
        TakeDragFromWheel(input_);
        component_.HandleScrollStart(ToOwnCoordinates(info));
    }

    void Update(const DragInfo& info) {
        if (HasWheelDrag()) {
            const Vector2<double> step(info.deltaX, info.deltaY);
            if (step == Vector2<double>()) {
                return;  // the finger rests, so the wheel keeps the drag
            }
            DragInfo newDrag;
            newDrag.startPoint = info.updatePoint - step;  // where the finger was
            Start(newDrag);
        }
        component_.HandleScrollUpdate(ToOwnCoordinates(info));
    }

    void End(const DragInfo& info) {
        if (!HasWheelDrag()) {
            component_.HandleScrollEnd(ToOwnCoordinates(info));
        }
    }

    void Cancel(const DragInfo& info) {
        if (!HasWheelDrag()) {
            component_.HandleScrollCancel(ToOwnCoordinates(info));
        }
    }

private:
    /// Returns whether wheel or crown have dragged the component since the finger last did.
    bool HasWheelDrag() const {
        return input_.nonTouchScroller != nullptr &&
               input_.nonTouchScroller->HasDraggedSinceFinger();
    }

    /// Also cuts the step to whole pixels. The fraction that is cut off is added to the next step.
    DragInfo ToOwnCoordinates(const DragInfo& info) {
        DragInfo localInfo = ToLocalDrag(component_, info);
        Vector2<double>& rest = input_.scrollRest;
        rest += Vector2<double>(localInfo.deltaX, localInfo.deltaY);
        localInfo.deltaX = TruncToInt(rest.x);
        localInfo.deltaY = TruncToInt(rest.y);
        rest -= Vector2<double>(localInfo.deltaX, localInfo.deltaY);
        return localInfo;
    }

    UIComponent& component_;
    InputState& input_;
};

/// Ends the animations that move the component or its ancestors, so that it is at its final
/// position when a drag starts. The drag listener measures from there, and may leave the component
/// there.
void EndMoveAnimationsAround(const UIComponent& component) {
    const UIComponent* child = &component;
    for (; child->GetParent() != nullptr; child = child->GetParent()) {
        if (IComponentTransition* transition = child->GetParent()->GetComponentTransition()) {
            transition->EndAnimationOffset(*child);
        }
    }
}

bool AcceptsScroll(UIComponent* component, DragDirection direction) {
    const bool isAccepted = component->ShouldAcceptCurrentGesture(direction);
    const bool isAllowed = component->CanScroll(direction, isAccepted);
    LogDebug("onDragPreAccept direction %d, allow drag(%d, %d) %s", static_cast<int>(direction),
             isAccepted, isAllowed, component->GetDescription());
    return isAllowed;
}

/// Returns a listener that calls the callbacks of SetOnDragCallback. For these, the component's
/// rotation and mirroring are undone ("upright"). Like CallCurrent, the listener reads the
/// callbacks at each call, so they can be replaced during a drag.
std::shared_ptr<OnDragListener> BuildDragListener(UIComponent* component, const InputState& input) {
    const DragJniListener& callbacks = input.onDrag;
    const auto callUpright = [component](const DragJniListener::Callback& slot) {
        return [component, call = CallCurrent(component, slot)](const DragInfo& info) {
            call(ToUprightDrag(*component, info));
        };
    };
    return std::make_shared<OnDragListener>(OnDragListener{
        .onDown =
            [&input, down = callUpright(callbacks.onDown)](const DragInfo& info) {
                TakeDragFromWheel(input);
                down(info);
            },
        .onStart =
            [component, start = callUpright(callbacks.onStart)](const DragInfo& info) {
                EndMoveAnimationsAround(*component);
                start(info);
            },
        .onUpdate = callUpright(callbacks.onUpdate),
        .onEnd = callUpright(callbacks.onEnd),
        .onCancel = callUpright(callbacks.onCancel),
        .onPreAccept =
            [component, &callbacks](DragDirection direction) {
                // A disabled component takes its drags too, and does nothing with them.
                return !component->IsEnabled() || !callbacks.onPreAccept ||
                       CallIfSet(callbacks.onPreAccept, component, direction);
            },
    });
}

/// Calls the callback for one phase of a simulated gesture, and logs `message` unless it is null.
/// Returns false if `phase` is empty.
template <typename Info>
bool Simulate(UIComponent* component, const std::function<void(UIComponent*, const Info&)>& phase,
              const Info& info, const char* message) {
    if (!phase) {
        return false;
    }
    CallIfSet(phase, component, info);
    if (message != nullptr) {
        LogDebug("%s", message);
    }
    return true;
}

bool IsGestureType(int type) {
    return type >= 0 && type < GESTURE_TYPE_COUNT;
}

}  // namespace

bool UIComponent::allowPressOnTouchDown_ = true;

// States and flags. -------------------------------------------------------------------------------

void UIComponent::SetEnabled(bool enabled) {
    if (!enabled && IsEnabled()) {
        gestureDetector_->MuteGestures();
        FinishNonTouchScroll(GetInputState());
    }
    // If the component has lost the focus by being disabled, it may get the focus back now.
    if (ChangeState(STATE_DISABLED, !enabled) && enabled) {
        SettleFocusLater(*this);
    }
}

void UIComponent::SetPressed(bool pressed) {
    ChangeState(STATE_PRESSED, pressed);
    if (!pressed && GetInputState().dropClicksAfterPress) {
        DropUnneededClicks(/*evenIfFocused=*/true);
    }
}

// A component takes clicks as long as it has any reason, such as a listener or links in its text.
// The same holds for double clicks and long clicks.

bool UIComponent::ChangeReasons(uint8_t& reasons, ClickReason changed, bool on, ViewFlag flag) {
    reasons = static_cast<uint8_t>(on ? reasons | changed : reasons & ~changed);
    const bool hasReason = reasons != 0;
    if (HasFlag(flag) == hasReason) {
        return false;
    }
    SetFlags(hasReason ? flag : 0u, flag);
    return true;
}

void UIComponent::SetTakesClicks(ClickReason reason, bool on) {
    if (ChangeReasons(clickReasons_, reason, on, CLICKABLE)) {
        SetupTapRecognizer();
    }
}

void UIComponent::SetTakesDoubleClicks(ClickReason reason, bool on) {
    if (ChangeReasons(doubleClickReasons_, reason, on, DOUBLE_CLICKABLE)) {
        SetupDoubleTapRecognizer();
    }
}

void UIComponent::SetTakesLongClicks(ClickReason reason, bool on) {
    if (ChangeReasons(longClickReasons_, reason, on, LONG_CLICKABLE)) {
        SetupLongPressRecognizer();
    }
}

void UIComponent::SetDragMode(DragMode mode) {
    if (mode == dragMode_) {
        return;
    }
    dragMode_ = mode;
    SetFlags(mode > DragMode::NONE ? DRAGGABLE : 0u, DRAGGABLE);
    SetupScrollRecognizer();
}

void UIComponent::SetDragAcceptAngle(float degrees) {
    if (!(std::fabs(degrees - GetDragAcceptAngle()) > EPSILON)) {  // also true if `degrees` is NaN
        return;
    }
    // The recognizer for the drag callback gets the angle with the next SetOnDragCallback.
    EditInputState().dragAcceptAngle = degrees;
    if (input_->scrollRecognizer != nullptr) {
        input_->scrollRecognizer->SetDragAcceptAngle(degrees);
    }
}

float UIComponent::GetDragAcceptAngle() const {
    return GetInputState().dragAcceptAngle;
}

void UIComponent::SetGestureResponsePriority(int type, int priority) {
    if (!IsGestureType(type)) {
        LogWarn("SetGestureResponsePriority ignore unexpected type %d", type);
        return;
    }
    EditInputState().priorities[type] = priority;
}

int UIComponent::GetGestureResponsePriority(int type) const {
    return IsGestureType(type) ? GetInputState().priorities[type] : 0;
}

// Recognizers. ------------------------------------------------------------------------------------

template <typename Recognizer>
void UIComponent::DropRecognizer(std::shared_ptr<Recognizer>& slot) {
    // Removing a recognizer may end a gesture, and the listener of that end may set a new
    // recognizer.
    while (slot != nullptr) {
        gestureDetector_->RemoveGestureRecognizer(std::exchange(slot, nullptr));
    }
}

template <typename Recognizer, typename Listener>
void UIComponent::SetupRecognizer(std::shared_ptr<GestureRecognizer>& slot, ViewFlag flag,
                                  Listener listener) {
    DropRecognizer(slot);
    if (HasFlag(flag)) {
        slot = std::make_shared<Recognizer>(GetGestureOwner(),
                                            std::make_shared<Listener>(std::move(listener)));
        gestureDetector_->AddGestureRecognizer(slot);
    }
}

void UIComponent::SetupTapRecognizer() {
    SetupRecognizer<TapGestureRecognizer>(
        EditInputState().tapRecognizer, CLICKABLE,
        OnTapListener{
            .onCancel = std::bind_front(&UIComponent::HandleTapCancel, this),
            .onDown = std::bind_front(&UIComponent::HandleTapDown, this),
            .onUp = std::bind_front(&UIComponent::HandleTapUp, this),
            .onTap = std::bind_front(&UIComponent::HandleTap, this),
        });
}

void UIComponent::SetupDoubleTapRecognizer() {
    SetupRecognizer<DoubleTapGestureRecognizer>(
        EditInputState().doubleTapRecognizer, DOUBLE_CLICKABLE,
        OnDoubleTapListener{std::bind_front(&UIComponent::HandleDoubleTap, this)});
}

void UIComponent::SetupLongPressRecognizer() {
    SetupRecognizer<LongPressGestureRecognizer>(
        EditInputState().longPressRecognizer, LONG_CLICKABLE,
        OnLongPressListener{
            .onLongPress = std::bind_front(&UIComponent::HandleLongPress, this),
            .onStart = std::bind_front(&UIComponent::HandleLongPressStart, this),
            .onMotion = std::bind_front(&UIComponent::HandleLongPressMotion, this),
            .onEnd = std::bind_front(&UIComponent::HandleLongPressEnd, this),
            .onUp = std::bind_front(&UIComponent::HandleLongPressUp, this),
            .onPreAccept = std::bind_front(&UIComponent::CanLongPressAt, this),
        });
}

void UIComponent::SetupScrollRecognizer() {
    InputState& input = EditInputState();
    auto& slot = input.scrollRecognizer;
    DropRecognizer(slot);
    if (!HasFlag(DRAGGABLE)) {
        LogDebug("Drag recognizer disabled");
        return;
    }
    LogDebug("Setup drag recognizer mode is %d", static_cast<int>(dragMode_));
    const auto drag = std::make_shared<FingerDrag>(*this, input);
    slot =
        BuildDragRecognizer(dragMode_, std::make_shared<OnDragListener>(OnDragListener{
                                           .onDown = std::bind_front(&FingerDrag::Down, drag),
                                           .onStart = std::bind_front(&FingerDrag::Start, drag),
                                           .onUpdate = std::bind_front(&FingerDrag::Update, drag),
                                           .onEnd = std::bind_front(&FingerDrag::End, drag),
                                           .onCancel = std::bind_front(&FingerDrag::Cancel, drag),
                                           .onPreAccept = std::bind_front(AcceptsScroll, this),
                                       }));
    if (slot != nullptr) {
        slot->SetPointMapping(std::bind_front(ToDragPoint, std::cref(*this)));
        gestureDetector_->AddGestureRecognizer(slot);
    }
}

std::shared_ptr<BaseDragGestureRecognizer> UIComponent::BuildDragRecognizer(
    DragMode mode, std::shared_ptr<OnDragListener> listener) {
    std::shared_ptr<BaseDragGestureRecognizer> recognizer;
    if (mode == DragMode::BOTH) {
        recognizer = std::make_shared<HorzVertDragGestureRecognizer>(GetGestureOwner(), listener);
    } else if (mode == DragMode::HORIZONTAL) {
        recognizer = std::make_shared<HorizontalDragGestureRecognizer>(GetGestureOwner(), listener);
    } else if (mode == DragMode::VERTICAL) {
        recognizer = std::make_shared<VerticalDragGestureRecognizer>(GetGestureOwner(), listener);
    } else {
        LogError("DragMode is illegal:%d", static_cast<int>(mode));
        return nullptr;
    }
    recognizer->SetDragAcceptAngle(GetDragAcceptAngle());
    return recognizer;
}

// Callbacks. --------------------------------------------------------------------------------------

void UIComponent::SetOnClickCallback(Callback callback) {
    EditInputState().onTap.tap = WhileEnabled(this, std::move(callback));
    if (HasClickCallback()) {
        SetTakesClicks(FOR_LISTENER, /*on=*/true);
    }
}

void UIComponent::SetOnDoubleClickCallback(Callback callback) {
    EditInputState().onDoubleTap = WhileEnabled(this, std::move(callback));
    if (input_->onDoubleTap) {
        SetTakesDoubleClicks(FOR_LISTENER, /*on=*/true);
    }
}

void UIComponent::SetOnLongClickCallback(Callback callback) {
    EditInputState().onLongPress.press = WhileEnabled(this, std::move(callback));
    if (HasLongClickCallback()) {
        SetTakesLongClicks(FOR_LISTENER, /*on=*/true);
    }
}

bool UIComponent::DropUnneededClicks(bool evenIfFocused) {
    const bool isSparedByFocus = !evenIfFocused && IsFocused();
    if (isSparedByFocus) {
        return true;
    }
    // During a press, wait: SetPressed and HandleLongPressEnd call this function again when the
    // press ends.
    EditInputState().dropClicksAfterPress = IsPressed() || IsLongPressActive();
    if (input_->dropClicksAfterPress) {
        return false;
    }
    if (!HasClickCallback()) {
        SetTakesClicks(FOR_LISTENER, /*on=*/false);
    }
    if (!GetInputState().onDoubleTap) {
        SetTakesDoubleClicks(FOR_LISTENER, /*on=*/false);
    }
    if (!HasLongClickCallback()) {
        SetTakesLongClicks(FOR_LISTENER, /*on=*/false);
    }
    return false;
}

void UIComponent::SetOnTapCallbacks(Action tap, TapCallback down, TapCallback up, Action cancel) {
    EditInputState().onTap = {std::move(tap), std::move(down), std::move(up), std::move(cancel)};
}

void UIComponent::SetOnTapUpCallback(TapCallback up) {
    SetOnTapCallbacks(GetInputState().onTap.tap, /*down=*/nullptr, std::move(up),
                      /*cancel=*/nullptr);
}

void UIComponent::SetOnLongPressCallbacks(Action longPress, LongPressCallback start,
                                          LongPressCallback motion, LongPressCallback end,
                                          Action up) {
    EditInputState().onLongPress = {std::move(longPress), std::move(start), std::move(motion),
                                    std::move(end), std::move(up)};
}

bool UIComponent::HasClickCallback() const {
    return GetInputState().onTap.tap != nullptr;
}

bool UIComponent::HasLongClickCallback() const {
    return GetInputState().onLongPress.press != nullptr;
}

void UIComponent::SetOnScaleCallback(ScaleCallback start, ScaleCallback update, ScaleCallback end) {
    LogDebug("Begin to set Scale Recognizer from component");
    InputState& input = EditInputState();
    const bool hasCallback = start || update || end;
    if (!hasCallback) {
        DropRecognizer(input.scaleRecognizer);
    }
    input.onScale = {std::move(start), std::move(update), std::move(end)};
    SetScalable(hasCallback);
    if (hasCallback && input.scaleRecognizer == nullptr) {
        const InputState::Scale& scale = input.onScale;
        input.scaleRecognizer = std::make_shared<ScaleGestureRecognizer>(
            GetGestureOwner(), std::make_shared<OnScaleListener>(OnScaleListener{
                                   CallCurrent(this, scale.start),
                                   CallCurrent(this, scale.update),
                                   CallCurrent(this, scale.end),
                               }));
        gestureDetector_->AddGestureRecognizer(input.scaleRecognizer);
    }
    LogDebug("end to set Scale Recognizer from component");
}

bool UIComponent::HasScaleCallback() const {
    const InputState::Scale& scale = GetInputState().onScale;
    return scale.start || scale.update || scale.end;
}

void UIComponent::SetOnDragCallback(DragMode mode, const DragJniListener& listener) {
    LogDebug("Begin to set drag Recognizer from component, dragMode:%d", static_cast<int>(mode));
    InputState& input = EditInputState();
    const std::shared_ptr<OnDragListener> dragListener = BuildDragListener(this, input);
    const bool hasDrag = mode != DragMode::NONE && listener.onDown;
    const auto recognizer = hasDrag ? BuildDragRecognizer(mode, dragListener) : nullptr;
    // The old recognizer stays if it is of the same type. So a drag that is under way continues,
    // with the new callbacks.
    if (recognizer != nullptr && input.dragRecognizer != nullptr &&
        recognizer->GetGestureType() == input.dragRecognizer->GetGestureType()) {
        input.dragRecognizer->SetDragAcceptAngle(GetDragAcceptAngle());
        input.onDrag = listener;
        return;
    }
    // If a finger is dragging, the old callbacks get the end of that drag.
    DropRecognizer(input.dragRecognizer);
    input.onDrag = listener;
    if (!hasDrag) {
        // The old listener would still consume the steps of the wheel.
        if (input.nonTouchScroller != nullptr) {
            input.nonTouchScroller->SetExternalOnDragListener(nullptr);
        }
        LogDebug("remove drag Recognizer from component");
        return;
    }
    input.dragRecognizer = recognizer;
    if (recognizer != nullptr) {
        gestureDetector_->AddGestureRecognizer(recognizer);
    }
    SetupUnifiedNonTouchScroller().SetExternalOnDragListener(
        dragListener, /*horizontal=*/mode != DragMode::VERTICAL,
        /*vertical=*/mode != DragMode::HORIZONTAL);
    LogDebug("end to set drag Recognizer from component");
}

void UIComponent::SetCanAcceptScrollCallback(
    std::function<bool(UIComponent*, DragDirection, bool)> callback) {
    EditInputState().canAcceptScroll = std::move(callback);
}

bool UIComponent::CanScroll(DragDirection direction, bool defaultValue) {
    const auto& callback = GetInputState().canAcceptScroll;
    return callback ? CallIfSet(callback, this, direction, defaultValue) : defaultValue;
}

// What the recognizers call. ----------------------------------------------------------------------

void UIComponent::HandleTapDown(const TapUpDownInfo& info) {
    // The first clickable component that gets a down clears the flag, which is set again for the
    // next down. So a down presses only one component.
    if (!IsClickable() || !std::exchange(allowPressOnTouchDown_, false)) {
        return;
    }
    CallIfSet(GetInputState().onTap.down, info);
    // The callback may have made the component unclickable. Nothing would end a press then.
    if (IsClickable()) {
        SetPressed(true);
    }
}

void UIComponent::HandleTapUp(const TapUpDownInfo& info) {
    CallIfSet(GetInputState().onTap.up, info);
    const bool pressed = IsPressed();
    SetPressed(false);
    if (pressed && HasFlag(FOCUSABLE) && HasFlag(FOCUSABLE_IN_TOUCH_MODE) && !IsFocused()) {
        RequestFocus();
    }
}

void UIComponent::HandleTapCancel() {
    CallIfSet(GetInputState().onTap.cancel);
    SetPressed(false);
}

void UIComponent::HandleTap() {
    PlaySound(Audio::SOUND_CLICK);
    // A tap without a click callback is reported to the accessibility service only if
    // IsNeedCallback returns false, as for a button.
    if (!HasClickCallback() && IsNeedCallback()) {
        LogDebug("BF:Need callback");
        return;
    }
    CallIfSet(GetInputState().onTap.tap);
    SendBarrierfreeEvent(BarrierfreeEvent::CLICKED, /*force=*/false);
}

void UIComponent::HandleDoubleTap() {
    CallIfSet(GetInputState().onDoubleTap);
}

void UIComponent::HandleLongPress() {
    EditInputState().longPressActive = true;
    PerformLongClick();
}

void UIComponent::HandleLongPressStart(const LongPressInfo& info) {
    CallIfSet(GetInputState().onLongPress.start, info);
}

void UIComponent::HandleLongPressMotion(const LongPressInfo& info) {
    CallIfSet(GetInputState().onLongPress.motion, info);
    OnDragAndDropUpdate(info);
}

void UIComponent::HandleLongPressEnd(const LongPressInfo& info) {
    CallIfSet(GetInputState().onLongPress.end, info);
    if (info.wasCancelled) {
        AbandonDragAndDrop();
    } else {
        OnDragAndDropEnd(info);
    }
    EditInputState().longPressActive = false;
    if (input_->dropClicksAfterPress) {
        DropUnneededClicks(/*evenIfFocused=*/true);
    }
}

void UIComponent::HandleLongPressUp() {
    CallIfSet(GetInputState().onLongPress.up);
}

bool UIComponent::IsLongPressActive() const {
    return GetInputState().longPressActive;
}

// Simulated gestures. -----------------------------------------------------------------------------

bool UIComponent::PerformClick() {
    HandleTap();
    return true;
}

bool UIComponent::PerformDoubleClick() {
    HandleDoubleTap();
    return true;
}

bool UIComponent::PerformLongClick() {
    if (!HasLongClickCallback()) {
        return false;
    }
    CallIfSet(GetInputState().onLongPress.press);
    SendBarrierfreeEvent(BarrierfreeEvent::LONG_CLICKED, /*force=*/false);
    return true;
}

bool UIComponent::PerformScale() {
    LogDebug("begin to call scale listener");
    const InputState::Scale& scale = GetInputState().onScale;
    if (!scale.start) {
        return false;
    }
    ScaleInfo info;
    info.firstPoint = info.secondPoint = SIMULATED_POINT;
    if (Simulate(this, scale.start, info, "invoke start callback") &&
        Simulate(this, scale.update, info, "invoke update callback")) {
        Simulate(this, scale.end, info, "invoke end callback");
    }
    return true;
}

bool UIComponent::PerformDrag() {
    LogDebug("begin to call drag listener");
    const DragJniListener& drag = GetInputState().onDrag;
    if (!drag.onDown) {
        return false;
    }
    DragInfo info;
    info.downPoint = SIMULATED_POINT;
    // A real drag either ends or is cancelled. Here all callbacks are called in turn, up to the
    // first that is missing. Only `onCancel` may be missing. Hosts may rely on this.
    if (Simulate(this, drag.onDown, info, /*message=*/nullptr) &&
        Simulate(this, drag.onStart, info, "invoke start callback") &&
        Simulate(this, drag.onUpdate, info, "invoke update callback") &&
        Simulate(this, drag.onEnd, info, "invoke end callback") &&
        (!drag.onCancel || Simulate(this, drag.onCancel, info, "invoke cancel callback")) &&
        drag.onPreAccept) {
        const bool isAccepted = CallIfSet(drag.onPreAccept, this, DragDirection::UP);
        LogDebug("invoke accept callback, shouldDragAccept:%d", isAccepted);
    }
    return true;
}

// Sound and vibration. ----------------------------------------------------------------------------

void UIComponent::PlaySound(int sound) const {
    if (IsSoundEnable() && windowSceneManager_ != nullptr) {
        windowSceneManager_->PlaySound(sound);
    }
}

void UIComponent::PerformVibrationEffect(const char* effect) {
    if (!IsHapticFeedbackSystemSettingOn()) {
        LogDebug("%s haptic feedback system setting is not on, will not perform vibration effect ",
                 __func__);
        return;
    }
    LogDebug("%s vibrationEffect=%s", __func__, effect);
    if (StartVibrator(effect) != 0) {
        LogError("%s perform vibration effect %s error.", __func__, effect);
    }
}

}  // namespace KIVO::QOR
