#pragma once

#include "include/core/SkCanvas.h"
#include "include/core/SkPath.h"
#include "include/core/SkRRect.h"

namespace KIVO::QOR {

/// Returns the rectangle to fill in place of `rect`, so that no seam shows between shapes that
/// touch.
///
/// A seam is a line of background between two shapes whose common edge lies inside a row or column
/// of pixels. Each shape covers only a part of these pixels, so Skia lets some of the background
/// through both: a quarter of it if the edge lies in the middle. CloseSeams therefore moves each
/// edge a little further into its pixels, just so far that both shapes together hide the
/// background. A translucent shape needs less than an opaque one. The edge stays soft, and still
/// moves with every fraction of a pixel.
SkRect CloseSeams(const SkRect& rect, const SkCanvas& canvas, const SkPaint& paint);
/// Like the function above, but moves only the straight sides of a rounded rectangle.
SkRRect CloseSeams(const SkRRect& rounded, const SkCanvas& canvas, const SkPaint& paint);
/// Like the functions above for a path that is a rectangle, rounded or not. Returns any other path
/// as it is.
SkPath CloseSeams(const SkPath& path, const SkCanvas& canvas, const SkPaint& paint);

}  // namespace KIVO::QOR
