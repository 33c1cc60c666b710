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

    /**
     * Sets where a picture in its own size stands, as bits: 0x100 left, 0x200 right, 0x400 top, 0x800 bottom,
     * 0x1000 centre.
     */
    public void setClipAlignment(int alignment) {
        nativeSetClipAlignment(handle, alignment);
    }

    /** Rounds the corners of the picture, not those of the element, with this radius in pixels. */
    public void setCornerRadius(float radius) {
        nativeSetCornerRadius(handle, radius);
    }

    /** Creates the native image. */
    public static native long nativeGetImageHandle();

    public native void nativeSetImageHolder(long handle, long holder);
    public native void nativeSetImageElement(long handle, long element);
    /** Shows a picture of {@link ImageCacheForResource}. `cacheHandle` is not valid afterwards. */
    public native void nativeSetResourceCache(long handle, long cacheHandle);
    /** Sets on which axes `nativeSetClipAlignment` has an effect, as bits: 1 horizontal, 2 vertical. */
    public native void nativeSetClipDirection(long handle, int directions);
    public native int nativeGetClipDirection(long handle);
    public native void nativeSetClipAlignment(long handle, int alignment);
    public native int nativeGetClipAlignment(long handle);
    public native void nativeSetScaleMode(long handle, int mode);
    public native int nativeGetScaleMode(long handle);
    public native void nativeSetCornerRadius(long handle, float radius);
    public native float nativeGetCornerRadius(long handle);
    /** Sets the x and y radius of each corner, clockwise from the upper left. */
    public native void nativeSetCornerRadii(long handle, float[] radii);
    public native float[] nativeGetCornerRadii(long handle);
    // The maximum limits the size without the paddings, even if the component has an exact size.
    public native void nativeSetMaxImageWidth(long handle, int width);
    public native int nativeGetMaxImageWidth(long handle);
    public native void nativeSetMaxImageHeight(long handle, int height);
    public native int nativeGetMaxImageHeight(long handle);

    /** The pictures of `setResource` that are in memory. An application does not need it. */
    public static final class ImageCacheForResource {
        private ImageCacheForResource() {}

        /**
         * Returns a handle of the picture for `nativeSetResourceCache`, or 0 if the picture is not
         * in memory.
         */
        public static native long nativeFindCacheById(int id);
        /** Creates an empty buffer for the bytes of an encoded picture. */
        public static native long nativeCreateBuffer();
        /** Appends bytes to the buffer. Does nothing if the array is shorter than `length`. */
        public static native void nativeAddByteData(long buffer, byte[] data, int length);
        /**
         * Puts the picture in the buffer into the cache, and destroys the buffer. Returns a handle
         * of the picture for `nativeSetResourceCache`, or 0 if `image` is 0.
         */
        public static native long nativeReleaseBufferToCache(int id, long buffer, long image);
    }
}
