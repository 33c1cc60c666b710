#pragma once

#include <span>
#include <vector>

#include "qorcoreui_adapter/pdf/drawing.h"

namespace KIVO::QOR::Pdf {

/// The place of a drawing whose blend mode PDF does not have, such as one that erases. Everything
/// below this drawing in its layer is written with a hole in this place. `filling` says what is
/// written into the hole.
struct Hole {
    enum class Filling {
        NOTHING,  ///< The drawing erases.
        DRAWING,  ///< The drawing replaces what is below, and is written in the normal way.
        PIXELS,   ///< The layer up to and including the drawing is written as pixels.
    };

    size_t index;  // of the drawing
    SkPath path;   // in page coordinates
    Filling filling;
};

/// Returns the holes of a layer, in the order of its drawings. If there were too many, returns a
/// single hole around all of them, which belongs to the last of these drawings and is filled with
/// PIXELS.
std::vector<Hole> FindHoles(std::span<const Drawing> drawings);

/// Returns the blend mode of the drawing. For an opaque drawing that replaces what is below,
/// returns kSrcOver: this looks the same, and PDF has it.
SkBlendMode GetBlendMode(const Drawing& drawing);

/// Returns whether the drawing can only be written as pixels, for example because of a filter.
bool NeedsPixels(const Drawing& drawing);

}  // namespace KIVO::QOR::Pdf
