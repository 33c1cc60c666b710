package kivo.qor.components;

import java.io.IOException;
import java.io.InputStream;
import kivo.qor.components.element.Element;
import kivo.qor.render.PixelMapHolder;

/** Shows a pixel map or a resource, and an element above it. It is as large as its picture. */
public class Image extends Component {
    /** The picture keeps its size, and the clip alignment places it. */
    public static final int SCALE_NONE = -1;
    public static final int FIT_CENTER = 0;
    public static final int FIT_START = 1;
    public static final int FIT_END = 2;
    public static final int STRETCH = 3;
    public static final int CENTER = 4;
    /** Shrinks a picture that does not fit, and enlarges none. */
    public static final int CENTER_INSIDE = 5;
    public static final int CENTER_CROP = 6;

    // Kept alive here: the engine holds only their addresses.
    private PixelMapHolder mHolder;
    private Element mElement;

    public Image() {
        super(self -> nativeGetImageHandle());
    }

    /** Null removes it. */
    public void setPixelMapHolder(PixelMapHolder holder) {
        nativeSetImageHolder(handle, handleOf(holder));
        mHolder = holder;
    }

    /** Null removes it. */
    public void setImageElement(Element element) {
        mElement = withOwnStates(element);
        nativeSetImageElement(handle, handleOf(mElement));
    }

    /** Shows a resource in place of the pixel map. Reads the stream only if `id` is not in the cache yet. */
    public void setResource(int id, InputStream encoded) throws IOException {
        long cached = ImageCacheForResource.nativeFindCacheById(id);
        if (cached == 0) {
            byte[] bytes = encoded.readAllBytes();
            long buffer = ImageCacheForResource.nativeCreateBuffer();
            ImageCacheForResource.nativeAddByteData(buffer, bytes, bytes.length);
            cached = ImageCacheForResource.nativeReleaseBufferToCache(id, buffer, handle);
        }
        nativeSetResourceCache(handle, cached);
        mHolder = null;
    }

    public void setScaleMode(int mode) {
        nativeSetScaleMode(handle, mode);
    }

    /** Rounds the pixel map or the resource, not the element. */
    public void setCornerRadius(float radius) {
        nativeSetCornerRadius(handle, radius);
    }

    public static native long nativeGetImageHandle();

    public native void nativeSetImageHolder(long handle, long holder);
    public native void nativeSetImageElement(long handle, long element);
    /** Uses the cache handle up. */
    public native void nativeSetResourceCache(long handle, long cacheHandle);
    /** Bits: 1 horizontal, 2 vertical. */
    public native void nativeSetClipDirection(long handle, int directions);
    public native int nativeGetClipDirection(long handle);
    /** Bits: 0x100 left, 0x200 right, 0x400 top, 0x800 bottom, 0x1000 centre. */
    public native void nativeSetClipAlignment(long handle, int alignment);
    public native int nativeGetClipAlignment(long handle);
    public native void nativeSetScaleMode(long handle, int mode);
    public native int nativeGetScaleMode(long handle);
    public native void nativeSetCornerRadius(long handle, float radius);
    public native float nativeGetCornerRadius(long handle);
    /** x and y of each corner, clockwise from the upper left. */
    public native void nativeSetCornerRadii(long handle, float[] radii);
    public native float[] nativeGetCornerRadii(long handle);
    public native void nativeSetMaxImageWidth(long handle, int width);
    public native int nativeGetMaxImageWidth(long handle);
    public native void nativeSetMaxImageHeight(long handle, int height);
    public native int nativeGetMaxImageHeight(long handle);

    /** The decoded resources of the process. Only nativeSetResourceCache frees a cache handle. */
    public static final class ImageCacheForResource {
        private ImageCacheForResource() {}

        /** A cache handle, or 0. */
        public static native long nativeFindCacheById(int id);
        public static native long nativeCreateBuffer();
        /** Appends nothing when the array is shorter than the length. */
        public static native void nativeAddByteData(long buffer, byte[] data, int length);
        /** Uses the buffer up. A cache handle, or 0 without an image to decode for. */
        public static native long nativeReleaseBufferToCache(int id, long buffer, long image);
    }
}
