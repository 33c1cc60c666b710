#pragma once

#include "qorcoreui_adapter/paint/qor_paint.h"

// Where a text starts in a box that lies at the paint's position, by the paint's alignment.

namespace KIVO::QOR {

inline float ComputeStartLeft(const QORPaint& paint, float boxWidth, float textWidth) {
    return paint.MoveByHorizontalAlign(textWidth - boxWidth, paint.GetPosition().x);
}

inline float ComputeStartTop(const QORPaint& paint, float boxHeight, float textHeight) {
    return paint.MoveByVerticalAlign(textHeight - boxHeight, paint.GetPosition().y);
}

}  // namespace KIVO::QOR
