#include "kivo_qor_components_DependentLayout.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIDependentLayout> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_DependentLayout

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIDependentLayout());
}

SETTER(nativeSetAlignment, jint, SetGravity)
GETTER(nativeGetAlignment, jint, GetGravity)
SETTER(nativeSetIgnoreAlignment, jint, SetIgnoreGravity)
GETTER(nativeGetIgnoreAlignment, jint, GetIgnoreGravity)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_DependentLayout_00024LayoutConfig

STATIC_NATIVE(void, nativeSetConfig, jlong component, jintArray jRules, jintArray values,
              jboolean relative) {
    UIDependentLayoutConfig config;
    jint rules[UIDependentLayoutConfig::RULE_COUNT];
    if (component == 0 || !ReadArray(env, jRules, rules) ||
        !ReadLayoutConfig(env, values, relative, config)) {
        return;
    }
    for (size_t rule = 0; rule < std::size(rules); ++rule) {
        config.AddRule(rule, rules[rule]);
    }
    FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
}
