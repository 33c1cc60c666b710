#pragma once

#include <cstdint>

#include "include/core/SkPaint.h"
#include "include/core/SkSamplingOptions.h"

namespace KIVO::QOR {

class QORShader;

/// The parameters of the shadow that a paint adds to everything it draws: the same drawing again,
/// blurred, moved and in one colour.
struct QORBlurDrawLooper {
    float dx = 0;
    float dy = 0;
    float radius = 0;             // of the blur, in pixels; 0 or less for no shadow
    uint32_t color = 0xFFFFFFFF;  // ARGB

    bool operator==(const QORBlurDrawLooper&) const = default;
};

/// The part of a QORPaint that is needed to draw shapes, images and glyphs. The rest of the paint
/// serves to lay out text. Most recorded canvas calls store only a Brush, since it is much smaller.
class Brush {
public:
    /// Creates a black brush that fills shapes, with anti-aliasing.
    Brush() { skPaint_.setAntiAlias(true); }
    explicit Brush(const SkPaint& paint) : skPaint_(paint) {}

    /// Returns the Skia paint, which does not draw the shadow. DrawWithShadow draws both.
    const SkPaint& GetSkPaint() const { return skPaint_; }

    /// How images and bitmap shaders are sampled. LINEAR uses no mipmaps, but the canvas then draws
    /// a much reduced bitmap from a smaller copy.
    enum FilterQuality : int { NEAREST = 0, LINEAR = 1, MIPMAPS = 2, CUBIC = 3 };
    void SetFilterQuality(int quality);
    int GetFilterQuality() const { return filterQuality_; }
    SkSamplingOptions GetSampling() const;

    void SetARGB(uint8_t alpha, uint8_t red, uint8_t green, uint8_t blue);
    uint32_t GetColor() const { return skPaint_.getColor(); }
    void SetColor(uint32_t argb) { skPaint_.setColor(argb); }
    /// `alpha` is clamped to the range from 0 to 1.
    void setAlphaf(float alpha);
    void SetAlpha(uint8_t alpha) { skPaint_.setAlpha(alpha); }

    // A style, cap or join that Skia does not know is ignored, and so is a negative width or miter
    // limit.
    void SetStyle(SkPaint::Style style) { skPaint_.setStyle(style); }
    void SetStrokeWidth(float width) { skPaint_.setStrokeWidth(width); }
    void SetStrokeCap(SkPaint::Cap cap) { skPaint_.setStrokeCap(cap); }
    void SetStrokeJoin(SkPaint::Join join) { skPaint_.setStrokeJoin(join); }
    void SetStrokeMiter(float limit) { skPaint_.setStrokeMiter(limit); }
    void SetAntiAlias(bool enabled) { skPaint_.setAntiAlias(enabled); }
    void SetDither(bool enabled) { skPaint_.setDither(enabled); }
    void SetBlendMode(SkBlendMode mode) { skPaint_.setBlendMode(mode); }

    // Null removes the filter or effect.
    void SetColorFilter(sk_sp<SkColorFilter> filter);
    void SetMaskFilter(sk_sp<SkMaskFilter> filter);
    void SetPathEffect(sk_sp<SkPathEffect> effect);

    /// Sets the Skia shader that `shader` has now: later changes of `shader` do not reach the
    /// brush. An image is sampled with the brush's filter quality. Null removes the shader.
    void SetShader(const QORShader* shader);
    void SetShader(sk_sp<SkShader> shader);

    /// Returns the shadow, which QORPaint::SetBlurDrawLooper sets.
    const QORBlurDrawLooper& GetShadow() const { return shadow_; }
    /// Sets a factor for the alpha of the shadow, from 0 to 1. The shadow ignores the alpha of the
    /// paint, so this is needed to fade a drawing together with its shadow.
    void SetShadowOpacity(float opacity) { shadowOpacity_ = opacity; }
    float GetShadowOpacity() const { return shadowOpacity_; }

    /// Returns true if the brush surely draws nothing outside the shape that it fills.
    bool KeepsToShape() const;
    /// Returns true if the brush surely hides everything below the shape that it fills, provided
    /// that its alpha is 1. The caller has to check the alpha: that of a recorded brush may have
    /// been changed to fade a layer.
    bool FillsOpaquely() const;

protected:
    SkPaint skPaint_;
    QORBlurDrawLooper shadow_;

private:
    /// Gives an image shader the sampling of the present filter quality.
    void ResampleShader();

    float shadowOpacity_ = 1;
    int filterQuality_ = NEAREST;
};

}  // namespace KIVO::QOR
