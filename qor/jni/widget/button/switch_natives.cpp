#include "kivo_qor_components_Switch.h"
#include "qor/widget/button/ui_switch.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UISwitch> SELF;

Vector2<int> ReadPair(jlong handle, void (UISwitch::*getter)(int&, int&) const) {
    Vector2<int> pair;
    if (const UISwitch* button = SELF(handle)) {
        (button->*getter)(pair.x, pair.y);
    }
    return pair;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Switch

STATIC_NATIVE(jlong, nativeGetSwitchHandle) {
    return ToHandle(new UISwitch());
}

SETTER(nativeSetSwitchTextOn, jstring, SetTextOn)
GETTER(nativeGetSwitchTextOn, jstring, GetTextOn)
SETTER(nativeSetSwitchTextOff, jstring, SetTextOff)
GETTER(nativeGetSwitchTextOff, jstring, GetTextOff)
SETTER(nativeSetTrackElement, jlong, SetTrackElement)
CALL(void, nativeSetThumbPadding, SetThumbPadding, jint, jint)
CALL(void, nativeSetThumbSize, SetThumbSize, jint, jint)

NATIVE(jint, nativeGetThumbHorizontalPadding, jlong handle) {
    return ReadPair(handle, &UISwitch::GetThumbPadding).x;
}

NATIVE(jint, nativeGetThumbVerticalPadding, jlong handle) {
    return ReadPair(handle, &UISwitch::GetThumbPadding).y;
}

NATIVE(jint, nativeGetThumbWidth, jlong handle) {
    return ReadPair(handle, &UISwitch::GetThumbSize).x;
}

NATIVE(jint, nativeGetThumbHeight, jlong handle) {
    return ReadPair(handle, &UISwitch::GetThumbSize).y;
}
