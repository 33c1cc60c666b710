#include "kivo_qor_components_element_ShadowElement.h"
#include "qor/element/shadow_element.h"
#include "qor/jni/element/element_values.h"

using namespace KIVO::QOR;

namespace {

using Params = ShadowElement::ShadowStyleParams;
using Table = ShadowElementUtils::Table;

/// Despite its name, writes the texts of the table to `array`, row by row, until it is full.
void GetInfoArray(JNIEnv* env, const Table& table, jobjectArray array) {
    const jsize length = array != nullptr ? env->GetArrayLength(array) : 0;
    jsize position = 0;
    for (const auto& row : table) {
        for (size_t i = 0; i < row.size() && position < length; ++i) {
            const JobjHolder text(env, StringToJString(env, row[i]));
            if (ClearHostException(env)) {
                return;
            }
            env->SetObjectArrayElement(array, position++, text.Get());
        }
    }
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_element_ShadowElement

STATIC_NATIVE(jlong, nativeCreatShadowEffect) {
    return ToHandle(new Params());
}

STATIC_NATIVE(void, nativeSetShadowEffectParams, jlong params, jfloat elevation,
              jfloat ambientAlpha, jfloat spotAlpha, jfloat translationY) {
    if (params != 0) {
        *FromHandle<Params>(params) = {elevation, ambientAlpha, spotAlpha, translationY};
    }
}

/// The new element owns `params`. The host may still change them.
STATIC_NATIVE(jlong, nativeCreateShadowElement, jlong params) {
    return params != 0 ? ToHandle(new ShadowElement(FromHandle<Params>(params))) : 0;
}

STATIC_NATIVE(jint, nativeGetShadowFeatureEnable) {
    return ShadowElement::GetShadowFeatureEnable();
}

STATIC_NATIVE(void, nativeGetShadowEffectConfig, jobjectArray devices, jobjectArray effects) {
    const Table deviceList = ShadowElement::GetDeviceInfoList();
    const Table effectList = ShadowElement::GetEffectInfoList();
    if (RequireTrue(deviceList.size() == effectList.size(), "deviceInfoList size error")) {
        GetInfoArray(env, deviceList, devices);
        GetInfoArray(env, effectList, effects);
    }
}
