// Natives of the class Screen. The engine passes the pixels of each frame to ReceivePixels, which
// keeps the picture of the screen for the host.
#include "kivo_qor_desktop_Screen.h"

#include <algorithm>
#include <condition_variable>
#include <cstdint>
#include <future>
#include <mutex>
#include <utility>
#include <vector>

#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"

namespace KIVO::QOR {
namespace {

struct Picture {
    std::mutex mutex;
    std::condition_variable arrival;
    bool changed = false;  // since the last nativeAwaitFrame or nativeHasNewFrame
    int width = 0;
    int height = 0;
    std::vector<jint> pixels;  // row by row
};

Picture& g_picture = *new Picture();  // frames may still come while the process ends

/// Called on the render thread with a changed rectangle of the frame. After nativeSetSize, frames
/// can still have the old size, so this copies only what lies in the picture.
void ReceivePixels(const uint8_t* pixels, int surfaceWidth, int /*surfaceHeight*/, int x, int y,
                   int width, int height) {
    const std::lock_guard lock(g_picture.mutex);
    const int copiedWidth = std::min(width, g_picture.width - x);
    for (int row = y; copiedWidth > 0 && row < std::min(y + height, g_picture.height); ++row) {
        std::copy_n(reinterpret_cast<const jint*>(pixels) + row * surfaceWidth + x, copiedWidth,
                    &g_picture.pixels[row * g_picture.width + x]);
    }
    g_picture.changed = true;
    g_picture.arrival.notify_all();
}

}  // namespace

#define NATIVE_CLASS kivo_qor_desktop_Screen

// Returns the address of ReceivePixels. Screen gives it to the engine with each new output.
STATIC_NATIVE(jlong, nativeGetPixelFunction) {
    return reinterpret_cast<jlong>(&ReceivePixels);
}

STATIC_NATIVE(void, nativeSetSize, jint width, jint height) {
    const std::lock_guard lock(g_picture.mutex);
    std::vector<jint> pixels(static_cast<size_t>(width) * height);
    for (int row = 0; row < std::min(height, g_picture.height); ++row) {
        std::copy_n(&g_picture.pixels[row * g_picture.width], std::min(width, g_picture.width),
                    &pixels[row * width]);
    }
    g_picture.width = width;
    g_picture.height = height;
    g_picture.pixels = std::move(pixels);
}

// The engine takes the event objects of the host as global references. Screen makes one for each
// touch event with nativeHold, and deletes it with nativeLetGo afterwards.
STATIC_NATIVE(jlong, nativeHold, jobject event) {
    return reinterpret_cast<jlong>(env->NewGlobalRef(event));
}

STATIC_NATIVE(void, nativeLetGo, jlong event) {
    env->DeleteGlobalRef(reinterpret_cast<jobject>(event));
}

STATIC_NATIVE(void, nativeAwaitFrame) {
    std::unique_lock lock(g_picture.mutex);
    g_picture.arrival.wait(lock, [] { return g_picture.changed; });
    g_picture.changed = false;
}

STATIC_NATIVE(jboolean, nativeHasNewFrame) {
    const std::lock_guard lock(g_picture.mutex);
    return std::exchange(g_picture.changed, false);
}

STATIC_NATIVE(void, nativeFinishDrawing) {
    const auto done = std::make_shared<std::promise<void>>();
    QORRendererThread::Instance()->PostDrawTask([done] { done->set_value(); }, /*append=*/true);
    done->get_future().wait();
}

STATIC_NATIVE(void, nativeRead, jintArray pixels) {
    const std::lock_guard lock(g_picture.mutex);
    env->SetIntArrayRegion(pixels, 0, static_cast<jsize>(g_picture.pixels.size()),
                           g_picture.pixels.data());
}

STATIC_NATIVE(void, nativeWipe) {
    const std::lock_guard lock(g_picture.mutex);
    std::fill(g_picture.pixels.begin(), g_picture.pixels.end(), 0);
}

}  // namespace KIVO::QOR
