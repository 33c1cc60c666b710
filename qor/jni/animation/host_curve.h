#pragma once

#include <jni.h>

#include <functional>
#include <memory>

#include "base/logger.h"
#include "base/shared_data_pointer.h"
#include "qor/animation/function_interpolator.h"
#include "qor/jni/callback/jni_callback.h"

namespace KIVO::QOR {

/// Returns a callback that calls `method` while `nativeObject` exists, and afterwards only returns
/// the default result. Use it if the callback may live longer than the object: the handle with
/// which `method` finds its host object may then belong to another one. If `method` is empty, so is
/// the callback. UI thread only.
template <typename Signature, typename T>
std::function<Signature> WhileAlive(T* nativeObject, const JniCallbackImpl& method) {
    using Result = typename std::function<Signature>::result_type;
    const std::function<Signature> callback = method;
    if (!callback) {
        return nullptr;
    }
    return [link = SharedDataPointer<T>(nativeObject), callback](auto... arguments) {
        return link ? callback(arguments...) : JniJavaCaller::Default<Result>();
    };
}

/// Implements nativeSetCurve: sets an interpolator that calls the curve in the field
/// mCustomizedCurve of the host object. A null curve is logged and changes nothing. `nativeObject`
/// may be null.
template <typename T>
void SetHostCurve(JNIEnv* env, T* nativeObject, jobject hostObject, jobject curve) {
    if (curve == nullptr) {
        LogError("input javaInterpolator is null, it will not take effect");
        return;
    }
    if (nativeObject == nullptr) {
        return;
    }
    const JniCallbackInterface hostListener(
        env, ToHandle(nativeObject), hostObject,
        {"mCustomizedCurve", "Lkivo/qor/animation/Animator$TimelineCurve;"});
    nativeObject->SetInterpolator(std::make_shared<FunctionInterpolator>(
        WhileAlive<float(float)>(nativeObject, hostListener.Method("getCurvedTime", "(F)F"))));
}

}  // namespace KIVO::QOR
