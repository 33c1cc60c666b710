#include "qor/jni/callback/jni_java_caller.h"

#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jni_strings.h"
#include "qorcoreui_adapter/host/jobj_holder.h"

namespace KIVO::QOR {

jobject JniNative2Java(const HostCall& host, const std::u16string& text) {
    return U16StringToJString(host.GetEnv(), text);
}

jobject JniNative2Java(const HostCall& host, const std::vector<int>& values) {
    const jobject array = NintArray2JintArray(host.GetEnv(), values);
    return host.ClearException() ? nullptr : array;
}

jmethodID FindMethod(JNIEnv* env, jclass type, const char* name, const char* signature) {
    const jmethodID method = type != nullptr ? env->GetMethodID(type, name, signature) : nullptr;
    return ClearHostException(env) ? nullptr : method;
}

jmethodID FindMethod(JNIEnv* env, jobject object, const char* name, const char* signature) {
    const JobjHolder type(env, object != nullptr ? env->GetObjectClass(object) : nullptr);
    return FindMethod(env, static_cast<jclass>(type.Get()), name, signature);
}

std::string GetTraceName(const HostCall& host, jobject target, jmethodID method) {
    // Unlike CallMethod, CallMethodA does not call this function again.
    const auto getName = [&host, env = host.GetEnv()](jobject classOrMethod) {
        const jmethodID getter = FindMethod(env, classOrMethod, "getName", "()Ljava/lang/String;");
        const auto name = CallMethodA<jstring>(env, classOrMethod, getter, nullptr);
        return host.ClearException() ? "" : JStringToString(env, name);
    };
    const jclass type = host->GetObjectClass(target);
    return getName(type) + "." + getName(host->ToReflectedMethod(type, method, JNI_FALSE));
}

}  // namespace KIVO::QOR
