#pragma once

#include "qorcoreui_adapter/paint/qor_paint.h"

// These functions return the left and the top edge of a text in a box. The paint has the position
// of the box, and the alignment of the text in it.
//
// QORPaint aligns a text to a point: it subtracts half the width of a centred text, and the whole
// width of one on the right. If it gets the width of the text minus that of the box, it aligns the
// text in the box.

namespace KIVO::QOR {

inline float ComputeStartLeft(const QORPaint& paint, float boxWidth, float textWidth) {
    return paint.MoveByHorizontalAlign(textWidth - boxWidth, paint.GetPosition().x);
}

inline float ComputeStartTop(const QORPaint& paint, float boxHeight, float textHeight) {
    return paint.MoveByVerticalAlign(textHeight - boxHeight, paint.GetPosition().y);
}

}  // namespace KIVO::QOR
