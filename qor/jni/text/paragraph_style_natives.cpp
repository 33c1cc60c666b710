// The natives of the styles that apply to whole paragraphs. `noStyle` is the result for handle 0.
#include "kivo_qor_text_richstyles_AlignmentRichStyle.h"
#include "kivo_qor_text_richstyles_BulletRichStyle.h"
#include "kivo_qor_text_richstyles_IndentRichStyle.h"
#include "kivo_qor_text_richstyles_LineBackgroundRichStyle.h"
#include "kivo_qor_text_richstyles_LineHeightRichStyle.h"
#include "kivo_qor_text_richstyles_TabStopsRichStyle.h"
#include "qor/jni/text/rich_style_natives.h"
#include "qor/jni/text/text_values.h"
#include "qor/text/rich/paragraph_styles.h"

using namespace KIVO::QOR;

namespace {

/// Returns the first `count` elements, or all if there are fewer.
std::vector<uint32_t> ReadLengths(JNIEnv* env, jintArray array, jint count) {
    // The whole array is copied before it is cut to `count`. The elements then become unsigned, so
    // a host value of -1 would turn into 4294967295.
    const std::vector<jint> lengths = ReadArray(env, array);
    // Clamping keeps the end iterator inside the vector. For five elements, a `count` of 3 gives
    // the first three, 9 gives all five, and -1 gives none.
    return {lengths.begin(),
            lengths.begin() + std::clamp(count, 0, static_cast<jint>(lengths.size()))};
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_richstyles_AlignmentRichStyle

// The host owns the new style and gives it back through nativeRichStyleRelease. The alignment is
// passed on as a plain number, without a range check here.
STATIC_NATIVE(jlong, nativeCreateAlignmentRichStyle, jint alignment) {
    // The log line of this style has no space before the colon. Log texts stay as they are.
    return NewStyleHandle(__func__, new AlignmentRichStyle(alignment),
                          "RichText %s Create RichStyle: [%ld] ");
}

STATIC_NATIVE(jint, nativeGetTextAlign, jlong handle) {
    // The type of `noStyle` is also the type that ReadFromStyle casts the getter's result to, so
    // the literal must suit the return type of the native.
    return ReadFromStyle<AlignmentRichStyle>(__func__, handle, &AlignmentRichStyle::GetAlignment,
                                             /*noStyle=*/-1);
}

#undef NATIVE_CLASS
// Bullet and indent styles both have a nativeGetIndents. Only the class name set here keeps the
// two exported functions apart, so each native must stay below the right definition.
#define NATIVE_CLASS kivo_qor_text_richstyles_BulletRichStyle

STATIC_NATIVE(jlong, nativeCreateIndentBulletRichStyle, jintArray indents, jint radius,
              jint count) {
    // This constructor has no color argument: the second one is the radius.
    return NewStyleHandle(__func__, new BulletRichStyle(ReadLengths(env, indents, count), radius));
}

STATIC_NATIVE(jlong, nativeCreateColorBulletRichStyle, jintArray indents, jint color, jint radius,
              jint count) {
    // The color comes before the radius, as in the host's parameters. Both are plain integers, so
    // the compiler would not notice if they were swapped.
    return NewStyleHandle(__func__,
                          new BulletRichStyle(ReadLengths(env, indents, count), color, radius));
}

STATIC_NATIVE(jint, nativeGetColor, jlong handle) {
    // Handle 0 gives 0 here, but -1 for the radius below and for the line background color. Keep
    // the values apart when merging these getters.
    return ReadFromStyle<BulletRichStyle>(__func__, handle, &BulletRichStyle::GetColor,
                                          /*noStyle=*/0);
}

STATIC_NATIVE(jint, nativeGetRadius, jlong handle) {
    return ReadFromStyle<BulletRichStyle>(__func__, handle, &BulletRichStyle::GetRadius,
                                          /*noStyle=*/-1);
}

STATIC_NATIVE(jintArray, nativeGetIndents, jlong handle) {
    // RequireStyle has already logged the error when it returns null, so the native just passes
    // the null on to the host.
    const auto* style = RequireStyle<BulletRichStyle>(__func__, handle);
    if (style == nullptr) {
        return nullptr;
    }
    // A list can't go through ReadFromStyle, which only casts a value. It has to be copied into a
    // new Java array, and the text is the message for when that fails.
    return NewIntArray(env, style->GetIndents(),
                       "BulletRichStyle : Fail to new int array of java.");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_IndentRichStyle

STATIC_NATIVE(jlong, nativeCreateIndentRichStyle, jintArray indents, jint count) {
    return NewStyleHandle(__func__, new IndentRichStyle(ReadLengths(env, indents, count)));
}

// Changes the style in place, so its handle stays valid and the host need not set a new style.
// `count` is clamped as at creation. For handle 0 the only effect is the log line.
STATIC_NATIVE(void, nativeSetIndents, jlong handle, jintArray indents, jint count) {
    if (auto* style = RequireStyle<IndentRichStyle>(__func__, handle)) {
        style->SetIndents(ReadLengths(env, indents, count));
    }
}

STATIC_NATIVE(jintArray, nativeGetIndents, jlong handle) {
    const auto* style = RequireStyle<IndentRichStyle>(__func__, handle);
    if (style == nullptr) {
        return nullptr;
    }
    return NewIntArray(env, style->GetIndents(),
                       "IndentRichStyle : Fail to new int array of java.");
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_LineBackgroundRichStyle

STATIC_NATIVE(jlong, nativeCreateLineBackgroundRichStyle, jint color) {
    return NewStyleHandle(__func__, new LineBackgroundRichStyle(color));
}

STATIC_NATIVE(jint, nativeGetLineBackgroundColor, jlong handle) {
    // On Android -1 is also the color number of opaque white, so this result alone doesn't prove
    // that the style is missing.
    return ReadFromStyle<LineBackgroundRichStyle>(
        __func__, handle, &LineBackgroundRichStyle::GetColor, /*noStyle=*/-1);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_LineHeightRichStyle

STATIC_NATIVE(jlong, nativeCreateLineHeightRichStyle, jboolean isScale, jfloat lineHeight) {
    return NewStyleHandle(__func__, new LineHeightRichStyle(isScale, lineHeight));
}

// Returns the flag given at creation and not a factor, despite its name. The number itself comes
// from nativeGetLineHeight.
STATIC_NATIVE(jboolean, nativeGetScale, jlong handle) {
    return ReadFromStyle<LineHeightRichStyle>(__func__, handle, &LineHeightRichStyle::IsScale,
                                              /*noStyle=*/false);
}

STATIC_NATIVE(jfloat, nativeGetLineHeight, jlong handle) {
    // The fallback must be a float literal. With a plain -1 the result type would be int, and a
    // line height of 1.5 would reach the host as 1.
    return ReadFromStyle<LineHeightRichStyle>(__func__, handle, &LineHeightRichStyle::GetLineHeight,
                                              /*noStyle=*/-1.0f);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_TabStopsRichStyle

STATIC_NATIVE(jlong, nativeCreateTabStopRichStyle, jintArray stops, jint count,
              jint defaultTabStop) {
    // `count` limits the stops only. The default tab stop is a separate value and not an element
    // of the array.
    return NewStyleHandle(__func__,
                          new TabStopsRichStyle(ReadLengths(env, stops, count), defaultTabStop));
}

// Uses the constructor without a list, so no host array is read.
STATIC_NATIVE(jlong, nativeCreateDefaultTabStopRichStyle, jint defaultTabStop) {
    return NewStyleHandle(__func__, new TabStopsRichStyle(defaultTabStop));
}

STATIC_NATIVE(jint, nativeGetDefaultTabStop, jlong handle) {
    return ReadFromStyle<TabStopsRichStyle>(__func__, handle, &TabStopsRichStyle::GetDefaultTabStop,
                                            /*noStyle=*/-1);
}

// Null means that there is no style behind the handle, or that the Java array could not be made.
STATIC_NATIVE(jintArray, nativeGetTabStops, jlong handle) {
    const auto* style = RequireStyle<TabStopsRichStyle>(__func__, handle);
    if (style == nullptr) {
        return nullptr;
    }
    return NewIntArray(env, style->GetTabStops(),
                       "TabStopsRichStyle : Fail to new int array of java.");
}
