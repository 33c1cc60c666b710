#include "kivo_qor_components_ColumnSystem.h"
#include "qor/component/ui_column_system.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIColumnSystem> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ColumnSystem

STATIC_NATIVE(jlong, nativeGetColumnSystemHandle) {
    return ToHandle(new UIColumnSystem());
}

CALL(jint, nativeUpdateConfiguration, UpdateConfiguration, jint, jint, jfloat)
CALL(void, nativeSetWindowDisplayAttributes, SetWindowDisplayAttributes, jfloat, jfloat)
SETTER(nativeSetColumnType, jint, SetColumnType)
GETTER(nativeGetColumnType, jint, GetColumnType)
GETTER(nativeGetSuggestedWidth, jint, GetSuggestedWidth)
GETTER(nativeGetMinWidth, jint, GetMinWidth)
GETTER(nativeGetMaxWidth, jint, GetMaxWidth)
GETTER(nativeGetMargin, jint, GetMargin)
GETTER(nativeGetGutter, jint, GetGutter)
GETTER(nativeGetTotalColumnCount, jint, GetTotalColumns)
CALL(jfloat, nativeGetColumnWidth, GetColumnWidth, jint)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ColumnSystem_00024ColumnSystemCleaner

STATIC_NATIVE(void, nativeColumnSystemRelease, jlong handle) {
    delete SELF(handle);
}
