package kivo.qor.components.element;

/**
 * A frame animation that plays a given number of times, by default once, and then stays on its last frame. It calls a
 * listener at the end, but only after `setOneShot(true)`.
 */
public class ImageAnimationElement extends FrameAnimationElement {
    /** The listener for the end, which the engine reads from here. */
    ImageAnimationCallBack mEndListener;

    /** Creates an animation without frames. */
    public ImageAnimationElement() {
        super(nativeGetImageAnimatorHandle());
    }

    /** Sets how often the animation plays again after the first time; 0 by default. If negative, it never ends. */
    public void setLoopedCount(int count) {
        nativeSetLoopedCount(handle, count);
        keepAlive();
    }

    /** {@return what `setLoopedCount` sets} */
    public int getLoopedCount() {
        return kept(nativeGetLoopedCount(handle));
    }

    /** {@return whether the animation was started and has not ended} */
    @Override
    public boolean isRunning() {
        return kept(nativeIsRunning(handle));
    }

    /** Sets a listener for the end of the animation. Null removes the listener. */
    public void setEndListener(ImageAnimationCallBack listener) {
        mEndListener = listener;
        nativeAddAnimationEndListener(handle, listener);
    }

    @Override
    FrameAnimationElement newOfSameClass() {
        ImageAnimationElement copy = new ImageAnimationElement();
        copy.setLoopedCount(getLoopedCount());
        copy.setEndListener(mEndListener);
        return copy;
    }

    /** A listener for the end of the animation. */
    public interface ImageAnimationCallBack {
        /** Called when a one-shot animation has played as often as it was told to. */
        void onAnimationEnd();
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetImageAnimatorHandle();
    /**
     * Despite its name, replaces the listener, which has to be in `mEndListener`. Null changes
     * nothing: to remove the listener, set the field to null.
     */
    native void nativeAddAnimationEndListener(long handle, ImageAnimationCallBack listener);
    static native void nativeSetLoopedCount(long handle, int count);
    static native int nativeGetLoopedCount(long handle);
    static native void nativeSetAutoMirrored(long handle, boolean mirrored);
    static native boolean nativeIsAutoMirrored(long handle);
    static native boolean nativeIsRunning(long handle);
}
