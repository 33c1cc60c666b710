#pragma once

#include "qorcoreui_adapter/paint/qor_paint.h"

// These functions return the left and the top edge of a text in a box. The paint has the position
// of the box, and the alignment of the text in it.

namespace KIVO::QOR {

inline float ComputeStartLeft(const QORPaint& paint, float boxWidth, float textWidth) {
    return paint.GetPosition().x + paint.GetShareLeftOfText() * (boxWidth - textWidth);
}

inline float ComputeStartTop(const QORPaint& paint, float boxHeight, float textHeight) {
    return paint.GetPosition().y + paint.GetShareAboveText() * (boxHeight - textHeight);
}

}  // namespace KIVO::QOR
