#pragma once

#include <jni.h>

#include <string>

namespace KIVO::QOR {

// From the host: a null string gives an empty one.

/// Modified UTF-8.
std::string JStringToString(JNIEnv* env, jstring text);
/// The UTF-16 units as they are.
std::u16string JStringToU16String(JNIEnv* env, jstring text);
/// Each UTF-16 unit widened: a character outside the basic plane becomes two wide characters.
std::wstring JStringToWString(JNIEnv* env, jstring text);

// To the host: a new local reference.

/// `text` is modified UTF-8, as JStringToString made it.
jstring StringToJString(JNIEnv* env, const std::string& text);
jstring U16StringToJString(JNIEnv* env, std::u16string text);
/// Each character cut to its low 16 bits.
jstring WStringToJString(JNIEnv* env, std::wstring text);

}  // namespace KIVO::QOR
