#pragma once

#include <jni.h>

#include "qor/editing/ui_input_method_wrapper.h"

namespace KIVO::QOR {

/// Returns functions that call the input method listener of `helper`, a TextFieldHelper of the
/// host. At each call they look up the helper by its handle, so they may outlive the helper: from
/// then on they call nothing.
UIInputMethodWrapper::InputMethodCallback MakeHostInputMethod(JNIEnv* env, jlong handle,
                                                              jobject helper);

}  // namespace KIVO::QOR
