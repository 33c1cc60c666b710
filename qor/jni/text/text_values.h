#pragma once

#include <jni.h>

#include <memory>
#include <string>
#include <vector>

#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"

// What the natives of text and fonts share.

namespace minikin {
class FontFamily;
}

namespace KIVO::QOR {

/// What the handle of a host's FontFamily points to: one reference.
using FontFamilyHolder = std::shared_ptr<minikin::FontFamily>;

/// Null, with a host exception under way, when the host has no memory.
template <typename Text>
jobjectArray NewStringArray(JNIEnv* env, const std::vector<Text>& texts) {
    const JobjHolder type(env, env->FindClass("java/lang/String"));
    const auto count = static_cast<jsize>(texts.size());
    const jobjectArray array = env->NewObjectArray(count, static_cast<jclass>(type.Get()), nullptr);
    for (jsize i = 0; array != nullptr && i < count; ++i) {
        const JobjHolder element(env, ToHost<jstring>(env, texts[i]));
        if (element.Get() == nullptr) {
            return nullptr;
        }
        env->SetObjectArrayElement(array, i, element.Get());
    }
    return array;
}

/// Offsets or lengths. `failure` is logged when the host has no memory.
inline jintArray NewIntArray(JNIEnv* env, const std::vector<uint32_t>& values,
                             const char* failure) {
    return NewArray<jint>(
        env, std::span(reinterpret_cast<const jint*>(values.data()), values.size()), failure);
}

}  // namespace KIVO::QOR
