/*
 * Tracks what changes on a surface, both as one surrounding rectangle and as separate parts.
 * SetDirty and MergeDirty update both, and SaveFrameDirty hands both to the current frame and
 * empties them for the next.
 */
#include "qorcoreui_adapter/surface/surface.h"

#include <algorithm>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui_adapter/surface/surface_raster.h"

namespace KIVO::QOR {

void Surface::SetDirty(int x, int y, int w, int h) {
    dirty_.x = std::max(x, 0);
    dirty_.y = std::max(y, 0);
    // For x = -10 and w = 50 the right edge stays at 40, so the width becomes 40.
    dirty_.width = SaturatedInt(std::min<int64_t>(int64_t{x} + w, width_) - dirty_.x);
    dirty_.height = SaturatedInt(std::min<int64_t>(int64_t{y} + h, height_) - dirty_.y);
    dirtyParts_.Clear();
    dirtyParts_.Add(dirty_);
}

void Surface::MergeDirty(const RectT<int>& rect) {
    // This must precede the early return: dirty_ also covers the gaps between parts, so it can
    // contain a rectangle that no part does.
    dirtyParts_.Add(rect.IntersectRect({0, 0, width_, height_}));
    if (rect.IsEmpty() || dirty_.Contains(rect)) {
        return;
    }
    // SaveFrameDirty zeroes only the width, so the old position and height must not be joined.
    dirty_ = dirty_.width < 1 ? rect : dirty_.JoinRect(rect);
    // A rectangle that begins left of the surface or above it is moved, not clipped. More is then
    // drawn than necessary, which does no harm.
    dirty_.x = std::max(dirty_.x, 0);
    dirty_.y = std::max(dirty_.y, 0);
    dirty_.width = std::min(dirty_.width, width_ - dirty_.x);
    dirty_.height = std::min(dirty_.height, height_ - dirty_.y);
}

void Surface::SaveFrameDirty() {
    screenDirty_ = dirty_;
    dirty_.width = 0;  // makes it empty
    std::swap(screenDirtyParts_, dirtyParts_);
    dirtyParts_.Clear();
}

Surface* CreateSurface(unsigned long nativeWindow) {
    if (nativeWindow == 0) {
        return nullptr;
    }
    // The number is merely cast, so it must be the address of a live NativeWindow.
    NativeWindow& existingWindow = *NativeWindow::Make(nativeWindow);
    auto* surface = new SurfaceRaster(existingWindow);
    LogDebug("Surface created: width:%d, height:%d", surface->GetWidth(), surface->GetHeight());
    surface->CreateRasterSurface();
    return surface;
}

}  // namespace KIVO::QOR
