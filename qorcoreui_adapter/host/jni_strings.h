#pragma once

#include <jni.h>

#include <string>

namespace KIVO::QOR {

// These convert strings from the host. They return an empty string for null.

/// Returns modified UTF-8, in which a character outside the basic plane takes six bytes.
std::string JStringToString(JNIEnv* env, jstring text);
/// Returns the UTF-16 units unchanged, even if they are not valid UTF-16.
std::u16string JStringToU16String(JNIEnv* env, jstring text);
/// Widens each UTF-16 unit: a character outside the basic plane becomes two wide characters.
std::wstring JStringToWString(JNIEnv* env, jstring text);

// These convert strings for the host. They return a new local reference.

/// `text` is modified UTF-8, like the result of JStringToString.
jstring StringToJString(JNIEnv* env, const std::string& text);
/// If the host has no memory, logs an error and returns an empty string.
jstring U16StringToJString(JNIEnv* env, std::u16string text);
/// Like U16StringToJString. Each character of `text` holds one UTF-16 unit, like the result of
/// JStringToWString: only its low 16 bits are used.
jstring WStringToJString(JNIEnv* env, std::wstring text);

}  // namespace KIVO::QOR
