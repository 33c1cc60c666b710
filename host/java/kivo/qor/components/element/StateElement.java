package kivo.qor.components.element;

/**
 * Looks different in different states of its component, for example while it is pressed. The first child whose states
 * fit is shown. One StateElement can serve several components: each shows its own state. It cannot be the child of
 * another StateElement.
 *
 * <pre>
 * StateElement background = new StateElement();
 * background.addState(new int[] {StateElement.PRESSED}, new ShapeElement(0xFF4A2FB0));
 * background.addState(null, new ShapeElement(0xFF6C4CE0));
 * button.setBackground(background);
 * </pre>
 */
public class StateElement extends ElementContainer {
    /** The component has the focus. */
    public static final int FOCUSED = 0x2;
    /** The component is selected. */
    public static final int SELECTED = 0x4;
    /** The component is disabled. */
    public static final int DISABLED = 0x20;
    /** The button is on. */
    public static final int CHECKED = 0x40;
    /** A finger is on the component. */
    public static final int PRESSED = 0x4000;
    /** The mouse pointer is over the component. */
    public static final int HOVERED = 0x10000000;

    /** Creates it without children. */
    public StateElement() {
        this(nativeGetStateElementHandle());
        mProps = new StateElementSharedProps(this, /*source=*/null);
    }

    /** Shows `then` while the component has the state, such as PRESSED, and `otherwise` at all other times. */
    public StateElement(int state, Element then, Element otherwise) {
        this();
        addState(new int[] {state}, then);
        addState(/*states=*/null, otherwise);
    }

    StateElement(long handle) {
        super(handle);
    }

    /**
     * Shows `child` while the component has all of these states. A negative constant, such as `-PRESSED`, means that it
     * must not have the state. Null fits always, so add it last: the first match wins. An element that is shown already
     * changes only with the next state.
     */
    public void addState(int[] states, Element child) {
        checkPart(child);
        mChildren.add(child);
        StateElementSharedProps.nativeAddState(handle, states, handleOf(child));
        keepAlive();
    }

    /** Returns the index of the child that is shown, in the order in which they were added, or -1. */
    public int getCurrentIndex() {
        return kept(nativeGetCurrentIndex(handle));
    }

    @Override
    Element copyIfStateful() {
        StateElement copy = new StateElement();
        // The new properties have the states of all children. The children themselves have to
        // follow in the same order.
        copy.mProps = new StateElementSharedProps(copy, (StateElementSharedProps) mProps);
        copy.addChildrenOf(this);
        return copy;
    }

    /** The properties of a StateElement, with its children. */
    public static class StateElementSharedProps extends ElementContainerSharedProps {
        /**
         * Gives the element new properties. They have the settings of `source` and the states of
         * its children, but not the children themselves: add them in the same order. If `source` is
         * null, they have the defaults.
         */
        public StateElementSharedProps(StateElement element, StateElementSharedProps source) {
            this(nativeGetElementPropsHandle(
                    element.handle, handleOf(source), /*copy=*/true), element);
        }

        StateElementSharedProps(long handle, StateElement element) {
            super(handle, element);
        }

        static native long nativeGetElementPropsHandle(long element, long props, boolean copy);
        static native void nativeAddState(long handle, int[] states, long child);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetStateElementHandle();
    static native int nativeGetCurrentIndex(long handle);
}
