// The natives of PagesBench.java, MemoryBench.java and BenchWindow.java, which describe them.
#include <jni.h>

#include <cstdint>
#include <ctime>
#include <utility>

#include "base/clock.h"
#include "base/logger.h"
#include "base/time_stamp_logger.h"
#include "bench/bytes_in_use.h"
#include "bench/finish_drawing.h"

using namespace KIVO::QOR;

namespace {

const uint8_t* g_pixels = nullptr;  // those of the last frame
jlong g_arrivalTime = 0;            // processor time when they arrived; 0 once it has been read

jlong ProcessorTime() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return time.tv_sec * 1'000'000'000 + time.tv_nsec;
}

/// Called by the render thread with the pixels of the whole window.
void ReceivePixels(const uint8_t* pixels, int, int, int, int, int, int) {
    g_arrivalTime = ProcessorTime();
    g_pixels = pixels;
}

}  // namespace

extern "C" {

JNIEXPORT jlong JNICALL Java_BenchWindow_processorTime(JNIEnv*, jclass) {
    return ProcessorTime();
}

JNIEXPORT jlong JNICALL Java_kivo_qor_preview_PagesBench_processorTime(JNIEnv*, jclass) {
    return ProcessorTime();
}

JNIEXPORT jlong JNICALL Java_kivo_qor_preview_MemoryBench_nativeBytesInUse(JNIEnv*, jclass) {
    return static_cast<jlong>(Bench::BytesInUse());
}

JNIEXPORT jlong JNICALL Java_BenchWindow_awaitPixels(JNIEnv*, jclass) {
    Bench::FinishDrawing();
    return std::exchange(g_arrivalTime, 0);
}

JNIEXPORT void JNICALL Java_BenchWindow_readPixels(JNIEnv* env, jclass, jintArray argb) {
    env->SetIntArrayRegion(argb, 0, env->GetArrayLength(argb),
                           reinterpret_cast<const jint*>(g_pixels));
}

JNIEXPORT void JNICALL Java_BenchWindow_quietLog(JNIEnv*, jclass) {
    SetGlobalLogLevel(Logger::WARN);
    SetGlobalTimeStampLog("/dev/null");
}

JNIEXPORT jlong JNICALL Java_BenchWindow_pixelFunction(JNIEnv*, jclass) {
    return reinterpret_cast<jlong>(&ReceivePixels);
}

JNIEXPORT void JNICALL Java_BenchWindow_setClock(JNIEnv*, jclass, jlong nanoseconds) {
    SteadyClock::Set(nanoseconds);
}

}  // extern "C"
