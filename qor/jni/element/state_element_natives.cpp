#include "kivo_qor_components_element_StateElement.h"
#include "qor/element/state_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<StateElement> SELF{.numberForHandleZero = -1};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_StateElement

STATIC_NATIVE(jlong, nativeGetStateElementHandle) {
    return ToHandle(new StateElement());
}

GETTER(nativeGetCurrentIndex, jint, GetCurrentIndex)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_StateElement_00024StateElementSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
STATIC_NATIVE(jlong, nativeGetElementPropsHandle, jlong element, jlong props, jboolean copy) {
    return ReplacePropsOf<StateElement::StateElementSharedProps>(SELF(element), props, copy);
}

/// The handle is that of the element, not of its properties.
STATIC_NATIVE(void, nativeAddState, jlong handle, jintArray states, jlong child) {
    if (StateElement* element = SELF(handle)) {
        element->AddState(ReadStateMask(env, states), FromHandle<Element>(child));
    }
}
