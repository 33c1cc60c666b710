#pragma once

#include "kivo_qor_components_Component.h"
#include "qor/component/ui_component.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

// Shared by the four files with the natives of the host class Component: component_natives.cpp, and
// those for its appearance, its interaction and its listeners.

namespace KIVO::QOR {

constexpr Receiver<UIComponent> SELF;

// Logged if the host has no memory for an array.
inline constexpr const char* NEW_INTS_FAILED = "Fail to new int array of java UIComponent";
inline constexpr const char* NEW_FLOATS_FAILED = "Fail to new float array of java UIComponent";

}  // namespace KIVO::QOR
