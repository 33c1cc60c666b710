#pragma once

#include <jni.h>

#include <memory>
#include <string>
#include <vector>

#include "qorcoreui_adapter/host/jni_arrays.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "qorcoreui_adapter/jni/native.h"

// Shared by the natives of texts and fonts.

namespace minikin {
class FontFamily;
}

namespace KIVO::QOR {

/// A reference to a font family. The handle of a host's FontFamily points to one.
using FontFamilyHolder = std::shared_ptr<minikin::FontFamily>;

/// Returns a new host String[]. If the host has no memory, returns null and leaves an
/// OutOfMemoryError pending.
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

/// Returns a new host int[] of offsets or lengths. If the host has no memory, returns null and logs
/// `failure`, unless that is null.
inline jintArray NewIntArray(JNIEnv* env, const std::vector<uint32_t>& values,
                             const char* failure) {
    return NewArray<jint>(
        env, std::span(reinterpret_cast<const jint*>(values.data()), values.size()), failure);
}

}  // namespace KIVO::QOR
