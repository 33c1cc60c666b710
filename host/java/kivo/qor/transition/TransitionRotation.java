package kivo.qor.transition;

/** Turns the components to an angle while they move. They keep it afterwards. */
public class TransitionRotation extends Transition {
    /** To 180 degrees. */
    public TransitionRotation() {
        super(nativeGetTransitionHandle());
    }

    public TransitionRotation(float degrees) {
        super(nativeGetTransitionRotationHandle(degrees));
    }

    public static native long nativeGetTransitionHandle();
    public static native long nativeGetTransitionRotationHandle(float degrees);
    public static native void nativeSetTransitionDuration(long handle, float duration);
    public static native void nativeSetTransitionDurationLong(long handle, long duration);
}
