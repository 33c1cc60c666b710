package kivo.qor.components.element;

import java.io.InputStream;
import kivo.media.image.PixelMap;

/** Draws a picture. */
public class PixelMapElement extends Element {
    /** Shares the pixels; null draws nothing. */
    public PixelMapElement(PixelMap pixelMap) {
        this(nativeGetPixelMapElementHandle(pixelMap));
    }

    /**
     * Reads an image file to its end; one that cannot be read draws nothing. Unless `decodeNow`, it
     * is decoded off the UI thread at its first use. It keeps the picture in full size, where that of
     * `Image.setResource` is as large as the image.
     */
    public PixelMapElement(InputStream stream, boolean decodeNow) {
        this(nativeGetPixelMapElementHandleByResource(stream, decodeNow));
    }

    PixelMapElement(long handle) {
        super(handle);
    }

    public void setPixelMap(PixelMap pixelMap) {
        nativeSetPixelMap(handle, pixelMap);
        nativeInvalidate(handle);
    }

    /** Replaces the element's properties by `props`, which several elements can share. */
    public void setSharedProps(PixelMapElementSharedProps props) {
        nativeBindPixelMapElementProps(handle, props.getHandle());
        mProps = props;
    }

    public static native long nativeGetPixelMapElementHandle(PixelMap pixelMap);
    public static native long nativeGetPixelMapElementHandleByResource(
            InputStream stream, boolean decodeNow);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindPixelMapElementProps(long handle, long props);
    /** Asks for no redraw. Null changes nothing. */
    public static native void nativeSetPixelMap(long handle, PixelMap pixelMap);
    /** Shares the element's pixels, and may outlive it. Null when it has no pixel map. */
    public static native PixelMap nativeCreatePixelMapObject(long handle);
    public static native void nativeSetFilterPixelMap(long handle, boolean filter);
    /** {@return what {@link #nativeSetFilterPixelMap} sets} */
    public static native boolean nativeGetFilterPixelMap(long handle);
    public static native void nativeSetAntiAlias(long handle, boolean antiAlias);
    /** {@return what {@link #nativeSetAntiAlias} sets} */
    public static native boolean nativeIsAntiAlias(long handle);
    /** The tile modes of shaders, or -1 for none. */
    public static native void nativeSetTileMode(long handle, int horizontal, int vertical);
    public static native void nativeSetHorizontalTileMode(long handle, int mode);
    /** {@return what {@link #nativeSetHorizontalTileMode} sets} */
    public static native int nativeGetHorizontalTileMode(long handle);
    public static native void nativeSetVerticalTileMode(long handle, int mode);
    /** {@return what {@link #nativeSetVerticalTileMode} sets} */
    public static native int nativeGetVerticalTileMode(long handle);
    /** 0 for the picture's own size. */
    public static native void nativeSetScaledSize(long handle, int width, int height);
    public static native int nativeGetScaledWidth(long handle);
    public static native int nativeGetScaledHeight(long handle);
    public static native void nativeSetAlignment(long handle, int gravity);
    /** {@return what {@link #nativeSetAlignment} sets} */
    public static native int nativeGetAlignment(long handle);

    public static final class PixelMapElementSharedProps extends SharedProps {
        /** A copy of `source`, or for null the defaults. The element uses them from now on. */
        public PixelMapElementSharedProps(
                PixelMapElement element, PixelMapElementSharedProps source) {
            super(nativeGetPixelMapElementPropsHandle(handleOf(source), element.handle, true));
            element.mProps = this;
        }

        public static native long nativeGetPixelMapElementPropsHandle(
                long props, long element, boolean copy);
    }
}
