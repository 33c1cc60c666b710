#pragma once

#include <cstdint>
#include <functional>

#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class CanvasHolder;

/// Draws a text that is laid out already.
class ILayoutRenderPlugin {
public:
    /// Called before text of a marquee is drawn with `paint`. Changes the paint so that the text
    /// fades out where the view cuts it off. The line is `width` wide and starts at `x`, in the
    /// coordinates that the canvas had when OnRender began.
    using FadeEffectExecutor = std::function<void(float x, float width, QORPaint& paint)>;

    virtual ~ILayoutRenderPlugin() = default;

    virtual void SetFadeEffectExecutor(FadeEffectExecutor executor) = 0;
    /// Selects the text between two offsets into it, which may come in either order.
    virtual void SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) = 0;
    /// Draws the text, aligned in a view at the origin that is as large as `area`. May leave out
    /// lines that lie above or below `area`.
    virtual void OnRender(CanvasHolder& holder, const Rect& area) = 0;
};

}  // namespace KIVO::QOR
