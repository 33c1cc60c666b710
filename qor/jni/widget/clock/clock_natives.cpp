#include "kivo_qor_components_Clock.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/widget/clock/ui_clock_proxy.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIClockProxy> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Clock

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIClockProxy());
}

SETTER(nativeSetFormat12Hour, jstring, SetFormat12Hour)
GETTER(nativeGetFormat12Hour, jstring, GetFormat12Hour)
SETTER(nativeSetFormat24Hour, jstring, SetFormat24Hour)
GETTER(nativeGetFormat24Hour, jstring, GetFormat24Hour)
SETTER(nativeSetSystemTimeFormat12Hour, jstring, SetSystemFormat12Hour)
SETTER(nativeSetSystemTimeFormat24Hour, jstring, SetSystemFormat24Hour)
GETTER(nativeGetCurrentTimeFormat, jstring, GetCurrentFormat)
SETTER(nativeSetTimeZone, jstring, SetTimeZone)
GETTER(nativeGetTimeZone, jstring, GetTimeZone)
SETTER(nativeSetTime, jlong, SetTime)
GETTER(nativeGetTime, jlong, GetTime)
SETTER(nativeSet24HourModeEnabled, jboolean, Set24HourModeEnabled)
GETTER(nativeIs24HourModeEnabled, jboolean, Is24HourModeEnabled)
SETTER(nativeSetTimeFormat, jint, SetTimeFormat)
GETTER(nativeGetTimeFormat, jint, GetTimeFormat)
LISTENER(nativeSetOnTimeChangedListener, SetOnTimeChangedListener, "mOnTimeChangedListener",
         "Lkivo/qor/components/Clock$OnTimeChangedListener;", "onTimeChanged",
         "(Lkivo/qor/components/Clock;J)V")

}  // namespace KIVO::QOR
