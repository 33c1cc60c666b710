package kivo.qor.components.element;

/** Sets its element in from the four sides. */
public class InlaidElement extends ElementWrapper {
    public InlaidElement() {
        super(nativeInlaidElementHandle());
        mProps = new InlaidElementSharedProps(this, null);
    }

    /** Replaces the element's properties by `props`, which several elements can share. */
    public void setSharedProps(InlaidElementSharedProps props) {
        nativeBindInlaidElementProps(handle, props.getHandle());
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        InlaidElement copy = new InlaidElement();
        new InlaidElementSharedProps(copy, (InlaidElementSharedProps) mProps);
        return copy;
    }

    public static native long nativeInlaidElementHandle();
    /** Implements {@link #setSharedProps}. */
    public static native void nativeBindInlaidElementProps(long handle, long props);
    /** Left, top, right and bottom: pixels, and shares of the bounds below 1. The two add up. */
    public static native void nativeSetInlay(long handle, int[] inlay);
    public static native void nativeSetProportionInlay(long handle, float[] inlay);

    public static final class InlaidElementSharedProps extends SharedProps {
        /** A copy of `source`, or for null the defaults. The element uses them from now on. */
        public InlaidElementSharedProps(InlaidElement element, InlaidElementSharedProps source) {
            super(nativeGetInlaidElementPropsHandle(handleOf(source), element.handle, true));
            element.mProps = this;
        }

        public static native long nativeGetInlaidElementPropsHandle(
                long props, long element, boolean copy);
    }
}
