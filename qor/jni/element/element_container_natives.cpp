#include "kivo_qor_components_element_ElementContainer.h"
#include "qor/element/element_container.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

using Props = ElementContainer::ElementContainerSharedProps;

constexpr Receiver<ElementContainer> SELF;

Props* FindProps(jlong handle) {
    const ElementContainer* container = SELF(handle);
    return container != nullptr ? container->GetSharedProps() : nullptr;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_ElementContainer

STATIC_NATIVE(jlong, nativeGetElementContainerHandle) {
    return ToHandle(new ElementContainer());
}

CALL(jboolean, nativeSelectElement, SelectElement, jint)

STATIC_NATIVE(jint, nativeAddChild, jlong props, jlong child) {
    return props != 0 && child != 0 ? FromHandle<Props>(props)->AddChild(FromHandle<Element>(child))
                                    : -1;
}

STATIC_NATIVE(void, nativeAddChildrenOf, jlong handle, jlong other) {
    if (SELF(handle) != nullptr && SELF(other) != nullptr) {
        SELF(handle)->AddChildrenOf(*SELF(other));
    }
}

STATIC_NATIVE(void, nativeSetEnterFadeDuration, jlong handle, jint duration) {
    if (Props* props = FindProps(handle)) {
        props->enterFadeDuration = duration;
    }
}

STATIC_NATIVE(jint, nativeGetEnterFadeDuration, jlong handle) {
    const Props* props = FindProps(handle);
    return props != nullptr ? props->enterFadeDuration : 0;
}

STATIC_NATIVE(void, nativeSetExitFadeDuration, jlong handle, jint duration) {
    if (Props* props = FindProps(handle)) {
        props->exitFadeDuration = duration;
    }
}

STATIC_NATIVE(jint, nativeGetExitFadeDuration, jlong handle) {
    const Props* props = FindProps(handle);
    return props != nullptr ? props->exitFadeDuration : 0;
}

CALL(void, nativeSkipAnimation, SkipAnimation)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_ElementContainer_00024ElementContainerSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
STATIC_NATIVE(jlong, nativeGetElementPropsHandle, jlong element, jlong props, jboolean copy) {
    return ReplacePropsOf<Props>(SELF(element), props, copy);
}
