package kivo.qor.animation;

/** Reports a value that runs from 0 to 1 along its curve, once for each frame. */
public class AnimatorValue extends Animator {
    public interface ValueUpdateListener {
        void onUpdate(AnimatorValue animator, float value);
    }

    public ValueUpdateListener mUpdateListener;

    public AnimatorValue() {
        super(nativeGetValueAnimatorHandle());
    }

    /** Null removes it. */
    public void setValueUpdateListener(ValueUpdateListener listener) {
        mUpdateListener = listener;
        nativeSetUpdateListener(handle, listener);
    }

    public static native long nativeGetValueAnimatorHandle();
    /** Implements {@link #setValueUpdateListener}. */
    public native void nativeSetUpdateListener(long handle, ValueUpdateListener listener);
}
