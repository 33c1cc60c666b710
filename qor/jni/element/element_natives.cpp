#include <algorithm>

#include "kivo_qor_components_element_Element.h"
#include "qor/element/element.h"
#include "qor/jni/callback/host_rect.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/element/element_values.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<Element> SELF;

constexpr const char* NO_CALLBACK = "element ptr is null, fail to set callback.";

/// Like SELF, but logs the name of the native for handle 0.
Element* RequireElement(jlong handle, const char* native) {
    if (handle == 0) {
        LogError("%s: native object is nullptr", native);
    }
    return SELF(handle);
}

jintArray NewEdges(JNIEnv* env, const RectT<int>& rect, const char* failure) {
    return NewArray<jint>(env, {rect.x, rect.y, rect.Right(), rect.Bottom()}, failure);
}

/// Returns -1 for the width or height of an element that was given no bounds.
int SizeOrUnset(int size) {
    const int unsetSize = Element::DEFAULT_BOUNDS_RECT.width;  // equals the height
    return size == unsetSize ? -1 : size;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_Element

// Geometry. ---------------------------------------------------------------------------------------

STATIC_NATIVE(void, nativeSetBounds, jlong handle, jintArray bounds) {
    Element* element = SELF(handle, "element ptr is null, fail to set Bounds");
    jint edges[4];
    if (element != nullptr && ReadFirstElements(env, bounds, edges)) {
        const auto [left, top, right, bottom] = edges;
        element->SetBounds(
            {left, top, SaturatingSubtract(right, left), SaturatingSubtract(bottom, top)});
    }
}

STATIC_NATIVE(jintArray, nativeGetBounds, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get Bounds");
    return element != nullptr
               ? NewEdges(env, element->GetBounds(), "Fail to new int array of java Bounds")
               : nullptr;
}

STATIC_NATIVE(jint, nativeGetWidth, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get width");
    return element != nullptr ? SizeOrUnset(element->GetBounds().width) : 0;
}

STATIC_NATIVE(jint, nativeGetHeight, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get height");
    return element != nullptr ? SizeOrUnset(element->GetBounds().height) : 0;
}

// The minimum size is the optimal one, or 0 for an element without a size of its own.

STATIC_NATIVE(jint, nativeGetMinWidth, jlong handle) {
    const Element* element = SELF(handle);
    return element != nullptr ? std::max(element->GetOptimalWidth(), 0) : 0;
}

STATIC_NATIVE(jint, nativeGetMinHeight, jlong handle) {
    const Element* element = SELF(handle);
    return element != nullptr ? std::max(element->GetOptimalHeight(), 0) : 0;
}

STATIC_NATIVE(jint, nativeGetOptimalWidth, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get optimal width");
    return element != nullptr ? element->GetOptimalWidth() : -1;
}

STATIC_NATIVE(jint, nativeGetOptimalHeight, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get optimal height");
    return element != nullptr ? element->GetOptimalHeight() : -1;
}

STATIC_NATIVE(jintArray, nativeGetPadding, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get padding");
    if (element == nullptr) {
        return nullptr;
    }
    RectT<int> padding;  // a rectangle whose edges are the four paddings
    element->GetPadding(padding);
    return NewEdges(env, padding, "Fail to new int array of java padding");
}

STATIC_NATIVE(jboolean, nativeSetLayoutDirection, jlong handle, jint direction) {
    Element* element = RequireElement(handle, __func__);
    return element != nullptr && element->SetLayoutDirection(direction);
}

STATIC_NATIVE(jint, nativeGetLayoutDirection, jlong handle) {
    const Element* element = RequireElement(handle, __func__);
    return element != nullptr ? element->GetLayoutDirection() : 0;
}

STATIC_NATIVE(void, nativeSetInheritDirection, jlong handle, jboolean inherit) {
    if (Element* element = SELF(handle, "element ptr is null, fail to set inherit direction")) {
        element->SetAutoMirror(inherit);
    }
}

STATIC_NATIVE(jboolean, nativeIsInheritDirection, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get inherit direction");
    return element != nullptr && element->GetAutoMirror();
}

// Appearance. -------------------------------------------------------------------------------------

CALL(void, nativeInvalidate, Invalidate)
SETTER(nativeSetAlpha, jint, SetAlpha)

STATIC_NATIVE(jint, nativeGetAlpha, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get alpha");
    return element != nullptr ? element->GetAlpha() : 0;
}

/// Despite its name, pauses or resumes the animations of the element. With `restart`, they begin
/// again.
STATIC_NATIVE(jboolean, nativeSetVisible, jlong handle, jboolean visible, jboolean restart) {
    Element* element = SELF(handle, "element ptr is null, fail to set visible");
    return element != nullptr && element->SetVisible(visible, restart);
}

STATIC_NATIVE(jboolean, nativeIsVisible, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get visible");
    return element != nullptr && element->IsVisible();
}

CALL(jboolean, nativeSetRank, SetRank, jint)

STATIC_NATIVE(jint, nativeGetRank, jlong handle) {
    const Element* element = SELF(handle, "element ptr is null, fail to get rank");
    return element != nullptr ? element->GetRank() : 0;
}

STATIC_NATIVE(jboolean, nativeIsStateful, jlong handle) {
    const Element* element = RequireElement(handle, __func__);
    return element != nullptr && element->IsStateful();
}

STATIC_NATIVE(void, nativeSetColorMatrix, jlong handle, jfloatArray matrix) {
    Element* element = SELF(handle, "element ptr is null, fail to set colorMatrix.");
    jfloat values[Element::COLOR_MATRIX_SIZE];
    if (element != nullptr && (matrix == nullptr || ReadFirstElements(env, matrix, values))) {
        element->SetColorFilter(matrix != nullptr ? values : nullptr);
    }
}

STATIC_NATIVE(void, nativeSetStateColor, jlong handle, jlong stateColor) {
    Element* element = SELF(handle, "element ptr is null, fail to set StateColor.");
    UIStateColor* color = nullptr;
    if (element != nullptr &&
        RequireObject(stateColor, color, "color ptr is null, fail to set StateColor.")) {
        element->SetStateColor(*color);
    }
}

STATIC_NATIVE(void, nativeSetBlendMode, jlong handle, jint mode) {
    Element* element = SELF(handle, "element ptr is null, fail to set blendmode.");
    if (element != nullptr && HostValues::IsBlendMode(mode)) {
        element->SetBlendMode(static_cast<SkBlendMode>(mode));
    }
}

// Listeners. --------------------------------------------------------------------------------------

NATIVE(void, nativeSetCallback, jlong handle, jobject listener) {
    if (Element* element = SELF(handle, NO_CALLBACK)) {
        const JniCallbackInterface hostListener(
            env, handle, hostSelf,
            {"mOnChangeListener", "Lkivo/qor/components/element/Element$OnChangeListener;"},
            listener != nullptr);
        // The engine passes no arguments, but `onChange` takes the element.
        element->SetInvalidateCallback(
            hostListener.Method("onChange", "(Lkivo/qor/components/element/Element;)V")
                .GetCallbackWithThis());
    }
}

NATIVE(void, nativeSetBoundsCallback, jlong handle, jobject listener) {
    if (Element* element = SELF(handle, NO_CALLBACK)) {
        const JniCallbackInterface hostListener(
            env, handle, hostSelf,
            {"mOnBoundsChangeListener",
             "Lkivo/qor/components/element/Element$OnBoundsChangeListener;"},
            listener != nullptr);
        element->SetBoundsCallback(hostListener.Method(
            "onBoundsChanged", "(Lkivo/qor/components/element/Element;Lkivo/qor/utils/Rect;)V"));
    }
}

NATIVE(void, nativeRegisterOnRankChange, jlong handle, jobject listener) {
    if (Element* element = SELF(handle, "element ptr is null, fail to set OnRankChangeListener")) {
        const JniCallbackInterface hostListener(
            env, handle, hostSelf,
            {"mOnRankChangeListener", "Lkivo/qor/components/element/Element$OnRankChangeListener;"},
            listener != nullptr);
        element->SetRankCallback(hostListener.Method("onRankChange", "(I)Z"));
    }
}

NATIVE(void, nativeEnableLayoutDirectionCallback, jlong handle, jboolean enable) {
    if (Element* element = SELF(handle, NO_CALLBACK)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf);
        element->SetLayoutDirectionCallback(
            enable ? hostListener.Method("onLayoutDirectionChangeInternal",
                                         "(Lkivo/qor/components/element/Element;I)Z")
                   : JniCallbackImpl());
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_Element_00024ElementCleaner

STATIC_NATIVE(void, nativeElementRelease, jlong handle) {
    if (Element* element = SELF(handle)) {
        ReleaseOnUiThread(element);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_element_Element_00024SharedProps_00024SharedPropsCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    if (handle != 0) {
        ReleaseOnUiThread(FromHandle<Element::SharedProps>(handle));
    }
}
