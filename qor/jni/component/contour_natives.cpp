#include "kivo_qor_utils_Contour.h"
#include "qor/element/ui_outline.h"
#include "qor/jni/callback/host_rect.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIOutLine> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_utils_Contour

STATIC_NATIVE(jlong, nativeGetContourHandle) {
    return ToHandle(new UIOutLine());
}

CALL(void, nativeSetContourRect, SetRect, jint, jint, jint, jint)
// The host calls a rounded rectangle an "encompass rect". The last argument is its radius.
CALL(void, nativeSetContourEncompassRect, SetRoundRect, jint, jint, jint, jint, jfloat)
CALL(void, nativeSetOval, SetOval, jint, jint, jint, jint)
CALL(void, nativeTranslate, Offset, jint, jint)
CALL(void, nativeClear, SetEmpty)
GETTER(nativeIsEmpty, jboolean, IsEmpty)
GETTER(nativeGetRadius, jfloat, GetRadius)
SETTER(nativeSetAlpha, jint, SetAlpha)
GETTER(nativeGetAlpha, jint, GetAlpha)
SETTER(nativeSetContourColor, jint, SetColor)
GETTER(nativeGetContourColor, jint, GetColor)

STATIC_NATIVE(void, nativeSetConvexPath, jlong handle, jlong path) {
    UIOutLine* contour = SELF(handle);
    if (contour == nullptr) {
        return;
    }
    if (path == 0) {
        contour->SetEmpty();
        return;
    }
    contour->SetConvexPath(
        std::unique_ptr<QORPath>(QORPath::CloneQORPath(*FromHandle<QORPath>(path))));
}

STATIC_NATIVE(void, nativeSet, jlong handle, jlong source) {
    UIOutLine* contour = nullptr;
    UIOutLine* other = nullptr;
    if (SELF.Find(handle, contour) && SELF.Find(source, other)) {
        contour->Set(*other);
    }
}

STATIC_NATIVE(jboolean, nativeGetRect, jlong handle, jobject out) {
    return CopyRectToHost(env, SELF(handle), &UIOutLine::GetRect, out);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_utils_Contour_00024ContourCleaner

STATIC_NATIVE(void, nativeContourRelease, jlong handle) {
    delete SELF(handle);
}
