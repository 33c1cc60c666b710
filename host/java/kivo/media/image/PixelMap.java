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

    private PixelMap(long handle) {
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
        return kept(nativeGetWidth(handle));
    }

    /** Returns the height in pixels; 0 after `release`. */
    public int getHeight() {
        return kept(nativeGetHeight(handle));
    }

    /**
     * Returns all pixels, row by row: ARGB, with the colours multiplied by alpha. After `release` there are none.
     */
    public int[] getPixels() {
        int[] pixels = new int[getWidth() * getHeight()];
        nativeReadPixels(handle, pixels);
        keepAlive();
        return pixels;
    }

    /**
     * Replaces all pixels, row by row: ARGB, with the colours multiplied by alpha. Throws IllegalArgumentException if
     * there are too few, and after `release`.
     */
    public void setPixels(int[] pixels) {
        if (!kept(nativeWritePixels(handle, pixels))) {
            throw new IllegalArgumentException(getWidth() + " x " + getHeight() + " pixels are needed");
        }
    }

    /**
     * Frees the memory of the pixels without waiting for the garbage collector. The picture is empty from now on.
     * An element that shows it keeps the pixels.
     */
    public void release() {
        nativeReleasePixels(handle);
        keepAlive();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeCreate(int width, int height);
    static native long nativeDecode(byte[] encoded);
    static native int nativeGetWidth(long handle);
    static native int nativeGetHeight(long handle);
    static native boolean nativeReadPixels(long handle, int[] out);
    static native boolean nativeWritePixels(long handle, int[] pixels);
    static native void nativeReleasePixels(long handle);
    static native void nativeRelease(long handle);
}
