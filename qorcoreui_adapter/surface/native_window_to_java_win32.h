#pragma once

#include "qorcoreui_adapter/surface/native_window.h"

namespace KIVO::QOR {

/// Passes frames to a function of the host. Despite its name, it is used on every system.
class NativeWindowToJavaWin32 : public NativeWindow {
public:
    /// Receives all `width` x `height` pixels of the frame, with 4 bytes each and no padding
    /// between rows, and the rectangle (x, y, w, h) that has changed.
    using PixelFunction = void (*)(const uint8_t* pixels, int width, int height, int x, int y,
                                   int w, int h);

    /// Frames have the size of the surface. The host shows their top left part, which has the size
    /// of the output: changes outside it are not passed on. The output must not be larger than the
    /// surface.
    NativeWindowToJavaWin32(PixelFunction function, int surfaceWidth, int surfaceHeight,
                            int outputWidth, int outputHeight);

    int GetWidth() const override { return surfaceWidth_; }
    int GetHeight() const override { return surfaceHeight_; }
    void SwapBuffers(const uint8_t* pixels, int width, int height, int x, int y, int w,
                     int h) override;
    void SetHostPictureIncomplete() override { hostLacksPart_ = true; }

private:
    /// Set while the host may lack a part of the picture, see SetHostPictureIncomplete.
    bool hostLacksPart_ = false;
    PixelFunction function_;
    int surfaceWidth_;
    int surfaceHeight_;
    int outputWidth_;
    int outputHeight_;
};

}  // namespace KIVO::QOR
