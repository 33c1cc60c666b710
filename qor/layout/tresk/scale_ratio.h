// Computes by which factor a box has to be scaled so that it fits into a given size.
#pragma once

#include "base/numbers.h"
#include "qor/layout/tresk/ui_tresk_layout_config.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

inline int Scaled(int length, float ratio) {
    return TruncToInt(static_cast<float>(length) * ratio);
}

/// The limits for the size of a scaled box.
struct ScaleMinMaxInfo {
    SizeLimits horizontal;
    SizeLimits vertical;

    /// Sets a minimum to 0, and logs that, if the maximum on the other axis makes it impossible.
    /// `aspect` is the width of the box divided by its height.
    void DropContradictions(float aspect);
    void Dump() const;
};

/// A box at its natural size, margins included.
struct ScaleChildInfo {
    int id = 0;
    int width = 0;
    int height = 0;

    /// Returns the width divided by the height, or 0 if the height is 0.
    float GetAspect() const;
    /// Returns the factor with which the box just fits into `target`, or the nearest factor that
    /// the limits allow. Returns 0 if the box has no width or no height.
    float CalcScaleRatio(const Vector2<int>& target, const ScaleMinMaxInfo& limits) const;
    void Dump() const;
};

}  // namespace KIVO::QOR
