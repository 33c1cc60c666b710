#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Passes finished frames to the host. Used on the render thread.
class NativeWindow {
public:
    /// Despite its name, returns an existing window: the one with the address `handle`.
    static NativeWindow* Make(unsigned long handle) {
        return reinterpret_cast<NativeWindow*>(handle);
    }

    virtual ~NativeWindow() = default;

    /// The size of the surface to draw on.
    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;

    /// Passes a frame of `width` x `height` pixels to the host. (x, y, w, h) is the part that has
    /// changed.
    virtual void SwapBuffers(const uint8_t* pixels, int width, int height, int x, int y, int w,
                             int h) = 0;
    /// Call this if the host may lack a part of the picture. The next SwapBuffers with the
    /// rectangle (0, 0, 0, 0) then passes the whole picture.
    virtual void SetHostPictureIncomplete() = 0;
};

}  // namespace KIVO::QOR
