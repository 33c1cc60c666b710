#include "kivo_qor_components_ComponentContainer.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/ui_layout_manager.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/jni/component/host_layout_config.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIComponentContainer> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ComponentContainer

STATIC_NATIVE(jlong, nativeGetComponentContainerHandle) {
    return ToHandle(new UIComponentContainer());
}

NATIVE(void, nativeAddComponent, jlong handle, jlong child, jint index) {
    if (UIComponentContainer* container = SELF(handle)) {
        container->AddComponent(FromHandle<UIComponent>(child), index);
    }
}

CALL(void, nativeRemoveComponent, RemoveComponent, jlong)
CALL(void, nativeRemoveComponents, RemoveComponents, jint, jint)
CALL(void, nativeRemoveAllComponents, RemoveRemoveAllComponents)
CALL(void, nativeBringToFront, BringChildToFront, jlong)
CALL(jlong, nativeGetComponentAt, GetChildAt, jint)
SETTER(nativeSetLayoutManager, jlong, SetLayoutManager)
SETTER(nativeSetComponentTransition, jlong, SetComponentTransition)
GETTER(nativeGetAutoLayout, jboolean, GetAutoLayout)
SETTER(nativeSetFocusBlocked, jboolean, SetFocusBlocked)
// The focus order says when the container itself can have the focus: while none of its children
// can, before its children, or in place of them.
SETTER(nativeSetFocusOrder, jint, SetDescendantFocusability)
GETTER(nativeGetFocusOrder, jint, GetDescendantFocusability)
SETTER(nativeSetClipToChildBoundsEnabled, jboolean, SetClipToChildBoundsEnabled)
GETTER(nativeIsClipToChildBoundsEnabled, jboolean, IsClipToChildBoundsEnabled)
SETTER(nativeSetClipToPaddingBoundsEnabled, jboolean, SetClipToPaddingBoundsEnabled)
GETTER(nativeIsClipToPaddingBoundsEnabled, jboolean, IsClipToPaddingBoundsEnabled)
SETTER(nativeSetTouchEventSplitable, jboolean, SetTouchEventSplitable)
GETTER(nativeIsTouchEventSplitable, jboolean, IsTouchEventSplitable)

NATIVE(void, nativeSetAutoLayout, jlong handle, jboolean enabled, jint columnType) {
    if (UIComponentContainer* container = SELF(handle)) {
        container->SetAutoLayout(enabled);
        container->SetColumnType(columnType);
    }
}

LISTENER(nativeRegisterArrange, SetOnArrangeCallback, "mArrangeListener",
         "Lkivo/qor/components/ComponentContainer$ArrangeListener;", "onArrange", "(IIII)Z")
LISTENER(nativeOnWindowBlurListener, SetOnWindowBlurCallback, "mWindowBlurListener",
         "Lkivo/qor/components/ComponentContainer$WindowBlurListener;", "onWindowBlur", "()V")

STATIC_NATIVE(jint, nativeGetChildMeasureSpec, jint parentSpec, jint padding, jint childSize) {
    return static_cast<jint>(UILayoutManager::GetChildMeasureSpec(parentSpec, padding, childSize));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ComponentContainer_00024LayoutConfig

STATIC_NATIVE(void, nativeSetMarginLayoutConfig, jlong component, jintArray values,
              jboolean relative) {
    UIMarginLayoutConfig config(MATCH_CONTENT, MATCH_CONTENT);
    if (component != 0 && ReadLayoutConfig(env, values, relative, config)) {
        FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ComponentContainer_00024ComponentContainerCleaner

/// Despite its name, takes the root of a scene out of that scene, and does nothing for another
/// container.
STATIC_NATIVE(void, nativeCheckComponentRootBeforeRelease, jlong handle) {
    if (UIComponentContainer* container = SELF(handle)) {
        // The container still exists then, because the host asks for its release after this call.
        RunLaterOnUiThread([container] { container->CheckComponentRootBeforeRelease(); });
    }
}
