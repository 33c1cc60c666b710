#pragma once

#include <array>
#include <vector>

#include "include/core/SkMatrix.h"
#include "include/core/SkPoint.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// The place of a layer. The owner sets the first group of fields, relative to the parent.
/// UpdateMatrix computes the second group from them: the place in the window.
struct ObjAbsGeometry {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;
    float pivotX = 0;  // in the layer's own coordinates, like pivotY
    float pivotY = 0;
    float scaleX = 1;
    float scaleY = 1;
    float rotation = 0;    // degrees
    bool changed = false;  // set by the owner while the fields below are out of date

    RectT<int> absRect;                  // the bounds of the four corners
    SkMatrix absMatrix;                  // from the layer's own coordinates to the window
    std::array<SkPoint, 4> absPoints{};  // upper left, upper right, lower right, lower left

    /// Computes absMatrix, absRect and absPoints. `parent` is null for a root.
    void UpdateMatrix(const ObjAbsGeometry* parent);
    /// Computes absRect and absPoints from absMatrix.
    void SetAbsRect();

    /// Returns whether a point of the window lies on the layer or on one of its edges.
    bool IsPointInHotZone(float x, float y) const;
    /// Sets `out` to the four corners, truncated to whole pixels.
    void GetAbsPoints(std::vector<Vector2<int>>& out) const;
};

}  // namespace KIVO::QOR
