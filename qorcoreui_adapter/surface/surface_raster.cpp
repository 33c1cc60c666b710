#include "qorcoreui_adapter/surface/surface_raster.h"

#include <limits>
#include <new>
#include <utility>

#include "base/logger.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"

namespace KIVO::QOR {

namespace {

/// Returns transparent pixels, or null if the size is empty, too large or there is no memory.
std::unique_ptr<uint8_t[]> AllocatePixels(const SkImageInfo& info) {
    if (info.isEmpty() || info.computeMinByteSize() > std::numeric_limits<int32_t>::max()) {
        return nullptr;
    }
    return std::unique_ptr<uint8_t[]>(new (std::nothrow) uint8_t[info.computeMinByteSize()]());
}

}  // namespace

SurfaceRaster::SurfaceRaster(NativeWindow& window)
    : Surface(window.GetWidth(), window.GetHeight()), window_(window) {}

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
