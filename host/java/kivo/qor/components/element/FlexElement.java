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
        // The second, third and fourth byte of the header are the numbers of x divisions, y divisions and colours. The
        // colours are not used.
        byte[] lattice = new byte[HEADER + Integer.BYTES * (xDivisions.length + yDivisions.length)];
        lattice[1] = (byte) xDivisions.length;
        lattice[2] = (byte) yDivisions.length;
        ByteBuffer.wrap(lattice, HEADER, lattice.length - HEADER)
                .order(ByteOrder.LITTLE_ENDIAN).asIntBuffer().put(xDivisions).put(yDivisions);
        nativeSetLattice(handle, lattice);
        keepAlive();
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(FlexElementSharedProps props) {
        nativeBindFlexElementProps(handle, props.getHandle());
        keepAlive();
        flexProps = props;
    }

    /** The lattice of a FlexElement. */
    public static final class FlexElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public FlexElementSharedProps(FlexElement element, FlexElementSharedProps source) {
            super(nativeGetFlexElementPropsHandle(handleOf(source), element.handle, /*copy=*/true));
            element.flexProps = this;
        }

        static native long nativeGetFlexElementPropsHandle(long props, long element, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetFlexElementHandle(PixelMap pixelMap);
    static native void nativeBindFlexElementProps(long handle, long props);
    static native boolean nativeSetLattice(long handle, byte[] lattice);
    static native byte[] nativeGetLattice(long handle);
}
