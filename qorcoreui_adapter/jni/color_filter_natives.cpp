/*
 * Creates Skia blend color filters for the host and releases them again, with one reference held
 * through each handle.
 */
#include "include/core/SkColorFilter.h"
#include "kivo_qor_render_ColorFilter.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_render_ColorFilter

STATIC_NATIVE(jlong, nativeGetBlendModeColorFilterHandle, jint color, jint mode) {
    sk_sp<SkColorFilter> filter;
    if (HostValues::IsBlendMode(mode)) {
        filter = SkColorFilters::Blend(color, static_cast<SkBlendMode>(mode));
    }
    // release() gives up the pointer without lowering its count, so the host's reference lives
    // until nativeColorFilterRelease. An invalid mode arrives here as null.
    return ToHandle(filter.release(), "ColorFilter jni GetBlendModeColorFilterHandle: failed");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_ColorFilter_00024ColorFilterCleaner

STATIC_NATIVE(void, nativeColorFilterRelease, jlong handle) {
    SkColorFilter* filter = nullptr;
    if (RequireObject(handle, filter, "ColorFilter jni: SkColorFilter is nullptr")) {
        filter->unref();  // paints with this filter hold references of their own
    }
}
