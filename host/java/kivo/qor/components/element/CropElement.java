package kivo.qor.components.element;

/** Shows a part of its element, which grows with the rank: nothing at 0, the whole element at 10000. */
public class CropElement extends ElementWrapper {
    public CropElement() {
        super(nativeGetCropElementHandle());
        mProps = new CropElementSharedProps(this, null);
    }

    /** Replaces the element's properties by `props`, which several elements can share. */
    public void setSharedProps(CropElementSharedProps props) {
        nativeBindCropElementProps(handle, props.getHandle());
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        CropElement copy = new CropElement();
        new CropElementSharedProps(copy, (CropElementSharedProps) mProps);
        nativeSetRank(copy.handle, nativeGetRank(handle));
        return copy;
    }

    public static native long nativeGetCropElementHandle();
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindCropElementProps(long handle, long props);
    public static native void nativeSetAlignment(long handle, int gravity);
    /** {@return what {@link #nativeSetAlignment} sets} */
    public static native int nativeGetAlignment(long handle);
    /** 1 horizontal, 2 vertical, 3 both. */
    public static native void nativeSetCropOrientation(long handle, int orientation);
    /** {@return what {@link #nativeSetCropOrientation} sets} */
    public static native int nativeGetCropOrientation(long handle);
    public static native boolean nativeSetInitialRank(long handle, int rank);

    public static final class CropElementSharedProps extends SharedProps {
        /** A copy of `source`, or for null the defaults. The element uses them from now on. */
        public CropElementSharedProps(CropElement element, CropElementSharedProps source) {
            super(nativeGetCropElementPropsHandle(handleOf(source), element.handle, true));
            element.mProps = this;
        }

        public static native long nativeGetCropElementPropsHandle(
                long props, long element, boolean copy);
    }
}
