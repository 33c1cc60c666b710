#include "kivo_qor_window_wmc_QOREngineAdapter.h"
#include "qor/component/ui_component_container.h"
#include "qorcoreui_adapter/jni/host_fields.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorwindow/qor_window.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<QORWindow> SELF;
// The settings of each new window: nativeCreate has no parameters for them.
constexpr float DENSITY = 3;
constexpr int WINDOW_TYPE = 0;

/// Returns the engine's container of a host object, or null if `env` or `container` is null.
UIComponentContainer* ContainerOf(JNIEnv* env, jobject container) {
    static InheritedField pointer("mNativeComponentPtr", "J");
    return env != nullptr ? FromHandle<UIComponentContainer>(pointer.ReadHandle(env, container))
                          : nullptr;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_window_wmc_QOREngineAdapter

NATIVE(jlong, nativeCreate) {
    return ToHandle(new QORWindow(DENSITY, WINDOW_TYPE));
}

NATIVE(void, nativeDestroy, jlong handle) {
    QORWindow::Destroy(SELF(handle));
}

NATIVE(void, nativeSetContentLayout, jlong handle, jobject container) {
    QORWindow* window = SELF(handle);
    UIComponentContainer* content = ContainerOf(env, container);
    if (window == nullptr || content == nullptr) {
        return;
    }
    window->SetJavaWindow(hostSelf);
    window->SetContentLayout(content);
    window->NotifyUIFinish();
}

NATIVE(void, nativePreSetContentLayout, jlong handle, jobject container, jint width, jint height) {
    if (QORWindow* window = SELF(handle)) {
        window->SetPreContentLayout(ContainerOf(env, container), width, height);
    }
}

NATIVE(jboolean, nativeLoad, jlong handle, jobject /*surface*/, jint width, jint height) {
    QORWindow* window = SELF(handle);
    return window != nullptr && window->LoadAndDraw(width, height);
}

SETTER(nativeSaveFlag, jint, SaveFlag)
CALL(void, nativeSetBackgroundColor, SetBackgroundColor, jint, jint, jint)
CALL(void, nativeSetDefaultFocusBorderParams, SetDefaultFocusBorderParams, jint, jint)

NATIVE(void, nativeSetTransparent, jlong handle, jint transparent) {
    if (QORWindow* window = SELF(handle)) {
        window->SetWindowTransparent(transparent > 0);
    }
}

NATIVE(void, nativeCreateOutputMultiplatformBuffer, jlong handle, jlong function, jint width,
       jint height, jint bufferWidth, jint bufferHeight) {
    if (QORWindow* window = SELF(handle)) {
        window->CreateOutput(reinterpret_cast<QORWindow::PixelFunction>(function), width, height,
                             bufferWidth, bufferHeight);
    }
}

NATIVE(jboolean, nativeDraw, jlong handle) {
    QORWindow* window = SELF(handle);
    if (window == nullptr) {
        return JNI_FALSE;
    }
    window->DoTraverseHierarchy();
    window->Draw();
    return JNI_TRUE;  // even if the window could not draw: callers may rely on it
}

// Functions that belong to no host class. The host finds them by their names.

extern "C" JNIEXPORT void NativeStartRender(JNIEnv* env, jobject hostSelf, jlong handle) {
    if (QORWindow* window = SELF(handle)) {
        // Without `env`, the host's object is not kept alive: hosts may rely on this.
        window->StartRender(env != nullptr ? hostSelf : nullptr);
    }
}

extern "C" JNIEXPORT void NativeStopRender(JNIEnv*, jobject, jlong handle) {
    if (QORWindow* window = SELF(handle)) {
        window->StopRender();
    }
}

extern "C" JNIEXPORT void NativeSetWindowOffset(JNIEnv*, jobject, jlong handle, jint x, jint y) {
    if (QORWindow* window = SELF(handle)) {
        window->SetWindowOffset(x, y);
    }
}

extern "C" JNIEXPORT void NativeSaveAbility(JNIEnv* env, jobject, jlong handle, jobject ability) {
    if (QORWindow* window = SELF(handle)) {
        window->SaveAbility(ability, env);
    }
}
