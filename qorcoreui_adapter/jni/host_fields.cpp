#include "qorcoreui_adapter/jni/host_fields.h"

#include "qorcoreui_adapter/host/jni_exceptions.h"

namespace KIVO::QOR {

jfieldID InheritedField::FindOf(JNIEnv* env, jobject object) {
    const jclass declaringClass = declaringClass_.load(std::memory_order_acquire);
    if (declaringClass != nullptr && env->IsInstanceOf(object, declaringClass)) {
        return id_;
    }
    const jclass hostClass = env->GetObjectClass(object);
    const jfieldID id = env->GetFieldID(hostClass, field_.name, field_.signature);
    if (id != nullptr) {  // cache it for all classes that inherit the field
        std::call_once(once_, [&] {
            id_ = id;
            declaringClass_.store(FindDeclaringClass(env, hostClass, id),
                                  std::memory_order_release);
        });
    }
    env->DeleteLocalRef(hostClass);
    return id;
}

jlong InheritedField::ReadHandle(JNIEnv* env, jobject object) {
    const jfieldID id = object != nullptr ? FindOf(env, object) : nullptr;
    if (id == nullptr) {
        ClearHostException(env);
        return 0;
    }
    return env->GetLongField(object, id);
}

jclass InheritedField::FindDeclaringClass(JNIEnv* env, jclass hostClass, jfieldID id) const {
    // Not null: only Object has no base, and Object has no fields.
    const jclass base = env->GetSuperclass(hostClass);
    const bool inherits = env->GetFieldID(base, field_.name, field_.signature) == id;
    env->ExceptionClear();  // the lookup throws if the base has no such field
    const jclass declaring = inherits ? FindDeclaringClass(env, base, id)
                                      : static_cast<jclass>(env->NewGlobalRef(hostClass));
    env->DeleteLocalRef(base);
    return declaring;
}

}  // namespace KIVO::QOR
