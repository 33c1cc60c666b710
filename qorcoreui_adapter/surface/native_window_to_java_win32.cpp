#include "qorcoreui_adapter/surface/native_window_to_java_win32.h"

#include <algorithm>

namespace KIVO::QOR {

NativeWindowToJavaWin32::NativeWindowToJavaWin32(PixelFunction function, int surfaceWidth,
                                                 int surfaceHeight, int outputWidth,
                                                 int outputHeight)
    : function_(function),
      surfaceWidth_(surfaceWidth),
      surfaceHeight_(surfaceHeight),
      outputWidth_(outputWidth),
      outputHeight_(outputHeight) {}

void NativeWindowToJavaWin32::SwapBuffers(const uint8_t* pixels, int width, int height, int x,
                                          int y, int w, int h) {
    if (function_ == nullptr) {
        return;
    }
    const bool nothingChanged = x == 0 && y == 0 && w == 0 && h == 0;
    if (nothingChanged && hostLacksPart_) {
        function_(pixels, width, height, 0, 0, outputWidth_, outputHeight_);
        hostLacksPart_ = false;
        return;
    }
    w = std::min(w, outputWidth_ - x);
    h = std::min(h, outputHeight_ - y);
    if (w < 1 || h < 1) {
        return;
    }
    function_(pixels, width, height, x, y, w, h);
    // After a part of the picture, the host may lack the rest. But a rectangle that begins at the
    // left or top edge, or is as wide or as high as the output, counts as the whole picture. Hosts
    // rely on this.
    hostLacksPart_ = x != 0 && y != 0 && w != outputWidth_ && h != outputHeight_;
}

}  // namespace KIVO::QOR
