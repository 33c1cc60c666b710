package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** A drawing that is recorded once and can be played again on a canvas, with `Canvas.nativeDrawPicture`. */
public final class Picture extends NativeObject {
    /** Creates an empty picture. */
    public Picture() {
        super(nativeCreatePictureHandle(), PictureCleaner::nativePictureRelease);
    }

    /** Creates the native picture. */
    public static native long nativeCreatePictureHandle();
    /**
     * Returns the handle of a canvas that draws into the picture until `nativeEndRecording`. The
     * caller releases the canvas: pass the handle to {@link Canvas#Canvas(long)}.
     */
    public static native long nativeBeginRecording(long handle, int width, int height);
    /** Ends the recording. */
    public static native void nativeEndRecording(long handle);

    static final class PictureCleaner {
        static native void nativePictureRelease(long handle);
    }
}
