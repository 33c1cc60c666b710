#include "kivo_qor_components_TableLayoutManager.h"
#include "qor/layout/table/ui_table_layout_manager.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UITableLayoutManager> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TableLayoutManager

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UITableLayoutManager());
}

SETTER(nativeSetColumnCount, jint, SetColumnCount)
GETTER(nativeGetColumnCount, jint, GetColumnCount)
SETTER(nativeSetRowCount, jint, SetRowCount)
GETTER(nativeGetRowCount, jint, GetRowCount)
