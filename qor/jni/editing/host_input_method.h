#pragma once

#include <jni.h>

#include "qor/editing/ui_input_method_wrapper.h"

namespace KIVO::QOR {

/// Returns functions that call the input method listener of `helper`, a TextFieldHelper of the host
/// that CallbackHelper knows under `handle`. They may outlive the helper. From then on they call
/// nothing.
UIInputMethodWrapper::InputMethodCallback MakeHostInputMethod(JNIEnv* env, jlong handle,
                                                              jobject helper);

}  // namespace KIVO::QOR
