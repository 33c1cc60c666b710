#include "kivo_qor_components_element_FlexElement.h"
#include "qor/element/flex_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

using Props = FlexElement::FlexElementSharedProps;

constexpr Receiver<FlexElement> SELF;

/// Like SELF, but logs the name of the native for handle 0.
FlexElement* RequireElement(jlong handle, const char* native) {
    if (handle == 0) {
        LogError("%s element is null", native);
    }
    return SELF(handle);
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_FlexElement

STATIC_NATIVE(jlong, nativeGetFlexElementHandle, jobject pixelMap) {
    return ToHandle(new FlexElement(GetPixelMapFromJava(env, pixelMap)));
}

STATIC_NATIVE(void, nativeBindFlexElementProps, jlong handle, jlong props) {
    if (handle == 0) {
        LogError("%s bind flex element is null", __func__);
    } else if (props == 0) {
        LogError("%s bind props is null", __func__);
    } else {
        BindProps<Props>(SELF(handle), props);
    }
}

/// The lattice says which rows and columns of the picture stretch.
STATIC_NATIVE(jboolean, nativeSetLattice, jlong handle, jbyteArray lattice) {
    FlexElement* element = RequireElement(handle, __func__);
    if (element == nullptr) {
        return JNI_FALSE;
    }
    // A null array has no bytes, which removes the present lattice.
    const std::vector<jbyte> bytes = ReadArray(env, lattice);
    if (lattice != nullptr && bytes.size() < FlexElement::GetLatticeMinSize()) {
        LogError("%s incorrect lattice size", __func__);
        return JNI_FALSE;
    }
    return element->SetLattice(bytes.data(), bytes.size());
}

STATIC_NATIVE(jbyteArray, nativeGetLattice, jlong handle) {
    const FlexElement* element = RequireElement(handle, __func__);
    if (element == nullptr) {
        return nullptr;
    }
    if (element->GetLattice().empty()) {
        LogWarn("%s element lattice is not set", __func__);
        return nullptr;
    }
    return NewArray<jbyte>(env, element->GetLattice());
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_FlexElement_00024FlexElementSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
/// Without an element, returns `props`, or new ones if there are none.
STATIC_NATIVE(jlong, nativeGetFlexElementPropsHandle, jlong props, jlong element, jboolean copy) {
    if (element != 0) {
        return ReplacePropsOf<Props>(SELF(element), props, copy);
    }
    if (props != 0) {
        LogWarn("%s flex element is null", __func__);
        return props;
    }
    LogWarn("%s flex element is null and props is null", __func__);
    return ToHandle(new Props());
}
