#pragma once

#include <span>
#include <vector>

#include "qorcoreui_adapter/pdf/drawing.h"

namespace KIVO::QOR::Pdf {

/// PDF can only draw on top. A drawing that erases, replaces or mixes cuts a hole into everything
/// below it in its layer; `filling` says what is drawn there.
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

/// In the order of the drawings. Too many holes are merged into one, which belongs to the last
/// drawing and shows the layer as pixels.
std::vector<Hole> FindHoles(std::span<const Drawing> drawings);

/// The blend mode, or the ordinary one where that does the same.
SkBlendMode GetBlendMode(const Drawing& drawing);

/// Whether perspective or a filter leaves no way to draw it but as pixels.
bool NeedsPixels(const Drawing& drawing);

}  // namespace KIVO::QOR::Pdf
