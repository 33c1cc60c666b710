#include "kivo_qor_components_element_AnimatedStateElement.h"
#include "qor/element/animated_state_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<AnimatedStateElement> SELF{.numberForHandleZero = -1};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_AnimatedStateElement

STATIC_NATIVE(jlong, nativeGetAnimatedStateElementHandle) {
    return ToHandle(new AnimatedStateElement());
}

GETTER(nativeGetCurrentIndex, jint, GetCurrentIndex)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_AnimatedStateElement_00024AnimatedStateSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
STATIC_NATIVE(jlong, nativeGetElementPropsHandle, jlong element, jlong props, jboolean copy) {
    return ReplacePropsOf<AnimatedStateElement::AnimatedStateSharedProps>(SELF(element), props,
                                                                          copy);
}

/// The handle is that of the element, not of its properties.
STATIC_NATIVE(void, nativeAddStateTransition, jlong handle, jintArray from, jintArray to,
              jlong animation) {
    if (AnimatedStateElement* element = SELF(handle)) {
        // If either array is null, the transition is from any state to any state.
        if (from == nullptr || to == nullptr) {
            from = to = nullptr;
        }
        element->AddStateTransition(ReadStateMask(env, from), ReadStateMask(env, to),
                                    FromHandle<Element>(animation));
    }
}
