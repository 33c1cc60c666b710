package kivo.qor.components.element;

/** Draws another element with free space around it. */
public class InlaidElement extends ElementWrapper {
    /** Creates it without an element: call `setElement`. */
    public InlaidElement() {
        super(nativeInlaidElementHandle());
        new InlaidElementSharedProps(this, /*source=*/null);  // sets mProps
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(InlaidElementSharedProps props) {
        nativeBindInlaidElementProps(handle, props.getHandle());
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        InlaidElement copy = new InlaidElement();
        new InlaidElementSharedProps(copy, (InlaidElementSharedProps) mProps);  // sets copy.mProps
        return copy;
    }

    /** Creates the native element. */
    public static native long nativeInlaidElementHandle();
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindInlaidElementProps(long handle, long props);
    /**
     * Sets the free space on the left, the top, the right and the bottom in pixels. It is added to that of
     * `nativeSetProportionInlay`.
     */
    public static native void nativeSetInlay(long handle, int[] inlay);
    /**
     * Sets the free space on the left, the top, the right and the bottom as a part of the element's width or height,
     * from 0 to below 1. It is added to that of `nativeSetInlay`.
     */
    public static native void nativeSetProportionInlay(long handle, float[] inlay);

    /** The properties of an InlaidElement. */
    public static final class InlaidElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public InlaidElementSharedProps(InlaidElement element, InlaidElementSharedProps source) {
            super(nativeGetInlaidElementPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        /**
         * Makes the element use the properties `props`, or a copy of them if `copy` is set. If
         * `props` is 0, the element gets default properties. Returns the handle of those that it
         * uses now.
         */
        public static native long nativeGetInlaidElementPropsHandle(
                long props, long element, boolean copy);
    }
}
