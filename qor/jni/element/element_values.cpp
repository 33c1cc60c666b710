#include "qor/jni/element/element_values.h"

#include "qorcoreui_adapter/jni/host_values.h"

namespace KIVO::QOR {

UIComponentStateMask ReadStateMask(JNIEnv* env, jintArray states) {
    UIComponentStateMask mask = UIComponentStateMask::ANY_STATE;
    for (const jint state : ReadArray(env, states)) {
        if (state >= 0) {
            mask.required |= static_cast<uint32_t>(state);
        } else {
            mask.excluded |= static_cast<uint32_t>(-int64_t{state});
        }
    }
    return mask;
}

Media::PixelMap* GetPixelMapFromJava(JNIEnv* env, jobject pixelMap) {
    if (pixelMap == nullptr) {
        return nullptr;
    }
    Media::PixelMap* pixels = HostValues::ReadPixelMap(env, pixelMap, /*messageIfNull=*/"");
    ClearHostException(env);
    return pixels;
}

bool ClearHostFailure(JNIEnv* env, const char* message) {
    const bool failed = ClearHostException(env);
    if (failed && message != nullptr) {
        LogError("%s", message);
    }
    return failed;
}

}  // namespace KIVO::QOR
