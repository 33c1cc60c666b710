#pragma once

#include <atomic>

#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// How much larger the output is than the window's logical size. The UI thread writes it, the
/// render thread reads it with every frame.
struct ScaleRenderBuffer {
    /// The whole process shares it.
    static ScaleRenderBuffer& GetInstance();

    /// Whether either scale differs from 1.
    bool IsScaled() const;
    /// A rectangle of the window in pixels of the output, grown to whole ones. An empty one
    /// stays empty.
    RectT<int> ToOutput(const RectT<int>& rect) const;

    std::atomic<float> scaleX{1};
    std::atomic<float> scaleY{1};
};

}  // namespace KIVO::QOR
