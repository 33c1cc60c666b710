package kivo.qor.components.element;

/** A frame animation that plays a given number of times, and tells of its end. */
public class ImageAnimationElement extends FrameAnimationElement {
    public ImageAnimationCallBack mEndListener;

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

    public interface ImageAnimationCallBack {
        void onAnimationEnd();
    }

    public static native long nativeGetImageAnimatorHandle();
    /** Null keeps what is installed; a cleared field calls nothing. */
    public native void nativeAddAnimationEndListener(long handle, ImageAnimationCallBack listener);
    /** How often a one-shot animation plays again; negative for ever. */
    public static native void nativeSetLoopedCount(long handle, int count);
    /** {@return what {@link #nativeSetLoopedCount} sets} */
    public static native int nativeGetLoopedCount(long handle);
    public static native void nativeSetAutoMirrored(long handle, boolean mirrored);
    /** {@return what {@link #nativeSetAutoMirrored} sets} */
    public static native boolean nativeIsAutoMirrored(long handle);
    public static native boolean nativeIsRunning(long handle);
}
