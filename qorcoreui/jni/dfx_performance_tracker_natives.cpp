#include "base/trace.h"
#include "kivo_qor_utils_DFXPerformanceTracker.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_utils_DFXPerformanceTracker

// These natives have no effect: this build has no tracer, see base/trace.h.

STATIC_NATIVE(void, nativeDfxBegin, jstring name) {
    DelayedRefSingleton<DfxPerformanceTracker>::GetInstance()->Begin(JStringToString(env, name));
}

STATIC_NATIVE(void, nativeDfxEnd, jstring name) {
    DelayedRefSingleton<DfxPerformanceTracker>::GetInstance()->End(JStringToString(env, name));
}
