#pragma once

#include "qorcoreui_adapter/canvas/platform_canvas.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// What a window's frames are drawn on. It also collects what has changed since the last frame.
/// Used on the render thread.
class Surface {
public:
    virtual ~Surface() = default;

    virtual void Init() {}
    /// What to draw the frame on; null when there is nothing to draw on. It stays with the surface.
    virtual PlatformCanvas* AcquireCanvas() = 0;
    virtual void ResetCanvas() {}
    /// Shows the frame.
    virtual void SwapBuffers() const {}
    /// Makes the screen dirty rectangle fit the output. Call it after SaveFrameDirty.
    virtual bool BeginFrame() { return true; }
    virtual void RenderFrame() = 0;
    /// Gives the memory back; the surface shows nothing from now on.
    virtual void Destroy() = 0;
    virtual void MakeCurrentIfNeeded() const {}
    virtual void Reset() const {}

    /// Replaces the dirty rectangle, cut to the surface.
    void SetDirty(int x, int y, int w, int h);
    /// Adds to the dirty rectangle; an empty one adds nothing.
    void MergeDirty(const RectT<int>& rect);
    /// Fixes what the coming frame draws and starts to collect anew.
    void SaveFrameDirty();

    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// What has changed since SaveFrameDirty, in coordinates of the window.
    const RectT<int>& GetDirty() const { return dirty_; }
    /// What the current frame draws, after BeginFrame in pixels of the output.
    const RectT<int>& GetScreenDirty() const { return screenDirty_; }

protected:
    Surface(int width, int height) : width_(width), height_(height) {}

    int width_;
    int height_;
    RectT<int> dirty_;
    RectT<int> screenDirty_;
};

/// A surface as large as the window asks for, owned by the caller; null for the handle 0.
Surface* CreateSurface(unsigned long nativeWindow);

}  // namespace KIVO::QOR
