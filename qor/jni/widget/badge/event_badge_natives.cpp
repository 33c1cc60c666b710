#include "kivo_qor_components_EventBadge.h"
#include "platform/font/font.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

constexpr Receiver<UIEventBadge> SELF;

#define NATIVE_CLASS kivo_qor_components_EventBadge

STATIC_NATIVE(jlong, nativeGetEventBadgeHandle) {
    return ToHandle(new UIEventBadge());
}

CALL(void, nativeInitEventBadge, InitEventBadge)
SETTER(nativeSetCount, jint, SetCount)
GETTER(nativeGetCount, jint, GetCount)
SETTER(nativeSetMaxCount, jint, SetMaxCount)
GETTER(nativeGetMaxCount, jint, GetMaxCount)
SETTER(nativeSetMode, jint, SetMode)
GETTER(nativeGetMode, jint, GetMode)
SETTER(nativeSetCountFormat, jstring, SetCountFormat)
SETTER(nativeSetMaxCountFormat, jstring, SetMaxCountFormat)
SETTER(nativeSetElementColor, jint, SetElementColor)
GETTER(nativeGetElementColor, jint, GetElementColor)
SETTER(nativeSetCountColor, jint, SetCountColor)
GETTER(nativeGetCountColor, jint, GetCountColor)
SETTER(nativeSetCountFont, jlong, SetCountFont)
SETTER(nativeSetCountSize, jint, SetCountSize)
GETTER(nativeGetCountSize, jint, GetCountSize)
SETTER(nativeSetLeftRightPadding, jint, SetLeftRightPadding)
GETTER(nativeGetLeftRightPadding, jint, GetLeftRightPadding)
