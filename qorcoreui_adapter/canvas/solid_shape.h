#pragma once

#include "include/core/SkRRect.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

/// What the canvas's calls with these arguments fill, or clip to.
namespace KIVO::QOR::SolidShape {

SkRRect OfRect(const Rect& rect, const Brush& paint);
SkRRect OfRoundRect(const Rect& rect, const Brush& paint, float rx, float ry);
/// Empty for a clip that leaves the rectangle out.
SkRRect OfClipRect(const Rect& rect, PlatformCanvas::ClipOp op);
SkRRect OfClipRRect(const Rect& rect, const Border& border);

}  // namespace KIVO::QOR::SolidShape
