package kivo.qor.components.element;

/**
 * Shows the first child whose states match those of its component. It can be given to several components: each
 * then shows its own states. A StateElement cannot be the child of another.
 */
public class StateElement extends ElementContainer {
    public static final int FOCUSED = 0x2;
    public static final int SELECTED = 0x4;
    public static final int DISABLED = 0x20;
    public static final int CHECKED = 0x40;
    public static final int PRESSED = 0x4000;
    public static final int HOVERED = 0x10000000;

    public StateElement() {
        this(nativeGetStateElementHandle());
        mProps = new StateElementSharedProps(this, null);
    }

    /** Shows `then` while the component has the state, such as PRESSED, and `otherwise` at all other times. */
    public StateElement(int state, Element then, Element otherwise) {
        this();
        addState(new int[] {state}, then);
        addState(null, otherwise);
    }

    StateElement(long handle) {
        super(handle);
    }

    /** Shows `child` while all of `states` hold, and none of those that are negated. Null always matches. */
    public void addState(int[] states, Element child) {
        mChildren.add(child);
        StateElementSharedProps.nativeAddState(handle, states, handleOf(child));
    }

    @Override
    Element copyIfStateful() {
        StateElement copy = new StateElement();
        new StateElementSharedProps(copy, (StateElementSharedProps) mProps);
        copy.addChildrenOf(this);
        return copy;
    }

    public static native long nativeGetStateElementHandle();
    /** -1 for none. */
    public static native int nativeGetCurrentIndex(long handle);

    public static class StateElementSharedProps extends ElementContainerSharedProps {
        /** With the settings of `source`, which may be null, and without children. */
        public StateElementSharedProps(StateElement element, StateElementSharedProps source) {
            this(nativeGetElementPropsHandle(element.handle, handleOf(source), true), element);
        }

        StateElementSharedProps(long handle, StateElement element) {
            super(handle, element);
        }

        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
        /** The handle is that of the element. */
        public static native void nativeAddState(long handle, int[] states, long child);
    }
}
