/*
 * Turns the rectangles of canvas calls into SkRRect, one type that can hold square corners, equal
 * corners and four different ones. Each result depends on the arguments alone.
 */
#include "qorcoreui_adapter/canvas/solid_shape.h"

namespace KIVO::QOR::SolidShape {

SkRRect OfRect(const Rect& rect, const Brush&) {
    return SkRRect::MakeRect(rect.ToSkRect());
}

SkRRect OfRoundRect(const Rect& rect, const Brush&, float rx, float ry) {
    return SkRRect::MakeRectXY(rect.ToSkRect(), rx, ry);
}

SkRRect OfClipRect(const Rect& rect, PlatformCanvas::ClipOp op) {
    // What the other operation, DIFFERENCE, leaves is no rectangle.
    return op == PlatformCanvas::INTERSECT ? SkRRect::MakeRect(rect.ToSkRect()) : SkRRect();
}

SkRRect OfClipRRect(const Rect& rect, const Border& border) {
    // Skia reads the radii clockwise from the upper left, so lower right must precede lower left.
    const SkVector radii[4] = {
        {border.upperLeft.x, border.upperLeft.y},
        {border.upperRight.x, border.upperRight.y},
        {border.lowerRight.x, border.lowerRight.y},
        {border.lowerLeft.x, border.lowerLeft.y},
    };
    SkRRect rounded;
    rounded.setRectRadii(rect.ToSkRect(), radii);
    return rounded;
}

}  // namespace KIVO::QOR::SolidShape
