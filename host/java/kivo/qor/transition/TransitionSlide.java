package kivo.qor.transition;

/**
 * Moves the components in from one side, and out to the other. A component with an id of its own does not move
 * straight: outside the screen, it is level with the upper left corner of its parent.
 */
public class TransitionSlide extends Transition {
    /** From the left. */
    public TransitionSlide() {
        super(nativeGetTransitionHandle());
    }

    /** The type is one of the FROM constants. */
    public TransitionSlide(int slideType) {
        super(nativeGetTransitionSlideHandle(slideType));
    }

    public static native long nativeGetTransitionHandle();
    public static native long nativeGetTransitionSlideHandle(int slideType);
    public static native void nativeSetTransitionDuration(long handle, float duration);
    public static native void nativeSetTransitionDurationLong(long handle, long duration);
}
