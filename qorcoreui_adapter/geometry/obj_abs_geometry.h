#pragma once

#include <array>
#include <vector>

#include "include/core/SkMatrix.h"
#include "include/core/SkPoint.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Where a layer lies: what was asked for, relative to its parent, and what follows from it on the
/// screen.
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
    bool changed = false;  // kept by the owner: the values below are out of date

    RectT<int> absRect;                  // holds all four corners
    SkMatrix absMatrix;                  // from the layer's own coordinates to the screen
    std::array<SkPoint, 4> absPoints{};  // upper left, upper right, lower right, lower left

    /// Works out the absolute values. `parent` is null for a root.
    void UpdateMatrix(const ObjAbsGeometry* parent);
    /// Works out the rectangle and the corners from the matrix.
    void SetAbsRect();

    /// Whether a point of the screen lies on the layer or on one of its edges.
    bool IsPointInHotZone(float x, float y) const;
    /// Replaces the contents of `out` by the corners, without their fractions.
    void GetAbsPoints(std::vector<Vector2<int>>& out) const;
};

}  // namespace KIVO::QOR
