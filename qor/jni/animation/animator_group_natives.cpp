/*
 * Lets the host create an animator set, clear it and fill it with animators that play in parallel,
 * with handles standing for the native objects.
 */
#include <vector>

#include "kivo_qor_animation_AnimatorGroup.h"
#include "qor/animation/animator_set.h"
#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

constexpr Receiver<AnimatorSet> SELF;

#define NATIVE_CLASS kivo_qor_animation_AnimatorGroup

STATIC_NATIVE(jlong, nativeGetAnimatorSetHandle) {
    return ToHandle(new AnimatorSet());
}

CALL(void, nativeClear, Clear)

STATIC_NATIVE(void, nativeAddParallelAnimators, jlong handle, jlongArray animators) {
    if (AnimatorSet* set = SELF(handle)) {
        std::vector<Animator*> group;
        for (const jlong member : ReadArray(env, animators)) {
            group.push_back(FromHandle<Animator>(member));
        }
        // The whole group goes over in a single call, in the order of the host's array.
        set->AddParallelAnimators(group);
    }
}
