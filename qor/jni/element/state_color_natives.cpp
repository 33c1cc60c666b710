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
    auto* list = new UIStateColor();
    const std::vector<jint> values = ReadArray(env, colors);
    const size_t count =
        states != nullptr ? std::min<size_t>(env->GetArrayLength(states), values.size()) : 0;
    for (size_t i = 0; i < count; ++i) {
        const JobjHolder mask(env, env->GetObjectArrayElement(states, static_cast<jsize>(i)));
        list->AddState(ReadStateMask(env, static_cast<jintArray>(mask.Get())), values[i]);
    }
    return ToHandle(list);
}

STATIC_NATIVE(void, nativeAddState, jlong handle, jintArray states, jint color) {
    if (UIStateColor* list = SELF(handle)) {
        list->AddState(ReadStateMask(env, states), color);
    }
}

STATIC_NATIVE(jint, nativeGetColorOfState, jlong handle, jintArray states, jint fallback) {
    const UIStateColor* list = SELF(handle);
    if (list == nullptr || states == nullptr) {
        return fallback;
    }
    return list->GetColorOfState(ReadStateMask(env, states).required, fallback);
}

SETTER(nativeSetDefaultColor, jint, SetDefaultColor)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_colors_StateColor_00024StateColorCleaner

STATIC_NATIVE(void, nativeRelease, jlong handle) {
    delete SELF(handle);
}
