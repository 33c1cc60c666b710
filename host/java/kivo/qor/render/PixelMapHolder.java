package kivo.qor.render;

import kivo.media.image.PixelMap;
import kivo.qor.utils.NativeObject;

/**
 * The form in which a canvas and an `Image` take a {@link PixelMap}. It uses the pixels of the pixel map, and does not
 * copy them. Any thread may make one.
 */
public final class PixelMapHolder extends NativeObject {
    /** The engine finds the native bitmap through this field. */
    private final long mNativePlatformBitmapPtr = handle;

    /** Creates a holder for this picture. */
    public PixelMapHolder(PixelMap pixelMap) {
        super(nativeGetPlatformBitmapHandle(pixelMap), PixelMapHolderCleaner::nativePixelMapHolderRelease);
    }

    /**
     * Takes another picture, or none for null. It appears when a component draws the holder again: call `invalidate`
     * of that component.
     */
    public void setPixelMap(PixelMap pixelMap) {
        nativeResetPixelMap(handle, pixelMap);
        keepAlive();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetPlatformBitmapHandle(Object pixelMap);
    static native void nativeUploadTexture(long handle);
    static native void nativeResetPixelMap(long handle, Object pixelMap);

    static final class PixelMapHolderCleaner {
        static native void nativePixelMapHolderRelease(long handle);
    }
}
