// The natives of InputFilter and its three subclasses.
#include "kivo_qor_text_CharInputFilter.h"
#include "kivo_qor_text_InputFilter.h"
#include "kivo_qor_text_LengthFilter.h"
#include "kivo_qor_text_UpperCaseFilter.h"
#include "qor/editing/char_input_filter.h"
#include "qor/editing/length_filter.h"
#include "qor/editing/upper_case_filter.h"
#include "qor/text/rich/rich_text.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<InputFilter> SELF;

/// A range of a text. It is missing if the host's array is null or has less than two elements.
using Range = std::optional<StringIndex>;

/// The replaced range of the destination, for filters whose natives do not take one: from 0 to 0.
constexpr StringIndex AT_START;

Range ReadRange(JNIEnv* env, jintArray array) {
    jint edges[2];
    return ReadFirstElements(env, array, edges) ? Range({edges[0], edges[1]}) : std::nullopt;
}

/// Filters `range` of `text`, and removes the rest of `text`. The result is meant to replace the
/// range `replaced` of `destination`. Returns false and leaves `text` as it is for handle 0, for a
/// missing range, and for arguments that the filter refuses.
template <typename Text>
bool Filter(jlong handle, Text& text, Range range, const Text& destination, Range replaced) {
    return handle != 0 && range && replaced &&
           SELF(handle)->Filter(text, *range, destination, *replaced);
}

/// Returns the filtered text, or null if Filter returns false.
jstring FilterPlain(JNIEnv* env, jlong handle, jstring source, jintArray range,
                    jstring destination = nullptr, Range replaced = AT_START) {
    std::u16string text = JStringToU16String(env, source);
    if (!Filter(handle, text, ReadRange(env, range), JStringToU16String(env, destination),
                replaced)) {
        return nullptr;
    }
    return U16StringToJString(env, std::move(text));
}

/// Changes the rich text behind `source`, and returns what Filter returns.
bool FilterRich(JNIEnv* env, jlong handle, jlong source, jintArray range, jlong destination,
                Range replaced = AT_START) {
    const RichText empty;
    return source != 0 &&
           Filter(handle, *FromHandle<RichText>(source), ReadRange(env, range),
                  destination != 0 ? *FromHandle<const RichText>(destination) : empty, replaced);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_text_InputFilter_00024InputFilterCleaner

STATIC_NATIVE(void, nativeFilterRelease, jlong handle) {
    if (InputFilter* filter = SELF(handle)) {
        ReleaseOnUiThread(filter);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_CharInputFilter

STATIC_NATIVE(jlong, nativeCustomFormatFilter, jstring pattern) {
    return ToHandle(new CharInputFilter(JStringToU16String(env, pattern)));
}

STATIC_NATIVE(jstring, nativeFilter, jlong handle, jstring text, jintArray range) {
    return FilterPlain(env, handle, text, range);
}

STATIC_NATIVE(jboolean, nativeRichTextFilter, jlong handle, jlong text, jintArray range,
              jlong destination) {
    return FilterRich(env, handle, text, range, destination);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_UpperCaseFilter

STATIC_NATIVE(jlong, nativeUpperCaseFilter, jstring locale) {
    return ToHandle(new UpperCaseFilter(JStringToU16String(env, locale)));
}

STATIC_NATIVE(jstring, nativeFilter, jlong handle, jstring text, jintArray range) {
    return FilterPlain(env, handle, text, range);
}

STATIC_NATIVE(jboolean, nativeRichTextFilter, jlong handle, jlong text, jintArray range,
              jlong destination) {
    return FilterRich(env, handle, text, range, destination);
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_text_LengthFilter

STATIC_NATIVE(jlong, nativeLengthFilter, jint maxLength) {
    return ToHandle(new LengthFilter(maxLength));
}

STATIC_NATIVE(jstring, nativeFilter, jlong handle, jstring text, jintArray range,
              jstring destination, jintArray replaced) {
    return FilterPlain(env, handle, text, range, destination, ReadRange(env, replaced));
}

STATIC_NATIVE(jboolean, nativeRichTextFilter, jlong handle, jlong text, jintArray range,
              jlong destination, jintArray replaced) {
    return FilterRich(env, handle, text, range, destination, ReadRange(env, replaced));
}
