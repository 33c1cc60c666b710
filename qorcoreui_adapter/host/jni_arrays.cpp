#include "qorcoreui_adapter/host/jni_arrays.h"

namespace KIVO::QOR {

jintArray NintArray2JintArray(JNIEnv* env, const std::vector<int>& elements) {
    jintArray array = env->NewIntArray(static_cast<jsize>(elements.size()));
    WriteArray(env, array, elements.data(), elements.size());
    return array;
}

jlongArray NlongArray2JLongArray(JNIEnv* env, const std::vector<unsigned long>& elements) {
    static_assert(sizeof(unsigned long) == sizeof(jlong));
    jlongArray array = env->NewLongArray(static_cast<jsize>(elements.size()));
    WriteArray(env, array, reinterpret_cast<const jlong*>(elements.data()), elements.size());
    return array;
}

}  // namespace KIVO::QOR
