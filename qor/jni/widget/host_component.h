#pragma once

#include <jni.h>

#include "qor/component/ui_component.h"
#include "qorcoreui_adapter/host/handle.h"
#include "qorcoreui_adapter/jni/host_fields.h"

namespace KIVO::QOR {

/// Returns the engine's component behind a host component. Returns null for null.
inline UIComponent* ReadComponent(JNIEnv* env, jobject hostComponent) {
    static InheritedField pointer("mNativeComponentPtr", "J");
    return FromHandle<UIComponent>(pointer.ReadHandle(env, hostComponent));
}

}  // namespace KIVO::QOR
