#pragma once

#include <cstdint>

namespace KIVO::QOR {

/// Where finished frames go. Used on the render thread.
class NativeWindow {
public:
    /// The window that a handle of the host stands for; the handle is its address.
    static NativeWindow* Make(unsigned long handle) {
        return reinterpret_cast<NativeWindow*>(handle);
    }

    virtual ~NativeWindow() = default;

    /// The size of the surface to draw on.
    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;

    /// Shows the part (x, y, w, h) of a picture of `width` x `height` pixels.
    virtual void SwapBuffers(const uint8_t* pixels, int width, int height, int x, int y, int w,
                             int h) = 0;
    /// The host does not have the whole picture: the next frame in which nothing is dirty sends it.
    virtual void SetPartial() = 0;
};

}  // namespace KIVO::QOR
