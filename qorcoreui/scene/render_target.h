#pragma once

#include <memory>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class PlatformCanvas;
class Surface;

/// Where the frames of a window go: the surface with its canvas and its dirty rectangles.
///
/// Used on the render thread, except for making it. Until Init, every operation does nothing and
/// every query returns 0. A frame is: SaveFrameDirty, BeginFrame, drawing, RenderFrame, SwapBuffer.
class RenderTarget {
public:
    /// `nativeWindow` is the address of a NativeWindow, which stays with the caller.
    explicit RenderTarget(unsigned long nativeWindow);
    virtual ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    /// A new target, owned by the caller.
    static RenderTarget* MakeFromNativeWindow(unsigned long nativeWindow);

    /// Makes the surface, with the first call.
    void Init();
    /// Despite its name, makes a new surface, for another window.
    void SetupRenderEngine(unsigned long nativeWindow);

    /// False when there is nothing to draw on.
    bool BeginFrame();
    /// Despite its name, draws nothing: the canvas has drawn the frame by then.
    void RenderFrame();
    /// Hands the frame to the window. The canvas is gone after it.
    void SwapBuffer();
    // Despite their names, these two change nothing: a surface in memory has no context.
    void MakeCurrentIfNeeded();
    void Reset();
    /// Null outside a frame.
    PlatformCanvas* GetCanvas() const { return canvas_; }

    /// The region that changed since the last frame, in window coordinates.
    void MergeDirty(const RectT<int>& rect);
    void SetDirty(int x, int y, int width, int height);
    RectT<int> GetDirty() const;
    /// Makes it the region of the frame that is about to be drawn.
    void SaveFrameDirty();
    /// In pixels of the surface once the frame has begun.
    RectT<int> GetScreenDirty() const;

    int GetSurfaceWidth() const;
    int GetSurfaceHeight() const;

private:
    PlatformCanvas* canvas_ = nullptr;
    std::unique_ptr<Surface> surface_;
    unsigned long nativeWindow_;
};

}  // namespace KIVO::QOR
