#pragma once

#include <cstdint>

#include "include/core/SkPaint.h"
#include "include/core/SkSamplingOptions.h"

namespace KIVO::QOR {

class QORShader;

/// A shadow cast by everything that is drawn: the same drawing, blurred, moved and in one colour.
struct QORBlurDrawLooper {
    float dx = 0;
    float dy = 0;
    float radius = 0;
    uint32_t color = 0xFFFFFFFF;  // ARGB

    bool operator==(const QORBlurDrawLooper&) const = default;
};

/// The part of a QORPaint that makes pixels: all that it takes to draw shapes, images and glyphs
/// that have their places. Their records keep no more than this, a third of the paint.
class Brush {
public:
    /// Black, filling, with anti-aliasing.
    Brush() { skPaint_.setAntiAlias(true); }
    explicit Brush(const SkPaint& paint) : skPaint_(paint) {}

    /// What everything is drawn with, but for the shadow: see DrawWithShadow.
    const SkPaint& GetSkPaint() const { return skPaint_; }

    /// How images are sampled, that of a bitmap shader too. What is drawn linearly and much smaller
    /// takes mipmaps, but for a shader.
    enum FilterQuality : int { NEAREST = 0, LINEAR = 1, MIPMAPS = 2, CUBIC = 3 };
    void SetFilterQuality(int quality);
    int GetFilterQuality() const { return filterQuality_; }
    SkSamplingOptions GetSampling() const;

    void SetARGB(uint8_t alpha, uint8_t red, uint8_t green, uint8_t blue);
    uint32_t GetColor() const { return skPaint_.getColor(); }
    void SetColor(uint32_t argb) { skPaint_.setColor(argb); }
    /// Clamped to 0..1.
    void setAlphaf(float alpha);
    void SetAlpha(uint8_t alpha) { skPaint_.setAlpha(alpha); }

    /// A style, cap or join that Skia does not know changes nothing; nor does a negative width or
    /// miter limit.
    void SetStyle(SkPaint::Style style) { skPaint_.setStyle(style); }
    void SetStrokeWidth(float width) { skPaint_.setStrokeWidth(width); }
    void SetStrokeCap(SkPaint::Cap cap) { skPaint_.setStrokeCap(cap); }
    void SetStrokeJoin(SkPaint::Join join) { skPaint_.setStrokeJoin(join); }
    void SetStrokeMiter(float limit) { skPaint_.setStrokeMiter(limit); }
    void SetAntiAlias(bool enabled) { skPaint_.setAntiAlias(enabled); }
    void SetDither(bool enabled) { skPaint_.setDither(enabled); }
    void SetBlendMode(SkBlendMode mode) { skPaint_.setBlendMode(mode); }

    /// Null removes the effect.
    void SetColorFilter(sk_sp<SkColorFilter> filter);
    void SetMaskFilter(sk_sp<SkMaskFilter> filter);
    void SetPathEffect(sk_sp<SkPathEffect> effect);

    /// Shares what the shader draws at this moment, its image sampled by the filter quality; null
    /// removes it.
    void SetShader(const QORShader* shader);
    void SetShader(sk_sp<SkShader> shader);

    /// Its radius is 0 for none. A paint's SetBlurDrawLooper sets it.
    const QORBlurDrawLooper& GetShadow() const { return shadow_; }
    /// A shadow has its own alpha, whatever the paint's. What fades a whole drawing sets this
    /// factor for it too, from 0 to 1.
    void SetShadowOpacity(float opacity) { shadowOpacity_ = opacity; }
    float GetShadowOpacity() const { return shadowOpacity_; }

    /// Whether it is known to colour nothing beside the shape that it fills.
    bool KeepsToShape() const;
    /// Whether it is known to leave nothing to be seen below the shape that it fills, its alpha
    /// aside.
    bool HidesWhatItFills() const;

protected:
    SkPaint skPaint_;
    QORBlurDrawLooper shadow_;

private:
    void ResampleShader();

    float shadowOpacity_ = 1;
    int filterQuality_ = 0;
};

}  // namespace KIVO::QOR
