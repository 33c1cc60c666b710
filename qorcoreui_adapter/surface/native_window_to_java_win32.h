#pragma once

#include "qorcoreui_adapter/surface/native_window.h"

namespace KIVO::QOR {

/// Hands frames to a function of the host.
class NativeWindowToJavaWin32 : public NativeWindow {
public:
    /// Receives all pixels, `width` x `height` with 4 bytes each and no padding, and the rectangle
    /// that has changed.
    using PixelFunction = void (*)(const uint8_t* pixels, int width, int height, int x, int y,
                                   int w, int h);

    /// Nothing beyond the output size is sent. It is no larger than the surface.
    NativeWindowToJavaWin32(PixelFunction function, int surfaceWidth, int surfaceHeight,
                            int outputWidth, int outputHeight);

    int GetWidth() const override { return surfaceWidth_; }
    int GetHeight() const override { return surfaceHeight_; }
    void SwapBuffers(const uint8_t* pixels, int width, int height, int x, int y, int w,
                     int h) override;
    void SetPartial() override { partial_ = true; }

private:
    bool partial_ = false;
    PixelFunction function_;
    int surfaceWidth_;
    int surfaceHeight_;
    int outputWidth_;
    int outputHeight_;
};

}  // namespace KIVO::QOR
