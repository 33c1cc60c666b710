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

/// Calls the getter `ask` and copies the rectangle into the host object `out`, also if the getter
/// returns false. Returns its result; false for a null object, which leaves `out` as it is.
template <typename T>
bool CopyRectToHost(JNIEnv* env, const T* object, bool (T::*ask)(RectT<int>&) const, jobject out) {
    if (object == nullptr) {
        return false;
    }
    RectT<int> rect;
    const bool answer = (object->*ask)(rect);
    SetHostRect(env, out, rect);
    return answer;
}

}  // namespace KIVO::QOR
