package kivo.qor.components.element;

/** Plays a frame animation when its component goes from one state to another. */
public class AnimatedStateElement extends StateElement {
    public AnimatedStateElement() {
        super(nativeGetAnimatedStateElementHandle());
        mProps = new AnimatedStateSharedProps(this, null);
    }

    public void addStateTransition(int[] from, int[] to, Element transition) {
        mChildren.add(transition);
        AnimatedStateSharedProps.nativeAddStateTransition(handle, from, to, handleOf(transition));
    }

    @Override
    Element copyIfStateful() {
        AnimatedStateElement copy = new AnimatedStateElement();
        new AnimatedStateSharedProps(copy, (AnimatedStateSharedProps) mProps);
        mChildren.forEach(each -> copy.addChild(copyTransition(each)));
        return copy;
    }

    private static Element copyTransition(Element transition) {
        if (transition == null) {
            return new FrameAnimationElement();  // shows nothing either, and keeps the place
        }
        return transition instanceof FrameAnimationElement frames ? frames.copyStopped() : transition;
    }

    public static native long nativeGetAnimatedStateElementHandle();
    /** -1 for none. */
    public static native int nativeGetCurrentIndex(long handle);

    public static final class AnimatedStateSharedProps extends StateElementSharedProps {
        /** With the settings of `source`, which may be null, and without children. */
        public AnimatedStateSharedProps(
                AnimatedStateElement element, AnimatedStateSharedProps source) {
            super(nativeGetElementPropsHandle(element.handle, handleOf(source), true), element);
        }

        public static native long nativeGetElementPropsHandle(
                long element, long props, boolean copy);
        /** The handle is that of the element. With one null array any change of state matches. */
        public static native void nativeAddStateTransition(
                long handle, int[] from, int[] to, long transition);
    }
}
