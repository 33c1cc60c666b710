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

/// `rules` has the value of each rule, such as the id of the sibling that the component lies below.
/// `values` has the size and the margins.
STATIC_NATIVE(void, nativeSetConfig, jlong component, jintArray rules, jintArray values,
              jboolean relative) {
    UIDependentLayoutConfig config;
    jint ruleValues[UIDependentLayoutConfig::RULE_COUNT];
    if (component == 0 || !ReadFirstElements(env, rules, ruleValues) ||
        !ReadLayoutConfig(env, values, relative, config)) {
        return;
    }
    for (size_t rule = 0; rule < std::size(ruleValues); ++rule) {
        config.AddRule(rule, ruleValues[rule]);
    }
    FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
}
