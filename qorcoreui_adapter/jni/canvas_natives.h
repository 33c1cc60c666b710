#pragma once

#include "kivo_qor_render_Canvas.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/image/qor_texture.h"
#include "qorcoreui_adapter/jni/host_values.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path.h"

// Shared by the natives of the canvas. SELF.Find and the functions whose names begin with Require
// or end with FromJava read an argument. If that fails, they log an error and return false. A
// native joins such calls by `&&`, and draws only if none of them fails.
//
// Some messages name another function or argument than the one that failed. Stored logs rely on
// their texts, so keep them.

namespace KIVO::QOR {

inline constexpr const char* NO_CANVAS = "JNI: canvasHolder is nullptr";

/// Finds the canvas behind a handle. For handle 0, logs NO_CANVAS.
constexpr Receiver<CanvasHolder> SELF{NO_CANVAS};

inline bool GetRectFromJava(JNIEnv* env, jobject source, Rect& rect, const char* message) {
    return RequireTrue(HostValues::ReadRect(env, source, "Canvas", rect), message);
}

}  // namespace KIVO::QOR
