package kivo.qor.components.element;

import kivo.media.image.PixelMap;

/** A picture with a lattice that tells which of its rows and columns stretch. */
public class FlexElement extends PixelMapElement {
    /** The properties of the lattice, beside those of the picture. */
    private FlexElementSharedProps mFlexProps;

    public FlexElement(PixelMap pixelMap) {
        super(nativeGetFlexElementHandle(pixelMap));
    }

    /** Replaces the element's properties by `props`, which several elements can share. */
    public void setSharedProps(FlexElementSharedProps props) {
        nativeBindFlexElementProps(handle, props.getHandle());
        mFlexProps = props;
    }

    public static native long nativeGetFlexElementHandle(PixelMap pixelMap);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindFlexElementProps(long handle, long props);
    /**
     * A header of 32 bytes, whose bytes 1 to 3 count the x divisions, the y divisions and the
     * colours that follow, 4 bytes each. Null removes the lattice. False when the length is wrong.
     */
    public static native boolean nativeSetLattice(long handle, byte[] lattice);
    /** {@return what {@link #nativeSetLattice} sets} */
    public static native byte[] nativeGetLattice(long handle);

    public static final class FlexElementSharedProps extends SharedProps {
        /** A copy of `source`, or for null the defaults. The element uses them from now on. */
        public FlexElementSharedProps(FlexElement element, FlexElementSharedProps source) {
            super(nativeGetFlexElementPropsHandle(handleOf(source), element.handle, true));
            element.mFlexProps = this;
        }

        public static native long nativeGetFlexElementPropsHandle(
                long props, long element, boolean copy);
    }
}
