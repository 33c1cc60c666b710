// Which recognizers a component has, and what it does with their reports.

#include <functional>
#include <utility>

#include "base/fire.h"
#include "base/logger.h"
#include "qor/component/input_state.h"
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

/// A listener's function that calls a handler of the component, unless that is disabled.
template <typename... Info>
std::function<void(Info...)> WhileEnabled(UIComponent* component,
                                          void (UIComponent::*handler)(Info...)) {
    return [=](Info... info) {
        if (component->IsEnabled()) {
            (component->*handler)(info...);
        }
    };
}

/// The same for a callback. An empty one stays empty.
template <typename... Info>
std::function<void(Info...)> WhileEnabled(UIComponent* component,
                                          std::function<void(UIComponent*, Info...)> callback) {
    if (!callback) {
        return nullptr;
    }
    return [component, callback = std::move(callback)](Info... info) {
        if (component->IsEnabled()) {
            callback(component, info...);
        }
    };
}

/// For the ends of a tap: a component that was disabled under the finger only stops being pressed.
template <typename... Info>
std::function<void(Info...)> EndingThePress(UIComponent* component,
                                            void (UIComponent::*handler)(Info...)) {
    return [=](Info... info) {
        if (component->IsEnabled()) {
            (component->*handler)(info...);
        } else {
            component->SetPressed(false);
        }
    };
}

std::shared_ptr<OnTapListener> ConfigureTapRecognizer(UIComponent* component) {
    return std::make_shared<OnTapListener>(OnTapListener{
        .onCancel = EndingThePress(component, &UIComponent::HandleTapCancel),
        .onDown = WhileEnabled(component, &UIComponent::HandleTapDown),
        .onUp = EndingThePress(component, &UIComponent::HandleTapUp),
        .onTap = WhileEnabled(component, &UIComponent::HandleTap),
    });
}

std::shared_ptr<OnDoubleTapListener> ConfigureDoubleTapRecognizer(UIComponent* component) {
    return std::make_shared<OnDoubleTapListener>(
        OnDoubleTapListener{WhileEnabled(component, &UIComponent::HandleDoubleTap)});
}

std::shared_ptr<OnLongPressListener> ConfigureLongPressRecognizer(UIComponent* component) {
    return std::make_shared<OnLongPressListener>(OnLongPressListener{
        .onLongPress = WhileEnabled(component, &UIComponent::HandleLongPress),
        .onStart = WhileEnabled(component, &UIComponent::HandleLongPressStart),
        .onMotion = WhileEnabled(component, &UIComponent::HandleLongPressMotion),
        .onEnd = WhileEnabled(component, &UIComponent::HandleLongPressEnd),
        .onUp = WhileEnabled(component, &UIComponent::HandleLongPressUp),
        .onPreAccept = std::bind_front(&UIComponent::CanLongPressAt, component),
    });
}

bool AcceptsScroll(UIComponent* component, DragDirection direction) {
    const bool own = component->ShouldAcceptCurrentGesture(direction);
    const bool allowed = component->CanScroll(direction, own);
    LogDebug("onDragPreAccept direction %d, allow drag(%d, %d) %s", static_cast<int>(direction),
             own, allowed, component->GetDescription());
    return allowed;
}

std::shared_ptr<OnDragListener> ConfigureScrollRecognizer(UIComponent* component) {
    return std::make_shared<OnDragListener>(OnDragListener{
        .onDown = WhileEnabled(component, &UIComponent::HandleScrollDown),
        .onStart = WhileEnabled(component, &UIComponent::HandleScrollStart),
        .onUpdate = WhileEnabled(component, &UIComponent::HandleScrollUpdate),
        .onEnd = WhileEnabled(component, &UIComponent::HandleScrollEnd),
        .onCancel = WhileEnabled(component, &UIComponent::HandleScrollCancel),
        .onPreAccept = std::bind_front(AcceptsScroll, component),
    });
}

std::shared_ptr<OnDragListener> BuildDragListener(UIComponent* component,
                                                  const DragJniListener& host) {
    return std::make_shared<OnDragListener>(OnDragListener{
        .onDown = WhileEnabled(component, host.onDown),
        .onStart = WhileEnabled(component, host.onStart),
        .onUpdate = WhileEnabled(component, host.onUpdate),
        .onEnd = WhileEnabled(component, host.onEnd),
        .onCancel = WhileEnabled(component, host.onCancel),
        .onPreAccept =
            [component, accepts = host.onPreAccept](DragDirection direction) {
                return !component->IsEnabled() || !accepts || accepts(component, direction);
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
    Fire(phase, component, info);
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
    ChangeState(STATE_DISABLED, !enabled);
}

void UIComponent::SetPressed(bool pressed) {
    ChangeState(STATE_PRESSED, pressed);
}

bool UIComponent::ChangeFlag(ViewFlag flag, bool on) {
    if (HasFlag(flag) == on) {
        return false;
    }
    SetFlags(on ? flag : 0u, flag);
    return true;
}

void UIComponent::SetClickable(bool clickable) {
    if (ChangeFlag(CLICKABLE, clickable)) {
        SetupTapRecognizer();
    }
}

void UIComponent::SetDoubleClickable(bool clickable) {
    if (ChangeFlag(DOUBLE_CLICKABLE, clickable)) {
        SetupDoubleTapRecognizer();
    }
}

void UIComponent::SetLongClickable(bool clickable) {
    if (ChangeFlag(LONG_CLICKABLE, clickable)) {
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
    EditInput().dragAcceptAngle = degrees;
    if (input_->scrollRecognizer != nullptr) {
        input_->scrollRecognizer->SetDragAcceptAngle(degrees);
    }
}

float UIComponent::GetDragAcceptAngle() const {
    return GetInput().dragAcceptAngle;
}

void UIComponent::SetGestureResponsePriority(int type, int priority) {
    if (!IsGestureType(type)) {
        LogWarn("SetGestureResponsePriority ignore unexpected type %d", type);
        return;
    }
    EditInput().priorities[type] = priority;
}

int UIComponent::GetGestureResponsePriority(int type) const {
    return IsGestureType(type) ? GetInput().priorities[type] : 0;
}

// Recognizers. ------------------------------------------------------------------------------------

template <typename Recognizer>
void UIComponent::DropRecognizer(std::shared_ptr<Recognizer>& slot) {
    // A gesture under way reports its end, to a listener that may fill the slot again.
    while (slot != nullptr) {
        gestureDetector_->RemoveGestureRecognizer(std::exchange(slot, nullptr));
    }
}

void UIComponent::SetupTapRecognizer() {
    auto& slot = EditInput().tapRecognizer;
    DropRecognizer(slot);
    if (IsClickable()) {
        slot =
            std::make_shared<TapGestureRecognizer>(GetGestureOwner(), ConfigureTapRecognizer(this));
        gestureDetector_->AddGestureRecognizer(slot);
    }
}

void UIComponent::SetupDoubleTapRecognizer() {
    auto& slot = EditInput().doubleTapRecognizer;
    DropRecognizer(slot);
    if (IsDoubleClickable()) {
        slot = std::make_shared<DoubleTapGestureRecognizer>(GetGestureOwner(),
                                                            ConfigureDoubleTapRecognizer(this));
        gestureDetector_->AddGestureRecognizer(slot);
    }
}

void UIComponent::SetupLongPressRecognizer() {
    auto& slot = EditInput().longPressRecognizer;
    DropRecognizer(slot);
    if (!IsLongClickable()) {
        return;
    }
    const std::shared_ptr<OnLongPressListener> listener = ConfigureLongPressRecognizer(this);
    // A component that was disabled during the press must not leave its drag on the screen.
    listener->onEnd = [this, onEnd = std::move(listener->onEnd)](const LongPressInfo& info) {
        if (IsEnabled()) {
            onEnd(info);
        } else {
            input_->longPressActive = false;
            AbandonDragAndDrop();
        }
    };
    slot = std::make_shared<LongPressGestureRecognizer>(GetGestureOwner(), listener);
    gestureDetector_->AddGestureRecognizer(slot);
}

void UIComponent::SetupScrollRecognizer() {
    auto& slot = EditInput().scrollRecognizer;
    DropRecognizer(slot);
    if (!HasFlag(DRAGGABLE)) {
        LogDebug("Drag recognizer disabled");
        return;
    }
    LogDebug("Setup drag recognizer mode is %d", static_cast<int>(dragMode_));
    slot = BuildDragRecognizer(dragMode_, ConfigureScrollRecognizer(this));
    if (slot != nullptr) {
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
    EditInput().onTap.tap = WhileEnabled(this, std::move(callback));
    if (HasClickCallback()) {
        SetClickable(true);
    }
}

void UIComponent::SetOnDoubleClickCallback(Callback callback) {
    EditInput().onDoubleTap = WhileEnabled(this, std::move(callback));
    if (input_->onDoubleTap) {
        SetDoubleClickable(true);
    }
}

void UIComponent::SetOnLongClickCallback(Callback callback) {
    EditInput().onLongPress.press = WhileEnabled(this, std::move(callback));
    if (HasLongClickCallback()) {
        SetLongClickable(true);
    }
}

void UIComponent::SetOnTapCallbacks(Action tap, TapCallback down, TapCallback up, Action cancel) {
    EditInput().onTap = {std::move(tap), std::move(down), std::move(up), std::move(cancel)};
}

void UIComponent::SetOnLongPressCallbacks(Action longPress, LongPressCallback start,
                                          LongPressCallback motion, LongPressCallback end,
                                          Action up) {
    EditInput().onLongPress = {std::move(longPress), std::move(start), std::move(motion),
                               std::move(end), std::move(up)};
}

bool UIComponent::HasClickCallback() const {
    return GetInput().onTap.tap != nullptr;
}

bool UIComponent::HasLongClickCallback() const {
    return GetInput().onLongPress.press != nullptr;
}

void UIComponent::SetOnScaleCallback(ScaleCallback start, ScaleCallback update, ScaleCallback end) {
    LogDebug("Begin to set Scale Recognizer from component");
    const auto listener = std::make_shared<OnScaleListener>(OnScaleListener{
        WhileEnabled(this, start), WhileEnabled(this, update), WhileEnabled(this, end)});
    EditInput().onScale = {std::move(start), std::move(update), std::move(end)};
    SetScalable(true);
    gestureDetector_->AddGestureRecognizer(
        std::make_shared<ScaleGestureRecognizer>(GetGestureOwner(), listener));
    LogDebug("end to set Scale Recognizer from component");
}

bool UIComponent::HasScaleCallback() const {
    const InputState::Scale& scale = GetInput().onScale;
    return scale.start || scale.update || scale.end;
}

void UIComponent::SetOnDragCallback(DragMode mode, const DragJniListener& listener) {
    LogDebug("Begin to set drag Recognizer from component, dragMode:%d", static_cast<int>(mode));
    InputState& input = EditInput();
    DropRecognizer(input.dragRecognizer);
    input.onDrag = listener;
    if (mode == DragMode::NONE || !listener.onDown) {
        if (input.nonTouchScroller != nullptr) {  // or the old listener would swallow the wheel
            input.nonTouchScroller->SetExternalOnDragListener(nullptr);
        }
        LogDebug("remove drag Recognizer from component");
        return;
    }
    const std::shared_ptr<OnDragListener> dragListener = BuildDragListener(this, listener);
    input.dragRecognizer = BuildDragRecognizer(mode, dragListener);
    if (input.dragRecognizer != nullptr) {
        gestureDetector_->AddGestureRecognizer(input.dragRecognizer);
    }
    SetupUnifiedNonTouchScroller().SetExternalOnDragListener(dragListener);
    LogDebug("end to set drag Recognizer from component");
}

void UIComponent::SetCanAcceptScrollCallback(
    std::function<bool(UIComponent*, DragDirection, bool)> callback) {
    EditInput().canAcceptScroll = std::move(callback);
}

bool UIComponent::CanScroll(DragDirection direction, bool defaultValue) {
    const auto& callback = GetInput().canAcceptScroll;
    return callback ? Fire(callback, this, direction, defaultValue) : defaultValue;
}

// Handlers. ---------------------------------------------------------------------------------------

void UIComponent::HandleTapDown(const TapUpDownInfo& info) {
    if (!IsClickable() || !std::exchange(allowPressOnTouchDown_, false)) {
        return;
    }
    Fire(GetInput().onTap.down, info);
    if (IsClickable()) {  // without a recognizer nothing would end the press
        SetPressed(true);
    }
}

void UIComponent::HandleTapUp(const TapUpDownInfo& info) {
    Fire(GetInput().onTap.up, info);
    if (ChangeState(STATE_PRESSED, false) && HasFlag(FOCUSABLE) &&
        HasFlag(FOCUSABLE_IN_TOUCH_MODE) && !IsFocused()) {
        RequestFocus();
    }
}

void UIComponent::HandleTapCancel() {
    Fire(GetInput().onTap.cancel);
    SetPressed(false);
}

void UIComponent::HandleTap() {
    PlaySound(Audio::SOUND_CLICK);
    if (!HasClickCallback() && IsNeedCallback()) {
        LogDebug("BF:Need callback");
        return;
    }
    Fire(GetInput().onTap.tap);
    SendBarrierfreeEvent(BarrierfreeEvent::CLICKED, false);
}

void UIComponent::HandleDoubleTap() {
    Fire(GetInput().onDoubleTap);
}

void UIComponent::HandleLongPress() {
    EditInput().longPressActive = true;
    if (!HasLongClickCallback()) {
        return;
    }
    Fire(GetInput().onLongPress.press);
    SendBarrierfreeEvent(BarrierfreeEvent::LONG_CLICKED, false);
}

void UIComponent::HandleLongPressStart(const LongPressInfo& info) {
    Fire(GetInput().onLongPress.start, info);
}

void UIComponent::HandleLongPressMotion(const LongPressInfo& info) {
    Fire(GetInput().onLongPress.motion, info);
    OnDragAndDropUpdate(info);
}

void UIComponent::HandleLongPressEnd(const LongPressInfo& info) {
    Fire(GetInput().onLongPress.end, info);
    OnDragAndDropEnd(info);
    EditInput().longPressActive = false;
}

void UIComponent::HandleLongPressUp() {
    Fire(GetInput().onLongPress.up);
}

bool UIComponent::IsLongPressActive() const {
    return GetInput().longPressActive;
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
    HandleLongPress();
    return true;
}

bool UIComponent::PerformScale() {
    LogDebug("begin to call scale listener");
    const InputState::Scale& scale = GetInput().onScale;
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
    const DragJniListener& drag = GetInput().onDrag;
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
                 Fire(drag.onPreAccept, this, DragDirection::UP));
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
