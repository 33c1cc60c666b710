#pragma once

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/surface/dirty_parts.h"

namespace KIVO::QOR {

/// The frames of a window are drawn on a surface. Used on the render thread.
///
/// The surface has two dirty rectangles. One collects what changes before the next frame. The
/// other, the screen dirty rectangle, is around all that the current frame draws again. Each has
/// its parts: frames leave out what lies between these.
///
/// RenderTarget makes these calls for each frame: MergeDirty for each change, SaveFrameDirty,
/// AcquireCanvas, BeginFrame, RenderFrame once the canvas has drawn everything, SwapBuffers, and
/// ResetCanvas.
///
/// Init, ResetCanvas, RenderFrame, MakeCurrentIfNeeded and Reset do nothing in SurfaceRaster: a
/// surface in memory does not need them.
class Surface {
public:
    virtual ~Surface() = default;

    virtual void Init() {}
    /// Returns the canvas for the frame, which the surface keeps owning. Null if there are no
    /// pixels to draw on.
    virtual PlatformCanvas* AcquireCanvas() = 0;
    virtual void ResetCanvas() {}
    /// Passes the frame to the window.
    virtual void SwapBuffers() const {}
    /// Converts the screen dirty rectangle to pixels of the output. Returns whether the frame can
    /// be drawn.
    virtual bool BeginFrame() { return true; }
    virtual void RenderFrame() = 0;
    /// Frees the pixels. The surface draws and shows nothing from now on.
    virtual void Destroy() = 0;
    virtual void MakeCurrentIfNeeded() const {}
    virtual void Reset() const {}

    /// Replaces the dirty rectangle with the part of (x, y, w, h) that lies on the surface.
    void SetDirty(int x, int y, int w, int h);
    /// Extends the dirty rectangle, so that it includes `rect`. Does nothing if `rect` is empty.
    void MergeDirty(const RectT<int>& rect);
    /// Makes the dirty rectangle the screen dirty rectangle of the coming frame, and empties it for
    /// the frame after that.
    void SaveFrameDirty();

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Returns what has changed since SaveFrameDirty, in window coordinates.
    const RectT<int>& GetDirty() const { return dirty_; }
    /// Returns the rectangle around all that the current frame draws again: in window coordinates,
    /// and from BeginFrame on in pixels of the output.
    const RectT<int>& GetScreenDirty() const { return screenDirty_; }
    /// Returns the rectangles that the current frame draws again, in the same coordinates.
    std::span<const RectT<int>> GetScreenDirtyParts() const { return screenDirtyParts_.GetRects(); }

protected:
    Surface(int width, int height) : width_(width), height_(height) {}

    int width_;
    int height_;
    RectT<int> dirty_;
    RectT<int> screenDirty_;
    DirtyParts dirtyParts_;        // the parts of `dirty_`
    DirtyParts screenDirtyParts_;  // the parts of `screenDirty_`
};

/// Creates a surface for the NativeWindow with this address. The caller owns the surface. Returns
/// null for address 0.
Surface* CreateSurface(unsigned long nativeWindow);

}  // namespace KIVO::QOR
