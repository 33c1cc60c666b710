#pragma once

#include "include/core/SkCanvas.h"
#include "include/core/SkPath.h"
#include "include/core/SkRRect.h"

namespace KIVO::QOR {

/// What to fill in place of `rect`, so that nothing shines through between shapes that touch.
///
/// Where an edge falls between two pixels, each neighbour covers a part of the pixels there, and
/// Skia lets the background through both: a quarter of it where they meet in the middle. So an edge
/// reaches a little further into such a pixel, as far as it takes for parts that fill the pixel to
/// cover it together. A translucent shape needs less than an opaque one. The edge stays soft, and
/// moves on with every fraction of a pixel.
SkRect CloseSeams(const SkRect& rect, const SkCanvas& canvas, const SkPaint& paint);
/// Closes the seams at the straight sides of a rounded rectangle.
SkRRect CloseSeams(const SkRRect& rounded, const SkCanvas& canvas, const SkPaint& paint);
/// Closes the seams of a path that is a rectangle, rounded or not. Any other stays as it is.
SkPath CloseSeams(const SkPath& path, const SkCanvas& canvas, const SkPaint& paint);

}  // namespace KIVO::QOR
