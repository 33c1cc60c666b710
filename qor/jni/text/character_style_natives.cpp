// The natives of the styles that change how characters are painted. `noStyle` is the result for
// handle 0.
#include "kivo_qor_text_richstyles_BackgroundColorRichStyle.h"
#include "kivo_qor_text_richstyles_FontRichStyle.h"
#include "kivo_qor_text_richstyles_FontSizeRichStyle.h"
#include "kivo_qor_text_richstyles_ForegroundColorRichStyle.h"
#include "kivo_qor_text_richstyles_HorizontalScaleRichStyle.h"
#include "kivo_qor_text_richstyles_StrikeThroughRichStyle.h"
#include "kivo_qor_text_richstyles_SubscriptRichStyle.h"
#include "kivo_qor_text_richstyles_SuperscriptRichStyle.h"
#include "kivo_qor_text_richstyles_UnderlineRichStyle.h"
#include "qor/jni/text/rich_style_natives.h"
#include "qor/text/rich/character_styles.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_text_richstyles_BackgroundColorRichStyle

// __func__ is evaluated in the native itself, so the helper receives this function's name and not
// its own. The other natives for these styles do the same.
STATIC_NATIVE(jlong, nativeCreateBackgroundColorRichStyle, jint color) {
    return NewStyleHandle(__func__, new BackgroundColorRichStyle(color));
}

// The result for handle 0 is -1, whose bits are 0xFFFFFFFF. nativeGetForegroundColor returns 0 in
// that case, so the two natives cannot share one test for a missing style.
STATIC_NATIVE(jint, nativeGetBackgroundColor, jlong handle) {
    return ReadFromStyle<BackgroundColorRichStyle>(
        __func__, handle, &BackgroundColorRichStyle::GetColor, /*noStyle=*/-1);
}

#undef NATIVE_CLASS
// A macro cannot be redefined with another value unless it is undefined first, hence the #undef
// before each new class. The natives that follow belong to the class named last.
#define NATIVE_CLASS kivo_qor_text_richstyles_ForegroundColorRichStyle

STATIC_NATIVE(jlong, nativeCreateForegroundColorRichStyle, jint color) {
    return NewStyleHandle(__func__, new ForegroundColorRichStyle(color));
}

STATIC_NATIVE(jint, nativeGetForegroundColor, jlong handle) {
    return ReadFromStyle<ForegroundColorRichStyle>(
        __func__, handle, &ForegroundColorRichStyle::GetColor, /*noStyle=*/0);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_FontRichStyle

STATIC_NATIVE(jlong, nativeCreateFontRichStyle, jlong font) {
    // The font is dereferenced below, so handle 0 must be turned away here. The host then gets 0
    // instead of a style handle.
    if (!RequireHandle(__func__, font)) {
        return 0;
    }
    return NewStyleHandle(__func__, new FontRichStyle(*FromHandle<Font>(font)));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_FontSizeRichStyle

// The single float argument selects the constructor for a size relative to other text. The
// absolute variant below calls the constructor with two arguments.
STATIC_NATIVE(jlong, nativeCreateRelativeFontSizeRichStyle, jfloat ratio) {
    return NewStyleHandle(__func__, new FontSizeRichStyle(ratio));
}

STATIC_NATIVE(jlong, nativeCreateAbsoluteFontSizeRichStyle, jint size, jint sizeType) {
    // The cast keeps the low 8 bits of the type: 1 stays 1, but 257 would also become 1. The host
    // has to pass a value from 0 to 255.
    return NewStyleHandle(__func__, new FontSizeRichStyle(size, static_cast<uint8_t>(sizeType)));
}

STATIC_NATIVE(jfloat, nativeGetRatio, jlong handle) {
    return ReadFromStyle<FontSizeRichStyle>(__func__, handle, &FontSizeRichStyle::GetRatio,
                                            /*noStyle=*/0.0f);
}

// Handle 0 gives -1 here, while nativeGetRatio and nativeGetTextSizeType of the same class give 0.
STATIC_NATIVE(jint, nativeGetSize, jlong handle) {
    return ReadFromStyle<FontSizeRichStyle>(__func__, handle, &FontSizeRichStyle::GetSize,
                                            /*noStyle=*/-1);
}

STATIC_NATIVE(jint, nativeGetTextSizeType, jlong handle) {
    return ReadFromStyle<FontSizeRichStyle>(__func__, handle, &FontSizeRichStyle::GetSizeType,
                                            /*noStyle=*/0);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_HorizontalScaleRichStyle

STATIC_NATIVE(jlong, nativeCreateHorizontalScaleRichStyle, jfloat ratio) {
    return NewStyleHandle(__func__, new HorizontalScaleRichStyle(ratio));
}

// FontSizeRichStyle has a native of the same name. The class name in NATIVE_CLASS keeps the two
// exported functions apart. They also differ for handle 0: -1.0 here, 0.0 there.
STATIC_NATIVE(jfloat, nativeGetRatio, jlong handle) {
    return ReadFromStyle<HorizontalScaleRichStyle>(
        __func__, handle, &HorizontalScaleRichStyle::GetScale, /*noStyle=*/-1.0f);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_StrikeThroughRichStyle

STATIC_NATIVE(jlong, nativeCreateStrikeThroughRichStyle) {
    return NewStyleHandle(__func__, new StrikeThroughRichStyle());
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_SubscriptRichStyle

// This style takes no parameters and has no getter here, so creating it is all that this class
// needs.
STATIC_NATIVE(jlong, nativeCreateSubscriptRichStyle) {
    return NewStyleHandle(__func__, new SubscriptRichStyle());
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_SuperscriptRichStyle

STATIC_NATIVE(jlong, nativeCreateSuperscriptRichStyle) {
    return NewStyleHandle(__func__, new SuperscriptRichStyle());
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_UnderlineRichStyle

STATIC_NATIVE(jlong, nativeCreateUnderlineRichStyle, jint color) {
    return NewStyleHandle(__func__, new UnderlineRichStyle(color));
}

// Uses the constructor without a color, so no color value has to be reserved to mean the default.
STATIC_NATIVE(jlong, nativeCreateDefaultColorUnderlineRichStyle) {
    return NewStyleHandle(__func__, new UnderlineRichStyle());
}

// The result for handle 0 is -1, as for the background color.
STATIC_NATIVE(jint, nativeUnderlineColor, jlong handle) {
    return ReadFromStyle<UnderlineRichStyle>(__func__, handle, &UnderlineRichStyle::GetColor,
                                             /*noStyle=*/-1);
}
