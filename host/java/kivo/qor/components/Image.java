package kivo.qor.components;

import java.io.IOException;
import java.io.InputStream;
import kivo.qor.components.element.Element;
import kivo.qor.render.PixelMapHolder;

/**
 * Shows a picture, and optionally an element above it. With MATCH_CONTENT it is as large as its picture, or
 * else as its element.
 */
public class Image extends Component {
    /**
     * The picture keeps its size, and stands in the middle or where `setClipAlignment` puts it. What does not fit is
     * cut off.
     */
    public static final int SCALE_NONE = -1;
    /** The picture is scaled until it just fits, and stands in the middle. */
    public static final int FIT_CENTER = 0;
    /** The picture is scaled until it just fits, and stands at the start and the top. */
    public static final int FIT_START = 1;
    /** The picture is scaled until it just fits, and stands at the end and the bottom. */
    public static final int FIT_END = 2;
    /** The picture fills the component, and may be distorted. */
    public static final int STRETCH = 3;
    /** Like SCALE_NONE, but the picture always stands in the middle. */
    public static final int CENTER = 4;
    /** Like FIT_CENTER for a picture that is too large. A smaller one keeps its size. */
    public static final int CENTER_INSIDE = 5;
    /** The picture is scaled until it covers the component. What is beyond the edges is cut off. */
    public static final int CENTER_CROP = 6;

    // For `setClipAlignment`. Join a side and a height with `|`.

    /** The picture stands on the left. */
    public static final int CLIP_LEFT = 0x100;
    /** The picture stands on the right. */
    public static final int CLIP_RIGHT = 0x200;
    /** The picture stands at the top. */
    public static final int CLIP_TOP = 0x400;
    /** The picture stands at the bottom. */
    public static final int CLIP_BOTTOM = 0x800;
    /** The picture stands in the middle. */
    public static final int CLIP_CENTER = 0x1000;

    // Kept alive here: the engine holds only their addresses.
    private PixelMapHolder holder;
    private Element element;

    /** Creates an image without a picture. */
    public Image() {
        super(self -> nativeGetImageHandle());
    }

    /** Shows a picture that is in memory. Null removes it. */
    public void setPixelMapHolder(PixelMapHolder holder) {
        nativeSetImageHolder(handle, handleOf(holder));
        this.holder = holder;
    }

    /** Shows an element, for example a VectorElement, above the picture. Null removes it. */
    public void setImageElement(Element element) {
        this.element = copyIfStatesAreShared(element);
        nativeSetImageElement(handle, handleOf(this.element));
    }

    /**
     * Shows an encoded picture, such as a PNG or a JPEG file, and decodes it only as large as it is shown.
     * `id` is a number of your own that stands for this picture in the whole program: if the picture is still
     * in memory, `encoded` is not read. Two pictures with the same id would be mixed up. The picture is decoded in
     * the background, and appears when that is done.
     */
    public void setResource(int id, InputStream encoded) throws IOException {
        long cached = ImageCacheForResource.nativeFindCacheById(id);
        if (cached == 0) {
            byte[] bytes = encoded.readAllBytes();
            long buffer = ImageCacheForResource.nativeCreateBuffer();
            ImageCacheForResource.nativeAddByteData(buffer, bytes, bytes.length);
            cached = ImageCacheForResource.nativeReleaseBufferToCache(id, buffer, handle);
        }
        nativeSetResourceCache(handle, cached);
        holder = null;
    }

    /**
     * Sets how the picture fits into the component. By default it is SCALE_NONE: the picture keeps its size,
     * and what does not fit is cut off.
     */
    public void setScaleMode(int mode) {
        nativeSetScaleMode(handle, mode);
    }

    /** {@return how the picture fits into the component} */
    public int getScaleMode() {
        return nativeGetScaleMode(handle);
    }

    /**
     * Sets where a picture in its own size stands: CLIP_LEFT | CLIP_TOP, for example. With CLIP_TOP alone, it stands at
     * the top and in the middle. By default it is CLIP_CENTER.
     */
    public void setClipAlignment(int alignment) {
        nativeSetClipAlignment(handle, alignment);
    }

    /** {@return where a picture in its own size stands} */
    public int getClipAlignment() {
        return nativeGetClipAlignment(handle);
    }

    /**
     * Sets the largest width in pixels, without the padding. By default there is no limit. It also limits an image with
     * a fixed width.
     */
    public void setMaxImageWidth(int width) {
        nativeSetMaxImageWidth(handle, width);
    }

    /** {@return what `setMaxImageWidth` sets} */
    public int getMaxImageWidth() {
        return nativeGetMaxImageWidth(handle);
    }

    /** Sets the largest height, as `setMaxImageWidth` does for the width. */
    public void setMaxImageHeight(int height) {
        nativeSetMaxImageHeight(handle, height);
    }

    /** {@return what `setMaxImageHeight` sets} */
    public int getMaxImageHeight() {
        return nativeGetMaxImageHeight(handle);
    }

    /** Rounds the corners of the picture, not those of the element, with this radius in pixels. */
    public void setCornerRadius(float radius) {
        nativeSetCornerRadius(handle, radius);
    }

    /** {@return what `setCornerRadius` sets} */
    public float getCornerRadius() {
        return nativeGetCornerRadius(handle);
    }

    /**
     * Sets a radius for each corner of the picture. There are eight, in pixels: x and y of each corner, clockwise from
     * the upper left one. Any other number of them is ignored.
     */
    public void setCornerRadii(float... radii) {
        nativeSetCornerRadii(handle, radii);
    }

    /** {@return the eight radii that `setCornerRadii` sets} */
    public float[] getCornerRadii() {
        return nativeGetCornerRadii(handle);
    }

    /** The pictures of `setResource` that are in memory. */
    static final class ImageCacheForResource {
        private ImageCacheForResource() {}

        /**
         * Returns a handle of the picture for `nativeSetResourceCache`, or 0 if the picture is not
         * in memory.
         */
        static native long nativeFindCacheById(int id);
        /** Creates an empty buffer for the bytes of an encoded picture. */
        static native long nativeCreateBuffer();
        /** Appends bytes to the buffer. Does nothing if the array is shorter than `length`. */
        static native void nativeAddByteData(long buffer, byte[] data, int length);
        /**
         * Puts the picture in the buffer into the cache, and destroys the buffer. Returns a handle
         * of the picture for `nativeSetResourceCache`, or 0 if `image` is 0.
         */
        static native long nativeReleaseBufferToCache(int id, long buffer, long image);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetImageHandle();
    native void nativeSetImageHolder(long handle, long holder);
    native void nativeSetImageElement(long handle, long element);
    native void nativeSetResourceCache(long handle, long cacheHandle);
    native void nativeSetClipDirection(long handle, int directions);
    native int nativeGetClipDirection(long handle);
    native void nativeSetClipAlignment(long handle, int alignment);
    native int nativeGetClipAlignment(long handle);
    native void nativeSetScaleMode(long handle, int mode);
    native int nativeGetScaleMode(long handle);
    native void nativeSetCornerRadius(long handle, float radius);
    native float nativeGetCornerRadius(long handle);
    native void nativeSetCornerRadii(long handle, float[] radii);
    native float[] nativeGetCornerRadii(long handle);
    native void nativeSetMaxImageWidth(long handle, int width);
    native int nativeGetMaxImageWidth(long handle);
    native void nativeSetMaxImageHeight(long handle, int height);
    native int nativeGetMaxImageHeight(long handle);
}
