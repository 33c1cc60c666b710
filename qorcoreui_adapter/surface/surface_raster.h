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
    /// As large as the window, which must outlive the surface. The first frame sends all of it.
    explicit SurfaceRaster(NativeWindow& window);

    /// Makes the pixels, transparent, in place of any earlier ones; canvases handed out before draw
    /// on the new ones. When memory is short, or the size is no size for a picture, there is
    /// nothing to draw on and nothing is sent.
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
