#include "kivo_qor_components_AdaptiveBoxLayout.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIAdaptiveBoxLayout> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_AdaptiveBoxLayout

STATIC_NATIVE(jlong, nativeGetAdaptiveBoxLayoutHandle) {
    return ToHandle(new UIAdaptiveBoxLayout());
}

CALL(void, nativeAddAdaptiveRule, AddAdaptiveRule, jint, jint, jint)
CALL(void, nativeRemoveAdaptiveRule, RemoveAdaptiveRule, jint, jint, jint)
CALL(void, nativeClearAdaptiveRules, ClearAdaptiveRules)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_AdaptiveBoxLayout_00024LayoutConfig

STATIC_NATIVE(void, nativeSetAdaptiveBoxLayoutConfig, jlong component, jintArray values,
              jboolean relative) {
    UIAdaptiveBoxLayoutConfig config;
    if (component != 0 && ReadLayoutConfig(env, values, relative, config)) {
        FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
    }
}
