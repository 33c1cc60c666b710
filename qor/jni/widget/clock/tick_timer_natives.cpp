#include <chrono>

#include "kivo_qor_components_TickTimer.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/clock/time_text.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UITickTimer> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TickTimer

STATIC_NATIVE(jlong, nativeGetTickTimerHandle) {
    return ToHandle(new UITickTimer());
}

NATIVE(void, nativeTickTimerSetBase, jlong handle, jlong milliseconds) {
    if (UITickTimer* timer = SELF(handle)) {
        // The conversion of std::chrono would overflow for a huge number.
        const std::chrono::microseconds base(MillisecondsToMicroseconds(milliseconds));
        timer->SetBase(SystemClock::TimePoint(base));
    }
}

NATIVE(jlong, nativeTickTimerGetBase, jlong handle) {
    const UITickTimer* timer = SELF(handle);
    return timer != nullptr ? timer->GetBase().time_since_epoch() / std::chrono::milliseconds(1)
                            : 0;
}

SETTER(nativeTickTimerSetFormat, jstring, SetFormat)
GETTER(nativeTickTimerGetFormat, jstring, GetFormat)
SETTER(nativeTickTimerSetCountDown, jboolean, SetCountDown)
GETTER(nativeTickTimerIsCountDown, jboolean, IsCountDown)
CALL(void, nativeTickTimerStart, Start)
CALL(void, nativeTickTimerStop, Stop)
LISTENER(nativeTickTimerSetTickCallback, SetTickListener, "mTickListener",
         "Lkivo/qor/components/TickTimer$TickListener;", "onTickTimerUpdate",
         "(Lkivo/qor/components/TickTimer;)V")
// The host's simpleDateFormat returns no text. It sets the text of the timer itself.
LISTENER(nativeSetSimpleDateFormat, SetLocalization, "mLocalization",
         "Lkivo/qor/components/TickTimer$Localization;", "simpleDateFormat", "(J)V")

}  // namespace KIVO::QOR
