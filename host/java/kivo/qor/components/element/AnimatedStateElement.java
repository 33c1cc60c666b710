package kivo.qor.components.element;

/**
 * Plays a frame animation when its component goes from one state to another, for example from
 * unchecked to checked. After a change for which it has no animation, it shows nothing.
 */
public class AnimatedStateElement extends StateElement {
    /** Creates an element without animations. */
    public AnimatedStateElement() {
        super(nativeGetAnimatedStateElementHandle());
        mProps = new AnimatedStateSharedProps(this, /*source=*/null);
    }

    /**
     * Plays `transition`, a {@link FrameAnimationElement}, when the component goes from the states `from` to the states
     * `to`. Both are arrays of {@link StateElement} constants; a negative one means that the component must not have
     * the state. If one array is null, any change of state counts. The first transition that fits is played.
     */
    public void addStateTransition(int[] from, int[] to, Element transition) {
        checkPart(transition);
        mChildren.add(transition);
        AnimatedStateSharedProps.nativeAddStateTransition(handle, from, to, handleOf(transition));
        keepAlive();
    }

    /** Returns the index of the transition that is shown, in the order in which they were added, or -1. */
    @Override
    public int getCurrentIndex() {
        return kept(nativeGetCurrentIndex(handle));
    }

    @Override
    Element copyIfStateful() {
        AnimatedStateElement copy = new AnimatedStateElement();
        // The new properties have the states of all transitions, but not the elements that these
        // play. The elements have to follow in the same order.
        copy.mProps = new AnimatedStateSharedProps(copy, (AnimatedStateSharedProps) mProps);
        mChildren.forEach(each -> copy.addChild(copyTransition(each)));
        return copy;
    }

    /** Returns what the copy plays for a transition: an animation of its own. */
    private static Element copyTransition(Element transition) {
        if (transition == null) {
            // An empty animation shows nothing, just like null. But `addChild` would skip null, and
            // the elements after it would belong to the wrong states.
            return new FrameAnimationElement();
        }
        return transition instanceof FrameAnimationElement frames ? frames.copyStopped() : transition;
    }

    /** The properties of an AnimatedStateElement. */
    public static final class AnimatedStateSharedProps extends StateElementSharedProps {
        /**
         * Gives the element new properties. They have the settings of `source` and the states of
         * its transitions, but not the elements that these play: add them in the same order. If
         * `source` is null, they have the defaults.
         */
        public AnimatedStateSharedProps(
                AnimatedStateElement element, AnimatedStateSharedProps source) {
            super(nativeGetElementPropsHandle(
                    element.handle, handleOf(source), /*copy=*/true), element);
        }

        static native long nativeGetElementPropsHandle(long element, long props, boolean copy);
        static native void nativeAddStateTransition(long handle, int[] from, int[] to, long transition);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetAnimatedStateElementHandle();
    static native int nativeGetCurrentIndex(long handle);
}
