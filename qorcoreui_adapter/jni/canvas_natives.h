#pragma once

#include "kivo_qor_render_Canvas.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path.h"

// Shared by the natives of the canvas. A function that reads an argument logs an error and returns
// false if that fails. A native joins such calls by `&&`, and draws only if none of them fails.

namespace KIVO::QOR {

inline constexpr const char* NO_CANVAS = "JNI: canvasHolder is nullptr";

constexpr Receiver<CanvasHolder> SELF{NO_CANVAS};

inline bool GetRectFromJava(JNIEnv* env, jobject source, Rect& rect, const char* message) {
    return Check(HostValues::ReadRect(env, source, "Canvas", rect), message);
}

}  // namespace KIVO::QOR
