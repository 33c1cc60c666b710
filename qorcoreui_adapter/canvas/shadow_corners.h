#pragma once

#include <vector>

#include "include/core/SkImage.h"
#include "include/core/SkRRect.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

class SkCanvas;
class SkPath;

namespace KIVO::QOR {

/// Draws the shadows of rounded rectangles from pictures of their corners.
///
/// Skia computes a shadow pixel by pixel, which takes fifty times as long as copying it. But along
/// a straight edge of the caster all pixels are alike, and a corner looks the same for as long as
/// it stays in its place, whatever becomes of the others. Only where no straight edge is left
/// between two corners, as on a pill, their pictures last as long as the caster stays the same.
class ShadowCorners {
public:
    using ShadowInfo = PlatformCanvas::ShadowInfo;

    /// Has Skia compute all of a shadow. `origin` is where the canvas's own origin lies in the
    /// output, over which the light hangs.
    static void Compute(SkCanvas& canvas, const SkPath& caster, const ShadowInfo& info,
                        const SkIPoint& origin = {0, 0});

    /// Draws nothing and returns false for any other caster, one that the canvas turns, a shadow
    /// that would take too much memory, and on a canvas without pixels.
    bool Draw(SkCanvas& canvas, const SkPath& caster, const ShadowInfo& info);

private:
    struct Picture {
        sk_sp<SkImage> image;  // null when memory is short
        SkIRect slice;         // of it, which the edge after the corner repeats
    };
    /// All that the picture depends on, in pixels of the output.
    struct Corner {
        SkRRect shape;  // the part of the caster that has a say
        int index;
        SkIRect area;
        ShadowInfo info;

        bool operator==(const Corner&) const = default;
    };
    struct KnownCorner {
        Corner corner;
        Picture picture;
    };

    Picture GetPicture(const Corner& corner, const SkRRect& caster);

    std::vector<KnownCorner> known_;  // beginning with the one used last
};

}  // namespace KIVO::QOR
