package kivo.qor.components.element;

/**
 * Plays a frame animation when its component goes from one state to another, for example from unchecked to checked.
 * After any other change of state it shows nothing.
 */
public class AnimatedStateElement extends StateElement {
    /** Creates an element without animations. */
    public AnimatedStateElement() {
        super(nativeGetAnimatedStateElementHandle());
        mProps = new AnimatedStateSharedProps(this, null);
    }

    /**
     * Plays `transition`, a {@link FrameAnimationElement}, when the component goes from the states `from` to the states
     * `to`. Both are arrays of {@link StateElement} constants; a negative one means that the component must not have
     * the state. If one array is null, any change of state counts. The first transition that fits is played.
     */
    public void addStateTransition(int[] from, int[] to, Element transition) {
        mChildren.add(transition);
        AnimatedStateSharedProps.nativeAddStateTransition(handle, from, to, handleOf(transition));
    }

    @Override
    Element copyIfStateful() {
        AnimatedStateElement copy = new AnimatedStateElement();
        // Gives the copy the states of all transitions. The elements that they play follow, in the same order.
        new AnimatedStateSharedProps(copy, (AnimatedStateSharedProps) mProps);
        mChildren.forEach(each -> copy.addChild(copyTransition(each)));
        return copy;
    }

    private static Element copyTransition(Element transition) {
        if (transition == null) {
            return new FrameAnimationElement();  // like null, it shows nothing, but it keeps the place
        }
        return transition instanceof FrameAnimationElement frames ? frames.copyStopped() : transition;
    }

    /** Creates the native element. */
    public static native long nativeGetAnimatedStateElementHandle();
    /** {@return the index of the transition that is shown, or -1} */
    public static native int nativeGetCurrentIndex(long handle);

    /** The properties of an AnimatedStateElement. */
    public static final class AnimatedStateSharedProps extends StateElementSharedProps {
        /**
         * Gives the element new properties, with the settings of `source` and the states of its transitions, but
         * without the elements that these play: add them in the same order. With null, the properties have the
         * defaults.
         */
        public AnimatedStateSharedProps(
                AnimatedStateElement element, AnimatedStateSharedProps source) {
            super(nativeGetElementPropsHandle(element.handle, handleOf(source), true), element);
        }

        /**
         * Gives the element a copy of the properties `props` without the elements of their transitions, or new ones
         * for 0. Returns the handle of the new properties. `copy` has no effect.
         */
        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
        /** Implements {@link #addStateTransition}. The handle is that of the element. */
        public static native void nativeAddStateTransition(
                long handle, int[] from, int[] to, long transition);
    }
}
