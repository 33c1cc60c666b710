/*
 * Turns the input that the host reports into touch, key, rotation and mouse events of the engine,
 * and passes each to the window behind the handle. Touch and keyboard calls bring flat arrays,
 * whose slots the enums name; key and rotation calls bring a host object, which is asked through
 * its getters; the wheel call brings plain numbers. Without a window or a required array, a
 * function returns false and dispatches nothing. Otherwise, the host gets the window's own answer.
 */
#include <algorithm>

#include "base/clock.h"
#include "base/trace.h"
#include "kivo_qor_window_wmc_QOREngineAdapter.h"
#include "qor/event/key_event.h"
#include "qor/event/mouse_event.h"
#include "qor/event/rotation_event.h"
#include "qor/event/touch_event.h"
#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorwindow/qor_window.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<QORWindow> SELF;

// Indexes into the arrays that the host passes.
enum TouchInfo { CHANGED_POINTER, TOUCH_TYPE, TOUCH_PHASE, TOUCH_INFO_SIZE };
// The floats of all pointers follow one another, three for each: the second pointer has its x at
// index 3 and its id at index 5.
enum PointerInfo { POINTER_X, POINTER_Y, POINTER_ID, POINTER_INFO_SIZE };
enum KeyInfo { ACTION, CODE, SOURCE, INPUT_DEVICE, SHIFT, CTRL, ALT, META, TYPED, KEY_INFO_SIZE };
// As in the enums above, the last name is the number of slots. It sizes the local array that is
// filled from the host's, so a new slot must go before it.
enum KeyTimes { DOWN_DURATION, OCCURRED_TIME, KEY_TIMES_SIZE };

/// The zoom factor of one wheel step with Ctrl.
constexpr double ZOOM_PER_STEP = 1.05;

/// Converts a number of the host. The valid ones run from 0 to the one before `invalid`; for any
/// other, returns `invalid`.
template <typename T>
T ValidOr(jint number, T invalid) {
    // The range is checked before the cast. An enumerator added after `invalid` would never be
    // returned, so new ones must go before it.
    return number >= 0 && number < static_cast<jint>(invalid) ? static_cast<T>(number) : invalid;
}

// Some log lines for touches name nativeDispatchKeyEvent. They stay as they are, because tools read
// the log.

void ReadPointers(JNIEnv* env, jfloatArray array, TouchEvent& event) {
    const std::vector<jfloat> values = ReadArray(env, array);
    // The division drops an incomplete pointer at the end: 7 floats give 2 pointers. The minimum
    // drops those for which the event has no room.
    event.pointerCount =
        std::min(static_cast<int32_t>(values.size() / POINTER_INFO_SIZE), TouchEvent::MAX_POINTERS);
    for (int i = 0; i < event.pointerCount; ++i) {
        const jfloat* pointer = &values[i * POINTER_INFO_SIZE];
        event.pointers[i].position = {pointer[POINTER_X], pointer[POINTER_Y]};
        // The id shares a float array with the coordinates. A float holds each whole number
        // exactly only up to 16777216.
        event.pointers[i].id = TruncToInt(pointer[POINTER_ID]);
    }
    if (event.pointerCount > 0) {
        LogDebug("NativeDispatchKeyEvent call GetTouchEventPointersInfo, pointerCount:%d",
                 event.pointerCount);
    }
    // This is the first pointer in the array, which need not be the changed one. Without pointers,
    // it is what a new event has in slot 0.
    event.position = event.pointers[0].position;
}

// `info` must hold TOUCH_INFO_SIZE numbers, as its length is not checked here.
TouchEvent GetEventInfo(JNIEnv* env, const jint* info, jfloatArray pointers) {
    const FunctionTrace trace("QORWindowJni::GetEventInfo");
    TouchEvent event;
    event.actionIndex = info[CHANGED_POINTER];
    // The host's array has no time, so the event gets the moment at which it is read here.
    event.time = SteadyClock::NowNs();
    LogDebug("NativeDispatchTouchEvent call GetTouchEventType, eventtype:%d", info[TOUCH_TYPE]);
    // An unknown type does not stop the event: it still goes to the window, as IGNORED.
    event.action = ValidOr(info[TOUCH_TYPE], TouchAction::IGNORED);
    LogDebug("NativeDispatchKeyEvent call GetTouchPhase, touchphase:%d", info[TOUCH_PHASE]);
    event.phase = ValidOr(info[TOUCH_PHASE], TouchEvent::PHASE_NONE);
    ReadPointers(env, pointers, event);
    return event;
}

/// Calls a getter of the host's event. Returns false or -1 if the getter is missing or throws.
template <typename Result>
Result CallGetter(JNIEnv* env, jobject event, const char* getter, const char* signature) {
    return JniJavaCaller(env, event, getter, signature).Call<Result>(event);
}

std::wstring GetDeviceId(JNIEnv* env, jobject event) {
    // At its end, this HostCall releases the host's string, but not the objects that a running
    // listener of the host still uses.
    const HostCall host(HostCall::KEEP_FOUND_OBJECTS);
    const JniJavaCaller getter(env, event, "getDeviceId", "()Ljava/lang/String;");
    // The text is converted while `host` still exists. Its end releases the host's string, so the
    // conversion must not move behind it.
    return JStringToWString(env, host ? getter.CallIn<jstring>(host, event) : nullptr);
}

MultimodalEventImpl GetMultimodalEvent(JNIEnv* env, jobject event) {
    return {CallGetter<jint>(env, event, "getSourceDevice", "()I"), GetDeviceId(env, event),
            CallGetter<jint>(env, event, "getInputDeviceId", "()I"),
            CallGetter<uint64_t>(env, event, "getOccurredTime", "()J")};
}

}  // namespace

#define NATIVE_CLASS kivo_qor_window_wmc_QOREngineAdapter

NATIVE(jboolean, nativeDispatchTouchEvent, jlong handle, jlong hostEvent, jintArray infoArray,
       jfloatArray pointers) {
    QORWindow* window = SELF(handle);
    jint info[TOUCH_INFO_SIZE];
    // `info` has no values until ReadFirstElements succeeds, so a failure must end the call before
    // anything reads them.
    if (window == nullptr || !ReadFirstElements(env, infoArray, info)) {
        return JNI_FALSE;
    }
    TouchEvent event = GetEventInfo(env, info, pointers);
    event.hostTouchEvent = hostEvent;
    return window->DispatchTouchEvent(event);
}

// Modifier keys and the typed character are not asked for here. They stay as KeyEvent::obtain sets
// them, unlike in nativeDispatchKeyboardEvent.
NATIVE(jboolean, nativeDispatchKeyEvent, jlong handle, jobject event) {
    QORWindow* window = SELF(handle);
    if (window == nullptr) {
        return JNI_FALSE;
    }
    // If the getter is missing or throws, this is false, and the event counts as KEY_UP.
    const bool down = CallGetter<bool>(env, event, "isKeyDown", "()Z");
    const auto keyCode = CallGetter<jint>(env, event, "getKeyCode", "()I");
    const auto duration = CallGetter<uint64_t>(env, event, "getKeyDownDuration", "()J");
    const MultimodalEventImpl origin = GetMultimodalEvent(env, event);
    return window->DispatchKeyEvent(KeyEvent::obtain(
        down ? KeyEvent::KEY_DOWN : KeyEvent::KEY_UP, keyCode, duration, origin.sourceDevice,
        origin.deviceId, origin.inputDeviceId, origin.occurredTime));
}

NATIVE(jboolean, nativeDispatchKeyboardEvent, jlong handle, jlong hostEvent, jintArray infoArray,
       jlongArray timesArray, jobjectArray deviceIds) {
    QORWindow* window = SELF(handle);
    jint info[KEY_INFO_SIZE];
    jlong times[KEY_TIMES_SIZE];
    // The checks run from left to right and stop at the first failure. The last one makes sure
    // that element 0 of `deviceIds` can be fetched below; an empty array would cause an exception
    // there.
    if (window == nullptr || !ReadFirstElements(env, infoArray, info) ||
        !ReadFirstElements(env, timesArray, times) || !HasElements(env, deviceIds, /*count=*/1)) {
        return JNI_FALSE;
    }
    // The holder must outlive the call of KeyEvent::obtain, whose argument is converted from the
    // string it holds.
    const JobjHolder deviceId(env, env->GetObjectArrayElement(deviceIds, 0));
    KeyEvent event = KeyEvent::obtain(info[ACTION], info[CODE], times[DOWN_DURATION], info[SOURCE],
                                      JStringToWString(env, static_cast<jstring>(deviceId.Get())),
                                      info[INPUT_DEVICE], times[OCCURRED_TIME]);
    // The flags come as numbers, and any number but 0 means that the key is held.
    event.shift = info[SHIFT] != 0;
    event.ctrl = info[CTRL] != 0;
    event.alt = info[ALT] != 0;
    event.meta = info[META] != 0;
    event.character = info[TYPED];
    event.hostKeyEvent = hostEvent;
    return window->DispatchKeyEvent(event);
}

NATIVE(jboolean, nativeDispatchRotationEvent, jlong handle, jobject event) {
    QORWindow* window = SELF(handle);
    // The getters below are called on `event`, so null is turned away first.
    if (window == nullptr ||
        !RequireTrue(event != nullptr, "NativeDispatchRotationEvent: jEvent is nullptr")) {
        return JNI_FALSE;
    }
    const auto value = CallGetter<float>(env, event, "getRotationValue", "()F");
    const MultimodalEventImpl origin = GetMultimodalEvent(env, event);
    return window->DispatchRotationEvent(RotationEvent::obtain(
        value, origin.sourceDevice, origin.deviceId, origin.inputDeviceId, origin.occurredTime));
}

NATIVE(jboolean, nativeDispatchWheelEvent, jlong handle, jfloat x, jfloat y, jfloat scrollX,
       jfloat scrollY) {
    QORWindow* window = SELF(handle);
    if (window == nullptr) {
        return JNI_FALSE;
    }
    // The host passes only the position and the scroll amounts, so the origin of the event is
    // filled with fixed values.
    MouseEvent event(SourceDevice::MOUSE, /*deviceId=*/L"", /*inputDeviceId=*/0,
                     /*occurredTime=*/0);
    event.position = {x, y};
    event.scrollX = scrollX;
    event.scrollY = scrollY;
    // Set for each wheel event, with or without Ctrl, because this call does not tell which keys
    // are held.
    event.zoomPerStep = ZOOM_PER_STEP;
    return window->DispatchMouseEvent(event);
}
