#pragma once

#include <sys/mman.h>

#include <cstddef>
#include <cstdint>
#include <memory>

#include "include/core/SkSurface.h"
#include "qorcoreui_adapter/canvas/skia_canvas.h"
#include "qorcoreui_adapter/surface/native_window.h"
#include "qorcoreui_adapter/surface/surface.h"

namespace KIVO::QOR {

/// A surface in memory. Its pixels are premultiplied, with the bytes blue, green, red and alpha.
/// There is no padding between rows.
class SurfaceRaster : public Surface {
public:
    /// The surface gets the size of the window, which must outlive it. It has no pixels until
    /// CreateRasterSurface is called.
    explicit SurfaceRaster(NativeWindow& window);

    /// Creates transparent pixels, and frees any earlier ones. The canvas stays valid and draws on
    /// the new pixels. If the next frame changes nothing, it still passes the whole picture to the
    /// window.
    ///
    /// If the size is invalid or there is too little memory, this logs an error. AcquireCanvas then
    /// returns null, and SwapBuffers does nothing.
    void CreateRasterSurface();

    PlatformCanvas* AcquireCanvas() override;
    void SwapBuffers() const override;
    bool BeginFrame() override;
    void RenderFrame() override {}
    void Destroy() override;

private:
    /// Gives the memory that holds the pixels back to the system.
    struct Unmap {
        void* mapping;
        size_t size;

        void operator()(uint8_t* /*pixels*/) const { munmap(mapping, size); }
    };
    using PixelMemory = std::unique_ptr<uint8_t[], Unmap>;

    /// Returns transparent pixels, or null if the size is empty, too large or there is no memory.
    static PixelMemory AllocatePixels(const SkImageInfo& info);

    NativeWindow& window_;
    PixelMemory pixels_;
    sk_sp<SkSurface> skSurface_;
    SkiaCanvas canvas_;
};

}  // namespace KIVO::QOR
