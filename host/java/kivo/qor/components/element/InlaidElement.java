package kivo.qor.components.element;

/** Draws another element with free space around it. */
public class InlaidElement extends ElementWrapper {
    /** Creates it without an element: call `setElement`. */
    public InlaidElement() {
        super(nativeInlaidElementHandle());
        new InlaidElementSharedProps(this, /*source=*/null);  // sets mProps
    }

    /** Sets the free space around the element in pixels. */
    public void setInlay(int left, int top, int right, int bottom) {
        nativeSetInlay(handle, new int[] {left, top, right, bottom});
        keepAlive();
    }

    /**
     * Sets additional free space as a part of the width, for left and right, and of the height, for top and bottom. The
     * parts are from 0 to below 1.
     */
    public void setProportionalInlay(float left, float top, float right, float bottom) {
        nativeSetProportionInlay(handle, new float[] {left, top, right, bottom});
        keepAlive();
    }

    /** Uses these properties, which several elements can share. */
    public void setSharedProps(InlaidElementSharedProps props) {
        nativeBindInlaidElementProps(handle, props.getHandle());
        keepAlive();
        mProps = props;
    }

    @Override
    ElementWrapper copyWithoutElement() {
        InlaidElement copy = new InlaidElement();
        new InlaidElementSharedProps(copy, (InlaidElementSharedProps) mProps);  // sets copy.mProps
        return copy;
    }

    /** The properties of an InlaidElement. */
    public static final class InlaidElementSharedProps extends SharedProps {
        /** Gives the element a copy of the properties `source`, or default ones if that is null. */
        public InlaidElementSharedProps(InlaidElement element, InlaidElementSharedProps source) {
            super(nativeGetInlaidElementPropsHandle(
                    handleOf(source), element.handle, /*copy=*/true));
            element.mProps = this;
        }

        static native long nativeGetInlaidElementPropsHandle(long props, long element, boolean copy);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeInlaidElementHandle();
    static native void nativeBindInlaidElementProps(long handle, long props);
    static native void nativeSetInlay(long handle, int[] inlay);
    static native void nativeSetProportionInlay(long handle, float[] inlay);
}
