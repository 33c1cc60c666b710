#include "kivo_qor_components_StackLayout.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/layout/ui_stack_layout.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIStackLayout> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_StackLayout

STATIC_NATIVE(jlong, nativeGetStackLayoutHandle) {
    return ToHandle(new UIStackLayout());
}

SETTER(nativeSetStackLayoutMeasureAllChildren, jboolean, SetMeasureAllChildren)
GETTER(nativeGetStackLayoutMeasureAllChildren, jboolean, GetMeasureAllChildren)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_StackLayout_00024LayoutConfig

STATIC_NATIVE(void, nativeSetStackLayoutConfig, jlong component, jintArray values,
              jboolean relative) {
    UIStackLayoutConfig config;
    if (component != 0 && ReadLayoutConfig(env, values, relative, config)) {
        FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
    }
}
