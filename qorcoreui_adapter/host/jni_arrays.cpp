#include "qorcoreui_adapter/host/jni_arrays.h"

namespace KIVO::QOR {

jintArray NintArray2JintArray(JNIEnv* env, const std::vector<int>& elements) {
    return NewArray<jint>(env, elements);
}

jlongArray NlongArray2JLongArray(JNIEnv* env, const std::vector<unsigned long>& elements) {
    return NewArray<jlong>(env, std::vector<jlong>(elements.begin(), elements.end()));
}

}  // namespace KIVO::QOR
