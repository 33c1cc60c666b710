package kivo.qor.components.element;

/** Draws another element with free space around it. */
public class InlaidElement extends ElementWrapper {
    /** Creates it without an element: call `setElement`. */
    public InlaidElement() {
        super(nativeInlaidElementHandle());
        mProps = new InlaidElementSharedProps(this, null);
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(InlaidElementSharedProps props) {
        nativeBindInlaidElementProps(handle, props.getHandle());
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        InlaidElement copy = new InlaidElement();
        // Gives the copy new properties with the same settings.
        new InlaidElementSharedProps(copy, (InlaidElementSharedProps) mProps);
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
        /** Gives the element a copy of the properties of `source`, or for null the defaults. */
        public InlaidElementSharedProps(InlaidElement element, InlaidElementSharedProps source) {
            super(nativeGetInlaidElementPropsHandle(handleOf(source), element.handle, true));
            element.mProps = this;
        }

        /**
         * Gives the element the properties `props`, a copy of them if `copy` is set, or new ones for 0. Returns the
         * handle of the properties that the element has now.
         */
        public static native long nativeGetInlaidElementPropsHandle(
                long props, long element, boolean copy);
    }
}
