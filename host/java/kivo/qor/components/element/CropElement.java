package kivo.qor.components.element;

/**
 * Shows a part of another element, for example a bar that fills. {@link #setRank} says how much it shows. By default
 * the part grows from the left.
 */
public class CropElement extends ElementWrapper {
    /** Creates it without an element: call `setElement`. */
    public CropElement() {
        super(nativeGetCropElementHandle());
        new CropElementSharedProps(this, /*source=*/null);  // sets mProps
    }

    /** Sets how much is shown: nothing at 0, the default, and everything at 10000. */
    public void setRank(int rank) {
        nativeSetRank(handle, rank);
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(CropElementSharedProps props) {
        nativeBindCropElementProps(handle, props.getHandle());
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        CropElement copy = new CropElement();
        new CropElementSharedProps(copy, (CropElementSharedProps) mProps);  // sets copy.mProps
        nativeSetRank(copy.handle, nativeGetRank(handle));  // the rank is not one of the properties
        return copy;
    }

    /** Creates the native element. */
    public static native long nativeGetCropElementHandle();
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindCropElementProps(long handle, long props);
    /**
     * Sets where the part that is shown lies: a horizontal and a vertical constant of {@link
     * kivo.qor.components.Alignment}, joined with `|`. By default it lies at the left.
     */
    public static native void nativeSetAlignment(long handle, int gravity);
    /** {@return what {@link #nativeSetAlignment} sets} */
    public static native int nativeGetAlignment(long handle);
    /** Sets in which direction the element is cut off: 1 horizontally, the default, 2 vertically, 3 both. */
    public static native void nativeSetCropOrientation(long handle, int orientation);
    /** {@return what {@link #nativeSetCropOrientation} sets} */
    public static native int nativeGetCropOrientation(long handle);
    /**
     * Sets the rank of this element, and stores it in the properties: an element that gets them later begins with this
     * rank. Returns false if nothing changes.
     */
    public static native boolean nativeSetInitialRank(long handle, int rank);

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
        public static native long nativeGetCropElementPropsHandle(
                long props, long element, boolean copy);
    }
}
