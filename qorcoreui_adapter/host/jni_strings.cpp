/*
 * Converts strings between the host and C++ as modified UTF-8, as UTF-16 units, or as wide
 * characters that hold one unit each. The wide conversions go through UTF-16 in both directions,
 * and both UTF-16 paths to the host end in NewJString.
 */
#include "qorcoreui_adapter/host/jni_strings.h"

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

jstring NewJString(JNIEnv* env, const std::u16string& text, const char* failure) {
    static_assert(sizeof(jchar) == sizeof(char16_t));
    jstring result = env->NewString(reinterpret_cast<const jchar*>(text.data()),
                                    static_cast<jsize>(text.size()));
    if (result != nullptr) {
        return result;
    }
    LogError("%s", failure);
    // A failed NewString leaves an OutOfMemoryError pending, which has to be cleared before
    // NewStringUTF may be called.
    env->ExceptionClear();
    return env->NewStringUTF("");
}

}  // namespace

std::string JStringToString(JNIEnv* env, jstring text) {
    const char* characters = text != nullptr ? env->GetStringUTFChars(text, nullptr) : nullptr;
    if (characters == nullptr) {
        return {};
    }
    // Stops at the first zero byte. U+0000 does not end the text early, as modified UTF-8 writes
    // it as C0 80.
    std::string result(characters);
    env->ReleaseStringUTFChars(text, characters);
    return result;
}

std::u16string JStringToU16String(JNIEnv* env, jstring text) {
    if (text == nullptr) {
        return {};
    }
    std::u16string result(env->GetStringLength(text), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(result.size()),
                         reinterpret_cast<jchar*>(result.data()));
    return result;
}

std::wstring JStringToWString(JNIEnv* env, jstring text) {
    const std::u16string units = JStringToU16String(env, text);
    return {units.begin(), units.end()};
}

jstring StringToJString(JNIEnv* env, const std::string& text) {
    return env->NewStringUTF(text.c_str());
}

jstring U16StringToJString(JNIEnv* env, std::u16string text) {
    return NewJString(
        env, text,
        "Converting from U16String to JString failed, returning an empty string instead.");
}

jstring WStringToJString(JNIEnv* env, std::wstring text) {
    // Building the UTF-16 text from the iterators narrows each wide character, so 0x1F600 becomes
    // 0xF600.
    return NewJString(
        env, {text.begin(), text.end()},
        "Converting from WString to JString failed, returning an empty string instead.");
}

}  // namespace KIVO::QOR
