#pragma once

#include <memory>
#include <span>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

class PlatformCanvas;
class Surface;

/// Takes the frames of a window. Owns the surface, with its canvas and its dirty rectangles.
///
/// For each frame, the window calls SaveFrameDirty and BeginFrame, draws on the canvas, and then
/// calls RenderFrame and SwapBuffer.
///
/// Created on any thread, but used only on the render thread. Before Init, the functions do nothing
/// and return 0, null or false.
class RenderTarget {
public:
    /// `nativeWindow` is the address of a NativeWindow, which the caller owns.
    explicit RenderTarget(unsigned long nativeWindow);
    virtual ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    /// Returns a new target, which the caller owns.
    static RenderTarget* MakeFromNativeWindow(unsigned long nativeWindow);

    /// Creates the surface. Only the first call has an effect.
    void Init();
    /// Despite its name, replaces the surface by a new one, for the given window.
    void SetupRenderEngine(unsigned long nativeWindow);

    /// Gets the canvas for the frame. Returns false if there is nothing to draw on.
    bool BeginFrame();
    /// Despite its name, does nothing: what is drawn on the canvas is in the frame at once.
    void RenderFrame();
    /// Hands the frame to the window. Afterwards GetCanvas returns null.
    void SwapBuffer();
    /// Despite its name, does nothing: a surface in memory has no context.
    void MakeCurrentIfNeeded();
    /// Despite its name, does nothing: there is no context to reset.
    void Reset();
    /// Returns null outside a frame.
    PlatformCanvas* GetCanvas() const { return canvas_; }

    // The dirty rectangle holds what has changed since the last frame, in coordinates of the
    // window.

    /// Extends the dirty rectangle, so that it contains `rect`.
    void MergeDirty(const RectT<int>& rect);
    /// Replaces the dirty rectangle.
    void SetDirty(int x, int y, int width, int height);
    RectT<int> GetDirty() const;
    /// Makes the dirty rectangle the area that the next frame draws, and begins an empty one.
    void SaveFrameDirty();
    /// Returns the rectangle around all that the frame draws. After BeginFrame, this is in pixels
    /// of the surface.
    RectT<int> GetScreenDirty() const;
    /// Returns the rectangles that the frame draws, in the same coordinates. They do not overlap.
    std::span<const RectT<int>> GetScreenDirtyParts() const;

    int GetSurfaceWidth() const;
    int GetSurfaceHeight() const;

private:
    PlatformCanvas* canvas_ = nullptr;
    std::unique_ptr<Surface> surface_;
    unsigned long nativeWindow_;  // 0 once Init has created the surface
};

}  // namespace KIVO::QOR
