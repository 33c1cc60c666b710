package kivo.qor.transition;

/** Fades the old components out and the new ones in, whatever their ids and the curve. */
public class TransitionFade extends Transition {
    public TransitionFade() {
        super(nativeGetTransitionHandle());
    }

    public static native long nativeGetTransitionHandle();
    public static native void nativeSetTransitionDuration(long handle, float duration);
    public static native void nativeSetTransitionDurationLong(long handle, long duration);
}
