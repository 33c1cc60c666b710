#pragma once

#include "qorcoreui_adapter/paint/qor_paint.h"

// These functions return the left and the top edge of a text in a box. The paint has the position
// of the box, and the alignment of the text in it.
//
// The paint's functions subtract none, half or all of a size. Here that is the free space in the
// box, as a negative number.

namespace KIVO::QOR {

inline float ComputeStartLeft(const QORPaint& paint, float boxWidth, float textWidth) {
    return paint.MoveByHorizontalAlign(textWidth - boxWidth, paint.GetPosition().x);
}

inline float ComputeStartTop(const QORPaint& paint, float boxHeight, float textHeight) {
    return paint.MoveByVerticalAlign(textHeight - boxHeight, paint.GetPosition().y);
}

}  // namespace KIVO::QOR
