package kivo.media.image;

/** Lets tests in other packages call natives of a pixel map that have no plain method. */
public final class PixelMapNatives {
    private PixelMapNatives() {}

    /** Returns the handle of a pixel map that only `release` frees. */
    public static long create(int width, int height) {
        return PixelMap.nativeCreate(width, height);
    }

    public static boolean readPixels(long handle, int[] out) {
        return PixelMap.nativeReadPixels(handle, out);
    }

    public static void release(long handle) {
        PixelMap.nativeRelease(handle);
    }
}
