#include "qorcoreui_adapter/paint/draw_with_shadow.h"

#include "include/core/SkColorFilter.h"
#include "include/core/SkMaskFilter.h"
#include "include/effects/SkImageFilters.h"

namespace KIVO::QOR {

SkPaint MakeShadowPaint(const Brush& paint, ShadowOf kind) {
    const QORBlurDrawLooper& shadow = paint.GetShadow();
    const float sigma = BlurRadiusToSigma(shadow.radius);
    SkPaint blurred = paint.GetSkPaint();
    if (kind == ShadowOf::SHAPE) {
        blurred.setMaskFilter(SkMaskFilter::MakeBlur(kNormal_SkBlurStyle, sigma));
    } else {
        blurred.setImageFilter(SkImageFilters::Blur(sigma, sigma, blurred.refImageFilter()));
    }
    // The colour is set with a filter because images and shaders ignore the colour of the paint.
    blurred.setColorFilter(SkColorFilters::Blend(shadow.color, SkBlendMode::kSrcIn));
    blurred.setAlphaf(paint.GetShadowOpacity());
    return blurred;
}

}  // namespace KIVO::QOR
