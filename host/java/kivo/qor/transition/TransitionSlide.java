package kivo.qor.transition;

/**
 * Moves the new page in from one side, and the old one out to the other. A component with an id of its own moves
 * diagonally: outside the screen, it is in line with the upper left corner of its parent.
 */
public class TransitionSlide extends Transition {
    /** Creates a transition from the left. */
    public TransitionSlide() {
        super(nativeGetTransitionHandle());
    }

    /** Creates a transition from this side, such as `Transition.FROM_RIGHT`. */
    public TransitionSlide(int slideType) {
        super(nativeGetTransitionSlideHandle(slideType));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionHandle();
    static native long nativeGetTransitionSlideHandle(int slideType);
    static native void nativeSetTransitionDuration(long handle, float duration);
    static native void nativeSetTransitionDurationLong(long handle, long duration);
}
