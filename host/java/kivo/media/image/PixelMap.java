package kivo.media.image;

import kivo.qor.utils.NativeObject;

/**
 * A picture in memory. Show it with a {@link kivo.qor.components.element.PixelMapElement}. To draw into it, make a
 * canvas: `new Canvas(new Texture(pixelMap))`.
 *
 * <p>Any thread may make, decode and draw pixel maps, and several threads may do so at once with different ones. Finish
 * the drawing before you show the picture: a frame in between would show half of it.
 */
public final class PixelMap extends NativeObject {
    /** The engine finds the native pixel map through this field. */
    private final long nativeImagePixelMap = handle;

    /** Makes a transparent picture of this size in pixels. */
    public PixelMap(int width, int height) {
        this(nativeCreate(width, height));
    }

    /** Takes over a native pixel map. */
    public PixelMap(long handle) {
        super(handle, PixelMap::nativeRelease);
    }

    /** Called by the engine for a pixel map of its own. It also passes the number of bytes, which is not needed. */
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
     * Frees the memory of the pixels without waiting for the garbage collector. The picture is empty from now on.
     * An element that shows it keeps the pixels.
     */
    public void release() {
        nativeReleasePixels(handle);
    }

    /** Makes transparent pixels. Returns 0 if a length is below 1 or the memory is not enough. */
    public static native long nativeCreate(int width, int height);
    /** Implements {@link #decode}. Returns 0 if the bytes hold no picture. */
    public static native long nativeDecode(byte[] encoded);
    /** Returns the width in pixels, or 0 after `release`. */
    public static native int nativeGetWidth(long handle);
    /** Returns the height in pixels, or 0 after `release`. */
    public static native int nativeGetHeight(long handle);

    /**
     * Copies all pixels into `out`, row by row: ARGB, with the colours multiplied by alpha. Copies nothing and
     * returns false if the array is too short.
     */
    public static native boolean nativeReadPixels(long handle, int[] out);
    /**
     * Replaces all pixels, row by row: ARGB, with the colours multiplied by alpha. Changes nothing and returns
     * false if the array is too short.
     */
    public static native boolean nativeWritePixels(long handle, int[] pixels);

    private static native void nativeReleasePixels(long handle);
    /** Deletes the native pixel map. This class does so by itself. */
    public static native void nativeRelease(long handle);
}
