/*
 * Builds Skia path effects from plain parameters and hands them out in newly allocated
 * QORPathEffectSkia wrappers. A wrapper is made even if Skia returns null for the parameters, so a
 * caller learns of a failure from GetSkPathEffect and not from the returned pointer.
 */
#include "qorcoreui_adapter/paint/qor_path_effect.h"

#include "include/effects/SkCornerPathEffect.h"
#include "include/effects/SkDashPathEffect.h"
#include "include/effects/SkDiscretePathEffect.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR {

SkPath1DPathEffect::Style QORPathEffect::GetType(Style style) {
    switch (style) {
        case Style::ROTATE:
            return SkPath1DPathEffect::kRotate_Style;
        case Style::MORPH:
            return SkPath1DPathEffect::kMorph_Style;
        default:
            return SkPath1DPathEffect::kTranslate_Style;
    }
}

QORPathEffectSkia* Render::CreateSkiaDashPathEffect(const float* intervals, int count,
                                                    float phase) {
    return new QORPathEffectSkia(SkDashPathEffect::Make(intervals, count, phase));
}

QORPathEffectSkia* Render::CreateSkiaCornerPathEffect(float radius) {
    return new QORPathEffectSkia(SkCornerPathEffect::Make(radius));
}

QORPathEffectSkia* Render::CreateSkia1DPathEffect(const QORPath& path, float advance, float phase,
                                                  QORPathEffect::Style style) {
    // Skia's effect keeps its own copy of the path, so the caller may change or delete `path`
    // afterwards.
    return new QORPathEffectSkia(SkPath1DPathEffect::Make(QORPathSkia::Of(path), advance, phase,
                                                          QORPathEffect::GetType(style)));
}

QORPathEffectSkia* Render::CreateSkiaDiscretePathEffect(float segmentLength, float deviation) {
    return new QORPathEffectSkia(SkDiscretePathEffect::Make(segmentLength, deviation));
}

QORPathEffectSkia* Render::CreateSkiaComposePathEffect(const QORPathEffect& outer,
                                                       const QORPathEffect& inner) {
    // The pointers are copied into the new effect, which raises their reference counts and keeps
    // both parts alive without their wrappers. If one part is null, Skia returns the other part
    // alone.
    return new QORPathEffectSkia(
        SkPathEffect::MakeCompose(static_cast<const QORPathEffectSkia&>(outer).GetSkPathEffect(),
                                  static_cast<const QORPathEffectSkia&>(inner).GetSkPathEffect()));
}

}  // namespace KIVO::QOR
