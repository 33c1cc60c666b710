#pragma once

#include "include/core/SkPathEffect.h"
#include "include/effects/Sk1DPathEffect.h"

namespace KIVO::QOR {

class QORPath;

/// Changes the outline of a drawing.
class QORPathEffect {
public:
    using HandleType = QORPathEffect;  // the host's handles point to this base class

    /// How a path that is stamped onto an outline follows it: upright, turned or bent.
    enum class Style : int { TRANSLATE = 0, ROTATE = 1, MORPH = 2 };

    /// Converts to Skia's style. An unknown style counts as TRANSLATE.
    static SkPath1DPathEffect::Style GetType(Style style);

    virtual ~QORPathEffect() = default;
};

/// The only implementation of QORPathEffect.
class QORPathEffectSkia : public QORPathEffect {
public:
    explicit QORPathEffectSkia(sk_sp<SkPathEffect> effect) : effect_(std::move(effect)) {}

    /// Returns null if Skia made no effect from the parameters.
    const sk_sp<SkPathEffect>& GetSkPathEffect() const { return effect_; }

private:
    sk_sp<SkPathEffect> effect_;
};

/// The caller owns the effects that these functions return.
namespace Render {

/// `intervals` holds the lengths of dashes and gaps in turn, in pixels. The outline begins `phase`
/// pixels after the start of the first dash. If `count` is odd, there is no Skia effect.
QORPathEffectSkia* CreateSkiaDashPathEffect(const float* intervals, int count, float phase);
QORPathEffectSkia* CreateSkiaCornerPathEffect(float radius);
/// Draws copies of `path` along the outline, one every `advance` pixels. The outline begins `phase`
/// pixels after the place of a copy.
QORPathEffectSkia* CreateSkia1DPathEffect(const QORPath& path, float advance, float phase,
                                          QORPathEffect::Style style);
/// Divides the outline into segments and moves their ends by random distances up to `deviation`.
/// The same outline always gets the same distances.
QORPathEffectSkia* CreateSkiaDiscretePathEffect(float segmentLength, float deviation);
/// Applies `inner`, and then `outer` to the result. The caller may delete both.
QORPathEffectSkia* CreateSkiaComposePathEffect(const QORPathEffect& outer,
                                               const QORPathEffect& inner);

}  // namespace Render

}  // namespace KIVO::QOR
