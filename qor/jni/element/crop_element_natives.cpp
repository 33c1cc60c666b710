#include "kivo_qor_components_element_CropElement.h"
#include "qor/element/crop_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<CropElement> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_CropElement

STATIC_NATIVE(jlong, nativeGetCropElementHandle) {
    return ToHandle(new CropElement());
}

STATIC_NATIVE(void, nativeBindCropElementProps, jlong handle, jlong props) {
    BindProps<CropElement::CropElementSharedProps>(SELF(handle), props);
}

SETTER(nativeSetAlignment, jint, SetAlignment)
GETTER(nativeGetAlignment, jint, GetAlignment)
SETTER(nativeSetCropOrientation, jint, SetCropOrientation)
GETTER(nativeGetCropOrientation, jint, GetCropOrientation)
CALL(jboolean, nativeSetInitialRank, SetInitialRank, jint)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_CropElement_00024CropElementSharedProps

/// Despite its name, makes the element use `props`, or a copy of them if `copy` is set. Returns the
/// properties that it now uses.
STATIC_NATIVE(jlong, nativeGetCropElementPropsHandle, jlong props, jlong element, jboolean copy) {
    return ReplacePropsOf<CropElement::CropElementSharedProps>(SELF(element), props, copy);
}
