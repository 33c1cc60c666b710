#pragma once

#include <atomic>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Despite its name, the scale of the output: its size divided by the logical size of the window,
/// for each axis. All windows share it. The render thread reads it with every frame, while another
/// thread may write it.
struct ScaleRenderBuffer {
    static ScaleRenderBuffer& GetInstance();

    /// Returns whether either scale differs from 1.
    bool IsScaled() const;
    /// Converts a rectangle of the window to pixels of the output. The result includes each output
    /// pixel that the rectangle touches. An empty rectangle is returned unchanged.
    RectT<int> ToOutput(const RectT<int>& rect) const;

    std::atomic<float> scaleX{1};
    std::atomic<float> scaleY{1};
};

}  // namespace KIVO::QOR
