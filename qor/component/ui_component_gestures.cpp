// Which recognizers a component has, and what it does with their reports.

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

/// Where a gesture without a finger takes place.
const Vector2<double> SIMULATED_POINT(100, 200);

/// A callback that a disabled component does not call, also for a key or by PerformClick. An empty
/// one stays empty.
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

/// Calls what the slot holds by then: the callback may be replaced while a gesture is under way.
template <typename Info>
std::function<void(const Info&)> To(UIComponent* component,
                                    const std::function<void(UIComponent*, const Info&)>& slot) {
    return [component, &slot](const Info& info) { CallIfSet(slot, component, info); };
}

void FinishNonTouchScroll(const InputState& input) {
    if (input.nonTouchScroller != nullptr) {
        input.nonTouchScroller->Finish();
    }
}

using DragPhase = std::function<void(const DragInfo&)>;

/// The finger takes over from wheel and crown, whose scroll would end, and fling, under it.
DragPhase TakeDragFromWheel(const InputState& input, DragPhase phase) {
    return [&input, phase = std::move(phase)](const DragInfo& info) {
        if (input.nonTouchScroller != nullptr) {
            input.nonTouchScroller->YieldDragToFinger();
        }
        phase(info);
    };
}

/// Whether wheel or crown have taken over since the finger moved.
bool HasLostDrag(const InputState& input) {
    return input.nonTouchScroller != nullptr && input.nonTouchScroller->HasDraggedSinceFinger();
}

/// With steps of whole pixels. The rest of one goes with the next.
DragPhase InOwnCoordinates(const UIComponent& component, Vector2<double>& rest, DragPhase phase) {
    return [&component, &rest, phase = std::move(phase)](const DragInfo& info) {
        DragInfo own = ToLocalDrag(component, info);
        rest += Vector2<double>(own.deltaX, own.deltaY);
        own.deltaX = TruncToInt(rest.x);
        own.deltaY = TruncToInt(rest.y);
        rest -= Vector2<double>(own.deltaX, own.deltaY);
        phase(own);
    };
}

/// If the wheel has taken the drag over, the finger takes it back as soon as it moves, and a new
/// drag starts there.
DragPhase ResumeWhenFingerMoves(const InputState& input, DragPhase start, DragPhase update) {
    return [&input, start = std::move(start), update = std::move(update)](const DragInfo& info) {
        const Vector2<double> step(info.deltaX, info.deltaY);
        if (HasLostDrag(input)) {
            if (step == Vector2<double>()) {
                return;
            }
            DragInfo anew;
            anew.startPoint = info.updatePoint - step;
            start(anew);
        }
        update(info);
    };
}

/// A drag that wheel and crown have taken over has ended already.
DragPhase UnlessWheelHasDrag(const InputState& input, DragPhase phase) {
    return [&input, phase = std::move(phase)](const DragInfo& info) {
        if (!HasLostDrag(input)) {
            phase(info);
        }
    };
}

/// Ends the animations that move the component or its ancestors, and so shows it at its final
/// position. A drag listener counts from the position that it finds, and may leave the component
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
    const bool own = component->ShouldAcceptCurrentGesture(direction);
    const bool allowed = component->CanScroll(direction, own);
    LogDebug("onDragPreAccept direction %d, allow drag(%d, %d) %s", static_cast<int>(direction),
             own, allowed, component->GetDescription());
    return allowed;
}

std::shared_ptr<OnDragListener> BuildDragListener(UIComponent* component,
                                                  const DragJniListener& host) {
    const auto toHost = [component](const DragJniListener::Callback& slot) {
        return [component, phase = To(component, slot)](const DragInfo& info) {
            phase(ToUprightDrag(*component, info));
        };
    };
    return std::make_shared<OnDragListener>(OnDragListener{
        .onDown = toHost(host.onDown),
        .onStart =
            [component, start = toHost(host.onStart)](const DragInfo& info) {
                EndMoveAnimationsAround(*component);
                start(info);
            },
        .onUpdate = toHost(host.onUpdate),
        .onEnd = toHost(host.onEnd),
        .onCancel = toHost(host.onCancel),
        .onPreAccept =
            [component, &host](DragDirection direction) {
                return !component->IsEnabled() || !host.onPreAccept ||
                       CallIfSet(host.onPreAccept, component, direction);
            },
    });
}

/// One phase of a gesture without a finger. False when it has no callback.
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
    if (ChangeState(STATE_DISABLED, !enabled) && enabled) {
        SettleFocusLater(*this);
    }
}

void UIComponent::SetPressed(bool pressed) {
    ChangeState(STATE_PRESSED, pressed);
    if (!pressed && GetInputState().releasesClicks) {
        ReleaseClicks(true);
    }
}

bool UIComponent::ChangeReasons(uint8_t& reasons, ClickReason changed, bool on, ViewFlag flag) {
    reasons = static_cast<uint8_t>(on ? reasons | changed : reasons & ~changed);
    const bool any = reasons != 0;
    if (HasFlag(flag) == any) {
        return false;
    }
    SetFlags(any ? flag : 0u, flag);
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
    if (!(std::fabs(degrees - GetDragAcceptAngle()) > EPSILON)) {
        return;
    }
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
    // A gesture under way reports its end, to a listener that may fill the slot again.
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
    const auto hook = [this, &input](void (UIComponent::*handle)(const DragInfo&)) {
        return InOwnCoordinates(*this, input.scrollRest, std::bind_front(handle, this));
    };
    const DragPhase start = TakeDragFromWheel(input, hook(&UIComponent::HandleScrollStart));
    slot = BuildDragRecognizer(
        dragMode_,
        std::make_shared<OnDragListener>(OnDragListener{
            .onDown = TakeDragFromWheel(input, hook(&UIComponent::HandleScrollDown)),
            .onStart = start,
            .onUpdate = ResumeWhenFingerMoves(input, start, hook(&UIComponent::HandleScrollUpdate)),
            .onEnd = UnlessWheelHasDrag(input, hook(&UIComponent::HandleScrollEnd)),
            .onCancel = UnlessWheelHasDrag(input, hook(&UIComponent::HandleScrollCancel)),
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
        SetTakesClicks(FOR_LISTENER, true);
    }
}

void UIComponent::SetOnDoubleClickCallback(Callback callback) {
    EditInputState().onDoubleTap = WhileEnabled(this, std::move(callback));
    if (input_->onDoubleTap) {
        SetTakesDoubleClicks(FOR_LISTENER, true);
    }
}

void UIComponent::SetOnLongClickCallback(Callback callback) {
    EditInputState().onLongPress.press = WhileEnabled(this, std::move(callback));
    if (HasLongClickCallback()) {
        SetTakesLongClicks(FOR_LISTENER, true);
    }
}

bool UIComponent::ReleaseClicks(bool mayEndThem) {
    if (!mayEndThem && IsFocused()) {
        return true;
    }
    EditInputState().releasesClicks = IsPressed() || IsLongPressActive();
    if (input_->releasesClicks) {
        return false;
    }
    if (!HasClickCallback()) {
        SetTakesClicks(FOR_LISTENER, false);
    }
    if (!GetInputState().onDoubleTap) {
        SetTakesDoubleClicks(FOR_LISTENER, false);
    }
    if (!HasLongClickCallback()) {
        SetTakesLongClicks(FOR_LISTENER, false);
    }
    return false;
}

void UIComponent::SetOnTapCallbacks(Action tap, TapCallback down, TapCallback up, Action cancel) {
    EditInputState().onTap = {std::move(tap), std::move(down), std::move(up), std::move(cancel)};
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
    const bool hears = start || update || end;
    if (!hears) {
        DropRecognizer(input.scaleRecognizer);
    }
    input.onScale = {std::move(start), std::move(update), std::move(end)};
    SetScalable(hears);
    if (hears && input.scaleRecognizer == nullptr) {
        const InputState::Scale& scale = input.onScale;
        input.scaleRecognizer = std::make_shared<ScaleGestureRecognizer>(
            GetGestureOwner(), std::make_shared<OnScaleListener>(OnScaleListener{
                                   To(this, scale.start),
                                   To(this, scale.update),
                                   To(this, scale.end),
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
    const std::shared_ptr<OnDragListener> dragListener = BuildDragListener(this, input.onDrag);
    dragListener->onDown = TakeDragFromWheel(input, dragListener->onDown);
    const bool hears = mode != DragMode::NONE && listener.onDown;
    const auto recognizer = hears ? BuildDragRecognizer(mode, dragListener) : nullptr;
    if (recognizer != nullptr && input.dragRecognizer != nullptr &&
        recognizer->GetGestureType() == input.dragRecognizer->GetGestureType()) {
        input.dragRecognizer->SetDragAcceptAngle(GetDragAcceptAngle());
        input.onDrag = listener;  // a drag under way goes on with it
        return;
    }
    DropRecognizer(input.dragRecognizer);
    input.onDrag = listener;
    if (!hears) {
        if (input.nonTouchScroller != nullptr) {  // or the old listener would swallow the wheel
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
        dragListener, mode != DragMode::VERTICAL, mode != DragMode::HORIZONTAL);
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

// Handlers. ---------------------------------------------------------------------------------------

void UIComponent::HandleTapDown(const TapUpDownInfo& info) {
    if (!IsClickable() || !std::exchange(allowPressOnTouchDown_, false)) {
        return;
    }
    CallIfSet(GetInputState().onTap.down, info);
    if (IsClickable()) {  // without a recognizer nothing would end the press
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
    if (!HasClickCallback() && IsNeedCallback()) {
        LogDebug("BF:Need callback");
        return;
    }
    CallIfSet(GetInputState().onTap.tap);
    SendBarrierfreeEvent(BarrierfreeEvent::CLICKED, false);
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
    if (info.takenAway) {
        AbandonDragAndDrop();
    } else {
        OnDragAndDropEnd(info);
    }
    EditInputState().longPressActive = false;
    if (input_->releasesClicks) {
        ReleaseClicks(true);
    }
}

void UIComponent::HandleLongPressUp() {
    CallIfSet(GetInputState().onLongPress.up);
}

bool UIComponent::IsLongPressActive() const {
    return GetInputState().longPressActive;
}

// Gestures without a finger. ----------------------------------------------------------------------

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
    SendBarrierfreeEvent(BarrierfreeEvent::LONG_CLICKED, false);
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
    if (Simulate(this, drag.onDown, info, nullptr) &&
        Simulate(this, drag.onStart, info, "invoke start callback") &&
        Simulate(this, drag.onUpdate, info, "invoke update callback") &&
        Simulate(this, drag.onEnd, info, "invoke end callback") &&
        (!drag.onCancel || Simulate(this, drag.onCancel, info, "invoke cancel callback")) &&
        drag.onPreAccept) {
        LogDebug("invoke accept callback, shouldDragAccept:%d",
                 CallIfSet(drag.onPreAccept, this, DragDirection::UP));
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
