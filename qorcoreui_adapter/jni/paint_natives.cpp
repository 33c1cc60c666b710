#include <algorithm>
#include <new>

#include "base/numbers.h"
#include "base/text_utils.h"
#include "include/core/SkColorFilter.h"
#include "kivo_qor_render_Paint.h"
#include "platform/minikin/LocaleList.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_mask_filter.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/paint/qor_path_effect.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

constexpr const char* NO_WIDTHS = "Paint JNI: advanceWidths is nullptr";

/// Null, with a log line, for 0.
QORPaint* PaintOf(jlong handle, const char* message = "JNI: paint is nullptr") {
    QORPaint* paint = nullptr;
    FindObject(handle, paint, message);
    return paint;
}

template <typename T>
constexpr T WithoutPaint() {
    return std::is_same_v<T, jboolean> ? T(JNI_FALSE) : T(-1);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Paint

STATIC_NATIVE(jlong, nativeGetPaintHandle) {
    return ToHandle(new (std::nothrow) QORPaint(), "JNI: paint is nullptr");
}

STATIC_NATIVE(jlong, nativeGetPaintHandleWithPaint, jlong jSource) {
    const QORPaint* source = PaintOf(jSource, "Paint JNI: paramPaint is nullptr");
    return source != nullptr
               ? ToHandle(new (std::nothrow) QORPaint(*source), "Paint JNI: paint is nullptr")
               : 0;
}

STATIC_NATIVE(void, nativeSet, jlong handle, jlong jSource) {
    QORPaint* paint = PaintOf(handle);
    const QORPaint* source =
        paint != nullptr ? PaintOf(jSource, "JNI: srcPaint is nullptr") : nullptr;
    if (source != nullptr) {
        *paint = *source;
    }
}

STATIC_NATIVE(void, nativeReset, jlong handle) {
    if (QORPaint* paint = PaintOf(handle)) {
        paint->Reset();
    }
}

// Natives that set or answer one thing: name, type, and how. -------------------------------------

/// The last argument may use `paint`, `skPaint` and `value`.
#define SET(name, type, ...)                              \
    STATIC_NATIVE(void, name, jlong handle, type value) { \
        if (QORPaint* paint = PaintOf(handle)) {          \
            __VA_ARGS__;                                  \
        }                                                 \
    }
/// Without a paint, a flag is false and a number -1.
#define GET(name, type, ...)                                          \
    STATIC_NATIVE(type, name, jlong handle) {                         \
        const QORPaint* paint = PaintOf(handle);                      \
        return paint != nullptr ? __VA_ARGS__ : WithoutPaint<type>(); \
    }

SET(nativeSetColor, jint, paint->SetColor(value))
SET(nativeSetAlpha, jfloat, paint->setAlphaf(value))
GET(nativeGetAlpha, jfloat, paint->GetSkPaint().getAlphaf())
// Skia leaves the paint as it is for a style or join that it does not know.
SET(nativeSetStyle, jint, paint->SetStyle(static_cast<SkPaint::Style>(value & 0xFF)))
GET(nativeGetStyle, jint, paint->GetSkPaint().getStyle())
SET(nativeSetStrokeWidth, jfloat, paint->SetStrokeWidth(value))
GET(nativeGetStrokeWidth, jfloat, paint->GetSkPaint().getStrokeWidth())
SET(nativeSetStrokeMiter, jfloat, paint->SetStrokeMiter(value))
GET(nativeGetStrokeMiter, jfloat, paint->GetSkPaint().getStrokeMiter())
GET(nativeGetStrokeCap, jint, paint->GetSkPaint().getStrokeCap())
SET(nativeSetStrokeJoin, jint, paint->SetStrokeJoin(static_cast<SkPaint::Join>(value & 0xFF)))
GET(nativeGetStrokeJoin, jint, paint->GetSkPaint().getStrokeJoin())
SET(nativeSetAntiAlias, jboolean, paint->SetAntiAlias(value))
GET(nativeIsAntiAlias, jboolean, paint->GetSkPaint().isAntiAlias())
SET(nativeSetDither, jboolean, paint->SetDither(value))
GET(nativeGetDither, jboolean, paint->GetSkPaint().isDither())
SET(nativeSetFilterBitmap, jboolean, paint->SetFilterQuality(value ? 1 : 0))
GET(nativeGetFilterBitmap, jboolean, paint->GetFilterQuality() != 0)

GET(nativeGetDashIntervalCount, jint, paint->GetDashIntervalCount())
SET(nativeSetDashPathEffectPhase, jfloat, paint->SetDashPathEffectPhase(value))
GET(nativeGetDashPathEffectPhase, jfloat, paint->GetDashPhase())
SET(nativeSetCornerPathEffectRadius, jfloat, paint->SetCornerPathEffectRadius(value))
GET(nativeGetCornerPathEffectRadius, jfloat, paint->GetCornerPathEffectRadius())

SET(nativeSetTextSize, jint, paint->SetTextSize(value))
GET(nativeGetTextSize, jint, paint->GetTextSize())
SET(nativeSetTextAlign, jint, paint->SetTextAlignment(value))
GET(nativeGetTextAlign, jint, static_cast<jint>(paint->GetTextAlignment()))
SET(nativeSetMaxLines, jint, paint->SetMaxLines(value))
GET(nativeGetMaxLines, jint, paint->GetMaxLines())
SET(nativeSetMultipleLine, jboolean, paint->SetMultipleLine(value))
GET(nativeGetMultipleLine, jboolean, paint->IsMultipleLine())
GET(nativeGetLineHeightCoefficient, jfloat, paint->GetLineHeightCoefficient())
GET(nativeGetLineHeightOffset, jfloat, paint->GetLineHeightOffset())
GET(nativeGetPositionX, jint, TruncToInt(paint->GetPosition().x))
GET(nativeGetPositionY, jint, TruncToInt(paint->GetPosition().y))
SET(nativeHorizontalZoom, jfloat, paint->SetScaleX(value))
SET(nativeHorizontalTilt, jfloat, paint->SetSkewX(value))
SET(nativeSetLetterSpacing, jfloat, paint->SetLetterSpacing(value))
SET(nativeSetFakeBoldText, jboolean, paint->SetFakeBold(value))
GET(nativeIsFakeBoldText, jboolean, paint->IsFakeBold())
SET(nativeSetStrikeThrough, jboolean, paint->SetStrikeThrough(value))
SET(nativeSetUnderLine, jboolean, paint->SetUnderline(value))
GET(nativeIsUnderLined, jboolean, paint->IsUnderline())
SET(nativeSetSubpixel, jboolean, paint->SetSubpixel(value))
SET(nativeSetTruncationMode, jint, paint->SetTruncationMode(value))
SET(nativeSetFontFeatures, jstring, paint->SetFontFeatureSettings(JStringToString(env, value)))
SET(nativeSetLocales, jstring,
    paint->SetLocaleListId(minikin::registerLocaleList(JStringToString(env, value))))
SET(nativeSetFont, jlong, paint->SetFont(FromHandle<Font>(value)))

GET(nativeAscent, jfloat, paint->GetFontMetrics().ascent)
GET(nativeDescent, jfloat, paint->GetFontMetrics().descent)

STATIC_NATIVE(void, nativeSetStrokeCap, jlong handle, jint cap) {
    QORPaint* paint = PaintOf(handle);
    if (paint != nullptr && cap >= 0 && cap < SkPaint::kCapCount) {
        paint->SetStrokeCap(static_cast<SkPaint::Cap>(cap));
    }
}

STATIC_NATIVE(void, nativeSetBlendMode, jlong handle, jint mode) {
    QORPaint* paint = PaintOf(handle);
    if (paint != nullptr && HostValues::IsBlendMode(mode)) {
        paint->SetBlendMode(static_cast<SkBlendMode>(mode));
    }
}

STATIC_NATIVE(void, nativeSetPosition, jlong handle, jint x, jint y) {
    if (QORPaint* paint = PaintOf(handle)) {
        paint->SetPosition({static_cast<float>(x), static_cast<float>(y)});
    }
}

STATIC_NATIVE(jstring, nativeGetFontFeatures, jlong handle) {
    const QORPaint* paint = PaintOf(handle);
    return paint != nullptr
               ? U16StringToJString(env, TextUtils::StringToU16(paint->GetFontFeatureSettings()))
               : nullptr;
}

// Effects. ---------------------------------------------------------------------------------------

SET(nativeSetShader, jlong, paint->SetShader(FromHandle<QORShader>(value)))
SET(nativeSetColorFilterWithFilterHandle, jlong,
    paint->SetColorFilter(sk_ref_sp(FromHandle<SkColorFilter>(value))))
SET(nativeSetMaskFilter, jlong,
    paint->SetMaskFilter(value != 0 ? FromHandle<QORMaskFilterSkia>(value)->GetSkMaskFilter()
                                    : nullptr))

STATIC_NATIVE(void, nativeSetPathEffect, jlong handle, jlong jEffect) {
    if (QORPaint* paint = PaintOf(handle, "Paint JNI: native paint is nullptr")) {
        const auto* effect = FromHandle<QORPathEffectSkia>(jEffect);
        paint->SetPathEffect(effect != nullptr ? effect->GetSkPathEffect() : nullptr);
    }
}

STATIC_NATIVE(void, nativeSetColorFilter, jlong handle, jfloatArray jMatrix) {
    if (QORPaint* paint = PaintOf(handle)) {
        float matrix[QORPaint::COLOR_MATRIX_SIZE];
        paint->SetQORPaintColorFilter(ReadArray(env, jMatrix, matrix) ? matrix : nullptr);
    }
}

STATIC_NATIVE(void, nativeSetBlurDrawLooper, jlong handle, jfloat dx, jfloat dy, jfloat radius,
              jint color) {
    if (QORPaint* paint = PaintOf(handle, "Paint JNI: paint is null")) {
        paint->SetBlurDrawLooper({dx, dy, radius, static_cast<uint32_t>(color)});
    }
}

STATIC_NATIVE(void, nativeSetGradientShaderColor, jlong handle, jintArray jColors) {
    QORPaint* paint = PaintOf(handle);
    if (paint == nullptr) {
        return;
    }
    jint colors[2];
    if (!ReadArray(env, jColors, colors)) {
        LogError("Paint jni SetGradientShaderColor: Set gradientShaderColor failed");
        return;
    }
    paint->SetGradientShaderColors({colors[0], colors[1]});
}

STATIC_NATIVE(void, nativeSetDashPathEffectIntervals, jlong handle, jfloatArray jIntervals,
              jint count) {
    QORPaint* paint = PaintOf(handle);
    if (paint == nullptr) {
        return;
    }
    if (!HasElements(env, jIntervals, std::max(count, 0))) {
        LogError("Paint jni SetDashPathEffectIntervals: Set dashPathEffectIntervals failed");
        return;
    }
    float intervals[QORPaint::MAX_DASH_INTERVALS];  // the paint refuses more without reading them
    env->GetFloatArrayRegion(jIntervals, 0, std::clamp(count, 0, QORPaint::MAX_DASH_INTERVALS),
                             intervals);
    paint->SetDashPathEffectIntervals(intervals, count);
}

// Text. ------------------------------------------------------------------------------------------

STATIC_NATIVE(jobject, nativeGetFontMetrics, jlong handle) {
    const QORPaint* paint = PaintOf(handle);
    return paint != nullptr ? HostValues::NewFontMetrics(env, paint->GetFontMetrics()) : nullptr;
}

STATIC_NATIVE(jfloat, nativeMeasureText, jlong handle, jstring jText) {
    const QORPaint* paint = PaintOf(handle);
    return paint != nullptr ? paint->MeasureText(JStringToU16String(env, jText), /*rtl=*/false)
                            : -1;
}

STATIC_NATIVE(jobject, nativeGetTextBounds, jlong handle, jstring jText) {
    const QORPaint* paint = PaintOf(handle);
    if (paint == nullptr) {
        return nullptr;
    }
    const RectT<int> bounds = paint->GetTextBounds(JStringToU16String(env, jText));
    return HostValues::NewRect(env, bounds.x, bounds.y,
                               SaturatedInt(int64_t{bounds.x} + bounds.width),
                               SaturatedInt(int64_t{bounds.y} + bounds.height));
}

STATIC_NATIVE(jfloat, nativeGetAdvanceWidths, jlong handle, jstring jText, jfloatArray jWidths) {
    const QORPaint* paint = PaintOf(handle);
    if (paint == nullptr) {
        return -1;
    }
    const std::u16string text = JStringToU16String(env, jText);
    if (!HasElements(env, jWidths, text.size())) {
        LogError("%s", NO_WIDTHS);
        return -1;
    }
    std::vector<float> widths(text.size());
    const float total = paint->GetAdvanceWidths(text, widths.data(), /*rtl=*/false);
    WriteArray(env, jWidths, widths.data(), widths.size());
    return total;
}

STATIC_NATIVE(jint, nativeGetDisplayNumber, jlong handle, jstring jText, jboolean forwards,
              jfloat maxWidth, jfloatArray jWidths) {
    const QORPaint* paint = PaintOf(handle);
    if (paint == nullptr) {
        return -1;
    }
    const std::u16string text = JStringToU16String(env, jText);
    if (!HasElements(env, jWidths, text.size())) {
        LogError("%s", NO_WIDTHS);
        return 0;
    }
    std::vector<float> widths(text.size());
    const int count = paint->BreakText(text, forwards, maxWidth, widths.data(), /*rtl=*/false);
    WriteArray(env, jWidths, widths.data(), widths.size());
    return count;
}

STATIC_NATIVE(void, nativeAddTextToPath, jlong handle, jstring jText, jfloat x, jfloat y,
              jlong jPath) {
    if (handle == 0 || jPath == 0) {
        LogError("JNI: null input for GetTextPath.");
        return;
    }
    FromHandle<QORPaint>(handle)->GetTextPath(JStringToU16String(env, jText), x, y,
                                              FromHandle<QORPath>(jPath));
}

STATIC_NATIVE(jboolean, nativeGetFillPath, jlong handle, jlong jSource, jlong jDestination) {
    if (handle == 0 || jSource == 0 || jDestination == 0) {
        LogError("JNI: null input for GetFillPath.");
        return JNI_FALSE;
    }
    const SkPath& source = FromHandle<QORPathSkia>(jSource)->GetSkiaPathRef();
    SkPath outline;
    if (!FromHandle<QORPaint>(handle)->GetSkPaint().getFillPath(source, &outline)) {
        return JNI_FALSE;
    }
    FromHandle<QORPathSkia>(jDestination)->SetSkiaPath(outline);
    return JNI_TRUE;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_Paint_00024PaintCleaner

STATIC_NATIVE(void, nativePaintRelease, jlong handle) {
    delete PaintOf(handle);
}
