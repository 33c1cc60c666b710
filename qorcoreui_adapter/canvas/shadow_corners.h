#pragma once

#include <vector>

#include "include/core/SkImage.h"
#include "include/core/SkRRect.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

class SkCanvas;
class SkPath;

namespace KIVO::QOR {

/// Draws the shadows of rounded rectangles from cached pictures of their corners. Skia computes a
/// shadow pixel by pixel, which takes many times as long as copying a picture.
///
/// - The caster is the shape that casts the shadow.
/// - A corner is the part of the shadow around one corner of the caster.
/// - An edge is the part between two corners, along a straight side of the caster. All its rows, or
///   columns, look the same. Each corner has the edge that comes after it, clockwise.
/// - A slice is the row or column of pixels at the end of a corner's picture. The edge repeats it.
///
/// Draw divides the shadow into four corners and four edges. For each corner it takes the picture
/// from the cache, or has Skia compute it, and draws the picture and the edge after it. While the
/// caster has all four edges, a corner's picture can be used again for as long as that corner stays
/// where it is, even if the others move. On a caster that lacks an edge, such as a pill, the
/// pictures can be used again only while the whole caster stays the same.
class ShadowCorners {
public:
    using ShadowInfo = PlatformCanvas::ShadowInfo;

    /// Has Skia compute and draw the whole shadow, without any pictures. `origin` is the position
    /// of the canvas's pixel (0, 0) in the output, where the light has a fixed place.
    static void DrawWithSkia(SkCanvas& canvas, const SkPath& caster, const ShadowInfo& info,
                             const SkIPoint& origin = {0, 0});

    /// Draws the shadow from pictures. Draws nothing and returns false if that is not possible: the
    /// caster is no rectangle, rounded rectangle or oval, or is not upright in the output; `info`
    /// has flags; the pictures would take too much memory; or the canvas has no pixels.
    bool Draw(SkCanvas& canvas, const SkPath& caster, const ShadowInfo& info);

private:
    struct Picture {
        sk_sp<SkImage> image;  // null if there was no memory for it
        SkIRect slice;         // the part of `image` that the edge after the corner repeats
    };
    /// Everything on which a corner's picture depends, in pixels of the output.
    struct PictureKey {
        /// The rounded part of the caster, or all of it if the caster lacks an edge. Only compared:
        /// the picture is always drawn from the whole caster.
        SkRRect shape;
        int corner;    // an SkRRect::Corner
        SkIRect area;  // of the picture
        ShadowInfo info;

        bool operator==(const PictureKey&) const = default;
    };
    struct CachedPicture {
        PictureKey key;
        Picture picture;
    };

    /// Returns the picture from the cache, or draws it and adds it there.
    Picture GetOrCreatePicture(const PictureKey& key, const SkRRect& caster);
    /// Removes the least recently used pictures until the cache keeps its limits.
    void RemoveExcessPictures();

    std::vector<CachedPicture> cache_;  // the last used first
};

}  // namespace KIVO::QOR
