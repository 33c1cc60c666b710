// Keeps the engine's threads at work while a virtual machine ends.

#include <jni.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <string>
#include <thread>

#include "base/text_utils.h"
#include "qor/editing/ui_input_method_wrapper.h"
#include "qorcoreui/image/image_decoder_manager.h"
#include "qorcoreui/timer/timer.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "testing/raster.h"

using namespace KIVO::QOR;
using namespace std::chrono_literals;

namespace {

std::atomic<bool> g_busy{false};  // set once the threads have been started
std::atomic<int> g_drawn{0};
std::atomic<int> g_decoded{0};

/// Draws a text on the render thread, which then calls this function again. The text is always
/// another one, so that no cache has it.
void DrawForEver() {
    const std::u16string text =  // an Arabic word, and a Latin word with a number
        u"\u0633\u0644\u0627\u0645 " + TextUtils::StringToU16("frame" + std::to_string(++g_drawn));
    QORPaint paint;
    paint.SetTextSize(8 + g_drawn % 100);
    Testing::Raster raster(64, 64);
    CanvasHolder(&raster.GetCanvas()).DrawText(paint, text, 0, 32, nullptr);  // into pixels
    CanvasHolder().DrawText(paint, text, 0, 32, nullptr);                     // into a recording
    // Texts with the focus use this object. It has to exist until the process ends.
    UIInputMethodWrapper::GetInstance()->IsAvailable();
    QORUIDirector::InstanceForThread()->ScheduleDraw(DrawForEver, /*append=*/true);
}

/// Has the picture decoded on another thread. The result comes back to the UI thread.
void Decode(const std::vector<jbyte>& picture) {
    auto task = std::make_shared<DecodeTask>(/*key=*/1);
    task->decoder = ImageDecoder::Create();
    task->decoder->SetBuffer(reinterpret_cast<const char*>(picture.data()), picture.size());
    task->info.sourceSize = task->info.targetSize = task->decoder->GetSize();
    task->callback = [](std::unique_ptr<ImageDecoder>& decoder) {
        if (decoder->GetImage() != nullptr) {
            QORUIDirector::InstanceForThread()->PostUIThread([] { ++g_decoded; });
        }
    };
    ImageDecoderManager::GetInstance()->AddDecodeTask(task);
}

/// Waits until more has been drawn and decoded. Ends the process if a thread has stopped.
void AwaitMoreWork() {
    constexpr int ROUNDS = 50;
    const int drawn = g_drawn + ROUNDS;
    const int decoded = g_decoded + ROUNDS;
    const auto giveUp = std::chrono::steady_clock::now() + 30s;
    while (g_drawn < drawn || g_decoded < decoded) {
        if (std::chrono::steady_clock::now() > giveUp) {
            std::fputs("a thread of the engine has stopped\n", stderr);
            _exit(1);
        }
        std::this_thread::sleep_for(1ms);
    }
}

/// Runs after the static destructors of all libraries, and lets the threads work for a while. If a
/// library has destroyed an object too early, they use it now, and the process crashes. Without
/// this function, the process would end too soon for that.
[[gnu::destructor]] void DelayTheEnd() {
    if (g_busy) {
        AwaitMoreWork();
    }
}

}  // namespace

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_ExitTest_startThreads(JNIEnv* env, jclass,
                                                                      jbyteArray picture) {
    QORRendererThread::Instance()->Start(/*onStart=*/{});
    QORUIDirector::InstanceForThread()->ScheduleDraw(DrawForEver, /*append=*/true);

    // The timers are never deleted, so that they run until the process ends. The first one calls
    // back on this thread, the UI thread.
    auto* decodes = new Timer(1ms, /*callback=*/nullptr, Timer::FOREVER);
    decodes->SetCurrentThreadCallback([bytes = ReadArray(env, picture)] { Decode(bytes); });
    decodes->Start();

    // The virtual machine ends while this timer's thread calls it. Such a call never returns.
    (new Timer(
         1ms, [] { const HostCall host; }, Timer::FOREVER))
        ->Start();
    g_busy = true;
}

extern "C" JNIEXPORT void JNICALL Java_kivo_qor_ExitTest_awaitWork(JNIEnv*, jclass) {
    AwaitMoreWork();
}
