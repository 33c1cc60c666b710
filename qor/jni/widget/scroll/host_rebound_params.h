#pragma once

#include <jni.h>

#include "qor/scroll/overscroll_params.h"

namespace KIVO::QOR {

/// Fills a host object with the three fields of ReboundEffectParams. Null changes nothing.
void WriteReboundParams(JNIEnv* env, jobject target, const OverscrollParams& params);

}  // namespace KIVO::QOR
