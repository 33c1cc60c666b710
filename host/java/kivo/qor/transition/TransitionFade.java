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

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetTransitionHandle();
    static native void nativeSetTransitionDuration(long handle, float duration);
    static native void nativeSetTransitionDurationLong(long handle, long duration);
}
