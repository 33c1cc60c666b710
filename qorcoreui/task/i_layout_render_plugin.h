#pragma once

#include <cstdint>
#include <functional>

#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class CanvasHolder;

/// Draws a text that was laid out.
class ILayoutRenderPlugin {
public:
    /// Fades the ends of a moving line: called before a text is drawn, with the line's left edge
    /// and width and with the paint to change, which is for the canvas as OnRender got it.
    using FadeEffectExecutor = std::function<void(float x, float width, QORPaint& paint)>;

    virtual ~ILayoutRenderPlugin() = default;

    virtual void SetFadeEffectExecutor(FadeEffectExecutor executor) = 0;
    /// Offsets into the text, in either order.
    virtual void SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) = 0;
    virtual void OnRender(CanvasHolder& holder, const Rect& area) = 0;
};

}  // namespace KIVO::QOR
