#include "kivo_qor_components_element_FrameAnimationElement.h"
#include "qor/element/frame_animation_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<FrameAnimationElement> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_FrameAnimationElement

STATIC_NATIVE(jlong, nativeGetFrameAnimationElementHandle) {
    return ToHandle(new FrameAnimationElement());
}

CALL(void, nativeStart, Start)
CALL(void, nativeStop, Stop)
GETTER(nativeIsRunning, jboolean, IsRunning)

STATIC_NATIVE(void, nativeAddFrame, jlong handle, jlong frame, jint duration) {
    FrameAnimationElement* animation = SELF(handle);
    if (animation != nullptr && frame != 0) {
        animation->AddFrame(FromHandle<Element>(frame), duration);
    }
}

CALL(jint, nativeGetFrameDuration, GetDuration, jint)

// If the dispose mode and the number of frames to decode ahead are set, a repeating animation saves
// memory: it frees the pixels of each frame that it leaves, and decodes the coming frames.
SETTER(nativeSetDisposeMode, jboolean, SetDisposeMode)
GETTER(nativeGetDisposeMode, jboolean, GetDisposeMode)
CALL(jboolean, nativeSetPreDecodeFrames, SetPreDecodeFrames, jint)

STATIC_NATIVE(jint, nativeGetPreDecodeFrames, jlong handle) {
    const FrameAnimationElement* animation = SELF(handle);
    return animation != nullptr ? animation->GetPreDecodeFrames() : -1;
}

#undef NATIVE_CLASS
#define NATIVE_CLASS \
    kivo_qor_components_element_FrameAnimationElement_00024FrameAnimationSharedProps

/// Despite its name, makes the element use `props` or a copy. Returns the properties in use.
STATIC_NATIVE(jlong, nativeGetElementPropsHandle, jlong element, jlong props, jboolean copy) {
    return ReplacePropsOf<FrameAnimationElement::FrameAnimationSharedProps>(SELF(element), props,
                                                                            copy);
}

STATIC_NATIVE(void, nativeSetOneShot, jlong props, jboolean oneShot) {
    if (props != 0) {
        FromHandle<FrameAnimationElement::FrameAnimationSharedProps>(props)->oneShot = oneShot;
    }
}
