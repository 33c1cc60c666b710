// The preview's own library: the pixel function, and what a host sets before it starts. The natives
// are written out: no headers are made for the preview's classes.

#include <jni.h>

#include <algorithm>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <future>
#include <mutex>
#include <string_view>
#include <utility>
#include <vector>

#include "base/clock.h"
#include "base/logger.h"
#include "base/system_clock.h"
#include "base/time_stamp_logger.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

using namespace KIVO::QOR;

namespace {

// The render thread writes this and the natives read it, under the mutex. The height is not
// stored: it follows from the size of `pixels`, which holds `width` values for each row, row by
// row.
struct Picture {
    std::mutex mutex;
    std::condition_variable arrival;
    // Stays true until awaitChange or hasChanged takes it, so several frames in between count as
    // one change.
    bool changed = false;
    int width = 0;
    std::vector<jint> pixels;
};

Picture& g_picture = *new Picture();  // frames may still come while the process ends

/// On the render thread. The rectangle lies inside the output.
void ReceivePixels(const uint8_t* pixels, int surfaceWidth, int /*surfaceHeight*/, int x, int y,
                   int width, int height) {
    const std::lock_guard lock(g_picture.mutex);
    for (int row = y; row < y + height; ++row) {
        // `pixels` points to the start of the whole surface, not of the rectangle. The two sides
        // can have different row lengths: with a surface 100 wide, x = 10 and row = 2, the source
        // index is 210. Nothing is clipped here, so the rectangle must also fit the size given to
        // open.
        std::copy_n(reinterpret_cast<const jint*>(pixels) + row * surfaceWidth + x, width,
                    &g_picture.pixels[row * g_picture.width + x]);
    }
    g_picture.changed = true;
    g_picture.arrival.notify_all();
}

}  // namespace

extern "C" {

JNIEXPORT jlong JNICALL Java_kivo_qor_preview_Output_open(JNIEnv*, jclass, jint width,
                                                          jint height) {
    SetGlobalLogLevel(Logger::ERROR);
    SetGlobalTimeStampLog("/dev/null");
    g_picture.width = width;
    g_picture.pixels.resize(static_cast<size_t>(width) * height);
    return reinterpret_cast<jlong>(&ReceivePixels);
}

// Returns at once if a change has come since the last call. The flag is tested under the mutex, so
// a frame that arrives just before the wait is not missed.
JNIEXPORT void JNICALL Java_kivo_qor_preview_Output_awaitChange(JNIEnv*, jclass) {
    std::unique_lock lock(g_picture.mutex);
    g_picture.arrival.wait(lock, [] { return g_picture.changed; });
    g_picture.changed = false;
}

JNIEXPORT jboolean JNICALL Java_kivo_qor_preview_Output_hasChanged(JNIEnv*, jclass) {
    const std::lock_guard lock(g_picture.mutex);
    return std::exchange(g_picture.changed, false);
}

// The array needs room for width * height values. If it is shorter, JNI copies nothing and leaves
// an exception pending.
JNIEXPORT void JNICALL Java_kivo_qor_preview_Output_read(JNIEnv* env, jclass, jintArray pixels) {
    const std::lock_guard lock(g_picture.mutex);
    env->SetIntArrayRegion(pixels, 0, static_cast<jsize>(g_picture.pixels.size()),
                           g_picture.pixels.data());
}

// Keeps only the low 32 bits of the hash. Compare results within one process only, as std::hash
// promises no more.
JNIEXPORT jint JNICALL Java_kivo_qor_preview_Output_hash(JNIEnv*, jclass) {
    const std::lock_guard lock(g_picture.mutex);
    const auto* bytes = reinterpret_cast<const char*>(g_picture.pixels.data());
    const std::string_view picture(bytes, g_picture.pixels.size() * sizeof(jint));
    return static_cast<jint>(std::hash<std::string_view>()(picture));
}

// Leaves `changed` as it is. Frames bring only their own rectangle, so pixels that are not drawn
// again stay 0.
JNIEXPORT void JNICALL Java_kivo_qor_preview_Output_wipe(JNIEnv*, jclass) {
    const std::lock_guard lock(g_picture.mutex);
    std::fill(g_picture.pixels.begin(), g_picture.pixels.end(), 0);
}

JNIEXPORT void JNICALL Java_kivo_qor_preview_Output_finishDrawing(JNIEnv*, jclass) {
    // Shared, because a promise cannot be copied with the lambda, and because the task may still
    // be inside set_value when the wait below ends.
    const auto done = std::make_shared<std::promise<void>>();
    QORRendererThread::Instance()->PostDrawTask([done] { done->set_value(); }, true);
    done->get_future().wait();
}

JNIEXPORT void JNICALL Java_kivo_qor_preview_Output_setClock(JNIEnv*, jclass, jlong nanoseconds) {
    SteadyClock::Set(nanoseconds);
    // The division drops the rest: 1,500,999 nanoseconds become 1,500 microseconds.
    SystemClock::Set(SystemClock::TimePoint(std::chrono::microseconds(nanoseconds / 1000)));
}

JNIEXPORT jlong JNICALL Java_kivo_qor_preview_Output_getTimeOfDay(JNIEnv*, jclass) {
    return SystemClock::Now().time_since_epoch().count() / 1000;
}

JNIEXPORT void JNICALL Java_kivo_qor_preview_Output_setCallbackHelper(JNIEnv* env, jclass,
                                                                      jclass helper) {
    JobjHolder::sFindObjectMethod_ =
        env->GetStaticMethodID(helper, "find", "(J)Ljava/lang/Object;");
    JobjHolder::sReleaseLinkMethod_ = env->GetStaticMethodID(helper, "releaseLink", "()V");
    JobjHolder::sRemoveObjectMappingMethod_ =
        env->GetStaticMethodID(helper, "removeFromNative", "(J)V");
    // `helper` is a local reference, which ends with this call. The global one also keeps the
    // class loaded, without which the method IDs above would become invalid.
    JobjHolder::sJavaHelperClass_ = static_cast<jclass>(env->NewGlobalRef(helper));
}

}  // extern "C"
