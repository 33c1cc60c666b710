#pragma once

#include "kivo_qor_components_Component.h"
#include "qor/component/ui_component.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

// What the natives of the host class Component share. They lie in four files, by theme.

namespace KIVO::QOR {

constexpr Receiver<UIComponent> SELF;

inline constexpr const char* NO_INTS = "Fail to new int array of java UIComponent";
inline constexpr const char* NO_FLOATS = "Fail to new float array of java UIComponent";

}  // namespace KIVO::QOR
