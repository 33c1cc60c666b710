#pragma once

#include "include/core/SkPathEffect.h"
#include "include/effects/Sk1DPathEffect.h"

namespace KIVO::QOR {

class QORPath;

/// Changes the outline of what is drawn.
class QORPathEffect {
public:
    using HandleType = QORPathEffect;

    /// How a stamp follows the outline: upright, turned with it, or bent along it.
    enum class Style : int { TRANSLATE = 0, ROTATE = 1, MORPH = 2 };

    /// An unknown style counts as TRANSLATE.
    static SkPath1DPathEffect::Style GetType(Style style);

    virtual ~QORPathEffect() = default;
};

/// The one implementation of QORPathEffect.
class QORPathEffectSkia : public QORPathEffect {
public:
    explicit QORPathEffectSkia(sk_sp<SkPathEffect> effect) : effect_(std::move(effect)) {}

    /// Null when the parameters gave none.
    const sk_sp<SkPathEffect>& GetSkPathEffect() const { return effect_; }

private:
    sk_sp<SkPathEffect> effect_;
};

/// The caller owns the effects.
namespace Render {

/// Lengths of lines and gaps in turn.
QORPathEffectSkia* CreateSkiaDashPathEffect(const float* intervals, int count, float phase);
QORPathEffectSkia* CreateSkiaCornerPathEffect(float radius);
/// Stamps `path` onto the outline every `advance` pixels.
QORPathEffectSkia* CreateSkia1DPathEffect(const QORPath& path, float advance, float phase,
                                          QORPathEffect::Style style);
/// Cuts the outline into segments and moves their ends by up to `deviation`, the same way each
/// time.
QORPathEffectSkia* CreateSkiaDiscretePathEffect(float segmentLength, float deviation);
/// Applies `inner` first. Shares both effects.
QORPathEffectSkia* CreateSkiaComposePathEffect(const QORPathEffect& outer,
                                               const QORPathEffect& inner);

}  // namespace Render

}  // namespace KIVO::QOR
