/*
 * Lets the Java class Picture create a native picture, record drawings into it and delete it.
 * nativeBeginRecording hands out a second handle, for a CanvasHolder around the picture's canvas,
 * which is separate from the picture's own handle.
 */
#include "kivo_qor_render_Picture.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_picture.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<QORPicture> SELF{"JNI: qorPicture is nullptr"};

}  // namespace

#define NATIVE_CLASS kivo_qor_render_Picture

STATIC_NATIVE(jlong, nativeCreatePictureHandle) {
    return ToHandle(new QORPicture());
}

STATIC_NATIVE(jlong, nativeBeginRecording, jlong handle, jint width, jint height) {
    QORPicture* picture = SELF(handle);
    if (picture == nullptr) {
        return 0;
    }
    SkCanvas* canvas = picture->BeginRecording(width, height);
    // The flag tells the holder when it may no longer use the canvas.
    return ToHandle(new CanvasHolder(canvas, picture->GetRecordingFlag()));
}

CALL(void, nativeEndRecording, EndRecording)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_Picture_00024PictureCleaner

STATIC_NATIVE(void, nativePictureRelease, jlong handle) {
    // Needs no test for null, because deleting a null pointer does nothing.
    delete SELF(handle);
}
