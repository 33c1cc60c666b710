// Functions with which a picker gets the text or the element of a value from its host object.
//
// `hostSelf` is the host object of the picker behind `handle`. A hook keeps only the handle, and
// looks up the host object by it at each call. If the host lacks the field or the method, the hook
// behaves as if the method had returned null. No exception is left pending.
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

/// Returns a hook that calls a method `String (int)` of the listener in a field of `hostSelf`. If
/// the host returns no text, the hook returns the digits of the int.
TextHook MakeTextHook(JNIEnv* env, jlong handle, jobject hostSelf, const ListenerField& field,
                      const char* method);
/// Returns a hook that calls a method `String (int)` of `hostSelf`. If the host returns no text,
/// the hook returns the digits of the int.
TextHook MakeTextHook(JNIEnv* env, jlong handle, jobject hostSelf, const char* method);
/// Returns a hook that calls a method `Element (int)` of the listener in a field of `hostSelf`. If
/// the host returns null, so does the hook.
ElementHook MakeElementHook(JNIEnv* env, jlong handle, jobject hostSelf, const ListenerField& field,
                            const char* method);

}  // namespace KIVO::QOR
