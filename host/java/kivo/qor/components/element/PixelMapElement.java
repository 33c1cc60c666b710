package kivo.qor.components.element;

import java.io.InputStream;
import kivo.media.image.PixelMap;

/** Draws a picture. By default the picture is stretched to fill the element's rectangle. */
public class PixelMapElement extends Element {
    /** Draws this picture, whose pixels are not copied. Null draws nothing. */
    public PixelMapElement(PixelMap pixelMap) {
        this(nativeGetPixelMapElementHandle(pixelMap));
    }

    /**
     * Reads a picture file. If it is no picture, nothing is drawn. `decodeNow` decodes it during this call; otherwise
     * that happens in the background when it is first shown. The picture stays in memory in its full size: for large
     * photos use `Image.setResource`.
     */
    public PixelMapElement(InputStream stream, boolean decodeNow) {
        this(nativeGetPixelMapElementHandleByResource(stream, decodeNow));
    }

    PixelMapElement(long handle) {
        super(handle);
    }

    /** Shows another picture. Null changes nothing. */
    public void setPixelMap(PixelMap pixelMap) {
        nativeSetPixelMap(handle, pixelMap);
        nativeInvalidate(handle);
    }

    /** Uses these properties, which several elements can share. The picture is one of them. */
    public void setSharedProps(PixelMapElementSharedProps props) {
        nativeBindPixelMapElementProps(handle, props.getHandle());
        mProps = props;
    }

    /** Creates the native element from a pixel map. */
    public static native long nativeGetPixelMapElementHandle(PixelMap pixelMap);
    /** Creates the native element from a stream, which is read to its end. */
    public static native long nativeGetPixelMapElementHandleByResource(
            InputStream stream, boolean decodeNow);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindPixelMapElementProps(long handle, long props);
    /** Sets the picture, but does not draw it before `nativeInvalidate`. Null changes nothing. */
    public static native void nativeSetPixelMap(long handle, PixelMap pixelMap);
    /**
     * {@return a pixel map that shares the pixels of the element; null if the element was made from a stream that it
     * decodes in the background, or has no picture}
     */
    public static native PixelMap nativeCreatePixelMapObject(long handle);
    /** Sets whether a picture that is scaled looks smooth. On by default. */
    public static native void nativeSetFilterPixelMap(long handle, boolean filter);
    /** {@return what {@link #nativeSetFilterPixelMap} sets} */
    public static native boolean nativeGetFilterPixelMap(long handle);
    /** Sets whether the edges of the picture are smooth. Off by default. */
    public static native void nativeSetAntiAlias(long handle, boolean antiAlias);
    /** {@return what {@link #nativeSetAntiAlias} sets} */
    public static native boolean nativeIsAntiAlias(long handle);
    /**
     * Sets how the picture is repeated horizontally and vertically: the tile modes of {@link kivo.qor.render.Shader},
     * or -1, the default, for no repetition.
     */
    public static native void nativeSetTileMode(long handle, int horizontal, int vertical);
    /** Sets how the picture is repeated horizontally; see {@link #nativeSetTileMode}. */
    public static native void nativeSetHorizontalTileMode(long handle, int mode);
    /** {@return what {@link #nativeSetHorizontalTileMode} sets} */
    public static native int nativeGetHorizontalTileMode(long handle);
    /** Sets how the picture is repeated vertically; see {@link #nativeSetTileMode}. */
    public static native void nativeSetVerticalTileMode(long handle, int mode);
    /** {@return what {@link #nativeSetVerticalTileMode} sets} */
    public static native int nativeGetVerticalTileMode(long handle);
    /** Sets the element's own size in pixels; 0, the default, takes that of the picture. */
    public static native void nativeSetScaledSize(long handle, int width, int height);
    /** {@return the width that {@link #nativeSetScaledSize} sets} */
    public static native int nativeGetScaledWidth(long handle);
    /** {@return the height that {@link #nativeSetScaledSize} sets} */
    public static native int nativeGetScaledHeight(long handle);
    /**
     * Has the picture drawn in its own size, and sets where it stands in the rectangle: a
     * horizontal and a vertical constant of {@link kivo.qor.components.Alignment}, joined with `|`.
     * Without this call the picture fills the rectangle.
     */
    public static native void nativeSetAlignment(long handle, int gravity);
    /** {@return what {@link #nativeSetAlignment} sets} */
    public static native int nativeGetAlignment(long handle);

    /** The properties of a PixelMapElement, with its picture. */
    public static final class PixelMapElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public PixelMapElementSharedProps(
                PixelMapElement element, PixelMapElementSharedProps source) {
            super(nativeGetPixelMapElementPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        /**
         * Makes the element use the properties `props`, or a copy of them if `copy` is set. If
         * `props` is 0, the element gets default properties. Returns the handle of those that it
         * uses now.
         */
        public static native long nativeGetPixelMapElementPropsHandle(
                long props, long element, boolean copy);
    }
}
