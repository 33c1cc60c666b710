package kivo.qor.transition;

/** Slides, and scales the old component of a shared element to the size of the new one. */
public class TransitionZoomingMove extends Transition {
    /** The type is one of the FROM constants. */
    public TransitionZoomingMove(int slideType) {
        super(nativeGetTransitionHandle(slideType));
    }

    public static native long nativeGetTransitionHandle(int slideType);
    public static native void nativeSetTransitionDuration(long handle, float duration);
    public static native void nativeSetTransitionDurationLong(long handle, long duration);
}
