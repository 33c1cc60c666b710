#include "kivo_qor_transition_TransitionScene.h"
#include "qor/transition/transition_scene.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

using namespace KIVO::QOR;

#define NATIVE_CLASS kivo_qor_transition_TransitionScene

/// A switch to the new scene shows `layout` in `root`.
STATIC_NATIVE(jlong, nativeGetTransitionSceneHandle, jlong root, jlong layout) {
    if (root == 0 || layout == 0) {
        return 0;
    }
    return ToHandle(new TransitionScene(FromHandle<UIComponentContainer>(root),
                                        FromHandle<UIComponentContainer>(layout)));
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_transition_TransitionScene_00024SceneCleaner

STATIC_NATIVE(void, nativeSceneRelease, jlong handle) {
    ReleaseOnUiThread(FromHandle<TransitionScene>(handle));
}
