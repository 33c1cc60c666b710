#include "kivo_qor_components_ComponentTransition.h"
#include "qor/animation/ui_component_transition.h"
#include "qorcoreui_adapter/jni/host_fields.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIComponentTransition> SELF;

InheritedField g_animatorHandleField{"mNativeAnimatorPtr", "J"};

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ComponentTransition

STATIC_NATIVE(jlong, nativeGetComponentTransitionHandle) {
    return ToHandle(new UIComponentTransition());
}

SETTER(nativeEnableTransition, jint, EnableTransition)
SETTER(nativeDisableTransition, jint, DisableTransition)
CALL(jboolean, nativeIsTransitionEnabled, IsTransitionEnabled, jint)
CALL(void, nativeSetDuration, SetDuration, jint, jint)

STATIC_NATIVE(void, nativeSetViewPropertyAnimator, jlong handle, jint type, jobject animator) {
    if (UIComponentTransition* transition = SELF(handle)) {
        const jlong animatorHandle = g_animatorHandleField.ReadHandle(env, animator);
        transition->SetViewPropertyAnimator(type, FromHandle<ViewPropertyAnimator>(animatorHandle));
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ComponentTransition_00024ComponentTransitionCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    ReleaseOnUiThread(SELF(handle));
}
