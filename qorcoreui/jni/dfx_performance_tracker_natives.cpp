#include "base/trace.h"
#include "kivo_qor_utils_DFXPerformanceTracker.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_utils_DFXPerformanceTracker

// Like all markers in base/trace.h, these have no effect in the usual build.

STATIC_NATIVE(void, nativeDfxBegin, jstring name) {
    DelayedRefSingleton<DfxPerformanceTracker>::GetInstance()->Begin(JStringToString(env, name));
}

STATIC_NATIVE(void, nativeDfxEnd, jstring name) {
    DelayedRefSingleton<DfxPerformanceTracker>::GetInstance()->End(JStringToString(env, name));
}
