#include "qorcoreui_adapter/paint/color_matrix.h"

namespace KIVO::QOR {

ColorMatrix* ColorMatrix::Create() {
    return new SkiaColorMatrix;
}

// The functions below have no effect before Initialize is called.

void SkiaColorMatrix::SetScale(float r, float g, float b, float a) {
    if (initialized_) {
        matrix_.setScale(r, g, b, a);
    }
}

void SkiaColorMatrix::SetSaturation(float saturation) {
    if (initialized_) {
        matrix_.setSaturation(saturation);
    }
}

void SkiaColorMatrix::PostTranslate(float dr, float dg, float db, float da) {
    if (initialized_) {
        matrix_.postTranslate(dr, dg, db, da);
    }
}

}  // namespace KIVO::QOR
