#include "kivo_qor_components_element_ElementWrapper.h"
#include "qor/element/element_wrapper.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<ElementWrapper> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_ElementWrapper

SETTER(nativeSetElement, jlong, SetElement)
