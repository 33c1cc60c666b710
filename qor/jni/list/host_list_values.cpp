#include "qor/jni/list/host_list_values.h"

#include "qor/list/recycle/ui_component_owner.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/host/jni_exceptions.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/host_fields.h"

namespace KIVO::QOR {

namespace {

/// A class of the Java platform with one of its constructors. It stays loaded for good.
class PlatformClass {
public:
    PlatformClass(JNIEnv* env, const char* path, const char* signature) {
        const JobjHolder found(env, env->FindClass(path));
        if (!ClearHostException(env)) {
            type_ = static_cast<jclass>(env->NewGlobalRef(found.Get()));
            constructor_ = FindMethod(env, type_, "<init>", signature);
        }
    }

    /// Returns null, and leaves no exception pending, if the object can't be created.
    jobject New(const HostCall& host, auto... arguments) const {
        if (constructor_ == nullptr) {
            return nullptr;
        }
        const jobject object = host->NewObject(type_, constructor_, arguments...);
        return host.ClearException() ? nullptr : object;
    }

private:
    jclass type_ = nullptr;
    jmethodID constructor_ = nullptr;
};

}  // namespace

jlong ReadNativePtr(JNIEnv* env, jobject object) {
    static HostFields fields(std::array<HostField, 1>{{{"mNativePtr", "J"}}});
    if (object == nullptr) {
        return 0;
    }
    HostFields<1>::Ids ids;
    if (!fields.FindOf(env, object, ids)) {
        ClearHostException(env);
        return 0;
    }
    return env->GetLongField(object, ids[0]);
}

jlong CallHandleGetter(JNIEnv* env, jobject object, const char* methodName) {
    const jmethodID method = FindMethod(env, object, methodName, "()J");
    const jlong handle = method != nullptr ? env->CallLongMethod(object, method) : 0;
    return ClearHostException(env) ? 0 : handle;
}

UIComponentOwner* ReadOwner(JNIEnv* env, jobject hostOwner) {
    return FromHandle<UIComponentOwner>(CallHandleGetter(env, hostOwner, "getNativePtr"));
}

UIListComponent* ReadList(JNIEnv* env, jobject hostList) {
    return FromHandle<UIListComponent>(CallHandleGetter(env, hostList, "getNativeViewPtr"));
}

jobject NewArrayList(HookCall& call) {
    if (!call.HasAllObjects()) {
        return nullptr;  // the host method will not be called
    }
    static const PlatformClass arrayList(call.GetEnv(), "java/util/ArrayList", "()V");
    return call.Require(arrayList.New(call), "ArrayList");
}

void AddToArrayList(const HookCall& call, jobject list, jobject element) {
    if (list != nullptr && element != nullptr) {
        static const jmethodID add =
            FindMethod(call.GetEnv(), list, "add", "(Ljava/lang/Object;)Z");
        call.Call<bool>(list, add, element);
    }
}

void AddToArrayList(const HookCall& call, jobject list, jlong number) {
    if (list != nullptr) {
        static const PlatformClass longClass(call.GetEnv(), "java/lang/Long", "(J)V");
        const JobjHolder element(call.GetEnv(), longClass.New(call, number));
        AddToArrayList(call, list, element.Get());
    }
}

}  // namespace KIVO::QOR
