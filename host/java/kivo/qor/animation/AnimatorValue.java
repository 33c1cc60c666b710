package kivo.qor.animation;

/** Gives you a number that runs from 0 to 1, once for each frame, to use as you like. */
public class AnimatorValue extends Animator {
    /** The listener, which the engine reads from here. */
    private ValueUpdateListener mUpdateListener;

    /** Creates an animator. */
    public AnimatorValue() {
        super(nativeGetValueAnimatorHandle());
    }

    /**
     * Sets the listener that gets the numbers. Null removes it. Set the first one before the animator starts: while
     * it runs, a listener can only be replaced or removed.
     */
    public void setValueUpdateListener(ValueUpdateListener listener) {
        mUpdateListener = listener;
        nativeSetUpdateListener(handle, listener);
    }

    /** A listener for the numbers of an AnimatorValue. */
    public interface ValueUpdateListener {
        /** Called for each frame. `value` runs from 0 to 1; some curves go a little beyond that. */
        void onUpdate(AnimatorValue animator, float value);
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetValueAnimatorHandle();
    native void nativeSetUpdateListener(long handle, ValueUpdateListener listener);
}
