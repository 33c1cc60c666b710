#pragma once

#include <jni.h>

#include "qor/editing/ui_input_method_wrapper.h"

namespace KIVO::QOR {

/// Eleven functions that call the input method listener of the host's helper, which CallbackHelper
/// knows under `key`. They may outlive it: then they call nobody.
UIInputMethodWrapper::InputMethodCallback MakeHostInputMethod(JNIEnv* env, jlong key,
                                                              jobject helper);

}  // namespace KIVO::QOR
