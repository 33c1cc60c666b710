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
    RectT<int> dirty;
    std::vector<uint32_t> pixels;
    int width = 0;

    SkColor At(int x, int y) const { return pixels[y * width + x]; }
};

/// What a host has received. It reads as the last frame.
struct ReceivedFrames : ReceivedFrame {
    int count = 0;
    bool keepsAll = false;
    std::vector<ReceivedFrame> all;
};

/// A window, and a host that keeps its frames. With each tick the UI thread brings what is shown
/// up to date and waits until the render thread has taken it over. What is shown is up to the
/// fixtures that stand on this one: WindowFixture for layers, RootFixture for components.
class OutputFixture : public EngineFixture {
protected:
    static constexpr int SIZE = 100;
    inline static const RectT<int> WHOLE{0, 0, SIZE, SIZE};

    OutputFixture(int width, int height) : window_(&ReceivePixels, width, height, width, height) {
        host = ReceivedFrames();
        QORRendererThread::Instance()->Start([this] { target_.Init(); });
        Director().RegisterVsyncCallback(VsyncCallback::CallbackType::FRAME, frame_);
    }

    ~OutputFixture() override {
        ScaleRenderBuffer::GetInstance().scaleX = 1;
        ScaleRenderBuffer::GetInstance().scaleY = 1;
    }

    /// The steps of a frame: the first on the UI thread, the others on the render thread.
    virtual void UpdateScene() = 0;
    virtual void SyncScene() = 0;
    virtual void ProcessScene() = 0;

    RenderTarget& Output() { return target_; }

    /// For the destructor of the fixture that owns the scene.
    void StopFrames() {
        Director().UnRegisterVsyncCallback(VsyncCallback::CallbackType::FRAME, frame_);
        QORRendererThread::Instance()->Stop();
    }

    /// The next frame's rectangle, empty when the host has received nothing.
    RectT<int> Draw() {
        const int before = host.count;
        Director().ScheduleDoFrame(false);
        Tick();
        FinishDrawing();
        return host.count == before ? RectT<int>() : host.dirty;
    }

    inline static ReceivedFrames host;
    /// Whether a tick returns while its frame is still being drawn, as it does in a real window.
    bool framesOverlap_ = false;

private:
    struct Frame : VsyncCallback {
        explicit Frame(OutputFixture& window) : window(window) {}
        void OnVsync(long long) override { window.DrawFrame(); }
        OutputFixture& window;
    };

    static void ReceivePixels(const uint8_t* pixels, int width, int height, int x, int y, int w,
                              int h) {
        ++host.count;
        host.dirty = {x, y, w, h};
        host.width = width;
        const auto* first = reinterpret_cast<const uint32_t*>(pixels);
        host.pixels.assign(first, first + width * height);
        if (host.keepsAll) {
            host.all.push_back(host);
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
            false);
        synced.get_future().wait();
        if (!framesOverlap_) {
            FinishDrawing();
        }
    }

    NativeWindowToJavaWin32 window_;
    RenderTarget target_{reinterpret_cast<unsigned long>(&window_)};
    std::shared_ptr<VsyncCallback> frame_ = std::make_shared<Frame>(*this);
};

}  // namespace KIVO::QOR
