#pragma once

#include <jni.h>

#include <functional>
#include <memory>

#include "base/logger.h"
#include "base/shared_data_pointer.h"
#include "qor/animation/function_interpolator.h"
#include "qor/jni/callback/jni_callback.h"

namespace KIVO::QOR {

/// For a callback that may outlive `key`, the object under whose handle the host is asked: from
/// then on it returns its default, since the handle may have become that of another. An empty one
/// stays empty. For the UI thread.
template <typename Signature, typename T>
std::function<Signature> WhileAlive(T* key, const JniCallbackImpl& method) {
    using Result = typename std::function<Signature>::result_type;
    const std::function<Signature> callback = method;
    if (!callback) {
        return nullptr;
    }
    return [link = SharedDataPointer<T>(key), callback](auto... arguments) {
        return link ? callback(arguments...) : JniJavaCaller::Default<Result>();
    };
}

/// The body of nativeSetCurve: gives `owner`, which may be null, an interpolator that asks the
/// curve in the field mCustomizedCurve of its host object.
template <typename T>
void SetHostCurve(JNIEnv* env, T* owner, jobject hostObject, jobject curve) {
    if (curve == nullptr) {
        LogError("input javaInterpolator is null, it will not take effect");
        return;
    }
    if (owner == nullptr) {
        return;
    }
    const JniCallbackInterface hosted(
        env, ToHandle(owner), hostObject,
        {"mCustomizedCurve", "Lkivo/qor/animation/Animator$TimelineCurve;"});
    owner->SetInterpolator(std::make_shared<FunctionInterpolator>(
        WhileAlive<float(float)>(owner, hosted.Method("getCurvedTime", "(F)F"))));
}

}  // namespace KIVO::QOR
