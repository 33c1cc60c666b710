// Natives of the class Hand, which tests an application and sets its clocks.
#include <chrono>

#include "base/clock.h"
#include "base/system_clock.h"
#include "kivo_qor_desktop_Hand.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

#define NATIVE_CLASS kivo_qor_desktop_Hand

// Sets both clocks to the same time, which the system clock counts from the beginning of 1970.
STATIC_NATIVE(void, nativeSetClocks, jlong nanoseconds) {
    SteadyClock::Set(nanoseconds);
    SystemClock::Set(SystemClock::TimePoint(std::chrono::microseconds(nanoseconds / 1000)));
}

}  // namespace KIVO::QOR
