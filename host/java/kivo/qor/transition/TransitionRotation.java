package kivo.qor.transition;

/** Turns the components of both pages while they move. They stay turned: use 360 to have them upright in the end. */
public class TransitionRotation extends Transition {
    /** Turns them by 180 degrees: they are upside down in the end. */
    public TransitionRotation() {
        super(nativeGetTransitionHandle());
    }

    /** Turns them clockwise to this angle. */
    public TransitionRotation(float degrees) {
        super(nativeGetTransitionRotationHandle(degrees));
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionHandle();
    static native long nativeGetTransitionRotationHandle(float degrees);
    static native void nativeSetTransitionDuration(long handle, float duration);
    static native void nativeSetTransitionDurationLong(long handle, long duration);
}
