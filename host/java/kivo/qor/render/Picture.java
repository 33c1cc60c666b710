package kivo.qor.render;

import kivo.qor.utils.NativeObject;

/** A recorded drawing, to be played again on a canvas. */
public final class Picture extends NativeObject {
    public Picture() {
        super(nativeCreatePictureHandle(), PictureCleaner::nativePictureRelease);
    }

    public static native long nativeCreatePictureHandle();
    /** A canvas that draws into the picture until the recording ends. The caller releases it. */
    public static native long nativeBeginRecording(long handle, int width, int height);
    public static native void nativeEndRecording(long handle);

    static final class PictureCleaner {
        static native void nativePictureRelease(long handle);
    }
}
