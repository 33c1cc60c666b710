#include "kivo_qor_components_element_ImageAnimationElement.h"
#include "qor/element/image_animation_element.h"
#include "qor/jni/callback/jni_callback.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<ImageAnimationElement> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_ImageAnimationElement

STATIC_NATIVE(jlong, nativeGetImageAnimatorHandle) {
    return ToHandle(new ImageAnimationElement());
}

LISTENER(nativeAddAnimationEndListener, AddEndCallbacks, "mEndListener",
         "Lkivo/qor/components/element/ImageAnimationElement$ImageAnimationCallBack;",
         "onAnimationEnd", "()V")
SETTER(nativeSetLoopedCount, jint, SetLoopedCount)

// These natives log an error for handle 0.
namespace logged {

constexpr Receiver<ImageAnimationElement> SELF{"Element is null in jni."};

GETTER(nativeGetLoopedCount, jint, GetLoopedCount)
SETTER(nativeSetAutoMirrored, jboolean, SetAutoMirrored)
GETTER(nativeIsAutoMirrored, jboolean, GetAutoMirrored)
GETTER(nativeIsRunning, jboolean, IsAnimationRunning)

}  // namespace logged
