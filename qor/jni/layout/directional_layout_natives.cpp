#include "kivo_qor_components_DirectionalLayout.h"
#include "qor/jni/component/host_layout_config.h"
#include "qor/layout/ui_directional_layout.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<UIDirectionalLayout> SELF;

}  // namespace

#define NATIVE_CLASS kivo_qor_components_DirectionalLayout

STATIC_NATIVE(jlong, nativeGetHandle) {
    return ToHandle(new UIDirectionalLayout());
}

SETTER(nativeSetAlignment, jint, SetGravity)
GETTER(nativeGetAlignment, jint, GetGravity)
SETTER(nativeSetOrientation, jint, SetOrientation)
GETTER(nativeGetOrientation, jint, GetOrientation)
SETTER(nativeSetTotalWeight, jfloat, SetWeightSum)
GETTER(nativeGetTotalWeight, jfloat, GetWeightSum)
SETTER(nativeSetMeasureWithLargestChildEnabled, jboolean, SetMeasureWithLargestChildEnabled)
GETTER(nativeGetMeasureWithLargestChildEnabled, jboolean, GetMeasureWithLargestChildEnabled)
SETTER(nativeSetLayoutBaselined, jboolean, SetLayoutBaselined)
GETTER(nativeIsLayoutBaselined, jboolean, IsLayoutBaselined)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_DirectionalLayout_00024LayoutConfig

STATIC_NATIVE(void, nativeSetLayoutConfig, jlong component, jintArray values, jboolean relative,
              jfloat weight) {
    UIDirectionalLayoutConfig config;
    config.weight = weight;
    if (component != 0 && ReadLayoutConfig(env, values, relative, config)) {
        FromHandle<UIComponent>(component)->SetLayoutConfig(&config);
    }
}
