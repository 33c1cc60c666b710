#include "qorcoreui_adapter/geometry/obj_abs_geometry.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

/// Returns a positive number if `p` lies on one side of the line from `a` to `b`, a negative number
/// if it lies on the other, and 0 if it lies on the line.
float GetCross(const SkPoint& a, const SkPoint& b, const SkPoint& p) {
    return (b.fX - a.fX) * (p.fY - a.fY) - (p.fX - a.fX) * (b.fY - a.fY);
}

bool IsBetween(float value, float a, float b) {
    return std::min(a, b) <= value && value <= std::max(a, b);
}

/// Returns whether `p` lies on the line, between `a` and `b`. `cross` is GetCross(a, b, p).
bool IsPointInLine(const SkPoint& a, const SkPoint& b, const SkPoint& p, float cross) {
    return NearlyEqual(cross, 0) && IsBetween(p.fX, a.fX, b.fX) && IsBetween(p.fY, a.fY, b.fY);
}

}  // namespace

void ObjAbsGeometry::UpdateMatrix(const ObjAbsGeometry* parent) {
    absMatrix = parent != nullptr ? parent->absMatrix : SkMatrix::I();
    absMatrix.preTranslate(static_cast<float>(x), static_cast<float>(y));
    if (!NearlyEqual(scaleX, 1) || !NearlyEqual(scaleY, 1)) {
        absMatrix.preScale(scaleX, scaleY, pivotX, pivotY);
    }
    if (!NearlyEqual(rotation, 0)) {
        absMatrix.preRotate(rotation, pivotX, pivotY);
    }
    SetAbsRect();
}

void ObjAbsGeometry::SetAbsRect() {
    const float w = static_cast<float>(width);
    const float h = static_cast<float>(height);
    SkRect bounds;
    const bool isUpright = NearlyEqual(absMatrix.getSkewX(), 0) &&
                           NearlyEqual(absMatrix.getSkewY(), 0) && absMatrix.getScaleX() >= 0 &&
                           absMatrix.getScaleY() >= 0;
    if (isUpright) {
        // Left and top are truncated, right and bottom keep their fractions. So if the layer covers
        // only a part of a pixel at its left or top, IsPointInHotZone accepts the whole pixel.
        const float tx = absMatrix.getTranslateX();
        const float ty = absMatrix.getTranslateY();
        bounds.setLTRB(static_cast<float>(TruncToInt(tx)), static_cast<float>(TruncToInt(ty)),
                       absMatrix.getScaleX() * w + tx, absMatrix.getScaleY() * h + ty);
        bounds.toQuad(absPoints.data());
    } else {
        const SkPoint corners[] = {{0, 0}, {w, 0}, {w, h}, {0, h}};
        absMatrix.mapPoints(absPoints.data(), corners, 4);
        bounds.setBoundsNoCheck(absPoints.data(), 4);
    }
    absRect.x = TruncToInt(bounds.fLeft);
    absRect.y = TruncToInt(bounds.fTop);
    absRect.width = TruncToInt(std::ceil(bounds.fRight - static_cast<float>(absRect.x)));
    absRect.height = TruncToInt(std::ceil(bounds.fBottom - static_cast<float>(absRect.y)));
}

bool ObjAbsGeometry::IsPointInHotZone(float x, float y) const {
    const SkPoint p = {x, y};
    std::array<float, 4> cross;
    for (size_t i = 0; i < 4; ++i) {
        const SkPoint& a = absPoints[i];
        const SkPoint& b = absPoints[(i + 1) % 4];
        cross[i] = GetCross(a, b, p);
        if (IsPointInLine(a, b, p, cross[i])) {
            return true;
        }
    }
    // The edges run around the layer. So a point lies between two opposite edges if it is on the
    // same side of both, and inside the layer if that is true for both pairs.
    return cross[0] * cross[2] > 0 && cross[1] * cross[3] > 0;
}

void ObjAbsGeometry::GetAbsPoints(std::vector<Vector2<int>>& out) const {
    out.clear();
    for (const SkPoint& point : absPoints) {
        out.emplace_back(TruncToInt(point.fX), TruncToInt(point.fY));
    }
}

}  // namespace KIVO::QOR
