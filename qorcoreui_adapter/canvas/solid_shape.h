#pragma once

#include "include/core/SkRRect.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

/// The rectangles, rounded or not, that canvas calls fill or clip to. RecordedSolid passes each
/// function all arguments of its call, even those that make no difference here.
namespace KIVO::QOR::SolidShape {

SkRRect OfRect(const Rect& rect, const Brush& paint);
SkRRect OfRoundRect(const Rect& rect, const Brush& paint, float rx, float ry);
/// Returns an empty shape unless `op` is INTERSECT.
SkRRect OfClipRect(const Rect& rect, PlatformCanvas::ClipOp op);
SkRRect OfClipRRect(const Rect& rect, const Border& border);

}  // namespace KIVO::QOR::SolidShape
