#pragma once

#include "kivo_qor_render_Canvas.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"

// What the natives of the canvas share. Those that read their arguments log a failure and answer
// false: a native reads them in a row, joined by `&&`, and draws when all are there.

namespace KIVO::QOR {

inline bool FindCanvas(jlong handle, CanvasHolder*& canvas) {
    return FindObject(handle, canvas, "JNI: canvasHolder is nullptr");
}

inline bool ReadRect(JNIEnv* env, jobject source, Rect& rect, const char* message) {
    return Check(HostValues::ReadRect(env, source, "Canvas", rect), message);
}

inline Rect RectOfEdges(float left, float top, float right, float bottom) {
    return Rect(left, top, right - left, bottom - top);
}

}  // namespace KIVO::QOR

/// A native that needs nothing but the canvas: its result, name, arguments, and what the canvas
/// does.
#define CANVAS_NATIVE(result, name, parameters, call)                     \
    STATIC_NATIVE(result, name, jlong handle QOR_PARAMETERS parameters) { \
        CanvasHolder* canvas = nullptr;                                   \
        return FindCanvas(handle, canvas) ? canvas->call : result();      \
    }

/// One that borrows one `object` besides, whose handle is the argument `object_handle`. `message`
/// is logged when that is 0.
#define CANVAS_NATIVE_WITH(type, object_handle, message, result, name, parameters, call) \
    STATIC_NATIVE(result, name, jlong handle QOR_PARAMETERS parameters) {                \
        CanvasHolder* canvas = nullptr;                                                  \
        type* object = nullptr;                                                          \
        return FindCanvas(handle, canvas) && FindObject(object_handle, object, message)  \
                   ? canvas->call                                                        \
                   : result();                                                           \
    }
