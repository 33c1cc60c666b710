#include <vector>

#include "kivo_qor_components_element_LayerElement.h"
#include "qor/element/layer_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

using Props = LayerElement::LayerSharedProps;

constexpr Receiver<LayerElement> SELF{.numberForHandleZero = -1};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_LayerElement

STATIC_NATIVE(jlong, nativeGetLayerElementHandle) {
    return ToHandle(new LayerElement());
}

// Layers. -----------------------------------------------------------------------------------------

// For an index that does not exist, these natives return false or -1.

STATIC_NATIVE(void, nativeAddElements, jlong handle, jlongArray elements) {
    LayerElement* stack = SELF(handle);
    if (stack != nullptr && elements != nullptr) {
        std::vector<Element*> layers;
        for (const jlong element : ReadArray(env, elements)) {
            layers.push_back(FromHandle<Element>(element));
        }
        stack->AddElements(layers);
    }
}

STATIC_NATIVE(jint, nativeReplaceElement, jlong handle, jlong element, jint index) {
    LayerElement* stack = SELF(handle);
    return stack != nullptr ? stack->ReplaceElement(index, FromHandle<Element>(element)) : -1;
}

CALL(jint, nativeAddElement, AddElement, jlong)
CALL(jboolean, nativeSetElementSize, SetElementSize, jint, jint, jint)
CALL(jboolean, nativeSetElementWidth, SetElementWidth, jint, jint)
CALL(jboolean, nativeSetElementHeight, SetElementHeight, jint, jint)
CALL(jint, nativeGetElementWidth, GetElementWidth, jint)
CALL(jint, nativeGetElementHeight, GetElementHeight, jint)
CALL(jboolean, nativeSetElementAlignment, SetElementAlignment, jint, jint)
CALL(jint, nativeGetElementAlignment, GetElementAlignment, jint)
CALL(jboolean, nativeSetElementInlay, SetElementInlay, jint, jint, jint, jint, jint)
CALL(jboolean, nativeSetElementInlayRtl, SetElementInlayRtl, jint, jint, jint, jint, jint)
CALL(jint, nativeGetElementInlayLeft, GetElementInlayLeft, jint)
CALL(jint, nativeGetElementInlayTop, GetElementInlayTop, jint)
CALL(jint, nativeGetElementInlayRight, GetElementInlayRight, jint)
CALL(jint, nativeGetElementInlayBottom, GetElementInlayBottom, jint)
CALL(jint, nativeGetElementInlayStart, GetElementInlayStart, jint)
CALL(jint, nativeGetElementInlayEnd, GetElementInlayEnd, jint)

// Padding. ----------------------------------------------------------------------------------------

SETTER(nativeSetPaddingMode, jint, SetPaddingMode)

STATIC_NATIVE(jint, nativeGetPaddingMode, jlong handle) {
    const LayerElement* stack = SELF(handle);
    return stack != nullptr ? stack->GetPaddingMode() : LayerElement::INDEPENDENT;
}

// For handle 0, the getters of paddings return 0 instead of -1.
namespace padding {

constexpr Receiver<LayerElement> SELF;

CALL(void, nativeSetPadding, SetPadding, jint, jint, jint, jint)
CALL(void, nativeSetPaddingRtl, SetPaddingRtl, jint, jint, jint, jint)
GETTER(nativeGetPaddingLeft, jint, GetPaddingLeft)
GETTER(nativeGetPaddingTop, jint, GetPaddingTop)
GETTER(nativeGetPaddingRight, jint, GetPaddingRight)
GETTER(nativeGetPaddingBottom, jint, GetPaddingBottom)
GETTER(nativeGetPaddingStart, jint, GetPaddingStart)
GETTER(nativeGetPaddingEnd, jint, GetPaddingEnd)

}  // namespace padding

// Shared properties. ------------------------------------------------------------------------------

SETTER(nativeSetSharedProps, jlong, SetSharedProps)

STATIC_NATIVE(jlong, nativeGetNativePropsHandle) {
    return ToHandle(new Props());
}

// To copy an element, the host copies its paddings with nativeCloneNativeProps, adds the elements
// of the layers, and then copies the settings of each layer with nativeCloneItemNativeProps.

STATIC_NATIVE(void, nativeCloneNativeProps, jlong destination, jlong source) {
    if (destination != 0 && source != 0) {
        FromHandle<Props>(destination)->CloneFrom(*FromHandle<Props>(source));
    }
}

STATIC_NATIVE(void, nativeCloneItemNativeProps, jlong destination, jlong source, jint index) {
    if (destination != 0 && source != 0) {
        FromHandle<Props>(destination)->CloneItemFrom(*FromHandle<Props>(source), index);
    }
}
