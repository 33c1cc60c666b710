#include "kivo_qor_window_wmc_QORWindow.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorwindow/multimodal/qor_window_multi_model.h"
#include "qorwindow/qor_window.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_window_wmc_QORWindow

NATIVE(jlong, nativeInitMultimodal) {
    return ToHandle(new QORWindowMultiModel());
}

// Ignores the token: it is meant for a multimodal input service, which the desktop does not have.
NATIVE(jboolean, nativeSetWindowtoken, jobject /*token*/) {
    return JNI_TRUE;
}

// Has no effect: a window on the desktop does not store the model, which may be deleted any time.
NATIVE(void, nativeSetMultiModel, jlong window, jlong model) {
    if (window != 0 && model != 0) {
        FromHandle<QORWindow>(window)->SetMultiModel(FromHandle<QORWindowMultiModel>(model));
    }
}

NATIVE(void, nativeDestroyMultiModel, jlong model) {
    delete FromHandle<QORWindowMultiModel>(model);
}
