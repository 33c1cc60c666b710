/*
 * Keeps a Skia paint in step with the brush's filter quality, and tells what the paint may cover.
 * Skia fixes the sampling of an image shader when it is made, so both SetFilterQuality and
 * SetShader lead to ResampleShader, which rebuilds such a shader with the result of GetSampling.
 */
#include "qorcoreui_adapter/paint/brush.h"

#include <algorithm>

#include "include/core/SkColorFilter.h"
#include "include/core/SkImage.h"
#include "include/core/SkMaskFilter.h"
#include "include/core/SkPathEffect.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

void Brush::SetFilterQuality(int quality) {
    if (quality == filterQuality_) {
        return;
    }
    // Must be set before ResampleShader, which reads it through GetSampling. A change back to
    // NEAREST resamples too, since the present shader may be smoothed.
    filterQuality_ = quality;
    ResampleShader();
}

SkSamplingOptions Brush::GetSampling() const {
    switch (filterQuality_) {
        case LINEAR:
            return SkSamplingOptions(SkFilterMode::kLinear);
        case MIPMAPS:
            return SkSamplingOptions(SkFilterMode::kLinear, SkMipmapMode::kNearest);
        case CUBIC:
            return SkSamplingOptions(SkCubicResampler::Mitchell());
        // Covers NEAREST and any unknown number: no smoothing and no mipmaps.
        default:
            return SkSamplingOptions();
    }
}

void Brush::SetARGB(uint8_t alpha, uint8_t red, uint8_t green, uint8_t blue) {
    skPaint_.setARGB(alpha, red, green, blue);
}

void Brush::setAlphaf(float alpha) {
    skPaint_.setAlphaf(std::clamp(alpha, 0.0f, 1.0f));
}

void Brush::SetColorFilter(sk_sp<SkColorFilter> filter) {
    skPaint_.setColorFilter(std::move(filter));
}

void Brush::SetMaskFilter(sk_sp<SkMaskFilter> filter) {
    skPaint_.setMaskFilter(std::move(filter));
}

void Brush::SetPathEffect(sk_sp<SkPathEffect> effect) {
    skPaint_.setPathEffect(std::move(effect));
}

void Brush::SetShader(const QORShader* shader) {
    SetShader(shader != nullptr ? shader->GetSkShader() : nullptr);
}

void Brush::SetShader(sk_sp<SkShader> shader) {
    skPaint_.setShader(std::move(shader));
    // NEAREST needs no new shader: the image shaders of QORShader have this sampling already.
    if (filterQuality_ != NEAREST) {
        ResampleShader();
    }
}

void Brush::ResampleShader() {
    const SkShader* shader = skPaint_.getShader();
    if (shader == nullptr) {
        return;
    }
    SkMatrix matrix;
    SkTileMode tileModes[2];
    // isAImage returns null for other shaders, such as gradients, which stay as they are. For an
    // image it fills in the matrix and tile modes, which the new shader takes over.
    if (const SkImage* image = shader->isAImage(&matrix, tileModes)) {
        // The sampling of a shader can't be changed, so a new shader replaces it.
        skPaint_.setShader(image->makeShader(tileModes[0], tileModes[1], GetSampling())
                               ->makeWithLocalMatrix(matrix));
    }
}

bool Brush::FillsOpaquely() const {
    // A colour filter or another blend mode might let the background show through, so either gives
    // false.
    return KeepsToShape() && skPaint_.isSrcOver() && skPaint_.getColorFilter() == nullptr &&
           (skPaint_.getShader() == nullptr || skPaint_.getShader()->isOpaque());
}

bool Brush::KeepsToShape() const {
    // Each of these can reach outside the shape: a stroke of width 4, for example, extends 2
    // beyond the edge.
    return skPaint_.getStyle() == SkPaint::kFill_Style && shadow_.radius <= 0 &&
           skPaint_.getPathEffect() == nullptr && skPaint_.getMaskFilter() == nullptr &&
           skPaint_.getImageFilter() == nullptr;
}

}  // namespace KIVO::QOR
