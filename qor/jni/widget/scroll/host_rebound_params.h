#pragma once

#include <jni.h>

#include "qor/scroll/overscroll_params.h"

namespace KIVO::QOR {

/// Writes the parameters into the fields of a host ReboundEffectParams, which may be null.
void WriteReboundParams(JNIEnv* env, jobject target, const OverscrollParams& params);

}  // namespace KIVO::QOR
