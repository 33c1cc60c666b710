#include "kivo_qor_components_element_InlaidElement.h"
#include "qor/element/inlaid_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<InlaidElement> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_InlaidElement

STATIC_NATIVE(jlong, nativeInlaidElementHandle) {
    return ToHandle(new InlaidElement());
}

STATIC_NATIVE(void, nativeBindInlaidElementProps, jlong handle, jlong props) {
    BindProps<InlaidElement::InlaidElementSharedProps>(SELF(handle), props);
}

STATIC_NATIVE(void, nativeSetInlay, jlong handle, jintArray inlay) {
    InlaidElement* element = SELF(handle);
    jint sides[4];
    if (element != nullptr && ReadFirstElements(env, inlay, sides)) {
        const auto [left, top, right, bottom] = sides;
        element->SetInlay(left, top, right, bottom);
    }
}

STATIC_NATIVE(void, nativeSetProportionInlay, jlong handle, jfloatArray inlay) {
    InlaidElement* element = SELF(handle);
    jfloat sides[4];
    if (element != nullptr && ReadFirstElements(env, inlay, sides)) {
        const auto [left, top, right, bottom] = sides;
        element->SetInlay(left, top, right, bottom);  // the overload for shares of the size
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_InlaidElement_00024InlaidElementSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
STATIC_NATIVE(jlong, nativeGetInlaidElementPropsHandle, jlong props, jlong element, jboolean copy) {
    return ReplacePropsOf<InlaidElement::InlaidElementSharedProps>(SELF(element), props, copy);
}
