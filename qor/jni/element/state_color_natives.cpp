#include <algorithm>

#include "kivo_qor_colors_StateColor.h"
#include "qor/element/ui_state_color.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIStateColor> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_colors_StateColor

STATIC_NATIVE(jlong, nativeCreate, jobjectArray states, jintArray colors) {
    auto* stateColor = new UIStateColor();
    const std::vector<jint> argbColors = ReadArray(env, colors);
    const size_t count =
        states != nullptr ? std::min<size_t>(env->GetArrayLength(states), argbColors.size()) : 0;
    for (size_t i = 0; i < count; ++i) {
        const JobjHolder stateArray(env, env->GetObjectArrayElement(states, static_cast<jsize>(i)));
        stateColor->AddState(ReadStateMask(env, static_cast<jintArray>(stateArray.Get())),
                             argbColors[i]);
    }
    return ToHandle(stateColor);
}

STATIC_NATIVE(void, nativeAddState, jlong handle, jintArray states, jint color) {
    if (UIStateColor* stateColor = SELF(handle)) {
        stateColor->AddState(ReadStateMask(env, states), color);
    }
}

STATIC_NATIVE(jint, nativeGetColorOfState, jlong handle, jintArray states, jint fallback) {
    const UIStateColor* stateColor = SELF(handle);
    if (stateColor == nullptr || states == nullptr) {
        return fallback;
    }
    const UIComponentState state = ReadStateMask(env, states).required;  // the states that are set
    return stateColor->GetColorOfState(state, fallback);
}

SETTER(nativeSetDefaultColor, jint, SetDefaultColor)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_colors_StateColor_00024StateColorCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    delete SELF(handle);
}
