#pragma once

#include <cstdint>

#include "qorcoreui/scene/render_target.h"
#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"

namespace KIVO::QOR::Bench {

/// The output of a window of `width` by `height` pixels. Passes each frame to `receive`.
struct Output {
    Output(int width, int height, NativeWindowToJavaWin32::PixelFunction receive = &Discard)
        : window(receive, /*surfaceWidth=*/width, /*surfaceHeight=*/height, /*outputWidth=*/width,
                 /*outputHeight=*/height) {
        target.Init();
    }

    /// Does what the render thread does for a frame, on the calling thread. The render target of
    /// `scene` must be `target`.
    template <typename Scene>
    void Render(Scene& scene) {
        scene.Sync();
        target.SaveFrameDirty();
        target.BeginFrame();
        scene.Process();
        target.RenderFrame();
        target.SwapBuffer();
    }

    static void Discard(const uint8_t*, int, int, int, int, int, int) {}

    NativeWindowToJavaWin32 window;
    RenderTarget target{reinterpret_cast<unsigned long>(&window)};
};

}  // namespace KIVO::QOR::Bench
