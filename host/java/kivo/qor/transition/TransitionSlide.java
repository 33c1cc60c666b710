package kivo.qor.transition;

/** Moves the components in and out along one axis. */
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
