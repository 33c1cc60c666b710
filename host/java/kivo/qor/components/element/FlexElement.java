package kivo.qor.components.element;

import kivo.media.image.PixelMap;

/**
 * A picture that stretches only in some of its rows and columns, for example a speech bubble whose corners keep their
 * shape.
 */
public class FlexElement extends PixelMapElement {
    /** The properties of the lattice, beside those of the picture. */
    private FlexElementSharedProps mFlexProps;

    /** Creates it with this picture. Without a call of `nativeSetLattice` all of it stretches. */
    public FlexElement(PixelMap pixelMap) {
        super(nativeGetFlexElementHandle(pixelMap));
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(FlexElementSharedProps props) {
        nativeBindFlexElementProps(handle, props.getHandle());
        mFlexProps = props;
    }

    /** Creates the native element. */
    public static native long nativeGetFlexElementHandle(PixelMap pixelMap);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindFlexElementProps(long handle, long props);
    /**
     * Sets which rows and columns stretch. The array has a header of 32 bytes, whose bytes 1 to 3 count the x
     * divisions, the y divisions and the colours that follow it, 4 bytes each. Null removes the lattice. Returns false
     * if the length is wrong.
     */
    public static native boolean nativeSetLattice(long handle, byte[] lattice);
    /** {@return what {@link #nativeSetLattice} sets} */
    public static native byte[] nativeGetLattice(long handle);

    /** The lattice of a FlexElement. */
    public static final class FlexElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties of `source`, or for null the defaults. */
        public FlexElementSharedProps(FlexElement element, FlexElementSharedProps source) {
            super(nativeGetFlexElementPropsHandle(handleOf(source), element.handle, true));
            element.mFlexProps = this;
        }

        /**
         * Gives the element the properties `props`, a copy of them if `copy` is set, or new ones for 0. Returns the
         * handle of the properties that the element has now.
         */
        public static native long nativeGetFlexElementPropsHandle(
                long props, long element, boolean copy);
    }
}
