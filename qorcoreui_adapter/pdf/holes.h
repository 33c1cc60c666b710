#pragma once

#include <span>
#include <vector>

#include "qorcoreui_adapter/pdf/drawing.h"

namespace KIVO::QOR::Pdf {

/// PDF only ever adds to what is there. A drawing whose blend mode does more is written as a hole
/// in all that lies under it in its layer, and as what then goes into the hole.
struct Hole {
    enum class Filling {
        NOTHING,  ///< The drawing erases.
        DRAWING,  ///< It replaces.
        PIXELS,   ///< It mixes: the hole shows the layer up to and with the drawing, as pixels.
    };

    size_t index;  // of the drawing
    SkPath path;   // on the page
    Filling filling;
};

/// In the order of the drawings. Many holes become one, filled with pixels, that belongs to the
/// last: the others then lie under it.
std::vector<Hole> FindHoles(std::span<const Drawing> drawings);

/// The blend mode, or the ordinary one where that does the same.
SkBlendMode GetBlendMode(const Drawing& drawing);

/// Whether perspective or a filter leaves no way to draw it but as pixels.
bool NeedsPixels(const Drawing& drawing);

}  // namespace KIVO::QOR::Pdf
