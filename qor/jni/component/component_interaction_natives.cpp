/*
 * Lets the host class Component drive the engine's component: state, clicks and gestures, drags,
 * focus, scrolling, voice events and accessibility. A SETTER, GETTER or CALL line pairs a native
 * with the engine method that does the work; a NATIVE body stands where arrays must be converted,
 * a result picked or several steps kept in order. Such a body first turns the handle into a
 * component with SELF and, if it gets none, does nothing and returns false, 0 or null where a
 * result is due. The state lives in the component, its window and the shared drag provider.
 */
#include <list>
#include <string>

#include "base/delayed_ref_singleton.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_focus.h"
#include "qor/jni/component/component_natives.h"
#include "qorcoreui_adapter/host/global_wrapper.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

using namespace KIVO::QOR;

namespace {

/// Returns an empty list for a null array.
std::list<std::string> ReadStrings(JNIEnv* env, jobjectArray array) {
    std::list<std::string> strings;
    // GetArrayLength must not be given a null array, so null counts as length 0 and the loop does
    // not run. nativeSetSynonyms and nativeSetBadgeInfo rely on this when they pass null.
    const jsize count = array != nullptr ? env->GetArrayLength(array) : 0;
    for (jsize i = 0; i < count; ++i) {
        // JNI hands out a new local reference for each element, and a native call has room for a
        // limited number of them. So the holder belongs inside the loop, where it lives for one
        // pass.
        const JobjHolder element(env, env->GetObjectArrayElement(array, i));
        // Keeps order and duplicates: {"a", "b", "a"} gives three strings. nativeSetBadgeInfo
        // needs this, because position is the only link between its two lists.
        strings.push_back(JStringToString(env, static_cast<jstring>(element.Get())));
    }
    return strings;
}

/// Keeps the host object of a component alive.
GlobalWrapper HoldHostObject(jlong handle) {
    const HostCall host;
    // Without a usable host call the wrapper holds null, and the caller carries on. The wrapper is
    // built before `host` goes out of scope, so the object is still reachable through that call
    // while the wrapper takes hold of it.
    return GlobalWrapper(host ? host.Find(handle) : nullptr);
}

}  // namespace

// Must be defined before the first macro below and match the full name of the host class, with
// underscores for the dots, since JNI looks a native up by its class and method name.
#define NATIVE_CLASS kivo_qor_components_Component

// State. ------------------------------------------------------------------------------------------

SETTER(nativeSetVisibility, jint, SetVisibility)
GETTER(nativeGetVisibility, jint, GetVisibility)
GETTER(nativeIsComponentDisplayed, jboolean, IsShown)
SETTER(nativeSetEnabled, jboolean, SetEnabled)
GETTER(nativeIsEnabled, jboolean, IsEnabled)
SETTER(nativeSetSelected, jboolean, SetSelected)
GETTER(nativeIsSelected, jboolean, IsSelected)
SETTER(nativeSetPressed, jboolean, SetPressed)
GETTER(nativeIsPressed, jboolean, IsPressed)

/// Unlike nativeSetEnabled, lets a disabled text keep the focus until the next frame or key.
NATIVE(void, nativeSetEnabledKeepingFocus, jlong handle, jboolean enabled) {
    if (UIComponent* component = SELF(handle)) {
        // Goes through WindowFocus because a plain SetEnabled would not keep the focus. A jboolean
        // is a byte, so the comparison makes each value but 0 count as true.
        WindowFocus::SetEnabledKeepingFocus(*component, enabled != JNI_FALSE);
    }
}

// Clicks, gestures, sound and vibration. ----------------------------------------------------------

SETTER(nativeSetClickable, jboolean, SetClickable)
GETTER(nativeIsClickable, jboolean, IsClickable)
SETTER(nativeSetLongClickable, jboolean, SetLongClickable)
GETTER(nativeIsLongClickOn, jboolean, IsLongClickable)
// The host calls this after it has removed a click listener. The component then no longer takes the
// clicks that only this listener needed.
CALL(jboolean, nativeReleaseClicks, DropUnneededClicks, jboolean)
CALL(jboolean, nativePerformClick, PerformClick)
CALL(jboolean, nativeExecuteLongClick, PerformLongClick)
CALL(jboolean, nativeExecuteDoubleClick, PerformDoubleClick)
CALL(jboolean, nativePerformScale, PerformScale)
CALL(jboolean, nativePerformNewDrag, PerformDrag)
// Despite their names, these two natives set and return a number: the priority of the component
// when several components under a finger recognize this type of gesture.
CALL(void, nativeSetGesturePriorityCallback, SetGestureResponsePriority, jint, jint)
CALL(jint, nativeGetGesturePriorityCallback, GetGestureResponsePriority, jint)
SETTER(nativeSetDragAcceptAngle, jfloat, SetDragAcceptAngle)
GETTER(nativeGetDragAcceptAngle, jfloat, GetDragAcceptAngle)
CALL(void, nativeRequestForceForwardTouchEvent, RequestForceForwardTouchEvent, jboolean)
SETTER(nativeSetSoundEnable, jboolean, SetSoundEnable)
GETTER(nativeIsSoundEnable, jboolean, IsSoundEnable)
CALL(void, nativePlaySound, PlaySound, jint)
SETTER(nativeSetVibrationEffectEnabled, jboolean, SetVibrationEffectEnabled)
GETTER(nativeIsVibrationEffectEnabled, jboolean, IsVibrationEffectEnabled)
SETTER(nativeSetRotationSensitivity, jfloat, SetRotationSensitivity)
GETTER(nativeGetRotationSensitivity, jfloat, GetRotationSensitivity)

NATIVE(jboolean, nativeStartDragAndDrop, jlong handle, jlong shadow) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return JNI_FALSE;
    }
    DragFeedbackProvider& provider = *DelayedRefSingleton<DragFeedbackProvider>::GetInstance();
    // The provider is one shared object that StartDragAndDrop receives below, so the shadow has to
    // be in it before the drag starts.
    provider.AddDragShadow(FromHandle<UIComponent>(shadow));
    // This function does nothing when called. Its captures keep both host objects alive until the
    // drag ends, even if a listener drops them when the drag starts.
    const auto keepAlive = [source = HoldHostObject(handle), shadow = HoldHostObject(shadow)] {};
    // Such a listener may also remove the component from its window, so get the root first.
    const SharedDataPointer<UIComponent> root(component->GetSceneRoot());
    const bool taken = component->StartDragAndDrop(provider);
    // Asks the root whether a drag from this component is really running, instead of relying on
    // `taken`. The root is null if the component had none before the start. In both negative cases
    // keepAlive goes away on return, and its hold on the host objects ends with it.
    if (root && root->IsDragSource(*component)) {
        // The local keepAlive ends with this call, so it is the copy handed to the root that holds
        // the two host objects until the drag is over.
        root->CallWhenDragEnds(keepAlive);
    }
    return taken;
}

// Focus and its border. ---------------------------------------------------------------------------

SETTER(nativeSetFocusable, jint, SetFocusable)
GETTER(nativeGetFocusable, jint, GetFocusable)
GETTER(nativeIsFocusable, jboolean, IsFocusable)
SETTER(nativeSetTouchFocusable, jboolean, SetFocusableInTouchMode)
GETTER(nativeIsTouchFocusable, jboolean, IsFocusableInTouchMode)
GETTER(nativeIsFocused, jboolean, IsFocused)
GETTER(nativeHasFocus, jboolean, HasFocus)
CALL(jboolean, nativeRequestFocus, RequestFocus)
CALL(void, nativeClearFocus, ClearFocus)
GETTER(nativeFindFocus, jlong, FindFocus)
CALL(jlong, nativeFindNextFocus, FindNextFocus, jint)
CALL(jboolean, nativeFindRequestNextFocus, FindRequestNextFocus, jint)
CALL(void, nativeSetUserNextFocus, SetUserNextFocus, jint, jint)
CALL(jint, nativeGetUserNextFocus, GetUserNextFocus, jint)
SETTER(nativeSetFocusedEffect, jboolean, SetFocusedEffect)
GETTER(nativeHasFocusedEffect, jboolean, HasFocusedEffect)
SETTER(nativeSetFocusBorderEnable, jboolean, SetFocusBorderEnable)
GETTER(nativeGetFocusBorderEnable, jboolean, GetFocusBorderEnable)
SETTER(nativeSetFocusBorderWidth, jint, SetFocusBorderWidth)
GETTER(nativeGetFocusBorderWidth, jint, GetFocusBorderWidth)
SETTER(nativeSetFocusBorderPadding, jint, SetFocusBorderPadding)
GETTER(nativeGetFocusBorderPadding, jint, GetFocusBorderPadding)
CALL(void, nativeShowFocusBorder, ShowFocusBorder)
CALL(void, nativeHideFocusBorder, ClearFocusBorder)

// If a component has no host object, the host goes up with this getter to the nearest parent that
// has one.
GETTER(nativeGetParent, jlong, GetParent)

// The host calls the pending focus "coming".

NATIVE(void, nativeClearComingFocus, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        // There may be no WindowFocus for this component. Then there are no remembered places to
        // remove, but the two steps below still run.
        if (WindowFocus* windowFocus = WindowFocus::Of(*component)) {
            windowFocus->RemovePlacesIn(*component);  // so that the focus does not come back
        }
        // The focus still to come and the focus already held are separate. ClearFocus alone would
        // leave the pending request, which could hand the focus back afterwards.
        CancelPendingFocus(*component);
        component->ClearFocus();
    }
}

// Prefers the component inside this one that is about to take the focus, and otherwise answers
// with the focus that FindFocus reports.
NATIVE(jlong, nativeFindComingFocus, jlong handle) {
    UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return 0;
    }
    // The pending component may lie elsewhere, so it has to pass the test for being within this
    // one as well as the test for its state.
    UIComponent* pending = component->FindPendingFocus();
    // A component that the running layout has attached is pending without STATE_FOCUS_PENDING. It
    // may have refused the focus, or lost it again.
    const bool isPendingHere = pending != nullptr && pending->HasState(STATE_FOCUS_PENDING) &&
                               pending->IsWithin(*component);
    // For example, if a component in another branch is pending, isPendingHere is false and the
    // host gets what FindFocus returns for this component, not the one from the other branch.
    return ToHandle(isPendingHere ? pending : component->FindFocus());
}

NATIVE(void, nativeSetFocusBorderRadii, jlong handle, jfloatArray radii) {
    UIComponent* component = SELF(handle);
    // The order of the tests matters: the message is for a null array on an existing component,
    // and ReadArray must run only with a real array. With null, the component keeps its old radii.
    if (component != nullptr &&
        RequireTrue(radii != nullptr,
                    "UIComponent jni SetFocusAnimationRadii: Set corner radii failed")) {
        component->SetFocusBorderRadii(ReadArray(env, radii));
    }
}

NATIVE(jfloatArray, nativeGetFocusBorderRadii, jlong handle) {
    const UIComponent* component = SELF(handle);
    // The host gets a new array, so writing to it does not change the component. New radii have to
    // come in through nativeSetFocusBorderRadii.
    return component != nullptr
               ? NewArray<jfloat>(env, component->GetFocusBorderRadii(), NEW_FLOATS_FAILED)
               : nullptr;
}

// Scrolling and scroll bars. ----------------------------------------------------------------------

CALL(void, nativeScrollTo, ScrollTo, jint, jint)
CALL(void, nativeScrollBy, ScrollBy, jint, jint)
GETTER(nativeGetScrollX, jint, GetScrollX)
GETTER(nativeGetScrollY, jint, GetScrollY)
GETTER(nativeGetScrollState, jint, GetScrollState)
CALL(jboolean, nativeCanScroll, CanScroll, jint)
SETTER(nativeSetAxisXScrollBarEnabled, jboolean, SetHorizontalScrollBarEnabled)
GETTER(nativeIsAxisXScrollBarEnabled, jboolean, IsHorizontalScrollBarEnabled)
SETTER(nativeSetAxisYScrollBarEnabled, jboolean, SetVerticalScrollBarEnabled)
GETTER(nativeIsAxisYScrollBarEnabled, jboolean, IsVerticalScrollBarEnabled)
SETTER(nativeSetScrollbarFadingEnabled, jboolean, SetScrollbarFadingEnabled)
GETTER(nativeIsScrollbarFadingOn, jboolean, IsScrollbarFadingEnabled)
SETTER(nativeSetScrollbarFadingDelay, jint, SetScrollbarFadingDelay)
GETTER(nativeGetScrollbarFadingDelay, jint, GetScrollbarFadingDelay)
SETTER(nativeSetScrollbarFadingDuration, jint, SetScrollbarFadingDuration)
GETTER(nativeGetScrollbarFadingDuration, jint, GetScrollbarFadingDuration)
SETTER(nativeSetScrollbarColor, jint, SetScrollbarColor)
GETTER(nativeGetScrollbarColor, jint, GetScrollbarColor)
SETTER(nativeSetScrollbarBackgroundColor, jint, SetScrollbarBackgroundColor)
GETTER(nativeGetScrollbarBackgroundColor, jint, GetScrollbarBackgroundColor)
SETTER(nativeSetScrollbarThickness, jint, SetScrollbarThickness)
GETTER(nativeGetScrollbarThickness, jint, GetScrollbarThickness)
SETTER(nativeSetScrollbarOverlapEnabled, jboolean, SetScrollbarOverlapEnabled)
GETTER(nativeIsScrollbarOverlapEnabled, jboolean, IsScrollbarOverlapEnabled)
SETTER(nativeSetScrollbarRoundRect, jboolean, SetScrollRoundRect)
GETTER(nativeGetScrollbarRoundRect, jboolean, GetScrollbarRoundRect)
SETTER(nativeSetScrollbarRadius, jfloat, SetScrollRadius)
GETTER(nativeGetScrollbarRadius, jfloat, GetScrollbarRadius)
SETTER(nativeSetScrollbarStartAngle, jfloat, SetScrollbarStartAngle)
GETTER(nativeGetScrollbarStartAngle, jfloat, GetScrollbarStartAngle)
SETTER(nativeSetScrollbarSweepAngle, jfloat, SetScrollbarSweepAngle)
GETTER(nativeGetScrollbarSweepAngle, jfloat, GetScrollbarSweepAngle)
SETTER(nativeSetCentralScrollMode, jboolean, SetCentralScrollMode)
GETTER(nativeGetCentralScrollMode, jboolean, GetCentralScrollMode)
// The mode is the shape of the screen.
SETTER(nativeSetMode, jint, SetMode)
GETTER(nativeGetMode, jint, GetMode)
GETTER(nativeGetModeResolved, jint, GetModeInternal)
SETTER(nativeSetScrollBarMode, jint, SetScrollBarMode)
GETTER(nativeGetScrollBarMode, jint, GetScrollBarMode)

NATIVE(void, nativeSetCenterZoomFactor, jlong handle, jfloat x, jfloat y) {
    if (UIComponent* component = SELF(handle)) {
        component->SetCenterZoomFactor({x, y});
    }
}

NATIVE(jfloatArray, nativeGetCenterZoomFactor, jlong handle) {
    const UIComponent* component = SELF(handle);
    if (component == nullptr) {
        return nullptr;
    }
    const Vector2<float>& factor = component->GetCenterZoomFactor();
    // x is at index 0 and y at index 1, the order in which nativeSetCenterZoomFactor takes them: x
    // 1.5 and y 2 give {1.5, 2}.
    return NewArray<jfloat>(env, {factor.x, factor.y});
}

// Voice and gesture events. -----------------------------------------------------------------------

// `scene`, `kind`, `value` and `flag` are for the input service of a device. The engine does not
// read them.

NATIVE(void, nativeSubscribeVoiceEvent, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        // Logged only once a component has been found, as in the other natives of this section. If
        // the host made the call but the line is absent from a debug log, the handle gave no
        // component.
        LogDebug("MMI: Component Jni nativeSubscribeVoiceEvent.");
        component->SubscribeVoiceEvents();
    }
}

NATIVE(void, nativeUnsubscribeVoiceEvents, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        LogDebug("MMI: Component Jni nativeUnsubscribeVoiceEvents.");
        component->UnsubscribeVoiceEvents();
    }
}

NATIVE(void, nativeCreateVoiceEvent, jlong handle, jstring hostSpeech, jint scene, jboolean flag) {
    if (UIComponent* component = SELF(handle)) {
        // The log line uses a pointer into this string, so the string needs a name and must
        // outlive that call.
        const std::string speech = JStringToString(env, hostSpeech);
        LogDebug("MMI: Component Jni nativeCreateVoiceEvent, speech=%s", speech.c_str());
        component->CreateVoiceEvents(speech, scene, flag);
    }
}

NATIVE(void, nativeSetSynonyms, jlong handle, jobjectArray synonyms) {
    if (UIComponent* component = SELF(handle)) {
        // This test guards the log line alone. A null array still reaches the component, as an
        // empty list, so the component cannot tell null from an array without elements.
        if (synonyms != nullptr) {
            LogDebug("MMI: Component Jni nativeSetSynonyms.");
        }
        component->SetVoiceEventsSynonyms(ReadStrings(env, synonyms));
    }
}

NATIVE(void, nativeSetBadgeInfo, jlong handle, jobjectArray keys, jobjectArray values) {
    if (UIComponent* component = SELF(handle)) {
        LogDebug("MMI: Component Jni nativeSetBadgeInfo.");
        // If one of the arrays is missing, passes no badges, which the component logs and ignores.
        const bool hasBoth = keys != nullptr && values != nullptr;
        // Both lists are emptied together. With keys {"a"} and null values, the component gets two
        // empty lists rather than a key without its value.
        component->SetVoiceEventsBadges(ReadStrings(env, hasBoth ? keys : nullptr),
                                        ReadStrings(env, hasBoth ? values : nullptr));
    }
}

NATIVE(void, nativeCreateGestureEvent, jlong handle, jint kind, jint value, jboolean flag) {
    if (UIComponent* component = SELF(handle)) {
        LogDebug("MMI: Component Jni nativeCreateGestureEvent.");
        // The engine takes the flag before the value, unlike the native. The value is cut to 16
        // bits, so it must lie between -32768 and 32767 to arrive unchanged: 70000 would become
        // 4464.
        component->CreateGestureEvent(kind, flag, static_cast<int16_t>(value));
    }
}

NATIVE(void, nativeSubscribeGestureEvent, jlong handle) {
    if (UIComponent* component = SELF(handle)) {
        LogDebug("MMI: Component Jni nativeSubscribeGestureEvent.");
        component->SubscribeGestureEvents();
    }
}

CALL(void, nativeUnsubscribeGestureEvents, UnsubscribeGestureEvents)

// Accessibility. ----------------------------------------------------------------------------------

SETTER(nativeSetAccessibility, jint, SetAccessibility)
GETTER(nativeGetAccessibility, jint, GetAccessibility)
SETTER(nativeSetBarrierfreeDescription, jstring, SetBarrierfreeDescription)
GETTER(nativeGetBarrierfreeDescription, jstring, GetBarrierfreeDescription)
CALL(void, nativeAnnounceAccessibility, AnnounceAccessibility, jstring)

NATIVE(void, nativeNotifyAccessibility, jlong handle, jint type) {
    if (UIComponent* component = SELF(handle)) {
        // The host has no say in `force`: this native sends each event unforced, whatever its
        // type.
        component->SendBarrierfreeEvent(type, /*force=*/false);
    }
}
