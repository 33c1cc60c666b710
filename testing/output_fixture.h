#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <vector>

#include "include/core/SkColor.h"
#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"
#include "qorcoreui_adapter/thread/qor_renderer_thread.h"
#include "testing/engine_fixture.h"

namespace KIVO::QOR {

struct ReceivedFrame {
    RectT<int> dirty;  // the part that has changed
    std::vector<uint32_t> pixels;
    int width = 0;

    SkColor At(int x, int y) const { return pixels[y * width + x]; }
};

/// The frames that the host has received.
struct ReceivedFrames {
    /// Returns a pixel of the last frame.
    SkColor At(int x, int y) const { return last.At(x, y); }

    ReceivedFrame last;
    int count = 0;
    bool keepsAll = false;  // set by a test that reads `all`
    std::vector<ReceivedFrame> all;
};

/// A window whose frames a test can read in `received`. Derived fixtures add its content:
/// WindowFixture has layers, and RootFixture components.
///
/// A tick draws a frame if the engine has requested one:
/// 1. UpdateScene runs on the UI thread.
/// 2. SyncScene runs on the render thread, while the UI thread waits.
/// 3. ProcessScene draws on the render thread, which adds the frame to `received`. The UI thread
///    waits for that too, unless `framesOverlap_` is set.
class OutputFixture : public EngineFixture {
protected:
    static constexpr int SIZE = 100;
    inline static const RectT<int> WHOLE{0, 0, SIZE, SIZE};

    OutputFixture(int width, int height)
        : nativeWindow_(&ReceivePixels, width, height, width, height) {
        received = ReceivedFrames();
        QORRendererThread::Instance()->Start([this] { target_.Init(); });
        Director().RegisterVsyncCallback(VsyncCallback::CallbackType::FRAME, frame_);
    }

    ~OutputFixture() override {
        // The test may have changed the scale, which all windows share.
        ScaleRenderBuffer::GetInstance().scaleX = 1;
        ScaleRenderBuffer::GetInstance().scaleY = 1;
    }

    // The steps of a frame: the first runs on the UI thread, the others on the render thread.
    virtual void UpdateScene() = 0;
    virtual void SyncScene() = 0;
    virtual void ProcessScene() = 0;

    RenderTarget& Output() { return target_; }

    /// Stops the frames and the render thread. A derived fixture calls this in its destructor,
    /// before its scene is destroyed.
    void StopFrames() {
        Director().UnRegisterVsyncCallback(VsyncCallback::CallbackType::FRAME, frame_);
        QORRendererThread::Instance()->Stop();
    }

    /// Draws a frame. Returns the part that has changed, or an empty rectangle if the host has
    /// received nothing.
    RectT<int> Draw() {
        const int before = received.count;
        Director().ScheduleDoFrame(/*force=*/false);
        Tick();
        FinishDrawing();
        return received.count == before ? RectT<int>() : received.last.dirty;
    }

    inline static ReceivedFrames received;
    /// A test sets this to let a tick return while its frame is still being drawn, as in a real
    /// window.
    bool framesOverlap_ = false;

private:
    struct Frame : VsyncCallback {
        explicit Frame(OutputFixture& fixture) : fixture(fixture) {}
        void OnVsync(long long) override { fixture.DrawFrame(); }
        OutputFixture& fixture;
    };

    static void ReceivePixels(const uint8_t* pixels, int width, int height, int dirtyX, int dirtyY,
                              int dirtyWidth, int dirtyHeight) {
        ++received.count;
        ReceivedFrame& frame = received.last;
        frame.dirty = {dirtyX, dirtyY, dirtyWidth, dirtyHeight};
        frame.width = width;
        const auto* first = reinterpret_cast<const uint32_t*>(pixels);
        frame.pixels.assign(first, first + width * height);
        if (received.keepsAll) {
            received.all.push_back(frame);
        }
    }

    void DrawFrame() {
        UpdateScene();
        std::promise<void> synced;
        Director().ScheduleDraw(
            [&] {
                SyncScene();
                target_.SaveFrameDirty();
                synced.set_value();
                ASSERT_TRUE(target_.BeginFrame());
                ProcessScene();
                target_.RenderFrame();
                target_.SwapBuffer();
            },
            /*append=*/false);  // ahead of other tasks, since the UI thread waits for this one
        synced.get_future().wait();
        if (!framesOverlap_) {
            FinishDrawing();
        }
    }

    NativeWindowToJavaWin32 nativeWindow_;
    RenderTarget target_{reinterpret_cast<unsigned long>(&nativeWindow_)};
    std::shared_ptr<VsyncCallback> frame_ = std::make_shared<Frame>(*this);
};

}  // namespace KIVO::QOR
