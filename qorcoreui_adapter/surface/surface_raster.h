#pragma once

#include <memory>

#include "include/core/SkSurface.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/surface/native_window.h"
#include "qorcoreui_adapter/surface/surface.h"

namespace KIVO::QOR {

/// Draws into memory. Pixels are premultiplied, their bytes blue, green, red, alpha, and rows have
/// no padding.
class SurfaceRaster : public Surface {
public:
    /// As large as the window, which must outlive the surface. There are no pixels yet.
    explicit SurfaceRaster(NativeWindow& window);

    /// Makes the pixels, transparent, in place of any earlier ones; a canvas handed out before
    /// draws on the new ones. A first frame in which nothing is dirty sends all of them. When
    /// memory is short, or the size is none for a picture, there is nothing to draw on and nothing
    /// is sent.
    void CreateRasterSurface();

    PlatformCanvas* AcquireCanvas() override;
    void SwapBuffers() const override;
    bool BeginFrame() override;
    void RenderFrame() override {}
    void Destroy() override;

private:
    NativeWindow& window_;
    std::unique_ptr<uint8_t[]> pixels_;
    sk_sp<SkSurface> skSurface_;
    SkiaCanvas canvas_;
};

}  // namespace KIVO::QOR
