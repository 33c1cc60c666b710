package kivo.qor.components.element;

import java.io.InputStream;
import kivo.media.image.PixelMap;

/** Draws a picture. By default the picture is stretched to fill the element's rectangle. */
public class PixelMapElement extends Element {
    /** For `setTileMode`: the picture is not repeated. */
    public static final int NO_TILING = -1;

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
        keepAlive();
    }

    /**
     * Returns the picture, as a new object with the same pixels. Returns null if there is none, or if it is decoded in
     * the background.
     */
    public PixelMap getPixelMap() {
        return kept(nativeCreatePixelMapObject(handle));
    }

    /**
     * Has the picture drawn in its own size, and sets where it stands in the rectangle: a
     * horizontal and a vertical constant of {@link kivo.qor.components.Alignment}, joined with `|`.
     * Without this call the picture fills the rectangle.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
        keepAlive();
    }

    /** {@return what `setAlignment` sets} */
    public int getAlignment() {
        return kept(nativeGetAlignment(handle));
    }

    /** Sets the element's own size in pixels. With 0, the default, it is that of the picture. */
    public void setOptimalSize(int width, int height) {
        nativeSetScaledSize(handle, width, height);
        keepAlive();
    }

    /**
     * Sets how the picture is repeated horizontally and vertically: a tile mode of {@link kivo.qor.render.Shader}, such
     * as REPEAT, or NO_TILING, the default.
     */
    public void setTileMode(int horizontal, int vertical) {
        nativeSetTileMode(handle, horizontal, vertical);
        keepAlive();
    }

    /** {@return how the picture is repeated horizontally} */
    public int getHorizontalTileMode() {
        return kept(nativeGetHorizontalTileMode(handle));
    }

    /** {@return how the picture is repeated vertically} */
    public int getVerticalTileMode() {
        return kept(nativeGetVerticalTileMode(handle));
    }

    /** Sets whether a picture that is scaled looks smooth. On by default. */
    public void setFilterBitmap(boolean enabled) {
        nativeSetFilterPixelMap(handle, enabled);
        keepAlive();
    }

    /** {@return whether a picture that is scaled looks smooth} */
    public boolean isFilterBitmap() {
        return kept(nativeGetFilterPixelMap(handle));
    }

    /** Sets whether the edges of the picture are smooth. Off by default. */
    public void setAntiAlias(boolean enabled) {
        nativeSetAntiAlias(handle, enabled);
        keepAlive();
    }

    /** {@return whether the edges of the picture are smooth} */
    public boolean isAntiAlias() {
        return kept(nativeIsAntiAlias(handle));
    }

    /** Uses these properties, which several elements can share. The picture is one of them. */
    public void setSharedProps(PixelMapElementSharedProps props) {
        nativeBindPixelMapElementProps(handle, props.getHandle());
        keepAlive();
        mProps = props;
    }

    /** The properties of a PixelMapElement, with its picture. */
    public static final class PixelMapElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public PixelMapElementSharedProps(
                PixelMapElement element, PixelMapElementSharedProps source) {
            super(nativeGetPixelMapElementPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        static native long nativeGetPixelMapElementPropsHandle(long props, long element, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetPixelMapElementHandle(PixelMap pixelMap);
    static native long nativeGetPixelMapElementHandleByResource(InputStream stream, boolean decodeNow);
    static native void nativeBindPixelMapElementProps(long handle, long props);
    static native void nativeSetPixelMap(long handle, PixelMap pixelMap);
    static native PixelMap nativeCreatePixelMapObject(long handle);
    static native void nativeSetFilterPixelMap(long handle, boolean filter);
    static native boolean nativeGetFilterPixelMap(long handle);
    static native void nativeSetAntiAlias(long handle, boolean antiAlias);
    static native boolean nativeIsAntiAlias(long handle);
    static native void nativeSetTileMode(long handle, int horizontal, int vertical);
    static native void nativeSetHorizontalTileMode(long handle, int mode);
    static native int nativeGetHorizontalTileMode(long handle);
    static native void nativeSetVerticalTileMode(long handle, int mode);
    static native int nativeGetVerticalTileMode(long handle);
    static native void nativeSetScaledSize(long handle, int width, int height);
    static native int nativeGetScaledWidth(long handle);
    static native int nativeGetScaledHeight(long handle);
    static native void nativeSetAlignment(long handle, int gravity);
    static native int nativeGetAlignment(long handle);
}
