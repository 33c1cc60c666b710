/*
 * Creates blur, emboss and table mask filters for the Java class MaskFilter, and deletes them for
 * its cleaner. A new filter leaves as a jlong handle, and nativeMaskFilterRelease takes that
 * handle back. Array arguments are first copied into local arrays of fixed size.
 */
#include "kivo_qor_render_MaskFilter.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_mask_filter.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_render_MaskFilter

STATIC_NATIVE(jlong, nativeGetBlurMaskFilterHandle, jint style, jfloat radius) {
    return ToHandle(
        Render::CreateSkiaBlurMaskFilter(radius, static_cast<QORMaskFilter::Blur>(style)),
        "MaskFilter jni GetBlurMaskFilterHandle: failed");
}

STATIC_NATIVE(jlong, nativeGetEmbossMaskFilterHandle, jfloatArray jDirection, jfloat ambient,
              jfloat specular, jfloat blurRadius) {
    if (jDirection == nullptr) {
        LogError("MaskFilter jni GetEmbossMaskFilterHandle: failed, direction is nullptr");
        return 0;
    }
    jfloat direction[3];
    // Stays null if the elements cannot be read, and ToHandle then gets null together with the
    // error message.
    QORMaskFilterSkia* filter = nullptr;
    if (ReadFirstElements(env, jDirection, direction)) {
        filter = Render::CreateSkiaEmbossMaskFilter(direction, ambient, specular, blurRadius);
    }
    return ToHandle(filter, "MaskFilter jni GetEmbossMaskFilterHandle: failed");
}

STATIC_NATIVE(jlong, nativeGetTableMaskFilterHandle, jbyteArray jTable) {
    if (jTable == nullptr) {
        LogError("MaskFilter jni GetTableMaskFilterHandle: failed, table is nullptr");
        return 0;
    }
    // One entry for each value of a byte. Java bytes are signed, so an entry of -1 is read as 255
    // through the cast below.
    jbyte table[256];
    QORMaskFilterSkia* filter = nullptr;
    if (ReadFirstElements(env, jTable, table)) {
        filter = Render::CreateSkiaTableMaskFilter(reinterpret_cast<const uint8_t*>(table));
    }
    return ToHandle(filter, "MaskFilter jni GetTableMaskFilterHandle: failed");
}

#undef NATIVE_CLASS
// JNI writes the `$` of a nested class as _00024, so this is MaskFilter$MaskFilterCleaner.
#define NATIVE_CLASS kivo_qor_render_MaskFilter_00024MaskFilterCleaner

STATIC_NATIVE(void, nativeMaskFilterRelease, jlong handle) {
    QORMaskFilterSkia* filter = nullptr;
    if (RequireObject(handle, filter, "MaskFilter jni: QORMaskFilter is nullptr")) {
        delete filter;
    }
}
