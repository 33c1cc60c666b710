#include <vector>

#include "kivo_qor_components_SlideDrawer.h"
#include "qor/jni/callback/host_events.h"
#include "qor/jni/callback/jni_java_caller.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

using Direction = UISlideDrawer::SlideDirection;
using DisplayMode = UISlideDrawer::DisplayMode;

constexpr Receiver<UISlideDrawer> SELF;

/// Runs a command that the drawer has in two versions, with a direction and without one. Calls
/// `command(drawer, direction)`, or `command(drawer)` if the host has passed -1 for the direction.
/// Returns its result, or false for handle 0.
template <typename Command>
jboolean Run(jlong handle, jint hostDirection, const Command& command) {
    UISlideDrawer* drawer = SELF(handle);
    const auto direction = static_cast<Direction>(hostDirection);
    return drawer != nullptr &&
           (direction == Direction::NONE ? command(*drawer) : command(*drawer, direction));
}

/// Makes a listener that calls a method of the drawer's host object. Unlike a listener of a
/// JniCallbackInterface, it does not pass the drawer to the method.
template <typename Result = void>
auto HostMethod(JNIEnv* env, jobject hostSelf, const char* name, const char* signature) {
    return [method = JniJavaCaller(env, hostSelf, name, signature)](UISlideDrawer* drawer,
                                                                    const auto&... arguments) {
        const HostCall host;
        return host ? method.CallIn<Result>(host, host.Find(drawer), arguments...) : Result();
    };
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_SlideDrawer

STATIC_NATIVE(jlong, nativeGetSlideDrawerHandle) {
    return ToHandle(new UISlideDrawer());
}

// Commands. ---------------------------------------------------------------------------------------

NATIVE(jboolean, nativeOpen, jlong handle, jint hostDirection) {
    return Run(handle, hostDirection,
               [](auto& drawer, auto... direction) { return drawer.Open(direction...); });
}

NATIVE(jboolean, nativeOpenSmoothly, jlong handle, jint hostDirection) {
    return Run(handle, hostDirection,
               [](auto& drawer, auto... direction) { return drawer.OpenSmoothly(direction...); });
}

NATIVE(jboolean, nativeOpenSmoothlyInterval, jlong handle, jint hostDirection, jint ms) {
    return Run(handle, hostDirection, [ms](auto& drawer, auto... direction) {
        return drawer.OpenSmoothly(direction..., ms);
    });
}

NATIVE(jboolean, nativeClose, jlong handle, jint hostDirection) {
    return Run(handle, hostDirection,
               [](auto& drawer, auto... direction) { return drawer.Close(direction...); });
}

NATIVE(jboolean, nativeCloseSmoothly, jlong handle, jint hostDirection) {
    return Run(handle, hostDirection,
               [](auto& drawer, auto... direction) { return drawer.CloseSmoothly(direction...); });
}

NATIVE(jboolean, nativeCloseSmoothlyInterval, jlong handle, jint hostDirection, jint ms) {
    return Run(handle, hostDirection, [ms](auto& drawer, auto... direction) {
        return drawer.CloseSmoothly(direction..., ms);
    });
}

NATIVE(jboolean, nativeToggle, jlong handle, jint hostDirection) {
    return Run(handle, hostDirection,
               [](auto& drawer, auto... direction) { return drawer.Toggle(direction...); });
}

NATIVE(jboolean, nativeToggleSmoothly, jlong handle, jint hostDirection) {
    return Run(handle, hostDirection,
               [](auto& drawer, auto... direction) { return drawer.ToggleSmoothly(direction...); });
}

NATIVE(jboolean, nativeToggleSmoothlyInterval, jlong handle, jint hostDirection, jint ms) {
    return Run(handle, hostDirection, [ms](auto& drawer, auto... direction) {
        return drawer.ToggleSmoothly(direction..., ms);
    });
}

// State and settings. -----------------------------------------------------------------------------

GETTER(nativeGetSlideStates, jint, GetDrawerState)
GETTER(nativeGetSlideDirection, jint, GetSlideDirection)
CALL(jint, nativeGetSlideDistance, GetSlideDistance, jint)
GETTER(nativeGetSlideDistanceRatio, jfloat, GetSlideDistanceRatio)
SETTER(nativeSetTouchForClose, jboolean, SetTouchForClose)
GETTER(nativeIsTouchForClose, jboolean, IsTouchForClose)
SETTER(nativeSetSlideEnabled, jboolean, SetSlideEnabled)
GETTER(nativeIsSlideEnabled, jboolean, IsSlideEnabled)
SETTER(nativeSetOpenThreshold, jfloat, SetOpenThreshold)
GETTER(nativeGetOpenThreshold, jfloat, GetOpenThreshold)
SETTER(nativeSetMaximumSlideDistance, jint, SetMaximumSlideDistance)
SETTER(nativeSetDisplayMode, jint, SetDisplayMode)
CALL(void, nativeSetDisplayModeByDirection, SetDisplayMode, jint, jint)
CALL(jint, nativeGetDisplayMode, GetDisplayMode, jint)

NATIVE(void, nativeSetDisplayModeAllDirections, jlong handle, jintArray array) {
    UISlideDrawer* drawer = SELF(handle);
    jint modes[UISlideDrawer::SIDE_COUNT];
    if (drawer != nullptr && ReadFirstElements(env, array, modes)) {
        // The sides are start, top, end and bottom.
        drawer->SetDisplayMode(DisplayMode{modes[0]}, DisplayMode{modes[1]}, DisplayMode{modes[2]},
                               DisplayMode{modes[3]});
    }
}

NATIVE(jintArray, nativeGetDisplayModeArray, jlong handle) {
    const UISlideDrawer* drawer = SELF(handle);
    if (drawer == nullptr) {
        return nullptr;
    }
    std::vector<jint> modes;
    for (const DisplayMode mode : drawer->GetDisplayMode()) {
        modes.push_back(static_cast<jint>(mode));
    }
    return NewArray<jint>(env, modes, "Fail to new int array of java UISlideDrawer");
}

// Listeners. --------------------------------------------------------------------------------------

NATIVE(void, nativeSubscribeSlideEvents, jlong handle) {
    if (UISlideDrawer* drawer = SELF(handle)) {
        drawer->AddOnOpenCallback(HostMethod(env, hostSelf, "onOpenFromNative", "(I)V"));
        drawer->AddOnMiddleCallback(HostMethod(env, hostSelf, "onMiddleFromNative", "(II)V"));
        drawer->AddOnCloseCallback(HostMethod(env, hostSelf, "onCloseFromNative", "(I)V"));
        drawer->AddOnSlideChangeCallback(
            HostMethod(env, hostSelf, "onSlideChangeFromNative", "(III)V"));
    }
}

NATIVE(void, nativeSubscribeSlideDisables, jlong handle) {
    if (UISlideDrawer* drawer = SELF(handle)) {
        drawer->AddSlideDisable(HostMethod<bool>(env, hostSelf, "shouldDisableSlideFromNative",
                                                 "(ILkivo/qor/components/DragInfo;)Z"));
    }
}

CALL(void, nativeUnsubscribeSlideEvents, RemoveAllSlideCallbacks)
CALL(void, nativeUnsubscribeSlideDisables, RemoveAllSlideDisables)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_SlideDrawer_00024LayoutConfig

STATIC_NATIVE(void, nativeSetSlideDrawerLayoutConfig, jlong component, jintArray array,
              jboolean relative) {
    constexpr size_t DIRECTION = 6;  // the index after two sizes and four margins
    jint values[DIRECTION + 1];
    UISlideDrawerConfig config;
    if (component != 0 && ReadFirstElements(env, array, values) &&
        ReadLayoutConfig(env, array, relative, config)) {
        config.direction = static_cast<Direction>(values[DIRECTION]);
        FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
    }
}
