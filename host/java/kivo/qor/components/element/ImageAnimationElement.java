package kivo.qor.components.element;

/** A frame animation that plays a given number of times, and then calls a listener. */
public class ImageAnimationElement extends FrameAnimationElement {
    /** The listener, which the engine reads from here. Use `nativeAddAnimationEndListener`. */
    public ImageAnimationCallBack mEndListener;

    /** Creates an animation without frames. */
    public ImageAnimationElement() {
        super(nativeGetImageAnimatorHandle());
    }

    @Override
    FrameAnimationElement newOfSameClass() {
        ImageAnimationElement copy = new ImageAnimationElement();
        nativeSetLoopedCount(copy.handle, nativeGetLoopedCount(handle));
        copy.mEndListener = mEndListener;
        copy.nativeAddAnimationEndListener(copy.handle, mEndListener);
        return copy;
    }

    /** A listener for the end of the animation. */
    public interface ImageAnimationCallBack {
        /** Called when a one-shot animation has played as often as it was told to. */
        void onAnimationEnd();
    }

    /** Creates the native element. */
    public static native long nativeGetImageAnimatorHandle();
    /**
     * Despite its name, replaces the listener. Also store it in `mEndListener`. Null changes nothing: set the field to
     * null to remove the listener.
     */
    public native void nativeAddAnimationEndListener(long handle, ImageAnimationCallBack listener);
    /** Sets how often a one-shot animation plays again after the first time; 0 by default, negative without end. */
    public static native void nativeSetLoopedCount(long handle, int count);
    /** {@return what {@link #nativeSetLoopedCount} sets} */
    public static native int nativeGetLoopedCount(long handle);
    /** Sets whether the frames are mirrored in a right-to-left layout. Off by default. */
    public static native void nativeSetAutoMirrored(long handle, boolean mirrored);
    /** {@return what {@link #nativeSetAutoMirrored} sets} */
    public static native boolean nativeIsAutoMirrored(long handle);
    /** {@return whether the animation was started and has not ended} */
    public static native boolean nativeIsRunning(long handle);
}
