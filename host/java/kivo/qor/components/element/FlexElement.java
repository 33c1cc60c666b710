package kivo.qor.components.element;

import java.nio.ByteBuffer;
import java.nio.ByteOrder;
import kivo.media.image.PixelMap;

/**
 * A picture that stretches only in the rows and columns that its lattice names, for example a speech bubble whose
 * corners keep their shape.
 */
public class FlexElement extends PixelMapElement {
    /** The length of the header in a native lattice, in bytes. */
    private static final int HEADER = 32;

    /** Holds the lattice, and is kept alive here. `mProps` holds the picture. */
    private FlexElementSharedProps flexProps;

    /** Creates it with this picture. Without a call of `setLattice` all of it stretches. */
    public FlexElement(PixelMap pixelMap) {
        super(nativeGetFlexElementHandle(pixelMap));
    }

    /**
     * Sets which parts of the picture stretch. What lies between the first and the second x division, in pixels of the
     * picture, stretches in width, then what lies between the third and the fourth, and so on. The y divisions do the
     * same for the height.
     */
    public void setLattice(int[] xDivisions, int[] yDivisions) {
        byte[] lattice = new byte[HEADER + Integer.BYTES * (xDivisions.length + yDivisions.length)];
        lattice[1] = (byte) xDivisions.length;
        lattice[2] = (byte) yDivisions.length;
        ByteBuffer.wrap(lattice, HEADER, lattice.length - HEADER)
                .order(ByteOrder.LITTLE_ENDIAN).asIntBuffer().put(xDivisions).put(yDivisions);
        nativeSetLattice(handle, lattice);
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(FlexElementSharedProps props) {
        nativeBindFlexElementProps(handle, props.getHandle());
        flexProps = props;
    }

    /** Creates the native element. */
    public static native long nativeGetFlexElementHandle(PixelMap pixelMap);
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindFlexElementProps(long handle, long props);
    /**
     * Implements {@link #setLattice}. The array begins with a header of 32 bytes. Its second, third and fourth byte are
     * the numbers of x divisions, y divisions and colours. These follow, with 4 bytes each; the colours are not used.
     * Null removes the lattice. Returns false if the length is wrong.
     */
    public static native boolean nativeSetLattice(long handle, byte[] lattice);
    /** {@return what {@link #nativeSetLattice} sets} */
    public static native byte[] nativeGetLattice(long handle);

    /** The lattice of a FlexElement. */
    public static final class FlexElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public FlexElementSharedProps(FlexElement element, FlexElementSharedProps source) {
            super(nativeGetFlexElementPropsHandle(handleOf(source), element.handle, /*copy=*/true));
            element.flexProps = this;
        }

        /**
         * Makes the element use the properties `props`, or a copy of them if `copy` is set. If
         * `props` is 0, the element gets default properties. Returns the handle of those that it
         * uses now.
         */
        public static native long nativeGetFlexElementPropsHandle(
                long props, long element, boolean copy);
    }
}
