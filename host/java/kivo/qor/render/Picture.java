package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/**
 * A drawing that is recorded once and can be played again on a canvas: see {@link Canvas#drawPicture}. It stays sharp
 * if it is enlarged. To keep pixels instead, draw into a {@link kivo.media.image.PixelMap}.
 */
public final class Picture extends NativeObject {
    /** Creates an empty picture. */
    public Picture() {
        super(nativeCreatePictureHandle(), PictureCleaner::nativePictureRelease);
    }

    /** Returns a canvas that draws into the picture until `endRecording`. Width and height are pixels. */
    public Canvas beginRecording(int width, int height) {
        return kept(new Canvas(nativeBeginRecording(handle, width, height)));
    }

    /** Ends the recording. */
    public void endRecording() {
        nativeEndRecording(handle);
        keepAlive();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreatePictureHandle();
    static native long nativeBeginRecording(long handle, int width, int height);
    static native void nativeEndRecording(long handle);

    static final class PictureCleaner {
        static native void nativePictureRelease(long handle);
    }
}
