#include "kivo_qor_components_TableLayout.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UITableLayout> SELF;

/// Reads which columns or rows a child asks for, and how it is aligned in them. `start` and `end`
/// are the numbers of grid lines. If the array is null or too short, returns false.
bool ReadSpec(JNIEnv* env, jintArray array, float weight, Table::Spec& spec) {
    jint values[4];
    if (!ReadFirstElements(env, array, values)) {
        return false;
    }
    const auto [startDefined, start, end, alignment] = values;
    spec = {startDefined != 0, {start, end}, Table::AlignmentOfMode(alignment), weight};
    return true;
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_TableLayout

STATIC_NATIVE(jlong, nativeGetTableLayoutHandle) {
    return ToHandle(new UITableLayout());
}

SETTER(nativeSetTableLayoutColumnCount, jint, SetColumnCount)
GETTER(nativeGetTableLayoutColumnCount, jint, GetColumnCount)
SETTER(nativeSetTableLayoutRowCount, jint, SetRowCount)
GETTER(nativeGetTableLayoutRowCount, jint, GetRowCount)
SETTER(nativeSetTableLayoutOrientation, jint, SetOrientation)
GETTER(nativeGetTableLayoutOrientation, jint, GetOrientation)
SETTER(nativeSetTableLayoutAlignmentMode, jint, SetAlignmentMode)
GETTER(nativeGetTableLayoutAlignmentMode, jint, GetAlignmentMode)
SETTER(nativeSetTableLayoutUseDefaultMargins, jboolean, SetUseDefaultMargins)
GETTER(nativeGetTableLayoutUseDefaultMargins, jboolean, GetUseDefaultMargins)
GETTER(nativeGetTableLayoutConfiguredRowCount, jint, GetConfiguredRowCount)
GETTER(nativeGetTableLayoutConfiguredColumnCount, jint, GetConfiguredColumnCount)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_TableLayout_00024LayoutConfig

STATIC_NATIVE(void, nativeSetTableLayoutConfig, jlong component, jintArray values,
              jboolean relative, jintArray column, jintArray row, jfloatArray weightArray) {
    UITableLayoutConfig config;
    jfloat weights[2];  // of the column and of the row
    if (component != 0 && ReadLayoutConfig(env, values, relative, config) &&
        ReadFirstElements(env, weightArray, weights) &&
        ReadSpec(env, column, weights[0], config.columnSpec) &&
        ReadSpec(env, row, weights[1], config.rowSpec)) {
        FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
    }
}
