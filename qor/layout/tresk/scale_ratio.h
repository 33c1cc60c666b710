// The arithmetic of scaling a box in proportion.
#pragma once

#include "base/numbers.h"
#include "qor/layout/tresk/ui_tresk_layout_config.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

inline int Scaled(int length, float ratio) {
    return TruncToInt(static_cast<float>(length) * ratio);
}

/// The limits of a scaled box.
struct ScaleMinMaxInfo {
    SizeLimits horizontal;
    SizeLimits vertical;

    /// Makes a minimum 0 that the other axis's maximum rules out at this aspect, and logs it.
    void DropContradictions(float aspect);
    void Dump() const;
};

/// A box at its natural size, margins included.
struct ScaleChildInfo {
    int id = 0;
    int width = 0;
    int height = 0;

    /// 0 without a height.
    float GetAspect() const;
    /// The ratio with which it just fits into `target`, as far as the limits allow. 0 for a box
    /// that has no size to scale.
    float CalcScaleRatio(const Vector2<int>& target, const ScaleMinMaxInfo& limits) const;
    void Dump() const;
};

}  // namespace KIVO::QOR
