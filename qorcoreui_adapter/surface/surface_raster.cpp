#include "qorcoreui_adapter/surface/surface_raster.h"

#include <limits>
#include <memory>
#include <utility>

#include "base/logger.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"

namespace KIVO::QOR {

SurfaceRaster::SurfaceRaster(NativeWindow& window)
    : Surface(window.GetWidth(), window.GetHeight()), window_(window) {}

SurfaceRaster::PixelMemory SurfaceRaster::AllocatePixels(const SkImageInfo& info) {
    const size_t size = info.computeMinByteSize();
    if (info.isEmpty() || size > std::numeric_limits<int32_t>::max()) {
        return nullptr;
    }
    // The system provides large pages much faster than thousands of small ones. That shortens the
    // time to the first frame, and each change of the window's size. The heap must not contain
    // them: it would keep them for its small blocks after the window is closed.
    constexpr size_t LARGE_PAGE = 2 * 1024 * 1024;
    const size_t pages = (size + LARGE_PAGE - 1) / LARGE_PAGE;
    size_t space = (pages + 1) * LARGE_PAGE;  // one more, because the first must be aligned
    void* start = mmap(nullptr, space, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS,
                       /*fd=*/-1, /*offset=*/0);
    if (start == MAP_FAILED) {
        return nullptr;
    }
    const Unmap unmap{start, space};
    std::align(LARGE_PAGE, pages * LARGE_PAGE, start, space);
    if (size >= LARGE_PAGE) {
        madvise(start, pages * LARGE_PAGE, MADV_HUGEPAGE);  // a hint, which may fail
    }
    return PixelMemory(static_cast<uint8_t*>(start), unmap);
}

void SurfaceRaster::CreateRasterSurface() {
    LogDebug("SurfaceRaster::CreateRasterSurface");
    Destroy();
    const SkImageInfo info = SkImageInfo::MakeN32Premul(width_, height_);
    pixels_ = AllocatePixels(info);
    if (pixels_ == nullptr) {
        LogError("SurfaceRaster, no memory for %d x %d pixels", width_, height_);
        return;
    }
    skSurface_ = SkSurface::MakeRasterDirect(info, pixels_.get(), info.minRowBytes());
    canvas_.SetCanvas(skSurface_->getCanvas());
    // The host has none of these pixels yet. So even a frame without changes has to pass them all.
    window_.SetHostPictureIncomplete();
}

PlatformCanvas* SurfaceRaster::AcquireCanvas() {
    if (skSurface_ == nullptr) {
        LogError("Get canvas failed due to the SkSurface is null");
        return nullptr;
    }
    return &canvas_;
}

bool SurfaceRaster::BeginFrame() {
    const ScaleRenderBuffer& scale = ScaleRenderBuffer::GetInstance();
    screenDirty_ = scale.ToOutput(screenDirty_);
    // Rounding may let scaled rectangles overlap. Adding them anew joins these.
    DirtyParts scaled;
    for (const RectT<int>& part : screenDirtyParts_.GetRects()) {
        scaled.Add(scale.ToOutput(part));
    }
    screenDirtyParts_ = std::move(scaled);
    return true;
}

void SurfaceRaster::SwapBuffers() const {
    if (pixels_ != nullptr) {
        window_.SwapBuffers(pixels_.get(), width_, height_, screenDirty_.x, screenDirty_.y,
                            screenDirty_.width, screenDirty_.height);
    }
}

void SurfaceRaster::Destroy() {
    canvas_.Release();
    skSurface_.reset();
    pixels_.reset();
}

}  // namespace KIVO::QOR
