package kivo.qor.render;

import java.lang.ref.Reference;
import kivo.qor.utils.NativeObject;

/** A drawing that is recorded once and can be played again on a canvas: see {@link Canvas#drawPicture}. */
public final class Picture extends NativeObject {
    /** Creates an empty picture. */
    public Picture() {
        super(nativeCreatePictureHandle(), PictureCleaner::nativePictureRelease);
    }

    /** Returns a canvas that draws into the picture until `endRecording`. Width and height are pixels. */
    public Canvas beginRecording(int width, int height) {
        Canvas canvas = new Canvas(nativeBeginRecording(handle, width, height));
        Reference.reachabilityFence(this);
        return canvas;
    }

    /** Ends the recording. */
    public void endRecording() {
        nativeEndRecording(handle);
        Reference.reachabilityFence(this);
    }

    /** Creates the native picture. */
    public static native long nativeCreatePictureHandle();
    /**
     * Returns the handle of a canvas that draws into the picture until `nativeEndRecording`. The
     * caller releases the canvas: pass the handle to {@link Canvas#Canvas(long)}.
     */
    public static native long nativeBeginRecording(long handle, int width, int height);
    /** Implements {@link #endRecording}. */
    public static native void nativeEndRecording(long handle);

    static final class PictureCleaner {
        static native void nativePictureRelease(long handle);
    }
}
