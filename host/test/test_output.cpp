// Natives of the class TestOutput: an output for windows, and the functions of a window that the
// host calls by their names.

#include <dlfcn.h>
#include <jni.h>

#include <future>
#include <vector>

#include "base/time_stamp_logger.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "qorwindow/qor_window.h"

using namespace KIVO::QOR;

namespace {

std::vector<jint> g_frame;  // the rectangle of the last frame, and the pixel at its corner

void ReceivePixels(const uint8_t* pixels, int surfaceWidth, int, int x, int y, int width,
                   int height) {
    g_frame = {x, y, width, height, reinterpret_cast<const jint*>(pixels)[y * surfaceWidth + x]};
}

/// Calls a function that the window's library exports, but that is no native of a class.
template <typename... Arguments>
void CallByName(const char* name, JNIEnv* env, jobject self, jlong window, Arguments... arguments) {
    void* library = dlopen("libqor.z.so", RTLD_NOW | RTLD_NOLOAD);
    using Function = void (*)(JNIEnv*, jobject, jlong, Arguments...);
    reinterpret_cast<Function>(dlsym(library, name))(env, self, window, arguments...);
    dlclose(library);
}

}  // namespace

extern "C" {

JNIEXPORT jlong JNICALL Java_kivo_qor_testkit_TestOutput_pixelFunction(JNIEnv*, jclass) {
    SetGlobalTimeStampLog("/dev/null");  // else windows write a log into the working directory
    return reinterpret_cast<jlong>(&ReceivePixels);
}

JNIEXPORT jintArray JNICALL Java_kivo_qor_testkit_TestOutput_takeFrame(JNIEnv* env, jclass) {
    // The render thread writes `g_frame`, so it also reads it, after the frames that are pending.
    const auto frame = std::make_shared<std::promise<std::vector<jint>>>();
    QORRendererThread::Instance()->PostDrawTask(
        [frame] { frame->set_value(std::exchange(g_frame, {})); }, /*append=*/true);
    return NintArray2JintArray(env, frame->get_future().get());
}

JNIEXPORT void JNICALL Java_kivo_qor_testkit_TestOutput_setRendering(JNIEnv* env, jclass self,
                                                                     jlong window, jboolean on) {
    CallByName(on ? "NativeStartRender" : "NativeStopRender", env, self, window);
}

JNIEXPORT void JNICALL Java_kivo_qor_testkit_TestOutput_setWindowOffset(JNIEnv* env, jclass self,
                                                                        jlong window, jint x,
                                                                        jint y) {
    CallByName("NativeSetWindowOffset", env, self, window, x, y);
}

JNIEXPORT jobject JNICALL Java_kivo_qor_testkit_TestOutput_saveAbility(JNIEnv* env, jclass self,
                                                                       jlong window,
                                                                       jobject ability) {
    CallByName("NativeSaveAbility", env, self, window, ability);
    return window != 0 ? env->NewLocalRef(reinterpret_cast<QORWindow*>(window)->GetAbility())
                       : nullptr;
}

}  // extern "C"
