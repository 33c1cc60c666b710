package kivo.media.image;

import kivo.qor.utils.NativeObject;

/** A picture in memory, which the engine draws and draws into. */
public final class PixelMap extends NativeObject {
    /** The engine finds the native pixel map through this field. */
    private final long nativeImagePixelMap = handle;

    /** Transparent. */
    public PixelMap(int width, int height) {
        this(nativeCreate(width, height));
    }

    /** Takes over a native pixel map. */
    public PixelMap(long handle) {
        super(handle, PixelMap::nativeRelease);
    }

    /** The engine makes its pixel maps with this one. */
    private PixelMap(long handle, long byteCount) {
        this(handle);
    }

    /**
     * Returns the picture in the bytes of a PNG, JPEG, WebP, GIF, BMP, ICO or WBMP file, or null if they hold none.
     */
    public static PixelMap decode(byte[] encoded) {
        long decoded = nativeDecode(encoded);
        return decoded == 0 ? null : new PixelMap(decoded);
    }

    /** Returns the width in pixels; 0 after `release`. */
    public int getWidth() {
        return nativeGetWidth(handle);
    }

    /** Returns the height in pixels; 0 after `release`. */
    public int getHeight() {
        return nativeGetHeight(handle);
    }

    /**
     * Lets go of the pixels before the garbage collector does. What shares them, such as an element,
     * keeps them. The pixel map is empty from now on.
     */
    public void release() {
        nativeReleasePixels(handle);
    }

    /** Transparent pixels; 0 for a size below 1 or beyond the memory. */
    public static native long nativeCreate(int width, int height);
    /** From the bytes of a PNG, JPEG, WebP, GIF, BMP, ICO or WBMP file; 0 when they are none. */
    public static native long nativeDecode(byte[] encoded);
    public static native int nativeGetWidth(long handle);
    public static native int nativeGetHeight(long handle);

    // Pixels are ARGB, with colours multiplied by alpha, row by row. False, with nothing copied, when
    // the array is too short for all of them.

    public static native boolean nativeReadPixels(long handle, int[] out);
    public static native boolean nativeWritePixels(long handle, int[] pixels);

    private static native void nativeReleasePixels(long handle);
    public static native void nativeRelease(long handle);
}
