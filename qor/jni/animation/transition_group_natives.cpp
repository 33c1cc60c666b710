#include "kivo_qor_transition_TransitionGroup.h"
#include "qor/transition/transition_group.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<TransitionGroup> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_transition_TransitionGroup

STATIC_NATIVE(jlong, nativeGetTransitionHandle) {
    return ToHandle(new TransitionGroup());
}

STATIC_NATIVE(void, nativeAddTransition, jlong handle, jlong transition) {
    if (TransitionGroup* group = SELF(handle); group != nullptr && transition != 0) {
        group->AddTransition(FromHandle<Transition>(transition));
    }
}

SETTER(nativeRemoveTransition, jlong, RemoveTransition)
SETTER(nativeSetTransitionSequence, jint, SetOrdering)
// Keeps the component with this id out of the transitions, or lets it take part again.
CALL(void, nativePrecludeElement, PrecludeElement, jint, jboolean)
