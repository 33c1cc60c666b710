package kivo.qor.render;

import kivo.media.image.PixelMap;
import kivo.qor.utils.NativeObject;

/** What a canvas draws of a pixel map. It shares the pixels. */
public final class PixelMapHolder extends NativeObject {
    /** The engine finds the native bitmap through this field. */
    private final long mNativePlatformBitmapPtr = handle;

    public PixelMapHolder(PixelMap pixelMap) {
        super(nativeGetPlatformBitmapHandle(pixelMap), PixelMapHolderCleaner::nativePixelMapHolderRelease);
    }

    public static native long nativeGetPlatformBitmapHandle(Object pixelMap);
    public static native void nativeUploadTexture(long handle);
    /** Shows another pixel map from now on, or nothing for null. */
    public static native void nativeResetPixelMap(long handle, Object pixelMap);

    static final class PixelMapHolderCleaner {
        static native void nativePixelMapHolderRelease(long handle);
    }
}
