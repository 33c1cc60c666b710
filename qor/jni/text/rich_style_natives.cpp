// The natives of RichStyle, ImageRichStyle and TextFormRichStyle.
#include "qor/jni/text/rich_style_natives.h"
#include "kivo_qor_text_richstyles_ImageRichStyle.h"
#include "kivo_qor_text_richstyles_RichStyle.h"
#include "kivo_qor_text_richstyles_TextFormRichStyle.h"
#include "qor/element/element.h"
#include "qor/text/rich/image_rich_style.h"
#include "qor/text/rich/text_form_rich_style.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr jlong NO_IMAGE_STYLE = -1;  // returned as the handle if there is no element

/// Reads one of the arrays that describe a text form. `marks` names the attribute in each element.
/// Attributes that are missing at the end of the array become 0, and are added to `missing`.
template <typename Array>
auto ReadFields(JNIEnv* env, Array array, std::initializer_list<uint32_t> marks,
                uint32_t& missing) {
    auto fields = ReadArray(env, array);
    for (size_t i = fields.size(); i < marks.size(); ++i) {
        missing |= marks.begin()[i];
    }
    fields.resize(marks.size());
    return fields;
}

TextForm ReadTextForm(JNIEnv* env, jlong font, jfloatArray hostFloats, jintArray hostInts,
                      jbooleanArray hostFlags) {
    using enum TextForm::Mark;
    uint32_t missing = 0;
    const auto floats = ReadFields(env, hostFloats, {SCALE_X, LINE_HEIGHT, RELATIVE_SIZE}, missing);
    // The first int is no attribute, but a mask of the attributes that the host gives.
    auto ints = ReadFields(env, hostInts, {0, TEXT_SIZE, TEXT_COLOR, BACKGROUND_COLOR}, missing);
    const auto flags =
        ReadFields(env, hostFlags, {STRIKETHROUGH, UNDERLINE, SUPERSCRIPT, SUBSCRIPT}, missing);
    // An attribute that is missing in its array is not given, whatever the mask says.
    ints[0] &= static_cast<jint>(~missing);
    return TextForm(FromHandle<Font>(font), std::span(floats).first<3>(),
                    std::span(ints).first<4>(), std::span(flags).first<4>());
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_richstyles_RichStyle

STATIC_NATIVE(jint, nativeGetRichStyleTypeId, jlong handle) {
    return ReadFromStyle<RichStyle>(__func__, handle, &RichStyle::GetRichStyleTypeID,
                                    /*noStyle=*/-1);
}

STATIC_NATIVE(jint, nativeGetCapability, jlong handle) {
    return ReadFromStyle<RichStyle>(__func__, handle, &RichStyle::GetCapability, /*noStyle=*/-1);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_RichStyle_00024RichStyleCleaner

STATIC_NATIVE(void, nativeRichStyleRelease, jlong handle) {
    if (handle == 0) {
        return;
    }
    TraceText("RichText %s Release RichStyle Start: [%ld] ", __func__, handle);
    ReleaseOnUiThread(FromHandle<RichStyle>(handle));
    TraceText("RichText %s Release RichStyle End: [%ld] ", __func__, handle);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_ImageRichStyle

STATIC_NATIVE(jlong, nativeCreateImageRichStyle, jlong element) {
    if (!RequireHandle(__func__, element)) {
        return NO_IMAGE_STYLE;
    }
    return NewStyleHandle(__func__, new ImageRichStyle(FromHandle<Element>(element)));
}

STATIC_NATIVE(jlong, nativeCreateAlignmentImageRichStyle, jlong element, jint alignment) {
    if (!RequireHandle(__func__, element)) {
        return NO_IMAGE_STYLE;
    }
    return NewStyleHandle(__func__, new ImageRichStyle(FromHandle<Element>(element),
                                                       static_cast<uint8_t>(alignment)));
}

STATIC_NATIVE(jint, nativeGetImageAlign, jlong handle) {
    return ReadFromStyle<ImageRichStyle>(__func__, handle, &ImageRichStyle::GetImageAlign,
                                         /*noStyle=*/-1);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_richstyles_TextFormRichStyle

STATIC_NATIVE(jlong, nativeCreateTextFormRichStyle, jlong font, jfloatArray floats, jintArray ints,
              jbooleanArray flags) {
    return NewStyleHandle(__func__,
                          new TextFormRichStyle(ReadTextForm(env, font, floats, ints, flags)));
}
