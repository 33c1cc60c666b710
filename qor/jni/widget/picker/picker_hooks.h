// What all pickers ask of their host objects. Each hook finds the object anew, under `key`; a field
// or a method that the host lacks is never called, and leaves no exception.
#pragma once

#include <jni.h>

#include <cstddef>
#include <functional>
#include <string>

#include "qor/jni/callback/jni_callback.h"

namespace KIVO::QOR {

class Element;

using TextHook = std::function<std::u16string(size_t)>;
using ElementHook = std::function<Element*(size_t)>;

/// A method `String (int)` of the listener in a field of `self`. Where the host gives no text, the
/// hook returns the digits of the int.
TextHook MakeTextHook(JNIEnv* env, jlong key, jobject self, const ListenerField& field,
                      const char* method);
/// A method `String (int)` of `self`. Where the host gives no text, the hook returns the digits of
/// the int.
TextHook MakeTextHook(JNIEnv* env, jlong key, jobject self, const char* method);
/// A method `Element (int)` of the listener in a field of `self`. Null where the host gives none.
ElementHook MakeElementHook(JNIEnv* env, jlong key, jobject self, const ListenerField& field,
                            const char* method);

}  // namespace KIVO::QOR
