#include "kivo_qor_components_CornerMark.h"
#include "qor/component/ui_corner_mark.h"
#include "qor/element/element.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

constexpr Receiver<UICornerMark> SELF;

#define NATIVE_CLASS kivo_qor_components_CornerMark

STATIC_NATIVE(jlong, nativeGetCornerMarkHandle) {
    return ToHandle(new UICornerMark());
}

SETTER(nativeSetText, jstring, SetText)
GETTER(nativeGetText, jstring, GetText)
SETTER(nativeSetElement, jlong, SetElement)
SETTER(nativeSetWidth, jint, SetWidth)
GETTER(nativeGetWidth, jint, GetWidth)
SETTER(nativeSetHeight, jint, SetHeight)
GETTER(nativeGetHeight, jint, GetHeight)
SETTER(nativeSetTextSize, jint, SetTextSize)
GETTER(nativeGetTextSize, jint, GetTextSize)
SETTER(nativeSetTextColor, jint, SetTextColor)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_CornerMark_00024CornerMarkCleaner

STATIC_NATIVE(void, nativeCornerMarkRelease, jlong handle) {
    if (UICornerMark* mark = SELF(handle)) {
        ReleaseOnUiThread(mark);
    }
}
