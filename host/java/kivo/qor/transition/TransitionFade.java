package kivo.qor.transition;

/**
 * Fades the old page out while the new one fades in. Ids and transition symbols have no effect, and neither has a
 * curve: the speed never changes.
 */
public class TransitionFade extends Transition {
    /** Creates a fade. */
    public TransitionFade() {
        super(nativeGetTransitionHandle());
    }

    /** Creates the native transition. */
    public static native long nativeGetTransitionHandle();
    /** Sets how long the change takes, in milliseconds. */
    public static native void nativeSetTransitionDuration(long handle, float duration);
    /** Sets how long the change takes, in milliseconds. */
    public static native void nativeSetTransitionDurationLong(long handle, long duration);
}
