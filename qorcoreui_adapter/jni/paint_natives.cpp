/*
 * Gives the host's Paint class access to a native QORPaint through a handle, from creation and
 * copying to properties, effects, text measurement and release. Plain properties are SETTER and
 * GETTER lines; natives are written out where a value needs a range check, a conversion or a
 * second object. Effects arrive as handles of their own, and 0 passes a null pointer to the paint.
 * The text natives convert the string to UTF-16, let the paint measure it, and copy any widths
 * into an array that the host provides. SELF supplies the results for handle 0.
 */
#include <algorithm>
#include <new>

#include "base/numbers.h"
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
#include "qorcoreui_adapter/paint/qor_shader.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

// Logged by both natives that fill a width array, and also if the array exists but is shorter than
// the text.
constexpr const char* NO_WIDTHS = "Paint JNI: advanceWidths is nullptr";

/// For handle 0, natives that return a flag return false, and those that return a number -1.
constexpr Receiver<QORPaint> SELF{"JNI: paint is nullptr", -1};

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Paint

// If there is no memory, the nothrow form of new yields null instead of throwing through the JNI
// frame. ToHandle then logs the message and returns 0, so the host has to expect 0. Other handles
// must end in nativePaintRelease.
STATIC_NATIVE(jlong, nativeGetPaintHandle) {
    return ToHandle(new (std::nothrow) QORPaint(), "JNI: paint is nullptr");
}

STATIC_NATIVE(jlong, nativeGetPaintHandleWithPaint, jlong jSource) {
    const QORPaint* source = SELF(jSource, "Paint JNI: paramPaint is nullptr");
    // The copy is a separate object with its own handle, to be released independently of the
    // source. The result is 0 both for a missing source and for a failed allocation.
    return source != nullptr
               ? ToHandle(new (std::nothrow) QORPaint(*source), "Paint JNI: paint is nullptr")
               : 0;
}

STATIC_NATIVE(void, nativeSet, jlong handle, jlong jSource) {
    QORPaint* paint = nullptr;
    QORPaint* source = nullptr;
    // Both handles are checked before the assignment, so if one is 0, the paint keeps its
    // properties.
    if (SELF.Find(handle, paint) && SELF.Find(jSource, source, "JNI: srcPaint is nullptr")) {
        *paint = *source;
    }
}

STATIC_NATIVE(void, nativeReset, jlong handle) {
    if (QORPaint* paint = SELF(handle)) {
        paint->Reset();
    }
}

// Properties. ------------------------------------------------------------------------------------

SETTER(nativeSetColor, jint, SetColor)
SETTER(nativeSetAlpha, jfloat, setAlphaf)
GETTER(nativeGetAlpha, jfloat, GetSkPaint().getAlphaf)
// Skia ignores an unknown style here, and an unknown join in nativeSetStrokeJoin.
SETTER(nativeSetStyle, jint, SetStyle)
GETTER(nativeGetStyle, jint, GetSkPaint().getStyle)
SETTER(nativeSetStrokeWidth, jfloat, SetStrokeWidth)
GETTER(nativeGetStrokeWidth, jfloat, GetSkPaint().getStrokeWidth)
SETTER(nativeSetStrokeMiter, jfloat, SetStrokeMiter)
GETTER(nativeGetStrokeMiter, jfloat, GetSkPaint().getStrokeMiter)
GETTER(nativeGetStrokeCap, jint, GetSkPaint().getStrokeCap)
SETTER(nativeSetStrokeJoin, jint, SetStrokeJoin)
GETTER(nativeGetStrokeJoin, jint, GetSkPaint().getStrokeJoin)
SETTER(nativeSetAntiAlias, jboolean, SetAntiAlias)
GETTER(nativeIsAntiAlias, jboolean, GetSkPaint().isAntiAlias)
SETTER(nativeSetDither, jboolean, SetDither)
GETTER(nativeGetDither, jboolean, GetSkPaint().isDither)

STATIC_NATIVE(void, nativeSetFilterBitmap, jlong handle, jboolean value) {
    if (QORPaint* paint = SELF(handle)) {
        // The host knows just on and off, which become these two qualities.
        paint->SetFilterQuality(value ? Brush::LINEAR : Brush::NEAREST);
    }
}

STATIC_NATIVE(jboolean, nativeGetFilterBitmap, jlong handle) {
    const QORPaint* paint = SELF(handle);
    // Compares with NEAREST rather than LINEAR, so that a better quality than LINEAR also counts
    // as filtering.
    return paint != nullptr && paint->GetFilterQuality() != Brush::NEAREST;
}

GETTER(nativeGetDashIntervalCount, jint, GetDashIntervalCount)
SETTER(nativeSetDashPathEffectPhase, jfloat, SetDashPathEffectPhase)
GETTER(nativeGetDashPathEffectPhase, jfloat, GetDashPhase)
SETTER(nativeSetCornerPathEffectRadius, jfloat, SetCornerPathEffectRadius)
GETTER(nativeGetCornerPathEffectRadius, jfloat, GetCornerPathEffectRadius)
SETTER(nativeSetTextSize, jint, SetTextSize)
GETTER(nativeGetTextSize, jint, GetTextSize)
SETTER(nativeSetTextAlign, jint, SetTextAlignment)
GETTER(nativeGetTextAlign, jint, GetTextAlignment)
SETTER(nativeSetMaxLines, jint, SetMaxLines)
GETTER(nativeGetMaxLines, jint, GetMaxLines)
SETTER(nativeSetMultipleLine, jboolean, SetMultipleLine)
GETTER(nativeGetMultipleLine, jboolean, IsMultipleLine)
GETTER(nativeGetLineHeightCoefficient, jfloat, GetLineHeightCoefficient)
GETTER(nativeGetLineHeightOffset, jfloat, GetLineHeightOffset)

STATIC_NATIVE(jint, nativeGetPositionX, jlong handle) {
    const QORPaint* paint = SELF(handle);
    // A result of -1 is ambiguous: it is also a possible position.
    return paint != nullptr ? TruncToInt(paint->GetPosition().x) : SELF.numberForHandleZero;
}

STATIC_NATIVE(jint, nativeGetPositionY, jlong handle) {
    const QORPaint* paint = SELF(handle);
    return paint != nullptr ? TruncToInt(paint->GetPosition().y) : SELF.numberForHandleZero;
}

SETTER(nativeHorizontalZoom, jfloat, SetScaleX)
SETTER(nativeHorizontalTilt, jfloat, SetSkewX)
SETTER(nativeSetLetterSpacing, jfloat, SetLetterSpacing)
SETTER(nativeSetFakeBoldText, jboolean, SetFakeBold)
GETTER(nativeIsFakeBoldText, jboolean, IsFakeBold)
SETTER(nativeSetStrikeThrough, jboolean, SetStrikeThrough)
SETTER(nativeSetUnderLine, jboolean, SetUnderline)
GETTER(nativeIsUnderLined, jboolean, IsUnderline)
SETTER(nativeSetSubpixel, jboolean, SetSubpixel)
SETTER(nativeSetTruncationMode, jint, SetTruncationMode)
SETTER(nativeSetFontFeatures, jstring, SetFontFeatureSettings)
GETTER(nativeGetFontFeatures, jstring, GetFontFeatureSettings)

STATIC_NATIVE(void, nativeSetLocales, jlong handle, jstring value) {
    if (QORPaint* paint = SELF(handle)) {
        // The paint does not get the string itself. Minikin registers the list of locales and
        // returns a number for it, and the paint stores that number.
        paint->SetLocaleListId(minikin::registerLocaleList(JStringToString(env, value)));
    }
}

SETTER(nativeSetFont, jlong, SetFont)

STATIC_NATIVE(jfloat, nativeAscent, jlong handle) {
    const QORPaint* paint = SELF(handle);
    // Taken from the same GetFontMetrics that nativeDescent and nativeGetFontMetrics read, so the
    // natives agree as long as the paint does not change.
    return paint != nullptr ? paint->GetFontMetrics().ascent : SELF.numberForHandleZero;
}

STATIC_NATIVE(jfloat, nativeDescent, jlong handle) {
    const QORPaint* paint = SELF(handle);
    return paint != nullptr ? paint->GetFontMetrics().descent : SELF.numberForHandleZero;
}

// Not a SETTER: the enum SkPaint::Cap has no fixed underlying type, so casting an unknown number to
// it would be undefined behaviour.
STATIC_NATIVE(void, nativeSetStrokeCap, jlong handle, jint cap) {
    QORPaint* paint = SELF(handle);
    // Skia has three caps: 0 is butt, 1 round and 2 square. Any other number leaves the current
    // cap in place.
    if (paint != nullptr && cap >= 0 && cap < SkPaint::kCapCount) {
        paint->SetStrokeCap(static_cast<SkPaint::Cap>(cap));
    }
}

// Modes are cut to a byte, so 259 has the same effect as 259 - 256 = 3.
STATIC_NATIVE(void, nativeSetBlendMode, jlong handle, jint mode) {
    if (QORPaint* paint = SELF(handle)) {
        // Only the lowest eight bits count. Skia takes an unknown mode for kSrcOver.
        paint->SetBlendMode(static_cast<SkBlendMode>(static_cast<uint8_t>(mode)));
    }
}

STATIC_NATIVE(void, nativeSetPosition, jlong handle, jint x, jint y) {
    if (QORPaint* paint = SELF(handle)) {
        // A float holds integers exactly up to 2^24. Beyond that the position is rounded: 16777217
        // is stored as 16777216, and the getters return that.
        paint->SetPosition({static_cast<float>(x), static_cast<float>(y)});
    }
}

// Effects. ---------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeSetShader, jlong handle, jlong value) {
    if (QORPaint* paint = SELF(handle)) {
        // A handle of 0 becomes a null pointer, with which the paint is left without a shader from
        // the host.
        paint->SetShader(FromHandle<QORShader>(value));
    }
}

STATIC_NATIVE(void, nativeSetColorFilterWithFilterHandle, jlong handle, jlong value) {
    if (QORPaint* paint = SELF(handle)) {
        // The handle keeps its own reference. sk_ref_sp adds another one for the paint; without
        // it, the paint would later drop a reference that belongs to the host. For null it returns
        // an empty pointer.
        paint->SetColorFilter(sk_ref_sp(FromHandle<SkColorFilter>(value)));
    }
}

STATIC_NATIVE(void, nativeSetMaskFilter, jlong handle, jlong value) {
    if (QORPaint* paint = SELF(handle)) {
        // The test is needed because GetSkMaskFilter is called on the object, which does not exist
        // for handle 0.
        paint->SetMaskFilter(value != 0 ? FromHandle<QORMaskFilterSkia>(value)->GetSkMaskFilter()
                                        : nullptr);
    }
}

STATIC_NATIVE(void, nativeSetPathEffect, jlong handle, jlong jEffect) {
    if (QORPaint* paint = SELF(handle, "Paint JNI: native paint is nullptr")) {
        const auto* effect = FromHandle<QORPathEffectSkia>(jEffect);
        // As with the mask filter, handle 0 must not be dereferenced and passes null on.
        paint->SetPathEffect(effect != nullptr ? effect->GetSkPathEffect() : nullptr);
    }
}

STATIC_NATIVE(void, nativeSetColorFilter, jlong handle, jfloatArray jMatrix) {
    if (QORPaint* paint = SELF(handle)) {
        float matrix[QORPaint::COLOR_MATRIX_SIZE];
        // `matrix` has defined contents only if the read succeeds. A failed read is not an error
        // here: the paint gets null instead, whereas nativeSetGradientShaderColor leaves the paint
        // alone in that case.
        paint->SetQORPaintColorFilter(ReadFirstElements(env, jMatrix, matrix) ? matrix : nullptr);
    }
}

STATIC_NATIVE(void, nativeSetBlurDrawLooper, jlong handle, jfloat dx, jfloat dy, jfloat radius,
              jint color) {
    if (QORPaint* paint = SELF(handle, "Paint JNI: paint is null")) {
        // Java has no unsigned int, so a colour with its highest bit set arrives as a negative
        // number. The cast keeps the bits: -16777216 becomes 0xFF000000.
        paint->SetBlurDrawLooper({dx, dy, radius, static_cast<uint32_t>(color)});
    }
}

STATIC_NATIVE(void, nativeSetGradientShaderColor, jlong handle, jintArray jColors) {
    QORPaint* paint = SELF(handle);
    if (paint == nullptr) {
        return;
    }
    jint colors[2];
    // Both colours have to be read before the paint is changed. If the array does not supply them,
    // the old gradient colours stay.
    if (!ReadFirstElements(env, jColors, colors)) {
        LogError("Paint jni SetGradientShaderColor: Set gradientShaderColor failed");
        return;
    }
    paint->SetGradientShaderColors({colors[0], colors[1]});
}

STATIC_NATIVE(void, nativeSetDashPathEffectIntervals, jlong handle, jfloatArray jIntervals,
              jint count) {
    QORPaint* paint = SELF(handle);
    if (paint == nullptr) {
        return;
    }
    // A negative count is taken as 0 here, so it does not demand any elements. For a positive
    // count, the array has to hold at least that many, or the paint keeps its old intervals.
    if (!HasElements(env, jIntervals, std::max(count, 0))) {
        LogError("Paint jni SetDashPathEffectIntervals: Set dashPathEffectIntervals failed");
        return;
    }
    // If `count` is larger than MAX_DASH_INTERVALS, the paint does not read `intervals`.
    float intervals[QORPaint::MAX_DASH_INTERVALS];
    // The clamp protects the fixed array on the stack: one interval more than MAX_DASH_INTERVALS
    // would be written past its end. A negative count copies nothing.
    env->GetFloatArrayRegion(jIntervals, 0, std::clamp(count, 0, QORPaint::MAX_DASH_INTERVALS),
                             intervals);
    // Passes the original count and not the clamped one, so that the paint can recognize a count
    // that is too large.
    paint->SetDashPathEffectIntervals(intervals, count);
}

// Text. ------------------------------------------------------------------------------------------

STATIC_NATIVE(jobject, nativeGetFontMetrics, jlong handle) {
    const QORPaint* paint = SELF(handle);
    return paint != nullptr ? HostValues::NewFontMetrics(env, paint->GetFontMetrics()) : nullptr;
}

STATIC_NATIVE(jfloat, nativeMeasureText, jlong handle, jstring jText) {
    const QORPaint* paint = SELF(handle);
    // The direction is fixed to left to right, as in the other natives that measure widths.
    return paint != nullptr ? paint->MeasureText(JStringToU16String(env, jText), /*rtl=*/false)
                            : SELF.numberForHandleZero;
}

STATIC_NATIVE(jobject, nativeGetTextBounds, jlong handle, jstring jText) {
    const QORPaint* paint = SELF(handle);
    if (paint == nullptr) {
        return nullptr;
    }
    const RectT<int> bounds = paint->GetTextBounds(JStringToU16String(env, jText));
    // Hands over the right and bottom edges instead of a width and height: a box from x = 2 to x =
    // 12 is passed as 2 and 12, not as 2 and 10.
    return HostValues::NewRect(env, bounds.x, bounds.y, bounds.Right(), bounds.Bottom());
}

STATIC_NATIVE(jfloat, nativeGetAdvanceWidths, jlong handle, jstring jText, jfloatArray jWidths) {
    const QORPaint* paint = SELF(handle);
    if (paint == nullptr) {
        return SELF.numberForHandleZero;
    }
    const std::u16string text = JStringToU16String(env, jText);
    // There is one width per UTF-16 unit, as in a Java string, so a character outside the basic
    // plane needs two elements. The check comes before the measuring, so a short array costs no
    // work and stays unchanged.
    if (!HasElements(env, jWidths, text.size())) {
        LogError("%s", NO_WIDTHS);
        return -1;
    }
    std::vector<float> widths(text.size());
    const float total = paint->GetAdvanceWidths(text, widths.data(), /*rtl=*/false);
    // Elements of the host's array beyond the length of the text keep their values.
    WriteArray(env, jWidths, widths.data(), widths.size());
    return total;
}

// Despite its name, returns how many UTF-16 units of the text fit into `maxWidth`.
STATIC_NATIVE(jint, nativeGetDisplayNumber, jlong handle, jstring jText, jboolean forwards,
              jfloat maxWidth, jfloatArray jWidths) {
    const QORPaint* paint = SELF(handle);
    if (paint == nullptr) {
        return SELF.numberForHandleZero;
    }
    const std::u16string text = JStringToU16String(env, jText);
    // A short array gives 0, as if nothing fitted, while handle 0 gives -1.
    if (!HasElements(env, jWidths, text.size())) {
        LogError("%s", NO_WIDTHS);
        return 0;
    }
    std::vector<float> widths(text.size());
    // The widths go to a native buffer first, because the paint needs a plain float pointer. They
    // are copied to the host whatever the count is.
    const int count = paint->BreakText(text, forwards, maxWidth, widths.data(), /*rtl=*/false);
    WriteArray(env, jWidths, widths.data(), widths.size());
    return count;
}

STATIC_NATIVE(void, nativeAddTextToPath, jlong handle, jstring jText, jfloat x, jfloat y,
              jlong jPath) {
    // Checks both handles at once instead of using SELF, because they share one message. The path
    // is dereferenced by neither test, just compared with 0.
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
    // This is a reference to the path of the host, not a copy.
    const SkPath& source = QORPathSkia::Of(*FromHandle<QORPath>(jSource));
    SkPath outline;
    // Skia returns false if the paint draws a hairline, for example a stroke of width 0, since
    // that has no area to fill. The outline it may have written is then dropped.
    if (!FromHandle<QORPaint>(handle)->GetSkPaint().getFillPath(source, &outline)) {
        return JNI_FALSE;
    }
    // Assigned at the very end, so the destination is unchanged after a failure and may be the
    // same path as the source.
    QORPathSkia::Of(*FromHandle<QORPath>(jDestination)) = outline;
    return JNI_TRUE;
}

#undef NATIVE_CLASS
// The release belongs to the nested class PaintCleaner, so the prefix of the native's name changes
// here.
#define NATIVE_CLASS kivo_qor_render_Paint_00024PaintCleaner

// The host must treat the handle as invalid from this call on, even if the paint itself lives a
// little longer.
STATIC_NATIVE(void, nativePaintRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));  // a text that is not yet released may still use the paint
}
