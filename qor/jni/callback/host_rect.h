#pragma once

#include <jni.h>

#include "qor/jni/callback/jni_java_caller.h"
#include "qorcoreui_adapter/geometry/rect.h"

namespace KIVO::QOR {

/// Creates a host rectangle, as an argument for a listener.
inline jobject JniNative2Java(const HostCall& host, const RectT<int>& rect) {
    return host.New("kivo/qor/utils/Rect", "(IIII)V", rect.x, rect.y, rect.Right(), rect.Bottom());
}

/// Calls the method `set` of a host rectangle with the four edges. `out` may be null.
inline void SetHostRect(JNIEnv* env, jobject out, const RectT<int>& rect) {
    JniJavaCaller(env, out, "set", "(IIII)V")
        .Call(out, rect.x, rect.y, rect.Right(), rect.Bottom());
}

/// Calls `getter` and copies the rectangle into the host object `out`, even if the getter
/// returns false. Returns its result; false for a null object, which leaves `out` as it is.
template <typename T>
bool CopyRectToHost(JNIEnv* env, const T* object, bool (T::*getter)(RectT<int>&) const,
                    jobject out) {
    if (object == nullptr) {
        return false;
    }
    RectT<int> rect;
    const bool result = (object->*getter)(rect);
    SetHostRect(env, out, rect);
    return result;
}

}  // namespace KIVO::QOR
