package kivo.qor.components.element;

/**
 * Shows a part of another element, for example a bar that fills. {@link #setRank} says how much it shows. By default
 * the part grows from the left.
 */
public class CropElement extends ElementWrapper {
    /** For `setOrientation`: the part grows in width. */
    public static final int HORIZONTAL = 1;
    /** For `setOrientation`: the part grows in height. */
    public static final int VERTICAL = 2;
    /** For `setOrientation`: the part grows in both directions. */
    public static final int BOTH = 3;

    /** Creates it without an element: call `setElement`. */
    public CropElement() {
        super(nativeGetCropElementHandle());
        new CropElementSharedProps(this, /*source=*/null);  // sets mProps
    }

    /** Sets how much is shown: nothing at 0, the default, and everything at 10000. */
    public void setRank(int rank) {
        nativeSetRank(handle, rank);
        keepAlive();
    }

    /** {@return what `setRank` sets} */
    public int getRank() {
        return kept(nativeGetRank(handle));
    }

    /** Sets in which direction the part grows: HORIZONTAL, the default, VERTICAL or BOTH. */
    public void setOrientation(int orientation) {
        nativeSetCropOrientation(handle, orientation);
        keepAlive();
    }

    /** {@return what `setOrientation` sets} */
    public int getOrientation() {
        return kept(nativeGetCropOrientation(handle));
    }

    /**
     * Sets where the part lies, and so from where it grows: a horizontal and a vertical constant of {@link
     * kivo.qor.components.Alignment}, joined with `|`. By default it lies at the left.
     */
    public void setAlignment(int alignment) {
        nativeSetAlignment(handle, alignment);
        keepAlive();
    }

    /** {@return what `setAlignment` sets} */
    public int getAlignment() {
        return kept(nativeGetAlignment(handle));
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(CropElementSharedProps props) {
        nativeBindCropElementProps(handle, props.getHandle());
        keepAlive();
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        CropElement copy = new CropElement();
        new CropElementSharedProps(copy, (CropElementSharedProps) mProps);  // sets copy.mProps
        copy.setRank(getRank());  // the rank is not one of the properties
        return copy;
    }

    /** The properties of a CropElement. */
    public static final class CropElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public CropElementSharedProps(CropElement element, CropElementSharedProps source) {
            super(nativeGetCropElementPropsHandle(handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        /**
         * Despite its name, makes the element use the properties `props`, or a copy of them if
         * `copy` is set. If `props` is 0, the element gets default properties. Returns the handle
         * of those that it uses now.
         */
        static native long nativeGetCropElementPropsHandle(long props, long element, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetCropElementHandle();
    static native void nativeBindCropElementProps(long handle, long props);
    static native void nativeSetAlignment(long handle, int gravity);
    static native int nativeGetAlignment(long handle);
    static native void nativeSetCropOrientation(long handle, int orientation);
    static native int nativeGetCropOrientation(long handle);
    static native boolean nativeSetInitialRank(long handle, int rank);
}
