#pragma once

#include <jni.h>

#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// As an argument of a listener.
inline jobject JniNative2Java(const HostCall& host, const RectT<int>& rect) {
    return host.New("kivo/qor/utils/Rect", "(IIII)V", rect.x, rect.y, rect.Right(), rect.Bottom());
}

/// Hands the four edges to the method "set" of a host rectangle, which may be null.
inline void SetHostRect(JNIEnv* env, jobject out, const RectT<int>& rect) {
    JniJavaCaller(env, out, "set", "(IIII)V")
        .Call(out, rect.x, rect.y, rect.Right(), rect.Bottom());
}

/// Asks an object, unless it is null, for a rectangle. The host gets it whatever the answer is.
template <typename T>
bool AskRect(JNIEnv* env, const T* object, bool (T::*ask)(RectT<int>&) const, jobject out) {
    if (object == nullptr) {
        return false;
    }
    RectT<int> rect;
    const bool answer = (object->*ask)(rect);
    SetHostRect(env, out, rect);
    return answer;
}

}  // namespace KIVO::QOR
